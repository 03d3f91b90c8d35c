import { makeAutoObservable } from 'mobx';
import { cents, getQuantity } from '../core/money';
import { isMoney, moneyIn, numericValue } from '../core/typed';

/** When the payments of a credit sale are collected. 0 stands for no plan. */
export const WEEKLY = 1;
export const BIWEEKLY = 2;
export const MONTHLY = 3;
export type DateType = typeof WEEKLY | typeof BIWEEKLY | typeof MONTHLY;

export const WEEK_DAYS = ['Domingo', 'Lunes', 'Martes', 'Miércoles', 'Jueves', 'Viernes', 'Sabado'].map(
  (name, position) => ({ id: position + 1, name }),
);
export const MONTH_DAYS = Array.from({ length: 31 }, (_, position) => ({
  id: position + 1,
  name: String(position + 1),
}));

/** Position of the day 2, where a plan by dates begins. */
const SECOND = 1;

/** How a credit sale will be paid. Nothing of it has to be filled in. */
export class CreditPlan {
  dateType: DateType | 0 = 0;
  /** Positions in `WEEK_DAYS` and `MONTH_DAYS`. */
  weekDay = 0;
  biweeklyDay1 = 0;
  biweeklyDay2 = 0;
  monthDay = 0;
  /** What is collected each time, as typed. */
  instalment = '';
  /** YYYY-MM-DD, or empty. */
  dueDate = '';
  /** The instalment as it was before another currency has rounded it. */
  private exact?: number = undefined;

  constructor() {
    makeAutoObservable<this, 'exact'>(this, { exact: false }, { autoBind: true });
  }

  /** Ticks a plan with its usual days, or unticks it. */
  setPayDate(type: DateType): void {
    this.dateType = this.dateType === type ? 0 : type;
    if (type === WEEKLY) this.weekDay = 0;
    // Two dates a month are fifteen days apart.
    if (type === BIWEEKLY) [this.biweeklyDay1, this.biweeklyDay2] = [SECOND, SECOND + 15];
    if (type === MONTHLY) this.monthDay = SECOND;
  }

  selectWeekDay(index: number): void {
    this.weekDay = index;
  }

  selectBiweeklyDay1(index: number): void {
    this.biweeklyDay1 = index;
  }

  selectBiweeklyDay2(index: number): void {
    this.biweeklyDay2 = index;
  }

  selectMonthDay(index: number): void {
    this.monthDay = index;
  }

  setInstalment(text: string): void {
    this.instalment = numericValue(text);
    this.exact = undefined;
  }

  setDueDate(date: string): void {
    this.dueDate = date;
  }

  get instalmentError(): boolean {
    return this.instalment.trim() !== '' && !isMoney(this.instalment);
  }

  convert(ratio: number): void {
    if (!isMoney(this.instalment)) return;
    this.exact = (this.exact ?? moneyIn(this.instalment)) * ratio;
    this.instalment = String(getQuantity(cents(this.exact)));
  }

  /** Paid at once after all. Back on credit the plan is still there, but no due date and no wrong amount. */
  hide(): void {
    this.dueDate = '';
    if (this.instalmentError) this.instalment = '';
  }
}
