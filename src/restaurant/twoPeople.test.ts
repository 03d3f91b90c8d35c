/*
 * Has two people edit the same table or lounge against one shared test backend. Each entry tells
 * how to open and save a screen, what each person alters, and what must be stored when neither
 * edit is lost. A separate test deletes a table while a lounge screen that lists it is still open.
 */
import { expect, it } from 'vitest';
import { testBackend } from '../../backend/testing';
import { form, twoPeople } from '../../backend/twoPeople';
import { deleteLounge, getLounges } from '../api/lounge';
import { deleteTable, getTables } from '../api/table';
import { AddLounge } from './setup/AddLounge';
import { AddTable } from './setup/AddTable';

const bench = testBackend(7);
/**
 * The last row is the one under edit, read anew on each call; an empty list gives undefined.
 */
const table = async () => (await getTables(1, 0)).at(-1);
const lounge = async () => (await getLounges(1)).at(-1);

twoPeople(
  bench,
  {
    table: form({
      open: async () => new AddTable((await table()) ?? null),
      save: (screen) => screen.save(),
      // The keyboard's suggestions bring a blank.
      mine: (screen) => screen.form.set('name', 'Mesa del balcón '),
      theirs: (screen) => screen.form.set('fields', '12'),
      stored: table,
      both: { name: 'Mesa del balcón', fields: '12' },
      async remove() {
        const row = await table();
        await deleteTable(1, row?.id ?? 0, '');
      },
    }),
    lounge: form({
      async open() {
        const screen = new AddLounge((await lounge()) ?? null);
        await screen.start();
        return screen;
      },
      save: (screen) => screen.save(),
      mine: (screen) => screen.form.set('name', 'Terraza '),
      theirs(screen) {
        // Every switch is set, on or off, so the lounge ends with Mesa 2 alone whatever it held
        // before.
        for (const [position, { name }] of screen.tables.entries()) screen.applyTable(position, name === 'Mesa 2');
      },
      async stored() {
        const { name, tables } = (await lounge()) ?? {};
        return { name, tables: tables?.map((row) => row.name) };
      },
      both: { name: 'Terraza', tables: ['Mesa 2'] },
      async remove() {
        const row = await lounge();
        await deleteLounge(row?.id ?? 0, 1);
      },
    }),
  },
  'gerencia@tarvelo.cr',
);

it.each([false, true])(
  'a table that was deleted while its lounge was edited stays away (its switch moved: %s)',
  async (moved) => {
    await bench.signIn('gerencia@tarvelo.cr');
    const [{ id, tables }] = await getLounges(1);
    const free = tables.find((row) => !bench.shop.documents.some(({ table_id }) => table_id === row.id));
    const screen = new AddLounge((await getLounges(1))[0]);
    await screen.start();
    screen.form.set('name', 'Jardín');
    if (moved)
      screen.applyTable(
        screen.tables.findIndex((row) => row.id === free?.id),
        false,
      );
    // Deleted only after the screen has started, so the save works from a lounge that was read
    // before the deletion.
    await deleteTable(1, free?.id ?? 0, '');
    await screen.save();
    const after = (await getLounges(1)).find((row) => row.id === id);
    expect([after?.name, after?.tables.length]).toEqual(['Jardín', tables.length - 1]);
    // Searched by name and not by id: a table that the save made again could come back under
    // another id.
    expect(bench.shop.tables.filter((row) => row.company_id === 1 && row.name === free?.name)).toEqual([]);
  },
);
