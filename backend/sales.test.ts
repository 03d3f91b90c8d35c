/*
 * Plays the sales routes through the app's own api functions against one bench, then compares
 * their answers with each other and with the records in bench.shop. The product list is read once
 * after signing in, and the tests build their requests from it with lineOf and saleOf. As the shop
 * already holds sales when it starts, several tests read the figures before and after and check
 * the difference. Where a state can't be reached through a request here, such as a voided sale, a
 * test writes it straight into the shop.
 */
import { beforeAll, expect, it, vi } from 'vitest';
import { getCloseCash } from '../src/api/cash';
import { getCollectionList } from '../src/api/collection';
import { updateCurrency } from '../src/api/currency';
import { getCustomers } from '../src/api/customer';
import { getCharts } from '../src/api/home';
import { addOfflineClients, type ClientUpload } from '../src/api/offline';
import type { Product, SaleLine, Value } from '../src/api/pos';
import { indexPos, sendSaleElectronicBilling, updatePos } from '../src/api/pos';
import { getProductsPos } from '../src/api/product';
import { addSale, addSaleCredit, SALE_KEYS, type SalePayment, type SaleRequest } from '../src/api/registerSale';
import { getAccountToCollectReport, getProductMovementReport, salesReport } from '../src/api/report';
import { getInvoicePdf, getSale, getSalePrint } from '../src/api/saleDocument';
import { getSales } from '../src/api/salesHistory';
import { getDate } from '../src/core/dates';
import { setupOf } from './billingSetup';
import { lineOf } from './lines';
import { followUpOf } from './saleRecord';
import { saleOf } from './seeds/business';
import { testBackend } from './testing';

const bench = testBackend();
/**
 * addSale answers a refused sale with a bare 0, so the spy on the console is the one place where a
 * test can read the reason. It also keeps these messages out of the test output.
 */
const refusals = vi.spyOn(console, 'log').mockImplementation(() => {});
let products: Product[];

// The sign-in has to come first: the sales routes are registered under signedIn.
beforeAll(async () => {
  await bench.signIn();
  products = (await indexPos(1, 1)).products ?? [];
});

/**
 * Takes the first product whose name starts with the text. The cast hides a miss, so a name that
 * isn't in the list shows up as undefined in whatever uses it next.
 */
const find = (name: string) => products.find((product) => product.name.startsWith(name)) as Product;
/**
 * The changes are laid over a request whose sums are already worked out, and nothing is calculated
 * again. That is how a test can spoil a single key.
 */
const sale = (lines: SaleLine[], changes?: Partial<SaleRequest>) => saleOf(bench.shop, 1, lines, changes);
/** A payment on a credit sale. */
const inCash = (sale_id: number, owed: Value, amount: number, changes: Partial<SalePayment> = {}): SalePayment => ({
  sale_id,
  last_balance: owed,
  new_balance: Number(owed) - amount,
  payment: amount,
  payment_type: 1,
  cash_id: 1,
  observations: '',
  date: getDate(),
  is_paid_with_cash: 1,
  paid_with_cash: String(amount),
  is_paid_with_credit_card: 0,
  paid_with_credit_card: 0,
  credit_card: '',
  payed_with_transaction: 0,
  paid_with_transaction: 0,
  transaction_reference: '',
  payed_with_check: 0,
  paid_with_check: 0,
  check_reference: '',
  currency_id: 29,
  currency_exchange: 1,
  ...changes,
});
/**
 * Asks the product search anew instead of looking into products, which still holds the quantities
 * from the start. The answer is a pair, whole units first and loose fractions second, or undefined
 * when the code finds nothing.
 */
const stockOf = async ({ code }: Product) =>
  (
    await getProductsPos({
      company_type_id: 0,
      search: code,
      company_id: 1,
      page: 0,
      items: 50,
      allow_negative_products: 0,
      allow_bill_product_other_company: 0,
    })
  ).products?.map((product) => [product.quantity, product.current_fragment_quantity])[0];

it('takes a sale off the shelf and puts it among the figures', async () => {
  const rice = find('Arroz');
  const eggs = find('Huevos');
  const [units] = (await stockOf(rice)) as number[];
  const [boxes, loose] = (await stockOf(eggs)) as number[];
  const figures = () => getCharts(1, 0, getDate(), getDate(), 0);
  const before = await figures();

  // With boxes of 30, selling loose + 1 fractions leaves loose + 30 - (loose + 1) = 29, however
  // many lay loose before. The expected 29 therefore needs no fixed stock.
  const body = sale([lineOf(rice, 2, 1), { ...lineOf(eggs, loose + 1, 2), frag: 1 }]);
  expect(await addSale(body)).toBeGreaterThan(0);

  // Rice is sold by the unit: two fewer whole ones, and no fraction comes loose.
  expect(await stockOf(rice)).toEqual([units - 2, 0]);
  // One fraction more than lay loose: a box is opened.
  expect(await stockOf(eggs)).toEqual([boxes - 1, 29]);
  // Sales of today may already be in the figures, so only the growth can be compared with the
  // total of this sale.
  const after = await figures();
  expect(Number(after.total_cash_sales.cash) - Number(before.total_cash_sales.cash)).toBeCloseTo(Number(body.total));
});

// Each row spoils an otherwise valid sale of one bag of rice and names the reason that checkSale
// must give. The payment that is too small changes two keys, so that its parts still agree with
// each other and only the cover is lacking.
it.each<[string, Partial<SaleRequest>, reason: string]>([
  ['a total that is not the sum', { total: 1 }, 'total is not the sum of its parts'],
  ['taxes that do not follow from the lines', { total_tax: 0 }, 'total_tax does not follow from the lines'],
  ['a payment that does not cover the total', { paid_with_cash: '5', payment: 5 }, 'the payment is too small'],
  ['an amount that is no number', { paid_with_cash: '12a' }, 'paid_with_cash is no amount'],
  ['a credit sale without a customer', { payment_type: 2 }, 'a credit sale has no customer'],
  ['a register that is not open', { cash_id: 9 }, 'the register is not open'],
  ['a missing key', { receptor_sign: undefined }, 'receptor_sign is missing'],
  ['lines that are no text', { product_list: [] as never }, 'product_list is no text'],
  ['no lines', { product_list: '[]' }, 'nothing was sold'],
])('refuses %s', async (_case, changes, reason) => {
  // Counted before the request, because a refusal must also leave no sale behind.
  const sold = bench.shop.sales.length;
  expect(await addSale(sale([lineOf(find('Arroz'), 1, 1)], changes))).toBe(0);
  expect(refusals).toHaveBeenLastCalledWith(`sales/addSale refused: ${reason}`);
  expect(bench.shop.sales).toHaveLength(sold);
});

it('sends all keys of a sale in their order, however the record was built', async () => {
  const body = sale([lineOf(find('Arroz'), 1, 1)]);
  // Turning the entries round gives the same values in the opposite order, the hardest case for a
  // sender that must restore the order.
  await addSale(Object.fromEntries(Object.entries(body).reverse()) as unknown as SaleRequest);
  const sent = bench.requests.at(-1)?.body as object;
  // Comparing the key names as an array checks their order. The next comparison ignores order and
  // checks the values.
  expect(Object.keys(sent)).toEqual(SALE_KEYS);
  expect(sent).toEqual(body);
});

it('keeps what a customer owes and lowers it with each payment', async () => {
  const [, customer] = await getCustomers('', 1, 0);
  // Built only to learn the total; the request that is sent comes from the same line and so has
  // the same sum.
  const { total } = sale([lineOf(find('Arroz'), 3, 1)]);
  // Nothing is paid at once, so the balance starts at the whole total.
  const id = (await addSale(
    sale([lineOf(find('Arroz'), 3, 1)], {
      payment_type: 2,
      client_id: customer.id,
      client_name: customer.name,
      client_email: '',
      is_paid_with_cash: 0,
      paid_with_cash: 0,
      payment: 0,
    }),
  )) as number;
  const payment = inCash(id, total, 1000);
  // The answer is the id of the payment, not of the sale, and the receipt below is asked for with
  // it.
  const paid = (await addSaleCredit(payment)) as number;
  expect(paid).toBeGreaterThan(0);
  // Payments are put at the front of their list, so position 0 is the one just made.
  expect((await getSale(id)).sale.balance_list[0]).toMatchObject({ payment: 1000, new_balance: Number(total) - 1000 });
  // Pay type 2 makes the backend read the id as that of a payment; the receipt then shows the 1000
  // paid instead of the total of the sale.
  expect(await getSalePrint(paid, 2)).toMatchObject({ sale_id: paid, sale_pay_type: 2, sale_total: 1000 });
  // The same balance can't be paid twice.
  expect(await addSaleCredit(payment)).toBe(0);
});

it('answers receipt, page, file and history of a sale', async () => {
  const id = (await addSale(sale([lineOf(find('Arroz'), 2, 1), lineOf(find('Cloro'), 1, 2)]))) as number;
  // A sale is registered with an empty number and key; this call fills them in, so it must precede
  // the receipt.
  await sendSaleElectronicBilling(id, 4, 1);
  const record = await getSalePrint(id, 1, 0);
  // The 47 digits after 506 are 6 for the day, 12 for the issuer, 20 for the number, 1 fixed digit
  // and 8 for the sale's id.
  expect(record.sale_key_number_hacienda).toMatch(/^506\d{47}$/);
  const lines = record.sale_product_list.reduce((sum, { total }) => sum + Number(total), 0);
  expect(lines).toBeCloseTo(Number(record.sale_subtotal));
  expect((await getSale(id)).sale.product_list).toHaveLength(2);
  // The file arrives as base64. The s flag lets the dot run across line breaks, so the pattern
  // spans from the header to the end mark.
  expect(atob((await getInvoicePdf(id, 1)).pdf)).toMatch(/^%PDF-1\.4.*%%EOF$/s);
  // The history lists the latest sale first, so the first row must be the one registered above.
  const [latest] = (
    await getSales({
      company_id: 1,
      search: '',
      start_date: getDate(),
      end_date: getDate(),
      currency_id: 29,
      state: 'all',
      page: 0,
    })
  ).sales;
  expect(latest).toMatchObject({ sale_id: id, sale_total: record.sale_total });
});

it('takes a billed document off its list, and bills it once', async () => {
  const orders = async () => (await updatePos(2, '', 1, 0)).orders ?? [];
  const [order] = await orders();
  // The lines come from the stored document itself, so the bill matches what is waiting.
  const { lines } = bench.shop.documents.find(({ id }) => id === order.id) ?? { lines: [] };
  // These two keys tie the sale to its order; without them it would be an ordinary sale and the
  // order would stay open.
  const body = sale(lines, { sale_from_id: 2, sale_from_order_id: order.id });
  expect(await addSale(body)).toBeGreaterThan(0);
  expect((await orders()).map(({ id }) => id)).not.toContain(order.id);
  // Another register had it open too.
  expect(await addSale(body)).toBe(0);
});

it('sums the same day in the sales report, the figures and the product movement, whatever came after the sales', async () => {
  // With the history emptied, the sums below consist of these three sales alone.
  bench.shop.sales = [];
  const rice = find('Arroz');
  for (const quantity of [1, 2, 4]) await addSale(sale([lineOf(rice, quantity, 1)]));
  // Sales are stored in the order they were registered: one, two and four units of rice.
  const [first, voided, returned] = bench.shop.sales;
  // The first one was in dollars, whose rate has changed since.
  Object.assign(first, {
    currency_id: 2,
    currency_exchange: 0.002,
    rate: 0.002,
    total: 2,
    paid_with_cash: 2,
    amount_change: 0,
  });
  followUpOf(voided).voided = voided.date;
  // Three of the four units of the first line came back, so the customer kept one. No refund of
  // money is noted, so the sale still counts with its whole total below.
  followUpOf(returned).returned = [3];

  const asked = { company_id: 1, search: '', start_date: getDate(), end_date: getDate(), state: 'all', page: 0 };
  const { sales } = await salesReport({ ...asked, currency_id: 0 });
  const reported = sales.reduce((sum, row) => sum + Number(row.sale_total) * Number(row.currency_exchange), 0);
  // Two dollars at 0.002 dollars per colón are 2 / 0.002 = 1000 colones. The voided sale adds
  // nothing.
  expect(reported).toBeCloseTo(1000 + Number(returned.total));
  const { total_cash_sales, sold_products } = await getCharts(1, 0, getDate(), getDate(), 0);
  expect(Number(total_cash_sales.cash)).toBeCloseTo(reported);
  const [moved] = await getProductMovementReport({ ...asked, search: rice.code, items: 30 });
  // One unit from the first sale, none from the voided one and 4 - 3 = 1 from the last make 2.
  expect([Number(moved.quantity_boxes), sold_products]).toEqual([2, [{ name: rice.name, total: 2 }]]);
});

it('counts a bill in dollars at the rate of the company when the bill itself names none', async () => {
  const today = { company_id: 1, search: '', start_date: getDate(), end_date: getDate(), currency_id: 0, page: 0 };
  // Gathers five sums from four different answers, so that one bill can be followed through all of
  // them. Their order must match the expected list at the end.
  const figures = async () => {
    const charts = await getCharts(1, 0, getDate(), getDate(), 0);
    const { balance } = await getAccountToCollectReport({ ...today, date: getDate(), seller_id: 0, customer_id: 0 });
    const { data } = await getCloseCash(1);
    const { sales } = await salesReport({ ...today, state: 'all' });
    return [
      charts.total_credit_sales.cash,
      charts.total_credit_sales.pending,
      balance.total,
      data.pago_inicial_efectivo,
      sales.reduce((sum, row) => sum + Number(row.sale_total) * Number(row.currency_exchange), 0),
    ].map(Number);
  };
  const before = await figures();
  const { id: client_id, name: client_name } = bench.shop.customers[0];
  // A price of 100 without tax or discount keeps the expected figures round: 40 paid at once, 60
  // owed.
  const line = { ...lineOf(products[0], 1, 1), price: 100, apply_iva: 0 as const, discount_percent: 0 };
  const paid = { payment_type: 2 as const, paid_with_cash: 40, payment: 40, initial_payment: 40 };
  const bill = sale([line], {
    currency_id: 2,
    currency_exchange: 1,
    client_id,
    client_name,
    client_email: '',
    ...paid,
  });
  expect(await addSale(bill)).toBeGreaterThan(0);
  // The stored rate is dollars per colón; its reciprocal is what a dollar costs in colones.
  const rate = 1 / Number(bench.shop.currencies.find(({ id }) => id === 2)?.exchange_rate);
  // Dividing the growth by the rate brings colones back to dollars. Rounding takes away the cents
  // lost on the way.
  expect((await figures()).map((sum, position) => Math.round((sum - before[position]) / rate))).toEqual([
    40, 60, 100, 40, 100,
  ]);
});

it('a changed exchange rate and other activities count wherever something is paid', async () => {
  const { id: client_id, name: client_name } = bench.shop.customers[0];
  const line = { ...lineOf(products[0], 1, 1), price: 10, apply_iva: 0 as const, discount_percent: 0 };
  const owed = { payment_type: 2 as const, is_paid_with_cash: 0 as const, paid_with_cash: 0, payment: 0 };
  const dollars = { currency_id: 2, currency_exchange: 1, client_id, client_name, client_email: '' };
  const id = Number(await addSale(sale([line], { ...dollars, ...owed })));

  await updateCurrency(1, 2, '520');
  // Changes the stored setup in place, so the answers asked for below already carry the new
  // activity.
  Object.assign(setupOf(bench.shop, 1) ?? {}, { economic_activities_selected: [{ id: 30, name: 'Bares' }] });
  const filter = { company_id: 1, search: '', currency_id: 0 };
  // Three screens where something is paid or looked up, each answering with its own copy of the
  // activities and currencies to compare.
  const answers = [
    await indexPos(1, 1),
    await getSales({ ...filter, start_date: getDate(), end_date: getDate(), state: 'all', page: 0 }),
    await getCollectionList({ ...filter, option: 0, seller_id: 0, date: getDate() }),
  ];
  for (const { economic_activity, currencies } of answers) {
    const rate = currencies?.find((currency) => currency.id === 2)?.exchange_rate;
    expect([economic_activity, Number(rate)]).toEqual([[{ id: 30, name: 'Bares' }], expect.closeTo(1 / 520, 9)]);
  }

  // A dollar that pays an old debt is worth what it is today.
  const brought = async () => Number((await getCloseCash(1)).data.total_abono_cash);
  const before = await brought();
  // Ten dollars at 1/520 dollars per colón are 10 / (1 / 520) = 5200 colones, the growth expected
  // below.
  const payment = inCash(id, 10, 10, { currency_id: 2, currency_exchange: 1 / 520 });
  expect(await addSaleCredit(payment)).toBeGreaterThan(0);
  expect((await brought()) - before).toBeCloseTo(5200, 2);
});

it('takes the first sale and the first offline customer of a new company', async () => {
  // Only the shop is emptied; the products read at the start still serve find. The line gets id 0,
  // so it points to no product of the catalogue.
  Object.assign(bench.shop, { products: [], customers: [] });
  expect(await addSale(sale([{ ...lineOf(find('Arroz'), 1, 1), id: 0 }]))).toBeGreaterThan(0);
  await addOfflineClients([{ name: 'Elena Mora', company_id: 1 } as ClientUpload]);
  expect(await getCustomers('', 1, 0)).toMatchObject([{ id: 1, name: 'Elena Mora' }]);
});
