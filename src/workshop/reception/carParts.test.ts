/*
 * Checks that the part cards of the reception and the parts stored on the order agree, whatever
 * happens to the requests between them. The tests tap cards of a CarParts page, let a test back
 * end drop, lose or delay answers through bench.trouble, wait with idle(), and then compare
 * stored(), read from the back end, with seen(), read from the cards. A second CarParts on the
 * same order plays another device. Before each test the order is emptied of parts and the page
 * opened afresh, so the tests do not lean on one another.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { dice } from '../../../backend/dice';
import { routes } from '../../../backend/routes';
import { idle, lastToast, testBackend } from '../../../backend/testing';
import type { OrderPart, RepairOrder } from '../../api/workshop/records';
import { openOrder } from '../order';
import type { CarPart } from './CarPart';
import { CarParts } from './CarParts';

const bench = testBackend(1);

let order: RepairOrder;
let page: CarParts;
let parts: CarPart[];

beforeEach(async () => {
  // Keeps the warnings of provoked failures out of the test output.
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  await bench.signIn();
  const stored = bench.shop.garage.orders.find(({ current_step }) => current_step === 3);
  if (!stored) throw new Error('no order');
  // Emptied before openOrder, so that the page starts without marks.
  stored.work.parts = [];
  order = await openOrder(1, stored.id);
  await open();
});

async function open(): Promise<void> {
  // A new page instead of the old one, so what the cards show afterwards has been loaded from the
  // back end. When loading fails, parts is empty.
  page = new CarParts(order);
  page.shown();
  await idle();
  parts = page.parts.value ?? [];
}

/**
 * Looked up anew on each call, so it shows what is stored at that moment.
 */
const onOrder = (): OrderPart[] => bench.shop.garage.orders.find(({ id }) => id === order.id)?.work.parts ?? [];
/**
 * The ending leaves out order/get_assets: reading is not counted, only adding, updating and
 * removing.
 */
const sent = () => bench.requests.map(({ path }) => path).filter((path) => path.endsWith('_asset'));
/**
 * Cards with the condition 0 are unmarked and have no counterpart on the order.
 */
const seen = () =>
  parts.filter(({ mark }) => mark.value.status_id).map(({ part, mark }) => [part.id, mark.value.status_id]);
const stored = () => onOrder().map(({ id, status_id }) => [id, status_id]);

test('a mark is added, changed with its quantity and taken off again', async () => {
  const [part] = parts;
  part.tap(1);
  part.setQuantity('2');
  // Text that is no number does not reach the order: 2.5 is what counts in the end.
  part.setQuantity('2x');
  part.setQuantity('2.5');
  await idle();
  expect(onOrder()).toMatchObject([{ id: part.part.id, status_id: 1, quantity: '2.5' }]);
  part.tap(3);
  await idle();
  await open();
  expect(parts[0].mark.value).toEqual({ status_id: 3, quantity: '2.50' });
  // Tapping the condition a part already has takes the mark off.
  parts[0].tap(3);
  await idle();
  expect(onOrder()).toEqual([]);
  // Three quick entries of a quantity make one request; the second update is the tap on 3.
  expect(sent()).toEqual(['add_asset', 'update_asset', 'update_asset', 'remove_asset'].map((name) => `order/${name}`));
});

test.each(['drop', 'lost', 'empty'] as const)(
  'after an answer that is "%s" the card tells the truth, and leaving the page sends what is missing',
  async (answer) => {
    const [part] = parts;
    // The order of the entries matters: 1 marks the part, 2 changes it, and 2 once more removes
    // it, each from the state the step before has left.
    const changes = { add: 1, update: 2, remove: 2 };
    for (const [way, condition] of Object.entries(changes)) {
      const before = part.mark.value;
      bench.trouble.push({ path: `order/${way}_asset`, answer, times: 1 });
      part.tap(condition);
      await idle();
      expect(stored()).toEqual(seen());
      // After "lost" the change is on the order although no answer came, so neither a refusal nor
      // a toast may appear. In the other two cases both must.
      expect([!!part.refused, !!lastToast()]).toEqual(Array(2).fill(answer !== 'lost'));
      if (answer !== 'lost') expect(part.mark.value).toEqual(before);
      // Leaving sends the refused change again, this time without trouble.
      expect(await page.save()).toBe(true);
      expect([part.refused, stored()]).toEqual([null, way === 'remove' ? [] : [[part.part.id, condition]]]);
    }
  },
);

test('what another device has marked is seen when the page opens again, and joined when it comes meanwhile', async () => {
  const other = new CarParts(order);
  other.shown();
  await idle();
  // Both pages list the parts in the same order, so theirs and mine are the same part, as are
  // rest[0] and next, and further down rest[3] and parts[4].
  const [theirs, ...rest] = other.parts.value ?? [];
  const [mine, next] = parts;
  theirs.tap(1);
  rest[0].tap(3);
  await idle();
  // Shown again, the page loads the marks the other device has made since.
  page.shown();
  await idle();
  expect(next.mark.value.status_id).toBe(3);

  // One changes the condition, the other one counts.
  theirs.setQuantity('4');
  await idle();
  mine.tap(2);
  await idle();
  expect(onOrder()[0]).toMatchObject({ status_id: 2, quantity: 4 });
  expect(mine.mark.value).toEqual({ status_id: 2, quantity: 4 });
  // Taken off by the other device while this page still shows it. The new quantity then puts the
  // part back at the end of the order, with the condition 2 this card had.
  await theirs.put(0);
  mine.setQuantity('5');
  await idle();
  expect(onOrder()).toMatchObject([{ status_id: 3 }, { status_id: 2, quantity: '5' }]);

  // Both find the same part at the same time.
  parts[4].tap(1);
  await idle();
  rest[3].tap(2);
  await idle();
  // Two devices marking parts[4] leave one entry, next to the two from before.
  expect(onOrder()).toHaveLength(3);
});

test('a change that is stored counts, whatever the back end says of it', async () => {
  const [part] = parts;
  part.tap(1);
  await idle();
  // Taken before the spy replaces it; the mock would otherwise call itself. It stores the change
  // and returns an answer of another form.
  const update = routes.signedIn['order/update_asset'];
  const answer = vi.spyOn(routes.signedIn, 'order/update_asset').mockImplementation((...asked) => {
    update(...asked);
    return { status: 'ok' };
  });
  part.tap(2);
  await idle();
  answer.mockRestore();
  expect([part.refused, part.mark.value.status_id, stored()]).toEqual([null, 2, [[part.part.id, 2]]]);
});

test('all parts at once: what is marked, also elsewhere, keeps its condition, and a cut line can be tried again', async () => {
  const other = new CarParts(order);
  other.shown();
  await idle();
  // Marked after this page was loaded, so the page does not know of it when selectAll starts.
  other.parts.value?.[2].tap(2);
  parts[3].tap(3);
  await idle();
  // The first entry names no answer and uses up nine requests, so the drop hits a later one, with
  // some parts already added.
  bench.trouble.push({ path: 'order/add_asset', times: 9 }, { path: 'order/add_asset', answer: 'drop', times: 1 });
  await page.selectAll(true);
  expect(page.all).toBe(false);
  expect(stored().length).toBeLessThan(parts.length);
  await page.selectAll(true);
  expect(page.all).toBe(true);
  expect(stored()).toHaveLength(parts.length);
  const marked = [
    [parts[2].part.id, 2],
    [parts[3].part.id, 3],
  ];
  // The second run fills only the gaps: the parts with the conditions 2 and 3 keep them, on the
  // order and on the cards.
  for (const have of [stored(), seen()]) expect(have.filter(([, status_id]) => status_id !== 1)).toEqual(marked);
  await page.selectAll(false);
  expect(onOrder()).toEqual([]);
});

test('all parts at once: what was refused before has no say any more', async () => {
  const [part] = parts;
  part.tap(1);
  await idle();
  bench.trouble.push({ path: 'order/remove_asset', answer: 'drop', times: 1 });
  // This second tap is a removal, and it is refused. Were it sent again after selectAll(true), one
  // part would be missing from the count below.
  part.tap(1);
  await idle();
  await page.selectAll(true);
  expect(stored()).toHaveLength(parts.length);
  await page.selectAll(false);
  bench.trouble.push({ path: 'order/add_asset', answer: 'drop', times: 1 });
  // The reverse case: a refused addition must not come back after everything was taken off.
  part.tap(3);
  await idle();
  await page.selectAll(false);
  expect([stored(), seen()]).toEqual([[], []]);
});

test('a part that is marked and taken back while the line is cut is off the order', async () => {
  const [part] = parts;
  bench.trouble.push(
    { path: 'order/add_asset', answer: 'lost', times: 1 },
    { path: 'order/get_assets', times: 1 },
    { path: 'order/get_assets', answer: 'drop', times: 1 },
  );
  // Both taps come before any answer. The first mark is stored without the card hearing of it, and
  // one of the later looks at the order fails too, yet the removal has to win.
  part.tap(1);
  part.tap(1);
  await idle();
  expect([stored(), seen()]).toEqual([[], []]);
});

test('whoever leaves waits for the marks on their way, and hears of one that failed', async () => {
  bench.trouble.push(
    { path: 'order/add_asset', delay: 30, times: 1 },
    { path: 'order/update', answer: 'drop', times: 2 },
  );
  parts[0].tap(1);
  // Called while the delayed addition is still under way; save() may answer only when it has
  // arrived.
  expect(await page.save()).toBe(true);
  expect(stored()).toEqual(seen());
  parts[0].tap(2);
  // Two drops cover the change and its repetition on leaving, so the first save() reports failure
  // and the next one succeeds.
  expect(await page.save()).toBe(false);
  expect(await page.save()).toBe(true);
});

test('without the marks of the order no part is shown: it would be added twice', async () => {
  parts[0].tap(1);
  await idle();
  bench.trouble.push({ path: 'order/get_assets', answer: 'drop', times: 1 });
  await open();
  // A null value, unlike an empty list, says that the marks are unknown.
  expect(page.parts).toMatchObject({ value: null, failed: true });
});

test.each([1, 2, 3, 4, 5])(
  'random taps, delays and refusals (%i) leave on the order what the cards show',
  async (seed) => {
    const roll = dice(seed);
    // Only the first four parts are used, so that changes to the same part often overlap.
    for (let turn = 0; turn < 150; turn++) {
      const part = parts[roll(4)];
      const act = roll(8);
      // Of eight outcomes five tap, one sets a quantity, one makes trouble and one waits up to 11
      // ms. A quantity for an unmarked part falls through and makes trouble as well.
      if (act < 5) part.tap(1 + roll(3));
      else if (act < 6 && part.mark.value.status_id) part.setQuantity(String(roll(30)));
      else if (act < 7)
        bench.trouble.push({ path: 'order/', answer: (['drop', 'lost', 'error'] as const)[roll(3)], times: 1 });
      else await new Promise((resolve) => setTimeout(resolve, roll(12)));
    }
    // Trouble not yet used up would otherwise hit the settling taps.
    bench.trouble.length = 0;
    await idle();
    // One more touch each settles what the last cut left open.
    for (const part of parts.slice(0, 4)) {
      // Picks a condition the part does not have (0 gives 1, 1 gives 2, 2 gives 3, 3 gives 1), so
      // this tap changes the mark and never removes it.
      part.tap(1 + (part.mark.value.status_id % 3));
      await idle();
    }
    // Sorted, because a part that was removed and added again stands elsewhere on the order than
    // among the cards.
    expect(stored().toSorted()).toEqual(seen().toSorted());
  },
);
