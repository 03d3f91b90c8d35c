/*
 * Lists, opens, saves and deletes products for the catalogue's screens. What the sale's record has
 * no field for, such as the cost and the minimum stock, is held in a side table keyed by the
 * product object, and rowOf joins both halves into one row. Opening a product sends that row along
 * with the lists its form chooses from. Saving checks the form, translates its field names into
 * those of the record and writes both halves, changing a known product in place so that its side
 * entry still belongs to it.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import type { Value } from '../src/api/pos';
import type { ProductForm, ProductFormLists, ProductRow } from '../src/api/product';
import { modifierRows } from './modifier';
import { keepPicture } from './pictures';
import { companyLists } from './priceList';
import { PAGE } from './product';
import type { Shop, StoredProduct } from './records';
import type { Body, Routes } from './route';
import { contains, page } from './search';
import { TAX_RATES, TAXES, UNITS } from './seeds/catalogue';

/** What only the catalogue's own screens know of a product; the sale screen never hears of it. */
interface Kept extends Pick<ProductRow, 'cost' | 'stock_min' | 'utility_fragment' | 'photos'> {}

/**
 * A product gets an entry here when it is first saved; until then keptOf works the values out anew
 * at each call.
 */
const kept = new WeakMap<StoredProduct, Kept>();

/** To the cent, unless there is more to it. */
const money = (value: unknown): string => {
  // NaN becomes 0 here, so the result always reads as a number.
  const amount = decimal(value) || 0;
  // 12.5 becomes "12.50", while 12.345 stays "12.345" because rounding would change it.
  return Number(amount.toFixed(2)) === amount ? amount.toFixed(2) : String(amount);
};

/** A product that came with the shop was priced from its cost like any other. */
export function keptOf(product: StoredProduct): Kept {
  const { price, selected_taxes, utility, photo_url } = product;
  // Takes the taxes off the price one after the other, each as a division by its own factor.
  const net = selected_taxes.reduce(
    (running, { tax_rate }) => running / (1 + decimal(tax_rate.percent) / 100),
    decimal(price),
  );
  // With a price of 113, one tax of 13 % and a utility of 25, the net is 100 and the cost 100 /
  // 1.25 = "80.00".
  return (
    kept.get(product) ?? {
      cost: money((net / (1 + decimal(utility) / 100)).toFixed(2)),
      stock_min: 5,
      utility_fragment: 0,
      photos: photo_url ? [{ name: photo_url, main: 1 }] : [],
    }
  );
}

const duration = (text: string): string => {
  // "01:30:00" turns into "1 30": the seconds are dropped and the minutes keep their leading zero.
  const [hours, minutes] = text.split(':');
  return `${whole(hours)} ${minutes}`;
};

/**
 * The later spreads win: the duration takes the form's shape instead of the stored one, and the
 * currency is the symbol of the one selected in the shop.
 */
const rowOf = (shop: Shop, product: StoredProduct): ProductRow => ({
  ...product,
  ...keptOf(product),
  duration_time: duration(product.duration_time),
  currency: shop.currencies.find(({ is_selected }) => isSet(is_selected))?.symbol,
});

/**
 * The row for a product that doesn't exist yet. Its duration is already in the shape that
 * duration() gives.
 */
const blank = (company_id: number): ProductRow => ({
  id: null,
  company_id,
  name: '',
  unit_type_id: UNITS[0].id,
  category_id: 0,
  sub_category_id: 0,
  stock_min: 0,
  quantity: 0,
  cost: 0,
  price: 0,
  utility: 0,
  discount: 0,
  apply_iva: 0,
  selected_taxes: [],
  is_fragmented: 0,
  fragments_per_unit: 0,
  price_fragment: 0,
  utility_fragment: 0,
  discount_fragment: 0,
  current_fragment_quantity: 0,
  price_list: [],
  modifiers: [],
  photos: [],
  brand: '',
  bar_code: '',
  code: '',
  description: '',
  max_discount: 0,
  duration_time: '0 00',
  cabys: null,
});

/**
 * Products and services share one array, and comparing the flag with the requested one tells them
 * apart. Rows are built after paging, so only those of one page are worked out.
 */
const rows = ({ search, company_id, page: number, service }: Body, shop: Shop): ProductRow[] =>
  page(
    shop.products
      .filter((product) => product.company_id === whole(company_id) && whole(product.is_service) === whole(service))
      .filter(({ name, code, bar_code }) => contains(search, name, code, bar_code)),
    number,
    PAGE,
  ).map((product) => rowOf(shop, product));

/**
 * Categories with an id of 0 or less are not offered, and save doesn't accept them as a category
 * either.
 */
const lists = (company_id: unknown, shop: Shop): ProductFormLists => ({
  categories: shop.categories.filter((category) => category.company_id === whole(company_id) && category.id > 0),
  taxes: { tax_list: TAXES, tax_rate_list: TAX_RATES },
  price_list: companyLists(shop, company_id),
  modifiers: modifierRows(shop, company_id),
});

/**
 * The form's fields that have to hold a finite number. Saving converts them with Number or money
 * without looking again, so an amount missing from this list could be stored as NaN or as 0.
 */
const AMOUNTS = [
  'stock_min',
  'product_quantity',
  'product_cost',
  'product_sale_price',
  'product_utility',
  'product_discount',
  'box_fractions_per_unit',
  'fractions_sale_price_per_fraction',
  'fractions_utility',
  'fractions_provider_discount',
  'fractions_quantity',
  'max_discount',
] as const;

/**
 * Blank text needs a test of its own, because Number('') is 0 and would pass as finite.
 */
const isNumber = (value: Value) => String(value).trim() !== '' && Number.isFinite(Number(value));

/** Whether the record can be kept as it is. */
const isSound = (form: ProductForm, shop: Shop): boolean =>
  form.product_name.trim() !== '' &&
  AMOUNTS.every((key) => isNumber(form[key])) &&
  shop.companies.some(({ id }) => id === form.company_id) &&
  (!isSet(form.apply_iva) || form.selected_taxes.length > 0);

/**
 * Pictures no longer active are left out. One that has a name is already kept; one without is
 * stored from its photo_url, and its name is empty if that gives none.
 */
const photosOf = (form: ProductForm, shop: Shop) =>
  form.images
    .filter(({ is_active }) => is_active)
    .map(({ name, main, photo_url }) => ({
      name: name || (keepPicture(shop, 'producto', photo_url) ?? ''),
      main: whole(main),
    }));

function cabysItem(shop: Shop, wanted: string): StoredProduct['cabys'] {
  // An unknown code gives null, which leaves the product without a cabys entry. A known one is
  // copied field by field.
  const entry = shop.cabys.find(({ code }) => code === wanted);
  return entry ? { code: entry.code, name: entry.name, tax: entry.tax } : null;
}

function save(form: ProductForm, shop: Shop): number {
  const known = shop.products.find(({ id }) => id === form.product_id);
  // Checked before the photos are handled, so that a refused form stores no pictures. An id of 0
  // means a new product, and any other unknown id is refused.
  if (!isSound(form, shop) || (!known && form.product_id !== 0)) return 0;
  const unit = UNITS.find(({ id }) => id === form.unit_type_id) ?? UNITS[0];
  // Without a match the product is filed under id 0 with the name "Ninguna".
  const category = shop.categories.find(({ id }) => id > 0 && id === form.category_id);
  const photos = photosOf(form, shop);
  // Days are folded into the hours: 1 day and 2 hours give "26", and with 5 minutes the duration
  // reads "26:05:00".
  const hours = String(decimal(form.day) * 24 + decimal(form.hour)).padStart(2, '0');
  const product: Omit<StoredProduct, 'id'> = {
    company_id: form.company_id,
    item_type: 1,
    is_service: form.service,
    name: form.product_name,
    brand: form.product_brand,
    bar_code: form.bar_code,
    code: form.product_code,
    description: form.product_description,
    photo_url: photos.find(({ main }) => main)?.name ?? null,
    unit_type_id: unit.id,
    unit_type_name: unit.name,
    unit_type_abbreviation: unit.abbreviation,
    category_id: category?.id ?? 0,
    sub_category_id: form.sub_category_id,
    category: category?.name ?? 'Ninguna',
    price: money(form.product_sale_price),
    apply_iva: form.apply_iva,
    selected_taxes: form.selected_taxes,
    quantity: Number(form.product_quantity),
    is_fragmented: form.fragmented,
    fragments_per_unit: Number(form.box_fractions_per_unit),
    current_fragment_quantity: Number(form.fractions_quantity),
    price_fragment: money(form.fractions_sale_price_per_fraction),
    discount_fragment: Number(form.fractions_provider_discount),
    discount: Number(form.product_discount),
    utility: Number(form.product_utility),
    max_discount: Number(form.max_discount),
    duration_time: `${hours}:${String(form.minute).padStart(2, '0')}:00`,
    modifiers: shop.modifiers.filter(({ id }) =>
      form.modifiers.some(({ check, modifier }) => check && modifier.id === id),
    ),
    price_list: form.price_list
      .filter(({ is_selected }) => is_selected)
      .map(({ id, value }) => ({ id, value: money(value) })),
    products: known?.products ?? [],
    cabys: cabysItem(shop, form.cabys_code),
  };
  // Assigning into the known object keeps its identity, on which the side table depends. The new
  // fields carry no id, so the old one stays.
  const stored = known ? Object.assign(known, product) : { id: shop.nextId(), ...product };
  // New products go to the front and so come first in the lists.
  if (!known) shop.products.unshift(stored);
  // The object that is really in the shop has to be the key; an entry under the loose `product`
  // would never be found again.
  kept.set(stored, {
    cost: money(form.product_cost),
    stock_min: Number(form.stock_min),
    utility_fragment: Number(form.fractions_utility),
    photos,
  });
  return stored.id;
}

export const productForm: Routes = {
  signedIn: {
    'product/getProducts': rows,
    'product/deleteProduct'(body, shop) {
      // A product is found by its id alone; the company in the request only narrows the rows that
      // are sent back.
      const position = shop.products.findIndex(({ id }) => id === whole(body.product_id));
      if (position >= 0) shop.products.splice(position, 1);
      return { state: position >= 0, products: rows(body, shop) };
    },
    'product/getProductInfo': ({ company_id }, shop) => ({
      ...lists(company_id, shop),
      unit_type: UNITS,
      currencies: shop.currencies,
    }),
    'product/getProduct'({ product_id, company_id }, shop) {
      const known = shop.products.find(({ id }) => id === whole(product_id));
      const company = whole(company_id);
      // Another company has a record of its own of what goes by that name, or none yet.
      const own =
        known?.company_id === company
          ? known
          : shop.products.find((product) => product.company_id === company && product.name === known?.name);
      // If product 7 of company 1 is opened for company 2, which has none of that name, the row
      // shows the values of 7 with id null and company 2. An unknown product_id gives the blank
      // row.
      const product = known
        ? { ...rowOf(shop, own ?? known), id: own?.id ?? null, company_id: company }
        : blank(company);
      return { ...lists(company_id, shop), product };
    },
    'product/addProduct': (body, shop) => save(body as unknown as ProductForm, shop),
  },
};
