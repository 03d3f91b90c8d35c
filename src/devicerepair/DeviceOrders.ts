import { makeAutoObservable } from 'mobx';
import { asList } from '../api/answers';
import {
  type DeviceRepairOrder,
  deleteDeviceRepairOrder,
  finishDeviceRepairOrder,
  getDeviceRepairOrder,
} from '../api/deviceRepair';
import { askAndChange, showChange } from '../core/change';
import { PagedList } from '../core/PagedList';
import { router } from '../core/router';
import { storedCompanies } from '../core/session';

/** The devices that a company has in its hands. */
export class DeviceOrders {
  readonly list: PagedList<DeviceRepairOrder, { company_index: number }>;

  constructor() {
    this.list = new PagedList({
      filter: { company_index: 0 },
      load: async (_search, _page, filter) =>
        asList<DeviceRepairOrder>(await getDeviceRepairOrder(storedCompanies()[filter.company_index].id)),
    });
    makeAutoObservable(this, { list: false }, { autoBind: true });
  }

  add(): void {
    this.open(null, 0);
  }

  /** 1 shows only what is to be done. */
  open(order: DeviceRepairOrder | null, from: 0 | 1): void {
    router.open('addDeviceOrder', { order, company_index: this.list.filter.company_index, from });
  }

  async finishOrder({ id }: DeviceRepairOrder): Promise<void> {
    const answer = await askAndChange(
      {
        title: '¿Esta seguro de finalizar la orden?',
        message: 'Al finalizar la orden esta podrá ser facturada',
        action: 'Finalizar',
      },
      { wait: 'Finalizando orden', send: () => finishDeviceRepairOrder(id, this.company_id) },
    );
    showChange(this.list, answer, answer?.orders, {
      done: 'Orden finalizada correctamente',
      refused: '¡Error al finalizar la orden!',
    });
  }

  async deleteOrder({ id }: DeviceRepairOrder): Promise<void> {
    const answer = await askAndChange(
      { title: '¿Esta seguro de eliminar la orden?' },
      { wait: 'Eliminando orden', send: () => deleteDeviceRepairOrder(id, this.company_id) },
    );
    showChange(this.list, answer, answer?.orders, {
      done: 'Orden eliminada correctamente',
      refused: '¡Error al eliminar la orden!',
    });
  }

  private get company_id(): number {
    return storedCompanies()[this.list.filter.company_index].id;
  }
}
