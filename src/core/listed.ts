import { whole } from '../api/answers';

/**
 * A record that only lists can tell: looked for in one after the other, such as a search for its number and one for its
 * name, since somebody may have changed either. Nothing when it isn't in any.
 */
export async function listed<Row extends { id: unknown }>(
  id: unknown,
  lists: readonly (() => Promise<Row[]>)[],
): Promise<Row | undefined> {
  for (const list of lists) {
    const found = (await list()).find((row) => whole(row.id) === whole(id));
    if (found) return found;
  }
  return undefined;
}
