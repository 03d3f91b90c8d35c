import { beforeEach, expect, it, vi } from 'vitest';
import { lastToast, press, testBackend } from '../../backend/testing';
import { isSet } from '../api/answers';
import { getTableOrder, getTableOrders, type RestaurantOrder } from '../api/table';
import { AppConfig } from '../core/config';
import { storedCompanies } from '../core/session';
import { dialogs } from '../platform/dialogs';
import { catalogueLine } from '../sale/lines';
import { Pos } from './Pos';

const bench = testBackend(7);
let pos: Pos;

beforeEach(async () => {
  AppConfig.COMPANY_TYPE_ID = 7;
  await bench.signIn();
  pos = new Pos(storedCompanies()[0]);
  await pos.open();
  return () => pos.close();
});

const tables = async () => (await getTableOrders('', pos.company.id, 0, 0, 1000)).tables;
const orderOf = async (table: number) => (await getTableOrder(table, pos.company.id)) as RestaurantOrder;
const sellDish = () => {
  const [dish] = pos.catalogue.items.rows ?? [];
  pos.sale.cart.add(catalogueLine(dish, pos.sale.cart.place('₡')));
  return dish;
};

it('keeps the order of an open table the same as the cart', async () => {
  const table = (await tables()).find(({ has_order }) => isSet(has_order));
  if (!table) throw new Error('no table with an order');
  const { order } = pos.restaurant;
  await order.open(table);
  const { cart } = pos.sale;
  const before = cart.lines.length;
  expect(before).toBe((await orderOf(table.id)).products.length);

  sellDish();
  const added = cart.lines[before];
  cart.change(added, { quantity: 3, total: Number(added.price) * 3 });
  await order.settled();
  expect((await orderOf(table.id)).products.map(({ quantity }) => Number(quantity)).at(-1)).toBe(3);

  cart.remove(added);
  await order.settled();
  expect((await orderOf(table.id)).products).toHaveLength(before);
});

it('lets go of the table when its order refuses a line, so that nothing is served unbilled', async () => {
  const table = (await tables()).find(({ has_order }) => isSet(has_order));
  if (!table) throw new Error('no table with an order');
  await pos.restaurant.order.open(table);
  bench.trouble.push({ path: 'table/addTableOrderItem', answer: 'error' });
  const { name } = sellDish();
  await pos.restaurant.order.settled();
  expect([lastToast(), pos.sale.cart.lines.length, pos.restaurant.order.table]).toEqual([
    `¡Error al agregar ${name}! / Intente nuevamente`,
    0,
    null,
  ]);
});

it('never gives the order of a table the amounts of another cart', async () => {
  const [first, second] = (await tables()).filter(({ has_order }) => isSet(has_order));
  const { order } = pos.restaurant;
  const changes = () => bench.requests.filter(({ path }) => path === 'table/updateOrder').length;
  const opened = order.open(first);
  order.rename('Cumpleaños');
  order.update();
  expect([order.table, changes()]).toEqual([first, 0]);
  await opened;

  bench.trouble.push({ path: 'table/addTableOrderItem', delay: 50, answer: 'error' });
  sellDish();
  await order.open(second);
  expect([order.table, pos.sale.cart.lines.length > 0]).toEqual([second, true]);

  bench.trouble.push({ path: 'table/getRestOrderByTableId', answer: 'drop' });
  await order.open(first);
  expect([order.table, pos.sale.cart.loading]).toEqual([null, false]);
});

it('asks once whether a table without an order gets one', async () => {
  const free = (await tables()).find(({ has_order }) => !isSet(has_order));
  if (!free) throw new Error('no free table');
  const { order } = pos.restaurant;
  await order.open(free);
  sellDish();
  sellDish();
  expect(dialogs.questions.map(({ title }) => title)).toEqual(['¡Esta mesa no posee orden!']);
  press('Crear orden');
  await vi.waitFor(() => expect(order.table?.order_id).toBeGreaterThan(0));
  expect((await orderOf(free.id)).products).toHaveLength(2);
  expect(pos.sale.cart.origin).toEqual({ sale_from: 3, id: order.table?.order_id });
});

it('makes an order to take away and bills it at once, while the next customer orders', async () => {
  sellDish();
  pos.run('takeAway');
  await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Orden realizada con éxito!'));
  expect(pos.sale.cart.lines).toHaveLength(0);
  press('Facturar');
  sellDish();
  await vi.waitFor(() => expect(pos.payment.takeAway?.order_id).toBeGreaterThan(0));
  pos.payment.takeAway?.closePayInvoice(false);
  expect([pos.payment.takeAway, pos.sale.cart.lines.length]).toEqual([null, 1]);
});

it('never lets a waiter who may not charge bill the order to take away', async () => {
  await bench.signIn('ventas@tarvelo.cr');
  sellDish();
  pos.run('takeAway');
  await vi.waitFor(() => expect(lastToast()).toBe('¡Orden realizada con éxito!'));
  expect([dialogs.question, pos.payment.takeAway]).toEqual([undefined, null]);
});
