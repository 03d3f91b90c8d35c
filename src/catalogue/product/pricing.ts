import { decimal, isSet } from '../../api/answers';
import type { Flag, SelectedTax, Value } from '../../api/pos';
import { currencyFormat, getQuantity, removeIva } from '../../core/money';
import { misread, numericValue } from '../../core/typed';

/**
 * Prices that follow each other as they are typed:
 * sale price = cost + utility - discount, then each tax in order on what has come together so far.
 * All are texts, as their fields show them; an empty one is not set. Each function answers what changes.
 */
export interface Prices {
  /** Of one unit, or of one box where fractions are sold too. */
  product_cost: string;
  /** With the taxes that apply, like the price of a fraction. */
  product_sale_price: string;
  product_utility: string;
  product_discount: string;
  apply_iva: boolean;
  selected_taxes: SelectedTax[];
  fragmented: boolean;
  /** Fractions in a box. */
  box_fractions_per_unit: string;
  fractions_sale_price_per_fraction: string;
  fractions_utility: string;
  fractions_provider_discount: string;
  /** Loose fractions in stock. */
  fractions_quantity: string;
}

export type PriceChange = Partial<Prices>;

/** No tax, and no fractions. */
export const NO_PRICES: Prices = {
  product_cost: '',
  product_sale_price: '',
  product_utility: '',
  product_discount: '',
  apply_iva: false,
  selected_taxes: [],
  fragmented: false,
  box_fractions_per_unit: '',
  fractions_sale_price_per_fraction: '',
  fractions_utility: '',
  fractions_provider_discount: '',
  fractions_quantity: '',
};

/** An empty field is 0. What can't be read is no number, and makes none of what depends on it. */
const read = (text: string): number => (text === '' ? 0 : decimal(text));

/** A percent may begin with its minus. */
const readPercent = (text: string): number => (text === '-' ? 0 : read(text));

/** As a field shows a result: nothing, a whole number, or two decimals. */
export const fieldText = (value: unknown): string => {
  const amount = decimal(value);
  return amount === 0 || !Number.isFinite(amount) ? '' : String(getQuantity(amount));
};

/** The same where a 0 says something. */
const resultText = (amount: number): string => (Number.isFinite(amount) ? String(getQuantity(amount)) : '');

/** What was typed without its useless zeros; a text that is no number stays, for the form to mark. */
const numberText = (amount: number, typed: string): string => (Number.isFinite(amount) ? String(amount) : typed);
const percentText = (amount: number, typed: string): string => (amount === 0 ? '' : numberText(amount, typed));

/** "1,500" would count as 1.5. 1234.567 has no thousands that are separated. */
const isSeparated = (typed: string): boolean => !!misread(typed) && decimal(typed) < 1000;

/** What is made from a price. One with its thousands separated stays as it was typed, for the form to tell of it. */
const kept = (typed: string, made: string): string => (isSeparated(typed) ? typed : made);

/** The same after other taxes: a 0 stays, since an empty field would have to be filled. */
const retaxed = (typed: string, amount: number): string =>
  kept(typed, typed === '' ? fieldText(amount) : resultText(amount));

const getIva = (amount: number, percent: Value): number => (amount * decimal(percent)) / 100;

const getSelectedIva = (amount: number, taxes: readonly SelectedTax[]): number =>
  taxes.reduce((running, { tax_rate }) => running + getIva(running, tax_rate.percent), amount);

const removeSelectedIva = (amount: number, taxes: readonly SelectedTax[]): number =>
  taxes.reduce((running, { tax_rate }) => removeIva(running, tax_rate.percent), amount);

/** The taxes that the prices hold now. */
const held = ({ apply_iva, selected_taxes }: Prices): readonly SelectedTax[] => (apply_iva ? selected_taxes : []);

/** Cost, utility and discount give a price without taxes. */
function chain(cost: number, utility: number, discount: number): number {
  const price = cost + (cost * utility) / 100;
  return price - (price * discount) / 100;
}

/** The utility behind a price without taxes. */
const utilityOf = (price: number, cost: number, discount: number): number =>
  ((price / (1 - discount / 100) - cost) / cost) * 100;

/** The numbers behind the texts. */
const numbers = (prices: Prices) => {
  const cost = read(prices.product_cost);
  const count = prices.box_fractions_per_unit === '' ? 1 : decimal(prices.box_fractions_per_unit);
  return {
    cost,
    price: read(prices.product_sale_price),
    utility: read(prices.product_utility),
    discount: read(prices.product_discount),
    count,
    fractionCost: cost / count,
    fractionPrice: read(prices.fractions_sale_price_per_fraction),
    fractionUtility: read(prices.fractions_utility),
    fractionDiscount: read(prices.fractions_provider_discount),
  };
};

export function setProductCost(prices: Prices, typed: string): PriceChange {
  const product_cost = numericValue(typed);
  const { cost, utility, discount, count, fractionUtility, fractionDiscount } = numbers({ ...prices, product_cost });
  const taxes = held(prices);
  const price = cost > 0 ? getSelectedIva(chain(cost, utility, discount), taxes) : 0;
  const fractionPrice =
    prices.fragmented && cost > 0 ? getSelectedIva(chain(cost, fractionUtility, fractionDiscount) / count, taxes) : 0;
  return {
    product_cost,
    product_sale_price: kept(prices.product_sale_price, fieldText(price)),
    fractions_sale_price_per_fraction: fieldText(fractionPrice),
    ...(fractionUtility === 0 && { fractions_utility: '' }),
  };
}

export function setProductPrice(prices: Prices, typed: string): PriceChange {
  const product_sale_price = numericValue(typed);
  const { cost, price, discount } = numbers({ ...prices, product_sale_price });
  const product_utility =
    cost > 0 ? fieldText(utilityOf(removeSelectedIva(price, held(prices)), cost, discount)) : '100';
  return { product_sale_price, product_utility };
}

/** With a cost the price follows; without one it keeps its value. */
const follow = (prices: Prices, utility: number, discount: number): string => {
  const { cost, price } = numbers(prices);
  return cost > 0
    ? fieldText(getSelectedIva(chain(cost, utility, discount), held(prices)))
    : kept(prices.product_sale_price, fieldText(price));
};

export function setProductUtility(prices: Prices, typed: string): PriceChange {
  const text = numericValue(typed);
  const utility = readPercent(text);
  return {
    product_sale_price: follow(prices, utility, read(prices.product_discount)),
    product_utility: percentText(utility, text),
  };
}

export function setProductDiscount(prices: Prices, typed: string): PriceChange {
  const text = numericValue(typed);
  const discount = read(text);
  return {
    product_sale_price: kept(prices.product_sale_price, follow(prices, read(prices.product_utility), discount)),
    product_discount: percentText(discount, text),
  };
}

/** Of the price of a box. One that could be misread has none: "Aplicar" asks for it. */
const shareOf = ({ product_sale_price: box }: Prices, count: number): string =>
  isSeparated(box) ? '' : resultText(read(box) / count);

/** The switch of the fractions, which start afresh each time. Nothing without a sale price. */
export function applyFragment(prices: Prices, fragmented: boolean): PriceChange | undefined {
  const { price, count } = numbers(prices);
  if (!price) return undefined;
  return {
    fragmented,
    box_fractions_per_unit: fragmented ? percentText(count, prices.box_fractions_per_unit) : '',
    fractions_sale_price_per_fraction: fragmented ? shareOf(prices, count) : '',
    fractions_utility: '',
    fractions_provider_discount: '',
    fractions_quantity: '',
  };
}

export function setFracctionPerUnit(prices: Prices, typed: string): PriceChange {
  const text = numericValue(typed);
  if (text === '') return { box_fractions_per_unit: '', fractions_sale_price_per_fraction: '' };
  const count = decimal(text);
  return {
    box_fractions_per_unit: numberText(count, text),
    fractions_sale_price_per_fraction: shareOf(prices, count),
  };
}

export function setFragmentPrice(prices: Prices, typed: string): PriceChange {
  const text = numericValue(typed);
  if (text === '') return { fractions_sale_price_per_fraction: '', fractions_utility: '' };
  const price = decimal(text);
  const { fractionCost, fractionDiscount } = numbers(prices);
  return {
    fractions_sale_price_per_fraction: kept(text, numberText(price, text)),
    fractions_utility:
      fractionCost > 0
        ? resultText(utilityOf(removeSelectedIva(price, held(prices)), fractionCost, fractionDiscount))
        : '100',
  };
}

const followFraction = (prices: Prices, utility: number, discount: number): string => {
  const { fractionCost, fractionPrice } = numbers(prices);
  return fractionCost > 0
    ? fieldText(getSelectedIva(chain(fractionCost, utility, discount), held(prices)))
    : kept(prices.fractions_sale_price_per_fraction, fieldText(fractionPrice));
};

export function setFragmentUtility(prices: Prices, typed: string): PriceChange {
  const text = numericValue(typed);
  const utility = readPercent(text);
  return {
    fractions_sale_price_per_fraction: followFraction(prices, utility, read(prices.fractions_provider_discount)),
    fractions_utility: percentText(utility, text),
  };
}

export function setFragmentDiscount(prices: Prices, typed: string): PriceChange {
  const text = numericValue(typed);
  const discount = read(text);
  return {
    fractions_sale_price_per_fraction: kept(
      prices.fractions_sale_price_per_fraction,
      followFraction(prices, read(prices.fractions_utility), discount),
    ),
    fractions_provider_discount: percentText(discount, text),
  };
}

/** Whether two amounts are one as fields show them: "60.00" stands for 60.004 as well as for 60. */
const looksLike = (one: number, other: number): boolean => read(fieldText(one)) === read(fieldText(other));

/**
 * The price before its taxes. The utility of a price that was typed is shown rounded and would make another price, so
 * the typed one counts.
 */
function netPrice(prices: Prices): number {
  const { cost, price, utility, discount } = numbers(prices);
  const net = removeSelectedIva(price, held(prices));
  if (!(cost > 0)) return net;
  const made = chain(cost, utility, discount);
  const isTyped =
    !looksLike(getSelectedIva(made, held(prices)), price) && looksLike(utilityOf(net, cost, discount), utility);
  return isTyped ? net : made;
}

/**
 * Gives every price other taxes: it loses those that it holds now, and takes the new ones, each once and in order.
 * Switched off, it keeps none.
 */
export function applyIva(prices: Prices, apply_iva: boolean, taxes: readonly SelectedTax[]): PriceChange {
  const { cost, utility, fractionPrice, fractionCost, fractionDiscount } = numbers(prices);
  const after = apply_iva ? taxes : [];
  const change: PriceChange = {
    apply_iva,
    selected_taxes: [...after],
    product_cost: retaxed(prices.product_cost, cost),
    product_sale_price: retaxed(prices.product_sale_price, getSelectedIva(netPrice(prices), after)),
    product_utility: fieldText(utility),
  };
  if (!prices.fragmented) return { ...change, fractions_sale_price_per_fraction: '', fractions_utility: '' };
  const fractionNet = removeSelectedIva(fractionPrice, held(prices));
  return {
    ...change,
    fractions_sale_price_per_fraction: retaxed(
      prices.fractions_sale_price_per_fraction,
      getSelectedIva(fractionNet, after),
    ),
    ...(fractionCost > 0 && {
      fractions_utility: fieldText(utilityOf(fractionNet, fractionCost, fractionDiscount)),
    }),
  };
}

/** What a percent list makes of the sale price. */
export function getPriceListValue(prices: Prices, list: { percent: Value; remove_percent: Flag }): string {
  const taxes = held(prices);
  const price = removeSelectedIva(read(prices.product_sale_price), taxes);
  const change = getIva(price, list.percent);
  return currencyFormat(getSelectedIva(isSet(list.remove_percent) ? price - change : price + change, taxes) || 0);
}
