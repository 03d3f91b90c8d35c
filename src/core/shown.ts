import { decimal } from '../api/answers';
import type { Value } from '../api/pos';
import { currencyFormat, priceFormat } from './money';
import { sameAmount } from './typed';

/** How what the back end sends stands on a screen: a field that is missing there counts as nothing. */

export const amountOf = (value: unknown): number => {
  const amount = decimal(value);
  return Number.isFinite(amount) ? amount : 0;
};

export const amountText = (value: unknown): string => currencyFormat(amountOf(value)).replace(/^-(?=0\.00$)/, '');

/** To the gram: a customer works the price out again. */
export const quantityText = (value: unknown): Value => sameAmount(Number(amountOf(value).toFixed(3)));

export const textOf = (value: unknown): string => (value === null || value === undefined ? '' : String(value));

/** With the currency's symbol, which may have been deleted since; a price is told how many were sold at it. */
export const moneyText = (symbol: unknown, amount: unknown, quantity?: unknown): string =>
  `${textOf(symbol)} ${quantity ? priceFormat(amount, quantity) : amountText(amount)}`.trim();

/** The size of a pack stays in one piece: "500 g" never ends in a line with a lone "g". */
export const withUnit = (name: string): string => name.replace(/(\d) (?=\S{1,3}$)/, '$1\u00a0');

/** Where a line ends, an amount goes on to the next one with its symbol. */
export const together = (text: string): string => text.replace(/^(\S+) (?=-?[\d,]+\.\d\d$)/, '$1\u00a0');

/** No line of a longer text ends between a currency and its amount. */
export const withWholeAmounts = (text: string): string => text.replace(/(\S) (?=-?[\d,]+\.\d\d)/g, '$1\u00a0');
