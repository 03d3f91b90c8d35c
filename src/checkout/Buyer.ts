import { makeAutoObservable, observableRef } from 'mobx';
import { isSet, whole } from '../api/answers';
import type { Customer } from '../api/pos';
import { validateEmail } from '../core/text';
import { renamed } from '../sale/Cart';

const trimmed = (value: unknown): string => String(value ?? '').trim();

const NOBODY: Customer = {
  id: 0,
  name: '',
  identification_type: 0,
  identification: '',
  phone: '',
  email: '',
  is_exempt: 0,
};

/** Who buys: chosen from the customers or only typed, with the address that the invoice is sent to. */
export class Buyer {
  /** Who takes the goods; stands under the signature. */
  receivedBy: string;
  sendEmail = true;
  nameError = false;
  emailError = false;
  /** The switch was on while there was no address: without one the sale doesn't go on. */
  private needsEmail = false;

  constructor(
    public customer: Customer | null,
    /** Told of a choice and of a typed name, not of an e-mail. */
    private readonly changed: (customer: Customer | null) => void,
    /** Whether an e-mail that was asked for has to have an address. */
    private readonly insists = false,
  ) {
    this.receivedBy = customer?.name ?? '';
    makeAutoObservable<this, 'changed' | 'insists'>(
      this,
      { customer: observableRef, changed: false, insists: false },
      { autoBind: true },
    );
  }

  get name(): string {
    return trimmed(this.customer?.name);
  }

  get email(): string {
    return trimmed(this.customer?.email);
  }

  get isExempt(): boolean {
    return isSet(this.customer?.is_exempt);
  }

  /** Somebody whom the company knows, not only a name. */
  get isStored(): boolean {
    return whole(this.customer?.id) > 0;
  }

  /** An electronic invoice names its customer in full. */
  get isComplete(): boolean {
    const { identification_type, identification } = this.customer ?? {};
    return !!this.name && whole(identification_type) > 0 && !!trimmed(identification) && !!this.email;
  }

  select(customer: Customer | null): void {
    this.customer = customer;
    this.receivedBy = customer?.name ?? '';
    this.nameError = false;
    this.changed(customer);
  }

  setName(name: string): void {
    this.select(renamed(this.customer ?? NOBODY, name));
  }

  setEmail(email: string): void {
    // An address that is rubbed out doesn't turn the switch off unseen.
    this.needsEmail = this.insists && this.emails;
    this.customer = { ...(this.customer ?? NOBODY), email };
    this.emailError = false;
  }

  setReceivedBy(name: string): void {
    this.receivedBy = name;
  }

  markName(wrong: boolean): void {
    this.nameError = wrong;
  }

  /** The switch stays off until there is an address to send to. */
  get emails(): boolean {
    return this.sendEmail && (this.needsEmail || this.email !== '');
  }

  switchEmail(on: boolean): void {
    this.sendEmail = on;
    this.needsEmail = on && this.insists;
    this.emailError = on && !this.customer?.email;
  }

  forgetEmailError(): void {
    this.emailError = false;
    this.needsEmail = false;
  }

  /** An empty address sends nothing, a wrong one stops the sale. */
  validateEmail(): boolean {
    const email = this.customer?.email;
    this.emailError = this.sendEmail && (this.needsEmail || !!email) && !validateEmail(email);
    return !this.emailError;
  }
}
