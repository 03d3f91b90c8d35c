import { decimal, whole } from '../api/answers';
import type { SelectedTax } from '../api/pos';

/**
 * Every amount of the app is worked out here. The order of the operations is part of the contract:
 * another order, or rounding in between, gives other cents than the back end has.
 */

export type Amount = number | string;

/** A tax without its rate makes every sum no number, which is told where something is to be sold. */
const percentOf = ({ tax_rate }: SelectedTax): Amount => tax_rate?.percent ?? Number.NaN;

export const getTotalPercents = (amount: Amount, percent: Amount): number => decimal(amount) * (decimal(percent) / 100);

export const removeIva = (amount: Amount, percent: Amount): number => decimal(amount) / (decimal(percent) / 100 + 1);

/** The price with every tax added; each tax applies to the price with the earlier ones already in it. */
export function getSelectedIvaPrice(price: Amount, taxes: readonly SelectedTax[]): Amount {
  if (taxes.length === 0) return price;
  return taxes.reduce((running, tax) => running + getTotalPercents(running, percentOf(tax)), decimal(price));
}

/** The price without its taxes. An empty list gives the price back unread. */
export function removeTaxesList(price: Amount, taxes: readonly SelectedTax[]): Amount {
  if (taxes.length === 0) return price;
  return taxes.reduce((running, tax) => removeIva(running, percentOf(tax)), decimal(price));
}

export function getTaxesListPercent(price: Amount, taxes: readonly SelectedTax[]): number {
  let total = 0;
  let running = decimal(price);
  for (const tax of taxes) {
    const amount = getTotalPercents(running, percentOf(tax));
    total += amount;
    running += amount;
  }
  return total;
}

/** Each tax is exempt up to the exoneration percent, on the same compounded base as the tax itself. */
export function getExoneration(price: Amount, taxes: readonly SelectedTax[], exonerationPercent: Amount): number {
  let exempt = 0;
  let running = decimal(price);
  const limit = decimal(exonerationPercent);
  for (const tax of taxes) {
    const percent = decimal(percentOf(tax));
    exempt += getTotalPercents(running, Math.min(limit, percent));
    running += getTotalPercents(running, percent);
  }
  return exempt;
}

const grouped = (text: string): string => text.replace(/\B(?=(\d{3})+\.)/g, ',');

/** Two decimals and a comma between groups of three digits; for display only, never read back. */
export function currencyFormat(value: unknown): string {
  const text = decimal(value).toFixed(2);
  return text.includes('e') ? text : grouped(text);
}

/** The price of one: it has more decimals only where so many would miss their line by a colón or more. */
export function priceFormat(price: unknown, quantity: unknown): string {
  const amount = decimal(price) || 0;
  const rounded = cents(amount);
  return Math.abs(rounded - amount) * decimal(quantity) >= 1
    ? grouped(amount.toFixed(5).replace(/(\.\d\d+?)0+$/, '$1'))
    : currencyFormat(rounded);
}

/** 0, a whole number, or a text with two decimals. */
export function getQuantity(value: unknown): Amount {
  const amount = decimal(value);
  if (amount === 0) return 0;
  const units = whole(value);
  return amount / units === 1 ? units : amount.toFixed(2);
}

/** To the cent; half a cent counts as one, also where the binary number fell a trifle short of it. Never -0. */
export const cents = (amount: number): number =>
  (Math.sign(amount) * Math.round(Number((Math.abs(amount) * 100).toPrecision(14)))) / 100 + 0;

/** Without what binary numbers add or lack: 1.2 less 0.4 is 0.8. */
export const exact = (amount: number): number => Number(amount.toFixed(6));

/** The currency that every company has, and in which all rates are given: its own is 1. */
export const isBase = ({ id }: { id: unknown }): boolean => whole(id) === 29;
