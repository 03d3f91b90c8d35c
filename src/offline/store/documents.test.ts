/*
 * Sells, voids and bills through the real store functions on a test store, then reads the tables
 * back, so what is checked is the rows and not only the returned values. Most tests write or read
 * the stock of one product, sell it through `storeSale` and compare what is left. The proforma
 * test passes the id from `storeProform` on to `storeSale`, which ties both documents together.
 */
import { expect, it } from 'vitest';
import { testBackend } from '../../../backend/testing';
import { saleHead, shelf, soldLine, typedLine } from '../testLines';
import { testStore } from '../testStore';
import { storeProform, storeSale, voidSale } from './documents';
import { store } from './store';
import type { Fields } from './tables';

const bench = testBackend();
testStore(bench);

const ARROZ = 100001;
const count = async (table: string) => (await store.first<{ n: number }>(`SELECT count(*) AS n FROM ${table}`))?.n;

/** Units, loose fractions and fractions in a unit; what is sold; what is left. */
it.each([
  [[5, 3, 10], 7, [4, 6]],
  [[0, 3, 10], 5, [0, -2]],
  [[-1, 0, 10], 5, [-1, -5]],
  [[2, 0, 12], 12, [1, 0]],
  [[3, 1, 4], 2, [2, 3]],
  [[3, 1, 0], 2, [3, 1]],
])(
  'takes fractions from %j: %i sold leave %j, and a void puts them back once',
  async ([quantity, loose, perUnit], sold, left) => {
    await store.run(
      'UPDATE product_company SET quantity = ?, current_fragment_quantity = ?, fragments_per_unit = ? WHERE product_id = ?',
      [quantity, loose, perUnit, ARROZ],
    );
    // `frag` is stored as `is_fragment`, so the 7 of the first row are fractions: 5 * 10 + 3 - 7 =
    // 46, which is 4 units and 6 loose.
    const line = { ...(await soldLine(ARROZ, sold)), frag: 1 };
    const id = await storeSale(saleHead([line]), [line]);
    const stock = async () => {
      const row = await shelf(ARROZ);
      return [row.quantity, row.current_fragment_quantity];
    };
    expect(await stock()).toEqual(left);
    // The calls run in order: the first clears `is_active`, so the second matches no row and
    // returns no goods.
    expect([await voidSale(id), await voidSale(id)]).toEqual([true, false]);
    expect(await stock()).toEqual([quantity, loose]);
  },
);

it('lowers the stock line by line when a product is sold in both forms', async () => {
  await store.run('UPDATE product_company SET quantity = 5, current_fragment_quantity = 3, fragments_per_unit = 10');
  // The fractions leave 4 units and 6 loose, then the two whole units leave 2 and 6.
  const lines = [{ ...(await soldLine(ARROZ, 7)), frag: 1 }, await soldLine(ARROZ, 2), typedLine('Flete', 500)];
  await storeSale(saleHead(lines), lines);
  expect(await shelf(ARROZ)).toMatchObject({ quantity: 2, current_fragment_quantity: 6 });
});

it('stores a sale whole or not at all', async () => {
  const line = await soldLine(ARROZ, 2);
  const before = (await shelf(ARROZ)).quantity;
  // The sale and its line are inserted before their taxes, so this fails halfway. It needs a line
  // with at least one tax.
  await store.run('DROP TABLE sales_item_tax_detail');
  await expect(storeSale(saleHead([line]), [line])).rejects.toThrow();
  expect([await count('sales'), await count('sales_item'), (await shelf(ARROZ)).quantity]).toEqual([0, 0, before]);
});

it('marks the proforma that was billed, and works totals out afresh', async () => {
  // Total and discount are stale on purpose; only the percentage may reach the store.
  const line = { ...(await soldLine(ARROZ, 2)), total: 1, discount: 7, discount_percent: 5 };
  const id = await storeProform({ company_id: 1, is_active: 1, is_paid: 0 } as Fields<'proform'>, [line]);
  await storeSale(saleHead([line]), [line], id);
  expect(await store.first('SELECT is_paid FROM proform')).toEqual({ is_paid: 1 });
  const total = Number(line.price) * 2;
  expect(await store.first('SELECT total, discount, discount_percent FROM proform_item')).toEqual({
    total,
    discount: 0,
    discount_percent: 5,
  });
  // In a sale's line `discount` holds the percentage, unlike in the proforma's.
  expect(await store.first('SELECT total, discount FROM sales_item')).toEqual({ total, discount: 5 });
});
