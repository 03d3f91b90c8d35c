import type { DocumentClient, DocumentCurrency } from './order';
import type { Flag, Value } from './pos';
import { request } from './request';
import type { DocumentLine } from './table';

/** What workshops, clinics and repair shops have done, as the sale screen bills it. */

/** A workshop's order: its row is the head, the lines come by themselves. */
export type RepairOrderRow = DocumentClient &
  DocumentCurrency & {
    id: number;
    order_number: Value;
    date: string;
    brand: string | null;
    model: string | null;
    style: string | null;
    year: Value | null;
    plaque: string | null;
    /** Of the vehicle. */
    color: string | null;
    total_service: Value;
    total_product: Value;
    discount_percent: Value;
  };

/** The sale screen asks for those of all currencies until today. */
export const getRepairOrders = request<RepairOrderRow[], [company_id: number, search: string, end_date: string]>(
  'repairOrders/getRepairOrders',
  ['company_id', 'search', 'currency_id', 'start_date', 'end_date'],
  { fixed: { currency_id: 0, start_date: '' } },
);
export const getRepairOrder = request<DocumentLine[], [order_id: number]>('repairOrders/getRepairOrder', ['order_id']);
export const deleteRepairOrder = request<
  { state: unknown; repair_orders: RepairOrderRow[] },
  [order_id: number, company_id: number, search: string, end_date: string]
>('repairOrders/deleteRepairOrder', ['order_id', 'company_id', 'search', 'start_date', 'end_date'], {
  fixed: { start_date: '' },
});

export type ConsultationRow = {
  id: number;
  client_name: string | null;
  responsable_name: string | null;
  /** In base currency. */
  total: Value;
  date: string;
};

/** An appointment; its services are what is billed. */
export interface Reservation extends DocumentClient {
  services: DocumentLine[];
}

export const getMedicalConsultationPos = request<ConsultationRow[], [company_id: number, search: string]>(
  'medical/getMedicalConsultationPos',
  ['company_id', 'search'],
);
export const getReservation = request<Reservation, [id: number]>('reservation/getReservation', ['id']);
/** Answers the list that belongs to `from`: 0 the agenda's day, 1 the consultations of the sale screen. */
export const deleteReservation = request<
  { state: unknown; items: ConsultationRow[] },
  [id: number, from: 0 | 1, date: string, company_id: number]
>('reservation/deleteReservation', ['id', 'from', 'date', 'company_id']);

/** A device's order: its row is the whole document. */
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
>('deviceRepair/deleteDeviceRepairOrderPos', ['id', 'company_id']);
