import { makeAutoObservable, observable, runInAction } from 'mobx';
import { asRecord, isSet, refuseReport, UnexpectedAnswer, whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { OrderMechanic } from '../../api/workshop/records';
import { namedList, type Page } from '../../api/workshop/request';
import {
  addMechanicToServiceItem,
  getMechanic,
  getSearchRepairMechanics,
  removeMechanicFromServiceItem,
} from '../../api/workshop/work';
import { reportFailure } from '../../core/failure';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import type { SceneInputs } from '../../core/scenes';
import { toast } from '../../platform/dialogs';

type Inputs = SceneInputs['mechanic'];

function ask(inputs: Inputs, search: string, page: number): Promise<Page<OrderMechanic>> {
  const { company_id, id, is_carwash } = inputs.order;
  return inputs.action === Is.ACTION_SERVICE_ITEM
    ? getMechanic(company_id, id, inputs.service_item.id, search, page, is_carwash)
    : getSearchRepairMechanics(company_id, inputs.product.order_product_id, search, page, is_carwash);
}

/** Those who can work on a job, each switched on and off at once; or the one who answers for a product. */
export class Mechanics {
  readonly list: PagedList<OrderMechanic>;
  /** Those whose request runs. */
  readonly busy = observable.set<number>();

  constructor(private readonly inputs: Inputs) {
    this.list = new PagedList({
      items: Is.ITEM_PER_PAGE,
      load: async (search, page) => {
        const { result } = asRecord<Page<OrderMechanic>>(await ask(inputs, search, page));
        return namedList<OrderMechanic>(result).map((mechanic) => observable(mechanic));
      },
      onLastPage: () => toast.note('¡No hay mas mecánicos que mostrar!'),
    });
    makeAutoObservable<this, 'inputs'>(this, { list: false, busy: false, inputs: false }, { autoBind: true });
  }

  async select(mechanic: OrderMechanic): Promise<void> {
    const { inputs } = this;
    if (inputs.action === Is.ACTION_MECHANIC) {
      router.back({ refresh: 1, action: Is.ACTION_MECHANIC, mechanic });
      return;
    }
    if (this.busy.has(mechanic.id)) return;
    const { is_selected } = mechanic;
    this.busy.add(mechanic.id);
    mechanic.is_selected = isSet(is_selected) ? 0 : 1;
    try {
      if (isSet(is_selected)) refuseReport(await removeMechanicFromServiceItem(whole(mechanic.order_mechanic_id)));
      else await this.assign(mechanic, inputs.service_item.id);
    } catch (error) {
      runInAction(() => (mechanic.is_selected = is_selected));
      reportFailure(error);
    } finally {
      runInAction(() => this.busy.delete(mechanic.id));
    }
  }

  private async assign(mechanic: OrderMechanic, service_item_id: number): Promise<void> {
    const id = whole(await addMechanicToServiceItem(this.inputs.order.id, service_item_id, mechanic.id));
    if (!(id > 0)) throw new UnexpectedAnswer('id expected');
    runInAction(() => (mechanic.order_mechanic_id = id));
  }
}
