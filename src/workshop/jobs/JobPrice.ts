import { makeAutoObservable, runInAction } from 'mobx';
import { asList, decimal, isSet, refuseReport, whole } from '../../api/answers';
import type { Value } from '../../api/pos';
import type { JobPriceOption, OrderServiceItem, RepairOrder } from '../../api/workshop/records';
import {
  getPricesByService,
  getServiceItemsByServiceAndOrder,
  updateOrderServiceItemPrice,
} from '../../api/workshop/work';
import { Form } from '../../core/Form';
import { RecordGone } from '../../core/failure';
import { Load } from '../../core/Load';
import { type Joining, merged, settled, untouched } from '../../core/merged';
import { router } from '../../core/router';
import { type Figures, figuresOf, noQuantity, PricePair, typedQuantity } from '../PricePair';
import { tellIfPaid } from './paid';

/** A price typed by hand, and no price at all. */
const OTHER = -1;
const NONE = 0;

const JOINING: Joining = { together: [['price_id', 'price']], amounts: ['price', 'quantity'] };

const termsOf = ({ price_id, price, quantity }: Pick<OrderServiceItem, 'price_id' | 'price' | 'quantity'>) => ({
  price_id: whole(price_id) || NONE,
  price: (decimal(price) || 0) as Value,
  quantity: (decimal(quantity) || 0) as Value,
});

/** What a job costs: a price of its list or another one, times a quantity. The job itself changes when it is saved. */
export class JobPrice {
  readonly form: Form<object>;
  readonly options: Load<JobPriceOption[]>;
  price_id: number;
  pair: PricePair;
  quantity: Value;
  /** As the order has it: whatever differs was changed here. */
  private stored;
  /** As the last try has sent it: its answer may be all that was lost. */
  private doubt: object = {};

  constructor(
    readonly job: OrderServiceItem,
    private readonly order: RepairOrder,
  ) {
    this.stored = termsOf(job);
    this.price_id = this.stored.price_id;
    this.pair = PricePair.of(job, job.price);
    this.quantity = this.stored.quantity;
    this.form = new Form({}, () => ({ price: this.pair.wrong, quantity: noQuantity(this.quantity) }));
    this.options = new Load(async () =>
      asList(await getPricesByService(order.company_id, job.id, whole(job.order_item_id))),
    );
    makeAutoObservable<this, 'order' | 'stored' | 'doubt'>(
      this,
      { form: false, options: false, job: false, order: false, stored: false, doubt: false },
      { autoBind: true },
    );
  }

  get other(): boolean {
    return this.price_id === OTHER;
  }

  /** Told once somebody has tried to save it. */
  get missing(): string | false {
    return this.form.attempts > 0 && noQuantity(this.quantity);
  }

  /** The list of jobs may be an old one: what nobody has touched here shows what is agreed now. */
  start(): void {
    void this.options.start();
    void this.catchUp(true).catch(() => undefined);
  }

  private async read() {
    const { company_id, id } = this.order;
    const jobs = asList<OrderServiceItem>(await getServiceItemsByServiceAndOrder(company_id, id, 0, ''));
    return jobs.find(({ order_item_id }) => whole(order_item_id) === whole(this.job.order_item_id));
  }

  private get terms() {
    return { price_id: this.price_id, price: this.pair.gross || 0, quantity: this.quantity };
  }

  /** While it is being filled in, what is typed there stays: half a number may look like the old one. */
  private async catchUp(isOpen = false): Promise<void> {
    const now = await this.read();
    if (!now) throw new RecordGone();
    const own: Record<string, Value> = this.terms;
    const isTyped = (name: string) => typeof own[name] === 'string';
    const stored = isOpen ? untouched(this.stored, this.terms, termsOf(now), JOINING, isTyped) : termsOf(now);
    const terms = merged(settled<object>(this.stored, this.doubt, stored), this.terms, stored, JOINING);
    runInAction(() => {
      this.price_id = terms.price_id;
      this.quantity = terms.quantity;
      if (terms.price !== this.terms.price) this.pair = PricePair.of(this.job, terms.price);
    });
    this.stored = { ...this.stored, ...stored };
  }

  get figures(): Figures {
    return figuresOf(this.pair.gross, this.quantity, this.job, isSet(this.order.client.is_exempt));
  }

  isChosen({ id }: JobPriceOption): boolean {
    return whole(id) === this.price_id;
  }

  /** Chosen again, a price is taken back. */
  choose(option: JobPriceOption): void {
    const taken = !this.isChosen(option);
    this.price_id = taken ? whole(option.id) : NONE;
    this.pair = PricePair.of(this.job, taken ? option.price : 0);
  }

  toggleOther(): void {
    this.price_id = this.other ? NONE : OTHER;
    this.pair = new PricePair(this.job, '', '');
  }

  typeQuantity(text: string): void {
    this.quantity = typedQuantity(text);
  }

  back(): void {
    // The list below may be an old one after a try without an answer.
    if (!this.form.locked) router.back(Object.keys(this.doubt).length ? { refresh: 1 } : undefined);
  }

  async save(): Promise<void> {
    const { form, job } = this;
    if (form.locked || !form.passes()) return;
    const saved = await form.save({
      title: 'Guardando precio',
      send: async () => {
        await this.catchUp();
        const { price_id, price, quantity } = this.terms;
        this.doubt = termsOf(this.terms);
        return refuseReport(
          await updateOrderServiceItemPrice(whole(job.order_item_id), price_id, price, quantity, job.apply_iva),
        );
      },
    });
    if (!saved) return;
    void tellIfPaid(this.order);
    router.back({ refresh: 1 });
  }
}
