/*
 * Runs sample amounts through inWords: zero, a bare hundred, one thousand, shortened UNO, round
 * millions and an amount with cents.
 */
import { expect, it } from 'vitest';
import { inWords } from './words';

it.each([
  [0, 'CERO'],
  [100, 'CIEN'],
  [1504, 'MIL QUINIENTOS CUATRO'],
  [21031.5, 'VEINTIÚN MIL TREINTA Y UNO CON 50/100'],
  [1275462, 'UN MILLÓN DOSCIENTOS SETENTA Y CINCO MIL CUATROCIENTOS SESENTA Y DOS'],
  [101000000, 'CIENTO UN MILLONES'],
])('says %d in words', (amount, words) => {
  expect(inWords(amount)).toBe(words);
});
