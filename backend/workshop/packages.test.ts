/*
 * Runs one order through the test backend to show that a package on it keeps its agreed names,
 * prices and items while the catalogue is edited and the service is then deleted. The steps share
 * one order and build on one another, so their sequence matters.
 */
import { expect, test } from 'vitest';
import { addOrder } from '../../src/api/workshop/orders';
import {
  addOrderService,
  addOrUpdateService,
  deleteOrderService,
  deleteService,
  getOrderServicesBySyle,
} from '../../src/api/workshop/packages';
import { getOrderServices, getServiceItemsByServiceAndOrder } from '../../src/api/workshop/work';
import { testBackend } from '../testing';

const bench = testBackend(16);

test('a package stays on an order as it was agreed, whatever the company makes of it', async () => {
  await bench.signIn();
  const [service] = bench.shop.garage.services;
  const [item] = service.items;
  const id = Number(await addOrder(1, 0, 1));
  await addOrderService(id, service.id);
  const onOrder = async () => (await getOrderServicesBySyle(1, id, 4, 1)).find((offer) => offer.id === service.id);
  const agreed = await onOrder();

  const prices = [{ ...item.prices[0], price: '9999.00' }];
  await addOrUpdateService({ ...item, name: 'Lavado a mano', prices, tax_list: [] });
  // An id of 0 makes this a new item of the same service, which must not appear on an order agreed
  // before it.
  await addOrUpdateService({ ...item, id: 0, name: 'Espuma' });
  expect(await onOrder()).toEqual(agreed);
  await deleteService(service.id);
  expect(await onOrder()).toEqual(agreed);
  expect((await getOrderServices(1, id, 3)).find((row) => row.id === service.id)?.total_to_repair).toBe(2);
  // The service has left the catalogue by now, so these rows have to come from the order's own
  // jobs.
  expect((await getServiceItemsByServiceAndOrder(1, id, service.id, '')).map(({ name }) => name)).toEqual([
    'Lavado exterior',
    'Aspirado',
  ]);
  await deleteOrderService(id, service.id);
  expect(await onOrder()).toBeUndefined();
});
