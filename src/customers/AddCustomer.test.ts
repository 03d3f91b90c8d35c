/*
 * Tries the customer form against a simulated back end, from filling it in to what is stored
 * afterwards. The tests work on `AddCustomer` without drawing a screen, and two of them also go
 * through the list in `Customers`. Failures and delays are put into `bench.trouble` before the
 * step they should meet. The last group opens two forms on one record and saves them in turn, to
 * see how their changes are joined.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { lastToast, press, testBackend } from '../../backend/testing';
import { type Client, getCustomers } from '../api/customer';
import { dialogs } from '../platform/dialogs';
import { AddCustomer } from './AddCustomer';
import { Customers } from './Customers';

const bench = testBackend();
const sent = (path: string) =>
  bench.requests.filter((request) => request.path === path).map(({ body }) => body as Record<string, unknown>);

beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

async function open(customer: Client | null = null) {
  const screen = new AddCustomer(customer);
  // `saveCustomer` does nothing until the lists are there, so a test that didn't wait here would
  // save nothing.
  await screen.lists.start();
  // Opening makes requests of its own; emptying the array in place leaves only those the test
  // causes.
  bench.requests.length = 0;
  return screen;
}

/**
 * The blanks around the name are there to be kept: later tests expect ' Elena Mora ' in the form
 * and in the request.
 */
function fill({ form, selectCompany }: AddCustomer): void {
  form.set('identification', '112340567');
  form.set('identification_type_index', 0);
  form.set('name', ' Elena Mora ');
  form.set('email', 'elena@correo.cr');
  selectCompany(1);
}

it('marks what is missing and sends nothing', async () => {
  const screen = await open();
  screen.form.set('email', 'elena@correo');
  await screen.saveCustomer();
  expect(Object.keys(screen.form.marks)).toEqual([
    'identification',
    'identification_type_index',
    'name',
    'email',
    'companies',
  ]);
  expect([sent('customer/addCustomer').length, lastToast()]).toEqual([
    0,
    '¡Debe de seleccionar las empresas a las que pertenece!',
  ]);
});

it('makes one customer, however often and whenever "Guardar" is tapped', async () => {
  const screen = await open();
  fill(screen);
  bench.trouble.push({ path: 'customer/addCustomer', answer: 'lost', times: 1 });
  await screen.saveCustomer();
  expect([lastToast(), screen.form.values.name]).toEqual([
    '¡Error de conexión! / Revisa tu conexión a internet',
    ' Elena Mora ',
  ]);
  // Another name than in the first try: a customer left by that try would show below as a second
  // entry or with the old name.
  screen.form.set('name', 'Elena Mora Ruiz');
  // Two taps at once and one after the save. `toMatchObject` also compares the length of an array,
  // so one customer must come of them all.
  await Promise.all([screen.saveCustomer(), screen.saveCustomer()]);
  await screen.saveCustomer();
  expect(bench.shop.customers.filter(({ identification }) => identification === '112340567')).toMatchObject([
    { name: 'Elena Mora Ruiz' },
  ]);
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
});

it('leaves alone whom a colleague has made meanwhile with the same name and number', async () => {
  const [screen, other] = [await open(), await open()];
  for (const person of [screen, other]) fill(person);
  // The phone is all that tells the two forms apart. Saving again after the dropped request must
  // not take the colleague's customer for one's own.
  other.form.set('phone', '8888-1111');
  bench.trouble.push({ path: 'customer/addCustomer', answer: 'drop', times: 1 });
  await screen.saveCustomer();
  await other.saveCustomer();
  await screen.saveCustomer();
  const made = bench.shop.customers.filter(({ identification }) => identification === '112340567');
  expect(made.slice(0, 2).map(({ phone }) => phone)).toEqual(['', '8888-1111']);
});

it('changes nothing of a customer who is saved untouched', async () => {
  const customers = new Customers();
  // A birth year missing from the form's list could not be sent back, so an early one is stored.
  bench.shop.customers.forEach((stored) => void Object.assign(stored, { birth_year: 1919 }));
  await customers.list.start();
  const customer = customers.list.rows?.[3] as Client;
  // A copy, because a save that changes the stored object in place would otherwise be compared
  // with itself.
  const before = structuredClone(bench.shop.customers.find(({ id }) => id === customer.id));
  const screen = await open(customer);
  await screen.saveCustomer();
  const [body] = sent('customer/addCustomer');
  // `photo_url` comes first in the body but is undefined without a new picture, and JSON leaves
  // such a key out.
  expect(Object.keys(body)[0]).toBe('old_photo');
  expect(bench.shop.customers.find(({ id }) => id === customer.id)).toMatchObject(before as object);
});

it('can be saved where there is one company, whatever the record says, and stays with the other companies', async () => {
  await bench.signIn('admin@tarvelo.cr');
  const [stored] = bench.shop.customers;
  stored.company_list = [1, 2];
  // The record says null while companies 1 and 2 are stored. The person's only company is ticked
  // all the same, and the other one must survive the save.
  const screen = await open({ ...stored, company_list: null });
  await screen.saveCustomer();
  expect([bench.moves[0], stored.company_list]).toEqual([['back'], [1, 2]]);
  stored.company_list = [1];
});

it('asks for the places of an address only where the customer has them', async () => {
  // The country is a text, the canton null and the district empty: the request has 47 as a number
  // and only the province below it. For country 52 the country alone is asked for.
  const customer = { id: 5, name: 'Ana', country_id: '47', province_id: 1, canton_id: null, district_id: '' } as Client;
  await new AddCustomer(customer).lists.start();
  await new AddCustomer({ ...customer, country_id: 52 }).lists.start();
  expect(sent('customer/getCustomerInformation')).toEqual([
    { country_id: 47, province_id: 1, customer_id: 5 },
    { country_id: 52 },
  ]);
});

it('forgets the places below the one that was chosen', async () => {
  const { selectPlace, form } = await open();
  const place = { id: 1, name: 'Uno' };
  for (const level of ['province', 'canton', 'district', 'province'] as const) selectPlace(level, place);
  expect([form.values.province, form.values.canton, form.values.district]).toEqual([place, null, null]);
});

it('never joins the name of one taxpayer to the number of another', async () => {
  const screen = await open();
  const [known] = bench.shop.customers.filter(({ identification }) => identification?.startsWith('3101'));
  screen.form.set('identification', String(known.identification));
  await screen.getCustomerHacienda();
  expect([screen.form.values.name, screen.form.values.identification_type_index]).toEqual([
    known.name.toUpperCase(),
    1,
  ]);
  bench.trouble.push({ path: 'fe/ae', delay: 40 });
  const slow = screen.getCustomerHacienda();
  screen.form.set('name', 'Escrito a mano');
  await slow;
  expect([screen.form.values.name, screen.form.values.identification_type_index]).toEqual(['Escrito a mano', 1]);
  const late = screen.getCustomerHacienda();
  // Now the number changes too, so the answer belongs to another taxpayer and nothing of it may be
  // used.
  screen.form.set('identification', '1');
  screen.form.set('name', 'Otra persona');
  await late;
  expect([screen.form.values.name, screen.lookup.searching]).toEqual(['Otra persona', false]);
});

it('is saved with the name that stood there, whatever a look-up on its way says', async () => {
  const screen = await open();
  fill(screen);
  screen.form.set('identification', '998877');
  // The look-up answers after 20 and the search for customers after 80, so the found name arrives
  // before the save is through.
  bench.trouble.push({ path: 'fe/ae', delay: 20 }, { path: 'customer/getCustomers', delay: 80, times: 1 });
  await Promise.all([screen.getCustomerHacienda(), screen.saveCustomer()]);
  expect(sent('customer/addCustomer')).toMatchObject([{ name: ' Elena Mora ', identification: '998877' }]);
});

it('keeps the company whose customers are shown when another one does not answer, and deletes there', async () => {
  const customers = new Customers();
  await customers.list.start();
  const [first] = customers.list.rows as Client[];
  bench.trouble.push({ path: 'customer/getCustomers', answer: 'drop', times: 1 });
  customers.selectCompany(1);
  await vi.waitFor(() => expect(customers.list.loading).toBe(false));
  // Position 0 is company 1: the filter goes back with the rows, so that the deletion below names
  // the company they belong to.
  expect([customers.list.filter.company_index, customers.list.rows?.[0].id]).toEqual([0, first.id]);
  const removal = customers.remove(first);
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  press('Eliminar');
  await removal;
  expect(sent('customer/deleteCustomer')).toMatchObject([{ customer_id: first.id, company_id: 1, page: 0, items: 50 }]);
  expect(customers.list.rows?.some(({ id }) => id === first.id)).toBe(false);
});

describe('two people at one customer', () => {
  beforeEach(() => {
    bench.renew();
    return bench.signIn('gerencia@tarvelo.cr');
  });

  const stored = () => bench.shop.customers[0];
  const both = async () => {
    const [customer] = await getCustomers('', 1, 0);
    return [await open(customer), await open(customer)];
  };

  it('never make one address of two', async () => {
    Object.assign(stored(), { country_id: 47, province_id: 1, canton_id: 101, district_id: 10101 });
    const [mine, theirs] = await both();
    theirs.selectPlace('province', { id: 2, name: 'Alajuela' });
    theirs.selectPlace('canton', { id: 201, name: 'Alajuela' });
    mine.selectPlace('district', { id: 10104, name: 'Catedral' });
    await theirs.saveCustomer();
    await mine.saveCustomer();
    // Only the district was changed here, but the address goes as a whole: 1, 101, 10104, and not
    // 2, 201, 10104.
    expect(stored()).toMatchObject({ province_id: 1, canton_id: 101, district_id: 10104 });
  });

  it('never do so while a place is being chosen either; who chooses none sees the stored one', async () => {
    Object.assign(stored(), { country_id: 47, province_id: 1, canton_id: 101, district_id: 10101 });
    const [[mine, theirs], [other]] = [await both(), await both()];
    theirs.selectPlace('province', { id: 2, name: 'Alajuela' });
    await theirs.saveCustomer();
    for (const screen of [mine, other]) {
      // While a place is being picked the form must not swap the address under it. Closing without
      // a choice lets the stored province 2 in, as `other` shows.
      screen.pick('district');
      await screen.form.renew();
    }
    mine.selectPlace('district', { id: 10104, name: 'Catedral' });
    for (const screen of [mine, other]) screen.pick(null);
    expect([mine, other].map(({ form }) => form.values.province?.id)).toEqual([1, 2]);
  });

  it('find him under whatever name and number he has by now, and keep what was typed where nothing tells of him', async () => {
    const [mine, theirs] = await both();
    theirs.form.set('name', 'Hotel Río Azul');
    theirs.form.set('identification', '3101777888');
    await theirs.saveCustomer();
    mine.form.set('phone', '2222-3333');
    // While this request fails the renamed customer isn't found. The typed phone has to outlive
    // that, as the second save sends it.
    bench.trouble.push({ path: 'sales/getClientCredits', answer: 'error', times: 1 });
    await mine.saveCustomer();
    expect(lastToast()).toContain('¡No se encontró este registro!');
    await mine.saveCustomer();
    expect(stored()).toMatchObject({ name: 'Hotel Río Azul', identification: '3101777888', phone: '2222-3333' });
  });

  it('are told that a company is missing when each has taken him out of another one', async () => {
    Object.assign(stored(), { company_list: [1, 2] });
    const [mine, theirs] = await both();
    // Each form alone leaves one company: `mine` 2, `theirs` 1. Joined, they leave none, so the
    // second save is stopped and 1 stays stored.
    mine.selectCompany(0);
    theirs.selectCompany(1);
    await theirs.saveCustomer();
    await mine.saveCustomer();
    expect([lastToast(), mine.form.marks.companies, stored().company_list]).toEqual([
      '¡Otra persona cambió este registro! / ¡Debe de seleccionar al menos una empresa!',
      '¡Debe de seleccionar al menos una empresa!',
      [1],
    ]);
    mine.selectCompany(1);
    await mine.saveCustomer();
    expect(stored().company_list).toEqual([2]);
  });
});
