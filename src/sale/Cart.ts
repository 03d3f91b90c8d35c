import { type IObservableArray, makeAutoObservable, observable, observableRef } from 'mobx';
import { decimal, isSet, whole } from '../api/answers';
import { SaleOrigin } from '../api/codes';
import type { Currency, Customer, Product, SaleLine } from '../api/pos';
import { textOf } from '../core/shown';
import { toast } from '../platform/dialogs';
import { isSameItem, type Numbered } from './item';
import { exchanged, hasUnprinted, inBaseCurrency, nextCount, type Place, unitPrice, withQuantity } from './lines';

/** Hears of every change of a line, to keep an open table's order the same as the cart. */
export interface CartMirror {
  added: (line: SaleLine) => void;
  changed: (line: SaleLine) => void;
  removed: (line: SaleLine) => void;
}

/** Where the lines came from when they were loaded from a document. */
export interface Origin {
  /** A `SaleOrigin`. */
  sale_from: number;
  id: number;
  /** Only of an order or a proforma: their amounts are in this currency, all others in base currency. */
  currency?: { id: number; symbol: string; exchange_rate: number };
  /** Only of a proforma of goods that the customer holds already: they left the stock when it was made. */
  consignment?: boolean;
  /** Only of a proforma: its last day, YYYY-MM-DD. */
  due_date?: string;
}

/** What the cart was sent to become, without an answer: it may be there already. */
export interface Doubt {
  name: 'orden' | 'proforma';
  where: string;
}

/** A name that is rubbed out to be corrected leaves its customer in place. Who was only typed is nobody without it. */
export const renamed = (customer: Customer | null, name: string): Customer | null =>
  name === '' && !(whole(customer?.id) > 0) ? null : { id: 0, ...customer, name };

/**
 * On a line whose price a person has chosen. It goes along wherever the line is copied, as for the rest of a split bill,
 * and is no part of what is sent.
 */
const REPRICED = Symbol('repriced');
type Marked = SaleLine & { [REPRICED]?: boolean };

const isRepriced = (line: Marked): boolean => line[REPRICED] === true;
const markRepriced = (line: Marked, repriced = true): void => {
  line[REPRICED] = repriced;
};

/** The lines being sold and for whom. Each line is observable by itself, so that a tap redraws one row. */
export class Cart {
  lines: IObservableArray<SaleLine> = observable.array([], { deep: false });
  customer: Customer | null = null;
  origin: Origin | null = null;
  mirror: CartMirror | null = null;
  /** They end with the cart, whatever has become of its lines meanwhile. */
  readonly doubts = new Set<Doubt>();
  /** A line was added, changed or taken off since the lines came. */
  edited = false;
  /** When its first line came. */
  began = 0;
  /** Stands for the load whose lines are awaited. */
  private awaited: object | null = null;
  /** How many times it was emptied. */
  private emptied = 0;

  /** `currencies` are those that the company sells in now. */
  constructor(private readonly currencies: () => readonly Currency[] = () => []) {
    makeAutoObservable<this, 'awaited' | 'emptied' | 'currencies'>(
      this,
      {
        lines: false,
        customer: observableRef,
        origin: observableRef,
        mirror: observableRef,
        doubts: false,
        currencies: false,
        awaited: observableRef,
        edited: false,
        began: false,
        emptied: false,
        isUnsaved: false,
      },
      { autoBind: true },
    );
  }

  /** A document's lines are on their way; nothing can be added until they are here. */
  get loading(): boolean {
    return this.awaited !== null;
  }

  /** Units in the cart. */
  get count(): number {
    return this.lines.reduce((units, { quantity }) => units + (decimal(quantity) || 0), 0);
  }

  get hasUnprinted(): boolean {
    return this.lines.some(hasUnprinted);
  }

  /** Whether it holds what is nowhere else. An open table's order has heard of every change. */
  get isUnsaved(): boolean {
    const { origin } = this;
    return this.lines.length > 0 && (!origin?.id || (this.edited && origin.sale_from !== SaleOrigin.RESTAURANT_ORDER));
  }

  /** That of its document at today's rate: what was agreed in it stays. One that was given up keeps the rate it had. */
  get currency(): Pick<Currency, 'id' | 'exchange_rate'> | undefined {
    const own = this.origin?.currency;
    return own && (this.currencies().find(({ id }) => whole(id) === whole(own.id)) ?? own);
  }

  /** How much of the cart's own currency is one of the base currency. */
  get rate(): number {
    return decimal(this.currency?.exchange_rate) || 1;
  }

  /** An item of the catalogue at its prices in the cart's currency: so it has to be before a line is made of it. */
  priced(item: Product): Product {
    return exchanged(item, 1, this.rate);
  }

  place(currency: string): Place {
    return { count: nextCount(this.lines), currency };
  }

  add(line: SaleLine): void {
    if (this.loading) return;
    if (this.lines.length === 0) this.began = Date.now();
    const own = observable(line, undefined, { deep: false });
    this.lines.push(own);
    this.edited = true;
    this.mirror?.added(own);
  }

  /** The same at a price that a person has chosen: it isn't the catalogue's. */
  addRepriced(line: SaleLine): void {
    markRepriced(line);
    this.add(line);
  }

  /**
   * Writes new values into a line of the cart; every other line stays as it is. Its number doesn't tell it apart: two
   * devices at one table may have given the same to different dishes.
   */
  change(line: SaleLine, values: Partial<SaleLine>): void {
    if (!this.lines.includes(line)) return;
    const before = unitPrice(line);
    Object.assign(line, values);
    if (unitPrice(line) !== before) markRepriced(line);
    this.edited = true;
    this.mirror?.changed(line);
  }

  remove(line: SaleLine): void {
    if (!this.lines.remove(line)) return;
    this.edited = true;
    toast.success(`¡${textOf(line.name)} eliminado de la factura!`);
    this.mirror?.removed(line);
  }

  /** The lines that sell an item, either whole or in fractions. */
  linesSelling(item: Numbered, inFractions: boolean): SaleLine[] {
    return this.lines.filter((line) => isSameItem(line, item) && isSet(line.frag) === inFractions);
  }

  /** The line of boxes, or of loose fractions, that a new count of them takes the place of. */
  countedLine(item: Numbered, inFractions: boolean): SaleLine | undefined {
    return this.linesSelling(item, inFractions)[0];
  }

  /** Whether a line keeps its price whatever the catalogue says: a document brought it, or a person has chosen it. */
  private isAgreed(line: SaleLine): boolean {
    return this.origin !== null || isRepriced(line);
  }

  /** An item that is sold in boxes and fractions, at what a new count of them will cost. */
  atAgreedPrices(item: Product): Product {
    const [box, fraction] = [false, true].map((inFractions) => {
      const line = this.countedLine(item, inFractions);
      return line && this.isAgreed(line) ? line : undefined;
    });
    return {
      ...item,
      ...(box && { price: box.real_price, price_list: box.price_list }),
      ...(fraction && { price_fragment: fraction.real_price }),
    };
  }

  /** A new count of boxes or fractions as the cart will hold it: with the terms of the line that it takes the place of. */
  recounted(counted: SaleLine): SaleLine {
    const line = this.countedLine(counted, isSet(counted.frag));
    if (!line) return counted;
    const { quantity, observation, price, real_price, price_fragment, price_list, apply_iva, selected_taxes } = counted;
    const listed = { price, real_price, price_fragment, price_list, apply_iva, selected_taxes };
    return { ...withQuantity(this.isAgreed(line) ? line : { ...line, ...listed }, quantity), observation };
  }

  /** There is one line of boxes and one of fractions for each item. */
  setCount(counted: SaleLine): void {
    const line = this.countedLine(counted, isSet(counted.frag));
    if (!line) {
      this.add(counted);
      return;
    }
    const agreed = this.isAgreed(line);
    this.change(line, this.recounted(counted));
    if (!agreed) markRepriced(line, false);
  }

  /**
   * Waits for the lines of a document. The function that it hands over tells whether they are still wanted: a cart
   * that was cleared, or is waiting for another document, takes no late answer.
   */
  wait(): () => boolean {
    const own = {};
    this.awaited = own;
    return () => this.awaited === own;
  }

  /** Nothing came: the cart is as it was. */
  stopWaiting(): void {
    this.awaited = null;
  }

  load(lines: readonly SaleLine[], origin: Origin | null, customer: Customer | null, edited = false): void {
    this.tellDoubts();
    this.keep(lines);
    this.origin = origin;
    this.customer = customer;
    this.edited = edited;
    this.began = Date.now();
    this.stopWaiting();
  }

  /** Goes on with these lines for the same customer and document. */
  keep(lines: readonly SaleLine[]): void {
    this.lines.replace(lines.map((line) => observable({ ...line }, undefined, { deep: false })));
  }

  /** Takes over a document that others change too. Lines that stay are still the same ones for whoever edits them. */
  follow(lines: readonly SaleLine[]): void {
    const own = new Set(this.lines);
    this.lines.replace(lines.map((line) => (own.has(line) ? line : observable(line, undefined, { deep: false }))));
  }

  /** The lines as a cart without a document's currency holds them. */
  baseLines(rate = this.rate): SaleLine[] {
    return this.lines.map((line) => inBaseCurrency(line, rate));
  }

  /** A document in its own currency goes on in base currency, like a cart built by hand. */
  toBaseCurrency(rate?: number): void {
    if (!this.origin?.currency) return;
    this.keep(this.baseLines(rate));
    const { currency: _currency, ...origin } = this.origin;
    this.origin = origin;
  }

  /**
   * Its document is no more: the lines stay, at what was agreed and in their currency, but nothing may be saved or billed
   * as that document.
   */
  forgetDocument(): void {
    const currency = this.origin?.currency;
    if (this.origin) for (const line of this.lines) markRepriced(line);
    this.origin = currency ? { sale_from: 0, id: 0, currency } : null;
  }

  /** It turned out to be kept as this document already; its amounts stay in the currency that they are in. */
  become(sale_from: number, id: number): void {
    this.origin = { ...this.origin, sale_from, id };
  }

  selectCustomer(customer: Customer | null): void {
    this.customer = customer;
  }

  nameCustomer(name: string): void {
    this.customer = renamed(this.customer, name);
  }

  /** The function that it hands over tells whether this still is the cart of the same customer. */
  watch(): () => boolean {
    const { emptied } = this;
    return () => emptied === this.emptied;
  }

  /** Whoever gives the cart up would make again what is there already. */
  tellDoubts(): void {
    for (const { name, where } of this.doubts) {
      toast.warning(`¡La ${name} pudo quedar guardada!`, `Revise ${where} antes de hacerla de nuevo`, 6000);
    }
    this.doubts.clear();
  }

  clear(): void {
    this.tellDoubts();
    this.emptied += 1;
    this.edited = false;
    this.lines.clear();
    this.stopWaiting();
    this.customer = null;
    this.origin = null;
  }
}
