import type { CompanySetting, Currency, EconomicActivity, Flag, Printer, SelectedTax, Value } from './pos';
import type { TicketPrintRecord } from './print';
import { form, inOrder, keysOf, request, send } from './request';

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
  /** 1 electronic invoice, 4 electronic ticket. */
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
  /** 0 new, 1 repair order, 2 order, 3 table or take-away, 4 proforma, 5 consultation, 6 device repair. */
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

export const PAYMENT_KEYS = keysOf<SalePayment>()([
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
    balance_list: { payment: Value; last_balance: Value; new_balance: Value }[];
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

/** A sold line in the sales history; its price includes the taxes. */
export interface SaleProduct {
  id: number;
  name: string;
  quantity: Value;
  price: Value;
  selected_taxes: SelectedTax[];
  apply_iva: Flag;
  /** 1: the quantity counts fractions, and so does `quantity_fragment_refunded`. */
  is_fragment: Flag;
  quantity_refunded: Value;
  quantity_fragment_refunded: Value;
  cabys_code: string;
}

/** A sold line with what is to be done with it in a refund. All lines travel, ticked or not. */
export interface RefundedProduct extends SaleProduct {
  is_selected: boolean;
  /** A number as it is proposed, a text once it was typed. */
  refund_quantity: Value;
  refund_quantity_error: boolean;
  /** Positions in the lists of reasons and types. */
  reason_index: number;
  refund_type_index: number;
  total_refunded: number;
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

/** The new sale's id; anything not above 0 means that there is no sale. */
export const addSale = (sale: SaleRequest) => send<unknown>('sales/addSale', inOrder(sale, SALE_KEYS), { slow: true });
/** The payment's id. */
export const addSaleCredit = (payment: SalePayment) =>
  send<unknown>('sales/addSaleCredit', inOrder(payment, PAYMENT_KEYS), { slow: true });
export const getSale = request<SaleDocument, [sale_id: number]>('sales/getSale', ['sale_id']);
/** `pay_type` is 1 for a sale and 2 for a payment, whose own id then goes as `sale_id`. */
export const getSalePrint = request<TicketPrintRecord, [sale_id: number, pay_type: Flag, is_order?: Flag]>(
  'sales/getSalePrint',
  ['sale_id', 'pay_type', 'is_order'],
);
export const getInvoicePdf = request<SalePdf, [sale_id: number, pay_type: Flag]>(
  'sales/getInvoicePdf',
  ['sale_id', 'pay_type'],
  { slow: true },
);
/** 1 means sent. */
export const sendByEmail = request<unknown, [sale_id: number, email: string]>('sales/sendSaleEmail', [
  'sale_id',
  'email',
]);

export const salesIndex = request<
  SalesPage & { printer: Printer | 0 },
  [company_id: number, start_date: string, end_date: string, state: Value]
>('sales/index', ['company_id', 'start_date', 'end_date', 'state', 'page'], { fixed: { page: 0 } });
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
>('sales/getSales')(['company_id', 'search', 'start_date', 'end_date', 'currency_id', 'state', 'page']);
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

/** The three refunds answer a number above 0 when applied. */
export const addRefundServiceTax = request<
  unknown,
  [sale_id: number, company_id: number, type_index: number, total_refunded: Value, description: string]
>('sales/addRefundServiceTax', [
  'sale_id',
  'company_id',
  'refund_type_service_tax_index',
  'total_refunded',
  'description',
]);
export const addRefundAllItems = form<
  {
    sale_id: number;
    company_id: number;
    reason_index: number;
    refund_type_index: number;
    total_refunded: Value;
    description: string;
    products: RefundedProduct[];
  },
  unknown
>('sales/addRefundAllItems')([
  'sale_id',
  'company_id',
  'reason_index',
  'refund_type_index',
  'total_refunded',
  'description',
  'products',
]);
export const addRefundItems = form<
  {
    sale_id: number;
    company_id: number;
    total_refunded: Value;
    total_credit: Value;
    description: string;
    products: RefundedProduct[];
  },
  unknown
>('sales/addRefundItems')(['sale_id', 'company_id', 'total_refunded', 'total_credit', 'description', 'products']);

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
