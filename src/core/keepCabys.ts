import { refuseReport } from '../api/answers';
import { addCabysCode } from '../api/cabys';
import type { CabysItem } from '../api/pos';
import { reportFailure } from './failure';
import { Queue, queueOf } from './Queue';

/** Codes that are on their way, of any product. */
const codes = new Queue();

/** Milliseconds that a list of products waits for them: an old code in it does no harm for a moment. */
const PATIENCE = 5000;

/** For a list of products: read beside a code that was just chosen, it would show the old one. */
export const afterCabys = <Answer>(ask: () => Promise<Answer>): Promise<Answer> => codes.read(ask, PATIENCE);

/** What takes back the codes of a product that were chosen since the last one that was kept. */
const undos = new Map<number, (() => void)[]>();

/**
 * Keeps the code chosen for a product of the catalogue, the last one in the end. It is shown at once; if it could not be
 * kept, that is told, and `undo` puts the old one back. Of what the back end answers, only a report of an error says
 * something.
 */
export async function keepCabys(
  product_id: number,
  { code }: Pick<CabysItem, 'code'>,
  undo: () => void,
): Promise<void> {
  const own = undos.get(product_id) ?? [];
  undos.set(product_id, own);
  own.push(undo);
  try {
    const send = async () => refuseReport(await addCabysCode(product_id, code));
    await codes.beside(() => queueOf(`cabys ${product_id}`).add(send));
    own.splice(0, own.indexOf(undo) + 1);
  } catch (error) {
    // Another was chosen since.
    if (own.at(-1) !== undo) return;
    for (const each of own.splice(0).reverse()) each();
    reportFailure(error);
  }
}
