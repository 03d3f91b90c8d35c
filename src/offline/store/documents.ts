import { decimal, isSet, whole } from '../../api/answers';
import type { SaleLine, SelectedTax } from '../../api/pos';
import { goodsOf, sameGoods } from '../../checkout/goods';
import { leave, triesOf } from '../../checkout/sentSales';
import { noteUnsentSale } from '../../core/unsentSales';
import type { Statements } from '../../platform/database';
import { unitPrice } from '../../sale/lines';
import { noteSent } from '../transfer/Transfer';
import { returnStock, takeStock } from './stock';
import { insert, store } from './store';
import type { Fields, Row } from './tables';

/** A tax as the store's queries give it: one flat row for the tax with its rate. */
export interface OfflineTaxRow {
  tax_id: number;
  tax_code: string;
  tax_name: string;
  tax_is_enable: number;
  tax_rate_id: number;
  tax_rate_name: string;
  tax_rate_code: string;
  tax_rate_percent: number;
  tax_rate_is_enable: number;
}

/** The same tax as every amount of the app is worked out with it. */
export const selectedTax = (row: OfflineTaxRow): SelectedTax => ({
  tax: { id: row.tax_id, name: row.tax_name, code: row.tax_code, is_enable: row.tax_is_enable },
  tax_rate: {
    id: row.tax_rate_id,
    name: row.tax_rate_name,
    code: row.tax_rate_code,
    is_enable: row.tax_rate_is_enable,
    percent: row.tax_rate_percent,
  },
});

/** What a line is in the store, whatever document it belongs to. All of it is in base currency. */
const lineFields = (line: SaleLine, company_id: number) => ({
  product_id: whole(line.id),
  name: line.name,
  price: decimal(line.real_price),
  quantity: decimal(line.quantity),
  // Worked out afresh: a line that was changed may still hold an earlier total.
  total: unitPrice(line) * decimal(line.quantity),
  apply_iva: isSet(line.apply_iva) ? 1 : 0,
  company_id,
  observation: line.observation,
  is_fragment: isSet(line.frag) ? 1 : 0,
});

const taxFields = ({ tax, tax_rate }: SelectedTax) => ({
  tax_id: tax.id,
  tax_rate_id: tax_rate.id,
  percent: decimal(tax_rate.percent),
});

/** `latest_id`: the latest sale that the back end had before. */
export const writeDownSent = (to: Statements, sales_id: number, latest_id: number) =>
  to.run('INSERT INTO sales_upload (sales_id, sent_at, latest_id, is_followed) VALUES (?, ?, ?, 0)', [
    sales_id,
    noteSent(`sale ${sales_id}`),
    latest_id,
  ]);

/**
 * Stores a sale with its lines and their taxes, takes the goods from the stock and marks the proforma that it came
 * from, all or nothing. What was tried with a connection before counts as sent. The id is the sale's number on this
 * device.
 */
export async function storeSale(
  sale: Fields<'sales'>,
  lines: readonly SaleLine[],
  proform_id: number | null = null,
  began?: number,
): Promise<number> {
  noteUnsentSale();
  const company_id = whole(sale.company_id);
  const goods = goodsOf(lines);
  const tries = triesOf(company_id, goods, began);
  const isSame = tries.some((lost) => sameGoods(lost.goods, goods));
  const id = await store.transaction(async (to) => {
    const sales_id = await insert(to, 'sales', sale);
    for (const line of lines) {
      const item = { sales_id, ...lineFields(line, company_id), discount: decimal(line.discount_percent) || 0 };
      const sales_item_id = await insert(to, 'sales_item', item);
      for (const tax of line.selected_taxes) {
        await insert(to, 'sales_item_tax_detail', { sales_item_id, ...taxFields(tax) });
      }
      await takeStock(to, company_id, [item]);
    }
    if (proform_id !== null) await to.run('UPDATE proform SET is_paid = 1 WHERE id = ?', [proform_id]);
    if (isSame) await writeDownSent(to, sales_id, tries[0].after);
    return sales_id;
  });
  if (tries.length > 0) leave(tries, isSame ? { upload: id } : { billed: -id });
  return id;
}

/** A proforma takes nothing from the stock. The id is its number. */
export const storeProform = (proform: Fields<'proform'>, lines: readonly SaleLine[]): Promise<number> =>
  store.transaction(async (to) => {
    const proform_id = await insert(to, 'proform', proform);
    for (const line of lines) {
      const discounts = { discount: 0, discount_percent: decimal(line.discount_percent) || 0 };
      const item = { proform_id, ...lineFields(line, whole(proform.company_id)), ...discounts };
      const proform_item_id = await insert(to, 'proform_item', item);
      for (const tax of line.selected_taxes) {
        await insert(to, 'proform_item_tax_detail', { proform_item_id, ...taxFields(tax) });
      }
    }
    return proform_id;
  });

export const linesOfSale = (from: Statements, sales_id: number): Promise<Row<'sales_item'>[]> =>
  from.all('SELECT * FROM sales_item WHERE sales_id = ? ORDER BY id', [sales_id]);

/**
 * Voids a sale and puts its goods back, once: false when it was voided already, or when the back end has it or may
 * have it.
 */
export const voidSale = (sales_id: number): Promise<boolean> =>
  store.transaction(async (to) => {
    const { changes } = await to.run(
      `UPDATE sales SET is_active = 0 WHERE id = ? AND is_active = 1 AND is_sync = 0
       AND id NOT IN (SELECT sales_id FROM sales_upload)`,
      [sales_id],
    );
    if (changes === 0) return false;
    const sale = await to.first<Row<'sales'>>('SELECT company_id FROM sales WHERE id = ?', [sales_id]);
    await returnStock(to, whole(sale?.company_id), await linesOfSale(to, sales_id));
    return true;
  });

export const voidProform = async (id: number): Promise<boolean> =>
  (await store.run('UPDATE proform SET is_active = 0 WHERE id = ? AND is_active = 1 AND is_paid = 0', [id])).changes >
  0;
