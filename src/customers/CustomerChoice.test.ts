/*
 * Checks the customer picker and its quick form against a test backend, from opening and searching
 * to saving and the taxpayer lookup. Tests open a picker, drive it through its public methods, and
 * then compare three things: the requests the bench recorded, the customers its shop holds, and
 * the calls to the two callbacks. Signing in, the request log, the permissions and the mocks are
 * set anew around each test. Failing, late or lost answers are queued in bench.trouble before the
 * call they should hit.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { routes } from '../../backend/routes';
import { idle, lastToast, testBackend } from '../../backend/testing';
import type { Customer } from '../api/pos';
import { AppConfig } from '../core/config';
import { storedCompanies } from '../core/session';
import { preferences } from '../platform/preferences';
import { customerOfOrder } from '../sale/documentLines';
import { CustomerChoice } from './CustomerChoice';

const bench = testBackend();
const saved = vi.fn<(customer: Customer) => void>();
/**
 * Counts how often the picker asks its opener to forget the chosen customer; selectTab does so on
 * each call, while edit does not.
 */
const forgotten = vi.fn();

/**
 * Replaces the stored permissions instead of adding to them, so a call without arguments takes
 * them all away.
 */
const allow = (...slugs: string[]) => preferences.set({ permission: slugs.map((slug) => ({ slug })) });
/**
 * Bodies come in the order of the requests, so one comparison checks count, order and content
 * together.
 */
const sent = (path: string) => bench.requests.filter((request) => request.path === path).map(({ body }) => body);
/**
 * Filtering copies the array but not the customers in it. Changing a found customer therefore
 * changes the shop's own record, and a test that needs the earlier values must spread it into a
 * copy first.
 */
const ofCompany = (): Customer[] => bench.shop.customers.filter(({ company_id }) => company_id === 1);
/** A firm that the tax authority knows too. */
const known = () => ofCompany().find(({ identification }) => identification?.startsWith('3101')) as Customer;

/** Somebody as his proforma has him. */
const fromDocument = (stored: Customer): Customer =>
  customerOfOrder({
    client_id: stored.id,
    client_name: stored.name,
    client_identification_type: stored.identification_type ?? null,
    client_identification: stored.identification ?? null,
    client_phone: stored.phone ?? null,
    client_email: stored.email ?? null,
    client_is_exempt: 0,
  });

/**
 * Waits for start, so the list has loaded or the form has been prepared when this returns. With
 * update and the addcustomer permission the picker starts on the form; otherwise it loads the
 * first page.
 */
async function open({ customer = null as Customer | null, update = false, add = true } = {}) {
  const [company] = storedCompanies();
  const choice = new CustomerChoice({
    update,
    add,
    company,
    customer,
    selectCustomer: saved,
    deleteCustomer: forgotten,
  });
  await choice.start();
  return choice;
}

/**
 * The blanks around the values are deliberate: the request must carry them trimmed, while the form
 * keeps them as typed. Type index 0 is expected to go out as identification_type 1.
 */
function fill({ quick }: CustomerChoice): void {
  quick.form.set('identification', ' 112340567 ');
  quick.selectType(0);
  quick.form.set('name', ' Elena Mora ');
  quick.form.set('email', ' elena@correo.cr ');
}

// Signing in comes first and the log is emptied after it, so that its requests do not count in a
// test. Setting the length to 0 empties the same array that sent reads.
beforeEach(async () => {
  await bench.signIn();
  bench.requests.length = 0;
  allow('addcustomer', 'editcustomer');
});

// The company type is reset because one test changes this shared setting, which alters the wording
// of messages for whatever runs next.
afterEach(() => {
  vi.clearAllMocks();
  AppConfig.COMPANY_TYPE_ID = 0;
});

it('opens on the form only to complete a customer, and only for those who may add one', async () => {
  const customer = known();
  const { quick, customers, tab_index } = await open({ customer, update: true });
  expect([tab_index, quick.form.values]).toMatchObject([1, { name: customer.name, phone: customer.phone }]);
  expect(quick.types.value?.[quick.identification_type_index ?? -1].id).toBe(customer.identification_type);
  // Null rather than an empty array: opening on the form never starts the list.
  expect(customers.rows).toBeNull();
  allow();
  const list = await open({ customer, update: true });
  // Without the permission, update is overruled and the list opens with a full page of 50, the
  // page size the picker sets.
  expect([list.tab_index, list.adds, list.customers.rows?.length]).toEqual([0, false, 50]);
});

it('searches, pages, and tells when there are no more', async () => {
  const { customers } = await open();
  customers.setSearch('Mar');
  await vi.waitFor(() => expect(customers.loading).toBe(false));
  // The empty search is the request made by opening, and 'Mar' is the one that setSearch caused.
  expect(sent('customer/getCustomers').map((body) => (body as { search: string }).search)).toEqual(['', 'Mar']);
  customers.setSearch('');
  await vi.waitFor(() => expect(customers.loading).toBe(false));
  // Loads page after page until none is left; the rows must then equal the company's customers in
  // shop order, with no gaps or duplicates.
  while (customers.more) await customers.next();
  expect(customers.rows?.map(({ id }) => id)).toEqual(ofCompany().map(({ id }) => id));
  expect(lastToast()).toBe('¡Advertencia! / ¡No hay mas clientes que mostrar!');
});

describe('saving', () => {
  it('corrects the chosen customer and keeps what the form does not ask for', async () => {
    // is_exempt has no field in the form, so finding it in the saved customer shows that the rest
    // of the record was carried over.
    const customer = { ...known(), is_exempt: 1 };
    const choice = await open({ customer });
    await choice.edit(customer);
    choice.quick.form.set('email', 'nuevo@correo.cr');
    // The mocked answer gives the id as a string, yet the customer passed on must have the numeric
    // id it had before.
    const answer = vi.spyOn(routes.signedIn, 'customer/addQuickCustomer').mockReturnValue({ id: String(customer.id) });
    await choice.quick.saveCustomer();
    answer.mockRestore();
    expect(sent('customer/addQuickCustomer')).toMatchObject([{ customer_id: customer.id, phone: customer.phone }]);
    expect(saved).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ ...customer, email: 'nuevo@correo.cr' }));
    expect(forgotten).not.toHaveBeenCalled();
  });

  it('makes a new customer after another was corrected in the same opening, once for a double tap', async () => {
    const choice = await open({ customer: known() });
    await choice.edit(known());
    await choice.add();
    const { quick } = choice;
    const nothing = { identification: '', identification_type: null, name: '', email: '', phone: '' };
    // The correction must leave nothing behind: add passes through create, which has to empty the
    // form here.
    expect(quick.form.values).toEqual(nothing);
    fill(choice);
    // Going to the list and back calls create a second time, and now the typed values must
    // survive, as the request below shows.
    await choice.selectTab(0);
    await choice.selectTab(1);
    // Both saves start before either has finished, as with a double tap, and only one request may
    // leave.
    await Promise.all([quick.saveCustomer(), quick.saveCustomer()]);
    expect(sent('customer/addQuickCustomer')).toEqual([
      {
        customer_id: 0,
        name: 'Elena Mora',
        identification_type: 1,
        identification: '112340567',
        phone: '',
        email: 'elena@correo.cr',
        company_id: 1,
      },
    ]);
    expect(saved).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ name: 'Elena Mora', phone: '' }));
    // Three calls to forget: one from add, one from selecting tab 0 and one from selecting tab 1.
    // The earlier edit adds none.
    expect([forgotten.mock.calls.length, lastToast()]).toEqual([3, '¡Cliente guardado correctamente!']);
  });

  it('makes a customer of somebody who was only typed for the sale', async () => {
    // An id of 0 marks somebody without a stored record, so the request must create one even
    // though the picker was opened to complete a customer.
    const typed = { ...known(), id: 0, name: 'Doña Marta', identification: '', email: '' };
    const { quick } = await open({ customer: typed, update: true });
    quick.form.set('identification', '109990888');
    quick.form.set('email', 'marta@correo.cr');
    await quick.saveCustomer();
    expect(sent('customer/addQuickCustomer')).toMatchObject([{ customer_id: 0, name: 'Doña Marta' }]);
    // The new record is expected at the front of the shop's list, and its id must replace the 0.
    expect(saved).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: bench.shop.customers[0].id }));
  });

  it('makes one customer when the first answer gets lost', async () => {
    const choice = await open();
    await choice.add();
    fill(choice);
    choice.quick.form.set('identification', '108880999');
    bench.trouble.push({ path: 'customer/addQuickCustomer', answer: 'lost', times: 1 });
    // The first save loses its answer and must not report a customer; the second must report one
    // without storing a duplicate.
    for (const _try of [1, 2]) await choice.quick.saveCustomer();
    expect(bench.shop.customers.filter(({ identification }) => identification === '108880999')).toHaveLength(1);
    expect(saved).toHaveBeenCalledOnce();
  });

  it('takes back what a correction without an answer has stored', async () => {
    // The copy preserves the old address. Without it, the first save would change this object too,
    // and the final comparison would prove nothing.
    const customer = { ...known() };
    const choice = await open({ customer });
    await choice.edit(customer);
    choice.quick.form.set('email', 'otro@correo.cr');
    bench.trouble.push({ path: 'customer/addQuickCustomer', answer: 'lost', times: 1 });
    await choice.quick.saveCustomer();
    choice.quick.form.set('email', customer.email ?? '');
    // The form again shows the address it opened with, but the shop already holds the other one.
    // Skipping the email as unchanged would leave the wrong address stored.
    await choice.quick.saveCustomer();
    expect(known().email).toBe(customer.email);
  });

  it.each([
    ['chosen from the list', true],
    ['who came with a document', false],
  ])('stores the name and the address that a sale has written for a customer %s', async (_, fromList) => {
    const stored = ofCompany().at(-1) as Customer;
    Object.assign(stored, { name: 'Hotel Azul', identification: '', email: '' });
    const { id } = stored;
    // Choosing through the picker yields the customer as an opener receives him, passed through
    // withRecord, and not the bare row.
    (await open()).select({ ...stored });
    const [[listed]] = saved.mock.calls;
    // Drops the call made by choosing, so that the final check counts only the save.
    saved.mockClear();
    const came = fromList ? listed : fromDocument(stored);
    // Stands for what the sale wrote: name and email now differ from the shop's record, and saving
    // must store both although the form never touches them.
    const customer = { ...came, name: 'Hotel Río Azul', email: 'pagos@rio.cr' };
    const { quick } = await open({ customer, update: true });
    await idle();
    expect(quick.form.values).toMatchObject({ name: 'Hotel Río Azul', email: 'pagos@rio.cr' });
    quick.form.set('identification', '3101555666');
    quick.selectType(1);
    await quick.saveCustomer();
    const completed = { id, name: 'Hotel Río Azul', email: 'pagos@rio.cr', identification: '3101555666' };
    expect(stored).toMatchObject(completed);
    expect(saved).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(completed));
  });

  it.each([
    ['the customer was chosen', true],
    ['the document was written with which the customer came', false],
  ])('leaves what a colleague has corrected since %s', async (_, fromList) => {
    const stored = ofCompany().at(-1) as Customer;
    Object.assign(stored, { name: 'Hotel Río Azul', email: 'pagos@rio.cr' });
    (await open()).select({ ...stored });
    const [[listed]] = saved.mock.calls;
    const customer = fromList ? listed : fromDocument(stored);
    // Here the shop changes and not the customer in hand. He still says Hotel Río Azul, the record
    // says Hotel Río Verde, and saving a phone number must not bring the old name or address back.
    Object.assign(stored, { name: 'Hotel Río Verde', email: 'caja@rio.cr' });
    const { quick } = await open({ customer, update: true });
    quick.form.set('phone', '2222-3333');
    await quick.saveCustomer();
    expect(stored).toMatchObject({ name: 'Hotel Río Verde', email: 'caja@rio.cr', phone: '2222-3333' });
  });

  it('keeps the address that only his document knows', async () => {
    const stored = ofCompany().at(-1) as Customer;
    stored.email = '';
    // The record has no email and the document has one, so saving without any typing must fill the
    // gap.
    const { quick } = await open({ customer: fromDocument({ ...stored, email: 'pagos@rio.cr' }), update: true });
    await idle();
    await quick.saveCustomer();
    expect(stored.email).toBe('pagos@rio.cr');
  });

  it('marks every field that is not right and sends nothing', async () => {
    const { quick, add } = await open();
    // Calling add detached from its object works because the picker binds its methods
    // automatically.
    await add();
    quick.form.set('name', '  ');
    quick.form.set('email', 'elena@correo');
    quick.form.set('phone', '8888');
    await quick.saveCustomer();
    // Phone is absent from the marks, so '8888' is accepted, while a name of blanks and an address
    // without a domain ending are not.
    expect(Object.keys(quick.form.marks)).toEqual(['identification', 'identification_type', 'name', 'email']);
    await quick.getCustomerHacienda();
    expect(quick.form.marks.identification).toBe('¡Debe de digitar el número de identificación!');
    expect(sent('customer/addQuickCustomer')).toHaveLength(0);
  });

  it.each([
    ['drop', '¡Error de conexión! / Revisa tu conexión a internet'],
    ['error', '¡Error al guardar el paciente! / Intente nuevamente'],
  ] as const)('keeps the form when it fails (%s)', async (answer, told) => {
    // With this company type the message about a failed save speaks of a paciente instead of a
    // cliente.
    AppConfig.COMPANY_TYPE_ID = 3;
    const choice = await open();
    await choice.add();
    fill(choice);
    // After either failure the opener hears nothing, and the name keeps its blanks, so trimming
    // must not write back into the form.
    bench.trouble.push({ path: 'customer/addQuickCustomer', answer });
    await choice.quick.saveCustomer();
    expect([lastToast(), saved.mock.calls.length, choice.quick.form.values.name]).toEqual([told, 0, ' Elena Mora ']);
  });
});

describe('the taxpayer lookup', () => {
  // Starts from a filled form, with a typed name and type index 0, so the returned values reveal
  // whether the lookup replaced, cleared or kept them. The number is set after fill, which would
  // otherwise overwrite it.
  const lookUp = async (identification: string) => {
    const choice = await open();
    await choice.add();
    fill(choice);
    choice.quick.form.set('identification', identification);
    await choice.quick.getCustomerHacienda();
    const { form, identification_type_index, lookup } = choice.quick;
    expect(lookup.searching).toBe(false);
    return [form.values.name, identification_type_index, lastToast()];
  };

  it('takes name and type', async () => {
    const firm = known();
    // Turns a number such as 3101555666 into 3-101-555666; with the added blanks, it shows that
    // the lookup copes with both ways of typing.
    const hyphened = String(firm.identification).replace(/^(.)(...)/, '$1-$2-');
    expect(await lookUp(` ${hyphened} `)).toEqual([firm.name.toUpperCase(), 1, '']);
  });

  const NOT_FOUND = '¡Advertencia! / ¡Información del cliente no encontrada!';

  it('keeps the typed name when nobody has the number, or the answer names nobody', async () => {
    // The typed name stays but the type chosen by fill is cleared to null. An error answer is
    // treated the same way, unlike a dropped connection, which leaves the type alone.
    expect(await lookUp('999')).toEqual([' Elena Mora ', null, NOT_FOUND]);
    bench.trouble.push({ path: 'fe/ae', answer: 'error' });
    expect(await lookUp(String(known().identification))).toEqual([' Elena Mora ', null, NOT_FOUND]);
  });

  // A name that the lookup itself filled in must not remain beside a different number, whereas a
  // typed name would be kept.
  it('takes its own name back when nobody has the next number', async () => {
    const { quick, add } = await open();
    await add();
    for (const [identification, name] of [
      [String(known().identification), known().name.toUpperCase()],
      ['999', ''],
    ]) {
      quick.form.set('identification', identification);
      await quick.getCustomerHacienda();
      expect(quick.form.values.name).toBe(name);
    }
  });

  it('changes nothing without a number or a connection', async () => {
    const kept = [' Elena Mora ', 0];
    // A number of blanks is refused before any request is made, and the type index stays 0.
    expect(await lookUp(' ')).toEqual([...kept, '¡Advertencia! / ¡Debe de digitar el número de identificación!']);
    expect(sent('fe/ae')).toHaveLength(0);
    bench.trouble.push({ path: 'fe/ae', answer: 'drop' });
    expect(await lookUp('999')).toEqual([...kept, '¡Error de conexión! / Revisa tu conexión a internet']);
  });

  it('never gives the name of another number', async () => {
    const choice = await open();
    await choice.add();
    bench.trouble.push({ path: 'fe/ae', delay: 60 });
    choice.quick.form.set('identification', String(known().identification));
    const looked = choice.quick.getCustomerHacienda();
    // Waits until the request is out before changing the number, so the late answer belongs to the
    // old one. It must be discarded, and the searching flag must still end.
    await vi.waitFor(() => expect(sent('fe/ae')).toHaveLength(1));
    choice.quick.form.set('identification', '1');
    choice.quick.form.set('name', 'Otra persona');
    await looked;
    expect([choice.quick.form.values.name, choice.quick.lookup.searching]).toEqual(['Otra persona', false]);
  });
});
