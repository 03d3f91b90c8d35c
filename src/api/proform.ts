import type { DocumentClient, DocumentCurrency } from './order';
import type { Flag, SaleLine, Value } from './pos';
import { form, request } from './request';
import { RouteNames } from './routes';
import type { DocumentLine } from './table';

/** A quote; its amounts are in its own currency. */
export type ProformRow = DocumentCurrency & {
  id: number;
  proform_number: Value;
  date: string;
  client_name: string | null;
  client_email: string | null;
  cashier_name: string | null;
  subtotal: Value;
  total_tax: Value;
  total: Value;
};

export interface Proform extends DocumentClient {
  products: DocumentLine[];
  discount_percent: Value;
  apply_service_tax: Flag;
  /** YYYY-MM-DD. */
  due_date: string;
  /** 1: the customer holds the goods already. */
  is_consignment: Flag;
  price_list_id: Value | null;
}

/** A cart on its way to become a proforma, in base currency. */
export interface NewProform {
  /** The proforma that the cart was loaded from; 0 for a new one. */
  id: number;
  client_id: number | null;
  client_name: string;
  client_email: string;
  company_id: number;
  subtotal: Value;
  discount: Value;
  discount_percent: Value;
  apply_service_tax: Flag;
  percent_service_tax: Value;
  service_tax: Value;
  total_tax: Value;
  apply_general_discount: Flag;
  total: Value;
  /** 1: the back end e-mails it to `client_email`. */
  apply_email: Flag;
  due_date: string;
  observation: string;
  currency_id: number;
  currency_exchange: Value;
  price_list_id: number;
  cash_number: null;
  /** The lines themselves, not a text of them. */
  products: readonly SaleLine[];
  consignment: Flag;
}

/** The proforma's id; above 0 means saved. */
export const addProform = form<NewProform>(RouteNames.ADD_PROFORM)([
  'id',
  'client_id',
  'client_name',
  'client_email',
  'company_id',
  'subtotal',
  'discount',
  'discount_percent',
  'apply_service_tax',
  'percent_service_tax',
  'service_tax',
  'total_tax',
  'apply_general_discount',
  'total',
  'apply_email',
  'due_date',
  'observation',
  'currency_id',
  'currency_exchange',
  'price_list_id',
  'cash_number',
  'products',
  'consignment',
]);

/** The sale screen asks for those of all currencies until today. */
export const getProforms = request<{ proforms: ProformRow[] }, [company_id: number, search: string, end_date: string]>(
  RouteNames.GET_PROFORMS,
  ['company_id', 'search', 'currency_id', 'start_date', 'end_date'],
  { fixed: { currency_id: 0, start_date: '' } },
);
export const getProform = request<Proform, [proform_id: number]>('proform/getProform', ['proform_id']);
export const deleteProform = request<
  { state: unknown; proforms: ProformRow[] },
  [proform_id: number, company_id: number, search: string, end_date: string]
>(RouteNames.DELETE_PROFORM, ['proform_id', 'company_id', 'search', 'start_date', 'end_date'], {
  fixed: { start_date: '' },
});
/** 1 means sent. */
export const sendProformByEmail = request<unknown, [proform_id: number, client_email: string]>(
  RouteNames.SEND_PROFORM_EMAIL,
  ['proform_id', 'client_email'],
);
/** The PDF as base64 text. */
export const getProformPdf = request<string, [proform_id: number]>(RouteNames.GET_PROFORM_PDF, ['proform_id']);
