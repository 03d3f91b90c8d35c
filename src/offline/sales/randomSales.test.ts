import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { autorun } from 'mobx';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { testBackend } from '../../../backend/testing';
import { decimal } from '../../api/answers';
import type { Engine } from '../../platform/database';
import type { Fields, Row } from '../store/tables';
import { openTestEngine } from '../testEngine';

/** One number leads to the same day every time. */
const SEEDS = process.env.SEED ? [Number(process.env.SEED)] : [4, 5, 6];
const SALES = 340;

function chance(seed: number) {
  let state = seed * 2654435761;
  const next = () => {
    state = (state + 0x6d2b79f5) | 0;
    let t = Math.imul(state ^ (state >>> 15), 1 | state);
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
  };
  const below = (limit: number) => Math.floor(next() * limit);
  return { next, below, pick: <T>(list: readonly T[]): T => list[below(list.length)] };
}

const never = new Promise<never>(() => undefined);

const bench = testBackend();
const realFetch = globalThis.fetch;
let folder = '';

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'store-'));
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-02T08:00:00') });
});
afterEach(() => {
  vi.useRealTimers();
  globalThis.fetch = realFetch;
  rmSync(folder, { recursive: true });
});

it.each(SEEDS)('loses no sale and registers none twice, whatever happens (%i)', { timeout: 120_000 }, async (seed) => {
  const random = chance(seed);
  /** How often something goes wrong; 0 on a quiet day. */
  let trouble = 0;
  let alive = { running: true };
  const late: (() => Promise<unknown>)[] = [];
  const pass = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);

  /** Statements of an app that was ended are never done. */
  const openEngine = async (): Promise<Engine> => {
    const own = alive;
    const engine = openTestEngine(join(folder, 'store.db'));
    const guarded =
      <Arguments extends unknown[], T>(work: (...values: Arguments) => Promise<T>) =>
      (...values: Arguments): Promise<T> => {
        if (!own.running) return never;
        if (random.next() < trouble * 0.004) {
          own.running = false;
          return engine.closeAsync().then(() => never);
        }
        if (random.next() < trouble * 0.006) {
          return Promise.reject(new Error('database or disk is full'));
        }
        return work(...values);
      };
    return {
      getAllAsync: guarded(engine.getAllAsync) as Engine['getAllAsync'],
      runAsync: guarded(engine.runAsync),
      closeAsync: async () => {
        if (own.running) await engine.closeAsync();
        own.running = false;
      },
    };
  };

  const fetchOf =
    (own: typeof alive): typeof fetch =>
    async (url, options) => {
      if (!own.running) return never;
      const send = () => realFetch(url, { ...options, signal: undefined });
      const answer = async (work: Promise<Response>) => {
        const response = await work;
        return own.running ? response : never;
      };
      if (random.next() >= trouble * 0.2) return answer(send());
      const kind = random.pick(['cut', 'lost', 'late', 'wrong', 'page', 'refused', 'killed'] as const);
      if (kind === 'late') late.push(send);
      if (kind === 'lost' || kind === 'wrong' || kind === 'page' || kind === 'killed') await send();
      if (kind === 'killed') {
        own.running = false;
        return never;
      }
      if (kind === 'wrong') return new Response('{"error":"server_error"}');
      if (kind === 'page') return new Response('<html>502</html>');
      if (kind === 'refused' && String(url).includes('addOfflineSale')) return new Response('0');
      throw new TypeError('Failed to fetch');
    };

  /** A new start of the app: all that it knows comes from the device. */
  async function start() {
    const own = { running: true };
    alive = own;
    globalThis.fetch = fetchOf(own);
    vi.resetModules();
    const { setEngine } = await import('../../platform/database');
    setEngine(openEngine);
    const { dialogs } = await import('../../platform/dialogs');
    // The cashier knows her own sales: the one of the same second is the same.
    autorun(() => {
      const { question } = dialogs;
      if (!question) return;
      const [, own = '', other = ''] = /Es del (.{19}).*del (.{19})/s.exec(question.message) ?? [];
      const yes = own ? own === other : random.next() < 0.8;
      queueMicrotask(() => question.answer(yes ? question.choices.length - 1 : 0));
    });
    const app = {
      ...(await import('../store/store')),
      ...(await import('../store/documents')),
      ...(await import('../store/download')),
      ...(await import('../store/refresh')),
      ...(await import('../transfer/Transfer')),
      ...(await import('./SalesOffline')),
      lines: await import('../../sale/lines'),
      totals: await import('../../sale/totals'),
    };
    return { app, own };
  }
  type App = Awaited<ReturnType<typeof start>>['app'];

  let { app, own } = await start();

  /** Does something in the app; when it ends meanwhile, starts it again. */
  async function use<T>(work: (app: App) => Promise<T>): Promise<T | undefined> {
    const ended = new Promise<undefined>((resolve) => {
      const look = () => (own.running ? setTimeout(look, 1) : resolve(undefined));
      look();
    });
    const result = await Promise.race([work(app).catch(() => undefined), ended]);
    if (!own.running) ({ app, own } = await start());
    return result;
  }

  await bench.signIn();
  ({ app, own } = await start());
  expect(await app.downloadStore(new app.Transfer())).toBe(true);
  expect(await app.openStore()).toBe(true);

  const company = bench.shop.companies[0];
  const before = new Map(bench.shop.products.map(({ id, ...product }) => [id, { ...product }]));
  const first = bench.shop.sales.length;

  const goods = await app.store.all<Row<'product'> & Row<'product_company'>>(
    `SELECT pc.*, p.* FROM product_company pc JOIN product p ON p.id = pc.product_id
     WHERE pc.company_id = 1 ORDER BY pc.is_fragmented DESC, p.id LIMIT 12`,
  );
  const taxes = new Map(bench.shop.products.map(({ id, selected_taxes }) => [id, selected_taxes]));
  const stored: { date: string; id: number }[] = [];

  async function sell({ lines, totals, storeSale, store, insert }: App): Promise<void> {
    pass(1);
    const chosen = Array.from({ length: 1 + random.below(3) }, (_, position) => {
      const product = random.pick(goods);
      const item = { ...product, selected_taxes: taxes.get(product.id) ?? [], modifiers: [] } as never;
      const place = { count: position + 1, currency: '₡' };
      const frag = product.is_fragmented === 1 && random.next() < 0.5;
      const line = frag
        ? lines.fractionLine(item, place, 1 + random.below(20), '')
        : lines.withQuantity(lines.catalogueLine(item, place), 1 + random.below(3));
      return { ...line, discount_percent: random.pick([0, 0, 5]) };
    });
    let client_id: number | null = random.next() < 0.3 ? bench.shop.customers[3].id : null;
    if (random.next() < 0.1) {
      const identification = String(100000000 + random.below(1e8));
      const blank = Object.fromEntries([]) as Fields<'client'>;
      client_id = await store.transaction(async (to) => {
        const id = await insert(to, 'client', {
          ...blank,
          name: `Nuevo ${identification}`,
          identification,
          identification_type: 1,
          is_new: 1,
        });
        await insert(to, 'client_company', {
          client_id: id,
          company_id: 1,
          created_by: 1,
          created_at: '',
          updated_at: '',
        });
        return id;
      });
    }
    const terms = { price_list: null, general_discount: null, service_charge: null, exempt: false };
    const rate = random.pick([1, 0.002]);
    const sum = totals.totalsOf(chosen, { ...terms, exoneration_percent: 0, country_id: 47 });
    const date = new Date(Date.now() - 6 * 3600_000).toISOString().slice(0, 19).replace('T', ' ');
    const head = {
      company_id: 1,
      sales_from_id: 7,
      is_active: 1,
      is_paid: 1,
      employee_id: 1,
      client_id,
      client_name: client_id ? 'Con nombre' : '',
      date,
      payment_type_id: 1,
      payed_with_cash: 1,
      amount_cash: sum.total * rate,
      payment: sum.total * rate,
      subtotal: sum.subtotal * rate,
      discount: sum.discount * rate,
      total: sum.total * rate,
      total_tax: sum.taxes * rate,
      electronic_billing_document_type: 4,
      currency_id: rate === 1 ? 1 : 2,
      currency_exchange: rate,
      is_sync: 0,
    } as unknown as Fields<'sales'>;
    const id = await storeSale(head, chosen);
    stored.push({ id, date });
  }

  const inputs = { company, currencies: [], setting: { is_electronic_billing_enabled: 1 } };
  while (stored.length < SALES) {
    trouble = random.pick([0.1, 0.3, 1]);
    for (let count = random.below(12); count > 0; count--) await use(sell);
    await use((now) => new now.SalesOffline(inputs).uploadAll('all'));
    if (random.next() < 0.3) {
      await use(async ({ SalesOffline, store }) => {
        const sale = await store.first<never>('SELECT * FROM sales ORDER BY id DESC');
        if (sale) await new SalesOffline(inputs).void(sale);
      });
    }
    if (random.next() < 0.2) {
      await use((now) =>
        now.refreshStore(random.pick(['products', 'clients', 'settings'] as const), new now.Transfer()),
      );
    }
    // What was given up may still arrive, but not minutes later.
    if (random.next() < 0.5) {
      for (const send of late.splice(0)) await send();
      pass(180);
    }
  }

  // The line is good again.
  trouble = 0;
  for (const send of late) await send();
  const left = () => app.store.all('SELECT * FROM sales WHERE is_active = 1 AND is_sync = 0');
  for (let round = 0; round < 5 && (await left()).length > 0; round++) {
    pass(180);
    await new app.SalesOffline(inputs).uploadAll('all');
  }
  expect(await left()).toEqual([]);

  const sales = await app.store.all<Row<'sales'>>('SELECT * FROM sales ORDER BY id');
  // None lost: whoever was told that it is stored finds it.
  const dates = new Set(sales.map(({ date }) => date));
  expect(stored.filter(({ date }) => !dates.has(date))).toEqual([]);
  // None twice, none that was voided.
  const registered = bench.shop.sales.slice(first).map(({ date }) => date);
  const active = sales.filter(({ is_active }) => is_active === 1).map(({ date }) => date);
  expect(registered.sort()).toEqual(active.sort());
  expect(bench.shop.sales.slice(first).filter(({ key_hacienda }) => !key_hacienda).length).toBeLessThan(SALES / 5);

  // Stock right to the unit, here and there.
  const fractions = ({ quantity, current_fragment_quantity, fragments_per_unit }: Record<string, unknown>) =>
    decimal(quantity) * (decimal(fragments_per_unit) || 1) + (decimal(current_fragment_quantity) || 0);
  const lines = await app.store.all<Row<'sales_item'>>(
    'SELECT i.* FROM sales_item i JOIN sales s ON s.id = i.sales_id WHERE s.is_active = 1',
  );
  expect(await app.refreshStore('products', new app.Transfer())).toBe(true);
  for (const { id } of goods) {
    const old = before.get(id) as Record<string, unknown>;
    const per = decimal(old.fragments_per_unit) || 1;
    const sold = lines
      .filter(({ product_id }) => product_id === id)
      .reduce((sum, { quantity, is_fragment }) => sum + (quantity ?? 0) * (is_fragment ? 1 : per), 0);
    const here = await app.store.first<Row<'product_company'>>('SELECT * FROM product_company WHERE product_id = ?', [
      id,
    ]);
    const there = bench.shop.products.find((product) => product.id === id) as unknown as Record<string, unknown>;
    expect([fractions(there), fractions(here as never)], String(id)).toEqual([
      fractions(old) - sold,
      fractions(old) - sold,
    ]);
  }
  await app.store.close();
});
