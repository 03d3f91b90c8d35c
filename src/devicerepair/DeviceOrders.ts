import { makeAutoObservable } from 'mobx';
import { asList, isDone, isSet, whole } from '../api/answers';
import {
  type DeviceRepairOrder,
  deleteDeviceRepairOrder,
  finishDeviceRepairOrder,
  getDeviceRepairOrder,
} from '../api/deviceRepair';
import { askAndChange, showChange } from '../core/change';
import { reportFailure } from '../core/failure';
import { PagedList } from '../core/PagedList';
import { router } from '../core/router';
import { storedCompanies } from '../core/session';
import { toast, waiting } from '../platform/dialogs';
import { within } from '../platform/patience';

/** Milliseconds that an order is worth waiting for: its password or its tasks may be wanted where there is no line. */
const PATIENCE = 4000;

const DELETED = 'Orden eliminada correctamente';
const NOT_LISTED = 'La orden ya no está en la lista';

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
    router.open('addDeviceOrder', { order: null, company_index: this.list.filter.company_index, from: 0 });
  }

  /**
   * An order is saved whole, and others work on it too: it opens as it stands now, and without a line as it is listed.
   * 1 shows only what is to be done.
   */
  async open({ id }: DeviceRepairOrder, from: 0 | 1): Promise<void> {
    const { list } = this;
    await waiting('Obteniendo datos', () => within(PATIENCE, list.start()));
    const order = this.rowOf(id);
    if (order) router.open('addDeviceOrder', { order, company_index: list.filter.company_index, from });
    else toast.warning('¡Advertencia!', NOT_LISTED);
  }

  async finishOrder({ id }: DeviceRepairOrder): Promise<void> {
    const answer = await askAndChange(
      {
        title: '¿Esta seguro de finalizar la orden?',
        message: 'Al finalizar la orden esta podrá ser facturada',
        action: 'Finalizar',
      },
      {
        wait: 'Finalizando orden',
        send: () => finishDeviceRepairOrder(id, this.company_id),
        // It may be finished all the same: the list tells.
        failed: (error) => {
          reportFailure(error);
          void this.list.start();
        },
      },
    );
    // An earlier try, or somebody else, has done it.
    if (answer && !isDone(answer.state) && (await this.list.start()) && isSet(this.rowOf(id)?.is_done)) {
      toast.success('Orden finalizada correctamente');
      return;
    }
    showChange(this.list, answer, answer?.orders, {
      done: 'Orden finalizada correctamente',
      refused: '¡Error al finalizar la orden!',
    });
  }

  private rowOf(id: unknown): DeviceRepairOrder | undefined {
    return this.list.rows?.find((row) => whole(row.id) === whole(id));
  }

  async deleteOrder({ id, is_done }: DeviceRepairOrder): Promise<void> {
    const answer = await askAndChange(
      { title: '¿Esta seguro de eliminar la orden?' },
      { wait: 'Eliminando orden', send: () => deleteDeviceRepairOrder(id, this.company_id) },
    );
    // An earlier try, or somebody else, has done it. A finished one may have been paid for.
    if (answer && !isDone(answer.state) && (await this.list.start()) && !this.rowOf(id)) {
      if (isSet(is_done)) toast.warning('¡Advertencia!', NOT_LISTED);
      else toast.success(DELETED);
      return;
    }
    showChange(this.list, answer, answer?.orders, { done: DELETED, refused: '¡Error al eliminar la orden!' });
  }

  private get company_id(): number {
    return storedCompanies()[this.list.filter.company_index].id;
  }
}
