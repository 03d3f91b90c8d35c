/*
 * Checks the regular request for badges and open lists, `pos/updatePos`, and how its answers fit
 * in with what the user does meanwhile. Each test gets its own Pos, most of them open it
 * themselves, and the cleanup closes it so that its timer doesn't run into the next test. Delays
 * and failures are queued in `bench.trouble`; the outcome is read from the lists, the badges and
 * the recorded requests. The shop behind the bench is shared, so settings are reset before each
 * test and added orders are taken out again.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { idle, testBackend } from '../../backend/testing';
import type { CompanySetting } from '../api/pos';
import { AppConfig } from '../core/config';
import { storedCompanies } from '../core/session';
import { dialogs } from '../platform/dialogs';
import { Pos } from './Pos';
import { PRODUCTS, TABLES, TAKE_AWAY } from './tabs';

const bench = testBackend(7);
/**
 * Bodies of the regular request alone, so its count is not disturbed by other calls.
 */
const asked = () => bench.requests.filter(({ path }) => path === 'pos/updatePos').map(({ body }) => body);
let pos: Pos;

beforeEach(async () => {
  AppConfig.COMPANY_TYPE_ID = 7;
  await bench.signIn();
  // Two tests below switch the floor plan on, and it must be off for the others.
  for (const setting of bench.shop.settings.values()) setting.show_table_grid = 0;
  pos = new Pos(storedCompanies()[0]);
  // Vitest runs a function returned from beforeEach as cleanup after the test, also when the test
  // failed.
  return () => pos.close();
});

it('asks every five seconds from the first load until the screen closes, and tells of no failure', async () => {
  // Only the interval is faked. Timeouts stay real, so whatever waits by them still moves on.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  try {
    const opened = pos.open();
    vi.advanceTimersByTime(5000);
    // Five seconds pass during the load without a request: the regular asking starts only after
    // it.
    expect(asked()).toHaveLength(0);
    await opened;
    const { badges } = pos.documents;
    expect(badges.tables_badge).toBeGreaterThan(0);
    vi.advanceTimersByTime(5000);
    // One request came with the opening and one with the first five seconds.
    await vi.waitFor(() => expect(asked()).toHaveLength(2));
    bench.trouble.push({ path: 'pos/updatePos', answer: 'drop' });
    vi.advanceTimersByTime(5000);
    await vi.waitFor(() => expect(asked()).toHaveLength(3));
    // The dropped third request leaves the old badges in place and shows no toast.
    expect([pos.documents.badges, dialogs.toasts]).toEqual([badges, []]);
    pos.close();
    // Twenty seconds would be four more rounds if closing had not stopped them.
    vi.advanceTimersByTime(20000);
    expect(asked()).toHaveLength(3);
  } finally {
    vi.useRealTimers();
  }
});

it('does not ask again while an answer is on its way', async () => {
  await pos.open();
  const { documents } = pos;
  bench.trouble.push({ path: 'pos/updatePos', delay: 100, times: 1 });
  // Not awaited, so that the next call meets a request under way. That call is left out: one
  // request from opening and this one make 2.
  const slow = documents.refresh();
  await documents.refresh();
  await slow;
  expect(asked()).toHaveLength(2);
});

it('brings a list of documents once, and their numbers with it', async () => {
  await pos.open();
  bench.requests.length = 0;
  pos.selectTab(6);
  await vi.waitFor(() => expect(pos.documents.rows).toHaveLength(2));
  await idle();
  // The list comes from its own request. The regular one names PRODUCTS as the tab although tab 6
  // is open, so the same list isn't asked for twice.
  expect([bench.requests.map(({ path }) => path), asked()]).toEqual([
    ['proform/getProforms', 'pos/updatePos'],
    [expect.objectContaining({ tab_selected: PRODUCTS })],
  ]);
});

describe('the lists of a restaurant', () => {
  // Functions rather than lists, because `pos` is replaced before each test.
  const { tables, takeAway } = {
    tables: () => pos.restaurant.lists.tables,
    takeAway: () => pos.restaurant.lists.takeAway,
  };
  const ids = (list: () => { rows: { id: number }[] | null }) => list().rows?.map(({ id }) => id);

  beforeEach(() => pos.open());

  it('are there with the connection when they did not load', async () => {
    bench.trouble.push({ path: '', answer: 'drop' });
    pos.selectTab(TAKE_AWAY);
    await idle();
    expect(takeAway().failed).toBe(true);
    bench.trouble.length = 0;
    // With the trouble gone, the regular request alone has to fill the list that failed.
    await pos.documents.refresh();
    expect(ids(takeAway)).not.toHaveLength(0);
  });

  it('keep the pages that were opened, and begin anew in another room', async () => {
    const { lists } = pos.restaurant;
    pos.selectTab(TABLES);
    await vi.waitFor(() => expect(ids(tables)).toHaveLength(15));
    await tables().next();
    // 15 from the first page and 13 from the second. The refresh after it must keep all 28 instead
    // of falling back to 15.
    expect(ids(tables)).toHaveLength(28);
    await pos.documents.refresh();
    expect(ids(tables)).toHaveLength(28);
    lists.selectLounge(2);
    // Checked before any answer can arrive: the tables of the former room have to go at once.
    expect(ids(tables)).toBeUndefined();
    await vi.waitFor(() => expect(ids(tables)).toHaveLength(9));
    await pos.documents.refresh();
    expect(ids(tables)).toHaveLength(9);
    expect(asked().at(-1)).toMatchObject({ tab_selected: TABLES, lounge_id: lists.lounges?.[2].id });
  });

  it('offer another page when more orders come in than the open ones hold', async () => {
    pos.selectTab(TAKE_AWAY);
    await vi.waitFor(() => expect(ids(takeAway)?.length).toBeGreaterThan(0));
    expect(takeAway().more).toBe(false);
    const [order] = bench.shop.documents.filter(({ kind, company_id }) => kind === 'take_away' && company_id === 1);
    // Copies keep the kind and company of a real order, so they belong to this list, and new ids
    // make them count as other orders.
    const more = Array.from({ length: 16 }, () => ({ ...order, id: bench.shop.nextId() }));
    bench.shop.documents.push(...more);
    await pos.documents.refresh();
    // The refresh only tells that there is more; the rows themselves come with next().
    expect(takeAway().more).toBe(true);
    await takeAway().next();
    expect(ids(takeAway)).toContain(more[15].id);
    bench.shop.documents = bench.shop.documents.filter((document) => !more.includes(document));
  });

  it('are not replaced by a late answer for another tab or an older search, and keep the rows that stay the same', async () => {
    pos.selectTab(TABLES);
    bench.trouble.push({ path: 'pos/updatePos', delay: 80, times: 1 });
    // Asked for while the tables are open and answered 80 ms later, when take-away is. The answer
    // must not land in the list that is open by then.
    const late = pos.documents.refresh();
    pos.selectTab(TAKE_AWAY);
    await vi.waitFor(() => expect(ids(takeAway)?.length).toBeGreaterThan(0));
    await late;
    const all = takeAway().rows;
    await pos.documents.refresh();
    // toBe wants the very same array: an answer without changes must not replace the rows.
    expect(takeAway().rows).toBe(all);

    bench.trouble.push({ path: 'pos/updatePos', delay: 80, times: 1 });
    // This one asks for the list without a search, and its late answer must not bring all orders
    // back over the single one found.
    const older = pos.documents.refresh();
    pos.search.set(String(all?.[0].id));
    pos.search.submit();
    await older;
    await idle();
    expect(takeAway().rows).toEqual([all?.[0]]);
  });
});

it('ignores an answer without what it must hold', async () => {
  await pos.open();
  const { badges } = pos.documents;
  bench.trouble.push({ path: '', answer: 'empty' });
  await pos.documents.refresh();
  // refresh() names `setting` as required, so an empty answer counts as a failure and the first 50
  // rows are put back.
  await pos.catalogue.refresh();
  expect([pos.documents.badges, !!pos.sale.setting, pos.catalogue.items.rows?.length]).toEqual([badges, true, 50]);
});

it('builds the rooms anew, and shows their tables, when the plan is switched on or off', async () => {
  await pos.open();
  const { lists } = pos.restaurant;
  pos.selectTab(TABLES);
  await vi.waitFor(() => expect(lists.tableRows).toHaveLength(15));
  const [first, second] = bench.shop.lounges;
  // Rooms are compared by name because "Todas", present only without the plan, moves each index by
  // one.
  const shown = () => [lists.lounges?.[0].name, lists.lounges?.[lists.loungeIndex].name, lists.tableRows?.length];
  // Spreading the current setting changes nothing but the plan, as when another screen hands the
  // settings back.
  const show = (plan: number) =>
    pos.returned({ refresh_setting: 1, setting: { ...(pos.sale.setting as CompanySetting), show_table_grid: plan } });
  show(1);
  await vi.waitFor(() => expect(shown()).toEqual([first.name, first.name, 14]));
  lists.selectLounge(1);
  await vi.waitFor(() => expect(shown()[2]).toBe(9));
  // The second room stays chosen although its place in the list changes.
  show(0);
  await vi.waitFor(() => expect(shown()).toEqual(['Todas', second.name, 9]));
});

it('shows the floor plan of one room, never all rooms over each other', async () => {
  // Has to be set before opening, since the settings come with the first load.
  for (const setting of bench.shop.settings.values()) setting.show_table_grid = 1;
  await pos.open();
  const { lists } = pos.restaurant;
  pos.selectTab(TABLES);
  await vi.waitFor(() => expect(lists.tableRows).toHaveLength(14));
  const [first] = bench.shop.lounges;
  expect(lists.lounges?.map(({ name }) => name)).not.toContain('Todas');
  // The plan draws a room as a whole, so it asks for up to 1000 tables of that room at once
  // instead of pages of 15.
  expect(bench.requests.findLast(({ path }) => path === 'table/getRestTableOrders')?.body).toMatchObject({
    lounge_id: first.id,
    items: 1000,
  });
});
