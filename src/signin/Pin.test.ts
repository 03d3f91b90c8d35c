/*
 * Types digits into Pin against the test backend and checks the requests, the moves, the toast and
 * the digits that remain.
 */
import { beforeEach, expect, it } from 'vitest';
import { lastToast, testBackend } from '../../backend/testing';
import { preferences } from '../platform/preferences';
import { Pin } from './Pin';

const bench = testBackend();
let pin: Pin;
/**
 * Each character becomes a call of its own that does not wait for the one before, like quick taps
 * on the keypad.
 */
const type = (digits: string) => Promise.all([...digits].map((digit) => pin.type(Number(digit))));

beforeEach(() => {
  preferences.remove('user');
  pin = new Pin();
});

it('signs in with the fourth digit and is remembered', async () => {
  // The fourth digit sends 1234; both nines find four digits in place and are ignored.
  await type('123499');
  expect(bench.requests).toEqual([{ path: 'pin_authenticate', body: { pin: '1234' } }]);
  expect(bench.moves).toEqual([['replace home', {}]]);
  expect(preferences.get('is_login')).toBe(true);
});

it('keeps a refused PIN, leading zeros too, until it is corrected', async () => {
  await type('0123');
  expect([lastToast(), pin.digits]).toEqual(['¡Error de autentificación! / Intente nuevamente', '0123']);
  expect(preferences.get('user')).toBeUndefined();
  pin.erase();
  expect([lastToast(), pin.digits]).toEqual(['', '012']);
  bench.trouble.push({ path: 'pin_authenticate', answer: 'drop' });
  // 012 and this 4 make four digits again, which sends a new request.
  await type('4');
  expect([lastToast(), pin.digits]).toEqual(['¡Error de conexión! / Revisa tu conexión a internet', '0124']);
});
