import { asRecord, isNone, UnexpectedAnswer, verdict, whole } from '../../api/answers';
import { TAKE_AWAY } from '../../api/codes';
import { type SaleLine, updatePos } from '../../api/pos';
import {
  addTableOrder,
  getTableOrder,
  type OrderTotals,
  type RestaurantOrder,
  type RestaurantTable,
} from '../../api/table';
import { steadyTime } from '../../core/clock';
import { getDate, getTime } from '../../core/dates';
import { toast } from '../../platform/dialogs';
import type { Cart, Doubt } from '../../sale/Cart';
import type { Sale } from '../../sale/Sale';
import { totalsOf } from '../../sale/totals';
import { LATE } from './OwnLines';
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

/**
 * The head of an order as the cart has it now. Price lists and exonerations stay out of it: whoever bills it may have
 * others.
 */
export function totalsFor(sale: Sale, order: number, table_name: string): OrderTotals {
  const { cart, discount, setting, serviceCharge } = sale;
  const totals = totalsOf(cart.lines, { ...sale.terms, price_list: null, exoneration_percent: 0 });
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

/** An order whose answer never came. */
class SentOrder implements Doubt {
  readonly name = 'orden';

  constructor(
    readonly table: OpenTable,
    readonly lines: readonly SaleLine[],
    readonly totals: OrderTotals,
  ) {}

  get where(): string {
    return this.table.id ? this.table.name : 'las órdenes para llevar';
  }

  /** Whether something of it is still in a cart. */
  isIn({ lines }: Cart): boolean {
    return lines.some(({ count }) => this.lines.some((line) => line.count === count));
  }
}

/** Dishes of orders that had no answer: whether they were ordered or not, no kitchen has heard of them. */
const unheard = new Set<number>();

/** Whoever hears that they were ordered prints their command. */
const hear = (lines: readonly SaleLine[]): void => {
  for (const { count } of lines) unheard.delete(count);
};

/** The dishes of an order that was opened here, of which the kitchen lacks those that a lost answer has ordered. */
export function markUnheard(lines: readonly SaleLine[]): void {
  for (const line of lines) if (unheard.delete(line.count)) line.print_quantity = 0;
}

const sentOf = ({ doubts }: Cart): SentOrder[] => [...doubts].filter((doubt) => doubt instanceof SentOrder);

/** For which table an order of this cart was sent, which may have been made. */
export const sentFor = (cart: Cart): OpenTable | undefined => sentOf(cart).find((sent) => sent.isIn(cart))?.table;

/** An order that was made. Without an id it was refused. */
interface Placed {
  order: number;
  /** Its table, with the order that had been open there. */
  at: OpenTable;
  /** What it got. The cart may hold something else by now. */
  lines: readonly SaleLine[];
  totals: OrderTotals;
  /** An earlier try that may still bring its lines to the same order. */
  late?: readonly SaleLine[];
}

/** Orders that were given up for another place, until when they may still arrive at theirs. */
let givenUp: { sent: SentOrder; company_id: number; instead: number; until: number }[] = [];

/** Tells of one that has arrived after all: its guests would pay for what others have got. */
export async function tellLate(company_id: number): Promise<void> {
  givenUp = givenUp.filter(({ until }) => steadyTime() < until);
  for (const entry of givenUp.filter((other) => other.company_id === company_id)) {
    if (!(await findOrder(entry.sent, company_id, entry.instead))) continue;
    givenUp = givenUp.filter((other) => other !== entry);
    const title = `¡Los productos quedaron también en ${entry.sent.where}!`;
    toast.warning(title, 'Quítelos de ahí para que no se cobren dos veces', 8000);
  }
}

/**
 * Makes an order of the cart. When an earlier try had no answer, its order is looked for first, and is the cart's from
 * then on, also when it was for another table: the kitchen has it.
 */
export async function placeOrder(sale: Sale, table: OpenTable): Promise<Placed> {
  const { cart, company, discount } = sale;
  cart.toBaseCurrency();
  numberLines(cart.lines);
  const earlier = sentOf(cart).find((sent) => sent.table.id === table.id || sent.isIn(cart));
  if (earlier) {
    const order = await findOrder(earlier, company.id);
    cart.doubts.delete(earlier);
    if (order) {
      hear(earlier.lines);
      return { ...earlier, order, at: earlier.table };
    }
  }
  const lines = cart.lines.map((line) => ({ ...line }));
  // The list is seconds old: another waiter may have opened the table since, or a register billed it.
  const order_id = table.id ? await orderAt(table.id, company.id) : 0;
  const at = order_id === whole(table.order_id) ? table : { ...table, order_id, rest_table_name: '' };
  const totals = totalsFor(sale, order_id, '');
  const sent = new SentOrder(at, lines, totals);
  cart.doubts.add(sent);
  for (const { count } of lines) unheard.add(count);
  const answer = verdict(
    await addTableOrder({
      ...totals,
      is_general_discount: discount.applies ? 1 : 0,
      company_id: company.id,
      table_id: table.id,
      observation: '',
      date: now(),
      product_list: JSON.stringify(lines),
    }),
  );
  if (Number.isNaN(answer)) throw new UnexpectedAnswer('no order');
  cart.doubts.delete(sent);
  hear(lines);
  const isSame = table.id > 0 && earlier?.table.id === table.id;
  if (earlier && !isSame) {
    givenUp.push({ sent: earlier, company_id: company.id, instead: answer, until: steadyTime() + LATE });
  }
  return { order: answer, at, lines, totals, late: isSame ? earlier.lines : undefined };
}

/** The open order of a table, 0 without one. */
const orderAt = async (table_id: number, company_id: number): Promise<number> =>
  whole(asRecord<Partial<RestaurantOrder>>(await getTableOrder(table_id, company_id)).order_id) || 0;

/** The cart was asked to become another order than the one that an earlier try had made of it. */
export function tellWhere({ id, name }: OpenTable): void {
  const where = id ? `en ${name}` : 'en una orden para llevar';
  toast.warning(`¡Los productos ya estaban ${where}!`, 'Se había perdido la conexión al asignarlos', 6000);
}

/** The newest take-away orders that may be the one. */
const CANDIDATES = 10;

/** The order that holds what was sent; 0 without one, or when it is the one made `instead`. */
async function findOrder({ table, lines }: SentOrder, company_id: number, instead = 0): Promise<number> {
  const isOurs = ({ products }: RestaurantOrder) => products.some((row) => lines.some((line) => isLine(row, line)));
  if (table.id) {
    const order = asRecord<RestaurantOrder>(await getTableOrder(table.id, company_id));
    return !isNone(order) && isOurs(order) ? whole(order.order_id) : 0;
  }
  const rows = (await updatePos(TAKE_AWAY, '', company_id, 0)).take_away ?? [];
  const ids = rows.map((row) => whole(row.order_id)).filter((order_id) => order_id !== instead);
  ids.sort((one, other) => other - one);
  for (const order_id of ids.slice(0, CANDIDATES)) {
    const order = await readOrder({ order_id, table_id: 0, company_id });
    if (order && isOurs(order)) return order_id;
  }
  return 0;
}
