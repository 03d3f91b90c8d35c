import { afterEach, beforeAll, expect, it, vi } from 'vitest';
import { isVoided } from '../../backend/saleRecord';
import { saleOf } from '../../backend/seeds/business';
import { testBackend } from '../../backend/testing';
import { decimal } from '../api/answers';
import type { SaleLine } from '../api/pos';
import { deleteSale } from '../api/sales';
import { getDate } from '../core/dates';
import { dialogs } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import { badConnection, chances, honestFetch } from './badConnection';
import { Checkout } from './Checkout';
import { lookAhead } from './lostSales';
import { saleRequest, taxedLine } from './testRequest';

const bench = testBackend();
vi.spyOn(console, 'log').mockImplementation(() => {});
vi.spyOn(console, 'warn').mockImplementation(() => {});
beforeAll(() => bench.signIn());
afterEach(() => {
  globalThis.fetch = honestFetch;
});

/**
 * Customers buy the same few things again and again; another till sells under the same name. The cashier knows who
 * stands there, and answers truthfully. In the end everybody has what he wanted, once.
 */
async function day(seed: number, customers: number, bad: number): Promise<string[]> {
  const chance = chances(seed);
  const arrive = badConnection('sales/addSale', chance, bad);
  const { shop } = bench;
  const from = shop.sales.length;
  const wanted = new Map<string, number[]>();
  const line = (item: number, quantity: number, count: number) => taxedLine(shop, item, quantity, { count });
  const ids = [1, 2, 3].map((item) => line(item, 1, 1).id);

  const sold = (who: string) =>
    ids.map((id) =>
      shop.sales
        .slice(from)
        .filter((sale) => sale.observations === who && !isVoided(sale))
        .flatMap(({ lines }) => lines.filter((item) => item.id === id))
        .reduce((sum, { quantity }) => sum + decimal(quantity), 0),
    );
  const named = (message: string) => {
    const number = Number(/No\. (\d+)/.exec(message)?.[1]);
    const sale = shop.sales.findLast(({ invoice_number }) => invoice_number === number);
    if (!sale) throw new Error(`no sale in "${message}"`);
    return sale;
  };

  /** True when the app was ended with the question open. */
  async function answer(who: string): Promise<boolean> {
    const { question } = dialogs;
    if (!question) return false;
    const { title, message } = question;
    if (title.startsWith('¡La venta anterior')) {
      if (chance() < 0.1) return true;
      question.answer(named(message).observations === who ? 1 : 0);
    } else if (title.startsWith('¡Una venta pudo')) {
      const twin = named(message);
      const mine = sold(twin.observations);
      const goods = wanted.get(twin.observations);
      if (goods && ids.some((id, item) => twin.lines.some((one) => one.id === id) && mine[item] > goods[item])) {
        globalThis.fetch = honestFetchFor(globalThis.fetch);
        await deleteSale({ ...LIST, sale_id: twin.id });
      }
      question.answer(0);
    } else question.answer(0);
    return false;
  }
  /** A void is repeated by the person until it is seen in the list. */
  const honestFetchFor = (unsure: typeof fetch): typeof fetch => {
    return async (url, options) => {
      globalThis.fetch = unsure;
      return honestFetch(url, options);
    };
  };

  for (let customer = 0; customer < customers; customer++) {
    const who = `cliente ${seed}-${customer}`;
    let cart: SaleLine[] = [line(1 + Math.floor(chance() * 3), 1 + Math.floor(chance() * 2), 1)];
    if (chance() < 0.3) cart.push(line(1 + ((ids.indexOf(cart[0].id) + 1) % 3), 1, 2));
    const want = (goods: SaleLine[]) =>
      ids.map((id) => goods.filter((item) => item.id === id).reduce((sum, { quantity }) => sum + decimal(quantity), 0));
    wanted.set(who, want(cart));
    let more = false;
    for (let finished = false; !finished; ) {
      let rest: SaleLine[] | undefined;
      const request = saleRequest(bench, {
        product_list: cart,
        closePayInvoice: () => {
          finished = true;
        },
        sellRest: (lines) => {
          rest = lines;
        },
      });
      const opened = lookAhead(1).catch(() => undefined);
      const checkout = new Checkout(request);
      checkout.setObservations(who);
      let done = false;
      const paid = checkout.pay().then(() => {
        done = true;
      });
      let ended = false;
      while (!done && !ended) {
        ended = await answer(who);
        await new Promise((resolve) => setTimeout(resolve, 0));
      }
      if (ended || (!finished && chance() < 0.15)) {
        // The app starts anew: only what the device keeps is still known.
        dialogs.questions = [];
        dialogs.waits = [];
        preferences.reload();
      } else {
        await paid;
        let looked = false;
        opened.then(() => {
          looked = true;
        });
        while (!looked) {
          await answer(who);
          await new Promise((resolve) => setTimeout(resolve, 0));
        }
      }
      if (rest) cart = rest;
      else if (!finished && chance() < 0.2 && !more) {
        // Since it takes so long, the customer takes one thing more.
        more = true;
        cart = [...cart, line(3, 1, 9)];
        const [first, second, third] = wanted.get(who) as number[];
        wanted.set(who, [first, second, third + 1]);
      }
      if (chance() < 0.1) {
        const twin = saleOf(shop, 1, cart, { observations: `otra caja ${customer}` });
        await honestFetch(
          `${bench.url}/api/v3/sales/addSale?token=${preferences.get<{ token: string }>('user')?.token}`,
          {
            method: 'POST',
            body: JSON.stringify(twin),
          },
        );
      }
    }
  }
  await arrive();
  globalThis.fetch = honestFetch;
  const last = lookAhead(1);
  for (let looked = false; !looked; ) {
    await answer('');
    looked = await Promise.race([
      last.then(() => true),
      new Promise<false>((resolve) => setTimeout(() => resolve(false), 1)),
    ]);
  }
  return [...wanted].flatMap(([who, goods]) =>
    String(goods) === String(sold(who)) ? [] : [`${who} wanted ${goods} and has ${sold(who)}`],
  );
}

const LIST = {
  company_id: 1,
  observations: '',
  search: '',
  start_date: getDate(),
  end_date: getDate(),
  state: 'all',
  page: 0,
  currency_id: 0,
};

it('none is lost and none is billed twice, however bad the connection', async () => {
  expect(await day(Number(process.env.SEED ?? 7), Number(process.env.CUSTOMERS ?? 60), 0.6)).toEqual([]);
}, 600_000);
