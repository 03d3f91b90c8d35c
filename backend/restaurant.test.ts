import { expect, it } from 'vitest';
import { decimal } from '../src/api/answers';
import type { KitchenOrders } from '../src/api/kitchen';
import { closeDocument, openDocuments } from './documents';
import { restaurant } from './restaurant';
import { saleFrom } from './saleRecord';
import { createShop } from './shop';

const shop = createShop(7);
const ask = (path: string, body = {}) => restaurant.signedIn?.[path]?.({ company_id: 1, ...body }, shop, shop.users[0]);
const kitchen = () => ask('kitchen/getOrders') as KitchenOrders;
const dishes = (order: number) =>
  kitchen()
    .orders.find(({ order_id }) => order_id === order)
    ?.item_list.map(({ name, quantity, state_id }) => `${decimal(quantity)} ${name} ${state_id}`);

it('shows the kitchen each dish until it is made, paid or not, and one more of it alone', () => {
  const [order] = openDocuments(shop, 1, 'take_away');
  const [line] = order.lines;
  Object.assign(order, { lines: [Object.assign(line, { quantity: 2, item_type: 3, id: 190001, name: 'Combo' })] });
  const { categories, orders } = kitchen();
  const [item] = orders.find(({ order_id }) => order_id === order.id)?.item_list ?? [];
  expect(categories.map(({ id }) => id)).toContain(item.category_id);
  ask('kitchen/changeStatusProduct', { product_id: item.id });
  expect(dishes(order.id)).toEqual(['2 Combo 2']);
  line.quantity = 3;
  expect(dishes(order.id)).toEqual(['1 Combo 1']);

  const request = { ...shop.sales[0], company_id: 1, sale_from_id: 3, sale_from_order_id: order.id, separated: 0 };
  shop.sales.push(saleFrom(shop, request, [{ ...line }], order.date, 1));
  closeDocument(shop, request, order.lines);
  expect(dishes(order.id)).toEqual(['1 Combo 1']);
  ask('kitchen/changeStatusProduct', { product_id: item.id });
  expect(dishes(order.id)).toBeUndefined();
});

it('puts new tables of a room where each can be tapped', () => {
  const tables = ['T1', 'T2', 'T3'].map((name) => ({ id: 0, name, fields: '4', company_id: 1, apply: 1 }));
  const lounge_id = ask('lounge/addLounge', { id: 0, name: 'Jardín', tables });
  const places = shop.tables
    .filter((table) => table.lounge_id === lounge_id)
    .map(({ left_position, top_position }) => `${left_position} ${top_position}`);
  expect(new Set(places).size).toBe(3);
});
