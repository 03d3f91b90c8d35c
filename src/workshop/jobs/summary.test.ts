/*
 * Covers the last screen of an order: finishing it, which makes the bill and may send it by mail,
 * and the lists and photos shown there. `open` takes an order that is authorised but not finished
 * and sets the client's address, which decides whether a question comes first. The tests compare
 * the step in hand, the stored step and the number of bills, because these must change together or
 * not at all.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { routes } from '../../../backend/routes';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { Queue } from '../../core/Queue';
import { dialogs } from '../../platform/dialogs';
import { openOrder, ownJob, saveOrder } from '../order';
import { PhotoPlace } from '../reception/PhotoPlace';
import { OrderProducts } from './OrderProducts';
import { Summary } from './Summary';
import { WORKSHOP } from './trade';

const bench = testBackend(1);

beforeEach(() => bench.signIn());

async function open(email: string | null = 'ana@correo.cr') {
  const stored = bench.shop.garage.orders.find(
    ({ current_step, company_id }) => company_id === 1 && current_step === Is.STEP_AUTHORIZED,
  );
  const order = await openOrder(1, stored?.id ?? 0);
  // Set on the opened order: null means there is no address and no question, while a text, even an
  // empty one, leads to the question about sending.
  order.client.email = email;
  const bills = () => bench.shop.documents.filter(({ id }) => id === order.id).length;
  return { stored, order, summary: new Summary(order, WORKSHOP), bills };
}

test('an order can be billed once the back end has it so, and only then', async () => {
  const { stored, order, summary, bills } = await open();
  // The change of step doesn't get through, so the order in hand must stay at its old step.
  // Otherwise the next save of any other field would carry the new step along and bill the order.
  bench.trouble.push({ path: 'order/update_order_basic_data', answer: 'drop', times: 1 });
  await summary.finish();
  expect([order.current_step, bench.moves, bills()]).toEqual([Is.STEP_AUTHORIZED, [], 0]);
  // What else is saved afterwards must not do it in silence.
  await saveOrder(order);
  expect([stored?.current_step, bills()]).toEqual([Is.STEP_AUTHORIZED, 0]);

  // Finishing twice at once asks one question, makes one bill and sends one mail.
  const finishing = Promise.all([summary.finish(), summary.finish()]);
  await idle();
  expect(dialogs.question?.message).toContain('Email: ana@correo.cr');
  press('Enviar');
  await finishing;
  expect([order.current_step, stored?.current_step, bills()]).toEqual([8, 8, 1]);
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
  expect(bench.requests.filter(({ path }) => path.endsWith('send_order_email'))).toHaveLength(1);
});

test('an order stays open, and it is said why, when what was just put on it fails', async () => {
  const { stored, order, summary, bills } = await open(null);
  const products = new OrderProducts(order, ownJob(order));
  await products.list.start();
  const [line] = products.list.rows ?? [];
  bench.trouble.push({ path: 'order/add_product', answer: 'drop', times: 1 });
  // Not awaited, so the product is still being added when `finish` begins. Finishing has to wait
  // for it and stop if it fails, or the bill would lack a product that was just put on.
  const adding = products.step(line, 1);
  await summary.finish();
  await adding;
  expect([stored?.current_step, bills(), bench.moves]).toEqual([Is.STEP_AUTHORIZED, 0, []]);
  expect(lastToast()).toContain('¡La orden no se finalizó!');
  // The planned failure is used up, so the order can now be finished and billed.
  await summary.finish();
  expect([stored?.current_step, bills()]).toEqual([Is.STEP_GENERATE_INVOICE, 1]);
});

test('a belt that comes onto a finished order is billed once that is finished again', async () => {
  const { stored, order, summary } = await open(null);
  await summary.finish();
  // As where the bill is made at "Finalizar" alone.
  stored?.work.products.push({ ...stored.work.products[0], name: 'Faja' });
  // The order is finished already, yet this must not be skipped: the bill made before doesn't have
  // the belt, and only finishing again brings it on.
  await summary.finish();
  const bill = bench.shop.documents.find(({ id }) => id === order.id);
  expect(bill?.lines.map(({ name }) => name)).toContain('Faja');
});

test('a finished order is finished again where the back end tells that nothing changed', async () => {
  const { order, summary } = await open(null);
  await summary.finish();
  // An answer of 0 stands for a stored order that was already the same, and must pass as success.
  // The real route is put back before the expectation, so that a failing one doesn't leave the
  // replacement to later tests.
  const answer = vi.spyOn(routes.signedIn, 'order/update_order_basic_data').mockReturnValue(0);
  await summary.finish();
  answer.mockRestore();
  expect([order.current_step, bench.moves.filter(([move]) => move === 'back')]).toEqual([8, [['back'], ['back']]]);
});

test('a client without an address is not asked about, one with an empty address is', async () => {
  const { summary } = await open(null);
  await summary.finish();
  // Finishing makes two moves, back and refresh, and no question was asked.
  expect([dialogs.question, bench.moves.length]).toEqual([undefined, 2]);
  const other = await open('');
  const finishing = other.summary.finish();
  await idle();
  // Declining the mail doesn't stop the finishing: two more moves are made, which gives four in
  // all because both orders share the bench.
  press('Cancelar');
  await finishing;
  expect(bench.moves).toHaveLength(4);
});

test('shows what is repaired and what was seen, and loads only what has changed', async () => {
  const { stored, summary } = await open();
  const [first, second] = stored?.work.jobs ?? [];
  // The first job has both flags and is listed only under what is repaired; the observations get
  // the second, which is seen but not repaired.
  Object.assign(first, { is_repair: 1, is_observation: 1 });
  Object.assign(second, { is_repair: 0, is_observation: 1 });
  summary.start();
  await idle();
  expect(
    [summary.services, summary.observations].map((jobs) => jobs.map(({ order_item_id }) => order_item_id)),
  ).toEqual([[first.order_item_id], [second.order_item_id]]);
  // Cleared after the first load. Coming back twice, once without an action and once from a
  // product, costs one request in all, not a full reload each time.
  bench.requests.length = 0;
  summary.returned({ refresh: 1 });
  summary.returned({ refresh: 1, action: Is.ACTION_PRODUCT });
  await idle();
  expect(bench.requests).toHaveLength(1);
});

test('the gallery has the photos alone, the newest first, and one on its way can’t be deleted', async () => {
  const { summary, stored } = await open();
  const photo = { id: 71, photo_url: 'http://x/a.png', is_enable: 0 as const };
  stored?.work.photos.push({ ...photo, id_category: 2, name_category: 'Atrás' });
  const { gallery } = summary;
  await gallery.photos.stored.start();
  expect([gallery.shown.map(({ id }) => id), gallery.banner]).toEqual([[71], '']);
  // A place with a photo just taken that isn't stored yet, so it has no id from the back end.
  const taken = new PhotoPlace({}, new Queue());
  taken.put({ uri: 'blob:1', base64: 'aGF5' });
  gallery.photos.places = [...gallery.photos.places, taken];
  // Sending is left under way on purpose: the photo already comes first in the gallery, but asking
  // to delete it chooses nothing.
  const sending = gallery.select(taken);
  gallery.askToDelete(taken);
  expect([gallery.photos.chosen, gallery.shown[0]]).toEqual([null, taken]);
  // Selecting it again while it is being sent opens it at position 0 and doesn't send it a second
  // time.
  await gallery.select(taken);
  expect(gallery.viewed).toBe(0);
  await sending;
  // Once sent, the place has the id of the stored photo, which comes second in the store because
  // that one already held a photo.
  expect(taken.id).toBe(stored?.work.photos[1].id);
  expect(bench.requests.at(-1)?.body).toEqual({ order_id: stored?.id, image_hash: 'aGF5', size: 200 });
  await gallery.select(taken);
  // The banner keeps showing the picture from the device, not one loaded back from the server.
  expect([gallery.viewed, gallery.banner]).toEqual([0, 'blob:1']);
});
