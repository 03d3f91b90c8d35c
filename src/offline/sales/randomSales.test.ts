/*
 * Plays a long day of sales on a device with a troubled connection against a test back end, then
 * compares both sides. Each round sells, uploads, and sometimes voids or refreshes, with chance
 * drawn from the seed. `use` runs each step and starts the app again when the device did not get
 * through it. At the end the connection is made good, what is left is uploaded, and sales,
 * customers and stock have to match. The sale's date serves as its identity throughout.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { dice } from '../../../backend/dice';
import { testBackend } from '../../../backend/testing';
import { decimal } from '../../api/answers';
import type { Row } from '../store/tables';
import { TroubledDevice } from '../testTrouble';

/** One number leads to the same day every time. */
const SEEDS = process.env.SEED ? [Number(process.env.SEED)] : [4, 5, 6];
/**
 * Compared between rounds only, so a day can end with a few sales more.
 */
const SALES = 340;

const bench = testBackend();
const realFetch = globalThis.fetch;
let folder = '';

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'store-'));
  // Only the clock is replaced; real timers go on, so waiting code still continues. The time
  // stands still until `pass` moves it.
  vi.useFakeTimers({ toFake: ['Date', 'performance'], now: new Date('2026-03-02T08:00:00') });
  await bench.signIn();
});
afterEach(() => {
  vi.useRealTimers();
  globalThis.fetch = realFetch;
  rmSync(folder, { recursive: true });
});

/**
 * Imported inside a function, so that the device decides when the app is loaded, at first and
 * after each breakdown.
 */
const load = async () => ({
  ...(await import('../store/store')),
  ...(await import('../store/documents')),
  ...(await import('../store/download')),
  ...(await import('../store/refresh')),
  ...(await import('../transfer/Transfer')),
  ...(await import('../testLines')),
  ...(await import('./SalesOffline')),
});
type App = Awaited<ReturnType<typeof load>>;

const pass = (seconds: number) => vi.advanceTimersByTime(seconds * 1000);
/**
 * Local time in the form `2026-03-02 08:00:00`. `toISOString` writes UTC, so the offset is taken
 * off first: at UTC-6 it is 360 minutes, which turns 14:00 UTC back into 08:00.
 */
const now = () =>
  new Date(Date.now() - new Date().getTimezoneOffset() * 60_000).toISOString().slice(0, 19).replace('T', ' ');

/** All that there is of a product, counted in its smallest part. */
const partsOf = (row: object | undefined): number => {
  const { quantity, current_fragment_quantity, fragments_per_unit } = row as Record<string, unknown>;
  // Three units of 10 parts and 4 loose ones make 34. A product without fragments has no parts per
  // unit, and `|| 1` then counts whole units.
  return decimal(quantity) * (decimal(fragments_per_unit) || 1) + (decimal(current_fragment_quantity) || 0);
};

it.each(SEEDS)('loses no sale and registers none twice, whatever happens (%i)', { timeout: 600_000 }, async (seed) => {
  const random = dice(seed);
  const device = new TroubledDevice(join(folder, 'store.db'), random, realFetch);
  let app = await device.start(load);
  expect(await app.downloadStore(new app.Transfer())).toBe(true);
  expect(await app.openStore()).toBe(true);

  // Work receives the app as an argument, because `app` is replaced after a restart and a captured
  // one would belong to the run before.
  const use = async (work: (app: App) => Promise<unknown>) => {
    if (await device.survive(work(app))) app = await device.start(load);
  };
  const inputs = {
    company: bench.shop.companies[0],
    currencies: [],
    setting: { is_electronic_billing_enabled: 1 },
  };
  // Also the stock before the first sale, from which the last check subtracts what was sold.
  // Fragmented products come first so that sales in parts do occur.
  const goods = await app.store.all<Row<'product_company'>>(
    'SELECT * FROM product_company WHERE company_id = 1 ORDER BY is_fragmented DESC, id LIMIT 12',
  );
  // The back end has sales from the beginning; those after this position are the ones registered
  // by the test.
  const first = bench.shop.sales.length;
  /** When each sale was told to be stored. */
  const stored: string[] = [];
  /** Who bought, where it was a new client. */
  const buyers = new Map<string, string>();

  const sell = async ({ soldLine, saleHead, storeSale, newClient }: App) => {
    // Gives each sale a second of its own, without which two sales could share a date and the
    // checks could not tell them apart.
    pass(1);
    const date = now();
    const lines = [];
    for (let count = 1 + random(3); count > 0; count--) {
      const { product_id, is_fragmented } = random.pick(goods);
      const inFractions = is_fragmented === 1 && random.chance() < 0.5;
      const line = await soldLine(product_id ?? 0, 1 + random(inFractions ? 20 : 3), inFractions);
      lines.push({ ...line, discount_percent: random.pick([0, 0, 5]) });
    }
    const identification = random.chance() < 0.1 ? String(100000000 + random(1e8)) : '';
    // Noted before anything is stored, so the buyer is known even if the app breaks down between
    // storing the sale and saying so.
    if (identification) buyers.set(date, identification);
    const client_id = identification ? await newClient(identification) : null;
    const currency = random.pick([
      { currency_id: 29, currency_exchange: 1 },
      { currency_id: 2, currency_exchange: 0.002 },
    ]);
    await storeSale(saleHead(lines, { date, client_id, client_name: identification, ...currency }), lines);
    // Reached only when `storeSale` has finished. A sale cut off earlier may or may not be in the
    // store, and the test demands neither.
    stored.push(date);
  };

  while (stored.length < SALES) {
    device.level = random.pick([0.1, 0.3, 1]);
    for (let count = random(12); count > 0; count--) await use(sell);
    await use(({ SalesOffline }) => new SalesOffline(inputs).uploadAll('all'));
    if (random.chance() < 0.3) {
      await use(async ({ SalesOffline, store }) => {
        // Takes the latest sale in whatever state it is, so voiding also meets sales already
        // registered, voided or without an answer.
        const sale = await store.first<never>('SELECT * FROM sales ORDER BY id DESC');
        if (sale) await new SalesOffline(inputs).void(sale);
      });
    }
    // Three of the six choices are `undefined`, so about half of the rounds refresh nothing.
    const group = random.pick([undefined, undefined, undefined, 'products', 'clients', 'settings'] as const);
    if (group) await use(({ refreshStore, Transfer }) => refreshStore(group, new Transfer()));
    // What was given up may still arrive, but not minutes later.
    if (random.chance() < 0.5) {
      await device.deliver();
      pass(180);
    }
  }

  // The line is good again.
  device.level = 0;
  await device.deliver();
  const left = () => app.store.all('SELECT id FROM sales WHERE is_active = 1 AND is_sync = 0');
  // Several rounds, since a sale may still be open after one. The three minutes before each give
  // open tries time to pass; the loop stops early when nothing is left.
  for (let round = 0; round < 5 && (await left()).length > 0; round++) {
    pass(180);
    await new app.SalesOffline(inputs).uploadAll('all');
  }
  expect(await left()).toEqual([]);

  const sales = await app.store.all<Row<'sales'>>('SELECT * FROM sales ORDER BY id');
  const registered = bench.shop.sales.slice(first);
  // None lost: whoever was told that it is stored finds it.
  const dates = new Set(sales.map(({ date }) => date));
  // Checked in one direction only: the store may hold sales whose storing was cut off before it
  // was confirmed.
  expect(stored.filter((date) => !dates.has(date))).toEqual([]);
  // None twice, and none that was voided.
  const active = sales.filter(({ is_active }) => is_active === 1).map(({ date }) => date);
  // Sorted lists, not sets, so a sale registered twice shows up as one date too many.
  expect(registered.map(({ date }) => date).sort()).toEqual(active.sort());
  // Each for whom it was made, who is there once.
  for (const { date, client_id } of registered.filter(({ date }) => buyers.has(date))) {
    const found = bench.shop.customers.filter(({ identification }) => identification === buyers.get(date));
    // Comparing the whole list of ids checks two things at once: one customer has this
    // identification, and the sale names that one.
    expect(found.map(({ id }) => id)).toEqual([client_id]);
  }

  // Stock right to the smallest part, here and there.
  const lines = await app.store.all<Row<'sales_item'>>(
    'SELECT i.* FROM sales_item i JOIN sales s ON s.id = i.sales_id WHERE s.is_active = 1',
  );
  // Brings the back end's stock to the device, so that the comparison below covers both sides.
  expect(await app.refreshStore('products', new app.Transfer())).toBe(true);
  for (const before of goods) {
    const { product_id, fragments_per_unit } = before;
    // Counted in the smallest part, like `partsOf`: two whole units of 10 and 5 single parts make
    // 25. Voided sales are not in `lines`, so their goods have to be back in stock.
    const sold = lines
      .filter((line) => line.product_id === product_id)
      .reduce(
        (sum, { quantity, is_fragment }) => sum + Number(quantity) * (is_fragment ? 1 : fragments_per_unit || 1),
        0,
      );
    const here = await app.store.first('SELECT * FROM product_company WHERE product_id = ?', [product_id]);
    const there = bench.shop.products.find(({ id }) => id === product_id);
    expect([partsOf(there), partsOf(here as object)]).toEqual([partsOf(before) - sold, partsOf(before) - sold]);
  }
  await app.store.close();
});
