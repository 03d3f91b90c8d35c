/*
 * Pins down how answers are read: which values count as done, and that an error report never
 * passes for data.
 */
import { expect, it } from 'vitest';
import { asList, asRecord, isDone } from './answers';

it.each([
  [true, true],
  [12, true],
  ['1', true],
  [{ state: 1 }, true],
  [false, false],
  ['0', false],
  [-1, false],
  [null, false],
  ['', false],
  [{}, false],
  [{ error: 'token_expired' }, false],
  [{ message: 'Too Many Attempts.' }, false],
  [{ state: 1, message: 'Guardado' }, true],
])('takes the answer %j for done: %s', (answer, done) => {
  expect(isDone(answer)).toBe(done);
});

// Without these errors a screen would show a failure as an empty list or a blank record.
it('never takes an error report for a list or a record', () => {
  expect(() => asList({ error: 'token_expired' })).toThrow();
  expect(() => asRecord({ error: 'token_expired' })).toThrow();
  expect(() => asRecord({ message: 'Too Many Attempts.' })).toThrow();
  expect(() => asRecord([])).toThrow();
  // A needed field that is null counts as missing.
  expect(() => asRecord<{ categories?: unknown }>({ categories: null }, 'categories')).toThrow();
});
