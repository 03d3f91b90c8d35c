/*
 * Makes up the papers that show how a printer will do: a sales receipt, a kitchen command, and a
 * test sheet that can carry either below a ruler of digits. The receipt is a complete record with
 * invented customer and amounts, taking the company's own details when they are given. The two
 * samples are functions of the paper's width, so the sheet can lay them out at the same width as
 * its ruler.
 */
import type { SelectedTax } from '../api/pos';
import type { TicketLine } from '../api/print';
import type { PrintTemplate } from '../api/printer';
import type { Company } from '../api/session';
import { getDate, getTime } from '../core/dates';
import type { PaperLine } from '../platform/printing/paper';
import { centred, marked, ruled, wrap } from './columns';
import { commandLines } from './commandTicket';
import { ticketOf } from './KitchenCommands';
import { receiptLines } from './receipt';
import type { Receipt } from './template';

/**
 * The only tax in the sample, at 13%. The totals of the sample sale are typed by hand from this
 * rate, so they have to change along with it.
 */
const IVA: SelectedTax = {
  tax: { id: 1, name: 'IVA', code: '01', is_enable: 1 },
  tax_rate: { id: 8, name: 'Tarifa general', code: '08', is_enable: 1, percent: 13 },
};

/**
 * The line's total follows from price and quantity, but the receipt's totals don't follow from its
 * lines. They are 2 × 400 = 800 with 104 of tax, plus 600 without any: a subtotal of 1400 and a
 * total of 1504, also written out in words. Whoever changes a quantity, price or tax has to change
 * those as well. An empty tax list makes the line exempt, and only the first line carries a note.
 */
const line = (position: number, quantity: number, price: number, taxes: SelectedTax[]): TicketLine => ({
  sales_item_id: position,
  id: position,
  code: `COD${position}`,
  item_type: 1,
  name: `Prod ${position}`,
  is_refunded: 0,
  is_fragment: 0,
  quantity_refunded: 0,
  quantity_fragment_refunded: 0,
  price,
  quantity,
  total: price * quantity,
  apply_iva: taxes.length > 0 ? 1 : 0,
  discount: 0,
  unit_type: 'Unid',
  observation: position === 1 ? 'Observacion del producto' : '',
  modifiers: [],
  selected_taxes: taxes,
});

/** A sale of today that fills everything a receipt can show. */
export const sampleReceipt = (kind: 'Factura' | 'Proforma', template?: PrintTemplate, company?: Company): Receipt => ({
  template,
  setting_is_letter_total: 1,
  setting_print_discount_invoice: 0,
  setting_iva: 13,
  setting_show_invoice_product_code: 1,
  setting_lbl_ced_juridical: '',
  setting_lbl_invoice_number: `${kind} `,
  setting_show_client_identification: 1,
  setting_show_invoice_hour: 1,
  setting_show_client_address: 0,
  setting_show_invioce_type: 1,
  setting_aditional_invoice_data_1: '',
  setting_show_invoice_client_phone: 1,
  setting_apply_service_tax: 0,
  setting_percent_service_tax: 0,
  setting_show_total_dolar: 0,
  setting_allow_print_service_description: 0,
  setting_print_electronic_billing_data_on_invoice: 0,
  setting_show_current_balance: 0,
  company_id: company?.id ?? 0,
  company_image: company?.photo_url ?? '',
  company_name: company?.name ?? '',
  company_ced_juridical: company?.ced_juridical ?? '',
  company_email: company?.email ?? '',
  company_main_phone: company?.main_phone ?? '',
  company_second_phone: company?.second_phone ?? '',
  company_cell_phone: company?.cell_phone ?? '',
  company_address: company?.address ?? '',
  company_invoice_legend: company?.invoice_legend ?? '',
  client_id: 1,
  client_name: 'Nombre de cliente',
  client_identification: 'XXXXXXXXX',
  client_email: 'Email del cliente',
  client_address: 'Direccion del cliente',
  client_phone: 'XXXXXXXX',
  client_identification_type: 0,
  client_country: '',
  client_province: '',
  client_canton: '',
  client_district: '',
  sale_exoneration_percent: 0,
  sale_exoneration_total: 0,
  sale_currency_id: 1,
  sale_currency: '₡',
  sale_currency_code: 'CRC',
  sale_id: 0,
  sale_pay_type: 1,
  sale_payment_type_id: 1,
  sale_invoice_number: 'XXX',
  sale_date: `${getDate()} ${getTime()}`,
  sale_date_v2: getDate(),
  sale_invoice_number_hacienda: 'X'.repeat(20),
  sale_key_number_hacienda: 'X'.repeat(50),
  sale_initial_payment: 0,
  sale_electronic_billing_state: 0,
  sale_subtotal: 1400,
  sale_discount: 0,
  sale_total_tax: 104,
  sale_apply_service_tax: 0,
  sale_percent_service_tax: 0,
  sale_total_service_tax: 0,
  sale_total: 1504,
  sale_letter_total: 'MIL QUINIENTOS CUATRO',
  sale_total_current_credit_balance: 2500,
  sale_is_order: 0,
  sale_order_id: 0,
  sale_product_list: [line(1, 2, 400, [IVA]), line(2, 1, 600, [])],
  sale_seller: 'Nombre de vendedor',
  sale_currency_exchange: 1,
  sale_total_dolar: '2.66',
  sale_observation: 'Observación....',
});

/** What a new printer prints first: whether its count of characters is right, and a paper like those to come. */
export function testLines(printer: string, columns: number, sample: (columns: number) => PaperLine[]): PaperLine[] {
  // Counts 1 to 9, then 0, and starts again: 12 columns give "123456789012". The last digit
  // therefore shows where the line should end, 2 on a paper of 32 columns and 8 on one of 48.
  const ruler = Array.from({ length: columns }, (_, column) => (column + 1) % 10).join('');
  // The ruler goes in as one line of exactly the given width, without wrapping, so a count that is
  // too high shows on the paper itself. The sentence below it tells the person what to look for.
  return [
    ...marked(centred('Prueba de impresión', columns), { bold: true, tall: true }),
    ...marked(centred(printer, columns)),
    ruled(columns),
    { text: ruler },
    ...marked(wrap(`Los números de arriba llenan una sola línea si caben ${columns} caracteres.`, columns)),
    ruled(columns),
    ...sample(columns),
  ];
}

/**
 * Takes the company first and the width later, so that the result has the form testLines asks for.
 * No template is handed over, and the receipt is made anew on each call, so its date and hour are
 * those of the printing.
 */
export const sampleSale =
  (company?: Company) =>
  (columns: number): PaperLine[] =>
    receiptLines(sampleReceipt('Factura', undefined, company), columns);

/**
 * Needs nothing but the width, so it can be given to testLines as it stands.
 */
export const sampleCommand = (columns: number): PaperLine[] => {
  // One product with a note and no add-ons is enough to show how a command sets a name and the
  // remark on it.
  const products = [{ quantity: 2, name: 'Producto de prueba', observation: 'Sin cebolla', modifiers: [] }];
  return commandLines(ticketOf(1, 'Mesa 1', products), columns);
};
