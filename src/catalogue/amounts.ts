import { decimal } from '../api/answers';
import type { Value } from '../api/pos';
import { getQuantity, isAmount, numericValue } from '../core/money';
import { misread } from '../sale/typed';

/** As a field shows a stored amount, unless that would change it. */
export const sameAmount = (value: Value): Value => {
  const shown = getQuantity(value);
  return decimal(shown) === decimal(value) ? shown : value;
};

const unsigned = (text: string): string => numericValue(text).trim().replace(/^-/, '');

/** A number that may be below 0, as the stock is after selling more than there was. */
const isNumber = (text: string): boolean => isAmount(unsigned(text));

/** What is wrong with an amount: nothing in it where there must be something, or no number. */
export const amountMark = (text: string, required = false): boolean => (text.trim() ? !isNumber(text) : required);

/** The same for money, where separated thousands are told of. */
export const moneyMark = (text: string, required = false): boolean | string =>
  misread(unsigned(text)) ?? amountMark(text, required);
