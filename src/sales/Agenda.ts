import { makeAutoObservable, observableRef } from 'mobx';
import { asRecord, isSet, whole } from '../api/answers';
import { type CollectionList, collectionListIndex, getCollectionList } from '../api/collection';
import type { Currency, Printer } from '../api/pos';
import type { SaleRow } from '../api/sales';
import type { StaffUser } from '../api/user';
import { getDate } from '../core/dates';
import { Load } from '../core/Load';
import { type Params, router } from '../core/router';
import { storedCompanies } from '../core/session';
import { CreditPayment } from './CreditPayment';
import { ALL_CURRENCIES } from './SalesHistory';

export const OPTIONS = [{ name: 'Todos' }, { name: 'Pendientes' }, { name: 'Abonados' }];

interface Filter {
  search: string;
  /** Position in `OPTIONS`. */
  option: number;
  /** Null for all of them. */
  seller: StaffUser | null;
  /** 0 for all of them. */
  currency_id: number;
}

const NO_FILTER: Filter = { search: '', option: 0, seller: null, currency_id: 0 };

/** What is shown, with the day and company that it was asked for. */
interface Shown extends CollectionList {
  company_index: number;
  date: string;
}

/** The credit sales to be collected, day by day. */
export class Agenda {
  company_index = 0;
  date = getDate();
  filter = NO_FILTER;
  /** What the search panel shows; it counts from "Buscar" on. */
  draft = NO_FILTER;
  searching = false;
  choosingSeller = false;
  /** Days with something to collect, as far as they are known. */
  marks: Record<string, readonly SaleRow[]> = {};
  readonly days: Load<Shown>;
  readonly payment = new CreditPayment(() => void this.days.start());
  /** Of the first company, for the whole visit; undefined until it is known. */
  private printer: Printer | null | undefined = undefined;

  constructor() {
    this.days = new Load(async () => {
      const shown = await this.load();
      this.mark(shown.items);
      return shown;
    });
    makeAutoObservable<this, 'printer'>(
      this,
      {
        days: false,
        payment: false,
        printer: false,
        marks: observableRef,
        filter: observableRef,
        draft: observableRef,
      },
      { autoBind: true },
    );
  }

  private async load(): Promise<Shown> {
    const { company_index, date, filter } = this;
    const company_id = this.company.id;
    if (this.printer === undefined) {
      const first = asRecord<CollectionList & { printer: Printer | 0 }>(
        await collectionListIndex(company_id, date),
        'items',
        'currencies',
      );
      this.printer = first.printer || null;
      return { ...first, company_index, date };
    }
    const { search, option, seller, currency_id } = filter;
    const answer = await getCollectionList({
      company_id,
      search,
      option,
      seller_id: seller?.id ?? 0,
      currency_id,
      date,
    });
    return { ...asRecord<CollectionList>(answer, 'items', 'currencies'), company_index, date };
  }

  private mark(items: Record<string, readonly SaleRow[]>): void {
    this.marks = { ...this.marks, ...items };
  }

  get company() {
    return storedCompanies()[this.company_index];
  }

  get currencies(): Currency[] {
    return [ALL_CURRENCIES, ...(this.days.value?.currencies ?? [])];
  }

  /** The days in their order, each with its sales. */
  get list(): { day: string; sales: SaleRow[] }[] {
    return Object.entries(this.days.value?.items ?? {})
      .map(([day, sales]) => ({ day, sales }))
      .sort((a, b) => a.day.localeCompare(b.day));
  }

  /** The list belongs to another day, company or search than what is chosen: the new one is on its way. */
  private reload(): void {
    this.days.value = null;
    void this.days.start();
  }

  selectDay(date: string): void {
    this.date = date;
    this.reload();
  }

  selectCompany(company_index: number): void {
    this.company_index = company_index;
    this.forgetFilter();
    this.reload();
  }

  private forgetFilter(): void {
    this.marks = {};
    this.filter = NO_FILTER;
    this.draft = NO_FILTER;
  }

  showSearch(): void {
    this.searching = true;
  }

  hideSearch(): void {
    this.searching = false;
  }

  edit(change: Partial<Filter>): void {
    this.draft = { ...this.draft, ...change };
  }

  search(): void {
    this.searching = false;
    this.filter = this.draft;
    this.marks = {};
    this.reload();
  }

  showSellers(): void {
    this.choosingSeller = true;
  }

  hideSellers(): void {
    this.choosingSeller = false;
  }

  selectSeller(seller: StaffUser | null): void {
    this.edit({ seller });
    this.hideSellers();
  }

  /** The customer's account was open: whatever was changed there shows here. */
  returned({ refresh }: Params): void {
    if (!isSet(refresh)) return;
    this.forgetFilter();
    this.reload();
  }

  show(sale: SaleRow): void {
    router.open('salesDetail', { sale, offline: false, proform: false });
  }

  showCustomer(sale: SaleRow): void {
    router.open('customerDetail', { customer_id: whole(sale.client_id), company: this.company });
  }

  showPayments(sale: SaleRow): void {
    router.open('salesCredit', { sale });
  }

  pay(sale: SaleRow): void {
    const { value } = this.days;
    if (value) void this.payment.start(sale, this.company, value, this.printer ?? null);
  }
}
