import { compareStructural, runInAction } from 'mobx';
import { decimal, isSet, whole } from '../api/answers';
import type { DocumentClient } from '../api/order';
import type { Customer, SaleLine } from '../api/pos';
import type { DocumentLine, RestaurantOrder } from '../api/table';
import { getQuantity } from '../core/money';
import { positionOf } from '../core/positions';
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
  ...lineOfDocument(line, whole(line.quick_product_id), currency),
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

type Head = Pick<RestaurantOrder, 'discount_percent' | 'apply_service_tax' | 'client_id' | 'client_name'>;

/** Who pays an order, and on which terms, as two looks at it can be compared. */
export const termsOf = ({ discount_percent, apply_service_tax, client_id, client_name }: Partial<Head>) => ({
  discount: (decimal(discount_percent) || 0).toFixed(2),
  service: isSet(apply_service_tax),
  client: whole(client_id) > 0 ? whole(client_id) : (client_name ?? '').trim(),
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

/** What was chosen since the cart was emptied, or its document came. */
export function chosenSince({ arrived, choice }: Sale): Partial<Choice> {
  const isNew = ([key, value]: [string, unknown]) => !compareStructural(value, arrived[key as keyof Choice]);
  return Object.fromEntries(Object.entries(choice).filter(isNew));
}

/** Whoever is chosen, and on which terms, takes the place of what is named; the rest stays. */
function choose(sale: Sale, choice: Partial<Choice>): void {
  const { cart, discount, exoneration, priceLists } = sale;
  if (choice.customer !== undefined) cart.selectCustomer(choice.customer);
  if ('discount_percent' in choice) discount.percent = decimal(choice.discount_percent) || null;
  if ('price_list_id' in choice) sale.selectPriceListForCart(positionOf(priceLists, choice.price_list_id));
  if (choice.apply_service_tax !== undefined) sale.serviceCharge = isSet(choice.apply_service_tax);
  if (choice.exoneration) exoneration.takeBack(choice.exoneration);
}

/**
 * A document was tapped. With that the cart before it is over: who and what is chosen from now on is for the new one.
 * Read anew it is the same guest's, with his price list and what frees him from taxes.
 */
export function makeRoom(sale: Sale, isSame = false): void {
  const { cart, choice, isNobodys } = sale;
  const { exoneration, price_list_id, ...others } = choice;
  if (isNobodys) Object.assign(sale, { early: { ...others, exoneration }, freed: choice });
  else if (cart.edited || Object.keys(chosenSince(sale)).length > 0) Object.assign(sale, { early: null, freed: null });
  sale.clear();
  sale.selectPriceListForCart(null);
  if (isSame) choose(sale, { exoneration, price_list_id });
  sale.arrived = sale.choice;
}

/** No document came that says for whom the cart is, and on which terms: that is what was chosen before. */
export function takeEarly(sale: Sale): void {
  loadDocument(sale, { customer: null, ...sale.early, origin: null, lines: [] });
  sale.freed = null;
}

/** It didn't come, or is no longer wanted. */
export function giveUp(sale: Sale): void {
  sale.clear();
  takeEarly(sale);
}

/** Fills the room that was made for a document. What was chosen for it here, also while it was on its way, is newer. */
export function loadDocument(sale: Sale, document: SaleDocument, since: Partial<Choice> = {}): void {
  const { lines, origin, edited, ...own } = document;
  const chosen = { ...since, ...chosenSince(sale) };
  runInAction(() => {
    sale.cart.load(lines, origin, own.customer, edited);
    choose(sale, own);
    if (origin) freeEarly(sale, chosen.customer ?? own.customer);
    sale.arrived = sale.choice;
    choose(sale, chosen);
    sale.early = null;
  });
}

/**
 * No document says what frees its customer from taxes. What was chosen for that before is for whoever was chosen with
 * it: he may be at the next one. With nobody it is for the first that comes.
 */
function freeEarly(sale: Sale, customer: Customer | null): void {
  const { freed } = sale;
  const [one, other] = [freed?.customer, customer].map((who) => ({ id: whole(who?.id), name: who?.name?.trim() }));
  const isKnown = !!one.name && !!other.name;
  const isSame = one.id > 0 && other.id > 0 ? one.id === other.id : one.name === other.name;
  if (freed && (isSame || !isKnown)) choose(sale, { exoneration: freed.exoneration });
  if (!one.name || (isKnown && isSame)) sale.freed = null;
}

/** Replaces the cart by a restaurant order, with the order's own discount and service charge. */
export function loadOrder(sale: Sale, order: RestaurantOrder, origin: Origin): void {
  const { discount_percent, apply_service_tax } = order;
  const lines = order.products.map((line) => lineOfOrder(line, sale.money.symbol));
  loadDocument(sale, { origin, lines, customer: customerOfOrder(order), discount_percent, apply_service_tax });
}
