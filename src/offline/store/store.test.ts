/*
 * Tests the device's offline store against a test back end: the first download, the refresh of
 * each group of tables, and the upload of products and clients that were changed or made here.
 * `bench` is both the back end's data, which a test changes directly, and the record of requests,
 * while `trouble` makes a request fail. A step that ends in a dialog is started without awaiting
 * it, then answered, and only then awaited; awaiting it first would wait for good. What counts in
 * the end is the rows in `store`, the goods and customers in `bench.shop`, and the last toast.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { lastToast, testBackend } from '../../../backend/testing';
import { ProductEdit } from '../goods/ProductEdit';
import { newClient, saleHead, shelf, soldLine } from '../testLines';
import { answer, testDevice } from '../testStore';
import { Transfer } from '../transfer/Transfer';
import { storeSale } from './documents';
import { downloadStore } from './download';
import { type GroupName, refreshStore } from './refresh';
import { openStore, store } from './store';
import type { Row } from './tables';

const bench = testBackend();
testDevice(bench);

const ARROZ = 100001;
/**
 * The text goes into the statement as it stands, so a condition may follow the table's name, as in
 * `printer WHERE in_use = 1`.
 */
const count = async (table: string) => (await store.first<{ n: number }>(`SELECT count(*) AS n FROM ${table}`))?.n;
const paths = () => bench.requests.map(({ path }) => path.replace('offline/', ''));
const refresh = (group: GroupName) => refreshStore(group, new Transfer());

async function downloaded(): Promise<void> {
  expect(await downloadStore(new Transfer())).toBe(true);
  expect(await openStore()).toBe(true);
  // The requests of the download are forgotten, so a test sees only those that it causes itself.
  bench.requests.length = 0;
}

it('downloads everything of both companies, and goes on from a step that failed', async () => {
  expect(await openStore()).toBe(false);
  bench.trouble.push({ path: 'offline/getOfflineClients', answer: 'drop', times: 1 });
  const download = downloadStore(new Transfer());
  expect(await answer('Aceptar')).toContain('Falta: clientes');
  expect(await download).toBe(true);
  expect(await openStore()).toBe(true);
  // A single request shows that going on repeats the step that failed, not those that were done
  // before it.
  expect(paths().filter((path) => path === 'getOfflineCurrency')).toHaveLength(1);
  expect(await count('company')).toBe(2);
  expect(await count('product_company')).toBe(bench.shop.products.length);
  // `typeof` shows how SQLite holds the value: a percentage kept as text would be told apart from
  // the number here.
  expect(await store.first('SELECT percent, typeof(percent) AS type FROM tax_rate')).toEqual({
    percent: 13,
    type: 'integer',
  });
  // The list of companies travels as JSON text inside the body, not as an array.
  expect(bench.requests.find(({ path }) => path.endsWith('getOfflineSetting'))?.body).toEqual({ companies: '[1,2]' });
});

it('offers the download again when it was given up half-way, and keeps what was sold', async () => {
  await downloaded();
  await storeSale(saleHead([await soldLine(ARROZ, 1)]), [await soldLine(ARROZ, 1)]);
  // One missing table is enough for `openStore` to call the store incomplete, while the sale is
  // still in the file.
  await store.run('DROP TABLE tax');
  expect(await openStore()).toBe(false);
  bench.trouble.push({ path: 'offline/getOfflineSetting', answer: 'error', times: 1 });
  const download = downloadStore(new Transfer());
  await answer('Cancelar');
  expect(await download).toBe(false);
  expect(await openStore()).toBe(false);
  await downloaded();
  expect(await count('sales')).toBe(1);
});

it('takes a store of an earlier version as it is, with what was edited there', async () => {
  await downloaded();
  // Without these tables the file looks as an earlier version left it. `openStore` has to make
  // them again, since the upload of products reads `edited_field` and `sales_upload`.
  const own = ['store_download', 'sales_upload', 'edited_field', 'company_download', 'printer_company'];
  for (const table of own) await store.run(`DROP TABLE ${table}`);
  // With `edited_field` gone, only this state tells that the product was edited, and opening the
  // store has to turn it into something that the refresh uploads.
  await store.run('UPDATE product SET state = 1 WHERE id = ?', [ARROZ]);
  await store.run('UPDATE product_company SET price = 777, quantity = 5 WHERE product_id = ?', [ARROZ]);
  expect(await openStore()).toBe(true);
  expect(await refresh('products')).toBe(true);
  expect(bench.shop.products.find(({ id }) => id === ARROZ)).toMatchObject({ price: 777, quantity: 5 });
});

type Stored = (typeof bench.shop.products)[number];
/**
 * Gives the back end's own object, not a copy: assigning to it is a change made in the office.
 */
const there = (id = ARROZ) => bench.shop.products.find((product) => product.id === id) as Stored;

async function edit(
  values: Partial<Record<'name' | 'price' | 'quantity', string>>,
  id = ARROZ,
  money = { symbol: '₡', rate: 1 },
): Promise<void> {
  // The form starts from what is on the shelf, and only the fields in `values` are typed over.
  // That way a test can show that the other fields don't go up as edits.
  const { name, quantity, price } = await shelf(id);
  const dialog = new ProductEdit({ id, name, quantity: quantity ?? 0, price: price ?? 0 }, 1, money, () => undefined);
  Object.assign(dialog.form.values, values);
  const saving = dialog.save();
  await answer('Modificar');
  await saving;
}

describe('a product that was changed here', () => {
  beforeEach(() => {
    // Set before the download, so office and device begin with the same three values and each
    // later difference comes from the test.
    Object.assign(there(), { price: '1150.00', name: 'Arroz', quantity: 41 });
    return downloaded();
  });

  it.each<[Parameters<typeof edit>[0], Partial<Stored>]>([
    [{ price: '888' }, { price: 888, name: 'Arroz nuevo', quantity: 7 }],
    [{ quantity: '50' }, { price: '1500.00', name: 'Arroz nuevo', quantity: 50 }],
    [{ name: 'Arroz de aquí' }, { price: '1500.00', name: 'Arroz de aquí', quantity: 7 }],
  ])('%j is laid over what the office has changed meanwhile', async (values, expected) => {
    await edit(values);
    // The office changes all three fields after the edit. The upload reads its rows afresh and
    // lays only the edited field over them: a price of 888 goes up with the new name and 7 pieces.
    Object.assign(there(), { price: '1500.00', name: 'Arroz nuevo', quantity: 7 });
    expect(await refresh('products')).toBe(true);
    const { name, price, quantity } = await shelf(ARROZ);
    expect(there()).toMatchObject(expected);
    // The office may hold a price as text, such as 1500.00, while the shelf gives a number, so the
    // expected one is converted.
    expect({ name, price, quantity }).toEqual({ ...expected, price: Number(expected.price) });
  });

  it.each([
    // Taken, and then the line is cut.
    ['getOfflineProductCompanyTax', 'drop', 1500],
    // Taken, and the answer is lost.
    ['updateOfflineProducts', 'lost', 1500],
    // Never arrived.
    ['updateOfflineProducts', 'drop', 888],
  ] as const)('goes up once: %s %s', async (path, trouble, price) => {
    // Two fields of one product in one company are two edits, but go up as one record.
    await edit({ price: '888', quantity: '50' });
    bench.trouble.push({ path: `offline/${path}`, answer: trouble, times: 1 });
    const refreshing = refresh('products');
    await answer('Cancelar');
    expect(await refreshing).toBe(false);
    // Where the upload was taken, the office goes on working: it sets a new price and sells 2 of
    // the 50. The second refresh must not lay 888 and 50 over that.
    if (price === 1500) Object.assign(there(), { price: 1500, quantity: 48 });
    // With a lost answer, the price differs from the 1150.00 noted before sending, and 48 is
    // nearer to 50 than to the old 41, so both edits count as arrived. Where nothing arrived, the
    // office still holds 1150.00 and 41, and both are sent again. Where the answer came and only a
    // later step failed, the edits are already deleted.
    expect(await refresh('products')).toBe(true);
    expect(there()).toMatchObject({ price, quantity: price === 1500 ? 48 : 50 });
    expect((await shelf(ARROZ)).price).toBe(price);
  });

  it.each([
    ['100', 0.001960784314, 51000],
    // To the cent it would read 1820.70.
    ['1820', 510, 1820 / 510],
  ])('costs what was typed in another currency: %s at %d', async (price, rate, expected) => {
    await edit({ price }, ARROZ, { symbol: '$', rate });
    // The typed price is divided by the rate. 1820 / 510 is kept in full as 3.5686…, while 100 /
    // 0.001960784314 gives a little less than 51000 and has to be stored as the whole number.
    expect((await shelf(ARROZ)).price).toBe(expected);
  });

  it('holds up no other when the office has deleted it or refuses it, and is named', async () => {
    const [gone, refused, other] = bench.shop.products.filter(({ id, company_id }) => company_id === 1 && id !== ARROZ);
    for (const { id } of [gone, refused, other]) await edit({ price: '777' }, id);
    bench.shop.products = bench.shop.products.filter((product) => product !== gone);
    const real = globalThis.fetch;
    // Answers 0 to every batch that holds the refused product. The upload then halves the batch
    // until that product stands alone, and the other one passes. The comma after the number keeps
    // a longer id with the same beginning from matching.
    globalThis.fetch = async (url, options) =>
      String(url).includes('updateOfflineProducts') && String(options?.body).includes(`"id":${refused.id},`)
        ? new Response('0')
        : real(url, options);
    // The refresh still counts as done, because a refused product is reported, not thrown. The
    // real `fetch` is back before the next request.
    expect(await refresh('products').finally(() => (globalThis.fetch = real))).toBe(true);
    const told = `¡Error al sincronizar los productos! / Falta: ${refused.name}\nYa no está en el sistema: ${gone.name}`;
    // The deleted product has left the shelf too: no answer holds it any more, so the refill
    // doesn't bring it back.
    expect([lastToast(), there(other.id).price, await shelf(gone.id)]).toEqual([told, 777, undefined]);
    // It stays as it was changed here, and goes up as soon as it is taken.
    expect((await shelf(refused.id)).price).toBe(777);
    // The refusal has set `was` back to null, so the edit can't be mistaken for one that has
    // arrived, and it is sent again.
    expect(await refresh('products')).toBe(true);
    expect(there(refused.id).price).toBe(777);
  });
});

it('leaves alone what other parts of the app keep in the same file', async () => {
  await store.run('CREATE TABLE register_measurement (id INTEGER PRIMARY KEY AUTOINCREMENT, measure DECIMAL(18,8))');
  await store.run('CREATE INDEX measure_index ON register_measurement (measure)');
  await store.run('INSERT INTO register_measurement (measure) VALUES (12.5), (13)');
  // Asking by `tbl_name` finds the index as well as the table, so losing either, or a changed
  // definition, would show.
  const others = () =>
    Promise.all([
      store.all('SELECT * FROM register_measurement'),
      store.all("SELECT name, sql FROM sqlite_master WHERE tbl_name = 'register_measurement'"),
    ]);
  const before = await others();
  await downloaded();
  for (const email of ['admin@tarvelo.cr', 'gerencia@tarvelo.cr']) {
    await bench.signIn(email);
    for (const group of ['products', 'printers', 'clients', 'currencies', 'settings'] as const) {
      expect(await refresh(group)).toBe(true);
    }
  }
  // An incomplete store is downloaded as a whole, and that must not take the foreign table along
  // either.
  await store.run('DROP TABLE tax');
  await downloaded();
  expect(await others()).toEqual(before);
});

it.each([[[]], [{}], [null], [0], ['0']])('takes %j for "no rows"', async (none) => {
  // The result is left unchecked here; what counts is that the store opens afterwards and has no
  // products.
  await answering(none, () => downloadStore(new Transfer()));
  expect(await openStore()).toBe(true);
  expect(await count('product')).toBe(0);
});

/** The back end answers every request with the same. */
async function answering<T>(answer: unknown, work: () => Promise<T>): Promise<T> {
  // Replaced for the whole of `work` and put back even when it throws, or the next tests would get
  // this answer too.
  const real = globalThis.fetch;
  globalThis.fetch = async () => new Response(JSON.stringify(answer));
  try {
    return await work();
  } finally {
    globalThis.fetch = real;
  }
}

it('leaves out rows that break a rule, not the others', async () => {
  // Of the two rows with id 1 the first stays. The one without a name and the one whose id is no
  // number are left out, and the id given as text is stored as the number 3.
  const rows = [
    { id: 1, name: 'A' },
    { id: 1, name: 'B' },
    { id: 2 },
    { id: 'x', name: 'C' },
    { id: '3', name: 'Say "hi"' },
  ];
  await answering(rows, () => downloadStore(new Transfer()));
  expect(await store.all('SELECT id, name, email, is_new FROM client')).toEqual([
    { id: 1, name: 'A', email: null, is_new: 0 },
    { id: 3, name: 'Say "hi"', email: null, is_new: 0 },
  ]);
});

it.each<[GroupName, string, 'drop' | 'error' | 'html']>([
  ['products', 'getOfflineProductCompanyTax', 'drop'],
  ['printers', 'getOfflinePrinters', 'error'],
  ['clients', 'getOfflineClientCompany', 'html'],
  ['currencies', 'getOfflineCompanyCurrency', 'drop'],
  ['settings', 'getOfflineSetting', 'error'],
])('keeps the old rows when %s can not be refreshed', async (group, path, trouble) => {
  await downloaded();
  const tables = ['product', 'product_company', 'printer', 'client', 'company_currency', 'setting'];
  const before = await Promise.all(tables.map(count));
  // Except for the printers, which are a single table, the trouble hits the last table of the
  // group. The answers before it are in hand by then, and still none of them may replace a row.
  bench.trouble.push({ path: `offline/${path}`, answer: trouble, times: 1 });
  const refreshing = refresh(group);
  await answer('Cancelar');
  expect(await refreshing).toBe(false);
  expect(await Promise.all(tables.map(count))).toEqual(before);
});

it('uploads changed products of every company, and leaves the stock as sold', async () => {
  await downloaded();
  const mine = bench.shop.products.find(({ id }) => id === ARROZ) as { quantity: number; name: string };
  const other = bench.shop.products.find(({ company_id }) => company_id === 2);
  const line = await soldLine(ARROZ, 3);
  await storeSale(saleHead([line]), [line]);
  // On the shelf are 10 after the sale: the back end is told 13, and takes off 3 when the sale arrives.
  for (const [id, company_id] of [
    [ARROZ, 1],
    [other?.id ?? 0, 2],
  ]) {
    // Written straight into the tables, as no dialog is needed: a stock of 10, and an edit whose
    // last value, `was`, is null because it hasn't been sent yet.
    await store.run('UPDATE product_company SET quantity = 10 WHERE product_id = ?', [id]);
    await store.run("INSERT INTO edited_field VALUES (?, ?, 'quantity', NULL)", [id, company_id]);
  }
  expect(await refresh('products')).toBe(true);
  // The second product has no waiting sale in its company, so its 10 goes up as it is.
  expect(bench.requests.find(({ path }) => path.endsWith('updateOfflineProducts'))?.body).toMatchObject({
    products: [
      { id: ARROZ, quantity: 13 },
      { id: other?.id, quantity: 10 },
    ],
  });
  expect(mine.quantity).toBe(13);
  // The refill brings the 13 that were told, and taking off the waiting sale again leaves 10.
  expect((await shelf(ARROZ)).quantity).toBe(10);
  bench.requests.length = 0;
  await refresh('products');
  // An accepted edit is deleted, so a second refresh finds nothing to send.
  expect(paths()).not.toContain('updateOfflineProducts');
});

it('lets stored documents follow their new clients to the numbers of the back end', async () => {
  await downloaded();
  const line = await soldLine(ARROZ, 1);
  // One client in each company, and one without a number in the first.
  const ids = [await newClient('109990999', 1), await newClient('108880888', 2), await newClient('', 1)];
  for (const client_id of ids)
    await storeSale(saleHead([line], { client_id, company_id: ids.indexOf(client_id) === 1 ? 2 : 1 }), [line]);
  // Its answer is lost: the next try finds out that they have arrived.
  bench.trouble.push({ path: 'offline/addOfflineClients', answer: 'lost', times: 1 });
  const refreshing = refresh('clients');
  await answer('Aceptar');
  expect(await refreshing).toBe(true);
  const found = (identification: string) =>
    bench.shop.customers.filter((client) => client.identification === identification);
  // One each, although the clients were sent before the answer got lost: the second try must not
  // add them again.
  expect([found('109990999').length, found('108880888').length]).toEqual([1, 1]);
  const sales = await store.all<Row<'sales'>>('SELECT client_id FROM sales ORDER BY id');
  expect(sales.map(({ client_id }) => client_id)).toEqual([
    found('109990999')[0].id,
    found('108880888')[0].id,
    // Who has no number is found by name.
    found('')[0].id,
  ]);
  expect(await store.all('SELECT id FROM client WHERE is_new = 1')).toEqual([]);
});

it('takes a client for known only where the company knows him, and blanks around his number for nothing', async () => {
  await downloaded();
  const line = await soldLine(ARROZ, 1);
  const [mine, other] = bench.shop.customers;
  // Both are made clients of the first company alone, whatever the test data says, so the second
  // company knows neither.
  for (const client of [mine, other])
    Object.assign(client, { identification_type: 1, company_id: 1, company_list: [1] });
  Object.assign(mine, { identification: '101110111' });
  Object.assign(other, { identification: ' 102220222 ' });
  // The number is known, but only in the other company, so this client has to be added as a new
  // one and the sale has to follow that one.
  await storeSale(saleHead([line], { client_id: await newClient('101110111', 2), company_id: 2 }), [line]);
  // The same number without blanks in the same company means the existing client, so the sale
  // moves to him and nobody is added.
  await storeSale(saleHead([line], { client_id: await newClient('102220222', 1) }), [line]);
  expect(await refresh('clients')).toBe(true);
  const there = bench.shop.customers.find(
    ({ identification, company_id }) => identification === '101110111' && company_id === 2,
  );
  const sales = await store.all<Row<'sales'>>('SELECT client_id FROM sales ORDER BY id');
  expect(sales.map(({ client_id }) => client_id)).toEqual([there?.id, other.id]);
});

it('keeps a new client of a company that only another person of this device works for', async () => {
  await downloaded();
  const line = await soldLine(ARROZ, 1);
  const client_id = await newClient('103330333', 2);
  await storeSale(saleHead([line], { client_id, company_id: 2 }), [line]);
  // This person doesn't work for the second company, so the new client is neither uploaded nor
  // lost in the replacing.
  await bench.signIn('admin@tarvelo.cr');
  expect(await refresh('clients')).toBe(true);
  expect(paths()).not.toContain('addOfflineClients');
  await bench.signIn('gerencia@tarvelo.cr');
  // Now the client goes up, and the sale that was stored with his number on the device gets the
  // back end's.
  expect(await refresh('clients')).toBe(true);
  const there = bench.shop.customers.find(({ identification }) => identification === '103330333');
  expect(there?.company_id).toBe(2);
  expect(await store.first('SELECT client_id FROM sales')).toEqual({ client_id: there?.id });
});

it('leaves alone what the device holds for companies that only another person of it works for', async () => {
  await downloaded();
  // Names are read through joins, so a product, client or company that was removed would show even
  // if the rows pointing to it were still there.
  const rows = () =>
    Promise.all([
      store.all(
        'SELECT p.name, pc.quantity, pc.price FROM product_company pc JOIN product p ON p.id = pc.product_id WHERE pc.company_id = 2',
      ),
      store.all('SELECT product_id, tax_id, tax_rate_id FROM product_company_tax WHERE company_id = 2'),
      store.all('SELECT c.name FROM client_company cc JOIN client c ON c.id = cc.client_id WHERE cc.company_id = 2'),
      store.all('SELECT currency_id, exchange_rate FROM company_currency WHERE company_id = 2'),
      store.all('SELECT c.name, s.iva FROM setting s JOIN company c ON c.id = s.company_id WHERE s.company_id = 2'),
    ]);
  const other = bench.shop.products.find(({ company_id }) => company_id === 2);
  const line = await soldLine(other?.id ?? 0, 3);
  // This waiting sale has already lowered the other company's stock by 3. If the refresh took it
  // off once more, the quantity would fall by another 3.
  await storeSale(saleHead([line], { company_id: 2 }), [line]);
  const before = await rows();
  // Two empty lists would be equal as well, so each of the five has to hold something before the
  // comparison means anything.
  expect(before.map(({ length }) => length > 0)).toEqual([true, true, true, true, true]);
  await bench.signIn('admin@tarvelo.cr');
  for (const group of ['products', 'clients', 'currencies', 'settings'] as const) {
    expect(await refresh(group)).toBe(true);
  }
  expect(await rows()).toEqual(before);
  expect(await count('company')).toBe(2);
});

it('refreshes the printers of the own companies only, and keeps one in use', async () => {
  const [first] = bench.shop.printers;
  const other = { ...first, id: 777, company_id: 2, name: 'Bodega' };
  const old = { ...first, id: 778, name: 'Vieja' };
  bench.shop.printers.push(other, old);
  await downloaded();
  // In SQLite a comparison gives 1 or 0, so one statement puts printer 777 in use and all others
  // out of use.
  await store.run('UPDATE printer SET in_use = (id = 777)');
  // Takes away the printer that was added last, 778. The other one, 777, still exists at the back
  // end, but belongs to the second company.
  bench.shop.printers.pop();
  const ids = async () => (await store.all<{ id: number }>('SELECT id FROM printer ORDER BY id')).map(({ id }) => id);
  await bench.signIn('admin@tarvelo.cr');
  expect(await refresh('printers')).toBe(true);
  expect(await ids()).toContain(777);
  // Exactly one, whether the back end's answer names a printer in use or 777 goes on being used.
  expect(await count('printer WHERE in_use = 1')).toBe(1);
  await bench.signIn('gerencia@tarvelo.cr');
  bench.shop.printers.pop();
  expect(await refresh('printers')).toBe(true);
  // For a person of both companies an answer without 777 means that it is gone, so now it may be
  // removed.
  expect((await ids()).filter((id) => id >= 777)).toEqual([]);
});

it('leaves the stock alone while nobody knows whether a sale has arrived', async () => {
  await downloaded();
  const line = await soldLine(ARROZ, 3);
  const id = await storeSale(saleHead([line]), [line]);
  const { quantity } = await shelf(ARROZ);
  // `registered_id` is not given and stays null, which marks a sale that was sent but never
  // answered.
  await store.run('INSERT INTO sales_upload (sales_id, sent_at, latest_id, is_followed) VALUES (?, 0, 0, 0)', [id]);
  // The refusal comes before any stock is read or sent, and `refreshStore` turns it into a toast
  // and false.
  expect(await refresh('products')).toBe(false);
  expect(lastToast()).toBe('¡Hay facturas por confirmar! / Sincronice primero las facturas de Comercial La Sabana');
  expect((await shelf(ARROZ)).quantity).toBe(quantity);
  // In a company that only somebody else works for it is none of this person's business.
  await store.run('UPDATE sales SET company_id = 2 WHERE id = ?', [id]);
  await bench.signIn('admin@tarvelo.cr');
  expect(await refresh('products')).toBe(true);
});

it('brings the clients up to date, whomever the back end refuses: he stays and is named', async () => {
  await downloaded();
  await newClient('107770777', 1);
  const { customers } = bench.shop;
  customers[0].name = 'Nombre nuevo';
  const real = globalThis.fetch;
  // Each attempt to add clients is refused, while all other requests reach the test back end.
  globalThis.fetch = async (url, options) =>
    String(url).includes('addOfflineClients') ? new Response('0') : real(url, options);
  expect(await refresh('clients').finally(() => (globalThis.fetch = real))).toBe(true);
  expect(lastToast()).toBe(
    '¡Error al sincronizar los clientes! / Corrija o elimine en la lista de clientes: Cliente 107770777',
  );
  expect(await store.all('SELECT identification FROM client WHERE is_new = 1')).toEqual([
    { identification: '107770777' },
  ]);
  // The refused client doesn't hold up the download: the name that the office changed has arrived.
  expect(await store.first('SELECT name FROM client WHERE id = ?', [customers[0].id])).toEqual({
    name: 'Nombre nuevo',
  });
});
