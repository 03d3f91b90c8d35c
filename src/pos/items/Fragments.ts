import { makeAutoObservable } from 'mobx';
import { decimal } from '../../api/answers';
import type { Product, SaleLine } from '../../api/pos';
import { getQuantity } from '../../core/money';
import { amountOrZero } from '../../core/typed';
import { toast } from '../../platform/dialogs';
import { boxLine, fractionLine } from '../../sale/lines';
import type { Sale } from '../../sale/Sale';
import { fractionsLeft, stockLimit, unitsLeft } from '../../sale/stock';
import { getGrossPrice } from '../../sale/totals';

type Count = 'boxes' | 'fractions';

/** Sells an item in whole boxes and loose fractions. */
export class Fragments {
  readonly kind = 'fragments';
  boxes = '';
  fractions = '';
  observation = '';
  readonly item: Product;
  private done = false;

  constructor(
    readonly sale: Sale,
    item: Product,
    readonly close: () => void,
  ) {
    this.item = sale.cart.atAgreedPrices(item);
    makeAutoObservable<this, 'done'>(
      this,
      { kind: false, sale: false, item: false, close: false, done: false },
      { autoBind: true },
    );
  }

  setBoxes(text: string): void {
    this.boxes = text;
    this.fit();
  }

  setFractions(text: string): void {
    this.fractions = text;
    this.fit();
  }

  setObservation(text: string): void {
    this.observation = text;
  }

  /** As the sale's price list has it; lists never touch fractions. */
  get boxPrice(): number {
    return getGrossPrice(this.item, this.sale.priceList);
  }

  private lineOf(count: Count): SaleLine {
    const { item, observation } = this;
    const { cart, money } = this.sale;
    const make = count === 'boxes' ? boxLine : fractionLine;
    return make(item, cart.place(money.symbol), amountOrZero(this[count]) || 0, observation);
  }

  get boxTotal(): number {
    return this.sale.worthOfCounts(this.lineOf('boxes'));
  }

  get fractionTotal(): number {
    return this.sale.worthOfCounts(this.lineOf('fractions'));
  }

  get total(): number {
    return this.sale.worthOfCounts(this.lineOf('boxes'), this.lineOf('fractions'));
  }

  private linesOf(count: Count): SaleLine[] {
    return this.sale.cart.linesSelling(this.item, count === 'fractions');
  }

  /** What the cart holds of the item and keeps: a count that is typed takes the place of the line's old one. */
  private staying(count: Count): number {
    const replaced = amountOrZero(this[count]) > 0 ? 1 : 0;
    return this.linesOf(count)
      .slice(replaced)
      .reduce((units, { quantity }) => units + decimal(quantity), 0);
  }

  /** Cuts both counts to the stock: every box sold whole leaves fewer fractions. False when it had to. */
  private fit(): boolean {
    const { item } = this;
    const boxes = unitsLeft(item, item.fragments_per_unit, this.staying('fractions')) - this.staying('boxes');
    const boxesFit = this.cut('boxes', boxes);
    const sold = (amountOrZero(this.boxes) || 0) + this.staying('boxes');
    const fractions = fractionsLeft(item, item.fragments_per_unit, sold) - this.staying('fractions');
    return this.cut('fractions', fractions) && boxesFit;
  }

  private cut(count: Count, left: number): boolean {
    const most = getQuantity(stockLimit(this.item, Math.max(0, left), this.sale.setting));
    if (!(amountOrZero(this[count]) > decimal(most))) return true;
    this[count] = String(most);
    toast.warning('¡Advertencia!', `¡No puede agregrar más ${most} de este producto!`);
    return false;
  }

  add(): void {
    if (this.done || !this.fit()) return;
    const boxes = amountOrZero(this.boxes);
    const fractions = amountOrZero(this.fractions);
    // A text that is no amount makes the sum NaN, which is refused too.
    if (!(Math.trunc(boxes) + Math.trunc(fractions) > 0)) {
      toast.warning('¡Advertencia!', '¡Debe de agregar al menos un producto!');
      return;
    }
    this.done = true;
    const { cart } = this.sale;
    if (boxes > 0) cart.setCount(this.lineOf('boxes'));
    if (fractions > 0) cart.setCount(this.lineOf('fractions'));
    this.close();
  }
}
