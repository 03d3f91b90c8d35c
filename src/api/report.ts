import type { Currency, Flag, Value } from './pos';
import type { Choice } from './reference';
import { form, request } from './request';
import { RouteNames } from './routes';
import type { SaleRow } from './salesHistory';

/** A product with its stock and what was sold of it. */
export interface ProductMovementRow {
  id: number;
  name: string;
  photo_url: string | null;
  /** Symbol of the currency that its amounts are in. */
  currency: string;
  price: Value;
  cost: Value;
  utility: Value;
  discount: Value;
  apply_iva: Flag;
  brand: string | null;
  code: string;
  category: string;
  cabys_code: string | null;
  is_fragment: Flag;
  quantity: Value;
  current_fragment_quantity: Value;
  quantity_boxes: Value;
  quantity_fragment: Value;
}

export const getProductMovementReport = form<
  {
    search: string;
    company_id: number;
    page: number;
    items: number;
    state: string;
    start_date: string;
    end_date: string;
  },
  ProductMovementRow[]
>('report/getProductMovementReport', { slow: 'report' })([
  'search',
  'company_id',
  'page',
  'items',
  'state',
  'start_date',
  'end_date',
]);

export type SalesReportRow = Pick<
  SaleRow,
  'sale_id' | 'sale_invoice_number' | 'sale_date' | 'client_name' | 'sale_cashier_name' | 'currency' | 'currency_id'
> & {
  sale_total: Value | null;
  /** The total times this is the total in the base currency. */
  currency_exchange: Value | null;
};

/** One page of sales, and the currencies that they may be in. */
export interface SalesReportPage {
  sales: SalesReportRow[];
  currencies: Currency[];
}

/** The companies to choose from, with the first page of the first one. */
export const salesReportIndex = request<
  SalesReportPage & { companies: Choice[] },
  [start_date: string, end_date: string]
>(RouteNames.SALES_REPORT_INDEX, ['start_date', 'end_date'], { slow: 'report' });
export const salesReport = form<
  {
    company_id: number;
    search: string;
    start_date: string;
    end_date: string;
    state: string;
    currency_id: number;
    page: number;
  },
  SalesReportPage
>(RouteNames.SALES_REPORT, { slow: 'report' })([
  'company_id',
  'search',
  'start_date',
  'end_date',
  'state',
  'currency_id',
  'page',
]);

/** A credit sale with the days on which something is to be paid. */
export interface ReceivableRow extends SaleRow {
  is_paid: Flag;
  pay_date: string;
  sale_seller_name: string;
  /** Name of the plan. */
  sale_credit_type: string;
  /** 1 weekly, 2 twice a month, 3 monthly. */
  date_type: Flag;
  week_day: string;
  weekly_day_1: string;
  weekly_day_2: string;
  monthly_day: string;
}

export interface ReceivablePage {
  sellers: { id: number; name: string; photo_url: string | null }[];
  currencies: Currency[];
  /** Sold, and still to be collected, over all pages. */
  balance: { total: Value; balance: Value };
  sales: ReceivableRow[];
}

/** The three ids are 0 for all. */
export const getAccountToCollectReport = (question: {
  company_id: number;
  date: string;
  start_date: string;
  end_date: string;
  search: string;
  seller_id: number;
  customer_id: number;
  currency_id: number;
  page: number;
}) => accountsReceivable({ ...question, items: 50 });

const accountsReceivable = form<Parameters<typeof getAccountToCollectReport>[0] & { items: number }, ReceivablePage>(
  RouteNames.ACCOUNT_TO_RECEIVE_INDEX,
  { slow: 'report' },
)([
  'company_id',
  'date',
  'start_date',
  'end_date',
  'search',
  'seller_id',
  'customer_id',
  'currency_id',
  'page',
  'items',
]);

export interface ServiceChargeOrder {
  id: number;
  date: string;
  currency_id: Value;
  currency_symbol: string;
  /** An amount of the order times this is the amount in the base currency. */
  currency_exchange: Value;
  total: Value;
  percent_service_tax: Value;
  total_service_tax: Value;
}

/** What a waiter sold and the service charge on it, in the base currency. */
export interface WaiterServiceSummary {
  user_name: string;
  photo_url: string | null;
  total_sales: Value;
  total_service_tax: Value;
  order_list: ServiceChargeOrder[];
}

export interface ServiceChargeReport {
  currencies: Currency[];
  users: Choice[];
  orders: WaiterServiceSummary[];
}

/** `user_id` and `currency_id` are 0 for all. */
export const getClientService = request<
  ServiceChargeReport,
  [company_id: number, start_date: string, end_date: string, user_id: number, currency_id: number]
>(RouteNames.SERVICE_CLIENT, ['company_id', 'start_date', 'end_date', 'user_id', 'currency_id'], {
  slow: 'report',
});

/** A provider's invoice that was bought on credit and is not paid yet. */
export interface PendingProviderInvoice {
  invoice_number: Value;
  guide_number: Value;
  /** The provider's. */
  name: string;
  company_name: string;
  creation_date: string;
  start_date: string;
  end_date: string;
  days_term: Value;
  local_currency: string;
  subtotal: Value;
  total_discount: Value;
  total: Value;
  initial_payment: Value;
  credit_total: Value;
  observations: string | null;
}

export interface CreditPendingGroup {
  company_name: string;
  data: PendingProviderInvoice[];
}

export const accountsToPayIndex = request<
  { companies: Choice[]; accounts: CreditPendingGroup[] },
  [start_date: string, end_date: string]
>(RouteNames.ACCOUNT_TO_PAY_INDEX, ['start_date', 'end_date'], { slow: 'report' });
/** Company 0 is all of them. */
export const accountsToPay = request<
  CreditPendingGroup[],
  [company_id: number, search: string, start_date: string, end_date: string]
>(RouteNames.ACCOUNT_TO_PAY, ['company_id', 'search', 'start_date', 'end_date'], { slow: 'report' });

/** A payment on a credit sale. */
export interface CreditPaymentRow {
  photo_url: string | null;
  name: string;
  company_name: string;
  sales_credit_id: number;
  invoice_number: Value;
  date: string;
  local_currency: string;
  total: Value;
}

export const creditPaymentIndex = request<{ data: CreditPaymentRow[] }, [start_date: string, end_date: string]>(
  RouteNames.CREDIT_PAYMENT_INDEX,
  ['start_date', 'end_date'],
  { slow: 'report' },
);
