import { makeAutoObservable } from 'mobx';
import { asList, asRecord, isSet, whole } from '../api/answers';
import { type CollectionList, collectionListIndex, getCollectionList } from '../api/collection';
import type { Currency, Printer } from '../api/pos';
import { getPrintersPos } from '../api/printer';
import type { SaleRow } from '../api/salesHistory';
import type { StaffUser } from '../api/user';
import { type DayRow, dayRows } from '../core/calendar';
import { change } from '../core/change';
import { dayAt } from '../core/period';
import { router } from '../core/router';
import { type AnyQuestion, SearchedList } from '../core/SearchedList';
import type { SceneReturns } from '../core/scenes';
import { storedCompanies } from '../core/session';
import { CreditPayment } from './CreditPayment';
import { ALL_CURRENCIES } from './SalesHistory';

export const OPTIONS = [{ name: 'Todos' }, { name: 'Pendientes' }, { name: 'Abonados' }];

interface Filter extends AnyQuestion {
  /** The chosen day. */
  date: string;
  /** Position in `OPTIONS`. */
  option: number;
  /** Null for all of them. */
  seller: StaffUser | null;
  /** 0 for all of them. */
  currency_id: number;
}

const NO_FILTER = { search: '', option: 0, seller: null, currency_id: 0 };

const isFiltered = ({ search, option, seller, currency_id }: Filter): boolean =>
  !!(search || option || seller || currency_id);

/** One sale to be collected on a day, or none. */
export type Due = DayRow<SaleRow>;

interface Answer extends CollectionList {
  days: Due[];
}

function read(answer: CollectionList): Answer {
  const list = asRecord<CollectionList>(answer, 'items', 'currencies');
  return { ...list, days: dayRows(Object.keys(list.items).sort(), (day) => asList<SaleRow>(list.items[day] ?? [])) };
}

/** The credit sales to be collected, day by day. */
export class Agenda {
  readonly searched: SearchedList<Due, Filter, Answer>;
  readonly payment = new CreditPayment(() => void this.searched.list.start());
  choosingSeller = false;
  /** Of the first company, for the whole visit; undefined until it is known. */
  private printer: Printer | null | undefined = undefined;

  constructor() {
    this.searched = new SearchedList({
      filter: { company_index: 0, date: dayAt(), ...NO_FILTER } as Filter,
      lastDay: 'date',
      ask: (filter) => this.ask(filter),
      rowsOf: ({ days }) => days,
    });
    makeAutoObservable<this, 'printer'>(this, { searched: false, payment: false, printer: false }, { autoBind: true });
  }

  /** The printer comes with the first answer of all. That knows no filter but the day, and may be a long one. */
  private async ask(filter: Filter): Promise<Answer> {
    const { company_index, seller, ...rest } = filter;
    const company_id = storedCompanies()[company_index].id;
    if (this.printer === undefined && !isFiltered(filter)) {
      const first = await collectionListIndex(company_id, filter.date);
      const answer = read(first);
      this.printer = first.printer || null;
      return answer;
    }
    return read(await getCollectionList({ ...rest, company_id, seller_id: seller?.id ?? 0 }));
  }

  /** What is overdue stands above the chosen day. A search begins with what it has found, whatever its day. */
  get start(): { day: string; row: number } {
    const { rows, filter } = this.searched.list;
    const { date, search } = filter;
    const row = (rows ?? []).findIndex(({ day, item }) => (search.trim() ? item : day >= date));
    return { day: date, row: Math.max(0, row) };
  }

  get currencies(): Currency[] {
    return [ALL_CURRENCIES, ...(this.searched.answer?.currencies ?? [])];
  }

  selectDay(date: string): void {
    void this.searched.choose({ date });
  }

  selectCompany(company_index: number): void {
    void this.searched.choose({ company_index, ...NO_FILTER });
  }

  showSellers(): void {
    this.choosingSeller = true;
  }

  hideSellers(): void {
    this.choosingSeller = false;
  }

  selectSeller(seller: StaffUser | null): void {
    this.searched.set({ seller });
    this.hideSellers();
  }

  /** The customer's account was open: whatever was changed there shows here, in place if the same is asked for. */
  returned({ refresh }: SceneReturns['collectionList']): void {
    if (!isSet(refresh)) return;
    const { list, set, choose } = this.searched;
    if (isFiltered(list.chosen)) void choose(NO_FILTER);
    else {
      set(NO_FILTER);
      void list.start();
    }
  }

  show(sale: SaleRow): void {
    router.open('salesDetail', { sale, offline: false, proform: false });
  }

  showCustomer(sale: SaleRow): void {
    router.open('customerDetail', { customer_id: whole(sale.client_id), company: this.searched.company });
  }

  showPayments(sale: SaleRow): void {
    router.open('salesCredit', { sale });
  }

  async pay(sale: SaleRow): Promise<void> {
    const { answer, company } = this.searched;
    if (!answer) return;
    // Where the first answer never came, something was searched for instead. A receipt can be printed later, too.
    if (this.printer === undefined) {
      const found = await change({ wait: 'Obteniendo caja', send: () => getPrintersPos(storedCompanies()[0].id) });
      if (!found) return;
      this.printer = found.printer ?? null;
    }
    await this.payment.start(sale, company, answer, this.printer);
  }
}
