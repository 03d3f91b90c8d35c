import { asRecord, decimal, isNone, whole } from '../../api/answers';
import { type SaleLine, updatePos } from '../../api/pos';
import {
  addTableOrder,
  addTableOrderItem,
  type DocumentLine,
  deleteTableOrderItem,
  getTableOrder,
  type OrderTotals,
  type RestaurantOrder,
  type RestaurantTable,
  updateTableOrderItem,
} from '../../api/table';
import { getDate, getTime } from '../../core/dates';
import { toast } from '../../platform/dialogs';
import { lineOfOrder } from '../../sale/documentLines';
import type { Sale } from '../../sale/Sale';
import { totalsOf } from '../../sale/totals';
import { isLine, readOrder } from './readOrder';

export const now = () => `${getDate()} ${getTime()}`;

/** Numbers below it are the cart's own count: two devices would give the same ones. */
const FIRST = 1_000_000;
const LAST = 2 ** 31 - 1;

/** Tells a line of an order apart from every other, whichever device it comes from. */
export const orderNumber = (): number => FIRST + Math.floor(Math.random() * (LAST - FIRST));

/** Two lines of one number would be one line to whoever reads the order. */
function numberLines(lines: readonly SaleLine[]): void {
  const taken = new Set<number>();
  for (const line of lines) {
    if (!(whole(line.count) >= FIRST) || taken.has(whole(line.count))) line.count = orderNumber();
    taken.add(line.count);
  }
}

/** The head of an order as the cart has it now. Price lists stay out of it: whoever bills it may have another one. */
export function totalsFor(sale: Sale, order: number, table_name: string): OrderTotals {
  const { cart, discount, setting, serviceCharge } = sale;
  const totals = totalsOf(cart.lines, { ...sale.terms, price_list: null });
  return {
    rest_order_id: order,
    client_id: cart.customer?.id ?? null,
    client_name: cart.customer?.name ?? null,
    rest_table_name: table_name,
    subtotal: totals.subtotal,
    discount_percent: discount.percent ?? 0,
    total_discount: totals.discount,
    is_general_discount: (discount.percent ?? 0) > 0 ? 1 : 0,
    total_tax: totals.taxes,
    total: totals.total,
    apply_service_tax: serviceCharge ? 1 : 0,
    percent_service_tax: setting?.percent_service_tax ?? 0,
    total_service_tax: totals.service_tax,
    total_dolar: 0,
  };
}

/** The tables' own records as far as an order needs them; an order to take away has table 0. */
export type OpenTable = Pick<RestaurantTable, 'id' | 'name' | 'rest_table_name' | 'order_id'>;

/** Lines that were sent with an order whose answer never came, and for which table. */
const unanswered = new Map<number, OpenTable>();

/** For which table an order of these lines was sent, which may have been made. */
export const sentFor = (lines: readonly SaleLine[]): OpenTable | undefined =>
  lines.map(({ count }) => unanswered.get(whole(count))).find((table) => table !== undefined);

/** An order that was made. Without an id it was refused. */
interface Placed {
  order: number;
  /** Its table, with the order that had been open there. */
  at: OpenTable;
  /** What it got. The cart may hold more by now. */
  lines: readonly SaleLine[];
}

/**
 * Makes an order of the cart. When an earlier try had no answer, its order is looked for first, and gets only what it
 * lacks, also when it was for another table: the kitchen has it.
 */
export async function placeOrder(sale: Sale, table: OpenTable): Promise<Placed> {
  const { cart, company, discount } = sale;
  cart.toBaseCurrency();
  numberLines(cart.lines);
  const lines = cart.lines.map((line) => ({ ...line }));
  const date = now();
  const earlier = sentFor(lines);
  if (earlier) {
    const made = await findOrder(earlier.id, company.id, (row) => lines.some((line) => isLine(row, line)));
    if (made) {
      const done = await complete(made, lines, { ...totalsFor(sale, made.order_id, ''), date });
      if (done) for (const { count } of lines) unanswered.delete(count);
      return { order: done ? whole(made.order_id) : 0, at: earlier, lines };
    }
  }
  // The list is seconds old: another waiter may have opened the table since, or a register billed it.
  const order_id = table.id ? await orderAt(table.id, company.id) : 0;
  const at = order_id === whole(table.order_id) ? table : { ...table, order_id, rest_table_name: '' };
  const { rest_table_name: _name, ...totals } = totalsFor(sale, order_id, '');
  for (const { count } of lines) unanswered.set(count, table);
  const answer = whole(
    await addTableOrder({
      ...totals,
      is_general_discount: discount.applies ? 1 : 0,
      company_id: company.id,
      table_id: table.id,
      observation: '',
      date,
      product_list: JSON.stringify(lines),
    }),
  );
  if (Number.isNaN(answer)) throw new Error('no order');
  for (const { count } of lines) unanswered.delete(count);
  return { order: answer, at, lines };
}

/** The open order of a table, 0 without one. */
const orderAt = async (table_id: number, company_id: number): Promise<number> =>
  whole(asRecord<Partial<RestaurantOrder>>(await getTableOrder(table_id, company_id)).order_id) || 0;

/** The cart may have changed since it was sent. False when a line is refused. */
async function complete(
  { products }: RestaurantOrder,
  lines: readonly SaleLine[],
  head: OrderTotals & { date: string },
): Promise<boolean> {
  for (const line of lines) {
    const row = products.find((candidate) => isLine(candidate, line));
    const body = { ...head, product: JSON.stringify(line) };
    if (!row && !(whole(await addTableOrderItem(body)) > 0)) return false;
    const same = !row || decimal(row.quantity) === decimal(line.quantity);
    if (!same && whole(await updateTableOrderItem(body)) !== 1) return false;
  }
  for (const row of products) {
    const count = whole(row.quick_product_id);
    if (!unanswered.has(count) || lines.some((line) => isLine(row, line))) continue;
    await deleteTableOrderItem({ ...head, product: JSON.stringify(lineOfOrder(row, '')) });
    unanswered.delete(count);
  }
  return true;
}

/** The cart was asked to become another order than the one that an earlier try had made of it. */
export function tellWhere({ id, name }: OpenTable): void {
  const where = id ? `en ${name}` : 'en una orden para llevar';
  toast.warning(`¡Los productos ya estaban ${where}!`, 'Se había perdido la conexión al asignarlos', 6000);
}

/** The newest take-away orders that may be the one. */
const CANDIDATES = 10;

async function findOrder(
  table_id: number,
  company_id: number,
  isOurs: (row: DocumentLine) => boolean,
): Promise<RestaurantOrder | undefined> {
  if (table_id) {
    const order = asRecord<RestaurantOrder>(await getTableOrder(table_id, company_id));
    return !isNone(order) && order.products.some(isOurs) ? order : undefined;
  }
  const rows = (await updatePos(4, '', company_id, 0)).take_away ?? [];
  const ids = rows.map((row) => whole(row.order_id)).sort((one, other) => other - one);
  for (const order_id of ids.slice(0, CANDIDATES)) {
    const order = await readOrder({ order_id, table_id, company_id });
    if (order?.products.some(isOurs)) return order;
  }
}
