import type { Flag } from './pos';
import { request } from './request';

/** One item of an order on the kitchen display. */
export type KitchenItem = Record<string, unknown> & { id: number; state_id: Flag };

export type KitchenOrder = Record<string, unknown> & { order_id: number; item_list: KitchenItem[] };

export interface KitchenOrders {
  categories: { id: number; name: string }[];
  orders: KitchenOrder[];
  /** The categories shown; one row each. */
  setting: { category_id: number }[];
}

export const getOrders = request<KitchenOrders, [company_id: number]>('kitchen/getOrders', ['company_id']);
/** Takes the JSON text of the order's `item_list`; 1 means finished. */
export const finishOrder = request<unknown, [products: string]>('kitchen/finishOrder', ['products']);
/** Takes the `id` of one item of an order, not a product's. */
export const changeStatusProduct = request<unknown, [item_id: number]>('kitchen/changeStatusProduct', ['product_id']);
export const addKitchenSetting = request<
  unknown,
  [company_id: number, setting: { id: number; name: string; selected: Flag }[]]
>('kitchen/addSetting', ['company_id', 'setting']);
