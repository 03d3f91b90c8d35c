/*
 * Holds the choices behind the report, from which `address` is computed anew whenever one changes.
 * The company is chosen through the filter of `activities`, whose rows are that company's
 * activities; the activity is a position in those rows, so the two must change together.
 */
import { makeAutoObservable } from 'mobx';
import { asList } from '../api/answers';
import { getEconomicActivityCompany, prorrataAddress } from '../api/electronicBilling';
import type { EconomicActivity } from '../api/pos';
import { PagedList } from '../core/PagedList';
import { usualPeriod } from '../core/period';
import { storedCompanies } from '../core/session';

/** The back end's report of a company's deductible taxes, for one of its activities and a period. */
export class Prorrata {
  readonly activities = new PagedList<EconomicActivity, { company_index: number }>({
    filter: { company_index: 0 },
    // Search and page play no part here; only the company's position in `storedCompanies()` shapes
    // the request.
    load: async (_search, _page, { company_index }) =>
      asList<EconomicActivity>(await getEconomicActivityCompany(storedCompanies()[company_index].id)),
  });
  activity_index = 0;
  start_date: string;
  end_date: string;
  searching = false;

  constructor() {
    const { start_date, end_date } = usualPeriod();
    this.start_date = start_date;
    this.end_date = end_date;
    makeAutoObservable(this, { activities: false }, { autoBind: true });
  }

  /** The report's page; nothing for a company without activities. */
  get address(): string | undefined {
    const activity = this.activities.rows?.[this.activity_index];
    const company = storedCompanies()[this.activities.filter.company_index];
    return activity && prorrataAddress(company.id, activity.id, this.start_date, this.end_date);
  }

  /**
   * The old position belongs to the old company's rows, so it goes back to the first once `choose`
   * reports success.
   */
  async selectCompany(company_index: number): Promise<void> {
    if (await this.activities.choose({ company_index })) this.selectActivity(0);
  }

  selectActivity(position: number): void {
    this.activity_index = position;
  }

  setPeriod(start_date: string, end_date: string): void {
    this.start_date = start_date;
    this.end_date = end_date;
  }

  toggleSearch(): void {
    this.searching = !this.searching;
  }
}
