import { decimal } from '../src/api/answers';
import { receiptLines } from '../src/printing/receipt';
import { rateOfDocument, totalsOfDocument, valuedLines } from './documents';
import { pdfOf, printable } from './pdf';
import { templateFields } from './printers';
import { printRecord } from './receipts';
import type { OpenDocument, Sale, Shop } from './records';
import { saleOf } from './seeds/business';

/** As many letters as a page takes side by side. */
const COLUMNS = 80;

/** What the sale of the same goods would be, in the proforma's own currency. */
function asSale(shop: Shop, document: OpenDocument): Sale {
  const { id, company_id, date, user_id, discount_percent } = document;
  const lines = valuedLines(shop, document);
  const request = saleOf(shop, company_id, lines, {
    client_id: document.client_id,
    client_name: document.client_name,
    client_email: document.client_email ?? null,
    currency_id: document.currency_id,
    is_general_discount: decimal(discount_percent) > 0 ? 1 : 0,
    discount_percent,
    apply_service_tax: document.apply_service_tax === 1 ? 1 : 0,
    ...totalsOfDocument(shop, document),
  });
  const rate = decimal(rateOfDocument(shop, document));
  const none = { rate, rest_table_name: '', balance: 0, payments: [], number_hacienda: '', key_hacienda: '' };
  return { ...request, ...none, id, invoice_number: id, date, user_id, lines };
}

/** The proforma as the company's template for them lays it out. */
export function proformPdf(shop: Shop, document: OpenDocument): string {
  const sale = asSale(shop, document);
  const record = {
    ...printRecord(shop, sale),
    setting_lbl_invoice_number: 'Proforma ',
    template: undefined,
    ...templateFields(shop, sale, 2),
  };
  return pdfOf(receiptLines(record, COLUMNS).map(({ text, bold }) => [10, printable(text), bold]));
}
