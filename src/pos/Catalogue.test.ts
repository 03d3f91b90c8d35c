/*
 * Runs the catalogue through a whole Pos against a test back end: searching, categories,
 * sub-categories, paging and refreshing. Each test starts with a new Pos whose first page is
 * loaded, acts through `pos.search` or `pos.catalogue`, waits for the rows and compares their
 * names or the requests that were sent. The bench is shared by the tests, so those that alter
 * products in its shop put them back.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { lastToast, testBackend } from '../../backend/testing';
import type { Product } from '../api/pos';
import { AppConfig } from '../core/config';
import { storedCompanies } from '../core/session';
import { Pos } from './Pos';

const bench = testBackend(7);
let pos: Pos;

// Signing in comes first, because the company is taken from the stored ones. Closing right after
// opening ends the regular requests of the screen, so they don't mix with those that a test
// counts; the loaded rows stay.
beforeEach(async () => {
  AppConfig.COMPANY_TYPE_ID = 7;
  await bench.signIn();
  pos = new Pos(storedCompanies()[0]);
  await pos.open();
  pos.close();
});

/**
 * Undefined when there are no rows at all, which differs from the empty list of a search without
 * results.
 */
const names = () => pos.catalogue.items.rows?.map(({ name }) => name);
/**
 * Passes at once when nothing is loading, so the request has to be started before this is called.
 */
const shown = () => vi.waitFor(() => expect(pos.catalogue.items.loading).toBe(false));
/**
 * selectCategory takes an index, not an id. The category with id 0 holds the combos, while index 0
 * is "Todas" with id -1.
 */
const position = (id: number) => pos.catalogue.categories.findIndex((category) => category.id === id);

it('finds by the text in the box', async () => {
  const all = names();
  pos.search.set('pizza');
  // Setting the text alone must not touch the rows; only submit searches.
  expect(names()).toEqual(all);
  pos.search.submit();
  await shown();
  expect(names()?.every((name) => /pizza/i.test(name))).toBe(true);

  // Only index 0 clears the search text, so "pizza" goes along to getCombos and one combo is left.
  pos.catalogue.selectCategory(position(0));
  await shown();
  expect(names()).toEqual(['Combo familiar de pizza']);
});

it('searches for what was typed when typing rests, once, and leaves a scanned code to its Enter', async () => {
  // Opened again because the setup closed it.
  await pos.open();
  const all = names();
  bench.requests.length = 0;
  // Empty searches are dropped, so the request that brings everything back after the text is
  // cleared does not count.
  const searches = () => bench.requests.flatMap(({ body }) => (body as { search?: string })?.search || []);
  for (const text of ['p', 'pi', 'piz', 'pizz', 'pizza']) pos.search.type(text);
  await vi.waitFor(() => expect(names()?.every((name) => /pizza/i.test(name))).toBe(true));
  pos.search.type('');
  await vi.waitFor(() => expect(names()).toEqual(all));
  pos.search.type('744100120');
  // Nothing signals a search that doesn't come, so a fixed time has to pass before counting.
  await new Promise((resolve) => setTimeout(resolve, 700));
  expect([searches(), pos.search.text]).toEqual([['pizza'], '744100120']);
  pos.close();
});

it.each([
  ['the cross in the search box', () => pos.search.end()],
  ['"Todas"', () => pos.catalogue.selectCategory(0)],
])(
  '%s brings the whole catalogue back after a search, and rubs out a text that was never searched for',
  async (_case, end) => {
    const all = names();
    pos.search.set('pizza');
    pos.search.submit();
    await shown();
    end();
    await shown();
    expect([pos.search.text, names()]).toEqual(['', all]);

    // The second text is never submitted, so ending it must clear the box without a request. Hence
    // the rows are compared at once, with no waiting.
    const asked = bench.requests.length;
    pos.search.set('piz');
    end();
    expect([pos.search.text, names(), bench.requests.length]).toEqual(['', all, asked]);
  },
);

it('reads the taxes of combos like those of every other item', async () => {
  pos.catalogue.selectCategory(position(0));
  await shown();
  const [combo] = pos.catalogue.items.rows as Product[];
  // The flat row as the back end holds it; productOf turns it into the nested `tax` and
  // `tax_rate`, with empty names and codes.
  const [{ tax_id, tax_rate_id, percent }] = bench.shop.combos[0].selected_taxes;
  expect(combo.selected_taxes[0]).toEqual({
    tax: { id: tax_id, name: '', code: '', is_enable: 1 },
    tax_rate: { id: tax_rate_id, name: '', code: '', percent, is_enable: 1 },
  });
});

it('shows the sub-categories of a category first, and one of them whole', async () => {
  const { catalogue } = pos;
  const index = catalogue.categories.findIndex(({ sub_categories }) => (sub_categories?.length ?? 0) > 0);
  // A category with an id above 0 sends no request by itself; rows are loaded once a sub-category
  // is opened. `hasMore` is then false because the index isn't 0.
  catalogue.selectCategory(index);
  expect(catalogue.showsSubCategories).toBe(true);
  const [sub] = catalogue.category.sub_categories ?? [];
  catalogue.openSubCategory(sub);
  await shown();
  expect([catalogue.showsSubCategories, catalogue.hasMore]).toEqual([false, false]);
  expect(bench.requests.at(-1)?.body).toMatchObject({ sub_category_id: sub.id, search: '' });
});

it('does not lose a search to a catalogue that was asked for before it', async () => {
  // The delay lets the search begin before the refresh answers. refresh() puts its first page up
  // only while its own copy of the old rows is still shown.
  bench.trouble.push({ path: 'pos/refreshProductPos', delay: 60 });
  const refreshed = pos.catalogue.refresh();
  pos.search.set('pizza');
  pos.search.submit();
  await refreshed;
  await shown();
  expect(names()?.every((name) => /pizza/i.test(name))).toBe(true);
});

it('keeps the first page at hand while it is asked for again, but not the rows of a search', async () => {
  const { catalogue } = pos;
  const first = catalogue.refresh();
  // The first page of everything can still be sold from, so `waits` stays false. After a search
  // the same call marks the rows as leaving, and `waits` turns true.
  expect([catalogue.waits, names()?.length]).toEqual([false, 50]);
  await first;
  pos.search.set('pizza');
  pos.search.submit();
  await shown();
  bench.trouble.push({ path: 'pos/refreshProductPos', answer: 'error', times: 1 });
  const second = catalogue.refresh();
  expect(catalogue.waits).toBe(true);
  await second;
  // Nothing is on its way, and what was searched for doesn't pass for all that there is.
  expect([catalogue.waits, names()]).toEqual([false, undefined]);
  await catalogue.items.restart();
  expect(names()).toHaveLength(50);
  // With two pages open, a failed refresh cuts the old rows back to the first 50.
  await catalogue.items.next();
  bench.trouble.push({ path: 'pos/refreshProductPos', answer: 'error', times: 1 });
  await catalogue.refresh();
  expect(names()).toHaveLength(50);
});

it('shows every item once when others were added before the next page', async () => {
  const { products } = bench.shop;
  const position = products.findIndex(({ id }) => id === pos.catalogue.items.rows?.[0].id);
  // Two new items ahead of the first push the list down by two, so the next page begins with two
  // rows that are already shown. Their keys must keep them from appearing twice.
  products.splice(position, 0, { ...products[position], id: 999_991 }, { ...products[position], id: 999_992 });
  await pos.catalogue.items.next();
  const ids = pos.catalogue.items.rows?.map(({ id }) => id) ?? [];
  expect([ids.length > 50, new Set(ids).size]).toEqual([true, ids.length]);
  products.splice(position, 2);
});

it('tells of a search that finds nothing, and leaves no category to choose', async () => {
  pos.search.set('zzz');
  // The warning needs all three: first page, no products and no categories. "Todas" is added by
  // the catalogue itself, hence the count of 1.
  bench.shop.categories.length = 0;
  pos.search.submit();
  await shown();
  expect([names(), pos.catalogue.categories.length, lastToast()]).toEqual([
    [],
    1,
    '¡Advertencia! / ¡No hay mas productos para mostrar!',
  ]);
});

it('counts what an item lacks as empty, whichever way it comes', async () => {
  const product = bench.shop.products.find(({ id }) => id === pos.catalogue.items.rows?.[0].id) as Product;
  // A shallow copy is enough, since whole fields are replaced and nothing inside them is changed.
  const before = { ...product };
  Object.assign(product, { name: null, cabys: { name: 'Sin código' }, selected_taxes: null });
  pos = new Pos(storedCompanies()[0]);
  const { catalogue } = pos;
  // Opening, refreshing and restarting load by different paths, and each has to pass its items
  // through completed(). A `cabys` with a name but no code counts as null.
  for (const load of [pos.open, catalogue.refresh, catalogue.items.restart]) {
    await load();
    expect(catalogue.items.rows?.[0]).toMatchObject({ name: '', cabys: null, selected_taxes: [] });
  }
  pos.close();
  Object.assign(product, before);
});
