/*
 * Gives the calls that take a workshop order from the search for a plate through its reception to
 * the mails about it. Calls built with `workshop` list their body keys; those that are not fixed
 * match the arguments by position, so both lists have to change together. Calls whose body is a
 * ready object, or empty, use `send` and name the base `api_ta` themselves. No state is kept here:
 * the caller carries ids along, such as the `vehicle_id` of a plate into `addOrder`. Answers typed
 * `unknown` must be narrowed before use.
 */
import type { Choice } from '../reference';
import { send } from '../request';
import type {
  OrderPart,
  OrderPhoto,
  RepairOrder,
  RepairOrderListItem,
  Vehicle,
  VehiclePart,
  VehicleStyle,
  WorkshopClient,
} from './records';
import { ITEM_PER_PAGE, type Page, workshop } from './request';

/** Orders, their reception and their vehicles. */

export const getRepairOrders = workshop<
  Page<RepairOrderListItem>,
  [keyword: string, company_id: number, page: number, status_id: number, is_carwash: number]
>('order/search', ['keyword', 'company_id', 'page', 'items_per_page', 'status_id', 'user_id', 'is_carwash', 'slug'], {
  items_per_page: ITEM_PER_PAGE,
  user_id: 0,
  slug: '',
});
/**
 * The fixed `items_per_page` stands between `page` and `plaque` and takes no argument:
 * `getClients(5, 'ana', 1, 'P1')` fills company 5, keyword 'ana', page 1, 30 rows and plate 'P1'.
 */
export const getClients = workshop<
  Page<WorkshopClient>,
  [company_id: number, keyword: string, page: number, plaque: string]
>('client/search', ['company_id', 'keyword', 'page', 'items_per_page', 'plaque', 'see_more'], {
  items_per_page: ITEM_PER_PAGE,
  see_more: 1,
});
/** Done when it answers the number 1. */
export const addCustomerOrder = workshop<unknown, [order_id: number, vehicle_id: number, client_id: number]>(
  'order/add_client_to_order',
  ['order_id', 'vehicle_id', 'client_id'],
);
/**
 * The company comes before the order. Both are numbers, so the compiler does not notice a swap.
 */
export const getRepairOrderById = workshop<RepairOrder, [company_id: number, id: number]>(
  'order/find_by_id_ios',
  ['company_id', 'id', 'size'],
  { size: 0 },
);
export const getStyleAll = workshop<VehicleStyle[]>('style/all', ['app_id'], { app_id: 1 });
/**
 * The parts to choose from, whatever the order; `getAssetsByOrder` gives those that one order has.
 */
export const getCarParts = workshop<VehiclePart[]>('asset/all', ['app_id'], { app_id: 1 });
export const getAssetsByOrder = workshop<OrderPart[], [order_id: number]>('order/get_assets_by_order', ['order_id']);
/** The part's new `order_asset_id`. */
export const addAsset = workshop<unknown, [order_id: number, asset_id: number, status_id: number]>('order/add_asset', [
  'order_id',
  'asset_id',
  'status_id',
]);
/**
 * Wants the `order_asset_id` that `addAsset` answered, not the part's own `id`.
 */
export const deleteAsset = workshop<unknown, [order_id: number, order_asset_id: number]>('order/remove_asset', [
  'order_id',
  'order_asset_id',
]);
export const updateAsset = (part: VehiclePart) => send<unknown>('order/update_asset', part, { base: 'api_ta' });
/**
 * Goes out whole, so pass the vehicle that came with the order, with its changes, and not an
 * object of the changed fields alone.
 */
export const updatedVehicle = (vehicle: Vehicle) => send<unknown>('vehicle/update', vehicle, { base: 'api_ta' });
/** The whole order as it is now; 1 when it was saved. */
export const updatedOrderBasicData = (order: RepairOrder) =>
  send<unknown>('order/update_order_basic_data', order, { base: 'api_ta' });
/**
 * `getOrderPhotos` asks the same path with size 600; 200 here equals what `addPhotosByOrder`
 * sends.
 */
export const getPhotosByOrder = workshop<OrderPhoto[], [order_id: number]>(
  'order/photos_by_order',
  ['order_id', 'app_id', 'size'],
  { app_id: 1, size: 200 },
);
/**
 * Takes a photo's place apart because the body names the category differently: `id_category` 3
 * leaves as `id_photo_category` 3. The place's own `id` and `photo_url` stay behind; the answer
 * brings new ones, which `removePhotoOrder` needs.
 */
export const addPhotosByOrder = (
  { image_hash, id_category, is_enable }: Partial<OrderPhoto> & { image_hash: string },
  order_id: number,
) =>
  send<{ id: number; photo_url: string }>(
    'order/add_photo_ios',
    { order_id, image_hash, id_photo_category: id_category, is_enable, size: 200 },
    { base: 'api_ta' },
  );
export const removePhotoOrder = workshop<unknown, [order_photo_id: number, photo_url: string]>('order/remove_photo', [
  'order_photo_id',
  'photo_url',
]);
export const updateRepairOrderPhoto = workshop<unknown, [id: number, is_enable: number]>(
  'order/update_repair_order_photo',
  ['id', 'is_enable'],
);
/** What is known of a plate: one of the `SEARCH_RESULT_` values. */
export const addTaskResult = workshop<{ type: unknown; vehicle_id?: number | null }, [plaque: string]>(
  'search/add_task_result',
  ['plaque'],
);
/**
 * Only the plate goes in; the other details follow with `updatedVehicle`.
 */
export const addVehicle = workshop<{ result: unknown }, [plaque: string]>('vehicle/add', ['plaque']);
/** The new order's id, or the order with it. */
export const addOrder = workshop<unknown, [company_id: number, vehicle_id: number, is_carwash: number]>(
  'order/add',
  ['company_id', 'vehicle_id', 'client_id', 'is_carwash'],
  { client_id: 0 },
);
/**
 * Asked by page, yet the rows come as a plain array and not under `result`, unlike `getClients`.
 */
export const getBrand = workshop<Choice[], [search: string, page: number]>(
  'brand/get_brands',
  ['app_id', 'search', 'page', 'items_per_page'],
  { app_id: 1, items_per_page: ITEM_PER_PAGE },
);
export const getModelByBrand = workshop<Choice[], [brand_id: number, search: string, page: number]>(
  'model/get_models',
  ['brand_id', 'search', 'page', 'items_per_page'],
  { items_per_page: ITEM_PER_PAGE },
);
/**
 * A function and not a finished promise, so that nothing is sent when the module loads.
 */
export const getTransmission = () => send<Choice[]>('vehicle/get_vehicle_transmission', {}, { base: 'api_ta' });
export const getFuel = () => send<Choice[]>('vehicle/get_vehicle_fuel', {}, { base: 'api_ta' });
export const getInsurancePolicy = () => send<Choice[]>('vehicle/get_insurance_policy', {}, { base: 'api_ta' });
export const getInsuranceContact = workshop<Choice[], [insurance_policy_id: number]>(
  'client/get_insurance_contact_oder',
  ['insurance_policy_id'],
);
/** Both answer the new picture's address. `photo_url` is that of the picture before. */
export const updateOrderClientSignature = workshop<
  unknown,
  [order_id: number, image_hash: string, photo_url: string | null]
>('order/update_client_signature', ['order_id', 'image_hash', 'photo_url']);
/**
 * Takes the same arguments as the signature, so only the path tells the two apart. `photo_url` is
 * null when there was no picture before.
 */
export const updateOrderStraighteningPainting = workshop<
  unknown,
  [order_id: number, image_hash: string, photo_url: string | null]
>('straightening_painting/update_straightening_painting_img', ['order_id', 'image_hash', 'photo_url']);
export const sendEmailPay = workshop<unknown, [order_id: number]>('order/send_email_pay', ['order_id']);
export const sendOrderEmail = workshop<unknown, [order_id: number]>('order/send_order_email', ['order_id']);
