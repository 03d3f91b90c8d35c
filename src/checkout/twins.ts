import { whole } from '../api/answers';
import type { SaleRow } from '../api/salesHistory';
import { isAlike, isRowOf, isSameName, pairs, salesSince, timeOf } from './historyRows';
import { askForVoid } from './lostSaleQuestions';
import {
  billedSales,
  claim,
  claimedSales,
  drop,
  isSettled,
  LATE,
  type LostSale,
  openSales,
  ownSales,
  ruleOut,
} from './sentSales';

/** The back end's times are whole seconds. */
const SECONDS = 2000;
const MINUTE = 60_000;
/** Pages that are searched for a sale that turned up late: it is among the newest. */
const LATE_PAGES = 3;

/** Counts the looks ahead: only the latest tells what it finds. */
let looks = 0;

/** The sale is being paid already: what a look ahead still finds would be asked about twice. */
export function stopLooking(): void {
  looks += 1;
}

/**
 * To be called when a payment begins, while the cashier still types: it learns which sales there were before, and
 * tells of one that is registered twice.
 */
export async function lookAhead(company_id: number): Promise<void> {
  const billed = billedSales(company_id);
  looks += 1;
  const own = looks;
  const mayBeLate = billed.some(({ took }) => took === undefined);
  const history = await salesSince(company_id, billed, mayBeLate ? LATE_PAGES : 1);
  if (own === looks) await tellOfTwins(company_id, history);
}

/**
 * A try that was billed again and is registered after all, or a sale that the browser sent twice: the cashier learns
 * which of the two to void. Somebody else may have sold the same under the same name, so a try stays watched until its
 * own sale has been told of.
 */
export async function tellOfTwins(company_id: number, history: readonly SaleRow[]): Promise<void> {
  const rowOf = (id: number | undefined) => history.find(({ sale_id }) => whole(sale_id) === id);
  const mayBeTwin = (lost: LostSale, twin: SaleRow): boolean => {
    const billed = rowOf(lost.billed);
    const apart = timeOf(twin.sale_date) - timeOf(billed?.sale_date);
    const own = ownSales(company_id);
    if (own.includes(whole(twin.sale_id))) return false;
    // Nobody looked while it was sold without a connection: a colleague may have sold the same before. Where clocks
    // differ the try itself can seem as old, but an upload of the very same goods has looked for it already.
    const isUploaded = !claimedSales(company_id).includes(whole(lost.billed)) && !!billed && isAlike(lost, billed);
    if (isUploaded && timeOf(twin.sale_date) < lost.sent - MINUTE) return false;
    const sellsElsewhere = history.some(
      (row) =>
        row !== twin &&
        !own.includes(whole(row.sale_id)) &&
        isAlike(lost, row) &&
        isSameName(row.sale_cashier_name, lost.cashier),
    );
    // Where another register sells the same under this name, two at one moment say nothing.
    if (lost.took !== undefined) return Math.abs(apart) <= lost.took + SECONDS && !sellsElsewhere;
    // Long after the other one was billed, the same goods are simply the next customer's.
    return !(apart > (sellsElsewhere ? MINUTE : LATE));
  };
  for (;;) {
    // What may belong to a sale that is still to be paid is asked about then.
    const open = openSales(company_id);
    const isUnclaimed = (twin: SaleRow) => !open.some((sale) => isRowOf(sale, twin));
    const [found] = pairs(billedSales(company_id), history, (lost, twin) => isUnclaimed(twin) && mayBeTwin(lost, twin));
    if (!found) break;
    const [lost, twin] = found;
    const { billed = 0 } = lost;
    const number = billed < 0 ? `${-billed} sin conexión` : rowOf(billed)?.sale_invoice_number;
    const isTwin = await askForVoid(twin, number, lost.took === undefined);
    const id = whole(twin.sale_id);
    if (isTwin) {
      claim(company_id, id);
      drop([lost]);
    }
    ruleOut(billedSales(company_id), id);
  }
  const isOver = (sale: LostSale): boolean =>
    (sale.took !== undefined && rowOf(sale.billed) !== undefined) || isSettled(sale);
  drop(billedSales(company_id).filter(isOver));
}
