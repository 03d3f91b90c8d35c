import { beforeEach, expect, test } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { dialogs } from '../../platform/dialogs';
import { openOrder, saveOrder } from '../order';
import { Summary } from './Summary';
import { WORKSHOP } from './trade';

const bench = testBackend(1);

beforeEach(() => bench.signIn());

async function open(email: string | null = 'ana@correo.cr') {
  const stored = bench.shop.garage.orders.find(
    ({ current_step, company_id }) => company_id === 1 && current_step === Is.STEP_AUTHORIZED,
  );
  const order = await openOrder(1, stored?.id ?? 0);
  order.client.email = email;
  const bills = () => bench.shop.documents.filter(({ id }) => id === order.id).length;
  return { stored, order, summary: new Summary(order, WORKSHOP), bills };
}

test('an order can be billed once the back end has it so, and only then', async () => {
  const { stored, order, summary, bills } = await open();
  bench.trouble.push({ path: 'order/update_order_basic_data', answer: 'drop', times: 1 });
  await summary.finish();
  expect([order.current_step, bench.moves, bills()]).toEqual([Is.STEP_AUTHORIZED, [], 0]);
  // What else is saved afterwards must not do it in silence.
  await saveOrder(order);
  expect([stored?.current_step, bills()]).toEqual([Is.STEP_AUTHORIZED, 0]);

  const finishing = Promise.all([summary.finish(), summary.finish()]);
  await idle();
  expect(dialogs.question?.message).toContain('Email: ana@correo.cr');
  press('Enviar');
  await finishing;
  expect([order.current_step, stored?.current_step, bills()]).toEqual([8, 8, 1]);
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
  expect(bench.requests.filter(({ path }) => path.endsWith('send_order_email'))).toHaveLength(1);
});

test('a client without an address is not asked about, one with an empty address is', async () => {
  const { summary } = await open(null);
  await summary.finish();
  expect([dialogs.question, bench.moves.length]).toEqual([undefined, 2]);
  const other = await open('');
  const finishing = other.summary.finish();
  await idle();
  press('Cancelar');
  await finishing;
  expect(bench.moves).toHaveLength(4);
});

test('shows what is repaired and what was seen, and loads only what has changed', async () => {
  const { stored, summary } = await open();
  const [first, second] = stored?.work.jobs ?? [];
  Object.assign(first, { is_repair: 1, is_observation: 1 });
  Object.assign(second, { is_repair: 0, is_observation: 1 });
  summary.start();
  await idle();
  expect(
    [summary.services, summary.observations].map((jobs) => jobs.map(({ order_item_id }) => order_item_id)),
  ).toEqual([[first.order_item_id], [second.order_item_id]]);
  bench.requests.length = 0;
  summary.returned({ refresh: 1 });
  summary.returned({ refresh: 1, action: Is.ACTION_PRODUCT });
  await idle();
  expect(bench.requests).toHaveLength(1);
});

test('a picture that did not go up stays, and goes up at the next tap', async () => {
  const { summary, stored } = await open();
  const { photos } = summary;
  bench.trouble.push({ path: 'order/add_photo_ios', answer: 'drop', times: 1 });
  await photos.take({ uri: 'blob:1', base64: 'aGF5' });
  expect([photos.photos[0], lastToast()]).toMatchObject([
    { id: 0, photo_url: 'blob:1' },
    '¡Error de conexión! / Revisa tu conexión a internet',
  ]);
  const again = photos.select(photos.photos[0]);
  photos.askToDelete(photos.photos[0]);
  await again;
  expect(photos.photos[0].id).toBe(stored?.work.photos[0].id);
  photos.askToDelete(photos.photos[0]);
  expect(photos.doomed).toBe(photos.photos[0]);
});
