/*
 * Checks how the two prices of a `PricePair` follow each other, and how figures are split into
 * subtotal and tax. The pairs start from zero and have no form behind them. Several tests change
 * the `taxed` object after the pair was built, which works because the pair keeps that object and
 * reads it anew at each change.
 */
import { expect, test } from 'vitest';
import { figuresOf, PricePair } from './PricePair';

const VAT = { percent: '13.00' };

// Taxes compound: 100 with 13 % is 113, and 1 % on top of that gives 114.13, not 114. In the third
// row 5243.25 × 1.02 is 5348.115, and the half cent goes up. `apply_iva` counts the same as a
// number and as a text, and an empty price as zero.
test.each([
  ['100', [VAT], 1, '113.00'],
  ['100', [VAT, { percent: 1 }], 1, '114.13'],
  ['5243.25', [{ percent: 2 }], 1, '5348.12'],
  ['1500,40', [VAT], 1, '1695.45'],
  ['1234567.89', [VAT], 1, '1395061.72'],
  ['100', [VAT], 0, '100.00'],
  ['100', [VAT], '1', '113.00'],
  ['100', [VAT], '0', '100.00'],
  ['', [VAT], 1, '0.00'],
])('%s without %j, applied: %s, is %s with them', (net, tax_list, apply_iva, gross) => {
  const pair = new PricePair({ apply_iva, tax_list }, 0, 0);
  pair.typeNet(net);
  expect([pair.net, pair.gross, pair.wrong]).toEqual([net.replace(',', '.'), gross, false]);
});

// A stored price leaves the net unrounded, hence `toBeCloseTo`. A typed one gives cents: 1000 /
// 1.13 is 884.96, and back again 1000.0048, so the gross returns as 1000.00 and no longer as
// typed.
test('the other way round, and with the taxes switched off and on', () => {
  const taxed = { apply_iva: 1, tax_list: [VAT] };
  const pair = new PricePair(taxed, 0, 0);
  pair.show('113.00');
  expect(pair.net).toBeCloseTo(100, 9);
  pair.typeGross('1000');
  expect([pair.net, pair.gross]).toEqual(['884.96', '1000']);
  taxed.apply_iva = 0;
  pair.reckon();
  expect(pair.gross).toBe('884.96');
  taxed.apply_iva = 1;
  pair.reckon();
  expect(pair.gross).toBe('1000.00');
});

// With three digits after the point it could be ten or ten thousand, so the other price becomes
// zero rather than a guess.
test('what could be misread is marked, and counts for nothing', () => {
  const pair = new PricePair({ apply_iva: 1, tax_list: [VAT] }, 0, 0);
  pair.typeGross('10.000');
  expect([pair.net, pair.marks.gross, pair.wrong]).toEqual(['0.00', 'Escriba el monto sin separar los miles', true]);
  pair.typeNet('1.2.3');
  expect([pair.gross, pair.marks]).toEqual(['0.00', { net: true, gross: false }]);
});

// While taxes apply, `reckon` leaves an unreadable gross where it is. Once they are off its field
// is hidden, so the text moves to the net, where its mark can still be seen.
test.each([
  ['15.000', { tax_list: [VAT, VAT] }, '0.00', '15.000'],
  ['15.000', { apply_iva: 0 }, '15.000', '0.00'],
  ['1.2.3', { tax_list: [] }, '0.00', '1.2.3'],
])('%s with taxes stays to be told of when %j comes after it', (typed, change, net, gross) => {
  const taxed = { apply_iva: 1, tax_list: [VAT] };
  const pair = new PricePair(taxed, 0, 0);
  pair.typeGross(typed);
  Object.assign(taxed, change);
  pair.reckon();
  expect([pair.net, pair.gross, pair.wrong]).toEqual([net, gross, true]);
});

// Total and subtotal are each rounded from the exact product, and the tax is what lies between:
// 10.05 × 0.5 is 5.025, so 5.03, less 4.45 leaves 0.58.
test('figures add up in cents', () => {
  const taxed = { apply_iva: 1, tax_list: [VAT] };
  expect(figuresOf('113.00', '2', taxed)).toEqual({ subtotal: 200, tax: 26, total: 226 });
  expect(figuresOf('113.00', '2', taxed, true)).toEqual({ subtotal: 226, tax: 0, total: 226 });
  expect(figuresOf('10.05', '0,5', taxed)).toEqual({ subtotal: 4.45, tax: 0.58, total: 5.03 });
  expect(figuresOf('113.00', '', taxed)).toEqual({ subtotal: 0, tax: 0, total: 0 });
});
