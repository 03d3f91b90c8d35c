import { decimal, isSet } from '../api/answers';
import type { SaleDocument } from '../api/saleDocument';
import type { SaleRow } from '../api/salesHistory';
import { COSTA_RICA } from '../core/config';
import { getExoneration, getTaxesListPercent, getTotalPercents, removeTaxesList } from '../core/money';

type Sold = Pick<
  SaleRow,
  | 'sale_total'
  | 'sale_total_tax'
  | 'sale_exoneration_percent'
  | 'sale_exoneration_total'
  | 'sale_apply_service_tax'
  | 'sale_percent_service_tax'
  | 'sale_product_list'
>;

/** What was paid for one unit: the item with its taxes, and its service charge. */
export interface Paid {
  item: number;
  service: number;
}

/** The history rounds the price of a unit. The document has what all units came to, which may be rounded as well. */
const ROUNDED = 0.006;

/**
 * The lines carry full prices. Each unit is worth what was left of its own after its discount, exemption and
 * exoneration, and all of them together come to what was paid.
 */
export function paidShare(sale: Sold, country_id: number, document?: SaleDocument['sale']): Paid[] {
  const exempt = !(decimal(sale.sale_total_tax) > 0);
  const exonerated = decimal(sale.sale_exoneration_total) > 0 ? decimal(sale.sale_exoneration_percent) || 0 : 0;
  const served = isSet(sale.sale_apply_service_tax) ? sale.sale_percent_service_tax : 0;
  // A general discount lowers all of them alike.
  const discounted = !isSet(document?.is_general_discount);
  const units = sale.sale_product_list.map(({ price, quantity, apply_iva, selected_taxes }, position): Paid => {
    const sold = document?.product_list[position];
    const taxes = (isSet(apply_iva) && selected_taxes) || [];
    const rounded = decimal(removeTaxesList(price, taxes));
    const unrounded = decimal(sold?.total) / decimal(quantity);
    const full = Math.abs(unrounded - rounded) < ROUNDED ? unrounded : rounded;
    const net = full - getTotalPercents(full, (discounted && decimal(sold?.discount)) || 0);
    const due = exempt ? [] : taxes;
    const taxed = getTaxesListPercent(net, due);
    // Elsewhere the exoneration is a part of all the taxes together.
    const freed =
      country_id === COSTA_RICA ? getExoneration(net, due, exonerated) : getTotalPercents(taxed, exonerated);
    return { item: net + taxed - freed, service: getTotalPercents(net, served) };
  });
  const worth = sale.sale_product_list.reduce(
    (sum, { quantity }, position) => sum + decimal(quantity) * (units[position].item + units[position].service),
    0,
  );
  const share = worth > 0 ? decimal(sale.sale_total) / worth : 0;
  return units.map(({ item, service }) => ({ item: item * share, service: service * share }));
}
