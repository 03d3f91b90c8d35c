/*
 * Checks the prorrata report through a running test backend: it signs in, puts two prepared sales
 * in place of the shop's own, fetches the page by its address and compares the figures.
 */
import { expect, it } from 'vitest';
import { prorrataAddress } from '../src/api/electronicBilling';
import { getDate } from '../src/core/dates';
import { preferences } from '../src/platform/preferences';
import { lineOf } from './lines';
import type { Sale } from './records';
import { testBackend } from './testing';

const bench = testBackend();

async function report(activity_id: number, company_id = 1): Promise<string[]> {
  preferences.set({ api_image: `${bench.url}/` });
  const page = await (await fetch(prorrataAddress(company_id, activity_id, getDate(), getDate()))).text();
  // Only the right-aligned cells hold figures, so this depends on the page's markup. A refusal has
  // no such cells and gives an empty list.
  return [...page.matchAll(/right">(.*?)</g)].map(([, value]) => value);
}

it('divides what one activity has sold with taxes from what it sold without', async () => {
  await bench.signIn();
  const { sales, products } = bench.shop;
  const goods = { ...products[0], discount: 0, price: '100.00', apply_iva: 1 as const };
  const taxed = { ...lineOf(goods, 3, 1), price: 100, discount_percent: 0 };
  // A fixed 13 % makes the expected tax 39 on 3 × 100, whatever rate the product came with.
  taxed.selected_taxes = taxed.selected_taxes.map((tax) => ({ ...tax, tax_rate: { ...tax.tax_rate, percent: 13 } }));
  const lines = [taxed, { ...taxed, quantity: 1, apply_iva: 0 as const, selected_taxes: [] }];
  // The total_tax must not be 0, or the report would treat the customer as exempt.
  const sale: Sale = { ...sales[0], date: `${getDate()} 08:00:00`, rate: 1, lines, total_tax: 39 };
  // The first sale has 300 taxed and 100 exempt, so 75 %; the second has only the taxed line, so
  // 100 %.
  bench.shop.sales = [
    { ...sale, economic_activity_id: 1 },
    { ...sale, economic_activity_id: 2, lines: lines.slice(0, 1) },
  ];
  expect(await report(1)).toEqual(['300.00', '39.00', '100.00', '75 %']);
  expect(await report(2)).toEqual(['300.00', '39.00', '0.00', '100 %']);
  // Of a company that isn't the reader's own it says nothing.
  expect(await report(1, 9)).toEqual([]);
});
