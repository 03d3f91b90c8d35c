import { makeAutoObservable, observable, runInAction } from 'mobx';
import { asRecord, isSet, refuseReport, UnexpectedAnswer, whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { OrderServiceItem, RepairOrder } from '../../api/workshop/records';
import { namedList } from '../../api/workshop/request';
import {
  addOrderServiceItem,
  deleteOrderServiceItemJob,
  getServiceItemsByServiceAndOrder,
  type JobType,
  updateOrderServiceItemJobType,
  updateServiceItemNotes,
} from '../../api/workshop/work';
import { change } from '../../core/change';
import { RecordGone } from '../../core/failure';
import { isAlike } from '../../core/merged';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { queueOfOrder } from '../order';
import { orStored } from '../orStored';
import { tellIfPaid } from './paid';
import { Touches } from './Touches';

/** What a job has only while it is worked on. */
const NO_WORK = { total_mechanics: 0, total_products: 0, mechanics: [], status: Is.STATUS_PENDING };
const NO_JOB = { ...NO_WORK, order_item_id: 0, is_repair: 0, is_observation: 0, notes: '', total: 0, price_iva: 0 };

const isOnOrder = ({ order_item_id }: OrderServiceItem): boolean => whole(order_item_id) > 0;

/** Mechanics, state, price and products belong to what is repaired, not to what was only seen. */
export const isWorkedOn = (job: OrderServiceItem): boolean => isOnOrder(job) && isSet(job.is_repair);

/** The items of a service: each can be taken onto the order as a job, or as an observation. */
export class Jobs {
  readonly list: PagedList<OrderServiceItem>;
  /** Whose notes are being written. */
  noted: OrderServiceItem | null = null;
  readonly touches: Touches<OrderServiceItem>;

  constructor(
    readonly order: RepairOrder,
    readonly service: { id: number; name: string },
  ) {
    this.touches = new Touches(
      order,
      ({ id }) => id,
      (job) => this.read(job),
    );
    this.list = new PagedList({ load: (search) => queueOfOrder(order).read(() => this.fetch(search)) });
    makeAutoObservable(this, { list: false, touches: false, order: false, service: false }, { autoBind: true });
  }

  private async fetch(search = ''): Promise<OrderServiceItem[]> {
    const { company_id, id } = this.order;
    const rows = await getServiceItemsByServiceAndOrder(company_id, id, this.service.id, search);
    return namedList<OrderServiceItem>(rows).map((row) => observable(row));
  }

  private async read({ id }: OrderServiceItem): Promise<OrderServiceItem | undefined> {
    return (await this.fetch()).find((row) => row.id === id);
  }

  /** Repaired or only seen, never both; with neither it leaves the order. */
  async switch(job: OrderServiceItem, kind: 'is_repair' | 'is_observation', on: boolean): Promise<void> {
    const change = on ? { is_repair: 0, is_observation: 0, [kind]: 1 } : { [kind]: 0 };
    const stored = await this.touches.change(job, change, (wanted) => this.store(wanted));
    if (stored && isSet(job.is_repair)) void tellIfPaid(this.order);
  }

  /** What the back end has of the job afterwards. */
  private async store(job: OrderServiceItem): Promise<Partial<OrderServiceItem>> {
    const type: JobType = {
      is_repair: isSet(job.is_repair),
      is_observation: isSet(job.is_observation),
      is_review: isSet(job.is_review),
      order_id: this.order.id,
      service_item_id: job.id,
      order_service_item_id: whole(job.order_item_id) || 0,
      name: job.name,
    };
    if (!isOnOrder(job)) return this.add(type);
    if (type.is_repair || type.is_observation) {
      const answer = await updateOrderServiceItemJobType(type);
      refuseReport(answer);
      // Nothing changed, or another device has taken it off the order.
      if (whole(answer) === 0) return this.add({ ...type, order_service_item_id: 0 });
      return type.is_repair ? {} : NO_WORK;
    }
    refuseReport(await deleteOrderServiceItemJob(type.order_service_item_id));
    return NO_JOB;
  }

  /** One that is there already is shown as it is: another device has added it, or a try whose answer got lost. */
  private async add(type: JobType): Promise<Partial<OrderServiceItem>> {
    const onOrder = async () => (await this.fetch()).find((row) => row.id === type.service_item_id && isOnOrder(row));
    const known = await onOrder();
    if (known) return known;
    const added = asRecord<Partial<OrderServiceItem>>(await addOrderServiceItem(type));
    const order_item_id = whole(added.order_item_id);
    if (!(order_item_id > 0)) throw new UnexpectedAnswer('id expected');
    // Its price and quantity are known to the back end alone.
    const stored = await onOrder().catch(() => undefined);
    // Somebody else was quicker by a moment: with both, the client would pay twice.
    if (stored && whole(stored.order_item_id) !== order_item_id)
      refuseReport(await deleteOrderServiceItemJob(order_item_id));
    return stored ?? added;
  }

  openPeople(job: OrderServiceItem): void {
    router.open('mechanic', { service_item: job, order: this.order, action: Is.ACTION_SERVICE_ITEM });
  }

  openWork(scene: 'serviceStatus' | 'servicePrice' | 'productsOrder', job: OrderServiceItem): void {
    router.open(scene, { service_item: job, order: this.order });
  }

  writeNotes(job: OrderServiceItem): void {
    this.noted = job;
    void this.renewNotes(job).catch(() => undefined);
  }

  /** Somebody else may have written some since the list came. What is saved here meanwhile is newer. */
  private async renewNotes(job: OrderServiceItem): Promise<string | null> {
    const { notes } = job;
    const now = (await this.read(job)) ?? job;
    if (job.notes === notes) runInAction(() => (job.notes = now.notes));
    return now.notes;
  }

  closeNotes(): void {
    this.noted = null;
  }

  /** They stay open, as typed, until the back end has them. */
  async saveNotes(notes: string): Promise<void> {
    const job = this.noted;
    if (!job) return;
    const isStored = async () => isAlike(notes, await this.renewNotes(job));
    const send = async () => {
      const answer = await updateServiceItemNotes(this.order.id, job.service_item_id, notes);
      // Nothing changed, or another device has taken the job off the order.
      if (whole(answer) === 0 && !(await isStored())) throw new RecordGone();
      return refuseReport(answer);
    };
    const done = await change({ wait: 'Guardando nota', send: () => orStored(send, isStored) });
    if (!done) return;
    runInAction(() => (job.notes = notes));
    this.closeNotes();
  }
}
