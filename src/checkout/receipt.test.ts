/*
 * Pays a sale at the test back end through `Checkout` and then plays the cashier: each test
 * answers the dialogs in the order they open, and checks what was requested, shared or shown as a
 * toast. Every test ends with Finalizar and expects the request's `closePayInvoice` to be called
 * once.
 */
import { beforeAll, expect, it, vi } from 'vitest';
import { lastToast, press, testBackend } from '../../backend/testing';
import type { Printer } from '../api/pos';
import { dialogs } from '../platform/dialogs';
import { strips } from '../platform/printing/strips';
import { Checkout } from './Checkout';
import { saleRequest } from './testRequest';

/**
 * `vi.mock` is moved above the imports, so the mock it hands out has to be hoisted as well.
 */
const shared = vi.hoisted(() => vi.fn(async () => undefined));
vi.mock('../platform/sharing', () => ({ sharePdf: shared }));

const bench = testBackend();
beforeAll(() => bench.signIn());

const NETWORK: Printer = { id: 1, printer_type_id: 2, ethernet_printer_ip: '192.168.1.50', printer_size_id: 2 };
const REGISTERED = '¡Factura realizada con éxito!';

/** Taps the button once the dialog with this title is open. */
const answer = (title: string, label: string) =>
  vi.waitFor(() => {
    // Both steps are tried again until they pass: while another dialog is open, the title check
    // fails before anything is pressed.
    expect(dialogs.question?.title).toBe(title);
    press(label);
  });

function pay(printer: Printer | null) {
  const finished = vi.fn();
  // Not awaited: the test itself has to answer the dialogs that paying opens.
  void new Checkout(saleRequest(bench, { printer, closePayInvoice: finished })).pay();
  return finished;
}

it('prints the receipt and a copy, each from a fresh record', async () => {
  const finished = pay(NETWORK);
  await answer(REGISTERED, 'Imprimir');
  // The first round prints the receipt and asks for a copy, the second prints that copy and
  // finishes.
  for (const next of ['Imprimir', 'Finalizar']) {
    await vi.waitFor(() => expect(strips.papers).toHaveLength(1));
    strips.putAway();
    await answer('¡Impresión realizada con éxito!', next);
  }
  await vi.waitFor(() => expect(finished).toHaveBeenCalledOnce());
  expect(bench.requests.filter(({ path }) => path === 'sales/getSalePrint')).toHaveLength(2);
});

it.each([
  ['no printer', null],
  ['a printer of an unknown kind', { ...NETWORK, printer_type_id: 9 }],
])('with %s the sale can still be finished', async (_case, printer) => {
  const finished = pay(printer);
  // Without a usable printer the first dialog comes back instead of the one about a copy, so the
  // same title is answered twice.
  await answer(REGISTERED, 'Imprimir');
  await answer(REGISTERED, 'Finalizar');
  expect(lastToast()).toBe('¡No posee impresoras vinculadas! / Diríjase a configuración de impresoras');
  await vi.waitFor(() => expect(finished).toHaveBeenCalledOnce());
});

it('a record that does not arrive can be asked for again, or the sale finished', async () => {
  const finished = pay(NETWORK);
  // Without `times` the second try is dropped too, which is why two requests are expected below.
  bench.trouble.push({ path: 'sales/getSalePrint', answer: 'drop' });
  await answer(REGISTERED, 'Imprimir');
  await answer('¡Error al imprimir!', 'Imprimir');
  await vi.waitFor(() => expect(dialogs.question?.message).toBe('¡Error de conexión!\n¿Desea volver a intentarlo?'));
  press('Finalizar');
  await vi.waitFor(() => expect(finished).toHaveBeenCalledOnce());
  expect(bench.requests.filter(({ path }) => path === 'sales/getSalePrint')).toHaveLength(2);
});

it('shares the document, told or not of a failure, and comes back to the sale', async () => {
  const finished = pay(null);
  // Only the first request fails: the second tap gets the document, so `sharePdf` is called once
  // for two taps.
  bench.trouble.push({ path: 'sales/getInvoicePdf', answer: 'html', times: 1 });
  await answer(REGISTERED, 'Compartir');
  await answer(REGISTERED, 'Compartir');
  expect(lastToast()).toBe('¡Ha sucedido un error inesperado! / Intente nuevamente');
  await answer(REGISTERED, 'Finalizar');
  expect(shared.mock.calls).toEqual([[expect.any(String), `Factura #${bench.shop.sales.at(-1)?.invoice_number}`, '']]);
  await vi.waitFor(() => expect(finished).toHaveBeenCalledOnce());
});
