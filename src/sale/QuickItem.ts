/*
 * Holds what is typed in the dialog for an item outside the catalogue and turns it into a line of
 * the cart. The tax lists are requested on construction, and nothing can be added until they have
 * come. Each setter stores its value, brings the other price along where needed and takes the mark
 * off its field. The line is derived from the fields, so the total shown and the line added come
 * from the same values. add() checks the fields, then adds and closes once.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asRecord } from '../api/answers';
import type { CabysItem, SaleLine, SelectedTax, Tax, TaxRate, Value } from '../api/pos';
import { getQuickProductInfo, type TaxLists } from '../api/product';
import { reportFailure } from '../core/failure';
import { getSelectedIvaPrice, removeTaxesList } from '../core/money';
import { amountIn, moneyIn, moneyOrZero } from '../core/typed';
import { type QuickItemValues, quickLine } from './lines';
import type { Sale } from './Sale';

type Field = 'name' | 'quantity' | 'price' | 'tax' | 'taxRate' | 'cabys';

interface Source {
  /** The taxes that the item may have. */
  load: () => Promise<TaxLists>;
  /** What the company sells, as its dialog calls it. */
  words: { title: string; name: string; price: string };
  /**
   * Whether add() refuses an item without a code.
   */
  needsCabys: boolean;
}

const atBackEnd = (company_id: number): Source => ({
  load: async () => asRecord<{ taxes: TaxLists }>(await getQuickProductInfo(company_id)).taxes,
  words: { title: 'Agregar Item', name: 'Nombre del ítem', price: 'Precio del ítem' },
  needsCabys: true,
});

/** Sells something that is not in the catalogue. */
export class QuickItem {
  readonly kind = 'quick';
  /** The lists of taxes are on their way. */
  loading = true;
  taxes: Tax[] = [];
  taxRates: TaxRate[] = [];
  /**
   * Positions in the two lists above; null means that nothing is chosen yet.
   */
  taxIndex: number | null = null;
  taxRateIndex: number | null = null;
  name = '';
  quantity: Value = 1;
  /** One unit without and with taxes, in the currency of the cart: one is typed, the other follows. */
  price: Value = '';
  ivaPrice: Value = '';
  appliesIva = false;
  observation = '';
  cabys: CabysItem | null = null;
  errors: Field[] = [];
  /**
   * Set by the first successful add() and not reset, so one instance sells one item.
   */
  private done = false;

  constructor(
    readonly sale: Sale,
    readonly close: () => void,
    readonly source: Source = atBackEnd(sale.company.id),
  ) {
    // Lists, code and errors are observed by reference: they are replaced whole, not changed in
    // place. Bound methods can be handed over as callbacks.
    makeAutoObservable<this, 'done'>(
      this,
      {
        kind: false,
        taxes: observableRef,
        taxRates: observableRef,
        cabys: observableRef,
        errors: observableRef,
        sale: false,
        close: false,
        source: false,
        done: false,
      },
      { autoBind: true },
    );
    void this.load();
  }

  private async load(): Promise<void> {
    try {
      const taxes = await this.source.load();
      // After an await the code is outside the action that began it, so the changes need one of
      // their own, which also shows them together.
      runInAction(() => {
        this.taxes = taxes.tax_list;
        this.taxRates = taxes.tax_rate_list;
        this.loading = false;
      });
    } catch (error) {
      // Loading stays true here, which keeps add() shut.
      reportFailure(error);
    }
  }

  private get selectedTaxes(): SelectedTax[] {
    // With null the index becomes -1, which finds nothing. A tax without a rate, or a rate without
    // a tax, counts as no taxes.
    const tax = this.taxes[this.taxIndex ?? -1];
    const tax_rate = this.taxRates[this.taxRateIndex ?? -1];
    return tax && tax_rate ? [{ tax, tax_rate }] : [];
  }

  /**
   * Takes the marks off without looking at the new value; the next add() judges it.
   */
  private accept(...fields: Field[]): void {
    this.errors = this.errors.filter((field) => !fields.includes(field));
  }

  setName(text: string): void {
    this.name = text;
    this.accept('name');
  }

  setQuantity(value: Value): void {
    this.quantity = value;
    this.accept('quantity');
  }

  setPrice(text: string): void {
    this.price = text;
    this.followPrice();
    this.accept('price');
  }

  setIvaPrice(text: string): void {
    this.ivaPrice = text;
    // Set directly and not through followPrice(), which would overwrite the text being typed. The
    // result is not rounded to what is shown: 1000 with 13 % in it gives 884.9557….
    this.price = removeTaxesList(moneyOrZero(text), this.selectedTaxes);
    this.accept('price');
  }

  private followPrice(): void {
    // Without taxes the typed text is passed on as it is. With them a price that can't be read
    // counts as 0.
    this.ivaPrice = this.appliesIva ? getSelectedIvaPrice(moneyOrZero(this.price), this.selectedTaxes) : this.price;
  }

  toggleIva(): void {
    this.appliesIva = !this.appliesIva;
    // The choice is dropped in both directions, so the two prices are equal again until a tax and
    // a rate are chosen.
    this.taxIndex = null;
    this.taxRateIndex = null;
    this.followPrice();
    this.accept('tax', 'taxRate');
  }

  selectTax(index: number): void {
    this.taxIndex = index;
    this.followPrice();
    this.accept('tax');
  }

  selectTaxRate(index: number): void {
    this.taxRateIndex = index;
    this.followPrice();
    this.accept('taxRate');
  }

  setObservation(text: string): void {
    this.observation = text;
  }

  setCabys(cabys: CabysItem | null): void {
    this.cabys = cabys;
    this.accept('cabys');
  }

  private wrongFields(): Field[] {
    const wrong: [Field, boolean][] = [
      ['name', !this.name.trim()],
      ['quantity', !(amountIn(this.quantity) > 0)],
      ['price', Number.isNaN(moneyIn(this.price))],
      ['tax', this.appliesIva && this.taxIndex === null],
      ['taxRate', this.appliesIva && this.taxRateIndex === null],
      ['cabys', this.source.needsCabys && !this.cabys],
    ];
    return wrong.filter(([, is]) => is).map(([field]) => field);
  }

  /**
   * Amounts are typed in the currency shown and kept divided by the cart's rate: at 0.002, a price
   * of 10 becomes 5000. It is also read for the total while fields are still unfinished, so a
   * missing code becomes an empty one.
   */
  private get line(): SaleLine {
    const { cart, money, company } = this.sale;
    const values: QuickItemValues = {
      name: this.name,
      quantity: amountIn(this.quantity),
      price: moneyIn(this.price) / money.cartRate,
      real_price: moneyOrZero(this.ivaPrice) / money.cartRate,
      apply_iva: this.appliesIva ? 1 : 0,
      selected_taxes: this.selectedTaxes,
      observation: this.observation,
      cabys_code: this.cabys?.code ?? '',
    };
    return quickLine(values, company.id, cart.place(money.symbol));
  }

  get total(): number {
    // The sale values the line under its present terms, but without the service charge.
    return this.sale.worthOf(this.line);
  }

  /** Wrong fields are only marked. */
  add(): void {
    if (this.done || this.loading) return;
    this.errors = this.wrongFields();
    if (this.errors.length > 0) return;
    // Set before the line goes in, so a second tap finds it already set.
    this.done = true;
    this.sale.cart.add(this.line);
    this.close();
  }
}
