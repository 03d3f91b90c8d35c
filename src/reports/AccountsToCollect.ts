/*
 * Holds the state behind the report of credit sales: a SearchedList that asks for its rows page by
 * page, and two flags for the pickers of seller and customer. Choices go into the list through
 * choose and set, and ask turns the filter into a request. The two open methods hand a sale to the
 * router.
 */
import { makeAutoObservable } from 'mobx';
import { asList, asRecord } from '../api/answers';
import type { Customer } from '../api/pos';
import { getAccountToCollectReport, type ReceivablePage, type ReceivableRow } from '../api/report';
import { dayAt, usualPeriod } from '../core/period';
import { router } from '../core/router';
import { type Question, SearchedList } from '../core/SearchedList';
import { storedCompanies } from '../core/session';

interface Filter extends Question {
  /** The ids are 0 for all. */
  seller_id: number;
  currency_id: number;
  customer: Customer | null;
}

/** What customers bought on credit, and what they still owe. */
export class AccountsToCollect {
  readonly report = new SearchedList<ReceivableRow, Filter, ReceivablePage>({
    filter: {
      company_index: 0,
      search: '',
      ...usualPeriod(),
      seller_id: 0,
      currency_id: 0,
      customer: null,
    },
    items: 50,
    // An arrow, since this field is set up before the constructor binds the methods; this.ask is
    // looked up when a page is wanted.
    ask: (filter, page) => this.ask(filter, page),
    rowsOf: ({ sales }) => sales,
    keyOf: ({ sale_id }) => sale_id,
  });
  show_sellers = false;
  show_customers = false;

  constructor() {
    // autoBind lets the screen pass selectCompany, openDetail and the others as bare functions.
    makeAutoObservable(this, { report: false }, { autoBind: true });
  }

  /**
   * The rest of the filter travels unchanged, while the position of the company becomes its id and
   * a missing customer becomes 0. The position must exist among the stored companies, or reading
   * the id throws.
   */
  private async ask({ company_index, customer, ...rest }: Filter, page: number): Promise<ReceivablePage> {
    const answer = asRecord<ReceivablePage>(
      await getAccountToCollectReport({
        ...rest,
        company_id: storedCompanies()[company_index].id,
        date: dayAt(company_index),
        customer_id: customer?.id ?? 0,
        page,
      }),
      'balance',
    );
    const { sellers, currencies, sales } = answer;
    return { ...answer, sellers: asList(sellers), currencies: asList(currencies), sales: asList(sales) };
  }

  /** Another company has other sellers and currencies; the customer may buy at both. */
  selectCompany(index: number): void {
    void this.report.choose({ company_index: index, seller_id: 0, currency_id: 0 });
  }

  showSellers(open: boolean): void {
    this.show_sellers = open;
  }

  showCustomers(open: boolean): void {
    this.show_customers = open;
  }

  setClient(customer: Customer): void {
    this.report.set({ customer });
    this.show_customers = false;
  }

  deleteClient(): void {
    this.report.set({ customer: null });
  }

  openDetail(sale: ReceivableRow): void {
    router.open('salesDetail', { sale, offline: false, proform: false });
  }

  openPayments(sale: ReceivableRow): void {
    router.open('salesCredit', { sale });
  }
}
