import type { CabysEntry } from '../src/api/cabys';
import type { CashRegisterStatus } from '../src/api/cash';
import type { Combo } from '../src/api/combo';
import type { Client } from '../src/api/customer';
import type { DeviceRepairItem } from '../src/api/deviceRepair';
import type { InstallationOrder } from '../src/api/installation';
import type { ConsultationRecord, Patient } from '../src/api/medical';
import type {
  Category,
  CompanySetting,
  Currency,
  KitchenPrinter,
  Lounge,
  Modifier,
  Printer,
  Product,
  SaleLine,
  Value,
} from '../src/api/pos';
import type { PriceListRow } from '../src/api/priceList';
import type { TicketPrintRecord } from '../src/api/print';
import type { SaleRequest } from '../src/api/registerSale';
import type { ServiceLine } from '../src/api/reservation';
import type { SaleDocument } from '../src/api/saleDocument';
import type { SaleBalance } from '../src/api/salesHistory';
import type { Company, Permission, SignedInUser } from '../src/api/session';
import type { RestaurantTable } from '../src/api/table';
import type { ConnectionOrder, FailureReport, Subscriber } from '../src/api/water';
import type {
  OrderPart,
  OrderPhoto,
  OrderProduct,
  RepairOrder,
  ServicePackage,
  SubService,
  Vehicle,
  VehicleStyle,
} from '../src/api/workshop/records';

export interface User extends Omit<SignedInUser, 'date'> {
  password: string;
  pin: string;
  companies: number[];
  permission: Permission[];
}

type Unprefixed<Record, Prefix extends string> = {
  [Key in keyof Record as Key extends `${Prefix}${infer Rest}` ? Rest : never]: Record[Key];
};

/** What a company has chosen for selling, for its receipts and for its A4 pages. */
export type Setting = CompanySetting & SaleDocument['setting'] & Unprefixed<TicketPrintRecord, 'setting_'>;

type OfCompany<Fields> = Fields & { company_id: number };

export type StoredProduct = Product & { sub_category_id: number };
/** A practice's patients have a history, and persons to call. */
export type StoredCustomer = OfCompany<Client & { address: string }> &
  Partial<Pick<Patient, 'contacts'> & Pick<ConsultationRecord, 'medical_history'>>;
type StoredTable = OfCompany<
  Omit<RestaurantTable, 'rest_table_name' | 'order_id' | 'has_order' | 'seller_name' | 'client_name' | 'total'>
> & { lounge_id: number };

/** The tabs of the sale screen whose rows wait to be billed. */
export type DocumentKind =
  'orders' | 'tables' | 'take_away' | 'consultations' | 'proforms' | 'device_repair_orders' | 'repair_orders';

export type DocumentTotals = Record<'subtotal' | 'discount' | 'total_tax' | 'total_service_tax' | 'total', number>;

/** Anything that waits to be billed; it is gone once that is done. */
export interface OpenDocument {
  id: number;
  company_id: number;
  kind: DocumentKind;
  date: string;
  user_id: number;
  client_id: number | null;
  client_name: string | null;
  /** Of somebody who is not among the customers. */
  client_email?: string | null;
  discount_percent: Value;
  apply_service_tax: Value;
  currency_id: number;
  /** As it was when the document was made; without it the present one. */
  currency_exchange?: Value;
  price_list_id?: number;
  /** Of a proforma: its last day, and whether the customer holds the goods already. */
  due_date?: string;
  consignment?: boolean;
  lines: SaleLine[];
  /** What the lines came to when they were sent: that stays, whatever their price list says by now. */
  totals?: DocumentTotals;
  /** Of a restaurant order: its table, and the passing name given to that. */
  table_id?: number;
  rest_table_name?: string;
  /** What the list says of a repair: the vehicle or the device. */
  about?: Record<string, string>;
}

/** A registered sale: the request, with what the back end added. */
export interface Sale extends SaleRequest {
  id: number;
  invoice_number: number;
  date: string;
  user_id: number;
  lines: SaleLine[];
  /** An amount of the sale, divided by this, is in the company's own currency. */
  rate: number;
  /** Name of the restaurant table that it came from. */
  rest_table_name: string;
  /** What is still owed, in the sale's currency. */
  balance: number;
  /** The latest first. */
  payments: SaleBalance[];
  /** The tax authority's number and key, once there is an electronic document. */
  number_hacienda: string;
  key_hacienda: string;
}

/** Everything that the back end knows, made anew at each start. */
export interface Shop {
  edition: number;
  companies: Company[];
  users: User[];
  settings: Map<number, Setting>;
  currencies: Currency[];
  price_lists: PriceListRow[];
  modifiers: OfCompany<Modifier>[];
  cabys: CabysEntry[];
  categories: Category[];
  products: StoredProduct[];
  combos: OfCompany<Combo>[];
  customers: StoredCustomer[];
  registers: Register[];
  lounges: Lounge[];
  tables: StoredTable[];
  printers: OfCompany<Printer & { name?: string }>[];
  kitchen_printers: OfCompany<KitchenPrinter & { name?: string }>[];
  documents: OpenDocument[];
  sales: Sale[];
  appointments: Appointment[];
  garage: Garage;
  repairs: DeviceRepair[];
  water: Waterworks;
  /** The latest first. */
  installations: StoredInstallationOrder[];
  /** Where this back end is reached: pictures of the workshop come with their full address. */
  address: string;
  /** Uploaded ones by file name, as base64. */
  pictures: Map<string, string>;
  /** A number that no other record has. */
  nextId: () => number;
}

/** A register with what has been counted in it. */
export interface Register extends CashRegisterStatus {
  id: number;
  company_id: number;
  name: string;
  /** Who works at it; null while nobody was chosen. */
  user_id: number | null;
  /** When it was opened or closed last. */
  date: string;
  open_balance: number;
  /** The shift began after the record with this number. */
  since: number;
}

/** An appointment; in a doctor's practice it has a consultation of the same number once it was started. */
export interface Appointment {
  id: number;
  company_id: number;
  title: string;
  responsable_id: number;
  client_id: number;
  /** YYYY-MM-DD HH:MM:SS */
  start_date: string;
  end_date: string;
  creation_date: string;
  observation: string;
  services: ServiceLine[];
  is_active: number;
  is_confirm: number;
  is_started: number;
  is_done: number;
  consultation?: ConsultationRecord;
}

export interface StoredSubscriber extends Subscriber {
  zone_id: number;
  /** Nobody can read its meter any more. */
  is_removed: boolean;
}

type OfZone<Work> = Omit<Work, 'zone'> & { company_id: number; zone_id: number };
export type StoredFailure = OfZone<FailureReport> & { responsable_id: number };
export type StoredOrderOfService = OfZone<ConnectionOrder> & { responsable_id: number };

export interface StoredInstallationOrder extends Omit<InstallationOrder, 'date'> {
  /** YYYY-MM-DD HH:MM:SS */
  created: string;
}

interface Waterworks {
  zones: { id: number; name: string }[];
  subscribers: StoredSubscriber[];
  /** A meter is read once in a month of the calendar, and otherwise once in 15 days. */
  takes_monthly?: boolean;
  /** Those taken since the start. */
  readings: { subscriber: StoredSubscriber; measure: number; date: string; observation: string }[];
  failures: StoredFailure[];
  disconnections: StoredOrderOfService[];
  reconnections: StoredOrderOfService[];
  /** What was told of the work when it ended. */
  done: { id: number; observation: string; images: { image: string }[] }[];
}

/** A device that was handed over to be repaired. */
export interface DeviceRepair {
  id: number;
  company_id: number;
  title: string;
  client_id: number;
  responsable_id: number;
  device_brand_id: number | null;
  device_model_id: number | null;
  serial_number: string;
  observation: string;
  products: DeviceRepairItem[];
  /** File names. */
  photos: string[];
  /** 1: it waits at the register, until it is billed. */
  is_done: number;
  customer_sign: string;
}

/** A mechanic on a job. */
export interface Assignment {
  id: number;
  mechanic_id: number;
  status_id: number;
  hours: number;
  minutes: number;
}

/** A service's item as work on an order. */
export interface StoredJob {
  order_item_id: number;
  /** As it was agreed: what the company changes or deletes afterwards stays on the order. */
  item: SubService;
  service: StoredService;
  is_repair: number;
  is_observation: number;
  is_review: number;
  notes: string;
  price_id: number;
  /** Of one, with taxes. */
  price: number;
  quantity: number;
  mechanics: Assignment[];
}

export type StoredOrderProduct = OrderProduct & { order_service_item_id: number };

export interface StoredOrder extends RepairOrder {
  created_at: string;
  user_id: number;
  /** What the order's other requests bring; the order itself travels without it. */
  work: {
    parts: OrderPart[];
    photos: OrderPhoto[];
    jobs: StoredJob[];
    products: StoredOrderProduct[];
    /** Its bill waits there, or has been paid since anybody looked. */
    atRegister?: boolean;
  };
}

export interface StoredService extends ServicePackage {
  company_id: number;
  service_type: number;
  photo_url: string | null;
  /** Bodies that it is offered for. */
  styles: number[];
  items: SubService[];
}

export interface Mechanic {
  id: number;
  company_id: number;
  name: string;
  email: string;
  photo_url: string | null;
}

/** What a workshop or a car wash keeps beside its shop. */
export interface Garage {
  orders: StoredOrder[];
  vehicles: Vehicle[];
  styles: VehicleStyle[];
  services: StoredService[];
  mechanics: Mechanic[];
}
