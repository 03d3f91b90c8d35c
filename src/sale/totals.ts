import { decimal, isSet, whole } from '../api/answers';
import type { PriceList, SaleLine, Value } from '../api/pos';
import { AppConfig, COSTA_RICA, Edition } from '../core/config';
import { cents, getExoneration, getTaxesListPercent, getTotalPercents, removeTaxesList } from '../core/money';

/** What applies to a whole sale. Lines and terms are all that an amount depends on. */
export interface Terms {
  /** The chosen price list; it values the lines that belong to it. */
  price_list: PriceList | null;
  /** Percent of the general discount, which takes the place of the lines' own; null when there is none. */
  general_discount: number | null;
  /** Percent of the service charge; null when it is switched off. */
  service_charge: Value | null;
  /** An exempt customer pays no taxes, so there is nothing to exonerate either. */
  exempt: boolean;
  exoneration_percent: Value;
  country_id: number;
}

/** In base currency, unrounded. */
export interface Totals {
  subtotal: number;
  discount: number;
  service_tax: number;
  taxes: number;
  exoneration_total: number;
  total: number;
}

type Priced = Pick<SaleLine, 'price' | 'price_list' | 'apply_iva' | 'selected_taxes'> & Partial<SaleLine>;

const entryOf = (item: Pick<SaleLine, 'price_list'>, list: PriceList) =>
  item.price_list?.findLast(({ id }) => whole(id) === whole(list.id));

export const hasPriceList = (item: Pick<SaleLine, 'price_list'>, list: PriceList | null): boolean =>
  list !== null && entryOf(item, list) !== undefined;

/** The amount that a price list makes of a price; a fixed value, which includes the taxes, comes back as `value`. */
function underList(price: number, list: PriceList): number {
  const change = price * (decimal(list.percent) / 100);
  return isSet(list.remove_percent) ? price - change : price + change;
}

/** Unit price without taxes. Price lists never touch fractions, nor items without an entry. */
export function getPrice(line: Priced, list: PriceList | null): number {
  if (isSet(line.frag)) return decimal(line.price_fragment);
  const entry = list && entryOf(line, list);
  if (!entry) return decimal(line.price);
  if (!isSet(list.apply_value)) return underList(decimal(line.price), list);
  return decimal(isSet(line.apply_iva) ? removeTaxesList(entry.value, line.selected_taxes) : entry.value);
}

/** The same for a price with taxes, as the catalogue shows it. */
export function getGrossPrice(item: Pick<SaleLine, 'price_list'> & { price: Value }, list: PriceList | null): number {
  const entry = list && entryOf(item, list);
  if (!entry) return decimal(item.price);
  return isSet(list.apply_value) ? decimal(entry.value) : underList(decimal(item.price), list);
}

/** What a line costs before its discount and its taxes. */
export const lineAmount = (line: SaleLine, list: PriceList | null): number =>
  decimal(line.quantity) * (getPrice(line, list) + decimal(line.modifiers_price));

/** From the smallest on: the same lines give the same cents in whatever order they were added. */
const sum = (amounts: number[]): number => amounts.sort((a, b) => a - b).reduce((total, amount) => total + amount, 0);

/** What the parts come to. Only restaurants charge for service. */
export function grandTotal({
  subtotal,
  discount,
  service_tax,
  taxes,
  exoneration_total,
}: Omit<Totals, 'total'>): number {
  const charged =
    AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT ? subtotal - discount + service_tax : subtotal - discount;
  return charged + taxes - exoneration_total;
}

/**
 * The amounts as they are shown, paid, sent and printed, in a currency of which one unit of the lines is `rate`. The
 * total is the exact one, rounded once. Its parts, each rounded too, can miss it by a cent: the discount makes up for
 * it, so that they add up; without one the exoneration or the service charge, and the taxes as the last.
 */
export function inCents(exact: Totals, rate: number, total = cents(exact.total * rate)): Totals {
  const rounded: Totals = {
    subtotal: cents(exact.subtotal * rate),
    discount: cents(exact.discount * rate),
    service_tax: cents(exact.service_tax * rate),
    taxes: cents(exact.taxes * rate),
    exoneration_total: cents(exact.exoneration_total * rate),
    total,
  };
  const odd = cents(rounded.total - grandTotal(rounded));
  if (odd === 0) return rounded;
  const carriers: [part: keyof Totals, change: number][] = [
    ['discount', -odd],
    ['exoneration_total', -odd],
    ['service_tax', AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT ? odd : 0],
    ['taxes', odd],
  ];
  const carried = carriers
    .filter(([part, change]) => change !== 0 && exact[part] > 0)
    .map(([part, change]) => ({ ...rounded, [part]: cents(rounded[part] + change) }));
  return carried.find(isPossible) ?? { ...rounded, subtotal: cents(rounded.subtotal + odd) };
}

/** Nothing is negative, and no more is taken off than there is: the tax authority refuses such a document. */
const isPossible = ({ subtotal, discount, service_tax, taxes, exoneration_total }: Totals): boolean =>
  discount >= 0 && service_tax >= 0 && exoneration_total >= 0 && discount <= subtotal && exoneration_total <= taxes;

/** The same for a part of a bill: it and the rest, which is charged later, make the whole to the cent. */
export const partInCents = (part: Totals, rest: Totals, rate: number): Totals =>
  inCents(part, rate, cents(cents((part.total + rest.total) * rate) - cents(rest.total * rate)));

const percentOf = (value: Value): number => decimal(value) || 0;

/** What one line brings to the sums of a sale. */
export interface Share {
  amount: number;
  discount: number;
  charge: number;
  taxes: number;
  exempt: number;
}

export function shareOf(line: SaleLine, terms: Terms): Share {
  const unit = getPrice(line, terms.price_list) + decimal(line.modifiers_price);
  const quantity = decimal(line.quantity);
  const reduction = unit * ((terms.general_discount ?? percentOf(line.discount_percent)) / 100);
  const base = quantity * (unit - reduction);
  const taxed = !terms.exempt && isSet(line.apply_iva);
  return {
    amount: quantity * unit,
    discount: quantity * reduction,
    charge: quantity * (percentOf(terms.service_charge ?? 0) / 100) * (unit - reduction),
    taxes: taxed ? getTaxesListPercent(base, line.selected_taxes) : 0,
    exempt: taxed ? getExoneration(base, line.selected_taxes, percentOf(terms.exoneration_percent)) : 0,
  };
}

export function sumOf(shares: readonly Share[], terms: Terms): Totals {
  const total = (part: keyof Share) => sum(shares.map((share) => share[part]));
  const subtotal = total('amount');
  const discount = terms.general_discount === null ? total('discount') : subtotal * (terms.general_discount / 100);
  const taxes = total('taxes');
  // Elsewhere the exoneration is a part of all the taxes together.
  const exoneration_total =
    terms.country_id === COSTA_RICA ? total('exempt') : getTotalPercents(taxes, percentOf(terms.exoneration_percent));
  const parts = { subtotal, discount, service_tax: total('charge'), taxes, exoneration_total };
  return { ...parts, total: grandTotal(parts) };
}

/** All amounts of a sale. The cart, a part of a split bill, orders and the checkout are valued here alone. */
export const totalsOf = (lines: readonly SaleLine[] | null | undefined, terms: Terms): Totals =>
  sumOf(
    (lines ?? []).map((line) => shareOf(line, terms)),
    terms,
  );
