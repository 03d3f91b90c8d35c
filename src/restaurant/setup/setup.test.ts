/*
 * Runs the screens' state objects against a test back end, without drawing anything. The tests
 * fill in forms as a user would, call save, and then look at the requests sent, the rows stored or
 * the moves of the router. Entries pushed to bench.trouble make the next requests to a path fail
 * in a given way, which shows whether a repeated save makes doubles or loses tables.
 */
import { beforeEach, expect, it } from 'vitest';
import { idle, lastToast, testBackend } from '../../../backend/testing';
import type { LoungeRow } from '../../api/lounge';
import type { TableRow } from '../../api/table';
import { AddLounge } from './AddLounge';
import { AddTable } from './AddTable';
import { Lounges } from './Lounges';
import { Tables } from './Tables';

const bench = testBackend(7);
/**
 * The bodies sent to one path, in the order of sending.
 */
const sent = (path: string) =>
  bench.requests.filter((request) => request.path === path).map(({ body }) => body as Record<string, unknown>);

// The state objects read the companies from the session, so a user must be signed in first.
beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

/**
 * Starts a list as its screen would and waits for it. A list without rows gives an empty array.
 */
async function rowsOf<Row>({ list }: { list: { start: () => Promise<boolean>; rows: Row[] | null } }): Promise<Row[]> {
  await list.start();
  return list.rows ?? [];
}

it.each(['', '0', '00', '0.5', 'dos'])(
  'refuses a table with "%s" seats, and one without name or company',
  async (fields) => {
    const screen = new AddTable(null);
    screen.form.set('fields', fields);
    await screen.save();
    const marks = Object.keys(screen.form.marks);
    expect(marks).toEqual(fields === 'dos' ? ['name', 'company_index'] : ['name', 'fields', 'company_index']);
    // Both are checked, as a warning alone would not prove that nothing was sent.
    expect([sent('table/addTable').length, lastToast()]).toEqual([0, '¡Debe de completar la información requerida!']);
  },
);

it('makes one table by several taps, and keeps its place when it is corrected', async () => {
  const screen = new AddTable(null);
  screen.form.set('name', 'Mesa del patio');
  screen.form.set('fields', '6');
  screen.form.set('company_index', 0);
  screen.photo.take({ uri: 'file:x', base64: 'AAAA' });
  // Two taps at the same moment and one after the save: the lock of the form has to stop the
  // second and the third.
  await Promise.all([screen.save(), screen.save()]);
  await screen.save();
  // An array must match in length too, so this also proves that there was a single request.
  expect(sent('table/addTable')).toMatchObject([{ id: 0, photo_url: '"AAAA"', old_photo: '' }]);
  const [first] = await rowsOf<TableRow>(new Tables());
  // A copy, because the stored row itself may be changed by the save that follows.
  const before = structuredClone(bench.shop.tables.find(({ id }) => id === first.id));
  await new AddTable(first).save();
  // Without a new photo the field is left out of the request.
  expect(sent('table/addTable')[1]).not.toHaveProperty('photo_url');
  // The whole earlier row is expected again, including the values that the form doesn't show. Only
  // the seats come back as text, as the form sends them.
  expect(bench.shop.tables.find(({ id }) => id === first.id)).toMatchObject({
    ...before,
    fields: String(before?.fields),
  });
});

it('asks once for the tables beside a new one, however many there are', async () => {
  const { tables } = bench.shop;
  // 120 more tables are well over the 50 of one page, so asking page by page would show up in the
  // count.
  tables.push(...Array.from({ length: 120 }, (_, id) => ({ ...tables[0], id: 90_000 + id })));
  const screen = new AddTable(null);
  screen.form.load({ name: 'Mesa del fondo', fields: '4', company_index: 0 });
  bench.requests.length = 0;
  await screen.save();
  // Two requests: one for the tables that exist, one for the save. The splice takes out the 120
  // copies and the new table, which stands last.
  expect([bench.requests.length, tables.splice(-121).at(-1)?.name]).toEqual([2, 'Mesa del fondo']);
});

it('saves a lounge with its tables and a new one, and leaves those of other lounges alone', async () => {
  const lounges = new Lounges();
  const [lounge, other] = await rowsOf<LoungeRow>(lounges);
  const screen = new AddLounge(lounge);
  await screen.start();
  // One table is taken off and one is added, so the lounge's count stays the same below.
  screen.applyTable(0, false);
  screen.openTableModal();
  screen.newTable.form.load({ name: 'Mesa extra', observation: 'Junto a la ventana' });
  screen.setSeats('2,5');
  screen.addTable();
  // A second tap in the dialog must not add the table again.
  screen.addTable();
  await Promise.all([screen.save(), screen.save()]);
  const after = await rowsOf<LoungeRow>(lounges);
  // The third lounge may have any number of tables; only the first two are compared.
  expect(after.map(({ tables }) => tables.length)).toEqual([
    lounge.tables.length,
    other.tables.length,
    expect.any(Number),
  ]);
  expect(after[0].tables.find(({ name }) => name === 'Mesa extra')?.observation).toBe('Junto a la ventana');
  expect(after[0].tables.map(({ id }) => id)).not.toContain(lounge.tables[0].id);
});

// A lost answer means that the back end did the work but the screen never heard of it.
it('makes one table and one lounge when the answer to the first try is lost, as they were last written', async () => {
  const table = new AddTable(null);
  table.form.load({ name: 'Mesa del balcón', fields: '2', company_index: 0 });
  const lounge = new AddLounge(null);
  await lounge.start();
  await lounge.selectCompany(0);
  lounge.form.set('name', 'Balcón');
  for (const path of ['table/addTable', 'lounge/addLounge']) bench.trouble.push({ path, answer: 'lost', times: 1 });
  for (const screen of [table, lounge]) await screen.save();
  // The values change between the tries, so the second save has to correct the record of the first
  // instead of adding one.
  table.form.load({ name: 'Mesa del jardín', fields: '6' });
  lounge.form.set('name', 'Jardín');
  for (const screen of [table, lounge]) await screen.save();
  const { tables, lounges } = bench.shop;
  expect(tables.filter(({ name }) => /balcón|jardín/.test(name))).toMatchObject([
    { name: 'Mesa del jardín', fields: '6' },
  ]);
  expect(lounges.filter(({ name }) => /Balcón|Jardín/.test(name))).toMatchObject([{ name: 'Jardín' }]);
  // Each of the two screens goes back once, after its second save only.
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }], ['back'], ['refresh', { refresh: 1 }]]);
});

it('makes a table of the lounge once when the answer to the first try is lost', async () => {
  const [lounge] = await rowsOf<LoungeRow>(new Lounges());
  // Once with an existing lounge and once with a new one, which has no id to be found by.
  for (const edited of [lounge, null]) {
    const screen = new AddLounge(edited);
    await screen.start();
    await screen.selectCompany(0);
    screen.form.set('name', edited ? 'Corredor' : 'Rancho');
    screen.openTableModal();
    screen.newTable.form.load({ name: `Mesa del ${screen.form.values.name}`, fields: '2' });
    screen.newTable.photo.take({ uri: 'file:x', base64: 'AAAA' });
    screen.addTable();
    // Two answers are lost, and the third save gets through.
    bench.trouble.push({ path: 'lounge/addLounge', answer: 'lost', times: 2 });
    for (let time = 0; time < 3; time++) await screen.save();
    expect(screen.tables.filter(({ name }) => name === `Mesa del ${screen.form.values.name}`)).toHaveLength(1);
    const made = bench.shop.tables.filter(({ name }) => name === `Mesa del ${screen.form.values.name}`);
    const room = bench.shop.lounges.find(({ name }) => name === screen.form.values.name);
    // A single table is left, and it belongs to the saved lounge.
    expect(made).toMatchObject([{ lounge_id: room?.id }]);
  }
});

it('does not empty a lounge whose tables could not be asked for', async () => {
  const lounges = new Lounges();
  const [lounge] = await rowsOf<LoungeRow>(lounges);
  // The request for the lounge's tables fails, so the screen doesn't know them when it saves.
  bench.trouble.push({ path: 'lounge/getTablesLounge', answer: 'drop', times: 1 });
  const screen = new AddLounge(lounge);
  await screen.start();
  await screen.save();
  // The tables must still be there: an unknown list may not be sent as an empty choice.
  expect((await rowsOf<LoungeRow>(lounges))[0].tables).toHaveLength(lounge.tables.length);
});

it('saves nothing while the tables of another company are on their way', async () => {
  const screen = new AddLounge(null);
  await screen.start();
  screen.form.set('name', 'Patio');
  // Not awaited on purpose, so that the next save falls into the time of loading.
  const change = screen.selectCompany(1);
  await screen.save();
  expect(sent('lounge/addLounge')).toHaveLength(0);
  await change;
  await screen.save();
  await idle();
  // Only the save after the change was sent. Position 1 stands for the company with id 2.
  expect(sent('lounge/addLounge')).toMatchObject([{ id: 0, name: 'Patio', company_id: 2 }]);
});

it('brings a lounge back from another company, with the tables chosen there, after a lost answer', async () => {
  const [lounge] = await rowsOf<LoungeRow>(new Lounges());
  const screen = new AddLounge(lounge);
  await screen.start();
  await screen.selectCompany(1);
  // The move to the other company is stored, though the screen doesn't learn of it.
  bench.trouble.push({ path: 'lounge/addLounge', answer: 'lost', times: 1 });
  await screen.save();
  await screen.selectCompany(0);
  const [gone, kept] = lounge.tables;
  // The position is looked up anew, because the tables were loaded again with the company.
  screen.applyTable(
    screen.tables.findIndex(({ id }) => id === gone.id),
    false,
  );
  await screen.save();
  const stored = (await rowsOf<LoungeRow>(new Lounges())).find(({ id }) => id === lounge.id);
  const ids = stored?.tables.map(({ id }) => id);
  expect(ids).toContain(kept.id);
  expect(ids).not.toContain(gone.id);
});

it('moves a lounge to another company, also after a refusal', async () => {
  const [lounge] = await rowsOf<LoungeRow>(new Lounges());
  const screen = new AddLounge(lounge);
  await screen.start();
  await screen.selectCompany(1);
  bench.trouble.push({ path: 'lounge/addLounge', answer: 'error', times: 1 });
  // The first save is refused and the second must go through with the same choice.
  for (let time = 0; time < 2; time++) await screen.save();
  expect(bench.shop.lounges.find(({ id }) => id === lounge.id)?.company_id).toBe(2);
});
