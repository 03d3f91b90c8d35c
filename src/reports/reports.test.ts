/*
 * Drives the report models without their screens against a test back end, and compares what they
 * show with sums taken from its data or from the sales history. All tests share one bench, whose
 * sales are partly turned into dollars beforehand so that each sum has two currencies to keep
 * apart. Failures are queued in `bench.trouble`, and `sent` shows which requests really went out.
 * Where a model's method returns no promise, `idle` is awaited before the result is checked.
 */
import { beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { idle, lastToast, testBackend } from '../../backend/testing';
import { decimal, whole } from '../api/answers';
import type { ProductMovementRow } from '../api/report';
import { getSales, type SaleRow } from '../api/salesHistory';
import { AccountsToCollect } from './AccountsToCollect';
import { ClientService } from './ClientService';
import { ProductMovement } from './ProductMovement';
import { KINDS, SalesReport } from './SalesReport';

const bench = testBackend(7);
/**
 * Bodies of the requests to one path, in the order they were sent, so a test can check their
 * number as well as their content.
 */
const sent = (path: string) =>
  bench.requests.filter((request) => request.path === path).map(({ body }) => body as Record<string, unknown>);

/**
 * The rate leads from colones to dollars, so converting back means dividing by it: 10 dollars are
 * 5100 colones. As text it has twelve decimals, 0.001960784314, hence sums converted with it are
 * compared with some tolerance.
 */
const DOLLARS = { currency_id: 2, currency_exchange: (1 / 510).toFixed(12), rate: 1 / 510 };

// Must run once only: a second pass would divide the same amounts by 510 again.
beforeAll(() => {
  // Every ninth sale was made in dollars.
  for (const sale of bench.shop.sales.filter((_sale, position) => position % 9 === 0)) {
    for (const key of ['total', 'total_service_tax', 'balance'] as const) {
      // Rounded to cents as a real amount would be: 1000 colones become 1.96 dollars.
      sale[key] = (Math.round((decimal(sale[key]) / 510) * 100) / 100) as never;
    }
    Object.assign(sale, DOLLARS);
  }
});

beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

describe('the sales report', () => {
  /** All that the history lists for the same question, page by page. */
  async function history(report: SalesReport['report']): Promise<SaleRow[]> {
    // Starts from the filter of the rows shown, not from the draft, and turns company position and
    // kind into id and state as the report itself does.
    const { company_index, option, ...filter } = report.list.filter;
    const rows: SaleRow[] = [];
    // Goes on while all pages so far were full. After 50 rows, page 1 is asked for; if it brings
    // 20, 2 * 50 isn't 70 and the loop ends. Exactly 50 rows cost one more, empty page. The 50 has
    // to match the page size of the history.
    for (let page = 0; page * 50 === rows.length; page++) {
      const company_id = bench.shop.companies[company_index].id;
      rows.push(...(await getSales({ ...filter, company_id, state: KINDS[option].state, page })).sales);
    }
    return rows;
  }

  it.each([
    ['everything', {}],
    ['credit sales', { option: 2 }],
    ['dollars', { currency_id: 2 }],
    ['a customer', { search: 'sa', option: 1 }],
  ])('adds up to what the history lists: %s', async (_name, question) => {
    const sales = new SalesReport();
    const { report } = sales;
    // The first load brings the companies, which the later search needs to turn a position into an
    // id.
    await report.list.start();
    report.set(question);
    await report.search();
    // The totals cover loaded pages only, so all of them have to be there before the comparison.
    while (report.list.more) await report.list.next();
    const rows = await history(report);
    // Two empty lists would agree on everything below and prove nothing.
    expect(rows.length).toBeGreaterThan(0);
    expect(report.list.rows?.map(({ sale_id }) => sale_id)).toEqual(rows.map(({ sale_id }) => sale_id));
    const inCurrency = (id: number) =>
      rows
        .filter(({ currency_id }) => whole(currency_id) === id)
        .reduce((sum, { sale_total }) => sum + decimal(sale_total), 0);
    const [colones, dollars] = [inCurrency(29), inCurrency(2)];
    // Both currencies are expected for each question, in the order of the back end. When only
    // dollars are asked for, colones must still be listed, with 0.00.
    expect(sales.totals.map(({ amount }) => amount.toFixed(2))).toEqual([colones.toFixed(2), dollars.toFixed(2)]);
    // One digit of precision allows a difference of less than 0.05, which absorbs the rounded
    // exchange rate.
    expect(sales.total).toBeCloseTo(colones + dollars * 510, 1);
    expect(sales.base).toBe('₡');
  });

  it('begins again when the first answer never came, and shows what was asked for meanwhile', async () => {
    // With the first answer dropped, the list of companies stays empty. The next search therefore
    // has to fetch it again before it can ask for the credit sales.
    bench.trouble.push({ path: 'report/salesReportIndex', answer: 'drop', times: 1 });
    const sales = new SalesReport();
    await sales.report.list.start();
    sales.report.set({ option: 2 });
    await sales.report.search();
    // Exactly one request is expected: the index answer holds every kind of sale, so it can't
    // stand in for the credit sales.
    expect(sent('report/salesReport')).toMatchObject([{ company_id: 1, state: 'credit', page: 0 }]);
    expect([sales.companies.length, sales.report.list.filter.option]).toEqual([2, 2]);
  });

  it('shows the totals of the company in sight, also when another one does not answer', async () => {
    const sales = new SalesReport();
    await sales.report.list.start();
    sales.report.set({ currency_id: 2 });
    await sales.report.search();
    // Copies the number while the first company is in sight, to compare it after the failed
    // change.
    const { total } = sales;
    bench.trouble.push({ path: 'report/salesReport', answer: 'error', times: 1 });
    // Choosing a company also resets the currency to 0, so the failure has to undo both, in the
    // list's filter and in the draft.
    sales.selectCompany(1);
    await idle();
    const { list, draft } = sales.report;
    expect([sales.total, list.filter.company_index, list.filter.currency_id, draft.currency_id]).toEqual([
      total,
      0,
      2,
      2,
    ]);
    // The error was queued for one request only, so the same choice now goes through, and with the
    // currency reset.
    sales.selectCompany(1);
    await idle();
    expect(sent('report/salesReport').at(-1)).toMatchObject({ company_id: 2, currency_id: 0 });
  });
});

describe('product movement', () => {
  async function open() {
    const movement = new ProductMovement();
    await movement.report.list.start();
    return movement;
  }

  const codeOf = ({ report }: ProductMovement) => report.list.rows?.[0].cabys_code;

  it('keeps a new CABYS code, and takes it back when it could not be kept', async () => {
    const movement = await open();
    const [product] = movement.report.list.rows as ProductMovementRow[];
    movement.validateCabys(product);
    // A return without a code stands for no choice and must leave the row as it was.
    movement.returned({ cabys: null });
    expect(codeOf(movement)).toBe(product.cabys_code);
    bench.trouble.push({ path: 'cabys/addCabysCode', answer: 'error', times: 1 });
    movement.returned({ cabys: { code: '8314100000000' } });
    // Checked before anything is awaited: the new code shows at once, and only the failed answer
    // takes it back.
    expect(codeOf(movement)).toBe('8314100000000');
    await idle();
    expect([codeOf(movement), lastToast()]).toEqual([
      product.cabys_code,
      '¡Ha sucedido un error inesperado! / Intente nuevamente',
    ]);
  });

  it('counts what was sold, page by page, and asks for a failed page again', async () => {
    const movement = await open();
    const { list } = movement.report;
    bench.trouble.push({ path: 'report/getProductMovementReport', answer: 'drop', times: 1 });
    await list.next();
    await list.next();
    // The dropped page doesn't count as loaded, so the second `next` asks for page 1 again instead
    // of skipping to page 2.
    expect(sent('report/getProductMovementReport').map(({ page }) => page)).toEqual([0, 1, 1]);
    const [first] = list.rows as ProductMovementRow[];
    // Recomputes the quantity from the sale lines of the first product, in company 1 only, since
    // that is the company the report opens with.
    const sold = bench.shop.sales
      .filter(({ company_id }) => company_id === 1)
      .flatMap(({ lines }) => lines.filter(({ id }) => id === first.id));
    expect(first.quantity_boxes).toBe(sold.reduce((sum, { quantity }) => sum + decimal(quantity), 0));
    expect([list.rows?.length, movement.showsCabys]).toEqual([60, true]);
  });
});

it('forgets the seller and the currency of another company, not the customer', async () => {
  const accounts = new AccountsToCollect();
  await accounts.report.list.start();
  const customer = { id: bench.shop.customers[4].id, name: 'Ana' };
  accounts.report.set({ seller_id: 3, currency_id: 2 });
  accounts.setClient(customer);
  await accounts.report.search();
  accounts.selectCompany(1);
  await idle();
  // The request of the start is cut off. The array must match in length too, so the search and the
  // change of company may each send just one.
  expect(sent('report/getAccountsReceivableIndex').slice(1)).toMatchObject([
    { company_id: 1, seller_id: 3, currency_id: 2, customer_id: customer.id, page: 0, items: 50 },
    { company_id: 2, seller_id: 0, currency_id: 0, customer_id: customer.id },
  ]);
});

it('adds up the service charge of every waiter in each currency, and converted', async () => {
  const service = new ClientService();
  await service.report.list.start();
  // Some of these charges were turned into dollars in `beforeAll`, which is what gives the second
  // currency something to add up.
  const charges = bench.shop.sales.filter(({ company_id }) => company_id === 1);
  const inCurrency = (id: number) =>
    charges
      .filter(({ currency_id }) => currency_id === id)
      .reduce((sum, { total_service_tax }) => sum + decimal(total_service_tax), 0);
  expect(service.totals.map(({ amount }) => amount.toFixed(2))).toEqual([29, 2].map((id) => inCurrency(id).toFixed(2)));
  expect(service.total).toBeCloseTo(inCurrency(29) + inCurrency(2) * 510, 1);
  service.report.set({ user_id: 2 });
  await service.report.search();
  expect(service.report.list.rows?.map(({ user_name }) => user_name)).toEqual(['Luis Vargas Solís']);
});

it('keeps two waiters of one name apart', async () => {
  // The new name stays in the shared shop, so a test that looks for a waiter by name has to run
  // before this one.
  for (const user of bench.shop.users) user.name = 'Ana Mora';
  const { report } = new ClientService();
  await report.list.start();
  const rows = report.list.rows ?? [];
  // With a single row the ids would be unique whatever the model did.
  expect(rows.length).toBeGreaterThan(1);
  expect(new Set(rows.map(({ id }) => id)).size).toBe(rows.length);
});
