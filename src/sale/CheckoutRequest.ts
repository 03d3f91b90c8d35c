import type { CashRegisterStatus } from '../api/cash';
import type { CompanySetting, Currency, Customer, EconomicActivity, Printer, SaleLine, Value } from '../api/pos';
import type { SaleRow } from '../api/salesHistory';
import type { Company } from '../api/session';
import type { Terms } from './totals';

/** What the currencies are worth now. */
export interface Rates {
  readonly currencies: readonly Currency[];
  /** Asks for them anew where they may be old, and answers what there is to wait for. */
  renew: () => Promise<void> | undefined;
}

/** What every payment needs from the screen that opens the checkout. */
interface AnyCheckout {
  company: Company;
  setting: Pick<
    CompanySetting,
    'is_electronic_billing_enabled' | 'default_electronic_document_type' | 'change_sale_date'
  >;
  /** The open register. */
  cash: CashRegisterStatus;
  /** For whom the payment begins; the cashier may choose or type somebody else. */
  customer: Customer | null;
  /** The receipt printer; null when none is linked. */
  printer: Printer | null;
  economic_activity: readonly EconomicActivity[];
  currencies: readonly Currency[];
  /** Position in `currencies` of the currency that the payment begins in. */
  currency_index: number;
  /** A payment may stay open over midnight, and a day has its own rates. Without them `currencies` counts to the end. */
  rates?: Rates;
  /** "Atras": nothing was registered. */
  close: () => void;
  /** The sale or payment is registered and finished. True when it paid a part of a split bill. */
  closePayInvoice: (separated: boolean) => void;
}

/** The document that frees a sale from a part of its taxes, with the back end's own keys. */
export interface ExonerationDocument {
  apply_exoneration: 0 | 1 | boolean;
  exoneration_institution_name: string;
  exoneration_type_id: number;
  exoneration_number: string;
  exoneration_percent: Value;
  exoneration_date: string;
  exoneration_order: string;
}

/** The document that is paid. False, which was told, when others have changed or billed it meanwhile. */
export interface PaidDocument {
  /** Asked right before the sale is sent: `again` when an earlier try may have registered it. */
  isCurrent: (again?: boolean) => Promise<boolean>;
  /** Asked after the sale was refused. */
  isStillOpen: () => Promise<boolean>;
}

/**
 * A sale. It hands over lines and terms, never finished amounts: the checkout works them out with the same
 * arithmetic as the cart, for the customer that it ends up with.
 */
export interface SaleCheckout extends AnyCheckout, Partial<PaidDocument> {
  pay_type: 1;
  setting: AnyCheckout['setting'] & Pick<CompanySetting, 'apply_service_tax' | 'percent_service_tax'>;
  /** The lines being paid. The checkout copies them when it opens and never changes them. */
  product_list: readonly SaleLine[];
  /** Whether the customer is exempt is left to the checkout. */
  terms: Omit<Terms, 'exempt'>;
  exoneration: ExonerationDocument;
  /** Set when the lines are amounts of a loaded document's own currency; null when they are in base currency. */
  document_currency: { id: number; symbol: string; exchange_rate: Value } | null;
  /** 1 for a take-away order. */
  is_order: 0 | 1;
  /** Kind and id of the document that the lines come from; 0 and 0 for a cart built by hand. */
  sale_from_id: number;
  sale_from_order_id: number;
  /** A part of a split bill is being paid. */
  separated: boolean;
  /** What stays on a split bill: both together come to the whole, to the cent. */
  rest?: readonly SaleLine[];
  /** A customer was picked, typed or rubbed out. */
  selectCustomer: (customer: Customer | null) => void;
  /** Another currency was chosen; not told for lines in a document's currency. */
  setCurrency: (index: number) => void;
  /**
   * In place of `closePayInvoice`: an earlier try had registered the sale, and these lines were added after it. They
   * stay in the cart, to be paid by themselves. Of a split bill, they are all that is left of it.
   */
  sellRest?: (lines: SaleLine[]) => void;
}

export interface CreditCheckout extends AnyCheckout {
  pay_type: 2;
  /** The sale on credit that is paid: what is still owed of it, and the amount agreed to be collected each time. */
  invoice: Pick<
    SaleRow,
    | 'sale_id'
    | 'company_id'
    | 'sale_invoice_number'
    | 'sale_date'
    | 'sale_current_credit_balance'
    | 'sale_balance_payment'
  >;
}

/**
 * Everything that one payment needs. A new record opens a fresh checkout:
 * make it when the cashier begins to pay, keep the same one until a callback ends it.
 */
export type CheckoutRequest = SaleCheckout | CreditCheckout;
