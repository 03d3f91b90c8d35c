/*
 * Holds the state behind a searchable, paged list of sales and carries out what can be asked of a
 * row: opening other scenes, paying, voiding, e-mailing, sharing and printing. Changes of the
 * filter go through `searched`, which calls back into `ask` for each page; the first answer also
 * brings the printer that payments and printouts use later. After a sale is voided, the rows are
 * either replaced from the answer or loaded again, and `payment` is handed that same reload as a
 * callback.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { asList, asRecord, isSet, whole } from '../api/answers';
import type { Currency, Printer } from '../api/pos';
import { sendByEmail } from '../api/saleDocument';
import { deleteSale, getSales, type SaleRow, type SalesPage, salesIndex } from '../api/salesHistory';
import { currentSale } from '../checkout/currentSale';
import { askAndChange, change } from '../core/change';
import { reportFailure } from '../core/failure';
import { router } from '../core/router';
import { type Question, SearchedList } from '../core/SearchedList';
import type { SceneReturns } from '../core/scenes';
import { storedCompanies } from '../core/session';
import { textOf } from '../core/shown';
import { toast } from '../platform/dialogs';
import { printSale, shareSale } from '../printing/saleDocuments';
import { CreditPayment } from './CreditPayment';
import { isActive } from './saleState';

/** What the history can be limited to, in the order in which menus and the search panel name it. */
export const TYPES = [
  { name: 'Todas las Facturas', label: 'Todas las facturas', state: 'all' },
  { name: 'Ventas de Contado', label: 'Facturas de contado', state: 'cash' },
  { name: 'Ventas de Crédito', label: 'Facturas de crédito', state: 'credit' },
  { name: 'Créditos Pendientes', label: 'Facturas pendientes', state: 'pending' },
  { name: 'Facturas Anuladas', label: 'Facturas anuladas', state: 'deleted' },
];

/**
 * Shaped like a real currency so that it can head the choices in `currencies`. Its id has to stay
 * 0, because `ask` takes a `currency_id` of 0 as no limit and `selectCompany` falls back to it.
 */
export const ALL_CURRENCIES: Currency = {
  id: 0,
  name: 'Todas',
  symbol: '',
  code_iso: '',
  exchange_rate: 1,
  is_selected: 0,
};

export interface HistoryFilter extends Question {
  /** Position in `TYPES`. */
  option: number;
  /** 0 for all of them. */
  currency_id: number;
}

type VoidAnswer = Awaited<ReturnType<typeof deleteSale>>;
type Inputs = Pick<HistoryFilter, 'company_index' | 'option' | 'start_date' | 'end_date'>;

/**
 * Both requests in `ask` pass through here, so the list receives one shape whichever of them was
 * made.
 */
const pageOf = (answer: SalesPage): SalesPage => {
  const page = asRecord<SalesPage>(answer, 'currencies');
  return { ...page, sales: asList(page.sales) };
};

/** The registered sales of one company, and what can still be done with each. */
export class SalesHistory {
  readonly searched: SearchedList<SaleRow, HistoryFilter, SalesPage>;
  /**
   * `this.list` is read only when the callback runs, since field initialisers come before the
   * constructor body that assigns `searched`.
   */
  readonly payment = new CreditPayment(() => void this.list.start());
  /** The sale whose invoice is being e-mailed. */
  mailing: SaleRow | null = null;
  /** Of the company listed first, for the whole visit; undefined until it is known. */
  private printer: Printer | null | undefined = undefined;

  constructor({ company_index, option, start_date, end_date }: Inputs) {
    // An index without a stored company falls back to 0, and an unknown option to the last entry
    // of `TYPES`, so that the lookups by position in `ask` and `label` find an entry: with five
    // types, option 9 becomes 4.
    this.searched = new SearchedList({
      items: 50,
      filter: {
        company_index: storedCompanies()[whole(company_index)] ? whole(company_index) : 0,
        option: TYPES[whole(option)] ? whole(option) : TYPES.length - 1,
        search: '',
        start_date,
        end_date,
        currency_id: 0,
      },
      ask: (filter, page) => this.ask(filter, page),
      rowsOf: ({ sales }) => sales,
      keyOf: ({ sale_id }) => sale_id,
      onLastPage: () => toast.note('¡No hay mas ventas que mostrar!'),
    });
    // `searched` and `payment` are never reassigned, and `printer` is read only inside actions and
    // requests, so none of them is made observable here. `mailing` is tracked by reference, which
    // leaves the row itself as it is. `autoBind` lets methods be passed on bare, as the screen
    // does with `returned`.
    makeAutoObservable<this, 'printer'>(
      this,
      { searched: false, payment: false, mailing: observableRef, printer: false },
      { autoBind: true },
    );
  }

  get list() {
    return this.searched.list;
  }

  /** The printer comes with the first answer of all, which knows neither words nor a currency. */
  private async ask({ company_index, option, ...rest }: HistoryFilter, page: number): Promise<SalesPage> {
    const company_id = storedCompanies()[company_index].id;
    const { state } = TYPES[option];
    // Undefined means that no answer has arrived yet. If this request throws, it stays undefined
    // and the next call tries again. A filter that already has words or a currency takes a second
    // request below, because the first one could not apply them.
    if (this.printer === undefined) {
      const answer = await salesIndex(company_id, rest.start_date, rest.end_date, state);
      const first = pageOf(answer);
      // A missing printer becomes null, not undefined, or the branch would be entered again for
      // the next page.
      this.printer = answer.printer || null;
      if (!rest.search && !rest.currency_id) return first;
    }
    return pageOf(await getSales({ ...rest, company_id, state, page }));
  }

  get currencies(): Currency[] {
    return [ALL_CURRENCIES, ...(this.searched.answer?.currencies ?? [])];
  }

  /**
   * Taken from the filter in force and not from the panel's draft, so a type that is picked but
   * not yet applied leaves it unchanged.
   */
  get label(): string {
    return TYPES[this.list.filter.option].label;
  }

  /**
   * The first `choose` has to be awaited, as `currencies` is built from the latest answer. A
   * currency of 0 matches `ALL_CURRENCIES` and needs no second load; a currency of 2 that the new
   * company does not list is reset to 0.
   */
  async selectCompany(company_index: number): Promise<void> {
    if (!(await this.searched.choose({ company_index }))) return;
    const { currency_id } = this.list.filter;
    // The other company may not know the currency that was chosen.
    if (!this.currencies.some(({ id }) => whole(id) === whole(currency_id)))
      await this.searched.choose({ currency_id: 0 });
  }

  /** A refund was applied above this list: what only stands in the panel goes on waiting for "Buscar". */
  returned({ refresh }: SceneReturns['sales']): void {
    if (!isSet(refresh)) return;
    // `set` clears the words in the panel, while `list.choose` goes to the list directly and so
    // applies none of the panel's other pending choices.
    this.searched.set({ search: '' });
    void this.list.choose({ search: '' });
  }

  show(sale: SaleRow): void {
    router.open('salesDetail', { sale, offline: false, proform: false });
  }

  showPayments(sale: SaleRow): void {
    router.open('salesCredit', { sale });
  }

  refund(sale: SaleRow): void {
    router.open('salesRefund', { sale, company_index: this.list.filter.company_index });
  }

  pay(sale: SaleRow): void {
    // Does nothing before the list has an answer, which the payment needs; a printer that is still
    // unknown is passed as null.
    const { answer, company } = this.searched;
    if (answer) void this.payment.start(sale, company, answer, this.printer ?? null);
  }

  async void(sale: SaleRow): Promise<void> {
    const result = await askAndChange(
      {
        title: `¿Esta seguro de anular la factura No. ${textOf(sale.sale_invoice_number)}?`,
        message: 'Los productos de la factura a anular, serán integrados al inventario nuevamente!',
        action: 'Anular',
      },
      { wait: 'Anulando factura', send: () => this.sendVoid(sale) },
    );
    // Without a result, rows and toasts are left alone. A list limited to currency 2 can take the
    // returned rows of a sale in currency 2, but a list of all currencies (0) has to be loaded
    // again.
    if (!result) return;
    // The answer lists the sale's own currency alone.
    if (result.sales && this.list.filter.currency_id === whole(sale.currency_id)) this.list.show(result.sales);
    else void this.list.start();
    if (result.voided) toast.success('¡Factura anulada correctamente!');
    else toast.danger('¡Error al anular la factura!');
  }

  private async sendVoid(sale: SaleRow): Promise<{ voided: boolean; sales?: SaleRow[] }> {
    const { option, company_index: _company, ...filter } = this.list.filter;
    const { sale_id, company_id } = sale;
    const state = TYPES[option].state;
    let sales: SaleRow[] | undefined;
    let failure: unknown;
    try {
      const currency_id = whole(sale.currency_id);
      // `currency_id` stands after the spread so that the sale's own currency replaces the
      // filter's, even when that is 0.
      const body = { ...filter, sale_id, company_id, observations: '', state, page: 0, currency_id };
      const answer = asRecord<VoidAnswer>(await deleteSale(body), 'sales');
      sales = asList<SaleRow>(answer.sales);
      // A positive `last_id` settles it; anything else falls through to the check of the sale
      // itself.
      if (whole(answer.last_id) > 0) return { voided: true, sales };
    } catch (error) {
      // Kept instead of thrown, because the sale may turn out to be voided all the same.
      failure = error;
    }
    // This try or an earlier one may have voided it, and only the answer got lost: the sale itself tells.
    const now = await currentSale(sale).catch(() => undefined);
    // A sale that cannot be read counts as not voided. After a failed request, an inactive sale
    // gives `voided` without rows, so `void` reloads the list; otherwise the first error is thrown
    // on.
    const voided = now !== undefined && !isActive(now);
    if (failure && !voided) throw failure;
    return { voided, sales };
  }

  mail(sale: SaleRow | null): void {
    this.mailing = sale;
  }

  async send(email: string): Promise<void> {
    // The sale is held locally because `mailing` is cleared before sending, which closes the
    // dialog and makes a second call stop at the check.
    const sale = this.mailing;
    if (!sale) return;
    this.mailing = null;
    const answer = await change({
      wait: 'Enviando email',
      send: () => sendByEmail(sale.sale_id, email),
      failed: (error) => reportFailure(error, 'No se sabe si el correo se envió'),
    });
    if (answer === undefined) return;
    if (isSet(answer)) toast.success('¡Correo enviado con éxito!');
    else toast.danger('¡Error al enviar el correo!', 'Intentelo nuevamente');
  }

  async share({ sale_id }: SaleRow): Promise<void> {
    await change({ wait: 'Obteniendo información', send: () => shareSale({ id: sale_id, pay_type: 1 }) });
  }

  async print({ sale_id }: SaleRow): Promise<void> {
    const printout = await change({
      wait: 'Obteniendo información',
      send: () => printSale({ id: sale_id, pay_type: 1, is_order: 0 }, this.printer ?? null),
    });
    // A printout that is undefined or in another state passes without a toast.
    if (printout?.state === 'receipt') toast.success('¡Impresión realizada con éxito!');
    else if (printout?.state === 'failed') toast.danger('¡Error al imprimir!', printout.message);
  }
}
