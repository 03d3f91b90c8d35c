import { makeAutoObservable } from 'mobx';
import { asList, isSet, whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { getAssetsByOrder, getCarParts } from '../../api/workshop/orders';
import type { OrderPart, RepairOrder, VehiclePart } from '../../api/workshop/records';
import { Load } from '../../core/Load';
import { waiting } from '../../platform/dialogs';
import { CarPart } from './CarPart';
import type { Page } from './Reception';

/** Parts that are stored at the same time. More would wait for the connection until they are given up. */
const LANES = 5;

/** What the vehicle had when it came in, and in which condition. Each mark is stored as soon as it is made. */
export class CarParts implements Page {
  readonly parts = new Load(() => this.load());
  /** The switch for all parts; it begins switched off, whatever is marked. */
  all = false;
  private selecting = false;

  constructor(private readonly order: RepairOrder) {
    makeAutoObservable<this, 'order' | 'selecting'>(
      this,
      { parts: false, order: false, selecting: false },
      { autoBind: true },
    );
  }

  /** The order's papers show the marked parts. */
  get inDocuments(): boolean {
    return isSet(this.order.is_assets_enable);
  }

  shown(): void {
    this.all = false;
    if (!this.parts.value) void this.parts.start();
  }

  /** Only with the marks that are there: a part that seems to have none would be added twice. */
  private async load(): Promise<CarPart[]> {
    const { id } = this.order;
    const parts = asList<VehiclePart>(await getCarParts());
    const onOrder = parts.length ? asList<OrderPart>(await getAssetsByOrder(id)) : [];
    const marked = new Map(onOrder.map((part) => [whole(part.id), part]));
    return parts.map((part) => new CarPart(id, part, marked.get(whole(part.id))));
  }

  showInDocuments(on: boolean): void {
    this.order.is_assets_enable = on ? 1 : 0;
  }

  /** Puts all parts that are missing on the order as good ones, or takes all off. */
  async selectAll(on: boolean): Promise<void> {
    if (this.selecting) return;
    this.selecting = true;
    this.setAll(on);
    const left = [...(this.parts.value ?? [])].reverse();
    const lane = async () => {
      for (let part = left.pop(); part; part = left.pop()) {
        if (await part.put(on ? Is.REVIEW_SERVICE_ITEM_GOOD : 0)) continue;
        // Without a connection the others would only fail one by one. The same switch tries again.
        left.length = 0;
        this.setAll(!on);
      }
    };
    await waiting(on ? 'Guardando' : 'Eliminando', () => Promise.all(Array.from({ length: LANES }, lane)));
    this.selecting = false;
  }

  private setAll(on: boolean): void {
    this.all = on;
  }

  /** Waits for the marks that are on their way; what was refused has returned to what it was. */
  async save(): Promise<boolean> {
    const settled = await Promise.all((this.parts.value ?? []).map((part) => part.settled()));
    return settled.every(Boolean);
  }
}
