/*
 * Tests the paging and searching of the catalogue against a test backend, and the guard that lets
 * only one answer through. Each test starts with the first page loaded and the request log
 * emptied. Pages count from 0, so the next request is for page 1.
 */
import { when } from 'mobx';
import { beforeEach, expect, it, vi } from 'vitest';
import { idle as answered, lastToast, testBackend } from '../../../backend/testing';
import { CabysSearch, once } from './CabysSearch';

const bench = testBackend();
const PATH = 'cabys/getCabysCode';
let codes: CabysSearch['codes'];

/**
 * Resolves at once when nothing is loading.
 */
const idle = () => when(() => !codes.loading);
const asked = () => bench.requests.map(({ body }) => body);

beforeEach(async () => {
  await bench.signIn();
  codes = new CabysSearch().codes;
  await codes.start();
  // Emptied after the sign-in and the first page, so `asked` lists only what the test itself
  // causes.
  bench.requests.length = 0;
});

it('brings the whole catalogue page by page and says when it ends', async () => {
  while (codes.more) await codes.next();
  expect(codes.rows?.map(({ id }) => id)).toEqual(bench.shop.cabys.map(({ id }) => id));
  expect(lastToast()).toBe('¡Advertencia! / ¡No hay mas códigos que mostrar!');
});

it('asks for the same page again after a failure', async () => {
  bench.trouble.push({ path: PATH, answer: 'drop', times: 1 });
  await codes.next();
  expect(lastToast()).toBe('¡Error de conexión! / Revisa tu conexión a internet');
  await codes.next();
  // 30 entries from the first page and 30 from the repeated one; the failed request added none.
  expect(codes.rows).toHaveLength(60);
  expect(asked()).toMatchObject([{ page: 1 }, { page: 1 }]);
});

it('drops a slow answer to an older search', async () => {
  bench.trouble.push({ path: PATH, delay: 80, times: 1 });
  codes.setSearch('caf');
  // The older search has to be under way before the text changes, or there would be no slow answer
  // to drop.
  await vi.waitFor(() => expect(bench.requests).toHaveLength(1));
  codes.setSearch('cafxyz');
  await idle();
  await answered();
  expect(codes.rows).toEqual([]);
});

it('goes on with the search that the list shows while another is being typed', async () => {
  // The new text is not yet in force when `next` runs, so the request still carries the empty
  // search.
  codes.setSearch('a');
  await codes.next();
  expect(asked()).toMatchObject([{ search: '', page: 1 }]);
});

it('answers a double tap once', () => {
  const answer = vi.fn();
  const back = once(answer);
  back(null);
  back(null);
  expect(answer).toHaveBeenCalledTimes(1);
});
