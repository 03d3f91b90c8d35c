import { observable, runInAction } from 'mobx';
import { asRecord, UnexpectedAnswer, whole } from '../api/answers';
import { WorkshopConstants as Is } from '../api/workshop/constants';
import { getRepairOrderById, updatedOrderBasicData, updatedVehicle } from '../api/workshop/orders';
import type { RepairOrder, Vehicle } from '../api/workshop/records';
import { RecordGone } from '../core/failure';
import { merged, settled } from '../core/merged';
import { queueOf } from '../core/Queue';

type Fields = Record<string, unknown>;

/** Records as the back end had them last: whatever differs was changed here. */
const known = new WeakMap<object, Fields>();

/** What was sent of a record as long as no answer says whether it is stored. */
const doubts = new WeakMap<object, Fields>();

const copyOf = (fields: object): Fields => JSON.parse(JSON.stringify(fields));

/** Client and vehicle have requests of their own. */
const ownFields = ({ client: _client, vehicle: _vehicle, ...fields }: RepairOrder) => fields;

/** Fields of orders and vehicles that only make sense with each other. */
const TOGETHER = [
  ['kilometers', 'is_miles'],
  ['brand_id', 'brand_name', 'model_id', 'model_name'],
  ['style_id', 'style_name', 'style_photo_url'],
  ['insurance_policy_id', 'insurance_policy_name', 'insurance_contact_id', 'insurance_contact_name'],
];

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

const isChanged = (record: object, fields: object): boolean =>
  doubts.has(record) || Object.entries(fields).some(([field, value]) => !isSame(value, known.get(record)?.[field]));

async function fetchOrder(company_id: number, id: number): Promise<RepairOrder> {
  const order = asRecord<RepairOrder>(await getRepairOrderById(company_id, id), 'id', 'client', 'vehicle');
  // A step that came as a text would be no step of the reception.
  return { ...order, current_step: whole(order.current_step) || 0 };
}

/**
 * An order as it is now. Every screen of the order gets this one object and changes it in place, so that each sees what
 * the others wrote, and each post carries all of it.
 */
export async function openOrder(company_id: number, id: number): Promise<RepairOrder> {
  const stored = await fetchOrder(company_id, id);
  const order = observable(stored);
  known.set(order, ownFields(stored));
  known.set(order.vehicle, { ...stored.vehicle });
  return order;
}

/** Whatever was not changed here takes the value that the back end has. */
function takeOver(record: object, stored: object): void {
  const before = settled<object>(known.get(record) ?? {}, doubts.get(record) ?? {}, stored);
  Object.assign(record, merged(before, record, stored, { together: TOGETHER }));
  known.set(record, { ...stored });
  doubts.delete(record);
}

const isCancelled = (status_id: unknown): boolean => whole(status_id) === Is.ORDER_STATUS_CANCELLED;

/**
 * Records are posted whole, and other devices work on the same order: what they have stored meanwhile would be undone.
 * Answers the order as the back end has it.
 */
async function catchUp(order: RepairOrder): Promise<RepairOrder> {
  const stored = await fetchOrder(order.company_id, order.id);
  if (isCancelled(stored.status_id) && !isCancelled(order.status_id)) throw new RecordGone();
  runInAction(() => {
    takeOver(order, ownFields(stored));
    takeOver(order.vehicle, stored.vehicle);
    if (!isSame(whole(order.client.id), whole(stored.client.id))) order.client = stored.client;
  });
  return stored;
}

/**
 * Sends a record of the order whole, unless the back end has it so already. True when it does in the end. `own` is what
 * the record itself holds of it.
 */
async function store(record: object, fields: object, send: () => Promise<unknown>, own = fields): Promise<boolean> {
  if (!isChanged(record, fields)) return true;
  const sent = copyOf(fields);
  doubts.set(record, copyOf(own));
  const stored = whole(await send()) === 1;
  if (!stored) return false;
  known.set(record, sent);
  doubts.delete(record);
  return true;
}

/** What is sent about an order goes one after the other. */
export const queueOfOrder = ({ id }: Pick<RepairOrder, 'id'>) => queueOf(`order ${id}`);

const saves = new WeakMap<RepairOrder, () => Promise<boolean>>();

/** Stores what was changed in the order until its turn comes. True when the back end has it. */
export function saveOrder(order: RepairOrder): Promise<boolean> {
  const save =
    saves.get(order) ??
    queueOfOrder(order).merged(async () => {
      if (!isChanged(order, ownFields(order))) return true;
      await catchUp(order);
      return store(order, ownFields(order), () => updatedOrderBasicData(order));
    });
  saves.set(order, save);
  return save();
}

/** The same for its vehicle. A change that is given gets into the order only once the back end has it. */
export const saveVehicle = (order: RepairOrder, change: Partial<Vehicle> = {}): Promise<boolean> =>
  queueOfOrder(order).add(async () => {
    const { vehicle } = order;
    if (!isChanged(vehicle, { ...vehicle, ...change })) return true;
    await catchUp(order);
    const sent = { ...vehicle, ...change };
    if (!(await store(vehicle, sent, () => updatedVehicle(sent), vehicle))) return false;
    runInAction(() => Object.assign(vehicle, change));
    return true;
  });

/** What a request of its own has stored of the order is in no need of another. */
export function noteStored(order: RepairOrder, fields: Partial<RepairOrder>): void {
  runInAction(() => Object.assign(order, fields));
  known.set(order, { ...known.get(order), ...fields });
}

/** Takes over what other devices have stored of the order. */
export const renewOrder = (order: RepairOrder): Promise<unknown> => queueOfOrder(order).add(() => catchUp(order));

type May = (now: number, stored: RepairOrder) => boolean;

async function move(order: RepairOrder, current_step: number, may: May): Promise<boolean> {
  const stored = await catchUp(order);
  if (!may(stored.current_step, stored)) return false;
  // Also where it stands there already: the bill may be made anew with it. Of the order itself nothing changes then.
  const answer = whole(await updatedOrderBasicData({ ...stored, current_step }));
  if (answer !== 1 && (answer !== 0 || stored.current_step !== current_step)) throw new UnexpectedAnswer('not moved');
  runInAction(() => (order.current_step = current_step));
  known.set(order, { ...known.get(order), current_step });
  return true;
}

/**
 * Moves the order to a step, and changes nothing else of it. `may` is told where the order stands; false when it stays
 * there.
 */
export const moveOrder = (order: RepairOrder, current_step: number, may: May): Promise<boolean> =>
  queueOfOrder(order).add(() => move(order, current_step, may));

const RECEIVED: unknown[] = [Is.STEP_CHOOSE_SERVICES, Is.STEP_GENERATE_INVOICE, Is.STEP_AUTHORIZED, Is.STEP_FINALIZED];

/** Whether a page of the reception may still move the order's step. */
export const isUpdateStep = (current_step: unknown): boolean => !RECEIVED.includes(current_step);

/** The way of a vehicle through its reception; any other step comes before. */
const WAY: number[] = [
  Is.STEP_SELECT_CLIENT,
  Is.STEP_CHOOSE_STYLE,
  Is.STEP_CAR_DETAILS,
  Is.STEP_CHOOSE_ASSETS,
  Is.STEP_CHOOSE_PHOTOS,
  Is.STEP_PART_CAR_PAINT,
  Is.STEP_DAMAGES,
  Is.STEP_CLIENT_SIGNATURE,
];

const isAhead = (step: number, now: number): boolean => WAY.indexOf(step) > WAY.indexOf(now);

interface Note {
  /** The furthest page that was opened here. */
  step: number;
  send: () => Promise<unknown>;
}

const notes = new WeakMap<RepairOrder, Note>();

function noteOf(order: RepairOrder): Note {
  const may: May = (now) => isUpdateStep(now) && isAhead(note.step, now);
  const note: Note = { step: 0, send: queueOfOrder(order).merged(() => move(order, note.step, may)) };
  notes.set(order, note);
  return note;
}

/**
 * A page of the reception notes that it was opened, and shows what others have stored. Nobody waits for it: on a slow
 * line several pages are noted in one go.
 */
export function noteStep(order: RepairOrder, step: number): void {
  const note = notes.get(order) ?? noteOf(order);
  if (isAhead(step, note.step)) note.step = step;
  note.send().catch(() => undefined);
}

const plate = ({ vehicle }: RepairOrder) => (vehicle.plaque ? `| Placa ${vehicle.plaque}` : '');

/** What an order is called, also one that came without its number. */
export const numbered = (word: string, { order_number }: { order_number: unknown }): string =>
  order_number ? `${word}${order_number}` : 'Orden';

/** Over every screen of an order. */
export const orderTitle = (order: RepairOrder): string => `${numbered('Order #', order)}  ${plate(order)}`;

/** The order itself, where products can be put on it as on a job. */
export const ownJob = (order: RepairOrder) => ({
  name: `${numbered('Order #', order)} ${plate(order)}`,
  id: 0,
  order_item_id: 0,
});
