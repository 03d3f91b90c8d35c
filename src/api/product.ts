import type { ModifierRow } from './modifier';
import type {
  CabysItem,
  Category,
  CompanySetting,
  Currency,
  Flag,
  PriceListEntry,
  Product,
  SelectedTax,
  Tax,
  TaxRate,
  Value,
} from './pos';
import type { PriceListRow } from './priceList';
import { form, inOrder, keysOf, request, send } from './request';
import { RouteNames } from './routes';

export interface UnitType {
  id: number;
  name: string;
  abbreviation: string;
}

export interface TaxLists {
  tax_list: Tax[];
  tax_rate_list: TaxRate[];
}

export interface ProductFormLists {
  categories: Category[];
  taxes: TaxLists;
  price_list: PriceListRow[];
  modifiers: ModifierRow[];
}

/** A price list of the company, and whether it applies to the product. */
export interface ProductPriceList extends Omit<PriceListRow, 'company_id' | 'is_enable'> {
  is_selected: 0 | 1;
  /** The product's own price in a list of values. */
  value: Value;
}

export interface ProductModifier {
  modifier: ModifierRow;
  /** 1: it goes with the product. */
  check: 0 | 1;
}

export interface ProductPhoto {
  /** Only of a stored one. */
  id?: number;
  image: { uri: string };
  /** File name of a stored one. */
  name: string;
  /** The base64 text of a new one, between double quotes. */
  photo_url: string;
  old_photo: string;
  /** 0: to be deleted. */
  is_active: 0 | 1;
  new: 0 | 1;
  main: Flag;
}

/** What the product form saves; numbers travel as typed, an empty box as 0. */
export interface ProductForm {
  /** 0 product, 1 service. */
  service: Flag;
  product_id: number;
  product_name: string;
  unit_type_id: number;
  company_id: number;
  category_id: number;
  sub_category_id: number;
  stock_min: Value;
  product_quantity: Value;
  product_cost: Value;
  product_sale_price: Value;
  product_utility: Value;
  product_discount: Value;
  fragmented: Flag;
  box_fractions_per_unit: Value;
  fractions_sale_price_per_fraction: Value;
  fractions_utility: Value;
  fractions_provider_discount: Value;
  fractions_quantity: Value;
  apply_iva: Flag;
  selected_taxes: SelectedTax[];
  price_list: ProductPriceList[];
  modifiers: ProductModifier[];
  images: ProductPhoto[];
  day: Value;
  hour: Value;
  minute: Value;
  product_brand: string;
  bar_code: string;
  product_code: string;
  max_discount: Value;
  product_description: string;
  cabys_code: string;
}

const FORM_KEYS = keysOf<ProductForm>()([
  'service',
  'product_id',
  'product_name',
  'unit_type_id',
  'company_id',
  'category_id',
  'sub_category_id',
  'stock_min',
  'product_quantity',
  'product_cost',
  'product_sale_price',
  'product_utility',
  'product_discount',
  'fragmented',
  'box_fractions_per_unit',
  'fractions_sale_price_per_fraction',
  'fractions_utility',
  'fractions_provider_discount',
  'fractions_quantity',
  'apply_iva',
  'selected_taxes',
  'price_list',
  'modifiers',
  'images',
  'day',
  'hour',
  'minute',
  'product_brand',
  'bar_code',
  'product_code',
  'max_discount',
  'product_description',
  'cabys_code',
]);

/** A product or service as the catalogue's own list and form know it. */
export interface ProductRow {
  /** Null in the blank record of a new one. */
  id: number | null;
  company_id: number;
  name: string | null;
  /** Symbol before the price; only in the list. */
  currency?: string;
  photo_url?: string | null;
  unit_type_id: Value | null;
  category_id: Value | null;
  sub_category_id: Value | null;
  stock_min: Value | null;
  quantity: Value | null;
  cost: Value | null;
  price: Value | null;
  utility: Value | null;
  discount: Value | null;
  apply_iva: Flag | null;
  selected_taxes: SelectedTax[] | null;
  is_fragmented: Flag | null;
  fragments_per_unit: Value | null;
  price_fragment: Value | null;
  utility_fragment: Value | null;
  discount_fragment: Value | null;
  current_fragment_quantity: Value | null;
  price_list: PriceListEntry[] | null;
  modifiers: { id: number }[] | null;
  photos: { name: string; main: Flag }[] | null;
  brand: string | null;
  bar_code: string | null;
  code: string | null;
  description: string | null;
  max_discount: Value | null;
  /** Whole hours and minutes, parted by a blank. */
  duration_time: string | null;
  cabys: CabysItem | null;
}

export const getProducts = request<ProductRow[], [search: string, company_id: number, page: number, service: Flag]>(
  RouteNames.GET_ALL_PRODUCTS,
  ['search', 'company_id', 'page', 'service'],
);
export const deleteProduct = request<
  { state: unknown; products: ProductRow[] },
  [product_id: number, search: string, company_id: number, page: number, service: Flag]
>(RouteNames.DELETE_PRODUCT, ['product_id', 'search', 'company_id', 'page', 'service']);
export const getProductInfo = request<
  ProductFormLists & { unit_type: UnitType[]; currencies: Currency[] },
  [company_id: number]
>('product/getProductInfo', ['company_id']);
export const getProduct = request<ProductFormLists & { product: ProductRow }, [product_id: number, company_id: number]>(
  'product/getProduct',
  ['product_id', 'company_id'],
);
export type RepairSetting = Pick<
  CompanySetting,
  'is_electronic_billing_enabled' | 'allow_bill_product_other_company'
> & {
  allow_negative_products: Flag;
};

/** The product's id; above 0 means saved. */
export const addProduct = (product: ProductForm) => send<unknown>(RouteNames.ADD_PRODUCT, inOrder(product, FORM_KEYS));

/** The first page for a repair, and what the next ones are asked for with. */
export const getProductsPosIndex = request<{ setting: RepairSetting; products: Product[] }, [company_id: number]>(
  'product/getProductsPosIndex',
  ['company_id'],
);
/** One page of 50 for the sale screen. */
export const getProductsPos = form<
  {
    company_type_id: number;
    search: string;
    company_id: number;
    page: number;
    items: 50;
    allow_negative_products: Flag;
    allow_bill_product_other_company: Flag;
  },
  { categories: Category[]; products: Product[] | null }
>(RouteNames.GET_PRODUCTS_POS)([
  'company_type_id',
  'search',
  'company_id',
  'page',
  'items',
  'allow_negative_products',
  'allow_bill_product_other_company',
]);
export const getServicePos = request<Product[], [search: string, company_id: number, page: number]>(
  'product/getServicePos',
  ['search', 'company_id', 'page', 'items'],
  { fixed: { items: 50 } },
);
/** An empty record when no product has the barcode. */
export const getProductByBarcodePos = request<
  Product | Record<string, never>,
  [company_id: number, allow_bill_product_other_company: Flag, allow_negative_products: Flag, barcode: string]
>('product/getProductByBarcodePos', [
  'company_id',
  'allow_bill_product_other_company',
  'allow_negative_products',
  'barcode',
]);
export const getProductsByCategory = request<
  Product[],
  [search: string, company_id: number, sub_category_id: number, allow_negative_products: Flag]
>('product/getProductsByCategory', ['search', 'company_id', 'sub_category_id', 'allow_negative_products']);
export const getQuickProductInfo = request<{ unit_type: UnitType[]; taxes: TaxLists }, [company_id: number]>(
  'product/getQuickProductInfo',
  ['company_id'],
);
