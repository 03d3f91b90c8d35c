/*
 * Runs a Pos against the test backend and checks what becomes of a payment when the register is
 * slow, a request is dropped or another register is faster. Payment only prepares the request kept
 * in checkout or takeAway; the tests that go on to a sale hand it to a Checkout. Faults are queued
 * in bench.trouble before the step that is to meet them, and the outcome is read from the bench's
 * requests, its shop and the toasts.
 */
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { OpenDocument } from '../../backend/records';
import { lastToast, press, testBackend } from '../../backend/testing';
import type { Customer, DocumentRow } from '../api/pos';
import { Checkout } from '../checkout/Checkout';
import { lostSales } from '../checkout/sentSales';
import { TakeAway, type TakeAwayRequest } from '../checkout/TakeAway';
import { AppConfig } from '../core/config';
import { dialogs } from '../platform/dialogs';
import type { CheckoutRequest } from '../sale/CheckoutRequest';
import { Pos } from './Pos';

const bench = testBackend(7);
let pos: Pos;
beforeAll(() => bench.signIn());
beforeEach(async () => {
  pos = new Pos(bench.shop.companies[0]);
  await pos.open();
  // Closing after the load stops the poll that follows the open table, so that its requests don't
  // mix with those a test looks at.
  pos.close();
  pos.sale.cart.add({ ...bench.shop.documents[0].lines[0], count: 1 });
});

it('one cart becomes one thing: what else could be made of it waits for the register', async () => {
  bench.trouble.push({ path: 'cash/getCashStatus', delay: 1500, times: 1 });
  // With nothing due, scanned or in doubt, press gets as far as Payment.register without an await.
  // So checkingRegister is already true when run is called on the next line, and run drops the
  // action. The delay keeps the check open until its waiting text was seen.
  const paid = pos.press('pay');
  pos.run('takeAway');
  await vi.waitFor(() => expect(dialogs.wait).toBe('Obteniendo caja'));
  await paid;
  expect([dialogs.wait, pos.payment.checkout?.pay_type]).toEqual([undefined, 1]);
  expect(bench.requests.map(({ path }) => path)).not.toContain('table/addTableOrder');
});

it('a payment that can’t begin again on a dead line is still that of the customer whose sale got lost', async () => {
  await pos.payment.pay();
  bench.trouble.push({ path: 'sales/addSale', answer: 'drop', times: 1 });
  await new Checkout(pos.payment.checkout as CheckoutRequest).pay();
  // The sale before this was lost, and now the register check gets no answer either: unreachable
  // is set, and open passes the goods of the cart to stillWaits before it gives up. The number in
  // asked is the trace that is looked for.
  bench.trouble.push({ path: 'cash/getCashStatus', answer: 'drop', times: 1 });
  await pos.payment.pay();
  expect(lostSales(1)).toEqual([expect.objectContaining({ asked: expect.any(Number) })]);
});

it('a take-away order stays at hand when the register could not be asked', async () => {
  bench.trouble.push({ path: 'cash/getCashStatus', answer: 'drop', times: 1 });
  bench.trouble.push({ path: 'cash/getCashStatus', answer: 'error', times: 1 });
  const { terms, exoneration } = pos.sale;
  // payTakeAway offers another try as long as the check is unreachable: once after the drop, once
  // after the error, and the third check is answered. The order number is only carried through to
  // takeAway, not looked up.
  const billed = pos.payment.payTakeAway({ order_id: 77, terms, exoneration: exoneration.document });
  await vi.waitFor(() => press('Reintentar'));
  await vi.waitFor(() => press('Reintentar'));
  await billed;
  expect(pos.payment.takeAway?.order_id).toBe(77);
});

it.each([
  ['table', false],
  ['part of it', true],
])('two registers that bill one %s at the same moment: one does, the other is told', async (_case, inPart) => {
  // More than one line is needed: the first is paid as the part, and something has to be left as
  // its rest.
  const row = bench.shop.documents.find(({ kind, company_id, lines }) => {
    return kind === 'tables' && company_id === 1 && lines.length > 1;
  });
  const table = bench.shop.tables.find(({ id }) => id === row?.table_id);
  if (!row || !table) throw new Error('no table');
  AppConfig.COMPANY_TYPE_ID = 7;
  await pos.restaurant.order.open({ ...table, rest_table_name: '', order_id: row.id });
  const [first, ...rest] = pos.sale.cart.lines;
  const nothing = () => undefined;
  const part = { lines: [{ ...first }], rest, customer: null, selectCustomer: nothing, back: nothing, paid: nothing };
  await pos.payment.pay(inPart ? part : undefined);
  const sales = bench.shop.sales.length;
  const ask = globalThis.fetch;
  // Each addSale goes out twice, first as the other register's, then as this one's. Checkout sees
  // only the second answer, so it is the one that comes too late, and the count of sales grows by
  // 1.
  globalThis.fetch = async (url, options) => {
    // Both have looked at the order; the other one's sale is there first.
    if (String(url).includes('sales/addSale')) await ask(url, options);
    return ask(url, options);
  };
  await new Checkout(pos.payment.checkout as CheckoutRequest).pay().finally(() => {
    globalThis.fetch = ask;
    AppConfig.COMPANY_TYPE_ID = 0;
  });
  expect(bench.shop.sales.length).toBe(sales + 1);
  expect(lastToast()).toMatch(inPart ? '¡La orden ha cambiado!' : '¡Esta cuenta ya no está abierta!');
});

it.each<[string, OpenDocument['kind'], (row: OpenDocument) => Promise<CheckoutRequest | null | undefined>]>([
  [
    'a table',
    'tables',
    async ({ id, table_id = 0 }) => {
      await pos.restaurant.order.open({ id: table_id, name: 'Mesa 1', rest_table_name: '', order_id: id });
      await pos.payment.pay();
      return pos.payment.checkout;
    },
  ],
  [
    'an order to take away',
    'take_away',
    async ({ id }) => {
      const { terms, exoneration } = pos.sale;
      await pos.payment.payTakeAway({ order_id: id, terms, exoneration: exoneration.document });
      const order = new TakeAway(pos.payment.takeAway as TakeAwayRequest);
      await order.load();
      return order.checkout;
    },
  ],
  [
    'a proforma',
    'proforms',
    async (row) => {
      pos.sale.clear();
      await pos.loader.open('proforms', row as unknown as DocumentRow);
      await pos.payment.pay();
      return pos.payment.checkout;
    },
  ],
])('%s is billed once when its sale was refused here and another register was faster', async (_case, kind, open) => {
  AppConfig.COMPANY_TYPE_ID = 7;
  const row = bench.shop.documents.find((one) => one.kind === kind && one.company_id === 1) as OpenDocument;
  const checkout = new Checkout((await open(row)) as CheckoutRequest);
  // The office has deleted him.
  checkout.selectCustomer({ id: 987_654, name: 'Doña Flor', is_exempt: 0 } as Customer);
  // The backend knows no customer 987654, so this first addSale is refused and the document stays
  // unbilled. Below, the document is taken out of the shop, as if another register had billed it.
  // The second pay has to find that out before it sends: one addSale remains in all, the refused
  // one.
  await checkout.pay();
  expect(lastToast()).toContain('¡El cliente ya no existe!');
  const { documents } = bench.shop;
  bench.shop.documents = documents.filter((one) => one !== row);
  // Not awaited, since with a proforma it stops at a question that nobody answers here. The wait
  // below ends when it is done or asks.
  void checkout.pay();
  // Of a proforma it is asked.
  await vi.waitFor(() => expect(checkout.busy && !dialogs.question).toBe(false));
  bench.shop.documents = documents;
  AppConfig.COMPANY_TYPE_ID = 0;
  expect(bench.requests.filter(({ path }) => path === 'sales/addSale')).toHaveLength(1);
});

it('who pays a table, and on which terms, is on its order too when that was chosen while it loads', async () => {
  const row = bench.shop.documents.find(({ kind, company_id }) => kind === 'tables' && company_id === 1);
  const table = bench.shop.tables.find(({ id }) => id === row?.table_id);
  if (!row || !table) throw new Error('no table');
  const { order } = pos.restaurant;
  const { cart, discount } = pos.sale;
  // Awaited only after the customer, the discount and the service charge are chosen, so that these
  // meet an order that is still loading.
  const opened = order.open({ ...table, rest_table_name: '', order_id: row.id });
  cart.nameCustomer('Doña Flor');
  discount.percent = 10;
  pos.sale.toggleServiceCharge();
  const service = pos.sale.serviceCharge;
  await opened;
  await order.changes.settled();
  expect([cart.customer?.name, discount.percent, pos.sale.serviceCharge]).toEqual(['Doña Flor', 10, service]);
  expect(row).toMatchObject({ client_name: 'Doña Flor', discount_percent: 10, apply_service_tax: service ? 1 : 0 });
});

it('what was added after a lost sale stays in the cart, for the same customer on the same terms', async () => {
  const { cart, discount, exoneration } = pos.sale;
  cart.nameCustomer('Doña Flor');
  discount.percent = 10;
  exoneration.toggle();
  exoneration.set({ institution_name: 'MEP', number: 'AL-1', percent: '13' });
  exoneration.apply();
  pos.sale.toggleServiceCharge();
  const { terms } = pos.sale;
  await pos.payment.pay();
  const { checkout } = pos.payment;
  if (checkout?.pay_type !== 1) throw new Error('no checkout');
  // sellRest first ends the payment like any finished sale, which empties the cart. Then it puts
  // back the choice it had read before that, with origin null, and adds the lines it was given:
  // here one, so the cart holds 1 line and belongs to no document.
  checkout.sellRest?.([{ ...checkout.product_list[0], quantity: 1 }]);
  expect([pos.payment.checkout, cart.customer?.name, cart.lines.length, cart.origin]).toEqual([
    null,
    'Doña Flor',
    1,
    null,
  ]);
  expect([pos.sale.terms, exoneration.document.exoneration_number]).toEqual([terms, 'AL-1']);
});

it('a company whose service percentage was emptied sells all the same', async () => {
  const [company] = bench.shop.companies;
  const setting = bench.shop.settings.get(company.id) as { percent_service_tax: unknown };
  const { percent_service_tax } = setting;
  setting.percent_service_tax = '';
  // The Pos from beforeEach has loaded its setting already; only one that is opened now gets the
  // emptied percentage.
  pos = new Pos(company);
  await pos.open();
  pos.close();
  pos.sale.cart.add({ ...bench.shop.documents[0].lines[0], count: 1 });
  await pos.payment.pay();
  const sales = bench.shop.sales.length;
  const paid = new Checkout(pos.payment.checkout as CheckoutRequest).pay();
  await vi.waitFor(() => press('Finalizar'));
  await paid;
  setting.percent_service_tax = percent_service_tax;
  expect(bench.shop.sales.length).toBe(sales + 1);
});
