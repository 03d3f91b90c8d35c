import { isDone, whole } from '../api/answers';

/**
 * Sends a change that must not be made twice. After a try without a clear answer the next one first looks whether the
 * change was made: `made` then answers what the change would have answered, and otherwise nothing.
 */
export class Attempt {
  private inDoubt = false;

  async send<Answer>(change: () => Promise<Answer>, made: () => Promise<Answer | undefined>): Promise<Answer> {
    const earlier = this.inDoubt ? await made() : undefined;
    if (earlier !== undefined) return earlier;
    this.inDoubt = true;
    const answer = await change();
    this.inDoubt = !isDone(answer) && whole(answer) !== 0;
    return answer;
  }
}
