import { beforeEach, describe, expect, it, vi } from 'vitest';
import { idle, testBackend } from '../../backend/testing';
import { AppConfig } from '../core/config';
import { storedCompanies } from '../core/session';
import { dialogs } from '../platform/dialogs';
import { Pos } from './Pos';
import { PRODUCTS, TABLES } from './tabs';

const TAKE_AWAY = 4;
const bench = testBackend(7);
const asked = () => bench.requests.filter(({ path }) => path === 'pos/updatePos').map(({ body }) => body);
let pos: Pos;

beforeEach(async () => {
  AppConfig.COMPANY_TYPE_ID = 7;
  await bench.signIn();
  for (const setting of bench.shop.settings.values()) setting.show_table_grid = 0;
  pos = new Pos(storedCompanies()[0]);
  return () => pos.close();
});

it('asks every five seconds from the first load until the screen closes, and tells of no failure', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  try {
    const opened = pos.open();
    vi.advanceTimersByTime(5000);
    expect(asked()).toHaveLength(0);
    await opened;
    const { badges } = pos.documents;
    expect(badges.tables_badge).toBeGreaterThan(0);
    vi.advanceTimersByTime(5000);
    await vi.waitFor(() => expect(asked()).toHaveLength(2));
    bench.trouble.push({ path: 'pos/updatePos', answer: 'drop' });
    vi.advanceTimersByTime(5000);
    await vi.waitFor(() => expect(asked()).toHaveLength(3));
    expect([pos.documents.badges, dialogs.toasts]).toEqual([badges, []]);
    pos.close();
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
  const slow = documents.refresh();
  await documents.refresh();
  await slow;
  expect(asked()).toHaveLength(2);
});

describe('the list of a tab', () => {
  const rows = () => pos.documents.rows?.map(({ id }) => id);

  beforeEach(() => pos.open());

  it('keeps the pages that were opened, and begins anew in another room', async () => {
    const { documents } = pos;
    pos.selectTab(TABLES);
    await vi.waitFor(() => expect(rows()).toHaveLength(15));
    documents.showMore();
    await vi.waitFor(() => expect(rows()).toHaveLength(28));
    await documents.refresh();
    expect(rows()).toHaveLength(28);
    documents.selectLounge(2);
    expect(rows()).toBeUndefined();
    await vi.waitFor(() => expect(rows()).toHaveLength(9));
    expect(asked().at(-1)).toMatchObject({ tab_selected: TABLES, lounge_id: documents.lounges?.[2].id });
  });

  it('is not replaced by a late answer for another tab or an older search', async () => {
    bench.trouble.push({ path: 'pos/updatePos', delay: 80, times: 1 });
    pos.selectTab(TABLES);
    pos.selectTab(TAKE_AWAY);
    await vi.waitFor(() => expect(rows()?.length).toBeGreaterThan(0));
    const all = rows();
    await idle();
    expect(rows()).toEqual(all);

    bench.trouble.push({ path: 'pos/updatePos', delay: 80, times: 1 });
    const late = pos.documents.refresh();
    pos.setSearch(String(all?.[0]));
    pos.submitSearch();
    await late;
    expect(rows()).toEqual([all?.[0]]);
  });

  it('is left for the catalogue without a list', async () => {
    pos.selectTab(TABLES);
    pos.selectTab(PRODUCTS);
    await vi.waitFor(() => expect(asked().at(-1)).toMatchObject({ tab_selected: PRODUCTS }));
    expect(rows()).toBeUndefined();
  });
});
