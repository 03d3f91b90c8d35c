/*
 * Keeps the repair orders of devices and, for each finished one, a bill among the shop's open
 * documents under the same id. That pair is the state of an order: unfinished without a bill,
 * finished with one waiting, and over once the bill is gone. Saving and finishing therefore always
 * go through `keepRepairBill`, and deleting drops both. Orders that are over can no longer be
 * listed, changed or deleted here.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import type { DeviceRepairItem, DeviceRepairOrder, DeviceRepairPhoto } from '../src/api/deviceRepair';
import { documentRows } from './documents';
import { lineOf } from './lines';
import { dropDocument, openDocument } from './order';
import { keepPicture } from './pictures';
import type { DeviceRepair, Shop, User } from './records';
import type { Body, Routes } from './route';
import { stamp } from './saleRecord';

/** Whoever has paid has their device back. */
const isOver = (shop: Shop, { id, is_done }: DeviceRepair): boolean =>
  is_done === 1 && !openDocument(shop, 'device_repair_orders', id);

/**
 * Finds an order only under the company it is asked for. A finished one still counts as open while
 * its bill waits.
 */
const openRepair = (shop: Shop, { id, company_id }: Body): DeviceRepair | undefined =>
  shop.repairs.find(
    (repair) => repair.id === whole(id) && repair.company_id === whole(company_id) && !isOver(shop, repair),
  );

/**
 * `client_id` and `photos` are taken out because the row carries them in another form, as
 * `customer_id` and as objects.
 */
function rowOf(shop: Shop, { client_id, photos, ...repair }: DeviceRepair): DeviceRepairOrder {
  const company = shop.companies.find(({ id }) => id === repair.company_id);
  // A customer or user who no longer exists leaves empty fields; the order itself stays in the
  // list.
  const client = shop.customers.find(({ id }) => id === client_id);
  const responsible = shop.users.find(({ id }) => id === repair.responsable_id);
  return {
    ...repair,
    company_name: company?.name ?? '',
    company_currency: company?.currency ?? '₡',
    customer_id: client_id,
    customer_name: client?.name ?? '',
    customer_identification: client?.identification ?? '',
    customer_email: client?.email ?? '',
    customer_phone: client?.phone ?? '',
    customer_photo_url: client?.photo_url ?? null,
    responsable_name: responsible?.name ?? '',
    responsable_photo_url: responsible?.photo_url ?? null,
    photos: photos.map((photo_url) => ({ photo_url })),
  };
}

/** The latest first. */
const ordersOf = (shop: Shop, company_id: unknown): DeviceRepairOrder[] =>
  shop.repairs
    .filter((repair) => repair.company_id === whole(company_id) && !isOver(shop, repair))
    .map((repair) => rowOf(shop, repair))
    .reverse();

/** What is ready waits at the register, with all that was done and used. */
export function keepRepairBill(shop: Shop, repair: DeviceRepair): void {
  const { id, company_id, responsable_id, client_id, title } = repair;
  // Dropping first makes a second save replace the bill instead of adding another, and takes it
  // away when the order is set back to unfinished.
  dropDocument(shop, 'device_repair_orders', id);
  if (repair.is_done !== 1) return;
  // The bill shares the order's id: `isOver` and the deletions find it by that.
  shop.documents.push({
    id,
    company_id,
    kind: 'device_repair_orders',
    date: stamp(new Date()),
    user_id: responsable_id,
    client_id,
    client_name: shop.customers.find((client) => client.id === client_id)?.name ?? null,
    discount_percent: 0,
    apply_service_tax: 0,
    currency_id: 29,
    lines: repair.products.map((item, position) => {
      // The catalogue knows the taxes; the price is the one that was agreed.
      const product = shop.products.find((candidate) => candidate.id === whole(item.id)) ?? item;
      // The agreed price overrides the one of the catalogue. A quantity of 0 is billed as 1, and
      // the lines count from 1.
      return lineOf({ ...product, price: item.price }, decimal(item.quantity) || 1, position + 1);
    }),
    about: { title },
  });
}

/**
 * Photos that are switched off are left out, as are those for which `keepPicture` gives nothing.
 */
const photosOf = (shop: Shop, images: DeviceRepairPhoto[]): string[] =>
  images
    .filter(({ is_active }) => isSet(is_active))
    .flatMap(({ photo_url, old_photo }) => keepPicture(shop, 'dispositivo', photo_url, old_photo) ?? []);

/** An order can move to another of the person's companies. */
function save(body: Body, shop: Shop, { companies }: User): number {
  const isNew = whole(body.id) === 0;
  // Looks through all the person's companies, since the body names the new one. Order 12 of
  // company 1, sent with company 2, is found under 1 and then stored under 2.
  const known = companies.map((company_id) => openRepair(shop, { id: body.id, company_id })).find(Boolean);
  const client = shop.customers.find(({ id }) => id === whole(body.client_id));
  const serial_number = String(body.serial_number ?? '').trim();
  // 0 means refused: no known customer, no serial number, or an id that fits no open order.
  if (!client || !serial_number || (!isNew && !known)) return 0;
  // Built anew from the body, so a field that is not sent is emptied and does not keep its old
  // value. A brand or model of 0 is stored as null.
  const repair: DeviceRepair = {
    id: known?.id ?? shop.nextId(),
    company_id: whole(body.company_id),
    title: String(body.title ?? ''),
    client_id: client.id,
    responsable_id: whole(body.responsable_id),
    device_brand_id: whole(body.device_brand_id) || null,
    device_model_id: whole(body.device_model_id) || null,
    serial_number,
    observation: String(body.observation ?? ''),
    products: body.services as DeviceRepairItem[],
    photos: photosOf(shop, body.images as DeviceRepairPhoto[]),
    is_done: whole(body.is_done),
    customer_sign: String(body.customer_sign ?? ''),
  };
  // Assigning into the stored object keeps its place, and with it the order of the list.
  if (known) Object.assign(known, repair);
  else shop.repairs.push(repair);
  keepRepairBill(shop, repair);
  return repair.id;
}

/**
 * Takes undefined, so that callers can pass on what `openRepair` found. Otherwise it needs the
 * stored object itself: for a copy `indexOf` gives -1, and `splice` would remove the last order.
 */
function remove(shop: Shop, repair: DeviceRepair | undefined): boolean {
  if (!repair) return false;
  dropDocument(shop, 'device_repair_orders', repair.id);
  shop.repairs.splice(shop.repairs.indexOf(repair), 1);
  return true;
}

const rowsToBill = (shop: Shop, company_id: unknown) =>
  documentRows(shop, company_id, 'device_repair_orders').map(
    ({ subtotal: _net, total_tax: _tax, total: _total, ...row }) => row,
  );

export const deviceRepair: Routes = {
  signedIn: {
    'deviceRepair/getDeviceRepairOrder': ({ company_id }, shop) => ordersOf(shop, company_id),
    'deviceRepair/addDeviceRepairOrder': save,
    'deviceRepair/finishDeviceRepairOrder'(body, shop) {
      const repair = openRepair(shop, body);
      // Only an unfinished order can be finished; one that is done already, or not found, gives
      // `false` and leaves its bill alone.
      const state = repair?.is_done === 0;
      if (repair && state) {
        // Must come before the bill is kept, which is made only for a finished order.
        repair.is_done = 1;
        keepRepairBill(shop, repair);
      }
      return { state, orders: ordersOf(shop, body.company_id) };
    },
    'deviceRepair/deleteDeviceRepairOrder': (body, shop) => ({
      state: remove(shop, openRepair(shop, body)),
      orders: ordersOf(shop, body.company_id),
    }),

    'deviceRepair/getDeviceRepairOrderPos': ({ company_id }, shop) => rowsToBill(shop, company_id),
    'deviceRepair/deleteDeviceRepairOrderPos'(body, shop) {
      // Its bill may wait without an order.
      const state = remove(shop, openRepair(shop, body)) || dropDocument(shop, 'device_repair_orders', body.id);
      // Read after the deletion, so the dropped bill is no longer among the rows.
      return { state, device_repair_orders: rowsToBill(shop, body.company_id) };
    },
  },
};
