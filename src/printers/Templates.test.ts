/*
 * Checks the template screen by the text of its sample paper, by what it sends, and by the
 * receipts and proformas that the test back end then produces. Most tests open a loaded screen,
 * change options through its methods and compare the paper before and after. Saving goes through
 * dialogs, so those tests start the save without awaiting it, press the buttons, and await it at
 * the end. Template 1 shapes receipts and template 2 proformas.
 */
import { beforeEach, expect, it } from 'vitest';
import { answer, idle, lastToast, press, testBackend } from '../../backend/testing';
import { isSet } from '../api/answers';
import type { TicketPrintRecord } from '../api/print';
import { getPrinterSetting, type PrintTemplate } from '../api/printer';
import { getProformPdf, getProforms } from '../api/proform';
import { getSalePrint } from '../api/saleDocument';
import { storedCompanies } from '../core/session';
import { receiptLines } from '../printing/receipt';
import { Templates } from './Templates';

const bench = testBackend();
beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

async function open(invoice_type = 1) {
  const screen = new Templates(invoice_type);
  await screen.records.start();
  return screen;
}

/**
 * Joins the paper into one string to compare, with the content of a QR code after the text of its
 * line. Spaces at the end of a line are cut and make no difference.
 */
const textOf = ({ paper }: Templates): string =>
  (paper?.lines ?? []).map(({ text, qr = '' }) => `${text}${qr}`.trimEnd()).join('\n');

it.each([
  [1, 36],
  [2, 31],
])('template %i: each of its %i options moves something on the paper, under its own number', async (type, count) => {
  const screen = await open(type);
  expect(screen.options).toHaveLength(count);
  // All options are switched on first, so each one can be taken away alone against an otherwise
  // full paper.
  for (const { flag } of screen.options) screen.change(flag, true);
  const full = textOf(screen);
  // Collects the number of each option that left something on a line, which must give every
  // position from 1 up with no gap.
  const numbers = screen.paper?.lines.flatMap(({ choices = [] }) => choices.map(({ name }) => screen.numberOf(name)));
  // The logo stands above the first line.
  expect(new Set([1, ...(numbers ?? [])])).toEqual(new Set(screen.options.map((_, position) => position + 1)));
  // The logo is passed over because it is a picture and would change no text.
  for (const { flag, inputs = [] } of screen.options.slice(1)) {
    // The inputs are filled first, so that there are words to vanish when the option goes off.
    for (const { field } of inputs) screen.setText(flag, field, 'Otro texto');
    const before = textOf(screen);
    screen.change(flag, false);
    expect(textOf(screen), flag).not.toBe(before);
    screen.change(flag, true);
    // Switching back on restores the typed words too, so switching off must not clear them.
    expect(textOf(screen)).toBe(before);
  }
  expect(textOf(screen)).not.toBe(full);
});

it('shows little with every option off', async () => {
  const screen = await open();
  for (const { flag } of screen.options) screen.change(flag, false);
  // Runs of spaces shrink to one, which leaves the widths of the columns out of the comparison.
  expect(textOf(screen).replace(/ +/g, ' ').split('\n')).toEqual([
    ' Factura',
    'No: XXX',
    expect.stringMatching(/^-+$/),
    'DESCRIPCION CAN TOTAL',
    expect.stringMatching(/^-+$/),
    'G- Prod 1 2 800.00',
    'E- Prod 2 1 600.00',
    expect.stringMatching(/^-+$/),
    'Total Gravado: 800.00',
    'Total Exento: 600.00',
    expect.stringMatching(/^-+$/),
    'SubTotal: 1,400.00',
    expect.stringMatching(/^-+$/),
    'Total: ¢1,504.00',
  ]);
});

it('sends the record back as it came but for what was touched, and the next receipt follows it', async () => {
  const [company] = storedCompanies();
  // The company id of a sale may be a string here, hence the Number before comparing.
  const { id } = bench.shop.sales.find(({ company_id }) => Number(company_id) === company.id) as { id: number };
  const screen = await open();
  // A copy from before the edits, to hold the values as they came.
  const before = { ...(screen.setting as PrintTemplate) };
  screen.change('show_customer_name', false);
  screen.change('show_invoice_legend', true);
  screen.setText('show_invoice_legend', 'invoice_legend', 'Vuelva pronto');
  // Changes a text without touching its switch, so only company_main_phone may differ in what is
  // sent.
  screen.setText('show_company_phone', 'company_main_phone', '2200-0000');

  const saving = screen.addPrinterSetting();
  // A second tap while the first still waits for its question; the single request expected below
  // shows that it sends nothing.
  void screen.addPrinterSetting();
  press('Guardar');
  // Lets the save get its answer, so that the next dialog is there when its button is pressed.
  await idle();
  press('Aceptar');
  await saving;
  const saved = bench.requests.filter(({ path }) => path === 'print/addPrinterSetting').map(({ body }) => body);
  expect(saved).toEqual([
    {
      setting: {
        ...before,
        show_customer_name: 0,
        show_invoice_legend: 1,
        invoice_legend: 'Vuelva pronto',
        company_main_phone: '2200-0000',
      },
    },
  ]);
  // The company's own form begins with it.
  expect(storedCompanies()[0]).toEqual({ ...company, main_phone: '2200-0000' });
  expect(bench.moves).toEqual([['back']]);

  // Fetches the sale anew, so the receipt is built from the stored setting and not from the one on
  // the screen.
  const record = (await getSalePrint(id, 1, 0)) as TicketPrintRecord;
  const printed = receiptLines(record, 48).map(({ text }) => text.trim());
  expect(printed).toContain('Vuelva pronto');
  expect(printed.some((text) => text.startsWith('Cliente:'))).toBe(false);
});

it('takes back what a save without an answer has stored', async () => {
  const screen = await open();
  const before = await getPrinterSetting(1, 1);
  async function save() {
    const saving = screen.addPrinterSetting();
    press('Guardar');
    await idle();
    answer();
    await saving;
  }
  const { show_customer_name: shown } = before;
  screen.change('show_customer_name', !isSet(shown));
  // The back end stores the turned flag, but the screen never hears of it.
  bench.trouble.push({ path: 'print/addPrinterSetting', answer: 'lost', times: 1 });
  await save();
  // The flag is now as it was loaded, yet the back end holds the opposite. A save that compared
  // with the loaded record would see nothing to send, and the stored flag would stay wrong.
  screen.change('show_customer_name', isSet(shown));
  await save();
  expect(await getPrinterSetting(1, 1)).toEqual(before);
});

it('changes the proforma that is shared, and no invoice', async () => {
  const [{ id }] = (await getProforms(1, '', '')).proforms;
  // The PDF comes as base64, and atob turns it into a string with one character for each byte, in
  // which plain words can be found.
  const shared = async () => atob(await getProformPdf(id));
  expect(await shared()).toContain('Cliente: ');
  const screen = await open(2);
  screen.change('show_customer_name', false);
  screen.change('show_restriction', true);
  screen.setText('show_restriction', 'restriction', 'Precios por ocho días');
  const saving = screen.addPrinterSetting();
  press('Guardar');
  await idle();
  press('Aceptar');
  await saving;
  // Stops before the í, since an accented letter need not have the same byte in the PDF as in this
  // string.
  expect(await shared()).toContain('Precios por ocho d');
  expect(await shared()).not.toContain('Cliente: ');
  const sale = bench.shop.sales.find(({ company_id }) => company_id === 1);
  // The invoice of the same company must stay free of the text, as it follows template 1 and
  // template 2 was changed.
  const invoice = receiptLines(await getSalePrint(sale?.id ?? 0, 1, 0), 48).map(({ text }) => text);
  expect(invoice.join()).not.toContain('Precios por ocho');
});

it('saves nothing but the record of the company shown', async () => {
  const screen = new Templates(1);
  // Nothing has been loaded and no button is pressed, so this can only finish if it asks no
  // question.
  await screen.addPrinterSetting();
  // An answer without a record counts as a failure just like a lost connection, and neither leaves
  // anything that can be saved.
  for (const answer of ['drop', 'empty'] as const) {
    bench.trouble.push({ path: 'print/getPrinterSetting', answer, times: 1 });
    await screen.records.start();
    expect([screen.can_save, screen.records.failed]).toEqual([false, true]);
  }

  await screen.records.start();
  bench.trouble.push({ path: 'print/getPrinterSetting', answer: 'drop', times: 1 });
  // The load for the second company fails, so both the filter and the record stay with the first.
  // Were the filter to move alone, a save could mix up the two companies.
  await screen.selectCompany(1);
  expect([screen.records.filter.company_index, screen.setting?.company_id, lastToast()]).toEqual([
    0,
    1,
    '¡Error de conexión! / Revisa tu conexión a internet',
  ]);
  // The trouble was for one request, so the same choice now works: position 1 brings the company
  // with id 2.
  await screen.selectCompany(1);
  expect([screen.records.filter.company_index, screen.setting?.company_id]).toEqual([1, 2]);
});

it('reads flags and patterns as they may come', async () => {
  const screen = await open();
  const setting = screen.setting as PrintTemplate;
  // A flag as a string, a date pattern that is not among the choices, and no time pattern at all.
  Object.assign(setting, { show_seller: '1', invoice_date_format: '%Y/%m/%d', invoice_time_format: null });
  expect([isSet(setting.show_seller), screen.patternIndex('invoice_date_format')]).toEqual([true, null]);
  // The unlisted date pattern still shapes the paper although its index is null, and the missing
  // time pattern falls back to twelve hours with AM or PM.
  expect(textOf(screen)).toMatch(/Fecha: \d{4}\/\d\d\/\d\d \d+:\d\d [AP]M/);
  screen.selectPattern('show_invoice_date', 'invoice_date_format', 0);
  screen.selectPattern('show_invoice_time', 'invoice_time_format', 1);
  // Position 0 of the dates gives day-month-year and position 1 of the times 24 hours; the line
  // break in the pattern makes sure that no AM or PM follows.
  expect(textOf(screen)).toMatch(/Fecha: \d\d-\d\d-\d{4} \d\d:\d\d\n/);
});
