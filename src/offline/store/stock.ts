import { decimal, isSet } from '../../api/answers';
import type { Statements } from '../../platform/database';

/** A line's part in the stock. */
export interface Moved {
  product_id: number | null;
  quantity: number | null;
  is_fragment: number | null;
}

/** Units, loose fractions beside them, and how many of those a unit has. */
interface Shelf {
  quantity: number;
  loose: number;
  perUnit: number;
}

/** Opens units for the fractions that are sold. Units that are missing already are no store of fractions. */
function take({ quantity, loose, perUnit }: Shelf, sold: number): Omit<Shelf, 'perUnit'> {
  const left = Math.max(0, quantity) * perUnit + loose - sold;
  const units = Math.trunc(left / perUnit);
  return { quantity: units + Math.min(0, quantity), loose: left - perUnit * units };
}

/** Closes units again as soon as there are enough fractions. */
function giveBack({ quantity, loose, perUnit }: Shelf, returned: number): Omit<Shelf, 'perUnit'> {
  const all = loose + returned;
  const units = all >= perUnit ? Math.trunc(all / perUnit) : 0;
  return { quantity: quantity + units, loose: all - perUnit * units };
}

async function moveFractions(to: Statements, company_id: number, line: Moved, change: typeof take): Promise<void> {
  const place = [line.product_id, company_id];
  const row = await to.first<Record<string, number | null>>(
    `SELECT quantity, current_fragment_quantity, fragments_per_unit FROM product_company
     WHERE product_id = ? AND company_id = ?`,
    place,
  );
  const perUnit = decimal(row?.fragments_per_unit);
  if (!row || !(perUnit > 0)) return;
  const shelf = { quantity: row.quantity ?? 0, loose: row.current_fragment_quantity ?? 0, perUnit };
  const { quantity, loose } = change(shelf, decimal(line.quantity));
  await to.run(
    'UPDATE product_company SET quantity = ?, current_fragment_quantity = ? WHERE product_id = ? AND company_id = ?',
    [quantity, loose, ...place],
  );
}

/** Line by line, each on what the one before it left. What has no stock in this company stays as it is. */
async function move(to: Statements, company_id: number, lines: readonly Moved[], direction: 1 | -1): Promise<void> {
  for (const line of lines) {
    if (isSet(line.is_fragment)) await moveFractions(to, company_id, line, direction === 1 ? giveBack : take);
    else {
      await to.run('UPDATE product_company SET quantity = quantity + ? WHERE product_id = ? AND company_id = ?', [
        direction * decimal(line.quantity),
        line.product_id,
        company_id,
      ]);
    }
  }
}

export const takeStock = (to: Statements, company_id: number, lines: readonly Moved[]): Promise<void> =>
  move(to, company_id, lines, -1);

export const returnStock = (to: Statements, company_id: number, lines: readonly Moved[]): Promise<void> =>
  move(to, company_id, lines, 1);
