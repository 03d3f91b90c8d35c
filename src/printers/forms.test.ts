/*
 * Runs the forms for receipt printers and kitchen printers against a test back end, from filling
 * in to the stored record. The tests look at the bodies that were sent, at the rows in the shop
 * and at the moves of the router. A save that succeeds waits for a press on its message, so such
 * tests start it without awaiting, let things settle with idle, press, and then await. Troubles
 * queued on the bench make chosen requests fail, to show that a second try neither doubles a
 * printer nor mixes up companies.
 */
import { beforeEach, expect, it } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../backend/testing';
import type { CommandPrinterRow, PrinterLists, PrinterRow } from '../api/printer';
import { strips } from '../platform/printing/strips';
import { AddPrinter } from './AddPrinter';
import { AddPrinterCommand } from './AddPrinterCommand';

const bench = testBackend(7);
beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

/**
 * Ids count from 1 while the forms choose by position from 0: selectPaperSize(1) takes '80 mm' and
 * is sent as printer_size_id 2.
 */
const named = (...names: string[]) => names.map((name, position) => ({ id: position + 1, name }));
const lists: PrinterLists = {
  printer_type: named('Bluetooth', 'Ethernet'),
  printer_size: named('58 mm', '80 mm'),
  printer_brand: named('Genérica', 'Otra'),
};
/**
 * Gives the bodies in the order of sending. Comparing them with a list of one also proves that
 * nothing was sent twice.
 */
const sent = (path: string) => bench.requests.filter((request) => request.path === path).map(({ body }) => body);

// The first try at a test print has empty fields: it marks what is missing and no paper comes out.
it('goes from a printer that was found to a printed sample and a saved record', async () => {
  const screen = new AddPrinter(null, lists);
  await screen.draft.test();
  expect([Object.keys(screen.form.marks), strips.papers.length]).toEqual([
    ['name', 'bluetooth_printer_name', 'bluetooth_printer_address'],
    0,
  ]);
  // The spaces are on purpose: the body further down has the name as 'Caja', without them.
  screen.form.set('name', ' Caja ');
  await screen.search();
  screen.selectPrinter(screen.printers[0]);
  screen.draft.selectPaperSize(1);

  // Not awaited yet: the test print ends after its paper is put away, and the paper has to be
  // looked at before that.
  const testing = screen.draft.test();
  await idle();
  const [{ paper }] = strips.papers;
  expect(paper).toMatchObject({ columns: 48, narrow: false });
  // The sample has a ruler of digits as long as the line. 80 mm gives 48 columns, so the digits
  // run four times to 0 and then on to 8, in exactly one line.
  expect(paper.lines.filter(({ text }) => text === '123456789012345678901234567890123456789012345678')).toHaveLength(1);
  strips.putAway();
  await testing;

  const saving = screen.draft.save();
  await idle();
  press('Aceptar');
  await saving;
  expect(sent('print/addPrinter')).toEqual([
    {
      printer_id: 0,
      name: 'Caja',
      printer_size_id: 2,
      printer_type_id: 1,
      bluetooth_printer_brand: 1,
      bluetooth_printer_name: 'Impresora en pantalla',
      bluetooth_printer_address: 'pantalla',
      bluetooth_printer_logo: 0,
      ethernet_printer_ip: '',
      printer_length: '48',
    },
  ]);
  // After the message the screen goes back first, and then the one below it is told to refresh.
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
});

// A count has to be a whole number from 1 up: '0.5' and '.' are refused like '0', and so is
// '22901122', which is far too long for a line.
it.each([
  ['', false],
  ['0', false],
  ['-5', false],
  ['0.5', false],
  ['.', false],
  ['1', true],
  ['42', true],
  ['22901122', false],
])('takes "%s" as a count of characters: %s', (count, good) => {
  // Both forms get each value, so that their rules for the count cannot drift apart.
  const receipt = new AddPrinter(null, lists);
  const kitchen = new AddPrinterCommand(null, lists.printer_size, 0);
  for (const { form } of [receipt, kitchen]) {
    // The two forms have different fields; the cast lets one loop set the field that they share.
    (form as AddPrinter['form']).set('printer_length', count);
    form.passes();
    expect(!form.marks.printer_length).toBe(good);
  }
});

// Stored ids become positions in the lists, and the size is found although its id is stored as the
// text '2'.
it('opens a stored printer with what it has, and with the usual count when it has none', () => {
  const stored = {
    id: 4,
    name: 'Vieja',
    in_use: 0,
    printer_type_id: 2,
    printer_size_id: '2',
    ethernet_printer_ip: '10.0.0.9',
  };
  const open = (more: Partial<PrinterRow>) => new AddPrinter({ ...stored, ...more } as PrinterRow, lists).form.values;
  // Brand 9 is not in the list, so the first one is taken; a length of 0 counts as none and
  // becomes the 48 of 80 mm paper.
  expect(open({ printer_length: 0, bluetooth_printer_brand: 9 })).toMatchObject({
    printer_type_index: 1,
    printer_size_index: 1,
    printer_length: '48',
    printer_brand_index: 0,
  });
  expect(open({ printer_length: '42' }).printer_length).toBe('42');
});

/**
 * The choices come from the categories of the company, so they have to be loaded before a test can
 * select any.
 */
async function openKitchen(printer: CommandPrinterRow | null = null) {
  const screen = new AddPrinterCommand(printer, lists.printer_size, 0);
  await screen.categories.start();
  return screen;
}

const chosen = ({ choices }: AddPrinterCommand) =>
  choices.filter(({ is_selected }) => is_selected).map(({ name }) => name);

it('gives a kitchen printer its categories, all with their mark', async () => {
  const screen = await openKitchen();
  screen.form.set('name', 'Plancha');
  screen.form.set('ethernet_printer_ip', '192.168.1.60');
  // Awaited without a press: the missing paper size and categories end the save before anything is
  // sent.
  await screen.draft.save();
  expect(Object.keys(screen.form.marks)).toEqual(['printer_size_index', 'categories']);
  screen.draft.selectPaperSize(0);
  screen.selectAllCategory();
  // Takes one away after all were selected, which also has to switch select_all off.
  screen.selectCategory(screen.choices[0].id);
  expect([screen.select_all, chosen(screen).length]).toEqual([false, screen.choices.length - 1]);

  const saving = screen.draft.save();
  await idle();
  press('Aceptar');
  await saving;
  // The whole list goes out, the category that is not selected included; is_selected tells them
  // apart.
  expect(sent('print/addPrinterCommand')).toEqual([
    {
      printer_id: 0,
      name: 'Plancha',
      printer_size_id: 1,
      printer_type_id: 2,
      bluetooth_printer_name: '',
      bluetooth_printer_address: '',
      ethernet_printer_ip: '192.168.1.60',
      printer_length: '32',
      company_id: 1,
      categories: screen.choices,
    },
  ]);
  // Opened again from the stored row, the form has to show the same selection as when it was
  // saved.
  const stored = bench.shop.kitchen_printers.at(-1) as CommandPrinterRow;
  expect(chosen(await openKitchen(stored))).toEqual(chosen(screen));
});

// The second case goes to company 1 and back to 0, which loads the choices anew; the category kept
// aside has to survive that.
it.each([
  ['', []],
  [', also after it was switched to another company and back', [1, 0]],
])('goes on printing what belongs to no category that can be chosen%s', async (_, companies) => {
  const stored = bench.shop.kitchen_printers[0];
  // No choice has id 0, so the form cannot show it, and saving must still send it back.
  stored.categories = [{ id: 0 }];
  const screen = await openKitchen(stored as CommandPrinterRow);
  for (const company of companies) await screen.selectCompany(company);
  screen.selectAllCategory();
  const saving = screen.draft.save();
  await idle();
  press('Aceptar');
  await saving;
  expect(bench.shop.kitchen_printers[0].categories).toContainEqual({ id: 0 });
});

// The back end has stored the printer although its answer did not arrive. The second save must
// change that row instead of adding another.
it('makes a printer once whose first answer got lost, with what was written since', async () => {
  const { shop, trouble } = bench;
  const receipt = new AddPrinter(null, lists);
  receipt.form.set('printer_type_index', 1);
  const kitchen = await openKitchen();
  kitchen.draft.selectPaperSize(1);
  kitchen.selectAllCategory();
  for (const [{ draft }, stored] of [
    [receipt, shop.printers],
    [kitchen, shop.kitchen_printers],
  ] as const) {
    const form = draft.form as typeof receipt.form;
    // The shop has printers already; what stands after this count is what the test itself has
    // made.
    const before = stored.length;
    form.set('name', 'Nueva');
    form.set('ethernet_printer_ip', '10.0.0.7');
    trouble.push({ path: 'print/addPrinter', answer: 'lost', times: 1 });
    // Ends without a press, since a failed save has no message of success to close.
    await draft.save();
    form.set('name', 'Otra');
    const saving = draft.save();
    await idle();
    press('Aceptar');
    await saving;
    // A list of one row with the later name shows both that there is no double and that the newer
    // text won.
    expect(stored.slice(before)).toMatchObject([{ name: 'Otra', ethernet_printer_ip: '10.0.0.7' }]);
  }
});

// Covers a stored printer and a new one; the new one has a first try with an unreadable answer
// before it changes company.
it('a kitchen printer moves to another company, also by a second try', async () => {
  const { shop, trouble } = bench;
  const move = async (printer: CommandPrinterRow | null, name: string) => {
    const screen = await openKitchen(printer);
    const save = async () => {
      const saving = screen.draft.save();
      await idle();
      // A failed save has unlocked the form by now and shows nothing to press; one that succeeded
      // still waits for its message.
      if (!screen.form.locked) return;
      press('Aceptar');
      await saving;
    };
    screen.form.set('name', name);
    screen.form.set('ethernet_printer_ip', '10.0.0.30');
    screen.draft.selectPaperSize(1);
    screen.selectAllCategory();
    if (!printer) {
      trouble.push({ path: 'print/addPrinterCommand', answer: 'garbled', times: 1 });
      await save();
    }
    await screen.selectCompany(1);
    // Tapped in another order than the back end keeps them in.
    for (const { id } of screen.choices.toReversed()) screen.selectCategory(id);
    // The move itself loses its first answer, so the save after it meets a back end that may
    // already have made the change.
    trouble.push({ path: 'print/addPrinterCommand', answer: 'lost', times: 1 });
    await save();
    await save();
    return shop.kitchen_printers.filter((row) => (row as CommandPrinterRow).name === name);
  };
  const [first] = shop.kitchen_printers as CommandPrinterRow[];
  const before = shop.kitchen_printers.length;
  expect(await move(first, 'Horno')).toMatchObject([{ id: first.id, company_id: 2 }]);
  expect(await move(null, 'Parrilla')).toMatchObject([{ company_id: 2 }]);
  // Two moves and several tries leave one row more: 'Parrilla' is new, while 'Horno' kept the id
  // it had.
  expect(shop.kitchen_printers).toHaveLength(before + 1);
  bench.renew();
});

// If the list of the new company does not come, both the company and the choices stay as they
// were; otherwise a save could join one company with the categories of another.
it('belongs to another company only when the categories of that one have come', async () => {
  const screen = await openKitchen();
  screen.selectAllCategory();
  const before = screen.choices;
  bench.trouble.push({ path: 'category/getCategories', answer: 'drop', times: 1 });
  await screen.selectCompany(1);
  expect([screen.categories.filter.company_index, screen.choices]).toEqual([0, before]);
  await screen.selectCompany(1);
  // The second try succeeds and begins with nothing selected: the selection belonged to the
  // categories of the other company.
  expect([screen.categories.filter.company_index, chosen(screen)]).toEqual([1, []]);
  expect(lastToast()).toMatch('conexión');
});
