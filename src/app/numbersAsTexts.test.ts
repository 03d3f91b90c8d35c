/*
 * Runs sign-in, cash, sale, table, catalogue and set-up code against a test back end whose numbers
 * arrive as texts, so that comparisons and sums which need real numbers fail here. The tests share
 * one `bench`: they read and change its shop directly, and queue lost answers in `bench.trouble`.
 * Each starts from a fresh sign-in.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { routes } from '../../backend/routes';
import { freeTables, lastToast, press, takenTables, testBackend } from '../../backend/testing';
import { AddCompany } from '../admin/company/AddCompany';
import { whole } from '../api/answers';
import { getCashStatus } from '../api/cash';
import { CloseCash } from '../cash/CloseCash';
import { OpenCash } from '../cash/OpenCash';
import { Registers } from '../cash/Registers';
import { Products } from '../catalogue/Products';
import { AddProduct } from '../catalogue/product/AddProduct';
import { Checkout } from '../checkout/Checkout';
import { AppConfig, Edition } from '../core/config';
import { storedCompanies } from '../core/session';
import { IssuedDocuments } from '../ebilling/IssuedDocuments';
import { dialogs } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import { Pos } from '../pos/Pos';
import { Printers } from '../printers/Printers';
import { AddTable } from '../restaurant/setup/AddTable';
import { catalogueLine } from '../sale/lines';
import { Login } from '../signin/Login';

/** A day at the counter over a back end that answers every number as a text. */
const bench = testBackend(Edition.RESTAURANT, { numbersAsTexts: true });
/**
 * Retries until the title matches, because the question comes up only after asynchronous work.
 */
const asked = (title: string) => vi.waitFor(() => expect(dialogs.question?.title).toBe(title));

/** "Aceptar" on what tells that it was done. */
async function told(title: string, work: Promise<unknown>): Promise<void> {
  // The caller passes work that is already running. The question is answered before the work is
  // awaited, since work that waits for its answer would otherwise never end.
  await asked(title);
  press('Aceptar');
  await work;
}

beforeEach(async () => {
  AppConfig.COMPANY_TYPE_ID = Edition.RESTAURANT;
  preferences.remove('user');
  const login = new Login();
  login.setEmail('gerencia@tarvelo.cr');
  login.setPassword('gerencia123');
  await login.signIn();
  // Exact equality: any other move recorded before or during the sign-in would fail the test too.
  expect(bench.moves).toEqual([['replace home', {}]]);
});

/**
 * Kept outside the tests so that it is closed even when one fails halfway. It isn't reset, so
 * after a test that opens no counter `close` runs again on the earlier one.
 */
let pos: Pos | undefined;
afterEach(() => pos?.close());

async function counter(): Promise<Pos> {
  pos = new Pos(storedCompanies()[0]);
  await pos.open();
  return pos;
}

it('opens the register, sells a dish, and closes it with what was sold', async () => {
  const [company] = storedCompanies();
  const [register] = bench.shop.registers;
  // State 1 is a closed register and 2 an open one, as the checks after opening and closing show.
  // The last closing left '500.00', so counting '500' gives a difference of '0'.
  Object.assign(register, { state: 1, open_balance: 0, closure_balance: '500.00' });
  const opening = new OpenCash(await getCashStatus(company.id), company);
  opening.count('500');
  expect(opening.unbalance).toBe('0');
  // The first opening loses its answer though the register did open. The second call has to report
  // success without sending another request, hence state 2 with one request.
  bench.trouble.push({ path: 'cash/openCash', answer: 'lost', times: 1 });
  await opening.open();
  await told('¡Caja abierta correctamente!', opening.open());
  expect([register.state, bench.requests.filter(({ path }) => path === 'cash/openCash').length]).toEqual([2, 1]);

  const { catalogue, sale, payment } = await counter();
  const dish = catalogue.items.rows?.find(({ cabys }) => cabys);
  if (!dish) throw new Error('no dish with a code');
  sale.cart.add(catalogueLine(dish, sale.cart.place('₡')));
  sale.cart.add(catalogueLine(dish, sale.cart.place('₡')));
  await payment.pay();
  if (!payment.checkout) throw new Error('no checkout');
  const checkout = new Checkout(payment.checkout);
  const before = bench.shop.sales.length;
  const { total } = checkout.due;
  checkout.payInvoice();
  // Not awaited yet: "Finalizar" has to be pressed first.
  const paid = checkout.pay();
  await asked('¡Factura realizada con éxito!');
  press('Finalizar');
  await paid;
  expect(bench.shop.sales).toHaveLength(before + 1);

  const closing = new CloseCash(company.id);
  await closing.first.start();
  await closing.startClosing();
  // What is counted is the opening balance plus the sale: with a total of 3000 it is 3500. Were
  // `total` a text, `500 + total` would join into '5003000' and the difference would not be 0.
  closing.count(String(500 + total));
  expect(closing.unbalance).toBe(0);
  bench.trouble.push({ path: 'cash/closePosCash', answer: 'lost', times: 1 });
  await closing.close();
  await told('¡Caja cerrada con éxito!', closing.close());
  expect(register.state).toBe(1);
  register.state = 2;
});

it('shows the combos alone, and lets go of an order that was voided', async () => {
  const { catalogue, restaurant, sale } = await counter();
  // The id arrives as '0', which `=== 0` would not match, and `findIndex` would then give -1;
  // `whole` makes it a number first.
  catalogue.selectCategory(catalogue.categories.findIndex(({ id }) => whole(id) === 0));
  await vi.waitFor(() => expect(catalogue.items.loading).toBe(false));
  // Rows that never arrived fail as well, because `undefined` doesn't equal an empty list.
  expect(catalogue.items.rows?.filter(({ name }) => !name?.startsWith('Combo '))).toEqual([]);

  const [table] = await takenTables();
  await restaurant.order.open(table);
  expect(sale.cart.origin?.id).toBe(whole(table.order_id));
  const voided = restaurant.remove('¿Está seguro de eliminar la orden?', table.order_id);
  press('Eliminar');
  await voided;
  // Voiding cuts the cart's tie to the order but leaves its lines in place.
  expect([sale.cart.origin, sale.cart.lines.length > 0]).toEqual([null, true]);
});

it('has a dish cooked whose order got no answer, once its table is opened again', async () => {
  const { catalogue, restaurant, sale } = await counter();
  const [table] = await freeTables();
  const [dish] = catalogue.items.rows ?? [];
  sale.cart.add(catalogueLine(dish, sale.cart.place('₡')));
  bench.trouble.push({ path: 'table/sendTableOrder', answer: 'lost', times: 1 });
  await restaurant.order.create(table);
  // Empties the cart, so that the line counted below can only come from the reopened table.
  sale.clear();
  await restaurant.order.open(table);
  expect([sale.cart.lines.length, sale.cart.hasUnprinted]).toEqual([1, true]);
});

it('edits a product, and makes one table of two tries', async () => {
  const products = new Products(0);
  await products.list.start();
  const [product] = products.list.rows ?? [];
  const stored = bench.shop.products.find(({ id }) => id === whole(product.id));
  // A copy, because `stored` is the shop's own object and saving is expected to change it in
  // place. Comparing it whole shows that nothing but the brand changed.
  const before = structuredClone(stored);
  const count = bench.shop.products.length;
  const form = new AddProduct({ company_index: 0, product, service: 0 });
  await form.lists.start();
  form.change({ product_brand: 'De la casa' });
  await told('¡Producto guardado correctamente!', form.addProduct());
  expect([stored, bench.shop.products.length]).toEqual([{ ...before, brand: 'De la casa' }, count]);

  // Written as texts, the older of these ids would be the larger one.
  Object.assign(bench.shop.tables[0], { id: 9 });
  const table = new AddTable(null);
  for (const [name, value] of [
    ['name', 'Mesa del patio'],
    ['fields', '4'],
  ] as const)
    table.form.set(name, value);
  table.form.set('company_index', 0);
  bench.trouble.push({ path: 'table/addTable', answer: 'lost', times: 1 });
  // The first save loses its answer after the table was made; the second must recognise that table
  // instead of adding another.
  await table.save();
  await table.save();
  expect(bench.shop.tables.filter(({ name }) => name === 'Mesa del patio')).toHaveLength(1);
});

it('takes no refusal for a success', async () => {
  const printers = new Printers(0, 0);
  await printers.printers.start();
  await printers.selectPrinter(99, true);
  expect(lastToast()).toBe('¡Error al seleccionar la impresora! / Intente nuevamente');

  const company = new AddCompany(storedCompanies()[0]);
  await company.types.start();
  // Replaces one answer only: a reply does arrive, but its state 0 must be told as a failure.
  vi.spyOn(routes.signedIn, 'company/addCompany').mockReturnValueOnce({ state: 0 });
  await company.addCompany();
  expect(lastToast()).toBe('¡Error al guardar la compañía! / Intente nuevamente');

  const registers = new Registers(0);
  await registers.list.start();
  registers.form.set('name', 'Caja del patio');
  const { companies } = bench.shop;
  bench.shop.companies = [];
  await registers.add();
  // Put back before the check, so that a failed expectation doesn't leave the shop without
  // companies.
  bench.shop.companies = companies;
  expect(lastToast()).toBe('¡Error al guardar la caja! / Intente nuevamente');
});

it('keeps the currency of a report in the next company', async () => {
  const issued = new IssuedDocuments();
  await issued.documents.list.start();
  // The second currency of the list, picked explicitly, has to survive the change of company;
  // `toMatchObject` leaves the other filter fields unchecked.
  const currency_id = issued.currencies[1].id;
  await issued.documents.choose({ currency_id });
  await issued.selectCompany(1);
  expect(issued.documents.list.filter).toMatchObject({ company_index: 1, currency_id });
});
