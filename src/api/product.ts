import type {
  Category,
  CompanySetting,
  Currency,
  Flag,
  Modifier,
  PriceList,
  PriceListEntry,
  Product,
  SelectedTax,
  Tax,
  TaxRate,
  Value,
} from './pos';
import { form, inOrder, keysOf, request, send } from './request';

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
  price_list: PriceList[];
  modifiers: Modifier[];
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
  price_list: PriceListEntry[];
  modifiers: unknown[];
  images: unknown[];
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

/** A row of the catalogue's own list. */
export type ProductRow = Record<string, unknown> & { id: number };

export const getProducts = request<ProductRow[], [search: string, company_id: number, page: number, service: Flag]>(
  'product/getProducts',
  ['search', 'company_id', 'page', 'service'],
);
export const deleteProduct = request<
  { state: unknown; products: ProductRow[] },
  [product_id: number, search: string, company_id: number, page: number, service: Flag]
>('product/deleteProduct', ['product_id', 'search', 'company_id', 'page', 'service']);
export const getProductInfo = request<
  ProductFormLists & { unit_type: UnitType[]; currencies: Currency[] },
  [company_id: number]
>('product/getProductInfo', ['company_id']);
export const getProduct = request<ProductFormLists & { product: ProductRow }, [product_id: number, company_id: number]>(
  'product/getProduct',
  ['product_id', 'company_id'],
);
/** The product's id; above 0 means saved. */
export const addProduct = (product: ProductForm) => send<unknown>('product/addProduct', inOrder(product, FORM_KEYS));

export const getProductsPosIndex = request<{ setting: CompanySetting; products: Product[] }, [company_id: number]>(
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
>('product/getProductsPos')([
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
