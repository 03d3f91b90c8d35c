/*
 * Drives `PagedList` through searches, filters, pages and failures, with answers that arrive in
 * whatever order a test picks. `slowList` keeps the open promises in `asked`, numbered in the
 * order of the requests, so a test can settle a newer one before an older one. After settling, a
 * test has to let the promises run (`idle`, or a step of the fake clock) before it looks at the
 * list. Toasts and the router are shared with the app's own modules, and the last tests use them
 * to see who is told what.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { idle, lastToast, testBackend } from '../../backend/testing';
import { toast } from '../platform/dialogs';
import { PagedList } from './PagedList';
import { router } from './router';

testBackend();

/** A list whose answers come when the test says so. */
function slowList() {
  // The list calls `load` before its first wait, so an entry is here as soon as `start`, `choose`
  // or `next` has returned. A question reads company, search, page; an empty search leaves two
  // spaces, as in `0  0`.
  const asked: { question: string; answer: (rows: string[]) => void; fail: () => void }[] = [];
  const list = new PagedList<string, { company: number }>({
    items: 2,
    filter: { company: 0 },
    tellsFirstPage: true,
    onLastPage: () => toast.warning('fin'),
    load: (search, page, { company }) =>
      new Promise((answer, reject) => {
        asked.push({ question: `${company} ${search} ${page}`, answer, fail: () => reject(new Error('lost')) });
      }),
  });
  return { list, asked };
}

it('searches in the company just chosen, though its rows are still on the way', async () => {
  const { list, asked } = slowList();
  void list.start();
  asked[0].answer(['a', 'b']);
  await idle();
  void list.choose({ company: 1 });
  // Three letters at once are more than typing adds, so this searches without a rest, and with
  // company 1 although `filter` still says 0.
  list.setSearch('arr');
  expect(asked.map(({ question }) => question)).toEqual(['0  0', '1  0', '1 arr 0']);
  asked[2].answer(['arroz']);
  // Request 2 is answered after request 3 was made, so its rows are dropped.
  asked[1].answer(['x', 'y']);
  await idle();
  expect([list.rows, list.filter, list.changing]).toEqual([['arroz'], { company: 1 }, false]);
});

it('keeps each of two filters that are chosen one right after the other', async () => {
  const asked: object[] = [];
  const list = new PagedList<string, { company: number; state: number }>({
    filter: { company: 0, state: 0 },
    load: async (_search, _page, filter) => {
      asked.push(filter);
      return [];
    },
  });
  void list.choose({ company: 1 });
  // The first choice is still on its way: the second is laid over `chosen`, not over `filter`, or
  // company 1 would be lost.
  await list.choose({ state: 2 });
  expect([asked.at(-1), list.filter]).toEqual([
    { company: 1, state: 2 },
    { company: 1, state: 2 },
  ]);
});

it('goes back to the company shown when the chosen one does not come, and asks again for a page that was lost', async () => {
  const { list, asked } = slowList();
  void list.start();
  asked[0].answer(['a', 'b']);
  await idle();
  void list.choose({ company: 1 });
  asked[1].fail();
  await idle();
  void list.next();
  asked[2].fail();
  // The failure has to be dealt with first: while `loading` is true, `next` does nothing.
  await idle();
  // `page` is still 0 after the failure, so page 1 is asked for again. Its single row is fewer
  // than the 2 of a full page, which ends the list.
  void list.next();
  asked[3].answer(['c']);
  await idle();
  expect(asked.slice(2).map(({ question }) => question)).toEqual(['0  1', '0  1']);
  expect([list.rows, list.more]).toEqual([['a', 'b', 'c'], false]);
});

it('says in its box what the rows were searched for, when those of another company do not come', async () => {
  const { list, asked } = slowList();
  list.setSearch('arroz');
  asked[0].answer(['arroz']);
  await idle();
  // Set directly, the box is emptied without a search. The failed choice then puts back `shown`,
  // the word that the rows belong to.
  list.search = '';
  void list.choose({ company: 1 });
  asked[1].fail();
  await idle();
  expect([list.search, list.rows, list.filter]).toEqual(['arroz', ['arroz'], { company: 0 }]);
});

it('shows once what a newer row pushed to the next page, whose last rows count as its own', async () => {
  const pages = [
    [{ id: 4 }, { id: 3 }, {}],
    [{ id: 3 }, {}, { id: 2 }],
  ];
  const list = new PagedList<{ id?: number }>({
    items: 3,
    load: async (_search, page) => pages[page],
  });
  await list.start();
  await list.next();
  // Row 3 is known and left out. A row without an `id` is compared as an object, so the second
  // `{}` stays. `more` counts the 3 rows that came, not the 2 that were added.
  expect([list.rows, list.more]).toEqual([[{ id: 4 }, { id: 3 }, {}, {}, { id: 2 }], true]);
});

describe('typing', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  // Each letter comes 200 ms after the one before, which is less than the rest of 500 ms, so each
  // starts the wait anew.
  const type = (list: { setSearch: (text: string) => void }, word: string) => {
    for (let end = 1; end <= word.length; end += 1) {
      list.setSearch(word.slice(0, end));
      vi.advanceTimersByTime(200);
    }
  };

  it('searches for the word in the box when it rests, and at once for one that comes whole', () => {
    const { list, asked } = slowList();
    type(list, 'clavo');
    expect(asked).toEqual([]);
    // With the 200 ms that `type` lets pass after the last letter, this makes the full 500.
    vi.advanceTimersByTime(300);
    for (const text of ['', 'hotel']) list.setSearch(text);
    expect(asked.map(({ question }) => question)).toEqual(['0 clavo 0', '0  0', '0 hotel 0']);
  });

  it('shows what was found for the last word, whichever answer comes last, and turns its pages', async () => {
    const { list, asked } = slowList();
    type(list, 'cla');
    vi.advanceTimersByTime(500);
    list.setSearch('clav');
    vi.advanceTimersByTime(500);
    asked[1].answer(['clavo', 'clavel']);
    // Lets the promises run without moving the clock on.
    await vi.advanceTimersByTimeAsync(0);
    asked[0].answer(['salchicha', 'clavo']);
    await vi.advanceTimersByTimeAsync(0);
    expect([list.rows, list.page]).toEqual([['clavo', 'clavel'], 0]);
    // A page that is on its way when the word changes belongs to the old one.
    void list.next();
    list.setSearch('clave');
    vi.advanceTimersByTime(500);
    // One row is a short page, yet no toast follows: a search begun by typing keeps quiet about
    // the end.
    asked[3].answer(['clavel']);
    asked[2].answer(['clavija']);
    await vi.advanceTimersByTimeAsync(0);
    expect([list.rows, list.page, lastToast()]).toEqual([['clavel'], 0, '']);
  });

  it('asks once when the search key comes first, and not at all for what a saved record has ended', () => {
    const { list, asked } = slowList();
    type(list, 'cla');
    // Asking for page 0 also stops the waiting timer, otherwise the same word would be asked for
    // twice.
    void list.start();
    list.setSearch('clav');
    // Stops the timer of "clav" and outdates the request for "cla", should that still be answered.
    list.replace(['nuevo']);
    vi.advanceTimersByTime(1000);
    expect([asked.map(({ question }) => question), list.rows]).toEqual([['0 cla 0'], ['nuevo']]);
  });
});

it('tells of the end only whoever is still there, and hides nothing by it', async () => {
  const { list, asked } = slowList();
  void list.start();
  // The scene is noted when the request starts, so leaving before the answer silences the toast.
  router.back();
  asked[0].answer([]);
  await idle();
  expect(lastToast()).toBe('');
  // While a toast is showing, a short first page isn't told, so the success stays readable.
  toast.success('¡Guardado!');
  void list.start();
  asked[1].answer([]);
  await idle();
  expect(lastToast()).toBe('¡Guardado!');
  toast.clear();
  void list.start();
  asked[2].answer([]);
  await idle();
  expect(lastToast()).toBe('fin');
});

it('tells of a failure only while the person is still there', async () => {
  const { list, asked } = slowList();
  void list.start();
  router.back();
  asked[0].fail();
  await idle();
  // `failed` is set even when nobody is told, because there are no rows to show yet.
  expect([list.failed, lastToast()]).toEqual([true, '']);
  void list.start();
  asked[1].fail();
  await idle();
  expect(lastToast()).toBe('¡Ha sucedido un error inesperado! / Intente nuevamente');
});
