import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { deviceDate } from '../../core/calendar';
import { getDate } from '../../core/dates';
import { finder, plain } from '../../core/search';
import { type CustomerRow, isSameRound, type ReadingRow } from './store';

const PAGE = 50;
/** Milliseconds after the last letter. */
const REST = 400;

/** The subscribers of a zone, all of them in memory: nobody who looks for one waits for the device's store. */
export class Houses {
  search = '';
  /** Null until they are there. */
  all: readonly CustomerRow[] | null = null;
  /** The search has changed a moment ago. */
  typing = false;
  private rest?: ReturnType<typeof setTimeout> = undefined;
  private pages = 1;
  private readings: readonly ReadingRow[] = [];

  constructor() {
    makeAutoObservable<this, 'readings' | 'rest'>(
      this,
      { all: observableRef, readings: observableRef, rest: false },
      { autoBind: true },
    );
  }

  /** Those who are still to be read, as far as they are shown. */
  get rows(): CustomerRow[] | null {
    if (!this.all) return null;
    // The list may stay open over the end of a day.
    const today = deviceDate();
    const rows = this.found.slice(0, PAGE * this.pages);
    // Mostly there are no readings of an earlier round.
    const isNew = this.readings.every(({ date }) => isSameRound(date, today));
    return isNew ? rows : rows.map((row) => this.known(row, today));
  }

  get more(): boolean {
    return this.found.length > PAGE * this.pages;
  }

  private get found(): CustomerRow[] {
    const wanted = finder(this.search);
    return this.pending.filter(({ words }) => wanted.test(words)).map(({ row }) => row);
  }

  private get pending() {
    const today = deviceDate();
    const read = new Set(
      this.readings.filter(({ date }) => isSameRound(date, today)).map(({ customer_id }) => customer_id),
    );
    return (this.all ?? [])
      .filter(({ id }) => !read.has(id))
      .map((row) => ({ row, words: plain([row.name, row.identification, row.meter_number].join('\n')) }));
  }

  /** Nothing of the former zone may be found in the next one. */
  forget(): void {
    this.all = null;
    this.search = '';
  }

  /** The list starts at its first page, with what was searched for. */
  show(all: readonly CustomerRow[], readings: readonly ReadingRow[]): void {
    this.all = all;
    this.readings = readings;
    this.pages = 1;
  }

  setSearch(text: string): void {
    this.search = text;
    this.pages = 1;
    this.typing = true;
    clearTimeout(this.rest);
    this.rest = setTimeout(() => runInAction(() => (this.typing = false)), REST);
  }

  next(): void {
    this.pages += 1;
  }

  /** Who has this meter, read or not. */
  byMeter(meter_number: string): CustomerRow | undefined {
    return this.all
      ?.filter((one) => one.meter_number === meter_number)
      .sort((one, other) => one.id - other.id)
      .at(0);
  }

  /** With the latest reading before the round of a day, which may be on this device alone. */
  known(client: CustomerRow, day = getDate()): CustomerRow {
    const last = this.readings
      .filter(({ customer_id, date }) => customer_id === client.id && date < day && !isSameRound(date, day))
      .reduce<ReadingRow | undefined>((one, other) => (one && one.date > other.date ? one : other), undefined);
    if (!last || last.date <= (client.last_measurement_date ?? '')) return client;
    return { ...client, last_measurement_date: last.date, last_mether_cubic: last.measure };
  }
}
