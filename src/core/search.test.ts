/*
 * Puts each row through both searches, the GLOB pattern in the test engine and the regular
 * expression in memory, and expects the same verdict from both.
 */
import { expect, it } from 'vitest';
import { openTestEngine } from '../platform/testEngine';
import { anywhere, finder, plain } from './search';

it.each([
  ['azucar', 'AZÚCAR Doña María', true],
  ['DONA', 'Azúcar Doña María', true],
  ['azu maria', 'Azúcar Doña María', true],
  ['maria azu', 'Azúcar Doña María', false],
  [' azúcar ', 'azucar', true],
  ['a_u', 'Azúcar', true],
  ['100%x', '100 cajas xl', true],
  ['[a]*', 'a', false],
  ['2.5', '245', false],
  ['(2.5)', 'Caja (2.5)', true],
  ['', 'x', true],
])('%s in "%s": %s, on the device and in memory alike', async (typed, text, found) => {
  const rows = await openTestEngine().getAllAsync<{ found: number }>('SELECT ? GLOB ? AS found', [
    text,
    anywhere(typed),
  ]);
  // The expression from `finder` has no accents or capitals, so the text must lose them too; GLOB
  // gets it raw, as its pattern lists each letter's forms.
  expect([rows[0].found === 1, finder(typed).test(plain(text))]).toEqual([found, found]);
});
