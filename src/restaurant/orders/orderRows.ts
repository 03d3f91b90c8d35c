import { decimal } from '../../api/answers';
import type { SaleLine } from '../../api/pos';
import type { DocumentLine } from '../../api/table';
import { exact } from '../../core/money';
import { lineOfOrder } from '../../sale/documentLines';
import { changedParts } from './lineParts';
import { isLine } from './readOrder';

const isSameAmount = (row: DocumentLine, line: SaleLine): boolean =>
  decimal(row.quantity).toFixed(3) === decimal(line.quantity).toFixed(3);

const isEnough = (row: DocumentLine, line: SaleLine): boolean =>
  decimal(row.quantity) > decimal(line.quantity) - 0.0005;

/** Whether an order still holds every one of these dishes, whatever else. */
export const holdsAll = (rows: readonly DocumentLine[], lines: readonly SaleLine[]): boolean =>
  lines.every((line) => rows.some((row) => isLine(row, line) && isEnough(row, line)));

/** Whether it holds just these. */
export const holdsOnly = (rows: readonly DocumentLine[], lines: readonly SaleLine[]): boolean =>
  rows.length === lines.length &&
  rows.every((row) => lines.some((line) => isLine(row, line) && isSameAmount(row, line)));

/** What an order lacks of a cart that its kitchen has not received. The units that it has are the first to be paid. */
export const unmadeLines = (cart: readonly SaleLine[], rows: readonly DocumentLine[]): SaleLine[] =>
  cart.flatMap((line) => {
    const left = decimal(rows.find((row) => isLine(row, line))?.quantity ?? 0);
    const quantity = exact(decimal(line.quantity) - left - decimal(line.print_quantity));
    return quantity > 0 ? [{ ...line, quantity, print_quantity: 0 }] : [];
  });

/**
 * The lines of a cart as its order has them now; nothing when they are the same. Lines that stay are still the same
 * ones, with what the kitchen has received of them.
 */
export function followedLines(
  cart: readonly SaleLine[],
  rows: readonly DocumentLine[],
  currency: string,
): SaleLine[] | undefined {
  const lines = [...cart];
  let changed = false;
  const next = rows.map((row) => {
    const position = lines.findIndex((line) => isLine(row, line));
    const fresh = lineOfOrder(row, currency);
    if (position < 0) {
      changed = true;
      return fresh;
    }
    const [line] = lines.splice(position, 1);
    const more = decimal(fresh.quantity) - decimal(line.quantity);
    if (!isSameAmount(row, line) || changedParts(line, fresh).length > 0) {
      changed = true;
      // Whoever changed it has told the kitchen, or will.
      Object.assign(line, fresh, { print_quantity: Math.max(0, decimal(line.print_quantity) + more) });
    }
    return line;
  });
  return changed || lines.length > 0 ? next : undefined;
}
