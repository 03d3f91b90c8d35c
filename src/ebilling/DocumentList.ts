import { makeAutoObservable, observableRef } from 'mobx';
import type { Company } from '../api/session';
import { PagedList } from '../core/PagedList';
import { storedCompanies } from '../core/session';

/** What every list of electronic documents is asked for. */
export interface Question {
  company_index: number;
  search: string;
  start_date: string;
  end_date: string;
}

/** Electronic documents of one company by the page, with the panel that they are searched by. */
export class DocumentList<Row, Filter extends Question> {
  readonly list: PagedList<Row, Filter>;
  /** What the panel says; it counts from "Buscar" on. */
  draft: Filter;
  searching = false;

  constructor(filter: Filter, load: (filter: Filter, company_id: number, page: number) => Promise<Row[]>) {
    this.draft = filter;
    this.list = new PagedList<Row, Filter>({
      items: 30,
      letters: 0,
      filter,
      load: (_search, page, chosen) => load(chosen, storedCompanies()[chosen.company_index].id, page),
    });
    makeAutoObservable(this, { list: false, draft: observableRef }, { autoBind: true });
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
    this.draft = this.list.filter;
    this.searching = true;
  }

  closeSearch(): void {
    this.searching = false;
  }

  edit(change: Partial<Filter>): void {
    this.draft = { ...this.draft, ...change };
  }

  search(): Promise<boolean> {
    this.searching = false;
    return this.list.choose(this.draft);
  }
}
