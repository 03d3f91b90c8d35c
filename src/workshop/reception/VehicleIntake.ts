import { makeAutoObservable, runInAction } from 'mobx';
import { asRecord, UnexpectedAnswer, whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { addOrder, addTaskResult, addVehicle } from '../../api/workshop/orders';
import type { RepairOrder } from '../../api/workshop/records';
import { reportFailure } from '../../core/failure';

/** An id that the back end gave: without one nothing may go on, or an order would belong to no vehicle. */
function idIn(answer: unknown): number {
  const id = whole(answer);
  if (!(id > 0)) throw new UnexpectedAnswer('id expected');
  return id;
}

/** A new order answers with its id, or whole. */
const orderIdIn = (answer: unknown): number =>
  idIn(typeof answer === 'object' ? asRecord<Pick<RepairOrder, 'id'>>(answer).id : answer);

async function vehicleOf(plaque: string): Promise<number> {
  const answer = asRecord<{ type: unknown; vehicle_id?: number }>(await addTaskResult(plaque));
  const type = whole(answer.type);
  if (type === Is.SEARCH_RESULT_NOT_FOUND) {
    return idIn(asRecord<{ result: unknown }>(await addVehicle(plaque)).result);
  }
  // A vehicle that has an open order gets one more.
  if (type === Is.SEARCH_RESULT_EXISTING_ORDER || type === Is.SEARCH_RESULT_EXISTING_VEHICLE)
    return idIn(answer.vehicle_id);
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
      const vehicle_id = plaque ? await vehicleOf(plaque) : 0;
      const order_id = orderIdIn(await addOrder(company_id, vehicle_id, this.is_carwash));
      runInAction(() => (this.visible = false));
      this.onAdded(order_id);
    } catch (error) {
      reportFailure(error);
    } finally {
      runInAction(() => (this.loading = false));
    }
  }
}
