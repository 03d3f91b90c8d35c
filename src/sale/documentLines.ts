import { compareStructural, runInAction } from 'mobx';
import { decimal, isSet, whole } from '../api/answers';
import type { DocumentClient } from '../api/order';
import type { Customer, SaleLine } from '../api/pos';
import type { DocumentLine, RestaurantOrder } from '../api/table';
import { getQuantity } from '../core/money';
import { ask, dialogs, toast } from '../platform/dialogs';
import type { Origin } from './Cart';
import { withRecord } from './customerRecord';
import { completed } from './item';
import { itemKeys, withoutTaxes } from './lines';
import { updateModifiers } from './modifiers';
import type { Choice, Sale } from './Sale';

/** A document's line as the cart keeps it. */
export function lineOfDocument(row: DocumentLine, count: number, currency: string): SaleLine {
  const line = completed(row);
  const price = withoutTaxes(line.price, line);
  const options = line.selected_modifiers ?? [];
  return {
    ...itemKeys(line),
    modifiers: updateModifiers(line.modifiers, options),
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
    modifiers_price: options.reduce((sum, option) => sum + (decimal(option.price) || 0) * decimal(option.quantity), 0),
    observation: line.observation ?? '',
    print_quantity: 0,
    cabys_code: line.cabys_code ?? '',
  };
}

/** The same of a restaurant's order: the kitchen has received what that holds, and nothing of other documents. */
export const lineOfOrder = (line: DocumentLine, currency: string): SaleLine => ({
  ...lineOfDocument(line, line.quick_product_id, currency),
  print_quantity: line.quantity,
});

export const customerOfOrder = (order: DocumentClient): Customer =>
  withRecord({
    id: order.client_id ?? 0,
    name: order.client_name ?? '',
    identification_type: order.client_identification_type,
    identification: order.client_identification,
    phone: order.client_phone,
    email: order.client_email,
    is_exempt: order.client_is_exempt,
  });

/** Whoever is about to charge a document, or has tried to, learns that it is no longer open. */
export const tellClosed = (): void =>
  toast.warning(
    '¡Esta cuenta ya no está abierta!',
    'Ya se facturó o se eliminó: no la cobre sin revisar el histórico',
    8000,
  );

/** Whether lines that are nowhere else may go. The second tap of a double tap asks nothing again. */
export const mayLoseLines = async (way: string): Promise<boolean> =>
  !dialogs.question && ask('¿Desea borrar la factura?', `Los ítems agregados se borran al ${way}`, 'Borrar');

/** A document on its way into the cart, with what it says of the terms. */
export interface SaleDocument extends Choice {
  origin: Origin | null;
  lines: readonly SaleLine[];
  /** Its lines were changed here, and are nowhere else. */
  edited?: boolean;
}

/**
 * A document was tapped. With that the cart before it is over: who and what is chosen from now on is for the new one.
 * What was chosen for nobody yet still waits, also after a look at the wrong document.
 */
export function makeRoom(sale: Sale): void {
  const { arrived, cart, choice, isNobodys } = sale;
  if (isNobodys) sale.early = choice;
  else if (cart.edited || !compareStructural(choice, arrived)) sale.early = undefined;
  sale.clear();
  sale.selectPriceListForCart(null);
  sale.arrived = sale.choice;
}

/** No document came that says for whom the cart is, and on which terms: that is what was chosen before. */
export function takeEarly(sale: Sale): void {
  loadDocument(sale, { customer: null, ...sale.early, price_list_id: 0, origin: null, lines: [] });
}

/** It didn't come, or is no longer wanted. */
export function giveUp(sale: Sale): void {
  sale.clear();
  takeEarly(sale);
}

/** Whom a document names, and who was chosen before it came. */
function areTwo(...people: (Customer | null | undefined)[]): boolean {
  const [one, other] = people.map((person) => ({ id: whole(person?.id), name: person?.name?.trim() }));
  if (!one.name || !other.name) return false;
  return one.id > 0 && other.id > 0 ? one.id !== other.id : one.name !== other.name;
}

/** What was chosen for a document here since it came: read anew it has that too. */
export function chosenSince({ arrived, choice }: Sale): Partial<Choice> {
  const changed = Object.entries(choice).filter(
    ([key, value]) => !compareStructural(value, arrived?.[key as keyof Choice]),
  );
  return { ...Object.fromEntries(changed), exoneration: choice.exoneration };
}

/** Fills the room that was made for a document. What was chosen there while it was on its way is newer than itself. */
export function loadDocument(sale: Sale, document: SaleDocument): void {
  const { cart, discount, early, exoneration, priceLists } = sale;
  const { origin, lines, customer, price_list_id: list, apply_service_tax: service } = document;
  const percent = decimal(document.discount_percent);
  const position = priceLists.findIndex(({ id }) => whole(id) === whole(list));
  runInAction(() => {
    cart.load(lines, origin, cart.customer ?? customer, document.edited);
    if (!discount.applies && percent > 0) discount.percent = percent;
    if (service !== undefined && sale.serviceCharge === sale.startsWithServiceCharge)
      sale.serviceCharge = isSet(service);
    if (sale.priceList === null && position >= 0) sale.selectPriceListForCart(position);
    // No document says what frees its customer from taxes.
    const freed = document.exoneration ?? (areTwo(early?.customer, cart.customer) ? undefined : early?.exoneration);
    if (freed && !exoneration.applies) exoneration.takeBack(freed);
    if (!origin) sale.early = undefined;
    sale.arrived = sale.choice;
  });
}

/** Replaces the cart by a restaurant order, with the order's own discount and service charge. */
export function loadOrder(sale: Sale, order: RestaurantOrder, origin: Origin): void {
  const { discount_percent, apply_service_tax } = order;
  const lines = order.products.map((line) => lineOfOrder(line, sale.money.symbol));
  loadDocument(sale, { origin, lines, customer: customerOfOrder(order), discount_percent, apply_service_tax });
}
