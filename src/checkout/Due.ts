import { computedStruct, makeAutoObservable, observableRef } from 'mobx';
import { decimal, whole } from '../api/answers';
import type { Currency, SaleLine, Value } from '../api/pos';
import { type Amount, currencyFormat, getQuantity } from '../core/money';
import type { CreditCheckout, SaleCheckout } from '../sale/CheckoutRequest';
import { inBaseCurrency } from '../sale/lines';
import { partInCents, type Totals, totalsOf } from '../sale/totals';

interface WorkingCurrency {
  id: number;
  symbol: string;
  /** As it goes out with the sale. */
  exchange_rate: Value;
  /** How much of this currency is one of the base currency. */
  rate: number;
  /** The lines are amounts of this currency already, as a document brought them. */
  ofLines: boolean;
}

type Common = 'pay_type' | 'company' | 'setting' | 'economic_activity' | 'currencies' | 'currency_index' | 'rates';
type PayableSale = Pick<SaleCheckout, Common | 'product_list' | 'rest' | 'terms' | 'document_currency'>;

/** What is paid, whoever registers it. */
export type Payable = PayableSale | Pick<CreditCheckout, Common | 'invoice'>;

type Parts = Record<Exclude<keyof Totals, 'total'>, Amount>;

const NO_CURRENCY: Omit<Currency, 'name' | 'code_iso' | 'is_selected'> = { id: 0, symbol: '', exchange_rate: 1 };

/** What is to be paid, in the currency that the cashier works in. */
export class Due {
  /** The currency that was chosen here; null for the one that the payment began in. */
  private chosen: Currency | null = null;
  /** Copies: what happens here never touches the cart. */
  private readonly given: readonly SaleLine[];
  /** Of a credit sale. */
  private owed: number;

  constructor(
    private readonly request: Payable,
    private readonly exempt: () => boolean,
  ) {
    this.given = request.pay_type === 1 ? request.product_list.map((line) => ({ ...line })) : [];
    this.owed = request.pay_type === 2 ? decimal(request.invoice.sale_current_credit_balance) || 0 : 0;
    makeAutoObservable<this, 'request' | 'exempt' | 'given' | 'chosen'>(
      this,
      { request: false, exempt: false, given: false, chosen: observableRef, totals: computedStruct },
      { autoBind: true },
    );
  }

  /** At the rates of now: a payment may stay open over midnight. */
  get currencies(): readonly Currency[] {
    return this.request.rates?.currencies ?? this.request.currencies;
  }

  /** The currency that the payment began in. */
  private get first(): WorkingCurrency {
    return startingCurrency(this.request, this.currencies);
  }

  get currency(): WorkingCurrency {
    const { chosen, currencies, first } = this;
    if (!chosen) return first;
    const now = known(chosen, currencies) ?? chosen;
    return { ...now, rate: rateOf(now), ofLines: false };
  }

  /** How much of it one unit of the given lines is: when that moves, the total does. */
  get rate(): number {
    const { currency, first, isDocument } = this;
    if (currency.ofLines) return 1;
    return isDocument ? currency.rate / first.rate : currency.rate;
  }

  /** A document has brought the lines, in its own currency. */
  private get isDocument(): boolean {
    return this.request.pay_type === 1 && !!this.request.document_currency;
  }

  get lines(): readonly SaleLine[] {
    return this.asSent(this.given);
  }

  /**
   * A document that goes out in another currency than its own, or in one that the company has given up, does so like
   * every sale, with lines in base currency.
   */
  private asSent(lines: readonly SaleLine[]): readonly SaleLine[] {
    const { currency, first, isDocument } = this;
    return isDocument && !currency.ofLines ? lines.map((line) => inBaseCurrency(line, first.rate)) : lines;
  }

  /** In the currency of the lines, or of the credit sale. */
  get totals(): Totals {
    if (this.request.pay_type === 1) return this.worth(this.lines);
    const { owed } = this;
    return { subtotal: owed, discount: 0, service_tax: 0, taxes: 0, exoneration_total: 0, total: owed };
  }

  /** The balance of the credit sale is another one by now. */
  owe(balance: number): void {
    this.owed = balance;
  }

  private worth(lines: readonly SaleLine[]): Totals {
    return totalsOf(lines, { ...(this.request as PayableSale).terms, exempt: this.exempt() });
  }

  /** To whole cents, in every currency: the receipt adds up to the total that was shown. What is owed stays as it is. */
  private get charged(): Totals {
    const { rate, ofLines } = this.currency;
    const { request, totals } = this;
    if (request.pay_type === 2) return totals;
    return partInCents(totals, this.worth(this.asSent(request.rest ?? [])), ofLines ? 1 : rate);
  }

  get parts(): Parts {
    const { subtotal, discount, service_tax, taxes, exoneration_total } = this.charged;
    return {
      subtotal: getQuantity(subtotal),
      discount: getQuantity(discount),
      service_tax: getQuantity(service_tax),
      taxes: getQuantity(taxes),
      exoneration_total: getQuantity(exoneration_total),
    };
  }

  /** Goes out in the currency of the lines, as they do: at the sale's rate it is the very amount that was charged. */
  get exonerated(): number {
    const { rate, ofLines } = this.currency;
    return this.charged.exoneration_total / (ofLines ? 1 : rate);
  }

  get total(): number {
    return this.charged.total;
  }

  /** What was agreed to be collected of a credit sale each time, the last time only the rest of it; 0 for nothing. */
  get agreed(): number {
    if (this.request.pay_type === 1) return 0;
    return Math.min(Math.max(decimal(this.request.invoice.sale_balance_payment) || 0, 0), this.total);
  }

  /** What the cashier is expected to collect now. */
  get expected(): number {
    return this.agreed || this.total;
  }

  /** An amount as people read it. */
  show(amount: unknown): string {
    return `${this.currency.symbol ?? ''} ${currencyFormat(amount)}`;
  }

  /**
   * Always worked out from the lines: there and back again gives the same amounts. Answers how much of the new
   * currency is one of the old.
   */
  select(index: number): number {
    const before = this.currency.rate;
    this.chosen = this.currencies[index];
    return this.currency.rate / before;
  }
}

const rateOf = ({ exchange_rate }: Pick<Currency, 'exchange_rate'>): number => decimal(exchange_rate) || 1;

const known = ({ id }: Pick<Currency, 'id'>, currencies: readonly Currency[]): Currency | undefined =>
  currencies.find((currency) => whole(currency.id) === whole(id));

/** One that the company has given up since keeps the rate that it had. */
function startingCurrency(request: Payable, currencies: readonly Currency[]): WorkingCurrency {
  const first = request.currencies[request.currency_index] ?? NO_CURRENCY;
  const { id, symbol, exchange_rate } = known(first, currencies) ?? first;
  const shown = { id, symbol, exchange_rate, rate: rateOf({ exchange_rate }) };
  if (request.pay_type === 2) return { ...shown, ofLines: true };
  const document = request.document_currency;
  if (!document) return { ...shown, ofLines: false };
  const own = known(document, currencies);
  return {
    id: document.id,
    symbol: own?.symbol ?? document.symbol,
    exchange_rate: own ? 1 : document.exchange_rate,
    rate: rateOf(own ?? document),
    ofLines: !!own,
  };
}
