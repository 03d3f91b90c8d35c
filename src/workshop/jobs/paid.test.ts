/*
 * Checks the warnings for someone who adds to an order that was billed or cancelled while it was
 * open on the device. Each test opens the order first, then changes its state behind the screen's
 * back, and reads the last toast after the next addition.
 */
import { beforeEach, expect, test } from 'vitest';
import { idle, lastToast, testBackend } from '../../../backend/testing';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { dialogs } from '../../platform/dialogs';
import { openOrder, ownJob } from '../order';
import { Jobs } from './Jobs';
import { OrderProducts } from './OrderProducts';
import { OrderServices } from './OrderServices';
import { NewLine } from './orderLines';
import { WORKSHOP } from './trade';

const bench = testBackend(1);

beforeEach(() => bench.signIn());

const NOTE = '¡Esta orden ya se facturó! / Lo que se agrega ahora no está en la factura: cóbrelo aparte';

test('whoever adds a product or a job after the bill was paid learns that it is on none', async () => {
  const { documents } = bench.shop;
  const position = documents.findIndex(({ kind, company_id }) => kind === 'repair_orders' && company_id === 1);
  const order = await openOrder(1, documents[position].id);
  const oil = { id: 0, order_product_id: 0, name: 'Aceite', company_id: 1, apply_iva: 0, price: 9000, quantity: 1 };
  const add = async (name: string) => {
    const owner = { id: 0, order_item_id: 0, name: '' };
    await new NewLine(order, owner).add({ ...oil, name, responsible_mechanic_id: 0, tax_list: [] });
    // `add` doesn't wait for the look at the order's status, so the toast can be read only once
    // everything has settled.
    await idle();
    return lastToast();
  };
  expect(await add('Aceite')).toBe('');
  // From here on the order counts as billed: the product added before gave no toast, the one added
  // after gives the note.
  documents.splice(position, 1);
  expect(await add('Filtro')).toBe(NOTE);

  const services = new OrderServices(order, WORKSHOP);
  await services.list.start();
  const jobs = new Jobs(order, (services.list.rows ?? [])[0]);
  await jobs.list.start();
  const row = jobs.list.rows?.find(({ order_item_id }) => !order_item_id);
  if (!row) throw new Error('every job is on the order');
  // Emptied so that the note found at the end comes from the job and not from the product before
  // it.
  dialogs.toasts = [];
  await jobs.switch(row, 'is_repair', true);
  await idle();
  expect(lastToast()).toBe(NOTE);
});

test('whoever works on an order that the register has cancelled learns it too', async () => {
  const [stored] = bench.shop.garage.orders.filter(({ status_id }) => status_id === Is.ORDER_STATUS_PENDING);
  const order = await openOrder(1, stored.id);
  const products = new OrderProducts(order, ownJob(order));
  await products.list.start();
  const [line] = products.list.rows ?? [];
  // Changed after opening, so the order in hand still has the pending status. Had it been opened
  // as cancelled, `tellIfPaid` would keep silent.
  stored.status_id = Is.ORDER_STATUS_CANCELLED;
  await products.step(line, 1);
  await idle();
  expect(lastToast()).toBe('¡Esta orden fue cancelada! / Lo que se agrega ahora no se facturará');
});
