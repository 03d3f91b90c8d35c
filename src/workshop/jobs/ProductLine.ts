import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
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
import { changeLine, isLineStored, lineChanges, NewLine, readLine } from './orderLines';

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

const CHANGED = { refresh: 1, action: Is.ACTION_PRODUCT } as const;

const NEW_OWNER: ProductOwner = { id: 0, order_item_id: 0, name: 'Producto Nuevo' };

/** One product of an order or of a job: its price, its taxes and how much of it was used. */
export class ProductLine {
  readonly form: Form<object>;
  readonly taxes: Load<Choice[]>;
  readonly rates: Load<Rate[]>;
  /** As it is stored: what is changed here counts once it is saved. */
  line: OrderProduct;
  readonly owner: ProductOwner;
  name: string;
  quantity: Value;
  readonly taxed: { apply_iva: Flag; tax_list: OrderLineTax[] };
  pair: PricePair;
  private readonly added: NewLine;
  private tried = false;
  private changes;

  constructor(
    readonly order: RepairOrder,
    product: OrderProduct | null,
    owner: ProductOwner | null,
  ) {
    this.line = product ?? newLine(order);
    this.changes = lineChanges(this.line);
    this.owner = owner ?? NEW_OWNER;
    const { name, quantity, price, apply_iva, tax_list, company_id } = this.line;
    this.name = name;
    this.quantity = decimal(quantity) || 0;
    this.taxed = observable({ apply_iva: isSet(apply_iva) ? 1 : 0, tax_list: [...(tax_list ?? [])] });
    this.pair = PricePair.of(this.taxed, price);
    this.form = new Form({}, () => ({ price: this.pair.wrong, quantity: noQuantity(this.quantity) }));
    this.added = new NewLine(order, this.owner);
    this.taxes = new Load(async () => asList(await getTax(company_id)));
    this.rates = new Load(async () => asList(await getTaxRate(company_id)));
    makeAutoObservable<this, 'added' | 'changes' | 'tried'>(
      this,
      {
        form: false,
        taxes: false,
        rates: false,
        line: observableRef,
        owner: false,
        order: false,
        taxed: false,
        pair: observableRef,
        added: false,
        changes: false,
        tried: false,
      },
      { autoBind: true },
    );
  }

  /** Its taxes can be chosen only before it is on the order. */
  get stored(): boolean {
    return isLineStored(this.line);
  }

  get inCatalogue(): boolean {
    return whole(this.line.id) > 0;
  }

  get figures(): Figures {
    return figuresOf(this.pair.gross, this.quantity, this.taxed, isSet(this.order.client.is_exempt));
  }

  /** Told once somebody has tried to save it. */
  get missing(): string | false {
    return this.form.attempts > 0 && noQuantity(this.quantity);
  }

  start(): void {
    if (this.stored) return void this.renew().catch(() => undefined);
    void this.taxes.start();
    void this.rates.start();
  }

  /** The list below may be an old one: what nobody has touched here shows how the line stands now. */
  private async renew(): Promise<void> {
    const { line, pair, quantity, taxed } = this;
    const before = JSON.stringify([pair, quantity, taxed]);
    const now = await readLine(this.order, whole(line.order_product_id));
    if (!now || this.form.locked || JSON.stringify([this.pair, this.quantity, this.taxed]) !== before) return;
    runInAction(() => {
      this.line = { ...line, ...now, name: line.name };
      this.changes = lineChanges(this.line);
      this.quantity = decimal(now.quantity) || 0;
      taxed.apply_iva = isSet(now.apply_iva) ? 1 : 0;
      this.pair = PricePair.of(taxed, now.price);
    });
  }

  setName(name: string): void {
    this.name = name;
  }

  setQuantity(quantity: Value): void {
    this.quantity = typeof quantity === 'string' ? typedQuantity(quantity) : quantity;
  }

  toggleTaxes(): void {
    this.taxed.apply_iva = this.taxed.apply_iva === 1 ? 0 : 1;
    this.pair.reckon();
  }

  addTax(tax: Choice, rate: Rate): void {
    const { id: tax_id, name: tax_name } = tax;
    const { id: tax_rate_id, name: tax_rate_name, percent } = rate;
    this.taxed.tax_list.push({ tax_name, tax_rate_name, percent, tax_id, tax_rate_id });
    this.pair.reckon();
  }

  removeTax(position: number): void {
    this.taxed.tax_list.splice(position, 1);
    this.pair.reckon();
  }

  back(): void {
    // The list below may be an old one after a try without an answer.
    if (!this.form.locked) router.back(this.tried ? CHANGED : undefined);
  }

  async save(): Promise<void> {
    const { form, order, line, name, quantity, taxed, pair } = this;
    if (form.locked || !form.passes()) return;
    const wanted = { ...line, ...taxed, name, price: pair.gross || 0, quantity };
    const send = () => (this.stored ? changeLine(order, wanted, this.changes) : this.added.add(wanted));
    this.tried = true;
    if (await form.save<unknown>({ title: 'Guardando', send })) router.back(CHANGED);
  }
}
