import { makeAutoObservable, observable } from 'mobx';
import { isSet, refuseReport, UnexpectedAnswer, whole } from '../../api/answers';
import type { Value } from '../../api/pos';
import type { OrderServiceItem, RepairOrder, ServiceItemMechanicStatus } from '../../api/workshop/records';
import { namedList } from '../../api/workshop/request';
import {
  getStatusByServiceItem,
  updateOrderServiceItemStatus,
  updateRepairOrderMechanicTime,
} from '../../api/workshop/work';
import { RecordGone, reportFailure } from '../../core/failure';
import { Load } from '../../core/Load';
import { router } from '../../core/router';
import { queueOfOrder } from '../order';
import { saveAndLeave } from '../saveAndLeave';
import { Touches } from './Touches';

const MINUTES = 59;

/** Worked hours or minutes: a number, or what was typed when that is none. */
const isRead = (time: Value): time is number => typeof time === 'number';

type Part = 'hours' | 'minutes';

/** How far each mechanic of a job is, and how long he has worked on it. */
export class WorkStatus {
  readonly mechanics: Load<ServiceItemMechanicStatus[]>;
  readonly touches: Touches<ServiceItemMechanicStatus>;
  /** Those whose time was typed and not stored yet, and what of it. */
  private readonly typed = new Map<ServiceItemMechanicStatus, Set<Part>>();

  constructor(
    private readonly job: OrderServiceItem,
    private readonly order: RepairOrder,
  ) {
    this.touches = new Touches(
      order,
      ({ repair_order_mechanic_id }) => repair_order_mechanic_id,
      (mechanic) => this.readState(mechanic),
    );
    this.mechanics = new Load(async () => (await this.read()).map((row) => observable(row)));
    makeAutoObservable<this, 'job' | 'order' | 'typed'>(
      this,
      { mechanics: false, touches: false, job: false, order: false, typed: false },
      { autoBind: true },
    );
  }

  /** After the states that are on their way: those change the worked time too. */
  private read(): Promise<ServiceItemMechanicStatus[]> {
    return queueOfOrder(this.order).read(this.ask);
  }

  private async ask(): Promise<ServiceItemMechanicStatus[]> {
    const rows = namedList<ServiceItemMechanicStatus>(await getStatusByServiceItem(whole(this.job.order_item_id)));
    return rows.map((row) => ({
      ...row,
      array_status: row.array_status ?? [],
      hours: whole(row.hours) || 0,
      minutes: whole(row.minutes) || 0,
    }));
  }

  /** His time may have been typed here meanwhile. */
  private async readState({ repair_order_mechanic_id: id }: ServiceItemMechanicStatus) {
    const now = (await this.ask()).find((row) => row.repair_order_mechanic_id === id);
    return now && { array_status: now.array_status, duration: now.duration };
  }

  /** He has one state at a time, and any may follow any. */
  async setStatus(mechanic: ServiceItemMechanicStatus, status_id: number): Promise<void> {
    const array_status = mechanic.array_status.map((state) => ({
      ...state,
      is_select: whole(state.id) === status_id ? 1 : 0,
    }));
    const { user_id, repair_order_service_item_id: job_id } = mechanic;
    await this.touches.change(mechanic, { array_status }, async () => {
      const duration = await updateOrderServiceItemStatus(this.order.id, user_id, job_id, status_id);
      if (typeof duration !== 'string') throw new UnexpectedAnswer('duration expected');
      return { duration };
    });
  }

  /** Half an hour typed as "0,5" must not become five: what is no whole number stays in the field, and is marked. */
  setTime(mechanic: ServiceItemMechanicStatus, part: Part, text: string): void {
    const amount = /^\d*$/.test(text.trim()) ? Number(text) : text;
    mechanic[part] = part === 'minutes' && isRead(amount) ? Math.min(amount, MINUTES) : amount;
    this.typed.set(mechanic, new Set([...(this.typed.get(mechanic) ?? []), part]));
  }

  private async storeTimes(): Promise<boolean> {
    try {
      const now = await this.read();
      let gone = false;
      for (const [mechanic, parts] of this.typed) {
        const { repair_order_mechanic_id: id, hours, minutes } = mechanic;
        if (!isRead(hours) || !isRead(minutes)) continue;
        const stored = now.find((row) => row.repair_order_mechanic_id === id);
        if (!stored) {
          gone = true;
          continue;
        }
        // Both go out together: the one that nobody has typed here may be somebody else's.
        const timeOf = (part: Part) => whole((parts.has(part) ? mechanic : stored)[part]);
        refuseReport(await updateRepairOrderMechanicTime(id, timeOf('hours'), timeOf('minutes')));
        this.typed.delete(mechanic);
      }
      if (gone) throw new RecordGone();
      return this.typed.size === 0;
    } catch (error) {
      reportFailure(error);
      return false;
    }
  }

  /** The typed times go out with whoever leaves. */
  async back(): Promise<void> {
    if (!this.typed.size || (await saveAndLeave(() => this.storeTimes(), 'Guardando tiempo')))
      router.back({ refresh: 1 });
  }
}

export const isIn = ({ array_status }: ServiceItemMechanicStatus, status_id: number): boolean =>
  array_status.some(({ id, is_select }) => whole(id) === status_id && isSet(is_select));
