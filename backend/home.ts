/*
 * Works out the dashboard's figures for one company and a span of days, from the shop's sales,
 * appointments and open documents. figures picks the sales that count, splits off those on credit
 * and spreads out their lines; tenders adds up the means of payment, and ranked makes the short
 * lists for the charts. Money is divided by the rate of its sale before it is summed, so that
 * sales in different currencies can be added.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import { isOnCredit } from '../src/api/codes';
import type { DashboardFigures, NamedTotal } from '../src/api/home';
import type { SaleBalance } from '../src/api/salesHistory';
import { unitPrice } from './amounts';
import { nameOfUser, openDocuments } from './documents';
import type { DocumentKind, Sale, Shop } from './records';
import type { Body, Routes } from './route';
import { followUpOf, isVoided, keptOfLine } from './saleRecord';

/** As many as the charts have colours. */
const SHOWN = 7;

/** The largest sums, by name. */
function ranked(entries: (readonly [name: string, amount: number])[]): NamedTotal[] {
  const sums = new Map<string, number>();
  for (const [name, amount] of entries) sums.set(name, (sums.get(name) ?? 0) + amount);
  // Entries of one name are merged before the cut: 2 and 4 of one dish make 6 and beat 5 of
  // another. Sums of zero or less are dropped, so a list may be shorter than SHOWN or empty.
  return [...sums]
    .map(([name, total]) => ({ name, total }))
    .filter(({ total }) => total > 0)
    .sort((a, b) => b.total - a.total)
    .slice(0, SHOWN);
}

/** An amount of the sale in the company's own currency, at the rate of the sale. */
const base = (sale: Sale, amount: unknown): number => decimal(amount) / sale.rate;

/** What was given back of a sale out of the drawer. */
const cashBack = (sale: Sale): number => followUpOf(sale).refunds.reduce((sum, { cash }) => sum + cash, 0);

function tenders(sales: Sale[]) {
  /** What was paid at once, and with every later payment. */
  const sum = (atOnce: (sale: Sale) => number, later: (payment: SaleBalance) => unknown) =>
    sales.reduce((total, sale) => {
      // Later payments are added in the sale's currency and converted together with the first one:
      // 10000 at once and 5000 later at rate 500 give 30.
      const paid = sale.payments.reduce((amount, payment) => amount + decimal(later(payment)), atOnce(sale));
      return total + base(sale, paid);
    }, 0);
  // Change and cash refunds lower the cash alone: 10000 handed over, 1500 change and 2000 given
  // back leave 6500.
  return {
    cash: sum(
      (sale) => decimal(sale.paid_with_cash) - decimal(sale.amount_change) - cashBack(sale),
      ({ cash_amount }) => cash_amount,
    ),
    card: sum(
      (sale) => decimal(sale.paid_with_credit_card),
      ({ card_amount }) => card_amount,
    ),
    check: sum(
      (sale) => decimal(sale.paid_with_check),
      ({ amount_check }) => amount_check,
    ),
    transaction: sum(
      (sale) => decimal(sale.paid_with_transaction),
      ({ amount_transaction }) => amount_transaction,
    ),
  };
}

/** What each edition counts as orders that wait. */
const ORDERS: Record<number, DocumentKind> = { 1: 'repair_orders', 7: 'tables', 16: 'repair_orders' };

function figures({ company_id, start_date, end_date, user_id }: Body, shop: Shop): DashboardFigures {
  // Compares the first ten characters as text, which works only for dates written year first with
  // leading zeros. Both ends count, so a sale late on the last day is included.
  const isWithin = (date: string) => date.slice(0, 10) >= String(start_date) && date.slice(0, 10) <= String(end_date);
  const sales = shop.sales.filter(
    (sale) =>
      sale.company_id === whole(company_id) &&
      !isVoided(sale) &&
      isWithin(sale.date) &&
      (!whole(user_id) || sale.user_id === whole(user_id)),
  );
  // The chosen user narrows the sales but not the appointments.
  const appointments = shop.appointments.filter(
    (appointment) =>
      appointment.company_id === whole(company_id) && isSet(appointment.is_active) && isWithin(appointment.start_date),
  );
  const credit = sales.filter((sale) => isOnCredit(sale.payment_type));
  const lines = sales.flatMap((sale) =>
    sale.lines.map((line, position) => {
      // This quantity replaces the line's own in the copy, so the counts and amounts below rest on
      // the same number.
      const quantity = keptOfLine(sale, position);
      // The prices of the lines are those of the sale before its own exchange.
      return { ...line, quantity, amount: base(sale, quantity * unitPrice(line) * decimal(sale.currency_exchange)) };
    }),
  );
  const popular = (services: boolean) => {
    const chosen = lines.filter((line) => isSet(line.is_service) === services);
    // The ranking knows only names, so products that share one are counted together and show the
    // photo of the first such line.
    return ranked(chosen.map((line) => [line.name, line.quantity])).map((item) => ({
      ...item,
      photo_url: chosen.find(({ name }) => name === item.name)?.photo_url,
    }));
  };
  // Sales without a client don't add to the active clients. Waiting orders are counted as they
  // stand now, whatever days or user were asked for, and editions absent from ORDERS count plain
  // orders.
  return {
    reservations: appointments.length,
    active_clients: new Set(sales.map(({ client_id }) => client_id).filter(Boolean)).size,
    orders: openDocuments(shop, company_id, ORDERS[shop.edition] ?? 'orders').length,
    credit_sales: credit.filter(({ balance }) => balance > 0).length,
    total_cash_sales: tenders(sales.filter((sale) => !credit.includes(sale))),
    total_credit_sales: {
      ...tenders(credit),
      pending: credit.reduce((total, sale) => total + base(sale, sale.balance), 0),
    },
    popular_products: popular(false),
    popular_services: popular(true),
    best_sellers: ranked(sales.map((sale) => [nameOfUser(shop, sale.user_id), base(sale, sale.total)])),
    sold_categories: ranked(lines.map((line) => [line.category, line.amount])),
    sold_products: ranked(lines.map((line) => [line.name, line.quantity])),
  };
}

export const home: Routes = {
  signedIn: {
    'home/getCharts': figures,
    'api/notification/add_notification_push': () => 1,
  },
};
