/*
 * Answers the requests for receiving vehicles: finding orders and customers, opening and changing
 * an order, and keeping its vehicle, parts, photos and signatures. Handlers look records up by id
 * in the shop and change them in place; a missing order is answered with a value such as 0 or an
 * empty list, not an exception. Order and garage share one vehicle object, so a change to it
 * reaches its orders. Changes that the bill copies are followed by keepBill, and order search and
 * lookup run closeBilled first so that paid orders appear as finished.
 */
import { decimal, isSet, whole } from '../../src/api/answers';
import { WorkshopConstants as Is } from '../../src/api/workshop/constants';
import type { OrderPhoto, RepairOrder, Vehicle } from '../../src/api/workshop/records';
import { nameOfUser } from '../documents';
import { keepPicture } from '../pictures';
import type { Shop, StoredOrder } from '../records';
import type { Body, Routes } from '../route';
import { contains, page } from '../search';
import {
  BRANDS,
  contactsOf,
  FUELS,
  INSURERS,
  modelsOf,
  newOrder,
  newVehicle,
  PARTS,
  PHOTO_PLACES,
  TRANSMISSIONS,
  workshopClient,
} from '../seeds/garage';
import { closeBilled, keepBill } from './bill';
import { inCents, orderOf } from './garage';

const text = (value: unknown): string => String(value ?? '').trim();
/**
 * Vehicles can be opened without a plate, so two empty plates must not count as a match. Case and
 * outer spaces are ignored, but new-123 and NEW123 stay different.
 */
const samePlate = (one: unknown, other: unknown) =>
  text(one) !== '' && text(one).toUpperCase() === text(other).toUpperCase();
const fileOf = (address: string | null) => address?.split('/').pop() || null;
/**
 * Takes a bare file name or a full address and keeps the last segment, so an address that was sent
 * out and comes back in an update does not get its folder twice.
 */
const addressOf = (address: string, folder: string, file?: string | null) =>
  file ? `${address}/upload/${folder}/${fileOf(file)}` : '';

const uploaded = (shop: Shop, folder: string, kind: string, hash: unknown): string => {
  const name = keepPicture(shop, kind, hash);
  return name ? `${shop.address}/upload/${folder}/${name}` : '';
};

/**
 * Sums what the bill would ask for: jobs that are repairs, and products. A repair of 1000 taken
 * twice and an observed job of 500 give 2000.00. A product whose amount comes out as NaN adds 0
 * instead of spoiling the sum.
 */
function rowOf(shop: Shop, order: StoredOrder) {
  const { plaque, brand_name, model_name, year, style_photo_url } = order.vehicle;
  const { jobs, products } = order.work;
  return {
    id: order.id,
    order_number: order.order_number,
    step_description: STEPS[order.current_step] ?? 'En proceso',
    created_at: order.created_at,
    client_name: order.client.name ?? '',
    create_by_name: nameOfUser(shop, order.user_id),
    total_repair_price: inCents(jobs.reduce((sum, job) => sum + (job.is_repair ? job.price * job.quantity : 0), 0)),
    total_product_price: inCents(
      products.reduce((sum, { price, quantity }) => sum + (decimal(price) * decimal(quantity) || 0), 0),
    ),
    vehicle: { plaque, brand_name, model_name, year, style_photo_url: fileOf(style_photo_url) },
  };
}

/**
 * Read by rowOf above, which works because handlers run after the module has loaded. A step
 * missing here shows as "En proceso".
 */
const STEPS: Record<number, string> = {
  [Is.STEP_CHOOSE_STYLE]: 'Estilo del vehículo',
  [Is.STEP_CAR_DETAILS]: 'Detalles del vehículo',
  [Is.STEP_CHOOSE_ASSETS]: 'Partes del vehículo',
  [Is.STEP_CHOOSE_PHOTOS]: 'Fotos del vehículo',
  [Is.STEP_DAMAGES]: 'Daños a reparar',
  [Is.STEP_CLIENT_SIGNATURE]: 'Firma del cliente',
  [Is.STEP_PART_CAR_PAINT]: 'Daños del vehículo',
  [Is.STEP_SELECT_CLIENT]: 'Selección del cliente',
  [Is.STEP_CHOOSE_SERVICES]: 'En reparación',
  [Is.STEP_AUTHORIZED]: 'Recepción autorizada',
  [Is.STEP_GENERATE_INVOICE]: 'Listo para facturar',
  [Is.STEP_FINALIZED]: 'Finalizado',
};

/** An order tells its pictures with their full address. */
const visible = ({ address }: Shop, { work: _work, ...order }: StoredOrder): RepairOrder => ({
  ...order,
  client: { ...order.client, photo_url: addressOf(address, 'customer', order.client.photo_url) },
  vehicle: { ...order.vehicle, style_photo_url: addressOf(address, 'style', order.vehicle.style_photo_url) },
});

/** The places to take a picture of, each with its picture, then the pictures that have no place. */
const photosOf = ({ work }: StoredOrder): OrderPhoto[] => [
  ...PHOTO_PLACES.map(
    ({ id, name }) =>
      work.photos.find(({ id_category }) => id_category === id) ?? {
        id: 0,
        id_category: id,
        name_category: name,
        photo_url: '',
        is_enable: 0,
      },
  ),
  ...work.photos.filter(({ id_category }) => !id_category),
];

/**
 * Category 0, also used when none or no number came, means a picture without a place; such
 * pictures pile up, while one for a place replaces the one before under a new id.
 */
function addPhoto(order: StoredOrder, { image_hash, id_photo_category, is_enable }: Body, shop: Shop) {
  const photo_url = uploaded(shop, 'order', 'orden', image_hash);
  const id_category = whole(id_photo_category) || 0;
  const name_category = PHOTO_PLACES.find(({ id }) => id === id_category)?.name ?? '';
  const photo = { id: shop.nextId(), id_category, name_category, photo_url, is_enable: whole(is_enable) || 0 };
  // A place holds one picture.
  if (id_category) order.work.photos = order.work.photos.filter((other) => other.id_category !== id_category);
  order.work.photos.push(photo);
  return { id: photo.id, photo_url };
}

/**
 * Makes the handler for one picture field of an order, so both requests share their checks.
 * Without an order or an image it answers 0 and leaves the stored picture alone.
 */
function signed(field: 'client_signature_photo' | 'straightening_painting_url', folder: string) {
  return ({ order_id, image_hash }: Body, shop: Shop) => {
    const order = orderOf(shop, order_id);
    if (!order || !image_hash) return 0;
    order[field] = uploaded(shop, folder, 'firma', image_hash);
    return order[field];
  };
}

/** Reception of vehicles and their orders. */
export const workshopOrders: Routes = {
  signedIn: {
    'order/search'({ keyword, company_id, page: number, status_id, items_per_page }, shop) {
      // Closes paid orders before the status filter, or they would still be listed under their old
      // status.
      closeBilled(shop);
      // Company and status pass through whole on both sides, so a number and its text compare as
      // equal. The reversal puts the latest order first and touches the filtered copy, not the
      // shop's list.
      const rows = shop.garage.orders
        .filter((order) => order.company_id === whole(company_id) && whole(order.status_id) === whole(status_id))
        .map((order) => rowOf(shop, order))
        .filter(({ order_number, client_name, vehicle }) =>
          contains(keyword, order_number, client_name, vehicle.plaque, vehicle.brand_name, vehicle.model_name),
        )
        .reverse();
      return { result: page(rows, number, whole(items_per_page)) };
    },
    'client/search'({ company_id, keyword, page: number, items_per_page, plaque }, shop) {
      const before = shop.garage.orders.filter(({ vehicle }) => samePlate(vehicle.plaque, plaque));
      const known = new Set(before.map(({ client }) => client.id));
      // An empty plate matches no order, and then the sort leaves the customers as they were
      // stored. It works on the filtered copy, so shop.customers keeps its order too.
      const clients = shop.customers
        .filter((customer) => customer.company_id === whole(company_id))
        .filter(({ name, identification }) => contains(keyword, name, identification))
        // Who came with this vehicle before stands first.
        .sort((one, other) => Number(known.has(other.id)) - Number(known.has(one.id)))
        .map((customer) => ({ ...workshopClient(customer), photo_url: customer.photo_url ?? null }));
      return { result: page(clients, number, whole(items_per_page)) };
    },
    'order/add_client_to_order'({ order_id, client_id }, shop) {
      const order = orderOf(shop, order_id);
      const customer = shop.customers.find(({ id }) => id === whole(client_id));
      if (!order || !customer) return 0;
      order.client = workshopClient(customer);
      // The client's name is copied onto the bill, so a bill already waiting has to be written
      // again.
      keepBill(shop, order);
      return 1;
    },
    'order/find_by_id_ios'({ id }, shop) {
      // A paid order has to be closed before it is read, or it would come back at the billing
      // step.
      closeBilled(shop);
      const order = orderOf(shop, id);
      return order ? visible(shop, order) : { error: 'not_found' };
    },
    'order/add'({ company_id, vehicle_id }, shop, user) {
      // Id 0 or none asks for a new vehicle with an empty plate; an id that matches nothing opens
      // no order.
      const vehicle = whole(vehicle_id)
        ? shop.garage.vehicles.find(({ id }) => id === whole(vehicle_id))
        : newVehicle(shop, '');
      if (!vehicle) return 0;
      if (!shop.garage.vehicles.includes(vehicle)) shop.garage.vehicles.push(vehicle);
      const order = newOrder(shop, whole(company_id), vehicle, user.id);
      shop.garage.orders.push(order);
      return order.id;
    },
    'order/update_order_basic_data'(body, shop) {
      const order = orderOf(shop, body.id);
      if (!order) return 0;
      // Client and vehicle have requests of their own; the rest is kept as it comes, whatever it is.
      const { id: _id, client: _client, vehicle: _vehicle, work: _work, ...fields } = body;
      Object.assign(order, fields);
      // After the assignment, because keepBill goes by the new current_step: at the billing step
      // it writes the bill, at another it withdraws it.
      keepBill(shop, order);
      return 1;
    },
    'order/send_email_pay': ({ order_id }, shop) => (orderOf(shop, order_id)?.client.email ? 1 : 0),
    'order/send_order_email': ({ order_id }, shop) => (orderOf(shop, order_id)?.client.email ? 1 : 0),

    'search/add_task_result'({ plaque }, shop) {
      const vehicle = shop.garage.vehicles.find((candidate) => samePlate(candidate.plaque, plaque));
      if (!vehicle) return { type: Is.SEARCH_RESULT_NOT_FOUND, vehicle_id: 0 };
      // Compares the objects themselves, as an order holds the garage's own vehicle. Only a
      // pending order counts as open; with finished or cancelled ones the answer is an existing
      // vehicle.
      const open = shop.garage.orders.some(
        (order) => order.vehicle === vehicle && whole(order.status_id) === Is.ORDER_STATUS_PENDING,
      );
      const type = open ? Is.SEARCH_RESULT_EXISTING_ORDER : Is.SEARCH_RESULT_EXISTING_VEHICLE;
      return { type, vehicle_id: vehicle.id };
    },
    'vehicle/add'({ plaque }, shop) {
      const vehicle = newVehicle(shop, String(plaque));
      shop.garage.vehicles.push(vehicle);
      return { result: vehicle.id };
    },
    'vehicle/update'(body, shop) {
      const vehicle = shop.garage.vehicles.find(({ id }) => id === whole(body.id));
      if (!vehicle) return 0;
      // Changed in place: a new object would cut the link to the orders that hold this one.
      Object.assign(vehicle, body as Partial<Vehicle>);
      // The bill holds copies of plate, brand and model, so waiting bills are written again; an
      // order that was billed meanwhile is closed by keepBill instead.
      for (const order of shop.garage.orders.filter((candidate) => candidate.vehicle === vehicle)) {
        if (order.current_step === Is.STEP_GENERATE_INVOICE) keepBill(shop, order);
      }
      return 1;
    },
    'vehicle/get_vehicle_transmission': () => TRANSMISSIONS,
    'vehicle/get_vehicle_fuel': () => FUELS,
    'vehicle/get_insurance_policy': () => INSURERS,
    'client/get_insurance_contact_oder': ({ insurance_policy_id }) => contactsOf(whole(insurance_policy_id)),
    'brand/get_brands': ({ search, page: number, items_per_page }) =>
      page(
        BRANDS.filter(({ name }) => contains(search, name)),
        number,
        whole(items_per_page),
      ),
    'model/get_models': ({ brand_id, search, page: number, items_per_page }) =>
      page(
        modelsOf(whole(brand_id)).filter(({ name }) => contains(search, name)),
        number,
        whole(items_per_page),
      ),
    'style/all': (_body, shop) => shop.garage.styles,

    'asset/all': () => PARTS,
    'order/get_assets_by_order': ({ order_id }, shop) => orderOf(shop, order_id)?.work.parts ?? [],
    'order/add_asset'({ order_id, asset_id, status_id }, shop) {
      const part = PARTS.find(({ id }) => id === whole(asset_id));
      const order = orderOf(shop, order_id);
      if (!part || !order) return 0;
      const order_asset_id = shop.nextId();
      // A copy of the shared part with an id of its own, so its status and quantity belong to this
      // order and the same part can be added twice.
      order.work.parts.push({ ...part, order_asset_id, status_id: whole(status_id), quantity: 0 });
      return order_asset_id;
    },
    'order/update_asset'({ order_asset_id, status_id, quantity }, shop) {
      // The request names no order, so the parts of all orders are searched; the id from nextId is
      // what tells them apart.
      const parts = shop.garage.orders.flatMap(({ work }) => work.parts);
      const part = parts.find((candidate) => candidate.order_asset_id === whole(order_asset_id));
      if (part) Object.assign(part, { status_id: whole(status_id), quantity });
      return part ? 1 : 0;
    },
    'order/remove_asset'({ order_id, order_asset_id }, shop) {
      const work = orderOf(shop, order_id)?.work;
      const left = work?.parts.filter((part) => part.order_asset_id !== whole(order_asset_id));
      if (!work || !left || left.length === work.parts.length) return 0;
      work.parts = left;
      return 1;
    },

    'order/photos_by_order'({ order_id }, shop) {
      const order = orderOf(shop, order_id);
      return order ? photosOf(order) : [];
    },
    'order/add_photo_ios'(body, shop) {
      const order = orderOf(shop, body.order_id);
      return order && body.image_hash ? addPhoto(order, body, shop) : { id: 0, photo_url: '' };
    },
    'order/remove_photo'({ order_photo_id }, shop) {
      // Here too the picture's id is all there is to go by. The answer is 1 even if no picture had
      // it.
      for (const { work } of shop.garage.orders) {
        work.photos = work.photos.filter(({ id }) => id !== whole(order_photo_id));
      }
      return 1;
    },
    'order/update_repair_order_photo'({ id, is_enable }, shop) {
      // flatMap makes a new list of the same photo objects, so the change below reaches the order.
      const photo = shop.garage.orders
        .flatMap(({ work }) => work.photos)
        .find((candidate) => candidate.id === whole(id));
      if (photo) photo.is_enable = isSet(is_enable) ? 1 : 0;
      return photo ? 1 : 0;
    },
    'order/update_client_signature': signed('client_signature_photo', 'signature'),
    'straightening_painting/update_straightening_painting_img': signed(
      'straightening_painting_url',
      'straightening_painting',
    ),
  },
};
