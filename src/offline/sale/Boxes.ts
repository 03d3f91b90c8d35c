/*
 * Keeps what is typed for an item sold by box and by fraction, checks it against the stock and
 * writes up to two lines to the cart. The texts stay as typed; counts, limits, problems and prices
 * are derived from them on each read. The fractions' limit depends on the boxes typed, so one
 * field can change the verdict on the other.
 */
import { makeAutoObservable } from 'mobx';
import { decimal, isSet } from '../../api/answers';
import type { Product, SaleLine } from '../../api/pos';
import { quantityText } from '../../core/shown';
import { amountIn } from '../../core/typed';
import { boxLine, fractionLine } from '../../sale/lines';
import type { Sale } from '../../sale/Sale';

export type Part = 'boxes' | 'fractions';

/** Sells an item in whole boxes and loose fractions. More than there is of it is refused, not cut down. */
export class Boxes {
  boxes = '';
  fractions = '';
  observation = '';
  readonly item: Product;
  private tried = false;
  private done = false;

  constructor(
    readonly sale: Sale,
    item: Product,
    readonly close: () => void,
  ) {
    this.item = sale.cart.atAgreedPrices(item);
    makeAutoObservable<this, 'done'>(this, { sale: false, item: false, close: false, done: false }, { autoBind: true });
  }

  type(part: Part, text: string): void {
    this[part] = text;
  }

  setObservation(text: string): void {
    this.observation = text;
  }

  private count(part: Part): number {
    // An empty field counts as 0; text that is no number gives NaN, which callers must handle.
    return this[part].trim() === '' ? 0 : amountIn(this[part]);
  }

  /** What may be sold. Every box that is sold whole leaves fewer fractions. */
  private limit(part: Part): number {
    if (isSet(this.sale.setting?.allow_sale_negative_products)) return Number.POSITIVE_INFINITY;
    const { quantity, fragments_per_unit, current_fragment_quantity } = this.item;
    if (part === 'boxes') return decimal(quantity);
    // With 5 boxes of 10 fractions, 3 loose ones and 2 boxes typed, (5 - 2) * 10 + 3 = 33
    // fractions are left.
    const closed = decimal(quantity) - (this.count('boxes') || 0);
    return closed * decimal(fragments_per_unit) + decimal(current_fragment_quantity);
  }

  problem(part: Part): string | undefined {
    const count = this.count(part);
    // An empty field is a problem only after the first try to add; from then on an unused part
    // needs a typed 0.
    const missing = this.tried && this[part].trim() === '';
    if (missing || Number.isNaN(count)) return '¡Debe de digitar un valor numérico!';
    if (count <= this.limit(part) || count === 0) return undefined;
    return `¡No puede agregrar más de ${quantityText(Math.max(0, this.limit(part)))} de este producto!`;
  }

  /** What is too much is not priced. */
  private lineOf(part: Part): SaleLine {
    const { item, observation } = this;
    const { cart, money } = this.sale;
    const sold = Math.min(this.count(part) || 0, Math.max(0, this.limit(part)));
    return (part === 'boxes' ? boxLine : fractionLine)(item, cart.place(money.symbol), sold, observation);
  }

  worth(part: Part): number {
    return this.sale.worthOfCounts(this.lineOf(part));
  }

  get total(): number {
    // One unreadable part makes the whole total 0.
    const typed = this.count('boxes') + this.count('fractions');
    return Number.isNaN(typed) ? 0 : this.sale.worthOfCounts(this.lineOf('boxes'), this.lineOf('fractions'));
  }

  add(): void {
    // Set before the checks, because problem() reads it.
    this.tried = true;
    if (this.done || this.problem('boxes') || this.problem('fractions')) return;
    this.done = true;
    this.write('boxes');
    this.write('fractions');
    this.close();
  }

  private write(part: Part): void {
    if (this.count(part) > 0) this.sale.cart.setCount(this.lineOf(part));
  }
}
