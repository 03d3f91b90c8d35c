/*
 * Fetches the services of an order once and answers searches from that one result, until a reload
 * or a failed request discards it.
 */
import { makeAutoObservable } from 'mobx';
import type { OrderService, RepairOrder } from '../../api/workshop/records';
import { namedList } from '../../api/workshop/request';
import { getOrderServices } from '../../api/workshop/work';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { compareString, strip } from '../../core/text';
import { queueOfOrder } from '../order';
import type { Trade } from './trade';

/** What can be done on an order's vehicle, by service. They come whole; a search looks through them here. */
export class OrderServices {
  readonly list: PagedList<OrderService>;
  private services?: Promise<OrderService[]> = undefined;

  constructor(
    readonly order: RepairOrder,
    readonly trade: Trade,
  ) {
    this.list = new PagedList({
      rest: 0,
      load: async (search) => (await this.all()).filter(({ name }) => compareString(name, strip(search))),
    });
    makeAutoObservable(this, { list: false, order: false, trade: false }, { autoBind: true });
  }

  private all(): Promise<OrderService[]> {
    // The promise is kept, not its rows, so searches made while the request is running share it.
    if (!this.services) {
      const { company_id, id } = this.order;
      this.services = queueOfOrder(this.order).read(async () =>
        namedList<OrderService>(await getOrderServices(company_id, id, this.trade.service_type)),
      );
      // A failure is forgotten so that the next load asks again. Callers still get the error,
      // because they await the stored promise and not this handler's.
      this.services.catch(() => this.forget());
    }
    return this.services;
  }

  private forget(): void {
    this.services = undefined;
  }

  /** The jobs of a service have changed. */
  reload(): void {
    // Forgotten before the restart; the other way round, the list would filter the old answer
    // again.
    this.forget();
    void this.list.restart();
  }

  open(service: OrderService): void {
    router.open(this.trade.scenes.jobs, { service, order: this.order });
  }
}
