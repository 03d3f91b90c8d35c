import type { Flag, Value } from './pos';
import { request } from './request';
import { RouteNames } from './routes';

/** One item of an order on the kitchen display; it goes back with every field that came. */
export interface KitchenItem {
  id: number;
  name: string;
  quantity: Value;
  category_id: Value;
  /** 1 pending, 2 done, 3 cleared from the display. */
  state_id: Value;
  /** Local date and time at which it was ordered. */
  chronometer: string;
  observation?: string | null;
  product_photo_url?: string | null;
  modifiers?: { name: string; quantity: Value; modifier_color: string }[];
}

export interface KitchenOrder {
  order_id: number;
  /** 0 for a take-away order. */
  res_table_id: Value;
  res_table_name: string;
  table_photo_url?: string | null;
  client_name?: string | null;
  seller_name?: string | null;
  chronometer: string;
  item_list: KitchenItem[];
}

export interface KitchenOrders {
  categories: { id: number; name: string }[];
  orders: KitchenOrder[];
  /** The categories shown; one row each. */
  setting: { category_id: Value }[];
}

export interface KitchenCategorySetting {
  id: number;
  name: string;
  selected: Flag;
}

export const getOrders = request<KitchenOrders, [company_id: number]>(RouteNames.GET_ORDERS, ['company_id']);
/** Takes the JSON text of the order's `item_list`; 1 means finished. */
export const finishOrder = request<unknown, [products: string]>(RouteNames.FINISH_ORDER, ['products']);
/** Takes the `id` of one item of an order, not a product's. */
export const changeStatusProduct = request<unknown, [item_id: number]>(RouteNames.CHANGE_STATUS_PRODUCT, [
  'product_id',
]);
export const addKitchenSetting = request<unknown, [company_id: number, setting: KitchenCategorySetting[]]>(
  RouteNames.ADD_KITCHEN_SETTING,
  ['company_id', 'setting'],
);
