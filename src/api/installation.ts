import { form, request } from './request';

type Value = number | string;

/** A row of the list. */
export interface InstallationOrderSummary {
  id: number;
  order_number: string;
  /** As the service writes it. */
  created_at: string;
  identification_client: string;
  /** Name of the technician. */
  created_by: string;
}

export type DeviceKey = 'imei_internet' | 'sim_imei_internet' | 'lfi_internet' | 'sim_lfi_internet';

export type ConsumableKey = 'eltel' | 'kuband' | 'simple' | 'doble' | 'cable' | 'conectores' | 'grapas' | 'multiswitch';

export interface InstallationOrder extends Record<DeviceKey, string | null>, Record<ConsumableKey, Value | null> {
  id: number;
  order_number: string;
  customer_identification: string;
  order_type: string;
  /** Of set-top boxes. */
  quantity: Value;
  package_name: string | null;
  is_internet: Value;
  stb: (string | null)[];
  smartcard: (string | null)[];
  photos: { category: string; photo_url: string }[];
  created_by: string;
  date: string;
}

export interface StoredInstallation {
  order: InstallationOrder;
  /** Stands before the file name of each photo. */
  path: string;
}

export interface InstallationPlan {
  nombre: string;
  is_internet: Value;
  is_lfi: Value;
}

export interface SerialSlot {
  serial: string;
  /** What the order held when it was loaded. */
  old_serial: string;
}

export interface ConsumableCount {
  new: number;
  old: number;
}

/** Empty, a stored photo with its file `name`, or a new one with its picture in `photo_url`. */
export interface PhotoSlot {
  /** The category's number. */
  id: number;
  image: '' | { uri: string };
  name: string;
  photo_url: string;
}

export type PhotoKey = 'antena' | 'fachada' | 'order' | 'lnb' | 'wires' | 'quality' | 'location' | 'inventory';

export interface SentInstallation {
  id: number;
  created_by: string;
  order_number: string;
  identification_client: string;
  type_order: string;
  quantity: number;
  package_name: string;
  /** JSON texts. */
  tecnico_inventario: string;
  tecnico_consumibles: string;
  imagenes: Record<PhotoKey, PhotoSlot[]>;
}

export interface SavedInstallation {
  /** Above 0 when the order was saved. */
  status?: unknown;
  /** What the service says to the technician. */
  note?: string | null;
}

const FOLDER = 'pos_apiMerontel/public/api/';

/** The client firm's order service: another host, which knows nothing of our accounts. */
export const InstallationOrderApi = (address: string) => ({
  getOrders: request<
    InstallationOrderSummary[],
    [search: string, page: number, items: number, created_by: string, start_date: string, end_date: string]
  >(`${FOLDER}getOrders`, ['search', 'page', 'item_per_page', 'created_by', 'start_date', 'end_date'], { address }),
  getOrder: request<StoredInstallation, [id: number]>(`${FOLDER}getOrder`, ['id'], { address }),
  getPlanes: request<InstallationPlan[], [search: string, page: number, items: number]>(
    `${FOLDER}getPlanes`,
    ['search', 'page', 'item_per_page'],
    { address },
  ),
  addOrder: form<SentInstallation, SavedInstallation>(`${FOLDER}addOrder`, { address, uploads: true })([
    'id',
    'created_by',
    'order_number',
    'identification_client',
    'type_order',
    'quantity',
    'package_name',
    'tecnico_inventario',
    'tecnico_consumibles',
    'imagenes',
  ]),
});
