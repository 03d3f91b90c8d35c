import { asList, asRecord, whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { getRepairOrders } from '../../api/workshop/orders';
import type { RepairOrder, RepairOrderListItem } from '../../api/workshop/records';
import type { Page } from '../../api/workshop/request';
import { isSameText } from '../../core/text';
import { ask } from '../../platform/dialogs';

const STATES = [Is.ORDER_STATUS_PENDING, Is.ORDER_STATUS_FINISHED, Is.ORDER_STATUS_CANCELLED];

/** The orders of a plate in one state; of vehicles without one for an empty text. */
export async function ordersOf(plaque: string, company_id: number, status_id: number, is_carwash: number) {
  const answer = await getRepairOrders(plaque, company_id, 0, status_id, is_carwash);
  const rows = asList<RepairOrderListItem>(asRecord<Page<RepairOrderListItem>>(answer).result);
  return rows.filter(({ vehicle }) => isSameText(vehicle?.plaque, plaque));
}

/** What else is on file of an order's vehicle. One without a plate is told from no other. */
export async function otherOrders({
  id,
  company_id,
  is_carwash,
  vehicle,
}: RepairOrder): Promise<RepairOrderListItem[]> {
  const plaque = vehicle.plaque?.trim();
  if (!plaque) return [];
  const orders = await Promise.all(STATES.map((state) => ordersOf(plaque, company_id, state, whole(is_carwash))));
  return orders.flat().filter((row) => whole(row.id) !== whole(id));
}

const questions = new Map<number, Promise<boolean>>();

async function askWhose(order: RepairOrder): Promise<boolean> {
  const others = await otherOrders(order);
  if (!others.length) return true;
  const owner = others.find(({ client_name }) => client_name)?.client_name;
  return ask(
    `¿Cambiar la placa ${order.vehicle.plaque}?`,
    `Es la de un vehículo que ya estuvo aquí${owner ? `, de ${owner}` : ''}: cambiará en todas sus órdenes. Si ingresó otro vehículo, agréguelo de nuevo con su propia placa.`,
    'Cambiar',
    'No cambiar',
  );
}

/**
 * Whether the vehicle of an order may get another plate. Whoever mistyped it at the entrance has another client's car
 * on the order, and would rename that. Asked once for pages that are saved twice.
 */
export async function mayRename(order: RepairOrder, plaque: string): Promise<boolean> {
  const { id, vehicle } = order;
  if (isSameText(vehicle.plaque, plaque)) return true;
  const question = questions.get(id) ?? askWhose(order);
  questions.set(id, question);
  return question.finally(() => questions.delete(id));
}
