import { decimal, whole } from '../../api/answers';
import type { DocumentRow, SaleLine } from '../../api/pos';
import { currentUser } from '../../core/session';
import type { Cart } from '../../sale/Cart';
import type { Sale } from '../../sale/Sale';
import type { KeptAs } from './keptAs';
import { KINDS } from './kinds';

/** A cart that was sent to be kept. */
interface Sent {
  keptAs: KeptAs;
  name: string;
  total: number;
  /** The documents that there were before. */
  before: ReadonlySet<number>;
}

/** Until the answer is here. When that gets lost, the lines may wait as a document already. */
const unanswered = new WeakMap<SaleLine, Sent>();

const sentOf = ({ lines, origin }: Cart): Sent | undefined =>
  origin?.id ? undefined : lines.map((line) => unanswered.get(line)).find((sent) => sent !== undefined);

/** As what the cart may be kept already, without anybody knowing. */
export const lostAs = (cart: Cart): KeptAs | undefined => sentOf(cart)?.keptAs;

const rowsOf = (sale: Sale, { list }: KeptAs): Promise<DocumentRow[]> => KINDS[list].list(sale.company.id, '');

export const numbersOf = async (sale: Sale, keptAs: KeptAs): Promise<ReadonlySet<number>> =>
  new Set((await rowsOf(sale, keptAs)).map(({ id }) => whole(id)));

/** The same cart would wait twice, or be billed and still wait: when it is there, it is that document from now on. */
export async function findLost(sale: Sale): Promise<void> {
  const { cart } = sale;
  const sent = sentOf(cart);
  if (!sent) return;
  const { keptAs, name, total, before } = sent;
  const found = (await rowsOf(sale, keptAs)).findLast(
    (row) =>
      !before.has(whole(row.id)) &&
      String(row.client_name ?? '').trim() === name.trim() &&
      (row.seller_name ?? row.cashier_name) === currentUser()?.name &&
      Math.abs(decimal(row.total) - total) < 0.011,
  );
  if (found) cart.become(KINDS[keptAs.list].sale_from, found.id);
}

/** Sends a cart that is no document yet. A number leaves no doubt, whatever it says. */
export async function sendNew(sale: Sale, sent: Sent, send: () => Promise<unknown>): Promise<unknown> {
  const lines = sale.cart.lines.slice();
  const before = sentOf(sale.cart)?.before ?? sent.before;
  for (const line of lines) unanswered.set(line, { ...sent, before });
  const answer = await send();
  if (!Number.isNaN(whole(answer))) for (const line of lines) unanswered.delete(line);
  return answer;
}
