import { makeAutoObservable, observableRef } from 'mobx';
import { decimal } from '../api/answers';
import type { ExonerationType } from '../api/pos';
import { COSTA_RICA } from '../core/config';
import { getDate, getTime } from '../core/dates';
import { amountIn, numericValue } from '../core/typed';
import type { ExonerationDocument } from './CheckoutRequest';

interface ExonerationValues {
  institution_name: string;
  type_index: number;
  number: string;
  percent: string;
  date: string;
  order: string;
}

type Field = 'institution_name' | 'number' | 'percent' | 'order';

const HIGHEST_IN_COSTA_RICA = 13;

const fresh = (): ExonerationValues => ({
  institution_name: '',
  type_index: 0,
  number: '',
  percent: '',
  date: `${getDate()} ${getTime()}`,
  order: '',
});

/** A document that frees the customer from a part of the taxes of this sale. It ends with the cart. */
export class Exoneration {
  types: ExonerationType[] = [];
  applies = false;
  open = false;
  values: ExonerationValues = fresh();
  errors: Field[] = [];
  /** What "Atras" puts back while an exoneration is edited. */
  private before: ExonerationValues | null = null;

  constructor(private readonly country: number) {
    makeAutoObservable<this, 'country' | 'before'>(
      this,
      { types: observableRef, values: observableRef, errors: observableRef, country: false, before: observableRef },
      { autoBind: true },
    );
  }

  get inCostaRica(): boolean {
    return Number(this.country) === COSTA_RICA;
  }

  /** 0 while none applies; the totals follow it as it is typed. */
  get percent(): number {
    return this.applies ? Math.min(Math.max(decimal(this.values.percent) || 0, 0), 100) : 0;
  }

  /** As the sale declares it. */
  get document(): ExonerationDocument {
    const { institution_name, type_index, number, date, order } = this.values;
    return {
      apply_exoneration: this.applies ? 1 : 0,
      exoneration_institution_name: institution_name,
      exoneration_type_id: this.types[type_index]?.id ?? 0,
      exoneration_number: number,
      exoneration_percent: this.percent,
      exoneration_date: date,
      exoneration_order: order,
    };
  }

  /** The check box: begins an exoneration, or ends the one that applies. */
  toggle(): void {
    if (this.applies) {
      this.end();
      return;
    }
    this.values = fresh();
    this.applies = true;
    this.open = true;
  }

  edit(): void {
    this.before = this.values;
    this.errors = [];
    this.open = true;
  }

  set(values: Partial<ExonerationValues>): void {
    const clean = values.percent === undefined ? values : { ...values, percent: numericValue(values.percent) };
    this.values = { ...this.values, ...clean };
    this.errors = this.errors.filter((field) => !(field in values));
  }

  apply(): void {
    this.errors = this.wrongFields();
    if (this.errors.length > 0) return;
    this.before = null;
    this.open = false;
  }

  private wrongFields(): Field[] {
    const { institution_name, number, order, percent } = this.values;
    const most = this.inCostaRica ? HIGHEST_IN_COSTA_RICA : 100;
    const wrong: Field[] = amountIn(percent) > 0 && amountIn(percent) <= most ? [] : ['percent'];
    if (!this.inCostaRica) return order.trim() ? wrong : [...wrong, 'order'];
    if (!institution_name.trim()) wrong.push('institution_name');
    if (!number.trim()) wrong.push('number');
    return wrong;
  }

  back(): void {
    if (!this.before) {
      this.end();
      return;
    }
    this.values = this.before;
    this.before = null;
    this.errors = [];
    this.open = false;
  }

  /** What applies now, for a cart that is emptied but stays the same customer's: `takeBack` brings it there. */
  get chosen(): Pick<Exoneration, 'applies' | 'values'> {
    const { applies, values } = this;
    return { applies, values };
  }

  takeBack(chosen: Exoneration['chosen']): void {
    Object.assign(this, chosen);
  }

  end(): void {
    this.applies = false;
    this.open = false;
    this.values = fresh();
    this.errors = [];
    this.before = null;
  }
}
