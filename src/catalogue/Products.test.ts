/*
 * Tests `Products` without its screen, against a test backend that records requests and moves and
 * can be told to fail or delay. Each test signs in, opens a list, acts on it and compares what the
 * list shows with what the backend holds.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../backend/testing';
import type { ProductRow } from '../api/product';
import { dialogs } from '../platform/dialogs';
import { Products } from './Products';

const bench = testBackend();
/**
 * The bodies of the requests sent to one path, in order, so that a test can also prove that
 * nothing was sent.
 */
const asked = (path: string) => bench.requests.filter((request) => request.path === path).map(({ body }) => body);

beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

/**
 * Waits for the first page, so the tests can read `rows` straight away.
 */
async function open(service = 0) {
  const products = new Products(service);
  await products.list.start();
  return products;
}

it('shows products or services, page by page', async () => {
  const products = await open();
  // A page is 50 rows, so the first and this one make the 100 expected below.
  await products.list.next();
  expect([products.list.rows?.length, products.needsCabys]).toEqual([100, true]);
  expect(products.list.rows?.some(({ id }) => bench.shop.products.find((item) => item.id === id)?.is_service)).toBe(
    false,
  );
  products.open(null);
  expect(bench.moves).toEqual([['open addProduct', { company_index: 0, product: null, service: 0 }]]);
});

it('keeps the company whose products are shown until those of the other one are there', async () => {
  const products = await open();
  // Losing the setting alone is enough to fail the whole change of company, although the products
  // themselves could be fetched. The index stays 0 and the rows still belong to the company with
  // id 1; the second try gives index 1 and id 2.
  bench.trouble.push({ path: 'setting/getSetting', answer: 'drop', times: 1 });
  products.selectCompany(1);
  await idle();
  expect([products.list.filter.company_index, products.list.rows?.[0].company_id]).toEqual([0, 1]);
  products.selectCompany(1);
  await idle();
  expect([products.list.filter.company_index, products.list.rows?.[0].company_id]).toEqual([1, 2]);
});

it('gives an item its code at once, and takes it back when it could not be sent', async () => {
  const products = await open();
  const [item] = products.list.rows as ProductRow[];
  const [code, next] = bench.shop.cabys.slice(-2);
  const shown = () => products.list.rows?.[0].cabys?.code;
  const stored = () => bench.shop.products.find(({ id }) => id === item.id)?.cabys?.code;
  products.selectCabys(item);
  products.returned({ cabys: code });
  expect(shown()).toBe(code.code);
  await idle();
  expect(stored()).toBe(code.code);

  // Takes the row afresh: `item` still carries the code from before the first choice, and a
  // replacement is made only where the old code matches the row.
  products.selectCabys(products.list.rows?.[0] as ProductRow);
  bench.trouble.push({ path: 'cabys/addCabysCode', answer: 'drop', times: 1 });
  products.returned({ cabys: next });
  await idle();
  expect([shown(), stored(), lastToast()]).toEqual([
    code.code,
    code.code,
    '¡Error de conexión! / Revisa tu conexión a internet',
  ]);
  // The form has closed: the code chosen before is no news.
  products.returned({ refresh_product: 1 });
  // Gives a wrongly repeated request time to show up; the count stays at the two choices made
  // above.
  await idle();
  expect(asked('cabys/addCabysCode')).toHaveLength(2);
});

it('deletes after a question, and ends the search', async () => {
  const products = await open(1);
  products.list.setSearch('ent');
  await idle();
  const [item] = products.list.rows as ProductRow[];
  const removal = products.remove(item);
  // The removal is not awaited yet, since it cannot end before the question is answered.
  await vi.waitFor(() => expect(dialogs.question?.title).toBe('¿Esta seguro de eliminar el servicio?'));
  press('Eliminar');
  await removal;
  expect([products.list.search, lastToast()]).toEqual(['', '¡Servicio eliminado correctamente!']);
  expect(products.list.rows?.some(({ id }) => id === item.id)).toBe(false);
});

it('shows the code that was just chosen, also in a search that is begun before it is kept', async () => {
  const products = await open();
  const [item] = products.list.rows ?? [];
  const [code] = bench.shop.cabys.slice(-3);
  // Holds the saving back for 60 ms, so that the search starts while the code is still on its way.
  // The found row must carry the new code all the same.
  bench.trouble.push({ path: 'cabys/addCabysCode', delay: 60, times: 1 });
  products.selectCabys(item);
  products.returned({ cabys: code });
  products.list.setSearch(item.name ?? '');
  await vi.waitFor(() => expect(products.list.shown).toBe(item.name));
  expect(products.list.rows?.find(({ id }) => id === item.id)?.cabys?.code).toBe(code.code);
});
