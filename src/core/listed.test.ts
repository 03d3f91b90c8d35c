/*
 * Searches a made-up town page by page and checks both the record found and the number of
 * requests, since a finished search must not be asked again.
 */
import { expect, it } from 'vitest';
import { searched } from './listed';

const town = Array.from({ length: 130 }, (_, id) => ({ id, name: `María ${id}` }));

// Id 999 costs four requests: one empty page for Marta, then 50, 50 and 30 rows for María. A page
// under 50 rows ends its search.
it.each<[string, id: unknown, words: string[], found: string | undefined, requests: number]>([
  ['by its own word at once', '7', ['María 7', 'María'], 'María 7', 1],
  ['behind others of the same name', 120, ['María'], 'María 120', 3],
  ['under another word, when one has changed', 5, ['Marta', 'María'], 'María 5', 2],
  ['among all, when everything has changed', 129, ['Marta', ''], 'María 129', 4],
  ['by his name, when the whole town has the same number', 129, ['', 'María 129'], 'María 129', 2],
  ['nowhere, when it was deleted', 999, ['Marta', 'María'], undefined, 4],
])('finds a record %s', async (_, id, words, found, requests) => {
  let asked = 0;
  const list = async (word: string, page: number) => {
    asked += 1;
    return town.filter(({ name }) => name.includes(word)).slice(page * 50, page * 50 + 50);
  };
  expect([(await searched(id, words, [list]))?.name, asked]).toEqual([found, requests]);
});
