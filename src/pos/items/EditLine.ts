import { makeAutoObservable, observableRef } from 'mobx';
import { decimal, isSet, whole } from '../../api/answers';
import type { CabysItem, SaleLine, Value } from '../../api/pos';
import { getPermission } from '../../core/session';
import { amountIn, amountOrZero, moneyIn } from '../../core/typed';
import { toast } from '../../platform/dialogs';
import { unitPrice, withoutTaxes, withQuantity } from '../../sale/lines';
import { modifiersPrice } from '../../sale/modifiers';
import type { Sale } from '../../sale/Sale';
import { fractionsLeft, isSeller, stockLimit, unitsLeft } from '../../sale/stock';
import { hasPriceList } from '../../sale/totals';
import type { Catalogue } from '../Catalogue';
import { AddOnChoice } from './AddOnChoice';
import { limitDiscount } from './lineDiscount';

/** Edits one line of the cart on a copy; only "Actualizar" writes it back. */
export class EditLine {
  readonly kind = 'edit';
  readonly addOns: AddOnChoice;
  name: string;
  /** Undefined until somebody touches it. */
  private typedQuantity: Value | undefined = undefined;
  /** The quantity was cut to the stock. */
  quantityError = false;
  /** With taxes, in the currency of the cart. */
  price: Value;
  discount: string;
  observation: string;
  cabys: CabysItem | null;
  cabysError = false;
  private done = false;

  constructor(
    readonly sale: Sale,
    readonly catalogue: Catalogue,
    readonly line: SaleLine,
    readonly close: () => void,
    /** Somebody has said how many there are of the line. */
    private readonly decided: () => void = () => undefined,
  ) {
    const { name, real_price, discount_percent, observation, cabys_code, modifiers } = line;
    this.addOns = new AddOnChoice(modifiers);
    this.name = name;
    this.price = decimal(real_price) * sale.money.cartRate;
    this.discount = decimal(discount_percent) > 0 ? String(discount_percent) : '';
    this.observation = observation;
    this.cabys = cabys_code?.trim() ? { code: cabys_code, name: '', tax: '' } : null;
    makeAutoObservable<this, 'decided' | 'done'>(
      this,
      {
        kind: false,
        addOns: false,
        cabys: observableRef,
        sale: false,
        catalogue: false,
        line: false,
        close: false,
        decided: false,
        done: false,
      },
      { autoBind: true },
    );
  }

  get canRename(): boolean {
    return getPermission('editnamefromproducttosale');
  }

  /** Where the sale's list fixes the price, a typed one would never be charged. */
  get canChangePrice(): boolean {
    const { line, sale } = this;
    const fixed = isSet(sale.priceList?.apply_value) && !isSet(line.frag) && hasPriceList(line, sale.priceList);
    return !fixed && getPermission('changeproductsaleprice');
  }

  /** A general discount takes the place of the lines' own. */
  get canDiscount(): boolean {
    return !this.sale.discount.applies && whole(this.line.max_discount) > 0;
  }

  setName(text: string): void {
    this.name = text;
  }

  get quantity(): Value {
    return this.typedQuantity ?? decimal(this.line.quantity);
  }

  setQuantity(value: Value): void {
    const { limit } = this;
    this.quantityError = amountIn(value) > limit;
    this.typedQuantity = this.quantityError ? limit : value;
  }

  /** The most that the line may hold. */
  private get limit(): number {
    const { line } = this;
    const { setting, cart } = this.sale;
    if (whole(line.id) === 0) return Number.POSITIVE_INFINITY;
    const opened = decimal(line.quantity);
    const stock = this.catalogue.stockOf(line.id);
    // Only the back end knows; but nobody may go beyond what was assigned to him.
    if (!stock) return isSeller(setting) ? stockLimit(line, opened, setting) : Number.POSITIVE_INFINITY;
    const left = isSet(line.frag)
      ? fractionsLeft(stock, line.fragments_per_unit, this.soldAs('units'))
      : unitsLeft(stock, line.fragments_per_unit, this.soldAs('fractions'));
    return stockLimit(line, cart.origin?.consignment ? left + opened : left, setting);
  }

  /** How much of the same item the cart sells in the other form. */
  private soldAs(form: 'units' | 'fractions'): number {
    return this.sale.cart
      .linesSelling(this.line, form === 'fractions')
      .reduce((sum, { quantity }) => sum + decimal(quantity), 0);
  }

  setPrice(text: string): void {
    this.price = text;
  }

  setDiscount(text: string): void {
    this.discount = limitDiscount(text, this.line.max_discount);
  }

  setObservation(text: string): void {
    this.observation = text;
  }

  /** Null is the picker's word for "closed without a choice". */
  setCabys(cabys: CabysItem | null): void {
    if (!cabys) return;
    this.cabys = cabys;
    this.cabysError = false;
  }

  /** An untouched price stays as it is: what the field shows of it is rounded. */
  private get prices(): Partial<SaleLine> {
    if (typeof this.price === 'number') return {};
    const real_price = moneyIn(this.price) / this.sale.money.cartRate;
    const price = withoutTaxes(real_price, this.line);
    return isSet(this.line.frag) ? { real_price, price_fragment: price } : { real_price, price };
  }

  private get edited(): SaleLine {
    const modifiers = this.addOns.chosen;
    const line = {
      ...this.line,
      ...this.prices,
      name: this.name,
      modifiers,
      modifiers_price: modifiersPrice(modifiers),
      discount_percent: amountOrZero(this.discount) || 0,
      observation: this.observation,
      cabys_code: this.cabys?.code ?? '',
    };
    const discount = unitPrice(line) * (line.discount_percent / 100);
    return { ...withQuantity(line, amountIn(this.quantity)), discount };
  }

  get total(): number {
    return this.sale.worthOf(this.edited);
  }

  /** A dish may cost no more than its add-ons. */
  get lacksPrice(): boolean {
    const { edited } = this;
    return !(unitPrice(edited) + decimal(edited.modifiers_price) > 0);
  }

  /** The first thing that is wrong; a missing code is told before anything else. */
  private get problem(): string | null {
    if (this.sale.needsCabys && !this.cabys) return '¡Debe de seleccionar un código cabys!';
    if (!this.name.trim()) return '¡Debe de escribir un nombre!';
    if (!(amountIn(this.quantity) > 0)) return '¡Debe de escribir una cantidad!';
    return this.lacksPrice ? '¡Debe de escribir un precio!' : null;
  }

  save(): void {
    if (this.done) return;
    const { problem, line, cabys } = this;
    if (problem) {
      this.cabysError = this.sale.needsCabys && !cabys;
      toast.warning('¡Advertencia!', problem);
      return;
    }
    this.done = true;
    if (this.typedQuantity !== undefined) this.decided();
    const isNew = cabys?.code !== line.cabys_code || this.catalogue.doubtsCabys(line);
    this.sale.cart.change(line, this.edited);
    // The code belongs to the product: its tile, its other lines and the back end take it too.
    if (cabys && isNew && whole(line.id) !== 0) this.catalogue.setCabys(line, cabys);
    this.close();
  }
}
