/*
 * Tests signing in and its rights, the life of a token, the taxpayer lookup and the sales that
 * each edition starts with. Requests go through the app's own API functions to one back end,
 * `bench`, which the first three tests share. The user stored in `preferences` decides which token
 * a request carries, so a test changes identity by storing another one. The last test sends
 * nothing: it builds a shop for each edition and calls `checkSale` directly.
 */
import { expect, it } from 'vitest';
import { getCashStatus } from '../src/api/cash';
import { getCustomerHacienda } from '../src/api/customer';
import { login, pinAuthenticate, refreshToken } from '../src/api/session';
import { preferences } from '../src/platform/preferences';
import { checkSale } from './saleCheck';
import { EDITIONS } from './seeds/goods';
import { createShop } from './shop';
import { testBackend } from './testing';

const bench = testBackend();
const slugsOf = async (email: string, password: string) =>
  (await login(email, password)).permission?.map(({ slug }) => slug) ?? [];

it('lets in by password or PIN, each with their own rights', async () => {
  expect((await login('admin@tarvelo.cr', 'caja123')).user).toBeNull();
  expect((await pinAuthenticate('0000')).user).toBeNull();
  expect((await pinAuthenticate('2222')).user?.email).toBe('caja@tarvelo.cr');
  expect(await slugsOf('caja@tarvelo.cr', 'caja123')).toContain('possalepayment');
  expect(await slugsOf('ventas@tarvelo.cr', 'ventas123')).not.toContain('possalepayment');
  expect((await login('gerencia@tarvelo.cr', 'gerencia123')).companies).toHaveLength(2);
});

it('refuses a token once it was renewed, or in another edition', async () => {
  await bench.signIn();
  // Read before the second sign-in replaces it, so that the test holds two tokens of the same
  // person.
  const user = preferences.get<{ token: string }>('user');
  await bench.signIn();
  const other = preferences.get<{ token: string }>('user');
  preferences.set({ user });
  // The new token is only returned here; the stored user still carries the old one, which the next
  // request shows to be refused.
  const token = await refreshToken();
  expect(await getCashStatus(1)).toEqual({ error: 'token_invalid' });
  // On another device the same person goes on.
  preferences.set({ user: other });
  expect(await getCashStatus(1)).toMatchObject({ id: 1 });
  preferences.set({ user: { ...user, token } });
  expect(await getCashStatus(1)).toMatchObject({ id: 1 });
  // The browser that has it opens another edition.
  bench.shop.edition = 12;
  expect(await getCashStatus(1)).toEqual({ error: 'token_invalid' });
});

it('looks taxpayers up without a token', async () => {
  const known = await getCustomerHacienda(`${bench.url}/`, '3101210345');
  expect(known).toMatchObject({ tipoIdentificacion: '02', nombre: 'DISTRIBUIDORA EL ROBLE S.A.' });
  expect(await getCustomerHacienda(`${bench.url}/`, '999')).toMatchObject({ code: 404 });
});

it.each(EDITIONS)('begins the day of edition %i with sales that it would take again', (edition) => {
  const shop = createShop(edition);
  // `Object.assign` changes the shop's own registers, not copies, so `checkSale` sees the new
  // state.
  const opened = shop.registers.map((register) => Object.assign(register, { state: 0 }));
  expect(opened).toHaveLength(2);
  for (const sale of shop.sales) {
    // Fields named here are left out of what `checkSale` gets.
    const { id, invoice_number, date, user_id, lines, rest_table_name, balance, payments, ...rest } = sale;
    const { number_hacienda, key_hacienda, rate, ...body } = rest;
    expect(() => checkSale(shop, body)).not.toThrow();
  }
});
