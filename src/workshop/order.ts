import { observable, runInAction } from 'mobx';
import { asRecord, whole } from '../api/answers';
import { getRepairOrderById, updatedOrderBasicData, updatedVehicle } from '../api/workshop/orders';
import type { RepairOrder, Vehicle } from '../api/workshop/records';
import { queueOf } from '../core/Queue';
import { isUpdateStep } from './prices';

/** Records as the back end is known to have them. */
const known = new WeakMap<object, string>();

/** Client and vehicle have requests of their own. */
const ownFields = ({ client: _client, vehicle: _vehicle, ...fields }: RepairOrder) => fields;

/**
 * Sends a record whole. True when the back end has it: 1, or 0 where there was nothing to change. Once an answer was
 * lost nobody knows whether there is.
 */
async function store(record: object, fields: object, send: () => Promise<unknown>): Promise<boolean> {
  const now = JSON.stringify(fields);
  const before = known.get(record) ?? now;
  known.delete(record);
  const answer = whole(await send());
  const stored = answer === 1 || (answer === 0 && before === now);
  known.set(record, stored ? now : before);
  return stored;
}

/**
 * An order as it is now. Every screen of the order gets this one object and changes it in place, so that each sees what
 * the others wrote, and each post carries all of it.
 */
export async function openOrder(company_id: number, id: number): Promise<RepairOrder> {
  const order = observable(asRecord<RepairOrder>(await getRepairOrderById(company_id, id), 'id', 'client', 'vehicle'));
  known.set(order, JSON.stringify(ownFields(order)));
  known.set(order.vehicle, JSON.stringify(order.vehicle));
  return order;
}

/** What is sent about an order goes one after the other. */
export const queueOfOrder = ({ id }: Pick<RepairOrder, 'id'>) => queueOf(`order ${id}`);

const saves = new WeakMap<RepairOrder, () => Promise<boolean>>();

/** Posts the whole order as it is when its turn comes. True when the back end has it. */
export function saveOrder(order: RepairOrder): Promise<boolean> {
  const save =
    saves.get(order) ??
    queueOfOrder(order).merged(() => store(order, ownFields(order), () => updatedOrderBasicData(order)));
  saves.set(order, save);
  return save();
}

/** Posts the vehicle whole. A change that is given gets into the order only once the back end has it. */
export const saveVehicle = (order: RepairOrder, change: Partial<Vehicle> = {}): Promise<boolean> =>
  queueOfOrder(order).add(async () => {
    const { vehicle } = order;
    const sent = { ...vehicle, ...change };
    if (!(await store(vehicle, sent, () => updatedVehicle(sent)))) return false;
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
