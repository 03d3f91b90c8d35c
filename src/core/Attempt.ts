import { isDone, whole } from '../api/answers';
import { ConnectionError } from '../api/request';
import { waiting } from '../platform/dialogs';
import { steadyTime } from './clock';
import { sleep } from './dates';

/** All records that say the same as what is being sent. */
type Find = () => Promise<readonly unknown[]>;

const PAUSE = 2000;
/** Milliseconds in which the back end may still be at work on what an ended app has sent. */
const SETTLING = 30_000;

/** Finds a record that wasn't there before. */
const newOne = (there: readonly number[], find: Find) => async () =>
  (await find()).map(whole).find((other) => !there.includes(other));

/** Sends what must not be done twice. A try without a clear answer may have been done: the next one looks first. */
export class Attempt {
  /** Set while that is not known: it looks for the record that the last try may have made. */
  private doubt?: () => Promise<unknown>;
  /** A record that was found so. */
  private found = 0;
  /** What stood there before the last try of `save`. */
  there: readonly number[] = [];
  /** Until then the back end may still be at work on the last try. */
  private settled = 0;

  constructor(
    /** For what takes the back end long, such as many pictures: what the wait says while a record may still come up. */
    private readonly looking?: string,
  ) {}

  /** `made` answers what the change would have answered, if it was made already, and otherwise nothing. */
  async send<Answer>(change: () => Promise<Answer>, made: () => Promise<Answer | undefined>): Promise<Answer> {
    const earlier = this.doubt ? await made() : undefined;
    return this.watch(made, earlier === undefined ? change : async () => earlier);
  }

  /** The record that a `save` without an answer has made; 0 when there is none. */
  async made(): Promise<number> {
    this.found ||= whole(await this.lookAgain()) || 0;
    return this.found;
  }

  /** Whether `save` goes on with a record that a try without an answer has made. */
  get isMade(): boolean {
    return this.found > 0;
  }

  /**
   * Saves a record that may be new. What an earlier try has made is corrected: the `find` that came with that try looks
   * for it, because the form may say something else by now. A record that stood there before the try, however alike, is
   * somebody else's: it stays as it is, and the back end says whether there may be another.
   */
  async save<Answer>(id: number, find: Find, send: (id: number) => Promise<Answer>): Promise<Answer> {
    if (id) return send(id);
    if (await this.made()) return send(this.found);
    this.there = (await find()).map(whole);
    return this.watch(newOne(this.there, find), () => send(0));
  }

  /** Goes on with a `save` that had no answer when the app ended: of a new record, or of one that was found by then. */
  resume({ id, there }: { id: number; there: readonly number[] }, find: Find): void {
    this.found = id;
    this.doubt = newOne(there, find);
    this.settled = steadyTime() + SETTLING;
  }

  private async lookAgain(): Promise<unknown> {
    const { doubt, looking } = this;
    if (!looking || steadyTime() > this.settled) return doubt?.();
    return waiting(looking, async () => {
      let found = await doubt?.();
      while (!found && steadyTime() <= this.settled) {
        await sleep(PAUSE);
        found = await doubt?.();
      }
      return found;
    });
  }

  private async watch<Answer>(find: () => Promise<unknown>, send: () => Promise<Answer>): Promise<Answer> {
    this.doubt = find;
    const answer = await send().catch((error) => {
      this.settled = steadyTime() + (error instanceof ConnectionError ? error.settling : 0);
      throw error;
    });
    if (isDone(answer) || whole(answer) <= 0) this.doubt = undefined;
    return answer;
  }
}
