/*
 * Checks `Optimistic` against a simulated back end that notes each request and takes its answers
 * from a queue. `part` ties the two together: a `set` on the mark ends in the sending function,
 * and the tests compare its notes with what is shown and told. The toasts live in the shared
 * `dialogs`, so they are put away before each test.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { ConnectionError } from '../api/request';
import { dialogs } from '../platform/dialogs';
import { Optimistic } from './Optimistic';

interface Mark {
  status: number;
  quantity: string;
}

/** A part that is on an order or not, as the workshop's back end keeps it. */
function part(answers: (boolean | Error)[] = []) {
  const requests: string[] = [];
  let id = 0;
  const mark = new Optimistic<Mark>({ status: 0, quantity: '' }, async ({ status, quantity }) => {
    // `id` stays 0 until a request succeeds, so the first goes out as an add; after that, status 0
    // is a removal and any other an update.
    const kind = id ? (status ? 'update' : 'remove') : 'add';
    requests.push(`${kind} ${status} ${quantity}`.trim());
    await Promise.resolve();
    // An empty queue means success. `??` replaces only a missing answer, so a `false` still counts
    // as a refusal.
    const answer = answers.shift() ?? true;
    if (answer instanceof Error) throw answer;
    if (answer) id = status ? 55 : 0;
    return answer;
  });
  return { mark, requests };
}

beforeEach(() => dialogs.hideAll());

it('shows a touch at once, and sends the newest state after what is on its way', async () => {
  const { mark, requests } = part();
  void mark.set({ status: 1, quantity: '' });
  // Quantity 1 is never sent: the first request is still running, and when it ends `value` already
  // holds 12.
  void mark.set({ status: 1, quantity: '1' });
  const done = mark.set({ status: 1, quantity: '12' });
  expect(mark.value.quantity).toBe('12');
  expect(mark.busy).toBe(true);
  expect(await done).toBe(true);
  expect(requests).toEqual(['add 1', 'update 1 12']);
  expect(mark.busy).toBe(false);
  await mark.set({ status: 1, quantity: '12' });
  expect(requests).toHaveLength(2);
});

it.each([
  ['refused', false, '¡Ha sucedido un error inesperado!'],
  ['not sent', new ConnectionError(), '¡Error de conexión!'],
])('returns to what is stored and tells when it was %s', async (_, answer, told) => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const { mark, requests } = part([true, answer]);
  await mark.set({ status: 1, quantity: '' });
  expect(await mark.set({ status: 3, quantity: '' })).toBe(false);
  expect(mark.value.status).toBe(1);
  expect(dialogs.toasts.map(({ title }) => title)).toEqual([told]);
  // It may have been done all the same: also what seems to be stored goes out.
  await mark.set({ status: 1, quantity: '' });
  // The request just before has ended the doubt, and the value equals the stored one, so nothing
  // goes out here.
  await mark.set({ status: 1, quantity: '' });
  expect(requests).toEqual(['add 1', 'update 3', 'update 1']);
});

it('takes a reload only while nothing is on its way', async () => {
  const { mark } = part();
  const done = mark.set({ status: 2, quantity: '' });
  mark.load({ status: 0, quantity: '' });
  expect(mark.value.status).toBe(2);
  await done;
  mark.load({ status: 3, quantity: '4' });
  expect(mark.value).toEqual({ status: 3, quantity: '4' });
});
