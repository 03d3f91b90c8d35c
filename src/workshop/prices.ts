import type { Value } from '../api/pos';

/** A workshop's taxes stand in a list of their own shape, and count only where `apply` is exactly the number 1. */
type Taxes = readonly { percent: Value }[];

type Price = Value | null | undefined;

const compounded = (
  price: Price,
  taxes: Taxes,
  apply: unknown,
  step: (sum: number, factor: number) => number,
): Value => {
  if (price === null || price === undefined) return 0;
  if (apply !== 1 || taxes.length === 0) return price;
  return taxes.reduce((sum, { percent }) => step(sum, Number(percent) / 100 + 1), Number(price));
};

/** The price with every tax, one upon the other; never rounded. */
export const addTaxesList = (price: Price, taxes: Taxes, apply: unknown): Value =>
  compounded(price, taxes, apply, (sum, factor) => sum * factor);

export const removeTaxesList = (price: Price, taxes: Taxes, apply: unknown): Value =>
  compounded(price, taxes, apply, (sum, factor) => sum / factor);

/** A number as the back end writes it, without the commas between thousands. What people type is read elsewhere. */
const numericValue = (value: unknown): string => String(value).replaceAll(',', '').replace(/\D\./g, '');

/** The same with two decimals; 0 for nothing. */
export function getFloat(value: unknown): Value {
  if (value === null || value === undefined || value === '') return 0;
  return Number.parseFloat(numericValue(value)).toFixed(2);
}
