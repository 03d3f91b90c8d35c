import type { DocumentClient, DocumentCurrency } from './order';
import type { Value } from './pos';
import { request } from './request';
import type { DocumentLine } from './table';

/** A workshop's order as the sale screen bills it: its row is the head, the lines come by themselves. */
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
