/*
 * Pins down how typed text becomes a quantity or an amount of money, and which refusals are
 * explained to the person.
 */
import { expect, it } from 'vitest';
import { amountIn, misread, moneyIn, NO_THOUSANDS, numericValue } from './typed';

// `toEqual` takes NaN as equal to NaN, so a refused text is compared like a number.
it.each([
  ['10000', 10000, 10000],
  ['10,50', 10.5, 10.5],
  ['10.50', 10.5, 10.5],
  [' ,5', 0.5, 0.5],
  ['0,375', 0.375, 0.375],
  ['10,0005', 10.0005, 10.0005],
  ['10,000', 10, Number.NaN],
  ['15.000', 15, Number.NaN],
  ['1234,567', 1234.567, Number.NaN],
  ['1.000,50', Number.NaN, Number.NaN],
  ['-3', Number.NaN, Number.NaN],
  ['', Number.NaN, Number.NaN],
])('reads "%s" as the quantity %d and the amount of money %d', (typed, quantity, money) => {
  expect([amountIn(typed), moneyIn(typed)]).toEqual([quantity, money]);
});

// "1.2.3" and "mil" are refused too, but neither looks like separated thousands, so nothing is
// said.
it.each([
  ['10,000', NO_THOUSANDS],
  ['1,234,567', NO_THOUSANDS],
  ['1,234.50', NO_THOUSANDS],
  ['1.234.567,50', NO_THOUSANDS],
  ['1.2.3', undefined],
  ['mil', undefined],
])('no amount is taken from "%s", and who separated the thousands is told so', (text, said) => {
  expect([moneyIn(text), misread(text)]).toEqual([Number.NaN, said]);
});

it('takes the first comma typed as the decimal point', () => {
  expect(numericValue('1,234,5')).toBe('1.234,5');
});
