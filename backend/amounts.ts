import { decimal, isSet } from '../src/api/answers';
import type { SaleLine, Value } from '../src/api/pos';
import type { SaleRequest } from '../src/api/registerSale';
import { getExoneration, getTaxesListPercent } from '../src/core/money';

export interface Terms {
  /** Takes the place of the lines' own discounts. */
  general_discount?: Value | null;
  service_percent?: Value;
  exempt?: boolean;
  exoneration_percent?: Value;
}

export interface Amounts {
  subtotal: number;
  discount: number;
  service: number;
  tax: number;
  exoneration: number;
}

/** What a registered sale, or one that is to be, says of its amounts. */
export const termsOf = (sale: SaleRequest, exempt: boolean): Terms => ({
  general_discount: isSet(sale.is_general_discount) ? sale.discount_percent : null,
  service_percent: isSet(sale.apply_service_tax) ? sale.percent_service_tax : 0,
  exoneration_percent: sale.apply_exoneration === true || isSet(sale.apply_exoneration) ? sale.exoneration_percent : 0,
  exempt,
});

/** One unit without taxes and without its add-ons. */
export const itemPrice = (line: SaleLine): number => decimal(isSet(line.frag) ? line.price_fragment : line.price);

/** The same with its add-ons. */
export const unitPrice = (line: SaleLine): number => itemPrice(line) + decimal(line.modifiers_price);

/** What the lines of a sale come to, in their own currency. */
export function amountsOf(lines: readonly SaleLine[], terms: Terms = {}): Amounts {
  const amounts = { subtotal: 0, discount: 0, service: 0, tax: 0, exoneration: 0 };
  for (const line of lines) {
    const amount = decimal(line.quantity) * unitPrice(line);
    const discount = amount * (decimal(terms.general_discount ?? line.discount_percent) / 100);
    const net = amount - discount;
    amounts.subtotal += amount;
    amounts.discount += discount;
    amounts.service += net * (decimal(terms.service_percent ?? 0) / 100);
    if (!isSet(line.apply_iva) || terms.exempt) continue;
    amounts.tax += getTaxesListPercent(net, line.selected_taxes);
    amounts.exoneration += getExoneration(net, line.selected_taxes, terms.exoneration_percent ?? 0);
  }
  return amounts;
}

/** The service charge is part of the bill in restaurants only. */
export const totalOf = (edition: number, { subtotal, discount, service, tax, exoneration }: Amounts): number =>
  subtotal - discount + (edition === 7 ? service : 0) + tax - exoneration;
