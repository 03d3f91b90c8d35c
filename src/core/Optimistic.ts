import { compareStructural, makeAutoObservable, observableRef, runInAction } from 'mobx';
import { reportFailure } from './failure';

/** Stores a value, knowing what is stored now. True when the back end has it. */
type Send<Value> = (wanted: Value, stored: Value) => Promise<boolean>;

/**
 * Something that a person changes with one touch: a mark, a switch, a quantity. It shows at once and goes out one
 * request at a time, the newest state last; refused, it returns to what is stored, and the person is told.
 */
export class Optimistic<Value> {
  /** What is shown. */
  value: Value;
  /** A request runs. */
  busy = false;
  private stored: Value;
  /** The last request failed, and may have been done all the same: the next touch goes out whatever it says. */
  private inDoubt = false;
  private settled = Promise.resolve(true);

  constructor(
    stored: Value,
    private readonly send: Send<Value>,
  ) {
    this.value = stored;
    this.stored = stored;
    makeAutoObservable<this, 'stored' | 'inDoubt' | 'settled' | 'send'>(
      this,
      { value: observableRef, stored: false, inDoubt: false, settled: false, send: false },
      { autoBind: true },
    );
  }

  /** True when in the end the back end has what is shown. */
  set(value: Value): Promise<boolean> {
    this.value = value;
    if (!this.busy) {
      this.busy = true;
      this.settled = this.settle();
    }
    return this.settled;
  }

  /** What a reload has brought. While something is on its way, that answer may be older. */
  load(stored: Value): void {
    if (this.busy) return;
    this.learn(stored);
    this.value = stored;
  }

  /** For `send`: what the back end has, where it isn't what was wanted, or not all of it. */
  learn(stored: Value): void {
    this.stored = stored;
    this.inDoubt = false;
  }

  private async settle(): Promise<boolean> {
    let done = true;
    while (this.inDoubt || !compareStructural(this.value, this.stored)) {
      const wanted = this.value;
      let failure: unknown;
      try {
        done = await this.send(wanted, this.stored);
      } catch (error) {
        failure = error;
        done = false;
      }
      this.inDoubt = !done;
      if (done) this.learn(wanted);
      // Whoever has changed it again meanwhile gets another try.
      else if (this.value === wanted) {
        runInAction(() => (this.value = this.stored));
        reportFailure(failure);
        break;
      }
    }
    runInAction(() => (this.busy = false));
    return done;
  }
}
