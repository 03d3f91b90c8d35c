/*
 * Fills a new shop with a month of sales, with papers that wait to be billed, and with the rooms
 * of a restaurant. Sales take one path: lines are picked from the favourites, saleOf makes a
 * complete request of them, payment changes how it was paid, and saleFrom turns it into the stored
 * sale. The choices come from dice started with a number made of the company, so adding or moving
 * a roll shifts everything rolled after it. The tables have to exist before the papers that lie on
 * them.
 */
import type { Product, SaleLine } from '../../src/api/pos';
import type { SaleRequest } from '../../src/api/registerSale';
import { dateText } from '../../src/core/dates';
import { cents } from '../../src/core/money';
import { type Amounts, amountsOf, totalOf } from '../amounts';
import { dice } from '../dice';
import { lineOf } from '../lines';
import type { DocumentKind, OpenDocument, Shop, StoredCustomer } from '../records';
import { saleFrom, stamp } from '../saleRecord';
import { activitiesOfEdition } from './ebilling';
import { CURRENCIES } from './settings';

/** What sells most: some services, and the first goods of the catalogue. */
function favourites(shop: Shop, company_id: number): Product[] {
  const products = shop.products.filter((product) => product.company_id === company_id);
  const of = (service: number, amount: number) =>
    products.filter(({ is_service }) => is_service === service).slice(0, amount);
  // Services come first, then goods, each in the order of the catalogue. A company with fewer than
  // that simply gets a shorter list.
  return [...of(1, 10), ...of(0, 50)];
}

function pickLines(products: Product[], roll: (sides: number) => number): SaleLine[] {
  // One to four lines, each seven products further on and starting over at the end: with 60
  // products and a first of 55, the positions are 55, 2, 9 and 16. The list must not be empty.
  const first = roll(products.length);
  return Array.from({ length: 1 + roll(4) }, (_, position) =>
    lineOf(products[(first + position * 7) % products.length], 1 + roll(3), position + 1),
  );
}

/** A sale in colones, paid in cash to the cent; the changes say what was different. */
export function saleOf(
  shop: Shop,
  company_id: number,
  lines: SaleLine[],
  changes: Partial<SaleRequest> = {},
): SaleRequest {
  // Restaurants charge for the service.
  const service_percent = shop.edition === 7 ? 10 : 0;
  const amounts: Amounts = amountsOf(lines, { service_percent });
  // Each part is rounded before the total is made of them. Rounding only the total could leave it
  // a cent away from the sum of its parts, and such a sale is refused.
  const [subtotal, discount, total_tax, service] = [
    amounts.subtotal,
    amounts.discount,
    amounts.tax,
    amounts.service,
  ].map(cents);
  const total = cents(totalOf(shop.edition, { subtotal, discount, tax: total_tax, service, exoneration: 0 }));
  // The changes come last and win over every default, but the sums aren't worked out again:
  // whoever changes a total or a payment must keep the other keys in step.
  return {
    electronic_document_type: 4,
    observations: '',
    company_id,
    economic_activity_id: activitiesOfEdition(shop.edition)[0].id,
    cash_id: company_id,
    client_id: null,
    client_name: null,
    client_email: null,
    payment_type: 1,
    end_date_payment_credit: null,
    is_paid_with_cash: 1,
    paid_with_cash: total,
    is_paid_with_credit_card: 0,
    paid_with_credit_card: 0,
    card_reference: '',
    payed_with_transaction: 0,
    paid_with_transaction: 0,
    transaction_reference: '',
    payed_with_check: 0,
    paid_with_check: 0,
    check_reference: '',
    subtotal,
    discount,
    total_tax,
    total,
    payment: total,
    initial_payment: 0,
    amount_change: 0,
    is_general_discount: 0,
    discount_percent: 0,
    change_sale_date: 1,
    date_invoice_manually: dateText(new Date()),
    sale_from_id: 0,
    separated: 0,
    sale_from_order_id: 0,
    apply_service_tax: service_percent ? 1 : 0,
    percent_service_tax: '10.00',
    total_service_tax: service,
    is_contingency_invoice: 0,
    contingency_invoice_number: 0,
    contingency_invoice_date: null,
    contingency_invoice_reason: null,
    currency_id: 29,
    product_list: JSON.stringify(lines),
    price_list_id: 0,
    credit_date_type: 0,
    weekly_day_id: 1,
    biweekly_day_1: 1,
    biweekly_day_2: 1,
    monthly_day: 1,
    balance_payment: 0,
    currency_exchange: '1.00',
    apply_exoneration: 0,
    exoneration_institution_name: '',
    exoneration_type_id: 1,
    exoneration_number: '',
    exoneration_percent: 0,
    exoneration_date: stamp(new Date()),
    exoneration_order: '',
    exoneration_total: 0,
    third_client_name: '',
    receptor_sign: '',
    ...changes,
  };
}

const client = ({ id, name, email }: StoredCustomer) => ({
  client_id: id,
  client_name: name,
  client_email: email ?? '',
});

/** When a customer pays what is owed: each keeps to one way, and some to none but a last day. */
function creditPlan({ id }: StoredCustomer, total: number): Partial<SaleRequest> {
  // Between none and four days from now, by the remainder of the id.
  const due = new Date(Date.now() + (id % 5) * 24 * 60 * 60 * 1000);
  // Everything follows from the customer's id, so the same customer gets the same plan on each
  // sale. Id 7 gives credit type 3, weekly day 1, days 8 and 22 of the month, and monthly day 8.
  // No day goes beyond 28, which every month has.
  return {
    credit_date_type: id % 4,
    weekly_day_id: 1 + (id % 7),
    biweekly_day_1: 1 + (id % 14),
    biweekly_day_2: 15 + (id % 14),
    monthly_day: 1 + (id % 28),
    balance_payment: id % 3 ? cents(total / 4) : 0,
    end_date_payment_credit: dateText(due),
  };
}

/** Some paid by card, some by transfer, one in eleven on credit with a part paid at once. */
function payment(total: number, roll: number, customer: StoredCustomer): Partial<SaleRequest> {
  // A quarter is paid at once: of 10000, 2500 are paid and saleFrom leaves a balance of 7500.
  if (roll === 0) {
    const paid = cents(total / 4);
    const credit = { payment_type: 2, ...creditPlan(customer, total), ...client(customer) };
    return { ...credit, paid_with_cash: paid, payment: paid, initial_payment: paid };
  }
  // saleOf starts from a sale paid in cash, so the cash has to be taken out again, or the total
  // would be paid twice.
  const none = { is_paid_with_cash: 0, paid_with_cash: 0 };
  // Of the eleven rolls, 1 to 4 pay by card, 5 and 6 by transfer, and the rest keep the cash of
  // saleOf.
  if (roll < 5) return { ...none, is_paid_with_credit_card: 1, paid_with_credit_card: total, card_reference: '4821' };
  if (roll < 7)
    return { ...none, payed_with_transaction: 1, paid_with_transaction: total, transaction_reference: 'SINPE' };
  // Roll 7 is a cash sale with the customer's name on it; 8 to 10 stay without one.
  return roll === 7 ? client(customer) : {};
}

/** What was sold in the last thirty days, so that the first look at the figures shows a living business. */
export function addHistory(shop: Shop, company_id: number): void {
  const roll = dice(4177 + company_id * 31 + shop.edition);
  // Exempt customers are left out, since the requests built here carry no exoneration.
  const customers = shop.customers.filter((customer) => customer.company_id === company_id && !customer.is_exempt);
  const products = favourites(shop, company_id);
  const now = new Date();
  // Runs from the oldest day to today, because saleFrom numbers each sale one after the last
  // stored one; in any other order, numbers and dates would disagree.
  for (let daysAgo = 30; daysAgo >= 0; daysAgo--) {
    const sold = 5 + roll(8);
    for (let position = 0; position < sold; position++) {
      // Earlier days between eight in the morning and six in the evening, today until this minute.
      const minute = daysAgo
        ? 480 + (position * 600) / sold
        : (position / sold) * (now.getHours() * 60 + now.getMinutes());
      // The minutes of the whole day are given with hour 0 and Date carries them over: 480 becomes
      // eight o'clock. A day below 1 falls into the month before in the same way.
      const date = new Date(now.getFullYear(), now.getMonth(), now.getDate() - daysAgo, 0, minute);
      const lines = pickLines(products, roll);
      // Picks among the first forty, so at least that many customers who aren't exempt are needed.
      const customer = customers[roll(40)];
      const tender = roll(11);
      const user_id = 1 + roll(3);
      const body = saleOf(shop, company_id, lines);
      // The payment needs the finished total, so the request is built first and its payment keys
      // are replaced afterwards.
      const request = { ...body, ...payment(Number(body.total), tender, customer) };
      // Stored directly, without the route: the past sales take nothing from the stock that the
      // shop starts with.
      shop.sales.push(saleFrom(shop, request, lines, stamp(date), user_id));
    }
  }
}

/** How many papers wait in each tab when the day begins. */
const WAITING: Record<number, Partial<Record<DocumentKind, number>>> = {
  0: { orders: 4, proforms: 3 },
  1: { proforms: 2 },
  3: { proforms: 2 },
  5: { orders: 1, proforms: 2 },
  7: { tables: 9, take_away: 4, proforms: 2 },
  10: { orders: 5, proforms: 4 },
  11: { proforms: 5 },
  12: { orders: 2, proforms: 2 },
  16: { proforms: 1 },
};

const VEHICLES = [
  { brand: 'Toyota', model: 'Hilux', style: 'Pick-up', year: '2019', plaque: 'CL-284511', color: '#c62828' },
  { brand: 'Hyundai', model: 'Accent', style: 'Sedán', year: '2014', plaque: 'BGT-771', color: '#eceff1' },
  { brand: 'Suzuki', model: 'Jimny', style: 'Todoterreno', year: '2022', plaque: 'MLK-305', color: '#2e7d32' },
];

const inDollars = (product: Product): Product => {
  // The rate is dollars per colón, so the price is multiplied: 5200 at 1/520 becomes 10.00. The
  // other prices are dropped, as they would still be in colones.
  const price = (Number(product.price) * Number(CURRENCIES[1].exchange_rate)).toFixed(2);
  return { ...product, price, price_list: [] };
};

export function addWaiting(shop: Shop, company_id: number): void {
  const roll = dice(911 + company_id);
  const customers = shop.customers.filter((customer) => customer.company_id === company_id);
  const products = favourites(shop, company_id);
  const tables = shop.tables.filter((table) => table.company_id === company_id);
  // An edition without a row of its own gets the papers of row 0.
  for (const [kind, amount = 0] of Object.entries(WAITING[shop.edition] ?? WAITING[0])) {
    for (let position = 0; position < amount; position++) {
      // Every third paper has no customer; the others take one from positions 3 to 62.
      const customer = position % 3 === 2 ? undefined : customers[3 + roll(60)];
      // The second of every three is in dollars, but only among orders and proforms. Its products
      // are converted before the lines are picked, so that currency and prices agree.
      const foreign = position % 3 === 1 && ['orders', 'proforms'].includes(kind);
      // The papers lie 17 minutes apart, the oldest first: four orders are 68, 51, 34 and 17
      // minutes old.
      const document: OpenDocument = {
        id: shop.nextId(),
        company_id,
        kind: kind as DocumentKind,
        date: stamp(new Date(Date.now() - (amount - position) * 17 * 60000)),
        user_id: 1 + roll(3),
        client_id: customer?.id ?? null,
        client_name: customer?.name ?? null,
        discount_percent: 0,
        apply_service_tax: shop.edition === 7 ? 1 : 0,
        currency_id: foreign ? 2 : 29,
        lines: pickLines(foreign ? products.map(inDollars) : products, roll),
      };
      // Steps of three spread the papers over the rooms: with 28 tables, nine papers take
      // positions 0 to 24 and no table twice. Without tables this fails, so addRooms must have
      // run.
      if (kind === 'tables') document.table_id = tables[(position * 3) % tables.length].id;
      if (kind === 'repair_orders') document.about = VEHICLES[position % VEHICLES.length];
      shop.documents.push(document);
    }
  }
}

/**
 * The order matters: addRooms treats the third room as the bar by its position.
 */
const LOUNGES: [name: string, tables: number][] = [
  ['Salón principal', 14],
  ['Terraza', 9],
  ['Barra', 5],
];

/** Three rooms whose tables stand apart on the floor plan of 1400 by 500. */
export function addRooms(shop: Shop, company_id: number): void {
  LOUNGES.forEach(([name, amount], room) => {
    // Ids are built from the company and the room: the first room of company 1 is 11, and its
    // tables start at 1101. They stay apart as long as a company has fewer than ten rooms.
    const lounge_id = company_id * 10 + room + 1;
    shop.lounges.push({ id: lounge_id, name, company_id });
    for (let position = 0; position < amount; position++) {
      // Seven tables to a row, 190 apart, with rows 230 apart: 14 tables fill two rows from 40 to
      // 1180 across, at 60 and 290 down. Each room starts its numbers 20 higher, so the names run
      // from Mesa 1, Mesa 21 and Barra 41.
      shop.tables.push({
        id: lounge_id * 100 + position + 1,
        company_id,
        lounge_id,
        name: `${name === 'Barra' ? 'Barra' : 'Mesa'} ${room * 20 + position + 1}`,
        type: room === 2 ? 8 : 1 + ((position * 3) % 10),
        left_position: 40 + (position % 7) * 190,
        top_position: 60 + Math.floor(position / 7) * 230,
        rotate: position % 5 === 4 ? 45 : 0,
        fields: room === 2 ? 1 : 2 + (position % 3) * 2,
        photo_url: null,
      });
    }
  });
}
