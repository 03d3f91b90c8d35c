import { expect, it } from 'vitest';
import { testBackend } from '../../../backend/testing';
import { setEngine } from '../../platform/database';
import { store } from '../store/store';
import { openTestEngine } from '../testEngine';
import { answer, testDevice } from '../testStore';
import { Opening } from './Opening';

const bench = testBackend();
testDevice(bench);

const productsOf = async (company_id: number) =>
  (await store.first<{ n: number }>('SELECT count(*) AS n FROM product_company WHERE company_id = ?', [company_id]))?.n;

it('leads from the tutorial to a store, and later straight into it', async () => {
  const opening = new Opening(1);
  await opening.open();
  expect(opening.state).toBe('tutorial');
  await opening.download();
  expect(opening.state).toBe('ready');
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
  await bench.signIn('gerencia@tarvelo.cr');
  const opening = new Opening(2);
  const open = opening.open();
  await answer('Descargar');
  await open;
  expect(opening.state).toBe('ready');
  expect(await productsOf(2)).toBeGreaterThan(0);
});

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
