import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { reportFailure } from './failure';
import { watchScene } from './router';

/**
 * Something that a screen or a dialog must have before it can show anything. It waits, arrives, or fails and offers
 * another try; an answer that a newer question has overtaken is dropped.
 */
export class Load<Value> {
  value: Value | null = null;
  loading = false;
  failed = false;
  private request = 0;

  constructor(private readonly ask: () => Promise<Value>) {
    makeAutoObservable<this, 'request' | 'ask'>(
      this,
      { value: observableRef, request: false, ask: false },
      { autoBind: true },
    );
  }

  /** What is there stays in sight until the new value comes. */
  async start(): Promise<Value | undefined> {
    this.request += 1;
    const own = this.request;
    this.loading = true;
    this.failed = false;
    const stillHere = watchScene();
    try {
      const value = await this.ask();
      if (own !== this.request) return undefined;
      runInAction(() => (this.value = value));
      return value;
    } catch (error) {
      if (own !== this.request) return undefined;
      runInAction(() => (this.failed = this.value === null));
      if (stillHere()) reportFailure(error);
      return undefined;
    } finally {
      if (own === this.request) runInAction(() => (this.loading = false));
    }
  }

  /** Takes a value that came with something else. */
  set(value: Value): void {
    this.request += 1;
    this.value = value;
    this.loading = false;
    this.failed = false;
  }
}
