/*
 * Runs an OrderLink against a simulated back end and checks what stays on a table's order when
 * payments, additions by others and failed requests cross its own changes. Each test takes an open
 * order straight from the back end's documents, tells the link what it holds, and then alternates
 * between calls on the link and direct writes to the order's lines, which stand for other devices.
 * The link's changes reach the back end through flush, so the expectations on the order come after
 * flushing. The bench with its documents, troubles and requests is shared by all tests.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Trouble } from '../../../backend/server';
import { testBackend } from '../../../backend/testing';
import { decimal } from '../../api/answers';
import type { SaleLine } from '../../api/pos';
import { getTableOrder, type OrderTotals, type RestaurantOrder } from '../../api/table';
import { withQuantity } from '../../sale/lines';
import { OrderLink } from './OrderLink';

const bench = testBackend(7);
beforeEach(() => bench.signIn());

it('charges nobody again a dish that arrived twice and was paid while one of the two was still to be taken off', async () => {
  // This is the back end's own document, not a copy, so replacing its lines later changes the
  // order behind the link's back.
  const order = bench.shop.documents.find(({ kind, company_id }) => kind === 'tables' && company_id === 1);
  if (!order?.table_id) throw new Error('no order');
  const coffee: SaleLine = { ...order.lines[0], count: 7_000_000, quantity: 1 };
  // A copy is needed because the push below alters the same array; putting it back later removes
  // both coffees at once, as a payment would.
  const before = order.lines.slice();
  // Both rows have the same id and count, so isLine cannot tell one from the other.
  order.lines.push(coffee, { ...coffee });
  const link = new OrderLink({ order_id: order.id, table_id: order.table_id, company_id: 1 }, () => undefined);
  const head = { rest_order_id: order.id } as OrderTotals;
  link.knowOwn([coffee]);
  link.expect([coffee], head, '');
  bench.trouble.push({ path: 'table/deleteTableOrderItem', answer: 'lost', times: 1 });
  link.mend(((await getTableOrder(order.table_id, 1)) as RestaurantOrder).products, head, '');
  // The trouble is set for one request only: this flush has to end unfinished, and the repeated
  // ones below can then succeed.
  expect(await link.flush()).toBe(false);
  order.lines = before;
  link.know([withQuantity(coffee, 0)]);
  while (!(await link.flush()));
  expect(order.lines.map(({ count }) => count)).not.toContain(coffee.count);
});

it('leaves on the order what another waiter has brought of a dish whose own units are paid', async () => {
  const order = bench.shop.documents.find(({ kind, company_id }) => kind === 'tables' && company_id === 1);
  if (!order?.table_id) throw new Error('no order');
  const coffee: SaleLine = { ...order.lines[0], count: 6_000_000, quantity: 1 };
  const link = new OrderLink({ order_id: order.id, table_id: order.table_id, company_id: 1 }, () => undefined);
  const head = { rest_order_id: order.id } as OrderTotals;
  bench.trouble.push({ path: 'table/addTableOrderItem', answer: 'drop', times: 1 });
  link.add(coffee, head, '');
  while (!(await link.flush()));
  link.know([withQuantity(coffee, 0)]);
  // Each round gives the units on the row and the quantity expected afterwards: a row of 2 keeps
  // both, while a row of 1 must disappear, so that find yields undefined.
  for (const [units, left] of [
    [2, 2],
    [1, undefined],
  ]) {
    // The old row is filtered out first, so that the order never holds two rows of this count.
    order.lines = [...order.lines.filter(({ count }) => count !== coffee.count), withQuantity(coffee, units ?? 0)];
    link.mend(((await getTableOrder(order.table_id, 1)) as RestaurantOrder).products, head, '');
    while (!(await link.flush()));
    expect(order.lines.find(({ count }) => count === coffee.count)?.quantity).toBe(left);
  }
});

/**
 * Guests "pay" at another register, another waiter may "bring" more, and the next change here may meet trouble, or "wait"
 * behind another.
 */
it.each([
  [4, 'pay 1, want 3', 3],
  [4, 'pay 3, want 2', 3],
  [4, 'pay 3, want 3', 3],
  [4, 'pay 3, want 5', 5],
  [4, 'pay 3, want 0', 3],
  [4, 'pay 4, want 2', 4],
  [4, 'pay 4, want 6', 6],
  [4, 'pay 3, want 2, want 3', 3],
  [4, 'pay 3, want 2, want 5', 5],
  [4, 'want 3, pay 1, want 2, pay 1, want 4', 4],
  [4, 'lost, want 2, pay 1', 2],
  [4, 'drop, want 2, pay 1', 2],
  [2, 'lost, want 4, pay 1', 4],
  [2, 'drop, want 4, pay 1', 4],
  [4, 'garbled, want 2, pay 2, want 3', 3],
  [4, 'bring 1, lost, want 0', 1],
  [3, 'wait, want 2, want 0', 0],
  [3, 'wait, want 2, want 1, want 0', 0],
])('of %i coffees, after "%s", the guests pay for %i in all', async (coffees, events, paidInAll) => {
  const order = bench.shop.documents.find(({ kind, company_id }) => kind === 'tables' && company_id === 1);
  if (!order?.table_id) throw new Error('no order');
  const count = 7_000_000 + bench.shop.nextId();
  const coffee: SaleLine = { ...order.lines[0], count, quantity: coffees };
  order.lines.push(coffee);
  // Looks the row up anew at each call, because the events replace the lines array; a row that is
  // gone counts as 0.
  const owed = () => decimal(order.lines.find((line) => line.count === count)?.quantity ?? 0);
  const link = new OrderLink({ order_id: order.id, table_id: order.table_id, company_id: 1 }, () => undefined);
  link.know([coffee]);
  const head = { rest_order_id: order.id } as OrderTotals;
  let paid = 0;
  // Events without a number, such as "wait", have no use for the units.
  for (const [event, units] of events.split(', ').map((text) => [text.split(' ')[0], decimal(text.split(' ')[1])])) {
    // The wanted number includes units already paid. With 4 coffees, "pay 1, want 3" leaves 3 owed
    // and then 2, so 1 + 2 makes 3 in all; "pay 3, want 2" cannot go below the 3 paid.
    if (event === 'want') {
      if (units === 0) link.remove(coffee, head, '');
      else link.update(withQuantity(coffee, units), head, '');
    } else if (event === 'pay' || event === 'bring') {
      // Flushes once without looking at the result, so a change that met trouble may still be
      // outstanding when the payment comes.
      await link.flush();
      if (event === 'pay') paid += Number(units);
      const now = owed() + Number(event === 'pay' ? -units : units);
      const others = order.lines.filter((line) => line.count !== count);
      // A row without units left is dropped rather than kept at 0.
      order.lines = now > 0 ? [...others, withQuantity(coffee, now)] : others;
    } else if (event === 'wait') link.head(head, '', []);
    else bench.trouble.push({ path: 'table/update', answer: event as Trouble['answer'], times: 1 });
  }
  while (!(await link.flush()));
  expect(paid + owed()).toBe(paidInAll);
});

it('says last what the order comes to, also when a dish is changed once more before an earlier change left', async () => {
  const order = bench.shop.documents.find(({ kind, company_id }) => kind === 'tables' && company_id === 1);
  if (!order?.table_id) throw new Error('no order');
  // Both are made from the same line and share its id; the count alone keeps them apart.
  const [coffee, juice] = [8_000_000, 8_000_001].map((count) => ({ ...order.lines[0], count, quantity: 1 }));
  order.lines.push(coffee);
  const link = new OrderLink({ order_id: order.id, table_id: order.table_id, company_id: 1 }, () => undefined);
  link.know([coffee]);
  const totals = (total: number) => ({ rest_order_id: order.id, total }) as OrderTotals;
  link.head(totals(1), '', []);
  link.update(withQuantity(coffee, 2), totals(2), '');
  link.add(juice, totals(3), '');
  link.update(withQuantity(coffee, 3), totals(4), '');
  await link.flush();
  // The juice was added with a total of 3, yet its request has to carry the 4 of the coffee's
  // later change.
  const sent = bench.requests.findLast(({ path }) => path.startsWith('table/add'));
  expect(sent?.body).toMatchObject({ total: 4 });
});
