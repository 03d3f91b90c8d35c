/*
 * Runs a whole `Pos` against a simulated back end and checks that tables, take-away orders, bills
 * and kitchen commands agree with the cart. Before each test a fresh `Pos` is signed in and
 * opened. Tests then act through `pos`, answer its questions with `press`, and compare the cart
 * with what the back end has stored. Bad connections are played by entries in `bench.trouble`,
 * which stay in force until they are used up or the list is emptied. Changes to an order travel in
 * the background, so a test waits for `order.changes` before it looks at the result.
 */
import { when } from 'mobx';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { OpenDocument } from '../../backend/records';
import type { Trouble } from '../../backend/server';
import { allTables, answer, freeTables, lastToast, press, takenTables, testBackend } from '../../backend/testing';
import { whole } from '../api/answers';
import type { CompanySetting, DocumentRow, Product, SaleLine } from '../api/pos';
import { getProforms } from '../api/proform';
import {
  addTableOrder,
  type DocumentLine,
  getTableOrder,
  getTakeAwayOrders,
  type RestaurantOrder,
  type RestaurantTable,
  updateTableOrderItem,
} from '../api/table';
import { Checkout } from '../checkout/Checkout';
import { TakeAway } from '../checkout/TakeAway';
import { AppConfig } from '../core/config';
import { storedCompanies } from '../core/session';
import { dialogs } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import * as kitchen from '../printing/KitchenCommands';
import { totalsFor } from '../restaurant/orders/newOrder';
import type { SaleCheckout } from '../sale/CheckoutRequest';
import { catalogueLine, hasUnprinted } from '../sale/lines';
import { Pos } from './Pos';

const bench = testBackend(7);
let pos: Pos;

// The order counts: the company type is set before anything is built, and signing in fills the
// stored companies from which `Pos` gets its own.
beforeEach(async () => {
  AppConfig.COMPANY_TYPE_ID = 7;
  await bench.signIn();
  pos = new Pos(storedCompanies()[0]);
  await pos.open();
  // Vitest runs a function that `beforeEach` returns after the test. Troubles go first, so that
  // changes still under way meet a back end that answers; closing comes last, once they have
  // settled.
  return async () => {
    bench.trouble.length = 0;
    await pos.restaurant.order.changes.settled();
    pos.close();
  };
});

/**
 * Asks through the API, as the app does, whereas `storedOrder` reaches into the back end's
 * records. A table without an order gives an empty object, so `products` may be missing in spite
 * of the cast.
 */
const orderOf = async (table: number) => (await getTableOrder(table, pos.company.id)) as RestaurantOrder;
/** The order of a table as the back end keeps it. */
const storedOrder = ({ order_id }: RestaurantTable) =>
  bench.shop.documents.find(({ id }) => id === order_id) as OpenDocument;
/** As when somebody else bills it, or voids it. */
const removeOrder = ({ order_id }: RestaurantTable) => {
  // Puts a new array in place instead of cutting the old one. A record that a test got from
  // `storedOrder` before stays usable, but no longer belongs to the back end.
  bench.shop.documents = bench.shop.documents.filter(({ id }) => id !== order_id);
};
/**
 * Counts units and not lines: lines of 2 and 1 give 3. `Number` is needed because a stored
 * quantity may be text, which `+` would join.
 */
const unitsOf = (table: RestaurantTable) =>
  storedOrder(table).lines.reduce((units, { quantity }) => units + Number(quantity), 0);
/**
 * Adds the first product straight to the cart, past `pos.entry`. Two calls therefore make two
 * lines of the same dish, where picking it twice may raise the quantity of one.
 */
const sellDish = () => {
  const [dish] = pos.catalogue.items.rows ?? [];
  pos.sale.cart.add(catalogueLine(dish, pos.sale.cart.place('₡')));
  return dish;
};

it('keeps the order of an open table the same as the cart', async () => {
  const [table] = await takenTables();
  const { order } = pos.restaurant;
  await order.open(table);
  const { cart } = pos.sale;
  const before = cart.lines.length;
  expect(before).toBe((await orderOf(table.id)).products.length);

  sellDish();
  // The cart had `before` lines, so the new one sits at that very index.
  const added = cart.lines[before];
  cart.change(added, { quantity: 3, total: Number(added.price) * 3 });
  await order.changes.settled();
  expect((await orderOf(table.id)).products.map(({ quantity }) => Number(quantity)).at(-1)).toBe(3);
  expect([order.news.text, dialogs.toasts]).toEqual([`¡${added.name} actualizado!`, []]);
  // The quantity is already 3, yet the message of the last change goes at once, before anything
  // could be sent.
  cart.change(added, { quantity: 3 });
  expect(order.news.text).toBe('');

  cart.remove(added);
  await order.changes.settled();
  expect((await orderOf(table.id)).products).toHaveLength(before);
});

// A refusal differs from a broken connection: trying again can't help. The table is let go and the
// cart emptied, and the toast names the dish that didn't get onto the order.
it('lets go of the table when its order refuses a line, so that nothing is served unbilled', async () => {
  const [table] = await takenTables();
  await pos.restaurant.order.open(table);
  // Somebody else has billed it.
  removeOrder(table);
  const { name } = sellDish();
  await pos.restaurant.order.changes.settled();
  expect([lastToast(), pos.sale.cart.lines.length, pos.restaurant.order.table]).toEqual([
    `¡Error al agregar ${name}! / La orden ya se facturó o se eliminó`,
    0,
    null,
  ]);
});

it('tells of a dish that its order keeps, so that nobody takes it for cancelled', async () => {
  const [table] = await takenTables();
  const { order } = pos.restaurant;
  await order.open(table);
  const [line] = pos.sale.cart.lines;
  // Without `times` the trouble holds for the whole test, so each further try to delete the dish
  // fails as well.
  bench.trouble.push({ path: 'table/deleteTableOrderItem', answer: 'html' });
  pos.sale.cart.remove(line);
  // One `settled()` may end while a change still waits for its next try. The loop goes on until
  // nothing is left to send or the app has given up.
  while (order.changes.busy) await order.changes.settled();
  expect([lastToast(), order.table]).toEqual([`¡Error al eliminar ${line.name}! / Intente nuevamente`, null]);
});

// The verb of the message depends on what the order had got. A dish that was on it, for long or
// for a moment, fails to be taken off; one that was added offline never reached it, so the message
// speaks of adding, although it was removed from the cart too.
it.each<[string, bring: (goOffline: () => void) => unknown, verb: string]>([
  ['had long been on it', (goOffline) => goOffline(), 'eliminar'],
  [
    'had just come to it',
    async (goOffline) => {
      sellDish();
      await pos.restaurant.order.changes.settled();
      goOffline();
    },
    'eliminar',
  ],
  [
    'had never come to it',
    (goOffline) => {
      goOffline();
      sellDish();
    },
    'agregar',
  ],
])(
  'tells of a dish that was taken off offline, when it %s and others bill the order first',
  async (_case, bring, verb) => {
    const [table] = await takenTables();
    const { order } = pos.restaurant;
    const { cart } = pos.sale;
    await order.open(table);
    await bring(() => bench.trouble.push({ path: 'table/', answer: 'drop' }));
    const line = cart.lines[cart.lines.length - 1];
    cart.remove(line);
    // A single wait, since the connection is still down and the change can't get through. The
    // order goes before the connection comes back, so that the next try is refused and not merely
    // lost.
    await order.changes.settled();
    removeOrder(table);
    bench.trouble.length = 0;
    while (order.changes.busy) await order.changes.settled();
    expect([lastToast(), order.table]).toEqual([
      `¡Error al ${verb} ${line.name}! / La orden ya se facturó o se eliminó`,
      null,
    ]);
  },
);

// Three changes wait at the same time, and one toast has to name them in the order in which they
// were made.
it('names all dishes that were changed too late for the bill, and sends none of them to the kitchen', async () => {
  const { order } = pos.restaurant;
  const { cart } = pos.sale;
  const table = (await takenTables()).find((row) => storedOrder(row).lines.length > 2) as RestaurantTable;
  // Set in the back end before the table is opened, so that going to 2 in the cart is a real
  // decrease, from 3.
  storedOrder(table).lines[2].quantity = 3;
  await order.open(table);
  const [first, second, lowered] = cart.lines;
  bench.trouble.push({ path: 'table/', answer: 'drop' });
  cart.remove(first);
  cart.remove(second);
  cart.change(lowered, { quantity: 2 });
  await order.changes.settled();
  removeOrder(table);
  bench.trouble.length = 0;
  while (order.changes.busy) await order.changes.settled();
  expect(lastToast()).toContain(
    `¡Error al eliminar ${first.name}! ¡Error al eliminar ${second.name}! ¡Error al actualizar ${lowered.name}! / `,
  );
  // No question is open, which shows that the kitchen is not offered these dishes.
  expect([dialogs.question, order.table]).toEqual([undefined, null]);
});

it('never gives the order of a table the amounts of another cart', async () => {
  const [first, second] = await takenTables();
  const { order } = pos.restaurant;
  const changes = () => bench.requests.filter(({ path }) => path === 'table/updateOrder').length;
  // Not awaited: the name is changed while the lines are still on their way. The amounts in the
  // cart aren't those of this table yet, so no `updateOrder` may go out, though the table already
  // counts as open.
  const opened = order.open(first);
  order.rename('Cumpleaños');
  order.update();
  expect([order.table, changes()]).toEqual([first, 0]);
  await opened;

  // The failed answer comes 50 ms later, when the second table is open. It must not empty the cart
  // of that table or let go of it.
  bench.trouble.push({ path: 'table/addTableOrderItem', delay: 50, answer: 'error' });
  sellDish();
  await order.open(second);
  expect([order.table, pos.sale.cart.lines.length > 0]).toEqual([second, true]);

  // When the lines of a table don't arrive, it is not kept open with the cart of the one before:
  // the table becomes null and the loading ends.
  bench.trouble.push({ path: 'table/getRestOrderByTableId', answer: 'drop' });
  await order.open(first);
  expect([order.table, pos.sale.cart.loading]).toEqual([null, false]);
});

it.each([
  ['on the house', 100, ''],
  ['made without salt', 0, 'Sin sal'],
])('begins a new line for the next guest who orders a dish that was %s for another', async (_case, percent, note) => {
  const dish = pos.catalogue.items.rows?.find(({ modifiers }) => modifiers.length === 0);
  if (!dish) throw new Error('no plain dish');
  const { cart } = pos.sale;
  await pos.entry.pick(dish);
  cart.change(cart.lines[0], { discount_percent: percent, observation: note });
  // The first pick made the line that was then changed. This one finds no line on the same terms
  // and begins a second, and the next one joins it: quantities 1 and 2, with the discount or note
  // on the first alone.
  await pos.entry.pick(dish);
  await pos.entry.pick(dish);
  expect(cart.lines.map((line) => [line.quantity, line.discount_percent, line.observation])).toEqual([
    [1, percent, note],
    [2, 0, ''],
  ]);
});

it('asks once whether a table without an order gets one', async () => {
  const [free] = await freeTables();
  const { order } = pos.restaurant;
  await order.open(free);
  sellDish();
  sellDish();
  // The second dish is added while the question is still open, and must not raise another. Both
  // dishes then go into the one order.
  expect(dialogs.questions.map(({ title }) => title)).toEqual(['¡Esta mesa no posee orden!']);
  press('Crear orden');
  await vi.waitFor(() => expect(order.table?.order_id).toBeGreaterThan(0));
  expect((await orderOf(free.id)).products).toHaveLength(2);
  expect(pos.sale.cart.origin).toEqual({ sale_from: 3, id: order.table?.order_id });
});

// The cases differ in what the back end knows. With a dropped request it has nothing, while with a
// lost answer it may have the dishes already, so sending them again must not double them.
it.each([
  ['the connection broke before', 'drop'],
  ['only the answer was lost', 'lost'],
  ['the answer made no sense', 'html'],
] as const)('sends again what did not reach the order, also after a restart, when %s', async (_case, answer) => {
  const [table] = await takenTables();
  const { order } = pos.restaurant;
  await order.open(table);
  const before = pos.sale.cart.lines.length;
  bench.trouble.push({ path: 'table/', answer });
  sellDish();
  sellDish();
  const [line, next] = pos.sale.cart.lines.slice(before);
  pos.sale.cart.change(next, { quantity: 4 });
  // Two changes and not three: the quantity of 4 is part of the second dish's addition, which
  // hasn't arrived yet.
  await vi.waitFor(() => expect(order.changes.unsent).toEqual([{ name: table.name, changes: 2 }]));
  expect([order.isUnsent(line), order.isUnsent(pos.sale.cart.lines[0])]).toEqual([true, false]);
  pos.sale.clear();
  // Emptying the cart doesn't drop what its order still has to get.
  expect(order.changes.unsent).toHaveLength(1);

  // A restart is played by a second `Pos` for the same company. The unsent changes have to come
  // from storage, as the first object is closed.
  pos.close();
  pos = new Pos(storedCompanies()[0]);
  await pos.open();
  // Opening fails as long as the trouble lasts, because what is unsent must reach the order before
  // its lines are shown. Once the list is empty it succeeds, and the quantities are 1 and 4, each
  // dish once.
  expect(await pos.restaurant.order.open(table)).toBe(false);
  bench.trouble.length = 0;
  expect(await pos.restaurant.order.open(table)).toBe(true);
  expect(pos.sale.cart.lines.slice(before).map(({ quantity }) => Number(quantity))).toEqual([1, 4]);
  expect(pos.restaurant.order.changes.unsent).toEqual([]);
});

it('brings to a new order what is scanned while it is being made', async () => {
  const { cart } = pos.sale;
  const [free] = await freeTables();
  await pos.restaurant.order.open(free);
  const { name } = sellDish();
  bench.trouble.push({ path: 'table/sendTableOrder', delay: 200, times: 1 });
  press('Crear orden');
  // The request has left by now with one unit in it, and its answer takes 200 ms. The two changes
  // that follow can't be in it and must be sent after the order has its number.
  await vi.waitFor(() => expect(bench.requests.some(({ path }) => path === 'table/sendTableOrder')).toBe(true));
  const [first] = cart.lines;
  cart.change(first, { quantity: 2 });
  cart.add({ ...first, name: 'Cerveza', count: 2 });
  await vi.waitFor(() => expect(whole(pos.restaurant.order.table?.order_id)).toBeGreaterThan(0));
  await pos.restaurant.order.changes.settled();
  const { products } = await orderOf(free.id);
  expect(products.map((row) => [row.name, Number(row.quantity)])).toEqual([
    [name, 2],
    ['Cerveza', 2],
  ]);
});

// The cart may hold the same number twice, or none that counts. The order needs three different
// ones above 1,000,000, since its lines are told apart by them.
it('gives each line of an order a number of its own, whatever the cart had', async () => {
  const [free] = await freeTables();
  for (const count of [5_000_001, 5_000_001, Number.NaN]) {
    sellDish();
    pos.sale.cart.lines[pos.sale.cart.lines.length - 1].count = count;
  }
  await pos.restaurant.order.create(free);
  const numbers = (await orderOf(free.id)).products.map((row) => Number(row.quick_product_id));
  expect([new Set(numbers).size, Math.min(...numbers) > 1_000_000]).toEqual([3, true]);
});

it('says before a table without an order is closed that its dishes go with it', async () => {
  const messages: (string | undefined)[] = [];
  for (const wanted of [takenTables, freeTables]) {
    await pos.restaurant.order.open((await wanted())[0]);
    // Refusing the order leaves the dish in the cart with no order to hold it. Closing such a
    // table loses the dish, so that message carries a warning, while that of a taken table is
    // empty.
    if (wanted === freeTables) {
      sellDish();
      press('Cancelar');
    }
    // Not awaited, as it waits for the answer to its question. The message is read while the
    // question is open, and `press` then lets the closing go on.
    void pos.restaurant.closeTable();
    messages.push(dialogs.question?.message);
    press('Cerrar');
  }
  expect(messages).toEqual(['', 'Los ítems agregados se borran al cerrarla']);
});

it('leaves no empty cart on a phone when a table is closed', async () => {
  const [table] = await takenTables();
  await pos.restaurant.order.open(table);
  // On a phone the cart covers the catalogue. Closing the table has to empty the cart and also
  // bring the catalogue back to the front.
  pos.showPage('cart');
  const closed = pos.restaurant.closeTable();
  press('Cerrar');
  await closed;
  expect([pos.sale.cart.lines.length, pos.page]).toEqual([0, 'catalogue']);
});

it('never makes a second order, nor a dish twice, of one whose answer was lost', async () => {
  const [free] = await freeTables();
  const orders = () => bench.shop.documents.filter(({ kind }) => kind === 'take_away').length;
  const before = orders();
  sellDish();
  // The back end makes the order, but the app never hears of it: the cart keeps its dish while the
  // number of orders has already grown by one.
  bench.trouble.push({ path: 'table/sendTableOrder', answer: 'lost', times: 1 });
  await pos.restaurant.createTakeAway();
  expect([pos.sale.cart.lines.length, orders()]).toEqual([1, before + 1]);
  sellDish();
  void pos.restaurant.createTakeAway();
  // Presses as soon as there is something to press; `waitFor` repeats until that works. There is
  // still one order more than before, now with two lines: the second try has completed the first.
  await vi.waitFor(() => press('Cancelar'));
  expect([orders(), bench.shop.documents.at(-1)?.lines.length]).toEqual([before + 1, 2]);

  bench.trouble.push({ path: 'table/sendTableOrder', answer: 'lost', times: 1 });
  // In the first round the answer is lost after the dish was stored, so it also stays in the cart.
  // The second round sends that dish and a new one; the order must then hold 2 lines, where a
  // plain repeat would give 3.
  for (const lines of [1, 2]) {
    sellDish();
    const assigned = pos.restaurant.selectTable(free);
    press('Agregar');
    await assigned;
    expect((await orderOf(free.id)).products).toHaveLength(lines);
  }
  expect(pos.sale.cart.lines).toHaveLength(0);
});

describe.each(['lost', 'garbled'] as const)('at an open table, with every second answer %s,', (answer) => {
  // Takes the second product without modifiers, so that adding it needs no choice of options.
  const dish = () => {
    const [, plain] = (pos.catalogue.items.rows ?? []).filter(({ modifiers }) => modifiers.length === 0);
    return catalogueLine(plain, pos.sale.cart.place('₡'));
  };
  // Returns a function because the table of cases is built before any test has run, when `pos` is
  // not set yet. The other helpers with a value work the same way and read `pos` when the step is
  // taken.
  const change = (values: Partial<SaleLine>) => () => {
    const { cart } = pos.sale;
    cart.change(cart.lines[cart.lines.length - 1], values);
  };
  const add = () => pos.sale.cart.add(dish());
  const remove = () => pos.sale.cart.remove(pos.sale.cart.lines[pos.sale.cart.lines.length - 1]);
  // Setting the percentage alone tells nobody; `termsChanged` is what makes the order hear of it.
  const discount = (percent: number | null) => () => {
    pos.sale.discount.percent = percent;
    pos.sale.termsChanged();
  };
  const service = () => pos.sale.toggleServiceCharge();
  const rename = (name: string) => () => {
    pos.restaurant.order.rename(name);
    pos.restaurant.order.update();
  };

  // The steps that go back matter most. A line starts at 3 units and goes to 1, with the answer
  // lost; typing 3 again equals the last confirmed state, but the back end may already hold 1, so
  // the 3 has to be sent all the same.
  it.each<[string, (() => void)[]]>([
    ['units', [change({ quantity: 4 }), change({ quantity: 6 })]],
    ['units, typed back,', [change({ quantity: 1 }), change({ quantity: 3 })]],
    ['a note', [change({ observation: 'Sin sal' }), change({ observation: 'Sin azúcar' })]],
    ['a note, typed back,', [change({ observation: 'Sin sal' }), change({ observation: '' })]],
    ['a dish', [add, change({ quantity: 2 })]],
    ['a dish, taken off again,', [add, remove]],
    ['a dish in place of another', [remove, add]],
    ['the discount', [discount(10), discount(5)]],
    ['the discount, taken back,', [discount(10), discount(null)]],
    ['the service charge', [service]],
    ['the service charge, switched back,', [service, service]],
    ['its name', [rename('Doña Flor'), rename('Familia Rojas')]],
  ])('%s becomes what stands in the cart', async (_case, steps) => {
    const [table] = await takenTables();
    const { order } = pos.restaurant;
    await order.open(table);
    pos.sale.cart.add({ ...dish(), quantity: 3 });
    await order.changes.settled();
    for (const step of steps) {
      // Each kind of write fails once and works on the next try. The paths are beginnings that
      // cover several calls, and reading the order is left undisturbed.
      const writes = ['table/updateT', 'table/updateO', 'table/add', 'table/delete'];
      bench.trouble.push(...writes.map((path) => ({ path, answer, times: 1 })));
      step();
      while (order.changes.busy) await order.changes.settled();
      // Drops the troubles that this step didn't use, so that they don't pile up for the next one.
      bench.trouble.length = 0;
    }
    const { cart, serviceCharge } = pos.sale;
    // Brings cart lines and stored lines to the same form, with the quantity as a number, so that
    // the two can be compared.
    const inShort = (lines: readonly (SaleLine | DocumentLine)[]) =>
      lines.map(({ id, quantity, observation }) => [id, Number(quantity), observation]);
    const stored = await orderOf(table.id);
    expect(inShort(stored.products)).toEqual(inShort(cart.lines));
    // The app keeps no discount as null and the back end as 0; the service charge is true or false
    // here and 1 or 0 there.
    expect(stored).toMatchObject({
      discount_percent: pos.sale.discount.percent ?? 0,
      apply_service_tax: serviceCharge ? 1 : 0,
    });
    expect((await allTables()).find(({ id }) => id === table.id)?.rest_table_name ?? '').toBe(
      order.table?.rest_table_name ?? '',
    );
  });
});

describe.each([
  ['the order of a table', false],
  ['an order to take away', true],
])('%s whose answer was lost', (_kind, takesAway) => {
  const plain = (position: number) =>
    catalogueLine(
      (pos.catalogue.items.rows ?? []).filter(({ modifiers }) => modifiers.length === 0)[position],
      pos.sale.cart.place('₡'),
    );
  // Takes the first line off before it adds another, so a cart of one dish is empty for a moment.
  // Called for 1 and then 0, it ends with the dish it began with, but on a new line.
  const replace = (position: number) => {
    const { cart } = pos.sale;
    cart.remove(cart.lines[0]);
    cart.add(plain(position));
  };

  it.each<[string, () => void]>([
    ['nothing', () => undefined],
    ['its only dish', () => replace(1)],
    ['its only dish, and back', () => [1, 0].forEach(replace)],
    ['the number of units', () => pos.sale.cart.change(pos.sale.cart.lines[0], { quantity: 3 })],
    ['a note', () => pos.sale.cart.change(pos.sale.cart.lines[0], { observation: 'Sin sal' })],
    ['one more dish', () => pos.sale.cart.add(plain(2))],
    ['who it is for', () => pos.sale.cart.nameCustomer('Doña Flor')],
    ['the discount', () => Object.assign(pos.sale.discount, { percent: 10 })],
    ['the service charge', () => pos.sale.toggleServiceCharge()],
  ])('is made once, as it stands in the cart after a change of %s', async (_case, change) => {
    const { cart, discount } = pos.sale;
    const [free] = await freeTables();
    const before = bench.shop.documents.length;
    // Sends the cart to either destination and answers what is asked on the way. A table wants
    // "Agregar" first; after that the wait must be over before a further question, such as whether
    // to bill now, is refused.
    const send = async () => {
      const sent = takesAway ? pos.restaurant.createTakeAway() : pos.restaurant.selectTable(free);
      if (!takesAway) press('Agregar');
      await vi.waitFor(() => expect(dialogs.wait).toBeUndefined());
      if (dialogs.question) press('Cancelar');
      await sent;
    };
    cart.add(plain(0));
    for (const answer of ['lost', 'garbled'] as const) {
      bench.trouble.push({ path: 'table/sendTableOrder', answer, times: 1 });
      await send();
      change();
      // Written down before the second sending, because success empties the cart and with it the
      // customer and the terms.
      const wanted = {
        lines: cart.lines.map(({ id, quantity, observation }) => ({ id, quantity, observation })),
        client_name: cart.customer?.name ?? null,
        discount_percent: discount.percent ?? 0,
        apply_service_tax: pos.sale.serviceCharge ? 1 : 0,
      };
      await send();
      // The first sending has made the order, so the second must bring it up to date: one document
      // more than before, and not two.
      expect([cart.lines.length, bench.shop.documents.length]).toEqual([0, before + 1]);
      expect(bench.shop.documents.at(-1)).toMatchObject(wanted);
      // Removes the order and begins a new cart, so that the round with the other kind of bad
      // answer counts from the same number of documents.
      bench.shop.documents.pop();
      cart.add(plain(0));
    }
  });
});

it('leaves dishes at the table where a lost answer had put them, as they are in the cart by now', async () => {
  const [first, second] = await freeTables();
  const { cart } = pos.sale;
  for (const dish of (pos.catalogue.items.rows ?? []).slice(0, 2)) {
    cart.add(catalogueLine(dish, pos.sale.cart.place('₡')));
  }
  bench.trouble.push({ path: 'table/sendTableOrder', answer: 'lost', times: 1 });
  // False to the caller, although the back end has put both dishes on the first table. The app
  // can't tell this from a request that never arrived.
  expect(await pos.restaurant.order.create(first)).toBe(false);
  cart.remove(cart.lines[0]);
  cart.change(cart.lines[0], { quantity: 3 });
  // The second table was tapped, but the dishes are found on the first. They stay there, brought
  // up to date to one line of 3 units, and the open order carries the first table's name; the
  // second table gets nothing.
  expect(await pos.restaurant.order.create(second)).toBe(true);
  expect([lastToast(), pos.restaurant.order.name]).toEqual([
    `¡Los productos ya estaban en ${first.name}! / Se había perdido la conexión al asignarlos`,
    first.name,
  ]);
  expect((await orderOf(first.id)).products.map(({ quantity }) => Number(quantity))).toEqual([3]);
  expect(await orderOf(second.id)).toEqual({});
});

it.each([
  ['the same table', 0],
  ['another table', 1],
])('lets nobody pay twice when an order that was given up arrives after %s got its dishes', async (_case, next) => {
  const free = await freeTables();
  const { order } = pos.restaurant;
  sellDish();
  // A dropped request doesn't reach the back end. Its body is kept as `late` and delivered by hand
  // further down, as a slow network might do.
  bench.trouble.push({ path: 'table/sendTableOrder', answer: 'drop', times: 1 });
  expect(await order.create(free[0])).toBe(false);
  const late = bench.requests.findLast(({ path }) => path === 'table/sendTableOrder')?.body;
  expect(await order.create(free[next])).toBe(true);
  // Looks for the order that was given up. It hasn't arrived yet, so the message of success
  // stands.
  await order.lookBack();
  expect(lastToast()).toBe('¡Productos asignados correctamente!');
  // Now the back end gets the same dishes a second time, for the first table.
  await addTableOrder(late as Parameters<typeof addTableOrder>[0]);
  await order.follow();
  await order.changes.settled();
  await order.lookBack();
  expect((await orderOf(free[next].id)).products).toHaveLength(1);
  // `next` is 0 for the same table, where the surplus is taken away quietly and one line remains.
  // For another table it is 1, and the dishes stand at both, so the waiter is told where to remove
  // them.
  expect(lastToast()).toBe(
    next
      ? `¡Los productos quedaron también en ${free[0].name}! / Quítelos de ahí para que no se cobren dos veces`
      : '¡Productos asignados correctamente!',
  );
});

it('puts a table right that an order reaches twice, also when nobody has it open any more', async () => {
  const [free] = await freeTables();
  const { order } = pos.restaurant;
  sellDish();
  bench.trouble.push({ path: 'table/sendTableOrder', answer: 'drop', times: 1 });
  await order.create(free);
  const late = bench.requests.findLast(({ path }) => path === 'table/sendTableOrder')?.body;
  await order.create(free);
  // Without a cart there is no open table that would be followed. The double dish has to go all
  // the same, which is why the test keeps asking the back end until one line is left.
  pos.sale.clear();
  await addTableOrder(late as Parameters<typeof addTableOrder>[0]);
  await vi.waitFor(async () => expect((await orderOf(free.id)).products).toHaveLength(1));
});

// The case's own words serve as the name that is typed, so a name left over from another case
// would not match.
it.each<[string, (next: RestaurantTable) => unknown]>([
  ['is closed', () => pos.restaurant.closeTable()],
  ['makes room for another', (next) => pos.restaurant.selectTable(next)],
  [
    'was to be renamed, and is not',
    async () => {
      await pos.restaurant.rename(pos.restaurant.order.table as RestaurantTable);
      pos.restaurant.cancelName();
    },
  ],
])('keeps the name that was typed for a table when it %s', async (name, end) => {
  const [table, next] = await takenTables();
  await pos.restaurant.order.open(table);
  pos.sale.cart.selectCustomer(null);
  pos.sale.cart.nameCustomer(name);
  // Not awaited yet, as some of these ways ask first. The question is answered where there is one,
  // and then the work can end.
  const ended = end(next);
  if (dialogs.question) press('Cerrar');
  await ended;
  await pos.restaurant.order.changes.settled();
  expect((await orderOf(table.id)).client_name).toBe(name);
});

it('neither shows nor sends the passing name of a table before it is confirmed', async () => {
  const [table] = await takenTables();
  const { order } = pos.restaurant;
  await order.open(table);
  // `typeName` holds a draft. Until `saveName`, both the shown name and the name sent along with a
  // dish must be the old one; after it the draft is undefined again.
  order.typeName('Cumpleaños');
  sellDish();
  await order.changes.settled();
  const sent = bench.requests.findLast(({ path }) => path === 'table/addTableOrderItem')?.body;
  expect([order.name, sent]).toEqual([
    table.rest_table_name || table.name,
    expect.objectContaining({ rest_table_name: table.rest_table_name }),
  ]);
  order.saveName();
  await order.changes.settled();
  const named = (await allTables()).find(({ id }) => id === table.id)?.rest_table_name;
  expect([order.name, order.typedName, named]).toEqual(['Cumpleaños', undefined, 'Cumpleaños']);
});

it('keeps the name that a table got before its order, and none of the guests before', async () => {
  const { order } = pos.restaurant;
  const [free] = await freeTables();
  // The table is free but still carries the name of earlier guests. That name must not be shown,
  // so the table's own name appears instead.
  await order.open({ ...free, rest_table_name: 'Familia Rojas' });
  expect(order.name).toBe(free.name);
  order.rename('Cumpleaños');
  order.update();
  sellDish();
  press('Crear orden');
  await vi.waitFor(() => expect(whole(order.table?.order_id)).toBeGreaterThan(0));
  await order.changes.settled();
  // Reads the name again from the back end. It must give the new one, which proves that the name
  // typed before there was an order was really sent.
  await order.followName();
  expect([order.name, (await allTables()).find(({ id }) => id === free.id)?.rest_table_name]).toEqual([
    'Cumpleaños',
    'Cumpleaños',
  ]);
});

it.each([
  ['somebody else', false],
  ['the same person', true],
])('names what the bill of %s may lack', async (_case, own) => {
  const [table] = await takenTables();
  const { order } = pos.restaurant;
  await order.open(table);
  const { name } = sellDish();
  await order.changes.settled();
  // Asks whether the order is still current, as a checkout does before it is paid. After that the
  // app takes the missing order for its own bill and doesn't warn about the dish it had added.
  if (own) await order.watch().isCurrent();
  removeOrder(table);
  await order.open(table);
  expect(lastToast()).toBe(
    own
      ? '¡Advertencia! / ¡Esta mesa no posee pedidos!'
      : `¡Esta mesa ya no posee pedidos! / Si ya se cobró, revise que incluya: ${name}`,
  );
});

it('makes no second order of dishes that are on one already', async () => {
  const [table] = await takenTables();
  await pos.restaurant.order.open(table);
  const before = bench.shop.documents.length;
  // The cart belongs to an open table, so making a take-away order of it is refused: no new
  // document, and the cart stays as it was.
  pos.run('takeAway');
  await pos.restaurant.order.changes.settled();
  expect([lastToast(), bench.shop.documents.length, pos.sale.cart.lines.length > 0]).toEqual([
    `¡Advertencia! / ¡Estos productos ya son de la orden de ${table.name}!`,
    before,
    true,
  ]);
});

it('gives a waiting cart to the table that is tapped, and asks first', async () => {
  const [taken, other] = await takenTables();
  const before = (await orderOf(taken.id)).products.length;
  sellDish();
  pos.run('table');
  expect([pos.tab, pos.restaurant.assigning]).toEqual([3, true]);
  const { client_name } = await orderOf(taken.id);
  // Refused first, which must leave the cart waiting. The same dish then goes to the taken table,
  // adding one line to its order without touching who it is for, and the cart ends empty with no
  // table open.
  void pos.restaurant.selectTable(other);
  press('Cancelar');
  const assigned = pos.restaurant.selectTable(taken);
  press('Agregar');
  await assigned;
  expect(await orderOf(taken.id)).toMatchObject({ products: { length: before + 1 }, client_name });
  expect([pos.sale.cart.lines.length, pos.restaurant.order.table]).toEqual([0, null]);
});

it('takes a dish off once more when the back end has answered with an error', async () => {
  const [table] = await takenTables();
  const { order } = pos.restaurant;
  await order.open(table);
  const { lines } = pos.sale.cart;
  const left = lines.length - 1;
  // Fails once and leaves the dish on the order. The loop waits through the next try, after which
  // the order must have one line less.
  bench.trouble.push({ path: 'table/deleteTableOrderItem', answer: 'error', times: 1 });
  pos.sale.cart.remove(lines[0]);
  while (order.changes.busy) await order.changes.settled();
  expect((await orderOf(table.id)).products).toHaveLength(left);
});

it.each<[string, (dish: Product) => unknown, told: string, stays: boolean]>([
  ['a dish for it', (dish) => pos.entry.pick(dish), '¡No se agregó', true],
  ['who pays it', () => pos.sale.cart.nameCustomer('Doña Flor'), '¡La orden no cargó! / Lo que agregó o eligió', false],
])('lets a waiter go on when a table hangs, and adds nothing that he was told it lacks: %s', async (...given) => {
  const [, choose, told, stays] = given;
  const [table] = await takenTables();
  const { length } = (await orderOf(table.id)).products;
  const ask = globalThis.fetch;
  const answers: (() => void)[] = [];
  // Holds back each request for the lines of a table and lets the others pass. A held request goes
  // out when its entry in `answers` is called.
  const line = vi.spyOn(globalThis, 'fetch').mockImplementation((address, options) => {
    if (!String(address).includes('getRestOrderByTableId')) return ask(address, options);
    return new Promise((resolve) => void answers.push(() => resolve(ask(address, options))));
  });
  const opened = pos.restaurant.order.open(table);
  await vi.waitFor(() => expect(pos.sale.cart.loading && answers.length).toBeTruthy());
  // From here requests go out normally again. Those already held keep their own way to the real
  // `fetch`, so they can still be answered.
  line.mockRestore();
  const dish = pos.catalogue.items.rows?.find(({ cabys, modifiers }) => cabys && !modifiers.length) as Product;
  const chosen = choose(dish);
  // Replaces `setTimeout` alone, so the 10 seconds that the app may wait for the table pass at
  // once while promises and the other clocks go on.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const closed = pos.restaurant.closeTable();
  await vi.advanceTimersByTimeAsync(10_000);
  vi.useRealTimers();
  expect(lastToast()).toContain(told);
  // In the first case the closing asks, and "Cancelar" keeps the table open. In the second the
  // choice is given up and the table closes by itself.
  if (stays) press('Cancelar');
  await closed;
  // The lines arrive after all. An open table then shows its `length` lines without the dish that
  // was reported as not added, and a closed one must leave the cart empty.
  for (const arrive of answers) arrive();
  await Promise.all([opened, chosen]);
  expect(pos.sale.cart.lines).toHaveLength(stays ? length : 0);
});

it.each([
  ['a table gets', async () => pos.restaurant.selectTable((await allTables())[0])],
  [
    'an order to take away takes the place of',
    async () => pos.restaurant.selectTakeAway((await getTakeAwayOrders('', pos.company.id, 0))[0]),
  ],
])('asks before %s what was scanned for none, also when that is still on its way', async (_case, tap) => {
  const dish = pos.catalogue.items.rows?.find(
    ({ bar_code, cabys, modifiers }) => bar_code && cabys && !modifiers.length,
  );
  // The product takes 100 ms to be found, so the table or order is tapped while the cart is still
  // empty. The question must come nonetheless, and refusing it leaves the scanned dish in the cart
  // with no table open.
  bench.trouble.push({ path: 'product/getProductByBarcodePos', delay: 100, times: 1 });
  void pos.entry.scanByHand(String(dish?.bar_code));
  const tapped = tap();
  await vi.waitFor(() => press('Cancelar'));
  await tapped;
  expect([pos.sale.cart.lines.length, pos.restaurant.order.table]).toEqual([1, null]);
});

it('renames an order once it is in the cart, with what it comes to', async () => {
  const [table] = await takenTables();
  const { restaurant } = pos;
  bench.trouble.push({ path: 'table/getRestOrderByTableId', delay: 60, times: 1 });
  const opened = restaurant.rename(table);
  restaurant.typeName(' Doña Flor ');
  // Saved before the order has loaded, this must wait: the total sent with the name would be that
  // of another cart. The table is therefore still being renamed.
  restaurant.saveName();
  expect(restaurant.renamed).toBe(table);
  await opened;
  // Spaces alone count as no name and set the error. The name after it is stored without the
  // spaces around it.
  restaurant.typeName('  ');
  restaurant.saveName();
  expect(restaurant.nameError).toBe(true);
  restaurant.typeName(' Doña Flor ');
  restaurant.saveName();
  await restaurant.order.changes.settled();
  const sent = bench.requests.findLast(({ path }) => path === 'table/updateOrder')?.body as { total: number };
  expect(sent).toMatchObject({ rest_order_id: table.order_id, rest_table_name: 'Doña Flor' });
  // The total must be that of the order, to within 0.05, although the order was in the cart just
  // for the renaming. Afterwards the cart is empty again.
  expect(sent.total).toBeCloseTo(Number(table.total), 1);
  expect([restaurant.renamed, pos.sale.cart.lines.length, lastToast()]).toEqual([null, 0, '¡Mesa actualizada!']);
});

it('voids an order and leaves what the cart holds of it, free for another table', async () => {
  const [table] = await takenTables();
  await pos.restaurant.order.open(table);
  const lines = pos.sale.cart.lines.length;
  // The number is passed as text, so the open order has to be recognised whether its number comes
  // as text or not.
  const removed = pos.restaurant.remove('¿Está seguro de eliminar la orden?', String(table.order_id) as never);
  press('Eliminar');
  await removed;
  expect([await getTableOrder(table.id, pos.company.id), lastToast()]).toEqual([{}, '¡Orden eliminada correctamente!']);
  // The dishes stay but belong to no order any more: the origin is null, and the cart waits for a
  // table to be tapped.
  expect([pos.sale.cart.lines.length, pos.sale.cart.origin, pos.restaurant.assigning]).toEqual([lines, null, true]);
});

it.each<[string, () => unknown]>([
  ['ordered', sellDish],
  ['changed', () => pos.sale.cart.change(pos.sale.cart.lines[0], { observation: 'Sin sal' })],
])('keeps the dishes of an order that is voided right after one of them was %s', async (_case, change) => {
  const [table] = await takenTables();
  const { restaurant, sale } = pos;
  await restaurant.selectTable(table);
  const known = sale.cart.lines.length;
  const ask = globalThis.fetch;
  // The back end voids the order at once, but the app hears of it 100 ms later. In between, a
  // change can meet an order that is already gone, and that must not cost the cart its dishes.
  const line = vi.spyOn(globalThis, 'fetch').mockImplementation(async (...sent) => {
    const answer = await ask(...sent);
    if (String(sent[0]).includes('deleteRestOrder')) await new Promise((resolve) => setTimeout(resolve, 100));
    return answer;
  });
  change();
  if (dialogs.question) press('Aceptar');
  // A copy, as the cart's own list goes on changing. It is the state that the cart must still have
  // after the voiding.
  const dishes = sale.cart.lines.slice();
  const removed = restaurant.remove('¿Está seguro de eliminar la orden?', table.order_id);
  press('Eliminar');
  await removed;
  line.mockRestore();
  expect([lastToast(), restaurant.assigning, await orderOf(table.id)]).toEqual([
    '¡Orden eliminada correctamente!',
    true,
    {},
  ]);
  expect(sale.cart.lines.slice()).toEqual(dishes);
  // The dishes that were on the order count as known to the kitchen. That leaves 1 to print where
  // a dish was ordered and 0 where a note was changed.
  expect(sale.cart.lines.filter(hasUnprinted)).toHaveLength(dishes.length - known);
});

it('speaks of no table when an order to take away was voided and one more is ordered, and gives it a new number', async () => {
  const [order] = await getTakeAwayOrders('', pos.company.id, 0);
  await pos.restaurant.selectTakeAway(order);
  const removed = pos.restaurant.remove('¿Está seguro de eliminar la orden?', order.order_id);
  press('Eliminar');
  await removed;
  sellDish();
  expect(dialogs.question?.title).toBe('¡Estos productos no poseen orden!');
  press('Crear orden');
  const { order: made } = pos.restaurant;
  await vi.waitFor(() => expect(whole(made.table?.order_id)).toBeGreaterThan(0));
  expect(made.name).toBe(String(made.table?.order_id));
});

// `stays` tells whether the order survives. It does when the request never arrives; in the other
// cases it is gone, though the app gets no proper answer.
it.each<[string, Trouble['answer'], stays: boolean, meanwhile: () => unknown]>([
  ['answer to it is lost', 'lost', false, () => pos.restaurant.order.follow()],
  ['answer to it makes no sense', 'garbled', false, () => pos.restaurant.order.follow()],
  ['answer to it is lost, and one more is ordered', 'lost', false, sellDish],
  ['answer to it is lost, and the next table is tapped at once', 'lost', false, () => undefined],
  [
    'answer to it is the report of an error',
    'error',
    false,
    () => {
      removeOrder(pos.restaurant.order.table as RestaurantTable);
      return pos.restaurant.order.follow();
    },
  ],
  ['request never arrives', 'drop', true, () => undefined],
])(
  'takes the dishes of a voided order to the next table once, when the %s',
  async (_case, answer, stays, meanwhile) => {
    const { restaurant, sale } = pos;
    const [table] = await takenTables();
    const [next] = await freeTables();
    await restaurant.selectTable(table);
    bench.trouble.push({ path: 'table/deleteRestOrder', answer, times: 1 });
    const removed = restaurant.remove('¿Está seguro de eliminar la orden?', table.order_id);
    press('Eliminar');
    await removed;
    await meanwhile();
    while (restaurant.order.changes.busy) await restaurant.order.changes.settled();
    const dishes = sale.cart.lines.length;
    const moved = restaurant.selectTable(next);
    // An order that was really voided leaves its dishes waiting, so giving them to the next table
    // is asked about. If it survived, they are still on their own table and nothing is asked.
    if (!stays) await vi.waitFor(() => press('Agregar'));
    await moved;
    const served = await Promise.all([table, next].map(async ({ id }) => (await orderOf(id)).products?.length ?? 0));
    // Each dish is counted at both tables. The sum must be the same in either case: nothing lost,
    // nothing served twice.
    expect([dishes > 0, served]).toEqual([true, stays ? [dishes, 0] : [0, dishes]]);
  },
);

it('bills what the order holds now: another waiter may have added to it', async () => {
  const [table] = await takenTables();
  await pos.restaurant.order.open(table);
  const before = pos.sale.cart.lines.length;
  const order = storedOrder(table);
  // A copy of the first line under a number of its own, as if a colleague had added the same dish.
  // The open cart doesn't know of it yet.
  order.lines.push({ ...order.lines[0], count: 987654321 });
  // The first press finds the difference: it brings the line into the cart and opens no checkout,
  // so that the new amount is seen first. The second press opens it.
  await pos.press('pay');
  expect([pos.payment.checkout, pos.sale.cart.lines.length]).toEqual([null, before + 1]);
  await pos.press('pay');
  const { checkout } = pos.payment;
  if (checkout?.pay_type !== 1) throw new Error('no checkout');
  expect(await checkout.isCurrent?.()).toBe(true);
  order.lines.pop();
  expect(await checkout.isCurrent?.()).toBe(false);
  // The sale itself closes the order; its next try must get through, to be told that it is registered.
  removeOrder(table);
  expect(await checkout.isCurrent?.(true)).toBe(true);
});

it('sends each dish to the kitchen once, under the table that it belongs to', async () => {
  const [first, second] = await takenTables();
  const { restaurant, sale } = pos;
  const commands = vi.spyOn(kitchen, 'createCommand').mockResolvedValue();
  // Switches on the kitchen commands by a copy of the setting, leaving its other values as they
  // are.
  sale.setSetting({ ...sale.setting, print_command: 1 } as CompanySetting);
  await restaurant.selectTable(first);
  sellDish();
  const dish = sale.cart.lines.at(-1)?.name;
  await restaurant.order.changes.settled();
  // The new dish isn't printed yet, so leaving the table asks. The command has to carry the first
  // table and its order number, although the second is being opened.
  const changed = restaurant.selectTable(second);
  press('Imprimir');
  await changed;
  const [order, table, lines] = commands.mock.calls[0];
  expect([order, table, lines.at(-1)?.name]).toEqual([first.order_id, expect.objectContaining({ id: first.id }), dish]);
  expect([restaurant.order.table?.id, sale.cart.hasUnprinted]).toEqual([second.id, false]);

  const [free] = await freeTables();
  await restaurant.selectTable(free);
  sellDish();
  await vi.waitFor(() => press('Crear orden'));
  // A new order has its command printed by itself. That is the second call, and afterwards nothing
  // in the cart is left unprinted.
  await vi.waitFor(() => expect(commands).toHaveBeenCalledTimes(2));
  expect([sale.cart.lines.length, sale.cart.hasUnprinted]).toEqual([1, false]);
  commands.mockRestore();
});

// The last column is the end of the question's sentence, so each way out must name what it is
// about to do.
it.each([
  ['the bill', () => pos.press('pay'), 'facturar'],
  ['another tab', () => pos.leaving.turnTo(4), 'cerrar la mesa'],
  ['a proforma', () => pos.run('proforma'), 'crear la proforma'],
  ['an emptied cart', () => pos.leaving.erase(), 'limpiar la orden'],
])('offers the command of new dishes before %s ends the hold on their table', async (_case, end, before) => {
  const commands = vi.spyOn(kitchen, 'createCommand').mockResolvedValue();
  const [table] = await takenTables();
  await pos.restaurant.selectTable(table);
  sellDish();
  const ended = end();
  await vi.waitFor(() => expect(dialogs.question?.message).toBe(`¿Desea imprimir la comanda antes de ${before}?`));
  press('Imprimir');
  await ended;
  await vi.waitFor(() => expect(commands).toHaveBeenCalledTimes(1));
  commands.mockRestore();
});

it.each([
  ['a bill', () => pos.press('pay')],
  ['a bill that is divided', () => pos.keeping.split()],
])('tells the kitchen of a dish that still comes while the register is looked up for %s', async (_case, begin) => {
  const commands = vi.spyOn(kitchen, 'createCommand').mockResolvedValue();
  await pos.restaurant.selectTable((await takenTables())[0]);
  const begun = begin();
  // The dish is added while the wait for the register is shown. The bill may not go on before the
  // kitchen has been offered that dish too.
  await vi.waitFor(() => expect(dialogs.wait).toBe('Obteniendo caja'));
  const { name } = sellDish();
  // Given 5 seconds instead of Vitest's usual one, because the look-up of the register comes
  // before the question.
  await vi.waitFor(() => press('Imprimir'), 5000);
  await begun;
  const billed = pos.payment.checkout ?? pos.keeping.dialog;
  expect([commands.mock.calls[0]?.[2].at(-1)?.name, billed !== null]).toEqual([name, true]);
  commands.mockRestore();
});

/** Goes on from whatever is asked meanwhile. */
async function goingOn(work: unknown): Promise<void> {
  const end = vi.fn();
  void Promise.resolve(work).then(end);
  // Each try answers whatever is asked at the moment and then checks for the end. It repeats until
  // the work is done, so the number of questions doesn't matter. Work that fails never calls `end`
  // and makes the wait run out.
  await vi.waitFor(() => {
    answer();
    expect(end).toHaveBeenCalled();
  });
}

/**
 * Each way gets the open table and the next one. They are functions, so `pos` is read during the
 * test and not when this list is built.
 */
const WAYS_OUT: [string, (table: RestaurantTable, next: RestaurantTable) => unknown][] = [
  ['another table is tapped', (_table, next) => pos.restaurant.selectTable(next)],
  ['the table is tapped again', (table) => pos.restaurant.selectTable(table)],
  ['another table is to be renamed', (_table, next) => pos.restaurant.rename(next)],
  ['the table is closed', () => pos.restaurant.closeTable()],
  ['another tab is opened', () => pos.leaving.turnTo(4)],
  ['the cart is emptied', () => pos.leaving.erase()],
  ['the sale is left', () => pos.leaving.home()],
];

it.each(WAYS_OUT)(
  'brings dishes to a table that were tapped before its lines came, though %s at once',
  async (_case, leave) => {
    const commands = vi.spyOn(kitchen, 'createCommand').mockResolvedValue();
    const [table, next] = await takenTables();
    const before = [table, next].map(unitsOf);
    const [one, other] = (pos.catalogue.items.rows ?? []).filter(
      ({ cabys, modifiers, quantity }) => cabys && modifiers.length === 0 && Number(quantity) > 20,
    );
    bench.trouble.push({ path: 'table/getRestOrderByTableId', delay: 200, times: 1 });
    const opened = pos.restaurant.selectTable(table);
    // Without a second argument, `when` from MobX gives a promise that resolves once the condition
    // holds. The dishes are thus tapped while the lines are still missing.
    await when(() => pos.sale.cart.loading);
    for (const dish of [one, other]) void pos.pick(dish);
    await vi.waitFor(() => expect(lastToast()).toContain(`${other.name} / Se agrega`));
    await goingOn(leave(table, next));
    await opened;
    await pos.restaurant.order.changes.settled();
    // Two dishes were tapped, so the table must have 2 units more than before and the next table
    // none. One command goes out, under the number of the order they belong to.
    expect([table, next].map(unitsOf)).toEqual([before[0] + 2, before[1]]);
    expect(commands.mock.calls.map(([order]) => order)).toEqual([table.order_id]);
    commands.mockRestore();
  },
);

it.each(WAYS_OUT)(
  'keeps who pays a table, and on which terms, though %s before its lines came',
  async (_case, leave) => {
    const [table, next] = await takenTables();
    const { sale } = pos;
    bench.trouble.push({ path: 'table/getRestOrderByTableId', delay: 200, times: 1 });
    const opened = pos.restaurant.selectTable(table);
    await when(() => sale.cart.loading);
    // Set while the order is still loading. Its lines bring a customer and terms of their own,
    // which must not overwrite this choice, and leaving the table must not lose it.
    sale.cart.nameCustomer('Doña Flor');
    sale.discount.percent = 10;
    await goingOn(leave(table, next));
    await opened;
    await pos.restaurant.order.changes.settled();
    expect(await orderOf(table.id)).toMatchObject({ client_name: 'Doña Flor', discount_percent: 10 });
  },
);

it('tells the kitchen of a dish that is ordered again after one of it was cancelled', async () => {
  const [table] = await takenTables();
  await pos.restaurant.order.open(table);
  const { cart } = pos.sale;
  const [line] = cart.lines;
  const served = Number(line.quantity);
  cart.change(line, { quantity: served + 2, print_quantity: served + 2 });
  // With 2 served, the line first stands at 4, all printed. Going down to 2 must lower the printed
  // number to 2 as well; at 3, one unit is then new to the kitchen. If it had stayed at 4, that
  // unit would never be printed.
  for (const quantity of [served, served + 1]) cart.change(line, { quantity });
  expect([hasUnprinted(line), Number(line.print_quantity)]).toEqual([true, served]);
});

it('offers the kitchen what it had not heard of when the app ended, also after a look at the other restaurant', async () => {
  const commands = vi.spyOn(kitchen, 'createCommand').mockResolvedValue();
  const [table] = await takenTables();
  await pos.restaurant.order.open(table);
  const { name } = sellDish();
  // The unprinted dish is kept in the device's preferences, from where the next start gets it.
  await vi.waitFor(() => expect(preferences.get('kitchen_news')).toBeTruthy());
  // Opening and closing another company must neither offer this news nor erase it.
  const elsewhere = new Pos({ ...storedCompanies()[0], id: 2 });
  await elsewhere.open();
  elsewhere.close();
  // The first `Pos` is not closed before, as when the app is ended by the system. The new one has
  // to offer the dish on opening, under its order and without the dishes that were printed long
  // ago.
  const next = new Pos(storedCompanies()[0]);
  await next.open();
  press('Imprimir');
  await vi.waitFor(() => expect(commands).toHaveBeenCalled());
  const [order, , lines] = commands.mock.calls[0];
  expect([order, lines.map((line) => line.name)]).toEqual([table.order_id, [name]]);
  next.close();
  expect(preferences.get('kitchen_news')).toBeUndefined();
  commands.mockRestore();
});

it('offers no command again that was printed right before the app ended', async () => {
  const commands = vi.spyOn(kitchen, 'createCommand').mockResolvedValue();
  const [table] = await takenTables();
  await pos.restaurant.order.open(table);
  sellDish();
  await vi.waitFor(() => expect(preferences.get('kitchen_news')).toBeTruthy());
  // The news must be gone as soon as the command is printed, not just when the `Pos` is closed;
  // otherwise a restart would print it again.
  const closed = pos.restaurant.closeTable();
  press('Imprimir');
  await closed;
  expect(preferences.get('kitchen_news')).toBeUndefined();
  commands.mockRestore();
});

it('has the kitchen make what a lost answer had ordered, when the cart was given up and its table is looked at', async () => {
  const commands = vi.spyOn(kitchen, 'createCommand').mockResolvedValue();
  const [free] = await freeTables();
  const { order } = pos.restaurant;
  const { name } = sellDish();
  bench.trouble.push({ path: 'table/sendTableOrder', answer: 'lost', times: 1 });
  await order.create(free);
  pos.sale.clear();
  // The first look at the table finds the dish that the kitchen hasn't heard of and prints it. At
  // the second there is nothing new, so the table closes with the plain question, and one command
  // remains in total.
  for (const printed of [true, false]) {
    await order.open(free);
    const closed = pos.restaurant.closeTable();
    press(printed ? 'Imprimir' : 'Cerrar');
    await closed;
  }
  expect(commands.mock.calls.map(([, , lines]) => lines.map((line) => line.name))).toEqual([[name]]);
  commands.mockRestore();
});

it('charges no guest a dish of a split bill that was paid at another register', async () => {
  const [table] = await takenTables();
  await pos.restaurant.order.open(table);
  const order = storedOrder(table);
  const lines = pos.sale.cart.lines.slice(0, 1);
  const nothing = () => undefined;
  // One guest's share of a divided bill: the first line, with callbacks that do nothing because
  // the test never completes the payment.
  const part = { lines, rest: [], customer: null, selectCustomer: nothing, back: nothing, paid: nothing };
  for (const still of [true, false]) {
    await pos.payment.pay(part);
    const { checkout } = pos.payment;
    // The second time, the line disappears from the order after the checkout was opened, as when
    // it is paid elsewhere. `isCurrent` has to notice this for a part of the bill too.
    if (!still) order.lines.shift();
    expect(checkout?.pay_type === 1 && (await checkout.isCurrent?.())).toBe(still);
  }
});

it.each([
  ['a table', false],
  ['an order to take away', true],
])('bills the order that a lost answer made for %s, not its dishes by themselves', async (_case, takesAway) => {
  const [free] = await freeTables();
  bench.trouble.push({ path: 'table/sendTableOrder', answer: 'lost', times: 1 });
  sellDish();
  // The answer is lost, so the cart still looks like one without an order. Its number is taken
  // from the back end's records to compare with what is billed.
  await (takesAway ? pos.restaurant.createTakeAway() : pos.restaurant.order.create(free));
  const made = bench.shop.documents.at(-1)?.id;
  const paid = pos.press('pay');
  if (takesAway) await vi.waitFor(() => press('Facturar'));
  await paid;
  const { checkout, takeAway } = pos.payment;
  // Both ways must lead to the existing order: a take-away order in its own checkout, a table by
  // the number of the order in the sale.
  expect(takesAway ? takeAway?.order_id : checkout?.pay_type === 1 && checkout.sale_from_order_id).toBe(made);
  expect(bench.shop.documents.at(-1)).toMatchObject({ id: made, lines: { length: 1 } });
});

it('offers the kitchen a dish whose table somebody else has billed meanwhile, but none that was refused', async () => {
  const printed: number[] = [];
  // Counts at the moment of the call, because the lines are marked as printed later and would then
  // give 0.
  const commands = vi.spyOn(kitchen, 'createCommand').mockImplementation(async (_order, _table, lines) => {
    printed.push(lines.filter(hasUnprinted).length);
  });
  const [table] = await takenTables();
  const { order } = pos.restaurant;
  await order.open(table);
  sellDish();
  await order.changes.settled();
  removeOrder(table);
  // The order is gone by now, so this second dish is refused. The first was accepted and may have
  // been billed, so the command has one unprinted dish and not two.
  sellDish();
  await order.changes.settled();
  press('Imprimir');
  await vi.waitFor(() => expect(order.table).toBeNull());
  expect([printed, dialogs.questions]).toEqual([[1], []]);
  commands.mockRestore();
});

it('counts one more of a dish from what was ordered, not from an older number that has just arrived late', async () => {
  const [table] = await takenTables();
  const { changes, open } = pos.restaurant.order;
  await open(table);
  sellDish();
  await changes.settled();
  const { cart } = pos.sale;
  const change = async (quantity: number) => {
    cart.change(cart.lines[cart.lines.length - 1], { quantity });
    while (changes.busy) await changes.settled();
  };
  bench.trouble.push({ path: 'table/updateTableOrderItem', answer: 'drop', times: 1 });
  await change(3);
  // Keeps the body of the dropped request, with its 3 units, in order to deliver it after the 6.
  const late = bench.requests.find(({ path }) => path === 'table/updateTableOrderItem')?.body;
  await change(6);
  await updateTableOrderItem(late as Parameters<typeof updateTableOrderItem>[0]);
  // The back end has just received the outdated 3. Had the app sent merely one unit more than its
  // own 6, the order could end at 4; it has to end at 7.
  await change(7);
  expect(Number((await orderOf(table.id)).products.at(-1)?.quantity)).toBe(7);
});

it('has the kitchen make what was ordered right after a change that the order refuses', async () => {
  const commands = vi.spyOn(kitchen, 'createCommand').mockResolvedValue();
  const [table] = await takenTables();
  const { order } = pos.restaurant;
  await order.open(table);
  const { cart } = pos.sale;
  // Somebody else has just taken it off.
  storedOrder(table).lines.shift();
  // This change will be refused, as its line is gone from the order. The dish added right after it
  // must still get through, and be offered to the kitchen before the table is let go.
  cart.change(cart.lines[0], { observation: 'Sin sal' });
  press('Aceptar');
  const { name } = sellDish();
  await order.changes.settled();
  expect((await orderOf(table.id)).products.at(-1)?.name).toBe(name);
  press('Imprimir');
  await vi.waitFor(() => expect(order.table).toBeNull());
  expect(commands.mock.calls.map(([, , lines]) => lines.at(-1)?.name)).toEqual([name]);
  commands.mockRestore();
});

it('has the bar make the coffees that were paid for, and none of what came too late for the bill', async () => {
  const printed: [string, number][] = [];
  const commands = vi.spyOn(kitchen, 'createCommand').mockImplementation(async (_order, _table, lines) => {
    // Notes the units still to be made, the quantity less what was printed, at the moment of the
    // call.
    for (const line of lines.filter(hasUnprinted))
      printed.push([line.name, Number(line.quantity) - Number(line.print_quantity)]);
  });
  const [table] = await takenTables();
  const { order } = pos.restaurant;
  await order.open(table);
  const [coffee, juice] = (pos.catalogue.items.rows ?? []).filter(({ modifiers }) => modifiers.length === 0);
  for (let cups = 0; cups < 2; cups++) await pos.entry.pick(coffee);
  await order.changes.settled();
  removeOrder(table);
  // A third coffee raises the line to 3, and a juice makes a new one; both come after the bill.
  // The toast reports both as failed and asks to check the bill for the coffee, since the earlier
  // two had reached the order.
  await pos.entry.pick(coffee);
  await pos.entry.pick(juice);
  await vi.waitFor(() =>
    expect(lastToast()).toBe(
      `¡Error al actualizar ${coffee.name}! ¡Error al agregar ${juice.name}! / ` +
        `La orden ya se facturó o se eliminó. Si ya se cobró, revise que incluya: ${coffee.name}`,
    ),
  );
  press('Imprimir');
  await vi.waitFor(() => expect(order.table).toBeNull());
  // The 2 coffees that the order had accepted, without the third and without the juice.
  expect(printed).toEqual([[coffee.name, 2]]);
  commands.mockRestore();
});

it('has the bar make the drinks that were paid for as a part of the bill before their command was printed', async () => {
  const commands = vi.spyOn(kitchen, 'createCommand').mockResolvedValue();
  const { sale, restaurant } = pos;
  sale.setSetting({ ...sale.setting, print_command: 1 } as CompanySetting);
  const [table] = await takenTables();
  const order = storedOrder(table);
  await restaurant.order.open(table);
  const [beer, coffee] = (pos.catalogue.items.rows ?? []).filter(({ modifiers }) => modifiers.length === 0);
  for (const drink of [beer, coffee, coffee, coffee]) await pos.entry.pick(drink);
  await restaurant.order.changes.settled();
  const cups = sale.cart.lines.at(-1);
  // One of the three coffees counts as made, so 2 coffees and the beer are still to be printed.
  if (cups) cups.print_quantity = 1;
  // The beer and two of the coffees, one of which is made.
  const last = order.lines.length - 1;
  // Leaves 1 coffee on the order and takes the beer, which stands just before it, off. Of the 2
  // coffees that are paid, 1 was made, so the command must ask for 1 coffee and 1 beer.
  order.lines[last] = { ...order.lines[last], quantity: 1 };
  order.lines.splice(last - 1, 1);
  await restaurant.order.follow();
  expect(dialogs.question?.message).toContain(`Otra persona cobró o quitó: 1 ${beer.name}, 1 ${coffee.name}.`);
  press('Imprimir');
  await vi.waitFor(() => expect(commands).toHaveBeenCalledOnce());
  const [number, , lines] = commands.mock.calls[0];
  expect([number, lines.map(({ name, quantity }) => [name, quantity])]).toEqual([
    table.order_id,
    [
      [beer.name, 1],
      [coffee.name, 1],
    ],
  ]);
  // The coffee that remains at the table is still unprinted and keeps its own place for the next
  // command.
  expect(sale.cart.lines.filter(hasUnprinted).map(({ name, quantity }) => [name, quantity])).toEqual([
    [coffee.name, 1],
  ]);
  commands.mockRestore();
});

it('pays what the checkout was opened with: a dish that comes into the cart later stops the payment', async () => {
  const [table] = await takenTables();
  await pos.restaurant.order.open(table);
  await pos.press('pay');
  const { checkout } = pos.payment;
  const order = storedOrder(table);
  order.lines.push({ ...order.lines[0], count: 987654321 });
  // Brings the new line into the cart, so cart and order agree again. The checkout is still for
  // the old amount, and must say so.
  await pos.restaurant.order.follow();
  expect(checkout?.pay_type === 1 && (await checkout.isCurrent?.())).toBe(false);
});

it.each([
  ['a table', false],
  ['an order to take away', true],
])('takes no tap from the last "Facturar" until %s is paid, whatever is looked at before', async (_case, takesAway) => {
  await pos.restaurant.selectTable((await takenTables())[0]);
  await pos.press('pay');
  let request = pos.payment.checkout;
  if (takesAway && request) {
    const [{ order_id }] = await getTakeAwayOrders('', pos.company.id, 0);
    // Builds the take-away checkout from the table's request, with the number of another order. It
    // has to be loaded before it has a checkout of its own.
    const takeAway = new TakeAway({ ...(request as SaleCheckout), order_id });
    await takeAway.load();
    request = takeAway.checkout;
  }
  const ask = globalThis.fetch;
  const asked: [path: string | undefined, covered: boolean][] = [];
  const line = vi.spyOn(globalThis, 'fetch').mockImplementation((...sent) => {
    // Notes for each request its last word before the question mark, such as `addSale`, and
    // whether the screen was covered by a wait at that moment.
    asked.push([String(sent[0]).match(/\w+(?=\?)/)?.[0], dialogs.wait !== undefined]);
    return ask(...sent);
  });
  const paid = new Checkout(request as SaleCheckout).pay();
  await vi.waitFor(() => press('Finalizar'));
  await paid;
  line.mockRestore();
  const look = takesAway ? 'getRestOrderById' : 'getRestOrderByTableId';
  // Other tables may be looked at beside it.
  for (const path of [look, 'addSale']) expect(asked).toContainEqual([path, true]);
});

it('makes an order to take away and bills it at once, while the next customer orders', async () => {
  sellDish();
  pos.run('takeAway');
  await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Orden realizada con éxito!'));
  expect(pos.sale.cart.lines).toHaveLength(0);
  press('Facturar');
  // The next customer's dish is added while the finished order is still being prepared for
  // billing. Closing that bill must leave the new cart and its exoneration alone.
  sellDish();
  const { cart, exoneration } = pos.sale;
  exoneration.toggle();
  await vi.waitFor(() => expect(pos.payment.takeAway?.order_id).toBeGreaterThan(0));
  pos.payment.takeAway?.closePayInvoice(false);
  expect([pos.payment.takeAway, cart.lines.length, exoneration.applies]).toEqual([null, 1, true]);
});

it('never lets a waiter who may not charge bill the order to take away', async () => {
  await bench.signIn('ventas@tarvelo.cr');
  sellDish();
  pos.run('takeAway');
  // For a user without the right to charge, the success is a toast and no question, so there is no
  // way from here to the payment.
  await vi.waitFor(() => expect(lastToast()).toBe('¡Orden realizada con éxito!'));
  expect([dialogs.question, pos.payment.takeAway]).toEqual([undefined, null]);
});

it.each([
  ['the order of a table', false],
  ['an order to take away', true],
])('prints the kitchen command of a proforma that becomes %s', async (_case, takesAway) => {
  const printed: number[] = [];
  // Counts the unprinted lines of each command when it is made. The list must end with one number,
  // that of all lines of the proforma.
  const commands = vi.spyOn(kitchen, 'createCommand').mockImplementation(async (_order, _table, lines) => {
    printed.push(lines.filter(hasUnprinted).length);
  });
  const { sale, restaurant } = pos;
  sale.setSetting({ ...sale.setting, print_command: 1 } as CompanySetting);
  const [row] = (await getProforms(pos.company.id, '', '2000-01-01')).proforms;
  await pos.loader.open('proforms', row as unknown as DocumentRow);
  const dishes = sale.cart.lines.length;
  const [free] = await freeTables();
  const done = takesAway ? restaurant.createTakeAway() : restaurant.selectTable(free);
  // A take-away order asks whether to bill it now, which is refused; a table asks whether it
  // should get the dishes.
  await vi.waitFor(() => press(takesAway ? 'Cancelar' : 'Agregar'));
  await done;
  expect([dishes > 0, printed]).toEqual([true, [dishes]]);
  commands.mockRestore();
});

it.each([
  ['a table', false],
  ['an order to take away', true],
])('shows for %s what will be billed, whatever price list was chosen on the phone', async (_case, takesAway) => {
  const { sale, restaurant } = pos;
  const [{ order_id }] = await getTakeAwayOrders('', pos.company.id, 0);
  // A take-away order is opened like a table, with the id 0 and its number as the name.
  const table = takesAway ? { id: 0, name: String(order_id), rest_table_name: '', order_id } : (await takenTables())[0];
  sale.priceLists = [{ id: 5, name: 'Noche', apply_value: 0, remove_percent: 0, percent: 50 }];
  // The phone's own list raises prices by 50 percent and is chosen before the order opens. The
  // order must come up without it; `selectPriceListForCart` then sets it for this cart alone.
  sale.selectPriceList(0);
  await restaurant.order.open(table);
  const [dish] = pos.catalogue.items.rows ?? [];
  sale.cart.add({ ...catalogueLine(dish, sale.cart.place('₡')), price_list: [{ id: 5, value: 0 }] });
  const { total } = sale.totals;
  // Whoever bills the order may choose one for it.
  sale.selectPriceListForCart(0);
  expect(sale.totals.total).toBeGreaterThan(total);
  // Switched twice, the charge ends as it was, but the order is sent again. The total in it must
  // be the one without the price list, although the cart shows the higher one.
  sale.toggleServiceCharge();
  sale.toggleServiceCharge();
  await restaurant.order.changes.settled();
  const sent = bench.requests.findLast(({ path }) => path === 'table/updateOrder')?.body as { total: number };
  expect(sent.total).toBeCloseTo(total, 5);
  sale.clear();
  expect(sale.priceList?.id).toBe(5);

  // Another user, who is told that the prices of an order are for whoever bills it.
  await bench.signIn('ventas@tarvelo.cr');
  await restaurant.order.open(table);
  await pos.choosePriceList();
  expect([dialogs.question, lastToast()]).toEqual([
    undefined,
    '¡Advertencia! / Los precios de una orden los elige quien la factura',
  ]);
});

it.each([
  ['a table', () => allTables().then(([table]) => pos.restaurant.selectTable(table)), ''],
  ['an order to take away', () => pos.restaurant.createTakeAway(), ', si no se facturan de una vez'],
])('says what a cart costs without its price list before it goes to %s', async (_case, make, unless) => {
  const { sale } = pos;
  sellDish();
  // The amount before the list takes 10 percent off. It is what the order would cost, so the
  // question has to show this one and not the lower one in the cart.
  const { toPay } = sale;
  sale.priceLists = [{ id: 5, name: 'Noche', apply_value: 0, remove_percent: 1, percent: 10 }];
  sale.cart.change(sale.cart.lines[0], { price_list: [{ id: 5, value: 0 }] });
  sale.selectPriceList(0);
  expect(sale.toPay).not.toBe(toPay);
  const made = make();
  await vi.waitFor(() =>
    expect(dialogs.question?.message).toBe(
      `La lista de precios Noche no queda en la orden: los productos costarán ${toPay}${unless}`,
    ),
  );
  press('Cancelar');
  await made;
  expect([sale.cart.lines.length, bench.requests.some(({ path }) => path === 'table/sendTableOrder')]).toEqual([
    1,
    false,
  ]);
});

it('sets the price list that was chosen at a free table aside with its order, and says so first', async () => {
  const { sale, restaurant } = pos;
  await restaurant.selectTable((await freeTables())[0]);
  sale.priceLists = [{ id: 5, name: 'Noche', apply_value: 0, remove_percent: 1, percent: 10 }];
  sale.selectPriceList(0);
  const [dish] = pos.catalogue.items.rows ?? [];
  sale.cart.add({ ...catalogueLine(dish, sale.cart.place('₡')), price_list: [{ id: 5, value: 0 }] });
  // Read before the answer, as the question is gone afterwards. The amount in it is compared later
  // with what the cart costs without the list.
  const { message } = dialogs.question ?? {};
  press('Crear orden');
  await vi.waitFor(() => expect(sale.priceList).toBeNull());
  expect([whole(restaurant.order.table?.order_id) > 0, message]).toEqual([
    true,
    `La lista de precios Noche no queda en la orden: los productos costarán ${sale.toPay}. ¿Desea crear una orden?`,
  ]);
  sale.clear();
  // The list was only set aside: with the order out of the cart, the phone's own choice is back.
  expect(sale.priceList?.id).toBe(5);
});

it.each<[string, boolean, (next: RestaurantTable) => Promise<unknown>]>([
  ['another table is opened', true, (next) => pos.restaurant.selectTable(next)],
  ['another list is opened', true, () => pos.leaving.turnTo(4)],
  ['a table gets the cart', false, (next) => pos.restaurant.selectTable(next)],
  ['it becomes an order to take away', false, () => pos.restaurant.createTakeAway()],
])("applies one guest's exoneration to his bill alone: %s", async (_case, fromTable, end) => {
  const { sale, restaurant } = pos;
  const { exoneration } = sale;
  const [table, next] = await takenTables();
  if (fromTable) await restaurant.order.open(table);
  else sellDish();
  exoneration.toggle();
  exoneration.set({ institution_name: 'MEP', number: 'AL-1', percent: '13' });
  exoneration.apply();
  if (fromTable) sale.selectPriceList(0);
  // Opening the same table again must keep both the exoneration and the price list, as the guest
  // is still the same.
  if (fromTable) await restaurant.order.open(table);
  expect([exoneration.applies, sale.priceListIndex]).toEqual([true, fromTable ? 0 : null]);
  const ended = end(next);
  // Takes the last choice of whatever is asked, because the label differs between a table and a
  // take-away order.
  if (!fromTable) await vi.waitFor(() => press(dialogs.question?.choices.at(-1)?.label ?? ''));
  const bill = (await ended) as Awaited<ReturnType<typeof restaurant.createTakeAway>>;
  expect(exoneration.applies).toBe(false);
  // The cart's exoneration is gone, but the finished take-away order carries its own copy for the
  // bill. The other ways give no such bill.
  if (bill) expect([bill.exoneration.exoneration_number, bill.terms.exoneration_percent]).toEqual(['AL-1', 13]);
});

it('shows a table as it was left a moment ago, though the list does not know of its order yet', async () => {
  const [free] = await freeTables();
  const { sale, restaurant } = pos;
  sellDish();
  await restaurant.order.create(free);
  // The new quantity takes 100 ms to arrive, and the cart is cleared meanwhile. `free` also dates
  // from before the order. Opening must still find the order and wait for the 3.
  bench.trouble.push({ path: 'table/updateTableOrderItem', delay: 100 });
  sale.cart.change(sale.cart.lines[0], { quantity: 3 });
  sale.clear();
  await restaurant.order.open(free);
  expect(sale.cart.lines.map(({ quantity }) => Number(quantity))).toEqual([3]);
});

it('keeps the name that somebody else gives the open table, and sends it with the next dish', async () => {
  const [table] = await takenTables();
  const { order } = pos.restaurant;
  await order.open(table);
  const stored = storedOrder(table);
  stored.rest_table_name = 'Doña Flor';
  await order.followName();
  sellDish();
  // The pencil was touched, and nothing typed.
  stored.rest_table_name = 'Familia Rojas';
  // Nothing was typed, so this may not send the older name over the one that a colleague has just
  // given. The dish does carry the name that was last read, and the stored one stays.
  order.update();
  await order.changes.settled();
  const sent = bench.requests.findLast(({ path }) => path === 'table/addTableOrderItem')?.body;
  expect([order.name, sent, stored.rest_table_name]).toEqual([
    'Doña Flor',
    expect.objectContaining({ rest_table_name: 'Doña Flor' }),
    'Familia Rojas',
  ]);
});

it.each([
  ['a table', false],
  ['an order to take away', true],
])('keeps the cart of %s when the back end answers with nothing', async (_case, takesAway) => {
  const { order } = pos.restaurant;
  const [{ order_id }] = await getTakeAwayOrders('', pos.company.id, 0);
  const [table] = await takenTables();
  const opened = takesAway ? { id: 0, name: String(order_id), rest_table_name: '', order_id } : table;
  await order.open(opened);
  const before = pos.sale.cart.lines.length;
  bench.trouble.push({ path: 'table/getRestOrderBy', answer: 'empty' });
  // An empty answer must fail and not pass for an order without dishes, which would empty the
  // cart.
  await expect(order.follow()).rejects.toThrow();
  expect([before > 0, pos.sale.cart.lines.length, order.table?.id]).toEqual([true, before, opened.id]);
});

describe('what is chosen while the cart is empty', () => {
  // The state of a sale where nothing was chosen, in the order of `state`: customer, discount,
  // service charge, percentage of the exoneration.
  const OWN = [null, 0, true, 0];
  const state = () => {
    const { cart, discount, exoneration, serviceCharge } = pos.sale;
    return [cart.customer?.name || null, discount.percent ?? 0, serviceCharge, exoneration.percent];
  };
  // Uses the second taken table for a guest with a name and the first for one without, so the two
  // are different tables. The record is changed in place, giving it a known customer and terms.
  const occupied = async (client_name: string) => {
    const table = (await takenTables())[client_name ? 1 : 0];
    Object.assign(storedOrder(table), { client_id: null, client_name, discount_percent: 0, apply_service_tax: 1 });
    return table;
  };
  const open = async (client_name: string) => pos.restaurant.selectTable(await occupied(client_name));
  // Tries to open a table whose lines don't come, then repairs the connection for the steps after
  // it.
  const fail = async () => {
    bench.trouble.push({ path: 'table/getRestOrderByTableId', answer: 'drop' });
    await open('');
    bench.trouble.length = 0;
  };
  const free = async () => pos.restaurant.selectTable((await freeTables())[0]);
  const pay = async () => {
    await pos.press('pay');
    pos.payment.checkout?.close();
  };
  const rename = async () => {
    await pos.restaurant.rename(await occupied(''));
    pos.restaurant.cancelName();
  };
  const look = async () => {
    for (const tab of [6, 4, 3, 1]) await pos.leaving.turnTo(tab);
  };

  // Each case gives the state that must remain and then its steps. The customer, the discount and
  // the service charge of a taken table come from its order; the exoneration of 4 goes along if
  // the table names the same guest or nobody.
  it.each<[string, unknown[], ...(() => unknown)[]]>([
    ['stays after a look at other lists', ['Doña Flor', 10, false, 4], look],
    ['is for a free table, also when that is tapped again', ['Doña Flor', 10, false, 4], look, free, free],
    ['stays when a table is renamed', ['Doña Flor', 10, false, 4], rename],
    ['ends with a table that is left', OWN, free, () => pos.leaving.turnTo(4)],
    ['stays when a table does not load', ['Doña Flor', 10, false, 4], fail],
    ['frees from taxes who is at a table', ['Doña Flor', 0, true, 4], () => open('Doña Flor')],
    ['frees whoever is at a table that names nobody', [null, 0, true, 4], () => open('')],
    ['frees nobody else', ['Don Beto', 0, true, 0], () => open('Don Beto')],
    [
      'frees only the first guest when nobody was named',
      ['Don Beto', 0, true, 0],
      () => pos.sale.cart.nameCustomer(''),
      () => open(''),
      () => open('Don Beto'),
    ],
    [
      'frees who was looked for at another table first',
      ['Doña Flor', 0, true, 4],
      fail,
      () => open(''),
      () => open('Doña Flor'),
    ],
    ['ends with a free table, also before it has an order', [null, 0, true, 0], free, () => open('')],
    [
      'ends with a table whose payment was begun',
      ['Doña Flor', 0, true, 0],
      () => open(''),
      pay,
      () => open('Doña Flor'),
    ],
    ['ends with the table of whom it was for', OWN, () => open('Doña Flor'), free],
    ['ends with a table that got more', ['Doña Flor', 0, true, 0], () => open(''), sellDish, () => open('Doña Flor')],
    ['ends with an emptied cart', OWN, () => pos.leaving.erase()],
  ])('%s', async (_case, wanted, ...steps) => {
    const { sale } = pos;
    // Makes sure that the charge is on, so that the switch below turns it off. The steps then
    // begin with a named customer, 10 percent discount, no charge and an exoneration of 4.
    if (!sale.serviceCharge) sale.setSetting({ ...sale.setting, apply_service_tax: 1 } as CompanySetting);
    sale.cart.nameCustomer('Doña Flor');
    sale.discount.percent = 10;
    sale.toggleServiceCharge();
    sale.exoneration.toggle();
    sale.exoneration.set({ percent: '4' });
    for (const step of steps) {
      const done = Promise.resolve(step());
      // A step either finishes or stops at a question. Waiting for whichever comes first lets the
      // same loop answer the one and pass over the other.
      await Promise.race([done, vi.waitFor(() => expect(dialogs.question).toBeDefined())]);
      answer();
      await done;
    }
    expect(state()).toEqual(wanted);
  });
});

it.each<[string, unknown, () => unknown]>([
  ['is chosen', 'Doña Flor', () => pos.selectCustomer({ id: 5, name: 'Doña Flor' } as never)],
  ['is typed', 'Doña Flor', () => pos.sale.cart.nameCustomer('Doña Flor')],
  ['is taken off', null, () => pos.sale.cart.selectCustomer(null)],
  [
    'is chosen in a payment that is left',
    'Doña Flor',
    async () => {
      await pos.press('pay');
      const checkout = new Checkout(pos.payment.checkout as SaleCheckout);
      checkout.selectCustomer({ id: 5, name: 'Doña Flor' } as never);
      await pos.restaurant.order.changes.settled();
      // While the checkout is open, its choice of customer stays there. The order hears of it when
      // the checkout is closed.
      expect(bench.requests.filter(({ path }) => path === 'table/updateOrder')).toEqual([]);
      checkout.close();
    },
  ],
])(
  'tells the order of a table at once who pays, as another register may bill it: who %s',
  async (_case, name, choose) => {
    const [table] = await takenTables();
    const order = storedOrder(table);
    Object.assign(order, { client_id: null, client_name: 'Don Beto' });
    await pos.restaurant.order.open(table);
    await choose();
    // No further step is taken by hand: the choice alone must send the name, and the table must
    // stay open.
    await vi.waitFor(() => expect(order.client_name).toBe(name));
    expect(pos.restaurant.order.table?.id).toBe(table.id);
  },
);

it('leaves a name alone that is being typed when a colleague chooses somebody else', async () => {
  const [table] = await takenTables();
  const { order } = pos.restaurant;
  await order.open(table);
  pos.sale.cart.nameCustomer('Licenciada');
  const stored = storedOrder(table);
  Object.assign(stored, { client_id: null, client_name: 'Don Beto' });
  // The order now brings the colleague's name. The one being typed here stays in the cart and then
  // replaces the other in the back end.
  await order.follow();
  expect(pos.sale.cart.customer?.name).toBe('Licenciada');
  await vi.waitFor(() => expect(stored.client_name).toBe('Licenciada'));
});

it('brings the terms that were chosen while an order had no dishes to it with the next one', async () => {
  const [table] = await takenTables();
  const { restaurant, sale } = pos;
  await restaurant.order.open(table);
  // Goes over a copy, since each removal shortens the cart's own list and would make the loop skip
  // lines.
  for (const line of sale.cart.lines.slice()) sale.cart.remove(line);
  await restaurant.order.changes.settled();
  sale.discount.percent = 10;
  // The order has no dishes at this point. The discount must not be lost with that, and has to be
  // there together with the next dish.
  sale.termsChanged();
  sellDish();
  await restaurant.order.changes.settled();
  expect(await orderOf(table.id)).toMatchObject({ products: { length: 1 }, discount_percent: 10 });
});

// `told` says whether the cook is concerned: a note or an add-on changes the dish, a price
// doesn't.
it.each<[string, boolean, (line: SaleLine) => Partial<SaleLine>]>([
  ['a note', true, () => ({ observation: 'ALÉRGICO AL MANÍ' })],
  [
    'an add-on',
    true,
    ({ modifiers: [group, ...others] }) => ({
      modifiers: [{ ...group, options: group.options.map((option) => ({ ...option, apply: 1 })) }, ...others],
    }),
  ],
  ['a price', false, () => ({ real_price: 5 })],
])('says that the kitchen must be told of what its command lacks: %s', async (_case, told, change) => {
  const commands = vi.spyOn(kitchen, 'createCommand').mockResolvedValue();
  const { cart } = pos.sale;
  await pos.restaurant.selectTable((await freeTables())[0]);
  const dish = pos.catalogue.items.rows?.find(({ modifiers }) => modifiers.length > 0) as Product;
  cart.add(catalogueLine(dish, cart.place('₡')));
  // Not printed yet: it comes with the command.
  cart.change(cart.lines[0], { observation: 'Sin sal' });
  press('Crear orden');
  await vi.waitFor(() => expect(commands).toHaveBeenCalledOnce());
  expect(dialogs.question).toBeUndefined();
  cart.change(cart.lines[0], change(cart.lines[0]));
  expect(dialogs.question?.message).toBe(told ? `Avise a la cocina del cambio en ${dish.name}` : undefined);
  commands.mockRestore();
});

it.each([
  ['taken', true, 'el cliente Doña Rosa, el descuento, el impuesto de servicio, la exoneración'],
  ['free', false, 'la exoneración'],
])('says what a table that is %s does not take over with the dishes that it gets', async (_case, taken, lost) => {
  const { cart, discount, exoneration } = pos.sale;
  sellDish();
  cart.nameCustomer('Doña Rosa');
  discount.percent = 10;
  pos.sale.toggleServiceCharge();
  const totals = totalsFor(pos.sale, 0, '');
  exoneration.toggle();
  exoneration.set({ percent: '13' });
  // The exoneration leaves the totals of an order as they are, because it belongs to the bill.
  // That is why it is named as lost even for a free table.
  expect(totalsFor(pos.sale, 0, '')).toEqual(totals);
  const [table] = await (taken ? takenTables() : freeTables());
  void pos.restaurant.selectTable(table);
  // A taken table keeps its own customer and terms, so all four are listed. A free one takes over
  // the customer, the discount and the service charge, and just the exoneration is left.
  expect(dialogs.question?.message).toBe(`No queda en la orden de la mesa: ${lost}`);
});
