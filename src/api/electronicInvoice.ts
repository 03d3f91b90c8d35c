import type { Currency, Flag, Value } from './pos';
import { form, request } from './request';
import { RouteNames } from './routes';

/** An electronic document that the company has issued. */
export interface IssuedDocument {
  id: number;
  invoice_number: Value;
  /** The sale behind it was annulled. */
  is_canceled_sale: Flag | null;
  date: string;
  client_name: string | null;
  /** 1 invoice, 2 debit note, 3 credit note, 4 ticket. */
  document_type_id: Value;
  /** 50 digits, the consecutive number among them. */
  key_number: string | null;
  /** 1: the tax authority accepted it. */
  state_id: Value | null;
  /** What the receiver of an invoice answered: 1 nothing yet, 2 accepted, 3 rejected. */
  electronic_billing_state: Value | null;
  sended_email: string | null;
  sub_type: Value | null;
  sales_id: number;
  sale_total: Value;
  payment_type_id: Value;
}

export const getElectronicBillings = form<
  {
    company_id: number;
    document_type: number;
    search: string;
    start_date: string;
    end_date: string;
    /** Empty for all, "success" or "error". */
    state: string;
    page: number;
    items: number;
    /** 0 for all. */
    currency_id: number;
  },
  /** `cash_state` 1: no notes for now. */
  { data: IssuedDocument[]; currencies: Currency[]; cash_state: Value }
>(RouteNames.ELECTRONIC_BILLING, { slow: 'report' })([
  'company_id',
  'document_type',
  'search',
  'start_date',
  'end_date',
  'state',
  'page',
  'items',
  'currency_id',
]);

export interface IssuedSale {
  photo_url: string | null;
  company_name: string;
  company_email: string | null;
  invoice_number: Value;
  date: string;
  client_name: string | null;
  product_list: { quantity: Value; name: string; cabys_code: string | null; price: Value }[] | null;
  /** The text before its amounts. */
  local_currency: string;
  subtotal: Value;
  discount: Value;
  total_tax: Value;
  total: Value;
  apply_service_tax: Flag | null;
  total_service_tax: Value | null;
}

export interface IssuedNote {
  id: number;
  is_credit: Flag;
  /** What it does to the document: 1 annuls it, 2 corrects its text, 3 its amount. */
  sub_type_id: Value;
  note_date: string;
  invoice_number: string | null;
  key_number: string | null;
  sale_number_hacienda: string | null;
  state_id: Value | null;
  total: Value;
}

export interface IssuedDocumentDetail {
  sale: IssuedSale | null;
  note_detail: IssuedNote[] | null;
  /** What the tax authority answered. */
  response: string | null;
}

export const getElectronicBilling = request<IssuedDocumentDetail, [id: number]>(RouteNames.ELECTRONIC_BILLING_BY_ID, [
  'id',
]);
export const sendCallbackMail = request<
  unknown,
  [key_number: string | null, document_type_id: Value, sub_type: Value | null, email: string]
>(RouteNames.SEND_CALLBACK_MAIL, ['key_number', 'document_type_id', 'sub_type', 'email']);

/** One line of a note, in free words. */
export interface NoteLine {
  id: number;
  quantity: number;
  description: string;
  /** Of one unit. */
  price: number;
  total: number;
}

export interface InvoiceNote {
  /** 3 credit note, 2 debit note. */
  note_type: 2 | 3;
  note_reference: 1 | 2 | 3;
  sales_id: number;
  observation: string;
  user_id: number | undefined;
  total: number;
  sales_total: Value;
  payment_type_id: Value;
  company_id: number;
  /** The lines as JSON text. */
  item_list: string;
}

/** 1 means that the note was issued. */
export const addCreditNote = form<InvoiceNote>(RouteNames.ADD_INVOICE_NOTE, { slow: true })([
  'note_type',
  'note_reference',
  'sales_id',
  'observation',
  'user_id',
  'total',
  'sales_total',
  'payment_type_id',
  'company_id',
  'item_list',
]);
