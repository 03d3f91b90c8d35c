/*
 * Exercises the sales history against a test backend whose shop data can be changed directly and
 * whose answers can be made to fail. A test typically opens a history, queues trouble for a path,
 * acts as a user would, and then checks the rows, the toasts, the requests sent or the shop's own
 * records. The cases centre on doubt: answers that get lost, lists that are out of date and
 * searches that overlap. Many steps start without being awaited because a dialog must be answered
 * before they can finish.
 */
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { saleFrom } from '../../backend/saleRecord';
import { saleOf } from '../../backend/seeds/business';
import { lastToast, press, testBackend } from '../../backend/testing';
import { decimal } from '../api/answers';
import { getCharts } from '../api/home';
import type { CompanySetting } from '../api/pos';
import type { SaleRow } from '../api/salesHistory';
import { Checkout } from '../checkout/Checkout';
import { getDate, getStartDate } from '../core/dates';
import { dialogs } from '../platform/dialogs';
import { ALL_CURRENCIES, SalesHistory } from './SalesHistory';

/**
 * One bench serves the whole suite and signs in once. Tests edit its shop in place, so a test that
 * adds bulk data has to remove it again.
 */
const bench = testBackend();
vi.spyOn(console, 'log').mockImplementation(() => {});
vi.spyOn(console, 'warn').mockImplementation(() => {});
beforeAll(() => bench.signIn('gerencia@tarvelo.cr'));

/**
 * Bodies of the requests made to one path, in the order they were recorded, so index 0 is the
 * first.
 */
const sent = (path: string) => bench.requests.filter((request) => request.path === path).map(({ body }) => body);
/**
 * Builds a history for the first company over the default dates and waits for its first page. The
 * option picks the filter the list starts with.
 */
const open = async (option = 0) => {
  const history = new SalesHistory({ company_index: 0, option, start_date: getStartDate(), end_date: getDate() });
  await history.list.start();
  return history;
};
/**
 * Reads the list afresh at each call, since a reload may replace the rows. Keep the result in a
 * variable only where the old rows are wanted.
 */
const rows = (history: SalesHistory): SaleRow[] => history.list.rows ?? [];

describe('the list', () => {
  it('pages by the filters behind its rows, whatever stands in the search panel', async () => {
    const history = await open();
    expect(sent('sales/index')).toEqual([expect.objectContaining({ state: 'all', page: 0 })]);
    // Filled in but not searched yet: the next page must still be asked for with the empty search
    // of the first one.
    history.searched.set({ option: 2, search: 'Sofía' });
    await history.list.next();
    expect(sent('sales/getSales')).toEqual([expect.objectContaining({ state: 'all', search: '', page: 1 })]);
    // Counting distinct ids shows that the second page brought other sales instead of repeating
    // the first.
    expect(new Set(rows(history).map(({ sale_id }) => sale_id)).size).toBe(100);
    void history.searched.search();
    await vi.waitFor(() => expect(history.label).toBe('Facturas de crédito'));
    expect(rows(history).every(({ client_name }) => client_name.startsWith('Sofía'))).toBe(true);
  });

  it('holds what is searched for before the first sales are there', async () => {
    const history = new SalesHistory({ company_index: 0, option: 0, start_date: getStartDate(), end_date: getDate() });
    // The first listing is held back by 50 ms and not awaited, so the search begins while it is
    // under way. The rows left at the end must belong to the search, not to the slower first
    // answer.
    bench.trouble.push({ path: 'sales/index', delay: 50, times: 1 });
    void history.list.start();
    history.searched.set({ search: 'Sofía' });
    await history.searched.search();
    expect(rows(history).length).toBeGreaterThan(0);
    expect(rows(history).every(({ client_name }) => client_name.startsWith('Sofía'))).toBe(true);
  });

  it('keeps rows, name and company together when another company does not come', async () => {
    const history = await open(3);
    expect(history.label).toBe('Facturas pendientes');
    // Kept to be compared by identity: after the failed switch the list must hold this very array,
    // not a reloaded copy with equal contents.
    const before = rows(history);
    bench.trouble.push({ path: 'sales/getSales', answer: 'drop', times: 1 });
    await history.selectCompany(1);
    expect([history.list.filter.company_index, rows(history) === before]).toEqual([0, true]);
    history.searched.set({ currency_id: 2 });
    void history.searched.search();
    await vi.waitFor(() => expect(history.list.filter.currency_id).toBe(2));
    // The same switch with no trouble queued, after a search that narrowed the currency. It shows
    // that the earlier failure leaves the history able to change company.
    await history.selectCompany(1);
    expect([history.list.filter.company_index, history.currencies.length]).toEqual([1, 3]);
  });

  it('a year of sales opens and pages as fast as a month', async () => {
    const { shop } = bench;
    const few = shop.sales.length;
    // Opens a fresh history and measures just the four further pages, leaving out the opening
    // itself. Node reports CPU time in microseconds, so 1,500,000 becomes 1500 ms.
    const pages = async () => {
      const history = await open();
      // What else the machine does takes none of this time.
      const begin = process.cpuUsage();
      for (let page = 0; page < 4; page++) await history.list.next();
      const { user, system } = process.cpuUsage(begin);
      return (user + system) / 1000;
    };
    // A warm-up whose result is dropped, so that first-run costs don't inflate the baseline and
    // hide a slowdown.
    await pages();
    const before = await pages();
    const samples = shop.sales.slice(0, 200);
    // Repeats up to 200 existing sales until there are 20,000: with 200 samples, number 200 wraps
    // round to sample 0. All are dated on the start date, so they fall inside the period that the
    // history asks for.
    const year = Array.from({ length: 20_000 }, (_, number) => {
      const sample = samples[number % samples.length];
      return saleFrom({ ...shop, sales: samples }, sample, sample.lines, `${getStartDate()} 08:00:00`, 1);
    });
    shop.sales.unshift(...year);
    const after = await pages();
    // The added sales were put at the front, so removing the surplus from the front restores the
    // shop. This comes before the assertion, so that a failed limit doesn't leave them behind for
    // later tests.
    shop.sales.splice(0, shop.sales.length - few);
    // Four pages: half a second is a wait that people notice.
    expect(after).toBeLessThan(before + 500);
  });
});

describe('a void', () => {
  // Today's cash sales as the charts report them, used to see whether a void takes the money back
  // out.
  const figures = async () => (await getCharts(1, 0, getDate(), getDate(), 0)).total_cash_sales.cash;
  // Puts a sale of two units straight into the shop, without going through a checkout. Its time,
  // the last second of today, brings it to the top of the list, which is why the tests take the
  // first row. The product is returned so that its stock can be compared later.
  const sell = () => {
    const { shop } = bench;
    const line = { ...shop.sales[0].lines[0], quantity: 2, count: 1 };
    const sale = saleFrom(shop, saleOf(shop, 1, [line]), [line], `${getDate()} 23:59:59`, 1);
    shop.sales.push(sale);
    return { sale, product: shop.products.find(({ id }) => id === line.id) };
  };

  it.each(['lost', 'garbled'] as const)('gives back goods and money once, though its answer is %s', async (answer) => {
    // Cash is read before the sale and stock after it. Once voided, cash must be back at this
    // figure and stock must be two higher.
    const cash = decimal(await figures());
    const { sale, product } = sell();
    const stock = decimal(product?.quantity);
    const history = await open();
    bench.trouble.push({ path: 'sales/deleteSale', answer, times: 1 });
    const [row] = rows(history);
    // The second time from a list that does not know of the first.
    for (const _try of [1, 2]) {
      // The void waits for its confirmation, so the button is pressed before the promise is
      // awaited. Awaiting it first would hang.
      const voided = history.void(row);
      press('Anular');
      await voided;
      await vi.waitFor(() => expect(history.list.loading).toBe(false));
      expect([lastToast(), rows(history)[0].sale_is_active]).toEqual(['¡Factura anulada correctamente!', 0]);
    }
    // Two units and not four: the second void of the same row reports success but must not return
    // the goods again.
    expect([decimal(product?.quantity) - stock, decimal(await figures())]).toEqual([2, cash]);
    expect(sent('sales/deleteSale')[0]).toMatchObject({ sale_id: sale.id, currency_id: 29, state: 'all', page: 0 });
  });

  it('is known of a sale that its list no longer holds', async () => {
    const { sale } = sell();
    // Turns the sale into one with a balance before the list is opened, so that the listing of
    // pending invoices includes it.
    Object.assign(sale, { payment_type: 2, balance: 500 });
    const history = await open(3);
    const [row] = rows(history);
    bench.trouble.push({ path: 'sales/deleteSale', answer: 'lost', times: 1 });
    // With the void's answer lost and the following list request dropped as well, the first try
    // can't learn the outcome and reports a connection error. The second try finds the sale
    // already void and says so.
    bench.trouble.push({ path: 'sales/getSales', answer: 'drop', times: 1 });
    const told: string[] = [];
    for (const _try of [1, 2]) {
      const voided = history.void(row);
      press('Anular');
      await voided;
      told.push(lastToast());
    }
    expect(told).toEqual(['¡Error de conexión! / Revisa tu conexión a internet', '¡Factura anulada correctamente!']);
  });

  it('leaves the sales of other currencies in the list', async () => {
    sell();
    // The sale just before the new one is moved to another currency. It should still be the second
    // row after the void, although the request for the void names the currency of the voided sale.
    const other = bench.shop.sales.at(-2);
    if (other) other.currency_id = 2;
    const history = await open();
    const voided = history.void(rows(history)[0]);
    press('Anular');
    await voided;
    await vi.waitFor(() => expect(history.list.loading).toBe(false));
    expect(
      rows(history)
        .slice(0, 2)
        .map(({ currency_id }) => currency_id),
    ).toEqual([29, 2]);
  });
});

it('an e-mail whose answer got lost may be on its way', async () => {
  const history = await open();
  const told: string[] = [];
  // In both cases the outcome is unknown to the app, so the toast must claim neither success nor
  // failure.
  for (const answer of ['lost', 'garbled'] as const) {
    bench.trouble.push({ path: 'sales/sendSaleEmail', answer, times: 1 });
    history.mail(rows(history)[0]);
    await history.send('ana@tarvelo.cr');
    told.push(dialogs.toasts[0].text);
  }
  expect(told).toEqual(Array(2).fill('No se sabe si el correo se envió'));
});

describe('a payment', () => {
  let owed: SaleRow;
  let history: SalesHistory;
  // Each test gets a new list of pending invoices and takes its first row as the one to pay.
  beforeEach(async () => {
    history = await open(3);
    [owed] = rows(history);
  });

  it('begins at what is owed now, not at what the list shows', async () => {
    const sale = bench.shop.sales.find(({ id }) => id === owed.sale_id);
    if (!sale) throw new Error('no sale');
    // Lowers the balance in the shop after the list was loaded, so the row is now 100 too high. If
    // it showed 500, the checkout must ask for 400.
    sale.balance -= 100;
    history.pay(owed);
    await vi.waitFor(() => expect(history.payment.checkout).not.toBeNull());
    const { checkout: request } = history.payment;
    if (!request) return;
    const checkout = new Checkout(request);
    expect([checkout.due.total, checkout.due.currency.symbol]).toEqual([sale.balance, '₡']);
    checkout.tenders.type('cash', String(sale.balance));
    const paid = checkout.pay();
    // Retried until the button can be pressed, because the final dialog appears some time after
    // the payment starts.
    await vi.waitFor(() => press('Finalizar'));
    await paid;
    expect([sale.balance, history.payment.checkout]).toEqual([0, null]);
    // The list catches up on its own after the payment, so this waits until the settled sale is
    // gone. The variable owed still holds the old row, which the next step uses to try paying
    // again.
    await vi.waitFor(() => expect(rows(history).map(({ sale_id }) => sale_id)).not.toContain(sale.id));
    // Another list that still offers it finds nothing to pay.
    history.pay(owed);
    await vi.waitFor(() => expect(lastToast()).toBe('¡Esta factura ya no tiene saldo pendiente!'));
  });

  it('is not taken in a currency that nobody knows the rate of', async () => {
    const [company] = bench.shop.companies;
    // The only currency on offer is the entry that stands for all of them, so the sale's own
    // currency can't be found. The payment must stop with a message and open no checkout.
    const data = { setting: {} as CompanySetting, economic_activity: [], currencies: [ALL_CURRENCIES] };
    await history.payment.start(owed, company, data, null);
    expect([lastToast(), history.payment.checkout]).toEqual([
      '¡La moneda ₡ no está activa! / Actívela en "Administración Monedas" para aplicar el abono',
      null,
    ]);
  });
});
