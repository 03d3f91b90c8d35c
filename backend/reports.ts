/*
 * Answers the report requests from the shop's sales, products and users: product movement, sales,
 * receivables, service charges, provider bills and credit payments. The usual path is to filter by
 * company, dates and search text, add up what was found, and then shape the rows. Sales can be in
 * different currencies, so sums multiply each amount by toBase first. Rows that describe a sale
 * start from saleRow or from the history, which keeps them in line with the sales screen. Provider
 * bills are not stored anywhere; they are calculated anew from the company's id at each request.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import { isOnCredit } from '../src/api/codes';
import type {
  CreditPaymentRow,
  CreditPendingGroup,
  PendingProviderInvoice,
  ProductMovementRow,
  ReceivableRow,
  SalesReportRow,
  ServiceChargeOrder,
} from '../src/api/report';
import { dateText } from '../src/core/dates';
import { cents } from '../src/core/money';
import { nextDue, WEEK } from './collection';
import { tradedCurrencies } from './currencies';
import { nameOfUser } from './documents';
import { keptOf } from './productForm';
import { saleRow } from './receipts';
import type { Sale, Shop, StoredProduct } from './records';
import type { Body, Routes } from './route';
import { isVoided, keptOfLine } from './saleRecord';
import { history } from './sales';
import { contains, page, within } from './search';
import { named } from './users';

/** What an amount of the sale is multiplied by for the company's own currency. */
const toBase = (sale: Sale): number => 1 / sale.rate;

function movement(shop: Shop, body: Body): ProductMovementRow[] {
  // Counts are gathered by product id in one pass over the sales, so that the product rows below
  // need a lookup and not another search through them.
  const sold = new Map<number, { units: number; fractions: number }>();
  for (const sale of shop.sales) {
    // Voided sales and those of other companies or dates are left out before their lines are
    // looked at.
    if (sale.company_id !== whole(body.company_id) || isVoided(sale) || !within(body, sale.date)) continue;
    for (const [position, line] of sale.lines.entries()) {
      const counted = sold.get(line.id) ?? { units: 0, fractions: 0 };
      // What keptOfLine leaves of the line is added, not the quantity sold. Whole units and
      // fractions are counted apart, since a product can be sold both ways and the two cannot be
      // added together.
      counted[isSet(line.frag) ? 'fractions' : 'units'] += keptOfLine(sale, position);
      sold.set(line.id, counted);
    }
  }
  // The search narrows the products, not the sales. A product that nobody bought in the period is
  // still listed, with 0 in both counts.
  const found = shop.products.filter(
    ({ company_id, name, code, brand }) =>
      company_id === whole(body.company_id) && contains(body.search, name, code, brand),
  );
  // The page is cut before the rows are built, so the details are looked up for the products on
  // that page alone.
  return page(found, body.page, whole(body.items)).map((product: StoredProduct) => {
    const { units, fractions } = sold.get(product.id) ?? { units: 0, fractions: 0 };
    return {
      id: product.id,
      name: product.name,
      photo_url: product.photo_url ?? null,
      currency: '₡',
      price: product.price,
      cost: keptOf(product).cost ?? 0,
      utility: product.utility,
      discount: product.discount,
      apply_iva: product.apply_iva,
      brand: product.brand,
      code: product.code,
      category: product.category,
      cabys_code: product.cabys?.code ?? '',
      is_fragment: product.is_fragmented,
      quantity: product.quantity,
      current_fragment_quantity: product.current_fragment_quantity,
      quantity_boxes: units,
      quantity_fragment: fractions,
    };
  });
}

/** The same sales as the history lists for the same question, but what was voided was not sold. */
function salesPage(shop: Shop, body: Body): { sales: SalesReportRow[]; currencies: unknown } {
  // Voided sales pass when the request asks for the state 'deleted'; otherwise they are dropped
  // here. The other filters are left to history.
  const rows = history(body, shop, (sale) => body.state === 'deleted' || !isVoided(sale)).sales.map((row) => {
    const sale = shop.sales.find(({ id }) => id === row.sale_id) as Sale;
    // The factor turns an amount of the sale into the company's own currency: rate 0.002 gives
    // 500.000000000000, so 10 becomes 5000. Twelve decimals keep small factors from being rounded
    // away.
    return { ...row, currency_exchange: toBase(sale).toFixed(12) };
  });
  return { sales: rows, currencies: tradedCurrencies(shop, body.company_id) };
}

/**
 * The position is the sale's credit_date_type; a number outside the list gets the first name.
 */
const PLANS = ['Sin plan', 'Semanal', 'Quincenal', 'Mensual'];

/**
 * Adds the credit terms to the history's row. Days of the week count from 1, so day 1 reads
 * WEEK[0], while 0 finds nothing and gives an empty text.
 */
const receivable = (shop: Shop, sale: Sale): ReceivableRow => ({
  ...saleRow(shop, sale),
  is_paid: sale.balance > 0 ? 0 : 1,
  pay_date: nextDue(sale),
  sale_seller_name: nameOfUser(shop, sale.user_id),
  sale_credit_type: PLANS[whole(sale.credit_date_type)] ?? PLANS[0],
  date_type: sale.credit_date_type,
  week_day: WEEK[whole(sale.weekly_day_id) - 1] ?? '',
  weekly_day_1: String(sale.biweekly_day_1),
  weekly_day_2: String(sale.biweekly_day_2),
  monthly_day: String(sale.monthly_day),
});

function receivables(shop: Shop, body: Body) {
  // For seller, customer and currency a 0 means that the filter is off. The company has no such
  // exception and must match.
  const [company, seller, customer, currency] = [
    whole(body.company_id),
    whole(body.seller_id),
    whole(body.customer_id),
    whole(body.currency_id),
  ];
  const found = shop.sales.filter(
    (sale) =>
      sale.company_id === company &&
      isOnCredit(sale.payment_type) &&
      !isVoided(sale) &&
      within(body, sale.date) &&
      (!seller || sale.user_id === seller) &&
      (!customer || whole(sale.client_id) === customer) &&
      (!currency || whole(sale.currency_id) === currency) &&
      contains(body.search, sale.invoice_number, sale.client_name),
  );
  // Amounts are converted one by one and rounded once at the end, so rounding errors do not pile
  // up. A balance of 5000 at rate 1 and one of 10 at rate 0.002 give 10000.00.
  const sum = (amount: (sale: Sale) => unknown) =>
    cents(found.reduce((total, sale) => total + decimal(amount(sale)) * toBase(sale), 0)).toFixed(2);
  // The balance covers all the sales found, not just the page shown. Here reverse changes the
  // array in place, which is harmless to shop.sales because filter made a new one; the last stored
  // sales come first.
  return {
    sellers: shop.users
      .filter(({ companies }) => companies.includes(company))
      .map(({ id, name, photo_url = null }) => ({ id, name, photo_url })),
    currencies: tradedCurrencies(shop, company),
    balance: { total: sum(({ total }) => total), balance: sum(({ balance }) => balance) },
    sales: page(found.reverse(), body.page, whole(body.items)).map((sale) => receivable(shop, sale)),
  };
}

function serviceCharge(shop: Shop, body: Body) {
  const company = whole(body.company_id);
  // Takes sales with the service charge set. A user or currency of 0 in the request leaves that
  // filter off.
  const found = shop.sales.filter(
    (sale) =>
      sale.company_id === company &&
      isSet(sale.apply_service_tax) &&
      !isVoided(sale) &&
      within(body, sale.date) &&
      (!whole(body.user_id) || sale.user_id === whole(body.user_id)) &&
      (!whole(body.currency_id) || whole(sale.currency_id) === whole(body.currency_id)),
  );
  const currencies = tradedCurrencies(shop, company);
  // Amounts of an order stay in the sale's currency, with the factor beside them, while the
  // waiter's sums below are converted. The id given here is the invoice number, not the id of the
  // sale.
  const orderOf = (sale: Sale): ServiceChargeOrder => ({
    id: sale.invoice_number,
    date: sale.date,
    currency_id: sale.currency_id,
    currency_symbol: currencies.find(({ id }) => id === whole(sale.currency_id))?.symbol ?? '',
    currency_exchange: toBase(sale).toFixed(12),
    total: sale.total,
    percent_service_tax: sale.percent_service_tax,
    total_service_tax: sale.total_service_tax,
  });
  // A sale shows up under its user if that user belongs to the company; one made by anybody else
  // is in no waiter's list or sum.
  const waiters = shop.users.filter(({ companies }) => companies.includes(company));
  return {
    currencies,
    users: waiters.map(({ id, name }) => ({ id, name })),
    orders: waiters.flatMap((waiter) => {
      const own = found.filter(({ user_id }) => user_id === waiter.id);
      const sum = (amount: (sale: Sale) => unknown) =>
        cents(own.reduce((total, sale) => total + decimal(amount(sale)) * toBase(sale), 0)).toFixed(2);
      // An empty array makes flatMap leave out a waiter without sales. The users list above still
      // names that waiter, so the filter can offer everybody.
      return own.length === 0
        ? []
        : [
            {
              user_name: waiter.name,
              photo_url: waiter.photo_url ?? null,
              total_sales: sum(({ total }) => total),
              total_service_tax: sum(({ total_service_tax }) => total_service_tax),
              order_list: own.map(orderOf),
            },
          ];
    }),
  };
}

const PROVIDERS = ['Distribuidora El Roble S.A.', 'Lácteos La Pradera S.A.', 'Importadora Centroamericana S.A.'];
const daysFromNow = (days: number) => dateText(new Date(Date.now() + days * 24 * 60 * 60 * 1000));

/** Two bills of each company that its providers still wait for. */
const payable = (company_name: string, company: number): PendingProviderInvoice[] =>
  [0, 1].map((position) => {
    // The amounts follow from the company's id and the position, so the same bill looks the same
    // at each request. Company 1 at position 0 has 184500 + 32750 = 217250, a total of 245492.5
    // and, after the initial payment of 50000, a credit of 195492.5. The dates move with today:
    // that bill began 12 days ago and ends in 18, which makes up its 30 days.
    const subtotal = 184500 + company * 32750 + position * 91200;
    return {
      invoice_number: `FE-${2041 + company * 10 + position}`,
      guide_number: `G-${881 + position}`,
      name: PROVIDERS[(company + position) % PROVIDERS.length],
      company_name,
      creation_date: daysFromNow(-12 - position * 5),
      start_date: daysFromNow(-12 - position * 5),
      end_date: daysFromNow(18 - position * 5),
      days_term: 30,
      local_currency: '₡',
      subtotal,
      total_discount: 0,
      total: cents(subtotal * 1.13),
      initial_payment: 50000,
      credit_total: cents(subtotal * 1.13 - 50000),
      observations: position ? 'Entrega parcial' : '',
    };
  });

/**
 * Without a company id the bills of all companies are given, grouped by company. The last filter
 * drops a company whose bills were all sorted out by date or search.
 */
const pendingBills = (shop: Shop, body: Body): CreditPendingGroup[] =>
  shop.companies
    .filter(({ id }) => !whole(body.company_id) || id === whole(body.company_id))
    .map(({ id, name }) => ({
      company_name: name,
      data: payable(name, id).filter(
        (bill) => within(body, bill.creation_date) && contains(body.search, bill.invoice_number, bill.name),
      ),
    }))
    .filter(({ data }) => data.length > 0);

/**
 * Makes one row for each payment, so a sale paid in three parts appears three times and one
 * without payments not at all.
 */
const creditPayments = (shop: Shop): CreditPaymentRow[] =>
  shop.sales.flatMap((sale) =>
    sale.payments.map((payment) => {
      // Supplies the names, photo and currency symbol. The row has an empty text for a missing
      // photo, which is turned into null below.
      const row = saleRow(shop, sale);
      return {
        photo_url: row.client_photo || null,
        name: row.client_name,
        company_name: row.company_name,
        sales_credit_id: payment.id,
        invoice_number: sale.invoice_number,
        date: payment.date,
        local_currency: row.currency,
        total: payment.payment,
      };
    }),
  );

/**
 * The routes with Index in their name mostly add what a page needs when it opens, such as the
 * user's companies. In salesReportIndex the company_id comes after the spread, so the user's first
 * company replaces whatever the request named.
 */
export const reports: Routes = {
  signedIn: {
    'report/getProductMovementReport': (body, shop) => movement(shop, body),
    'report/salesReportIndex': (body, shop, user) => ({
      companies: named(shop, user),
      ...salesPage(shop, { ...body, company_id: user.companies[0] }),
    }),
    'report/salesReport': (body, shop) => salesPage(shop, body),
    'report/getAccountsReceivableIndex': (body, shop) => receivables(shop, body),
    'report/getClientServiceReport': (body, shop) => serviceCharge(shop, body),
    'report/getCreditPendingReportIndex': (body, shop, user) => ({
      companies: named(shop, user),
      accounts: pendingBills(shop, body),
    }),
    'report/getCreditPendingReport': (body, shop) => pendingBills(shop, body),
    'report/creditPaymentIndex': (_body, shop, user) => ({ data: creditPayments(shop), companies: named(shop, user) }),
  },
};
