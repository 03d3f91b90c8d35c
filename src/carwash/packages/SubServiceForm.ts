/*
 * Holds one sub-service while it is edited, with its taxes and prices. Loading keeps the stored
 * state as `before` and fills the form; `terms` gives the present state in the same shape, so the
 * two can be compared. The prices share one `taxed` object and are reckoned again when it changes.
 * Saving adds a new sub-service through an attempt, or merges the changes into what is stored at
 * that moment. Removing a stored tax or price deletes it at once, without waiting for the save.
 */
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
import { Attempt } from '../../core/Attempt';
import { change } from '../../core/change';
import { everyPage } from '../../core/everyPage';
import { Form } from '../../core/Form';
import { RecordGone, reportFailure } from '../../core/failure';
import { Load } from '../../core/Load';
import { isAlike, merged, settled } from '../../core/merged';
import { router } from '../../core/router';
import { amountText, textOf } from '../../core/shown';
import { orStored } from '../../workshop/orStored';
import { PricePair } from '../../workshop/PricePair';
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
  prices?.length ? [prices.map(({ price }) => amountText(price)).join(' · ')] : [];

/** As the form holds it: whatever differs from that was changed here. */
const termsOf = ({ name, apply_iva, prices }: SubService, taxes: readonly SubServiceTax[]) => ({
  name,
  apply_iva: isSet(apply_iva) ? (1 as const) : (0 as const),
  tax_list: taxes.map((tax) => ({ ...tax, is_update: 0 })),
  prices: (prices ?? []).map((row) => ({
    ...row,
    price: decimal(row.price) || 0,
    sut_total: decimal(row.sut_total) || 0,
  })),
});

type Terms = Pick<SubService, 'name' | 'apply_iva' | 'prices'> & { tax_list: SubServiceTax[] };

/**
 * Compared as text, so the order of the taxes counts as well.
 */
const sameTaxes = (one: Terms, other: Terms): boolean =>
  JSON.stringify([one.apply_iva, one.tax_list]) === JSON.stringify([other.apply_iva, other.tax_list]);

/**
 * The prices in their order as one text: 100 and 50.5 give "100,50.5". One that can't be read
 * counts as 0.
 */
const amounts = ({ prices }: SubService): string => (prices ?? []).map(({ price }) => decimal(price) || 0).join();

const has = (rows: readonly Row[], id: unknown): boolean => rows.some((row) => whole(row.id) === whole(id));

/** One thing that is done in a package, with its taxes and its prices. */
export class SubServiceForm {
  readonly form: Form<{ name: string }>;
  /** Prices can't be reckoned before the stored taxes are there. */
  readonly stored: Load<SubServiceTax[]>;
  readonly taxes: Load<Choice[]>;
  readonly rates: Load<Rate[]>;
  /**
   * Handed to each `PricePair`, so its fields are changed and the object itself stays: with
   * another one in its place the pairs would go on reckoning with the old taxes.
   */
  readonly taxed: { apply_iva: 0 | 1; tax_list: SubServiceTax[] };
  prices: PriceRow[] = [];
  private keys = 0;
  /** As it is stored. */
  private before: Terms;
  /** The package below may show what is no longer stored. */
  private touched = false;
  /** What was sent of a stored one without an answer. */
  private doubt?: SubService = undefined;
  /** The form as it stood then. */
  private termsInDoubt: Partial<Terms> = {};
  /**
   * Not readonly: `add()` starts a fresh one after deleting what an earlier try had made.
   */
  private attempt = new Attempt();

  constructor(
    private item: SubService,
    private readonly company_id: number,
  ) {
    this.taxed = observable({ apply_iva: isSet(item.apply_iva) ? 1 : 0, tax_list: [] as SubServiceTax[] });
    // Asked for as a function, so prices that are added or removed later are taken into account.
    this.form = new Form({ name: item.name ?? '' }, () =>
      Object.fromEntries(this.prices.map(({ key, pair }) => [key, pair.wrong])),
    );
    this.taxes = new Load(async () => asList(await getTax(company_id)));
    this.rates = new Load(async () => asList(await getTaxRate(company_id)));
    this.before = termsOf(item, []);
    this.stored = new Load(async () => {
      const [stored, taxes] = this.isNew ? [item, []] : await this.read();
      // Before the return, so the form is filled by the time that `stored` has a value.
      this.begin(stored, taxes);
      return taxes;
    });
    makeAutoObservable<
      this,
      'item' | 'company_id' | 'keys' | 'before' | 'touched' | 'doubt' | 'termsInDoubt' | 'attempt'
    >(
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
        doubt: false,
        termsInDoubt: false,
        attempt: false,
      },
      { autoBind: true },
    );
  }

  start(): void {
    void this.taxes.start();
    void this.rates.start();
  }

  private get isNew(): boolean {
    return !(whole(this.item.id) > 0);
  }

  /** The list below may be an old one. */
  private async read(): Promise<[SubService, SubServiceTax[]]> {
    // The taxes don't come with the sub-service, so both are fetched, side by side.
    const [stored, taxes] = await Promise.all([this.find(this.item), getServiceItemTax(this.item.id)]);
    if (!stored) throw new RecordGone();
    return [stored, asList<SubServiceTax>(taxes)];
  }

  private begin(item: SubService, taxes: SubServiceTax[]): void {
    this.item = item;
    this.before = termsOf(item, taxes);
    this.form.load({ name: textOf(item.name) });
    // Taxes go in before the prices are made, because each pair is built on `taxed`.
    this.taxed.apply_iva = this.before.apply_iva as 0 | 1;
    this.taxed.tax_list = taxes;
    this.prices = (item.prices ?? []).map((price) => this.rowOf(price));
  }

  private rowOf(price: SubServicePrice): PriceRow {
    // Counted rather than taken from the id: new prices all have id 0, and a removed one's key
    // isn't used again.
    this.keys += 1;
    const pair = new PricePair(this.taxed, decimal(price.sut_total) || 0, decimal(price.price) || 0);
    return { key: `price${this.keys}`, price, pair };
  }

  private get terms(): Terms {
    const { taxed, prices, form } = this;
    return {
      name: form.values.name,
      apply_iva: taxed.apply_iva,
      tax_list: taxed.tax_list.map((tax) => ({ ...tax, is_update: 0 })),
      prices: prices.map(({ price, pair }) => ({ ...price, price: pair.gross || 0, sut_total: pair.net || 0 })),
    };
  }

  /**
   * Compares JSON, so `terms` and `termsOf` must name their fields in the same order and both set
   * `is_update` to 0; otherwise an untouched form would count as changed.
   */
  private get isChanged(): boolean {
    return JSON.stringify(this.terms) !== JSON.stringify(this.before);
  }

  private reckon(): void {
    for (const { pair } of this.prices) pair.reckon();
  }

  toggleTaxes(): void {
    // The list of taxes stays when they are switched off, so switching them on again brings back
    // the same ones.
    this.taxed.apply_iva = this.taxed.apply_iva ? 0 : 1;
    this.reckon();
  }

  addTax(tax: Choice, rate: Rate): void {
    const { id: tax_id, name: tax_name } = tax;
    const { id: tax_rate_id, name: tax_rate_name, percent } = rate;
    // Id 0 marks a tax that isn't stored: `erase()` then sends nothing, and `undo()` knows by it
    // what a try has added.
    this.taxed.tax_list.push({ id: 0, is_update: 0, tax_name, tax_rate_name, percent, tax_id, tax_rate_id });
    this.reckon();
  }

  async removeTax(position: number): Promise<void> {
    // The row is taken before the wait, as positions may have shifted by the time the deletion is
    // done.
    const tax = this.taxed.tax_list[position];
    const left = async () => asList<Row>(await getServiceItemTax(this.item.id));
    if (await this.erase('Eliminando impuesto', tax.id, deleteServiceItemTax, left)) this.dropTax(tax);
  }

  private dropTax(tax: SubServiceTax): void {
    // Compared as objects, since several new taxes may share the id 0. `before` keeps the removed
    // one, so a stored tax that is gone still counts as a change and the prices reckoned without
    // it get saved.
    this.taxed.tax_list = this.taxed.tax_list.filter((row) => row !== tax);
    this.reckon();
  }

  addPrice(): void {
    const { apply_iva: is_apply_iva } = this.taxed;
    this.prices.push(this.rowOf({ cost: 0, id: 0, is_apply_iva, price: 0, sut_total: 0 }));
  }

  async removePrice(row: PriceRow): Promise<void> {
    // If the whole sub-service is gone, none of its prices are left either, and the deletion
    // counts as done.
    const left = async () => (await this.find(this.item))?.prices ?? [];
    if (await this.erase('Eliminando precio', row.price.id, deleteServiceItemPrice, left)) this.dropPrice(row);
  }

  private dropPrice(row: PriceRow): void {
    this.prices = this.prices.filter((other) => other !== row);
    // Taken out of `before` too, so a deleted price isn't an unsaved change: with 4 and 7 stored,
    // removing 7 leaves 4 on both sides. `!id` keeps rows without a number, which the id can't
    // tell apart.
    this.before = { ...this.before, prices: this.before.prices.filter(({ id }) => !id || id !== row.price.id) };
  }

  /** Deletes a stored row at the back end; one that an earlier try has deleted is gone as well. */
  private async erase(wait: string, id: number, remove: (id: number) => Promise<unknown>, left: () => Promise<Row[]>) {
    // A row that was never stored needs no request; the caller just drops it.
    if (!(whole(id) > 0)) return true;
    // Set before sending: without an answer the row may be gone all the same, and the package
    // below has to load again.
    this.touched = true;
    const isGone = async () => !has(await left(), id);
    // An answer that isn't set is no proof of failure: the rows are read again, and the result is
    // false just when the id is still among them.
    const send = () => orStored(async () => isSet(await remove(id)) || (await isGone()), isGone);
    const gone = await change({ wait, send });
    if (gone === false) reportFailure(undefined);
    return !!gone;
  }

  async back(): Promise<void> {
    const record = this.touched ? { refresh: 1 as const } : undefined;
    // Before the stored state has loaded there is nothing to compare with, so no change is looked
    // for.
    if (this.stored.value && this.isChanged) return this.form.leave(record);
    if (!this.form.locked) router.back(record);
  }

  async save(): Promise<void> {
    const { form } = this;
    // An empty list of taxes is truthy and passes; what stops here is a load that hasn't brought a
    // value.
    if (form.locked || !this.stored.value || !form.passes()) return;
    this.touched = true;
    const send = () => (this.isNew ? this.add({ ...this.item, ...this.terms }) : this.update());
    if (await form.save<unknown>({ title: 'Guardando servicio', send })) router.back({ refresh: 1 });
  }

  private add(wanted: SubService): Promise<number> {
    return this.attempt.save(
      0,
      () => this.alike(wanted),
      async (made) => {
        // `made` is the number of one that is already there. It is deleted and the adding begins
        // anew, as prices and taxes sent with id 0 would be added to those it has.
        if (made) {
          // Sent once more, its prices and taxes would stand there twice.
          refuseReport(await deleteServiceItem(made));
          this.attempt = new Attempt();
          return this.add(wanted);
        }
        const id = whole(await addOrUpdateService(wanted));
        if (!(id > 0)) throw new UnexpectedAnswer('id expected');
        return id;
      },
    );
  }

  /** Prices hold their taxes: whoever changes those has the say about all of them. */
  private async update(): Promise<true> {
    const { terms } = this;
    // Goes before `read()`, so that what is merged below no longer holds the leftovers of the last
    // try.
    if (this.doubt) await this.undo(this.doubt);
    const [stored, taxes] = await this.read();
    const now = termsOf(stored, taxes);
    const before = settled(this.before, this.termsInDoubt, now) as Terms;
    this.before = before;
    // True if the taxes were changed here or, since they were loaded, at the back end. Then taxes
    // and prices are merged as one group; if just the name was changed, each price is tied to its
    // own `sut_total` and nothing more.
    const taxed = !sameTaxes(before, terms) || !sameTaxes(before, now);
    const together = taxed ? [['apply_iva', 'tax_list', 'prices']] : [['price', 'sut_total']];
    // Both are noted before sending: if no answer comes, the next `update()` needs them to know
    // what may have been stored.
    this.termsInDoubt = terms;
    this.doubt = { ...stored, ...merged<Terms>(before, terms, now, { together }) };
    return refuseReport(await addOrUpdateService(this.doubt));
  }

  /** What a try without an answer has added would stand there twice, and its taxes would count twice. */
  private async undo(doubt: SubService): Promise<void> {
    const [{ prices }, taxes] = await this.read();
    const isNew = ({ id }: Row) => !(whole(id) > 0);
    const added = (doubt.tax_list ?? []).filter(isNew);
    for (const { id, tax_id, tax_rate_id } of taxes) {
      // The new number of an added tax is unknown, so it is found by tax and rate. Say 5 was sent
      // along with a new one for tax 2 at rate 3, and now 5 and 9 are stored, 9 with that tax and
      // rate: 9 is deleted, and 5 stays because it was sent with its number.
      const made = added.some((tax) => tax.tax_id === tax_id && tax.tax_rate_id === tax_rate_id);
      if (made && !has(doubt.tax_list ?? [], id)) refuseReport(await deleteServiceItemTax(id));
    }
    const priced = doubt.prices.filter(isNew);
    for (const { id, price } of prices ?? []) {
      // Prices have nothing but their amount to go by: if a new one of 150 was sent and 31 now
      // stands there with 150, 31 is deleted unless it was sent under that number.
      const made = priced.some((row) => decimal(row.price) === decimal(price));
      if (made && !has(doubt.prices, id)) refuseReport(await deleteServiceItemPrice(id));
    }
    // Comes last: if a deletion throws, the doubt remains and the next save goes through this
    // again.
    this.doubt = undefined;
  }

  /**
   * Looks through all pages of the package. Undefined means that it is gone, which `read()` turns
   * into `RecordGone`.
   */
  private async find(item: SubService): Promise<SubService | undefined> {
    const all = await everyPage(subServicesOf(this.company_id, item.service_id), ITEM_PER_PAGE);
    return all.find(({ id }) => whole(id) === whole(item.id));
  }

  /** Those that a new one could be: it has no number yet. */
  private async alike(item: SubService): Promise<number[]> {
    const all = await everyPage(subServicesOf(this.company_id, item.service_id), ITEM_PER_PAGE);
    // Name and amounts have to agree, the amounts in the same order; taxes aren't compared.
    return all
      .filter((other) => isAlike(item.name, other.name) && amounts(other) === amounts(item))
      .map(({ id }) => id);
  }
}
