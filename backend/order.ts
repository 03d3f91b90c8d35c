/*
 * Keeps carts that are not billed yet, as orders or proforms, and gives them back to the sale
 * screen. Both kinds live in the shop's one list of documents and share the same code, told apart
 * by their kind. Saving turns amounts from base currency into that of the document. Goods on
 * consignment are moved out when a document is saved, and back before it is changed or dropped.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import type { SaleLine } from '../src/api/pos';
import { cents } from '../src/core/money';
import { validateEmails } from '../src/core/text';
import { exchanged } from '../src/sale/lines';
import { clientOf, documentRows, moveConsignment } from './documents';
import { documentLine } from './lines';
import { proformPdf } from './proformPdf';
import type { DocumentKind, OpenDocument, Shop, User } from './records';
import type { Body, Routes } from './route';
import { stamp } from './saleRecord';

/**
 * Kind and id must both match, so the id of an order finds nothing when it is asked for as a
 * proform.
 */
export const openDocument = (shop: Shop, kind: DocumentKind, id: unknown): OpenDocument | undefined =>
  shop.documents.find((document) => document.kind === kind && document.id === whole(id));

/** Takes a document off its list without billing it. False when it isn't there any more. */
export function dropDocument(shop: Shop, kind: DocumentKind, id: unknown): boolean {
  const document = openDocument(shop, kind, id);
  if (!document) return false;
  // Must run while the document is whole, as it reverses the move that keepCart made when saving.
  moveConsignment(shop, document, 'back');
  shop.documents.splice(shop.documents.indexOf(document), 1);
  return true;
}

/** Keeps a cart, whose amounts come in base currency, in the currency that it names. 0 when it can't. */
function keepCart(shop: Shop, user: User, kind: 'orders' | 'proforms', id: unknown, body: Body, sent: unknown): number {
  const lines = sent as SaleLine[];
  // An id of 0 asks for a new document. A higher one that isn't found ends in 0 below, so a cart
  // dropped meanwhile doesn't come back as a new document.
  const known = whole(id) > 0 ? openDocument(shop, kind, id) : undefined;
  const currency = shop.currencies.find((candidate) => candidate.id === whole(body.currency_id));
  if (lines.length === 0 || !currency || (whole(id) > 0 && !known)) return 0;
  // A missing or zero rate counts as 1, which leaves the amounts as they came.
  const rate = decimal(body.currency_exchange) || 1;
  // Id, company, kind, date and user are set only here: saving a known document again keeps them,
  // whoever saves it. The other fields are placeholders that the assignment below replaces.
  const document: OpenDocument = known ?? {
    id: shop.nextId(),
    company_id: whole(body.company_id),
    kind,
    date: stamp(new Date()),
    user_id: user.id,
    client_id: null,
    client_name: null,
    discount_percent: 0,
    apply_service_tax: 0,
    currency_id: currency.id,
    lines: [],
  };
  // Has to come before the assignment, while the document still holds its old lines and
  // consignment flag. Afterwards the old goods could no longer be told from the new.
  moveConsignment(shop, document, 'back');
  // Changes the document in place, so its position in the list stays. With a rate of 0.002 a total
  // of 5000 is kept as 10. Only the total is rounded to cents; its parts keep their fractions. A
  // client_id of 0 and an empty name become null.
  Object.assign(document, {
    client_id: whole(body.client_id) || null,
    client_name: body.client_name || null,
    client_email: String(body.client_email ?? ''),
    discount_percent: decimal(body.discount_percent) || 0,
    apply_service_tax: whole(body.apply_service_tax) || 0,
    currency_id: currency.id,
    currency_exchange: rate,
    price_list_id: whole(body.price_list_id) || 0,
    due_date: String(body.due_date ?? body.end_date),
    consignment: isSet(body.consignment),
    // What price lists say of an item stays in base currency.
    lines: lines.map((line) => ({ ...exchanged(line, 1, rate), price_list: line.price_list })),
    totals: {
      subtotal: decimal(body.subtotal) * rate,
      discount: decimal(body.discount) * rate,
      total_tax: decimal(body.total_tax) * rate,
      total_service_tax: decimal(body.service_tax ?? 0) * rate,
      total: cents(decimal(body.total) * rate),
    },
  });
  // The counterpart of the move back above, now with the new lines and flag.
  moveConsignment(shop, document, 'out');
  if (!known) shop.documents.push(document);
  return document.id;
}

/** The document as the sale screen loads it. */
function wholeDocument(shop: Shop, kind: DocumentKind, id: unknown) {
  const document = openDocument(shop, kind, id);
  if (!document) return { error: 'not_found' };
  // As the sale screen counts them: a part that is paid names its lines so.
  for (const [count, line] of document.lines.entries()) line.count = count;
  const { discount_percent, apply_service_tax, price_list_id = 0, due_date, consignment, lines } = document;
  return {
    products: lines.map(documentLine),
    discount_percent,
    is_general_discount: decimal(discount_percent) > 0 ? 1 : 0,
    apply_service_tax,
    price_list_id,
    due_date,
    is_consignment: consignment ? 1 : 0,
    ...clientOf(shop, document),
  };
}

const proformsOf = (shop: Shop, { company_id, search }: Body) => documentRows(shop, company_id, 'proforms', search);

/**
 * Orders send their lines as JSON text and proforms as a plain list, so only the former are
 * parsed. When deleting, state stands before the list on purpose: fields are worked out in order,
 * and the list must already lack the document.
 */
export const order: Routes = {
  signedIn: {
    'order/addOrder': (body, shop, user) =>
      keepCart(shop, user, 'orders', body.order_id, body, JSON.parse(String(body.product_list))),
    'order/getOrders': ({ company_id, search }, shop) => documentRows(shop, company_id, 'orders', search),
    'order/getOrder': ({ order_id }, shop) => wholeDocument(shop, 'orders', order_id),
    'order/deleteOrder': ({ order_id, company_id, search }, shop) => ({
      state: dropDocument(shop, 'orders', order_id),
      orders: documentRows(shop, company_id, 'orders', search),
    }),

    'proform/addProform': (body, shop, user) => keepCart(shop, user, 'proforms', body.id, body, body.products),
    'proform/getProforms': (body, shop) => ({ proforms: proformsOf(shop, body) }),
    'proform/getProform': ({ proform_id }, shop) => wholeDocument(shop, 'proforms', proform_id),
    'proform/deleteProform': (body, shop) => ({
      state: dropDocument(shop, 'proforms', body.proform_id),
      proforms: proformsOf(shop, body),
    }),
    'proform/sendProformByEmail': ({ proform_id, client_email }, shop) =>
      openDocument(shop, 'proforms', proform_id) && validateEmails(String(client_email)) ? 1 : 0,
    'proform/getProformPdf'({ proform_id }, shop) {
      const document = openDocument(shop, 'proforms', proform_id);
      return document ? proformPdf(shop, document) : { error: 'not_found' };
    },
  },
};
