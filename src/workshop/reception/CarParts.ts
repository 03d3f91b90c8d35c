import { makeAutoObservable } from 'mobx';
import { isSet } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { getCarParts } from '../../api/workshop/orders';
import type { RepairOrder, VehiclePart } from '../../api/workshop/records';
import { namedList } from '../../api/workshop/request';
import { Load } from '../../core/Load';
import { Queue } from '../../core/Queue';
import { waiting } from '../../platform/dialogs';
import { CarPart, type Marks, marksOf } from './CarPart';
import type { Page } from './Reception';

/** Parts that are stored at the same time. More would wait for the connection until they are given up. */
const LANES = 5;

/** What the vehicle had when it came in, and in which condition. Each mark is stored as soon as it is made. */
export class CarParts implements Page {
  readonly parts = new Load(() => this.load());
  /** The switch for all parts; it begins switched off, whatever is marked. */
  all = false;
  private selecting = false;
  /** One look serves all parts that ask for it at the same time. */
  private readonly marks: () => Promise<Marks>;

  constructor(private readonly order: RepairOrder) {
    this.marks = new Queue().merged(() => marksOf(order.id));
    makeAutoObservable<this, 'order' | 'selecting' | 'marks'>(
      this,
      { parts: false, order: false, selecting: false, marks: false },
      { autoBind: true },
    );
  }

  /** The order's papers show the marked parts. */
  get inDocuments(): boolean {
    return isSet(this.order.is_assets_enable);
  }

  /** Each time, because other devices mark parts too. */
  shown(): void {
    this.all = false;
    void this.parts.start();
  }

  /** Only with the marks that are there: a part that seems to have none would be added twice. */
  private async load(): Promise<CarPart[]> {
    const parts = this.parts.value ?? (await this.catalogue());
    const marks = parts.length ? await this.marks() : undefined;
    for (const part of parts) if (marks) part.load(marks);
    return parts;
  }

  private async catalogue(): Promise<CarPart[]> {
    return namedList<VehiclePart>(await getCarParts()).map((part) => new CarPart(this.order.id, part, this.marks));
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
    const all = () => Promise.all(Array.from({ length: LANES }, lane));
    await waiting(on ? 'Guardando' : 'Eliminando', all, 'Espere por favor...');
    this.selecting = false;
  }

  private setAll(on: boolean): void {
    this.all = on;
  }

  /** Waits for the marks that are on their way, and sends those again that were refused. */
  async save(): Promise<boolean> {
    const settled = await Promise.all((this.parts.value ?? []).map((part) => part.settled()));
    return settled.every(Boolean);
  }
}
