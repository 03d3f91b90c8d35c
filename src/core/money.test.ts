/*
 * Pins down the sums and the texts made of amounts, prices and quantities. Results are compared to
 * the last binary digit, so even a reordered multiplication can fail a case. The shown texts and
 * the rounding by cents have tables of their own, because they treat half a cent differently.
 */
import { describe, expect, it } from 'vitest';
import type { SelectedTax } from '../api/pos';
import {
  cents,
  currencyFormat,
  getExoneration,
  getQuantity,
  getSelectedIvaPrice,
  getTaxesListPercent,
  getTotalPercents,
  priceFormat,
  removeIva,
  removeTaxesList,
} from './money';

const taxes = (...percents: (number | string)[]) =>
  percents.map((percent) => ({ tax_rate: { percent } }) as SelectedTax);

describe('taxes', () => {
  // Taxes build on each other: 13 and 1 on 1000 give 1130, then 1141.3. An exoneration is capped
  // by each tax's own rate, so 5 against both gives 50 plus 1 % of 1130, 61.3. Without taxes the
  // amount comes back as it was, even a text.
  it.each([
    [getSelectedIvaPrice(1000, taxes(13)), 1130],
    [getSelectedIvaPrice(1000, taxes(13, '1')), 1141.3],
    [getTaxesListPercent(1000, taxes(13, 1)), 141.3],
    [getSelectedIvaPrice('8849.56', taxes(13)), 10000.0028],
    [removeTaxesList(1130, taxes(13)), 1000.0000000000001],
    [removeTaxesList(10000, taxes(13)), 8849.557522123894],
    [removeTaxesList(1143, taxes(13, 1)), 1001.489529483922],
    [removeTaxesList(1143, taxes(1, 13)), 1001.4895294839218],
    [removeIva(113, 13), 100.00000000000001],
    [getTotalPercents(3, 7), 0.21000000000000002],
    [getExoneration(1000, taxes(13), 10), 100],
    [getExoneration(1000, taxes(13), 13), 130],
    [getExoneration(1000, taxes(13), 100), 130],
    [getExoneration(1000, taxes(13, 1), 5), 61.3],
    [getSelectedIvaPrice('1000', []), '1000'],
    [removeTaxesList('1000', []), '1000'],
    [getTaxesListPercent(1000, []), 0],
  ])('gives %d exactly', (result, expected) => {
    expect(result).toBe(expected);
  });

  it('gives no number for a tax without its rate, and fails nowhere', () => {
    const nameless = [{ tax_rate: null } as unknown as SelectedTax];
    const sums = [getSelectedIvaPrice, removeTaxesList, getTaxesListPercent].map((sum) => sum(1130, nameless));
    expect([...sums, getExoneration(1130, nameless, 13)]).toEqual(Array(4).fill(Number.NaN));
  });
});

// 1.005 lies just below the half in binary and shows 1.00, while 0.125 is exact and goes up. A
// text is read only as far as its comma.
it.each([
  [100000, '100,000.00'],
  [-1234.5, '-1,234.50'],
  [-123, '-123.00'],
  [1000.0000000000001, '1,000.00'],
  [0.125, '0.13'],
  [1.005, '1.00'],
  [2.675, '2.67'],
  [0.005, '0.01'],
  [-0.001, '-0.00'],
  [-0, '0.00'],
  [1e21, '1e+21'],
  ['1,234.50', '1.00'],
  [undefined, 'NaN'],
])('shows the amount %s as %s', (value, text) => {
  expect(currencyFormat(value)).toBe(text);
});

it.each([
  [0.75221, 10000, '0.75221'],
  ['0.75221', 100, '0.75'],
  [10 / 3, 3, '3.33'],
  [1234.125, 5000, '1,234.125'],
  [0, 10000, '0.00'],
  [0.750001, 1e6, '0.75'],
])('shows the price %s of %i as %s', (price, quantity, text) => {
  expect(priceFormat(price, quantity)).toBe(text);
});

// Whole quantities come back as numbers, others as texts with two decimals. toBe tells -0 from 0,
// so '-0' has to lose its sign.
it.each([
  ['2.00', 2],
  ['2.5', '2.50'],
  [-3, -3],
  [3391.5, '3391.50'],
  ['-0', 0],
  [0.5, '0.50'],
  [0.0000005, '0.00'],
  [1.1 * 3, '3.30'],
  ['abc', 'NaN'],
])('shortens the quantity %s to %s', (value, result) => {
  expect(getQuantity(value)).toBe(result);
});

// Unlike the shown amounts, 1.005 goes up here, and so does 1217.1249999999998, a half that lost a
// little in binary. Rounding in two steps would carry 1051459904.8645 to .865 and then to .87.
it.each([
  [113.035, 113.04],
  [1.005, 1.01],
  [-1.005, -1.01],
  [1217.1249999999998, 1217.13],
  [1217.1249, 1217.12],
  [99999999.995, 100000000],
  [1051459904.8645, 1051459904.86],
])('rounds %s once, to %s', (amount, rounded) => {
  expect(cents(amount)).toBe(rounded);
});
