import { observable, runInAction } from 'mobx';
import { asRecord, whole } from '../api/answers';
import { getRepairOrderById, updatedOrderBasicData } from '../api/workshop/orders';
import type { RepairOrder } from '../api/workshop/records';
import { queueOf } from '../core/Queue';
import { isUpdateStep } from './prices';

/**
 * An order as it is now. Every screen of the order gets this one object and changes it in place, so that each sees what
 * the others wrote, and each post carries all of it.
 */
export async function openOrder(company_id: number, id: number): Promise<RepairOrder> {
  const order = asRecord<RepairOrder>(await getRepairOrderById(company_id, id), 'id', 'client', 'vehicle');
  return observable(order);
}

/** What is sent about an order goes one after the other. */
export const queueOfOrder = ({ id }: Pick<RepairOrder, 'id'>) => queueOf(`order ${id}`);

const saves = new WeakMap<RepairOrder, () => Promise<boolean>>();

/** Posts the whole order as it is when its turn comes. True when the back end has it. */
export function saveOrder(order: RepairOrder): Promise<boolean> {
  const save =
    saves.get(order) ?? queueOfOrder(order).merged(async () => whole(await updatedOrderBasicData(order)) === 1);
  saves.set(order, save);
  return save();
}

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
