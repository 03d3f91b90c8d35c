/*
 * Follows orders from reception to billing by way of the client API against a test backend. The
 * first test takes a new plate to a bill, then removes the bill to stand for payment and looks for
 * the finished order. The second deletes a bill through the register and expects a cancelled
 * order. Both ways leave no document behind; what tells them apart is whether the order's
 * atRegister flag was cleared.
 */
import { expect, test } from 'vitest';
import { deleteRepairOrder, getRepairOrders as getBills, getRepairOrder } from '../../src/api/repairOrder';
import { WorkshopConstants as Is } from '../../src/api/workshop/constants';
import {
  addCustomerOrder,
  addOrder,
  addTaskResult,
  addVehicle,
  getClients,
  getRepairOrderById,
  getRepairOrders,
  updatedOrderBasicData,
} from '../../src/api/workshop/orders';
import {
  addOrderProduct,
  addOrderServiceItem,
  getOrderSearchProducts,
  getOrderServices,
  getServiceItemsByServiceAndOrder,
} from '../../src/api/workshop/work';
import { testBackend } from '../testing';

const bench = testBackend(1);

test('from an unknown plate to the bill that waits at the register', async () => {
  await bench.signIn();
  expect(await addTaskResult('NEW-123')).toMatchObject({ type: Is.SEARCH_RESULT_NOT_FOUND });
  const { result: vehicle_id } = await addVehicle('NEW-123');
  const id = Number(await addOrder(1, Number(vehicle_id), 0));
  // The plate matches in lower case too, and the order just added is still pending, so the answer
  // is an existing order rather than an existing vehicle.
  expect(await addTaskResult('new-123')).toEqual({ type: Is.SEARCH_RESULT_EXISTING_ORDER, vehicle_id });
  const [client] = (await getClients(1, 'rojas', 0, 'NEW-123')).result;
  expect(await addCustomerOrder(id, Number(vehicle_id), Number(client.id))).toBe(1);

  const [service] = await getOrderServices(1, id, 0);
  const [item] = await getServiceItemsByServiceAndOrder(1, id, service.id, '');
  const flags = { is_repair: true, is_observation: false, is_review: false };
  const job = { ...flags, order_id: id, service_item_id: item.id, order_service_item_id: 0, name: item.name };
  const { order_item_id } = await addOrderServiceItem(job);
  const [product] = (await getOrderSearchProducts(1, id, 0, 0, '')).result;
  const line = {
    ...product,
    order_id: id,
    order_service_item_id: order_item_id,
    quantity: 2,
    responsible_mechanic_id: 0,
  };
  await addOrderProduct({ ...line, price: '1130.00', tax_list: product.tax_list ?? [] });

  const order = await getRepairOrderById(1, id);
  expect(order).toMatchObject({ client: { name: client.name }, vehicle: { plaque: 'NEW-123' } });
  // Reaching this step is what writes the bill; 2 pieces at 1130.00 give the 2260 expected below.
  expect(await updatedOrderBasicData({ ...order, current_step: Is.STEP_GENERATE_INVOICE })).toBe(1);
  const bill = (await getBills(1, 'rojas', '2099-01-01')).find((row) => row.id === id);
  expect(bill).toMatchObject({ plaque: 'NEW-123', client_name: client.name, total_product: 2260 });
  for (const word of ['new-123', 'NEW123', String(bill?.order_number)]) {
    expect((await getBills(1, word, '2099-01-01')).map((row) => row.id)).toContain(id);
  }
  // Repairs come before products on the bill.
  expect((await getRepairOrder(id)).map(({ name }) => name)).toEqual([item.name, product.name]);

  // Once it was billed the order is over, and what is added brings no second bill.
  bench.shop.documents = bench.shop.documents.filter((document) => document.id !== id);
  await addOrderProduct({ ...line, price: '1130.00', tax_list: [] });
  expect((await getBills(1, '', '2099-01-01')).some((row) => row.id === id)).toBe(false);
  // The search closes billed orders before it filters by status, which is why the order is found
  // as finished.
  const { result } = await getRepairOrders('NEW-123', 1, 0, Is.ORDER_STATUS_FINISHED, 0);
  expect(result.map((row) => row.id)).toEqual([id]);
});

test('an order that the register deletes is cancelled, not paid', async () => {
  await bench.signIn();
  // Needs a bill already waiting at the register; with none the destructuring throws.
  const [{ id }] = await getBills(1, '', '2099-01-01');
  expect(await deleteRepairOrder(Number(id), 1, '', '2099-01-01')).toMatchObject({ state: true });
  // Each search also runs closeBilled, so a flag left set by the deletion would show up here as a
  // finished order.
  const of = async (status: number) => (await getRepairOrders('', 1, 0, status, 0)).result.map((row) => row.id);
  expect([await of(Is.ORDER_STATUS_FINISHED), await of(Is.ORDER_STATUS_CANCELLED)]).toEqual([
    expect.not.arrayContaining([id]),
    expect.arrayContaining([id]),
  ]);
});
