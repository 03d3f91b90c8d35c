import { makeAutoObservable } from 'mobx';
import type { Company } from '../api/session';
import { companyDate } from '../core/calendar';

/** An invoice that was written by hand while no electronic one could be made, now registered. */
export class Contingency {
  applies = false;
  number = '';
  /** Empty until somebody chooses a day. */
  private chosenDate = '';
  reason = '';
  numberError = false;

  constructor(private readonly company: Pick<Company, 'country_id'>) {
    makeAutoObservable<this, 'company'>(this, { company: false, date: false }, { autoBind: true });
  }

  /** When it was written: today, unless another day was chosen. */
  get date(): string {
    return this.chosenDate || companyDate(this.company);
  }

  toggle(): void {
    this.applies = !this.applies;
    if (this.applies) return;
    this.number = '';
    this.reason = '';
    this.chosenDate = '';
    this.numberError = false;
  }

  setNumber(text: string): void {
    this.number = text;
    this.numberError = false;
  }

  setDate(date: string): void {
    this.chosenDate = date;
  }

  setReason(text: string): void {
    this.reason = text;
  }

  validate(): boolean {
    this.numberError = this.applies && this.number === '';
    return !this.numberError;
  }
}
