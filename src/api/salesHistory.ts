import type { CompanySetting, Currency, EconomicActivity, Flag, Printer, SelectedTax, Value } from './pos';
import { form, request } from './request';
import { RouteNames } from './routes';

/** A sold line in the sales history; its price includes the taxes. */
export interface SaleProduct {
  id: number;
  name: string;
  quantity: Value;
  price: Value;
  selected_taxes: SelectedTax[] | null;
  apply_iva: Flag;
  /** 1: the quantity counts fractions, and so does `quantity_fragment_refunded`. */
  is_fragment: Flag;
  quantity_refunded: Value;
  quantity_fragment_refunded: Value;
  cabys_code: string;
}

export interface SaleBalance {
  id: number;
  date: string;
  cash_amount: Value;
  card_amount: Value;
  amount_check: Value;
  amount_transaction: Value;
  last_balance: Value;
  payment: Value;
  new_balance: Value;
}

/** A row of the sales history, of the collection agenda or of a customer's credit sales. */
export interface SaleRow {
  sale_id: number;
  sale_invoice_number: Value;
  sale_invoice_number_hacienda: string;
  sale_date: string;
  /** 1 paid at once, 2 on credit. */
  sale_payment_type_id: Flag;
  /** 0: it was voided. */
  sale_is_active: Flag;
  sale_is_refund_applied: Flag;
  /** 0 while something is left to collect. */
  sale_is_paid: Flag;
  sale_current_credit_balance: Value;
  /** What was agreed to be collected each time. */
  sale_balance_payment: Value;
  sale_initial_payment: Value;
  sale_balance_list: SaleBalance[];
  sale_subtotal: Value;
  sale_discount: Value;
  sale_total_tax: Value;
  sale_total: Value;
  sale_exoneration_percent: Value | null;
  sale_exoneration_total: Value | null;
  sale_apply_service_tax: Flag;
  sale_percent_service_tax: Value;
  sale_total_service_tax: Value;
  sale_service_tax_refunded: Flag;
  sale_cashier_name: string;
  sale_product_list: SaleProduct[];
  client_id: number;
  client_name: string;
  client_email: string;
  client_photo: string;
  company_id: number;
  company_name: string;
  company_email: string;
  company_image: string | null;
  currency: string;
  currency_id: number;
}

export interface SalesPage {
  economic_activity: EconomicActivity[];
  sales: SaleRow[];
  setting: CompanySetting;
  currencies: Currency[];
}

export const salesIndex = request<
  SalesPage & { printer: Printer | 0 },
  [company_id: number, start_date: string, end_date: string, state: Value]
>(RouteNames.SALES_INDEX, ['company_id', 'start_date', 'end_date', 'state', 'page'], {
  fixed: { page: 0 },
  slow: true,
});
export const getSales = form<
  {
    company_id: number;
    search: string;
    start_date: string;
    end_date: string;
    currency_id: number;
    state: Value;
    page: number;
  },
  SalesPage
>(RouteNames.GET_SALES, { slow: true })([
  'company_id',
  'search',
  'start_date',
  'end_date',
  'currency_id',
  'state',
  'page',
]);
export const deleteSale = form<
  {
    sale_id: number;
    company_id: number;
    observations: string;
    search: string;
    start_date: string;
    end_date: string;
    state: Value;
    page: number;
    currency_id: number;
  },
  /** `last_id` above 0 means that it is voided. */
  { last_id: unknown; sales: SaleRow[] }
>('sales/deleteSale')([
  'sale_id',
  'company_id',
  'observations',
  'search',
  'start_date',
  'end_date',
  'state',
  'page',
  'currency_id',
]);
