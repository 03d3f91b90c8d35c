import { request } from './request';

/** Numbers may arrive, and after an edit stay, as decimal texts. */
export type Value = number | string;
export type Flag = number | string;

export interface Tax {
  id: number;
  name: string;
  code: string;
  is_enable: Flag;
}

export interface TaxRate extends Tax {
  /** 13 means 13 %. */
  percent: Value;
}

export interface SelectedTax {
  tax: Tax;
  tax_rate: TaxRate;
}

export interface Currency {
  id: number;
  name: string;
  symbol: string;
  code_iso: string;
  /** A base amount times this rate is the amount in this currency. */
  exchange_rate: Value;
  is_selected: Flag;
}

export interface PriceList {
  id: number;
  name: string;
  /** 1: the product's own value is the price; else the percent changes it. */
  apply_value: Flag;
  remove_percent: Flag;
  percent: Value;
}

/** A product's entry in one price list. The value includes the taxes. */
export interface PriceListEntry {
  id: number;
  value: Value;
}

export interface SubCategory {
  id: number;
  name: string;
  photo_url?: string | null;
}

export interface Category extends SubCategory {
  company_id?: number;
  sub_categories?: SubCategory[];
}

export interface Lounge {
  id: number;
  name: string;
  company_id: number;
}

export interface EconomicActivity {
  id: number;
  name: string;
  code?: string;
}

export interface ExonerationType {
  id: number;
  name: string;
}

export interface CabysItem {
  code: string;
  name: string;
  tax: Value;
}

export interface ModifierOption {
  id: number;
  name: string;
  price: Value;
  /** Only on a cart line: how many, and whether it was chosen. */
  quantity?: Value;
  apply?: Flag | boolean;
}

export interface Modifier {
  id: number;
  color: string;
  name: string;
  options: ModifierOption[];
}

export interface Product {
  id: number;
  company_id: number;
  /** 1 product or service, 3 combo. */
  item_type: Flag;
  is_service: Flag;
  name: string;
  brand: string;
  bar_code: string;
  code: string;
  description: string;
  photo_url?: string | null;
  unit_type_id: number;
  unit_type_name: string;
  unit_type_abbreviation: string;
  category_id: number;
  category: string;
  /** One unit, taxes included when `apply_iva` is 1. */
  price: Value;
  apply_iva: Flag;
  selected_taxes: SelectedTax[];
  /** Units in stock. */
  quantity: Value;
  is_fragmented: Flag;
  fragments_per_unit: Value;
  current_fragment_quantity: Value;
  price_fragment: Value;
  discount_fragment: Value;
  discount: Value;
  utility: Value;
  /** 0 means that the line discount can't be edited. */
  max_discount: Value;
  duration_time: string;
  modifiers: Modifier[];
  price_list: PriceListEntry[];
  products: unknown[];
  cabys: CabysItem | null;
}

/** One line of the cart, with the back end's own keys: the whole record travels with the sale. */
export interface SaleLine {
  id: number;
  company_id: number;
  item_type: Flag;
  photo_url: string | null | undefined;
  name: string;
  brand: string;
  bar_code: string;
  code: string;
  description: string;
  unit_type_id: number;
  unit_type_name: string;
  unit_type_abbreviation: string;
  category_id: number;
  category: string;
  is_service: Flag;
  utility: Value;
  max_discount: Value;
  apply_iva: Flag;
  duration_time: string;
  discount: Value;
  is_fragmented: Flag;
  discount_fragment: Value;
  fragments_per_unit: Value;
  modifiers: Modifier[];
  price_list: PriceListEntry[];
  selected_taxes: SelectedTax[];
  products: unknown[];
  quantity: Value;
  /** One unit without taxes. */
  price: Value;
  /** One unit with taxes. */
  real_price: Value;
  /** 1: a line of fractions, valued at `price_fragment`. */
  frag: Flag;
  price_fragment: Value;
  total: Value;
  discount_percent: Value;
  /** The line's own number in the cart. */
  count: number;
  currency: string;
  modifiers_price: Value;
  observation: string;
  /** Units that the kitchen has already received. */
  print_quantity: Value;
  cabys_code: string;
}

export interface CompanySetting {
  allow_sale_negative_products: Flag;
  allow_bill_product_other_company: Flag;
  billing_only_products_assigned: Flag;
  allow_quick_product_pos: Flag;
  show_pos_category: Flag;
  show_table_grid: Flag;
  apply_service_tax: Flag;
  percent_service_tax: Value;
  max_general_discount: Value;
  print_command: Flag;
  is_electronic_billing_enabled: Flag;
  default_electronic_document_type: Flag;
  change_sale_date: Flag;
  iva: Value;
}

export interface Printer {
  id: number;
  /** 1 Bluetooth, 2 network. */
  printer_type_id: Flag;
  bluetooth_printer_address?: string;
  bluetooth_printer_brand?: Flag;
  bluetooth_printer_logo?: Flag;
  ethernet_printer_ip?: string;
  /** 1 is paper of 58 mm. */
  printer_size_id: Flag;
  /** Characters per line; 0 or empty when not set. */
  printer_length?: Value | null;
}

export interface KitchenPrinter extends Printer {
  is_active: Flag;
  categories: { id: number }[];
}

export interface Customer {
  id: number;
  name: string;
  identification?: string | null;
  identification_type?: number | string | null;
  email?: string | null;
  phone?: string | null;
  photo_url?: string | null;
  is_exempt?: Flag | null;
}

export interface Badges {
  orders_badge: number;
  tables_badge: number;
  take_away_badge: number;
  consultation_badge: number;
  proforms_badge: number;
  device_repair_badge: number;
  repair_order_badge: number;
}

/** The rows of the document tabs; each list types its own. */
export type DocumentRow = Record<string, unknown> & { id: number };

export interface DocumentLists {
  orders: DocumentRow[] | null;
  tables: DocumentRow[] | null;
  take_away: DocumentRow[] | null;
  consultations: DocumentRow[] | null;
  proforms: DocumentRow[] | null;
  device_repair_orders: DocumentRow[] | null;
  repair_orders: DocumentRow[] | null;
}

export interface PosIndexData extends DocumentLists {
  setting: CompanySetting;
  currencies: Currency[];
  price_list: PriceList[];
  categories: Category[];
  products: Product[] | null;
  lounges: Lounge[] | null;
  printer: Printer | null;
  printers_command: KitchenPrinter[];
  economic_activity: EconomicActivity[];
  exoneration_type: ExonerationType[];
}

export interface PosUpdateData extends DocumentLists {
  badges: Badges;
  tab_selected: number;
}

export const indexPos = request<PosIndexData, [company_id: number, tab_selected: number]>('pos/indexPos', [
  'company_id',
  'tab_selected',
]);
export const updatePos = request<
  PosUpdateData,
  [tab_selected: number, search: string, company_id: number, lounge_id: number]
>('pos/updatePos', ['tab_selected', 'search', 'company_id', 'lounge_id']);
export const refreshProductPos = request<
  { categories: Category[]; setting: CompanySetting; products: Product[] | null },
  [company_id: number]
>('pos/refreshProductPos', ['company_id']);
/** Asks for the electronic document of a sale; nobody reads the answer. */
export const sendSaleElectronicBilling = request<unknown, [sale_id: number, doc_type: number, company_id: number]>(
  'pos/sendSaleElectronicBilling',
  ['sale_id', 'doc_type', 'company_id'],
);
/** The same path as the electronic document: the back end tells them apart by the body. */
export const sendSaleInvoiceEmail = request<unknown, [sale_id: number, email: string]>(
  'pos/sendSaleElectronicBilling',
  ['sale_id', 'email'],
);
