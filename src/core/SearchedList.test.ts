import { expect, it } from 'vitest';
import { type Question, SearchedList } from './SearchedList';

const BEGINNING = { company_index: 0, search: '', start_date: '2026-01-01', end_date: '2026-01-31' };

function open(dropsEdits: boolean) {
  const asked: string[] = [];
  const broken = new Set<string>();
  const searched = new SearchedList<string, Question>({
    filter: BEGINNING,
    items: 1,
    dropsEdits,
    ask: async ({ company_index, search }, page) => {
      asked.push(`${company_index} ${search} ${page}`);
      if (broken.delete(search)) throw new Error('broken');
      return [search];
    },
    rowsOf: (answer) => answer,
  });
  return { searched, asked, broken };
}

it.each([
  [true, '1  0'],
  [false, '1 tinta 0'],
])('what is typed and then cancelled: forgotten %s', async (dropsEdits, next) => {
  const { searched, asked } = open(dropsEdits);
  await searched.list.start();
  searched.openSearch();
  searched.set({ search: 'tinta' });
  searched.closeSearch();
  await searched.list.next();
  await searched.choose({ company_index: 1 });
  expect(asked).toEqual(['0  0', '0  1', next]);
});

it('a search that failed keeps its words for another try, and the rows their own question', async () => {
  const { searched, broken } = open(true);
  await searched.list.start();
  broken.add('tinta');
  searched.openSearch();
  searched.set({ search: 'tinta' });
  await searched.search();
  expect([searched.list.filter, searched.draft.search]).toEqual([BEGINNING, 'tinta']);
  await searched.search();
  expect([searched.list.filter.search, searched.list.rows]).toEqual(['tinta', ['tinta']]);
});
