import { addCabysCode } from '../api/cabys';
import type { CabysItem } from '../api/pos';
import { reportFailure } from './failure';

/**
 * Keeps the code chosen for a product of the catalogue. It is shown at once; if it could not be sent, that is told,
 * and `undo` puts the old one back. What the back end answers says nothing.
 */
export async function keepCabys(product_id: number, { code }: CabysItem, undo: () => void): Promise<void> {
  try {
    await addCabysCode(product_id, code);
  } catch (error) {
    undo();
    reportFailure(error);
  }
}
