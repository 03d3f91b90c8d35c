/*
 * Runs the agenda of collections and a customer's account against a test backend, and checks both
 * what they show and what they send. The tests change the records of the shop directly and then
 * look at the rows, or at the last request sent to a path. All of them use one bench and one
 * sign-in, so several put back what they changed. Trouble is queued just before the request it
 * shall hit, and is meant for one time only.
 */
import { beforeAll, expect, it, vi } from 'vitest';
import { saleRow } from '../../backend/receipts';
import type { Sale } from '../../backend/records';
import { routes } from '../../backend/routes';
import { idle, lastToast, testBackend } from '../../backend/testing';
import type { CollectionList } from '../api/collection';
import { addDays, addMonths } from '../core/calendar';
import { getDate } from '../core/dates';
import { preferences } from '../platform/preferences';
import { Agenda } from './Agenda';
import { CustomerAccount } from './CustomerAccount';

const bench = testBackend();
vi.spyOn(console, 'warn').mockImplementation(() => {});
beforeAll(() => bench.signIn());

/**
 * The body of the latest request to that path, or undefined when there was none, so it must be
 * read before another one goes there.
 */
const sent = (path: string) => bench.requests.findLast((request) => request.path === path)?.body;

/**
 * The row at which the list is to stand; undefined while there are no rows.
 */
const beginsAt = ({ searched, start }: Agenda) => searched.list.rows?.[start.row];

/**
 * The sale only serves to find a customer who owes something. The one returned as shown is the
 * first of his account and may be another.
 */
async function openAccount() {
  const sale = bench.shop.sales.findLast(({ balance, company_id }) => balance > 0 && company_id === 1);
  if (!sale?.client_id) throw new Error('nobody owes anything');
  const credits = new CustomerAccount(sale.client_id, bench.shop.companies[0]);
  const account = await credits.account.start();
  if (!account) throw new Error('no account');
  return { credits, account, shown: account.sales[0] };
}

it('a day shows its own sales, never the answer for another one', async () => {
  const agenda = new Agenda();
  const { searched } = agenda;
  await searched.list.start();
  const { date } = searched.draft;
  const [next, after] = [addDays(date, 1), addDays(date, 2)];
  // The slow answer for the next day is still on its way when the day after is chosen, and would
  // arrive late.
  bench.trouble.push({ path: 'collection/', delay: 60, times: 1 });
  agenda.selectDay(next);
  // Waits until the first request has really left; otherwise the second choice might come before
  // it and nothing would be outrun.
  await vi.waitFor(() => expect(sent('collection/getCollectionList')).toMatchObject({ date: next }));
  agenda.selectDay(after);
  await idle();
  expect([searched.list.filter.date, agenda.start.day, beginsAt(agenda)?.day]).toEqual([after, after, after]);
  expect(sent('collection/getCollectionList')).toMatchObject({ date: after, option: 0, seller_id: 0, currency_id: 0 });
  searched.set({ option: 2 });
  await searched.search();
  expect(sent('collection/getCollectionList')).toMatchObject({ option: 2 });
  // Back from a customer's account: where nothing was filtered the rows stay while they are read anew.
  for (const filtered of [true, false]) {
    // The first pass still has option 2 from above; the second expects no filter to be left after
    // it.
    agenda.returned({ refresh: 1 });
    expect([searched.list.loading, searched.list.changing]).toEqual([true, filtered]);
    await idle();
  }
});

it('shows the whole month, and stands at the chosen day or at what a search has found', async () => {
  const agenda = new Agenda();
  const { searched } = agenda;
  const sale = bench.shop.sales.findLast(({ balance, company_id }) => balance > 0 && company_id === 1);
  // Due on the 4th, before the chosen 20th, so its row proves that the days ahead of the chosen
  // one are loaded too.
  Object.assign(sale ?? {}, { credit_date_type: 3, monthly_day: 4 });
  const month = addMonths(getDate(), 2).slice(0, 7);
  agenda.selectDay(`${month}-20`);
  await idle();
  const overdue = searched.list.rows?.find(({ item }) => item?.sale_id === sale?.id);
  expect([searched.list.rows?.[0].day, overdue?.day]).toEqual([`${month}-01`, `${month}-04`]);
  expect(beginsAt(agenda)).toMatchObject({ day: `${month}-20`, first: true });
  searched.set({ search: String(sale?.invoice_number) });
  await searched.search();
  expect(beginsAt(agenda)?.item).toEqual(overdue?.item);
});

it('reads thousands of open credits in parts, and each as it is', async () => {
  const { shop } = bench;
  const model = shop.sales.findLast(({ balance, company_id }) => balance > 0 && company_id === 1) as Sale;
  // The name looks like a piece of the answer itself, with quotes and brackets, so cutting the
  // answer at such signs without regard to strings would spoil the rows.
  const plan = {
    credit_date_type: 3,
    date: `${addMonths(getDate(), -1)} 10:00`,
    client_name: '"a":[{"sale_id":1},{"sale_id":2',
  };
  const many = Array.from({ length: 1500 }, (_, id) => ({
    ...model,
    ...plan,
    id: 50_000 + id,
    monthly_day: 1 + (id % 2),
  }));
  shop.sales.push(...many);
  const parse = vi.spyOn(JSON, 'parse');
  const { searched } = new Agenda();
  await searched.list.start();
  // The longest text parsed in one go. Below, it has to be under a third of the whole answer,
  // which fails if everything is parsed at once.
  const longest = Math.max(...parse.mock.calls.map(([text]) => text.length));
  parse.mockRestore();
  const asked = { company_id: 1, date: getDate() };
  // The route is called directly for comparison; the way through JSON gives its items the form
  // they have after being sent.
  const { items } = routes.signedIn['collection/index'](asked, shop, shop.users[0]) as CollectionList;
  expect(searched.answer?.items).toEqual(JSON.parse(JSON.stringify(items)));
  expect(longest).toBeLessThan(JSON.stringify(items).length / 3);
  // Removes the last 1500, which are the copies as long as nothing was added after them.
  shop.sales.splice(-many.length);
});

it('asks for what is searched for alone, also before the first days are there', async () => {
  const agenda = new Agenda();
  const { searched } = agenda;
  bench.trouble.push({ path: 'collection/index', answer: 'error', times: 1 });
  await searched.list.start();
  expect(searched.list.failed).toBe(true);
  searched.set({ search: 'nobody' });
  await searched.search();
  expect(searched.list.rows?.some(({ item }) => item)).toBe(false);
  const asked = bench.requests.map(({ path }) => path);
  // The search must not repeat the failed first request. The exact list also needs a bench that
  // starts this test without earlier requests.
  expect(asked).toEqual(['collection/index', 'collection/getCollectionList']);

  // The first answer would have named the printer, which the receipt of a payment wants.
  const sale = bench.shop.sales.findLast(({ balance, company_id }) => balance > 0 && company_id === 1);
  await agenda.pay(saleRow(bench.shop, sale as Sale));
  expect(agenda.payment.checkout?.printer).toEqual(bench.shop.printers[0]);
});

it('a sale that is paid off is collected no more', async () => {
  const sale = bench.shop.sales.findLast(({ balance, company_id }) => balance > 0 && company_id === 1);
  if (!sale) throw new Error('nobody owes anything');
  const { balance, payments } = sale;
  Object.assign(sale, { credit_date_type: 1, weekly_day_id: 1 });
  const days = async () => {
    const { searched } = new Agenda();
    searched.set({ date: addMonths(getDate(), 1), search: String(sale.invoice_number) });
    await searched.search();
    return searched.list.rows?.filter(({ item }) => item?.sale_id === sale.id).length;
  };
  // Weekly payments: even the shortest month has 28 days, so each weekday falls in it at least
  // four times.
  expect(await days()).toBeGreaterThan(3);
  Object.assign(sale, { balance: 0, payments: [{ date: getDate() }] });
  expect(await days()).toBe(0);
  // The sale is the shop's own record, not a copy, so its debt is put back for the tests that look
  // for one.
  Object.assign(sale, { balance, payments });
});

it('sums an account in its own currency', async () => {
  const { credits, account, shown } = await openAccount();
  const sales = [
    { ...shown, total: '100', current_credit_balance: '100.00', currency_exchange: 1 },
    { ...shown, total: 20, current_credit_balance: 10, currency_exchange: '500' },
  ];
  // The second sale counts 500 times: 100 + 20 × 500 = 10100 sold and 100 + 10 × 500 = 5100
  // pending. Some amounts are texts, which would be joined instead of added if nobody converted
  // them.
  credits.account.set({ ...account, sales });
  expect([credits.sold, credits.pending]).toEqual([10100, 5100]);
});

it('a plan sends all its days, those of the other types as they begin', async () => {
  const { credits, shown } = await openAccount();
  credits.open('plan', shown);
  credits.selectType(1);
  expect(credits.plan).toMatchObject({ biweekly1: 0, biweekly2: 15 });
  credits.setDay('biweekly1', 4);
  credits.setDay('biweekly2', 19);
  await credits.savePlan();
  // The dialog counts from 0 and the request from 1: type 1 goes out as 2, the days 4 and 19 as 5
  // and 20, and the untouched ones as 1. The first three entries are skipped, so the order of the
  // fields matters here.
  expect(Object.entries(sent('sales/updateDateType') as object).slice(3)).toEqual([
    ['date_type_id', 2],
    ['week_day_id', 1],
    ['biweekly_day_1', 5],
    ['biweekly_day_2', 20],
    ['monthly_day', 1],
  ]);
  const saved = credits.account.value?.sales.find(({ id }) => id === shown.id);
  expect([saved?.weekly_day_1, saved?.weekly_day_2, credits.dialog]).toEqual([5, 20, null]);
  // It opens on its first entries again, and a refusal leaves it open.
  credits.open('plan', shown);
  credits.selectType(2);
  credits.setDay('monthly', 9);
  bench.trouble.push({ path: 'sales/updateDateType', answer: 'error', times: 1 });
  await credits.savePlan();
  expect([credits.dialog, credits.plan.monthly]).toEqual(['plan', 9]);
});

it.each(['lost', 'garbled'] as const)('a plan that was stored is shown, though its answer is %s', async (answer) => {
  const { credits, shown } = await openAccount();
  const stored = () => credits.account.value?.sales.find(({ id }) => id === shown.id);
  credits.open('plan', shown);
  credits.selectType(2);
  // Saves twice, each time with an answer that can't be used. The last day, 19, has to end up as
  // 20 in the account.
  for (const day of [9, 19]) {
    credits.setDay('monthly', day);
    bench.trouble.push({ path: 'sales/updateDateType', answer, times: 1 });
    await credits.savePlan();
  }
  credits.close();
  // Lets whatever is still being read finish, for only then is the account compared.
  await idle();
  expect([stored()?.monthly_day, credits.dialog]).toEqual([20, null]);
});

it('another seller is for who may change them', async () => {
  const { credits, shown } = await openAccount();
  // Kept to be put back, since the second half needs the permission again.
  const permission = preferences.get('permission');
  preferences.set({ permission: [] });
  credits.open('seller', shown);
  expect([credits.dialog, lastToast()]).toEqual([
    null,
    '¡Advertencia! / ¡No posee permisos para realizar esta acción!',
  ]);
  preferences.set({ permission });
  credits.open('seller', shown);
  const other = bench.shop.users.find(({ name }) => name !== shown.seller_name);
  await credits.selectSeller(other as never);
  expect(credits.account.value?.sales.find(({ id }) => id === shown.id)?.seller_name).toBe(other?.name);
});
