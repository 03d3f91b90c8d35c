import type { Flag, Lounge, SaleLine, SelectedTax, Value } from './pos';
import { inOrder, keysOf, request, send } from './request';
import { RouteNames } from './routes';

/** A table with its open order, if it has one. */
export interface RestaurantTable {
  id: number;
  name: string;
  /** A passing name given to the table's order; empty when it has none. */
  rest_table_name: string | null;
  /** 0 when the table has no open order. */
  order_id: number;
  has_order: Flag;
  /** Shape and place on the floor plan. */
  type: Value;
  top_position: Value;
  left_position: Value;
  rotate: Value;
  /** Seats. */
  fields: Value;
  photo_url: string | null;
  seller_name: string | null;
  client_name: string | null;
  total: Value;
}

export interface TakeAwayOrder {
  id: number;
  order_id: number;
  date: string;
  client_name: string | null;
  seller_name: string | null;
  subtotal: Value;
  total_tax: Value;
  total: Value;
}

/** A line as an order or another document keeps it: its price includes the taxes. */
export interface DocumentLine extends Omit<SaleLine, 'frag' | 'real_price' | 'count' | 'currency' | 'modifiers_price'> {
  is_fragment: Flag;
  quick_product_id: number;
  selected_modifiers: { modifier_option_id: number; quantity: Value; price: Value }[];
  selected_taxes: SelectedTax[];
}

export interface RestaurantOrder {
  order_id: number;
  products: DocumentLine[];
  discount_percent: Value;
  apply_service_tax: Flag;
  client_id: number | null;
  client_name: string | null;
  client_identification_type: Value | null;
  client_identification: string | null;
  client_phone: string | null;
  client_email: string | null;
  client_is_exempt: Flag | null;
}

/** The totals of the cart after a change, which open the body of every change to an order. */
export interface OrderTotals {
  rest_order_id: number;
  client_id: number | null;
  client_name: string | null;
  rest_table_name: string;
  subtotal: Value;
  discount_percent: Value;
  total_discount: Value;
  is_general_discount: Flag;
  total_tax: Value;
  total: Value;
  apply_service_tax: Flag;
  percent_service_tax: Value;
  total_service_tax: Value;
  total_dolar: 0;
}

const TOTALS = keysOf<OrderTotals>()([
  'rest_order_id',
  'client_id',
  'client_name',
  'rest_table_name',
  'subtotal',
  'discount_percent',
  'total_discount',
  'is_general_discount',
  'total_tax',
  'total',
  'apply_service_tax',
  'percent_service_tax',
  'total_service_tax',
  'total_dolar',
]);

/** A change of one line; `product` is the JSON text of its `SaleLine`. */
export interface OrderItem extends OrderTotals {
  date: string;
  product: string;
}

/** Opens an order on a table, or a take-away order with table 0. */
export interface NewOrder {
  rest_order_id: number;
  company_id: number;
  table_id: number;
  client_id: number | null;
  client_name: string | null;
  observation: string;
  subtotal: Value;
  discount_percent: Value;
  is_general_discount: Flag;
  total: Value;
  total_tax: Value;
  total_discount: Value;
  apply_service_tax: Flag;
  percent_service_tax: Value;
  total_service_tax: Value;
  total_dolar: 0;
  date: string;
  /** JSON text of the whole `SaleLine` list. */
  product_list: string;
}

const NEW_ORDER = keysOf<NewOrder>()([
  'rest_order_id',
  'company_id',
  'table_id',
  'client_id',
  'client_name',
  'observation',
  'subtotal',
  'discount_percent',
  'is_general_discount',
  'total',
  'total_tax',
  'total_discount',
  'apply_service_tax',
  'percent_service_tax',
  'total_service_tax',
  'total_dolar',
  'date',
  'product_list',
]);

/** A table under set-up. `photo_url` is there only with a new picture. */
export interface TableForm {
  id: number;
  photo_url?: string;
  name: string;
  fields: Value;
  company_id: number;
  observation: string;
  old_photo: string;
}

const TABLE_FORM = keysOf<TableForm>()(['id', 'photo_url', 'name', 'fields', 'company_id', 'observation', 'old_photo']);

/** A table as it is set up. */
export interface TableRow {
  id: number;
  name: string;
  /** Seats. */
  fields: Value;
  photo_url?: string | null;
  observation?: string | null;
  company_id?: Value;
}

export const getTables = request<TableRow[], [company_id: number, page: number]>(RouteNames.GET_TABLES, [
  'company_id',
  'page',
]);
export const deleteTable = request<
  { state: unknown; tables: TableRow[] },
  [company_id: number, table_id: number, old_photo: string]
>(RouteNames.DELETE_TABLE, ['company_id', 'table_id', 'old_photo']);
/** The table's id. */
export const addTable = (table: TableForm) => send<unknown>(RouteNames.ADD_TABLE, inOrder(table, TABLE_FORM));

/** `items` is 15 for the list and 1000 for the floor plan; lounge 0 is all lounges. */
export const getTableOrders = request<
  { tables: RestaurantTable[]; lounges: Lounge[] },
  [search: string, company_id: number, lounge_id: number, page: number, items: 15 | 1000]
>(RouteNames.GET_REST_TABLE_ORDERS, ['search', 'company_id', 'lounge_id', 'page', 'items']);
export const getTakeAwayOrders = request<TakeAwayOrder[], [search: string, company_id: number, page: number]>(
  RouteNames.GET_REST_TAKE_AWAY_ORDERS,
  ['search', 'company_id', 'page', 'items'],
  { fixed: { items: 15 } },
);
/** Both answer an empty record when there is no such order. */
export const getTakeAwayOrder = request<
  RestaurantOrder | Record<string, never>,
  [order_id: number, company_id: number]
>(RouteNames.GET_REST_ORDER_BY_ID, ['order_id', 'company_id']);
export const getTableOrder = request<RestaurantOrder | Record<string, never>, [table_id: number, company_id: number]>(
  RouteNames.GET_REST_ORDER_BY_TABLE,
  ['table_id', 'company_id'],
);

/** The order's id; above 0 means saved. */
export const addTableOrder = (order: NewOrder) => send<unknown>(RouteNames.SEND_TABLE_ORDER, inOrder(order, NEW_ORDER));
export const updateTableOrder = (totals: OrderTotals) =>
  send<unknown>(RouteNames.UPDATE_REST_ORDER, inOrder(totals, TOTALS));
export const addTableOrderItem = (item: OrderItem) =>
  send<unknown>(RouteNames.ADD_TABLE_ORDER_ITEM, inOrder(item, [...TOTALS, 'date', 'product']));
export const updateTableOrderItem = (item: OrderItem) =>
  send<unknown>(RouteNames.UPDATE_TABLE_ORDER_ITEM, inOrder(item, [...TOTALS, 'date', 'product']));
export const deleteTableOrderItem = (item: Omit<OrderItem, 'date'>) =>
  send<unknown>(RouteNames.DELETE_TABLE_ORDER_ITEM, inOrder(item, [...TOTALS, 'product']));
export const deleteTableOrder = request<
  { state: unknown; tables: RestaurantTable[]; take_away: TakeAwayOrder[] },
  [id: number, search: string, company_id: number, lounge_id: number]
>(RouteNames.DELETE_TABLE_ORDER, ['id', 'search', 'company_id', 'lounge_id']);
