/*
 * Holds the service charge report: it asks for one company's waiters and their orders, and derives
 * the sums from the rows that the list holds. The getters build on one another, from currencies
 * and orders to base, totals and total, so a new answer changes them together. openWaiter passes
 * the base symbol and the currencies along with the waiter, and the detail screen works from
 * these.
 */
import { makeAutoObservable } from 'mobx';
import { asList, asRecord } from '../api/answers';
import type { Currency } from '../api/pos';
import {
  getClientService,
  type ServiceChargeOrder,
  type ServiceChargeReport,
  type WaiterServiceSummary,
} from '../api/report';
import { usualPeriod } from '../core/period';
import { router } from '../core/router';
import { type Question, SearchedList } from '../core/SearchedList';
import { storedCompanies } from '../core/session';
import { type Numbered, numbered } from './numbered';
import { type CurrencyTotal, converted, getBaseSymbol, getTotals } from './sums';

interface Filter extends Question {
  /** The ids are 0 for all. */
  user_id: number;
  currency_id: number;
}

/**
 * Shared with the screen of a single waiter, so that both sum the same field by currency.
 */
export const serviceTotals = (
  currencies: readonly Currency[],
  orders: readonly ServiceChargeOrder[],
): CurrencyTotal[] => getTotals(currencies, orders, ({ total_service_tax }) => total_service_tax);

/** The service charge that each waiter's orders brought. */
export class ClientService {
  readonly report = new SearchedList<Numbered<WaiterServiceSummary>, Filter, ServiceChargeReport>({
    filter: {
      company_index: 0,
      search: '',
      ...usualPeriod(),
      user_id: 0,
      currency_id: 0,
    },
    ask: async ({ company_index, start_date, end_date, user_id, currency_id }) => {
      const company_id = storedCompanies()[company_index].id;
      const answer = asRecord<ServiceChargeReport>(
        await getClientService(company_id, start_date, end_date, user_id, currency_id),
      );
      return {
        currencies: asList(answer.currencies),
        users: asList(answer.users),
        orders: asList(answer.orders),
      };
    },
    rowsOf: ({ orders }) => numbered(orders),
  });

  constructor() {
    makeAutoObservable(this, { report: false }, { autoBind: true });
  }

  get currencies(): Currency[] {
    return this.report.answer?.currencies ?? [];
  }

  /** Waiters and currencies are the other company's own. */
  selectCompany(index: number): void {
    void this.report.choose({ company_index: index, user_id: 0, currency_id: 0 });
  }

  get base(): string {
    return getBaseSymbol(this.currencies);
  }

  private get orders(): ServiceChargeOrder[] {
    // Joins the waiters' lists into one: two waiters with 3 and 2 orders give 5. While the rows
    // are null the result is empty, which makes the total 0.
    return (this.report.list.rows ?? []).flatMap(({ order_list }) => order_list);
  }

  get totals(): CurrencyTotal[] {
    return serviceTotals(this.currencies, this.orders);
  }

  get total(): number {
    // Each charge is converted with the rate of its own order before it is added, because amounts
    // in different currencies can't be summed as they stand.
    return this.orders.reduce(
      (sum, { total_service_tax, currency_exchange }) => sum + converted(total_service_tax, currency_exchange),
      0,
    );
  }

  openWaiter(item: WaiterServiceSummary): void {
    router.open('clientServiceDetail', { item, base_currency: this.base, currencies: this.currencies });
  }
}
