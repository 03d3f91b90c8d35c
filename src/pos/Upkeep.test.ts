/*
 * Checks that a sale screen which stays open for long sells at the prices and exchange rates of
 * now. The tests change the shop with `changePrices`, which the screen doesn't hear of, move the
 * clock on, and then act as the cashier: the pick or the payment has to notice that its data are
 * old. `pos` holds the current screen, and `open` replaces it. Tests about what the screen does by
 * itself close the first one and open another under fake timers, so that its own timers are fake
 * too.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { currenciesOf } from '../../backend/currencies';
import { idle, lastToast, press, testBackend } from '../../backend/testing';
import type { Product } from '../api/pos';
import { Checkout } from '../checkout/Checkout';
import { cents } from '../core/money';
import { storedCompanies } from '../core/session';
import { dialogs } from '../platform/dialogs';
import type { CheckoutRequest } from '../sale/CheckoutRequest';
import { Pos } from './Pos';

const bench = testBackend();
let pos: Pos;

async function open(): Promise<void> {
  pos = new Pos(storedCompanies()[0]);
  await pos.open();
}

beforeEach(async () => {
  await bench.signIn();
  for (const setting of bench.shop.settings.values()) setting.is_electronic_billing_enabled = 0;
  await open();
  // Vitest runs a function returned from `beforeEach` after the test. It closes whichever screen
  // `pos` holds by then.
  return () => pos.close();
});
afterEach(() => void vi.useRealTimers());

/** The office raises a price, and a bank the dollar. Answers the tile as the cashier still sees it. */
function changePrices(): Product {
  const tile = pos.catalogue.items.rows?.[3] as Product;
  const stored = bench.shop.products.find(({ id }) => id === tile.id) as Product;
  stored.price = Number(stored.price) + 350;
  const [, dollar] = currenciesOf(bench.shop, 1);
  // Half the rate makes the same cart cost half as many dollars, so an old rate can't pass
  // unnoticed.
  dollar.exchange_rate = Number(dollar.exchange_rate) / 2;
  return tile;
}

function rest(minutes: number): void {
  // Only the date is faked. Timers go on as usual, so requests and pauses still come to an end.
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.setSystemTime(Date.now() + minutes * 60_000);
}

// `Upkeep` takes data for old on another day or more than 10 minutes away in either direction: 11
// is just past that, and -60 counts as 60.
it.each([
  ['has rested', 11],
  ['has seen another day', 24 * 60],
  ['runs on a clock that was put back', -60],
])('sells at the price of now when the screen %s, and keeps the cart and what was chosen', async (_case, minutes) => {
  const { cart, money } = pos.sale;
  await pos.pick(pos.catalogue.items.rows?.[0] as Product);
  money.select(1);
  pos.sale.selectPriceList(1);
  const { rate } = money;
  const tile = changePrices();
  rest(minutes);
  await pos.pick(tile);
  // `tile` was read before the rise and keeps its old price, hence the 350 on top.
  expect(cart.lines.map(({ real_price }) => Number(real_price))).toEqual([
    Number(pos.catalogue.items.rows?.[0].price),
    Number(tile.price) + 350,
  ]);
  expect([money.index, money.rate, pos.sale.priceListIndex, dialogs.wait]).toEqual([1, rate / 2, 1, undefined]);
});

it('finds the item again among those that were searched for, and further down', async () => {
  pos.search.set('arroz');
  pos.search.submit();
  await idle();
  const found = pos.catalogue.items.rows?.length;
  rest(11);
  await pos.pick(changePrices());
  expect([pos.catalogue.items.rows?.length, pos.search.text]).toEqual([found, 'arroz']);
  pos.search.end();
  await idle();
  await pos.catalogue.items.next();
  const last = pos.catalogue.items.rows?.at(-1) as Product;
  rest(11);
  await pos.pick(last);
  // The renewal has to bring back the further page as well, 100 rows in all, or the picked item
  // would drop out of the list.
  expect([pos.sale.cart.lines.at(-1)?.id, pos.catalogue.items.rows?.length]).toEqual([last.id, 100]);
});

it('sells on by what it knows when the line is dead, and says so once', async () => {
  const tile = changePrices();
  // The patience of 4 seconds and the pauses between tries have to pass by `advanceTimersByTime`
  // here, so more than the date is faked.
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'performance'] });
  vi.setSystemTime(Date.now() + 11 * 60_000);
  bench.trouble.push({ path: '', answer: 'drop' });
  const sold = pos.pick(tile);
  expect(dialogs.wait).toBe('Actualizando precios');
  await vi.waitFor(() => {
    vi.advanceTimersByTime(500);
    expect(pos.sale.cart.count).toBe(1);
  });
  await sold;
  const note = '¡No se pudieron actualizar los precios! / Se vende con los últimos que se recibieron';
  expect([lastToast(), Number(pos.sale.cart.lines[0].real_price)]).toEqual([note, Number(tile.price)]);
  dialogs.toasts = [];
  // The warning was noted for today, so this pick neither waits nor warns again, and the count
  // goes to 2.
  await pos.pick(tile);
  expect([lastToast(), pos.sale.cart.count]).toEqual(['', 2]);
});

it('is up to date by itself before anybody comes', async () => {
  pos.close();
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout'] });
  await open();
  const tile = changePrices();
  vi.setSystemTime(Date.now() + 11 * 60_000);
  await vi.waitFor(() => {
    // Steps on until the look that `Upkeep` takes every 5 seconds comes round; nobody picks
    // anything here.
    vi.advanceTimersByTime(1000);
    expect(Number(pos.catalogue.now(tile)?.price)).toBe(Number(tile.price) + 350);
  });
});

describe('a payment in dollars that stays open over midnight', () => {
  // Read from the shop each time, so `worth` and `told` follow every change of the rate.
  const rate = () => Number(currenciesOf(bench.shop, 1)[1].exchange_rate);
  /** What the cart costs in dollars today. */
  const worth = () => cents(pos.sale.totals.total * rate());

  async function begin(): Promise<Checkout> {
    pos.sale.money.select(1);
    for (const item of pos.catalogue.items.rows?.slice(0, 9) ?? []) await pos.pick(item);
    await pos.press('pay');
    return new Checkout(pos.payment.checkout as CheckoutRequest);
  }

  function sleep(): void {
    changePrices();
    rest(24 * 60);
  }

  const sold = () => bench.requests.findLast(({ path }) => path === 'sales/addSale')?.body;
  const told = () =>
    `¡El tipo de cambio ha cambiado! / Ahora el total es $ ${worth()}. Revise el pago y toque "Facturar" de nuevo`;

  async function finish(checkout: Checkout): Promise<void> {
    // Worked out before paying, from the shop's rate, so the request is compared with a figure
    // that the checkout didn't supply.
    const total = worth();
    const paid = checkout.pay();
    await vi.waitFor(() => press('Finalizar'));
    await paid;
    expect(sold()).toMatchObject({ total, currency_exchange: rate() });
  }

  it('takes them at the rate of the new day, and tells who has typed amounts that the total is another', async () => {
    const checkout = await begin();
    checkout.tenders.type('cash', '900');
    sleep();
    // The 900 was typed against the old total, so this tap only tells of the new one and confirms
    // nothing. The next tap goes on, with the change counted from the new total.
    checkout.payInvoice();
    await vi.waitFor(() => expect(lastToast()).toBe(told()));
    expect([checkout.confirming, checkout.due.total]).toEqual([null, worth()]);
    checkout.payInvoice();
    expect([checkout.confirming, checkout.tenders.change]).toEqual(['signature', cents(900 - worth())]);
    await finish(checkout);
  });

  it('costs no tap more where nothing was typed, unless the change was on the screen', async () => {
    const checkout = await begin();
    sleep();
    checkout.payInvoice();
    await vi.waitFor(() => expect(checkout.confirming).toBe('signature'));
    expect([lastToast(), checkout.due.total]).toEqual(['', worth()]);
    // The signature step is open by now, with the change on the screen. `pay` therefore has to
    // stop and tell, and no sale may be sent until the next tap.
    sleep();
    await checkout.pay();
    expect([lastToast(), sold(), checkout.busy]).toEqual([told(), undefined, false]);
    await finish(checkout);
  });

  it('shows the new rate before anybody comes', async () => {
    pos.close();
    vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] });
    await open();
    const checkout = await begin();
    const before = checkout.due.total;
    changePrices();
    vi.setSystemTime(Date.now() + 24 * 60 * 60_000);
    await vi.waitFor(() => {
      vi.advanceTimersByTime(1000);
      expect(checkout.due.total).not.toBe(before);
    });
    expect(checkout.due.total).toBe(worth());
  });
});
