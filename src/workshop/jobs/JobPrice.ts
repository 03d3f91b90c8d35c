/*
 * Keeps the choice of a price and a quantity for one job until it is saved. The form holds the
 * values that are sent, and the `PricePair` writes its price with taxes into that form, so fields,
 * figures and request go by the same amount. `start` loads the price list, the choosing and typing
 * methods change the form, and `save` sends it and goes back.
 */
import { makeAutoObservable } from 'mobx';
import { asList, decimal, isSet, refuseReport, whole } from '../../api/answers';
import type { Value } from '../../api/pos';
import type { JobPriceOption, OrderServiceItem, RepairOrder } from '../../api/workshop/records';
import {
  getPricesByService,
  getServiceItemsByServiceAndOrder,
  updateOrderServiceItemPrice,
} from '../../api/workshop/work';
import { Form } from '../../core/Form';
import { Load } from '../../core/Load';
import { router } from '../../core/router';
import { type Figures, figuresOf, noQuantity, PricePair, typedQuantity } from '../PricePair';
import { tellIfPaid } from './paid';

/** A price typed by hand, and no price at all. */
const OTHER = -1;
const NONE = 0;

/**
 * Used for the job at hand and for the one read again, so both have the same shape. What is empty
 * or zero becomes 0, and for `price_id` that means none chosen.
 */
const termsOf = ({ price_id, price, quantity }: Pick<OrderServiceItem, 'price_id' | 'price' | 'quantity'>) => ({
  price_id: whole(price_id) || NONE,
  price: (decimal(price) || 0) as Value,
  quantity: (decimal(quantity) || 0) as Value,
});

/** What a job costs: a price of its list or another one, times a quantity. The job itself changes when it is saved. */
export class JobPrice {
  readonly form: Form<ReturnType<typeof termsOf>>;
  readonly pair: PricePair;
  readonly options: Load<JobPriceOption[]>;

  constructor(
    readonly job: OrderServiceItem,
    private readonly order: RepairOrder,
  ) {
    // The check reads `this.pair`, which is set only below and itself needs the form. That works
    // as long as the form isn't checked before the constructor has set the pair.
    this.form = new Form(termsOf(job), ({ quantity }) => ({ price: this.pair.wrong, quantity: noQuantity(quantity) }), {
      read: () => this.read(),
      together: [['price_id', 'price']],
      amounts: ['price', 'quantity'],
    });
    // The job gives the taxes, its `apply_iva` and `tax_list`. The price in the form is shown in
    // the pair at once.
    this.pair = PricePair.of(this.form, job);
    this.options = new Load(async () =>
      asList(await getPricesByService(order.company_id, job.id, whole(job.order_item_id))),
    );
    makeAutoObservable<this, 'order'>(
      this,
      { form: false, pair: false, options: false, job: false, order: false },
      { autoBind: true },
    );
  }

  get price_id(): number {
    return this.form.values.price_id;
  }

  get quantity(): Value {
    return this.form.values.quantity;
  }

  get other(): boolean {
    return this.price_id === OTHER;
  }

  /** Told once somebody has tried to save it. */
  get missing(): string | false {
    return this.form.attempts > 0 && noQuantity(this.quantity);
  }

  start(): void {
    void this.options.start();
  }

  /**
   * Asks with 0 in place of a service and without a search text, then finds the job by its
   * `order_item_id`. If it isn't among them the result is undefined.
   */
  private async read() {
    const { company_id, id } = this.order;
    const jobs = asList<OrderServiceItem>(await getServiceItemsByServiceAndOrder(company_id, id, 0, ''));
    const own = jobs.find(({ order_item_id }) => whole(order_item_id) === whole(this.job.order_item_id));
    return own && termsOf(own);
  }

  /**
   * At 56.50 with 13 % tax, two come to 113: subtotal 100 and tax 13. For an exempt client the
   * subtotal is 113 and the tax 0.
   */
  get figures(): Figures {
    return figuresOf(this.pair.gross, this.quantity, this.job, isSet(this.order.client.is_exempt));
  }

  isChosen({ id }: JobPriceOption): boolean {
    return whole(id) === this.price_id;
  }

  /** Chosen again, a price is taken back. */
  choose(option: JobPriceOption): void {
    // Has to be asked before `price_id` is set, as the answer depends on it.
    const taken = !this.isChosen(option);
    this.form.set('price_id', taken ? whole(option.id) : NONE);
    this.pair.show(taken ? option.price : 0);
  }

  /**
   * Both ways the price is emptied, not set to 0, so the fields are blank for typing.
   */
  toggleOther(): void {
    this.form.set('price_id', this.other ? NONE : OTHER);
    this.pair.clear();
  }

  typeQuantity(text: string): void {
    this.form.set('quantity', typedQuantity(text));
  }

  /**
   * With a save in doubt the screen before is asked to refresh, since the back end may have stored
   * it.
   */
  back(): void {
    if (!this.form.locked) router.back(this.form.inDoubt ? { refresh: 1 } : undefined);
  }

  async save(): Promise<void> {
    const { form, job } = this;
    if (form.locked || !form.passes()) return;
    const saved = await form.save({
      title: 'Guardando precio',
      send: async () => {
        // `price_id` goes out as it stands, also as `OTHER` or `NONE`. An emptied price is sent as
        // 0.
        const { price_id, price, quantity } = form.values;
        return refuseReport(
          await updateOrderServiceItemPrice(whole(job.order_item_id), price_id, price || 0, quantity, job.apply_iva),
        );
      },
    });
    if (!saved) return;
    // Not waited for, so going back doesn't depend on it.
    void tellIfPaid(this.order);
    router.back({ refresh: 1 });
  }
}
