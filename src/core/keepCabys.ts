import { refuseReport } from '../api/answers';
import { addCabysCode } from '../api/cabys';
import type { CabysItem } from '../api/pos';
import { reportFailure } from './failure';

/**
 * Keeps the code chosen for a product of the catalogue. It is shown at once; if it could not be kept, that is told,
 * and `undo` puts the old one back. Of what the back end answers, only a report of an error says something.
 */
export async function keepCabys(
  product_id: number,
  { code }: Pick<CabysItem, 'code'>,
  undo: () => void,
): Promise<void> {
  try {
    refuseReport(await addCabysCode(product_id, code));
  } catch (error) {
    undo();
    reportFailure(error);
  }
}
