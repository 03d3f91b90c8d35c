/*
 * Puts each text through both functions at once, so that a refused amount and what is said of it
 * are held to agree.
 */
import { expect, it } from 'vitest';
import { NO_THOUSANDS } from '../core/money';
import { misread, moneyIn } from './typed';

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
