import { makeAutoObservable, observableRef } from 'mobx';
import { decimal, isSet } from '../api/answers';
import type { Currency } from '../api/pos';
import { currencyFormat, isBase } from '../core/money';
import { positionOf } from '../core/positions';
import type { Cart } from './Cart';
import { StandingChoice } from './StandingChoice';

/** The currency that the cashier looks at. Amounts are kept in the base currency and only shown in another. */
export class Money {
  currencies: Currency[] = [];
  private readonly position = new StandingChoice<number>(0);

  constructor(private readonly cart: Cart) {
    makeAutoObservable<this, 'cart' | 'position'>(
      this,
      { currencies: observableRef, cart: false, position: false },
      { autoBind: true },
    );
  }

  /** The last one marked by the company is shown first; what was chosen since stays. */
  load(currencies: Currency[]): void {
    const before = this.currencies;
    const marked = currencies.findLastIndex(({ is_selected }) => isSet(is_selected));
    this.currencies = currencies.map((currency) => (isBase(currency) ? { ...currency, exchange_rate: 1 } : currency));
    this.position.follow((index) => positionOf(currencies, before[index]?.id) ?? Math.max(0, marked));
  }

  get index(): number {
    return this.position.now;
  }

  select(index: number): void {
    this.position.select(index);
  }

  /** Only until the cart is empty again: the next customer pays in what the cashier had chosen. */
  selectForCart(index: number): void {
    this.position.selectForCart(index);
  }

  cartIsOver(): void {
    this.position.cartIsOver();
  }

  get chosen(): Currency | undefined {
    return this.currencies[this.index];
  }

  get symbol(): string {
    return this.chosen?.symbol ?? '';
  }

  get rate(): number {
    return decimal(this.chosen?.exchange_rate ?? 1) || 1;
  }

  /** What the cart holds: a loaded document keeps its own currency, whose amounts are never converted. */
  get cartSymbol(): string {
    return this.cart.origin?.currency?.symbol ?? this.symbol;
  }

  get cartRate(): number {
    return this.cart.origin?.currency ? 1 : this.rate;
  }

  /** A catalogue amount as text. */
  show(amount: number): string {
    return `${this.symbol} ${currencyFormat(amount * this.rate)}`;
  }

  /** An amount of the cart as text. */
  showCart(amount: number): string {
    return this.showCharged(amount * this.cartRate);
  }

  /** The same for an amount that is in the currency shown already. */
  showCharged(amount: number): string {
    return `${this.cartSymbol} ${currencyFormat(amount)}`;
  }
}
