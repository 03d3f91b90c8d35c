/*
 * Plays one offline day against a back end that sends its numbers as texts: a new client, a sale
 * to that client, an edited price, then the upload and a refresh of the products. The steps build
 * on one another, so their order matters. In the end both the back end and the device must hold
 * real numbers, since a text such as '1500' does not match 1500.
 */
import { expect, it } from 'vitest';
import { testBackend } from '../../backend/testing';
import { storedCompanies } from '../core/session';
import { passesUnsentSales } from '../core/unsentSales';
import { ProductEdit } from './goods/ProductEdit';
import { SalesOffline } from './sales/SalesOffline';
import { storeSale } from './store/documents';
import { refreshStore } from './store/refresh';
import { newClient, saleHead, shelf, soldLine } from './testLines';
import { answer, testStore } from './testStore';
import { Transfer } from './transfer/Transfer';

/** A day without a connection, before and after which the back end answers every number as a text. */
const bench = testBackend(0, { numbersAsTexts: true });
testStore(bench);

const ARROZ = 100001;

it('sells, edits, adds a client and brings all of it up', async () => {
  const [company] = storedCompanies();
  const client_id = await newClient('1-0987-0654');
  const line = await soldLine(ARROZ, 2);
  await storeSale(saleHead([line], { client_id, client_name: 'Cliente 1-0987-0654' }), [line]);
  // With a rate of 1 the typed 1500 is also the price in base currency.
  const money = { symbol: '₡', rate: 1 };
  const { name, quantity, price } = await shelf(ARROZ);
  const dialog = new ProductEdit(
    { id: ARROZ, name, quantity: quantity ?? 0, price: price ?? 0 },
    company.id,
    money,
    () => undefined,
  );
  dialog.form.set('price', '1500');
  // Not awaited yet: save waits for its question, which is answered on the next line. Awaiting it
  // here would never end.
  const saving = dialog.save();
  await answer('Modificar');
  await saving;

  const passing = passesUnsentSales('Después');
  expect(await answer('Ver facturas')).toContain('¡Hay una factura sin sincronizar!');
  await passing;
  const sales = new SalesOffline({ company, currencies: [], setting: { is_electronic_billing_enabled: 1 } });
  await sales.uploadAll('all');
  expect(await refreshStore('products', new Transfer())).toBe(true);
  // The sale has to carry the id that the back end gave this customer, whatever id the device had
  // used for it.
  const customer = bench.shop.customers.at(-1);
  expect(customer?.identification).toBe('1-0987-0654');
  expect(bench.shop.sales.at(-1)).toMatchObject({ client_id: customer?.id, client_name: 'Cliente 1-0987-0654' });
  expect(bench.shop.products.find(({ id }) => id === ARROZ)).toMatchObject({ price: 1500 });
  // The quantity was read after the sale had been stored, and neither the price edit nor the
  // refresh may alter it.
  expect(await shelf(ARROZ)).toMatchObject({ price: 1500, quantity: Number(quantity) });
});
