import { makeAutoObservable, reaction } from 'mobx';
import { decimal, isSet } from '../api/answers';
import type { Value } from '../api/pos';
import type { OrderLineTax } from '../api/workshop/records';
import { cents } from '../core/money';
import { amountOrZero, misread, moneyOrZero, numericValue } from '../core/typed';
import { addTaxesList, getFloat, removeTaxesList } from './prices';

/** The taxes that prices are reckoned with; they count only where `apply_iva` is 1, as a number or as a text. */
export interface Taxed {
  apply_iva: unknown;
  tax_list?: readonly Pick<OrderLineTax, 'percent'>[] | null;
}

const withTaxes = (price: Value, { tax_list, apply_iva }: Taxed): Value =>
  addTaxesList(price, tax_list ?? [], isSet(apply_iva) ? 1 : 0);
const withoutTaxes = (price: Value, { tax_list, apply_iva }: Taxed): Value =>
  removeTaxesList(price, tax_list ?? [], isSet(apply_iva) ? 1 : 0);

interface Priced {
  values: { price: Value };
  set: (name: 'price', price: Value) => void;
}

const isWrong = (value: Value): string | boolean => misread(value) ?? Number.isNaN(moneyOrZero(value));

/** A typed text goes out as it stands there, with a decimal point. */
const sendable = (value: Value): Value => (typeof value === 'string' ? numericValue(value) : value);

/** Half a cent counts as one, where binary numbers fall short of it too. */
const inCents = (amount: Value): Value => getFloat(cents(Number(amount)));

/**
 * A price without its taxes and the same with them. A person types one of the two, and the other follows in cents.
 * `taxed` is read at each change: when it changes itself, `reckon` goes on from the price without taxes.
 */
export class PricePair {
  constructor(
    private readonly taxed: Taxed,
    /** Without taxes. */
    public net: Value,
    /** With taxes. */
    public gross: Value,
    private readonly onChange?: (gross: Value) => void,
  ) {
    makeAutoObservable<this, 'taxed' | 'onChange'>(this, { taxed: false, onChange: false }, { autoBind: true });
  }

  /** Of the price in a form: what is typed here goes there, and what a renewal brings there is shown here. */
  static of(form: Priced, taxed: Taxed): PricePair {
    const pair = new PricePair(taxed, 0, 0, (gross) => form.set('price', gross));
    reaction(
      () => ({ price: form.values.price, applied: taxed.apply_iva }),
      ({ price }) => typeof price === 'number' && pair.show(price),
      { fireImmediately: true },
    );
    return pair;
  }

  private put(net: Value, gross: Value): void {
    this.net = net;
    this.gross = gross;
    this.onChange?.(gross);
  }

  /** A stored price is the one with taxes. A number is never taken for something typed. */
  show(stored: Value | null): void {
    const gross = decimal(stored) || 0;
    this.put(withoutTaxes(gross, this.taxed), gross);
  }

  clear(): void {
    this.put('', '');
  }

  typeNet(net: Value): void {
    this.put(sendable(net), inCents(withTaxes(moneyOrZero(net) || 0, this.taxed)));
  }

  typeGross(gross: Value): void {
    this.put(inCents(withoutTaxes(moneyOrZero(gross) || 0, this.taxed)), sendable(gross));
  }

  /** After another tax, or with taxes switched on or off. What can't be read stays, in a field that is shown. */
  reckon(): void {
    if (!this.marks.gross) this.typeNet(this.net);
    else if (!isSet(this.taxed.apply_iva)) this.typeNet(this.gross);
  }

  /** What is wrong with each as it stands there. */
  get marks(): { net: string | boolean; gross: string | boolean } {
    return { net: isWrong(this.net), gross: isWrong(this.gross) };
  }

  get wrong(): boolean {
    return !!this.marks.net || !!this.marks.gross;
  }
}

/** What can be typed as a quantity: thousandths are the least that is billed. */
export const typedQuantity = (text: string): string => /^\d*\.?\d{0,3}/.exec(numericValue(text).trim())?.[0] ?? '';

/** What is wrong with a quantity: the register can't bill nothing. */
export const noQuantity = (value: Value): string | false => !(amountOrZero(value) > 0) && 'Escriba la cantidad';

export interface Figures {
  subtotal: number;
  tax: number;
  total: number;
}

/** What so many of a price with taxes come to, in cents that add up. An exempt client's total keeps its taxes. */
export function figuresOf(gross: Value, quantity: Value, taxed: Taxed, exempt = false): Figures {
  const exact = (moneyOrZero(gross) || 0) * (amountOrZero(quantity) || 0);
  const total = cents(exact);
  const subtotal = exempt ? total : cents(Number(withoutTaxes(exact, taxed)));
  return { subtotal, tax: cents(total - subtotal), total };
}
