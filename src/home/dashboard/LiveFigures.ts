import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, asRecord } from '../../api/answers';
import { type DashboardFigures, getCharts } from '../../api/home';
import type { Company } from '../../api/session';
import { companyDate } from '../../core/calendar';
import { AppConfig } from '../../core/config';
import { getMonday, getThisMonth } from '../../core/dates';
import { reportFailure } from '../../core/failure';
import { usualPeriod } from '../../core/period';
import { router } from '../../core/router';
import { currentUser, getPermission } from '../../core/session';

const REFRESH = 30_000;

/** Where the range of each tab begins; it always ends today, as the company has it. */
const RANGES = [(today: string) => today, getMonday, getThisMonth];

const NO_SALES = { cash: 0, card: 0, check: 0, transaction: 0 };
const NOTHING: DashboardFigures = {
  reservations: 0,
  active_clients: 0,
  orders: 0,
  credit_sales: 0,
  total_cash_sales: NO_SALES,
  total_credit_sales: { ...NO_SALES, pending: 0 },
  popular_products: [],
  popular_services: [],
  best_sellers: [],
  sold_categories: [],
  sold_products: [],
};

/** The figures of one company and range, kept fresh while somebody may look at them. */
export class LiveFigures {
  company: Company | null = null;
  tab_index = 0;
  /** True until the first answer of all. */
  loading = true;
  /** None while another range or company is being asked for. */
  charts: DashboardFigures | null = null;
  /** The latest request brought nothing. */
  failed = false;
  private timer: ReturnType<typeof setInterval> | undefined;
  private asking = false;
  /** Counts the requests: only the answer to the latest one is wanted. */
  private latest = 0;

  constructor() {
    makeAutoObservable<this, 'timer' | 'asking' | 'latest'>(
      this,
      { company: observableRef, charts: observableRef, timer: false, asking: false, latest: false },
      { autoBind: true },
    );
  }

  /** What this user may see of the figures. The popular products and services are for everybody. */
  get shown(): DashboardFigures | null {
    if (!this.charts) return null;
    const { popular_products, popular_services } = this.charts;
    return getPermission('seedashboardcharts') ? this.charts : { ...NOTHING, popular_products, popular_services };
  }

  /** Asks for a company's figures from now on; the same company again changes nothing. */
  show(company: Company): void {
    const same = company.id === this.company?.id;
    this.company = company;
    if (same && this.timer !== undefined) return;
    clearInterval(this.timer);
    this.timer = setInterval(this.refresh, REFRESH);
    if (!same) this.charts = null;
    void this.load();
  }

  /** Asks no more, once the screen is closed or covered by another. */
  hide(): void {
    clearInterval(this.timer);
    this.timer = undefined;
    this.latest += 1;
  }

  selectTab(index: number): void {
    this.tab_index = index;
    this.charts = null;
    void this.load();
  }

  /** As in the menu: whoever doesn't find the sales history there doesn't reach it from here either. */
  get seesSales(): boolean {
    return getPermission('seepossold') || getPermission('viewreceivablelist');
  }

  openSales(): void {
    router.open('sales', { company_index: 0, ...usualPeriod(), option: 0 });
  }

  get seesReservations(): boolean {
    return getPermission('seereservation');
  }

  openReservations(): void {
    router.open('reservation', { company_id: this.company?.id });
  }

  /** A failure that lasts is told once: whoever looks at home knows it by then. */
  private refresh(): void {
    if (!this.asking) void this.ask(this.failed);
  }

  load(): Promise<void> {
    return this.ask(false);
  }

  private async ask(quietly: boolean): Promise<void> {
    if (!this.company) return;
    this.latest += 1;
    const own = this.latest;
    this.asking = true;
    this.failed = false;
    const today = companyDate(this.company);
    try {
      const answer = asRecord<DashboardFigures>(
        await getCharts(
          this.company.id,
          AppConfig.COMPANY_TYPE_ID,
          RANGES[this.tab_index](today),
          today,
          getPermission('viewtotalsbyuserdashboardandsaleshistory') ? (currentUser()?.id ?? 0) : 0,
        ),
      );
      if (own !== this.latest) return;
      const charts = complete(answer);
      runInAction(() => {
        this.charts = charts;
        this.loading = false;
      });
    } catch (error) {
      if (own !== this.latest) return;
      runInAction(() => (this.failed = true));
      if (!quietly) reportFailure(error);
    } finally {
      if (own === this.latest) this.asking = false;
    }
  }
}

const named = <Item extends { name: string }>(items: Item[]): Item[] =>
  items.map((item) => ({ ...item, name: String(item.name ?? '') }));

/** What an answer leaves out, or sends as null, counts as nothing. */
function complete(answer: DashboardFigures): DashboardFigures {
  const entries = Object.entries(NOTHING).map(([key, nothing]) => {
    const value = answer[key as keyof DashboardFigures] ?? nothing;
    return [key, Array.isArray(nothing) ? named(asList<{ name: string }>(value)) : value];
  });
  return Object.fromEntries(entries) as DashboardFigures;
}
