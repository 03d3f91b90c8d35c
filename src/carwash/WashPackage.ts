import { decimal, isSet, whole } from '../api/answers';
import { WorkshopConstants as Is } from '../api/workshop/constants';
import { addOrderService, deleteOrderService, getOrderServicesBySyle } from '../api/workshop/packages';
import type { OrderPackage, OrderServiceItem, RepairOrder } from '../api/workshop/records';
import { namedList } from '../api/workshop/request';
import { getServiceItemsByServiceAndOrder } from '../api/workshop/work';
import { cents } from '../core/money';
import { Optimistic } from '../core/Optimistic';
import { queueOfOrder } from '../workshop/order';

/** The packages for a body, with those marked that are on the order. */
export const packagesFor = async ({ company_id, id }: RepairOrder, style_id: number) =>
  namedList<OrderPackage>(await getOrderServicesBySyle(company_id, id, Is.SERVICE_TYPE_CARWASH, style_id));

/** A package that is offered for a car, and whether it is on the order. */
export class WashPackage {
  readonly chosen: Optimistic<boolean>;
  readonly price: number;
  /** The last request has no good answer, and may have been done all the same. */
  private doubt = false;

  constructor(
    private readonly order: RepairOrder,
    private readonly style_id: number,
    readonly offer: OrderPackage,
  ) {
    this.chosen = new Optimistic(isSet(offer.is_select), (wanted) => queueOfOrder(order).add(() => this.store(wanted)));
    this.price = cents((offer.service_item_list ?? []).reduce((sum, { price }) => sum + (decimal(price) || 0), 0));
  }

  toggle(): void {
    void this.chosen.set(!this.chosen.value);
  }

  /** The back end has what is shown, or is made to have it: nobody may pay for a package that seems to be off. */
  async settled(): Promise<boolean> {
    if (this.doubt && !this.chosen.busy) await this.look();
    return this.chosen.set(this.chosen.value);
  }

  private async store(wanted: boolean): Promise<boolean> {
    // Another device may have done it, or an earlier try.
    if ((await this.look()) === wanted) return true;
    this.doubt = true;
    const change = wanted ? addOrderService : deleteOrderService;
    if (!(whole(await change(this.order.id, this.offer.id)) > 0)) return (await this.look()) === wanted;
    this.doubt = false;
    return true;
  }

  private async look(): Promise<boolean> {
    const found = (await packagesFor(this.order, this.style_id)).find(({ id }) => id === this.offer.id);
    const stored = found ? isSet(found.is_select) : await this.isWorkedOn();
    this.doubt = false;
    this.chosen.learn(stored);
    return stored;
  }

  /** The company offers it no more, but the order may still have its work. */
  private async isWorkedOn(): Promise<boolean> {
    const { company_id, id } = this.order;
    const jobs = namedList<OrderServiceItem>(await getServiceItemsByServiceAndOrder(company_id, id, 0, ''));
    return jobs.some(({ service_aux_id }) => whole(service_aux_id) === whole(this.offer.id));
  }
}
