/*
 * Reads and changes the services that a company offers, down to their items, prices, taxes and car
 * bodies, and puts them on an order or takes them off. New and changed records are posted whole
 * through `send`; the other calls list their keys for `workshop`, where the keys that are not
 * fixed match the arguments by position. Ids link the steps: a service's id opens its items, and
 * an item's id its taxes.
 */
import { send } from '../request';
import type { OrderPackage, PackageStyle, ServicePackage, SubService, SubServiceTax } from './records';
import { ITEM_PER_PAGE, type Page, workshop } from './request';

/** What a company offers: services with their items, prices and taxes, and the vehicles that they are for. */

export const getService = workshop<Page<ServicePackage>, [company_id: number, service_type: number, page: number]>(
  'setting/get_service',
  ['company_id', 'service_type', 'page', 'items_per_page', 'order_by'],
  { items_per_page: ITEM_PER_PAGE, order_by: 0 },
);
export const getServiceItem = workshop<Page<SubService>, [company_id: number, service_id: number, page: number]>(
  'setting/get_service_item',
  ['company_id', 'service_id', 'page', 'items_per_page'],
  { items_per_page: ITEM_PER_PAGE },
);
/**
 * Asks by the item's id, while `deleteServiceItemTax` wants the `id` of a tax row, which is 0
 * until the row is stored.
 */
export const getServiceItemTax = workshop<SubServiceTax[], [service_item_id: number]>('setting/get_service_item_tax', [
  'service_item_id',
]);
/** 1 when it was deleted; so too for a price. */
export const deleteServiceItemTax = workshop<unknown, [id: number]>('service/delete_service_item_tax', ['id']);
export const deleteServiceItemPrice = workshop<unknown, [id: number]>('setting/delete_service_item_price', ['id']);
/** The id of a new item. */
export const addOrUpdateService = (item: SubService) =>
  send<unknown>('setting/add_update_service_item', item, { base: 'api_ta' });
/** The new service's id. */
export const addService = (service: ServicePackage) =>
  send<unknown>('setting/add_service', service, { base: 'api_ta' });
/**
 * Unlike `addOrUpdateService`, which serves new and old items alike, a service has one path for
 * adding and another for changing.
 */
export const updateService = (service: ServicePackage) =>
  send<unknown>('setting/update_service', service, { base: 'api_ta' });
export const deleteServiceItem = workshop<unknown, [id: number]>('setting/delete_service_item', ['id']);
export const deleteService = workshop<unknown, [id: number]>('setting/delete_service', ['id']);
export const getServiceStyle = workshop<PackageStyle[], [service_id: number, company_id: number, page: number]>(
  'setting/get_service_style',
  ['service_id', 'company_id', 'page', 'items_per_page', 'search'],
  { items_per_page: ITEM_PER_PAGE, search: '' },
);
/**
 * The whole array is one argument: `addServiceStyle([a, b])` fills `items` with both rows. Each
 * row's `is_select` says whether the service is for that body.
 */
export const addServiceStyle = workshop<unknown, [items: PackageStyle[]]>('setting/add_service_style', ['items']);
/**
 * `style_id` must be a number, but a vehicle's may be null: the body has to be chosen first.
 */
export const getOrderServicesBySyle = workshop<
  OrderPackage[],
  [company_id: number, order_id: number, service_type: number, style_id: number]
>('service/get_order_services_by_style', ['company_id', 'order_id', 'service_type', 'style_id']);
export const addOrderService = workshop<unknown, [order_id: number, service_id: number]>('service/add_order_service', [
  'order_id',
  'service_id',
]);
export const deleteOrderService = workshop<unknown, [order_id: number, service_id: number]>(
  'service/delete_order_service',
  ['order_id', 'service_id'],
);
