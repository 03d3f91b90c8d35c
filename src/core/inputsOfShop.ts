import type { CashRegisterStatus } from '../api/cash';
import type { Coupon } from '../api/coupon';
import type { Client } from '../api/customer';
import type { LoungeRow } from '../api/lounge';
import type { ModifierRow } from '../api/modifier';
import type { CabysItem, CompanySetting, Currency, Customer, Flag, SaleLine } from '../api/pos';
import type { CommandPrinterRow, PrinterRow } from '../api/printer';
import type { ProductRow } from '../api/product';
import type { Provider } from '../api/provider';
import type { Choice } from '../api/reference';
import type { WaiterServiceSummary } from '../api/report';
import type { SaleProduct, SaleRow } from '../api/salesHistory';
import type { Company } from '../api/session';
import type { TableRow } from '../api/table';
import type { StaffUser } from '../api/user';
import type { None } from './sceneNone';

/** A line of a sale may know the code alone, without its name and tax. */
export type CabysCode = Pick<CabysItem, 'code'> & Partial<CabysItem>;

/** What the detail shows of a sale or proforma; those kept on the device know no more than this. */
export type ShownSale = Pick<
  SaleRow,
  | 'company_image'
  | 'company_name'
  | 'company_email'
  | 'sale_invoice_number'
  | 'sale_date'
  | 'currency'
  | 'sale_subtotal'
  | 'sale_discount'
  | 'sale_total_tax'
  | 'sale_total'
  | 'sale_exoneration_percent'
  | 'sale_exoneration_total'
  | 'sale_apply_service_tax'
> &
  Partial<Pick<SaleRow, 'sale_total_service_tax'>> & {
    client_name: string | null;
    sale_product_list: Pick<SaleProduct, 'quantity' | 'name' | 'price' | 'selected_taxes'>[];
  };

/** Position, among the stored companies, of the company shown first. */
interface OfCompany {
  company_index: number;
}

interface FromMenuOrScene extends OfCompany {
  /** 0 from the side menu; 1 from a scene that keeps its own company and hears when this one closes. */
  from: number;
}

/** What each scene is opened with. A record to edit is null for a new one. */
export interface ShopInputs {
  splash: None;
  authtype: None;
  login: None;
  pin: None;
  home: None;
  cash: OfCompany;
  openCash: { cash: CashRegisterStatus; company: Pick<Company, 'id'> };
  closeCash: { company_id: number };
  pos: { company: Company };
  kitchen: None;
  offline: { company: Company };
  salesOffline: {
    company: Company;
    currencies: { id: number; symbol: string | null }[];
    setting: { is_electronic_billing_enabled: Flag | null };
  };
  /** A sale without a connection that is to be paid; its amounts are in base currency. */
  payInvoice: {
    company: Company;
    products_invoice: SaleLine[];
    client: Customer | null;
    /** The proforma that is billed with it. */
    proform_id: number | null;
    /** Of a general discount; null when there is none. */
    discount_percent: number | null;
    /** Position of the currency that is shown, among the company's. */
    currency_index: number;
  };
  sales: OfCompany & {
    start_date: string;
    end_date: string;
    /** 0 all, 1 paid at once, 2 on credit, 3 credits still pending, 4 voided. */
    option: number;
  };
  salesDetail: { sale: ShownSale; offline: boolean; proform: boolean };
  salesRefund: OfCompany & { sale: SaleRow };
  salesCredit: { sale: SaleRow };
  collectionList: None;
  customerDetail: { customer_id: number; company: Company };
  category: FromMenuOrScene;
  brand: FromMenuOrScene;
  /** `service` is 0 for products and 1 for services. */
  product: { service: number };
  addProduct: OfCompany & { product: ProductRow | null; service: number };
  modifier: None;
  addModifier: { modifier: ModifierRow | null };
  ingredient: None;
  priceList: None;
  cabys: { cabys: CabysCode | null; modal?: boolean };
  provider: Partial<OfCompany>;
  addProvider: OfCompany & { provider: Provider | null; companies: Company[] };
  viewProvider: { provider: Provider };
  customer: None;
  addCustomer: { customer: Client | null };
  creditPayReport: None;
  productMovementReport: None;
  salesReport: None;
  accountsToCollectReport: None;
  accountsToPayReport: None;
  electronicInvoiceReport: None;
  clientServiceReport: None;
  /** `base_currency` is the symbol alone. */
  clientServiceDetail: { item: WaiterServiceSummary; base_currency: string; currencies: Currency[] };
  profile: None;
  user: Partial<OfCompany>;
  addUser: OfCompany & { user: StaffUser | null };
  setting: FromMenuOrScene;
  companies: None;
  addCompany: { company: Company | null };
  table: None;
  addTable: { table: TableRow | null };
  printer: FromMenuOrScene;
  addPrinter: {
    printer: PrinterRow | null;
    printer_type: Choice[];
    printer_size: Choice[];
    printer_brand: Choice[];
  };
  addPrinterCommand: OfCompany & { printer: CommandPrinterRow | null; printer_size: Choice[] };
  /** 1 invoices, 2 proformas. */
  templates: { invoice_type: 1 | 2 };
  currency: None;
  coupons: Partial<OfCompany>;
  addCoupon: OfCompany & { coupon: Coupon | null };
  lounge: None;
  addLounge: { lounge: LoungeRow | null };
  electronicBilling: None;
}

/** 1: what the scene shows is to be loaded again. */
interface Refresh {
  refresh?: Flag;
}

/** Null when the catalogue was left without a choice. */
interface CabysChoice {
  cabys?: CabysCode | null;
}

/** What a scene may hear from one that closes above it. */
export interface ShopReturns {
  home: Refresh & { refresh_home?: Flag };
  pos: {
    refresh_product?: Flag;
    refresh_category?: Flag;
    refresh_printer?: Flag;
    refresh_setting?: Flag;
    /** Comes with `refresh_setting`. */
    setting?: CompanySetting;
    cabys?: CabysItem | null;
  };
  offline: Refresh;
  sales: Refresh;
  salesRefund: CabysChoice;
  collectionList: Refresh;
  product: { refresh_product?: Flag; cabys?: CabysItem | null };
  addProduct: { refresh_category?: Flag; cabys?: CabysItem | null };
  modifier: Refresh;
  customer: Refresh;
  productMovementReport: CabysChoice;
  table: Refresh;
  printer: Refresh;
  lounge: Refresh;
}
