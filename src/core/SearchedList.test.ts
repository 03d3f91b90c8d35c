/*
 * Checks which question a searched list sends after typing, cancelling, failing and the change of
 * a day. `open` builds a list whose `ask` notes each question and answers with one row, the search
 * text itself, so the rows tell what they were asked for. The tests about "Hasta" set the date by
 * hand and compare the end of the period in the panel with the one that was sent.
 */
import { expect, it, vi } from 'vitest';
import { usualPeriod } from './period';
import { type Question, SearchedList } from './SearchedList';

const BEGINNING = { company_index: 0, search: '', start_date: '2026-01-01', end_date: '2026-01-31' };

function open(dropsEdits: boolean, filter: Question = BEGINNING) {
  const asked: string[] = [];
  const broken = new Set<string>();
  const searched = new SearchedList<string, Question>({
    filter,
    items: 1,
    dropsEdits,
    ask: async ({ company_index, search }, page) => {
      // Company, search and page: '1 tinta 0' is the first page of company 1 for "tinta", and '0
      // 1' the second page of company 0 without a search.
      asked.push(`${company_index} ${search} ${page}`);
      // `delete` is true only while the text is in the set, so a text fails once and the next try
      // with it succeeds.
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
  // The next page belongs to the rows shown, so it goes out without "tinta" in both cases. Only
  // the choice after it shows whether the typed text was kept.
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
  // The list stays with the question its rows came from, while the draft keeps what failed.
  expect([searched.list.filter, searched.draft.search]).toEqual([BEGINNING, 'tinta']);
  await searched.search();
  expect([searched.list.filter.search, searched.list.rows]).toEqual(['tinta', ['tinta']]);
});

it.each([
  ['what is cancelled in the panel takes back only what was changed there', true, '1 tinta 0'],
  ['what is typed and cancelled there counts with the next question', false, '1 papel 0'],
])('while a search is on its way %s', async (_, dropsEdits, next) => {
  const { searched, asked } = open(dropsEdits);
  await searched.list.start();
  searched.set({ search: 'tinta' });
  const search = searched.search();
  searched.openSearch();
  searched.set({ search: 'papel' });
  searched.closeSearch();
  // Where edits are dropped, the choice is made with the search still under way: cancelling must
  // go back to the question last sent, with "tinta", and not to that of the rows still shown.
  if (!dropsEdits) await search;
  await searched.choose({ company_index: 1 });
  expect(asked.slice(1)).toEqual(['0 tinta 0', next]);
});

it('of two choices that follow each other quickly both hold, or the panel goes back to what is shown', async () => {
  const { searched, broken } = open(false);
  await searched.list.start();
  // Both are called before either answer can come, so the second finds the list changing and
  // leaves `before` as it was: the state ahead of the first choice.
  const both = () => Promise.all([searched.choose({ company_index: 1 }), searched.choose({ search: 'tinta' })]);
  // Only the second question carries "tinta", yet its failure takes the company of the first back
  // too.
  broken.add('tinta');
  await both();
  expect([searched.list.filter, searched.draft]).toEqual([BEGINNING, BEGINNING]);
  await both();
  const chosen = { ...BEGINNING, company_index: 1, search: 'tinta' };
  expect([searched.list.filter, searched.draft]).toEqual([chosen, chosen]);
});

it('a day that was chosen in vain leaves "Hasta" moving on, though the panel is open by then', async () => {
  // Only `Date` is faked, so promises and timers run as usual. At 22:00 with an offset of -06:00
  // it is 04:00 of the next day in UTC: the period ends on 2026-12-31 only if the day is taken
  // where the company is.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-31T22:00:00-06:00') });
  const { searched, broken } = open(false, { company_index: 0, search: '', ...usualPeriod() });
  await searched.list.start();
  // Added after the start, so it is the choice below that fails and not the first load.
  broken.add('');
  const choice = searched.choose({ end_date: '2026-12-30' });
  // Opening the panel keeps the same filter object, as a chosen day has nothing to renew. By that
  // object `choose` sees that nobody has edited since, and takes the day back together with
  // `endsToday`.
  searched.openSearch();
  vi.setSystemTime(new Date('2027-01-01T07:00:00-06:00'));
  await choice;
  await searched.search();
  vi.useRealTimers();
  expect(searched.list.filter.end_date).toBe('2027-01-01');
});

it('"Hasta" moves on with the day, until somebody chooses another', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-31T22:00:00-06:00') });
  const asked: string[] = [];
  const searched = new SearchedList<string, Question>({
    filter: { company_index: 0, search: '', ...usualPeriod() },
    items: 1,
    dropsEdits: true,
    ask: async ({ end_date }, page) => {
      asked.push(`${end_date} ${page}`);
      return [''];
    },
    rowsOf: (answer) => answer,
  });
  searched.begin();
  // `begin` returns nothing to wait for, so the end of the load is watched instead.
  await vi.waitFor(() => expect(searched.list.loading).toBe(false));
  searched.openSearch();
  searched.set({ end_date: '2026-12-30' });
  // Cancelling also restores that the last day moves on, which the edit to 2026-12-30 had switched
  // off.
  searched.closeSearch();
  vi.setSystemTime(new Date('2027-01-01T07:00:00-06:00'));
  // A further page keeps the last day of the rows above it, 2026-12-31, though a new day has
  // begun. The search after it is the first to ask up to 2027-01-01.
  await searched.list.next();
  await searched.search();
  searched.openSearch();
  expect(searched.draft).toMatchObject({ start_date: '2026-12-01', end_date: '2027-01-01' });
  // This is no longer today, so from here on the day stays as chosen.
  searched.set({ end_date: '2026-12-31' });
  await searched.search();
  vi.useRealTimers();
  expect(asked).toEqual(['2026-12-31 0', '2026-12-31 1', '2027-01-01 0', '2026-12-31 0']);
});

it('yesterday can be chosen where a new day has begun over the list', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-31T22:00:00-06:00') });
  const searched = new SearchedList<string, Question>({
    filter: { company_index: 0, search: '', ...usualPeriod() },
    ask: async () => [''],
    rowsOf: (answer) => answer,
  });
  await searched.list.start();
  vi.setSystemTime(new Date('2027-01-01T07:00:00-06:00'));
  // The rows are there already, but a list that ends today is loaded again with the new day.
  searched.begin();
  await vi.waitFor(() => expect(searched.list.loading).toBe(false));
  expect(searched.draft.end_date).toBe('2027-01-01');
  // `set` compares with the renewed draft, which says 2027-01-01. The stored filter still says
  // 2026-12-31, and against that the choice would look like no change and the day would go on
  // moving.
  await searched.choose({ end_date: '2026-12-31' });
  vi.useRealTimers();
  expect([searched.draft.end_date, searched.list.filter.end_date]).toEqual(['2026-12-31', '2026-12-31']);
});
