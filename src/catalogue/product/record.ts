/*
 * Turns a stored product into the values of its form, and those values back into the body that is
 * sent to save it. One table of amounts pairs the names of the form with those of the record, and
 * reading, sending and merging all run over it. Ids are looked up in the lists of the company on
 * the way in, and for categories on the way out too, so one that is gone does not travel on. To
 * tell whether a stored row is a product that was just sent, both are brought into the same
 * reduced body and compared. The checks at the end answer marks by field.
 */
import { decimal, isSet, whole } from '../../api/answers';
import type { ModifierRow } from '../../api/modifier';
import type { CabysItem, Category, SubCategory, Tax, TaxRate, Value } from '../../api/pos';
import type { PriceListRow } from '../../api/priceList';
import type {
  ProductForm,
  ProductFormLists,
  ProductModifier,
  ProductPhoto,
  ProductPriceList,
  ProductRow,
  UnitType,
} from '../../api/product';
import { AppConfig } from '../../core/config';
import type { Marks } from '../../core/Form';
import { asSent, isAlike, type Joining } from '../../core/merged';
import { positionOf } from '../../core/positions';
import { amountMark, moneyMark, numericValue, sameAmount } from '../../core/typed';
import { isMain, storedPhotos } from './photos';
import { fieldText, NO_PRICES, type Prices } from './pricing';

/**
 * Everything that the form holds. Choices are positions in their lists, null when nothing is chosen; of categories, which
 * come and go while the form is open, it has the ids.
 */
export interface ProductValues extends Prices {
  company_index: number | null;
  product_name: string;
  /**
   * A place in Lists.unit_type, which renewedLists leaves alone for that reason.
   */
  unit_type_index: number | null;
  category_id: number | null;
  sub_category_id: number | null;
  /**
   * Amounts are kept as the texts of their fields; bodyOf makes an empty one 0 when it is sent.
   */
  stock_min: string;
  product_quantity: string;
  /**
   * Has an entry for each list of the company, chosen or not; is_selected tells them apart.
   */
  price_list: ProductPriceList[];
  modifiers: ProductModifier[];
  photos: ProductPhoto[];
  /**
   * These three are places in the lists of AppConfig and not the numbers themselves; bodyOf looks
   * up the ids behind them.
   */
  day_index: number | null;
  hour_index: number | null;
  minute_index: number | null;
  product_brand: string;
  bar_code: string;
  product_code: string;
  max_discount: string;
  product_description: string;
  /**
   * The whole item, though bodyOf sends no more of it than its code.
   */
  cabys: CabysItem | null;
}

/**
 * The unit starts at the first in the list, the same that valuesOf falls back to. Spreading this
 * object copies the references to its arrays, so a list has to be replaced and not pushed to, or
 * the next empty form would start with what was added.
 */
export const NO_VALUES: ProductValues = {
  ...NO_PRICES,
  company_index: null,
  product_name: '',
  unit_type_index: 0,
  category_id: null,
  sub_category_id: null,
  stock_min: '',
  product_quantity: '',
  price_list: [],
  modifiers: [],
  photos: [],
  day_index: null,
  hour_index: null,
  minute_index: null,
  product_brand: '',
  bar_code: '',
  product_code: '',
  max_discount: '',
  product_description: '',
  cabys: null,
};

/** What the company offers. */
export interface Lists {
  unit_type: UnitType[];
  /** Symbol before the amounts. */
  currency: string;
  categories: Category[];
  taxes: Tax[];
  taxes_rate: TaxRate[];
  price_list: PriceListRow[];
  modifiers: ModifierRow[];
}

/**
 * A group that was not sent becomes an empty list, so the code that searches or maps it needs no
 * check of its own. Units and currency are not among what it answers.
 */
export const companyLists = ({ categories, taxes, price_list, modifiers }: ProductFormLists) => ({
  categories: categories ?? [],
  taxes: taxes?.tax_list ?? [],
  taxes_rate: taxes?.tax_rate_list ?? [],
  price_list: price_list ?? [],
  modifiers: modifiers ?? [],
});

/**
 * Empty for a category that is not in the list, which also clears any subcategory looked up in it.
 * The ids go through whole because the comparison is strict.
 */
export const subCategories = ({ categories }: Lists, category_id: number | null): SubCategory[] =>
  categories.find(({ id }) => whole(id) === category_id)?.sub_categories ?? [];

/** The amounts of the form, and the names under which a record has them. */
const AMOUNTS = {
  stock_min: 'stock_min',
  product_quantity: 'quantity',
  product_cost: 'cost',
  product_sale_price: 'price',
  product_utility: 'utility',
  product_discount: 'discount',
  box_fractions_per_unit: 'fragments_per_unit',
  fractions_sale_price_per_fraction: 'price_fragment',
  fractions_utility: 'utility_fragment',
  fractions_provider_discount: 'discount_fragment',
  fractions_quantity: 'current_fragment_quantity',
  max_discount: 'max_discount',
} as const;

type Amount = keyof typeof AMOUNTS;

/**
 * Object.entries types its keys as plain strings, so the cast brings the names back. A pair added
 * to AMOUNTS is read, sent and merged by way of this list.
 */
const amounts = Object.entries(AMOUNTS) as [Amount, (typeof AMOUNTS)[Amount]][];

/** Stored amounts with more than two decimals: a field shows less of them, but must not change them. */
export type Exact = Partial<Record<keyof ProductValues, Value>>;

/**
 * Holds a stored amount as long as its field still shows what the record would show: 12.3456
 * appears as "12.35", and bodyOf then sends 12.3456. Once "12.40" is typed the texts differ and
 * there is no entry. Since bodyOf prefers an entry here to the text, these must be worked out for
 * the values that are sent. Zeros are left out, as they lose nothing when shown.
 */
export const exactOf = (record: ProductRow, values: ProductValues): Exact =>
  Object.fromEntries(
    amounts
      .filter(([name, key]) => decimal(record[key]) && values[name] === amountText(record, name))
      .map(([name, key]) => [name, record[key]]),
  );

/** Entries for all price lists of the company, chosen where the record has them. */
export const priceListEntries = (lists: readonly PriceListRow[], record?: ProductRow): ProductPriceList[] =>
  lists.map(({ id, name, apply_value, apply_percent, percent, remove_percent }) => {
    // The walk is over the lists of the company, so one that the record names but the company no
    // longer has falls away.
    const chosen = record?.price_list?.find((entry) => whole(entry.id) === whole(id));
    return {
      id,
      name,
      apply_value,
      apply_percent,
      percent,
      remove_percent,
      is_selected: chosen ? 1 : 0,
      value: chosen ? sameAmount(chosen.value) : 0,
    };
  });

/**
 * Keeps the whole modifier beside its check, so that the form can show those that are not chosen
 * as well.
 */
export const modifierEntries = (modifiers: readonly ModifierRow[], record?: ProductRow): ProductModifier[] =>
  modifiers.map((modifier) => ({
    modifier,
    check: record?.modifiers?.some(({ id }) => whole(id) === whole(modifier.id)) ? 1 : 0,
  }));

/** Hours and minutes, as days, hours and minutes in their lists. */
function duration(text: string | null): Pick<ProductValues, 'day_index' | 'hour_index' | 'minute_index'> {
  // "26:30" gives 26 and 30, which become 1 day, 2 hours and 30 minutes. Numbers after the second
  // are ignored. A text without digits, or null, leaves NaN and not 0, so that a missing duration
  // is not taken for one of zero.
  const [hours = Number.NaN, minutes = Number.NaN] = (text ?? '').match(/\d+/g)?.map(Number) ?? [];
  return {
    day_index: positionOf(AppConfig.days, Math.floor(hours / 24)),
    hour_index: positionOf(AppConfig.hours, hours % 24),
    minute_index: positionOf(AppConfig.minutes, minutes),
  };
}

/** A price only makes sense with what it was reckoned from; so does a place within a category. */
export const JOINING: Joining = {
  together: [
    ['product_cost', 'product_utility', 'product_discount', 'product_sale_price', 'apply_iva', 'selected_taxes'],
    [
      'fragmented',
      'box_fractions_per_unit',
      'fractions_sale_price_per_fraction',
      'fractions_utility',
      'fractions_provider_discount',
    ],
    ['category_id', 'sub_category_id'],
    ['day_index', 'hour_index', 'minute_index'],
  ],
  keys: { modifiers: 'modifier.id', photos: 'name', selected_taxes: 'tax.id' },
  amounts: amounts.map(([name]) => name),
};

/** What the company offers now. Units and taxes stay: the form knows them by their places. */
export function renewedLists(lists: Lists, now: ProductFormLists): Lists {
  // Categories can be exchanged because the form holds them by id; one that has gone is sent as 0
  // by bodyOf.
  const { categories, price_list, modifiers } = companyLists(now);
  return { ...lists, categories, price_list, modifiers };
}

/** A new product's must be typed; of one that is there, a 0 is an amount like any other. */
const REQUIRED: readonly Amount[] = ['stock_min', 'product_quantity', 'product_cost', 'product_sale_price'];

const amountText = (record: ProductRow, name: Amount): string => {
  const value = record[AMOUNTS[name]];
  // fieldText shows a 0 as an empty field, and an empty field among the required ones would have
  // to be filled again. A stored stock of 0 therefore shows "0", while a max_discount of 0 stays
  // empty.
  return record.id && REQUIRED.includes(name) && decimal(value) === 0 ? '0' : fieldText(value);
};

/** An id that the list has. */
const listedId = (list: readonly { id: number }[], id: Value | null): number | null =>
  positionOf(list, id) === null ? null : whole(id);

/**
 * Leaves company_index to the caller, as the record is not asked for it. With sent, which isSame
 * passes, the amounts are set against the texts that were sent, by way of asSent.
 */
export function valuesOf(
  record: ProductRow,
  lists: Lists,
  sent: Partial<ProductValues> = {},
): Omit<ProductValues, 'company_index'> {
  // Comes first because the subcategory is looked up within it: if the category is no longer
  // listed, the list of subcategories is empty and both end as null.
  const category_id = listedId(lists.categories, record.category_id);
  const apply_iva = isSet(record.apply_iva);
  const texts = amounts.map(([name]) => [name, asSent(amountText(record, name), sent[name], fieldText)]);
  return {
    ...(Object.fromEntries(texts) as Record<Amount, string>),
    apply_iva,
    // A list of its own: what is changed here may never be saved.
    selected_taxes: apply_iva ? [...(record.selected_taxes ?? [])] : [],
    fragmented: isSet(record.is_fragmented),
    product_name: record.name ?? '',
    unit_type_index: positionOf(lists.unit_type, record.unit_type_id) ?? 0,
    category_id,
    sub_category_id: listedId(subCategories(lists, category_id), record.sub_category_id),
    price_list: priceListEntries(lists.price_list, record),
    modifiers: modifierEntries(lists.modifiers, record),
    photos: storedPhotos(record.photos),
    ...duration(record.duration_time),
    product_brand: record.brand ?? '',
    bar_code: record.bar_code ?? '',
    product_code: record.code ?? '',
    product_description: record.description ?? '',
    cabys: record.cabys ?? null,
  };
}

/**
 * Tests for null and not for a falsy position, since 0 is the first place in a list. Nothing
 * chosen, or a place beyond the end, gives 0.
 */
const idAt = (list: readonly { id: number }[], position: number | null): number =>
  (position === null ? undefined : list[position]?.id) ?? 0;

interface Saved {
  service: 0 | 1;
  product_id: number;
  company_id: number;
}

export function bodyOf(values: ProductValues, lists: Lists, exact: Exact, { service, ...ids }: Saved): ProductForm {
  // The stored amount goes first, then the text with its decimal mark made uniform. An empty text
  // becomes 0, while a typed "0" is sent as it is.
  const sent = (name: Amount): Value => exact[name] ?? (numericValue(values[name]) || 0);
  // The amounts go out under the names of the form, such as product_cost, and not under those of
  // the record, such as cost.
  return {
    ...(Object.fromEntries(amounts.map(([name]) => [name, sent(name)])) as Record<Amount, Value>),
    ...ids,
    service,
    product_name: values.product_name.trim(),
    unit_type_id: idAt(lists.unit_type, values.unit_type_index),
    category_id: listedId(lists.categories, values.category_id) ?? 0,
    sub_category_id: listedId(subCategories(lists, values.category_id), values.sub_category_id) ?? 0,
    fragmented: values.fragmented ? 1 : 0,
    apply_iva: values.apply_iva ? 1 : 0,
    selected_taxes: values.selected_taxes,
    price_list: values.price_list,
    modifiers: values.modifiers,
    images: values.photos,
    day: idAt(AppConfig.days, values.day_index),
    hour: idAt(AppConfig.hours, values.hour_index),
    minute: idAt(AppConfig.minutes, values.minute_index),
    product_brand: values.product_brand.trim(),
    bar_code: values.bar_code.trim(),
    product_code: values.product_code.trim(),
    product_description: values.product_description.trim(),
    cabys_code: values.cabys?.code ?? '',
  };
}

/** All that a new product says, but for its pictures and what is sold meanwhile. */
function gist(values: Omit<ProductValues, 'company_index'>, lists: Lists) {
  // Present to satisfy the type; bodyOf takes the company from its last argument.
  const all = { ...values, company_index: null };
  // The same ids and service flag for both sides, so that these can't make a difference. With no
  // exact amounts, the texts of the fields are what is compared.
  const body = bodyOf(all, lists, {}, { service: 0, product_id: 0, company_id: 0 });
  // Taken out because stock may be sold between the sending and the comparison, and pictures do
  // not count.
  const { images: _images, product_quantity: _units, fractions_quantity: _fractions, ...said } = body;
  // Reduces each list to what was chosen. Taxes become pairs of ids, so that a name written
  // differently does not matter. The value of a price list counts where apply_value is set;
  // otherwise it is 0 on both sides, whatever the entry holds.
  return {
    ...said,
    selected_taxes: said.selected_taxes.map(({ tax, tax_rate }) => [tax.id, tax_rate.id]),
    price_list: said.price_list
      .filter(({ is_selected }) => is_selected)
      .map(({ id, apply_value, value }) => [id, isSet(apply_value) ? value : 0]),
    modifiers: said.modifiers.filter(({ check }) => check).map(({ modifier }) => modifier.id),
  };
}

/** Whether a product is what the back end has made of a new one that was sent. */
export const isSame = (row: ProductRow, sent: ProductValues, lists: Lists): boolean =>
  isAlike(gist(sent, lists), gist(valuesOf(row, lists, sent), lists));

/** What keeps the dialog of the fractions open. */
export function wrongFractions(values: ProductValues): Marks<ProductValues> {
  const { fractions_sale_price_per_fraction: price, box_fractions_per_unit: count } = values;
  // An empty count passes, but a typed one must be above 0, as the price and the cost of a box are
  // divided by it. An empty price gets its own message, while the other amounts may stay empty.
  const marks: Marks<ProductValues> = {
    box_fractions_per_unit: amountMark(count) || (count !== '' && decimal(count) <= 0),
    fractions_quantity: amountMark(values.fractions_quantity),
    fractions_sale_price_per_fraction: price ? moneyMark(price) : 'Debe de digitar el precio de la fracción!',
    fractions_utility: amountMark(values.fractions_utility),
    fractions_provider_discount: amountMark(values.fractions_provider_discount),
  };
  // Drops the marks that say nothing, so an object without keys means that the dialog may close.
  // The marks of wrong keep all their keys, and there the values have to be looked at.
  return Object.fromEntries(Object.entries(marks).filter(([, mark]) => mark));
}

interface Rules {
  /**
   * A service is not checked for stock, and its cost is not asked for as that of goods is.
   */
  service: boolean;
  /** The company bills electronically. */
  needsCabys: boolean;
}

/**
 * These two serve as the marks themselves, so that the field can say what is missing.
 */
export const TAXES_MISSING = 'Debe de seleccionar los impuestos a aplicar';
export const CABYS_MISSING = 'Debe de seleccionar el código cabys del producto';

export function wrong(values: ProductValues, { service, needsCabys }: Rules): Marks<ProductValues> {
  // Photos that are not active stay in the values and are still sent, but they don't count here: a
  // main one among them does not satisfy the rule below.
  const keptPhotos = values.photos.filter(({ is_active }) => is_active);
  // A product may go without photos, but once one is active, one of the active ones must be the
  // main one. Taxes switched on with none chosen are marked, since the price would carry no tax
  // although the product says that it does.
  return {
    product_name: !values.product_name.trim(),
    company_index: values.company_index === null,
    stock_min: !service && amountMark(values.stock_min, true),
    product_quantity: !service && amountMark(values.product_quantity, true),
    product_cost: moneyMark(values.product_cost, !service),
    product_sale_price: moneyMark(values.product_sale_price, true),
    product_utility: amountMark(values.product_utility),
    product_discount: amountMark(values.product_discount),
    max_discount: amountMark(values.max_discount),
    cabys: needsCabys && !values.cabys && CABYS_MISSING,
    selected_taxes: values.apply_iva && values.selected_taxes.length === 0 && TAXES_MISSING,
    photos: keptPhotos.length > 0 && !keptPhotos.some(isMain),
  };
}
