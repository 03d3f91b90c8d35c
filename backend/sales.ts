/*
 * Answers the sales routes: registering a sale or a payment on credit, listing a period, and
 * handing out receipts and files. A request that registers something is checked first and refused
 * by throwing, which orRefused turns into the answer 0; the shop is changed only after that. Sales
 * are appended to shop.sales in the order they come in, and both the invoice numbers and the
 * history rely on that order.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import { isOnCredit } from '../src/api/codes';
import type { SaleBalance } from '../src/api/salesHistory';
import { cents } from '../src/core/money';
import { activitiesOf } from './billingSetup';
import { tradedCurrencies } from './currencies';
import { closeDocument, isBilled, nameOfUser } from './documents';
import { invoicePdf } from './pdf';
import { printerInUse } from './printers';
import { printRecord, saleDocument, saleRow } from './receipts';
import type { Sale, Shop, User } from './records';
import type { Body, Routes } from './route';
import { checkPayment, checkSale, Refused } from './saleCheck';
import { isVoided, saleFrom, stamp } from './saleRecord';
import { contains, page } from './search';
import { notePlace, noteRate } from './shifts';
import { takeFromStock } from './stock';

function addSale(body: Body, shop: Shop, user: User): number {
  const { sale: request, lines } = checkSale(shop, body);
  // Must stand before anything is written: a refusal further down would leave the stock lowered
  // without a sale.
  if (isBilled(shop, request, lines)) throw new Refused('the document is billed already');
  const now = stamp(new Date());
  // A date set by hand has no time, so the time of now is added, with its leading space:
  // 2024-05-03 and " 14:20:05".
  const date = isSet(request.change_sale_date) ? request.date_invoice_manually + now.slice(10) : now;
  const sale = saleFrom(shop, request, lines, date, user.id);
  for (const line of lines) takeFromStock(shop, line);
  const document = closeDocument(shop, request, lines);
  // The table's name is copied to the sale while the closed document is at hand; a sale without a
  // table keeps an empty name.
  sale.rest_table_name = shop.tables.find(({ id }) => id === document?.table_id)?.name ?? '';
  shop.sales.push(sale);
  return sale.id;
}

/**
 * Lowers what is owed on a credit sale and records the payment. The balances written down come
 * from the stored sale, not from the request: 5000 owed and 1000 paid give 4000.
 */
function addPayment(body: Body, shop: Shop): number {
  const { payment, sale } = checkPayment(shop, body);
  const recorded: SaleBalance = {
    id: shop.nextId(),
    date: stamp(new Date()),
    cash_amount: payment.paid_with_cash,
    card_amount: payment.paid_with_credit_card,
    amount_check: payment.paid_with_check,
    amount_transaction: payment.paid_with_transaction,
    last_balance: sale.balance,
    payment: payment.payment,
    new_balance: cents(sale.balance - decimal(payment.payment)),
  };
  sale.balance = decimal(recorded.new_balance);
  // The latest payment goes to the front, where the sale's balance list expects it.
  sale.payments.unshift(recorded);
  // The record itself has no field for the register or the rate, so both are noted beside it.
  notePlace(recorded, payment.cash_id);
  noteRate(recorded, payment.currency_exchange);
  return recorded.id;
}

/** A sale that can't be taken is answered 0; the console says why. */
const orRefused =
  (path: string, register: typeof addSale): typeof addSale =>
  (body, shop, user) => {
    try {
      return register(body, shop, user);
    } catch (error) {
      // Only a refusal or unreadable JSON counts as an answer. Any other error is passed on, so a
      // mistake in the code doesn't look like a refused sale.
      if (!(error instanceof Refused) && !(error instanceof SyntaxError)) throw error;
      console.log(`${path} refused: ${error instanceof Refused ? error.message : 'product_list is no JSON'}`);
      return 0;
    }
  };

/** The sale of an id; for pay type 2 the id is that of a payment. */
function find(shop: Shop, { sale_id, pay_type }: Body) {
  const id = whole(sale_id);
  if (whole(pay_type) !== 2) return { sale: shop.sales.find((candidate) => candidate.id === id) };
  // A payment's id says nothing about its sale, so the sales are searched for the one that holds
  // it.
  const sale = shop.sales.find(({ payments }) => payments.some((payment) => payment.id === id));
  return { sale, payment: sale?.payments.find((payment) => payment.id === id) };
}

const NOT_FOUND = { error: 'not_found' };

/** The tax authority's number and its key of 50 digits. */
export function issueElectronicDocument(shop: Shop, sale: Sale, type: number): void {
  const company = shop.companies.find(({ id }) => id === sale.company_id);
  // Day, month and two digits of the year: 2024-05-03 becomes 030524.
  const day = `${sale.date.slice(8, 10)}${sale.date.slice(5, 7)}${sale.date.slice(2, 4)}`;
  // Twenty digits: 8 fixed, 2 for the type, 10 for the invoice. Type 4 and invoice 57 give
  // 00100001040000000057.
  sale.number_hacienda = `00100001${String(type).padStart(2, '0')}${String(sale.invoice_number).padStart(10, '0')}`;
  const issuer = company?.ced_juridical.replace(/\D/g, '').padStart(12, '0');
  // 3 + 6 + 12 + 20 + 1 + 8 = 50 digits, as long as the sale's id has no more than eight. The
  // number must be set first, since it is part of the key.
  sale.key_hacienda = `506${day}${issuer}${sale.number_hacienda}1${String(sale.id).padStart(8, '0')}`;
}

/**
 * A word that isn't listed, such as "all", finds no test and so lets every state through.
 */
const STATES: Record<string, (sale: Sale) => boolean> = {
  cash: (sale) => !isOnCredit(sale.payment_type),
  credit: (sale) => isOnCredit(sale.payment_type),
  // A voided sale keeps its balance, so it has to be left out here explicitly.
  pending: (sale) => sale.balance > 0 && !isVoided(sale),
  deleted: isVoided,
};

/** Sales of a period, the latest first. A year of them is gone through at every page, so the cheap tests come first. */
export function history(
  { company_id, search, start_date, end_date, currency_id, state, page: number }: Body,
  shop: Shop,
  counts: (sale: Sale) => boolean = () => true,
) {
  const [company, currency, from, until] = [
    whole(company_id),
    whole(currency_id),
    String(start_date),
    String(end_date),
  ];
  const chosen = STATES[String(state)];
  const text = String(search ?? '').trim();
  // Dates are compared as text. A moment is longer than its bare day and so sorts after it; for
  // the last day the time is cut off, or sales of that day would be lost. Currency 0 means any
  // currency.
  const found = shop.sales.filter(
    (sale) =>
      sale.company_id === company &&
      sale.date >= from &&
      sale.date.slice(0, 10) <= until &&
      (!currency || whole(sale.currency_id) === currency) &&
      (!chosen || chosen(sale)) &&
      counts(sale) &&
      (!text || contains(text, sale.invoice_number, sale.client_name, nameOfUser(shop, sale.user_id))),
  );
  // The filter made a new array, so reversing it leaves shop.sales in order. Only the 50 sales of
  // the page are turned into rows.
  return {
    economic_activity: activitiesOf(shop, company),
    sales: page(found.reverse(), number, 50).map((sale) => saleRow(shop, sale)),
    setting: shop.settings.get(company),
    currencies: tradedCurrencies(shop, company),
  };
}

export const sales: Routes = {
  signedIn: {
    'sales/addSale': orRefused('sales/addSale', addSale),
    'sales/addSaleCredit': orRefused('sales/addSaleCredit', addPayment),
    'sales/index': (body, shop) => ({ ...history(body, shop), printer: printerInUse(shop, body.company_id) }),
    'sales/getSales': (body, shop) => history(body, shop),
    'sales/getSale'(body, shop) {
      const { sale } = find(shop, body);
      return sale ? saleDocument(shop, sale) : NOT_FOUND;
    },
    'sales/getSalePrint'(body, shop) {
      const { sale, payment } = find(shop, body);
      return sale ? printRecord(shop, sale, payment, body.is_order) : NOT_FOUND;
    },
    'sales/getInvoicePdf'(body, shop) {
      // With pay type 2 the file is made for the payment found, together with the document of its
      // sale.
      const { sale, payment } = find(shop, body);
      if (!sale) return NOT_FOUND;
      const document = saleDocument(shop, sale);
      return { sale: document.sale, pdf: invoicePdf(document, payment) };
    },
  },
};
