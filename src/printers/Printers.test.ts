/*
 * Runs Printers against a test back end whose answers can be made to fail, and checks the marks,
 * messages and moves that follow. A test opens a screen with its lists loaded, puts trouble in the
 * way of a path if it needs any, acts, and then reads the rows. The shop behind the back end keeps
 * its changes from one test to the next, so the order of the tests counts and some of them tidy up
 * at their end.
 */
import { beforeEach, expect, it } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../backend/testing';
import type { CommandPrinterRow, PrinterRow } from '../api/printer';
import { AppConfig, Edition } from '../core/config';
import { dialogs } from '../platform/dialogs';
import { Printers } from './Printers';

const bench = testBackend(7);

beforeEach(() => {
  AppConfig.COMPANY_TYPE_ID = Edition.RESTAURANT;
  return bench.signIn('gerencia@tarvelo.cr');
});

async function open(from = 0, company_index = 0) {
  const screen = new Printers(from, company_index);
  // Starts the two loads itself, because screen.start gives no promise to wait for.
  await Promise.all([screen.lists.start(), screen.printers.start()]);
  return screen;
}

/**
 * Gives the ids in use, not the rows: [0] means the A4 pages, [1] the printer with id 1.
 */
const used = ({ printers }: Printers) => printers.rows?.filter(({ in_use }) => in_use).map(({ id }) => id);
const active = ({ printers_command }: Printers) => printers_command.rows?.map(({ is_active }) => is_active);

it('has one receipt printer in use, and the A4 pages when that one is switched off', async () => {
  const screen = await open();
  expect(used(screen)).toEqual([1]);
  // Not awaited yet: selectPrinter runs as far as replacing the rows before it gives back its
  // promise, so the new marks can be read on the next line.
  const selecting = screen.selectPrinter(1, false);
  // Marked before the answer is there.
  expect(used(screen)).toEqual([0]);
  await selecting;
  expect(used(screen)).toEqual([0]);
  await screen.selectPrinter(1, true);
  expect([used(screen), lastToast()]).toEqual([[1], 'Impresora seleccionada correctamente']);
});

it.each([
  ['fails', 'error', '¡Ha sucedido un error inesperado! / Intente nuevamente'],
  ['breaks off', 'drop', '¡Error de conexión! / Revisa tu conexión a internet'],
] as const)('takes its marks back when a selection %s', async (_, answer, told) => {
  const screen = await open();
  // Just one answer fails. The rows were marked for id 0 by then, so [1] below proves that the
  // earlier rows were put back.
  bench.trouble.push({ path: 'print/selectPrinter', answer, times: 1 });
  await screen.selectPrinter(0, true);
  expect([used(screen), lastToast()]).toEqual([[1], told]);
});

it('does not turn a switch back whose first answer got lost', async () => {
  const screen = await open();
  bench.shop.printers.push({ id: 7, company_id: 1, name: 'Otra', printer_type_id: 1, printer_size_id: 1 });
  await screen.printers.start();
  // The back end does switch to 7, but its answer is lost, and the reload that follows is dropped
  // too. The screen therefore still shows 1 while 7 is in use.
  bench.trouble.push({ path: 'print/selectPrinter', answer: 'lost', times: 1 });
  bench.trouble.push({ path: 'print/getPrinters', answer: 'drop', times: 1 });
  await screen.selectPrinter(7, true);
  await idle();
  expect(used(screen)).toEqual([1]);
  // The second try first reads the printers, finds 7 already in use as wanted, and takes that as
  // its answer. Sending the selection again would turn 7 off.
  await screen.selectPrinter(7, true);
  expect([used(screen), lastToast()]).toEqual([[7], 'Impresora seleccionada correctamente']);
  // Puts printer 1 back in use before 7 leaves the shop, as later tests start from there.
  await screen.selectPrinter(1, true);
  bench.shop.printers.pop();
});

it('shows that a printer is gone whose deletion got no answer', async () => {
  const screen = await open();
  screen.selectTab(1);
  await idle();
  const [kitchen, bar] = screen.printers_command.rows as CommandPrinterRow[];
  bench.trouble.push({ path: 'print/deletePrinterCommand', answer: 'lost', times: 1 });
  // Awaiting here would never end, since the promise waits for the question that the next line
  // answers.
  const deleting = screen.deletePrinterCommand(kitchen);
  press('Eliminar');
  await deleting;
  await idle();
  // No answer came, so the row can only have gone through the reload that remove starts
  // afterwards.
  expect(screen.printers_command.rows?.map(({ id }) => id)).toEqual([bar.id]);
});

it('takes its marks back when a selection is refused', async () => {
  const screen = await open();
  // Id 99 stands in the rows of the screen alone; the back end does not know it and answers with a
  // refusal instead of failing.
  screen.printers.replace([...(screen.printers.rows ?? []), { id: 99, name: 'Vieja', in_use: 0 } as PrinterRow]);
  await screen.selectPrinter(99, true);
  expect([used(screen), lastToast()]).toEqual([[1], '¡Error al seleccionar la impresora! / Intente nuevamente']);
});

it('switches kitchen printers one by one, for the company shown', async () => {
  const screen = await open(0, 1);
  screen.selectTab(1);
  // selectTab returns nothing to await, so the rows are polled for. Position 1 is the company with
  // id 2.
  await expect.poll(() => screen.printers_command.rows?.length).toBe(2);
  const [kitchen] = screen.printers_command.rows as CommandPrinterRow[];
  expect([kitchen.company_id, active(screen)]).toEqual([2, [1, 1]]);
  await screen.selectPrinterCommand(kitchen, false);
  expect([active(screen), bench.requests.at(-1)?.body]).toEqual([
    [0, 1],
    { company_id: 2, printer_id: kitchen.id, is_active: false },
  ]);
});

it('shows the company whose kitchen printers have come, not the one that was asked for in vain', async () => {
  const screen = await open();
  await screen.printers_command.start();
  bench.trouble.push({ path: 'print/getPrintersCommand', answer: 'drop', times: 1 });
  await screen.printers_command.choose({ company_index: 1 });
  expect([screen.printers_command.filter, screen.printers_command.rows?.[0].company_id]).toEqual([
    { company_index: 0 },
    1,
  ]);
});

it('deletes after a question', async () => {
  const screen = await open();
  // The first row, the A4 pages with id 0, is skipped; once the printer is deleted, that row is
  // left and in use.
  const [, printer] = screen.printers.rows as PrinterRow[];
  const deleting = screen.deletePrinter(printer);
  await press('Eliminar');
  await deleting;
  expect([screen.printers.rows?.map(({ id }) => id), used(screen), lastToast()]).toEqual([
    [0],
    [0],
    '¡Impresora eliminada correctamente!',
  ]);
});

it('offers to use a new printer when receipts come out on A4 pages', async () => {
  const screen = await open();
  // Follows from the deletion in the test before: with no receipt printer left, the A4 pages are
  // in use, which is the condition for the offer.
  expect(used(screen)).toEqual([0]);
  bench.shop.printers.push({ id: 2001, company_id: 1, name: 'Nueva', printer_type_id: 1, printer_size_id: 1 });
  // The known ids are noted before the list is reloaded, so 2001 is the one that stands out as
  // new.
  const returning = screen.returned({ refresh: 1 });
  await idle();
  press('Usar impresora');
  await returning;
  expect(used(screen)).toEqual([2001]);
  // Changing it asks nothing.
  await screen.returned({ refresh: 1 });
  // By now 2001 is among the known ids, so nothing counts as added.
  expect(dialogs.question).toBeUndefined();
});

it.each([
  [1, [['back'], ['refresh', { refresh_printer: 1 }]]],
  [0, [['back']]],
])('tells the sale screen when it was opened from there (%i)', async (from, moves) => {
  (await open(from)).back();
  expect(bench.moves).toEqual(moves);
});

it('takes no tap while it fetches what the form of a new printer needs', async () => {
  // Never started, so the lists have no value and editCommand has to fetch them behind the waiting
  // message.
  const screen = new Printers(0, 0);
  const adding = screen.editCommand(null);
  expect(dialogs.wait).toBe('Obteniendo datos');
  await adding;
  expect([dialogs.wait, bench.moves]).toMatchObject([undefined, [['open addPrinterCommand', { company_index: 0 }]]]);
});
