import { decimal, isSet, whole } from '../api/answers';
import type { Currency } from '../api/pos';
import { amountOf } from '../core/shown';

/** Times the factor to the base currency; without one the amount is in it already. */
export function converted(amount: unknown, factor: unknown): number {
  const times = decimal(factor);
  return amountOf(amount) * (Number.isNaN(times) ? 1 : times);
}

/** The last of those that are marked. */
export const getBaseSymbol = (currencies: readonly Currency[]): string =>
  currencies.findLast(({ is_selected }) => isSet(is_selected))?.symbol ?? '';

export interface CurrencyTotal extends Currency {
  amount: number;
}

/** What the rows come to in each currency, without any conversion. */
export function getTotals<Row extends { currency_id: unknown }>(
  currencies: readonly Currency[],
  rows: readonly Row[],
  amount: (row: Row) => unknown,
): CurrencyTotal[] {
  const sums = new Map<number, number>();
  for (const row of rows) {
    const id = whole(row.currency_id);
    sums.set(id, (sums.get(id) ?? 0) + amountOf(amount(row)));
  }
  return currencies.map((currency) => ({ ...currency, amount: sums.get(whole(currency.id)) ?? 0 }));
}
