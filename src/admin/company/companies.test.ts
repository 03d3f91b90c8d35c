/*
 * Checks that the companies kept in `preferences`, which the choosers offer, stay right through
 * deletions and saves whose answers are partial, lost or unreadable. It also pins down what
 * `AddCompany` sends and which fields it marks. The tests share one bench, so those that replace
 * or extend its companies put the earlier list back at the end.
 */
import { beforeEach, expect, it } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import type { Company } from '../../api/session';
import { preferences } from '../../platform/preferences';
import { AddCompany } from './AddCompany';
import { Companies } from './Companies';

const bench = testBackend();

beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

it('keeps every company in the choosers when a deletion answers only the first page', async () => {
  const [first] = bench.shop.companies;
  const owner = bench.shop.users.find(({ email }) => email === 'gerencia@tarvelo.cr');
  // A copy, since the `push` below changes the array itself.
  const before = [...bench.shop.companies];
  // Sixty more companies with ids 100 to 159 exceed the first page of 50, so `more[3]` is id 103.
  const more = Array.from({ length: 60 }, (_, position) => ({
    ...first,
    id: 100 + position,
    name: `Sucursal ${position}`,
  }));
  bench.shop.companies.push(...more);
  owner?.companies.push(...more.map(({ id }) => id));
  preferences.set({ companies: bench.shop.companies });
  const companies = new Companies();
  await companies.list.start();
  expect([companies.list.rows?.length, companies.list.more]).toEqual([50, true]);
  const removal = companies.remove(more[3]);
  press('Eliminar');
  await removal;
  const stored = preferences.get<Company[]>('companies') ?? [];
  // Two companies plus sixty, less the deleted one, make 61. Storing just the first page would
  // have cut the choosers down to 50 at most.
  expect([stored.length, stored.some(({ id }) => id === 103), companies.list.more]).toEqual([61, false, true]);
  bench.shop.companies = before;
});

it('is not told as deleted when it only has another name by now', async () => {
  const { companies: all } = bench.shop;
  const companies = new Companies();
  await companies.list.start();
  const [last] = companies.list.rows ?? [];
  // Replaced after the rows were read, so the screen still holds the former names while the back
  // end has a single company under a new one.
  bench.shop.companies = [{ ...all[0], name: 'Otro nombre' }];
  const removal = companies.remove(last);
  press('Eliminar');
  await removal;
  expect(lastToast()).toBe('¡Error al eliminar la compañía! / Intente nuevamente');
  bench.shop.companies = all;
});

it('offers a new company also to whoever leaves after its answer got lost', async () => {
  const screen = new AddCompany(null);
  await screen.types.start();
  screen.form.set('name', 'Sucursal sin respuesta');
  screen.form.set('company_type', 0);
  bench.trouble.push({ path: 'company/addCompany', answer: 'garbled', times: 1 });
  await screen.addCompany();
  screen.back();
  // `back` is not awaited, so whatever it still has running must settle before the preferences are
  // read.
  await idle();
  expect(preferences.get<Company[]>('companies')?.at(-1)?.name).toBe('Sucursal sin respuesta');
});

it('gives a company back as it was read, under the names that the back end takes', async () => {
  const record = { ...bench.shop.companies[0], second_phone: null as never };
  const screen = new AddCompany(record);
  await screen.types.start();
  // Drops the requests made so far, so that the search below finds the one of this save.
  bench.requests.length = 0;
  await screen.addCompany();
  const { body } = bench.requests.find(({ path }) => path === 'company/addCompany') ?? {};
  // Comparing the keys as a list checks their order too, and fails on any extra field.
  expect(Object.keys(body as object)).toEqual(
    'company_id old_photo name trade_name ced_juridical company_type_id main_phone second_phone cell_phone email address company_web social_reason trade_number invoice_prefix invoice invoice_legend'.split(
      ' ',
    ),
  );
  // The phone that was null comes back as an empty text; everything else must be exactly as it was
  // read.
  expect(bench.shop.companies[0]).toEqual({ ...record, second_phone: '' });
  expect(bench.moves).toEqual([['replace companies', {}]]);
});

it('marks all that is wrong, on the tab where it stands, and makes one company of many taps', async () => {
  const screen = new AddCompany(null);
  await screen.types.start();
  // Blanks alone count as no name.
  screen.form.set('name', '  ');
  screen.form.set('email', 'correo@');
  screen.selectTab(1);
  await screen.addCompany();
  // The faults are marked together, and the screen moves from tab 1 to tab 0, where they are.
  expect([Object.keys(screen.form.marks), screen.tab_index]).toEqual([['name', 'company_type', 'email'], 0]);
  screen.form.set('name', ' Nueva ');
  screen.form.set('email', '');
  screen.form.set('company_type', 0);
  // The first save is stored without an answer. The three calls that follow, two of them at the
  // same time, must recognise that company instead of adding another.
  bench.trouble.push({ path: 'company/addCompany', answer: 'lost', times: 1 });
  await screen.addCompany();
  await Promise.all([screen.addCompany(), screen.addCompany()]);
  await screen.addCompany();
  await idle();
  // Found under "Nueva", so the blanks typed around the name were removed before it was stored.
  expect(bench.shop.companies.filter(({ name }) => name === 'Nueva')).toHaveLength(1);
  expect(preferences.get<Company[]>('companies')?.at(-1)?.name).toBe('Nueva');
  expect(lastToast()).toBe('¡Compañía guardada correctamente!');
});
