/*
 * Loads the costs of a job and the shares of its mechanics together, and derives the price and the
 * sum of the shares from them and from the order.
 */
import { makeAutoObservable } from 'mobx';
import { asList, decimal, isSet, whole } from '../../api/answers';
import type { JobCost, OrderServiceItem, RepairOrder, ServiceItemMechanicStatus } from '../../api/workshop/records';
import { getCostByService, getStatusByServiceItem } from '../../api/workshop/work';
import { Load } from '../../core/Load';
import { type Figures, figuresOf } from '../PricePair';

interface Labour {
  costs: JobCost[];
  mechanics: ServiceItemMechanicStatus[];
}

/** What a job earns, and what its mechanics get of it. It is only looked at here. */
export class LabourPayment {
  readonly labour: Load<Labour>;

  constructor(
    private readonly job?: OrderServiceItem,
    private readonly order?: RepairOrder,
  ) {
    this.labour = new Load(() => this.read());
    makeAutoObservable<this, 'job' | 'order'>(this, { labour: false, job: false, order: false }, { autoBind: true });
  }

  /**
   * Without a job nothing is asked and both lists are empty. Otherwise the two requests run side
   * by side, and if either fails the whole load fails, so half an answer is not shown.
   */
  private async read(): Promise<Labour> {
    const { job } = this;
    if (!job) return { costs: [], mechanics: [] };
    const id = whole(job.order_item_id);
    const [costs, mechanics] = await Promise.all([getCostByService(job.id, id), getStatusByServiceItem(id)]);
    return { costs: asList(costs), mechanics: asList(mechanics) };
  }

  /** The job's own price, as the order has it. */
  get repair(): Figures {
    const { job, order } = this;
    if (!job) return { subtotal: 0, tax: 0, total: 0 };
    return figuresOf(job.price ?? 0, job.quantity ?? 0, job, isSet(order?.client.is_exempt));
  }

  /**
   * Zero until the load has ended. A quantity without a usable number adds 0: 1.5, none and 2 give
   * 3.5.
   */
  get total(): number {
    const mechanics = this.labour.value?.mechanics ?? [];
    return mechanics.reduce((sum, { quantity }) => sum + (decimal(quantity) || 0), 0);
  }
}
