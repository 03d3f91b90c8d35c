import { makeAutoObservable, observable, observableShallow } from 'mobx';
import { asList, decimal, isSet, refuseReport, UnexpectedAnswer, whole } from '../../api/answers';
import type { Value } from '../../api/pos';
import type { Choice } from '../../api/reference';
import {
  addOrUpdateService,
  deleteServiceItem,
  deleteServiceItemPrice,
  deleteServiceItemTax,
  getServiceItemTax,
} from '../../api/workshop/packages';
import type { SubService, SubServicePrice, SubServiceTax } from '../../api/workshop/records';
import { ITEM_PER_PAGE } from '../../api/workshop/request';
import { getTax, getTaxRate } from '../../api/workshop/work';
import { change } from '../../core/change';
import { everyPage } from '../../core/everyPage';
import { Form } from '../../core/Form';
import { reportFailure } from '../../core/failure';
import { Load } from '../../core/Load';
import { router } from '../../core/router';
import { PricePair } from '../../workshop/PricePair';
import { priceText } from '../../workshop/prices';
import { subServicesOf } from './menu';

type Rate = Choice & { percent: Value };
type Row = { id: number };

interface PriceRow {
  /** Also the name of its place in the form. */
  key: string;
  price: SubServicePrice;
  pair: PricePair;
}

/** What the menu says below a sub-service. */
export const priceNote = ({ prices }: SubService): string[] =>
  prices?.length ? [prices.map(({ price }) => priceText(price)).join(' · ')] : [];

const amounts = ({ prices }: SubService): string => (prices ?? []).map(({ price }) => decimal(price) || 0).join();

const has = (rows: readonly Row[], id: unknown): boolean => rows.some((row) => whole(row.id) === whole(id));

/** One thing that is done in a package, with its taxes and its prices. */
export class SubServiceForm {
  readonly form: Form<{ name: string }>;
  /** Prices can't be reckoned before the stored taxes are there. */
  readonly stored: Load<SubServiceTax[]>;
  readonly taxes: Load<Choice[]>;
  readonly rates: Load<Rate[]>;
  readonly taxed: { apply_iva: 0 | 1; tax_list: SubServiceTax[] };
  prices: PriceRow[] = [];
  private keys = 0;
  /** As it was when nothing had been changed yet. */
  private before = '';
  /** The package below may show what is no longer stored. */
  private touched = false;
  /** What was sent without an answer. */
  private lost?: SubService = undefined;

  constructor(
    private readonly item: SubService,
    private readonly company_id: number,
  ) {
    this.taxed = observable({ apply_iva: isSet(item.apply_iva) ? 1 : 0, tax_list: [] as SubServiceTax[] });
    this.form = new Form({ name: item.name ?? '' }, () =>
      Object.fromEntries(this.prices.map(({ key, pair }) => [key, pair.wrong])),
    );
    this.taxes = new Load(async () => asList(await getTax(company_id)));
    this.rates = new Load(async () => asList(await getTaxRate(company_id)));
    this.stored = new Load(async () => {
      const taxes = whole(item.id) > 0 ? asList<SubServiceTax>(await getServiceItemTax(item.id)) : [];
      this.begin(taxes);
      return taxes;
    });
    makeAutoObservable<this, 'item' | 'company_id' | 'keys' | 'before' | 'touched' | 'lost'>(
      this,
      {
        form: false,
        stored: false,
        taxes: false,
        rates: false,
        taxed: false,
        prices: observableShallow,
        item: false,
        company_id: false,
        keys: false,
        before: false,
        touched: false,
        lost: false,
      },
      { autoBind: true },
    );
  }

  start(): void {
    void this.taxes.start();
    void this.rates.start();
  }

  private begin(taxes: SubServiceTax[]): void {
    this.taxed.tax_list = taxes;
    this.prices = (this.item.prices ?? []).map((price) => this.rowOf(price));
    this.before = this.state;
  }

  private rowOf(price: SubServicePrice): PriceRow {
    this.keys += 1;
    const pair = new PricePair(this.taxed, decimal(price.sut_total) || 0, decimal(price.price) || 0);
    return { key: `price${this.keys}`, price, pair };
  }

  /** As it goes out. */
  private get wanted(): SubService {
    const { item, taxed, prices, form } = this;
    return {
      ...item,
      tax_list: taxed.tax_list.map((tax) => ({ ...tax, is_update: 0 })),
      prices: prices.map(({ price, pair }) => ({ ...price, price: pair.gross || 0, sut_total: pair.net || 0 })),
      apply_iva: taxed.apply_iva,
      name: form.values.name,
    };
  }

  private get state(): string {
    return JSON.stringify(this.wanted);
  }

  private reckon(): void {
    for (const { pair } of this.prices) pair.reckon();
  }

  toggleTaxes(): void {
    this.taxed.apply_iva = this.taxed.apply_iva ? 0 : 1;
    this.reckon();
  }

  addTax(tax: Choice, rate: Rate): void {
    const { id: tax_id, name: tax_name } = tax;
    const { id: tax_rate_id, name: tax_rate_name, percent } = rate;
    this.taxed.tax_list.push({ id: 0, is_update: 0, tax_name, tax_rate_name, percent, tax_id, tax_rate_id });
    this.reckon();
  }

  async removeTax(position: number): Promise<void> {
    const tax = this.taxed.tax_list[position];
    const left = async () => asList<Row>(await getServiceItemTax(this.item.id));
    if (await this.erase('Eliminando impuesto', tax.id, deleteServiceItemTax, left)) this.dropTax(tax);
  }

  private dropTax(tax: SubServiceTax): void {
    this.taxed.tax_list = this.taxed.tax_list.filter((row) => row !== tax);
    this.reckon();
  }

  addPrice(): void {
    const { apply_iva: is_apply_iva } = this.taxed;
    this.prices.push(this.rowOf({ cost: 0, id: 0, is_apply_iva, price: 0, sut_total: 0 }));
  }

  async removePrice(row: PriceRow): Promise<void> {
    const left = async () => (await this.find(this.item))?.prices ?? [];
    if (await this.erase('Eliminando precio', row.price.id, deleteServiceItemPrice, left)) this.dropPrice(row);
  }

  private dropPrice(row: PriceRow): void {
    const unchanged = this.state === this.before;
    this.prices = this.prices.filter((other) => other !== row);
    if (unchanged) this.before = this.state;
  }

  /** Deletes a stored row at the back end; one that an earlier try has deleted is gone as well. */
  private async erase(wait: string, id: number, remove: (id: number) => Promise<unknown>, left: () => Promise<Row[]>) {
    if (!(whole(id) > 0)) return true;
    this.touched = true;
    const send = async () => isSet(await remove(id)) || !has(await left(), id);
    const gone = await change({ wait, send });
    if (gone === false) reportFailure(undefined);
    return !!gone;
  }

  async back(): Promise<void> {
    const record = this.touched ? { refresh: 1 as const } : undefined;
    if (this.stored.value && this.state !== this.before) return this.form.leave(record);
    if (!this.form.locked) router.back(record);
  }

  async save(): Promise<void> {
    const { form, wanted } = this;
    if (form.locked || !this.stored.value || !form.passes()) return;
    this.touched = true;
    if (await form.save({ title: 'Guardando servicio', send: () => this.store(wanted) })) router.back({ refresh: 1 });
  }

  private async store(wanted: SubService): Promise<true> {
    if (this.lost) await this.undo(this.lost);
    this.lost = wanted;
    const answer = await addOrUpdateService(wanted);
    if (whole(wanted.id) > 0) return refuseReport(answer);
    if (!(whole(answer) > 0)) throw new UnexpectedAnswer('id expected');
    return true;
  }

  /** What a try without an answer has added would stand there twice, and its taxes would count twice. */
  private async undo(lost: SubService): Promise<void> {
    const made = await this.find(lost);
    if (!made) return;
    if (!(whole(lost.id) > 0)) return void (await deleteServiceItem(made.id));
    const taxes = asList<SubServiceTax>(await getServiceItemTax(lost.id));
    for (const { id } of taxes) if (!has(lost.tax_list ?? [], id)) await deleteServiceItemTax(id);
    for (const { id } of made.prices ?? []) if (!has(lost.prices, id)) await deleteServiceItemPrice(id);
  }

  /** As it is stored; a new one is known by its name and prices. */
  private async find(item: SubService): Promise<SubService | undefined> {
    const all = await everyPage(subServicesOf(this.company_id, item.service_id), ITEM_PER_PAGE);
    if (whole(item.id) > 0) return all.find(({ id }) => whole(id) === whole(item.id));
    return all.reverse().find((other) => other.name === item.name && amounts(other) === amounts(item));
  }
}
