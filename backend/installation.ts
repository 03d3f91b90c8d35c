/*
 * Keeps the installation orders of a shop: lists them page by page, shows one, and adds or changes
 * one. addOrder flattens the nested form it is sent into a stored order, and getOrders and
 * getOrder read those records back with the date rewritten for display. Orders live in the shop's
 * own list, new ones at the front, and that order is what the pages follow.
 */
import { whole } from '../src/api/answers';
import type { InstallationOrder, SentInstallation } from '../src/api/installation';
import { timeFormat } from '../src/core/dates';
import { CATEGORIES } from '../src/installation/record';
import { keepPicture } from './pictures';
import type { Shop, StoredInstallationOrder } from './records';
import type { Body, Routes } from './route';
import { stamp } from './saleRecord';
import { PLANS } from './seeds/installations';

/**
 * Pages count from 0: page 2 with 10 items holds rows 20 to 29. A page past the end is empty.
 */
const pageOf = <Row>(rows: Row[], { page, item_per_page }: Body): Row[] => {
  const first = whole(page) * whole(item_per_page);
  return rows.slice(first, first + whole(item_per_page));
};

/**
 * Expects day and time parted by one space, and turns year-month-day into day/month/year.
 */
const written = (created: string): string => {
  const [day, time] = created.split(' ');
  return `${day.split('-').reverse().join('/')} ${timeFormat(time)}`;
};

function getOrders(body: Body, { installations }: Shop) {
  const { search, created_by, start_date, end_date } = body;
  // An empty creator or search text leaves that filter open. The dates are compared as text, with
  // both end days included.
  const wanted = installations.filter(
    (order) =>
      (!created_by || order.created_by === created_by) &&
      order.order_number.includes(String(search)) &&
      order.created.slice(0, 10) >= String(start_date) &&
      order.created.slice(0, 10) <= String(end_date),
  );
  return pageOf(wanted, body).map((order) => ({
    id: order.id,
    order_number: order.order_number,
    created_at: written(order.created),
    identification_client: order.customer_identification,
    created_by: order.created_by,
  }));
}

function getOrder({ id }: Body, shop: Shop) {
  const found = shop.installations.find((order) => order.id === whole(id));
  if (!found) return { error: 'not_found' };
  // Taking `created` out keeps the stored form from being sent next to the rewritten date.
  const { created, ...order } = found;
  return { order: { ...order, date: written(created) }, path: `${shop.address}/upload/installation/` };
}

/** Photos that are sent with their name stay, the others are new. */
const photosOf = (shop: Shop, imagenes: SentInstallation['imagenes']): InstallationOrder['photos'] =>
  CATEGORIES.flatMap(({ key, category }) =>
    imagenes[key]
      .filter(({ name, photo_url }) => name || photo_url)
      .map(({ name, photo_url }) => ({ category, photo_url: name || (keepPicture(shop, key, photo_url) ?? '') })),
  );

type Serial = { serial: string };

function addOrder(body: Body, shop: Shop) {
  const sent = body as unknown as SentInstallation;
  if (!sent.order_number || !sent.created_by) return { status: 0, note: 'Faltan datos de la orden' };
  const earlier = shop.installations.find(({ id }) => id === whole(sent.id));
  // An id of 0 means a new order; any other must exist, so a change can't turn into a second
  // order.
  if (whole(sent.id) && !earlier) return { status: 0, note: 'La orden ya no existe' };
  // Boxes and cards come as lists, each remaining device as a single entry under its own key.
  const { stb, smartcard, ...devices } = JSON.parse(sent.tecnico_inventario) as Record<'stb' | 'smartcard', Serial[]> &
    Record<string, Serial>;
  const counts = JSON.parse(sent.tecnico_consumibles) as Record<string, { new: number }>;
  // A change keeps the id and time of creation but takes the creator from the form. Devices and
  // counts become plain fields: a key holding { serial: 'A1' } is stored as 'A1', and one holding
  // { new: 3 } as 3. A package that is not among the plans counts as having no internet.
  const order = {
    id: earlier?.id ?? shop.nextId(),
    created: earlier?.created ?? stamp(new Date()),
    created_by: sent.created_by,
    order_number: sent.order_number,
    customer_identification: sent.identification_client,
    order_type: sent.type_order,
    quantity: whole(sent.quantity),
    package_name: sent.package_name,
    is_internet: PLANS.find(({ nombre }) => nombre === sent.package_name)?.is_internet ?? 0,
    stb: stb.map(({ serial }) => serial),
    smartcard: smartcard.map(({ serial }) => serial),
    ...Object.fromEntries(Object.entries(devices).map(([key, { serial }]) => [key, serial])),
    ...Object.fromEntries(Object.entries(counts).map(([key, count]) => [key, count.new])),
    photos: photosOf(shop, sent.imagenes),
  } as StoredInstallationOrder;
  // Changing the stored object in place keeps its position in the list. Fields that the new form
  // doesn't bring keep their earlier values.
  if (earlier) Object.assign(earlier, order);
  else shop.installations.unshift(order);
  // Success answers with the order's id, refusals with 0.
  return { status: order.id, note: `Orden ${order.order_number} registrada` };
}

const FOLDER = 'pos_apiMerontel/public/api/';

/** The order service of a client firm. It asks nobody who he is. */
export const installation: Routes = {
  open: {
    [`${FOLDER}getOrders`]: getOrders,
    [`${FOLDER}getOrder`]: getOrder,
    [`${FOLDER}getPlanes`]: (body) => pageOf(PLANS, body),
    [`${FOLDER}addOrder`]: addOrder,
  },
};
