import { within } from '../platform/patience';

/** Milliseconds: a change may take several requests on a slow line. */
const PATIENCE = 15_000;

/** One request at a time, in the order in which they were asked for: an older copy never overtakes a newer one. */
export class Queue {
  private last: Promise<unknown> = Promise.resolve();
  /** The last that nothing runs beside. */
  private alone = this.last;
  private failures = 0;

  /** Begins when all before it has ended, well or badly. What it sends it should read then, not before. */
  add<Answer>(work: () => Promise<Answer>): Promise<Answer> {
    const turn = this.last.then(work);
    this.last = this.counted(turn);
    this.alone = this.last;
    return turn;
  }

  /** For changes that don't touch each other: they run beside their like, and beside nothing that was added. */
  beside<Answer>(work: () => Promise<Answer>): Promise<Answer> {
    const turn = this.alone.then(work);
    this.last = Promise.all([this.last, this.counted(turn)]);
    return turn;
  }

  private counted(turn: Promise<unknown>): Promise<unknown> {
    return turn.catch(() => {
      this.failures += 1;
    });
  }

  /** Whether all that is on its way ends well. */
  async endsWell(): Promise<boolean> {
    const { failures } = this;
    await this.last;
    return failures === this.failures;
  }

  /**
   * Reads what the changes in it touch: after all that are on their way, and again when others began meanwhile, or the
   * answer would show them undone. Nothing waits for it, and it doesn't wait for a change that hangs.
   */
  async read<Answer>(ask: () => Promise<Answer>, patience = PATIENCE): Promise<Answer> {
    for (;;) {
      const { last } = this;
      await within(patience, last);
      if (last !== this.last) continue;
      const answer = await ask();
      if (last === this.last) return answer;
    }
  }

  /** For work that sends whatever is there when its turn comes: one that still waits serves all who ask meanwhile. */
  merged<Answer>(work: () => Promise<Answer>): () => Promise<Answer> {
    let waiting: Promise<Answer> | undefined;
    return () => {
      waiting ??= this.add(() => {
        waiting = undefined;
        return work();
      });
      return waiting;
    };
  }
}

const queues = new Map<string, Queue>();

/** The queue of a record, the same for every screen that changes it: a page that has closed may still be saving. */
export function queueOf(record: string): Queue {
  const queue = queues.get(record) ?? new Queue();
  queues.set(record, queue);
  return queue;
}
