/*
 * Follows Opening through its states: the first download, later visits, a company added
 * afterwards, a cut download, a store without products, a private window, a damaged file and one
 * that does not open. A new Opening stands for a new visit, while the store carries over what
 * earlier visits left in it. Where a question comes up, the promise of open is kept, the question
 * answered and only then the promise awaited. The tests of a damaged file need a real file,
 * because they overwrite its pages.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { testBackend } from '../../../backend/testing';
import { setEngine } from '../../platform/database';
import { network } from '../../platform/network';
import { openTestEngine } from '../../platform/testEngine';
import { storeSale } from '../store/documents';
import { store } from '../store/store';
import { saleHead, soldLine } from '../testLines';
import { answer, testDevice } from '../testStore';
import { Opening } from './Opening';

const bench = testBackend();
testDevice(bench);

/**
 * A count gives a row even when nothing matches, so a company without products yields 0 and not
 * undefined.
 */
const productsOf = async (company_id: number) =>
  (await store.first<{ n: number }>('SELECT count(*) AS n FROM product_company WHERE company_id = ?', [company_id]))?.n;

it('leads from the tutorial to a store, and later straight into it', async () => {
  const opening = new Opening(1);
  await opening.open();
  expect(opening.state).toBe('tutorial');
  await opening.download();
  expect(opening.state).toBe('ready');
  // A new object begins without any state of the first, so "ready" can only come from the store.
  const later = new Opening(1);
  await later.open();
  expect(later.state).toBe('ready');
});

it('offers the data of a company that came after the download', async () => {
  await bench.signIn('admin@tarvelo.cr');
  await (async () => {
    const first = new Opening(1);
    await first.open();
    await first.download();
  })();
  // The store exists by now but has no download noted for company 2, which is why open asks
  // instead of showing the tutorial.
  await bench.signIn('gerencia@tarvelo.cr');
  const opening = new Opening(2);
  const open = opening.open();
  await answer('Descargar');
  await open;
  expect(opening.state).toBe('ready');
  expect(await productsOf(2)).toBeGreaterThan(0);
});

it('offers them again when their download was cut, and opens no shop without products', async () => {
  await bench.signIn('admin@tarvelo.cr');
  const first = new Opening(1);
  await first.open();
  await first.download();
  await bench.signIn('gerencia@tarvelo.cr');
  // Cuts the request for the company's products once, so the first visit fails and the second gets
  // through.
  bench.trouble.push({ path: 'offline/getOfflineProductCompany', answer: 'drop', times: 1 });
  // Each inner list holds the answers of one visit; "Cancelar" answers the question that follows
  // the cut request.
  for (const ways of [['Descargar', 'Cancelar'], ['Descargar']]) {
    const opening = new Opening(2);
    const open = opening.open();
    for (const way of ways) await answer(way);
    await open;
    // Only the first visit has a second answer. It must end not ready and without products, the
    // other one ready and with them.
    expect([opening.state === 'ready', (await productsOf(2)) === 0]).toEqual(ways[1] ? [false, true] : [true, false]);
  }
  // A single move home: the first visit left, the second did not.
  expect(bench.moves).toEqual([['replace home', {}]]);
  const later = new Opening(2);
  await later.open();
  expect(later.state).toBe('ready');
});

it('fills a store that was made before there were products, with the next connection', async () => {
  // Empties the shop's own array in place and keeps the products, so that they can be put back
  // later.
  const products = bench.shop.products.splice(0);
  const first = new Opening(1);
  await first.open();
  await first.download();
  bench.requests.length = 0;
  const early = new Opening(1);
  await early.open();
  // Asking whether there are products by now is allowed, but while there are none no download may
  // start; the paths of those requests begin with "offline/".
  expect([early.state, bench.requests.filter(({ path }) => path.startsWith('offline/'))]).toEqual(['ready', []]);
  bench.shop.products.push(...products);
  const online = vi.spyOn(network, 'online', 'get');
  // Without a connection the store opens as it is, still empty; with one the products are fetched
  // on the way in. Both visits end ready.
  for (const isOnline of [false, true]) {
    online.mockReturnValue(isOnline);
    const later = new Opening(1);
    await later.open();
    expect([later.state, !!(await productsOf(1))]).toEqual(['ready', isOnline]);
  }
  online.mockRestore();
});

it('says in a private window that it needs another one, and offers no other try', async () => {
  // Closed so that the next opening has to go through the engine that is set below.
  await store.close();
  setEngine(async () => {
    throw new Error('no files in a private window');
  });
  const opening = new Opening(1);
  await opening.open();
  // Set back before the expectation, so that a failure there does not leave the broken engine to
  // the tests that follow.
  setEngine(async () => openTestEngine());
  expect(opening.state).toBe('private');
});

describe('a broken file', () => {
  let folder = '';
  let file = '';
  beforeEach(async () => {
    folder = mkdtempSync(join(tmpdir(), 'store-'));
    file = join(folder, 'store.db');
    // The second function deletes the file, which a new start on a file that cannot be read
    // depends on.
    setEngine(
      async () => openTestEngine(file),
      async () => rmSync(file),
    );
    const opening = new Opening(1);
    await opening.open();
    await opening.download();
    // The download does not make this table, so it stands for data of another part of the app. One
    // of its two readings is not synchronised.
    await store.run('CREATE TABLE register_measurement (id INTEGER PRIMARY KEY, measure TEXT, is_sync INTEGER)');
    await store.run("INSERT INTO register_measurement VALUES (1, '0012', 0), (2, '7', 1)");
    for (const sold of [1, 2, 3])
      await storeSale(saleHead([await soldLine(100001, sold)]), [await soldLine(100001, sold)]);
    // Three sales less this one leave the 2 unsent invoices that the questions have to name.
    await store.run('UPDATE sales SET is_sync = 1 WHERE id = 1');
  });
  // The store goes while its own engine is still set; the folder can be deleted only after that.
  afterEach(async () => {
    await store.remove();
    setEngine(async () => openTestEngine());
    rmSync(folder, { recursive: true });
  });

  /** Overwrites the page where a table begins; the first one holds what the file is. */
  async function spoil(...tables: string[]): Promise<void> {
    // The page size and the root pages are read first, since the store can tell them only while it
    // is open and undamaged.
    const size = (await store.first<{ page_size: number }>('PRAGMA page_size'))?.page_size ?? 0;
    const pages = await Promise.all(
      tables.map((name) =>
        store.first<{ rootpage: number }>('SELECT rootpage FROM sqlite_master WHERE name = ?', [name]),
      ),
    );
    await store.close();
    const content = readFileSync(file);
    // Pages count from 1: with a size of 4096, page 3 covers the bytes from 8192 up to 12288. A
    // name that is not found falls back to page 1, which makes the whole file unreadable.
    for (const page of pages) content.fill(0xff, ((page?.rootpage ?? 1) - 1) * size, (page?.rootpage ?? 1) * size);
    writeFileSync(file, content);
  }

  // A table that is gone or unreadable counts as no readings.
  const readings = () => store.all('SELECT * FROM register_measurement').catch(() => []);

  // With the sales readable, the question gives their number; otherwise it can only say that the
  // number is unknown. The readings survive a new start, except in the last case, where the whole
  // file is lost.
  it.each([
    { spoilt: ['product'], told: 'Se perderán sin sincronizar: 2 facturas.', kept: 2 },
    { spoilt: ['product', 'sales_item'], told: '2 facturas.', kept: 2 },
    { spoilt: ['sales'], told: 'ya no se puede leer cuánto es', kept: 2 },
    { spoilt: [''], told: 'ya no se puede leer cuánto es', kept: 0 },
  ])('offers a new start when $spoilt is unreadable, and says what it costs', async ({ spoilt, told, kept }) => {
    await spoil(...spoilt);
    // Noticed while something is sold, or at once.
    await store.all(`SELECT * FROM ${spoilt[0] || 'product'}`).catch(() => undefined);
    const opening = new Opening(1);
    const open = opening.open();
    expect(await answer('Empezar de nuevo')).toContain(told);
    await open;
    expect(opening.state).toBe('tutorial');
    expect(await readings()).toHaveLength(kept);
    await opening.download();
    // The new store is empty and no longer marked as broken, so the old sales must not turn up in
    // it.
    expect([opening.state, store.broken, await store.all('SELECT * FROM sales')]).toEqual(['ready', false, []]);
  });

  it('stays as it is until somebody agrees, and counts what the others would lose', async () => {
    // A damaged table outside the offline ones makes a new start cost more: the unsent reading is
    // now named as well, which it is not when only the products are damaged.
    await store.run('CREATE TABLE zone (id INTEGER PRIMARY KEY, name TEXT)');
    await store.run("INSERT INTO zone VALUES (1, 'Centro')");
    await spoil('zone', 'product');
    await store.all('SELECT * FROM product').catch(() => undefined);
    const opening = new Opening(1);
    const open = opening.open();
    expect(await answer('Cancelar')).toContain('Se perderán sin sincronizar: 2 facturas y 1 lectura.');
    await open;
    // After declining, the store opens although its products are damaged, and all three sales can
    // still be read.
    expect([opening.state, (await store.all('SELECT id FROM sales')).length]).toEqual(['ready', 3]);
  });
});

// A locked database is neither private nor broken, so no new store is offered. The state is
// "failed", and the same object can open again once the engine works.
it('takes a database that does not open for nothing but that', async () => {
  setEngine(async () => {
    throw new Error('database is locked');
  });
  const opening = new Opening(1);
  await opening.open();
  expect(opening.state).toBe('failed');
  setEngine(async () => openTestEngine());
  await opening.open();
  expect(opening.state).toBe('tutorial');
});
