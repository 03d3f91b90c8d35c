import { observable } from 'mobx';
import { decimal, isSet, whole } from '../api/answers';
import type { RefundedProduct } from '../api/refund';
import type { SaleProduct, SaleRow } from '../api/salesHistory';
import { exact } from '../core/money';

/** What the customer still has of a line. */
export const remaining = (line: SaleProduct): number =>
  exact(
    decimal(line.quantity) -
      (decimal(isSet(line.is_fragment) ? line.quantity_fragment_refunded : line.quantity_refunded) || 0),
  );

export const workingLine = (line: SaleProduct): RefundedProduct =>
  observable(
    {
      ...line,
      is_selected: false,
      refund_quantity: 0,
      refund_quantity_error: false,
      reason_index: 0,
      refund_type_index: 0,
      total_refunded: 0,
    },
    undefined,
    { deep: false },
  );

/** What has gone back already, as a text that can be compared. */
export const trace = (sale: SaleRow): string =>
  JSON.stringify([whole(sale.sale_service_tax_refunded), sale.sale_product_list.map(remaining)]);
