/*
 * Holds one product line while it is edited, and saves it. The record lies in line and the edits
 * in form; the price pair works on the form, and the figures follow from pair, quantity and taxes.
 * A line already on the order is read again through read(), while a new one loads the taxes and
 * rates to choose from. save() then updates or adds, and leaves with a result that asks for a
 * refresh.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, decimal, isSet, whole } from '../../api/answers';
import type { Flag, Value } from '../../api/pos';
import type { Choice } from '../../api/reference';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { OrderLineTax, OrderProduct, RepairOrder } from '../../api/workshop/records';
import { getTax, getTaxRate } from '../../api/workshop/work';
import { Form } from '../../core/Form';
import type { ProductOwner } from '../../core/inputsOfTrades';
import { Load } from '../../core/Load';
import { router } from '../../core/router';
import { type Figures, figuresOf, noQuantity, PricePair, typedQuantity } from '../PricePair';
import { isLineStored, NewLine, readLine, updateLine } from './orderLines';

type Rate = Choice & { percent: Value };

/** Something that the catalogue doesn't have. */
const newLine = ({ company_id }: RepairOrder): OrderProduct => ({
  order_product_id: 0,
  id: 0,
  name: '',
  code: '',
  price: 0,
  quantity: 0,
  total: 0,
  apply_iva: 0,
  tax_list: [],
  company_id,
  responsible_mechanic: '',
  responsible_mechanic_id: 0,
  photo_url: '',
});

/** What is written here of a line. */
const valuesOf = ({ name, quantity, price, apply_iva, tax_list }: OrderProduct) => ({
  name,
  quantity: (decimal(quantity) || 0) as Value,
  price: (decimal(price) || 0) as Value,
  apply_iva: (isSet(apply_iva) ? 1 : 0) as Flag,
  tax_list: tax_list ?? [],
});

const CHANGED = { refresh: 1, action: Is.ACTION_PRODUCT } as const;

/**
 * One shared object for all products without a job, so it must not be changed in place.
 */
const NEW_OWNER: ProductOwner = { id: 0, order_item_id: 0, name: 'Producto Nuevo' };

/** One product of an order or of a job: its price, its taxes and how much of it was used. */
export class ProductLine {
  readonly form: Form<ReturnType<typeof valuesOf>>;
  readonly pair: PricePair;
  readonly taxes: Load<Choice[]>;
  readonly rates: Load<Rate[]>;
  /** As it is stored: what is changed here counts once it is saved. */
  line: OrderProduct;
  readonly owner: ProductOwner;
  /**
   * Kept as long as the screen's state, so a second try after a failed save goes through the same
   * NewLine.
   */
  private readonly added: NewLine;

  constructor(
    readonly order: RepairOrder,
    product: OrderProduct | null,
    owner: ProductOwner | null,
  ) {
    this.line = product ?? newLine(order);
    this.owner = owner ?? NEW_OWNER;
    // The check reads this.pair, which is assigned only in the next statement, so it must not run
    // while the Form is being constructed.
    this.form = new Form(
      valuesOf(this.line),
      ({ quantity }) => ({ price: this.pair.wrong, quantity: noQuantity(quantity) }),
      { read: () => this.read(), together: [['price', 'apply_iva']], amounts: ['price', 'quantity'] },
    );
    this.pair = PricePair.of(this.form, this.form.values);
    const { company_id } = this.line;
    this.added = new NewLine(order, this.owner);
    this.taxes = new Load(async () => asList(await getTax(company_id)));
    this.rates = new Load(async () => asList(await getTaxRate(company_id)));
    // Comes last, when the fields exist. line is observed by reference only, so it has to be
    // replaced and not changed in place; autoBind lets the screen pass methods as bare handlers.
    makeAutoObservable<this, 'added'>(
      this,
      {
        form: false,
        pair: false,
        taxes: false,
        rates: false,
        line: observableRef,
        owner: false,
        order: false,
        added: false,
      },
      { autoBind: true },
    );
  }

  /** Its taxes can be chosen only before it is on the order. */
  get stored(): boolean {
    return isLineStored(this.line);
  }

  /**
   * Not the same as stored: this looks at the product's id, not at the line's own
   * order_product_id.
   */
  get inCatalogue(): boolean {
    return whole(this.line.id) > 0;
  }

  get name(): string {
    return this.form.values.name;
  }

  get quantity(): Value {
    return this.form.values.quantity;
  }

  get taxed(): { apply_iva: Flag; tax_list: OrderLineTax[] } {
    const { apply_iva, tax_list } = this.form.values;
    return { apply_iva, tax_list };
  }

  get figures(): Figures {
    return figuresOf(this.pair.gross, this.quantity, this.taxed, isSet(this.order.client.is_exempt));
  }

  /** Told once somebody has tried to save it. */
  get missing(): string | false {
    return this.form.attempts > 0 && noQuantity(this.quantity);
  }

  /**
   * Also serves as the retry, and then asks for both lists again.
   */
  start(): void {
    if (this.stored) return;
    void this.taxes.start();
    void this.rates.start();
  }

  /** Its name and its taxes never change once it is on the order. */
  private async read() {
    if (!this.stored) return {};
    const now = await readLine(this.order, whole(this.line.order_product_id));
    if (!now) return undefined;
    // After an await the code is outside the action, hence the wrapper. Fresh values win except
    // for the name: A with quantity 1, read as B with quantity 3, becomes A with 3.
    runInAction(() => {
      this.line = { ...this.line, ...now, name: this.line.name };
    });
    const { name: _name, tax_list: _taxes, ...values } = valuesOf(now);
    return values;
  }

  setName(name: string): void {
    this.form.set('name', name);
  }

  setQuantity(quantity: Value): void {
    this.form.set('quantity', typeof quantity === 'string' ? typedQuantity(quantity) : quantity);
  }

  /**
   * The chosen taxes stay in the form when switched off. reckon() has to follow the change, as it
   * does in setTaxes.
   */
  toggleTaxes(): void {
    this.form.set('apply_iva', this.taxed.apply_iva === 1 ? 0 : 1);
    this.pair.reckon();
  }

  private setTaxes(tax_list: OrderLineTax[]): void {
    this.form.set('tax_list', tax_list);
    this.pair.reckon();
  }

  addTax(tax: Choice, rate: Rate): void {
    const { id: tax_id, name: tax_name } = tax;
    const { id: tax_rate_id, name: tax_rate_name, percent } = rate;
    this.setTaxes([...this.taxed.tax_list, { tax_name, tax_rate_name, percent, tax_id, tax_rate_id }]);
  }

  /**
   * Goes by position, because the same tax and rate can be in the list twice.
   */
  removeTax(position: number): void {
    this.setTaxes(this.taxed.tax_list.filter((_tax, index) => index !== position));
  }

  back(): void {
    // In doubt whether a save arrived, the previous scene is told to refresh too.
    if (!this.form.locked) router.back(this.form.inDoubt ? CHANGED : undefined);
  }

  async save(): Promise<void> {
    const { form } = this;
    if (form.locked || !form.passes()) return;
    const send = () => {
      // Form values override the record, and an empty price is sent as 0.
      const line = { ...this.line, ...form.values, price: form.values.price || 0 };
      return this.stored ? updateLine(this.order, line) : this.added.add(line);
    };
    if (await form.save<unknown>({ title: 'Guardando', note: 'Espere por favor...', send })) router.back(CHANGED);
  }
}
