/*
 * Tests who works on a job, how far each mechanic is, the time noted for them and what they are
 * paid. The shared `open` switches one job on and loads the mechanics for it; the tests then
 * compare what a row shows with what the bench has stored. Failed requests are planned through
 * `bench.trouble` just before the step they are meant for.
 */
import { beforeEach, expect, test } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { openOrder } from '../order';
import { Jobs } from './Jobs';
import { LabourPayment } from './LabourPayment';
import { Mechanics } from './Mechanics';
import { WorkStatus } from './WorkStatus';

const bench = testBackend(1);

beforeEach(() => bench.signIn());

/** A job that nobody looks after yet. */
async function open() {
  // An order without jobs is chosen, so the one switched on below is the first stored. That is why
  // the stored job is picked up only at the end.
  const stored = bench.shop.garage.orders.find(({ work, company_id }) => company_id === 1 && !work.jobs.length);
  const order = await openOrder(1, stored?.id ?? 0);
  const jobs = new Jobs(order, bench.shop.garage.services[0]);
  await jobs.list.start();
  const [job] = jobs.list.rows ?? [];
  await jobs.switch(job, 'is_repair', true);
  const mechanics = new Mechanics({ order, service_item: job, action: Is.ACTION_SERVICE_ITEM });
  await mechanics.list.start();
  const [one] = mechanics.list.rows ?? [];
  const [assigned] = stored?.work.jobs ?? [];
  return { order, job, mechanics, one, stored: assigned };
}

test('a mechanic is put on a job and taken off it, one request at a time', async () => {
  const { mechanics, one, stored } = await open();
  const assigned = () => stored.mechanics.map(({ mechanic_id }) => mechanic_id);
  // Selecting toggles, so two taps that both counted would put the mechanic on and take them off
  // again. The second has no effect while the first is under way.
  await Promise.all([mechanics.select(one), mechanics.select(one)]);
  expect([assigned(), one.is_selected]).toEqual([[one.id], 1]);
  // The removal fails, so row and store both keep the mechanic, and the next tap is again a
  // removal.
  bench.trouble.push({ path: 'mechanic/remove', answer: 'drop', times: 1 });
  await mechanics.select(one);
  expect([assigned(), one.is_selected]).toEqual([[one.id], 1]);
  await mechanics.select(one);
  expect([assigned(), one.is_selected]).toEqual([[], 0]);
});

test('state and time of a mechanic', async () => {
  const { order, job, mechanics, one, stored } = await open();
  await mechanics.select(one);
  const work = new WorkStatus(job, order);
  await work.mechanics.start();
  const [row] = work.mechanics.value ?? [];
  const selected = () => row.array_status.filter(({ is_select }) => is_select).map(({ id }) => id);

  // After the refused change the row is back at pending, and the same tap works the second time.
  bench.trouble.push({ path: 'order/update_order_service_item_status', answer: 'error', times: 1 });
  await work.setStatus(row, Is.STATUS_WORKING);
  expect(selected()).toEqual([Is.STATUS_PENDING]);
  await work.setStatus(row, Is.STATUS_WORKING);
  expect([selected(), stored.mechanics[0].status_id]).toEqual([[Is.STATUS_WORKING], Is.STATUS_WORKING]);

  // Leaving with "1,5" hours asks a question, and whoever stays keeps the text as typed while 0
  // hours remain stored.
  work.setTime(row, 'hours', '1,5');
  const staying = work.back();
  await idle();
  press('Quedarse');
  await staying;
  expect([row.hours, stored.mechanics[0].hours]).toEqual(['1,5', 0]);
  // Whole numbers are tidied at once: "05" becomes 5, and 75 minutes are cut to 59, the highest a
  // field for minutes can hold.
  work.setTime(row, 'hours', '05');
  work.setTime(row, 'minutes', '75');
  expect([row.hours, row.minutes]).toEqual([5, 59]);
  // When the time can't be stored, staying leaves the screen open with no move made. The next
  // `back` stores 5 hours and 59 minutes and only then leaves, telling the screen below to
  // refresh.
  bench.trouble.push({ path: 'mechanic/update_repair_order_mechanic_time', answer: 'drop', times: 1 });
  const leaving = work.back();
  await idle();
  press('Quedarse');
  await leaving;
  expect([bench.moves, lastToast()]).toEqual([[], '¡Error de conexión! / Revisa tu conexión a internet']);
  await work.back();
  expect(stored.mechanics).toMatchObject([{ hours: 5, minutes: 59 }]);
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
});

test('what the mechanics of a job are paid, and what it earns; without a job nothing is asked', async () => {
  const { order, job, mechanics, one, stored } = await open();
  await mechanics.select(one);
  // Three times 11300 is 33900 with tax. Divided by 1.13 that gives 30000 net and 3900 tax, while
  // the mechanic's share shown is 11300.
  Object.assign(stored, { price: 11_300, quantity: 3 });
  const priced = { ...job, price: 11_300, quantity: 3, apply_iva: 1, tax_list: [{ percent: 13, apply: 1 }] };
  const payment = new LabourPayment(priced as never, order);
  await payment.labour.start();
  expect(payment.labour.value?.mechanics).toMatchObject([{ name: one.name, quantity: '11300.00' }]);
  expect([payment.total, payment.repair]).toEqual([11_300, { subtotal: 30_000, tax: 3900, total: 33_900 }]);
  // Emptied so that the list at the end proves that nothing was asked without a job.
  bench.requests.length = 0;
  const nobody = new LabourPayment();
  await nobody.labour.start();
  expect([nobody.labour.value?.mechanics, nobody.repair.total, bench.requests]).toEqual([[], 0, []]);
});
