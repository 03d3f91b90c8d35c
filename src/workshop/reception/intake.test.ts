/*
 * Checks that taking in a vehicle makes exactly the orders the person meant, even when answers are
 * lost, garbled or refused and the plate is changed in between. The tests fill the intake of an
 * OrderList as the dialog would, call add(), and compare the orders and vehicles of the test back
 * end before and after. Questions are answered with press(), for which add() must still be
 * running. WORKSHOP notes in opened where an order would have been shown. The last tests turn to
 * opening orders and reloading the list.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { addOrder } from '../../api/workshop/orders';
import type { RepairOrder } from '../../api/workshop/records';
import { dialogs } from '../../platform/dialogs';
import { OrderList, type Trade } from './OrderList';
import type { VehicleIntake } from './VehicleIntake';

const bench = testBackend(1);

beforeEach(() => bench.signIn());

/**
 * Filled by WORKSHOP and shared by the tests, therefore emptied in place before each one.
 */
const opened: [where: string, step: unknown][] = [];
const WORKSHOP: Trade = {
  is_carwash: 0,
  receive: ({ current_step }) => void opened.push(['reception', current_step]),
  summarize: ({ current_step }) => void opened.push(['summary', current_step]),
};

beforeEach(() => void opened.splice(0));

async function list(status_id = 1) {
  const orders = new OrderList(WORKSHOP, status_id);
  await orders.list.start();
  return orders;
}

/**
 * Requests that add something, in the order in which they were sent. The pattern also matches
 * search/add_task_result, the search for a plate.
 */
const asked = () => bench.requests.map(({ path }) => path).filter((path) => /add/.test(path));

const knownPlate = () => bench.shop.garage.vehicles.find(({ plaque }) => plaque)?.plaque ?? '';

// The requests grow with what is unknown: a new plate is searched, then its vehicle and order are
// added; a known one needs no new vehicle; without a plate there is nothing to search for.
it.each([
  ['an unknown plate', () => 'NUE-001', ['search/add_task_result', 'vehicle/add', 'order/add']],
  ['a known plate, which may have an open order', knownPlate, ['search/add_task_result', 'order/add']],
  ['no plate', () => '', ['order/add']],
])('takes in %s with one order, also after a double tap', async (_name, plate, requests) => {
  const orders = await list();
  const before = bench.shop.garage.orders.length;
  orders.addVehicle();
  orders.intake.setPlaque(plate());
  // The second call starts before the first has finished and must not send anything.
  await Promise.all([orders.intake.add(), orders.intake.add()]);
  await idle();
  expect(asked()).toEqual(requests);
  expect(bench.shop.garage.orders.length).toBe(before + 1);
  expect([orders.intake.visible, opened]).toEqual([false, [['reception', 11]]]);
});

it.each([
  ['a new vehicle', () => 'NUE-003'],
  ['one without a plate', () => ''],
  [
    'one that has an open order',
    () => bench.shop.garage.orders.find(({ status_id, vehicle }) => status_id === 1 && vehicle.plaque)?.vehicle.plaque,
  ],
])('adds no second order for %s when the answer to the first one was lost', async (_name, plate) => {
  const orders = await list();
  const before = bench.shop.garage.orders.length;
  orders.addVehicle();
  orders.intake.setPlaque(plate() ?? '');
  // "lost" means that the order is made but the answer does not arrive, so the window cannot know
  // of it.
  bench.trouble.push({ path: 'order/add', answer: 'lost', times: 1 });
  await orders.intake.add();
  expect(orders.intake.visible).toBe(true);
  // The same plate once more: this has to find the order made before and open it, not make
  // another.
  await orders.intake.add();
  await idle();
  expect([bench.shop.garage.orders.length, opened]).toEqual([before + 1, [['reception', 11]]]);
  // Whoever brings it once more gets one more.
  orders.addVehicle();
  // The first intake was completed by opening its order, so the same plate now counts as a new
  // visit, and the total rises to before + 2.
  orders.intake.setPlaque(plate() ?? '');
  await orders.intake.add();
  expect(bench.shop.garage.orders.length).toBe(before + 2);
});

/** Adds the car; where that turns out to be taken in under another plate, the plate was mistyped. */
async function correct(intake: VehicleIntake): Promise<void> {
  // Not awaited at once: add() may be waiting for an answer to its question, and the test would
  // then hang.
  const added = intake.add();
  await idle();
  if (dialogs.question) press('Corregir placa');
  await added;
}

/**
 * One entry for each order, with an empty text for a vehicle without a plate, so duplicates show
 * up as extra entries.
 */
const plates = () => bench.shop.garage.orders.map(({ vehicle }) => vehicle.plaque ?? '');

// Each list holds the plates typed one after the other into the same open window; only the last
// one may remain on the order.
it.each([
  ['corrected', ['NUE-010', 'NUE-011']],
  ['corrected, once more after another lost answer', ['NUE-012', 'NUE-013', 'NUE-014']],
  ['typed back', ['NUE-015', 'NUE-016', 'NUE-015']],
  ['completed', ['', 'NUE-017']],
  ['taken away', ['NUE-018', '']],
  ['written otherwise', ['nue019', 'NUE-019']],
])('has one order when the plate was %s after a lost answer', async (_name, typed) => {
  const orders = await list();
  const before = plates();
  orders.addVehicle();
  for (const plaque of typed) {
    orders.intake.setPlaque(plaque);
    // The first plate makes the order, and later ones change the plate of its vehicle, so that is
    // the answer to lose. With NUE-012, NUE-013 and NUE-014, order/add is lost first, then
    // vehicle/update, and the third try goes through.
    const path = plaque === typed[0] ? 'order/add' : 'vehicle/update';
    if (plaque !== typed.at(-1)) bench.trouble.push({ path, answer: 'lost', times: 1 });
    await correct(orders.intake);
  }
  await idle();
  expect(plates()).toEqual([...before, typed.at(-1)]);
  // The order is opened once, on the try that was heard.
  expect(opened).toHaveLength(1);
});

it.each(
  ['search/add', 'vehicle/add', 'order/add'].flatMap((path) =>
    (['lost', 'garbled', 'drop'] as const).map((answer) => [path, answer] as const),
  ),
)('has one vehicle when its plate was corrected after %s was answered with "%s"', async (path, answer) => {
  const orders = await list();
  const onFile = () => bench.shop.garage.vehicles.map(({ plaque }) => plaque);
  const before = [plates(), onFile()];
  orders.addVehicle();
  // Path and answer are part of the plate, so the nine combinations do not meet each other's
  // vehicles.
  orders.intake.setPlaque(`A ${path} ${answer}`);
  bench.trouble.push({ path, answer, times: 1 });
  await orders.intake.add();
  const corrected = `B ${path} ${answer}`;
  orders.intake.setPlaque(corrected);
  await correct(orders.intake);
  // Orders and vehicles both gain just the corrected plate. A vehicle already stored under the
  // first one must have been renamed, not left beside a new one.
  expect([plates(), onFile()]).toEqual(before.map((list) => [...list, corrected]));
});

// The same situation with both answers: correcting leaves one order under the new plate, adding
// leaves two.
it.each([
  ['Corregir placa', 'NUE-023', 'NUE-024', ['NUE-024']],
  ['Agregar', 'NUE-025', 'NUE-026', ['NUE-025', 'NUE-026']],
])('asks whether another plate is that of the next car: "%s"', async (answer, first, next, taken) => {
  const orders = await list();
  const before = plates();
  orders.addVehicle();
  orders.intake.setPlaque(first);
  bench.trouble.push({ path: 'order/add', answer: 'lost', times: 1 });
  await orders.intake.add();
  orders.intake.setPlaque(next);
  const added = orders.intake.add();
  // The question names the plate already taken in, so that the person can tell a typing error from
  // a second car.
  await vi.waitFor(() => expect(dialogs.question?.message).toContain(`de la placa ${first}`));
  press(answer);
  await added;
  expect([plates(), orders.intake.visible]).toEqual([[...before, ...taken], false]);
});

it('says what was taken in when the corrected plate is that of a known car', async () => {
  const orders = await list();
  const before = plates();
  const known = knownPlate();
  orders.addVehicle();
  orders.intake.setPlaque('NUE-020');
  bench.trouble.push({ path: 'order/add', answer: 'lost', times: 1 });
  await orders.intake.add();
  orders.intake.setPlaque(known);
  const refused = orders.intake.add();
  // waitFor repeats the press until it no longer throws, that is, until the question is there.
  await vi.waitFor(() => press('Cancelar'));
  await refused;
  // Cancelling changes neither order nor plate and leaves the window open for another try.
  expect([plates(), orders.intake.visible]).toEqual([[...before, 'NUE-020'], true]);
  const added = orders.intake.add();
  await vi.waitFor(() => press('Agregar'));
  await added;
  // The order of the first plate stays, and the known car gets one of its own.
  expect(plates()).toEqual([...before, 'NUE-020', known]);
});

it('shows an order that was made unheard when the window is closed, and takes the next car for another', async () => {
  const orders = await list();
  const before = plates();
  orders.addVehicle();
  orders.intake.setPlaque('NUE-021');
  bench.trouble.push({ path: 'order/add', answer: 'lost', times: 1 });
  await orders.intake.add();
  // Closing has to reload the list, because the order made unheard is not in it yet.
  orders.intake.close();
  await idle();
  expect(orders.list.rows?.[0].vehicle?.plaque).toBe('NUE-021');
  // The first plate is the one already taken in and must lead to its existing order; the second is
  // a new car. No question is answered here, so none may hold up add().
  for (const plaque of ['NUE-021', 'NUE-022']) {
    orders.addVehicle();
    orders.intake.setPlaque(plaque);
    await orders.intake.add();
  }
  expect(plates()).toEqual([...before, 'NUE-021', 'NUE-022']);
});

it('asks whether a car without a plate is the next one, once the window of the first was closed', async () => {
  const orders = await list();
  const before = plates();
  orders.addVehicle();
  bench.trouble.push({ path: 'order/add', answer: 'lost', times: 1 });
  await orders.intake.add();
  orders.intake.close();
  await idle();
  orders.addVehicle();
  // Without a plate nothing tells the two cars apart, so the person decides: "Cancelar" adds
  // nothing, "Agregar" adds the second order.
  for (const answer of ['Cancelar', 'Agregar']) {
    const added = orders.intake.add();
    await vi.waitFor(() => press(answer));
    await added;
  }
  expect(plates()).toEqual([...before, '', '']);
});

it('takes a colleague’s car without a plate for no other, also after a lost answer', async () => {
  const orders = await list();
  orders.addVehicle();
  // Unlike "lost", "drop" leaves no order behind, so before, counted after it, does not include
  // one.
  bench.trouble.push({ path: 'order/add', answer: 'drop', times: 1 });
  await orders.intake.add();
  const before = bench.shop.garage.orders.length;
  await addOrder(1, 0, 0);
  // Another user's order, also without a plate, appears between the two tries. It must not be
  // mistaken for the one whose answer is missing.
  Object.assign(bench.shop.garage.orders.at(-1) ?? {}, { user_id: 3 });
  await orders.intake.add();
  // The colleague's order and the person's own.
  expect(bench.shop.garage.orders.length).toBe(before + 2);
});

// Answers that arrive but do not fit what was asked, among them ids that are 0 or null and plain
// numbers in place of objects.
it.each([
  ['search/add_task_result', { type: 5, vehicle_id: 3 }],
  ['search/add_task_result', { type: 2, vehicle_id: 0 }],
  ['vehicle/add', { result: 0 }],
  ['vehicle/add', 7],
  ['order/add', 0],
  ['order/add', { id: null }],
])('goes no further when %s answers %j, and keeps the plate', async (path, answer) => {
  // Kept so that other paths are still answered by the test back end; finally puts it back even if
  // an expectation fails, since later tests share the global.
  const ask = globalThis.fetch;
  globalThis.fetch = (url, init) =>
    String(url).includes(path) ? Promise.resolve(new Response(JSON.stringify(answer))) : ask(url, init);
  try {
    const orders = await list();
    orders.addVehicle();
    orders.intake.setPlaque('NUE-002');
    await orders.intake.add();
    // The window remains open and usable, with the plate still typed in.
    expect(orders.intake).toMatchObject({ visible: true, loading: false, plaque: 'NUE-002' });
    expect([opened, lastToast()]).toEqual([[], '¡Ha sucedido un error inesperado! / Intente nuevamente']);
  } finally {
    globalThis.fetch = ask;
  }
});

it('opens an order where its vehicle stands, and a finished one never', async () => {
  const orders = await list();
  const open = async (change: Partial<RepairOrder>, way: 'open' | 'openReception' = 'open') => {
    const [order] = bench.shop.garage.orders;
    // Spread last, change can override the open state 1 that is set for the other cases.
    Object.assign(order, { status_id: 1, ...change });
    // Emptied before each opening, so a call that opens nothing returns undefined and not the
    // place of the call before.
    opened.splice(0);
    await orders[way](order.id);
    return opened[0]?.[0];
  };
  for (const step of [0, 1, 2, 3, 4, 5, 6, 9, 10, 11]) expect(await open({ current_step: step })).toBe('reception');
  // These steps lead to the summary; the other known ones lead to the reception.
  for (const step of [7, 12, 13]) expect(await open({ current_step: step })).toBe('summary');
  // Steps that arrive as text must be treated like numbers.
  const texts = [await open({ current_step: '1' as never }), await open({ current_step: '12' as never })];
  expect(texts).toEqual(['reception', 'summary']);
  // An unknown step opens neither page.
  expect(await open({ current_step: 50 })).toBeUndefined();
  // openReception goes to the reception even at a step that open() would send to the summary.
  expect(await open({ current_step: 12 }, 'openReception')).toBe('reception');
  // A finished order is refused here too, with a toast, and the state counts although it is text.
  expect(await open({ status_id: '2' }, 'openReception')).toBeUndefined();
  expect(lastToast()).toBe('Orden finalizada!');
  // The list that still had it is an old one.
  await idle();
  // The refusal also loads the list again, so the finished order can leave it.
  expect(bench.requests.at(-1)?.path).toBe('order/search');
});

it('keeps company, search and state when it is loaded again', async () => {
  const orders = await list(2);
  orders.toggleCancelled();
  await idle();
  const cancelled = orders.list.rows?.length;
  // Makes sure there are cancelled orders; with none, the comparison after the restart would prove
  // little.
  expect(cancelled).toBeGreaterThan(0);
  // Loading again must use the same filter, so both the switch and the number of rows stay.
  await orders.list.restart();
  expect([orders.showsCancelled, orders.list.rows?.length]).toEqual([true, cancelled]);
  orders.toggleCancelled();
  await idle();
  expect(orders.showsCancelled).toBe(false);
});
