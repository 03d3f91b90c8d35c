import { preferences } from '../platform/preferences';
import type { Flag, Value } from './pos';
import { form, request } from './request';
import type { DocumentLine, RestaurantOrder } from './table';

/** The customer's fields as every document carries them. */
export type DocumentClient = Omit<RestaurantOrder, 'order_id' | 'products' | 'discount_percent' | 'apply_service_tax'>;

/** What the row of a document in a currency of its own says of that. */
export type DocumentCurrency = {
  currency_id: number;
  /** The symbol. */
  currency: string;
  /** As it was when the document was made. */
  currency_exchange: Value;
};

/** An order that a seller sent to the register; its amounts are in its own currency. */
export type OrderRow = DocumentCurrency & {
  id: number;
  date: string;
  client_name: string | null;
  seller_name: string | null;
  subtotal: Value;
  total_tax: Value;
  total: Value;
};

export interface RegisterOrder extends DocumentClient {
  products: DocumentLine[];
  price_list_id: Value | null;
  is_general_discount: Flag;
  discount_percent: Value;
}

/** A cart on its way to the register, in base currency. */
export interface NewRegisterOrder {
  /** The order that the cart was loaded from; 0 for a new one. */
  order_id: number;
  client_id: number | null;
  client_name: string | null;
  client_email: string | null;
  company_id: number;
  subtotal: Value;
  discount: Value;
  discount_percent: Value;
  is_general_discount: Flag;
  total: Value;
  total_tax: Value;
  cash_number: null;
  seller_observation: string;
  currency_id: number;
  currency_exchange: Value;
  /** 1 cash, 2 credit. */
  payment_type: 1 | 2;
  /** YYYY-MM-DD. */
  end_date: string;
  third_person_name: '';
  price_list_id: number;
  /** JSON text of the lines. */
  product_list: string;
  user_id: number | undefined;
  general_discount_applied_by: number | undefined;
}

const sendOrder = form<NewRegisterOrder>('order/addOrder')([
  'order_id',
  'client_id',
  'client_name',
  'client_email',
  'company_id',
  'subtotal',
  'discount',
  'discount_percent',
  'is_general_discount',
  'total',
  'total_tax',
  'cash_number',
  'seller_observation',
  'currency_id',
  'currency_exchange',
  'payment_type',
  'end_date',
  'third_person_name',
  'price_list_id',
  'product_list',
  'user_id',
  'general_discount_applied_by',
]);

/** The order's id; above 0 means sent. It goes out in the name of who is signed in. */
export function addOrder(order: Omit<NewRegisterOrder, 'user_id' | 'general_discount_applied_by'>): Promise<unknown> {
  const id = preferences.get<{ id: number }>('user')?.id;
  return sendOrder({ ...order, user_id: id, general_discount_applied_by: id });
}

export const getOrders = request<OrderRow[], [company_id: number, search: string]>('order/getOrders', [
  'company_id',
  'search',
]);
export const getOrder = request<RegisterOrder, [order_id: number]>('order/getOrder', ['order_id']);
export const deleteOrder = request<
  { state: unknown; orders: OrderRow[] },
  [order_id: number, company_id: number, search: string]
>('order/deleteOrder', ['order_id', 'company_id', 'search']);
