/*
 * Tells what kind of document a receipt's record is and which template it prints by. The kind is
 * read from the payment codes and from the label of the invoice number, not from a field of its
 * own. A template that came with the record is used untouched; otherwise one is put together from
 * the record's settings and from which of its fields are filled, so callers deal with a single
 * form.
 */
import { decimal, isSet } from '../api/answers';
import { isOnCredit } from '../api/codes';
import type { Value } from '../api/pos';
import type { TicketPrintRecord } from '../api/print';
import type { PrintTemplate, TemplateFlag } from '../api/printer';
import { filled, plain } from './columns';

/** A receipt's record, with what a back end that applies the company's print template adds to it. */
export interface Receipt extends TicketPrintRecord {
  /**
   * When it is missing, templateOf makes one from the rest of the record.
   */
  template?: PrintTemplate;
  sale_seller?: string;
  sale_currency_exchange?: Value;
  sale_total_dolar?: Value;
  sale_observation?: string;
}

/**
 * Compared as a number, so a code that arrives as the text "2" counts too.
 */
export const isPayment = (record: TicketPrintRecord): boolean => decimal(record.sale_pay_type) === 2;
export const isCredit = (record: TicketPrintRecord): boolean => isOnCredit(record.sale_payment_type_id);

/** The label that stands for a sale's number also names the document: "Factura No. ", "Proforma ". */
export const documentName = (record: TicketPrintRecord): string =>
  plain(record.setting_lbl_invoice_number).replace(/\s*(No|N[°º]|#)\s*[.:]*$/i, '') || 'Factura';

/**
 * Looks at the cleaned name, in any case of letters: "Proforma No. " becomes "Proforma" and
 * passes, while an empty label becomes "Factura" and doesn't.
 */
export const isProforma = (record: TicketPrintRecord): boolean => /^proforma/i.test(documentName(record));

/** What a receipt shows: the company's template, or what the record's own settings and filled fields make of one. */
export function templateOf(record: Receipt): PrintTemplate {
  // Returned as the same object, not a copy, so a change to it would change the record. None of
  // the settings below have a say then.
  if (record.template) return record.template;
  const flag = (on: boolean) => (on ? 1 : 0);
  // One filled value is enough: a company with only a cell phone still gets its line of phones.
  const has = (...values: unknown[]) => flag(filled(...values).length > 0);
  // A payment on a credit sale doesn't count here, so show_sing is on only for the credit sale
  // itself.
  const credit = isCredit(record) && !isPayment(record);
  // The added Record makes the compiler ask for every flag, so a new one can't be forgotten here.
  // Some flags are passed on just as the record has them, others are worked out: the discount
  // column needs both its setting and at least one line with a discount above zero.
  const template: PrintTemplate & Record<TemplateFlag, unknown> = {
    show_company_logo: 1,
    show_invoice_label: 1,
    invoice_label: documentName(record),
    show_invoice_type: flag(isSet(record.setting_show_invioce_type) && !isPayment(record)),
    show_company_name: 1,
    company_name: record.company_name,
    show_aditional_data: has(record.setting_aditional_invoice_data_1),
    aditional_data: record.setting_aditional_invoice_data_1,
    show_ced_juridical: has(record.company_ced_juridical),
    ced_juridical_label: plain(record.setting_lbl_ced_juridical) || 'Identificacion',
    company_ced_juridical: record.company_ced_juridical,
    show_company_phone: has(record.company_main_phone, record.company_second_phone, record.company_cell_phone),
    company_main_phone: record.company_main_phone,
    company_second_phone: record.company_second_phone,
    company_cell_phone: record.company_cell_phone,
    show_company_email: has(record.company_email),
    company_email: record.company_email,
    show_company_address: has(record.company_address),
    company_address: record.company_address,
    show_invoice_date: 1,
    show_invoice_time: record.setting_show_invoice_hour,
    show_invoice_prefix: 0,
    show_seller: 1,
    show_customer_name: 1,
    show_customer_identification: record.setting_show_client_identification,
    show_customer_phone: record.setting_show_invoice_client_phone,
    show_customer_email: 1,
    show_customer_address: record.setting_show_client_address,
    show_electronic_billing_data: record.setting_print_electronic_billing_data_on_invoice,
    show_product_code: record.setting_show_invoice_product_code,
    show_product_unit_price: 1,
    show_product_discount: flag(
      isSet(record.setting_print_discount_invoice) &&
        (record.sale_product_list ?? []).some(({ discount }) => decimal(discount) > 0),
    ),
    show_product_tax: 0,
    show_product_observation: record.setting_allow_print_service_description,
    show_invoice_discount: flag(decimal(record.sale_discount) > 0),
    show_invoice_tax: 1,
    show_invoice_balance: record.setting_show_current_balance,
    show_currency_type: 0,
    show_currency_exchange: 0,
    show_letter_total: record.setting_is_letter_total,
    show_total_dolar: record.setting_show_total_dolar,
    show_qr_code: 0,
    show_sale_observation: 0,
    show_sing: flag(credit),
    show_terms_and_conditions: 0,
    show_restriction: 0,
    show_invoice_legend: has(record.company_invoice_legend),
    invoice_legend: record.company_invoice_legend,
  };
  return template;
}
