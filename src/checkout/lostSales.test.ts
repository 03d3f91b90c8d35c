/*
 * Runs whole checkouts against a test back end over a disturbed connection and compares what the
 * shop has registered with what was bought. A payment cannot end while its dialog is open, so the
 * tests start it without awaiting it, answer the dialogs between two turns of the event loop, and
 * only then await the end. `day` plays a queue of customers and judges by units per customer,
 * while `quietDay` compares the warnings with the requests that it doubled itself. What another
 * till does goes through `post`, which the disturbed fetch never touches. All tests share one
 * `bench`, and chance comes from seeded dice.
 */
import { afterEach, beforeAll, expect, it, vi } from 'vitest';
import { dice } from '../../backend/dice';
import { isVoided } from '../../backend/saleRecord';
import { saleOf } from '../../backend/seeds/business';
import { press, testBackend } from '../../backend/testing';
import { decimal, whole } from '../api/answers';
import type { SaleLine } from '../api/pos';
import type { SignedInUser } from '../api/session';
import { getDate } from '../core/dates';
import { dialogs } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import { Checkout } from './Checkout';
import { without } from './goods';
import { badConnection, honestFetch } from './testConnection';
import { saleRequest, taxedLine } from './testRequest';
import { lookAhead } from './twins';

const bench = testBackend();
vi.spyOn(console, 'log').mockImplementation(() => {});
vi.spyOn(console, 'warn').mockImplementation(() => {});
beforeAll(() => bench.signIn());
// A day or a test that fails halfway would otherwise leave its own fetch to the next one.
afterEach(() => {
  globalThis.fetch = honestFetch;
});

/**
 * A timer and not a resolved promise: it lets pending network answers in, where microtasks alone
 * would starve them. The fake timers below replace nothing but Date, so this one still fires.
 */
const breath = () => new Promise((resolve) => setTimeout(resolve, 0));

/** What is done at another till, or seen through to its end. */
const post = (path: string, body: object) =>
  honestFetch(`${bench.url}/api/v3/${path}?token=${preferences.get<SignedInUser>('user')?.token}`, {
    method: 'POST',
    body: JSON.stringify(body),
  });

const sale = (...lines: [item: number, quantity: number, count: number][]): SaleLine[] =>
  lines.map(([item, quantity, count]) => taxedLine(bench.shop, item, quantity, { count }));

/** Units of the three things that everybody buys. */
const unitsOf = (lines: readonly SaleLine[]): number[] =>
  sale([1, 1, 1], [2, 1, 1], [3, 1, 1]).map(({ id }) =>
    lines.filter((line) => line.id === id).reduce((sum, { quantity }) => sum + decimal(quantity), 0),
  );

/** Each sale bears its customer's name where only the back end sees it. */
const soldTo = (who: string): number[] =>
  unitsOf(bench.shop.sales.flatMap((one) => (one.observations === who && !isVoided(one) ? one.lines : [])));

interface Customer {
  who: string;
  /** What is in the cart and still to be billed. */
  cart: SaleLine[];
  /** Since it takes so long, he has taken one thing more. */
  more: boolean;
}

/** The cashier knows who stands there, and answers truthfully. True when the app was ended with the question open. */
async function answer(customer: Customer, all: Map<string, Customer>, wanted: Map<string, number[]>, ends: boolean) {
  const { question } = dialogs;
  if (!question) return false;
  // The first number in the message is that of the registered sale, since its description comes
  // first. The number of the sale billed afterwards may follow it.
  const number = whole(/No\. (\d+)/.exec(question.message)?.[1]);
  const named = bench.shop.sales.findLast(({ invoice_number }) => invoice_number === number);
  if (question.title.startsWith('¡La venta anterior')) {
    // The question stays open on purpose: the caller then clears the dialogs as if the app had
    // been closed.
    if (ends) return true;
    const same = named?.observations === customer.who;
    // What is registered must leave the cart before the answer. A question about a twin may follow
    // at once, and would count these goods both as sold and as still to come.
    if (same) customer.cart = without(customer.cart, named.lines);
    question.answer(same ? 1 : 0);
  } else if (named && question.title.startsWith('¡Una venta pudo')) {
    const [goods, has] = [unitsOf(named.lines), soldTo(named.observations)];
    const coming = unitsOf(all.get(named.observations)?.cart ?? []);
    // A sale is one too many when something in it exceeds what the customer wanted, counting what
    // is still in his cart. If he wanted 2 and two sales of 2 are registered with an empty cart, 4
    // + 0 > 2 and this one is voided. With only one registered, 2 + 0 is not more than 2 and it
    // stays.
    const twice = wanted
      .get(named.observations)
      ?.some((units, item) => goods[item] > 0 && has[item] + coming[item] > units);
    const list = { search: '', start_date: getDate(), end_date: getDate(), state: 'all', page: 0, currency_id: 0 };
    // Voided before the answer is given, so that whatever the app reads next already shows it.
    if (twice) await post('sales/deleteSale', { ...list, company_id: 1, sale_id: named.id, observations: '' });
    question.answer(twice ? 1 : 0);
  } else {
    // Nothing counts as still to come from here on. If the checkout does not finish after all,
    // `day` puts the cart back.
    customer.cart = [];
    question.answer(0);
  }
  return false;
}

/**
 * Customers buy the same few things again and again, while another till sells them under the same name. Who has to wait
 * too long steps aside, and comes back after the next one.
 */
async function day(seed: number, customers: number): Promise<string[]> {
  const { chance } = dice(seed);
  const arrive = badConnection('sales/addSale', chance, 0.6);
  const wanted = new Map<string, number[]>();
  const all = new Map<string, Customer>();
  const roll = (sides: number) => Math.floor(chance() * sides);

  /** Answers what is asked until the work ends. False when the app ended first. */
  const through = async (customer: Customer, work: Promise<unknown>): Promise<boolean> => {
    let done = false;
    // Only success ends the loop, so work that may fail has to be caught before it is handed in.
    void work.then(() => {
      done = true;
    });
    while (!done) {
      if (await answer(customer, all, wanted, dialogs.question !== undefined && chance() < 0.1)) return false;
      await breath();
    }
    return true;
  };

  for (let customer = 0; customer < customers; customer++) {
    const who = `cliente ${seed}-${customer}`;
    const first = roll(3);
    const cart = sale([1 + first, 1 + roll(2), 1]);
    // The second thing is always another one than the first: with `first` at 2 the cart has item
    // 3, and 1 + (3 % 3) adds item 1.
    if (chance() < 0.3) cart.push(...sale([1 + ((first + 1) % 3), 1, 2]));
    wanted.set(who, unitsOf(cart));
    all.set(who, { who, cart, more: false });
  }
  const line = [...all.values()];
  for (let present = line.shift(); present; present = line.shift()) {
    const { who, cart } = present;
    let finished = false;
    let rest: SaleLine[] | undefined;
    // Begun before the checkout and left running, so that a payment can overtake it. A failed look
    // counts as done, or `through` would wait for it forever.
    const looked = lookAhead(1).catch(() => undefined);
    // Some are quicker than the look.
    const looksFirst = chance() < 0.5;
    const checkout = new Checkout(
      saleRequest(bench, {
        product_list: cart,
        closePayInvoice: () => {
          finished = true;
        },
        sellRest: (lines) => {
          rest = lines;
        },
      }),
    );
    checkout.details.setObservations(who);
    // The look is awaited in either order, so that none of its questions reaches the next
    // customer. When the app ends during the first step, the payment is never begun.
    const lived =
      (!looksFirst || (await through(present, looked))) &&
      (await through(present, checkout.pay())) &&
      (await through(present, looked));
    if (!lived || (!finished && chance() < 0.15)) {
      // The app starts anew: only what the device keeps is still known.
      dialogs.questions = [];
      dialogs.waits = [];
      preferences.reload();
    }
    // The same goods under another name: they may confuse the app, but `soldTo` does not count
    // them for this customer.
    if (chance() < 0.1) await post('sales/addSale', saleOf(bench.shop, 1, cart, { observations: 'otra caja' }));
    // An unfinished checkout is tried again with the whole cart, unless the app has said that only
    // a rest is left to bill.
    present.cart = finished ? [] : (rest ?? cart);
    if (finished) continue;
    // Not with a rest, and once per customer. Cart and wanted units grow together, so the sum at
    // the end still has to match.
    if (!rest && !present.more && chance() < 0.2) {
      present.more = true;
      present.cart = [...cart, ...sale([3, 1, 9])];
      const [one, two, three] = wanted.get(who) ?? [];
      wanted.set(who, [one, two, three + 1]);
    }
    // At 0 he tries again at once; at 1 the next customer, if there is one, goes first.
    line.splice(chance() < 0.2 ? 1 : 0, 0, present);
  }
  await arrive();
  globalThis.fetch = honestFetch;
  // The last customer has nobody after him whose look would find a twin of his sale, so one more
  // is made on the good connection.
  await through({ who: '', cart: [], more: false }, lookAhead(1));
  // Too few units mean a lost sale, too many one billed twice; voided sales count for nothing.
  return [...wanted].flatMap(([who, units]) =>
    String(units) === String(soldTo(who)) ? [] : [`${who} wanted ${units} and has ${soldTo(who)}`],
  );
}

/** Pays all day on a good connection. Hands over which sales were registered twice, and which the cashier was warned of. */
async function quietDay(item: number, sends: { twice: number; elsewhere: number; lost?: number; apart?: number }) {
  const { chance } = dice(Number(process.env.SEED ?? 5));
  const twins: number[] = [];
  const warned: number[] = [];
  globalThis.fetch = async (url, options) => {
    // The first request is seen through before the second goes out, so the newest sale is the one
    // whose answer the app never gets. That is the one a warning should name.
    if (String(url).includes('sales/addSale') && chance() < sends.twice) {
      await honestFetch(url, options);
      twins.push(bench.shop.sales.at(-1)?.invoice_number ?? 0);
    }
    // Thrown before anything is sent: this try is not registered.
    if (String(url).includes('sales/addSale') && chance() < (sends.lost ?? 0)) throw new TypeError('dropped');
    return honestFetch(url, options);
  };
  const other = () => post('sales/addSale', saleOf(bench.shop, 1, sale([item, 1, 1])));
  const answered = async (work: Promise<unknown>) => {
    let open = true;
    const ended = work.finally(() => {
      open = false;
    });
    while (open) {
      const { question } = dialogs;
      const isWarning = question?.title.startsWith('¡Una venta pudo');
      if (isWarning) warned.push(whole(/No\. (\d+)/.exec(question?.message ?? '')?.[1]));
      // The warning is only acknowledged and nothing is voided here. Any other question gets the
      // first answer, which for an earlier sale means that it is another one.
      question?.answer(isWarning ? 1 : 0);
      await breath();
    }
    // Passes on a failure of the work, which the loop itself would swallow.
    await ended;
  };
  vi.useFakeTimers({ toFake: ['Date'] });
  // The faked Date stands still until it is set. Tied to it, durations measured by
  // `performance.now` follow the day's time and not the speed of the machine.
  const steady = vi.spyOn(performance, 'now').mockImplementation(() => Date.now());
  try {
    if (sends.elsewhere) await other();
    for (let customer = 0; customer < Number(process.env.CUSTOMERS ?? 60); customer++) {
      vi.setSystemTime(Date.now() + 3000 + chance() * 60_000);
      let paid = false;
      const closePayInvoice = () => {
        paid = true;
      };
      const pay = async () => {
        await lookAhead(1);
        const checkout = new Checkout(saleRequest(bench, { product_list: sale([item, 1, 1]), closePayInvoice }));
        // The same checkout pays again after a lost try, as a cashier would who presses the button
        // once more.
        while (!paid) await checkout.pay();
      };
      await answered(pay());
      vi.setSystemTime(Date.now() + (sends.apart ?? 0));
      if (chance() < sends.elsewhere) await other();
    }
    await answered(lookAhead(1));
  } finally {
    steady.mockRestore();
    vi.useRealTimers();
  }
  return { twins, warned };
}

it('is only supposed to be registered where another till may have sold the same under this name', async () => {
  const pay = () => new Checkout(saleRequest(bench, { product_list: sale([4, 1, 1]) })).pay();
  const sellElsewhere = (item: number) => post('sales/addSale', saleOf(bench.shop, 1, sale([item, 1, 1])));
  const own = pay();
  await vi.waitFor(() => press('Finalizar'));
  await own;
  await sellElsewhere(5);
  // Used up by the next payment, so the same sale at the other till after it gets through and is
  // the one found.
  bench.trouble.push({ path: 'sales/addSale', answer: 'drop', times: 1 });
  await pay();
  await sellElsewhere(4);
  const before = bench.shop.sales.length;
  const paid = pay();
  await vi.waitFor(() => expect(dialogs.question?.title).toMatch('¡La venta anterior'));
  // Taken before the answer, which makes way for the next dialog.
  const { title, message } = dialogs.question ?? {};
  press('No, facturar otra');
  await vi.waitFor(() => press('Finalizar'));
  await paid;
  expect([title, message]).toEqual([
    '¡La venta anterior pudo quedar registrada!',
    expect.stringContaining('Otra caja pudo haber vendido lo mismo'),
  ]);
  expect(bench.shop.sales.length).toBe(before + 1);
});

it.each([
  ['another table', 11, false, 12],
  ['the rest of a split bill', 13, true, 13],
])('does not ask whether %s is the sale whose answer got lost', async (_case, first, separated, second) => {
  // Tables 11 and 12 give the origins 3/11 and 3/12, which differ. In the other case both are
  // 3/13, but the first was a part of the bill and the second is not, so it cannot be the same
  // sale either.
  const open = (sale_from_order_id: number, part: boolean, count: number) =>
    new Checkout(
      saleRequest(bench, { product_list: sale([1, 1, count]), sale_from_id: 3, sale_from_order_id, separated: part }),
    );
  const before = bench.shop.sales.length;
  const lines = sale([1, 1, 1], [1, 1, 2]);
  bench.shop.documents.push({ ...bench.shop.documents[0], id: 13, kind: 'tables', company_id: 1, lines });
  bench.trouble.push({ path: 'sales/addSale', answer: 'lost', times: 1 });
  await open(first, separated, 1).pay();
  const paid = open(second, false, 2).pay();
  // A question about the earlier sale would stay open here, and the wait would run out.
  await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Factura realizada con éxito!'));
  press('Finalizar');
  await paid;
  expect(bench.shop.sales.length).toBe(before + 2);
});

it('none is lost and none is billed twice, however bad the connection', async () => {
  // A minute of a busy machine would part what belongs together.
  vi.useFakeTimers({ toFake: ['Date'] });
  const wrong = day(Number(process.env.SEED ?? 7), Number(process.env.CUSTOMERS ?? 60));
  expect(await wrong.finally(() => vi.useRealTimers())).toEqual([]);
}, 600_000);

// On a machine that is too busy to answer in time a day is not quiet.
it('tells of each sale that the browser has sent twice, and of no other', { retry: 2, timeout: 600_000 }, async () => {
  const { twins, warned } = await quietDay(5, { twice: 0.15, elsewhere: 0 });
  // Without a few doubled sales the comparison below would hold for two empty lists.
  expect(twins.length).toBeGreaterThan(3);
  expect(warned).toEqual(twins);
});

it.each([
  ['on a good connection', 6, { twice: 0, elsewhere: 0.7 }],
  ['a while after a try got lost', 7, { twice: 0, elsewhere: 0.7, lost: 0.2, apart: 70_000 }],
])(
  'warns of nothing where two tills sell the same under one name all day, %s',
  async (_case, item, sends) => {
    expect((await quietDay(item, sends)).warned).toEqual([]);
  },
  600_000,
);

it('looks through the sales since a lost one once, and not before each of the next customers', async () => {
  const pay = async (item: number) => {
    // Emptied in place, so that only the requests of this payment are counted.
    bench.requests.length = 0;
    let open = true;
    const paid = new Checkout(saleRequest(bench, { product_list: sale([item, 1, 1]) })).pay();
    void paid.finally(() => {
      open = false;
    });
    for (; open; await breath()) dialogs.question?.answer(0);
    return bench.requests.filter(({ path }) => path === 'sales/getSales').length;
  };
  bench.trouble.push({ path: 'sales/addSale', answer: 'drop', times: 1 });
  await pay(1);
  for (let count = 0; count < 400; count++) {
    await post('sales/addSale', saleOf(bench.shop, 1, sale([2, 1, 1]), { observations: 'otra caja' }));
  }
  // This customer pays for the long history since the lost sale. Once nothing is found in it, the
  // lost sale is marked as looked through up to there, and the next one starts from that point.
  expect(await pay(2)).toBeGreaterThan(7);
  expect(await pay(3)).toBeLessThan(4);
});

it('is asked about until two customers who have paid said that it is another one', async () => {
  const pay = async () => {
    let open = true;
    let asked = false;
    const paid = new Checkout(saleRequest(bench, { product_list: sale([8, 1, 1]) })).pay();
    void paid.finally(() => {
      open = false;
    });
    for (; open; await breath()) {
      if (dialogs.question?.title.startsWith('¡La venta anterior')) asked = true;
      dialogs.question?.answer(0);
    }
    return asked;
  };
  bench.trouble.push({ path: 'sales/addSale', answer: 'lost', times: 1 });
  await pay();
  // Evaluated in order, each payment after the one before. A denial is passed on only once the
  // denying customer's own sale has its number, so each of the first two counts when he has paid.
  expect([await pay(), await pay(), await pay(), await pay()]).toEqual([true, true, false, false]);
});
