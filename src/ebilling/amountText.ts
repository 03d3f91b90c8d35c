import { decimal } from '../api/answers';
import { currencyFormat } from '../core/money';

/** A missing amount is none. */
export const amountText = (value: unknown): string => currencyFormat(decimal(value) || 0);
