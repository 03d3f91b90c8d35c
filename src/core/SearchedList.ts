import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { Company } from '../api/session';
import { PagedList } from './PagedList';
import { dayAt } from './period';
import { storedCompanies } from './session';

/** What every such list is asked for. */
export interface Question {
  company_index: number;
  search: string;
  start_date: string;
  end_date: string;
}

/** A list by days of its own has no period. */
export type AnyQuestion = Omit<Question, 'start_date' | 'end_date'> & Partial<Question>;

interface Options<Row, Filter, Answer> {
  filter: Filter;
  items?: number;
  ask: (filter: Filter, page: number) => Promise<Answer>;
  rowsOf: (answer: Answer) => Row[];
  keyOf?: (row: Row) => unknown;
  onLastPage?: () => void;
  tellsFirstPage?: boolean;
  /** "Cancelar" forgets what was changed in the panel. Otherwise it counts with the next question. */
  dropsEdits?: boolean;
  /** Where it begins with today, it moves on with the day until somebody chooses another: lists stay open for days. */
  lastDay?: keyof Filter;
}

/** What the panel says, and whether its last day moves on with the days. */
interface Said<Filter> {
  filter: Filter;
  endsToday: boolean;
}

/**
 * A company's list with the panel that it is searched by. What the panel says counts from "Buscar" on;
 * `list.filter` is always what the rows shown were asked for.
 */
export class SearchedList<Row, Filter extends AnyQuestion, Answer = Row[]> {
  readonly list: PagedList<Row, Filter>;
  searching = false;
  /** The latest one: what it brings beside the rows, such as currencies and totals, goes with them. */
  answer: Answer | null = null;
  private readonly dropsEdits: boolean;
  private readonly lastDay: keyof Filter;
  private said: Said<Filter>;
  /** What the panel goes back to when choices beside it don't come. */
  private before: Said<Filter>;
  /** Whether the last day moved on before the panel was opened. */
  private endedToday = false;
  private asked = 0;

  constructor({ ask, rowsOf, dropsEdits = false, lastDay = 'end_date', ...options }: Options<Row, Filter, Answer>) {
    this.dropsEdits = dropsEdits;
    this.lastDay = lastDay;
    this.list = new PagedList<Row, Filter>({
      ...options,
      renewed: (filter) => this.renewed(filter),
      load: async (_search, page, filter) => {
        this.asked += 1;
        const own = this.asked;
        const answer = await ask(filter, page);
        const rows = rowsOf(answer);
        if (own === this.asked) runInAction(() => (this.answer = answer));
        return rows;
      },
    });
    this.said = { filter: options.filter, endsToday: options.filter[lastDay] === this.today };
    this.before = this.said;
    makeAutoObservable<this, 'said' | 'asked' | 'dropsEdits' | 'lastDay' | 'endedToday' | 'before'>(
      this,
      {
        list: false,
        said: observableRef,
        answer: observableRef,
        // Read anew each time: no clock tells when a day ends.
        today: false,
        draft: false,
        asked: false,
        dropsEdits: false,
        lastDay: false,
        endedToday: false,
        before: false,
      },
      { autoBind: true },
    );
  }

  /** Where the company is. */
  get today(): string {
    return dayAt(this.list.filter.company_index);
  }

  /** What the panel says, and the calendar over some lists. While the panel is open, nobody but its person changes it. */
  get draft(): Filter {
    return this.searching ? this.said.filter : this.renewed(this.said.filter);
  }

  private renewed(filter: Filter): Filter {
    const { lastDay, today } = this;
    return this.said.endsToday && filter[lastDay] !== today ? { ...filter, [lastDay]: today } : filter;
  }

  /** To be called when the screen opens, and when a new day begins over it. */
  begin(): void {
    if (this.list.rows === null || this.said.endsToday) void this.list.start();
  }

  /** The company that the rows shown belong to. */
  get company(): Company {
    return storedCompanies()[this.list.filter.company_index];
  }

  /** The rows are there, and are those of the company shown. */
  get settled(): boolean {
    return this.list.rows !== null && !this.list.changing;
  }

  openSearch(): void {
    this.endedToday = this.said.endsToday;
    this.said = { ...this.said, filter: this.draft };
    this.searching = true;
  }

  closeSearch(): void {
    this.searching = false;
    if (this.dropsEdits) this.said = { filter: this.list.chosen, endsToday: this.endedToday };
  }

  set(change: Partial<Filter>): void {
    const { draft, lastDay } = this;
    const filter = { ...draft, ...change };
    const isSame = filter[lastDay] === draft[lastDay];
    this.said = { filter, endsToday: isSame ? this.said.endsToday : filter[lastDay] === this.today };
  }

  /** A search that fails leaves its words in the panel for another try. */
  async search(): Promise<void> {
    this.searching = false;
    this.before = this.said;
    await this.list.choose(this.draft);
  }

  /** A choice beside the panel holds with its own answer; without one the panel goes back to what is shown. */
  async choose(change: Partial<Filter>): Promise<boolean> {
    // Choices that follow each other quickly go out together, and come or fail together.
    if (!this.list.changing) this.before = this.said;
    this.set(change);
    const { filter } = this.said;
    const came = await this.list.choose(this.draft);
    if (!came && !this.list.changing && this.said.filter === filter) runInAction(() => (this.said = this.before));
    return came;
  }
}
