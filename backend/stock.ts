/*
 * Lowers the stock by what a sale line takes, part by part where the line is made of several
 * products, and changes the shop's records in place.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import type { SaleLine } from '../src/api/pos';
import type { Shop } from './records';

/** What a line takes from the shelf: whole units, or fractions for which boxes are opened. */
export function takeFromStock(shop: Shop, { id, quantity, frag, products, item_type }: SaleLine): void {
  if (whole(item_type) === 3) {
    for (const part of products as { id: number; quantity: number }[]) {
      takeUnits(shop, part.id, part.quantity * decimal(quantity), false);
    }
  } else takeUnits(shop, id, decimal(quantity), isSet(frag));
}

function takeUnits(shop: Shop, id: number, amount: number, fractions: boolean): void {
  const product = shop.products.find((candidate) => candidate.id === whole(id));
  // Unknown ids and services have nothing on the shelf, so nothing changes for them.
  if (!product || isSet(product.is_service)) return;
  if (!fractions) {
    product.quantity = decimal(product.quantity) - amount;
    return;
  }
  const inBox = decimal(product.fragments_per_unit);
  // Counted in fractions: 3 boxes of 10 and 2 loose make 32; taking 5 leaves 27, written as 2
  // boxes and 7 loose.
  const left = decimal(product.quantity) * inBox + decimal(product.current_fragment_quantity) - amount;
  // Rounding down keeps the loose part from going negative when stock falls short: -3 becomes -1
  // box and 7 loose.
  product.quantity = Math.floor(left / inBox);
  product.current_fragment_quantity = left - Math.floor(left / inBox) * inBox;
}
