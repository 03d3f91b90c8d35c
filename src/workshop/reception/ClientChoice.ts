import { makeAutoObservable, runInAction } from 'mobx';
import { asList, asRecord } from '../../api/answers';
import { UploadPaths } from '../../api/paths';
import { addCustomerOrder, getClients } from '../../api/workshop/orders';
import type { RepairOrder, WorkshopClient } from '../../api/workshop/records';
import { ITEM_PER_PAGE, type Page } from '../../api/workshop/request';
import { change } from '../../core/change';
import { reportFailure } from '../../core/failure';
import { pictureAddress } from '../../core/installation';
import { PagedList } from '../../core/PagedList';
import { toast } from '../../platform/dialogs';
import { queueOfOrder } from '../order';

/** Whose vehicle it is: one of the company's clients. */
export class ClientChoice {
  readonly list: PagedList<WorkshopClient>;

  constructor(private readonly order: RepairOrder) {
    this.list = new PagedList({
      items: ITEM_PER_PAGE,
      load: async (search, page) => {
        const answer = await getClients(order.company_id, search, page, order.vehicle.plaque ?? '');
        return asList<WorkshopClient>(asRecord<Page<WorkshopClient>>(answer).result);
      },
      onLastPage: () => toast.note('¡No hay mas clientes que mostrar!'),
    });
    makeAutoObservable<this, 'order'>(this, { list: false, order: false }, { autoBind: true });
  }

  shown(): void {
    if (!this.list.rows) void this.list.start();
  }

  async attach(client: WorkshopClient): Promise<void> {
    const { order } = this;
    const attached = await change({
      wait: 'Guardando Cliente',
      send: () =>
        queueOfOrder(order).add(async () => {
          if ((await addCustomerOrder(order.id, order.vehicle.id, client.id as number)) !== 1) return false;
          const { photo_url } = client;
          runInAction(() => {
            order.client = { ...client, photo_url: photo_url && pictureAddress(UploadPaths.CUSTOMER_URL, photo_url) };
          });
          return true;
        }),
    });
    if (attached === false) reportFailure(undefined);
  }
}
