import { decimal } from '../api/answers';
import type { Value } from '../api/pos';
import { getQuantity } from './money';

/**
 * Amounts and quantities as people type them: a comma is the decimal point, since some number pads have no other, and
 * thousands are never separated. What a back end sends is read by `decimal` and `whole`, where a comma ends the number.
 *
 * Wherever a field's value may be a text or a number, the text was typed; the number was worked out, and only its
 * display is rounded.
 */

/** A typed text with its decimal point, as fields show it and requests carry it. */
export const numericValue = (value: unknown): string => String(value).replace(',', '.');

/** The amount in a field, NaN when there is none: half of "1.000.50" must not become an amount. */
export function amountIn(value: Value): number {
  if (typeof value === 'number') return value;
  const text = numericValue(value).trim();
  return /^(\d+\.?\d*|\.\d+)$/.test(text) ? Number(text) : Number.NaN;
}

/**
 * The same in a field for money, where "10,000" is refused: whoever typed it meant ten thousand, and not 10. Quantities
 * have thousandths; an amount below 1 can't be misread.
 */
export const moneyIn = (value: Value): number =>
  typeof value === 'string' && /[1-9]\d*[.,]\d{3}$/.test(value.trim()) ? Number.NaN : amountIn(value);

export const isAmount = (text: string): boolean => !Number.isNaN(amountIn(text));
export const isMoney = (text: string): boolean => !Number.isNaN(moneyIn(text));

/** Told where an amount could be misread. */
export const NO_THOUSANDS = 'Escriba el monto sin separar los miles';

/** Written the way the app prints an amount, or with points: "1,234,567", "1.234.567,50". */
const SEPARATED = /^\d{1,3}([.,]\d{3})+([.,]\d*)?$/;

/** What is said of a typed amount of money that could be misread. */
export const misread = (value: Value): string | undefined => {
  if (typeof value !== 'string' || isMoney(value)) return undefined;
  return isAmount(value) || SEPARATED.test(value.trim()) ? NO_THOUSANDS : undefined;
};

/** Where an empty field counts as 0. */
export const amountOrZero = (value: Value): number => (String(value).trim() === '' ? 0 : amountIn(value));
export const moneyOrZero = (value: Value): number => (String(value).trim() === '' ? 0 : moneyIn(value));

/** The percent in what was typed: "10 %" is 10, and what can't be a part of a number doesn't stay in the field. */
export const percentText = (text: string): string => /^[\s%]*(\d*\.?\d*)/.exec(numericValue(text))?.[1] ?? '';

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
const unsigned = (text: string): string => text.trim().replace(/^-/, '');

/** What is wrong with an amount: nothing in it where there must be something, or no number. */
export const amountMark = (text: string, required = false): boolean =>
  text.trim() ? !isAmount(unsigned(text)) : required;

/** The same for money, where separated thousands are told of. */
export const moneyMark = (text: string, required = false): boolean | string =>
  misread(unsigned(text)) ?? amountMark(text, required);
