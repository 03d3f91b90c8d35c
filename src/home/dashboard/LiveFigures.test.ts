/*
 * Runs LiveFigures against a test backend that records the requests and can be told to delay, drop
 * or spoil answers. The clock and the interval are faked, so a test moves time by hand and then
 * waits for the requests or figures that follow. The tests cover the range asked for, late and
 * failed answers, the refresh, and what permissions hide. Each starts signed in, with a new object
 * and an empty list of requests.
 */
import { when } from 'mobx';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { routes } from '../../../backend/routes';
import { idle, lastToast, testBackend } from '../../../backend/testing';
import type { Company } from '../../api/session';
import { getPermission } from '../../core/session';
import { dialogs } from '../../platform/dialogs';
import { preferences } from '../../platform/preferences';
import { menuSections } from '../menu/menuSections';
import { LiveFigures } from './LiveFigures';

const bench = testBackend();
const shop = { id: 1, currency: '₡' } as Company;
const branch = { id: 2, currency: '₡' } as Company;
let live: LiveFigures;

/**
 * Replaces the whole list of permissions, so a call without slugs takes all of them away.
 */
const allow = (...slugs: string[]) => preferences.set({ permission: slugs.map((slug) => ({ slug })) });
/**
 * Resolves at once if figures are there already. After selectTab it waits for the new ones,
 * because that method clears charts before it returns.
 */
const filled = () => when(() => live.charts !== null);
const tick = (seconds: number) => vi.advanceTimersByTime(seconds * 1000);
/**
 * Gives one text per request with the chosen fields of its body, in the order sent, so a whole
 * series can be compared at once.
 */
const asked = (...keys: string[]) =>
  bench.requests.map(({ body }) => keys.map((key) => (body as Record<string, unknown>)[key]).join(' '));

// The requests of signing in are thrown away so that counts start at zero. Only the date and the
// interval are faked; setTimeout and promises go on in real time.
beforeEach(async () => {
  await bench.signIn();
  bench.requests.length = 0;
  allow('seedashboardcharts');
  // A Sunday, shortly before midnight.
  vi.useFakeTimers({ now: new Date(2027, 0, 3, 23, 59, 45), toFake: ['Date', 'setInterval', 'clearInterval'] });
  live = new LiveFigures();
});

// The interval was made with the faked functions, so it is cleared before the real ones come back.
afterEach(() => {
  live.hide();
  vi.useRealTimers();
});

// Five requests are due: one from show, three from the tabs and one refresh. The last falls 30
// seconds after 23:59:45, at 00:00:15 on Monday, so both of its dates have moved to 4 January.
it('asks for the range of the tab, which ends today however long the screen is open', async () => {
  live.show(shop);
  await filled();
  for (const tab of [1, 2, 0]) {
    live.selectTab(tab);
    await filled();
  }
  tick(30);
  await vi.waitFor(() => expect(bench.requests).toHaveLength(5));
  expect(asked('company_id', 'company_type', 'start_date', 'end_date')).toEqual([
    '1 0 2027-01-03 2027-01-03',
    '1 0 2026-12-28 2027-01-03',
    '1 0 2027-01-01 2027-01-03',
    '1 0 2027-01-03 2027-01-03',
    '1 0 2027-01-04 2027-01-04',
  ]);
});

// For this company the day turns at 06:00 UTC: a minute before, the month still runs to 31
// January, and a minute after, it begins anew on 1 February. Choosing the same tab again is enough
// to ask again.
it("goes by the company's day, whatever zone the device is set to", async () => {
  vi.setSystemTime('2027-02-01T05:59:00Z');
  live.tab_index = 2;
  live.show({ ...shop, country_id: 47 });
  await filled();
  vi.setSystemTime('2027-02-01T06:01:00Z');
  live.selectTab(2);
  await filled();
  expect(asked('start_date', 'end_date')).toEqual(['2027-01-01 2027-01-31', '2027-02-01 2027-02-01']);
});

// The four dropped answers serve the four calls. A refresh stays quiet if the request before it
// failed, while load speaks up each time.
it('tells of a connection that stays away once, and again when somebody asks', async () => {
  bench.trouble.push({ path: 'home/getCharts', answer: 'drop', times: 4 });
  const told = async (ask: () => void) => {
    dialogs.toasts = [];
    ask();
    await idle();
    return dialogs.toasts.length;
  };
  expect(await told(() => live.show(shop))).toBe(1);
  expect(await told(() => tick(30))).toBe(0);
  expect(await told(() => tick(30))).toBe(0);
  expect(await told(() => void live.load())).toBe(1);
});

// The first two slugs are the ones seesSales looks for. The third isn't, so there the menu must
// have no such entry either.
it.each(['seepossold', 'viewreceivablelist', 'seeselesreport'])(
  'shows the way to the sales as the menu does (%s)',
  (slug) => {
    allow(slug);
    const menu = menuSections({ edition: 0, company: { country_id: 47 }, can: getPermission });
    expect(live.seesSales).toBe(menu.some(({ title }) => title === 'Ventas'));
  },
);

// Without the permission the request carries user 0, with it the id of the signed-in user, here 1.
it("asks for the user's own sales when they may see no others", async () => {
  live.show(shop);
  await filled();
  allow('viewtotalsbyuserdashboardandsaleshistory');
  live.selectTab(0);
  await filled();
  expect(asked('user_id')).toEqual(['0', '1']);
});

// The first request is held back for 120 ms and the change sends a second, which is answered
// first. Once the late one is in, charts must still be the same object and no toast may have
// appeared, even where the late one failed.
it.each([
  ['figures', 'company', undefined, () => live.show(branch)],
  ['figures', 'range', undefined, () => live.selectTab(2)],
  ['failure', 'company', 'drop', () => live.show(branch)],
] as const)('drops late %s of another %s', async (_what, _of, answer, change) => {
  bench.trouble.push({ path: 'home/getCharts', delay: 120, times: 1, answer });
  live.show(shop);
  await vi.waitFor(() => expect(bench.requests).toHaveLength(1));
  change();
  await filled();
  const { charts } = live;
  await idle();
  expect([bench.requests.length, live.charts === charts, lastToast()]).toEqual([2, true, '']);
});

describe('the refresh', () => {
  // The 90 seconds fire the timer three times, but the first refresh is still waiting for its
  // answer, so the other two send nothing. Once it is answered, the next 30 seconds bring a third
  // request.
  it('waits for a slow answer and keeps the figures in place meanwhile', async () => {
    live.show(shop);
    await filled();
    const { charts } = live;
    bench.trouble.push({ path: 'home/getCharts', delay: 100 });
    tick(90);
    await vi.waitFor(() => expect(bench.requests).toHaveLength(2));
    expect([bench.requests.length, live.charts === charts]).toEqual([2, true]);
    await when(() => live.charts !== charts);
    tick(30);
    await vi.waitFor(() => expect(bench.requests).toHaveLength(3));
  });

  // A copy of the shop has the same id and changes nothing. The branch restarts the timer, so at
  // 40 seconds, 20 after the change, no refresh is due yet. Showing the branch again after hide
  // asks at once but keeps its figures.
  it('starts anew with another company, rests while the screen is covered and goes on after', async () => {
    live.show(shop);
    await filled();
    tick(20);
    live.show({ ...shop });
    live.show(branch);
    await filled();
    tick(20);
    await idle();
    expect(asked('company_id')).toEqual(['1', '2']);
    const { charts } = live;
    live.hide();
    tick(120);
    await idle();
    expect(bench.requests).toHaveLength(2);
    live.show(branch);
    expect(live.charts).toBe(charts);
    await vi.waitFor(() => expect(bench.requests).toHaveLength(3));
  });

  // After a failed first load the timer still runs, so the next refresh fills in the figures and
  // clears both flags without anyone asking.
  it.each([
    ['drop', '¡Error de conexión! / Revisa tu conexión a internet'],
    ['html', '¡Ha sucedido un error inesperado! / Intente nuevamente'],
    ['error', '¡Ha sucedido un error inesperado! / Intente nuevamente'],
  ] as const)('mends a first load that failed (%s)', async (answer, told) => {
    bench.trouble.push({ path: 'home/getCharts', answer, times: 1 });
    live.show(shop);
    await vi.waitFor(() => expect(lastToast()).toBe(told));
    expect([live.failed, live.charts]).toEqual([true, null]);
    await idle();
    tick(30);
    await filled();
    expect([live.failed, live.loading]).toEqual([false, false]);
  });
});

// The permission is taken away after the figures have arrived, so the same charts are read twice:
// shown decides at each reading, without a new request.
it('shows only the popular products and services without the right to see figures', async () => {
  vi.useRealTimers();
  live.show(shop);
  live.selectTab(2);
  await filled();
  const all = live.shown;
  allow();
  expect(all?.popular_products).not.toHaveLength(0);
  expect(live.shown).toEqual({
    reservations: 0,
    active_clients: 0,
    orders: 0,
    credit_sales: 0,
    total_cash_sales: { cash: 0, card: 0, check: 0, transaction: 0 },
    total_credit_sales: { cash: 0, card: 0, check: 0, transaction: 0, pending: 0 },
    best_sellers: [],
    sold_categories: [],
    sold_products: [],
    popular_products: all?.popular_products,
    popular_services: all?.popular_services,
  });
});

// A null name becomes an empty text, a null list an empty one and a missing count 0. If the
// message were taken for figures, charts would be replaced by zeros, which the comparison by
// identity would catch.
it('reads an odd answer: names and lists may be missing, but a report of an error changes nothing', async () => {
  vi.useRealTimers();
  const original = routes.signedIn['home/getCharts'];
  routes.signedIn['home/getCharts'] = () => ({ sold_products: [{ name: null, total: 3 }], best_sellers: null });
  live.show(shop);
  await filled();
  const { charts } = live;
  expect(charts).toMatchObject({ sold_products: [{ name: '', total: 3 }], best_sellers: [], orders: 0 });
  routes.signedIn['home/getCharts'] = () => ({ message: 'Too Many Attempts.' });
  await live.load();
  expect(live.charts).toBe(charts);
  routes.signedIn['home/getCharts'] = original;
});
