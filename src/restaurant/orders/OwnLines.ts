import { decimal, whole } from '../../api/answers';
import type { SaleLine } from '../../api/pos';
import type { DocumentLine } from '../../api/table';
import { steadyTime } from '../../core/clock';
import { lineOfOrder } from '../../sale/documentLines';
import { withQuantity } from '../../sale/lines';
import { isLine, type LineKey } from './readOrder';

/** A request that was given up can still arrive this much later. */
export const LATE = 30_000;

/** What the order needs so that a line stands on it as it should. */
export interface Correction {
  kind: 'add' | 'update' | 'remove';
  line: SaleLine;
  /** Of a removal: how many such lines stay. */
  stay?: number;
}

/**
 * The lines of one order that were made here. Of some it is not sure what the order holds, since a request for them had
 * no answer: it may arrive late, after newer ones.
 */
export class OwnLines {
  /** Units that each should have. */
  private readonly wanted = new Map<number, number>();
  /** Since when each is in doubt, and the units that a late request would write. */
  private readonly doubts = new Map<number, { since: number; units: Set<number> }>();
  /** Lines that stood there twice, when it is not sure how many of them were taken off. */
  private readonly trimmed = new Map<number, SaleLine>();

  has({ count }: LineKey): boolean {
    return this.wanted.has(whole(count));
  }

  want({ count }: LineKey, units: number): void {
    this.wanted.set(whole(count), units);
  }

  /** Units that it should have by now. */
  unitsOf({ count }: LineKey): number | undefined {
    return this.wanted.get(whole(count));
  }

  /** The order holds so many units now. It may have been taken off here meanwhile. */
  written({ count }: LineKey, units: number): void {
    if (this.wanted.get(whole(count))) this.wanted.set(whole(count), units);
  }

  /** A request that would write so many units had no answer. Without units it can only bring the line once more. */
  doubt({ count }: LineKey, units?: number): void {
    const all = new Set(this.doubtOf(whole(count)));
    this.doubts.set(whole(count), { since: steadyTime(), units: units === undefined ? all : all.add(units) });
  }

  /** The same of a removal of the second of two such lines. */
  doubtTrimmed(line: SaleLine): void {
    this.trimmed.set(whole(line.count), line);
  }

  private doubtOf(count: number): ReadonlySet<number> | undefined {
    const doubt = this.doubts.get(count);
    return doubt && steadyTime() - doubt.since < LATE ? doubt.units : undefined;
  }

  /** Whether the order may have these units only because an older number of them arrived late. */
  mayBeLate({ count }: LineKey, units: number): boolean {
    return !!this.doubtOf(whole(count))?.has(units);
  }

  isDoubtful({ count }: LineKey): boolean {
    return this.doubtOf(whole(count)) !== undefined;
  }

  /** Something may still arrive late. */
  get anyDoubtful(): boolean {
    return [...this.doubts.keys()].some((count) => this.doubtOf(count));
  }

  /**
   * A line stands on the order twice after a late request, or with an older quantity, or again after it was removed.
   * Tells what puts that right, and the rows that stay.
   */
  mend(rows: readonly DocumentLine[]): { rows: DocumentLine[]; corrections: Correction[] } {
    const corrections = this.missing(rows);
    const seen = new Set<number>();
    const stay = rows.flatMap((row) => {
      const count = whole(row.quick_product_id);
      const wanted = this.wanted.get(count);
      const doubt = this.doubtOf(count);
      if (wanted === undefined || !doubt) return [row];
      const line = lineOfOrder(row, '');
      // Where no late request could have brought so many, another waiter has.
      const isBack = wanted === 0 && (doubt.size === 0 || doubt.has(decimal(row.quantity)));
      if (isBack || seen.has(count)) {
        corrections.push({ kind: 'remove', line, stay: wanted === 0 ? 0 : 1 });
        // Which of the two was taken off is up to the back end.
        if (wanted !== 0) corrections.push({ kind: 'update', line: withQuantity(line, wanted) });
        return [];
      }
      seen.add(count);
      // Fewer than any late request could have written: some are paid.
      if (wanted === decimal(row.quantity) || !doubt.has(decimal(row.quantity))) return [row];
      corrections.push({ kind: 'update', line: withQuantity(line, wanted) });
      return [{ ...row, quantity: wanted }];
    });
    return { rows: stay, corrections };
  }

  /** Both of two lines were taken off instead of one. */
  private missing(rows: readonly DocumentLine[]): Correction[] {
    const gone = [...this.trimmed].filter(
      ([count, line]) => this.wanted.get(count) && !rows.some((row) => isLine(row, line)),
    );
    this.trimmed.clear();
    return gone.map(([count, line]) => ({ kind: 'add', line: withQuantity(line, this.wanted.get(count) ?? 0) }));
  }
}
