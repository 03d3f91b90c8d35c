import { decimal } from '../api/answers';
import { cents, currencyFormat } from '../core/money';

/** What is missing on a record counts as nothing. */
export const numberOf = (value: unknown): number => decimal(value) || 0;

/** Rounded like the totals of a sale, whose lines have to come to them. */
export const money = (value: unknown): string => currencyFormat(cents(numberOf(value)));

/** Whether so many lines make the total; each may have lost half a cent on its way here, and a total carry an odd one. */
export const addsUp = (sum: number, total: unknown, lines: number): boolean =>
  Math.abs(sum - numberOf(total)) < 0.01 * Math.max(1, lines) + 0.02;
