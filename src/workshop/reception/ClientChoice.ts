/*
 * Lists the company's clients page by page for a search text and attaches the one chosen to the
 * order. The reception calls shown when the page comes up, which restarts the list.
 */
import { makeAutoObservable } from 'mobx';
import { asList, asRecord } from '../../api/answers';
import { getClients } from '../../api/workshop/orders';
import type { RepairOrder, WorkshopClient } from '../../api/workshop/records';
import { ITEM_PER_PAGE, type Page } from '../../api/workshop/request';
import { PagedList } from '../../core/PagedList';
import { toast } from '../../platform/dialogs';
import { attachClient } from '../client';

/** Whose vehicle it is: one of the company's clients. */
export class ClientChoice {
  readonly list: PagedList<WorkshopClient>;

  constructor(private readonly order: RepairOrder) {
    this.list = new PagedList({
      items: ITEM_PER_PAGE,
      load: async (search, page) => {
        // The plate is read from the order at each request, not once in the constructor, so a
        // restart asks with the one that stands there by then. A missing plate goes out as empty
        // text.
        const answer = await getClients(order.company_id, search, page, order.vehicle.plaque ?? '');
        return asList<WorkshopClient>(asRecord<Page<WorkshopClient>>(answer).result);
      },
      onLastPage: () => toast.note('¡No hay mas clientes que mostrar!'),
    });
    makeAutoObservable<this, 'order'>(this, { list: false, order: false }, { autoBind: true });
  }

  /** The plate may be another one by now. */
  shown(): void {
    void this.list.restart();
  }

  attach(client: WorkshopClient): Promise<void> {
    return attachClient(this.order, client);
  }
}
