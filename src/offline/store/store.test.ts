import { beforeEach, expect, it } from 'vitest';
import { testBackend } from '../../../backend/testing';
import { setEngine } from '../../platform/database';
import { openTestEngine } from '../testEngine';
import { Transfer } from '../transfer/Transfer';
import { downloadStore } from './download';
import { openStore, store } from './store';
import { columnsOf, DOCUMENT_TABLES, MASTER_TABLES } from './tables';

const bench = testBackend();
setEngine(async () => openTestEngine());
beforeEach(async () => {
  await store.close();
  await bench.signIn('gerencia@tarvelo.cr');
});

it('downloads', async () => {
  expect(await openStore()).toBe(false);
  expect(await downloadStore(new Transfer())).toBe(true);
  expect(await openStore()).toBe(true);
  for (const name of [...MASTER_TABLES, ...DOCUMENT_TABLES]) {
    console.log(name, await store.first(`SELECT count(*) n FROM ${name}`), await store.first(`SELECT * FROM ${name}`));
  }
  expect(columnsOf('sales')).toHaveLength(47);
});
