import { computed, type IComputedValue, makeAutoObservable, observableRef } from 'mobx';
import { decimal, isSet } from '../api/answers';
import type { CompanySetting, Customer, Flag, PriceList, Product, SaleLine, Value } from '../api/pos';
import type { Company } from '../api/session';
import { AppConfig, Edition } from '../core/config';
import { reportsToHacienda } from '../core/hacienda';
import { positionOf } from '../core/positions';
import { Cart } from './Cart';
import { Exoneration } from './Exoneration';
import { GeneralDiscount } from './GeneralDiscount';
import { catalogueLine, isAsListed, withQuantity } from './lines';
import { Money } from './Money';
import { StandingChoice } from './StandingChoice';
import { inCents, type Share, shareOf, sumOf, type Terms, type Totals, totalsOf } from './totals';

/** Who buys, and on which terms: what a document may say, and a person choose. */
export interface Choice {
  customer: Customer | null;
  /** Of the general discount; 0 or nothing means none. */
  discount_percent?: Value | null;
  /** 0 or nothing we know means none: what was agreed is not valued by a list that was chosen for somebody else. */
  price_list_id?: Value | null;
  /** Without it the charge stays as it is. */
  apply_service_tax?: Flag;
  exoneration?: Exoneration['chosen'];
}

/** The sale being made: the cart, the terms that apply to it, and what they come to. */
export class Sale {
  readonly cart: Cart = new Cart(() => this.money.currencies);
  readonly money = new Money(this.cart);
  readonly exoneration: Exoneration;
  readonly discount: GeneralDiscount;
  /** Null until the company's data has arrived. */
  setting: CompanySetting | null = null;
  priceLists: PriceList[] = [];
  private readonly listPosition = new StandingChoice<number | null>(null);
  serviceCharge = false;
  /** Worked out again only for the line that changed: a tap costs the same in a short cart and in a long one. */
  private readonly shares = new WeakMap<SaleLine, IComputedValue<Share>>();
  /** What was chosen while the cart was nobody's, until a document comes. */
  early: Choice | null = null;
  /** The same, until the one comes whose customer it frees from taxes. */
  freed: Choice | null = null;
  /** What the cart, or the document in it, began with. */
  arrived: Choice;
  /** Told when the terms change; an open table's order follows them. */
  termsChanged: () => void = () => undefined;
  /** Told when the cart is emptied, which ends its hold on a table. */
  cleared: () => void = () => undefined;
  /** Whether the cart is held for a table, which may still be without dishes. */
  isHeld: () => boolean = () => false;

  constructor(readonly company: Company) {
    this.exoneration = new Exoneration(company.country_id);
    this.discount = new GeneralDiscount({
      maximum: () => Number(this.setting?.max_general_discount ?? 0),
      totalUnder: (percent) => totalsOf(this.cart.lines, { ...this.terms, general_discount: percent }).total,
      rate: () => this.money.cartRate,
      changed: () => this.termsChanged(),
    });
    makeAutoObservable<this, 'listPosition' | 'shares'>(
      this,
      {
        listPosition: false,
        shares: false,
        cart: false,
        money: false,
        exoneration: false,
        discount: false,
        company: false,
        setting: observableRef,
        priceLists: observableRef,
        early: false,
        freed: false,
        arrived: false,
        termsChanged: false,
        cleared: false,
        isHeld: false,
      },
      { autoBind: true },
    );
    this.arrived = this.choice;
  }

  /** The service charge follows the company's rule when that changes; a document keeps its own. */
  setSetting(setting: CompanySetting): void {
    const before = this.startsWithServiceCharge;
    // Emptied, the percentage is none: no sale could be registered with it.
    this.setting = { ...setting, percent_service_tax: setting.percent_service_tax || 0 };
    if (this.startsWithServiceCharge !== before && !this.cart.origin) this.serviceCharge = this.startsWithServiceCharge;
  }

  get startsWithServiceCharge(): boolean {
    return AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT && isSet(this.setting?.apply_service_tax);
  }

  /** An order keeps its charge when the company gives that up: it has to be seen to be taken off, and put back. */
  get showsServiceCharge(): boolean {
    const carries = this.serviceCharge || (this.cart.origin !== null && isSet(this.arrived.apply_service_tax));
    return this.startsWithServiceCharge || (AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT && carries);
  }

  /** What was chosen stays chosen, as long as there is such a list. */
  setPriceLists(lists: PriceList[]): void {
    const before = this.priceLists;
    this.priceLists = lists;
    this.listPosition.follow((index) => (index === null ? null : positionOf(lists, before[index]?.id)));
  }

  get priceListIndex(): number | null {
    return this.listPosition.now;
  }

  get priceList(): PriceList | null {
    return this.priceListIndex === null ? null : (this.priceLists[this.priceListIndex] ?? null);
  }

  /** Lines keep their price: the list values them whenever an amount is worked out. */
  selectPriceList(index: number | null): void {
    this.listPosition.select(index);
  }

  /** Only until the cart is empty again: the next customer pays by the list that the cashier had chosen. */
  selectPriceListForCart(index: number | null): void {
    this.listPosition.selectForCart(index);
  }

  toggleServiceCharge(): void {
    this.serviceCharge = !this.serviceCharge;
    this.termsChanged();
  }

  get choice(): Choice {
    const { cart, discount, exoneration, priceList, serviceCharge } = this;
    return {
      customer: cart.customer,
      discount_percent: discount.percent,
      price_list_id: priceList?.id,
      apply_service_tax: serviceCharge ? 1 : 0,
      exoneration: exoneration.chosen,
    };
  }

  /** Nothing is in the cart, on its way there, or in doubt: who and what is chosen now is for whoever comes next. */
  get isNobodys(): boolean {
    const { doubts, lines, loading, origin } = this.cart;
    return lines.length === 0 && doubts.size === 0 && !loading && !origin && !this.isHeld();
  }

  get exempt(): boolean {
    return isSet(this.cart.customer?.is_exempt);
  }

  get terms(): Terms {
    return {
      price_list: this.priceList,
      general_discount: this.discount.percent,
      service_charge: this.serviceCharge ? (this.setting?.percent_service_tax ?? 0) : null,
      exempt: this.exempt,
      exoneration_percent: this.exoneration.percent,
      country_id: Number(this.company.country_id),
    };
  }

  get totals(): Totals {
    return sumOf(
      this.cart.lines.map((line) => this.shareOf(line).get()),
      this.terms,
    );
  }

  private shareOf(line: SaleLine): IComputedValue<Share> {
    const known = this.shares.get(line);
    if (known) return known;
    const share = computed(() => shareOf(line, this.terms));
    this.shares.set(line, share);
    return share;
  }

  /** The same as the customer sees and pays it, in the currency that is shown. */
  get charged(): Totals {
    return inCents(this.totals, this.money.cartRate);
  }

  /** The total as the customer is asked for it. */
  get toPay(): string {
    return this.money.showCharged(this.charged.total);
  }

  /** One more unit, at the price of the tile: on the line of these that sells the item for that, else on a new one. */
  addUnit(item: Product, selling: readonly SaleLine[]): void {
    const { cart, money, priceList } = this;
    const line = selling.find((one) => isAsListed(one, item, priceList));
    if (line) cart.change(line, withQuantity(line, decimal(line.quantity) + 1));
    else cart.add(catalogueLine(item, cart.place(money.symbol)));
  }

  /** What lines add to the total. The service is charged on the whole table, not on a dish. */
  worthOf(...lines: SaleLine[]): number {
    const { cartRate } = this.money;
    return inCents(totalsOf(lines, { ...this.terms, service_charge: null }), cartRate).total / cartRate;
  }

  /** The same of new counts of boxes and fractions. */
  worthOfCounts(...counted: SaleLine[]): number {
    return this.worthOf(...counted.map(this.cart.recounted));
  }

  /** Electronic documents of Costa Rica want a code on every line. */
  get needsCabys(): boolean {
    return reportsToHacienda(this.company, this.setting);
  }

  /** Empties the cart. The currency and the price list that the cashier chose stay. */
  clear(): void {
    this.cart.clear();
    this.money.cartIsOver();
    this.listPosition.cartIsOver();
    this.discount.remove();
    this.exoneration.end();
    this.serviceCharge = this.startsWithServiceCharge;
    this.cleared();
    this.arrived = this.choice;
  }
}
