import type { Value } from './pos';
import { form, request } from './request';
import type { SaleProduct } from './salesHistory';

/** A sold line with what is to be done with it in a refund. All lines travel, ticked or not. */
export interface RefundedProduct extends SaleProduct {
  is_selected: boolean;
  /** A number as it is proposed, a text once it was typed. */
  refund_quantity: Value;
  refund_quantity_error: boolean;
  /** Positions in the lists of reasons and types. */
  reason_index: number;
  refund_type_index: number;
  total_refunded: number;
}

/** The three refunds answer a number above 0 when applied. */
export const addRefundServiceTax = request<
  unknown,
  [sale_id: number, company_id: number, type_index: number, total_refunded: Value, description: string]
>('sales/addRefundServiceTax', [
  'sale_id',
  'company_id',
  'refund_type_service_tax_index',
  'total_refunded',
  'description',
]);
export const addRefundAllItems = form<
  {
    sale_id: number;
    company_id: number;
    reason_index: number;
    refund_type_index: number;
    total_refunded: Value;
    description: string;
    products: RefundedProduct[];
  },
  unknown
>('sales/addRefundAllItems')([
  'sale_id',
  'company_id',
  'reason_index',
  'refund_type_index',
  'total_refunded',
  'description',
  'products',
]);
export const addRefundItems = form<
  {
    sale_id: number;
    company_id: number;
    total_refunded: Value;
    total_credit: Value;
    description: string;
    products: RefundedProduct[];
  },
  unknown
>('sales/addRefundItems')(['sale_id', 'company_id', 'total_refunded', 'total_credit', 'description', 'products']);
