/*
 * Pages through mechanics for a job or a product and handles the choice among them. Loading goes
 * through the order's queue, and rows become observable so that a changed field redraws its row.
 * On a job a choice passes through Touches, which gets the changed fields and the request that
 * stores them; for a product it is handed to the previous scene.
 */
import { makeAutoObservable, observable } from 'mobx';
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
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import type { SceneInputs } from '../../core/scenes';
import { toast } from '../../platform/dialogs';
import { queueOfOrder } from '../order';
import { Touches } from './Touches';

type Inputs = SceneInputs['mechanic'];

/**
 * The two cases use different requests, but both answers carry the rows in result, so callers
 * needn't tell them apart.
 */
async function ask(inputs: Inputs, search: string, page: number): Promise<OrderMechanic[]> {
  const { company_id, id, is_carwash } = inputs.order;
  const answer =
    inputs.action === Is.ACTION_SERVICE_ITEM
      ? await getMechanic(company_id, id, inputs.service_item.id, search, page, is_carwash)
      : await getSearchRepairMechanics(company_id, inputs.product.order_product_id, search, page, is_carwash);
  return namedList(asRecord<Page<OrderMechanic>>(answer).result);
}

/** Those who can work on a job, each switched on and off at once; or the one who answers for a product. */
export class Mechanics {
  readonly list: PagedList<OrderMechanic>;
  readonly touches: Touches<OrderMechanic>;

  constructor(private readonly inputs: Inputs) {
    this.touches = new Touches(
      inputs.order,
      ({ id }) => id,
      (mechanic) => this.read(mechanic),
    );
    this.list = new PagedList({
      items: Is.ITEM_PER_PAGE,
      load: async (search, page) => {
        const rows = await queueOfOrder(inputs.order).read(() => ask(inputs, search, page));
        return rows.map((mechanic) => observable(mechanic));
      },
      onLastPage: () => toast.note('¡No hay mas mecánicos que mostrar!'),
    });
    makeAutoObservable<this, 'inputs'>(this, { list: false, touches: false, inputs: false }, { autoBind: true });
  }

  /**
   * There is no request for one mechanic, so it searches by name and picks the id from page 0.
   * With many of the same name it may not be there, and the result is undefined.
   */
  private async read({ id, name }: OrderMechanic): Promise<OrderMechanic | undefined> {
    return (await ask(this.inputs, name, 0)).find((mechanic) => mechanic.id === id);
  }

  /**
   * For a product nothing is stored here: OrderProducts receives the mechanic and puts it on the
   * line that asked.
   */
  async select(mechanic: OrderMechanic): Promise<void> {
    const { inputs } = this;
    if (inputs.action === Is.ACTION_MECHANIC) {
      router.back({ refresh: 1, action: Is.ACTION_MECHANIC, mechanic });
      return;
    }
    const is_selected = isSet(mechanic.is_selected) ? 0 : 1;
    // Assigning returns the new order_mechanic_id, which a later removal needs to name the
    // assignment; the mechanic's own id wouldn't do.
    await this.touches.change(mechanic, { is_selected }, async ({ id, order_mechanic_id }) => {
      if (is_selected) return { order_mechanic_id: await this.assign(id, inputs.service_item.id) };
      refuseReport(await removeMechanicFromServiceItem(whole(order_mechanic_id)));
      return {};
    });
  }

  private async assign(mechanic_id: number, service_item_id: number): Promise<number> {
    const id = whole(await addMechanicToServiceItem(this.inputs.order.id, service_item_id, mechanic_id));
    // Written as a negation so that NaN is refused as well; id <= 0 would let it through.
    if (!(id > 0)) throw new UnexpectedAnswer('id expected');
    return id;
  }
}
