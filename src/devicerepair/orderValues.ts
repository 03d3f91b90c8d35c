/*
 * Translates a repair order between its three shapes: as listed by the back end, as held in the
 * form, and as sent. `valuesOf` fills the form from an order, or with defaults for a new one, and
 * `bodyOf` turns the form's values into a request. `isSame` runs both sides through `bodyOf`, so
 * that texts and numbers, or blanks at the ends, make no difference.
 */
import { whole } from '../api/answers';
import type { addDeviceRepairOrder, DeviceRepairItem, DeviceRepairOrder, DeviceRepairPhoto } from '../api/deviceRepair';
import { UploadPaths } from '../api/paths';
import type { Customer, Value } from '../api/pos';
import { storedPhoto } from '../core/listedPhotos';
import { isAlike } from '../core/merged';
import type { PhoneNotice } from '../core/PhoneNotice';
import { currentUser } from '../core/session';

/** What the form of a device order holds. */
export interface Values {
  company_index: number;
  title: string;
  customer: Customer | null;
  notice: PhoneNotice;
  device_brand_id: Value | null;
  device_model_id: Value | null;
  serial_number: string;
  /** Who is responsible for the repair. */
  user: { id: Value; name: string };
  observation: string;
  products: readonly DeviceRepairItem[];
  photos: readonly DeviceRepairPhoto[];
  is_done: number;
  customer_sign: string;
}

/** An order as it goes out. */
export type Written = Omit<Values, 'notice'>;

const customerOf = (order: DeviceRepairOrder): Customer => ({
  id: whole(order.customer_id),
  name: order.customer_name ?? '',
  identification: order.customer_identification,
  email: order.customer_email,
  phone: order.customer_phone,
  photo_url: order.customer_photo_url,
});

/**
 * Without a session the id is 0 and the name is empty.
 */
export const signedIn = (): Values['user'] => ({ id: currentUser()?.id ?? 0, name: currentUser()?.name ?? '' });

/**
 * The company comes from the caller, as the order is not asked for it. Without an order the
 * signed-in user becomes responsible; an existing order keeps its own person.
 */
export const valuesOf = (order: DeviceRepairOrder | null, company_index: number): Written => ({
  company_index,
  title: order?.title ?? '',
  customer: order && customerOf(order),
  device_brand_id: order?.device_brand_id ?? null,
  device_model_id: order?.device_model_id ?? null,
  serial_number: order?.serial_number ?? '',
  user: order ? { id: order.responsable_id, name: order.responsable_name ?? '' } : signedIn(),
  observation: order?.observation ?? '',
  products: order?.products ?? [],
  photos: (order?.photos ?? []).map(({ photo_url }) => storedPhoto(UploadPaths.DEVICE_REPAIR_URL, photo_url)),
  is_done: whole(order?.is_done ?? 0),
  customer_sign: order?.customer_sign ?? '',
});

type Body = Parameters<typeof addDeviceRepairOrder>[0];

/**
 * An id of 0 for make or model means that none was chosen and goes out as null. Items and photos
 * are copied into new arrays, because the form's are read-only.
 */
export const bodyOf = (id: number, company_id: number, written: Written): Body => ({
  id,
  company_id,
  title: written.title.trim(),
  client_id: whole(written.customer?.id),
  device_brand_id: whole(written.device_brand_id) || null,
  device_model_id: whole(written.device_model_id) || null,
  serial_number: written.serial_number.trim(),
  responsable_id: whole(written.user.id),
  observation: written.observation.trim(),
  services: [...written.products],
  images: [...written.photos],
  is_done: written.is_done,
  customer_sign: written.customer_sign,
});

/** All that an order says. What stands in the catalogue of its items, and who its people are, may change meanwhile. */
function gist(written: Written) {
  // The zeros stand in for ids that a new order does not have yet. Photos and signature are left
  // out, so they can not decide whether two orders are the same.
  const { images: _images, customer_sign: _sign, services, ...said } = bodyOf(0, 0, written);
  return {
    ...said,
    items: services.map(({ id, quantity, observation, is_done }) => [id, quantity, observation, is_done]),
  };
}

/** Whether an order is what the back end has made of a new one that was sent. */
export const isSame = (order: DeviceRepairOrder, sent: Written): boolean =>
  isAlike(gist(sent), gist(valuesOf(order, sent.company_index)));
