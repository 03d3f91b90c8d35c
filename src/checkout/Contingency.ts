import { makeAutoObservable } from 'mobx';
import { getDate } from '../core/dates';

/** An invoice that was written by hand while no electronic one could be made, now registered. */
export class Contingency {
  applies = false;
  number = '';
  date = getDate();
  reason = '';
  numberError = false;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  toggle(): void {
    this.applies = !this.applies;
    if (this.applies) return;
    this.number = '';
    this.reason = '';
    this.date = getDate();
    this.numberError = false;
  }

  setNumber(text: string): void {
    this.number = text;
    this.numberError = false;
  }

  setDate(date: string): void {
    this.date = date;
  }

  setReason(text: string): void {
    this.reason = text;
  }

  validate(): boolean {
    this.numberError = this.applies && this.number === '';
    return !this.numberError;
  }
}
