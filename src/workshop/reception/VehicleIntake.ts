import { makeAutoObservable, runInAction } from 'mobx';
import { asRecord, UnexpectedAnswer, whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { addOrder, addTaskResult, addVehicle } from '../../api/workshop/orders';
import type { RepairOrder, RepairOrderListItem } from '../../api/workshop/records';
import { reportFailure } from '../../core/failure';
import { currentUser } from '../../core/session';
import { isSameText } from '../../core/text';
import { ask } from '../../platform/dialogs';
import { openOrder, saveVehicle } from '../order';
import { ordersOf, otherOrders } from './knownVehicle';

const NEW = Is.SEARCH_RESULT_NOT_FOUND;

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

const searchPlate = async (plaque: string) =>
  asRecord<{ type: unknown; vehicle_id?: number }>(await addTaskResult(plaque));

/** `onNew` is told that the plate goes onto the file. */
async function findVehicle(plaque: string, onNew: () => void): Promise<Found> {
  if (!plaque) return { vehicle_id: 0, inside: false };
  const answer = await searchPlate(plaque);
  const type = whole(answer.type);
  if (type === NEW) {
    onNew();
    return { vehicle_id: idIn(asRecord<{ result: unknown }>(await addVehicle(plaque)).result), inside: false };
  }
  const inside = type === Is.SEARCH_RESULT_EXISTING_ORDER;
  if (inside || type === Is.SEARCH_RESULT_EXISTING_VEHICLE) return { vehicle_id: idIn(answer.vehicle_id), inside };
  throw new UnexpectedAnswer('unknown result');
}

/** Whether the vehicle of a new order may get another plate: not when one of the two is another car's. */
async function mayCorrect(order: RepairOrder, plaque: string): Promise<boolean> {
  const { type } = plaque ? await searchPlate(plaque) : { type: NEW };
  return whole(type) === NEW && !(await otherOrders(order)).length;
}

/** The car that an order was asked for without an answer, and those that it had open until then. */
interface Doubt {
  company_id: number;
  /** As it was typed last for this car. */
  plaque: string;
  before: number[];
  /** Its plate was put on file here. */
  isNew?: boolean;
  /** The order that was found to be made. */
  made?: number;
  /** The window was closed since: another plate is another car. */
  left?: boolean;
}

/** A vehicle comes in: its plate is found or kept, and it gets an order. */
export class VehicleIntake {
  visible = false;
  plaque = '';
  /** The vehicle has no plate. */
  selected = false;
  loading = false;
  private company_id = 0;
  private doubt: Doubt | null = null;

  constructor(
    private readonly is_carwash: number,
    private readonly onAdded: (order_id: number) => void,
    /** The window is closed, and perhaps an order was made. */
    private readonly onLeft: () => void,
  ) {
    makeAutoObservable<this, 'is_carwash' | 'onAdded' | 'onLeft' | 'doubt'>(
      this,
      { is_carwash: false, onAdded: false, onLeft: false, doubt: false },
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

  /** Whoever goes on with an order of the list has seen what is there. */
  forget(): void {
    this.doubt = null;
  }

  /** Not while the back end is at work: its order would be opened after all. */
  close(): void {
    if (this.loading) return;
    this.visible = false;
    if (!this.doubt) return;
    this.doubt.left = true;
    this.onLeft();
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
    try {
      const order_id = (await this.findMade()) ?? (await this.addNew());
      if (!order_id) return;
      this.doubt = null;
      runInAction(() => (this.visible = false));
      this.onAdded(order_id);
    } catch (error) {
      reportFailure(error);
    } finally {
      runInAction(() => (this.loading = false));
    }
  }

  private async addNew(): Promise<number> {
    const { company_id, plaque } = this;
    let isNew = this.doubt?.plaque === plaque && this.doubt.isNew;
    const { vehicle_id, inside } = await findVehicle(plaque, () => {
      isNew = true;
      this.doubt = { company_id, plaque, before: [], isNew };
    });
    const before = inside || !vehicle_id ? await this.openOrders(plaque) : [];
    this.doubt = { company_id, plaque, before, isNew };
    return orderIdIn(await addOrder(company_id, vehicle_id, this.is_carwash));
  }

  /** The order that an earlier try has made after all, with the plate that was corrected since. 0 when nothing is wanted. */
  private async findMade(): Promise<number | undefined> {
    const { doubt, company_id, plaque } = this;
    if (!doubt || (doubt.left && (doubt.plaque !== plaque || doubt.company_id !== company_id))) return undefined;
    // Whoever left and comes back without a plate may bring the next car: nothing tells it from the first one.
    const mayBeNext = doubt.left && !plaque;
    doubt.left = mayBeNext;
    const findOrder = async () => (await this.openOrders(doubt.plaque)).find((id) => !doubt.before.includes(id));
    doubt.made ??= (await findOrder()) ?? (await this.orderMistyped(doubt));
    if (!doubt.made) return undefined;
    const order = await openOrder(company_id, doubt.made);
    const own = order.vehicle.plaque ?? '';
    const corrects = own !== plaque && (await mayCorrect(order, plaque));
    // Under another plate than its own it is the first car only where it was given that one to be corrected.
    const isFirst = isSameText(own, plaque) || (corrects && doubt.plaque === plaque);
    if (mayBeNext || !isFirst) {
      doubt.plaque = own;
      const more = await ask(
        '¡El primer ingreso sí se guardó!',
        `Hay una orden ${own ? `de la placa ${own}` : 'sin placa'} en la lista. ¿Desea agregar otra ${plaque ? `para la placa ${plaque}` : 'sin placa'}?`,
        'Agregar',
        corrects ? 'Corregir placa' : 'Cancelar',
      );
      if (more) return undefined;
      if (!corrects) return 0;
    }
    doubt.plaque = plaque;
    if (corrects && !(await saveVehicle(order, { plaque }))) throw new UnexpectedAnswer('plate not stored');
    return doubt.made;
  }

  /** A mistyped plate may be on file without an order: the car gets that one, to be corrected. */
  private async orderMistyped(doubt: Doubt): Promise<number | undefined> {
    const { company_id, plaque, is_carwash } = this;
    const { plaque: mistyped, isNew } = doubt;
    if (!isNew || plaque === mistyped || (plaque && whole((await searchPlate(plaque)).type) !== NEW)) return undefined;
    const { vehicle_id } = await searchPlate(mistyped);
    if (!(whole(vehicle_id) > 0)) return undefined;
    const order_id = orderIdIn(await addOrder(company_id, whole(vehicle_id), is_carwash));
    doubt.plaque = plaque;
    return order_id;
  }

  /** Those of the car; without a plate only its own person can have taken it in. */
  private async openOrders(plaque: string): Promise<number[]> {
    const orders = await ordersOf(plaque, this.company_id, Is.ORDER_STATUS_PENDING, this.is_carwash);
    const isOwn = ({ create_by_name }: RepairOrderListItem) =>
      !create_by_name || isSameText(create_by_name, currentUser()?.name);
    return orders.filter((order) => plaque || isOwn(order)).map(({ id }) => id);
  }
}
