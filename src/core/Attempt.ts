import { isDone, whole } from '../api/answers';

type Find = () => Promise<number | null | undefined>;

/** Sends what must not be done twice. A try without a clear answer may have been done: the next one looks first. */
export class Attempt {
  /** Set while that is not known: it looks for the record that the last try may have made. */
  private doubt?: () => Promise<unknown>;
  /** A record that was found so. */
  private found = 0;

  /** `made` answers what the change would have answered, if it was made already, and otherwise nothing. */
  async send<Answer>(change: () => Promise<Answer>, made: () => Promise<Answer | undefined>): Promise<Answer> {
    const earlier = this.doubt ? await made() : undefined;
    return this.watch(made, earlier === undefined ? change : async () => earlier);
  }

  /**
   * Saves a record that may be new. What an earlier try has made is corrected: the `find` that came with that try looks
   * for it, because the form may say something else by now.
   */
  async save<Answer>(id: number, find: Find, send: (id: number) => Promise<Answer>): Promise<Answer> {
    if (!id && !this.found) this.found = ((await this.doubt?.()) as Awaited<ReturnType<Find>>) || 0;
    return this.watch(find, () => send(id || this.found));
  }

  private async watch<Answer>(find: () => Promise<unknown>, send: () => Promise<Answer>): Promise<Answer> {
    this.doubt = find;
    const answer = await send();
    if (isDone(answer) || whole(answer) <= 0) this.doubt = undefined;
    return answer;
  }
}
