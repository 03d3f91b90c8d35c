/*
 * Holds the draft of a dish with add-ons until it goes into the cart. Quantity, observation and
 * the chosen add-ons are kept here, and the line is worked out from them whenever the total is
 * read or the dish is added.
 */
import { makeAutoObservable } from 'mobx';
import type { Product, SaleLine, Value } from '../../api/pos';
import { amountIn } from '../../core/typed';
import { toast } from '../../platform/dialogs';
import { addOnLine } from '../../sale/lines';
import { optionsOf } from '../../sale/modifiers';
import type { Sale } from '../../sale/Sale';
import { AddOnChoice } from './AddOnChoice';

/** Chooses the add-ons of a dish. */
export class AddOns {
  readonly kind = 'addOns';
  readonly addOns: AddOnChoice;
  quantity: Value = 1;
  observation = '';
  /**
   * Set by the first successful `add`, so a double tap neither adds a second line nor closes
   * twice.
   */
  private done = false;

  constructor(
    readonly sale: Sale,
    readonly item: Product,
    readonly close: () => void,
  ) {
    this.addOns = new AddOnChoice(optionsOf(item.modifiers));
    makeAutoObservable<this, 'done'>(
      this,
      { kind: false, addOns: false, sale: false, item: false, close: false, done: false },
      { autoBind: true },
    );
  }

  setQuantity(value: Value): void {
    this.quantity = value;
  }

  setObservation(text: string): void {
    this.observation = text;
  }

  /**
   * Reads `chosen` and not `groups`, so a quantity still being typed is charged too.
   */
  private get line(): SaleLine {
    const { cart, money } = this.sale;
    const place = cart.place(money.symbol);
    return addOnLine(this.item, place, amountIn(this.quantity), this.addOns.chosen, this.observation);
  }

  get total(): number {
    return this.sale.worthOf(this.line);
  }

  get lacksQuantity(): boolean {
    // Written as a negation so that NaN, which fails every comparison, counts as lacking too.
    return !(amountIn(this.quantity) > 0);
  }

  add(): void {
    if (this.done) return;
    if (this.lacksQuantity) {
      toast.warning('¡Advertencia!', '¡No puede agregar una cantidad menor a 0!');
      return;
    }
    this.done = true;
    this.sale.cart.add(this.line);
    this.close();
  }
}
