import { decimal } from '../api/answers';
import { type Amount, currencyFormat, getQuantity } from './money';

/** How what the back end sends stands on a screen: a field that is missing there counts as nothing. */

export const amountOf = (value: unknown): number => {
  const amount = decimal(value);
  return Number.isFinite(amount) ? amount : 0;
};

export const amountText = (value: unknown): string => currencyFormat(amountOf(value)).replace(/^-(?=0\.00$)/, '');

export const quantityText = (value: unknown): Amount => getQuantity(amountOf(value));

export const textOf = (value: unknown): string => (value === null || value === undefined ? '' : String(value));

/** With the currency's symbol, which may have been deleted since. */
export const moneyText = (symbol: unknown, amount: unknown): string => `${textOf(symbol)} ${amountText(amount)}`.trim();

/** The size of a pack stays in one piece: "500 g" never ends in a line with a lone "g". */
export const withUnit = (name: string): string => name.replace(/(\d) (?=\S{1,3}$)/, '$1\u00a0');

/** Where a line ends, an amount goes on to the next one with its symbol. */
export const together = (text: string): string => text.replace(/^(\S+) (?=-?[\d,]+\.\d\d$)/, '$1\u00a0');

/** No line of a longer text ends between a currency and its amount. */
export const withWholeAmounts = (text: string): string => text.replace(/(\S) (?=-?[\d,]+\.\d\d)/g, '$1\u00a0');
