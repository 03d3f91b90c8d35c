/*
 * Feeds the sale screen: everything it needs when it opens, then smaller answers that refresh
 * products, printers or the open documents. The screen names its open tab by number, and only that
 * tab's list is built while the others go out as null. Opening and refreshing share the same
 * helpers, so both give the same shape. Apart from asking for an electronic document, the routes
 * here only read from the shop.
 */
import { isSet, whole } from '../src/api/answers';
import type { Category, DocumentLists, DocumentRow, KitchenPrinter, Printer, Product } from '../src/api/pos';
import { activitiesOf } from './billingSetup';
import { saleCurrencies } from './currencies';
import { documentRows, openDocuments } from './documents';
import { printerInUse } from './printers';
import { PAGE, sellable } from './product';
import type { DocumentKind, Shop } from './records';
import type { Routes } from './route';
import { issueElectronicDocument } from './sales';
import { EXONERATION_TYPES } from './seeds/settings';
import { tableRows, takeAwayRows } from './table';

/**
 * The numbers are those that the screen sends as tab_selected. A number that isn't here, such as
 * 1, has no list of documents.
 */
const TABS: Record<number, DocumentKind> = {
  2: 'orders',
  3: 'tables',
  4: 'take_away',
  5: 'consultations',
  6: 'proforms',
  7: 'device_repair_orders',
  8: 'repair_orders',
};

/**
 * Spread first into each answer, so that the screen finds every key even when its list wasn't
 * built.
 */
const NONE: DocumentLists = {
  orders: null,
  tables: null,
  take_away: null,
  consultations: null,
  proforms: null,
  device_repair_orders: null,
  repair_orders: null,
};

/** The list of the tab that is open; the others are not looked at. */
function listsOf(shop: Shop, tab: unknown, company_id: unknown, search: unknown, lounge_id: unknown): DocumentLists {
  // Undefined for a tab without documents. Spreading that below adds nothing, so all lists stay
  // null.
  const open = TABS[whole(tab)];
  return { ...NONE, ...(open && { [open]: rows(shop, open, company_id, search, lounge_id) }) };
}

/**
 * Tables and take-away have row builders of their own; the other kinds share documentRows. Only
 * tables look at the lounge.
 */
function rows(shop: Shop, kind: DocumentKind, company_id: unknown, search: unknown, lounge_id: unknown): DocumentRow[] {
  if (kind === 'tables') return tableRows(shop, company_id, lounge_id, search).map((row) => ({ ...row }));
  if (kind === 'take_away') return takeAwayRows(shop, company_id, search).map((row) => ({ ...row }));
  return documentRows(shop, company_id, kind, search);
}

const categoriesOf = (shop: Shop, company_id: unknown): Category[] =>
  shop.categories.filter((category) => category.company_id === whole(company_id));

const printersOf = (
  shop: Shop,
  company_id: unknown,
): { printer: Printer | null; printers_command: KitchenPrinter[] } => ({
  printer: printerInUse(shop, company_id),
  printers_command: shop.kitchen_printers.filter((printer) => printer.company_id === whole(company_id)),
});

/**
 * Sends at most PAGE products, the first of those that can be sold, so the screen can't take this
 * list for the whole stock.
 */
const catalogue = (
  shop: Shop,
  company_id: unknown,
): { categories: Category[]; products: Product[]; setting: unknown } => ({
  setting: shop.settings.get(whole(company_id)),
  categories: categoriesOf(shop, company_id),
  products: sellable(shop, company_id).slice(0, PAGE),
});

export const pos: Routes = {
  signedIn: {
    'pos/indexPos'({ company_id, tab_selected }, shop) {
      // On opening, no lounge has been chosen yet, so the tables are those of the company's first
      // one. Without lounges the id is undefined.
      const lounges = shop.lounges.filter((lounge) => lounge.company_id === whole(company_id));
      return {
        ...catalogue(shop, company_id),
        currencies: saleCurrencies(shop, company_id),
        price_list: shop.price_lists.filter((list) => list.company_id === whole(company_id) && isSet(list.is_enable)),
        lounges,
        ...listsOf(shop, tab_selected, company_id, '', lounges[0]?.id),
        ...printersOf(shop, company_id),
        economic_activity: activitiesOf(shop, company_id),
        exoneration_type: EXONERATION_TYPES,
      };
    },
    'pos/refreshProductPos': ({ company_id }, shop) => catalogue(shop, company_id),
    /** The counts of all tabs, and the list of the one that is open. */
    'pos/updatePos'({ tab_selected, search, company_id, lounge_id }, shop) {
      // Counts the open documents of a kind without regard to the search or the lounge. A badge
      // can therefore show 12 while the list beside it, narrowed by a search, holds 3.
      const count = (kind: DocumentKind) => openDocuments(shop, company_id, kind).length;
      return {
        badges: {
          orders_badge: count('orders'),
          tables_badge: count('tables'),
          take_away_badge: count('take_away'),
          consultation_badge: count('consultations'),
          proforms_badge: count('proforms'),
          device_repair_badge: count('device_repair_orders'),
          repair_order_badge: count('repair_orders'),
        },
        ...listsOf(shop, tab_selected, company_id, search, lounge_id),
        tab_selected,
      };
    },
    /** With a document type it asks for the electronic document, with an address for the e-mail. */
    'pos/sendSaleElectronicBilling'({ sale_id, doc_type, email }, shop) {
      const sale = shop.sales.find(({ id }) => id === whole(sale_id));
      if (!sale) return 0;
      // Only a request without an address issues the document; one that has an address leaves the
      // sale as it is. An unknown sale has already been answered with 0.
      if (email === undefined) issueElectronicDocument(shop, sale, whole(doc_type));
      return 1;
    },
    'print/getPrintersPos': ({ company_id }, shop) => printersOf(shop, company_id),
  },
};
