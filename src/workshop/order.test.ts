/*
 * Plays two devices at work on one order against a test back end, and checks what ends up stored
 * and what each copy shows. `open` sets the step of a stored order and then fetches it twice; the
 * tests change those copies, send them through `order.ts`, and compare them with the bench's own
 * record. Some tests make the bench lose an answer, to see how the next save recovers.
 */
import { beforeEach, expect, test } from 'vitest';
import { idle, lastToast, testBackend } from '../../backend/testing';
import type { RepairOrder } from '../api/workshop/records';
import { Summary } from './jobs/Summary';
import { WORKSHOP } from './jobs/trade';
import { isUpdateStep, noteStep, openOrder, saveOrder, saveVehicle } from './order';

const bench = testBackend(1);

beforeEach(() => bench.signIn());

/** One order on two devices. */
async function open(current_step: number) {
  const stored = bench.shop.garage.orders.find(({ status_id, client }) => status_id === 1 && client.id);
  if (!stored) throw new Error('no order');
  Object.assign(stored, { current_step });
  const [phone, tablet] = [await openOrder(1, stored.id), await openOrder(1, stored.id)];
  phone.client.email = null;
  const bills = () => bench.shop.documents.filter(({ id }) => id === stored.id).length;
  return { stored, phone, tablet, bills };
}

const finish = (order: RepairOrder) => new Summary(order, WORKSHOP).finish();

test('two devices take one vehicle in: each stores what was changed on it, and leaves the rest', async () => {
  const { stored, phone, tablet } = await open(2);
  Object.assign(phone, { damages: 'Golpe atrás', kilometers: 5 });
  phone.vehicle.chassis = 'JT-1';
  // Both saves join the one queue of this order, so they run one after the other in spite of
  // `Promise.all`.
  await Promise.all([saveVehicle(phone), saveOrder(phone)]);
  Object.assign(tablet, { message: 'Luz de aceite' });
  // The tablet was opened before the phone saved; `catchUp` brings it the phone's values first, or
  // its whole post would undo them.
  await Promise.all([saveVehicle(tablet, { style_id: 3 }), saveOrder(tablet)]);
  const both = { damages: 'Golpe atrás', kilometers: 5, message: 'Luz de aceite' };
  expect(stored).toMatchObject({ ...both, vehicle: { chassis: 'JT-1', style_id: 3 } });
  expect(tablet).toMatchObject(both);

  // The latest word counts, also against one's own of before.
  tablet.damages = '';
  // The tablet knows 'Golpe atrás' as stored, so an empty text counts as a change. The phone left
  // that field alone since, and takes the empty text over.
  await saveOrder(tablet);
  Object.assign(phone, { message: 'Ninguna' });
  await saveOrder(phone);
  expect([stored.damages, phone.damages, stored.message]).toEqual(['', '', 'Ninguna']);
});

test('a page that is opened moves the order forward alone, and shows what others have stored', async () => {
  const { stored, phone, tablet } = await open(2);
  phone.damages = 'Golpe atrás';
  await saveOrder(phone);
  tablet.message = 'Sin guardar';
  const opened = async (step: number) => {
    noteStep(tablet, step);
    await idle();
    return [stored.current_step, tablet.current_step];
  };
  expect(await opened(4)).toEqual([4, 4]);
  expect([tablet.damages, stored.damages]).toEqual(['Golpe atrás', 'Golpe atrás']);
  // `move` posts the stored order with only the step replaced, so the unsaved message stays on the
  // tablet.
  expect([tablet.message, stored.message]).toEqual(['Sin guardar', expect.not.stringContaining('Sin guardar')]);
  expect(await opened(11)).toEqual([4, 4]);
  // "Daños" stands before "Reparar", whatever their numbers.
  expect([await opened(9), await opened(5), await opened(9)]).toEqual([
    [9, 9],
    [5, 5],
    [5, 5],
  ]);
  // `isUpdateStep` would let the text '12' through; the order stays put because `fetchOrder` makes
  // a number of it before `move` asks.
  for (const step of [12, '12', 8]) {
    Object.assign(stored, { current_step: step });
    expect((await opened(6))[0]).toBe(step);
  }
});

test('an order that was received keeps its step', () => {
  expect([7, 8, 12, 13].some(isUpdateStep)).toBe(false);
  expect([11, 50, '12', null].every(isUpdateStep)).toBe(true);
});

test('what is typed back after a lost answer is stored so', async () => {
  const { stored, phone } = await open(2);
  const before = { damages: stored.damages, chassis: stored.vehicle.chassis };
  const save = () => Promise.allSettled([saveVehicle(phone), saveOrder(phone)]);
  const type = ({ damages, chassis }: typeof before) => {
    phone.damages = damages;
    phone.vehicle.chassis = chassis;
  };
  const onFile = () => ({ damages: stored.damages, chassis: stored.vehicle.chassis });
  for (const path of ['order/update_order', 'vehicle/update']) bench.trouble.push({ path, answer: 'lost', times: 1 });
  const mistyped = { damages: 'De otro vehículo', chassis: 'De otro' };
  type(mistyped);
  await save();
  expect(onFile()).toEqual(mistyped);
  // These values equal what is known as stored, so only the entry in `doubts` makes `isChanged`
  // true; without it nothing would be sent and the mistyped ones would stay.
  type(before);
  await save();
  expect(onFile()).toEqual(before);
});

test('pages that are leafed through on a slow line are noted in one go', async () => {
  const { stored, tablet } = await open(11);
  bench.requests.length = 0;
  // The note keeps the furthest page, here 5, which the last 3 doesn't lower; the merged send
  // reads it when its turn comes.
  for (const step of [1, 2, 3, 4, 9, 5, 3]) noteStep(tablet, step);
  await idle();
  const posts = bench.requests.filter(({ path }) => path.endsWith('update_order_basic_data'));
  expect([stored.current_step, posts.length]).toEqual([5, 1]);
});

test('an order stays at the register while another device still looks at it, and is billed once', async () => {
  const { stored, phone, tablet, bills } = await open(12);
  await finish(phone);
  tablet.damages = 'Rayón';
  await saveOrder(tablet);
  expect([bills(), tablet.current_step, stored.damages]).toEqual([1, 8, 'Rayón']);

  // This copy already stands at step 8. With the first bill taken away, a count of 0 shows that
  // finishing again makes none.
  const late = await openOrder(1, stored.id);
  bench.shop.documents = bench.shop.documents.filter(({ id }) => id !== stored.id);
  await finish(late);
  expect([bills(), lastToast(), bench.moves.at(-1)]).toEqual([0, 'Orden finalizada!', ['refresh', { refresh: 1 }]]);
});

test('an order that the register has cancelled is not made anew', async () => {
  const { stored, phone, bills } = await open(12);
  // Cancelled only after the phone fetched it: `catchUp` throws `RecordGone` because the two
  // statuses differ, before anything is posted.
  stored.status_id = 3;
  await finish(phone);
  phone.damages = 'Rayón';
  await expect(saveOrder(phone)).rejects.toThrow();
  expect([bills(), stored.damages, lastToast()]).toEqual([
    0,
    '',
    '¡Este registro ya no existe! / Otra persona lo eliminó. Sus cambios no se guardaron',
  ]);
});

test('what a lost answer hides is looked up before it is called refused', async () => {
  const { stored, phone } = await open(12);
  phone.damages = 'Rayón';
  bench.trouble.push({ path: 'order/update_order_basic_data', answer: 'lost', times: 1 });
  await expect(saveOrder(phone)).rejects.toThrow();
  const ask = globalThis.fetch;
  // There is nothing left to change.
  globalThis.fetch = (url, init) =>
    /update_order/.test(String(url)) ? Promise.resolve(new Response('0')) : ask(url, init);
  // A post would be answered 0 and give false. True comes from `catchUp`, which finds 'Rayón'
  // stored and clears the doubt, so `store` sends nothing.
  expect([await saveOrder(phone).finally(() => (globalThis.fetch = ask)), stored.damages]).toEqual([true, 'Rayón']);
});
