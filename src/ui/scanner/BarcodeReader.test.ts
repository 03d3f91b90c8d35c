/*
 * Drives the reader without a camera: each test calls the camera's callbacks by hand and looks at
 * what was delivered or at the state left behind. Time stands still unless a test moves it, so the
 * two-second rest can be tried to the millisecond.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { sounds } from '../../platform/sounds';
import { BarcodeReader } from './BarcodeReader';

let codes: string[];
let reader: BarcodeReader;

beforeEach(() => {
  vi.useFakeTimers();
  codes = [];
  reader = new BarcodeReader((code) => codes.push(code));
});
afterEach(() => vi.useRealTimers());

// Only 13 digits with a leading 0 lose that digit; 12 or 14 digits keep theirs.
it.each([
  ['an EAN-13 that is a UPC-A', '0012345678905', '012345678905'],
  ['any other EAN-13', '7441001600012', '7441001600012'],
  ['12 digits that begin with 0', '012345678905', '012345678905'],
  ['14 digits that begin with 0', '01234567890128', '01234567890128'],
])('hands over %s', (_case, read, code) => {
  reader.onBarCodeRead(read);
  expect(codes).toEqual([code]);
});

it('counts a product once while it stays in view for two seconds', () => {
  reader.onBarCodeRead('');
  // The reads fall at 0, 500, 1900 and 2100 ms. The first rests the reader until 2000, dropped
  // reads don't prolong that, and the fourth counts again. Had the empty read begun a rest, only
  // one would be left.
  for (const pause of [0, 500, 1400, 200]) {
    vi.advanceTimersByTime(pause);
    reader.onBarCodeRead('7441001600012');
  }
  expect(codes).toHaveLength(2);
});

it('below a window it neither beeps nor takes a code, nor that of the same product as soon as it closes', () => {
  const beep = vi.spyOn(sounds, 'scan').mockImplementation(() => undefined);
  let covered = true;
  reader = new BarcodeReader(
    (code) => codes.push(code),
    () => !covered,
  );
  // Not delivered, yet it begins the rest until 2000 ms: that is why the read at 500 is dropped
  // with the window gone, and the one at 2500 is taken.
  reader.onBarCodeRead('7441001600012');
  covered = false;
  vi.advanceTimersByTime(500);
  reader.onBarCodeRead('7441001600012');
  expect([codes, beep.mock.calls]).toEqual([[], []]);
  vi.advanceTimersByTime(2000);
  reader.onBarCodeRead('7441001600012');
  expect([codes, beep.mock.calls]).toEqual([['7441001600012'], [[]]]);
});

it('opens the camera afresh after a trouble, with the torch off', () => {
  reader.onReady(true);
  reader.handleTourch();
  reader.onTrouble('busy');
  expect([reader.flash, reader.troubleText?.action]).toEqual([false, 'Reintentar']);
  // Only 'settings' would leave the trouble and the count as they are.
  reader.retry();
  expect([reader.trouble, reader.attempt]).toEqual([null, 1]);
});
