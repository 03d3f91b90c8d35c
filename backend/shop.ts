import type { CabysEntry } from '../src/api/cabys';
import type { Combo } from '../src/api/combo';
import type { Client } from '../src/api/customer';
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
import type { SaleBalance, SaleDocument, SaleRequest } from '../src/api/sales';
import type { Company, Permission, SignedInUser } from '../src/api/session';
import type { RestaurantTable } from '../src/api/table';
import type { Appointment } from './clinic/appointments';
import { addAppointments } from './seeds/appointments';
import { addHistory, addRooms, addWaiting } from './seeds/business';
import { addCatalogue, addCombos, cabysCatalogue } from './seeds/catalogue';
import { addGarage } from './seeds/garage';
import { companiesOf, customersOf, usersOf } from './seeds/people';
import { addRegister } from './seeds/registers';
import { addCounter, CURRENCIES, settingOf } from './seeds/settings';
import type { Register } from './shifts';
import { emptyGarage, type Garage } from './workshop/garage';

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
  /** Where this back end is reached: pictures of the workshop come with their full address. */
  address: string;
  /** Uploaded ones by file name, as base64. */
  pictures: Map<string, string>;
  /** A number that no other record has. */
  nextId: () => number;
}

export interface Size {
  /** How many products the first company has, as far as its tables reach. */
  products?: number;
  /** How many entries in price lists they have together. */
  priceListEntries?: number;
}

export function createShop(edition: number, { products = 2000, priceListEntries = products }: Size = {}): Shop {
  let last = 10_000;
  const shop: Shop = {
    edition,
    companies: companiesOf(edition),
    users: usersOf(edition),
    settings: new Map(),
    currencies: CURRENCIES.map((currency) => ({ ...currency })),
    price_lists: [],
    modifiers: [],
    cabys: cabysCatalogue(),
    categories: [],
    products: [],
    combos: [],
    customers: [],
    registers: [],
    lounges: [],
    tables: [],
    printers: [],
    kitchen_printers: [],
    documents: [],
    sales: [],
    appointments: [],
    garage: emptyGarage(),
    address: '',
    pictures: new Map(),
    nextId: () => ++last,
  };
  for (const { id } of shop.companies) {
    shop.settings.set(id, settingOf(edition, id));
    shop.customers.push(...customersOf(id));
    addCatalogue(shop, id, id === 1 ? { products, priceListEntries } : { products: 300, priceListEntries: 300 });
    if (edition === 7) {
      addCombos(shop, id);
      addRooms(shop, id);
    }
    addCounter(shop, id);
    addHistory(shop, id);
    addRegister(shop, id);
    addWaiting(shop, id);
    if (edition !== 7) addAppointments(shop, id);
    if (edition === 1 || edition === 16) addGarage(shop, id);
  }
  return shop;
}
