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

/**
 * A company's list with the panel that it is searched by. What the panel says counts from "Buscar" on;
 * `list.filter` is always what the rows shown were asked for.
 */
export class SearchedList<Row, Filter extends AnyQuestion, Answer = Row[]> {
  readonly list: PagedList<Row, Filter>;
  /** What the panel says. */
  draft: Filter;
  searching = false;
  /** The latest one: what it brings beside the rows, such as currencies and totals, goes with them. */
  answer: Answer | null = null;
  private readonly dropsEdits: boolean;
  private readonly lastDay: keyof Filter;
  private endsToday: boolean;
  /** The same before the panel was opened. */
  private endedToday = false;
  /** What the panel goes back to when choices beside it don't come. */
  private before: Filter;
  private asked = 0;

  constructor({ ask, rowsOf, dropsEdits = false, lastDay = 'end_date', ...options }: Options<Row, Filter, Answer>) {
    this.draft = options.filter;
    this.before = this.draft;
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
        if (own === this.asked) {
          runInAction(() => {
            this.answer = answer;
            // The panel, and the calendar over some lists, move on with what was asked for.
            if (page === 0 && !this.searching) this.draft = this.renewed(this.draft);
          });
        }
        return rows;
      },
    });
    this.endsToday = this.draft[lastDay] === this.today;
    makeAutoObservable<this, 'asked' | 'dropsEdits' | 'lastDay' | 'endedToday' | 'before'>(
      this,
      {
        list: false,
        draft: observableRef,
        answer: observableRef,
        today: false,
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

  private renewed(filter: Filter): Filter {
    const { lastDay, endsToday, today } = this;
    return endsToday && filter[lastDay] !== today ? { ...filter, [lastDay]: today } : filter;
  }

  /** To be called when the screen opens, and when a new day begins over it. */
  begin(): void {
    if (this.list.rows === null || this.endsToday) void this.list.start();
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
    this.endedToday = this.endsToday;
    this.draft = this.renewed(this.draft);
    this.searching = true;
  }

  closeSearch(): void {
    this.searching = false;
    if (!this.dropsEdits) return;
    this.draft = this.list.chosen;
    this.endsToday = this.endedToday;
  }

  set(change: Partial<Filter>): void {
    const draft = { ...this.draft, ...change };
    if (draft[this.lastDay] !== this.draft[this.lastDay]) this.endsToday = draft[this.lastDay] === this.today;
    this.draft = draft;
  }

  /** A search that fails leaves its words in the panel for another try. */
  async search(): Promise<void> {
    this.searching = false;
    this.before = this.draft;
    await this.ask();
  }

  /** A choice beside the panel holds with its own answer; without one the panel goes back to what is shown. */
  async choose(change: Partial<Filter>): Promise<boolean> {
    // Choices that follow each other quickly go out together, and come or fail together.
    if (!this.list.changing) this.before = this.draft;
    this.set(change);
    const { draft } = this;
    const came = await this.ask();
    if (!came && !this.list.changing && this.draft === draft) this.set(this.before);
    return came;
  }

  private async ask(): Promise<boolean> {
    const came = await this.list.choose(this.draft);
    // In the company that was chosen it may be another day. What somebody has set in the panel since then stays.
    if (came && !this.searching) runInAction(() => (this.draft = this.renewed(this.draft)));
    return came;
  }
}
