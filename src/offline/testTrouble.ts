import { autorun } from 'mobx';
import { vi } from 'vitest';
import type { Dice } from '../../backend/dice';
import type { Engine } from '../platform/engine';
import { openTestEngine } from '../platform/testEngine';

const never = new Promise<never>(() => undefined);

/** One run of the app, until it is ended. */
interface Run {
  ended: boolean;
}

/**
 * A device on a bad day: the app is ended at any moment, its disk is full, its connection is cut, and answers get lost,
 * are wrong or come when nobody waits any more. Each start of the app knows only what is on the disk.
 */
export class TroubledDevice {
  /** How bad it is; 0 on a quiet day. */
  level = 0;
  private run: Run = { ended: true };
  private readonly late: (() => Promise<unknown>)[] = [];

  constructor(
    private readonly file: string,
    private readonly random: Dice,
    private readonly fetch: typeof globalThis.fetch,
  ) {}

  private happens(share: number): boolean {
    return this.random.chance() < this.level * share;
  }

  /** Modules loaded afresh, as in a new start of the app. */
  async start<Modules>(load: () => Promise<Modules>): Promise<Modules> {
    const run = { ended: false };
    this.run = run;
    globalThis.fetch = (url, options) => this.request(run, String(url), options);
    vi.resetModules();
    const { setEngine } = await import('../platform/database');
    setEngine(async () => this.openEngine(run));
    const { dialogs } = await import('../platform/dialogs');
    autorun(() => {
      const { question } = dialogs;
      if (question)
        queueMicrotask(() => question.answer(this.says(question.message) ? question.choices.length - 1 : 0));
    });
    return load();
  }

  /** The cashier knows her own sales: the one of the same second is the same. */
  private says(message: string): boolean {
    const [, own, other] = /dispositivo:\n(.{19}).*No\. \S+ (.{19})/s.exec(message) ?? [];
    return own ? own === other : this.random.chance() < 0.8;
  }

  /** Waits for the work, or for the end of the app. True when that ended first. */
  async survive(work: Promise<unknown>): Promise<boolean> {
    const { run } = this;
    let over = false;
    work.then(
      () => (over = true),
      () => (over = true),
    );
    while (!over && !run.ended) await new Promise((resolve) => setTimeout(resolve, 1));
    return run.ended;
  }

  /** What was given up arrives after all. */
  async deliver(): Promise<void> {
    for (const send of this.late.splice(0)) await send();
  }

  private openEngine(run: Run): Engine {
    const engine = openTestEngine(this.file);
    const guarded =
      <Arguments extends unknown[], T>(work: (...values: Arguments) => Promise<T>) =>
      async (...values: Arguments): Promise<T> => {
        if (run.ended) return never;
        if (this.happens(0.004)) {
          run.ended = true;
          await engine.closeAsync();
          return never;
        }
        if (this.happens(0.006)) throw new Error('database or disk is full');
        return work(...values);
      };
    return {
      getAllAsync: guarded(engine.getAllAsync) as Engine['getAllAsync'],
      runAsync: guarded(engine.runAsync),
      closeAsync: () => (run.ended ? never : engine.closeAsync()),
    };
  }

  private async request(run: Run, url: string, options?: RequestInit): Promise<Response> {
    if (run.ended) return never;
    const send = () => this.fetch(url, { ...options, signal: undefined });
    if (!this.happens(0.2)) {
      const response = await send();
      return run.ended ? never : response;
    }
    const kind = this.random.pick(['cut', 'refused', 'late', 'lost', 'wrong', 'page', 'ended'] as const);
    if (kind === 'refused' && /addOffline(Sale|Clients)/.test(url)) return new Response('0');
    if (kind === 'late') this.late.push(send);
    if (kind === 'cut' || kind === 'refused' || kind === 'late') throw new TypeError('Failed to fetch');
    await send();
    if (kind === 'wrong') return new Response('{"error":"server_error"}');
    if (kind === 'page') return new Response('<html>502</html>');
    if (kind === 'lost') throw new TypeError('Failed to fetch');
    run.ended = true;
    return never;
  }
}
