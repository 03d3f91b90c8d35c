import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, asRecord } from '../api/answers';
import type { Currency } from '../api/pos';
import type { Choice } from '../api/reference';
import { type SalesReportPage, type SalesReportRow, salesReport, salesReportIndex } from '../api/report';
import { usualPeriod } from '../core/period';
import { type Question, SearchedList } from '../core/SearchedList';
import { toast } from '../platform/dialogs';
import { type CurrencyTotal, converted, getBaseSymbol, getTotals } from './sums';

/** Which sales are listed, with the back end's word for each kind. */
export const KINDS = [
  { name: 'Todas las Facturas', state: 'all' },
  { name: 'Ventas de Contado', state: 'cash' },
  { name: 'Ventas de Crédito', state: 'credit' },
  { name: 'Créditos Pendientes', state: 'pending' },
  { name: 'Facturas Eliminadas', state: 'deleted' },
] as const;

interface Filter extends Question {
  /** Position in the kinds. */
  option: number;
  /** 0 for all. */
  currency_id: number;
}

const page = (answer: unknown): SalesReportPage => {
  const { sales, currencies } = asRecord<SalesReportPage>(answer);
  return { sales: asList(sales), currencies: asList(currencies) };
};

export const saleKey = ({ sale_id, sale_invoice_number }: SalesReportRow) => sale_id ?? sale_invoice_number;

/** What was sold, in each currency and all together. */
export class SalesReport {
  companies: Choice[] = [];
  readonly report = new SearchedList<SalesReportRow, Filter, SalesReportPage>({
    filter: {
      company_index: 0,
      search: '',
      ...usualPeriod(),
      option: 0,
      currency_id: 0,
    },
    items: 50,
    ask: (filter, number) => this.ask(filter, number),
    rowsOf: ({ sales }) => sales,
    keyOf: saleKey,
    tellsFirstPage: true,
    onLastPage: () => toast.note('No hay mas ventas que mostrar!'),
  });

  constructor() {
    makeAutoObservable(this, { report: false, companies: observableRef }, { autoBind: true });
  }

  /** The companies come with the first answer of all, and with them every sale of the first company. */
  private async ask(filter: Filter, number: number): Promise<SalesReportPage> {
    const { company_index, option, ...rest } = filter;
    if (this.companies.length === 0) {
      const answer = await salesReportIndex(rest.start_date, rest.end_date);
      const first = page(answer);
      const companies = asList<Choice>(answer.companies);
      runInAction(() => (this.companies = companies));
      if (companies.length === 0 || (!option && !rest.search && !rest.currency_id)) return first;
    }
    const company_id = this.companies[company_index].id;
    return page(await salesReport({ ...rest, company_id, state: KINDS[option].state, page: number }));
  }

  get currencies(): readonly Currency[] {
    return this.report.answer?.currencies ?? [];
  }

  /** Until the report's own list is there, a position in it says nothing. */
  selectCompany(index: number): void {
    if (this.companies.length > 0) void this.report.choose({ company_index: index, currency_id: 0 });
  }

  get base(): string {
    return getBaseSymbol(this.currencies);
  }

  /** Of the pages that are there: the back end sends no totals. */
  get totals(): CurrencyTotal[] {
    return getTotals(this.currencies, this.report.list.rows ?? [], ({ sale_total }) => sale_total);
  }

  get total(): number {
    return (this.report.list.rows ?? []).reduce(
      (sum, { sale_total, currency_exchange }) => sum + converted(sale_total, currency_exchange),
      0,
    );
  }
}
