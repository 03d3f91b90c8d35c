import { makeAutoObservable } from 'mobx';
import { whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { getAssetsByOrder } from '../../api/workshop/orders';
import type { OrderPart, OrderProduct, OrderServiceItem, RepairOrder } from '../../api/workshop/records';
import { namedList } from '../../api/workshop/request';
import { getProductByOrder, getServiceItemsByServiceAndOrder } from '../../api/workshop/work';
import { change } from '../../core/change';
import { Load } from '../../core/Load';
import { router } from '../../core/router';
import type { SceneReturns } from '../../core/scenes';
import { toast } from '../../platform/dialogs';
import { moveOrder, ownJob, queueOfOrder } from '../order';
import { offerOrderEmail } from '../orderEmail';
import { saveAndLeave } from '../saveAndLeave';
import { Gallery } from './Gallery';
import type { Trade } from './trade';

const PICKUP = 'Desea enviar un email al cliente notificando que ya puede retirar el vehículo…';

/** All there is of an order whose vehicle was received, and the way to change it. */
export class Summary {
  readonly jobs: Load<OrderServiceItem[]>;
  readonly products: Load<OrderProduct[]>;
  readonly parts: Load<OrderPart[]>;
  readonly gallery: Gallery;

  constructor(
    readonly order: RepairOrder,
    readonly trade: Trade,
  ) {
    const { id, company_id } = order;
    const work = queueOfOrder(order);
    this.jobs = new Load(async () =>
      namedList(await work.read(() => getServiceItemsByServiceAndOrder(company_id, id, 0, ''))),
    );
    this.products = new Load(async () => namedList(await work.read(() => getProductByOrder(id))));
    this.parts = new Load(async () => namedList(await getAssetsByOrder(id)));
    this.gallery = new Gallery(order);
    makeAutoObservable(
      this,
      { jobs: false, products: false, parts: false, gallery: false, order: false, trade: false },
      { autoBind: true },
    );
  }

  start(): void {
    for (const part of [this.jobs, this.products, this.parts]) void part.start();
    void this.gallery.photos.stored.start();
  }

  /** Loads what a scene above may have changed. */
  returned({ refresh, action }: SceneReturns['summary' | 'summaryCarwash']): void {
    if (refresh !== 1) return;
    if (action === Is.ACTION_SERVICE_ITEM) this.reload(this.jobs);
    if (action === Is.ACTION_SERVICE_ITEM || action === Is.ACTION_PRODUCT) this.reload(this.products);
    if (action === Is.ACTION_PART_CAR) this.reload(this.parts);
  }

  /** What was there before is no longer so: when nothing comes, the section says it. */
  private reload(part: Load<unknown>): void {
    part.value = null;
    void part.start();
  }

  /** What is done; where observations have no place of their own they stand there too. */
  get services(): OrderServiceItem[] {
    return (this.jobs.value ?? []).filter(({ is_repair }) => !this.trade.observation || whole(is_repair) === 1);
  }

  get observations(): OrderServiceItem[] {
    return (this.jobs.value ?? []).filter(
      ({ is_repair, is_observation }) => whole(is_repair) !== 1 && whole(is_observation) === 1,
    );
  }

  openServices(): void {
    router.open(this.trade.scenes.services, { order: this.order });
  }

  openJob({ service_aux_id, name }: OrderServiceItem): void {
    router.open(this.trade.scenes.jobs, { service: { id: service_aux_id, name }, order: this.order });
  }

  openParts(): void {
    router.open(this.trade.scenes.parts, { order: this.order });
  }

  openProducts(): void {
    router.open('productsOrder', { service_item: ownJob(this.order), order: this.order });
  }

  openProduct(line: OrderProduct): void {
    const product = { ...line, name: line.description ?? line.name };
    router.open('productOrder', { product, service_item: ownJob(this.order), order: this.order });
  }

  /** From here on the register can bill the order, once the back end has it so. */
  async finish(): Promise<void> {
    const { order } = this;
    const isPending = (_now: number, { status_id }: RepairOrder) => whole(status_id) !== Is.ORDER_STATUS_FINISHED;
    const ready = await change({
      wait: 'Finalizando orden',
      send: async () =>
        (await queueOfOrder(order).endsWell()) ? moveOrder(order, Is.STEP_GENERATE_INVOICE, isPending) : 'incomplete',
    });
    if (ready === undefined) return;
    if (ready === 'incomplete') {
      // The bill would lack what was just added.
      toast.warning('¡La orden no se finalizó!', 'Un cambio no se guardó. Revise la orden e intente nuevamente', 6000);
      return;
    }
    if (!ready) {
      // Billed meanwhile: it would be billed again.
      toast.warning('Orden finalizada!');
      return this.back();
    }
    const { email } = order.client;
    if (email !== null && email !== undefined) await offerOrderEmail(order, PICKUP, 'Cancelar');
    return this.back();
  }

  /** A photo that did not arrive is lost only when the person says so. */
  async back(): Promise<void> {
    const { photos } = this.gallery;
    if (!photos.unsent || (await saveAndLeave(photos.save, 'Guardando fotos'))) router.back({ refresh: 1 });
  }
}
