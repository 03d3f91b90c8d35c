import type { Browser, Page } from 'playwright-core';
import { startBackend } from '../backend/server';
import type * as StoreModule from '../src/offline/store/store';
import type { Statements } from '../src/platform/database';
import { benchOffline } from './benchOffline';
import { button, openApp, signIn, TABLET } from './browser';
import { quantile } from './measure';

const PRODUCTS = 20_000;
const ROUNDS = 7;

/** Tables of the catalogue, with the paths that answer their rows. */
const CATALOGUE = {
  product: 'getOfflineProducts',
  product_company: 'getOfflineProductCompany',
  product_company_tax: 'getOfflineProductCompanyTax',
} as const;

declare global {
  var moduleHolding: (text: string) => unknown;
}

/** The built app keeps its modules to itself. This notes each as it is loaded, to be found by what its code holds. */
function noteModules(): void {
  type Factory = (...values: unknown[]) => void;
  const scope = globalThis as unknown as { __r: (id: number) => unknown };
  const known = new Map<number, Factory>();
  type Define = (factory: Factory, id: number, rest: unknown) => void;
  let define: Define | undefined;
  const noted: Define = (factory, id, rest) => {
    known.set(id, factory);
    define?.(factory, id, rest);
  };
  Object.defineProperty(globalThis, '__d', {
    configurable: true,
    set: (own: Define) => {
      define = own;
    },
    get: () => define && noted,
  });
  globalThis.moduleHolding = (text) => {
    const found = [...known].find(([, factory]) => String(factory).includes(text));
    return found && scope.__r(found[0]);
  };
}

async function openOfflineSale(page: Page): Promise<void> {
  await signIn(page);
  await button(page, 'Menu').click();
  await button(page, 'Facturar').click();
  await button(page, 'Sin conexión').click();
  await button(page, 'Siguiente').click();
  await button(page, 'Siguiente').click();
  await button(page, 'Descargar').click();
  await button(page, 'Mas').waitFor({ timeout: 120_000 });
}

interface Work {
  url: string;
  catalogue: typeof CATALOGUE;
  rounds: number;
}

/**
 * Runs in the page. Makes and fills the catalogue's tables from the back end's answers as the first download does, and
 * next to it by copying the same rows from other tables of the same file, with either journal: the faster one shows the
 * least that SQLite needs for them.
 */
async function fillAndCopy({ url, catalogue, rounds }: Work) {
  const { store, refill } = globalThis.moduleHolding('json_each') as typeof StoreModule;
  const tables = Object.keys(catalogue) as (keyof typeof catalogue)[];
  const answers = new Map<keyof typeof catalogue, Record<string, unknown>[]>();
  for (const table of tables) {
    const address = url.replace('PATH', catalogue[table]);
    const answer = await fetch(address, { method: 'POST', body: JSON.stringify({ companies: '[1]' }) });
    answers.set(table, await answer.json());
    await store.run(`CREATE TABLE bench_${table} AS SELECT * FROM ${table}`);
  }
  const times = { filled: [] as number[], copied: [] as number[], journalled: [] as number[] };
  const time = async (kind: keyof typeof times, work: (to: Statements) => Promise<void>) => {
    const start = performance.now();
    await store.transaction(work, kind === 'journalled' ? undefined : 'large');
    times[kind].push(performance.now() - start);
  };
  for (let round = 0; round < rounds; round++) {
    for (const table of tables) await store.run(`DROP TABLE ${table}`);
    await time('filled', (to) => refill(to, answers));
    // The same tables and indexes under other names.
    const made = await store.all<{ name: string; sql: string }>(
      `SELECT name, sql FROM sqlite_master WHERE tbl_name IN (${tables.map(() => '?').join(', ')}) ORDER BY type DESC`,
      tables,
    );
    const copies = made.map(({ name, sql }) => sql.replace(name, `copy_${name}`).replace(/ ON "?/, '$&copy_'));
    for (const kind of ['copied', 'journalled'] as const) {
      await time(kind, async (to) => {
        for (const sql of copies.filter((text) => text.startsWith('CREATE TABLE'))) await to.run(sql);
        for (const table of tables) await to.run(`INSERT INTO copy_${table} SELECT * FROM bench_${table}`);
        for (const sql of copies.filter((text) => text.startsWith('CREATE INDEX'))) await to.run(sql);
      });
      for (const table of tables) await store.run(`DROP TABLE copy_${table}`);
    }
  }
  return times;
}

/** How fast a large catalogue gets into the device's store, as a share of what bare SQLite does with the same rows. */
export async function benchStore(browser: Browser, tell: (name: string, value: number, unit: string) => void) {
  const backend = await startBackend({ app: 'dist' });
  const { products, users } = backend.shop;
  const own = products.filter(({ company_id }) => company_id === 1);
  for (let id = 1_000_000; own.length < PRODUCTS; id++) own.push({ ...own[id % 2000], id });
  backend.shop.products = own;

  const page = await openApp(browser, 'about:blank', TABLET);
  await page.addInitScript(noteModules);
  await page.goto(backend.url);
  await openOfflineSale(page);
  const url = `${backend.url}/api/v3/offline/PATH?token=${users[0].token}`;
  const { filled, copied, journalled } = await page.evaluate(fillAndCopy, {
    url,
    catalogue: CATALOGUE,
    rounds: ROUNDS,
  });
  const fill = quantile(filled, 0.5);
  const copy = Math.min(quantile(copied, 0.5), quantile(journalled, 0.5));
  tell('store_fill', fill, 'ms');
  tell('store_fill_share', (100 * copy) / fill, '%');
  await benchOffline(page, tell);
  await page.context().close();
  await backend.close();
}
