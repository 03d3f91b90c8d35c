import { makeAutoObservable, observableRef } from 'mobx';
import { cents, getQuantity } from '../core/money';
import { isMoney, moneyIn, numericValue } from '../core/typed';
import type { Due } from './Due';

export const METHODS = ['cash', 'card', 'bank', 'check'] as const;
export type Method = (typeof METHODS)[number];

type Texts = Record<Method, string>;

const amountOf = (text: string): number => moneyIn(text) || 0;

/** An amount for a field: no more than two decimals, nothing at all for 0 or less. */
const fieldText = (amount: number): string => (cents(amount) > 0 ? String(getQuantity(cents(amount))) : '');

/**
 * How the customer pays: cash, card, transfer and cheque in any mix. A tender without an amount of its own takes
 * what the others leave, so that a card payment is one tap, and a mixed one needs a single amount.
 */
export class Tenders {
  /** What was typed. Absent: the tender is off, or takes what the others leave. */
  private typed: Partial<Texts> = {};
  /** Typed amounts that another currency has rounded, as they were before. */
  private exact: Partial<Record<Method, number>> = {};
  /** The tenders without an amount of their own; the last of them is the one that counts. */
  private open: Method[] = ['cash'];
  private references: Texts = { cash: '', card: '', bank: '', check: '' };
  private refused: Method[] = [];

  constructor(private readonly due: Pick<Due, 'expected' | 'total'>) {
    makeAutoObservable<this, 'typed' | 'exact' | 'open' | 'references' | 'refused' | 'due'>(
      this,
      {
        typed: observableRef,
        exact: false,
        open: observableRef,
        references: observableRef,
        refused: observableRef,
        due: false,
      },
      { autoBind: true },
    );
  }

  private get left(): string {
    const given = Object.values(this.typed).reduce((sum, text) => sum + amountOf(text), 0);
    return fieldText(this.due.expected - given);
  }

  /** Also where nothing has to be paid at all: every sale names a way. */
  private get hasRest(): boolean {
    return this.left !== '' || Object.keys(this.typed).length === 0;
  }

  amount(method: Method): string {
    return this.typed[method] ?? (this.open.at(-1) === method ? this.left : '');
  }

  isTicked(method: Method): boolean {
    return this.typed[method] !== undefined || (this.open.at(-1) === method && this.hasRest);
  }

  /** What the bank or the cheque says, to find the payment by. */
  reference(method: Method): string {
    return this.isTicked(method) ? this.references[method] : '';
  }

  isWrong(method: Method): boolean {
    const amount = this.amount(method);
    return this.refused.includes(method) || (amount !== '' && !isMoney(amount));
  }

  /** Whether somebody has written down what he gets. */
  get isTyped(): boolean {
    return Object.values(this.typed).some(Boolean);
  }

  /** All tenders together. */
  get paid(): number {
    return cents(METHODS.reduce((sum, method) => sum + amountOf(this.amount(method)), 0));
  }

  /** What the customer gets back; below 0 while it is too little. */
  get change(): number {
    return cents(this.paid - cents(this.due.total));
  }

  /** What stays owed. */
  get balance(): number {
    return cents(cents(this.due.total) - this.paid);
  }

  toggle(method: Method): void {
    const ticked = this.isTicked(method);
    this.setTyped(method, undefined);
    if (!ticked && this.hasRest) this.open = [...this.open, method];
    else if (!ticked) this.setTyped(method, '');
    this.setReference(method, '');
  }

  type(method: Method, text: string): void {
    this.setTyped(method, numericValue(text));
  }

  private setTyped(method: Method, text: string | undefined): void {
    this.typed = { ...this.typed, [method]: text };
    if (text === undefined) delete this.typed[method];
    delete this.exact[method];
    this.open = this.open.filter((other) => other !== method);
    this.refused = this.refused.filter((other) => other !== method);
  }

  setReference(method: Method, text: string): void {
    this.references = { ...this.references, [method]: text };
  }

  /** Cash takes what the others leave, as when a sale begins. */
  takeCash(): void {
    this.setTyped('cash', undefined);
    this.open = ['cash'];
  }

  /** Nothing is paid unless somebody types it: the first payment of a credit sale is optional. */
  empty(): void {
    this.typed = { cash: '' };
    this.exact = {};
    this.open = [];
    this.refused = [];
    this.references = { cash: '', card: '', bank: '', check: '' };
  }

  /** Another currency: typed amounts are worth the same in it, and what they were in the first one again. */
  convert(ratio: number): void {
    for (const method of METHODS) {
      const text = this.typed[method];
      if (text === undefined || !isMoney(text)) continue;
      const exact = (this.exact[method] ?? moneyIn(text)) * ratio;
      this.exact[method] = exact;
      this.typed = { ...this.typed, [method]: String(getQuantity(cents(exact))) };
    }
  }

  /** Marks every ticked tender that isn't an amount. */
  validate({ mayBeEmpty }: { mayBeEmpty: boolean }): boolean {
    this.refused = METHODS.filter((method) => {
      const amount = this.typed[method];
      return amount !== undefined && !isMoney(amount) && !(mayBeEmpty && amount.trim() === '');
    });
    return this.refused.length === 0;
  }
}
