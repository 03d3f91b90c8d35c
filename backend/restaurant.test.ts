/*
 * Exercises the restaurant and table routes by calling their handlers directly on an in-memory
 * shop, with no HTTP between. Tests change orders through the routes or by hand, then read the
 * kitchen's list again to see what is still to be made and since when. The shop is shared, so what
 * one test leaves in it is there for the next. The last test covers the placing of new tables in a
 * lounge.
 */
import { expect, it, vi } from 'vitest';
import { decimal } from '../src/api/answers';
import type { KitchenOrders } from '../src/api/kitchen';
import { closeDocument, openDocuments } from './documents';
import { lineOf } from './lines';
import { restaurant } from './restaurant';
import { saleFrom } from './saleRecord';
import { createShop } from './shop';
import { table } from './table';

const shop = createShop(7);
/**
 * Optional chaining makes a mistyped path answer undefined instead of throwing, so a wrong path
 * shows up in a later expectation. Fields in body override the company_id given here.
 */
const ask = (path: string, body = {}) => restaurant.signedIn?.[path]?.({ company_id: 1, ...body }, shop, shop.users[0]);
const kitchen = () => ask('kitchen/getOrders') as KitchenOrders;
/**
 * Describes a dish as quantity, name and state, such as '2 Combo 2'. The result is undefined when
 * the kitchen doesn't list the order at all.
 */
const dishes = (order: number) =>
  kitchen()
    .orders.find(({ order_id }) => order_id === order)
    ?.item_list.map(({ name, quantity, state_id }) => `${decimal(quantity)} ${name} ${state_id}`);

it('shows the kitchen each dish until it is made, paid or not, and one more of it alone', () => {
  const [order] = openDocuments(shop, 1, 'take_away');
  const [line] = order.lines;
  // The order keeps this single line, and it is the same object as line, so setting line.quantity
  // further down changes the order itself.
  Object.assign(order, { lines: [Object.assign(line, { quantity: 2, item_type: 3, id: 190001, name: 'Combo' })] });
  const { categories, orders } = kitchen();
  const [item] = orders.find(({ order_id }) => order_id === order.id)?.item_list ?? [];
  expect(categories.map(({ id }) => id)).toContain(item.category_id);
  ask('kitchen/changeStatusProduct', { product_id: item.id });
  expect(dishes(order.id)).toEqual(['2 Combo 2']);
  // Two were made and three are now ordered, so the kitchen shows the one left over, back in state
  // 1.
  line.quantity = 3;
  expect(dishes(order.id)).toEqual(['1 Combo 1']);

  const request = { ...shop.sales[0], company_id: 1, sale_from_id: 3, sale_from_order_id: order.id, separated: 0 };
  // The sale gets a copy of the line, and it is stored before the order is closed. The dish not
  // made yet must outlive the order that it came from.
  shop.sales.push(saleFrom(shop, request, [{ ...line }], order.date, 1));
  closeDocument(shop, request, order.lines);
  expect(dishes(order.id)).toEqual(['1 Combo 1']);
  ask('kitchen/changeStatusProduct', { product_id: item.id });
  expect(dishes(order.id)).toBeUndefined();
});

it('starts the clock of a dish when it is ordered, and anew only for one more of what was made', () => {
  // Cuts '12:05' out of '2026-12-23 12:05:00'. A missing clock becomes an empty string.
  const minute = (text = '') => text.slice(11, 16);
  // Only Date is replaced, so real timers keep running while the test sets the time of day.
  vi.useFakeTimers({ toFake: ['Date'] });
  const at = (time: string) => vi.setSystemTime(new Date(`2026-12-23T${time}:00`));
  at('12:00');
  const soup = { ...lineOf(shop.products[0], 1, 5_000_001), print_quantity: 0 };
  const body = { table_id: 0, date: '2026-12-23 12:00:00', product_list: JSON.stringify([soup]) };
  const order = Number(table.signedIn?.['table/sendTableOrder']?.({ company_id: 1, ...body }, shop, shop.users[0]));
  const change = (path: string, line: object) =>
    table.signedIn?.[path]?.({ rest_order_id: order, product: JSON.stringify(line) }, shop, shop.users[0]);
  at('12:05');
  change('table/updateTableOrderItem', { ...soup, quantity: 2 });
  change('table/addTableOrderItem', { ...soup, count: 5_000_002 });
  at('12:20');
  const shown = () => kitchen().orders.find(({ order_id }) => order_id === order);
  const clocks = () =>
    [shown()?.chronometer, ...(shown()?.item_list ?? []).map((item) => item.chronometer)].map(minute);
  // The order's own clock comes first, then those of its dishes. Raising the soup to 2 before any
  // was made kept 12:00, and the line added later starts at 12:05.
  expect(clocks()).toEqual(['12:00', '12:00', '12:05']);
  ask('kitchen/changeStatusProduct', { product_id: shown()?.item_list[0].id });
  change('table/updateTableOrderItem', { ...soup, quantity: 3 });
  // Time moves on before the clocks are read, so 12:20 can only be the moment when the third soup
  // was ordered, not the moment of reading.
  at('12:30');
  expect(clocks()).toEqual(['12:00', '12:20', '12:05']);
  vi.useRealTimers();
});

it('puts new tables of a room where each can be tapped', () => {
  const tables = ['T1', 'T2', 'T3'].map((name) => ({ id: 0, name, fields: '4', company_id: 1, apply: 1 }));
  const lounge_id = ask('lounge/addLounge', { id: 0, name: 'Jardín', tables });
  const places = shop.tables
    .filter((table) => table.lounge_id === lounge_id)
    .map(({ left_position, top_position }) => `${left_position} ${top_position}`);
  expect(new Set(places).size).toBe(3);
});
