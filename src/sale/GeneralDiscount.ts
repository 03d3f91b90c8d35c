import { makeAutoObservable } from 'mobx';
import { cents, getQuantity } from '../core/money';
import { amountIn, moneyIn, numericValue, percentText } from '../core/typed';

interface Surroundings {
  /** Largest percent that the company allows. */
  maximum: () => number;
  /** Total of the cart under a general percent; null stands for the lines' own discounts. */
  totalUnder: (percent: number | null) => number;
  /** Base amounts times this are what the cashier sees and types. */
  rate: () => number;
  /** An open table's order takes over the new totals. */
  changed: () => void;
}

/** One percent for the whole sale, typed as a percent or as an amount. */
export class GeneralDiscount {
  /** The percent that applies, null when there is none. */
  percent: number | null = null;
  open = false;
  byPercent = true;
  typed = '';
  error = false;
  /** What the dialog opened with, rounded: applying it untouched must not change the percent. Null once the kind changes. */
  private shown: string | null = '';

  constructor(private readonly around: Surroundings) {
    makeAutoObservable<this, 'around' | 'shown'>(this, { around: false, shown: false }, { autoBind: true });
  }

  get applies(): boolean {
    return this.percent !== null;
  }

  get maximum(): number {
    return this.around.maximum();
  }

  /** The total that an amount is a part of: a discount being edited doesn't count. */
  private get base(): number {
    return this.around.totalUnder(this.applies ? 0 : null);
  }

  /** The largest amount, as the cashier sees it. */
  get maximumAmount(): number {
    return (this.base * this.around.rate() * this.maximum) / 100;
  }

  /** The check box: opens the dialog, or takes the discount away. */
  toggle(): void {
    if (this.applies) {
      this.remove();
      this.around.changed();
      return;
    }
    this.byPercent = true;
    this.show('');
  }

  edit(): void {
    const percent = this.percent ?? 0;
    this.show(String(getQuantity(this.byPercent ? percent : (this.base * this.around.rate() * percent) / 100)));
  }

  private show(typed: string): void {
    this.typed = typed;
    this.shown = typed;
    this.error = false;
    this.open = true;
  }

  chooseMode(byPercent: boolean): void {
    if (this.byPercent === byPercent) return;
    this.byPercent = byPercent;
    this.typed = '';
    this.shown = null;
    this.error = false;
  }

  type(text: string): void {
    this.typed = this.byPercent ? percentText(text) : numericValue(text).replace('-', '');
    this.error = false;
  }

  apply(): void {
    if (this.applies && this.typed === this.shown) {
      this.open = false;
      return;
    }
    const typed = this.byPercent ? amountIn(this.typed) : moneyIn(this.typed);
    const percent = this.byPercent ? typed : (100 * typed) / this.around.rate() / this.base;
    // The largest amount is shown in whole cents: typed as it stands there, it can be a trifle too much.
    const largest = !this.byPercent && typed <= cents(this.maximumAmount);
    if (!(percent >= 0 && (percent <= this.maximum || largest))) {
      this.error = true;
      return;
    }
    this.percent = Math.min(percent, this.maximum);
    this.open = false;
    this.around.changed();
  }

  /**
   * "Atras" always leaves. It applies what was edited, unless that is refused; a discount that was never applied is
   * dropped.
   */
  back(): void {
    if (this.applies) this.apply();
    else this.remove();
    this.open = false;
  }

  remove(): void {
    this.percent = null;
    this.open = false;
    this.typed = '';
    this.error = false;
  }
}
