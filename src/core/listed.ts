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

const PAGE = 50;

/**
 * The same where the lists are searched and come in pages: under each of its words, one page of each in turn, because
 * half a town may share a name or a number. An empty word stands for the whole list, for whoever may have got a new
 * name and number.
 */
export async function searched<Row extends { id: unknown }>(
  id: unknown,
  words: readonly unknown[],
  lists: readonly ((word: string, page: number) => Promise<Row[]>)[],
): Promise<Row | undefined> {
  const different = new Set(words.map((text) => String(text ?? '').trim()));
  const searches = new Set([...different].flatMap((word) => lists.map((list) => (page: number) => list(word, page))));
  for (let page = 0; searches.size > 0; page++) {
    for (const search of searches) {
      const rows = await search(page);
      const found = rows.find((row) => whole(row.id) === whole(id));
      if (found) return found;
      if (rows.length < PAGE) searches.delete(search);
    }
  }
  return undefined;
}
