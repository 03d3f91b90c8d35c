import { whole } from '../api/answers';
import type { addDeviceRepairOrder, DeviceRepairItem, DeviceRepairOrder, DeviceRepairPhoto } from '../api/deviceRepair';
import { UploadPaths } from '../api/paths';
import type { Customer, Value } from '../api/pos';
import { storedPhoto } from '../core/listedPhotos';
import type { PhoneNotice } from '../core/PhoneNotice';
import { currentUser } from '../core/session';
import { isSameText } from '../core/text';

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

export type Body = Parameters<typeof addDeviceRepairOrder>[0];

const customerOf = (order: DeviceRepairOrder): Customer => ({
  id: whole(order.customer_id),
  name: order.customer_name ?? '',
  identification: order.customer_identification,
  email: order.customer_email,
  phone: order.customer_phone,
  photo_url: order.customer_photo_url,
});

export const signedIn = (): Values['user'] => ({ id: currentUser()?.id ?? 0, name: currentUser()?.name ?? '' });

export const valuesOf = (order: DeviceRepairOrder | null, company_index: number): Omit<Values, 'notice'> => ({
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

/** Whether an order says the same as the new one that was sent. */
export const isSame = (order: DeviceRepairOrder, sent: Body): boolean =>
  whole(order.customer_id) === sent.client_id &&
  whole(order.responsable_id) === sent.responsable_id &&
  whole(order.is_done) === sent.is_done &&
  (['title', 'serial_number', 'observation'] as const).every((key) => isSameText(order[key] ?? '', sent[key])) &&
  (order.products ?? []).length === sent.services.length;
