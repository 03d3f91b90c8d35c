/*
 * Checks which way a sale or payment leaves the register, and what the caller learns about it,
 * against a test back end. The platform's printing and sharing are replaced by functions that note
 * what they were handed and return a prepared answer. One sale is registered before all the tests
 * and its id is used throughout, while the notes and the answer are reset before each test.
 */
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { lineOf } from '../../backend/lines';
import { saleOf } from '../../backend/seeds/business';
import { lastToast, testBackend } from '../../backend/testing';
import { indexPos, type Printer } from '../api/pos';
import { addSale } from '../api/registerSale';
import type { Paper, PrinterPort, PrintResult } from '../platform/printing/paper';
import { printSale, shareSale } from './saleDocuments';

const printed: string[] = [];
/**
 * Read at the moment of printing, so a test can change it before it calls printSale.
 */
let answer: PrintResult;

// Vitest moves this call above the imports. That works because the list and the answer are touched
// only when the functions run, not when they are made.
vi.mock('../platform/printing', () => ({
  printPaper: async ({ columns, logo }: Paper, { kind, address }: PrinterPort) => {
    // Without a logo the fourth part falls away, which is why the plain cases expect just kind,
    // address and columns.
    printed.push([kind, address, columns, logo].filter(Boolean).join(' '));
    return answer;
  },
  printPage: async (page: string) => {
    // Keeps the document's number and, where the page has one, the amount paid; the latter becomes
    // the second entry.
    printed.push(`page ${/N° [^<]*/.exec(page)}`, ...(/Total abonado:<.*?<td>[^<]*/.exec(page) ?? []));
    return answer;
  },
}));
vi.mock('../platform/sharing', () => ({
  // The PDF itself is skipped; the title and the customer's address are noted.
  sharePdf: async (_: string, ...about: string[]) => void printed.push(...about),
}));

const bench = testBackend();
let id = 0;

beforeAll(async () => {
  await bench.signIn();
  const products = (await indexPos(1, 1)).products ?? [];
  id = Number(await addSale(saleOf(bench.shop, 1, [lineOf(products[0], 1, 1)], { client_email: 'ana@tarvelo.cr' })));
});
beforeEach(() => {
  // Emptied in place, as the replaced functions hold on to this same array.
  printed.length = 0;
  answer = { printed: true, message: '' };
});

/**
 * The trailing blank is deliberate input: the expected address comes without it.
 */
const bluetooth: Printer = { id: 3, printer_type_id: 1, printer_size_id: 1, bluetooth_printer_address: '00:11 ' };
/**
 * The type is text here and a number above; both forms have to be understood.
 */
const network: Printer = { id: 4, printer_type_id: '2', printer_size_id: 2, ethernet_printer_ip: '10.0.0.9' };

// An id of 0 means the system's dialog and wins over the printer's type, while null, a bare 0 and
// type 9 all end as "none".
it.each<[what: string, printer: Printer | null | 0, state: string, sent: unknown[]]>([
  ['a Bluetooth printer', bluetooth, 'receipt', ['bluetooth 00:11 32']],
  ['a network printer', network, 'receipt', ['network 10.0.0.9 48']],
  ['the system, whatever its type', { ...bluetooth, id: 0 }, 'page', [expect.stringMatching(/^page N° .*\d$/)]],
  ['no printer', null, 'none', []],
  ['the word for none', 0, 'none', []],
  ['a printer of an unknown type', { ...network, printer_type_id: 9 }, 'none', []],
])('prints on %s', async (_, printer, state, sent) => {
  expect(await printSale({ id, pay_type: 1, is_order: 0 }, printer)).toEqual({ state, message: '' });
  expect(printed).toEqual(sent);
  if (state === 'none') {
    expect(lastToast()).toBe('¡No posee impresoras vinculadas! / Diríjase a configuración de impresoras');
    // The missing printer must be noticed before the back end is asked for anything.
    expect(bench.requests).toEqual([]);
  }
});

it('tells why nothing came out', async () => {
  answer = { printed: false, message: 'La impresora no responde.' };
  const failed = { state: 'failed', message: 'La impresora no responde.' };
  expect(await printSale({ id, pay_type: 1 }, network)).toEqual(failed);
  // The page reports a failure in the same form as the receipt does.
  expect(await printSale({ id, pay_type: 1 }, { ...network, id: 0 })).toEqual(failed);
});

it('prints the logo where the printer is set to', async () => {
  const company = bench.shop.companies[0];
  await printSale({ id, pay_type: 1 }, { ...network, bluetooth_printer_logo: 1 });
  expect(printed[0]).toBe(`network 10.0.0.9 48 ${bench.url}/upload/company_logo/${company.photo_url}`);
});

it('asks for a payment by its own id, and for its page by the id of the sale', async () => {
  const payment = { id: 990, pay_type: 2, sale_id: id };
  // Payment 990 isn't registered by this test, so a refusal is let pass; only the request that was
  // sent matters.
  await printSale(payment, network).catch(() => undefined);
  await printSale(payment, { ...network, id: 0 });
  expect(bench.requests).toMatchObject([
    { path: 'sales/getSalePrint', body: { sale_id: 990, pay_type: 2 } },
    { path: 'sales/getSale', body: { sale_id: id } },
  ]);
  // A flag that the caller left out must not be sent at all.
  expect(bench.requests[0].body).not.toHaveProperty('is_order');
});

it('shows on its page the payment that was made here, not the latest one of all', async () => {
  const sale = bench.shop.sales.find((candidate) => candidate.id === id);
  const paid = { date: '', card_amount: 0, amount_check: 0, amount_transaction: 0 };
  // Payment 991 takes the balance from 1000 to 750 and 992 from 750 to 650. The later one stands
  // first, so the page would show 100 unless the payment asked for is moved to the front.
  const payments = [
    { ...paid, id: 992, cash_amount: 100, last_balance: 750, payment: 100, new_balance: 650 },
    { ...paid, id: 991, cash_amount: 250, last_balance: 1000, payment: 250, new_balance: 750 },
  ];
  Object.assign(sale ?? {}, { payments });
  await printSale({ id: 991, pay_type: 2, sale_id: id }, { ...network, id: 0 });
  expect(printed[1]).toContain('250.00');
});

it('shares under the number of the invoice, and lets failures through', async () => {
  await shareSale({ id, pay_type: 1 });
  expect(printed).toEqual([expect.stringMatching(/^Factura #\d+$/), 'ana@tarvelo.cr']);
  // One failure for each path: a lost PDF and a refused receipt must both reject, since the state
  // "failed" is kept for the printer's own answer.
  bench.trouble.push({ path: 'sales/getInvoicePdf', answer: 'drop' }, { path: 'sales/getSalePrint', answer: 'error' });
  await expect(shareSale({ id, pay_type: 1 })).rejects.toThrow();
  await expect(printSale({ id, pay_type: 1 }, network)).rejects.toThrow();
});
