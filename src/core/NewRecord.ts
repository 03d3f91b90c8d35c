import { whole } from '../api/answers';

/**
 * Saves a record that may be new. When an earlier try has no clear answer, it may be there already: `find` then looks
 * for it, and what is found is corrected, so that nothing is made twice.
 */
export class NewRecord {
  private inDoubt = false;

  async save<Answer>(
    id: number,
    find: () => Promise<number | null | undefined>,
    send: (id: number) => Promise<Answer>,
  ): Promise<Answer> {
    const known = id || (this.inDoubt ? await find() : 0) || 0;
    this.inDoubt = true;
    const answer = await send(known);
    this.inDoubt = Number.isNaN(whole(answer));
    return answer;
  }
}
