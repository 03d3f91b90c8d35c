/*
 * Checks what becomes of an order when two sale screens of one company, or a screen and somebody
 * at the backend, change it around the same time. The two `Pos` objects run in one process and
 * meet in the test backend behind `bench`. What a waiter does reaches it in the background:
 * `changes.settled()` waits for that, and `follow()` takes over what others did. The order of
 * these calls decides who knows what, so moving one can change what a test proves.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { dice } from '../../backend/dice';
import { allTables, lastToast, press, takenTables, testBackend } from '../../backend/testing';
import { decimal, isSet, whole } from '../api/answers';
import type { Product } from '../api/pos';
import { getTableOrder, type RestaurantOrder, type RestaurantTable } from '../api/table';
import { Checkout } from '../checkout/Checkout';
import { AppConfig } from '../core/config';
import { storedCompanies } from '../core/session';
import { dialogs } from '../platform/dialogs';
import type { CheckoutRequest } from '../sale/CheckoutRequest';
import { catalogueLine, withQuantity } from '../sale/lines';
import { toggleOption } from '../sale/modifiers';
import type { Sale } from '../sale/Sale';
import { Pos } from './Pos';

const bench = testBackend(7);
/**
 * Kept from the time the module loads: `badConnection` calls through to it, and `afterEach` puts
 * it back, so a test that fails halfway can't leave its bad connection to the next.
 */
const network = globalThis.fetch;
const sleep = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/** A connection that breaks off before or after the request arrived, or long before it does. */
function badConnection(roll: (sides: number) => number): void {
  globalThis.fetch = async (...request) => {
    // Uneven waits before and after a request let those of the two waiters overtake each other.
    await sleep(roll(12));
    const fate = roll(10);
    if (fate === 0) throw new TypeError('no connection');
    if (fate === 1) {
      // The backend has done the work by now, but the caller gets the same kind of error as for a
      // request that never left. It can't tell the two apart, and a plain repeat could add a dish
      // twice.
      await network(...request);
      throw new TypeError('answer lost');
    }
    // Such a request lands 30 to 69 ms after the caller gave up, perhaps behind his next try. On a
    // path without `Item`, a roll of 2 goes on to the normal answer below.
    if (fate === 2 && String(request[0]).includes('Item')) {
      void sleep(30 + roll(40)).then(() => network(...request));
      throw new TypeError('given up');
    }
    const answer = await network(...request);
    await sleep(roll(12));
    return answer;
  };
}

let waiters: Pos[];

beforeEach(async () => {
  AppConfig.COMPANY_TYPE_ID = 7;
  await bench.signIn();
  // Each screen has its own cart and order, but `dialogs` is common to both, so a toast doesn't
  // tell whose it is.
  waiters = [new Pos(storedCompanies()[0]), new Pos(storedCompanies()[0])];
  for (const pos of waiters) await pos.open();
});

afterEach(() => {
  globalThis.fetch = network;
  for (const pos of waiters) pos.close();
});

/** Units of each dish on an order. */
async function served({ id }: RestaurantTable): Promise<Map<number, number>> {
  // An order without products gives an empty map, so callers fall back to 0 for a dish that is
  // missing.
  const { products = [] } = (await getTableOrder(id, 1)) as RestaurantOrder;
  const units = new Map<number, number>();
  // One dish can stand on several rows, so they are added up: rows of 2 and 1 give 3 units.
  for (const row of products) units.set(whole(row.id), (units.get(whole(row.id)) ?? 0) + decimal(row.quantity));
  return units;
}

/**
 * Adds the first item of the catalogue straight to the cart, without `entry.pick`, and returns it
 * so that a test can look for its name. The catalogue must have rows by then.
 */
function sellDish({ catalogue, sale }: Pos): Product {
  const [dish] = catalogue.items.rows ?? [];
  sale.cart.add(catalogueLine(dish, sale.cart.place('₡')));
  return dish;
}

it('keeps the discount, the service charge and the name that each of two waiters gives a table', async () => {
  const [table] = await takenTables();
  const [giver, other] = waiters.map(({ sale, restaurant }) => ({ sale, order: restaurant.order }));
  for (const { order } of [giver, other]) await order.open(table);
  const dish = (waiters[0].catalogue.items.rows ?? []).find(({ modifiers }) => !modifiers?.length) as Product;
  other.order.rename('Cumpleaños');
  other.order.update();
  // The name is stored before the giver sends his terms. He has not called `follow` since, and
  // what he sends must not put the old name back.
  await other.order.changes.settled();
  // Read before the toggle, so the expectations hold whichever way the charge is set at first.
  const service = giver.sale.serviceCharge;
  giver.sale.discount.percent = 10;
  giver.sale.toggleServiceCharge();
  await giver.order.changes.settled();
  // Empties his screen, so that the terms he has after opening the table again come from the
  // backend and not from what he typed.
  giver.sale.clear();
  // He has not heard of it, and his cart has the old terms.
  await waiters[1].entry.pick(dish);
  await other.order.changes.settled();
  await giver.order.open(table);
  await giver.order.follow();
  await giver.order.changes.settled();
  await other.order.follow();
  const terms = ({ sale }: typeof giver) => [sale.discount.percent, sale.serviceCharge, sale.cart.lines.length];
  // Compared with the giver next, the number of lines has to agree as well as the terms.
  expect(terms(other)).toEqual([10, !service, other.sale.cart.lines.length]);
  expect(terms(giver)).toEqual(terms(other));
  expect(await getTableOrder(table.id, 1)).toMatchObject({ discount_percent: 10, apply_service_tax: service ? 0 : 1 });
  const named = (await allTables()).find(({ id }) => id === table.id);
  expect(named?.rest_table_name).toBe('Cumpleaños');
});

it.each([
  ['brings one more', false],
  ['looks at the table after a lost answer', true],
])('charges nobody again for what guests paid apart when the waiter %s', async (_case, lost) => {
  const [table] = await takenTables();
  const [{ restaurant, entry, catalogue, sale }] = waiters;
  const { order } = restaurant;
  await order.open(table);
  const dish = catalogue.items.rows?.find(
    ({ modifiers, cabys, quantity }) => !modifiers?.length && cabys && decimal(quantity) > 20,
  ) as Product;
  if (lost) bench.trouble.push({ path: 'table/addTableOrderItem', answer: 'lost', times: 1 });
  for (let units = 0; units < 4; units++) await entry.pick(dish);
  // Goes on until nothing is under way, since `before` has to include all four units, also the one
  // whose answer got lost.
  while (order.changes.busy) await order.changes.settled();
  const before = (await served(table)).get(whole(dish.id)) ?? 0;
  const line = bench.shop.documents.find(({ id }) => id === table.order_id)?.lines.at(-1);
  if (!line) throw new Error('no dish on the order');
  // Takes two units off in the backend without the waiter's knowledge, as when guests pay them
  // apart. His line stands at 4, so it has to end at 2, or at 3 if he brings one more.
  line.quantity = decimal(line.quantity) - 2;
  if (!lost) await entry.pick(dish);
  await order.changes.settled();
  await order.follow();
  await order.changes.settled();
  // With one more unit the table must hold `before` - 1. Had the cart sent its own total of 5
  // instead of the one new unit, it would be `before` + 1, and the two paid units would be charged
  // again.
  expect((await served(table)).get(whole(dish.id))).toBe(before - 2 + (lost ? 0 : 1));
  expect(decimal(sale.cart.lines.at(-1)?.quantity)).toBe(lost ? 2 : 3);
});

it('takes off what one waiter saw of a dish, not what the other has brought since', async () => {
  const [table] = await takenTables();
  const [owner, other] = waiters;
  const dish = owner.catalogue.items.rows?.find(
    ({ modifiers, cabys, quantity }) => !modifiers?.length && cabys && decimal(quantity) > 20,
  ) as Product;
  const before = (await served(table)).get(whole(dish.id)) ?? 0;
  await owner.restaurant.order.open(table);
  await owner.entry.pick(dish);
  await owner.restaurant.order.changes.settled();
  await other.restaurant.order.open(table);
  // Comes after the other waiter has opened the table, so his line doesn't count this unit.
  // Removing that line may take off 1 and not 2, which leaves `before` + 2 - 1.
  await owner.entry.pick(dish);
  await owner.restaurant.order.changes.settled();
  other.sale.cart.remove(other.sale.cart.lines[other.sale.cart.lines.length - 1]);
  await other.restaurant.order.changes.settled();
  expect((await served(table)).get(whole(dish.id))).toBe(before + 1);
});

it('leaves alone what one waiter adds to a dish while the other only looks at its line', async () => {
  const [table] = await takenTables();
  const [one, other] = waiters;
  for (const { restaurant } of waiters) await restaurant.order.open(table);
  const [line] = other.sale.cart.lines;
  const units = decimal(line.quantity);
  const [same] = one.sale.cart.lines;
  // Not awaited, so the other waiter opens and saves the line below while his screen still has the
  // old units.
  one.sale.cart.change(same, withQuantity(same, units + 1));
  other.entry.showLine(line);
  if (other.entry.dialog?.kind === 'edit') other.entry.dialog.save();
  for (const { restaurant } of waiters) await restaurant.order.changes.settled();
  // One update is right. A second would be the dialog saved without a change, which could write
  // the old units over the new ones.
  const sent = bench.requests.filter(({ path }) => path.endsWith('updateTableOrderItem'));
  expect([sent.length, decimal(((await getTableOrder(table.id, 1)) as RestaurantOrder).products[0].quantity)]).toEqual([
    1,
    units + 1,
  ]);
});

it('keeps the note, the add-on and the units that two waiters give one dish at the same moment', async () => {
  const [table] = await takenTables();
  const dish = waiters[0].catalogue.items.rows?.find(({ modifiers }) => modifiers?.length > 0) as Product;
  const [one, other] = waiters.map(({ sale, restaurant }) => ({ cart: sale.cart, order: restaurant.order }));
  await one.order.open(table);
  one.cart.add(catalogueLine(dish, one.cart.place('₡')));
  await one.order.changes.settled();
  await other.order.open(table);
  // Each waiter's own copy of the same line, taken before anybody changes it. The changes below
  // all start from these two.
  const lines = [one, other].map(({ cart }) => cart.lines[cart.lines.length - 1]);
  const [group] = lines[1].modifiers;
  one.cart.change(lines[0], { observation: 'Alérgico al maní' });
  await one.order.changes.settled();
  // He has not called `follow` since the note was written, so his change must carry the add-on
  // alone and not an empty note with it. The same goes for the units that the first waiter changes
  // next.
  other.cart.change(lines[1], { modifiers: toggleOption(lines[1].modifiers, group.id, group.options[0].id) });
  await other.order.changes.settled();
  one.cart.change(lines[0], withQuantity(lines[0], 3));
  await one.order.changes.settled();
  for (const { cart, order } of [one, other]) {
    await order.follow();
    const line = cart.lines[cart.lines.length - 1];
    const chosen = line.modifiers[0].options.filter(({ apply }) => isSet(apply)).map(({ name }) => name);
    expect([decimal(line.quantity), line.observation, chosen]).toEqual([
      3,
      'Alérgico al maní',
      [group.options[0].name],
    ]);
  }
});

it.each<[string, (sale: Sale) => void]>([
  ['who pays', ({ cart }) => cart.selectCustomer(bench.shop.customers[1])],
  ['of a discount', ({ discount }) => Object.assign(discount, { percent: 10 })],
  ['of the service charge', (sale) => sale.toggleServiceCharge()],
])('hears before a table is billed %s that a waiter has chosen while it was paid', async (_case, choose) => {
  const [table] = await takenTables();
  const [register, waiter] = waiters;
  for (const { restaurant } of waiters) await restaurant.order.open(table);
  // A different customer from the one the waiter picks in the first case, so that his choice is a
  // real change.
  register.sale.cart.selectCustomer(bench.shop.customers[0]);
  // `payment.pay()` leaves a request in `payment.checkout`. Each call builds a new `Checkout` from
  // it, with the terms that the register knows at that moment.
  const checkout = async () => {
    await register.payment.pay();
    return new Checkout(register.payment.checkout as CheckoutRequest);
  };
  const early = await checkout();
  // Lets the waiter start from the register's terms, so that the two differ afterwards only in
  // what he chooses.
  await waiter.restaurant.order.follow();
  choose(waiter.sale);
  waiter.restaurant.order.keepTerms();
  await waiter.restaurant.order.changes.settled();
  const sales = bench.shop.sales.length;
  // The second tap on the same checkout has to be refused like the first. Only one that is built
  // after `follow` gets through.
  for (let taps = 0; taps < 2; taps++) {
    // Cleared in each round, or the toast of the first tap would pass for that of the second.
    dialogs.toasts = [];
    const refused = early.pay();
    await vi.waitFor(() => expect(lastToast()).toBe('¡La orden ha cambiado! / Vuelva atrás y revise la orden'));
    await refused;
  }
  expect(bench.shop.sales).toHaveLength(sales);
  early.close();
  await register.restaurant.order.follow();
  expect(register.sale.terms).toEqual(waiter.sale.terms);
  // Not awaited yet, because `pay` ends only after "Finalizar" is pressed. `waitFor` repeats the
  // press until there is something to press.
  const paid = (await checkout()).pay();
  await vi.waitFor(() => press('Finalizar'));
  await paid;
  expect(bench.shop.sales.at(-1)?.client_id).toBe(waiter.sale.cart.customer?.id);
});

it('bills a table to whoever is chosen in its payment, also when a waiter has just chosen somebody else', async () => {
  const [table] = await takenTables();
  const [register, waiter] = waiters;
  const [, his, hers] = bench.shop.customers;
  for (const { restaurant } of waiters) await restaurant.order.open(table);
  await register.payment.pay();
  const checkout = new Checkout(register.payment.checkout as CheckoutRequest);
  waiter.sale.cart.selectCustomer(his);
  await waiter.restaurant.order.changes.settled();
  // Chosen after the waiter's customer has reached the backend. Unlike a choice made elsewhere
  // during payment, this one belongs to the checkout itself, so it wins and the payment is not
  // refused.
  checkout.selectCustomer(hers);
  // The first try comes to nothing.
  bench.trouble.push({ path: 'sales/addSale', answer: 'drop', times: 1 });
  await checkout.pay();
  // The failed try must leave her in the cart, not bring back the waiter's customer, or the second
  // try would bill him.
  expect(register.sale.cart.customer).toBe(hers);
  const paid = checkout.pay();
  await vi.waitFor(() => press('Finalizar'));
  await paid;
  expect(bench.shop.sales.at(-1)?.client_id).toBe(hers.id);
});

it.each([
  ['given to a table', false],
  ['added to it while it was open', true],
])('tells of a dish that was %s while somebody else billed that', async (_case, opened) => {
  const [table] = await takenTables();
  const [pos] = waiters;
  const { sale, restaurant } = pos;
  const { order } = restaurant;
  if (opened) await order.open(table);
  const { name } = sellDish(pos);
  // At an open table the cart sends the dish by itself; otherwise the whole cart is given to the
  // table, which first asks a question that "Agregar" answers.
  const given = opened ? order.changes.settled() : restaurant.selectTable(table);
  if (!opened) press('Agregar');
  await given;
  sale.clear();
  dialogs.toasts = [];
  // Billing by somebody else, as this screen meets it: the order is simply gone from the backend.
  bench.shop.documents = bench.shop.documents.filter(({ id }) => id !== table.order_id);
  await order.lookBack();
  // The bill may still be on its way.
  expect(dialogs.toasts).toEqual([]);
  // Puts `performance.now` 4 seconds ahead for the second look, without waiting. The first look
  // found the order gone too but had to keep quiet; this one has to warn.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 4000);
  await order.lookBack();
  clock.mockRestore();
  const where = table.rest_table_name || table.name;
  expect(lastToast()).toBe(`¡${where} ya no posee pedidos! / Si ya se cobró, revise que incluya: ${name}`);
});

it.each([
  ['that was billed a moment ago', true],
  ['that another waiter has opened a moment ago', false],
])('gives the cart to the order of now at a table %s', async (_case, billed) => {
  const [busy] = await takenTables();
  if (billed) bench.shop.documents = bench.shop.documents.filter(({ id }) => id !== busy.order_id);
  // What the waiter's screen still shows: an order that no longer exists, or a free table that has
  // one by now.
  const seen = billed ? { ...busy, rest_table_name: 'Familia Rojas' } : { ...busy, has_order: 0, order_id: 0 };
  const [pos] = waiters;
  const { restaurant } = pos;
  sellDish(pos);
  const assigned = restaurant.selectTable(seen);
  press('Agregar');
  await assigned;
  const sent = bench.requests.find(({ path }) => path === 'table/sendTableOrder')?.body;
  // The backend's present state has to win over `seen`: 0 asks for a new order where the old one
  // was billed, and the other waiter's order gets the dishes where there is one.
  expect(sent).toMatchObject({ rest_order_id: billed ? 0 : busy.order_id });
  await restaurant.order.changes.settled();
  // "Familia Rojas" went with the billed order, so the new guests must not inherit the name.
  expect((await allTables()).find(({ id }) => id === busy.id)?.rest_table_name).toBe('');
});

it.each([1, 2, 3, 4])(
  'two waiters at two tables lose no dish, and charge none twice, on a bad connection (%i)',
  async (seed) => {
    // The waiters and the connection draw from the same dice, so each seed mixes their steps and
    // the failures differently.
    const roll = dice(seed * 7919);
    const tables = (await takenTables()).slice(0, 2);
    const wanted = await Promise.all(tables.map(served));
    const dishes = (waiters[0].catalogue.items.rows ?? [])
      .filter(({ modifiers, is_fragmented, cabys }) => !modifiers?.length && !isSet(is_fragmented) && cabys)
      .slice(0, 4) as Product[];
    // Keeps `wanted`, which starts with what the tables held, in step with what the waiters do. It
    // is the yardstick for the backend at the end.
    const count = (table: number, dish: number, units: number) => {
      wanted[table].set(dish, (wanted[table].get(dish) ?? 0) + units);
    };
    /** Opens a table, whatever it takes. */
    const open = async (pos: Pos, table: number) => {
      while (!(await pos.restaurant.order.open(tables[table]))) await sleep(5);
    };

    badConnection(roll);
    await Promise.all(
      waiters.map(async (pos, waiter) => {
        const { cart } = pos.sale;
        const { order } = pos.restaurant;
        let table = waiter % 2 === 0 ? 0 : roll(2);
        await open(pos, table);
        for (let step = 0; step < 40; step++) {
          const action = roll(12);
          if (action < 8) {
            const dish = dishes[roll(dishes.length)];
            const before = cart.count;
            await pos.entry.pick(dish);
            // Counts what the cart really gained and not one unit for each pick, so a pick that
            // adds nothing leaves `wanted` alone.
            count(table, whole(dish.id), cart.count - before);
          } else if (action === 8) {
            // Each waiter takes back only what he brought himself.
            const line = cart.lines.findLast((candidate) => order.grows(candidate));
            if (line) {
              // Has to come before the removal: the whole line goes, so a line of 3 units takes 3
              // off.
              count(table, whole(line.id), -decimal(line.quantity));
              cart.remove(line);
            }
          } else if (action === 9) {
            table = roll(2);
            // The test doesn't wait for `settled` before he changes tables. What he brought to the
            // table he leaves has to arrive all the same.
            await open(pos, table);
          } else if (action === 10) await order.follow().catch(() => undefined);
          else await sleep(roll(25));
        }
      }),
    );

    globalThis.fetch = network;
    // The latest stragglers set out 69 ms after they were given up, so they are in before anything
    // is counted.
    await sleep(100);
    for (const pos of waiters) {
      for (const [position] of tables.entries()) {
        // Both waiters visit both tables again on the good connection, so that whatever is still
        // unsent gets through.
        await open(pos, position);
        await pos.restaurant.order.follow();
        await pos.restaurant.order.changes.settled();
      }
    }
    // A dish that was brought and taken back stands at 0 in `wanted` but may have no row on the
    // order, so zeros are dropped before comparing.
    const plain = (units: Map<number, number>) =>
      Object.fromEntries([...units].filter(([, amount]) => amount !== 0).sort(([one], [other]) => one - other));
    expect((await Promise.all(tables.map(served))).map(plain)).toEqual(wanted.map(plain));
    expect(dialogs.questions).toEqual([]);
  },
  60_000,
);
