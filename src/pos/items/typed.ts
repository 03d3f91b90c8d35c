import type { Value } from '../../api/pos';
import { getQuantity, isAmount, numericValue } from '../../core/money';

/** In the item dialogs a text is what somebody typed; a number was worked out, and only its display is rounded. */

/** The amount in a field, NaN when there is none. */
export function amountIn(value: Value): number {
  if (typeof value === 'number') return value;
  const text = numericValue(value);
  return isAmount(text) ? Number(text) : Number.NaN;
}

/** The same where an empty field counts as 0. */
export const amountOrZero = (value: Value): number => (String(value).trim() === '' ? 0 : amountIn(value));

/** What a field shows. */
export function shown(value: Value): string {
  if (typeof value !== 'number') return value;
  return Number.isNaN(value) ? '' : String(getQuantity(value));
}
