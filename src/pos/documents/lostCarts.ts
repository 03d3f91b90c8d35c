import { decimal, whole } from '../../api/answers';
import type { DocumentRow } from '../../api/pos';
import { currentUser } from '../../core/session';
import type { Cart, Doubt } from '../../sale/Cart';
import type { Sale } from '../../sale/Sale';
import type { KeptAs } from './keptAs';
import { KINDS } from './kinds';

/** A cart that was sent to be kept, and had no answer: it may wait as a document already. */
export class SentCart implements Doubt {
  readonly where = 'la lista';

  constructor(
    readonly keptAs: KeptAs,
    /** How its row would name the customer and its total. */
    readonly client: string,
    readonly total: number,
    /** The documents that there were before. */
    readonly before: ReadonlySet<number>,
    /** The document, once it has been found. */
    public id = 0,
  ) {}

  get name(): Doubt['name'] {
    return this.keptAs.name;
  }
}

/** What the cart may be kept as already, without anybody knowing. */
export const sentOf = ({ doubts }: Cart, keptAs?: KeptAs): SentCart | undefined =>
  [...doubts].find(
    (doubt): doubt is SentCart => doubt instanceof SentCart && (keptAs === undefined || doubt.keptAs === keptAs),
  );

const rowsOf = (sale: Sale, { list }: KeptAs): Promise<DocumentRow[]> => KINDS[list].list(sale.company.id, '');

export const numbersOf = async (sale: Sale, keptAs: KeptAs): Promise<ReadonlySet<number>> =>
  new Set((await rowsOf(sale, keptAs)).map(({ id }) => whole(id)));

/** The document that an earlier try has made; 0 when there is none. */
export async function findSent(sale: Sale, sent: SentCart): Promise<number> {
  if (sent.id) return sent.id;
  const { keptAs, client, total, before } = sent;
  const found = (await rowsOf(sale, keptAs)).findLast(
    (row) =>
      !before.has(whole(row.id)) &&
      String(row.client_name ?? '').trim() === client.trim() &&
      (row.seller_name ?? row.cashier_name) === currentUser()?.name &&
      Math.abs(decimal(row.total) - total) < 0.011,
  );
  sent.id = whole(found?.id) || 0;
  return sent.id;
}
