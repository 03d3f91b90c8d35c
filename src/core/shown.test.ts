/*
 * Checks that missing, unreadable and tiny values still give a presentable amount and quantity.
 */
import { expect, it } from 'vitest';
import { amountText, moneyText, quantityText } from './shown';

it.each([
  ['1234.5', '1,234.50', '1234.50'],
  [-0.001, '0.00', '-0.001'],
  ['0.3754', '0.38', '0.375'],
  [null, '0.00', '0'],
  [undefined, '0.00', '0'],
  ['sin monto', '0.00', '0'],
  [Number.NaN, '0.00', '0'],
])('shows %s as an amount, and never as "NaN" or "null"', (value, amount, quantity) => {
  // Without a symbol moneyText trims its leading blank, so it must equal the bare amount; -0.001
  // becomes "-0.00" and then loses its sign.
  expect([amountText(value), String(quantityText(value)), moneyText(null, value)]).toEqual([amount, quantity, amount]);
});
