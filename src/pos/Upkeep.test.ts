import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { currenciesOf } from '../../backend/currencies';
import { idle, lastToast, testBackend } from '../../backend/testing';
import type { Product } from '../api/pos';
import { storedCompanies } from '../core/session';
import { dialogs } from '../platform/dialogs';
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
  return () => pos.close();
});
afterEach(() => void vi.useRealTimers());

/** The office raises a price, and a bank the dollar. Answers the tile as the cashier still sees it. */
function changePrices(): Product {
  const tile = pos.catalogue.items.rows?.[3] as Product;
  const stored = bench.shop.products.find(({ id }) => id === tile.id) as Product;
  stored.price = Number(stored.price) + 350;
  const [, dollar] = currenciesOf(bench.shop, 1);
  dollar.exchange_rate = Number(dollar.exchange_rate) / 2;
  return tile;
}

function rest(minutes: number): void {
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.setSystemTime(Date.now() + minutes * 60_000);
}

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
  expect([pos.sale.cart.lines.at(-1)?.id, pos.catalogue.items.rows?.length]).toEqual([last.id, 100]);
});

it('sells on by what it knows when the line is dead, and says so once', async () => {
  const tile = changePrices();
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
    vi.advanceTimersByTime(1000);
    expect(Number(pos.catalogue.now(tile)?.price)).toBe(Number(tile.price) + 350);
  });
});
