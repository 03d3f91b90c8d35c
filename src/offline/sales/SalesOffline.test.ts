/*
 * Tests how sales stored on the device are listed, voided and uploaded, and how a sale that may
 * already be registered is kept from being billed twice. `sell` stores sales on the device,
 * `tryToPay` and `payAsUsual` go through the checkout with a connection, and SalesOffline uploads
 * to the back end held in `bench`. That object records requests and moves, and its `trouble` makes
 * chosen requests fail. Questions stop the work until they are answered, so many tests start a
 * run, answer, and then await it. Date.now stands for the clock on the wall, performance.now for
 * time that has really passed.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { registerOf } from '../../../backend/cash';
import { lineOf } from '../../../backend/lines';
import { stamp } from '../../../backend/saleRecord';
import { shiftTotals } from '../../../backend/shifts';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import type { CashRegisterStatus } from '../../api/cash';
import { noteRefusal, tokenRefused } from '../../api/refusedToken';
import { Checkout } from '../../checkout/Checkout';
import { claim, lostSales, openSales, remember } from '../../checkout/sentSales';
import { saleRequest } from '../../checkout/testRequest';
import { lookAhead } from '../../checkout/twins';
import { checkRegister, offerClosing } from '../../core/registerCheck';
import { passesUnsentSales } from '../../core/unsentSales';
import { dialogs } from '../../platform/dialogs';
import { preferences } from '../../platform/preferences';
import { OfflineSale } from '../sale/OfflineSale';
import { storeSale } from '../store/documents';
import { doubtWaiting, store } from '../store/store';
import type { Fields } from '../store/tables';
import { newClient, SOLD, saleHead, shelf, soldLine } from '../testLines';
import { answer, testStore } from '../testStore';
import { SalesOffline } from './SalesOffline';

const bench = testBackend();
testStore(bench);

// No test hears of another's lost sales.
beforeEach(() => preferences.set({ unanswered_sales: [], unclaimed_sales: [] }));

/**
 * Nearly every sale here is of this one product. That makes them look alike, which is what the
 * search for sales registered twice has to cope with.
 */
const ARROZ = 100001;
const paths = () => bench.requests.map(({ path }) => path);
/**
 * A new object for each call, as if the screen were opened again: what survives between two of
 * them comes from the store or the preferences. With 0 the company has no electronic documents.
 */
const open = (electronic = 1) =>
  new SalesOffline({
    company: bench.shop.companies[0],
    currencies: [],
    setting: { is_electronic_billing_enabled: electronic },
  });

/**
 * Stores a sale of one line and gives its number on the device. The values replace fields of the
 * head alone, so a total given here no longer agrees with the line.
 */
async function sell(values: Partial<Fields<'sales'>> = {}, quantity = 1): Promise<number> {
  const line = await soldLine(ARROZ, quantity);
  return storeSale(saleHead([line], values), [line]);
}

/**
 * Starts the list again, so the states come from the store and not from what was shown before.
 * They read: number, active, synchronized, sent. [1, 1, 0, 1] is a sale that was sent without a
 * known outcome; one that is confirmed or voided drops out of the list as it opens.
 */
const rows = async (sales: SalesOffline) => {
  await sales.list.start();
  return sales.list.rows?.map(({ id, is_active, is_sync, is_sent }) => [id, is_active, is_sync, is_sent]);
};

it('uploads only what was asked for, each with its electronic document: a ticket of what was sold on paper', async () => {
  // The first sale has no type of electronic document, and is asked for with doc_type 4 below. The
  // second is on credit, so a run for cash leaves it where it is.
  await sell({ electronic_billing_document_type: null });
  await sell({ payment_type_id: 2, current_credit_balance: 1150, payment: 0, initial_payment: 0 });
  const sales = open();
  await sales.uploadAll('cash');
  const registered = bench.shop.sales.at(-1);
  expect(registered?.key_hacienda).not.toBe('');
  expect(bench.requests.at(-1)?.body).toEqual({ sale_id: registered?.id, doc_type: 4, company_id: 1 });
  expect(await rows(sales)).toEqual([[2, 1, 0, 0]]);
  // The keys are compared in their order too, so this fails when a table is added to what is sent,
  // left out or moved.
  const payload = bench.requests.find(({ path }) => path === 'offline/addOfflineSale')?.body as { data: object };
  expect(Object.keys(payload.data)).toEqual(['sale', 'sales_item', 'sales_item_tax_detail']);
  await sales.uploadAll('cash');
  expect(lastToast()).toBe('¡No hay facturas para sincronizar!');
});

it('tells whoever signs in or out of what only this device has, and leads there', async () => {
  preferences.remove('unsent_sales');
  expect(await passesUnsentSales('Después')).toBe(true);
  await sell();
  await sell();
  // Not awaited yet: the promise settles after the question is answered, so waiting here would
  // hang the test.
  const passing = passesUnsentSales('Después');
  expect(await answer('Ver facturas')).toContain('¡Hay 2 facturas sin sincronizar!');
  expect(await passing).toBe(false);
  const [move, inputs] = bench.moves.at(-1) ?? [];
  expect(move).toBe('open salesOffline');
  // Built from the very inputs that the move carried, which shows that they are enough to open the
  // scene and upload from it.
  const sales = new SalesOffline(inputs as never);
  await sales.start();
  await sales.uploadAll('all');
  expect(bench.requests.at(-1)?.path).toBe('pos/sendSaleElectronicBilling');
  expect(await passesUnsentSales('Después')).toBe(true);
});

it.each([
  ['opens', () => checkRegister(Promise.resolve({ id: 7, state: 1 } as CashRegisterStatus), bench.shop.companies[0])],
  ['closes', () => offerClosing(bench.shop.companies[0])],
])('tells whoever %s a register of what its company lacks', async (what, begin) => {
  const [button, scene] = what === 'opens' ? ['Abrir Caja', 'openCash'] : ['Cerrar Caja', 'closeCash'];
  // Begins the work, presses the given buttons one after the other, and tells where the last move
  // led. A question that doesn't come makes the answer to it fail.
  const leadsTo = async (...buttons: string[]) => {
    const done = begin();
    for (const label of buttons) await answer(label);
    await done;
    return bench.moves.at(-1)?.[0];
  };
  // A sale of company 2 brings no second question to company 1. After one of its own, the button
  // of the register is followed by a choice: look at the sales, or press the same button again and
  // go on.
  await sell({ company_id: 2 });
  expect(await leadsTo(button)).toBe(`open ${scene}`);
  await sell();
  expect(await leadsTo(button, 'Ver facturas')).toBe('open salesOffline');
  expect(await leadsTo(button, button)).toBe(`open ${scene}`);
});

it('asks for the e-mail where there are no electronic documents', async () => {
  await sell({ send_email: 1, sended_email: 'rosa@correo.cr' });
  await open(0).uploadAll('all');
  // The last request carries the address in place of a type of document.
  expect(bench.requests.at(-1)?.body).toEqual({ sale_id: bench.shop.sales.at(-1)?.id, email: 'rosa@correo.cr' });
});

it('keeps a registered sale marked when its document could not be asked for, and says where to get it', async () => {
  await sell();
  bench.trouble.push({ path: 'pos/sendSaleElectronicBilling', answer: 'drop' });
  const sales = open();
  await sales.uploadAll('all');
  expect(lastToast()).toContain('Re-envio de facturas');
  // The sale itself was registered, so it leaves the list. Kept there, it could be uploaded again
  // for the sake of its document.
  expect(await rows(sales)).toEqual([]);
});

it('goes on after a refused sale, which can still be voided', async () => {
  // The total doesn't fit the line, so the back end refuses this sale. The second one still goes
  // up, and the first stays with is_sent 0: a clear refusal leaves no doubt about it.
  await sell({ total: 1 });
  await sell();
  const sales = open();
  await sales.uploadAll('all');
  expect(lastToast()).toBe('¡Error al sincronizar la factura! / Intente nuevamente');
  expect(await rows(sales)).toEqual([[1, 1, 0, 0]]);
  // Voiding waits for its confirmation, so it is started without await, and the list is polled
  // until the sale is gone.
  void sales.void((sales.list.rows ?? [])[0]);
  await answer('Anular');
  await vi.waitFor(async () => expect(await rows(sales)).toEqual([]));
});

it('ends the run with one alert when the connection is lost, and sends nothing without one', async () => {
  await sell();
  await sell();
  // In these tests 'lost' means that the back end did the work and its answer went missing, while
  // 'drop' means that the request never got there.
  bench.trouble.push({ path: 'offline/addOfflineSale', answer: 'lost', times: 1 });
  const sales = open();
  const run = sales.uploadAll('all');
  expect(await answer('Aceptar')).toContain('¡Sin conexión a internet!');
  await run;
  // Sale 1 was sent and got no answer, so it is marked as sent. The run stops there, and sale 2
  // has not been tried.
  expect(paths().filter((path) => path === 'offline/addOfflineSale')).toHaveLength(1);
  expect(await rows(sales)).toEqual([
    [2, 1, 0, 0],
    [1, 1, 0, 1],
  ]);
  // The second try finds it registered.
  await sales.uploadAll('all');
  expect(await rows(sales)).toEqual([]);
  // One request from the first run and one for sale 2. Sale 1 was recognized among the registered
  // ones and not sent again.
  expect(paths().filter((path) => path === 'offline/addOfflineSale')).toHaveLength(2);
});

it.each(['date', 'client_name'] as const)(
  'asks whether a sale with another %s is the one without an answer',
  async (key) => {
    await sell();
    bench.trouble.push({ path: 'offline/addOfflineSale', answer: 'lost', times: 1 });
    const sales = open();
    const run = sales.uploadAll('all');
    await answer('Aceptar');
    await run;
    // Changes one field of the registered copy, so it no longer agrees fully with the sale on the
    // device. The run then asks instead of deciding by itself.
    Object.assign(bench.shop.sales.at(-1) ?? {}, { [key]: key === 'date' ? `${SOLD} 10:00:01` : 'Rosa' });
    const again = sales.uploadAll('all');
    expect(await answer('Sí, es la misma')).toContain('¿La factura 1 ya está registrada?');
    await again;
    expect(await rows(sales)).toEqual([]);
  },
);

/** Answers what is asked until the work ends, and tells what that was. */
async function answering(work: Promise<unknown>, label: string): Promise<string[]> {
  const asked: string[] = [];
  let open = true;
  void work.finally(() => {
    open = false;
  });
  // Each turn waits for a timer, which lets the work go on between two looks at the dialogs. A
  // question with several choices gets the label, an alert with a single button gets 'Aceptar'.
  for (; open; await new Promise((resolve) => setTimeout(resolve, 0))) {
    const { question } = dialogs;
    if (!question) continue;
    asked.push(`${question.title} ${question.message}`);
    press(question.choices.length > 1 ? label : 'Aceptar');
  }
  return asked;
}

const rice = () => bench.shop.products.filter(({ id }) => id === ARROZ).map((product) => lineOf(product, 1, 1));

/** A payment with a connection that answers none of its tries: they get lost on their way there, or back. */
async function tryToPay(tries: ('lost' | 'drop')[], general_discount: number | null = null): Promise<void> {
  // It has looked at the history when it opened.
  remember(1, [bench.shop.sales.at(-1)?.id ?? 0]);
  // One checkout makes all the tries of a call, so they belong to one customer. Two calls stand
  // for two customers who want the same goods.
  const request = saleRequest(bench, { product_list: rice() });
  request.terms.general_discount = general_discount;
  const checkout = new Checkout(request);
  for (const answer of tries) {
    bench.trouble.push({ path: 'sales/addSale', answer, times: 1 });
    await answering(checkout.pay(), 'No, facturar otra');
  }
}

/**
 * A payment that nothing disturbs. When no doubt is left over from earlier tries, the message of
 * success is the one thing it shows.
 */
const payAsUsual = () => answering(new Checkout(saleRequest(bench, { product_list: rice() })).pay(), 'Finalizar');

/** When nothing is on its way any more. */
async function uploadLater(label: string): Promise<string[]> {
  // Moves the elapsed time on by 180,000 ms, three minutes, and leaves Date.now alone, so the
  // dates of the sales stay as they were. The clock is restored even when the upload fails.
  const later = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 180_000);
  return answering(open().uploadAll('all'), label).finally(() => later.mockRestore());
}

/** What is tried with a connection by each customer, before all of them buy the same without one. */
it.each<[what: string, tries: ('lost' | 'drop')[][], button: string, registered: number]>([
  ['is registered', [['lost']], 'Sí, es la misma', 1],
  ['is not', [['drop']], '', 1],
  ['was tried again', [['drop', 'lost']], 'Sí, es la misma', 1],
  ['belongs to somebody else', [['lost']], 'No, es otra', 2],
  ['was sold to two', [['lost'], ['lost']], 'Sí, es la misma', 2],
])('asks whether a sale is the one that was tried before it when that %s', async (_what, tries, button, registered) => {
  const before = bench.shop.sales.length;
  // As with a price list, which only a connection has.
  for (const payment of tries) await tryToPay(payment, 10);
  for (const _customer of tries) await sell();
  // The next customer buys the same with a connection, and isn't asked about the earlier tries:
  // the sales on the device have already been matched with them.
  expect(await payAsUsual()).toEqual([expect.stringContaining('¡Factura realizada con éxito!')]);
  const asked = await uploadLater(button);
  // Alerts begin with '¡' and are left out; questions begin with '¿'. Two customers give two
  // questions, about sales 1 and 2, while a try that never arrived gives none.
  expect(asked.filter((text) => text.startsWith('¿'))).toEqual(
    button ? tries.map((_try, place) => expect.stringContaining(`¿La factura ${place + 1} ya está registrada?`)) : [],
  );
  // The one that is added is the sale of payAsUsual. A lost try that belongs to somebody else
  // counts itself and the uploaded sale: 2 + 1 = 3 new ones. A dropped try counts the upload
  // alone: 1 + 1 = 2.
  expect(bench.shop.sales.length - before).toBe(registered + 1);
});

it.each([
  ['it was looked for on a dead line', 3, 12, 12],
  ['many goods were entered again', 1, 4, 30],
])('asks the same when its customer has waited long while %s', async (_what, tries, began, stored) => {
  const start = Date.now();
  const clock = vi.spyOn(Date, 'now');
  // The clock stands still at the given minute until it is set again, so the real duration of the
  // test doesn't matter.
  const at = (minutes: number) => clock.mockReturnValue(start + minutes * 60_000);
  const [first, again] = [1, 2].map(() => new Checkout(saleRequest(bench, { product_list: rice() })));
  bench.trouble.push({ path: 'sales/addSale', answer: 'lost', times: 1 });
  // With three tries the first checkout pays at minutes 0 and 4, and a second one for the same
  // goods at minute 8. With one try there is just the payment at minute 0.
  for (const [place, checkout] of [first, first, again].slice(0, tries).entries()) {
    at(place * 4);
    // The first try reached the back end and lost its answer. The later ones fail on whichever
    // sales request comes first.
    if (place > 0) bench.trouble.push({ path: 'sales/', answer: 'drop', times: 1 });
    await checkout.pay();
  }
  // The back end has another day.
  Object.assign(bench.shop.sales.at(-1) ?? {}, { date: stamp(new Date(start + 86_400_000)) });
  const till = new OfflineSale(bench.shop.companies[0]);
  await till.goods.start();
  // The cart gets its goods at minute `began`, and the sale is stored at `stored`. In the second
  // case these are 4 and 30: what ties the sale to the try is when the customer's goods were
  // entered, not the 26 minutes that this took.
  at(began);
  till.sale.cart.add(await soldLine(ARROZ, 1));
  at(stored);
  till.pay();
  till.payment?.details.selectType(1);
  // Without a payment the work ends at once, and the expectation below fails instead of the test
  // hanging.
  await answering(till.payment?.pay() ?? Promise.resolve(), 'Finalizar');
  clock.mockRestore();
  expect((await uploadLater('Sí, es la misma'))[0]).toContain('¿La factura 1 ya está registrada?');
});

it.each<[whose: string, sales: () => Promise<unknown>]>([
  [
    'a colleague’s',
    async () => {
      await tryToPay(['drop']);
      await sell();
      const { sales, users } = bench.shop;
      // Copies the last registered sale under another user. Goods and amounts agree, so the seller
      // is what tells them apart.
      const colleague = users.find(({ id }) => id !== sales.at(-1)?.user_id);
      sales.push({ ...sales[sales.length - 1], id: bench.shop.nextId(), user_id: colleague?.id ?? 0 });
    },
  ],
  [
    'one of many that were sold here since',
    async () => {
      await tryToPay(['drop']);
      await sell();
      // This sale is registered while the try could still arrive, so it is noted beside the try.
      // It is the single entry expected in `others` below.
      await payAsUsual();
      // The try can't arrive any more: what is sold from now on isn't written down one by one.
      const later = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 660_000);
      // These three come eleven minutes of elapsed time after the try, and `others` still holds
      // one sale afterwards.
      for (let sale = 1; sale <= 3; sale++) await payAsUsual();
      later.mockRestore();
      expect(lostSales(1, 1)[0].others).toHaveLength(1);
      for (let sale = 1; sale <= 100; sale++) claim(1, sale);
    },
  ],
  [
    'of somebody who wanted the same ten minutes ago',
    async () => {
      await tryToPay(['lost']);
      // Ten minutes on the wall clock lie between the try and the sale on the device: too long for
      // them to be taken for the same customer.
      const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 600_000);
      await sell();
      later.mockRestore();
    },
  ],
  [
    'another register’s, hours after its own upload was cut',
    async () => {
      await sell();
      bench.trouble.push({ path: 'offline/addOfflineSale', answer: 'drop', times: 1 });
      await answering(open().uploadAll('all'), '');
      const { sales } = bench.shop;
      // The upload was cut on its way there, so nothing was registered. The twin is dated two
      // hours later, too far off to be that upload.
      const date = stamp(new Date(Date.now() + 2 * 3_600_000));
      sales.push({ ...sales[sales.length - 1], id: bench.shop.nextId(), date });
    },
  ],
  [
    'of somebody who wanted the same before, and went away',
    async () => {
      // The first try was registered, the second never arrived. The sale on the device follows the
      // second, so the registered one belongs to the customer before.
      await tryToPay(['lost']);
      await tryToPay(['drop']);
      await sell();
    },
  ],
])('takes no sale for the one that was tried when it is %s', async (_whose, sales) => {
  // Registers an ordinary sale of the same goods first. It serves as the model for the cases that
  // copy the last sale, and must not be taken for the tried one either.
  await payAsUsual();
  await sales();
  const before = bench.shop.sales.length;
  expect(await uploadLater('Sí, es la misma')).toEqual([]);
  // One more than before: the sale on the device was uploaded as a new one, without a question.
  expect(bench.shop.sales).toHaveLength(before + 1);
});

it('tells whoever lost a sale with a connection of none that was uploaded since', async () => {
  await sell();
  // The try never arrived, but the back end gets the same goods from the upload. The next payment
  // must not take that uploaded sale for the try and warn of it.
  await tryToPay(['drop']);
  await uploadLater('');
  expect(await payAsUsual()).toEqual([expect.stringContaining('¡Factura realizada con éxito!')]);
});

it('says when a sale was tried and what was sent otherwise, and how that is corrected', async () => {
  await tryToPay(['lost']);
  // The try was noted with its date. The sale on the device gets the same day but another time, so
  // the question has to name both.
  const [day, time] = lostSales(1)[0].date.split(' ');
  const date = `${day} 23:59:59`;
  const known = await store.first<{ client_id: number }>('SELECT client_id FROM client_company WHERE company_id = 1');
  // The tried sale was paid in cash, this one is on credit. When the user says that they are the
  // same, the registered one keeps its form of payment, so an alert follows on how to correct it.
  const onCredit = { payment_type_id: 2, current_credit_balance: 1150, payment: 0, amount_cash: 0 };
  await sell({ ...known, ...onCredit, date, client_name: 'Rosa' });
  const [question, told] = await uploadLater('Sí, es la misma');
  expect(question).toContain(`${date}\nSe intentó facturar: ${time}\n`);
  expect(question).toContain('Pago: Efectivo (ahora Crédito)');
  expect(told).toContain('para corregirla, anúlela');
});

it.each([
  ['', 0],
  [', also where the back end’s clock is behind', 3],
])('tells of a sale that was tried with a connection when more was sold without one%s', async (_where, minutes) => {
  await tryToPay(['lost']);
  // Sets the registered date back by 0 or 3 minutes. In the second case the sale seems older than
  // the try that made it, and still has to be recognized.
  Object.assign(bench.shop.sales.at(-1) ?? {}, { date: stamp(new Date(Date.now() - minutes * 60_000)) });
  // Two units on the device against one in the try: the two can't be the same sale, but the
  // customer may have been billed for both.
  await sell({}, 2);
  expect(await answering(lookAhead(1), 'Entendido, la anularé')).toEqual([
    expect.stringContaining('¡Una venta pudo quedar registrada dos veces!'),
  ]);
  // Once the user has been told, the upload doesn't ask about the try again.
  expect(await uploadLater('')).toEqual([]);
});

/**
 * The common course of things: a try that never arrives, then a payment that succeeds.
 */
const payAgain = async () => {
  await tryToPay(['drop']);
  await payAsUsual();
};

it.each<[when: string, sales: () => Promise<unknown>]>([
  [
    'an older try for the same goods could be it',
    async () => {
      await payAgain();
      // Eleven minutes later the same thing happens again, so two tries for the same goods could
      // explain a sale that turns up late.
      vi.setSystemTime(Date.now() + 11 * 60_000);
      await payAgain();
    },
  ],
  [
    'the same was uploaded here before',
    async () => {
      await sell();
      await uploadLater('');
      await payAgain();
    },
  ],
  [
    'it was sold again without a connection, and uploaded with the next customer’s',
    async () => {
      // Two customers, ten seconds apart, each try in vain and then buy without a connection. Both
      // sales go up in one run, so each try has an uploaded sale of its own.
      for (let customer = 0; customer < 2; customer++) {
        await tryToPay(['drop']);
        await sell({ date: stamp(new Date()) });
        vi.setSystemTime(Date.now() + 10_000);
      }
      await uploadLater('');
    },
  ],
])('tells of a sale that arrives late, also when %s', async (_when, before) => {
  // Only Date is faked: `answering` needs the real setTimeout to get its turns.
  vi.useFakeTimers({ toFake: ['Date'] });
  // Nobody else sells the same.
  bench.shop.sales.splice(1);
  await before();
  // Two minutes on, a copy of the last sale appears with the date of that moment. It stands for a
  // try that reached the back end after everything seemed settled.
  vi.setSystemTime(Date.now() + 2 * 60_000);
  const { sales } = bench.shop;
  sales.push({ ...sales[sales.length - 1], id: bench.shop.nextId(), date: stamp(new Date()) });
  const told = await answering(lookAhead(1), 'Entendido, la anularé');
  // Restored before the expectation, so a failure there doesn't leave a faked date to the tests
  // that follow.
  vi.useRealTimers();
  expect(told).toEqual([expect.stringContaining('¡Una venta pudo quedar registrada dos veces!')]);
});

it('tells of nothing that a colleague sold before, while nobody could look', async () => {
  await tryToPay(['drop']);
  await sell({ date: stamp(new Date()) });
  await uploadLater('');
  const { sales } = bench.shop;
  // Dated five minutes before the try, so this sale can't be its late arrival. It came into the
  // list after the upload, and looking for it must not end in a warning.
  const date = stamp(new Date(Date.now() - 5 * 60_000));
  sales.push({ ...sales[sales.length - 1], id: bench.shop.nextId(), date });
  expect(await answering(lookAhead(1), 'Entendido, la anularé')).toEqual([]);
});

it('goes on after an error page, and looks for that sale later', async () => {
  await sell();
  await sell({ date: `${SOLD} 10:05:00` });
  const before = bench.shop.sales.length;
  bench.trouble.push({ path: 'offline/addOfflineSale', answer: 'html', times: 1 });
  const sales = open();
  await sales.uploadAll('all');
  expect(lastToast()).toContain('¡Una factura está por confirmar!');
  // An error page doesn't tell whether the sale was taken, so sale 1 stays marked as sent. The run
  // goes on all the same: the one new sale at the back end is sale 2.
  expect(await rows(sales)).toEqual([[1, 1, 0, 1]]);
  expect(bench.shop.sales).toHaveLength(before + 1);
});

it('holds back only the sales of a client whom the back end refuses, until it takes him', async () => {
  const ids = [await newClient('1-0777-0777'), await newClient('1-0888-0888')];
  // Sales 1 and 2 name the two new clients, sale 3 has none.
  for (const client_id of [...ids, null]) await sell({ client_id });
  const real = globalThis.fetch;
  // Refuses the client with this number and lets other requests through. It is undone in
  // `finally`, as the replaced fetch would otherwise reach into later tests.
  globalThis.fetch = async (url, options) =>
    String(url).includes('addOfflineClients') && String(options?.body).includes('1-0777-0777')
      ? new Response('"0"')
      : real(url, options);
  const sales = open();
  await sales.uploadAll('all').finally(() => {
    globalThis.fetch = real;
  });
  expect(lastToast()).toContain('¡Una factura espera a su cliente!');
  // Sale 1 was held back before it was sent, so is_sent is 0 and there is nothing to confirm.
  expect(await rows(sales)).toEqual([[1, 1, 0, 0]]);
  await sales.uploadAll('all');
  expect([await rows(sales), lastToast()]).toEqual([[], '']);
  const buyers = bench.shop.sales.slice(-3).map(({ client_id }) => client_id);
  const numbers = buyers.map((id) => bench.shop.customers.find((client) => client.id === id)?.identification);
  // In the order of their registration: sale 2, then sale 3 without a client, and sale 1 in the
  // second run, when its client was accepted.
  expect(numbers).toEqual(['1-0888-0888', undefined, '1-0777-0777']);
});

it('lets a sale on credit wait for a client whom the back end took but does not list', async () => {
  const client_id = await newClient('109090909');
  await sell({ client_id, client_name: 'Nueva', payment_type_id: 2, current_credit_balance: 1150, payment: 0 });
  const customers = bench.shop.customers.slice();
  const real = globalThis.fetch;
  globalThis.fetch = async (url, options) => {
    const answer = await real(url, options);
    // The back end accepts the client, but its list is put back to what it was, so no number can
    // be found for him.
    if (String(url).includes('addOfflineClients')) bench.shop.customers.splice(0, Infinity, ...customers);
    return answer;
  };
  const sales = open();
  await sales.uploadAll('all').finally(() => {
    globalThis.fetch = real;
  });
  expect(await rows(sales)).toEqual([[1, 1, 0, 0]]);
  // Now he is listed, under another id and with spaces in his identification. He has to be
  // recognized by its digits.
  bench.shop.customers.push({
    ...customers[0],
    id: 999_999,
    identification_type: 1,
    identification: '1 0909 0909',
    is_exempt: 0,
  });
  // Forgets the requests of the first run, so the check below speaks of the second: a client who
  // is found isn't sent again.
  bench.requests.length = 0;
  await sales.uploadAll('all');
  expect(paths()).not.toContain('offline/addOfflineClients');
  expect([await rows(sales), bench.shop.sales.at(-1)?.client_id]).toEqual([[], 999_999]);
});

it('brings the cash to the open register of whoever uploads it', async () => {
  // The register of the user who uploads. The cash is read from the totals of its shift, before
  // and after.
  const register = registerOf(
    bench.shop,
    1,
    bench.shop.users.find(({ email }) => email.startsWith('gerencia')),
  );
  if (!register) throw new Error('no register');
  const cash = () => Number(shiftTotals(bench.shop, register, 0).total_cash);
  // The amount is taken before the upload, so the difference is what this one sale of two units
  // brought.
  const [before, sale] = [cash(), await soldLine(ARROZ, 2)];
  await sell({}, 2);
  await open().uploadAll('all');
  expect(cash() - before).toBeCloseTo(Number(saleHead([sale]).total), 2);
});

it('ends the run when the session is over, and doubts no sale because of it', async () => {
  await sell();
  await sell();
  const real = globalThis.fetch;
  globalThis.fetch = async (url, options) =>
    String(url).includes('addOfflineSale') ? new Response('{"error":"token_expired"}') : real(url, options);
  const sales = open();
  await sales.uploadAll('all').finally(() => {
    globalThis.fetch = real;
  });
  expect([tokenRefused(), dialogs.question]).toEqual([true, undefined]);
  noteRefusal('');
  // Both stay at is_sent 0. A refused session is a clear answer, unlike a lost one, which would
  // have left the first sale to be confirmed.
  expect(await rows(sales)).toEqual([
    [2, 1, 0, 0],
    [1, 1, 0, 0],
  ]);
});

it('bills nothing twice after the device came back from a backup, and loses nothing that was never sent', async () => {
  // Gives each sale its own second, so the search can tell them apart by date.
  const at = (time: string) => ({ date: `${SOLD} ${time}` });
  await sell(at('08:00:00'));
  await open().uploadAll('all');
  // The backup is made.
  for (const time of ['09:00:00', '09:00:01', '09:00:02']) await sell(at(time));
  await open().uploadAll('cash');
  const before = bench.shop.sales.length;
  // Puts the device back to the moment of the backup: sales 2 to 4 are registered, but nothing
  // here says so any more.
  await store.run('DELETE FROM sales_upload WHERE sales_id > 1');
  await store.run('UPDATE sales SET is_sync = 0 WHERE id > 1');
  // Sale 5 is made before doubtWaiting runs and sale 6 after it. Neither was ever sent, so both
  // have to go up, even though the first of them may be doubted with the others.
  await sell(at('09:00:03'));
  await doubtWaiting();
  await sell(at('09:00:04'));
  bench.requests.length = 0;
  const sales = open();
  await sales.uploadAll('all');
  // Sales 2 to 4 are found at the back end and just marked; 5 and 6 are the two that are added.
  // The requests agree: two sales and two documents.
  expect([await rows(sales), bench.shop.sales.length]).toEqual([[], before + 2]);
  for (const path of ['offline/addOfflineSale', 'pos/sendSaleElectronicBilling']) {
    expect(paths().filter((asked) => asked === path)).toHaveLength(2);
  }
});

it('neither voids nor sends again what may still be on its way', async () => {
  await sell({}, 2);
  // Read after the sale, so the two units are already gone from it, and voiding has to bring it up
  // by 2.
  const before = (await shelf(ARROZ)).quantity;
  bench.trouble.push({ path: 'offline/addOfflineSale', answer: 'drop', times: 1 });
  const sales = open();
  const run = sales.uploadAll('all');
  await answer('Aceptar');
  await run;
  void sales.void((sales.list.rows ?? [])[0]);
  await answer('Anular');
  await vi.waitFor(() => expect(lastToast()).toContain('por confirmar'));
  await idle();
  // Somebody puts the device's clock back: no time has passed for that.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() - 3_600_000);
  await sales.uploadAll('all');
  clock.mockRestore();
  expect(await rows(sales)).toEqual([[1, 1, 0, 1]]);
  // Minutes later it can't arrive any more: it is voided, and the goods are back.
  const later = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 180_000);
  void sales.void((sales.list.rows ?? [])[0]);
  await answer('Anular');
  await vi.waitFor(async () => expect(await rows(sales)).toEqual([]));
  expect((await shelf(ARROZ)).quantity).toBe(Number(before) + 2);
  later.mockRestore();
});

it.each([
  ['is found by his identification', { identification: '1-0999-0999' }, 'found'],
  ['leaves his name', {}, null],
  ['is registered again when he owes', { payment_type_id: 2, current_credit_balance: 1150, payment: 0 }, 'new'],
] as const)('uploads the sale of a client whom the office has deleted: he %s', async (_what, values, expected) => {
  // The identification is no field of the sale, so it is taken apart from the values that go into
  // its head.
  const { identification, ...head } = { identification: '', ...values };
  const [{ id, name }] = await store.all<{ id: number; name: string }>(
    `SELECT c.id, c.name FROM client c JOIN client_company cc ON cc.client_id = c.id
     WHERE cc.company_id = 1 AND c.is_exempt = 0`,
  );
  await sell({ ...head, client_id: id, client_name: name });
  const { customers } = bench.shop;
  // The client disappears from the back end while the device still knows him.
  const deleted = customers.splice(
    customers.findIndex((client) => client.id === id),
    1,
  )[0];
  // Somebody typed him in anew.
  if (identification) {
    // The device gets the new number, and the back end a client with the same digits, spaces for
    // dashes, and another id. The sale has to find this one.
    await store.run('UPDATE client SET identification = ? WHERE id = ?', [identification, id]);
    customers.push({ ...deleted, id: 999_998, identification: identification.replaceAll('-', ' ') });
  }
  const sales = open();
  await sales.uploadAll('all');
  const registered = bench.shop.sales.at(-1);
  expect([await rows(sales), registered?.client_name]).toEqual([[], name]);
  const buyer = customers.find((client) => client.id === registered?.client_id);
  // Without a match a cash sale is registered with client_id null and keeps just the name.
  // Otherwise the buyer must exist and have the same name.
  expect(expected ? buyer?.name : registered?.client_id).toBe(expected && name);
  if (expected === 'found') expect(buyer?.id).toBe(999_998);
  customers.push(deleted);
});

it('brings a new customer up before the sale that names him', async () => {
  const client_id = await newClient('106660666');
  await sell({ client_id, client_name: 'Nueva' });
  await open().uploadAll('all');
  const registered = bench.shop.sales.at(-1);
  // Looked up by the id in the registered sale, as the back end's own list knows him, and not by
  // the number he has on the device.
  expect(bench.shop.customers.find(({ id }) => id === registered?.client_id)?.identification).toBe('106660666');
});

it('lists by state, fifty at a time', async () => {
  for (let number = 0; number < 52; number++) await sell();
  // Of the 52 sales one is now synchronized and one voided, so 50 are left for the list without
  // extra filters: exactly one page.
  await store.run('UPDATE sales SET is_sync = 1 WHERE id = 1');
  await store.run('UPDATE sales SET is_active = 0 WHERE id = 2');
  const sales = open();
  const shown = async (filter: Partial<SalesOffline['list']['filter']>) => {
    await sales.list.choose({ option: 0, show_sync: false, show_deleted: false, ...filter });
    return [sales.list.rows?.length, sales.list.more];
  };
  // A full page says that there may be more. The next one comes back empty, so the count stays at
  // 50 and `more` turns false.
  expect(await shown({})).toEqual([50, true]);
  await sales.list.next();
  expect([sales.list.rows?.length, sales.list.more]).toEqual([50, false]);
  // With both kinds shown there are 52, so the first page is full again. Options 3 and 4 each give
  // a single row, although both switches are off.
  expect(await shown({ show_sync: true, show_deleted: true })).toEqual([50, true]);
  expect(await shown({ option: 3 })).toEqual([1, false]);
  expect(await shown({ option: 4, show_deleted: false })).toEqual([1, false]);
});

it.each([
  ['', 1],
  [', with fewer goods', 2],
])(
  'voids a sale that was tried with a connection before%s, and leaves that try to the next payment',
  async (_how, quantity) => {
    const openTries = () => openSales(1).length;
    await tryToPay(['drop']);
    await sell({}, quantity);
    // The sale on the device has taken the try for itself, so none is open for the next payment.
    expect(openTries()).toBe(0);
    const sales = open();
    await sales.list.start();
    bench.trouble.push({ path: '', answer: 'drop' });
    void sales.void((sales.list.rows ?? [])[0]);
    await answer('Anular');
    await vi.waitFor(async () => expect(await rows(sales)).toEqual([]));
    // Voiding hands the try back. If it did reach the back end, the next payment can still find
    // it.
    expect(openTries()).toBe(1);
  },
);
