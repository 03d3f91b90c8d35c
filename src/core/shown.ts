import { decimal } from '../api/answers';
import type { Value } from '../api/pos';
import { currencyFormat, getQuantity, priceFormat } from './money';
import { sameAmount } from './typed';

/** How what the back end sends stands on a screen: a field that is missing there counts as nothing. */

export const amountOf = (value: unknown): number => {
  const amount = decimal(value);
  return Number.isFinite(amount) ? amount : 0;
};

export const amountText = (value: unknown): string => currencyFormat(amountOf(value)).replace(/^-(?=0\.00$)/, '');

/** With cents only where there are some: "13", "4.50". */
export const shortAmount = (value: unknown): string => String(getQuantity(amountOf(value)));

/** To the gram: a customer works the price out again. */
export const quantityText = (value: unknown): Value => sameAmount(Number(amountOf(value).toFixed(3)));

/** What a field shows of a quantity; a text was typed there. */
export const shownQuantity = (value: Value): string =>
  typeof value === 'string' ? value : String(quantityText(value));

export const textOf = (value: unknown): string => (value === null || value === undefined ? '' : String(value));

/** With the currency's symbol, which may have been deleted since. */
export const moneyText = (symbol: unknown, amount: unknown): string => `${textOf(symbol)} ${amountText(amount)}`.trim();

/** The same for the price of one, of which so many were sold. */
export const priceText = (symbol: unknown, price: unknown, quantity: unknown): string =>
  `${textOf(symbol)} ${priceFormat(price, quantity)}`.trim();

/** The size of a pack stays in one piece: "500 g" never ends in a line with a lone "g". */
export const withUnit = (name: string): string => name.replace(/(\d) (?=\S{1,3}$)/, '$1\u00a0');

/** Where a line ends, an amount goes on to the next one with its symbol. */
export const together = (text: string): string => text.replace(/^(\S+) (?=-?[\d,]+\.\d\d$)/, '$1\u00a0');

/** No line of a longer text ends between a currency and its amount. */
export const withWholeAmounts = (text: string): string => text.replace(/(\S) (?=-?[\d,]+\.\d\d)/g, '$1\u00a0');
