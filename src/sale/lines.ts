import { decimal, isSet, whole } from '../api/answers';
import type { Modifier, PriceList, Product, SaleLine, SelectedTax, Value } from '../api/pos';
import type { DocumentLine } from '../api/table';
import { cents, removeTaxesList } from '../core/money';
import { textOf } from '../core/shown';
import { modifiersPrice, optionsOf } from './modifiers';
import { getGrossPrice } from './totals';

/** What a new line takes from the cart it is added to. */
export interface Place {
  count: number;
  /** Symbol of the currency shown. */
  currency: string;
}

/** The number of a new line: one more than the largest, so that no deletion ever repeats one. */
export const nextCount = (lines: readonly SaleLine[]): number =>
  lines.reduce((largest, { count }) => Math.max(largest, whole(count) || 0), 0) + 1;

/** What a line holds of a price that has taxes in it. */
export const withoutTaxes = (price: Value, item: Pick<Product, 'apply_iva' | 'selected_taxes'>): Value =>
  isSet(item.apply_iva) ? removeTaxesList(price, item.selected_taxes) : price;

/** What a line has of its item. These keys open every line, in the order in which the back end keeps them. */
export const itemKeys = (item: Product | DocumentLine) => ({
  id: item.id,
  company_id: item.company_id,
  item_type: item.item_type,
  photo_url: item.photo_url,
  name: textOf(item.name),
  brand: item.brand,
  bar_code: item.bar_code,
  code: item.code,
  description: item.description,
  unit_type_id: item.unit_type_id,
  unit_type_name: item.unit_type_name,
  unit_type_abbreviation: item.unit_type_abbreviation,
  category_id: item.category_id,
  category: item.category,
  is_service: item.is_service,
  utility: item.utility,
  max_discount: item.max_discount,
  apply_iva: item.apply_iva,
  duration_time: item.duration_time,
  discount: item.discount,
  is_fragmented: item.is_fragmented,
  discount_fragment: item.discount_fragment,
  fragments_per_unit: item.fragments_per_unit,
  modifiers: optionsOf(item.modifiers),
  price_list: item.price_list ?? [],
  selected_taxes: item.selected_taxes,
  products: item.products ?? [],
});

/** One unit of a product, service or combo. */
export function catalogueLine(item: Product, { count, currency }: Place): SaleLine {
  const price = withoutTaxes(item.price, item);
  return {
    ...itemKeys(item),
    quantity: 1,
    price,
    real_price: item.price,
    frag: 0,
    price_fragment: item.price_fragment,
    total: price,
    discount_percent: 0,
    count,
    currency,
    modifiers_price: 0,
    observation: '',
    print_quantity: 0,
    cabys_code: item.cabys?.code ?? '',
  };
}

/** One unit without taxes; a fraction has a price of its own. */
export const unitPrice = (line: SaleLine): number => decimal(isSet(line.frag) ? line.price_fragment : line.price);

/** The same line for another quantity. */
export const withQuantity = (line: SaleLine, quantity: Value): SaleLine => ({
  ...line,
  quantity,
  total: unitPrice(line) * decimal(quantity),
});

/**
 * Whether one more unit on this line is what the tile says: another name or price may have been given to it, or have
 * held when it was sold.
 */
export function isAsListed(line: SaleLine, item: Product, list: PriceList | null): boolean {
  const { name, price, real_price, price_list, modifiers_price } = line;
  const pairs = [
    [price, withoutTaxes(item.price, item)],
    [real_price, item.price],
    [getGrossPrice({ price: real_price, price_list }, list), getGrossPrice(item, list)],
    [modifiers_price || 0, 0],
  ];
  const isNamed = textOf(name).trim() === textOf(item.name).trim();
  return isNamed && pairs.every(([held, listed]) => cents(decimal(held)) === cents(decimal(listed)));
}

/** Whole boxes of an item that is also sold in fractions. */
export const boxLine = (item: Product, place: Place, quantity: Value, observation: string): SaleLine => ({
  ...withQuantity(catalogueLine(item, place), quantity),
  observation,
});

/** Loose fractions of an item that is also sold by the box. */
export function fractionLine(item: Product, place: Place, quantity: Value, observation: string): SaleLine {
  const price = withoutTaxes(item.price_fragment, item);
  const line = { ...catalogueLine(item, place), price, real_price: item.price_fragment, price_fragment: price };
  return { ...withQuantity(line, quantity), name: `Frac. ${textOf(item.name)}`, frag: 1, observation };
}

/** A dish with the add-ons chosen for it. */
export function addOnLine(
  item: Product,
  place: Place,
  quantity: Value,
  modifiers: Modifier[],
  observation: string,
): SaleLine {
  const line = withQuantity(catalogueLine(item, place), quantity);
  return { ...line, modifiers, modifiers_price: modifiersPrice(modifiers), observation };
}

export interface QuickItemValues {
  name: string;
  quantity: Value;
  /** Base currency, without and with taxes. */
  price: Value;
  real_price: Value;
  apply_iva: 0 | 1;
  selected_taxes: SelectedTax[];
  observation: string;
  cabys_code: string;
}

/** Something that is not in the catalogue. */
export const quickLine = (item: QuickItemValues, company_id: number, { count, currency }: Place): SaleLine => ({
  id: 0,
  company_id,
  item_type: 1,
  photo_url: '',
  name: item.name,
  brand: '',
  bar_code: '',
  code: '',
  description: '',
  unit_type_id: 0,
  unit_type_name: '',
  unit_type_abbreviation: '',
  category_id: 0,
  category: 'Ninguna',
  is_service: 0,
  utility: 0,
  max_discount: 0,
  apply_iva: item.apply_iva,
  duration_time: '00:00:00',
  discount: 0,
  is_fragmented: 0,
  discount_fragment: 0,
  fragments_per_unit: 0,
  modifiers: [],
  price_list: [],
  selected_taxes: item.selected_taxes,
  products: [],
  quantity: item.quantity,
  price: item.price,
  real_price: item.real_price,
  frag: 0,
  price_fragment: 0,
  total: decimal(item.price) * decimal(item.quantity),
  discount_percent: 0,
  count,
  currency,
  modifiers_price: 0,
  observation: item.observation,
  print_quantity: 0,
  cabys_code: item.cabys_code,
});

/** What the detail dialog decides about a catalogue item. */
interface DetailValues {
  quantity: Value;
  /** With taxes, base currency. */
  real_price: Value;
  discount_percent: Value;
}

/** The back end expects these keys on a line that was made in the detail dialog. */
const DETAIL_KEYS = { product_external_id: 0, is_external: 0, is_imported_item: 0, imported_item_real_id: 0 };

export function detailLine(item: Product, place: Place, values: DetailValues): SaleLine {
  const { quantity, real_price, discount_percent } = values;
  const line = { ...catalogueLine(item, place), real_price, price: withoutTaxes(real_price, item), discount_percent };
  return { ...withQuantity(line, quantity), ...DETAIL_KEYS };
}

/** All that an item or a line holds in money, besides the prices of its add-ons and price lists. */
const AMOUNTS = ['price', 'real_price', 'price_fragment', 'total', 'discount', 'modifiers_price'] as const;

/** The same item or line in another currency, given how much of each currency is one of the base currency. */
export function exchanged<Item extends Product | SaleLine>(item: Item, from: number, to: number): Item {
  if (from === to) return item;
  const change = (amount: Value): Value => (Number.isNaN(decimal(amount)) ? amount : (decimal(amount) / from) * to);
  const held = item as Partial<SaleLine>;
  const amounts = AMOUNTS.flatMap((key) => {
    const amount = held[key];
    return amount === undefined ? [] : [[key, change(amount)]];
  });
  return {
    ...item,
    ...Object.fromEntries(amounts),
    modifiers: item.modifiers?.map((group) => ({
      ...group,
      options: group.options.map((option) => ({ ...option, price: change(option.price) })),
    })),
    price_list: item.price_list?.map((entry) => ({ ...entry, value: change(entry.value) })),
  };
}

/** A line that a document held in its own currency, where its total was rounded; one base unit is `rate` of that. */
export const inBaseCurrency = (line: SaleLine, rate: number): SaleLine =>
  rate === 1 ? line : withQuantity(exchanged(line, rate, 1), line.quantity);

/** Whether the kitchen has not received all units of a line. */
export const hasUnprinted = (line: SaleLine): boolean => decimal(line.print_quantity) < decimal(line.quantity);
