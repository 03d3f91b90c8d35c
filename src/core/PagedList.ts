import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { reportFailure } from './failure';

interface Options<Row> {
  /** Rows of a full page: a shorter one is the last. */
  items: number;
  load: (search: string, page: number) => Promise<Row[]>;
  /** Told when "Ver más" brought a short page. */
  onLastPage?: () => void;
}

/**
 * A list that comes in pages and can be searched. Page 0 replaces the rows, later pages are appended;
 * an answer to an older search is dropped; after a failure "Ver más" asks for the same page again.
 */
export class PagedList<Row> {
  /** Null until the first page has arrived. */
  rows: Row[] | null = null;
  search = '';
  page = 0;
  more = true;
  loading = false;
  /** The search that the rows belong to: typing goes on before it is asked for. */
  private shown = '';
  private asked = 0;
  private request = 0;

  constructor(private readonly options: Options<Row>) {
    makeAutoObservable<this, 'request' | 'options' | 'shown'>(
      this,
      { rows: observableRef, request: false, options: false, shown: false },
      { autoBind: true },
    );
  }

  /** The first page is on its way, not one more. */
  get searching(): boolean {
    return this.loading && this.asked === 0;
  }

  /** The rows are the first page, and of no search. */
  get atStart(): boolean {
    return this.rows !== null && this.page === 0 && this.shown === '';
  }

  /** Asks for the first page; the rows shown stay until it is there. */
  start(): Promise<void> {
    return this.load(0);
  }

  /** Forgets the rows first, for a list that now shows something else. */
  restart(): Promise<void> {
    this.rows = null;
    return this.load(0);
  }

  /** Takes a first page, of no search, that came with other data. */
  show(rows: Row[]): void {
    this.request += 1;
    this.shown = '';
    this.rows = rows;
    this.page = 0;
    this.more = rows.length >= this.options.items;
    this.loading = false;
  }

  /** Every third letter asks the back end, and so does an empty box. */
  setSearch(text: string): void {
    this.search = text;
    if (text.length % 3 === 0) void this.load(0);
  }

  next(): Promise<void> | undefined {
    return this.loading ? undefined : this.load(this.page + 1);
  }

  private async load(page: number): Promise<void> {
    this.request += 1;
    const own = this.request;
    const search = page === 0 ? this.search : this.shown;
    this.asked = page;
    this.loading = true;
    try {
      const rows = await this.options.load(search, page);
      if (own !== this.request) return;
      this.shown = search;
      runInAction(() => {
        this.rows = page === 0 ? rows : [...(this.rows ?? []), ...rows];
        this.page = page;
        this.more = rows.length >= this.options.items;
      });
      if (!this.more && page > 0) this.options.onLastPage?.();
    } catch (error) {
      if (own === this.request) reportFailure(error);
    } finally {
      if (own === this.request) runInAction(() => (this.loading = false));
    }
  }
}
