import { decimal, isSet, whole } from '../src/api/answers';
import { SaleOrigin } from '../src/api/codes';
import type { DocumentRow, SaleLine, Value } from '../src/api/pos';
import type { SaleRequest } from '../src/api/registerSale';
import { cents, exact } from '../src/core/money';
import { exchanged } from '../src/sale/lines';
import { getPrice } from '../src/sale/totals';
import { amountsOf, type Terms, totalOf } from './amounts';
import { currenciesOf } from './currencies';
import { documentLine } from './lines';
import type { DocumentKind, DocumentTotals, OpenDocument, Shop } from './records';
import { isVoided } from './saleRecord';
import { contains } from './search';
import { takeFromStock } from './stock';

/** Which papers a sale can close, by the code of its origin. */
const ORIGINS: Record<number, DocumentKind[]> = {
  [SaleOrigin.REPAIR_ORDER]: ['repair_orders'],
  [SaleOrigin.ORDER]: ['orders'],
  [SaleOrigin.RESTAURANT_ORDER]: ['tables', 'take_away'],
  [SaleOrigin.PROFORMA]: ['proforms'],
  [SaleOrigin.CONSULTATION]: ['consultations'],
  [SaleOrigin.DEVICE_REPAIR]: ['device_repair_orders'],
};

/** The customer's fields as every document carries them. */
export function clientOf(
  shop: Shop,
  { client_id, client_name, client_email }: Pick<OpenDocument, 'client_id' | 'client_name' | 'client_email'>,
) {
  const client = shop.customers.find(({ id }) => id === client_id);
  return {
    client_id,
    client_name,
    client_identification_type: client?.identification_type ?? null,
    client_identification: client?.identification ?? null,
    client_phone: client?.phone ?? null,
    client_email: client_email || (client?.email ?? null),
    client_is_exempt: client?.is_exempt ?? 0,
  };
}

export const nameOfUser = (shop: Shop, user_id: number): string =>
  shop.users.find(({ id }) => id === user_id)?.name ?? '';

/** The lines at the prices of the document's list; what the list says of an item is in base currency. */
export function valuedLines(
  { price_lists }: Shop,
  { lines, price_list_id, currency_exchange }: OpenDocument,
): SaleLine[] {
  const list = price_lists.find(({ id }) => id === whole(price_list_id));
  if (!list) return lines;
  const rate = decimal(currency_exchange) || 1;
  return lines.map((line) => {
    const { price_list } = exchanged(line, 1, rate);
    return { ...line, price: getPrice({ ...line, price_list }, list) };
  });
}

export function totalsOfDocument(shop: Shop, document: OpenDocument): DocumentTotals {
  if (document.totals) return document.totals;
  const { percent_service_tax = 0 } = shop.settings.get(document.company_id) ?? {};
  const terms: Terms = {
    general_discount: decimal(document.discount_percent) > 0 ? document.discount_percent : null,
    service_percent: isSet(document.apply_service_tax) ? percent_service_tax : 0,
    exempt: isSet(clientOf(shop, document).client_is_exempt),
  };
  const amounts = amountsOf(valuedLines(shop, document), terms);
  return {
    subtotal: amounts.subtotal,
    discount: amounts.discount,
    total_tax: amounts.tax,
    total_service_tax: amounts.service,
    total: cents(totalOf(shop.edition, amounts)),
  };
}

/** That of its own day, or else the company's present one. */
export const rateOfDocument = (shop: Shop, { company_id, currency_id, currency_exchange }: OpenDocument): Value =>
  currency_exchange ??
  // The company may have given a currency up in which a document still waits.
  [...currenciesOf(shop, company_id), ...shop.currencies].find(({ id }) => id === currency_id)?.exchange_rate ??
  1;

/** A row of any document tab; each tab reads its own part. */
function rowOf(shop: Shop, document: OpenDocument): DocumentRow {
  const { id, kind, date, discount_percent, currency_id, lines, about } = document;
  const currency = shop.currencies.find((candidate) => candidate.id === currency_id) ?? shop.currencies[0];
  const client = clientOf(shop, document);
  const user = nameOfUser(shop, document.user_id);
  const sum = (services: boolean) =>
    lines
      .filter((line) => isSet(line.is_service) === services)
      .reduce((total, line) => total + decimal(line.real_price) * decimal(line.quantity), 0);
  return {
    id,
    order_number: id,
    proform_number: id,
    date,
    ...client,
    seller_name: user,
    cashier_name: user,
    responsable_name: user,
    discount_percent,
    ...totalsOfDocument(shop, document),
    total_service: sum(true),
    total_product: sum(false),
    currency: currency.symbol,
    currency_symbol: currency.symbol,
    currency_id,
    currency_exchange: rateOfDocument(shop, document),
    ...about,
    // A device repair is loaded from its row.
    ...(kind === 'device_repair_orders' && {
      ...Object.fromEntries(Object.entries(client).map(([key, value]) => [key.replace('client', 'customer'), value])),
      products: lines.map(documentLine),
    }),
  };
}

export const openDocuments = (shop: Shop, company_id: unknown, kind: DocumentKind): OpenDocument[] =>
  shop.documents.filter((document) => document.company_id === whole(company_id) && document.kind === kind);

export const documentRows = (
  shop: Shop,
  company_id: unknown,
  kind: DocumentKind,
  search: unknown = '',
): DocumentRow[] =>
  openDocuments(shop, company_id, kind)
    .filter(({ id, client_name, about: { order_number, plaque } = {} }) =>
      contains(search, String(id), client_name, order_number, plaque, plaque?.replaceAll('-', '')),
    )
    .map((document) => rowOf(shop, document));

/** The goods of a consignment are with the customer: they leave the shelf with it, and come back when it ends. */
export function moveConsignment(shop: Shop, { consignment, lines }: OpenDocument, way: 'out' | 'back'): void {
  if (!consignment) return;
  for (const line of lines) {
    takeFromStock(shop, way === 'out' ? line : { ...line, quantity: -decimal(line.quantity) });
  }
}

const isOriginOf = (sale: SaleRequest, { id, kind }: Pick<OpenDocument, 'id' | 'kind'>): boolean =>
  id === whole(sale.sale_from_order_id) && !!ORIGINS[whole(sale.sale_from_id)]?.includes(kind);

/** The lines of a restaurant's order keep their numbers; those of any other document are counted anew by its reader. */
const keepsNumbers = ({ kind }: OpenDocument): boolean => kind === 'tables' || kind === 'take_away';

/** Whether somebody was quicker: the document of a sale, or a dish of an order that is sold again, is billed. */
export function isBilled(shop: Shop, sale: SaleRequest, lines: readonly SaleLine[]): boolean {
  const { sale_from_id, sale_from_order_id } = sale;
  if (!(whole(sale_from_order_id) > 0)) return false;
  const earlier = shop.sales.filter(
    (other) =>
      whole(other.sale_from_order_id) === whole(sale_from_order_id) &&
      whole(other.sale_from_id) === whole(sale_from_id) &&
      !isVoided(other),
  );
  const document = shop.documents.find((candidate) => isOriginOf(sale, candidate));
  if (!document) return earlier.length > 0;
  if (!keepsNumbers(document)) return false;
  const paid = earlier.flatMap((other) => other.lines);
  return remaining(lines, document.lines).some(({ id, count }) =>
    paid.some((line) => whole(line.id) === whole(id) && whole(line.count) === whole(count)),
  );
}

/** What was billed no longer waits. A part of a split bill takes only its own units off. */
export function closeDocument(shop: Shop, sale: SaleRequest, sold: readonly SaleLine[]): OpenDocument | undefined {
  const document = shop.documents.find((candidate) => isOriginOf(sale, candidate));
  if (!document) return;
  // The sale takes its goods from the shelf by itself.
  moveConsignment(shop, document, 'back');
  document.lines = isSet(sale.separated) ? remaining(document.lines, sold, keepsNumbers(document)) : [];
  document.totals = undefined;
  moveConsignment(shop, document, 'out');
  if (document.lines.length === 0) shop.documents.splice(shop.documents.indexOf(document), 1);
  return document;
}

/**
 * Lines may share an item and a number: each unit that was sold is taken off one of them only. Where somebody else has
 * had the lines counted anew, it comes off another line of the same item.
 */
function remaining(lines: readonly SaleLine[], sold: readonly SaleLine[], byNumber = true): SaleLine[] {
  const open = lines.map((line) => ({ line, left: decimal(line.quantity) }));
  for (const part of sold) {
    let units = decimal(part.quantity);
    const same = open.filter(({ line }) => whole(line.id) === whole(part.id));
    const own = same.filter(({ line }) => whole(line.count) === whole(part.count));
    for (const entry of byNumber ? own : [...own, ...same]) {
      const taken = Math.min(units, entry.left);
      units = exact(units - taken);
      entry.left = exact(entry.left - taken);
    }
  }
  return open
    .filter(({ left }) => left > 0)
    .map(({ line, left }) => ({ ...line, quantity: left, total: decimal(line.price) * left }));
}
