import { makeAutoObservable, observableRef } from 'mobx';
import { whole } from '../../api/answers';
import type { Customer } from '../../api/pos';

/**
 * The text of a field with a customer's name. One who is stored stays the customer when his name is rubbed out, and keeps
 * it until another is typed: only the field is empty, for as long as the cursor is there. Nobody may be charged as
 * somebody whom no one sees.
 */
export class NameField {
  /** Whose name was rubbed out. */
  private emptied: Customer | null = null;
  /** The customer as he was written here last, and his name before that. */
  private written: Customer | null = null;
  private before = '';

  constructor(
    private readonly sale: { readonly customer: Customer | null },
    private readonly setName: (name: string) => void,
  ) {
    makeAutoObservable<this, 'emptied' | 'written' | 'before' | 'sale' | 'setName'>(
      this,
      { emptied: observableRef, written: false, before: false, sale: false, setName: false },
      { autoBind: true },
    );
  }

  get text(): string {
    const { customer } = this.sale;
    return customer === this.emptied ? '' : (customer?.name ?? '');
  }

  type(text: string): void {
    const { customer } = this.sale;
    if (customer !== this.written) this.before = customer?.name ?? '';
    const empties = text.trim() === '' && whole(customer?.id) > 0;
    this.setName(empties ? this.before : text);
    this.written = this.sale.customer;
    this.emptied = empties ? this.written : null;
  }

  /** The cursor is elsewhere. */
  leave(): void {
    this.written = null;
    this.emptied = null;
  }
}
