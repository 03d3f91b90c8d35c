/*
 * Pins down the exact body that a sale sends to the back end, for the ways in which it can be
 * paid. A test sets up a Checkout through the same calls as the screen, register pays it and
 * returns the body received, and that is compared with CASH, the body of a plain cash sale, plus
 * the fields that should differ. Types count as well: some amounts travel as text and others as
 * numbers, and toEqual tells them apart.
 */
import { when } from 'mobx';
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { press, testBackend } from '../../backend/testing';
import type { SaleLine } from '../api/pos';
import type { SaleRequest } from '../api/registerSale';
import { getDate } from '../core/dates';
import { orders } from '../platform/drawingPictures';
import type { SaleCheckout } from '../sale/CheckoutRequest';
import { Checkout } from './Checkout';
import { BIWEEKLY } from './CreditPlan';
import { saleRequest, taxedLine } from './testRequest';

const bench = testBackend();
/**
 * Keeps logged messages out of the test output.
 */
const refusals = vi.spyOn(console, 'log').mockImplementation(() => {});

beforeAll(() => bench.signIn());
beforeEach(() => refusals.mockClear());

/** Pays, and answers the body that the back end has registered. */
async function register(changes: Partial<SaleCheckout>, act: (checkout: Checkout) => void): Promise<SaleRequest> {
  // The act runs on the fresh checkout before any payment, and must do its work synchronously, as
  // it is not awaited.
  const checkout = new Checkout(saleRequest(bench, changes));
  act(checkout);
  checkout.payInvoice();
  // Awaited only after the press: the payment doesn't end until "Finalizar" is tapped.
  const paid = checkout.pay();
  await vi.waitFor(() => press('Finalizar'));
  await paid;
  // Takes the first sale sent. A test that sends more than one has to search the requests itself.
  return bench.requests.find(({ path }) => path === 'sales/addSale')?.body as SaleRequest;
}

/** ₡3000 with a discount of ₡100, and ₡377 of taxes: paid with ₡4000. */
const CASH = {
  electronic_document_type: 4,
  observations: 'Entregar en bodega',
  company_id: 1,
  economic_activity_id: 7,
  cash_id: 1,
  client_id: null,
  client_name: null,
  client_email: null,
  payment_type: 1,
  end_date_payment_credit: null,
  is_paid_with_cash: 1,
  paid_with_cash: '4000',
  is_paid_with_credit_card: 0,
  paid_with_credit_card: 0,
  card_reference: '',
  payed_with_transaction: 0,
  paid_with_transaction: 0,
  transaction_reference: '',
  payed_with_check: 0,
  paid_with_check: 0,
  check_reference: '',
  subtotal: 3000,
  discount: 100,
  total_tax: 377,
  total: 3277,
  payment: 4000,
  initial_payment: 0,
  amount_change: 723,
  is_general_discount: 0,
  discount_percent: 0,
  change_sale_date: 1,
  date_invoice_manually: getDate(),
  sale_from_id: 0,
  separated: 0,
  sale_from_order_id: 0,
  apply_service_tax: 0,
  percent_service_tax: '10.00',
  total_service_tax: 0,
  is_contingency_invoice: 0,
  contingency_invoice_number: 0,
  contingency_invoice_date: null,
  contingency_invoice_reason: null,
  currency_id: 29,
  product_list: expect.any(String),
  price_list_id: 0,
  credit_date_type: 0,
  weekly_day_id: 1,
  biweekly_day_1: 1,
  biweekly_day_2: 1,
  monthly_day: 1,
  balance_payment: 0,
  currency_exchange: '1.00',
  apply_exoneration: 0,
  exoneration_institution_name: '',
  exoneration_type_id: 1,
  exoneration_number: '',
  exoneration_percent: 0,
  exoneration_date: '2026-12-22 10:15:00',
  exoneration_order: '',
  exoneration_total: 0,
  third_client_name: '',
  receptor_sign: '',
};

it('cash with change', async () => {
  // Two units at 1000 and one at 1000 less 10 % give the 3000 and the discount of 100 in CASH; 13
  // % of the remaining 2900 are the 377 of taxes.
  const { lines } = { lines: [taxedLine(bench.shop, 1, 2), taxedLine(bench.shop, 2, 1, { discount_percent: 10 })] };
  const body = await register({}, (checkout) => {
    // Spaces around the amount and the observations must not reach the back end.
    checkout.tenders.type('cash', ' 4000 ');
    checkout.details.setObservations(' Entregar en bodega ');
  });
  expect(body).toEqual(CASH);
  // Compared apart, since CASH accepts any string here: the lines travel as JSON text.
  expect(JSON.parse(body.product_list)).toEqual(lines);
});

it('card, transfer and cash in dollars, as an invoice to a customer who signs', async () => {
  // The second customer, because the first one is exempt from taxes.
  const [, customer] = bench.shop.customers;
  const rate = bench.shop.currencies[1].exchange_rate;
  const body = await register({ customer, currency_index: 1 }, ({ tenders, details, signature }) => {
    // An index into the choices, not the code that is sent: 0 arrives as document type 1.
    details.selectType(0);
    tenders.toggle('card');
    // Typed with a comma, sent with a point. Cash is never typed in this test and takes what card
    // and bank leave: 6.43 − 2.5 − 3 = 0.93.
    tenders.type('card', '2,5');
    tenders.setReference('card', ' 4821 ');
    tenders.toggle('bank');
    tenders.type('bank', '3');
    tenders.setReference('bank', 'SINPE 77');
    // Stands in for the part that turns the strokes into a picture: it answers the first drawing
    // as soon as one is ordered. Not awaited, because the order comes only after the signing
    // below.
    void when(() => orders.length > 0).then(() => orders[0].done('iVBORw0KGgo='));
    signature.begin({ x: 1, y: 1 }, { width: 100, height: 50 });
    signature.end();
  });
  // Rounded one by one, the parts would be 5.88 − 0.20 + 0.74 = 6.42, a cent below the total of
  // 3277 / 510 = 6.43. With 0.19 they add up.
  expect(body).toEqual({
    ...CASH,
    observations: '',
    electronic_document_type: 1,
    client_id: customer.id,
    client_name: customer.name,
    client_email: customer.email,
    // ₡3277 at 510 colones; the discount of 19.6 cents makes up for the roundings.
    subtotal: '5.88',
    discount: '0.19',
    total_tax: '0.74',
    total: 6.43,
    paid_with_cash: '0.93',
    is_paid_with_credit_card: 1,
    paid_with_credit_card: '2.5',
    card_reference: '4821',
    payed_with_transaction: 1,
    paid_with_transaction: '3',
    transaction_reference: 'SINPE 77',
    payment: 0.93 + 2.5 + 3,
    amount_change: 0,
    currency_id: 2,
    currency_exchange: rate,
    third_client_name: customer.name,
    receptor_sign: 'iVBORw0KGgo=',
  });
});

it('on credit, with a first payment and a plan', async () => {
  const [, customer] = bench.shop.customers;
  // The methods are taken off the checkout and called bare, here and in other tests, so they have
  // to stay bound to it.
  const body = await register({ customer }, ({ selectPaymentType, plan, tenders }) => {
    // An index again: 1 is credit, sent as payment type 2.
    selectPaymentType(1);
    plan.setPayDate(BIWEEKLY);
    // Days are chosen by index, so 16 is sent as day 17. The first day isn't chosen here and goes
    // out as 2.
    plan.selectBiweeklyDay2(16);
    plan.setInstalment('500,50');
    plan.setDueDate('2027-03-01');
    // On credit the tender is the first payment: 277 is sent as initial_payment too, and being
    // less than the total gives no negative change.
    tenders.type('cash', '277');
  });
  expect(body).toEqual({
    ...CASH,
    observations: '',
    client_id: customer.id,
    client_name: customer.name,
    client_email: customer.email,
    payment_type: 2,
    end_date_payment_credit: '2027-03-01',
    paid_with_cash: '277',
    payment: 277,
    initial_payment: 277,
    amount_change: 0,
    credit_date_type: 2,
    biweekly_day_1: 2,
    biweekly_day_2: 17,
    balance_payment: '500.50',
    third_client_name: customer.name,
  });
});

it('at once after all, without the plan', async () => {
  // Fills in a plan and then goes back to paying at once. The plan's fields must return to their
  // values in CASH, and cash must take the whole 3277 again.
  const body = await register({}, ({ selectPaymentType, plan }) => {
    selectPaymentType(1);
    plan.setPayDate(BIWEEKLY);
    plan.setInstalment('500');
    selectPaymentType(0);
  });
  expect(body).toEqual({ ...CASH, observations: '', paid_with_cash: '3277', payment: 3277, amount_change: 0 });
});

it('a gift, which names its way of payment too', async () => {
  // With a total of 0 there is nothing for cash to take, yet it stays ticked, and its empty amount
  // is sent as the number 0.
  const body = await register({ product_list: [taxedLine(bench.shop, 1, 1, { price: 0 })] }, () => undefined);
  expect(body).toMatchObject({ total: 0, is_paid_with_cash: 1, paid_with_cash: 0, amount_change: 0 });
});

it('an exempt customer chosen at the checkout pays neither taxes nor their exoneration', async () => {
  // The first customer of the shop is the exempt one.
  const [customer] = bench.shop.customers;
  // The const assertion keeps the type at the literal 1; a plain number would not fit the flag.
  const exoneration = { ...saleRequest(bench).exoneration, apply_exoneration: 1 as const, exoneration_percent: '4' };
  const terms = { ...saleRequest(bench).terms, exoneration_percent: 4 };
  const body = await register({ exoneration, terms }, ({ selectCustomer }) => selectCustomer(customer));
  // 3000 − 100 without taxes is 2900. The exoneration is still flagged, but with no taxes to free
  // it comes to 0.
  expect(body).toMatchObject({
    client_id: customer.id,
    total_tax: 0,
    exoneration_total: 0,
    total: 2900,
    paid_with_cash: '2900',
    apply_exoneration: 1,
  });
});

it('a typed customer, with a contingency invoice', async () => {
  const body = await register({}, ({ buyer, details: { contingency } }) => {
    // The name is trimmed for client_name, while third_client_name keeps it as typed. A typed
    // customer has the id 0, unlike a sale without one, which sends null.
    buyer.setName(' Doña Flor ');
    contingency.toggle();
    // Text all the way, or the leading zeros would be lost.
    contingency.setNumber('000123');
    contingency.setReason('Sin internet');
  });
  expect(body).toEqual({
    ...CASH,
    observations: '',
    client_id: 0,
    client_name: 'Doña Flor',
    client_email: '',
    third_client_name: ' Doña Flor ',
    paid_with_cash: '3277',
    payment: 3277,
    amount_change: 0,
    is_contingency_invoice: 1,
    contingency_invoice_number: '000123',
    contingency_invoice_date: getDate(),
    contingency_invoice_reason: 'Sin internet',
  });
});

it('a general discount under a price list leaves the cart alone, however often it is sent', async () => {
  const wholesale = bench.shop.price_lists[0];
  const listed = [{ id: wholesale.id, value: 0 }];
  const cart = [
    taxedLine(bench.shop, 1, 2, { price_list: listed }),
    taxedLine(bench.shop, 2, 1, { discount_percent: 10 }),
    taxedLine(bench.shop, 3, 4, { price_list: listed, frag: 1, price_fragment: 50 }),
  ];
  // A deep copy, as a changed line inside the cart would show in a shallow one too.
  const before = structuredClone(cart);
  const terms = { ...saleRequest(bench).terms, price_list: wholesale, general_discount: 5 };
  // Only the first sending fails, so the same checkout has to build its body twice.
  bench.trouble.push({ path: 'sales/addSale', answer: 'error', times: 1 });
  const checkout = new Checkout(saleRequest(bench, { product_list: cart, terms }));
  // Can be awaited directly: the refused sale never gets to "Finalizar".
  await checkout.pay();
  const paid = checkout.pay();
  await vi.waitFor(() => press('Finalizar'));
  await paid;
  const [first, second] = bench.requests
    .filter(({ path }) => path === 'sales/addSale')
    .map(({ body }) => body as SaleRequest);
  // If the discount or the list prices were written into the cart, the second body would apply
  // them again and differ.
  expect(second).toEqual(first);
  expect(cart).toEqual(before);
  // 2 × 900 + 1000 + 4 × 50.
  expect(second).toMatchObject({ subtotal: 3000, discount: 150, is_general_discount: 1, discount_percent: 5 });
  // The general 5 % of 3000 is the whole discount of 150, so the line's own 10 % is not added to
  // it. The total is 2850 × 1.13 = 3220.5.
  expect(second).toMatchObject({ price_list_id: wholesale.id, total: 3220.5, paid_with_cash: '3220.50' });
  const prices = (JSON.parse(second.product_list) as SaleLine[]).map(({ price, real_price, total }) => [
    price,
    real_price,
    total,
  ]);
  // The listed price of 900 brings a new price with taxes, 900 × 1.13 = 1017, as a number; the
  // other two lines keep theirs as text. The fragment line still says 1000 and 4000 here, though
  // it counts as 4 × 50 in the subtotal.
  expect(prices).toEqual([
    [900, 1017, 1800],
    [1000, '1130.00', 1000],
    [1000, '1130.00', 4000],
  ]);
});

it('an exoneration, and a part of a split bill', async () => {
  const terms = { ...saleRequest(bench).terms, exoneration_percent: 4 };
  const exoneration = {
    apply_exoneration: 1 as const,
    exoneration_institution_name: 'Embajada',
    exoneration_type_id: 2,
    exoneration_number: 'EX-1',
    exoneration_percent: '4',
    exoneration_date: '2026-12-01 8:00',
    exoneration_order: '',
  };
  const finished = vi.fn();
  const origin = { sale_from_id: 3, sale_from_order_id: 55, separated: true, closePayInvoice: finished };
  const body = await register({ terms, exoneration, ...origin }, () => undefined);
  // 4 % of the 2900 after the discount is 116, and 3277 − 116 = 3161.
  expect(body).toMatchObject({ ...exoneration, exoneration_total: 116, total: 3161, paid_with_cash: '3161' });
  expect(body).toMatchObject({ sale_from_id: 3, sale_from_order_id: 55, separated: 1 });
  // Called exactly once, with true as its only argument.
  expect(finished.mock.calls).toEqual([[true]]);
});

it('a document in dollars keeps its amounts until another currency is chosen', async () => {
  const dollars = { id: 2, symbol: '$', exchange_rate: '0.002' };
  const lines = [taxedLine(bench.shop, 1, 1, { price: 100, real_price: 113, total: 100 })];
  const document = { document_currency: dollars, product_list: lines };
  const own = new Checkout(saleRequest(bench, document));
  // In its own currency the document counts at a rate of 1: the 100 plus 13 % stay 113, whatever
  // rate it carries.
  expect([own.due.currency.symbol, own.due.currency.exchange_rate, own.due.total]).toEqual(['$', 1, 113]);
  const told = vi.fn();
  const body = await register({ ...document, setCurrency: told }, ({ setCurrency }) => setCurrency(0));
  // Choosing a currency for such a document stays inside the checkout; the screen that opened it
  // isn't told.
  expect(told).not.toHaveBeenCalled();
  expect(body).toMatchObject({ currency_id: 29, currency_exchange: '1.00' });
  // Converted at the shop's rate of 510, not at the 500 that the document's 0.002 would give.
  expect(Number(body.total)).toBeCloseTo(113 * 510);
});

it('an exoneration that ends in half a cent', async () => {
  // Replaces the usual 13 % by 4 %, the same as the exoneration, so that tax and exoneration
  // cancel out.
  const selected_taxes = [{ tax: { id: 1, name: 'IVA' }, tax_rate: { id: 4, name: '4 %', percent: '4.00' } }];
  const exoneration = { ...saleRequest(bench).exoneration, apply_exoneration: 1 as const, exoneration_percent: '4' };
  const terms = { ...saleRequest(bench).terms, exoneration_percent: 4 };
  const product_list = [taxedLine(bench.shop, 1, 1, { price: 7.375, selected_taxes } as Partial<SaleLine>)];
  const body = await register({ exoneration, terms, product_list }, () => undefined);
  // 4 % of 7.375 is 0.295, which must round up to 0.3. The total stays at 7.375 and is rounded
  // only at the end, to 7.38.
  expect(body).toMatchObject({ total: 7.38, exoneration_total: 0.3 });
});
