import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { whole } from '../api/answers';
import { dialogs } from '../platform/dialogs';
import { reportFailure } from './failure';
import { watchScene } from './router';

interface Options<Row, Filter> {
  /** Rows of a full page: a shorter one is the last. Without it the list comes whole. */
  items?: number;
  load: (search: string, page: number, filter: Filter) => Promise<Row[]>;
  /** Tells the rows apart, where their `id` doesn't: what a new one pushed to the next page isn't shown again. */
  keyOf?: (row: Row) => unknown;
  /** What else the rows are chosen by: a company, dates, a state. */
  filter?: Filter;
  /** Brings a filter up to date before a first page is asked for. */
  renewed?: (filter: Filter) => Filter;
  /** Milliseconds that typing rests before the word in the box is searched for; 0 for what is on the device. */
  rest?: number;
  /** Told when "Ver más" brought a short page. */
  onLastPage?: () => void;
  /** Told of a short first page too, unless that would hide what has just been told, such as a success. */
  tellsFirstPage?: boolean;
}

/** A record, and a text by which a search finds it. */
export interface Named {
  id: unknown;
  name?: string | null;
}

/** A row without a number is like no other. */
const idOf = (row: unknown): unknown => (row as { id?: unknown } | null)?.id || undefined;

/** So long typing rests before a search begins. */
export const REST = 500;

/**
 * A list that comes in pages or whole, and can be searched and filtered. Page 0 replaces the rows, later pages are
 * appended; an answer to an older question is dropped; after a failure "Ver más" asks for the same page again.
 * `filter` always tells what the rows shown were chosen by: a change that fails leaves it as it was.
 */
export class PagedList<Row, Filter = undefined> {
  /** Null until the first page has arrived. */
  rows: Row[] | null = null;
  filter: Filter;
  search = '';
  page = 0;
  more = true;
  loading = false;
  /** The first page was asked for in vain, and there is nothing to show. */
  failed = false;
  /** The search that the rows belong to: typing goes on before it is asked for. */
  shown = '';
  private asked = 0;
  private request = 0;
  private resting?: ReturnType<typeof setTimeout> = undefined;
  /** What another filter's first page is on its way for. */
  private wanted?: Filter = undefined;

  constructor(private readonly options: Options<Row, Filter>) {
    this.filter = options.filter as Filter;
    makeAutoObservable<this, 'wanted' | 'request' | 'options' | 'resting'>(
      this,
      {
        rows: observableRef,
        filter: observableRef,
        wanted: observableRef,
        request: false,
        options: false,
        resting: false,
      },
      { autoBind: true },
    );
  }

  /** What was chosen last, also where its rows are still on their way. */
  get chosen(): Filter {
    return this.wanted ?? this.filter;
  }

  /** A page of another filter is on its way. */
  get changing(): boolean {
    return this.wanted !== undefined;
  }

  /** The first page is on its way, not one more. */
  get searching(): boolean {
    return this.loading && this.asked === 0;
  }

  /** The rows were searched for, or a first page is still on its way that may be. */
  get searched(): boolean {
    return this.shown !== '' || this.searching;
  }

  /** Asks for the first page; the rows shown stay until it is there. */
  start(): Promise<boolean> {
    return this.load(0);
  }

  /** Forgets the rows first, for a list that now shows something else. */
  restart(): Promise<boolean> {
    this.rows = null;
    return this.load(0);
  }

  /** Asks for the first page of another company, date or state. False when it did not come: all stays as it was. */
  async choose(change: Partial<Filter>): Promise<boolean> {
    this.wanted = { ...this.chosen, ...change };
    return this.load(0);
  }

  /** Takes a first page, of no search, that came with other data. */
  show(rows: Row[]): void {
    this.request += 1;
    this.wanted = undefined;
    this.shown = '';
    this.rows = rows;
    this.page = 0;
    this.more = this.full(rows);
    this.loading = false;
    this.failed = false;
  }

  /** Takes the list that the answer to a change brought: what was searched for is over. */
  replace(rows: Row[]): void {
    this.search = '';
    clearTimeout(this.resting);
    this.show(rows);
  }

  /** Searches when typing rests; at once for an empty box and a word that was swiped, dictated or pasted. */
  setSearch(text: string): void {
    const { rest = REST } = this.options;
    const atOnce = !rest || !text || Math.abs(text.length - this.search.length) > 1;
    this.search = text;
    const typedHere = watchScene();
    if (atOnce) return void this.load(0, typedHere);
    clearTimeout(this.resting);
    this.resting = setTimeout(() => void this.load(0, typedHere), rest);
  }

  /** Whether the back end still has a record, on whichever page. What is shown stays. */
  async has({ id, name }: Named): Promise<boolean> {
    const { load, items = Number.POSITIVE_INFINITY } = this.options;
    const isIt = (row: unknown) => whole((row as Partial<Named>).id) === whole(id);
    const namesakes = await load(name ?? '', 0, this.filter);
    // One more page of the same name may hold it.
    if (namesakes.length >= items || namesakes.some(isIt)) return true;
    // It may have another name by now.
    return !!name && (await load('', 0, this.filter)).some(isIt);
  }

  /** A row as the latest answer has it: what is noted of the one before is not known there. */
  now(row: Row): Row {
    const { keyOf = idOf } = this.options;
    return this.rows?.find((other) => keyOf(other) === keyOf(row)) ?? row;
  }

  next(): Promise<boolean> | undefined {
    return this.loading ? undefined : this.load(this.page + 1);
  }

  private full(rows: Row[]): boolean {
    return this.options.items !== undefined && rows.length >= this.options.items;
  }

  private with(rows: Row[]): Row[] {
    const { keyOf = idOf } = this.options;
    const before = this.rows ?? [];
    const keyed = (row: Row) => keyOf(row) ?? row;
    const known = new Set(before.map(keyed));
    return [...before, ...rows.filter((row) => !known.has(keyed(row)))];
  }

  /** False when nothing came, or something newer was asked for meanwhile. */
  private async load(page: number, typedHere?: () => boolean): Promise<boolean> {
    if (page === 0) clearTimeout(this.resting);
    // A search that begins meanwhile is one of the company, date or state just chosen.
    const { chosen } = this;
    const filter = page === 0 ? (this.options.renewed?.(chosen) ?? chosen) : chosen;
    this.request += 1;
    const own = this.request;
    const search = page === 0 ? this.search : this.shown;
    this.asked = page;
    this.loading = true;
    this.failed = false;
    const stillHere = typedHere ?? watchScene();
    try {
      const rows = await this.options.load(search, page, filter);
      if (own !== this.request) return false;
      runInAction(() => {
        this.shown = search;
        this.rows = page === 0 ? rows : this.with(rows);
        this.filter = filter;
        this.page = page;
        this.more = this.full(rows);
      });
      // A note at each pause in typing would only lie over the search.
      const tells = page > 0 || (this.options.tellsFirstPage && !typedHere && dialogs.toasts.length === 0);
      if (!this.more && tells && stillHere()) this.options.onLastPage?.();
      return true;
    } catch (error) {
      if (own !== this.request) return false;
      runInAction(() => {
        this.failed = this.rows === null;
        // Under an empty box the rows that were searched for would pass for all.
        if (this.rows) this.search ||= this.shown;
      });
      // Whoever has gone on to something else would take it for a failure of that.
      if (stillHere()) reportFailure(error);
      return false;
    } finally {
      if (own === this.request) {
        runInAction(() => {
          this.loading = false;
          this.wanted = undefined;
        });
      }
    }
  }
}
