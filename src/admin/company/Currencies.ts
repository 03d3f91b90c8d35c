import { makeAutoObservable, observableRef } from 'mobx';
import { asList, decimal, whole } from '../../api/answers';
import {
  addCurrency,
  type CompanyCurrency,
  type CurrencyChange,
  deleteCurrency,
  getCompanyCurrency,
  getCurrencies,
  selectCurrency,
  updateCurrency,
} from '../../api/currency';
import { askAndChange, change, deletion, showChange } from '../../core/change';
import { Form } from '../../core/Form';
import { Load } from '../../core/Load';
import { isBase } from '../../core/money';
import { PagedList } from '../../core/PagedList';
import { Queue } from '../../core/Queue';
import { storedCompanies } from '../../core/session';
import { shortAmount } from '../../core/shown';
import { amountIn } from '../../core/typed';
import { toast } from '../../platform/dialogs';

export type WorldCurrency = Awaited<ReturnType<typeof getCurrencies>>[number];

/** The whole stored rate, without the zeros that say nothing: two decimals would make 0.02 of 0.0185. */
const fullRate = ({ exchange_rate_inverse }: CompanyCurrency): string =>
  String(exchange_rate_inverse ?? '').replace(/\.0+$|(\.\d*?[1-9])0+$/, '$1');

export const shownRate = (currency: CompanyCurrency): string =>
  decimal(currency.exchange_rate_inverse) < 1 ? fullRate(currency) : shortAmount(currency.exchange_rate_inverse);

/** In which currencies a company sells, and at what rates. */
export class Currencies {
  readonly list = new PagedList<CompanyCurrency, { company_index: number }>({
    filter: { company_index: 0 },
    load: async (_search, _page, { company_index }) =>
      asList<CompanyCurrency>(await getCompanyCurrency(storedCompanies()[company_index].id)),
  });
  readonly catalogue = new Load(async () => asList<WorldCurrency>(await getCurrencies()));
  readonly rate = new Form({ exchange_rate: '' }, ({ exchange_rate }) => ({
    exchange_rate:
      this.currency && isBase(this.currency)
        ? amountIn(exchange_rate) !== 1 && 'Los demás tipos de cambio se dan en esta moneda: el suyo es 1'
        : !(amountIn(exchange_rate) > 0),
  }));
  picking = false;
  /** Whose rate is being changed. */
  currency: CompanyCurrency | null = null;
  /** Each change answers with the whole list: the last one must know of all. */
  private readonly changes = new Queue();

  constructor() {
    makeAutoObservable<this, 'changes'>(
      this,
      { list: false, catalogue: false, rate: false, currency: observableRef, changes: false },
      { autoBind: true },
    );
  }

  private get company_id(): number {
    return storedCompanies()[this.list.filter.company_index].id;
  }

  /** The refreshed list, or a number below 0 where the back end did not take the change. */
  private take(answer: CurrencyChange | undefined, success: string, failure: string): void {
    if (answer === undefined) return;
    if (Array.isArray(answer)) {
      this.list.replace(answer);
      toast.success(success);
    } else toast.danger(failure, 'Intente nuevamente');
  }

  /** The switch itself turns with the answer. */
  async selectCurrency({ id }: CompanyCurrency, on: boolean): Promise<void> {
    const answer = await change({
      wait: 'Seleccionando moneda',
      send: () => this.changes.add(() => selectCurrency(this.company_id, id, on ? 1 : 0)),
    });
    // Without an answer it may have turned all the same.
    if (answer === undefined) void this.list.start();
    this.take(answer, '¡Moneda seleccionada correctamente!', '¡Error al seleccionar la moneda!');
  }

  /** Without the company's own list nobody knows what it has already. */
  showPicker(): void {
    if (!this.list.rows || this.list.changing) return;
    this.picking = true;
    if (!this.catalogue.value) void this.catalogue.start();
  }

  hidePicker(): void {
    this.picking = false;
  }

  async addCurrency({ id, code_iso }: WorldCurrency): Promise<void> {
    this.hidePicker();
    if (this.list.changing) return;
    if (this.list.rows?.some((row) => whole(row.id) === whole(id))) {
      toast.success('¡Ya esta moneda ha sido seleccionada!');
      return;
    }
    const answer = await change({
      wait: 'Seleccionando moneda',
      send: () => this.changes.add(() => this.sendCurrency(id, code_iso)),
    });
    this.take(answer, '¡Moneda agregada correctamente!', '¡Error al seleccionar la moneda!');
  }

  /** Without a clear yes the company's list tells: this try, an earlier one or somebody else may have added it. */
  private async sendCurrency(id: number, code_iso: string): Promise<CurrencyChange> {
    const { company_id } = this;
    const sent = addCurrency(company_id, id, code_iso);
    if (Array.isArray(await sent.catch(() => undefined))) return sent;
    const rows = await getCompanyCurrency(company_id).catch(() => undefined);
    return Array.isArray(rows) && rows.some((row) => whole(row.id) === whole(id)) ? rows : sent;
  }

  edit(currency: CompanyCurrency): void {
    this.rate.fill({ exchange_rate: isBase(currency) ? '1' : fullRate(currency) });
    this.rate.unlock();
    this.currency = currency;
  }

  hideEditCurrency(): void {
    this.currency = null;
    // A try without an answer may have changed the rate.
    if (this.rate.inDoubt) void this.list.start();
  }

  /** The dialog stays until the rate is saved: a lost connection takes nothing typed with it. */
  async updateCurrency(): Promise<void> {
    const { currency, rate } = this;
    if (!currency || this.list.changing || rate.locked || !rate.passes()) return;
    const saved = await rate.save({
      title: 'Guardando tipo de cambio',
      send: () => this.changes.add(() => updateCurrency(this.company_id, currency.id, rate.values.exchange_rate)),
      saved: Array.isArray,
      refused: () => toast.danger('¡Error al actualizar la moneda!', 'Intente nuevamente'),
    });
    if (saved === undefined) return;
    this.hideEditCurrency();
    this.take(saved, '¡Moneda actualizada correctamente!', '');
  }

  async deleteCurrency(currency: CompanyCurrency): Promise<void> {
    const answer = await askAndChange(
      {
        title: '¿Está seguro de eliminar la moneda?',
        message: 'Si la elimina no podrá ser utilizada para facturar',
      },
      {
        wait: 'Eliminando moneda',
        send: () =>
          this.changes.add(() => deletion(this.list, currency, () => deleteCurrency(this.company_id, currency.id))),
      },
    );
    showChange(this.list, answer, answer?.currencies, {
      done: '¡Moneda eliminada con éxito!',
      refused: '¡Error al eliminar la moneda!',
    });
  }
}
