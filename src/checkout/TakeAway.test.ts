/*
 * Bills take-away orders against a test back end, from loading the order to the sale that arrives
 * there. The tests share one signed-in bench, and take their order from its list of documents.
 * They load a TakeAway first, since its checkout is null until then, and hand that to a Checkout
 * to pay. Between the two steps they change rates or the order itself, to see what the payment
 * makes of it.
 */
import { beforeAll, expect, it, vi } from 'vitest';
import { lastToast, press, testBackend } from '../../backend/testing';
import type { SaleLine } from '../api/pos';
import type { SaleRequest } from '../api/registerSale';
import { AppConfig } from '../core/config';
import { Checkout } from './Checkout';
import { TakeAway, type TakeAwayRequest } from './TakeAway';
import { saleRequest } from './testRequest';

const bench = testBackend(7);
beforeAll(async () => {
  // The bench was made with the same number; change the two together.
  AppConfig.COMPANY_TYPE_ID = 7;
  await bench.signIn();
});

/**
 * A function, not a constant: saleRequest reads the bench, which is signed in only when beforeAll
 * has run. The changes come last and win over the defaults.
 */
const request = (order_id: number, changes: Partial<TakeAwayRequest> = {}): TakeAwayRequest => ({
  ...saleRequest(bench),
  order_id,
  ...changes,
});

it('bills the order at its own taxes, with codes, add-ons, service and exoneration', async () => {
  // More than one line, so that the comparison of codes below also proves their order.
  const order = bench.shop.documents.find(({ kind, lines }) => kind === 'take_away' && lines.length > 1);
  if (!order) throw new Error('no take-away order');
  const codes = order.lines.map(({ cabys_code }) => cabys_code);
  const finished = vi.fn();
  const shared = saleRequest(bench);
  // The percentage goes in twice, as a number in the terms and as text in the exoneration.
  const takeAway = new TakeAway(
    request(order.id, {
      terms: { ...shared.terms, exoneration_percent: 4 },
      exoneration: { ...shared.exoneration, apply_exoneration: 1, exoneration_percent: '4' },
      closePayInvoice: finished,
    }),
  );
  await takeAway.load();
  if (!takeAway.checkout) throw new Error('not loaded');
  // Not awaited yet: the payment ends only after "Finalizar" is pressed, so waiting here would
  // hang. The press is tried again until the button is there.
  const paid = new Checkout(takeAway.checkout).pay();
  await vi.waitFor(() => press('Finalizar'));
  await paid;
  // The back end works the amounts out from the lines, and takes the order off its list.
  const body = bench.requests.find(({ path }) => path === 'sales/addSale')?.body as SaleRequest;
  // The 3 is what SaleOrigin.RESTAURANT_ORDER has to send. The exoneration flag went in as 1 and
  // comes out as true, because checkoutOf passes it through isSet.
  expect(body).toMatchObject({ sale_from_id: 3, sale_from_order_id: order.id, apply_exoneration: true });
  expect(body).toMatchObject({ apply_service_tax: 1, exoneration_total: expect.any(Number) });
  expect((JSON.parse(body.product_list) as SaleLine[]).map(({ cabys_code }) => cabys_code)).toEqual(codes);
  expect(bench.shop.documents).not.toContain(order);
  expect(finished).toHaveBeenCalledOnce();
});

it('is paid at the rate of the day, however long its payment has been open', async () => {
  const order = bench.shop.documents.find(({ kind }) => kind === 'take_away');
  // Reassigned further down. The getter reads the variable anew, so the open checkout sees the new
  // rates without being told.
  let { currencies } = bench.shop;
  const rates = {
    get currencies() {
      return currencies;
    },
    renew: () => undefined,
  };
  const takeAway = new TakeAway(request(order?.id ?? 0, { rates, currency_index: 1 }));
  await takeAway.load();
  if (!takeAway.checkout) throw new Error('not loaded');
  const { due } = new Checkout(takeAway.checkout);
  // Kept as a number, as due.total follows the rates when it is read again.
  const yesterday = due.total;
  currencies = currencies.map((currency) => ({ ...currency, exchange_rate: Number(currency.exchange_rate) / 2 }));
  // Both totals are rounded to cents, so half of the old one may be a cent away from the new one.
  expect(Math.abs(due.total - yesterday / 2)).toBeLessThan(0.011);
});

// The first case alters the units and the second only the terms: the check before the payment
// compares both. The third leaves no order to compare.
it.each([
  [
    'changed',
    () => bench.shop.documents.find(({ kind }) => kind === 'take_away')?.lines.pop(),
    '¡La orden ha cambiado! / Vuelva atrás y búsquela en "Llevar"',
  ],
  [
    'given a discount to',
    () => Object.assign(bench.shop.documents.find(({ kind }) => kind === 'take_away') ?? {}, { discount_percent: 15 }),
    '¡La orden ha cambiado! / Vuelva atrás y búsquela en "Llevar"',
  ],
  ['billed', () => bench.shop.documents.splice(0), expect.stringContaining('¡Esta cuenta ya no está abierta!')],
])('is not paid once somebody else has %s it', async (_case, change, told) => {
  const order = bench.shop.documents.find(({ kind }) => kind === 'take_away');
  const takeAway = new TakeAway(request(order?.id ?? 0));
  await takeAway.load();
  if (!takeAway.checkout) throw new Error('not loaded');
  const sales = bench.shop.sales.length;
  change();
  // Nothing has to be pressed here: the payment is refused before it gets to its last dialog, and
  // so it can be awaited at once.
  await new Checkout(takeAway.checkout).pay();
  expect([lastToast(), bench.shop.sales.length]).toEqual([told, sales]);
});

// Two ways to fail in load: an empty answer gets a toast of its own, while a lost connection is
// thrown and told by reportFailure. Both leave the checkout null, which sets failed.
it.each([
  ['an order that is gone', () => undefined, '¡Error al cargar la ordern! / Intente nuevamente'],
  [
    'no connection',
    () => bench.trouble.push({ path: 'table/', answer: 'drop' }),
    '¡Error de conexión! / Revisa tu conexión a internet',
  ],
])('tells of %s and offers another try', async (_case, spoil, told) => {
  spoil();
  const takeAway = new TakeAway(request(1));
  await takeAway.load();
  expect([lastToast(), takeAway.failed]).toEqual([told, true]);
});
