/*
 * Checks the ticket record built from a stored sale, and the warning given when no printer is in
 * use. The first test stores a sale in a second currency, then changes the catalogue so that only
 * values kept with the document can give the expected result. The tests run on the filled store
 * that testStore prepares before each one.
 */
import { expect, it } from 'vitest';
import { lastToast, testBackend } from '../../../backend/testing';
import { storeSale } from '../store/documents';
import { store } from '../store/store';
import { saleHead, soldLine, typedLine } from '../testLines';
import { testStore } from '../testStore';
import { PROVISIONAL, printDocument } from './print';
import { ticketOf } from './ticket';

const bench = testBackend();
testStore(bench);

const ARROZ = 100001;

it('prints every line, in the currency of the totals, with the taxes that were charged', async () => {
  const lines = [await soldLine(ARROZ, 2), typedLine('Flete', 510)];
  const id = await storeSale(
    saleHead(lines, { currency_id: 2, currency_exchange: 0.002, client_name: 'Doña Rosa' }),
    lines,
  );
  // Today's rate becomes 99, so the 1 percent expected below can only come from the tax detail
  // stored with the sale.
  await store.run('UPDATE tax_rate SET percent = 99');
  // With no currency selected for the company there is nothing to fall back on, and the symbol
  // must come from the sale's own currency_id.
  await store.run('UPDATE company_currency SET is_selected = 0');
  const ticket = await ticketOf('sale', id, PROVISIONAL);
  expect(Object.keys(ticket ?? {})).toHaveLength(66);
  expect(ticket).toMatchObject({
    setting_lbl_invoice_number: 'Factura provicional ',
    sale_currency: '$',
    client_id: 0,
  });
  expect(ticket).toMatchObject({ client_name: 'Doña Rosa', client_identification_type: 0 });
  const [rice, typed] = ticket?.sale_product_list ?? [];
  expect(Object.keys(rice)).toHaveLength(18);
  expect(rice.price).toBeCloseTo(Number(lines[0].price) * 0.002, 10);
  expect(rice).toMatchObject({ unit_type: 'Unid', selected_taxes: [{ tax_rate: { percent: 1 } }] });
  // 510 in base currency times 0.002 is 1.02. A typed line has no product to give a unit, hence
  // the 0.
  expect(typed).toMatchObject({ name: 'Flete', code: '', price: 1.02, total: 1.02, unit_type: 0 });
  const sum = (ticket?.sale_product_list ?? []).reduce((total, line) => total + Number(line.total), 0);
  expect(sum).toBeCloseTo(Number(ticket?.sale_subtotal), 10);
  expect((await ticketOf('sale', id))?.setting_lbl_invoice_number).toBe('Factura No. ');
});

it('says why nothing was printed', async () => {
  await store.run('UPDATE printer SET in_use = 0');
  // The printer is looked up before the document, so it doesn't matter whether a sale 1 exists.
  await printDocument('sale', 1);
  expect(lastToast()).toBe('¡No hay impresora en uso! / Elija una en "Impresoras"');
});
