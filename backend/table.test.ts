/*
 * Tries restaurant orders from end to end: the app's own request functions talk to a test back end
 * of edition 7, and the answers are compared with what its shop holds. One signed-in bench serves
 * both tests.
 */
import { beforeAll, expect, it } from 'vitest';
import { indexPos } from '../src/api/pos';
import {
  addTableOrder,
  addTableOrderItem,
  deleteTableOrderItem,
  getTableOrder,
  getTakeAwayOrder,
  type OrderTotals,
  type RestaurantOrder,
  updateTableOrder,
  updateTableOrderItem,
} from '../src/api/table';
import { getDate } from '../src/core/dates';
import { lineOf } from './lines';
import { allTables, freeTables, testBackend } from './testing';

const bench = testBackend(7);
/**
 * The count tells the lines of an order apart: a change finds its line by product id and count
 * together.
 */
const dish = (position: number, quantity: number, count: number) =>
  lineOf(bench.shop.products[position], quantity, count);
const totals: OrderTotals = {
  rest_order_id: 0,
  client_id: null,
  client_name: null,
  rest_table_name: '',
  subtotal: 0,
  discount_percent: 0,
  total_discount: 0,
  is_general_discount: 0,
  total_tax: 0,
  total: 0,
  apply_service_tax: 1,
  percent_service_tax: '10.00',
  total_service_tax: 0,
  total_dolar: 0,
};
/**
 * A new order is opened without a table name; it gets one later through updateTableOrder.
 */
const { rest_table_name: _name, ...head } = totals;
const order = (table_id: number, lines: unknown[]) =>
  addTableOrder({
    ...head,
    company_id: 1,
    table_id,
    observation: '',
    date: `${getDate()} 12:00:00`,
    product_list: JSON.stringify(lines),
  }) as Promise<number>;

beforeAll(() => bench.signIn());

it('keeps the order of a table, line by line', async () => {
  const [free] = await freeTables();
  // A free table answers with an empty object, not with an error.
  expect(await getTableOrder(free.id, 1)).toEqual({});
  const rest_order_id = await order(free.id, [dish(0, 2, 1)]);
  const change = (position: number, quantity: number, count: number) => ({
    ...totals,
    rest_order_id,
    date: '',
    product: JSON.stringify(dish(position, quantity, count)),
  });
  expect(await addTableOrderItem(change(1, 1, 2))).toBeGreaterThan(0);
  expect(await updateTableOrderItem(change(1, 4, 2))).toBe(1);
  // No line has this product with count 9, so the answer is 0 and nothing is added.
  expect(await updateTableOrderItem(change(5, 4, 9))).toBe(0);
  await deleteTableOrderItem(change(0, 2, 1));
  expect(await updateTableOrder({ ...totals, rest_order_id, rest_table_name: 'Familia Mora' })).toBe(1);

  const kept = (await getTableOrder(free.id, 1)) as RestaurantOrder;
  const product = bench.shop.products[1];
  // The first dish was deleted and the second raised from 1 to 4, so one line is left.
  expect(kept.products.map(({ id, quantity, price }) => [id, quantity, price])).toEqual([
    [product.id, 4, product.price],
  ]);
  const taken = (await allTables()).find(({ id }) => id === free.id);
  expect(taken).toMatchObject({ has_order: 1, order_id: rest_order_id, rest_table_name: 'Familia Mora' });
});

it('opens take-away orders, and none without a line', async () => {
  // Table 0 means take-away; without lines no order is made and the answer is 0 in place of an id.
  expect(await order(0, [])).toBe(0);
  const id = await order(0, [dish(0, 1, 1)]);
  expect(await getTakeAwayOrder(id, 1)).toMatchObject({ order_id: id, apply_service_tax: 1 });
  expect((await indexPos(1, 4)).take_away?.map((row) => row.id)).toContain(id);
});
