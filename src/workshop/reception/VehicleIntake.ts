import { makeAutoObservable, runInAction } from 'mobx';
import { asList, asRecord, UnexpectedAnswer, whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { addOrder, addTaskResult, addVehicle, getRepairOrders } from '../../api/workshop/orders';
import type { RepairOrder, RepairOrderListItem } from '../../api/workshop/records';
import type { Page } from '../../api/workshop/request';
import { reportFailure } from '../../core/failure';
import { isSameText } from '../../core/text';

/** An id that the back end gave: without one nothing may go on, or an order would belong to no vehicle. */
function idIn(answer: unknown): number {
  const id = whole(answer);
  if (!(id > 0)) throw new UnexpectedAnswer('id expected');
  return id;
}

/** A new order answers with its id, or whole. */
const orderIdIn = (answer: unknown): number =>
  idIn(typeof answer === 'object' ? asRecord<Pick<RepairOrder, 'id'>>(answer).id : answer);

interface Found {
  vehicle_id: number;
  /** It has an open order, and gets one more. */
  inside: boolean;
}

async function findVehicle(plaque: string): Promise<Found> {
  if (!plaque) return { vehicle_id: 0, inside: false };
  const answer = asRecord<{ type: unknown; vehicle_id?: number }>(await addTaskResult(plaque));
  const type = whole(answer.type);
  if (type === Is.SEARCH_RESULT_NOT_FOUND) {
    return { vehicle_id: idIn(asRecord<{ result: unknown }>(await addVehicle(plaque)).result), inside: false };
  }
  const inside = type === Is.SEARCH_RESULT_EXISTING_ORDER;
  if (inside || type === Is.SEARCH_RESULT_EXISTING_VEHICLE) return { vehicle_id: idIn(answer.vehicle_id), inside };
  throw new UnexpectedAnswer('unknown result');
}

/** A vehicle comes in: its plate is found or kept, and it gets an order. */
export class VehicleIntake {
  visible = false;
  plaque = '';
  /** The vehicle has no plate. */
  selected = false;
  loading = false;
  private company_id = 0;
  /** A plate without an open order, until one was asked for and no answer came. */
  private doubt = '';

  constructor(
    private readonly is_carwash: number,
    private readonly onAdded: (order_id: number) => void,
  ) {
    makeAutoObservable<this, 'is_carwash' | 'onAdded'>(this, { is_carwash: false, onAdded: false }, { autoBind: true });
  }

  /** Begins empty, each time. */
  open(company_id: number): void {
    this.company_id = company_id;
    this.plaque = '';
    this.selected = false;
    this.visible = true;
  }

  /** Not while the back end is at work: its order would be opened after all. */
  close(): void {
    if (!this.loading) this.visible = false;
  }

  setPlaque(plaque: string): void {
    this.plaque = plaque;
  }

  toggleSelected(): void {
    this.selected = !this.selected;
    this.plaque = '';
  }

  async add(): Promise<void> {
    if (this.loading || !this.visible) return;
    this.loading = true;
    const { company_id, plaque } = this;
    try {
      const { vehicle_id, inside } = await findVehicle(plaque);
      const made = inside && this.doubt === plaque ? await this.findOrder() : undefined;
      if (!inside) this.doubt = plaque;
      const order_id = made ?? orderIdIn(await addOrder(company_id, vehicle_id, this.is_carwash));
      this.doubt = '';
      runInAction(() => (this.visible = false));
      this.onAdded(order_id);
    } catch (error) {
      reportFailure(error);
    } finally {
      runInAction(() => (this.loading = false));
    }
  }

  /** The order that an earlier try has made after all. */
  private async findOrder(): Promise<number | undefined> {
    const { company_id, plaque, is_carwash } = this;
    const answer = await getRepairOrders(plaque, company_id, 0, Is.ORDER_STATUS_PENDING, is_carwash);
    const rows = asList<RepairOrderListItem>(asRecord<Page<RepairOrderListItem>>(answer).result);
    return rows.find(({ vehicle }) => isSameText(vehicle?.plaque ?? '', plaque))?.id;
  }
}
