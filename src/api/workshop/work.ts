/*
 * Reads and changes the work on an order: jobs, their mechanics and hours, prices and the products
 * used. Most calls pair a list of keys with arguments by position, fixed keys left out; a new
 * product and the type of a job go as named fields instead. Several ids run side by side and all
 * are plain numbers, so the compiler cannot tell them apart: `service_item_id` is the item as the
 * company offers it, `order_item_id` or `order_service_item_id` the job on the order, and an
 * assignment ties a mechanic to a job. The calls that add something answer the id that later
 * changes and removals need.
 */
import type { Flag, Value } from '../pos';
import type { Choice } from '../reference';
import { form, inOrder, send } from '../request';
import type {
  JobCost,
  JobPriceOption,
  OrderLineTax,
  OrderMechanic,
  OrderPhoto,
  OrderProduct,
  OrderService,
  OrderServiceItem,
  ServiceItemMechanicStatus,
} from './records';
import { ITEM_PER_PAGE, type Page, workshop } from './request';

/** The work on an order: its services and jobs, who does them, what they cost and what is used. */

export const getOrderServices = workshop<OrderService[], [company_id: number, order_id: number, service_type: number]>(
  'service/get_order_services',
  ['company_id', 'order_id', 'service_type'],
);
/** `service_id` 0 for the jobs of every service. */
export const getServiceItemsByServiceAndOrder = workshop<
  OrderServiceItem[],
  [company_id: number, order_id: number, service_id: number, search: string]
>('service/get_service_items_by_service_and_order', ['company_id', 'order_id', 'service_id', 'user_id', 'search'], {
  user_id: 0,
});
/**
 * The argument's name does not reach the back end, only its place counts: 41 leaves as `id` 41,
 * with `user_id` 0.
 */
export const getStatusByServiceItem = workshop<ServiceItemMechanicStatus[], [order_item_id: number]>(
  'status/get_status_by_service_item',
  ['id', 'user_id'],
  { user_id: 0 },
);
/** The mechanic's new duration. */
export const updateOrderServiceItemStatus = workshop<
  unknown,
  [order_id: number, mechanic_id: number, order_service_item_id: number, status_id: number]
>('order/update_order_service_item_status', ['order_id', 'mechanic_id', 'order_service_item_id', 'status_id']);
/** `mechanic_id` is the assignment's id. */
export const updateRepairOrderMechanicTime = workshop<unknown, [mechanic_id: number, hours: number, minutes: number]>(
  'mechanic/update_repair_order_mechanic_time',
  ['mechanic_id', 'hours', 'minutes'],
);
/**
 * `page` comes before `keyword` here, the other way round than in `getMechanic`.
 */
export const getOrderSearchProducts = workshop<
  Page<OrderProduct>,
  [company_id: number, order_id: number, service_item_id: number, page: number, keyword: string]
>('order/search_products', ['company_id', 'order_id', 'service_item_id', 'page', 'items_per_page', 'keyword', 'size'], {
  items_per_page: ITEM_PER_PAGE,
  size: 100,
});
/** The new line's id. */
export const addOrderProduct = form<{
  order_id: number;
  /**
   * Of one, and with taxes where `apply_iva` is 1, as in `OrderProduct`.
   */
  price: Value;
  /**
   * The product's own id. The line has none until this call answers it as the later
   * `order_product_id`.
   */
  id: number;
  /**
   * The job on the order for which the product is used.
   */
  order_service_item_id: number;
  quantity: Value;
  company_id: number;
  name: string;
  apply_iva: Flag;
  /**
   * An `OrderProduct` may hold null here, this body may not: settle it before the call.
   */
  responsible_mechanic_id: number;
  /**
   * Keep the order of the list, since taxes compound: 10 and then 5 percent on 100 make 110 and
   * then 115.5, not 115. A product without taxes needs an empty list, as null is not accepted.
   */
  tax_list: OrderLineTax[];
}>('order/add_product', { base: 'api_ta' })([
  'order_id',
  'price',
  'id',
  'order_service_item_id',
  'quantity',
  'company_id',
  'name',
  'apply_iva',
  'responsible_mechanic_id',
  'tax_list',
]);
/**
 * Quantity comes before price, and both have the type `Value`, so a swap compiles. The taxes are
 * no part of this call; they go only with `addOrderProduct`.
 */
export const updateOrderProduct = workshop<
  unknown,
  [order_product_id: number, quantity: Value, price: Value, apply_iva: Flag, responsible_mechanic_id: number]
>('order/update_product', ['order_product_id', 'quantity', 'price', 'apply_iva', 'responsible_mechanic_id']);
export const removeOrderProduct = workshop<unknown, [order_product_id: number]>('order/remove_product', [
  'order_product_id',
]);
export const getCostByService = workshop<JobCost[], [service_item_id: number, order_service_item_id: number]>(
  'service/get_cost_by_service',
  ['service_item_id', 'order_service_item_id'],
);
/**
 * The `id` of the option taken is what `updateOrderServiceItemPrice` expects as `price_id`.
 */
export const getPricesByService = workshop<
  JobPriceOption[],
  [company_id: number, service_item_id: number, order_service_item_id: number]
>('service/get_prices_by_service', ['company_id', 'service_item_id', 'order_service_item_id']);
/** `price_id` -1 for a price typed by hand, 0 for none. */
export const updateOrderServiceItemPrice = workshop<
  unknown,
  [order_item_id: number, price_id: number, price: Value, quantity: Value, apply_iva: Flag]
>('order/update_order_service_item_price', ['order_item_id', 'price_id', 'price', 'quantity', 'apply_iva']);
export const getMechanic = workshop<
  Page<OrderMechanic>,
  [company_id: number, order_id: number, service_item_id: number, keyword: string, page: number, is_carwash: Flag]
>(
  'order/search_mechanics',
  ['company_id', 'order_id', 'service_item_id', 'keyword', 'page', 'items_per_page', 'is_carwash'],
  { items_per_page: ITEM_PER_PAGE },
);
/** `product_id` is the line's `order_product_id`. */
export const getSearchRepairMechanics = workshop<
  Page<OrderMechanic>,
  [company_id: number, product_id: number, keyword: string, page: number, is_carwash: Flag]
>(
  'order/search_mechanics_by_repair_order_product',
  ['company_id', 'product_id', 'keyword', 'page', 'items_per_page', 'is_carwash'],
  { items_per_page: ITEM_PER_PAGE },
);

/** What a job is on an order; its three flags travel as true and false. */
export interface JobType {
  /**
   * `OrderServiceItem` keeps these three as `Flag`, so they have to be turned into booleans on the
   * way here.
   */
  is_repair: boolean;
  is_observation: boolean;
  is_review: boolean;
  order_id: number;
  service_item_id: number;
  /** The job's id on the order, 0 while it has none. */
  order_service_item_id: number;
  name: string;
}

/**
 * The order of the body's fields for both calls below. The list is needed beside `JobType` because
 * an interface is gone at run time; a field added there belongs here too.
 */
const JOB_TYPE = [
  'is_repair',
  'is_observation',
  'is_review',
  'order_id',
  'service_item_id',
  'order_service_item_id',
  'name',
] as const;
const sendJobType = <Answer>(path: string, job: JobType) =>
  send<Answer>(path, inOrder(job, JOB_TYPE), { base: 'api_ta' });

/**
 * The job goes in with `order_service_item_id` 0 and gets its id from the answer's
 * `order_item_id`; keep that for changing, pricing or deleting the job.
 */
export const addOrderServiceItem = (job: JobType) =>
  sendJobType<{ order_item_id: number; total_mechanics: number }>('order/add_order_service_item', job);
/**
 * For a job that is on the order already, so its `order_service_item_id` must be filled.
 */
export const updateOrderServiceItemJobType = (job: JobType) =>
  sendJobType<unknown>('order/update_order_service_item_job_type', job);
/**
 * Two names for one id: `order_item_id` 41 leaves as `order_service_item_id` 41.
 */
export const deleteOrderServiceItemJob = workshop<unknown, [order_item_id: number]>(
  'order/delete_order_service_item_job',
  ['order_service_item_id'],
);
/** The assignment's id. */
export const addMechanicToServiceItem = workshop<
  unknown,
  [order_id: number, service_item_id: number, mechanic_id: number]
>('mechanic/add_mechanic_to_service_item', ['order_id', 'service_item_id', 'mechanic_id']);
/** The back end reads the assignment's id under this key. */
export const removeMechanicFromServiceItem = workshop<unknown, [order_mechanic_id: number]>(
  'mechanic/remove_mechanic_from_service_item',
  ['service_item_id'],
);
export const updateServiceItemNotes = workshop<unknown, [order_id: number, service_item_id: number, notes: string]>(
  'serviceController/update_notes',
  ['order_id', 'service_item_id', 'notes'],
);
export const getProductByOrder = workshop<OrderProduct[], [order_id: number]>('order/get_order_product_ios', [
  'order_id',
]);
/**
 * The same photos as `getPhotosByOrder` gives, asked with size 600 instead of 200.
 */
export const getOrderPhotos = workshop<OrderPhoto[], [order_id: number]>(
  'order/photos_by_order',
  ['order_id', 'size', 'app_id'],
  { size: 600, app_id: 1 },
);
/**
 * Together with `getTaxRate` it supplies an `OrderLineTax`: the tax's id and name come from here,
 * the rate's id, name and `percent` from there.
 */
export const getTax = workshop<Choice[], [company_id: number]>('tax/get_tax_by_company', ['company_id']);
export const getTaxRate = workshop<(Choice & { percent: Value })[], [company_id: number]>(
  'tax/get_tax_rate_by_company',
  ['company_id'],
);
