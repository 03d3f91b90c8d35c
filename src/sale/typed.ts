import { decimal } from '../api/answers';
import type { Value } from '../api/pos';
import { getQuantity, isAmount, isMoney, NO_THOUSANDS, numericValue } from '../core/money';

/** In the item dialogs a text is what somebody typed; a number was worked out, and only its display is rounded. */

/** The amount in a field, NaN when there is none. */
export function amountIn(value: Value): number {
  if (typeof value === 'number') return value;
  const text = numericValue(value);
  return isAmount(text) ? Number(text) : Number.NaN;
}

/** The same in a field for money. */
export const moneyIn = (value: Value): number =>
  typeof value === 'string' && !isMoney(numericValue(value)) ? Number.NaN : amountIn(value);

/** Written the way the app prints an amount, or with points: "1,234,567", "1.234.567,50". */
const SEPARATED = /^\d{1,3}([.,]\d{3})+([.,]\d*)?$/;

/** What is said of a typed amount of money that could be misread. */
export const misread = (value: Value): string | undefined => {
  if (typeof value !== 'string' || isMoney(numericValue(value))) return undefined;
  return isAmount(numericValue(value)) || SEPARATED.test(value.trim()) ? NO_THOUSANDS : undefined;
};

/** Where an empty field counts as 0. */
export const amountOrZero = (value: Value): number => (String(value).trim() === '' ? 0 : amountIn(value));
export const moneyOrZero = (value: Value): number => (String(value).trim() === '' ? 0 : moneyIn(value));

/** What a field shows. */
export function shown(value: Value): string {
  if (typeof value !== 'number') return value;
  return Number.isNaN(value) ? '' : String(getQuantity(value));
}

/** As a field shows a stored amount, unless that would change it. */
export const sameAmount = (value: Value): Value => {
  const rounded = getQuantity(value);
  return decimal(rounded) === decimal(value) ? rounded : value;
};

/** Numbers may be below 0, as the stock is after selling more than there was. */
const unsigned = (text: string): string => numericValue(text).trim().replace(/^-/, '');

/** What is wrong with an amount: nothing in it where there must be something, or no number. */
export const amountMark = (text: string, required = false): boolean =>
  text.trim() ? !isAmount(unsigned(text)) : required;

/** The same for money, where separated thousands are told of. */
export const moneyMark = (text: string, required = false): boolean | string =>
  misread(unsigned(text)) ?? amountMark(text, required);
