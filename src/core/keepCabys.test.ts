/*
 * Chooses two codes for one product without waiting between them, delays or loses requests, and
 * compares what is shown, what is stored and whether a failure was told.
 */
import { expect, it } from 'vitest';
import { lastToast, testBackend } from '../../backend/testing';
import { keepCabys } from './keepCabys';

const bench = testBackend();

it.each([
  ['the last one is kept, however slow the first', [{ delay: 80 }], '3', '3'],
  ['a first one that is lost changes nothing', [{ answer: 'drop' as const }], '3', '3'],
  ['when both are lost the old one is back', [{ answer: 'drop' as const }, { answer: 'drop' as const }], '1', '1'],
])('of two codes chosen quickly %s', async (_, troubles, shownAtLast, stored) => {
  await bench.signIn();
  const [product] = bench.shop.products;
  const [one, two, three] = bench.shop.cabys;
  const names = new Map([one, two, three].map(({ code }, place) => [code, String(place + 1)]));
  product.cabys = one;
  for (const trouble of troubles) bench.trouble.push({ path: 'cabys/addCabysCode', times: 1, ...trouble });
  let shown = one.code;
  // Each undo knows only the code shown just before its own, so after two losses they must run
  // newest first: from 3 to 2, then from 2 to 1.
  const choose = (code: string) => {
    const before = shown;
    shown = code;
    return keepCabys(product.id, { code }, () => {
      shown = before;
    });
  };
  await Promise.all([choose(two.code), choose(three.code)]);
  expect([names.get(shown), names.get(product.cabys?.code ?? '')]).toEqual([shownAtLast, stored]);
  expect(lastToast() !== '').toBe(shownAtLast === '1');
});
