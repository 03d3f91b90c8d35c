import { makeAutoObservable, runInAction } from 'mobx';
import { asRecord, UnexpectedAnswer, whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { addOrder, addTaskResult, addVehicle } from '../../api/workshop/orders';
import type { RepairOrder, RepairOrderListItem } from '../../api/workshop/records';
import { reportFailure } from '../../core/failure';
import { currentUser } from '../../core/session';
import { isSameText } from '../../core/text';
import { ordersOf } from './knownVehicle';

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
  /** The car that an order was asked for without an answer, and those that it had open until then. */
  private doubt: { car: string; before: number[] } | null = null;

  constructor(
    private readonly is_carwash: number,
    private readonly onAdded: (order_id: number) => void,
  ) {
    makeAutoObservable<this, 'is_carwash' | 'onAdded' | 'doubt'>(
      this,
      { is_carwash: false, onAdded: false, doubt: false },
      { autoBind: true },
    );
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
      const open = inside || !vehicle_id ? await this.openOrders() : [];
      const car = `${company_id} ${plaque}`;
      const before = this.doubt?.car === car ? this.doubt.before : open;
      this.doubt = { car, before };
      // One that an earlier try has made after all.
      const made = open.find((id) => !before.includes(id));
      const order_id = made ?? orderIdIn(await addOrder(company_id, vehicle_id, this.is_carwash));
      this.doubt = null;
      runInAction(() => (this.visible = false));
      this.onAdded(order_id);
    } catch (error) {
      reportFailure(error);
    } finally {
      runInAction(() => (this.loading = false));
    }
  }

  /** Those of the car; without a plate only its own person can have taken it in. */
  private async openOrders(): Promise<number[]> {
    const { company_id, plaque, is_carwash } = this;
    const orders = await ordersOf(plaque, company_id, Is.ORDER_STATUS_PENDING, is_carwash);
    const isOwn = ({ create_by_name }: RepairOrderListItem) =>
      !create_by_name || isSameText(create_by_name, currentUser()?.name);
    return orders.filter((order) => plaque || isOwn(order)).map(({ id }) => id);
  }
}
