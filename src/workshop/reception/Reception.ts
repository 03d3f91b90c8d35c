import { makeAutoObservable } from 'mobx';
import { UnexpectedAnswer } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { RepairOrder } from '../../api/workshop/records';
import { reportFailure } from '../../core/failure';
import { router } from '../../core/router';
import { waiting } from '../../platform/dialogs';
import { isUpdateStep, moveOrder, noteStep, saveOrder } from '../order';
import { offerOrderEmail } from '../orderEmail';
import { saveAndLeave } from '../saveAndLeave';

/**
 * A page of a reception: a plain class that lives as long as the reception does, so that what was loaded, drawn or
 * refused is still there when somebody returns to it.
 *
 * It writes what is typed into the order at once. The reception notes the page's step, and posts the whole order at
 * every way out of the page; a page sends only what has a request of its own: the vehicle, parts, pictures.
 */
export interface Page {
  /** Each time it comes on show: the place to begin loading. */
  shown?: () => void;
  /**
   * At every way out, and once more at the end when it failed: sends what the back end doesn't have yet. False or an
   * error says that it still hasn't. What is sent about the order goes through `queueOfOrder`, and an answer that
   * belongs into the order is written there within the same work, before the next post reads it.
   */
  save?: () => Promise<boolean>;
}

export interface Place {
  /** The step that the order is at while the page is shown; null leaves it as it is. */
  step: number | null;
  page: Page;
}

/** Sends all that a page has changed. True when the back end has it; otherwise the person has been told. */
export async function savePage(order: RepairOrder, page: Page): Promise<boolean> {
  try {
    const own = (await page.save?.()) ?? true;
    if (!((await saveOrder(order)) && own)) throw new UnexpectedAnswer('not saved');
    return true;
  } catch (error) {
    reportFailure(error);
    return false;
  }
}

/** Takes a vehicle in, on pages that can be entered in any order. */
export class Reception<Places extends Record<string, Place> = Record<string, Place>> {
  readonly names: (keyof Places & string)[];
  position: number;
  private ending = false;
  private authorizing = false;
  /** How the latest save of each page that was left went. */
  private readonly saves = new Map<Page, Promise<boolean>>();

  constructor(
    readonly order: RepairOrder,
    readonly places: Places,
    /** Where the order goes on when its vehicle has been received. */
    private readonly onReceived: (order: RepairOrder) => void,
    /** The first page; else the one that was left open. */
    start: keyof Places & string,
  ) {
    this.names = Object.keys(places);
    this.position = this.names.indexOf(start);
    makeAutoObservable<this, 'ending' | 'saves' | 'onReceived'>(
      this,
      { order: false, places: false, names: false, ending: false, saves: false, onReceived: false },
      { autoBind: true },
    );
  }

  /** It ends with the client's authorisation: the order has none yet, and gets it here or on another device. */
  get open(): boolean {
    return this.authorizing || isUpdateStep(this.order.current_step);
  }

  get name(): keyof Places & string {
    return this.names[this.position];
  }

  get last(): boolean {
    return this.position === this.names.length - 1;
  }

  private get place(): Place {
    return this.places[this.name];
  }

  /** The page that is there now has come on show. */
  show(): void {
    const { step, page } = this.place;
    page.shown?.();
    if (step !== null) noteStep(this.order, step);
  }

  /** Nobody waits for the page that is left: it saves while the next one is used. */
  select(position: number): void {
    if (this.ending || position === this.position) return;
    void this.save(this.place.page);
    this.position = position;
    this.show();
  }

  private save(page: Page): Promise<boolean> {
    const saved = savePage(this.order, page);
    this.saves.set(page, saved);
    return saved;
  }

  /** The page on show, and those whose save failed when they were left. */
  private async saveAll(): Promise<boolean> {
    const { page } = this.place;
    const earlier = [...this.saves].filter(([other]) => other !== page);
    if (!(await this.save(page))) return false;
    for (const [other, saved] of earlier) {
      if (!(await saved) && !(await this.save(other))) return false;
    }
    return true;
  }

  /** Runs one way out of the reception at a time, and nothing else beside it. */
  private async end(work: () => Promise<void>): Promise<void> {
    if (this.ending) return;
    this.ending = true;
    try {
      await work();
    } finally {
      this.ending = false;
    }
  }

  /** "Atras" and the device's back button. What could not be saved is lost only when the person says so. */
  back(): Promise<void> {
    return this.end(async () => {
      if (await saveAndLeave(() => this.saveAll())) router.back({ refresh: 1 });
    });
  }

  /** To the repair of a vehicle that was received before. */
  goOn(): Promise<void> {
    return this.end(async () => {
      if (await saveAndLeave(() => this.saveAll())) this.onReceived(this.order);
    });
  }

  /** The client authorises what has been stored, signature included, and may have it by e-mail. */
  authorize(): Promise<void> {
    return this.end(async () => {
      const { order } = this;
      this.authorizing = true;
      if (!(await waiting('Autorizando recepción', async () => (await this.saveAll()) && this.storeAuthorized())))
        return;
      const { email } = order.client;
      if (email !== null && email !== undefined) await offerOrderEmail(order);
      this.onReceived(order);
    });
  }

  /** One that another device has taken further stays there. */
  private async storeAuthorized(): Promise<boolean> {
    try {
      await moveOrder(this.order, Is.STEP_AUTHORIZED, isUpdateStep);
      return true;
    } catch (error) {
      reportFailure(error);
      return false;
    }
  }
}
