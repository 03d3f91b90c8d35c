import type { Flag, SelectedTax, Value } from './pos';

/** A chosen add-on of one unit of its line. */
export interface TicketModifier {
  quantity: Value;
  name: string;
  /** Of one, without taxes; not part of the line's own amounts. */
  price: Value;
}

/** One line of a receipt. Its amounts are without taxes and before any discount: with the add-ons they make the subtotal. */
export interface TicketLine {
  sales_item_id: number;
  /** The product's id; 0 for a line that was typed in. */
  id: number;
  code: string;
  item_type: Flag;
  name: string;
  is_refunded: Flag;
  /** 1: the quantity counts fractions of the product. */
  is_fragment: Flag;
  quantity_refunded: Value;
  quantity_fragment_refunded: Value;
  /** One unit. */
  price: Value;
  quantity: Value;
  total: Value;
  apply_iva: Flag;
  /** Percent. */
  discount: Value;
  /** The unit's abbreviation, or the bare id of an unknown one. */
  unit_type: Value;
  observation: string;
  modifiers: TicketModifier[];
  selected_taxes: SelectedTax[];
}

/**
 * All that a receipt can show of one sale, proforma or payment, with the company's settings that say what it does
 * show. Answered by the back end for a registered sale, built from the device's store for an offline one.
 */
export interface TicketPrintRecord {
  setting_is_letter_total: Flag;
  setting_print_discount_invoice: Flag;
  setting_iva: Value;
  setting_show_invoice_product_code: Flag;
  setting_lbl_ced_juridical: string;
  /** Stands before the number: "Factura No. ", "Factura provicional ", "Proforma ". */
  setting_lbl_invoice_number: string;
  setting_show_client_identification: Flag;
  setting_show_invoice_hour: Flag;
  setting_show_client_address: Flag;
  setting_show_invioce_type: Flag;
  setting_aditional_invoice_data_1: string;
  setting_show_invoice_client_phone: Flag;
  setting_apply_service_tax: Flag;
  setting_percent_service_tax: Value;
  setting_show_total_dolar: Flag;
  setting_allow_print_service_description: Flag;
  setting_print_electronic_billing_data_on_invoice: Flag;
  setting_show_current_balance: Flag;

  company_id: number;
  /** File name of the logo; empty when there is none. */
  company_image: string;
  company_name: string;
  company_ced_juridical: string;
  company_email: string;
  company_main_phone: string;
  company_second_phone: string;
  company_cell_phone: string;
  company_address: string;
  company_invoice_legend: string;

  client_id: number;
  client_name: string;
  client_identification: string;
  client_email: string;
  client_address: string;
  client_phone: string;
  /** Its name ("Cédula Física"), or 0 without a customer. */
  client_identification_type: Value;
  client_country: string;
  client_province: string;
  client_canton: string;
  client_district: string;

  sale_exoneration_percent: Value;
  sale_exoneration_total: Value;

  sale_currency_id: Value;
  /** The symbol. */
  sale_currency: string;
  sale_currency_code: string;

  /** The sale's id, or the payment's when the record is of a payment. */
  sale_id: number;
  /** 1 a sale or proforma, 2 a payment on a credit sale. */
  sale_pay_type: Flag;
  /** 1 paid at once, 2 on credit. */
  sale_payment_type_id: Flag;
  sale_invoice_number: Value;
  /** YYYY-MM-DD HH:MM:SS. */
  sale_date: string;
  /** The same date, in the form to show when the hour is hidden. */
  sale_date_v2: string;
  /** The tax authority's consecutive number and 50-digit key; empty without an electronic document. */
  sale_invoice_number_hacienda: string;
  sale_key_number_hacienda: string;
  /** What was paid at once on a credit sale. */
  sale_initial_payment: Value;
  sale_electronic_billing_state: Flag;
  /** The sale's amounts are in its own currency. */
  sale_subtotal: Value;
  sale_discount: Value;
  sale_total_tax: Value;
  sale_apply_service_tax: Flag;
  sale_percent_service_tax: Value;
  sale_total_service_tax: Value;
  /** Of a payment: the amount paid. */
  sale_total: Value;
  /** The total in words. */
  sale_letter_total: string;
  /** What the customer still owes. */
  sale_total_current_credit_balance: Value;
  /** 1: the sale of a take-away order, which is called by its number. */
  sale_is_order: Flag;
  sale_order_id: number;
  sale_product_list: TicketLine[];
}
