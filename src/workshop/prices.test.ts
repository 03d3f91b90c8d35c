/*
 * Checks that removing taxes undoes adding them, and what `getFloat` makes of back-end numbers.
 */
import { expect, test } from 'vitest';
import { addTaxesList, getFloat, removeTaxesList } from './prices';

const taxes = [{ percent: '13.00' }, { percent: 1 }];

test('taxes compound, and count only where they apply', () => {
  // 100 × 1.13 × 1.01 = 114.13, where the summed rates would give 114.
  expect(addTaxesList(100, taxes, 1)).toBeCloseTo(114.13, 10);
  expect(removeTaxesList(addTaxesList('2500.50', taxes, 1), taxes, 1)).toBeCloseTo(2500.5, 9);
  expect(addTaxesList('100', taxes, 0)).toBe('100');
  expect(addTaxesList(100, taxes, true)).toBe(100);
  expect(addTaxesList(null, taxes, 1)).toBe(0);
});

// 1.005 is held slightly below itself and rounds down; 0.125 is exact and rounds up.
test.each([
  ['1,234.50', '1234.50'],
  ['1,234,567', '1234567.00'],
  [1234567.891, '1234567.89'],
  ['1.005', '1.00'],
  [0.125, '0.13'],
  ['', 0],
  [null, 0],
])('the back end writes %s, which is %s', (text, amount) => expect(getFloat(text)).toBe(amount));
