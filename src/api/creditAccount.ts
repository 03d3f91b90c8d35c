import type { Flag, Value } from './pos';
import { form, request } from './request';

/** A sale in a customer's credit account. */
export interface CustomerCreditSale {
  id: number;
  invoice_number: Value;
  invoice_number_hacienda: string;
  date: string;
  is_paid: Flag;
  sale_payment_type_id: Flag;
  seller_name: string;
  seller_photo_url: string | null;
  /** The plan's name, and its code: 1 weekly, 2 twice a month, 3 monthly, anything else none. */
  credit_type: string;
  date_type: Flag;
  week_day: Value;
  /** The two days of the month, though the request that changes them says `biweekly_day_1` and `_2`. */
  weekly_day_1: Value;
  weekly_day_2: Value;
  monthly_day: Value;
  currency: string;
  /** Turns an amount of the sale into the base currency, unlike the rate of a `Currency`. */
  currency_exchange: Value;
  subtotal: Value;
  discount: Value;
  total_tax: Value;
  total: Value;
  initial_payment: Value;
  current_credit_balance: Value;
}

export interface CustomerCreditAccount {
  client_id: number;
  name: string;
  identification: string;
  phone: string;
  email: string;
  address: string;
  photo_url: string | null;
  currency: string;
  sales: CustomerCreditSale[];
}

/** A true state: the change was saved, and `data` is the account after it. */
export interface CreditsAnswer {
  state: unknown;
  data: CustomerCreditAccount;
}

export const getClientCredits = request<CustomerCreditAccount, [client_id: number, company_id: number]>(
  'sales/getClientCredits',
  ['client_id', 'company_id'],
);
export const updateSellerClient = request<CreditsAnswer, [client_id: number, seller_id: number, company_id: number]>(
  'sales/updateSellerClient',
  ['client_id', 'seller_id', 'company_id'],
);
export const updateSellerSale = request<
  CreditsAnswer,
  [client_id: number, sale_id: number, seller_id: number, company_id: number]
>('sales/updateSellerSale', ['client_id', 'sale_id', 'seller_id', 'company_id']);
export const updateDateType = form<
  {
    sale_id: number;
    company_id: number;
    client_id: number;
    date_type_id: Value;
    week_day_id: Value;
    biweekly_day_1: Value;
    biweekly_day_2: Value;
    monthly_day: Value;
  },
  CreditsAnswer
>('sales/updateDateType')([
  'sale_id',
  'company_id',
  'client_id',
  'date_type_id',
  'week_day_id',
  'biweekly_day_1',
  'biweekly_day_2',
  'monthly_day',
]);
