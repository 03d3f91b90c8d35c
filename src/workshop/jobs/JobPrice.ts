import { makeAutoObservable } from 'mobx';
import { asList, decimal, isSet, refuseReport, whole } from '../../api/answers';
import type { Value } from '../../api/pos';
import type { JobPriceOption, OrderServiceItem, RepairOrder } from '../../api/workshop/records';
import { getPricesByService, updateOrderServiceItemPrice } from '../../api/workshop/work';
import { Form } from '../../core/Form';
import { Load } from '../../core/Load';
import { router } from '../../core/router';
import { type Figures, figuresOf, PricePair, quantityText } from '../PricePair';

/** A price typed by hand, and no price at all. */
const OTHER = -1;
const NONE = 0;

/** What a job costs: a price of its list or another one, times a quantity. The job itself changes when it is saved. */
export class JobPrice {
  readonly form: Form<object>;
  readonly options: Load<JobPriceOption[]>;
  price_id: number;
  pair: PricePair;
  quantity: Value;

  constructor(
    readonly job: OrderServiceItem,
    private readonly order: RepairOrder,
  ) {
    this.price_id = whole(job.price_id) || NONE;
    this.pair = PricePair.of(job, job.price);
    this.quantity = decimal(job.quantity) || 0;
    this.form = new Form({}, () => ({ price: this.pair.wrong }));
    this.options = new Load(async () =>
      asList(await getPricesByService(order.company_id, job.id, whole(job.order_item_id))),
    );
    makeAutoObservable<this, 'order'>(
      this,
      { form: false, options: false, job: false, order: false },
      { autoBind: true },
    );
  }

  get other(): boolean {
    return this.price_id === OTHER;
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
    this.quantity = quantityText(text);
  }

  back(): void {
    if (!this.form.locked) router.back();
  }

  async save(): Promise<void> {
    const { form, job, price_id, pair, quantity } = this;
    if (form.locked || !form.passes()) return;
    const { order_item_id, apply_iva } = job;
    const saved = await form.save({
      title: 'Guardando precio',
      send: async () =>
        refuseReport(
          await updateOrderServiceItemPrice(whole(order_item_id), price_id, pair.gross || 0, quantity || 0, apply_iva),
        ),
    });
    if (saved) router.back({ refresh: 1 });
  }
}
