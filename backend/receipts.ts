/*
 * Turns a stored sale into the three shapes that the app asks for: the record behind a printed
 * receipt, the A4 page and a row of the sales history. The three builders start with about, which
 * finds the company, currency, customer and rate that belong to the sale. Totals stored on the
 * sale are copied as they stand, while prices worked out from its lines are multiplied by the
 * exchange value first. What came back is matched to a line by its position, so the order of
 * sale.lines must stay as it was when the sale was stored.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import type { TicketPrintRecord } from '../src/api/print';
import type { SaleDocument } from '../src/api/saleDocument';
import type { SaleBalance, SaleRow } from '../src/api/salesHistory';
import { dateFormat } from '../src/core/dates';
import { cents, getSelectedIvaPrice } from '../src/core/money';
import { itemPrice, unitPrice } from './amounts';
import { clientOf, nameOfUser } from './documents';
import { chosenOptions } from './lines';
import { templateFields } from './printers';
import type { Sale, Setting, Shop } from './records';
import { followUpOf, isVoided, keptOfLine } from './saleRecord';
import { IDENTIFICATION_TYPES } from './seeds/people';
import { inWords } from './words';

/** What every answer about a sale needs of the records around it. */
function about(shop: Shop, sale: Sale) {
  // Ids are compared strictly, so the value from the sale goes through whole first. Without a
  // match the first company stands in, which lets the builders read its fields without a check.
  // The shop therefore needs at least one company, or reading company.id below throws.
  const company = shop.companies.find(({ id }) => id === whole(sale.company_id)) ?? shop.companies[0];
  // The fallback decides the symbol, code and id that are shown, not the amounts: those use the
  // exchange value stored with the sale.
  const currency = shop.currencies.find(({ id }) => id === whole(sale.currency_id)) ?? shop.currencies[0];
  // This lookup has no fallback. A sale to somebody who is not among the customers leaves it
  // undefined, so the builders read it with a question mark and put an empty text instead.
  const customer = shop.customers.find(({ id }) => id === whole(sale.client_id));
  // The cast holds as long as shop.settings has an entry for the company's id; printRecord reads
  // fields of setting directly and would throw without one. The rate given here is
  // currency_exchange, which line prices are multiplied by. It is a different field from
  // sale.rate, which pendingOf uses and by which an amount is divided to reach the company's own
  // currency.
  return {
    company,
    currency,
    customer,
    client: clientOf(shop, sale),
    setting: shop.settings.get(company.id) as Setting,
    seller: nameOfUser(shop, sale.user_id),
    rate: decimal(sale.currency_exchange),
  };
}

/** All that the customer of a sale owes, in the currency of that sale. */
const pendingOf = (shop: Shop, { client_id, rate }: Sale): number =>
  shop.sales
    .filter((sale) => client_id !== null && sale.client_id === client_id && sale.balance > 0 && !isVoided(sale))
    .reduce((total, sale) => total + (sale.balance * rate) / sale.rate, 0);

/** The record that a receipt is laid out from; of a payment it shows what was paid and what is left. */
export function printRecord(shop: Shop, sale: Sale, payment?: SaleBalance, is_order: unknown = 0): TicketPrintRecord {
  // A line price is multiplied by rate, and its total by quantity as well: an item price of 1000
  // with quantity 2 and rate 0.002 gives a price of 2 and a total of 4. The sale's subtotal, tax
  // and total are not multiplied again.
  const { company, currency, customer, client, setting, rate } = about(shop, sale);
  // The index in returned is the position of the line, not the product's id, so two lines of the
  // same product keep their own counts. A position without an entry counts as 0. The count goes to
  // one of two fields: 3 returned on a line with frag set gives quantity_refunded 0 and
  // quantity_fragment_refunded 3.
  const { returned } = followUpOf(sale);
  // An identification type that is not in the list leaves this undefined, and the record then
  // carries 0 in place of a name.
  const type = IDENTIFICATION_TYPES.find(({ id }) => id === whole(client.client_identification_type));
  // The template fields are spread first, so a field of the same name below wins over them. With a
  // payment, the id, date, total and total in words are the payment's, sale_pay_type is 2 and the
  // product list is empty. The credit balance comes from pendingOf, which brings the customer's
  // open sales into this sale's currency: 5000 owed at rate 1 adds 5000 * 0.002 / 1 = 10 to a sale
  // with rate 0.002. A sale without a client id gets 0.
  return {
    ...templateFields(shop, sale),
    setting_is_letter_total: setting.is_letter_total,
    setting_print_discount_invoice: setting.print_discount_invoice,
    setting_iva: setting.iva,
    setting_show_invoice_product_code: setting.show_invoice_product_code,
    setting_lbl_ced_juridical: setting.lbl_ced_juridical,
    setting_lbl_invoice_number: setting.lbl_invoice_number,
    setting_show_client_identification: setting.show_client_identification,
    setting_show_invoice_hour: setting.show_invoice_hour,
    setting_show_client_address: setting.show_client_address,
    setting_show_invioce_type: setting.show_invioce_type,
    setting_aditional_invoice_data_1: setting.aditional_invoice_data_1,
    setting_show_invoice_client_phone: setting.show_invoice_client_phone,
    setting_apply_service_tax: setting.apply_service_tax,
    setting_percent_service_tax: setting.percent_service_tax,
    setting_show_total_dolar: setting.show_total_dolar,
    setting_allow_print_service_description: setting.allow_print_service_description,
    setting_print_electronic_billing_data_on_invoice: setting.print_electronic_billing_data_on_invoice,
    setting_show_current_balance: setting.show_current_balance,
    company_id: company.id,
    company_image: company.photo_url ?? '',
    company_name: company.name,
    company_ced_juridical: company.ced_juridical,
    company_email: company.email ?? '',
    company_main_phone: company.main_phone ?? '',
    company_second_phone: company.second_phone ?? '',
    company_cell_phone: company.cell_phone ?? '',
    company_address: company.address ?? '',
    company_invoice_legend: company.invoice_legend ?? '',
    client_id: sale.client_id ?? 0,
    client_name: sale.client_name ?? '',
    client_identification: client.client_identification ?? '',
    client_email: sale.client_email ?? '',
    client_address: customer?.address ?? '',
    client_phone: client.client_phone ?? '',
    client_identification_type: type?.name ?? 0,
    client_country: customer ? 'Costa Rica' : '',
    client_province: '',
    client_canton: '',
    client_district: '',
    sale_exoneration_percent: sale.exoneration_percent,
    sale_exoneration_total: decimal(sale.exoneration_total) * rate,
    sale_currency_id: currency.id,
    sale_currency: currency.symbol,
    sale_currency_code: currency.code_iso,
    sale_id: payment?.id ?? sale.id,
    sale_pay_type: payment ? 2 : 1,
    sale_payment_type_id: sale.payment_type,
    sale_invoice_number: sale.invoice_number,
    sale_date: payment?.date ?? sale.date,
    sale_date_v2: dateFormat((payment?.date ?? sale.date).slice(0, 10)),
    sale_invoice_number_hacienda: sale.number_hacienda,
    sale_key_number_hacienda: sale.key_hacienda,
    sale_initial_payment: sale.initial_payment,
    sale_electronic_billing_state: sale.number_hacienda ? 1 : 0,
    sale_subtotal: sale.subtotal,
    sale_discount: sale.discount,
    sale_total_tax: sale.total_tax,
    sale_apply_service_tax: sale.apply_service_tax,
    sale_percent_service_tax: sale.percent_service_tax,
    sale_total_service_tax: sale.total_service_tax,
    sale_total: payment?.payment ?? sale.total,
    sale_letter_total: inWords(decimal(payment?.payment ?? sale.total)),
    sale_total_current_credit_balance: pendingOf(shop, sale),
    sale_is_order: whole(is_order) || 0,
    sale_order_id: whole(sale.sale_from_order_id),
    sale_product_list: (payment ? [] : sale.lines).map((line, position) => ({
      sales_item_id: whole(line.count),
      id: whole(line.id),
      code: line.code,
      item_type: line.item_type,
      name: line.name,
      is_refunded: returned[position] > 0 ? 1 : 0,
      is_fragment: line.frag,
      quantity_refunded: isSet(line.frag) ? 0 : (returned[position] ?? 0),
      quantity_fragment_refunded: isSet(line.frag) ? (returned[position] ?? 0) : 0,
      price: itemPrice(line) * rate,
      quantity: line.quantity,
      total: itemPrice(line) * decimal(line.quantity) * rate,
      apply_iva: line.apply_iva,
      discount: isSet(sale.is_general_discount) ? sale.discount_percent : line.discount_percent,
      unit_type: line.unit_type_abbreviation,
      observation: line.observation,
      modifiers: chosenOptions(line.modifiers).map(({ name, quantity = 1, price }) => ({
        name,
        quantity,
        price: decimal(price) * rate,
      })),
      selected_taxes: line.selected_taxes,
    })),
  };
}

/** The sale with all that its A4 page shows. */
export function saleDocument(shop: Shop, sale: Sale): SaleDocument {
  // Both the address and the photo of a customer can be missing here, but the client's
  // identification and phone come from client, which is looked up apart from the customer. The
  // line totals below start from unitPrice, where the receipt starts from itemPrice, and the
  // modifiers are listed with prices of their own.
  const { company, currency, customer, client, setting, seller, rate } = about(shop, sale);
  // Each line keeps its own discount, even under a general one; the page gets is_general_discount
  // and discount_percent beside the lines to tell them apart. The receipt instead writes the
  // general percentage into its lines. The payments and the setting are the stored objects
  // themselves, not copies, so changing them in the answer would change the shop.
  return {
    sale: {
      product_list: sale.lines.map((line) => ({
        quantity: line.quantity,
        code: line.code,
        name: line.name,
        apply_iva: line.apply_iva,
        discount: line.discount_percent,
        total: unitPrice(line) * decimal(line.quantity) * rate,
        modifiers: chosenOptions(line.modifiers).map(({ name, quantity = 1, price }) => ({
          name,
          quantity,
          price: decimal(price) * rate,
        })),
      })),
      currency: currency.symbol,
      invoice_number: sale.invoice_number,
      payment_type_id: sale.payment_type,
      date: sale.date,
      date_v2: dateFormat(sale.date.slice(0, 10)),
      cashier_name: seller,
      agent_name: seller,
      rest_table_name: sale.rest_table_name,
      client_name: sale.client_name ?? '',
      client_identification: client.client_identification ?? '',
      client_email: sale.client_email ?? '',
      client_phone_list: client.client_phone ?? '',
      client_address: customer?.address ?? '',
      is_general_discount: sale.is_general_discount,
      discount_percent: sale.discount_percent,
      subtotal: sale.subtotal,
      discount: sale.discount,
      total_tax: sale.total_tax,
      total: sale.total,
      total_service_tax: sale.total_service_tax,
      percent_service_tax: sale.percent_service_tax,
      payment: sale.initial_payment,
      total_current_credit_balance: pendingOf(shop, sale),
      balance_list: sale.payments,
    },
    company: {
      photo_url: company.photo_url ?? null,
      name: company.name,
      address: company.address ?? '',
      main_phone: company.main_phone ?? '',
      second_phone: company.second_phone ?? '',
      cell_phone: company.cell_phone ?? '',
      invoice_legend: company.invoice_legend ?? '',
      invoice_prefix: company.invoice_prefix ?? '',
      trade_number: company.trade_number ?? '',
      local_currency: company.currency,
    },
    setting,
  };
}

/** A row of the sales history. */
export function saleRow(shop: Shop, sale: Sale): SaleRow {
  // The customer serves for the photo alone; name and email are those written on the sale, so they
  // stay as they were when it was made.
  const { company, currency, customer, seller } = about(shop, sale);
  // Here voided becomes sale_is_active, and returned is read by line position as in printRecord.
  // The refund of the service charge has a flag of its own, apart from the lines.
  const { voided, returned, serviceRefunded } = followUpOf(sale);
  // The same value as the rate in the answer of about. It applies to the exoneration total and the
  // line prices, not to the balance, which is already in the sale's currency.
  const rate = decimal(sale.currency_exchange);
  // The reports build on this row too, so a field changed here changes there as well. A sale
  // counts as paid once its balance is 0 or less. A line's price takes its selected taxes when
  // apply_iva is set, and otherwise an empty list; the exchange value is applied before cents, so
  // rounding is the last step.
  return {
    sale_id: sale.id,
    sale_invoice_number: sale.invoice_number,
    sale_invoice_number_hacienda: sale.number_hacienda,
    sale_date: sale.date,
    sale_payment_type_id: sale.payment_type,
    sale_is_active: voided ? 0 : 1,
    // What came back in part can still come back in full.
    sale_is_refund_applied: sale.lines.every((_, position) => keptOfLine(sale, position) <= 0) ? 1 : 0,
    sale_is_paid: sale.balance > 0 ? 0 : 1,
    sale_current_credit_balance: sale.balance,
    sale_balance_payment: sale.balance_payment,
    sale_initial_payment: sale.initial_payment,
    sale_balance_list: sale.payments,
    sale_subtotal: sale.subtotal,
    sale_discount: sale.discount,
    sale_total_tax: sale.total_tax,
    sale_total: sale.total,
    sale_exoneration_percent: sale.exoneration_percent,
    sale_exoneration_total: decimal(sale.exoneration_total) * rate,
    sale_apply_service_tax: sale.apply_service_tax,
    sale_percent_service_tax: sale.percent_service_tax,
    sale_total_service_tax: sale.total_service_tax,
    sale_service_tax_refunded: serviceRefunded ? 1 : 0,
    sale_cashier_name: seller,
    sale_product_list: sale.lines.map((line, position) => ({
      id: line.id,
      name: line.name,
      quantity: line.quantity,
      price: cents(
        decimal(getSelectedIvaPrice(unitPrice(line), isSet(line.apply_iva) ? line.selected_taxes : [])) * rate,
      ),
      selected_taxes: line.selected_taxes,
      apply_iva: line.apply_iva,
      is_fragment: line.frag,
      quantity_refunded: isSet(line.frag) ? 0 : (returned[position] ?? 0),
      quantity_fragment_refunded: isSet(line.frag) ? (returned[position] ?? 0) : 0,
      cabys_code: line.cabys_code,
    })),
    client_id: sale.client_id ?? 0,
    client_name: sale.client_name ?? '',
    client_email: sale.client_email ?? '',
    client_photo: customer?.photo_url ?? '',
    company_id: company.id,
    company_name: company.name,
    company_email: company.email ?? '',
    company_image: company.photo_url ?? null,
    currency: currency.symbol,
    currency_id: currency.id,
  };
}
