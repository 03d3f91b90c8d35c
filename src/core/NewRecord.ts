import { isDone, whole } from '../api/answers';

type Find = () => Promise<number | null | undefined>;

/**
 * Saves a record that may be new. When an earlier try has no clear answer, it may be there already: the `find` that
 * came with that try then looks for it, and what is found is corrected, so that nothing is made twice.
 */
export class NewRecord {
  private doubt?: Find;

  async save<Answer>(id: number, find: Find, send: (id: number) => Promise<Answer>): Promise<Answer> {
    const known = id || (await this.doubt?.()) || 0;
    this.doubt = find;
    const answer = await send(known);
    if (isDone(answer) || whole(answer) <= 0) this.doubt = undefined;
    return answer;
  }
}
