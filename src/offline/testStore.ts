import { beforeEach, vi } from 'vitest';
import { press, type testBackend } from '../../backend/testing';
import type { SaleLine } from '../api/pos';
import { setEngine } from '../platform/database';
import { dialogs } from '../platform/dialogs';
import { catalogueLine, fractionLine, quickLine, withQuantity } from '../sale/lines';
import { type OfflineTaxRow, selectedTax } from './store/documents';
import { downloadStore } from './store/download';
import { openStore, store } from './store/store';
import type { Fields, Row } from './store/tables';
import { openTestEngine } from './testEngine';
import { Transfer } from './transfer/Transfer';

/** An empty device before each test, signed in to both companies. */
export function testDevice(bench: ReturnType<typeof testBackend>): void {
  setEngine(async () => openTestEngine());
  beforeEach(async () => {
    await store.close();
    await bench.signIn('gerencia@tarvelo.cr');
  });
}

/** The same with a complete store. */
export function testStore(bench: ReturnType<typeof testBackend>): void {
  testDevice(bench);
  beforeEach(async () => {
    await downloadStore(new Transfer());
    await openStore();
    bench.requests.length = 0;
  });
}

/** Waits for a question and taps its button. */
export async function answer(label: string): Promise<string> {
  await vi.waitFor(() => {
    if (!dialogs.question) throw new Error(`no question for "${label}"`);
  });
  const { title = '', message = '' } = dialogs.question ?? {};
  press(label);
  return `${title} ${message}`;
}

type Shelf = Row<'product'> & Row<'product_company'>;

export const shelf = async (id: number): Promise<Shelf> =>
  (await store.first<Shelf>(
    'SELECT pc.*, p.* FROM product_company pc JOIN product p ON p.id = pc.product_id WHERE p.id = ?',
    [id],
  )) as Shelf;

/** A line as the offline sale makes it from a listed product. */
export async function soldLine(id: number, quantity: number, inFractions = false): Promise<SaleLine> {
  const product = await shelf(id);
  const taxes = await store.all<OfflineTaxRow>(
    `SELECT t.id AS tax_id, t.code AS tax_code, t.name AS tax_name, t.is_enable AS tax_is_enable, r.id AS tax_rate_id,
       r.name AS tax_rate_name, r.code AS tax_rate_code, r.percent AS tax_rate_percent, r.is_enable AS tax_rate_is_enable
     FROM product_company_tax pt JOIN tax t ON t.id = pt.tax_id JOIN tax_rate r ON r.id = pt.tax_rate_id
     WHERE pt.product_id = ? ORDER BY pt.id`,
    [id],
  );
  const item = { ...product, modifiers: [], selected_taxes: taxes.map(selectedTax) } as never;
  const place = { count: 1, currency: '₡' };
  const line = inFractions ? fractionLine(item, place, quantity, '') : catalogueLine(item, place);
  return { ...withQuantity(line, quantity), observation: '' };
}

export const typedLine = (name: string, price: number): SaleLine =>
  quickLine(
    { name, quantity: 1, price, real_price: price, apply_iva: 0, selected_taxes: [], observation: '', cabys_code: '' },
    1,
    { count: 2, currency: '₡' },
  );

/** What a sale holds besides its lines, when nothing special is wanted. */
export const saleHead = (lines: readonly SaleLine[], values: Partial<Fields<'sales'>> = {}): Fields<'sales'> => {
  const rate = values.currency_exchange ?? 1;
  const subtotal = lines.reduce((sum, { total }) => sum + Number(total), 0) * rate;
  const total = lines.reduce((sum, { real_price, quantity }) => sum + Number(real_price) * Number(quantity), 0) * rate;
  return {
    company_id: 1,
    sales_from_id: 7,
    is_active: 1,
    is_paid: 1,
    date: '2026-12-23 10:00:00',
    payment_type_id: 1,
    payed_with_cash: 1,
    amount_cash: total,
    payment: total,
    subtotal,
    discount: 0,
    total_tax: total - subtotal,
    total,
    is_general_discount: 0,
    discount_percent: 0,
    electronic_billing_document_type: 4,
    currency_id: 1,
    currency_exchange: rate,
    is_sync: 0,
    ...values,
  } as Fields<'sales'>;
};
