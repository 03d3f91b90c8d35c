/*
 * Checks that rows which can be touched agree with the stored order, even after answers are lost
 * or while requests are slow. `open` builds one page with a job, mechanics and products, `seen`
 * reads what its rows show, and `held` reads the same from the store in the same shape. The random
 * test plays touches against a failing connection and compares the two after each turn. The last
 * two tests use delays instead, to see which screens and rows wait for a change under way.
 */
import { beforeEach, expect, test } from 'vitest';
import { dice } from '../../../backend/dice';
import { testBackend } from '../../../backend/testing';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { openOrder, ownJob } from '../order';
import { Jobs } from './Jobs';
import { Mechanics } from './Mechanics';
import { OrderProducts } from './OrderProducts';
import { OrderServices } from './OrderServices';
import { ProductLine } from './ProductLine';
import { Summary } from './Summary';
import { WORKSHOP } from './trade';
import { WorkStatus } from './WorkStatus';

const bench = testBackend(1);

beforeEach(() => bench.signIn());

/** An order with one job, on which one mechanic works. */
async function open() {
  const stored = bench.shop.garage.orders.find(({ company_id }) => company_id === 1);
  if (!stored) throw new Error('no order');
  // Emptied so that whatever is found later was put there by the touches of the test.
  Object.assign(stored.work, { jobs: [], products: [] });
  const order = await openOrder(1, stored.id);
  const jobs = new Jobs(order, bench.shop.garage.services[0]);
  await jobs.list.start();
  const [job, free] = jobs.list.rows ?? [];
  await jobs.switch(job, 'is_repair', true);
  const mechanics = new Mechanics({ order, service_item: job, action: Is.ACTION_SERVICE_ITEM });
  await mechanics.list.start();
  // `idle` is a mechanic here, not the helper of that name which other tests use to wait.
  const [busy, idle] = mechanics.list.rows ?? [];
  await mechanics.select(busy);
  const work = new WorkStatus(job, order);
  await work.mechanics.start();
  const [state] = work.mechanics.value ?? [];
  const products = new OrderProducts(order, ownJob(order));
  await products.list.start();
  const [used, unused] = products.list.rows ?? [];
  await products.step(used, 1);
  // The stored work is handed out itself and not as a copy, so `held` sees its state at the time
  // of each comparison.
  return { order, jobs, job, free, mechanics, busy, idle, work, state, products, used, unused, stored: stored.work };
}
type Page = Awaited<ReturnType<typeof open>>;

/** All that can be touched, as it is shown and as it is stored. */
const seen = ({ job, free, busy, idle, state, used, unused }: Page) => ({
  jobs: [job, free].map(({ is_repair, is_observation }) => [is_repair, is_observation]),
  mechanics: [busy, idle].map(({ is_selected }) => is_selected),
  state: state.array_status.find(({ is_select }) => is_select)?.id,
  products: [used, unused].map(({ quantity }) => Number(quantity)),
});
const held = ({ job, free, busy, idle, used, unused, stored }: Page): ReturnType<typeof seen> => {
  const of = (id: number) => stored.jobs.filter(({ item }) => item.id === id);
  // Needs `job` to be on the order, or there is nothing to take the mechanics from. The random
  // touches therefore switch only `free`.
  const [{ mechanics }] = of(job.id);
  // A row without a stored job counts as having both flags off. Mechanics are counted and
  // quantities added up over all matching lines, so something stored twice gives 2 instead of 1
  // and the comparison fails.
  return {
    jobs: [job, free]
      .map(({ id }) => of(id).flatMap((one) => [one.is_repair, one.is_observation]))
      .map((flags) => (flags.length ? flags : [0, 0])),
    mechanics: [busy, idle].map(({ id }) => mechanics.filter(({ mechanic_id }) => mechanic_id === id).length as 0 | 1),
    state: mechanics.find(({ mechanic_id }) => mechanic_id === busy.id)?.status_id,
    products: [used, unused].map(({ id }) =>
      stored.products.filter((line) => line.id === id).reduce((sum, { quantity }) => sum + Number(quantity), 0),
    ),
  };
};

type Roll = ReturnType<typeof dice>;
/**
 * From 0 the only step that changes anything is up.
 */
const step = (products: OrderProducts, line: Page['used'], roll: Roll) =>
  products.step(line, Number(line.quantity) ? roll.pick([1, -1]) : 1);
const TOUCHES: ((page: Page, roll: Roll) => Promise<unknown>)[] = [
  ({ jobs, free }, roll) => jobs.switch(free, roll.pick(['is_repair', 'is_observation']), roll(3) > 0),
  ({ mechanics, idle }) => mechanics.select(idle),
  ({ work, state }, roll) => work.setStatus(state, 1 + roll(3)),
  ({ products, used }, roll) => step(products, used, roll),
  ({ products, unused }, roll) => step(products, unused, roll),
];
/**
 * Beginnings of the paths that change something. Reading a list isn't meant to use up the planned
 * loss.
 */
const CHANGES = ['order/add', 'order/update', 'order/delete', 'order/remove', 'mechanic/'];

/** The next change is stored unheard, and then the line is dead for so many requests. */
function lose(answer: 'lost' | 'garbled', dead: number): void {
  const changes = CHANGES.map((path) => ({ path, answer, times: 1 }));
  let left = dead;
  // Stays without effect while no change has been lost yet, then lets `left` requests fail. With
  // `dead` at 1, the first change is stored unheard, its own `times` falls to 0, and the request
  // after it is dropped, which may be the very one that would look whether the change was stored.
  const after = {
    path: '',
    answer: 'drop' as const,
    get times() {
      return changes.some(({ times }) => times === 0) ? left : 0;
    },
    // The bench counts `times` down as it uses an entry up. With a getter alone that couldn't be
    // written, so the count goes into `left`.
    set times(times) {
      left = times;
    },
  };
  bench.trouble.push(after, ...changes);
}

test.each([1, 2, 3, 4, 5])('what is touched (%i) shows what the order has after lost answers', async (seed) => {
  // The order of touches and failures depends on the seed alone, so a failing run can be repeated
  // with the same number.
  const roll = dice(seed);
  const page = await open();
  for (let turn = 0; turn < 60; turn++) {
    const touch = roll.pick(TOUCHES);
    const dead = roll(2);
    lose(roll.pick(['lost', 'garbled']), dead);
    await touch(page, roll);
    // Clears what wasn't used, so the second touch and the next turn start with a working
    // connection.
    bench.trouble.length = 0;
    // Where nobody could look, the next touch does.
    if (dead) await touch(page, roll);
    // The turn stands on both sides so that a failure tells in which turn the rows and the order
    // parted.
    expect([turn, seen(page)]).toEqual([turn, held(page)]);
  }
});

/**
 * Delays changes only, so a list that didn't wait for them would be answered first, with the old
 * state.
 */
const slowly = () => bench.trouble.push(...CHANGES.map((path) => ({ path, delay: 60 })));

test('whatever shows a touched row is read after the touch, also on a screen that was opened since', async () => {
  const { order, jobs, job, free, mechanics, idle, work, state, products, unused } = await open();
  slowly();
  // None of the four touches is awaited; all are still under way when the screens below are
  // created and loaded.
  void jobs.switch(free, 'is_repair', true);
  void mechanics.select(idle);
  void work.setStatus(state, Is.STATUS_WORKING);
  void products.step(unused, 1);

  const services = new OrderServices(order, WORKSHOP);
  const summary = new Summary(order, WORKSHOP);
  const people = new Mechanics({ order, service_item: job, action: Is.ACTION_SERVICE_ITEM });
  const states = new WorkStatus(job, order);
  // A search does the same.
  await Promise.all([jobs.list.start(), products.list.start(), services.list.start(), people.list.start()]);
  await Promise.all([summary.jobs.start(), summary.products.start(), states.mechanics.start()]);
  const same = <Row extends { id: number }>(rows: Row[] | null, { id }: { id: number }) =>
    rows?.find((row) => row.id === id);
  // Each value includes the touch above: two jobs to repair, `job` and `free`, and two products,
  // `used` and `unused`.
  expect(same(jobs.list.rows, free)?.is_repair).toBe(1);
  expect(same(people.list.rows, idle)?.is_selected).toBe(1);
  expect(states.mechanics.value?.[0].array_status).toMatchObject([{}, { is_select: 1 }, {}]);
  expect(services.list.rows?.[0].total_to_repair).toBe(2);
  expect([summary.jobs.value?.length, summary.products.value?.length]).toEqual([2, 2]);
  // The next "+" counts on.
  const line = same(products.list.rows, unused) as typeof unused;
  // The reloaded row already shows the 1 from the touch, so this makes 2. A row read too early
  // would begin again at 0.
  await products.step(line, 1);
  expect(line.quantity).toBe(2);
});

test('a row waits for no other, and the card of one that is being added opens its line', async () => {
  const { order, products, used, unused, stored } = await open();
  bench.trouble.push({ path: 'order/update_product', delay: 60 });
  const first = products.step(used, 1);
  await products.step(unused, 1);
  // The slow update keeps only its own row busy, and the other row was added in the meantime.
  expect([products.touches.isBusy(used), products.touches.isBusy(unused)]).toEqual([true, false]);
  await first;

  // Taken off again so that the next step is an addition, whose line has no id until the answer
  // comes.
  await products.remove(unused);
  slowly();
  void products.step(unused, 1);
  // Opening waits for the addition, so the form gets the line with its id. Saving 5 then changes
  // that line; opened sooner, the form would add a second one.
  await products.open(unused);
  const [, inputs] = bench.moves.at(-1) ?? [];
  const form = new ProductLine(order, inputs?.product as typeof unused, products.owner);
  form.setQuantity(5);
  await form.save();
  expect(stored.products.filter(({ id }) => id === unused.id)).toMatchObject([{ quantity: 5 }]);
});
