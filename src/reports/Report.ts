import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { PagedList } from '../core/PagedList';

/** What every report is asked for. */
export interface Question {
  company_index: number;
  search: string;
  start_date: string;
  end_date: string;
}

interface Options<Row, Filter, Answer> {
  filter: Filter;
  items?: number;
  ask: (filter: Filter, page: number) => Promise<Answer>;
  rowsOf: (answer: Answer) => Row[];
  onLastPage?: () => void;
  tellsFirstPage?: boolean;
}

/**
 * A list with the panel that it is searched by. What the panel says counts from "Buscar" on, or from the next choice
 * of a company; `list.filter` is always what the rows shown were asked for.
 */
export class Report<Row, Filter extends Question, Answer> {
  readonly list: PagedList<Row, Filter>;
  draft: Filter;
  searching = false;
  /** The latest one: what it brings beside the rows, such as currencies and totals, goes with them. */
  answer: Answer | null = null;
  private asked = 0;

  constructor({ ask, rowsOf, ...options }: Options<Row, Filter, Answer>) {
    this.draft = options.filter;
    this.list = new PagedList<Row, Filter>({
      ...options,
      load: async (_search, page, filter) => {
        this.asked += 1;
        const own = this.asked;
        const answer = await ask(filter, page);
        const rows = rowsOf(answer);
        if (own === this.asked) runInAction(() => (this.answer = answer));
        return rows;
      },
    });
    makeAutoObservable<this, 'asked'>(
      this,
      { list: false, draft: observableRef, answer: observableRef, asked: false },
      { autoBind: true },
    );
  }

  openSearch(): void {
    this.searching = true;
  }

  closeSearch(): void {
    this.searching = false;
  }

  set(change: Partial<Filter>): void {
    this.draft = { ...this.draft, ...change };
  }

  async search(): Promise<void> {
    this.closeSearch();
    await this.list.choose(this.draft);
  }

  /** The choice holds with the company's own answer; without one the panel goes back to the company shown. */
  async selectCompany(company_index: number, change: Partial<Filter> = {}): Promise<void> {
    const before = this.draft;
    this.set({ ...change, company_index } as Partial<Filter>);
    const { draft } = this;
    if ((await this.list.choose(draft)) || this.draft !== draft) return;
    runInAction(() => (this.draft = before));
  }
}
