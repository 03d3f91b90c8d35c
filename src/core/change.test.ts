/*
 * Checks what a person is told and what the list does for each kind of answer to a change. New
 * rows are taken over only from an answer that says it was done; `undefined` means that nothing is
 * left to tell, so the list isn't touched.
 */
import { expect, it, vi } from 'vitest';
import { lastToast, testBackend } from '../../backend/testing';
import { showChange } from './change';

testBackend();

it.each<[answer: unknown, toast: string, shows: string]>([
  [{ state: 1, rows: ['b'] }, '¡Listo!', 'the new rows'],
  [{ state: true }, '¡Listo!', 'a fresh list'],
  [{ state: 0, rows: ['b'] }, '¡Error! / Intente nuevamente', 'a fresh list'],
  [{ message: 'Too Many Attempts.' }, '¡Error! / Intente nuevamente', 'a fresh list'],
  [null, '¡Error! / Intente nuevamente', 'a fresh list'],
  [0, '¡Error! / Intente nuevamente', 'a fresh list'],
  [undefined, '', 'the old rows'],
])('a change of a list answered with %j tells "%s" and shows %s', (answer, told, shows) => {
  const list = { replace: vi.fn(), start: vi.fn() };
  // `Object` turns null, undefined and 0 into objects without `rows`; taking `rows` from null
  // itself would throw.
  const { rows } = Object(answer) as { rows?: string[] };
  showChange(list, answer as { state: unknown }, rows, { done: '¡Listo!', refused: '¡Error!' });
  expect(lastToast()).toBe(told);
  // The brackets are, from outside in, the calls, the arguments of one call and the rows.
  expect(list.replace.mock.calls).toEqual(shows === 'the new rows' ? [[['b']]] : []);
  expect(list.start).toHaveBeenCalledTimes(shows === 'a fresh list' ? 1 : 0);
});
