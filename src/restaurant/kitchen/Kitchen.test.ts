/*
 * Runs the kitchen display against a test back end and checks that touches, polls, other displays
 * and new orders don't spoil each other. Before each test a fresh `Kitchen` loads its orders and
 * has a selection of categories. The tests then change either the display or the back end's own
 * documents, hold back or drop answers through `bench.trouble`, and compare what the display
 * shows. The last tests need no back end answers of their own: they feed made-up orders and times
 * to the column and clock functions.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import type { KitchenItem, KitchenOrder } from '../../api/kitchen';
import { dialogs } from '../../platform/dialogs';
import { sounds } from '../../platform/sounds';
import { blocksOf, columnsOf } from './columns';
import { clock, elapsed } from './elapsed';
import { Kitchen } from './Kitchen';

const bench = testBackend(7);
const bell = vi.spyOn(sounds, 'bell').mockReturnValue(undefined);
let kitchen: Kitchen;

const item = (id: number, category_id = 1, state_id = 1) =>
  ({ id, category_id, state_id, name: 'Casado' }) as KitchenItem;
const order = (order_id: number, ...item_list: KitchenItem[]) => ({ order_id, item_list }) as KitchenOrder;
/** A dish that nobody has touched yet, with its order. */
function untouched(): [KitchenOrder, KitchenItem] {
  // `withSent` builds new objects for each answer, so the dish returned here keeps state 1
  // whatever happens later. Read its present state with `stateOf`, and pass a copy with the new
  // state for a second step.
  for (const found of kitchen.orders) {
    const dish = found.item_list.find(({ state_id }) => state_id === 1);
    if (dish) return [found, dish];
  }
  throw new Error('no pending dish');
}
/**
 * Undefined means that no order on the display holds the dish any more.
 */
const stateOf = ({ id }: KitchenItem) =>
  kitchen.orders.flatMap(({ item_list }) => item_list).find((dish) => dish.id === id)?.state_id;

/**
 * Flips each category, so it selects all when none is selected and clears all when all are.
 * `selectCategory` replaces the array, but the loop goes on over the keys of the first one.
 */
const toggleAll = () => {
  for (const position of kitchen.setting.keys()) kitchen.selectCategory(position);
};

beforeEach(async () => {
  await bench.signIn('gerencia@tarvelo.cr');
  kitchen = new Kitchen();
  await kitchen.refresh(true);
  // The first answer opens the panel when nothing is selected at the back end. Saving then gives
  // the kitchen dishes to show; with the panel shut, `closeSetting` returns at once.
  if (kitchen.setting_modal) toggleAll();
  await kitchen.closeSetting();
  dialogs.toasts = [];
  // The first refresh has rung the bell already, as any row count is above the initial 0. The
  // tests count from here.
  vi.clearAllMocks();
  // Only the clocks stand still; `setTimeout` stays real, so that a delayed answer still comes by
  // itself.
  vi.useFakeTimers({ toFake: ['Date', 'performance'] });
});

afterEach(() => {
  kitchen.stop();
  vi.useRealTimers();
});

/**
 * One second is longer than the 800 ms in which a second touch of a dish is ignored.
 */
const later = () => void vi.advanceTimersByTime(1000);

it('takes two quick touches of a dish for one, and clears it with the next, also after its clock was put back', async () => {
  const [, dish] = untouched();
  later();
  // Both touches fall on the same instant: 0 ms is less than 800, so the second returns before it
  // sends anything.
  await Promise.all([kitchen.advance(dish), kitchen.advance(dish)]);
  expect(stateOf(dish)).toBe(2);
  later();
  vi.setSystemTime(Date.now() - 3_600_000);
  // `advance` counts on from the state it is handed, here 2 + 1 = 3. The original `dish` would ask
  // for 2 again.
  await kitchen.advance({ ...dish, state_id: 2 });
  expect(stateOf(dish)).toBe(3);
});

it('never puts a dish back because of an answer that was asked for before the touch', async () => {
  // Only the poll is held back. The touch raises `changes` meanwhile, so the late answer, which
  // still has state 1, is dropped.
  bench.trouble.push({ path: 'kitchen/getOrders', delay: 60, times: 1 });
  const poll = kitchen.refresh();
  later();
  const [, dish] = untouched();
  await kitchen.advance(dish);
  await poll;
  expect(stateOf(dish)).toBe(2);
});

it('tells the back end of a touch also when it can not see what the others have marked', async () => {
  later();
  const [, dish] = untouched();
  // The dropped answer is the look at the stored dishes before the step. An empty list gives no
  // news, and the step is sent.
  bench.trouble.push({ path: 'kitchen/getOrders', answer: 'drop', times: 1 });
  await kitchen.advance(dish);
  expect(stateOf(dish)).toBe(2);
});

it('keeps a touched dish as it is shown while the back end is slow to hear of it', async () => {
  later();
  const [, dish] = untouched();
  // The polls in the loop are answered before the step has arrived; `sending` lays state 2 over
  // what they bring.
  bench.trouble.push({ path: 'kitchen/changeStatusProduct', delay: 120, times: 1 });
  const told = kitchen.advance(dish);
  const seen = [];
  for (let turn = 0; turn < 3; turn += 1) {
    await kitchen.refresh();
    seen.push(stateOf(dish));
  }
  await told;
  expect([...seen, stateOf(dish)]).toEqual([2, 2, 2, 2]);
});

it('clears a dish that was marked a moment ago, and leaves none behind of an order that is finished then', async () => {
  const [, dish] = untouched();
  later();
  bench.trouble.push({ path: 'kitchen/getOrders', delay: 60, times: 1 });
  const marked = kitchen.advance(dish);
  later();
  // The second step waits in the dish's queue for the first. When the first arrives, `sending`
  // already holds 3 and is left alone, so the dish doesn't fall back.
  await Promise.all([marked, kitchen.advance({ ...dish, state_id: 2 })]);
  expect(stateOf(dish)).toBe(3);

  const [first, other] = untouched();
  later();
  // The step is still under way when finishing is confirmed. `finish` waits for the queues of its
  // dishes, or the late step would bring this one back.
  bench.trouble.push({ path: 'kitchen/changeStatusProduct', delay: 60, times: 1 });
  const touched = kitchen.advance(other);
  const finished = kitchen.finish(first);
  await vi.waitFor(() => press('Continuar'));
  await Promise.all([touched, finished]);
  await kitchen.refresh();
  expect(stateOf(other)).toBe(undefined);
});

it('holds nobody up longer than ten seconds where the steps of an order hang, and finishes nothing then', async () => {
  const [order, dish] = untouched();
  later();
  const ends: (() => void)[] = [];
  const hangs = () => new Promise<Response>((_, reject) => void ends.push(() => reject(new Error('lost'))));
  // No request gets an answer until its entry in `ends` is called, so the touch keeps its dish's
  // queue occupied.
  const line = vi.spyOn(globalThis, 'fetch').mockImplementation(hangs);
  const touched = kitchen.advance(dish);
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const finished = kitchen.finish(order);
  press('Continuar');
  await vi.advanceTimersByTimeAsync(10_000);
  vi.useRealTimers();
  await finished;
  expect([lastToast(), dialogs.wait]).toEqual(['¡Error al finalizar la orden! / Intente nuevamente', undefined]);
  // The real `fetch` has to be back before the touch is awaited: once its look at the stored
  // dishes is rejected, `advance` goes on to send the step.
  line.mockRestore();
  for (const end of ends) end();
  await touched;
  expect(stateOf(dish)).not.toBe(undefined);
});

it('shows what is stored after a change that did not arrive, and keeps the orders without a connection', async () => {
  later();
  const [, dish] = untouched();
  // The three are the look before the step, the step itself and the refresh after it. The dish
  // stays at 2 until the fourth request shows the stored 1.
  bench.trouble.push({ path: 'kitchen/', answer: 'drop', times: 3 });
  await kitchen.advance(dish);
  await kitchen.refresh();
  expect([stateOf(dish), lastToast()]).toEqual([2, '']);
  await kitchen.refresh();
  expect(stateOf(dish)).toBe(1);
});

it('rings for the first orders once they are there', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const opened = new Kitchen();
  opened.start();
  // Three ticks pass while `loading` is still true. Without that check the count of an empty
  // display, 1, would ring against 0.
  vi.advanceTimersByTime(3000);
  expect(bell).not.toHaveBeenCalled();
  opened.stop();
  await idle();
  expect(bell).toHaveBeenCalledTimes(1);
});

it('rings for more to do, not for less', async () => {
  const [waiting] = bench.shop.documents.filter(({ kind }) => kind === 'tables');
  await kitchen.refresh();
  expect(bell).not.toHaveBeenCalled();
  // One more dish adds 4 to the count: an order with one dish comes to 1 + 2 + 4 = 7, with two to
  // 11.
  waiting.lines.push({ ...waiting.lines[0], count: 999 });
  await kitchen.refresh();
  expect(bell).toHaveBeenCalledTimes(1);
  waiting.lines.pop();
  await kitchen.refresh();
  expect(bell).toHaveBeenCalledTimes(1);
});

it('finishes a whole order once, and asks only when something in it is pending', async () => {
  const before = kitchen.orders.length;
  const [first] = untouched();
  const finished = kitchen.finish(first);
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  press('Continuar');
  await finished;
  expect([kitchen.orders.length, lastToast()]).toEqual([before - 1, '¡Orden finalizada correctamente!']);
  const [next] = untouched();
  for (const dish of next.item_list.filter(({ state_id }) => state_id === 1)) {
    later();
    await kitchen.advance(dish);
  }
  // The order is looked up again because `next` still holds its dishes at state 1, and `finish`
  // would ask its question.
  await kitchen.finish(kitchen.orders.find(({ order_id }) => order_id === next.order_id) as KitchenOrder);
  expect([kitchen.orders.length, dialogs.question]).toEqual([before - 2, undefined]);
});

it('leaves a dish that was ordered while it asked whether to finish', async () => {
  const [first] = untouched();
  const stored = bench.shop.documents.find(({ id }) => id === first.order_id);
  const finished = kitchen.finish(first);
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  // The dish comes after `finish` took its list, so it isn't among those sent as finished,
  // although the display shows it by then.
  stored?.lines.push({ ...stored.lines[0], count: 998 });
  await kitchen.refresh();
  press('Continuar');
  await finished;
  const left = kitchen.orders.find(({ order_id }) => order_id === first.order_id)?.item_list;
  expect(left?.map(({ state_id }) => state_id)).toEqual([1]);
});

it('does not clear a dish that another display has just marked as done', async () => {
  const other = new Kitchen();
  await other.refresh(true);
  const [, dish] = untouched();
  later();
  await other.advance(dish);
  // This display still shows 1 while 2 is stored. `newsOf` calls that marked and no step goes out;
  // a second one would clear the dish.
  await kitchen.advance(dish);
  expect(stateOf(dish)).toBe(2);
});

/** A guest wants one more of a dish, which the display has not heard of. */
function orderMore({ order_id }: KitchenOrder, { name }: KitchenItem): void {
  const order = bench.shop.documents.find(({ id }) => id === order_id);
  const line = order?.lines.find((candidate) => candidate.name === name);
  // Without this a test could pass with nothing ordered.
  if (!order || !line) throw new Error('no such dish');
  line.quantity = Number(line.quantity) + 1;
}

it('leaves a dish of which more was ordered when its order is finished', async () => {
  const [first, dish] = untouched();
  const finished = kitchen.finish(first);
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  // The stored quantity is now above the one that was touched, so `finish` leaves this dish out
  // and sends only the others.
  orderMore(first, dish);
  press('Continuar');
  await finished;
  const left = kitchen.orders.find(({ order_id }) => order_id === first.order_id)?.item_list;
  expect(left?.map(({ id, state_id }) => [id, state_id])).toEqual([[dish.id, 1]]);
});

it.each([
  ['made', 1],
  ['cleared', 2],
])('does not take for %s what was ordered since the display last asked', async (_step, state) => {
  const [first, dish] = untouched();
  for (let step = 1; step < state; step += 1) {
    later();
    await kitchen.advance(dish);
  }
  // Taken from the display after the steps, so that state and quantity are those a cook would see
  // when touching it.
  const shown = kitchen.orders.flatMap(({ item_list }) => item_list).find(({ id }) => id === dish.id) as KitchenItem;
  orderMore(first, dish);
  later();
  await kitchen.advance(shown);
  expect([stateOf(dish), lastToast()]).toEqual([1, expect.stringContaining(`¡Pidieron más ${dish.name}!`)]);
});

it('shows one more of a dish that was made already', async () => {
  const [first, dish] = untouched();
  later();
  await kitchen.advance(dish);
  orderMore(first, dish);
  await kitchen.refresh();
  expect(stateOf(dish)).toBe(1);
});

describe('the panel', () => {
  it('does not open again by an answer that was asked for before it was saved', async () => {
    kitchen.openSetting();
    bench.trouble.push({ path: 'kitchen/getOrders', delay: 80, times: 1 });
    kitchen.setting_modal = false;
    const poll = kitchen.refresh();
    kitchen.setting_modal = true;
    kitchen.selectCategory(0);
    const selection = kitchen.setting;
    await kitchen.closeSetting();
    await poll;
    // Compares the array itself: `takeSetting` would build a new one even from equal categories.
    // The save has raised `changes`, which makes the held back poll out of date.
    expect(kitchen.setting).toBe(selection);
    kitchen.selectCategory(0);
    kitchen.openSetting();
    await kitchen.closeSetting();
  });

  it('keeps the categories that another display has chosen meanwhile', async () => {
    const other = new Kitchen();
    await other.refresh(true);
    for (const [position, display] of [other, kitchen].entries()) {
      display.openSetting();
      display.selectCategory(position);
    }
    await other.closeSetting();
    await kitchen.closeSetting();
    // Again, before the next look at what is stored.
    kitchen.openSetting();
    await kitchen.closeSetting();
    await kitchen.refresh();
    // The other display dropped category 0 and this one category 1, each from a selection that had
    // both. Only the own change is laid over what is stored, also in the second save, where this
    // display still shows category 0 as selected.
    expect(kitchen.setting.slice(0, 3).map(({ selected }) => selected)).toEqual([0, 0, 1]);
    kitchen.openSetting();
    for (const position of [0, 1]) kitchen.selectCategory(position);
    await kitchen.closeSetting();
  });

  it('does not close without a category, unless there is none to choose', async () => {
    kitchen.openSetting();
    toggleAll();
    await kitchen.closeSetting();
    expect([kitchen.setting_modal, kitchen.setting_error]).toEqual([true, true]);
    kitchen.setting = [];
    await kitchen.closeSetting();
    expect(kitchen.setting_modal).toBe(false);
  });
});

it('keeps the company in sight when the other one does not answer', async () => {
  // `selectCompany` tries twice, so both answers have to fail before it goes back to the company
  // it had.
  bench.trouble.push({ path: 'kitchen/getOrders', answer: 'drop', times: 2 });
  const { orders } = kitchen;
  await kitchen.selectCompany(1);
  await idle();
  expect([kitchen.company_index, kitchen.orders === orders]).toEqual([0, true]);
});

it('tells how long ago an order was placed, whatever zone its tablet is set to', () => {
  const { TZ } = process.env;
  const [{ chronometer }] = kitchen.orders;
  const seconds = elapsed(chronometer, new Kitchen().now);
  process.env.TZ = 'Europe/Madrid';
  expect(elapsed(chronometer, new Kitchen().now)).toBe(seconds);
  process.env.TZ = TZ;
});

describe('the display', () => {
  const kinds = (...orders: KitchenOrder[]) =>
    blocksOf(orders, ({ category_id }) => category_id === 1).map(({ kind }) => kind);

  it('shows an order while anything in it is of this kitchen, cleared dishes included', () => {
    expect(kinds(order(1, item(1, 2)))).toEqual([]);
    // A cleared dish, state 3, keeps its order on the display but gets no row of its own.
    expect(kinds(order(1, item(1, 1, 3), item(2, 2)))).toEqual(['header', 'foot']);
    expect(kinds(order(1, item(1), item(2, 2)))).toEqual(['header', 'item', 'foot']);
  });

  it('lays everything into columns and leaves no header alone at the foot of one', () => {
    const blocks = blocksOf([order(1, item(1), item(2)), order(2, item(3), item(4))], () => true);
    const columns = columnsOf(blocks, 420);
    // Joined again, the columns give the same blocks in the same order: none is lost, doubled or
    // moved.
    expect(columns.flat()).toEqual(blocks);
    expect(columns.map((column) => column.at(-1)?.kind)).not.toContain('header');
    expect(columns.length).toBe(2);
  });
});

it.each([
  ['2026-12-23 10:00:00', 3600 + 180, '01:03:00'],
  ['2026-12-22 10:00:00', 25 * 3600 + 180, '01:03:00'],
  ['2026-12-23T11:02:30', 30, '00:00:30'],
  ['2026-12-23 12:00:00', 0, '00:00:00'],
  ['hace poco', 0, '00:00:00'],
])('reads the time since %s', (text, seconds, shown) => {
  const now = '2026-12-23 11:03:00';
  expect([elapsed(text, now), clock(elapsed(text, now))]).toEqual([seconds, shown]);
});
