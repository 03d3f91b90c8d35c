import type { Flag, Value } from './pos';
import { inOrder, keysOf, send } from './request';

/** How a customer paid. Typed amounts travel as texts, computed ones as numbers. */
export interface Tenders {
  is_paid_with_cash: Flag;
  paid_with_cash: Value;
  is_paid_with_credit_card: Flag;
  paid_with_credit_card: Value;
  payed_with_transaction: Flag;
  paid_with_transaction: Value;
  transaction_reference: string;
  payed_with_check: Flag;
  paid_with_check: Value;
  check_reference: string;
}

/** A sale as the checkout registers it. */
export interface SaleRequest extends Tenders {
  /** `INVOICE` or `TICKET`. */
  electronic_document_type: Flag;
  observations: string;
  company_id: number;
  economic_activity_id: number | null;
  cash_id: number;
  /** The three customer fields are null without a customer; the id is 0 for a typed name. */
  client_id: number | null;
  client_name: string | null;
  client_email: string | null;
  /** 1 paid at once, 2 on credit. */
  payment_type: Flag;
  end_date_payment_credit: string | null;
  card_reference: string;
  subtotal: Value;
  discount: Value;
  total_tax: Value;
  total: Value;
  payment: Value;
  initial_payment: Value;
  amount_change: Value;
  is_general_discount: Flag;
  discount_percent: Value;
  change_sale_date: Flag;
  date_invoice_manually: string;
  /** A `SaleOrigin`, or 0. */
  sale_from_id: Flag;
  separated: Flag;
  sale_from_order_id: Value;
  apply_service_tax: Flag;
  percent_service_tax: Value;
  total_service_tax: Value;
  is_contingency_invoice: Flag;
  contingency_invoice_number: Value;
  contingency_invoice_date: string | null;
  contingency_invoice_reason: string | null;
  currency_id: number;
  /** JSON text of the whole `SaleLine` list. */
  product_list: string;
  price_list_id: number;
  /** 0 no plan, 1 weekly, 2 twice a month, 3 monthly. */
  credit_date_type: Flag;
  weekly_day_id: Value;
  biweekly_day_1: Value;
  biweekly_day_2: Value;
  monthly_day: Value;
  balance_payment: Value;
  currency_exchange: Value;
  apply_exoneration: Flag | boolean;
  exoneration_institution_name: string;
  exoneration_type_id: Value;
  exoneration_number: string;
  exoneration_percent: Value;
  exoneration_date: string;
  exoneration_order: string;
  exoneration_total: Value;
  third_client_name: string;
  /** The signature as the base64 text of a PNG, or empty. */
  receptor_sign: string;
}

export const SALE_KEYS = keysOf<SaleRequest>()([
  'electronic_document_type',
  'observations',
  'company_id',
  'economic_activity_id',
  'cash_id',
  'client_id',
  'client_name',
  'client_email',
  'payment_type',
  'end_date_payment_credit',
  'is_paid_with_cash',
  'paid_with_cash',
  'is_paid_with_credit_card',
  'paid_with_credit_card',
  'card_reference',
  'payed_with_transaction',
  'paid_with_transaction',
  'transaction_reference',
  'payed_with_check',
  'paid_with_check',
  'check_reference',
  'subtotal',
  'discount',
  'total_tax',
  'total',
  'payment',
  'initial_payment',
  'amount_change',
  'is_general_discount',
  'discount_percent',
  'change_sale_date',
  'date_invoice_manually',
  'sale_from_id',
  'separated',
  'sale_from_order_id',
  'apply_service_tax',
  'percent_service_tax',
  'total_service_tax',
  'is_contingency_invoice',
  'contingency_invoice_number',
  'contingency_invoice_date',
  'contingency_invoice_reason',
  'currency_id',
  'product_list',
  'price_list_id',
  'credit_date_type',
  'weekly_day_id',
  'biweekly_day_1',
  'biweekly_day_2',
  'monthly_day',
  'balance_payment',
  'currency_exchange',
  'apply_exoneration',
  'exoneration_institution_name',
  'exoneration_type_id',
  'exoneration_number',
  'exoneration_percent',
  'exoneration_date',
  'exoneration_order',
  'exoneration_total',
  'third_client_name',
  'receptor_sign',
]);

/** One payment on a credit sale. The card's reference is `credit_card` here and `card_reference` in a sale. */
export interface SalePayment extends Tenders {
  sale_id: number;
  last_balance: Value;
  new_balance: Value;
  payment: Value;
  payment_type: Flag;
  cash_id: number;
  observations: string;
  date: string;
  credit_card: string;
  currency_id: number;
  currency_exchange: Value;
}

const PAYMENT_KEYS = keysOf<SalePayment>()([
  'sale_id',
  'last_balance',
  'new_balance',
  'payment',
  'payment_type',
  'cash_id',
  'observations',
  'date',
  'is_paid_with_cash',
  'paid_with_cash',
  'is_paid_with_credit_card',
  'paid_with_credit_card',
  'credit_card',
  'payed_with_transaction',
  'paid_with_transaction',
  'transaction_reference',
  'payed_with_check',
  'paid_with_check',
  'check_reference',
  'currency_id',
  'currency_exchange',
]);

/** The new sale's id; anything not above 0 means that there is no sale. */
export const addSale = (sale: SaleRequest) => send<unknown>('sales/addSale', inOrder(sale, SALE_KEYS), { slow: true });
/** The payment's id. */
export const addSaleCredit = (payment: SalePayment) =>
  send<unknown>('sales/addSaleCredit', inOrder(payment, PAYMENT_KEYS), { slow: true });
