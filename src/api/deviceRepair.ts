import type { Flag, Product, Value } from './pos';
import { form, request } from './request';
import type { DocumentLine } from './table';

/** An item of an order: the catalogue's own, with what was done to the device. */
export type DeviceRepairItem = Product & {
  observation: string;
  is_done: Flag;
  cabys_code: string;
};

export interface DeviceRepairOrder {
  id: number;
  /** The reason for the repair. */
  title: string | null;
  company_id: Value;
  company_name: string | null;
  company_currency: string | null;
  customer_id: Value;
  customer_name: string | null;
  customer_identification: string | null;
  customer_email: string | null;
  customer_phone: string | null;
  customer_photo_url: string | null;
  responsable_id: Value;
  responsable_name: string | null;
  responsable_photo_url: string | null;
  device_brand_id: Value | null;
  device_model_id: Value | null;
  serial_number: string | null;
  observation: string | null;
  /** 1: ready to be billed. */
  is_done: Flag;
  /** Base64 of a picture. */
  customer_sign: string | null;
  products: DeviceRepairItem[] | null;
  /** File names. */
  photos: { photo_url: string }[] | null;
}

export interface DeviceRepairPhoto {
  image: { uri: string };
  name: string;
  /** The base64 text of a new one, between double quotes. */
  photo_url: string;
  old_photo: string;
  /** 0: to be deleted. */
  is_active: 0 | 1;
  new: 0 | 1;
}

interface Changed {
  state: unknown;
  orders: DeviceRepairOrder[];
}

const ofOrder = ['id', 'company_id'];

/** All orders come at once, with their signatures: they are waited for as long as more of them arrives. */
const LONG = { arriving: () => undefined };

export const getDeviceRepairOrder = request<DeviceRepairOrder[], [company_id: number]>(
  'deviceRepair/getDeviceRepairOrder',
  ['company_id'],
  LONG,
);
/** The order's id. */
export const addDeviceRepairOrder = form<{
  /** 0 for a new one. */
  id: number;
  company_id: number;
  title: string;
  client_id: number;
  device_brand_id: number | null;
  device_model_id: number | null;
  serial_number: string;
  responsable_id: number;
  observation: string;
  services: DeviceRepairItem[];
  images: DeviceRepairPhoto[];
  is_done: number;
  customer_sign: string;
}>('deviceRepair/addDeviceRepairOrder', { uploads: true })([
  'id',
  'company_id',
  'title',
  'client_id',
  'device_brand_id',
  'device_model_id',
  'serial_number',
  'responsable_id',
  'observation',
  'services',
  'images',
  'is_done',
  'customer_sign',
]);
export const deleteDeviceRepairOrder = request<Changed, [id: number, company_id: number]>(
  'deviceRepair/deleteDeviceRepairOrder',
  ofOrder,
  LONG,
);
export const finishDeviceRepairOrder = request<Changed, [id: number, company_id: number]>(
  'deviceRepair/finishDeviceRepairOrder',
  ofOrder,
  LONG,
);

/** An order as the sale screen bills it: its row is the whole document. */
export type DeviceRepairRow = {
  id: number;
  title: string | null;
  customer_id: number | null;
  customer_name: string | null;
  customer_identification_type: Value | null;
  customer_identification: string | null;
  customer_phone: string | null;
  customer_email: string | null;
  client_is_exempt: Flag | null;
  responsable_name: string | null;
  currency_symbol: string;
  /** None yet when nothing was used. */
  products: DocumentLine[] | null;
};

export const getDeviceRepairOrderPos = request<DeviceRepairRow[], [company_id: number]>(
  'deviceRepair/getDeviceRepairOrderPos',
  ['company_id'],
);
export const deleteDeviceRepairOrderPos = request<
  { state: unknown; device_repair_orders: DeviceRepairRow[] },
  [id: number, company_id: number]
>('deviceRepair/deleteDeviceRepairOrderPos', ofOrder);
