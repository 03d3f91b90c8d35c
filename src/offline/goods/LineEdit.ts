import { makeAutoObservable } from 'mobx';
import { decimal, isSet, whole } from '../../api/answers';
import type { SaleLine } from '../../api/pos';
import { Form, type Marks } from '../../core/Form';
import { cents, getQuantity } from '../../core/money';
import { getPermission } from '../../core/session';
import { amountIn, misread, moneyIn, sameAmount, shown } from '../../core/typed';
import { withoutTaxes, withQuantity } from '../../sale/lines';
import type { Money } from '../../sale/Money';

interface Values {
  name: string;
  quantity: string;
  /** With taxes, in the currency of the cart. */
  price: string;
  /** Percent; empty when there is none. */
  discount: string;
  observation: string;
}

/** What a line is changed by. */
interface Terms {
  money: Pick<Money, 'cartSymbol' | 'cartRate'>;
  /** A general discount takes the place of the lines' own. */
  discount: { applies: boolean };
}

/** Changes one line of an offline sale. The line itself stays as it is: what is new is handed over. */
export class LineEdit {
  readonly form: Form<Values>;
  readonly symbol: string;
  private readonly rate: number;
  private readonly generalDiscount: boolean;
  private readonly opened: Values;

  constructor(
    readonly line: SaleLine,
    { money, discount }: Terms,
    private readonly done: (values: Partial<SaleLine>) => void,
  ) {
    const generalDiscount = discount.applies;
    this.generalDiscount = generalDiscount;
    this.symbol = money.cartSymbol;
    this.rate = money.cartRate;
    this.opened = {
      name: line.name,
      quantity: String(sameAmount(line.quantity)),
      price: shown(cents(decimal(line.real_price) * this.rate)),
      // One that doesn't apply isn't shown; the line keeps it.
      discount: !generalDiscount && decimal(line.discount_percent) > 0 ? String(line.discount_percent) : '',
      observation: line.observation,
    };
    this.form = new Form({ ...this.opened }, (values) => this.wrong(values));
    makeAutoObservable<this, 'done' | 'opened' | 'rate' | 'generalDiscount'>(
      this,
      { form: false, line: false, symbol: false, rate: false, generalDiscount: false, done: false, opened: false },
      { autoBind: true },
    );
  }

  get canChangePrice(): boolean {
    return getPermission('changeproductsaleprice');
  }

  get canDiscount(): boolean {
    return !this.generalDiscount && whole(this.line.max_discount) > 0;
  }

  get maximum(): string {
    return String(getQuantity(this.line.max_discount));
  }

  setDiscount(text: string): void {
    this.form.set('discount', text);
    const problem = this.discountProblem(text);
    if (problem) this.form.marks.discount = problem;
  }

  private discountProblem(typed: string): string | undefined {
    const text = typed.trim();
    if (text === '') return undefined;
    if (text.startsWith('-')) return '¡Descuento no puede ser negativo!';
    const percent = amountIn(text);
    if (Number.isNaN(percent)) return '¡Debes ingresar un valor numérico!';
    if (percent > decimal(this.line.max_discount)) {
      return `¡Descuento máximo para este producto es ${this.maximum}%!`;
    }
    return percent > 100 ? '¡Descuento máximo para este producto es 100%!' : undefined;
  }

  private wrong({ name, quantity, price, discount }: Values): Marks<Values> {
    const priced = price === this.opened.price ? decimal(this.line.real_price) > 0 : moneyIn(price) > 0;
    const zero = discount.trim() !== '' && amountIn(discount) === 0;
    return {
      name: !name.trim(),
      quantity: !(amountIn(quantity) > 0),
      price: !priced && (misread(price) ?? true),
      discount: this.canDiscount && (this.discountProblem(discount) ?? zero),
    };
  }

  /** The line holds numbers: a text would be added to as one. */
  save(): void {
    if (this.form.locked || !this.form.passes()) return;
    this.form.locked = true;
    const { line, opened } = this;
    const { name, quantity, price, discount, observation } = this.form.values;
    // An untouched price stays as it is: what the field shows of it is rounded.
    const real_price = price === opened.price ? decimal(line.real_price) : moneyIn(price) / this.rate;
    const net = price === opened.price ? {} : this.netPrice(real_price);
    const discount_percent = this.canDiscount ? amountIn(discount) || 0 : line.discount_percent;
    const changed = { ...line, name, observation, real_price, ...net, discount_percent };
    this.done(withQuantity(changed, amountIn(quantity)));
  }

  /** A line of fractions is valued at the fraction's price. */
  private netPrice(real_price: number): Partial<SaleLine> {
    const price = decimal(withoutTaxes(real_price, this.line));
    return isSet(this.line.frag) ? { price, price_fragment: price } : { price };
  }
}
