/*
 * Keeps the open orders of a restaurant, at tables and to take away, and answers the routes that
 * list, read, open, change and delete them. Orders are open documents of the shop; a table doesn't
 * hold its order but is matched to it by id whenever rows are made. Changes look up the order,
 * alter its lines or head in place and, where lines changed, tell the kitchen. Ids in a request
 * may be texts, so they pass through whole() before they are compared.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import type { SaleLine } from '../src/api/pos';
import type { RestaurantOrder, RestaurantTable, TakeAwayOrder } from '../src/api/table';
import { clientOf, nameOfUser, openDocuments, totalsOfDocument } from './documents';
import { tellKitchen } from './kitchen';
import { documentLine } from './lines';
import type { OpenDocument, Shop, User } from './records';
import type { Body, Routes } from './route';
import { contains, page } from './search';

/** Rows of the first page: a floor plan needs all of them. */
const firstPage = (shop: Shop, company_id: unknown): number =>
  isSet(shop.settings.get(whole(company_id))?.show_table_grid) ? 1000 : 15;

/** The company's tables, each with its open order; lounge 0 is all of them. */
export function tableRows(
  shop: Shop,
  company_id: unknown,
  lounge_id: unknown,
  search: unknown = '',
): RestaurantTable[] {
  const orders = openDocuments(shop, company_id, 'tables');
  return shop.tables
    .filter((table) => table.company_id === whole(company_id))
    .filter((table) => !whole(lounge_id) || table.lounge_id === whole(lounge_id))
    .map(({ company_id: _company, lounge_id: _lounge, ...table }) => {
      // A table is free when no open order bears its id; its row then has order 0, empty names and
      // a total of 0.
      const order = orders.find(({ table_id }) => table_id === table.id);
      return {
        ...table,
        rest_table_name: order?.rest_table_name ?? '',
        order_id: order?.id ?? 0,
        has_order: order ? 1 : 0,
        seller_name: order ? nameOfUser(shop, order.user_id) : '',
        client_name: order?.client_name ?? '',
        total: order ? totalsOfDocument(shop, order).total : 0,
      };
    })
    .filter(({ name, rest_table_name, client_name }) => contains(search, name, rest_table_name, client_name));
}

/**
 * Here id and order_id are the same number, unlike in the rows of tables, where id is the table's.
 */
export const takeAwayRows = (shop: Shop, company_id: unknown, search: unknown = ''): TakeAwayOrder[] =>
  openDocuments(shop, company_id, 'take_away')
    .filter(({ id, client_name }) => contains(search, id, client_name))
    .map((order) => ({
      id: order.id,
      order_id: order.id,
      date: order.date,
      client_name: order.client_name,
      seller_name: nameOfUser(shop, order.user_id),
      ...totalsOfDocument(shop, order),
    }));

const orderOf = (shop: Shop, order: OpenDocument | undefined): RestaurantOrder | Record<string, never> =>
  order
    ? {
        order_id: order.id,
        products: order.lines.map(documentLine),
        discount_percent: order.discount_percent,
        apply_service_tax: whole(order.apply_service_tax),
        ...clientOf(shop, order),
      }
    : {};

/** The head of an order, which travels with every change of it. */
function keepHead(order: OpenDocument, { client_id, client_name, discount_percent, apply_service_tax }: Body): void {
  // The head is replaced, not merged: a body without client_name clears the name, and a client_id
  // of 0 becomes null.
  order.client_id = whole(client_id) || null;
  order.client_name = client_name ? String(client_name) : null;
  order.discount_percent = decimal(discount_percent) || 0;
  order.apply_service_tax = whole(apply_service_tax) || 0;
}

/**
 * Other kinds of documents share the list, so the id of one of those finds nothing here.
 */
const orderById = (shop: Shop, id: unknown): OpenDocument | undefined =>
  shop.documents.find((order) => order.id === whole(id) && ['tables', 'take_away'].includes(order.kind));

/**
 * Opens an order, or adds to the one that its table already has, and returns the order's id; 0
 * means that nothing was kept. Lines for a table whose open order is 10050 join that order and
 * return 10050.
 */
function sendOrder(body: Body, shop: Shop, user: User): number {
  const lines = JSON.parse(String(body.product_list)) as SaleLine[];
  const table = shop.tables.find(({ id }) => id === whole(body.table_id));
  // Checked before anything is created: an order without lines, or for an unknown table, must
  // leave no document behind.
  if (lines.length === 0 || (whole(body.table_id) > 0 && !table)) return 0;
  // Without a table nothing matches, so a take-away gets a new order each time.
  const open = openDocuments(shop, body.company_id, 'tables').find(({ table_id }) => table && table_id === table.id);
  const order: OpenDocument = open ?? {
    id: shop.nextId(),
    company_id: whole(body.company_id),
    kind: table ? 'tables' : 'take_away',
    date: String(body.date),
    user_id: user.id,
    client_id: null,
    client_name: null,
    discount_percent: 0,
    apply_service_tax: 0,
    currency_id: 29,
    lines: [],
    table_id: table?.id,
  };
  if (!open) shop.documents.push(order);
  order.lines.push(...lines);
  // What is added to an order later says nothing of its customer and discount.
  if (!open) keepHead(order, body);
  // Passes just the lines of this request beside the order, not those sent before.
  tellKitchen(shop, order, lines);
  return order.id;
}

/** Changes the one line that the body names, and the order's head with it; 0 when there is no such line. */
function changeLine(shop: Shop, body: Body, change: (lines: SaleLine[], position: number, line: SaleLine) => void) {
  const order = orderById(shop, body.rest_order_id);
  const line = JSON.parse(String(body.product)) as SaleLine;
  // The same product may stand in an order more than once, so its id alone doesn't name a line.
  const position = order?.lines.findIndex(
    ({ id, count }) => whole(id) === whole(line.id) && whole(count) === whole(line.count),
  );
  // The position is undefined without an order and -1 without the line; both end here, before the
  // head is touched.
  if (!order || position === undefined || position < 0) return 0;
  change(order.lines, position, line);
  keepHead(order, body);
  tellKitchen(shop, order);
  return 1;
}

export const table: Routes = {
  signedIn: {
    'table/getRestTableOrders': ({ search, company_id, lounge_id, page: number, items }, shop) => ({
      tables: page(tableRows(shop, company_id, lounge_id, search), number, whole(items)),
      lounges: shop.lounges.filter((lounge) => lounge.company_id === whole(company_id)),
    }),
    'table/getRestTakeAwayOrder': ({ search, company_id, page: number, items }, shop) =>
      page(takeAwayRows(shop, company_id, search), number, whole(items)),
    'table/getRestOrderById': ({ order_id, company_id }, shop) =>
      orderOf(
        shop,
        openDocuments(shop, company_id, 'take_away').find(({ id }) => id === whole(order_id)),
      ),
    'table/getRestOrderByTableId': ({ table_id, company_id }, shop) =>
      orderOf(
        shop,
        openDocuments(shop, company_id, 'tables').find((order) => order.table_id === whole(table_id)),
      ),
    'table/deleteRestOrder'({ id, search, company_id, lounge_id }, shop) {
      const order = orderById(shop, id);
      // An unknown id must skip this: indexOf would give -1, and splice would then take the last
      // document. The lists below are made after the removal, so the table already shows as free.
      if (order) shop.documents.splice(shop.documents.indexOf(order), 1);
      return {
        state: order ? 1 : 0,
        tables: page(tableRows(shop, company_id, lounge_id, search), 0, firstPage(shop, company_id)),
        take_away: page(takeAwayRows(shop, company_id, search), 0, 15),
      };
    },
    'table/sendTableOrder': sendOrder,
    'table/updateOrder'(body, shop) {
      // A table without an order has nothing to change.
      if (!whole(body.rest_order_id)) return 1;
      const order = orderById(shop, body.rest_order_id);
      if (!order) return 0;
      keepHead(order, body);
      order.rest_table_name = String(body.rest_table_name ?? '');
      return 1;
    },
    'table/addTableOrderItem'(body, shop) {
      const order = orderById(shop, body.rest_order_id);
      if (!order) return 0;
      const line = JSON.parse(String(body.product)) as SaleLine;
      order.lines.push(line);
      keepHead(order, body);
      tellKitchen(shop, order, [line]);
      // The new number of lines is at least 1, which leaves 0 to mean an unknown order.
      return order.lines.length;
    },
    'table/updateTableOrderItem': (body, shop) =>
      changeLine(shop, body, (lines, position, line) => {
        // The line is replaced whole, so the body must bring all of its fields and not just the
        // changed ones.
        lines[position] = line;
      }),
    'table/deleteTableOrderItem': (body, shop) =>
      changeLine(shop, body, (lines, position) => {
        // Later lines move up by one; the order stays open even when its last line goes.
        lines.splice(position, 1);
      }),
  },
};
