import type { DeviceRepairOrder } from '../api/deviceRepair';
import type { MedicalFile } from '../api/medical';
import type { Flag, Value } from '../api/pos';
import type { Reservation } from '../api/reservation';
import type { Company } from '../api/session';
import type { ConnectionOrder, FailureReport } from '../api/water';
import type { WorkshopConstants } from '../api/workshop/constants';
import type {
  OrderMechanic,
  OrderProduct,
  OrderServiceItem,
  RepairOrder,
  ServicePackage,
  SubService,
} from '../api/workshop/records';
import type { XmlDocumentTree } from '../platform/xml';
import type { None } from './sceneNone';

type Workshop = typeof WorkshopConstants;

/** What product lines are put on: a job, or the order itself with both ids 0. */
export interface ProductOwner {
  id: number;
  /** The job's id on the order. */
  order_item_id?: number | null;
  name: string;
}

interface OfOrder {
  /** The record itself, not a copy: what a scene changes in it, the scene below sees too. */
  order: RepairOrder;
}

interface OfJob extends OfOrder {
  service_item: OrderServiceItem;
}

interface OfService extends OfOrder {
  service: { id: number; name: string };
}

interface OrderList {
  /** One of the `ORDER_STATUS_` values. */
  status_id: number;
  title: string;
}

interface FieldWork<Item> {
  item: Item;
  /** Whose list it stands in: there the scene looks up what became of a request without an answer. */
  company_id: number;
}

/** What each scene is opened with. A record to edit is null for a new one. */
export interface TradeInputs {
  documentsReception: None;
  documentDetail: { json: XmlDocumentTree };
  xmlcontent: { xml: string };
  resendDocuments: None;
  purchase: None;
  addPurchase: None;
  prorrata: None;
  /** Without a company it shows the first one. */
  reservation: { company_id?: number | null };
  addReservation: {
    company_index: number;
    /** Day of a new appointment, YYYY-MM-DD; null for today. */
    date: string | null;
    reservation: Reservation | null;
  };
  reservationDetail: { reservation: Reservation; company: Company };
  /** A consultation has the id of its appointment. */
  medicalConsultation: { consult_id: Value };
  medicalFiles: None;
  medicalFile: { file: MedicalFile };
  /** `id` is the consultation's; `pacient` is the patient's name. */
  fileConsultation: { id: number; pacient: string; gender: Value };
  failure: FieldWork<FailureReport>;
  disconnection: FieldWork<ConnectionOrder>;
  reconnection: FieldWork<ConnectionOrder>;
  /** 0 for a new order. */
  addOrder: { id: number };
  orderDetail: { id: number };
  reception: OrderList;
  carReceptionMain: OfOrder;
  carRepair: OfOrder;
  serviceStatus: OfJob;
  productsOrder: OfOrder & { service_item: ProductOwner };
  /** Without a product it is one that the catalogue doesn't have; without an owner it goes on the order itself. */
  productOrder: OfOrder & { product: OrderProduct | null; service_item: ProductOwner | null };
  /** Without a job it has nobody to show. */
  payMechanic: Partial<OfJob>;
  serviceItem: OfService;
  /** Assigns mechanics to a job, or picks the one responsible for a product line. */
  mechanic:
    | (OfJob & { action: Workshop['ACTION_SERVICE_ITEM'] })
    | (OfOrder & { action: Workshop['ACTION_MECHANIC']; product: OrderProduct });
  servicePrice: OfJob;
  summary: OfOrder;
  carPartsMain: OfOrder;
  serviceSetting: { title: string; service_type: number };
  serviceItemSetting: { service: ServicePackage; company_id: number; service_type: number };
  serviceItemForm: { serviceItem: SubService; company_id: number };
  serviceStyle: { service: ServicePackage; company_id: number };
  carwhasList: OrderList;
  summaryCarwash: OfOrder;
  carReceptionCarwash: OfOrder & { company: Company };
  carwash: OfOrder;
  carDetailsMain: OfOrder;
  carStyleMain: OfOrder;
  serviceItemCarWash: OfService;
  carPartsCarwash: OfOrder;
  deviceOrders: None;
  addDeviceOrder: {
    order: DeviceRepairOrder | null;
    company_index: number;
    /** 0 the whole form; 1 only the order's tasks. */
    from: 0 | 1;
  };
}

/** 1: what the scene shows is to be loaded again. */
interface Refresh {
  refresh?: Flag;
}

/** What a scene may hear from one that closes above it. */
export interface TradeReturns {
  reservation: Refresh;
  reception: Refresh;
  carRepair: Refresh & { action?: Workshop['ACTION_SERVICE_ITEM'] };
  productsOrder: Refresh & {
    action?: Workshop['ACTION_PRODUCT' | 'ACTION_MECHANIC'];
    /** Comes with `ACTION_MECHANIC`. */
    mechanic?: OrderMechanic;
  };
  serviceItem: Refresh & { action?: Workshop['ACTION_PRODUCT'] };
  summary: Refresh & { action?: Workshop['ACTION_PRODUCT' | 'ACTION_SERVICE_ITEM' | 'ACTION_PART_CAR'] };
  serviceSetting: Refresh;
  serviceItemSetting: Refresh;
  carwhasList: Refresh;
  summaryCarwash: Refresh & {
    action?: Workshop[
      | 'ACTION_PRODUCT'
      | 'ACTION_SERVICE_ITEM'
      | 'ACTION_PART_CAR'
      | 'ACTION_CAR_DETAILS'
      | 'ACTION_STYLE'];
    /** The changed order; comes with `ACTION_CAR_DETAILS` and `ACTION_STYLE`. */
    order?: RepairOrder;
  };
  carwash: Refresh & { action?: Workshop['ACTION_SERVICE_ITEM'] };
  serviceItemCarWash: Refresh & { action?: Workshop['ACTION_PRODUCT'] };
  deviceOrders: Refresh;
  addDeviceOrder: { refresh_brand?: Flag };
}
