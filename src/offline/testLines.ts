/*
 * Makes sample sale lines, sale heads and clients for tests of the offline store. Listed products
 * and their taxes are read from that store, so it has to be open and filled before soldLine runs,
 * while a typed line needs no store at all. The lines go into saleHead, which adds them up, so a
 * test should store a head with the same lines it was made from.
 */
import type { SaleLine } from '../api/pos';
import { addDays } from '../core/calendar';
import { getDate } from '../core/dates';
import { catalogueLine, fractionLine, quickLine, withQuantity } from '../sale/lines';
import { totalsOf } from '../sale/totals';
import { type OfflineTaxRow, selectedTax } from './store/documents';
import { insert, store } from './store/store';
import type { Fields, Row } from './store/tables';

type Shelf = Row<'product'> & Row<'product_company'>;

/**
 * The cast hides an empty result: an id without both a product and a product_company row gives
 * nothing, and soldLine would then build a line from taxes alone.
 */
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
  // Only fractionLine is given the quantity here, so withQuantity below sets it for both sorts of
  // line.
  const line = inFractions ? fractionLine(item, place, quantity, '') : catalogueLine(item, place);
  return { ...withQuantity(line, quantity), observation: '' };
}

export const typedLine = (name: string, price: number): SaleLine =>
  quickLine(
    { name, quantity: 1, price, real_price: price, apply_iva: 0, selected_taxes: [], observation: '', cabys_code: '' },
    1,
    { count: 2, currency: '₡' },
  );

/** Days may pass before a device has a connection again. */
export const SOLD = addDays(getDate(), -3);

/** What a sale holds besides its lines, when nothing special is wanted. */
export function saleHead(lines: readonly SaleLine[], values: Partial<Fields<'sales'>> = {}): Fields<'sales'> {
  // Lines are in base currency and the head in the document's, so each amount is multiplied by the
  // rate: a base total of 1000 at 0.002 is stored as 2. The given values are spread last and
  // replace even computed amounts, without the others being worked out again.
  const rate = values.currency_exchange ?? 1;
  const terms = { price_list: null, general_discount: null, service_charge: null, exempt: false };
  const { subtotal, discount, taxes, total } = totalsOf(lines, { ...terms, exoneration_percent: 0, country_id: 47 });
  return {
    company_id: 1,
    sales_from_id: 7,
    is_active: 1,
    is_paid: 1,
    date: `${SOLD} 10:00:00`,
    payment_type_id: 1,
    payed_with_cash: 1,
    amount_cash: total * rate,
    payment: total * rate,
    subtotal: subtotal * rate,
    discount: discount * rate,
    total_tax: taxes * rate,
    total: total * rate,
    is_general_discount: 0,
    discount_percent: 0,
    electronic_billing_document_type: 4,
    currency_id: 29,
    currency_exchange: rate,
    is_sync: 0,
    ...values,
  } as Fields<'sales'>;
}

/** A client made on this device, and the companies' link to it. */
export const newClient = (identification: string, company_id = 1): Promise<number> =>
  store.transaction(async (to) => {
    const client = { name: `Cliente ${identification}`, identification, identification_type: 1, is_new: 1 };
    // The client goes in first because its link needs the new id; one transaction keeps both or
    // neither.
    const client_id = await insert(to, 'client', client as Fields<'client'>);
    await insert(to, 'client_company', { client_id, company_id, created_by: 1, created_at: null, updated_at: null });
    return client_id;
  });
