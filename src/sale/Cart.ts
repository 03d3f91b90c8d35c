import { type IObservableArray, makeAutoObservable, observable, observableRef } from 'mobx';
import { decimal, isSet, whole } from '../api/answers';
import type { Customer, SaleLine } from '../api/pos';
import { toast } from '../platform/dialogs';
import { hasUnprinted, nextCount, type Place } from './lines';

/** Hears of every change of a line, to keep an open table's order the same as the cart. */
export interface CartMirror {
  added: (line: SaleLine) => void;
  changed: (line: SaleLine) => void;
  removed: (line: SaleLine) => void;
}

/** Where the lines came from when they were loaded from a document. */
export interface Origin {
  /** 1 repair order, 2 order, 3 table or take-away order, 4 proforma, 5 consultation, 6 device repair order. */
  sale_from: number;
  id: number;
  /** Only of an order or a proforma: their amounts are in this currency, all others in base currency. */
  currency?: { id: number; symbol: string; exchange_rate: number };
  /** Only of a proforma of goods that the customer holds already: they left the stock when it was made. */
  consignment?: boolean;
}

/** The lines being sold and for whom. Each line is observable by itself, so that a tap redraws one row. */
export class Cart {
  lines: IObservableArray<SaleLine> = observable.array([], { deep: false });
  /** A document's lines are on their way; nothing can be added until they are here. */
  loading = false;
  customer: Customer | null = null;
  origin: Origin | null = null;
  mirror: CartMirror | null = null;

  constructor() {
    makeAutoObservable(
      this,
      { lines: false, customer: observableRef, origin: observableRef, mirror: observableRef },
      { autoBind: true },
    );
  }

  /** Units in the cart. */
  get count(): number {
    return this.lines.reduce((units, { quantity }) => units + (decimal(quantity) || 0), 0);
  }

  get hasUnprinted(): boolean {
    return this.lines.some(hasUnprinted);
  }

  place(currency: string): Place {
    return { count: nextCount(this.lines), currency };
  }

  add(line: SaleLine): void {
    if (this.loading) return;
    this.lines.push(observable(line, undefined, { deep: false }));
    this.mirror?.added(line);
  }

  /** Writes new values into a line; every other line stays as it is. */
  change(line: SaleLine, values: Partial<SaleLine>): void {
    const own = this.lineOf(line.count);
    if (!own) return;
    Object.assign(own, values);
    this.mirror?.changed(own);
  }

  remove(line: SaleLine): void {
    const own = this.lineOf(line.count);
    if (!own) return;
    this.lines.remove(own);
    toast.success(`¡${own.name} eliminado de la factura!`);
    this.mirror?.removed(own);
  }

  /** The lines that sell an item, either whole or in fractions. */
  linesSelling(id: number, inFractions: boolean): SaleLine[] {
    return this.lines.filter((line) => whole(line.id) === whole(id) && isSet(line.frag) === inFractions);
  }

  lineOf(count: number): SaleLine | undefined {
    return this.lines.find((line) => whole(line.count) === whole(count));
  }

  load(lines: readonly SaleLine[], origin: Origin, customer: Customer | null): void {
    this.lines.replace(lines.map((line) => observable(line, undefined, { deep: false })));
    this.origin = origin;
    this.customer = customer;
    this.loading = false;
  }

  selectCustomer(customer: Customer | null): void {
    this.customer = customer;
  }

  /** A name rubbed out is nobody, not the same customer without a name. */
  nameCustomer(name: string): void {
    this.customer = name === '' ? null : { id: 0, ...this.customer, name };
  }

  clear(): void {
    this.lines.clear();
    this.loading = false;
    this.customer = null;
    this.origin = null;
  }
}
