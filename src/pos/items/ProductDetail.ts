import { makeAutoObservable, observableRef } from 'mobx';
import { decimal, isSet, whole } from '../../api/answers';
import type { PriceList, Product, SaleLine, Value } from '../../api/pos';
import { getSelectedIvaPrice } from '../../core/money';
import { getPermission } from '../../core/session';
import { amountIn, amountOrZero, moneyIn } from '../../core/typed';
import { toast } from '../../platform/dialogs';
import { detailLine, withoutTaxes } from '../../sale/lines';
import type { Sale } from '../../sale/Sale';
import { stockLimit } from '../../sale/stock';
import { getGrossPrice, hasPriceList } from '../../sale/totals';
import { limitDiscount } from './lineDiscount';

/** The catalogue's own price, another one, or that of a price list. */
type PriceChoice = 'original' | 'other' | PriceList;

/** Shows a catalogue item whole and adds it with a chosen quantity, discount and price. */
export class ProductDetail {
  readonly kind = 'detail';
  quantity: Value = 1;
  quantityError = false;
  discount = '';
  choice: PriceChoice = 'original';
  /** In the currency of the amounts themselves, like every price that is typed here. */
  price: Value;
  otherPrice = '';
  private done = false;

  constructor(
    readonly sale: Sale,
    readonly item: Product,
    readonly close: () => void,
    readonly selectCabys: () => void,
  ) {
    this.price = decimal(this.asksNetPrice ? withoutTaxes(item.price, item) : item.price);
    makeAutoObservable<this, 'done'>(
      this,
      { kind: false, sale: false, item: false, close: false, selectCabys: false, choice: observableRef, done: false },
      { autoBind: true },
    );
  }

  /** The price lists that name this item. */
  get lists(): PriceList[] {
    return this.sale.priceLists.filter((list) => hasPriceList(this.item, list));
  }

  /** A list that was chosen for the whole sale leaves nothing to choose here. */
  get offersPrices(): boolean {
    return this.sale.priceList === null && this.lists.length > 0;
  }

  /** Under a list of the whole sale the field holds the price without taxes. */
  get asksNetPrice(): boolean {
    return this.sale.priceList !== null;
  }

  get canChangePrice(): boolean {
    return getPermission('changeproductsaleprice');
  }

  /** A price typed for an item that the sale's list values would never be charged. */
  get canTypePrice(): boolean {
    return this.canChangePrice && !hasPriceList(this.item, this.sale.priceList);
  }

  get canDiscount(): boolean {
    return whole(this.item.max_discount) > 0;
  }

  get originalPrice(): number {
    return decimal(this.item.price);
  }

  priceIn(list: PriceList): number {
    return getGrossPrice(this.item, list);
  }

  /** What is typed here is in the currency of the amounts themselves, whatever the cashier looks at. */
  get baseSymbol(): string {
    const { cart, company, money } = this.sale;
    if (cart.origin?.currency) return money.cartSymbol;
    return money.currencies.find(({ exchange_rate }) => decimal(exchange_rate) === 1)?.symbol ?? company.currency;
  }

  private get stock(): number {
    return Math.max(0, stockLimit(this.item, this.item.quantity, this.sale.setting));
  }

  /** The buttons stop at the stock; a typed quantity becomes the stock. */
  setQuantity(value: Value): void {
    if (this.inStock(value)) this.quantity = value;
    else if (typeof value === 'string') this.quantity = this.stock;
    this.quantityError = false;
  }

  private inStock(quantity: Value): boolean {
    if (!(amountIn(quantity) > this.stock)) return true;
    toast.warning('¡No puede agregrar más de este producto!');
    return false;
  }

  setDiscount(text: string): void {
    this.discount = limitDiscount(text, this.item.max_discount);
  }

  setPrice(text: string): void {
    this.price = text;
  }

  choosePrice(choice: PriceChoice): void {
    this.choice = choice;
  }

  setOtherPrice(text: string): void {
    this.otherPrice = text;
  }

  /** With taxes; NaN when no price was typed. */
  private get realPrice(): number {
    const { item, price, choice } = this;
    if (this.offersPrices && choice !== 'original') {
      return choice === 'other' ? moneyIn(this.otherPrice) : this.priceIn(choice);
    }
    // Untouched, or not shown at all.
    if (this.offersPrices || typeof price === 'number') return this.originalPrice;
    const typed = moneyIn(price);
    return this.asksNetPrice && isSet(item.apply_iva)
      ? decimal(getSelectedIvaPrice(typed, item.selected_taxes))
      : typed;
  }

  private get line(): SaleLine {
    const { cart, money } = this.sale;
    return detailLine(this.item, cart.place(money.symbol), {
      quantity: amountIn(this.quantity),
      real_price: this.realPrice,
      discount_percent: amountOrZero(this.discount) || 0,
    });
  }

  get total(): number {
    return this.sale.worthOf(this.line);
  }

  add(): void {
    if (this.done) return;
    if (!(amountIn(this.quantity) >= 1)) {
      this.quantityError = true;
      return;
    }
    if (!this.inStock(this.quantity)) return;
    if (Number.isNaN(this.realPrice)) {
      toast.warning('¡Advertencia!', '¡Debe de escribir un precio!');
      return;
    }
    this.done = true;
    const { cart } = this.sale;
    if (this.realPrice === this.originalPrice) cart.add(this.line);
    else cart.addRepriced(this.line);
    this.close();
  }
}
