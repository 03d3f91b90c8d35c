/*
 * Plans the collection of credit sales: which sale is due on which day of a month, what a customer
 * owes, and who collects it on what plan. isDue holds the rule for a single day; agenda asks it
 * for the days of a month and nextDue for the days ahead. The changing handlers go through update,
 * which writes to the stored sales and answers with the account built afterwards, so the caller
 * sees the new state.
 */
import { whole } from '../src/api/answers';
import { isOnCredit } from '../src/api/codes';
import type { CustomerCreditAccount, CustomerCreditSale } from '../src/api/creditAccount';
import { dateText } from '../src/core/dates';
import { activitiesOf } from './billingSetup';
import { tradedCurrencies } from './currencies';
import { nameOfUser } from './documents';
import { printerInUse } from './printers';
import { saleRow } from './receipts';
import type { Sale, Shop } from './records';
import type { Body, Routes } from './route';
import { isVoided } from './saleRecord';
import { contains } from './search';

/**
 * Sunday comes first, as in Date.getDay, but stored weekdays count from 1: a Wednesday is 4 and is
 * found here at position 3.
 */
export const WEEK = ['Domingo', 'Lunes', 'Martes', 'Miércoles', 'Jueves', 'Viernes', 'Sábado'];
/**
 * The position is the credit_date_type. Type 0 is an empty text, which updateDateType relies on to
 * refuse it.
 */
const PLANS = ['', 'Semanal', 'Quincenal', 'Mensual'];

const isCredit = (sale: Sale) => isOnCredit(sale.payment_type) && !isVoided(sale);

/** Whether something of a sale is, or was, to be collected on a day: none after the one that paid it off. */
function isDue(sale: Sale, day: Date, text: string): boolean {
  // Both sides are year-month-day texts, so comparing them as text compares the days. Nothing is
  // due before the day of the sale.
  if (text < sale.date.slice(0, 10)) return false;
  // A settled sale stays visible up to the day of payments[0], which is taken as the payment that
  // settled it; without payments the day of the sale is the limit.
  if (sale.balance <= 0 && text > (sale.payments[0]?.date ?? sale.date).slice(0, 10)) return false;
  // Picks the answer for the sale's plan: 1 by weekday, 2 by either of two days of the month, 3 by
  // one day of the month.
  const days = {
    1: whole(sale.weekly_day_id) === day.getDay() + 1,
    2: [sale.biweekly_day_1, sale.biweekly_day_2].some((date) => whole(date) === day.getDate()),
    3: whole(sale.monthly_day) === day.getDate(),
  }[whole(sale.credit_date_type)];
  // Only a type outside 1 to 3 gives undefined and falls back to the end date. A plan that doesn't
  // match gives false, which ?? lets stand.
  return days ?? sale.end_date_payment_credit?.slice(0, 10) === text;
}

/** The next day on which something of a sale is to be collected; empty when there is none. */
export function nextDue(sale: Sale): string {
  if (sale.balance <= 0) return '';
  const today = new Date();
  // Today counts too, and 31 days ahead are tried after it, enough for a weekly plan to come
  // round.
  for (let ahead = 0; ahead <= 31; ahead++) {
    // Adding to the day of the month lets Date cross into the next one: 30 January plus 3 is 2
    // February.
    const day = new Date(today.getFullYear(), today.getMonth(), today.getDate() + ahead);
    if (isDue(sale, day, dateText(day))) return dateText(day);
  }
  // No day in the range matched, so the end date of the credit is given, or empty text if there is
  // none.
  return sale.end_date_payment_credit?.slice(0, 10) ?? '';
}

/**
 * The filters by number: 0 takes everything, 1 what is still owed, 2 what has had a payment.
 * agenda uses the first for an unknown number.
 */
const OPTIONS: ((sale: Sale) => boolean)[] = [
  () => true,
  ({ balance }) => balance > 0,
  ({ payments }) => payments.length > 0,
];

/** The month of a day, each of its days with what is to be collected then. */
function agenda({ company_id, search, option, seller_id, currency_id, date }: Body, shop: Shop) {
  // A seller or currency of 0 means no restriction.
  const credits = shop.sales.filter(
    (sale) =>
      sale.company_id === whole(company_id) &&
      isCredit(sale) &&
      (OPTIONS[whole(option ?? 0)] ?? OPTIONS[0])(sale) &&
      (!whole(seller_id ?? 0) || sale.user_id === whole(seller_id)) &&
      (!whole(currency_id ?? 0) || whole(sale.currency_id) === whole(currency_id)) &&
      contains(search, sale.invoice_number, sale.client_name),
  );
  const [year, month] = String(date).split('-').map(Number);
  // Day 0 of the following month is the last of this one. As month counts from 1 here and Date
  // counts from 0, "2024-02" gives new Date(2024, 2, 0), 29 February, and so 29 entries. Days with
  // nothing due stay in as empty lists.
  const items = Array.from({ length: new Date(year, month, 0).getDate() }, (_, position) => {
    const day = new Date(year, month - 1, position + 1);
    const text = dateText(day);
    return [text, credits.filter((sale) => isDue(sale, day, text)).map((sale) => saleRow(shop, sale))] as const;
  });
  return {
    economic_activity: activitiesOf(shop, company_id),
    items: Object.fromEntries(items),
    currencies: tradedCurrencies(shop, company_id),
    setting: shop.settings.get(whole(company_id)),
  };
}

/**
 * Turns a sale into a line of the customer's account. The exchange is the reciprocal of the stored
 * rate, so 0.002 is given as 500. Without a weekday the position is -1 and week_day is undefined.
 */
function creditSale(shop: Shop, sale: Sale): CustomerCreditSale {
  const row = saleRow(shop, sale);
  const seller = shop.users.find(({ id }) => id === sale.user_id);
  return {
    id: sale.id,
    invoice_number: sale.invoice_number,
    invoice_number_hacienda: sale.number_hacienda,
    date: sale.date,
    is_paid: row.sale_is_paid,
    sale_payment_type_id: sale.payment_type,
    seller_name: nameOfUser(shop, sale.user_id),
    seller_photo_url: seller?.photo_url ?? null,
    credit_type: PLANS[whole(sale.credit_date_type)] ?? '',
    date_type: sale.credit_date_type,
    week_day: WEEK[whole(sale.weekly_day_id) - 1],
    weekly_day_1: sale.biweekly_day_1,
    weekly_day_2: sale.biweekly_day_2,
    monthly_day: sale.monthly_day,
    currency: row.currency,
    currency_exchange: 1 / sale.rate,
    subtotal: sale.subtotal,
    discount: sale.discount,
    total_tax: sale.total_tax,
    total: sale.total,
    initial_payment: sale.initial_payment,
    current_credit_balance: sale.balance,
  };
}

/**
 * The sales are listed with the last stored one first; reverse works on the filtered copy, so the
 * shop's order stays.
 */
function account(shop: Shop, { client_id, company_id }: Body): CustomerCreditAccount | { error: string } {
  const client = shop.customers.find(({ id }) => id === whole(client_id));
  if (!client) return { error: 'not_found' };
  return {
    client_id: client.id,
    name: client.name,
    identification: client.identification ?? '',
    phone: client.phone ?? '',
    email: client.email ?? '',
    address: client.address ?? '',
    photo_url: client.photo_url ?? null,
    currency: shop.currencies[0].symbol,
    sales: shop.sales
      .filter((sale) => sale.company_id === whole(company_id) && sale.client_id === client.id && isCredit(sale))
      .reverse()
      .map((sale) => creditSale(shop, sale)),
  };
}

/** Changes one credit sale of a customer, or all of them, and answers the account as it is then. */
function update(shop: Shop, body: Body, wanted: (sale: Sale) => boolean, values: Partial<Sale>) {
  // Company and customer must match as well, so a sale number alone doesn't reach another
  // customer's sale.
  const sales = shop.sales.filter(
    (sale) => sale.company_id === whole(body.company_id) && sale.client_id === whole(body.client_id) && wanted(sale),
  );
  for (const sale of sales) Object.assign(sale, values);
  return { state: sales.length > 0, data: account(shop, body) };
}

/**
 * Gives null for an unknown user, and the handlers then refuse without touching a sale.
 */
const sellerOf = (shop: Shop, { seller_id }: Body): Partial<Sale> | null =>
  shop.users.some(({ id }) => id === whole(seller_id)) ? { user_id: whole(seller_id) } : null;

export const collection: Routes = {
  signedIn: {
    'collection/index': (body, shop) => ({
      ...agenda(body, shop),
      printer: printerInUse(shop, body.company_id),
    }),
    'collection/getCollectionList': agenda,
    'sales/getClientCredits': (body, shop) => account(shop, body),
    'sales/updateSellerClient'(body, shop) {
      const seller = sellerOf(shop, body);
      return seller ? update(shop, body, isCredit, seller) : { state: false };
    },
    'sales/updateSellerSale'(body, shop) {
      const seller = sellerOf(shop, body);
      return seller ? update(shop, body, ({ id }) => id === whole(body.sale_id), seller) : { state: false };
    },
    'sales/updateDateType'(body, shop) {
      const type = whole(body.date_type_id);
      // Refuses 0, whose name is empty, and numbers beyond the list; 1 to 3 remain.
      if (!PLANS[type]) return { state: false };
      return update(shop, body, ({ id }) => id === whole(body.sale_id), {
        credit_date_type: type,
        weekly_day_id: whole(body.week_day_id),
        biweekly_day_1: whole(body.biweekly_day_1),
        biweekly_day_2: whole(body.biweekly_day_2),
        monthly_day: whole(body.monthly_day),
      });
    },
  },
};
