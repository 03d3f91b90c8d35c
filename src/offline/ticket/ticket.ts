/*
 * Builds the record for a printed receipt from rows in the device's store, for sales and proformas
 * alike. KINDS gives the table names, from which the queries also form their foreign keys.
 * ticketOf reads the head first, since its company, client and currency ids lead to the other
 * rows, and then has linesOf join the items with the taxes charged on them. Rows that are gone
 * from the catalogue leave defaults in the record; only a missing head stops it.
 */
import { decimal, whole } from '../../api/answers';
import type { SelectedTax } from '../../api/pos';
import type { TicketLine, TicketPrintRecord } from '../../api/print';
import { OfflineLookupTables } from '../../core/lookupTables';
import { withoutTaxes } from '../../sale/lines';
import { type OfflineTaxRow, selectedTax } from '../store/documents';
import { store } from '../store/store';
import type { Row } from '../store/tables';

/** Where a document's parts are stored, and how a ticket calls them. */
export const KINDS = {
  sale: { head: 'sales', item: 'sales_item', tax: 'sales_item_tax_detail' },
  proform: { head: 'proform', item: 'proform_item', tax: 'proform_item_tax_detail' },
} as const;

export type Kind = keyof typeof KINDS;

/**
 * Proforma columns are partial because the same query also reads sales_item, whose rows may lack
 * them.
 */
type Item = Row<'sales_item'> & Partial<Row<'proform_item'>>;

/** What belongs to the document's line or tax, with what the catalogue still knows of it. */
const itemsOf = (kind: Kind, id: number) =>
  store.all<Item & { code: string | null; product_unit_type_id: number | null }>(
    `SELECT i.*, p.code, p.product_unit_type_id FROM ${KINDS[kind].item} i
     LEFT JOIN product p ON p.id = i.product_id WHERE i.${KINDS[kind].head}_id = ? ORDER BY i.id`,
    [id],
  );

/** With the percent that was charged, whatever the rate is today. */
export const taxesOf = (kind: Kind, id: number) =>
  store.all<OfflineTaxRow & { item_id: number }>(
    `SELECT d.${KINDS[kind].item}_id AS item_id, d.percent AS tax_rate_percent,
       d.tax_id, t.code AS tax_code, t.name AS tax_name, t.is_enable AS tax_is_enable,
       d.tax_rate_id, r.code AS tax_rate_code, r.name AS tax_rate_name, r.is_enable AS tax_rate_is_enable
     FROM ${KINDS[kind].tax} d JOIN ${KINDS[kind].item} i ON i.id = d.${KINDS[kind].item}_id
     LEFT JOIN tax t ON t.id = d.tax_id LEFT JOIN tax_rate r ON r.id = d.tax_rate_id
     WHERE i.${KINDS[kind].head}_id = ? ORDER BY d.id`,
    [id],
  );

/**
 * Gives the entry's text, or the id itself as a whole number when the list has no such entry or
 * the entry lacks that key. A null id falls back to 0, so a line without a product gets unit 0 and
 * a sale without a client gets identification type 0.
 */
const nameIn = (list: readonly { id: number }[], key: string, id: unknown): string | number => {
  const found = list.find((entry) => entry.id === whole(id)) as Record<string, string> | undefined;
  return found?.[key] ?? whole(id ?? 0);
};

/** Lines are stored in base currency; on paper they stand above totals in the document's own. */
async function linesOf(kind: Kind, id: number, rate: number): Promise<TicketLine[]> {
  // Read once for the whole document and shared out by item_id below, instead of one query for
  // each line. The filter keeps the order of the query, so a line's taxes stay in the order of
  // their ids.
  const taxes = await taxesOf(kind, id);
  return (await itemsOf(kind, id)).map((item) => {
    const selected_taxes: SelectedTax[] = taxes.filter(({ item_id }) => item_id === item.id).map(selectedTax);
    const apply_iva = item.apply_iva ?? 0;
    // Price and total are both multiplied by the rate, but the price first has the line's taxes
    // taken out by withoutTaxes, using the percents stored with the document. An untaxed line of
    // 510 at a rate of 0.002 prints 1.02 for both. The discount isn't converted: discount_percent
    // is preferred, even when it is 0, and discount is used only where that is null or absent.
    return {
      sales_item_id: item.id,
      id: item.product_id ?? 0,
      code: item.code ?? '',
      item_type: 1,
      name: item.name ?? '',
      is_refunded: 0,
      is_fragment: item.is_fragment ?? 0,
      quantity_refunded: 0,
      quantity_fragment_refunded: 0,
      price: decimal(withoutTaxes(item.price ?? 0, { apply_iva, selected_taxes })) * rate,
      quantity: item.quantity ?? 0,
      total: (item.total ?? 0) * rate,
      apply_iva,
      discount: item.discount_percent ?? item.discount ?? 0,
      unit_type: nameIn(OfflineLookupTables.unit_type, 'abbreviation', item.product_unit_type_id),
      observation: item.observation ?? '',
      modifiers: [],
      selected_taxes,
    };
  });
}

/**
 * The record that a receipt is laid out from, built from the device's store alone. Nothing when there is no such
 * document. The label stands before the number; without one it is the company's own.
 */
export async function ticketOf(kind: Kind, id: number, label?: string): Promise<TicketPrintRecord | undefined> {
  const row = await store.first<Row<'sales'> | Row<'proform'>>(`SELECT * FROM ${KINDS[kind].head} WHERE id = ?`, [id]);
  // Callers rely on this to tell a missing document from one with empty fields; printDocument
  // turns it into a warning.
  if (!row) return undefined;
  // The presence of the column decides, not its value: SELECT * returns payment_type_id even when
  // it is null, so such a sale still counts as a sale. The date below is chosen in the same way,
  // with creation_date for rows that have no date column.
  const sale = 'payment_type_id' in row ? row : undefined;
  const date = ('date' in row ? row.date : row.creation_date) ?? '';
  const { company_id } = row;
  const setting = await store.first<Row<'setting'>>('SELECT * FROM setting WHERE company_id = ?', [company_id]);
  const company = await store.first<Row<'company'>>('SELECT * FROM company WHERE id = ?', [company_id]);
  // A null client_id matches no row in SQL, so the client is then empty and the name typed on the
  // document is used, with 0 as client id.
  const client = await store.first<Row<'client'>>('SELECT * FROM client WHERE id = ?', [row.client_id]);
  // The document's own currency wins. Only when its currency_id is null does the subquery choose
  // the company's selected one, the latest by id if several are marked.
  const currency = await store.first<Row<'currency'>>(
    `SELECT * FROM currency WHERE id = coalesce(?,
       (SELECT currency_id FROM company_currency WHERE company_id = ? AND is_selected = 1 ORDER BY id DESC))`,
    [row.currency_id, company_id],
  );
  // Head amounts go in unchanged because they are stored in the document's currency; the rate is
  // passed on for the lines alone. A rate that is null or 0 becomes 1, which leaves the lines in
  // base currency instead of printing them all as 0. The label is replaced by the company's own
  // text only when it is left out, so an empty label stays empty.
  return {
    setting_is_letter_total: setting?.is_letter_total ?? 0,
    setting_print_discount_invoice: setting?.print_discount_invoice ?? 0,
    setting_iva: setting?.iva ?? 0,
    setting_show_invoice_product_code: setting?.show_invoice_product_code ?? 0,
    setting_lbl_ced_juridical: setting?.lbl_ced_juridical ?? '',
    setting_lbl_invoice_number: label ?? setting?.lbl_invoice_number ?? '',
    setting_show_client_identification: setting?.show_client_identification ?? 0,
    setting_show_invoice_hour: setting?.show_invoice_hour ?? 0,
    setting_show_client_address: setting?.show_client_address ?? 0,
    setting_show_invioce_type: setting?.show_invioce_type ?? 0,
    setting_aditional_invoice_data_1: setting?.aditional_invoice_data_1 ?? '',
    setting_show_invoice_client_phone: setting?.show_invoice_client_phone ?? 0,
    setting_apply_service_tax: setting?.apply_service_tax ?? 0,
    setting_percent_service_tax: setting?.percent_service_tax ?? 0,
    setting_show_total_dolar: setting?.show_total_dolar ?? 0,
    setting_allow_print_service_description: setting?.allow_print_service_description ?? 0,
    setting_print_electronic_billing_data_on_invoice: setting?.print_electronic_billing_data_on_invoice ?? 0,
    setting_show_current_balance: setting?.show_current_balance ?? 0,
    company_id: company?.id ?? 0,
    company_image: '',
    company_name: company?.name ?? '',
    company_ced_juridical: company?.ced_juridical ?? '',
    company_email: company?.email ?? '',
    company_main_phone: company?.main_phone ?? '',
    company_second_phone: company?.second_phone ?? '',
    company_cell_phone: company?.cell_phone ?? '',
    company_address: company?.address ?? '',
    company_invoice_legend: company?.invoice_legend ?? '',
    client_id: client?.id ?? 0,
    client_name: client?.name ?? row.client_name ?? '',
    client_identification: client?.identification ?? '',
    client_email: client?.email ?? '',
    client_address: client?.address ?? '',
    client_phone: client?.whatsapp_number ?? '',
    client_identification_type: nameIn(OfflineLookupTables.identification_type, 'name', client?.identification_type),
    client_country: '',
    client_province: '',
    client_canton: '',
    client_district: '',
    sale_exoneration_percent: 0,
    sale_exoneration_total: 0,
    sale_currency_id: currency?.id ?? '',
    sale_currency: currency?.symbol ?? '',
    sale_currency_code: currency?.code_iso ?? '',
    sale_id: id,
    sale_pay_type: 1,
    sale_payment_type_id: sale?.payment_type_id ?? 1,
    sale_invoice_number: id,
    sale_date: date,
    sale_date_v2: date,
    sale_invoice_number_hacienda: '',
    sale_key_number_hacienda: '',
    sale_initial_payment: sale ? (sale.initial_payment ?? '') : 0,
    sale_electronic_billing_state: 0,
    sale_subtotal: row.subtotal ?? 0,
    sale_discount: row.discount ?? 0,
    sale_total_tax: row.total_tax ?? 0,
    sale_apply_service_tax: 0,
    sale_percent_service_tax: 0,
    sale_total_service_tax: 0,
    sale_total: row.total ?? 0,
    sale_letter_total: '',
    sale_total_current_credit_balance: sale?.current_credit_balance ?? 0,
    sale_is_order: 0,
    sale_order_id: 0,
    sale_product_list: await linesOf(kind, id, decimal(row.currency_exchange) || 1),
  };
}
