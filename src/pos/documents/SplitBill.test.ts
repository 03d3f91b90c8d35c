/*
 * Pays carts in parts against a simulated shop, whose documents, sales and requests the tests read
 * and change directly. A test puts a table or a proforma into the cart, opens the split, moves
 * shares between remaining and selected, and pays through a Checkout. Some use `keeping`, built
 * here on the sale and payment of `pos`; those that need an open table or the scanner use
 * pos.keeping. Both objects are new for each test, but the bench is made once, so some tests undo
 * what they changed in it.
 */
import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { dice } from '../../../backend/dice';
import { lastToast, press, testBackend } from '../../../backend/testing';
import { decimal, isSet } from '../../api/answers';
import type { DocumentRow, SaleLine } from '../../api/pos';
import type { ProformRow } from '../../api/proform';
import type { RestaurantOrder } from '../../api/table';
import { getTableOrder } from '../../api/table';
import { Checkout } from '../../checkout/Checkout';
import { AppConfig } from '../../core/config';
import { cents } from '../../core/money';
import { dialogs } from '../../platform/dialogs';
import type { CheckoutRequest } from '../../sale/CheckoutRequest';
import { loadOrder } from '../../sale/documentLines';
import { Pos } from '../Pos';
import { CartKeeping } from './CartKeeping';
import { KINDS } from './kinds';
import { SplitBill } from './SplitBill';

const bench = testBackend(7);
let pos: Pos;
let keeping: CartKeeping;
/**
 * Called once nothing of the document is left to pay, which makes it the end condition of the
 * loops below.
 */
const billed = vi.fn();

/** A table with its order in the cart. */
async function openTable(): Promise<number> {
  // Takes the first table of company 1 in the list, so a test can put its own order in front and
  // have it opened. The cart is loaded directly, without opening the table in pos.restaurant.
  const order = bench.shop.documents.find(({ kind, company_id }) => kind === 'tables' && company_id === 1);
  if (!order?.table_id) throw new Error('no table');
  const answer = (await getTableOrder(order.table_id, 1)) as RestaurantOrder;
  loadOrder(pos.sale, answer, { sale_from: 3, id: order.id });
  return order.id;
}

beforeEach(async () => {
  AppConfig.COMPANY_TYPE_ID = 7;
  await bench.signIn();
  billed.mockClear();
  pos = new Pos(bench.shop.companies[0]);
  await pos.open();
  pos.close();
  const { register, pay } = pos.payment;
  keeping = new CartKeeping(pos.sale, {
    register,
    pay,
    saved: () => undefined,
    // After a paid part the loader brings the cart up to date. Without it the next split would
    // start from lines that are already paid.
    settled: () => void pos.loader.partPaid(),
    mayReplace: async () => true,
    follow: async () => undefined,
    ready: async () => true,
    billed,
  });
});

// The company type is global, so it is reset once these tests are done.
afterAll(() => {
  AppConfig.COMPANY_TYPE_ID = 0;
});

function exonerate(percent: string): void {
  const { exoneration } = pos.sale;
  exoneration.toggle();
  exoneration.set({ institution_name: 'Embajada', number: 'AL-1', percent });
  exoneration.apply();
}

/**
 * Fails at once when no split was opened, and gives the tests a typed dialog.
 */
const split = async (): Promise<SplitBill> => {
  await keeping.split();
  if (!(keeping.dialog instanceof SplitBill)) throw new Error('no dialog');
  return keeping.dialog;
};

/**
 * Pays what is selected and returns its total. The amount that the dialog showed must equal both
 * what the checkout asks and what the shop has stored as its last sale.
 */
async function charge(bill: SplitBill): Promise<number> {
  bill.charge();
  await vi.waitFor(() => expect(pos.payment.checkout).not.toBeNull());
  if (!pos.payment.checkout) throw new Error('no checkout');
  const checkout = new Checkout(pos.payment.checkout);
  const asked = bill.selectedTotals.total;
  // Not awaited yet: the payment ends only after "Finalizar" is pressed, so waiting here would
  // never come to an end.
  const paid = checkout.pay();
  await vi.waitFor(() => press('Finalizar'));
  await paid;
  expect([checkout.due.total, bench.shop.sales.at(-1)?.total]).toEqual([asked, asked]);
  return asked;
}

const random = dice(91);

it('comes to the whole to the cent, however it is parted, and the table is free with the last part', async () => {
  for (let round = 0; round < 8; round += 1) {
    const id = await openTable();
    const { cart, discount } = pos.sale;
    for (const [position, line] of cart.lines.entries()) {
      // The first line becomes 2.5 units, so the parts also have to deal with a fraction; the
      // others keep their quantity. Lines get 7 percent off or nothing.
      cart.change(line, { discount_percent: random(2) ? 0 : 7, quantity: position ? line.quantity : 2.5 });
    }
    const order = bench.shop.documents.find((document) => document.id === id);
    // The shop must hold the same lines as the cart. They are copied, so later changes to the
    // cart's lines do not reach the shop by themselves.
    if (order) order.lines = cart.lines.map((line) => ({ ...line }));
    discount.percent = random(3) ? null : 12.5;
    const exonerated = random(2) === 1;
    if (exonerated) exonerate('4');
    // Taken after discounts and exoneration and before the first part, as this is the sum that the
    // parts must reach.
    const whole = pos.sale.charged.total;
    const units = cart.count;
    let [sum, sold] = [0, 0];
    while (!billed.mock.calls.length) {
      const bill = await split();
      // One to five shares are taken for a part, or fewer when nothing more remains.
      for (let taps = 1 + random(5); taps > 0 && bill.remaining.length > 0; taps -= 1) {
        bill.take(bill.remaining[random(bill.remaining.length)].share);
      }
      // Counted before charging, while the shares of this part are still selected.
      sold += bill.selected.reduce((count, { line }) => count + decimal(line.quantity), 0);
      sum += await charge(bill);
      // An exoneration ends with the part that it was used for, so it is entered again for the
      // next one.
      if (exonerated) exonerate('4');
      // The table's document must stay in the shop exactly as long as something is unpaid.
      expect(bench.shop.documents.some((document) => document.id === id)).toBe(!billed.mock.calls.length);
    }
    // Adding in floating point leaves traces, as 0.1 + 0.2 gives 0.30000000000000004, so both sums
    // go through cents before they are compared exactly.
    expect([cents(sum), cents(sold)]).toEqual([whole, cents(units)]);
    pos.sale.clear();
    pos.sale.exoneration.end();
    // Without this the loop of the next round would end before its first part.
    billed.mockClear();
  }
});

it('pays a proforma part by part to the end, also when it is loaded again in between', async () => {
  const [{ id }] = await KINDS.proforms.list(1, '');
  const row = async () => (await KINDS.proforms.list(1, '')).find((one) => one.id === id) as ProformRow & DocumentRow;
  // Counts the units in the shop's own document and not in the cart, so it shows what has really
  // been taken off.
  const units = () =>
    (bench.shop.documents.find((one) => one.id === id)?.lines ?? []).reduce(
      (sum, { quantity }) => sum + decimal(quantity),
      0,
    );
  const before = units();
  let paid = 0;
  while (!billed.mock.calls.length) {
    // Loaded again before the first, third and fifth part and so on; the parts in between go on
    // with the cart as the last payment left it.
    if (paid % 2 === 0) await pos.loader.open('proforms', await row());
    const bill = await split();
    // The last line first: those that stay keep their numbers, and get new ones when they are loaded again.
    bill.take(bill.remaining[bill.remaining.length - 1].share);
    await charge(bill);
    paid += 1;
    // One share is one unit here: with 5 units at the start, 3 must be left after two parts.
    expect(units()).toBe(before - paid);
  }
  expect(paid).toBe(before);
});

it('keeps a customer and what frees him from taxes to the part that he pays', async () => {
  await openTable();
  const { exoneration, cart } = pos.sale;
  const { customer } = cart;
  const [stored] = bench.shop.customers;
  stored.is_exempt = 1;
  exonerate('13');
  const bill = await split();
  bill.take(bill.remaining[0].share);
  bill.charge();
  await vi.waitFor(() => expect(pos.payment.checkout).not.toBeNull());
  const first = new Checkout(pos.payment.checkout as CheckoutRequest);
  // Chosen in a checkout that is then closed unpaid. The choice must stay with the part and must
  // not reach the cart.
  first.selectCustomer(stored);
  first.close();
  // He is still the one who pays this part, and the dialog shows what he will be asked for.
  expect([bill.visible, bill.selectedTotals.total, cart.customer]).toEqual([true, first.due.total, customer]);
  await charge(bill);
  expect(bench.shop.sales.at(-1)?.client_id).toBe(stored.id);
  // With the part paid, the rest has its former customer back and the exoneration no longer
  // applies.
  expect([cart.lines.length > 0, cart.customer, exoneration.applies]).toEqual([true, customer, false]);
  stored.is_exempt = 0;
});

it('shows after a refused part what is left of it, with the rest still chosen', async () => {
  const { restaurant } = pos;
  // More than two lines, so that something remains after two have been chosen.
  const row = bench.shop.documents.find(({ lines, company_id, kind }) => {
    return kind === 'tables' && company_id === 1 && lines.length > 2;
  });
  const table = bench.shop.tables.find(({ id }) => id === row?.table_id);
  if (!row || !table) throw new Error('no table');
  await restaurant.order.open({ ...table, rest_table_name: '', order_id: row.id });
  await pos.keeping.split();
  const bill = pos.keeping.dialog as SplitBill;
  const [mine, theirs] = bill.remaining;
  bill.take(mine.share);
  bill.take(theirs.share);
  bill.charge();
  await vi.waitFor(() => expect(pos.payment.checkout).not.toBeNull());
  // One of the chosen dishes disappears from the shop's order while the checkout is open, which is
  // why the payment is refused.
  row.lines = row.lines.filter(({ count }) => count !== theirs.line.count);
  const refused = new Checkout(pos.payment.checkout as CheckoutRequest);
  await refused.pay();
  expect(lastToast()).toMatch('¡La orden ha cambiado!');
  refused.close();
  await vi.waitFor(() => expect(bill.visible).toBe(true));
  // Both lists together, because the missing dish must not simply move back to the remaining ones.
  const counts = [...bill.selected, ...bill.remaining].map(({ line }) => line.count);
  expect([bill.selected.map(({ line }) => line.count), counts.includes(theirs.line.count)]).toEqual([
    [mine.line.count],
    false,
  ]);
  bill.leave();
});

it('stays on the table, and as it was chosen, when it is not paid', async () => {
  const id = await openTable();
  // Copies, so the comparison at the end would notice a line that was changed in place.
  const lines = pos.sale.cart.lines.map((line) => ({ ...line }));
  const bill = await split();
  bill.charge();
  expect([lastToast(), bill.visible]).toEqual(['¡Advertencia! / ¡No hay ítems agregados para facturar!', true]);
  bill.take(bill.remaining[0].share);
  // The request for the register's status fails once, so no checkout opens. The dialog hides at
  // first and then returns with its selection.
  bench.trouble.push({ path: 'cash/getCashStatus', answer: 'drop', times: 1 });
  bill.charge();
  expect(bill.visible).toBe(false);
  await vi.waitFor(() => expect([bill.visible, bill.selected.length]).toEqual([true, 1]));
  bill.charge();
  await vi.waitFor(() => expect(pos.payment.checkout).not.toBeNull());
  expect(bill.visible).toBe(false);
  // Closing the checkout unpaid brings the split back in the same step, so nothing is awaited
  // before the check.
  pos.payment.checkout?.close();
  expect([bill.visible, bill.selected.length, pos.payment.checkout]).toEqual([true, 1, null]);
  bill.putBack(bill.selected[0].share);
  expect(bill.selected).toEqual([]);
  bill.leave();
  expect(keeping.dialog).toBeNull();
  expect(pos.sale.cart.lines).toEqual(lines);
  expect(bench.shop.documents.find((document) => document.id === id)?.lines).toHaveLength(lines.length);
});

it('parts what was scanned too, however slowly it comes, and nothing gets into the cart while a part begins', async () => {
  const [first, second] = (pos.catalogue.items.rows ?? []).filter(({ bar_code, cabys, modifiers, is_fragmented }) => {
    return bar_code && cabys && modifiers.length === 0 && !isSet(is_fragmented);
  });
  await pos.entry.pick(first);
  // The product arrives late, so the split is asked for while the scan is still running. It has to
  // wait, or the second item would be missing from the bill.
  bench.trouble.push({ path: 'product/getProductByBarcodePos', delay: 60, times: 1 });
  void pos.entry.scan(second.bar_code);
  pos.run('split');
  await vi.waitFor(() => expect(pos.keeping.dialog).not.toBeNull());
  const bill = pos.keeping.dialog as SplitBill;
  bill.take(bill.remaining[0].share);
  // Not awaited, so the next check sees the moment in which the part is still beginning.
  const paid = charge(bill);
  // Neither a finger nor a scanner does anything below it.
  expect([dialogs.wait, pos.hearsScanner]).toEqual(['Obteniendo caja', false]);
  await paid;
  expect(pos.sale.cart.lines.map(({ id }) => id)).toEqual([second.id]);
});

it.each<[string, string, number[]]>([
  ['more of them', 'Sí, dejar solo lo agregado', [0, 1, 2]],
  ['fewer of them', 'Sí, queda como se registró', [0]],
  ['others', 'Sí, terminarla primero', [2]],
])('takes off the bill what a lost answer had sold, though %s were chosen since', async (_case, answer, positions) => {
  const [order] = bench.shop.documents.filter(({ kind, company_id }) => kind === 'tables' && company_id === 1);
  // Keyed by id, so the same dish on several orders counts once and the four lines below are
  // different dishes.
  const dishes = new Map(bench.shop.documents.flatMap(({ lines }) => lines.map((line) => [line.id, line])));
  const lines = [...dishes.values()].slice(0, 4).map((line, count) => ({ ...line, count, quantity: 1 }));
  const own = { ...order, id: bench.shop.nextId(), lines };
  // Placed in front, where openTable finds it first.
  bench.shop.documents.unshift(own);
  await openTable();
  const bill = await split();
  const shares = bill.remaining.map(({ share }) => share);
  const pay = async () => {
    bill.charge();
    await vi.waitFor(() => expect(pos.payment.checkout).not.toBeNull());
    const checkout = new Checkout(pos.payment.checkout as CheckoutRequest);
    // The promise is wrapped in an object because an async function would wait for a bare one, and
    // the buttons could then not be pressed in time.
    return { checkout, paid: checkout.pay() };
  };
  for (const position of [0, 1]) bill.take(shares[position]);
  // The sale of dishes 0 and 1 is stored, but its answer never arrives, so the till cannot know
  // that they are paid.
  bench.trouble.push({ path: 'sales/addSale', answer: 'lost', times: 1 });
  const lost = await pay();
  await lost.paid;
  lost.checkout.close();
  // The choice changes before the next try: to 0, 1 and 2, to 0 alone, or to 2 alone.
  for (const position of [0, 1]) bill.putBack(shares[position]);
  for (const position of positions) bill.take(shares[position]);
  const { paid } = await pay();
  // First the question about the earlier sale is answered, then the payment is finished; the order
  // of the two matters.
  for (const label of [answer, 'Finalizar']) await vi.waitFor(() => press(label));
  await paid;
  const inShort = (left: readonly SaleLine[]) => left.map(({ name, quantity }) => [name, decimal(quantity)]);
  expect([pos.payment.checkout, keeping.dialog]).toEqual([null, null]);
  // Whatever was answered, the cart must hold just what the shop still has on the order.
  expect(inShort(pos.sale.cart.lines)).toEqual(inShort(own.lines));
  bench.shop.documents.shift();
});

it('pays the units first that the kitchen has, and dishes that share a number each for itself', async () => {
  const [line] = bench.shop.documents[0].lines;
  // Both lines get the same count, so count alone cannot tell them apart.
  const two = { ...line, quantity: 2, count: 3 };
  pos.sale.cart.load(
    [
      { ...two, print_quantity: 1 },
      { ...two, name: 'Casado' },
    ],
    { sale_from: 3, id: 1 },
    null,
  );
  const bill = await split();
  bill.take(bill.remaining[1].share);
  bill.take(bill.remaining[0].share);
  const shown = (rows: typeof bill.remaining) => rows.map((row) => [row.line.quantity, row.line.print_quantity]);
  expect([bill.selected.length, shown(bill.remaining)[0], shown(bill.selected)[0]]).toEqual([2, [1, 0], [1, 1]]);
});

it('leaves on an open table what was not paid, and none of what was', async () => {
  const { restaurant, sale } = pos;
  const row = bench.shop.documents.find(({ kind, company_id }) => kind === 'tables' && company_id === 1);
  const table = bench.shop.tables.find(({ id }) => id === row?.table_id);
  if (!row || !table) throw new Error('no table');
  await restaurant.order.open({ ...table, rest_table_name: '', order_id: row.id });
  // A dish that this device has added itself, and would send again if it were missing.
  sale.cart.add({ ...row.lines[0], id: row.lines[0].id, quantity: 3, count: 99 });
  // Waits until the added dish has reached the shop, or the split would begin with an order that
  // lacks it.
  await restaurant.order.changes.settled();
  const onOrder = () => row.lines.map(({ id, quantity }) => [id, decimal(quantity)]);
  await pos.keeping.split();
  const bill = pos.keeping.dialog as SplitBill;
  // The last share belongs to the dish just added: one of its 3 units is paid, so 2 must stay.
  bill.take(bill.remaining[bill.remaining.length - 1].share);
  await charge(bill);
  await restaurant.order.changes.settled();
  const left = sale.cart.lines.map(({ id, quantity }) => [id, decimal(quantity)]);
  expect([onOrder(), left.at(-1)?.[1]]).toEqual([left, 2]);
  // Following the table afterwards finds no difference, and the paid unit has not been sent to the
  // order again.
  expect([await restaurant.order.follow(), onOrder()]).toEqual(['same', left]);

  await pos.keeping.split();
  const rest = pos.keeping.dialog as SplitBill;
  while (rest.remaining.length > 0) rest.take(rest.remaining[0].share);
  await charge(rest);
  expect([bench.shop.documents.includes(row), restaurant.order.table, sale.cart.lines.length]).toEqual([
    false,
    null,
    0,
  ]);
  // The table's head goes out after the last part too: nothing is owed any more.
  await restaurant.order.changes.settled();
  // The last update counts, as earlier ones carry the totals of what was still open.
  const head = bench.requests.findLast(({ path }) => path === 'table/updateOrder')?.body;
  expect(head).toMatchObject({ rest_order_id: row.id, subtotal: 0, total_tax: 0, total_service_tax: 0, total: 0 });
});
