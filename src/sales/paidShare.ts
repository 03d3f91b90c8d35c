import { decimal, isSet } from '../api/answers';
import type { SaleProduct, SaleRow } from '../api/salesHistory';
import { getTotalPercents, removeTaxesList } from '../core/money';

type Sold = Pick<SaleRow, 'sale_total' | 'sale_apply_service_tax' | 'sale_percent_service_tax' | 'sale_product_list'>;

/** What was paid for one unit: the item with its taxes, and its service charge. */
interface Paid {
  item: number;
  service: number;
}

/**
 * The lines carry full prices, whatever discount or exemption the sale had: each unit is worth its share of what
 * was paid for all of them.
 */
export function paidShare(sale: Sold): (line: SaleProduct) => Paid {
  const full = ({ price, apply_iva, selected_taxes }: SaleProduct): Paid => {
    const net = isSet(apply_iva) ? removeTaxesList(price, selected_taxes ?? []) : price;
    const served = isSet(sale.sale_apply_service_tax);
    return { item: decimal(price), service: served ? getTotalPercents(net, sale.sale_percent_service_tax) : 0 };
  };
  const worth = sale.sale_product_list.reduce((sum, line) => {
    const { item, service } = full(line);
    return sum + decimal(line.quantity) * (item + service);
  }, 0);
  const share = worth > 0 ? decimal(sale.sale_total) / worth : 0;
  return (line) => {
    const { item, service } = full(line);
    return { item: item * share, service: service * share };
  };
}
