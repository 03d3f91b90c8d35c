import { observable, runInAction } from 'mobx';
import { asRecord, whole } from '../api/answers';
import { getRepairOrderById, updatedOrderBasicData, updatedVehicle } from '../api/workshop/orders';
import type { RepairOrder, Vehicle } from '../api/workshop/records';
import { queueOf } from '../core/Queue';
import { isUpdateStep } from './prices';

type Fields = Record<string, unknown>;

/** Records as the back end had them last. */
const known = new WeakMap<object, Fields>();

/** When an order was read last. For a moment it counts as current: on a slow line people wait for each look. */
const readAt = new WeakMap<RepairOrder, number>();
const CURRENT = 5000;

/** Client and vehicle have requests of their own. */
const ownFields = ({ client: _client, vehicle: _vehicle, ...fields }: RepairOrder) => fields;

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

const fetchOrder = async (company_id: number, id: number): Promise<RepairOrder> =>
  asRecord<RepairOrder>(await getRepairOrderById(company_id, id), 'id', 'client', 'vehicle');

/**
 * An order as it is now. Every screen of the order gets this one object and changes it in place, so that each sees what
 * the others wrote, and each post carries all of it.
 */
export async function openOrder(company_id: number, id: number): Promise<RepairOrder> {
  const stored = await fetchOrder(company_id, id);
  const order = observable(stored);
  known.set(order, { ...ownFields(stored) });
  known.set(order.vehicle, { ...stored.vehicle });
  readAt.set(order, Date.now());
  return order;
}

/** Whatever was not changed here takes the value that the back end has. */
function takeOver(record: object, stored: object): void {
  const mine = record as Fields;
  const before = known.get(record) ?? {};
  for (const [field, value] of Object.entries(stored)) if (isSame(mine[field], before[field])) mine[field] = value;
  known.set(record, { ...stored });
}

/**
 * Records are posted whole, and other devices work on the same order: what they have stored meanwhile would be undone.
 * The step of an order that was received stays as well, since only what finishes the order moves it.
 */
export async function catchUp(order: RepairOrder): Promise<void> {
  if (Date.now() - (readAt.get(order) ?? 0) < CURRENT) return;
  const stored = await fetchOrder(order.company_id, order.id);
  readAt.set(order, Date.now());
  const step = whole(stored.current_step);
  runInAction(() => {
    takeOver(order, ownFields(stored));
    takeOver(order.vehicle, stored.vehicle);
    if (!isSame(whole(order.client.id), whole(stored.client.id))) order.client = stored.client;
    if (!isUpdateStep(step)) order.current_step = step;
  });
}

/**
 * Sends the order or its vehicle whole. True when the back end has it: 1, or 0 where there was nothing to change. After
 * a lost answer nobody knows, and the next save looks first.
 */
async function store(
  order: RepairOrder,
  record: object,
  fields: object,
  send: () => Promise<unknown>,
): Promise<boolean> {
  const sent = JSON.parse(JSON.stringify(fields)) as Fields;
  const read = readAt.get(order) ?? 0;
  readAt.delete(order);
  const answer = whole(await send());
  readAt.set(order, read);
  const stored = answer === 1 || (answer === 0 && isSame(sent, known.get(record)));
  if (stored) known.set(record, sent);
  return stored;
}

/** What is sent about an order goes one after the other. */
export const queueOfOrder = ({ id }: Pick<RepairOrder, 'id'>) => queueOf(`order ${id}`);

const saves = new WeakMap<RepairOrder, () => Promise<boolean>>();

/** Posts the whole order as it is when its turn comes. True when the back end has it. */
export function saveOrder(order: RepairOrder): Promise<boolean> {
  const save =
    saves.get(order) ??
    queueOfOrder(order).merged(async () => {
      await catchUp(order);
      return store(order, order, ownFields(order), () => updatedOrderBasicData(order));
    });
  saves.set(order, save);
  return save();
}

/** Posts the vehicle whole. A change that is given gets into the order only once the back end has it. */
export const saveVehicle = (order: RepairOrder, change: Partial<Vehicle> = {}): Promise<boolean> =>
  queueOfOrder(order).add(async () => {
    await catchUp(order);
    const { vehicle } = order;
    const sent = { ...vehicle, ...change };
    if (!(await store(order, vehicle, sent, () => updatedVehicle(sent)))) return false;
    runInAction(() => Object.assign(vehicle, change));
    return true;
  });

/** A page of the reception notes that it was opened. Nobody waits for it: the next save brings it too. */
export function noteStep(order: RepairOrder, step: number): void {
  if (!isUpdateStep(order.current_step)) return;
  runInAction(() => {
    order.current_step = step;
  });
  saveOrder(order).catch(() => undefined);
}

const plate = ({ vehicle }: RepairOrder) => (vehicle.plaque ? `| Placa ${vehicle.plaque}` : '');

/** Over every screen of an order. */
export const orderTitle = (order: RepairOrder): string => `Order #${order.order_number}  ${plate(order)}`;

/** The order itself, where products can be put on it as on a job. */
export const ownJob = (order: RepairOrder) => ({
  name: `Order #${order.order_number} ${plate(order)}`,
  id: 0,
  order_item_id: 0,
});
