import { decimal, isSet } from '../api/answers';
import type { SaleLine } from '../api/pos';
import type { DocumentLine, RestaurantOrder } from '../api/table';
import { getQuantity } from '../core/money';
import type { Origin } from './Cart';
import { itemKeys, withoutTaxes } from './lines';
import { updateModifiers } from './modifiers';
import type { Sale } from './Sale';

/** A document's line as the cart keeps it. What the document holds counts as already sent to the kitchen. */
export function lineOfDocument(line: DocumentLine, count: number, currency: string): SaleLine {
  const price = withoutTaxes(line.price, line);
  const chosen = line.selected_modifiers ?? [];
  return {
    ...itemKeys(line),
    modifiers: updateModifiers(line.modifiers ?? [], chosen),
    quantity: line.quantity,
    price,
    real_price: line.price,
    frag: line.is_fragment,
    // A line of fractions is valued at the fraction's price without taxes.
    price_fragment: isSet(line.is_fragment) ? price : line.price_fragment,
    total: getQuantity(decimal(price) * decimal(line.quantity)),
    discount_percent: line.discount_percent,
    count,
    currency,
    modifiers_price: chosen.reduce((sum, option) => sum + decimal(option.price) * decimal(option.quantity), 0),
    observation: line.observation ?? '',
    print_quantity: line.quantity,
    cabys_code: line.cabys_code ?? '',
  };
}

export const customerOfOrder = (order: RestaurantOrder) => ({
  id: order.client_id ?? 0,
  name: order.client_name ?? '',
  identification_type: order.client_identification_type,
  identification: order.client_identification,
  phone: order.client_phone,
  email: order.client_email,
  is_exempt: order.client_is_exempt,
});

/** Replaces the cart by a restaurant order, with the order's own discount and service charge. */
export function loadOrder(sale: Sale, order: RestaurantOrder, origin: Origin): void {
  const lines = order.products.map((line) => lineOfDocument(line, line.quick_product_id, sale.money.symbol));
  sale.cart.load(lines, origin, customerOfOrder(order));
  sale.discount.percent = decimal(order.discount_percent) > 0 ? decimal(order.discount_percent) : null;
  sale.serviceCharge = isSet(order.apply_service_tax);
}
