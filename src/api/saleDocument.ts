import type { Flag, Value } from './pos';
import type { TicketPrintRecord } from './print';
import { request } from './request';
import { RouteNames } from './routes';

export interface SoldLine {
  quantity: Value;
  code: string;
  name: string;
  apply_iva: Flag;
  /** Percent; empty when none. */
  discount: Value;
  total: Value;
  modifiers: { quantity: Value; name: string; price: Value }[];
}

/** A registered sale with all that its A4 page shows. */
export interface SaleDocument {
  sale: {
    product_list: SoldLine[];
    currency: string;
    invoice_number: Value;
    /** 2 on credit, anything else paid at once. */
    payment_type_id: Flag;
    /** With the hour; `date_v2` is without. */
    date: string;
    date_v2: string;
    cashier_name: string;
    agent_name: string;
    rest_table_name?: string;
    client_name: string;
    client_identification: string;
    client_email: string;
    client_phone_list: string;
    client_address: string;
    is_general_discount: Flag;
    discount_percent: Value;
    subtotal: Value;
    discount: Value;
    total_tax: Value;
    total: Value;
    total_service_tax: Value;
    percent_service_tax?: Value;
    /** What was paid at once on a credit sale. */
    payment: Value;
    total_current_credit_balance: Value;
    /** Payments on the credit sale, the latest first. */
    balance_list: { id?: Value; payment: Value; last_balance: Value; new_balance: Value }[];
  };
  company: {
    photo_url: string | null;
    name: string;
    address: string;
    main_phone: string;
    second_phone: string;
    cell_phone: string;
    invoice_legend: string;
    invoice_prefix: string;
    trade_number: string;
    local_currency: string;
  };
  setting: {
    aditional_invoice_data_1: string;
    lbl_ced_juridical: string;
    ced_juridical: string;
    lbl_invoice_number: string;
    show_invioce_type: Flag;
    show_auth_number: Flag;
    auth_number: string;
    show_invoice_hour: Flag;
    show_made_by: Flag;
    show_seller: Flag;
    show_client_identification: Flag;
    show_invoice_client_phone: Flag;
    show_client_address: Flag;
    show_invoice_product_code: Flag;
  };
}

/** The document to share, with what its mail is filled in with. */
export interface SalePdf {
  sale: { client_email: string; client_name: string; invoice_number: Value };
  /** The file as base64 text. */
  pdf: string;
}

export const getSale = request<SaleDocument, [sale_id: number]>('sales/getSale', ['sale_id']);
/** `pay_type` is 1 for a sale and 2 for a payment, whose own id then goes as `sale_id`. */
export const getSalePrint = request<TicketPrintRecord, [sale_id: number, pay_type: Flag, is_order?: Flag]>(
  'sales/getSalePrint',
  ['sale_id', 'pay_type', 'is_order'],
);
export const getInvoicePdf = request<SalePdf, [sale_id: number, pay_type: Flag]>(
  RouteNames.GET_PDF,
  ['sale_id', 'pay_type'],
  { slow: true },
);
/** 1 means sent. */
export const sendByEmail = request<unknown, [sale_id: number, email: string]>('sales/sendSaleEmail', [
  'sale_id',
  'email',
]);
