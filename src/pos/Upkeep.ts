import { makeObservable, observable, runInAction } from 'mobx';
import { companyDate } from '../core/calendar';
import { steadyTime } from '../core/clock';
import { sleep } from '../core/dates';
import { reportFailure } from '../core/failure';
import { poll } from '../core/poll';
import { toast, waiting } from '../platform/dialogs';
import { within } from '../platform/patience';
import type { CompanyData } from './CompanyData';

/** Milliseconds between two tries to load the company's data, and between two looks whether they are old. */
const PAUSE = 5000;
/** After so many milliseconds prices and rates may be others. */
const OLD = 10 * 60_000;
/** Nobody waits longer for them with a customer before him. */
const PATIENCE = 4000;

/** Loads the company's data when the sale screen opens, and keeps them up to date for as long as it stays open. */
export class Upkeep {
  loading = true;
  /** They did not come; they are asked for again by themselves. */
  failed = false;
  private isOpen = false;
  private nextTry: ReturnType<typeof setTimeout> | undefined;
  private stopLooking = (): void => undefined;
  /** When they came, by the date: another clock may stand still while the device sleeps. */
  private heard = 0;
  private day = '';
  private renewal: Promise<boolean> | undefined;
  /** The day on which somebody learned that he sells by old prices. */
  private told = '';

  constructor(
    private readonly data: CompanyData,
    private readonly around: {
      /** The first data are here. */
      loaded: () => Promise<unknown>;
      /** Whether nothing is being done with what they say. */
      isIdle: () => boolean;
    },
  ) {
    makeObservable(this, { loading: observable, failed: observable });
  }

  async open(): Promise<void> {
    this.isOpen = true;
    this.stopLooking = poll(PAUSE, async () => {
      if (this.isOld && this.around.isIdle()) await this.renew();
    });
    await this.load(reportFailure);
  }

  close(): void {
    this.isOpen = false;
    this.stopLooking();
  }

  /** Tries until it succeeds; a person is told of the first failure alone. */
  private async load(failed: (error: unknown) => void): Promise<void> {
    try {
      const start = await this.data.load();
      if (!this.isOpen || !this.loading) return;
      runInAction(() => {
        start();
        this.loading = false;
      });
      this.note();
      await this.around.loaded();
    } catch (error) {
      if (!this.isOpen) return;
      failed(error);
      runInAction(() => {
        this.failed = this.loading;
      });
      this.nextTry = setTimeout(() => this.isOpen && this.load(() => undefined), PAUSE);
    }
  }

  /** A person doesn't wait for the next try. */
  readonly retry = async (): Promise<void> => {
    clearTimeout(this.nextTry);
    runInAction(() => {
      this.failed = false;
    });
    await this.load(reportFailure);
  };

  private note(): void {
    this.heard = Date.now();
    this.day = this.today;
    this.told = '';
  }

  private get today(): string {
    return companyDate(this.data.company);
  }

  /** The screen has rested, or a new day has come. */
  get isOld(): boolean {
    return !this.loading && (this.day !== this.today || Math.abs(Date.now() - this.heard) > OLD);
  }

  /** Whether whoever sells something has to wait for them. */
  get isDue(): boolean {
    return this.isOld && this.told !== this.today;
  }

  /** The next look asks for them again. */
  expire(): void {
    this.heard = 0;
  }

  /** The same when they were asked for in vain a moment ago: nobody waits for that again. */
  expireQuietly(): void {
    this.expire();
    this.told = this.today;
  }

  private renew(): Promise<boolean> {
    this.renewal ??= this.data
      .renew()
      .then(
        () => {
          this.note();
          return true;
        },
        () => false,
      )
      .finally(() => {
        this.renewal = undefined;
      });
    return this.renewal;
  }

  /**
   * Before something is sold. The line may need a moment after the device slept; on a dead one nobody waits again: it is
   * said once, and what was heard last counts.
   */
  async bringUpToDate(): Promise<void> {
    if (!this.isDue) return;
    const end = steadyTime() + PATIENCE;
    const tries = async () => {
      while (!(await this.renew()) && steadyTime() < end) await sleep(500);
    };
    await waiting('Actualizando precios', () => within(PATIENCE, tries()));
    if (!this.isOld) return;
    this.told = this.today;
    toast.warning('¡No se pudieron actualizar los precios!', 'Se vende con los últimos que se recibieron', 6000);
  }
}
