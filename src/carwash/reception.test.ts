/*
 * Follows a car through the car wash reception, from its body style to its packages, and compares
 * what the screen shows as chosen with what the stored order will bill. An order is prepared on
 * the bench first and then opened, since the reception works on its own loaded copy. Toggles send
 * their requests in the background, so the tests wait with idle before they look. Requests are
 * dropped, refused, delayed or left unanswered on purpose, and afterwards the shown packages and
 * the bill must still agree.
 */
import { beforeEach, expect, it } from 'vitest';
import type { StoredOrder } from '../../backend/records';
import { idle, lastToast, testBackend } from '../../backend/testing';
import { storedCompanies } from '../core/session';
import { openOrder } from '../workshop/order';
import { savePage } from '../workshop/reception/Reception';
import { VehicleDetails } from '../workshop/reception/VehicleDetails';
import { carwashReception, laterStyle } from './carwashReception';
import { WashPackage } from './WashPackage';

const bench = testBackend(16);

beforeEach(() => bench.signIn());

const SEDAN = 1;
const SUV = 4;

/** The reception of a car that has no package yet, and what the back end has of its order. */
async function open(current_step = 1, style_id = SEDAN) {
  const stored = bench.shop.garage.orders.find(({ status_id }) => status_id === 1) as StoredOrder;
  // Step, body and jobs are written to the stored order before openOrder loads it; changed later,
  // they would not be in the loaded copy.
  Object.assign(stored, { current_step });
  Object.assign(stored.vehicle, { style_id });
  stored.work.jobs = [];
  const order = await openOrder(stored.company_id, stored.id);
  const reception = carwashReception(order, storedCompanies()[0], () => undefined);
  reception.show();
  await idle();
  return { order, stored, reception, ...reception.places };
}

/** The packages that the bill will have. */
const billed = ({ work }: StoredOrder) =>
  bench.shop.garage.services
    .filter(({ id }) => work.jobs.some(({ service }) => service.id === id))
    .map(({ name }) => name);

/** Lets the back end answer requests with a number, whatever they ask for. */
async function answering(path: RegExp, answer: number, work: () => Promise<unknown>) {
  const ask = globalThis.fetch;
  globalThis.fetch = (url, init) =>
    path.test(String(url)) ? Promise.resolve(new Response(String(answer))) : ask(url, init);
  // Gives fetch back whether the work succeeds or fails, and passes on the result of the work.
  return work().finally(() => (globalThis.fetch = ask));
}

it.each([
  [11, 1],
  [6, 6],
  [12, 12],
])('begins with the body at step %i, and leaves it at %i', async (step, after) => {
  // Opens with the body in all three cases. Only step 11 is set back, to 1, in the stored order; 6
  // and 12 stay as they are.
  const { reception, stored, Estilo } = await open(step);
  expect([reception.name, stored.current_step]).toEqual(['Estilo', after]);
  // The one that the car has stands first, and goes on though there is nothing to change.
  const [own] = Estilo.page.styles.value ?? [];
  expect(own.id).toBe(SEDAN);
  // An update that changes nothing may be answered with 0, and this must not keep the reception
  // from going on.
  await answering(/vehicle.update/, 0, () => Estilo.page.select(own));
  expect(reception.name).toBe('Paquetes');
});

it.each([
  ['arrives', undefined, true],
  ['is refused', 'error', false],
  ['never arrives', 'drop', false],
  ['arrives, and its answer is lost', 'lost', false],
] as const)(
  'a package that is chosen stands on the bill as it is shown, when the request %s',
  async (_, answer, shown) => {
    const { reception, stored, Paquetes } = await open();
    reception.select(1);
    await idle();
    const [basic] = Paquetes.page.packages?.value ?? [];
    // With an undefined answer the request goes through as usual.
    bench.trouble.push({ path: 'service/add_order_service', answer, times: 1 });
    basic.toggle();
    await idle();
    // Shown as chosen only if the answer came; in the other three cases it is off again and a
    // message tells why.
    expect([basic.chosen.value, !!lastToast()]).toEqual([shown, !shown]);
    expect(await Paquetes.page.save()).toBe(true);
    // The lost case is the hard one: the package did reach the order, but is not shown, so by the
    // end of the save it must be off the bill again.
    expect(billed(stored)).toEqual(shown ? [basic.offer.name] : []);
    if (!shown) basic.toggle();
    await idle();
    expect(billed(stored)).toEqual([basic.offer.name]);
    // One job for each sub-service of the package: a second set would mean that the repeated
    // toggle had added it twice.
    expect(stored.work.jobs).toHaveLength(basic.offer.service_item_list?.length ?? 0);
  },
);

it.each([
  ['in one go', false],
  ['after the order was left and opened again', true],
])('keeps a package in sight that was chosen for another body, %s', async (_, again) => {
  let { order, reception, stored, Estilo, Paquetes } = await open();
  // Reads the variable at each call, because Paquetes is replaced when the order is opened again.
  const names = () => Paquetes.page.packages?.value?.map(({ offer, chosen }) => [offer.name, chosen.value]);
  reception.select(1);
  await idle();
  Paquetes.page.packages?.value?.[0].toggle();
  await idle();
  // Either a new reception is built from the order as it is stored, or the same one goes back to
  // the body; the rest must come out alike.
  if (again) {
    order = await openOrder(order.company_id, order.id);
    reception = carwashReception(order, storedCompanies()[0], () => undefined);
    ({ Estilo, Paquetes } = reception.places);
    reception.show();
    await idle();
  } else reception.select(0);
  const suv = Estilo.page.styles.value?.find(({ id }) => id === SUV);
  if (!suv) throw new Error('no style');
  await Estilo.page.select(suv);
  await idle();
  // The package for the former body stands first and is still chosen, followed by the one for the
  // new body. Hidden, it would be billed with no way to take it off.
  expect(names()?.slice(0, 2)).toEqual([
    ['Lavado básico', true],
    ['Lavado básico grande', false],
  ]);
  Paquetes.page.packages?.value?.[0].toggle();
  await idle();
  expect(billed(stored)).toEqual([]);
});

it('takes a package off a car that the company has withdrawn meanwhile, and goes on', async () => {
  const { reception, stored, Paquetes } = await open();
  reception.select(1);
  await idle();
  const [basic, other] = Paquetes.page.packages?.value ?? [];
  for (const one of [basic, other]) one.toggle();
  await idle();
  // From here on no package fits a body, but the two that were chosen are still on the order.
  // Taking one off must work, and leave the other billed.
  for (const service of bench.shop.garage.services) service.styles = [];
  basic.toggle();
  await idle();
  expect([await Paquetes.page.save(), billed(stored), lastToast()]).toEqual([true, [other.offer.name], '']);
  bench.renew();
});

it.each([
  ['another body', SUV, '¡Advertencia! / Los servicios que ya tiene la orden mantienen su precio'],
  ['the body that it has', SEDAN, ''],
])('whoever chooses %s for a received car hears what that does to its prices', async (_, id, told) => {
  const { order } = await open();
  const { styles, select } = laterStyle(order);
  const style = (await styles.start())?.find((one) => one.id === id);
  if (!style) throw new Error('no style');
  await select(style);
  // The warning belongs to a real change only: choosing the body that the car has leaves the toast
  // empty.
  expect([order.vehicle.style_id, lastToast()]).toEqual([id, told]);
});

it('a package that another device has chosen is seen, and put on the order once', async () => {
  const { order, reception, stored, Paquetes } = await open();
  // A second reception of the same order with its own loaded copy, as on another device.
  const other = carwashReception(await openOrder(order.company_id, order.id), storedCompanies()[0], () => undefined);
  for (const one of [reception, other]) one.select(1);
  await idle();
  const [[mine, second], [theirs]] = [Paquetes, other.places.Paquetes].map(({ page }) => page.packages?.value ?? []);
  theirs.toggle();
  await idle();
  // Emptied after the other device has added its package, so that only the requests of this one
  // are counted.
  bench.requests.length = 0;
  // The first of these is already on the order and the second is not, so two toggles may lead to
  // just one request that adds.
  mine.toggle();
  second.toggle();
  await idle();
  expect(bench.requests.filter(({ path }) => path === 'service/add_order_service')).toHaveLength(1);
  // Makes the other device look again, and it must then show both packages.
  other.places.Paquetes.page.shown();
  await idle();
  const seen = other.places.Paquetes.page.packages?.value?.filter(({ chosen }) => chosen.value);
  expect(seen?.map(({ offer }) => offer.name)).toEqual(billed(stored));
});

it('bills the packages that are shown as chosen, however quickly all changes and lines break', async () => {
  // A fixed start makes the sequence the same in every run, so a failure can be repeated. The
  // first step gives 16 × 48271 = 772336, and roll(4) then returns 0. The products stay far below
  // 2^53, so they are exact.
  let state = 16;
  const roll = (sides: number) => {
    state = (state * 48_271) % 2_147_483_647;
    return state % sides;
  };
  for (let round = 0; round < 30; round++) {
    const { reception, stored, Estilo, Paquetes } = await open();
    const { page } = Paquetes;
    for (let move = 0; move < 12; move++) {
      const answer = ([undefined, 'drop', 'lost', 'error'] as const)[roll(4)];
      const path = ['service/get', 'service/add', 'service/delete', 'vehicle/'][roll(4)];
      // About half of the moves get a trouble, with a delay from 0 to 7; if its answer is
      // undefined, the request is only delayed.
      if (roll(2)) bench.trouble.push({ path, answer, delay: roll(8), times: 1 });
      const value = { Estilo: Estilo.page.styles, Paquetes: page.packages, Firma: null }[reception.name]?.value;
      // Stays undefined if the place has no list, and also if the list is empty: the remainder by
      // 0 is NaN, which finds no row. The next line then changes the place instead.
      const one = value?.[roll(value.length)];
      if (!one || !roll(4)) reception.select(roll(3));
      else if (one instanceof WashPackage) one.toggle();
      else await Estilo.page.select(one);
      // Waits only about half of the time, so that other moves meet requests that are still under
      // way.
      if (roll(2)) await idle();
    }
    await idle();
    // Troubles that met no request are thrown away, so that the last look at the packages and the
    // way back run undisturbed.
    bench.trouble.length = 0;
    reception.select(1);
    page.shown();
    await idle();
    await reception.back();
    const chosen = page.packages?.value?.filter(({ chosen: { value } }) => value) ?? [];
    // Sorted on both sides, as only the set of names matters here and not their order.
    expect(billed(stored).sort()).toEqual(chosen.map(({ offer }) => offer.name).sort());
  }
});

it('the client can be reached with the telephone that was typed for him', async () => {
  const { order, stored, Paquetes } = await open();
  const { id, name } = bench.shop.customers[4];
  await Paquetes.page.selectCustomer({ id, name, phone: '8888 1234', email: '' } as never);
  // The typed telephone goes into the opened order, while the stored order gets the id of the
  // chosen customer.
  expect([order.client.whatsapp_number, stored.client.id]).toEqual(['8888 1234', id]);
});

it('a correction that changes nothing may be answered with 0; what is changed must be stored', async () => {
  const { order, stored } = await open(12);
  Object.assign(order, { fuel: '57.00' });
  const page = new VehicleDetails(order, true);
  const save = () => savePage(order, page);
  await save();
  // The first save has stored the fuel, so the second has nothing new: 0 is accepted, and no
  // message appears.
  expect([stored.fuel, await answering(/update/, 0, save), lastToast()]).toEqual(['57.00', true, '']);
  page.set({ chassis: 'LVC-100' });
  // The entries run from left to right: with a changed chassis the 0 counts as a failure, then the
  // same save succeeds, and only after that is the stored value read.
  expect([await answering(/update/, 0, save), await save(), stored.vehicle.chassis]).toEqual([false, true, 'LVC-100']);
});
