import { asList, asRecord, isNone, UnexpectedAnswer, whole } from '../../api/answers';
import type { SaleLine } from '../../api/pos';
import {
  type DocumentLine,
  getTableOrder,
  getTableOrders,
  getTakeAwayOrder,
  getTakeAwayOrders,
  type RestaurantOrder,
  type RestaurantTable,
  type TakeAwayOrder,
} from '../../api/table';

/** What is needed to find an order: a take-away order has no table. */
export interface OrderPlace {
  order_id: number;
  table_id: number;
  company_id: number;
}

/** The order as it is now; undefined when it was billed or voided, also when its table has a new one. */
export async function readOrder(place: OrderPlace): Promise<RestaurantOrder | undefined> {
  const { order_id, table_id, company_id } = place;
  const answer = await (table_id ? getTableOrder(table_id, company_id) : getTakeAwayOrder(order_id, company_id));
  if (!isNone(answer)) {
    const order = asRecord<RestaurantOrder>(answer, 'order_id', 'products');
    return whole(order.order_id) === order_id ? order : undefined;
  }
  // "None" empties carts: a back end in trouble may say so of an order that its own lists still have.
  if (await (table_id ? readTable(place) : readTakeAway(place))) throw new UnexpectedAnswer('order expected');
}

const readTakeAway = async ({ order_id, company_id }: OrderPlace): Promise<TakeAwayOrder | undefined> =>
  asList<TakeAwayOrder>(await getTakeAwayOrders(String(order_id), company_id, 0)).find(
    (row) => whole(row.order_id) === order_id,
  );

/** Whether an order is still in one of the lists. */
export const isListed = async (place: OrderPlace): Promise<boolean> =>
  ((await readTable(place)) ?? (await readTakeAway(place))) !== undefined;

/** The table of an order, with the name that the order has now. A search finds it in a shorter answer. */
export async function readTable(
  { order_id, company_id }: OrderPlace,
  search = '',
): Promise<RestaurantTable | undefined> {
  const { tables } = asRecord<Awaited<ReturnType<typeof getTableOrders>>>(
    await getTableOrders(search, company_id, 0, 0, 1000),
  );
  return asList<RestaurantTable>(tables).find((row) => whole(row.order_id) === order_id);
}

export type LineKey = Pick<SaleLine, 'id' | 'count'>;

export const isLine = (row: DocumentLine, { id, count }: LineKey): boolean =>
  whole(row.id) === whole(id) && whole(row.quick_product_id) === whole(count);
