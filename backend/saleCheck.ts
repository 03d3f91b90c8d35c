/*
 * Decides whether a sale or a payment on an earlier sale can be registered, without changing the
 * shop. The body is first held against a table that gives the kind of each key; then its amounts
 * are worked out again and compared with those sent. The first rule that fails throws Refused with
 * its reason, and later rules rely on earlier ones having held. A body that passes is handed back
 * typed, together with its parsed lines or with the stored sale being paid.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import { INVOICE, isOnCredit } from '../src/api/codes';
import type { Product, SaleLine, Value } from '../src/api/pos';
import type { SalePayment, SaleRequest, Tenders } from '../src/api/registerSale';
import { cents } from '../src/core/money';
import { type Amounts, amountsOf, termsOf, totalOf } from './amounts';
import { takesMoney } from './cash';
import { lineOf } from './lines';
import type { Sale, Shop } from './records';
import type { Body } from './route';
import { isVoided } from './saleRecord';

/** A body that can't be taken, with the reason for the console: never a customer's data. */
export class Refused extends Error {}

/**
 * The asserts return type lets the compiler narrow what was tested, so after a check such as sale
 * !== undefined the value can be used without another test.
 */
function must(holds: boolean, reason: string): asserts holds {
  if (!holds) throw new Refused(reason);
}

/**
 * Takes finite numbers and plain decimal text such as '12', '.5' or '-3'. Empty text, '1e3' and
 * text with blanks are refused.
 */
const isNumber = (value: unknown) =>
  typeof value === 'number' ? Number.isFinite(value) : typeof value === 'string' && /^-?(\d+\.?\d*|\.\d+)$/.test(value);

/**
 * Most kinds test the value as text, so 1 and '1' are both a flag. An id may be 0 but not
 * negative, and a date is tested at its start only, so a time may follow.
 */
const KINDS = {
  flag: (value: unknown) => /^[01]$/.test(String(value)),
  switch: (value: unknown) => /^([01]|true|false)$/.test(String(value)),
  id: (value: unknown) => /^\d+$/.test(String(value)),
  amount: (value: unknown) => isNumber(value) && decimal(value) >= 0,
  text: (value: unknown) => typeof value === 'string',
  date: (value: unknown) => /^\d{4}-\d{2}-\d{2}/.test(String(value)),
  number: (value: unknown) => value === 0 || typeof value === 'string',
};

/**
 * A question mark at the end means that the value may be null. The key itself must still be
 * present.
 */
type Kind = keyof typeof KINDS | `${keyof typeof KINDS}?`;

/**
 * Typed by the keys of Tenders, so a field added to that type won't compile until it is given a
 * kind here. Sales and payments both spread this table in.
 */
const TENDERS: Record<keyof Tenders, Kind> = {
  is_paid_with_cash: 'flag',
  paid_with_cash: 'amount',
  is_paid_with_credit_card: 'flag',
  paid_with_credit_card: 'amount',
  payed_with_transaction: 'flag',
  paid_with_transaction: 'amount',
  transaction_reference: 'text',
  payed_with_check: 'flag',
  paid_with_check: 'amount',
  check_reference: 'text',
};

/**
 * This is also the full list of keys allowed: a body with a key that isn't here is refused.
 */
const SALE: Record<keyof SaleRequest, Kind> = {
  ...TENDERS,
  electronic_document_type: 'id',
  observations: 'text',
  company_id: 'id',
  economic_activity_id: 'id?',
  cash_id: 'id',
  client_id: 'id?',
  client_name: 'text?',
  client_email: 'text?',
  payment_type: 'id',
  end_date_payment_credit: 'date?',
  card_reference: 'text',
  subtotal: 'amount',
  discount: 'amount',
  total_tax: 'amount',
  total: 'amount',
  payment: 'amount',
  initial_payment: 'amount',
  amount_change: 'amount',
  is_general_discount: 'flag',
  discount_percent: 'amount',
  change_sale_date: 'flag',
  date_invoice_manually: 'date',
  sale_from_id: 'id',
  separated: 'flag',
  sale_from_order_id: 'id',
  apply_service_tax: 'flag',
  percent_service_tax: 'amount',
  total_service_tax: 'amount',
  is_contingency_invoice: 'flag',
  contingency_invoice_number: 'number',
  contingency_invoice_date: 'date?',
  contingency_invoice_reason: 'text?',
  currency_id: 'id',
  product_list: 'text',
  price_list_id: 'id',
  credit_date_type: 'id',
  weekly_day_id: 'id',
  biweekly_day_1: 'id',
  biweekly_day_2: 'id',
  monthly_day: 'id',
  balance_payment: 'amount',
  currency_exchange: 'amount',
  apply_exoneration: 'switch',
  exoneration_institution_name: 'text',
  exoneration_type_id: 'id',
  exoneration_number: 'text',
  exoneration_percent: 'amount',
  exoneration_date: 'text',
  exoneration_order: 'text',
  exoneration_total: 'amount',
  third_client_name: 'text',
  receptor_sign: 'text',
};

const PAYMENT: Record<keyof SalePayment, Kind> = {
  ...TENDERS,
  sale_id: 'id',
  last_balance: 'amount',
  new_balance: 'amount',
  payment: 'amount',
  payment_type: 'id',
  cash_id: 'id',
  observations: 'text',
  date: 'date',
  credit_card: 'text',
  currency_id: 'id',
  currency_exchange: 'amount',
};

/** Exactly the keys of the record, each of its kind. */
function checked<Fields extends object>(body: Body, kinds: Record<keyof Fields & string, Kind>): Fields {
  for (const [key, kind] of Object.entries<Kind>(kinds)) {
    // 'date?' splits into 'date' and '', while 'date' leaves optional undefined. That is why the
    // test below compares with undefined: the empty text would count as false.
    const [name, optional] = kind.split('?') as [keyof typeof KINDS, string | undefined];
    must(key in body, `${key} is missing`);
    must((optional !== undefined && body[key] === null) || KINDS[name](body[key]), `${key} is no ${name}`);
  }
  const unknown = Object.keys(body).find((key) => !(key in kinds));
  must(unknown === undefined, `${unknown} is unknown`);
  // This is a cast and converts nothing. An amount sent as '10.50' is still text, so later code
  // reads it through decimal or whole.
  return body as Fields;
}

/** Amounts differ by no more than a cent. */
const same = (amount: unknown, expected: number) => Math.abs(decimal(amount) - expected) < 0.0101;

function checkTenders(body: Tenders & { payment: Value }): void {
  const tenders = [
    [body.is_paid_with_cash, body.paid_with_cash],
    [body.is_paid_with_credit_card, body.paid_with_credit_card],
    [body.payed_with_transaction, body.paid_with_transaction],
    [body.payed_with_check, body.paid_with_check],
  ];
  // A ticked way of paying may have an amount of 0, but an amount without its tick is refused.
  must(
    tenders.every(([ticked, amount]) => isSet(ticked) || decimal(amount) === 0),
    'an amount was paid in a way that is not ticked',
  );
  // With 10 in cash and 5 by card, payment has to be 15.
  const sum = tenders.reduce((total, [, amount]) => total + decimal(amount), 0);
  must(same(body.payment, sum), 'payment is not what was paid in all');
}

function checkRegister(shop: Shop, company_id: number, cash_id: number): void {
  must(takesMoney(shop, company_id, cash_id), 'the register is not open');
}

function linesOf(text: string): SaleLine[] {
  const lines = JSON.parse(text) as SaleLine[];
  must(Array.isArray(lines) && lines.length > 0, 'nothing was sold');
  // A line built from an empty product serves as the pattern: only its keys are used, not its
  // values. A sold line needs all of them and may have more.
  const keys = Object.keys(lineOf({} as Product, 1, 1));
  for (const line of lines) {
    const missing = keys.find((key) => !(key in line));
    must(missing === undefined, `a line has no ${missing}`);
    must(isNumber(line.quantity) && decimal(line.quantity) > 0, 'a quantity is not above 0');
    must(decimal(line.price) >= 0 && decimal(line.modifiers_price) >= 0, 'a price is no amount');
  }
  return lines;
}

/** The sale and its lines, when it adds up and can be registered as it is. */
export function checkSale(shop: Shop, body: Body): { sale: SaleRequest; lines: SaleLine[] } {
  // The kinds must be checked before anything else, as the steps below read the fields as if they
  // were well formed.
  const sale = checked<SaleRequest>(body, SALE);
  const lines = linesOf(sale.product_list);
  checkRegister(shop, sale.company_id, sale.cash_id);
  const currency = shop.currencies.find(({ id }) => id === whole(sale.currency_id));
  must(currency !== undefined && decimal(sale.currency_exchange) > 0, 'the currency is unknown');

  const client = shop.customers.find(({ id }) => id === whole(sale.client_id));
  const credit = isOnCredit(sale.payment_type);
  // An id that isn't above 0 stands for a sale without a customer. An id above 0 has to match a
  // stored one.
  must(whole(sale.client_id) > 0 ? client !== undefined : true, 'the customer is unknown');
  must(!credit || client !== undefined, 'a credit sale has no customer');
  // A credit sale has passed the check for a customer by now. Any other invoice needs a customer
  // with an identification.
  const named = credit || Boolean(client?.identification);
  must(whole(sale.electronic_document_type) !== INVOICE || named, 'an invoice has no customer');

  checkAmounts(shop, sale, lines, isSet(client?.is_exempt));
  checkTenders(sale);
  const [total, paid] = [cents(decimal(sale.total)), cents(decimal(sale.payment))];
  // On credit, paying 30 of 100 needs an initial_payment of 30 and no change. Otherwise paying 120
  // for 100 needs an initial_payment of 0 and 20 in change.
  must(credit ? paid <= total : paid >= total, credit ? 'more was paid than is owed' : 'the payment is too small');
  must(same(sale.initial_payment, credit ? paid : 0), 'initial_payment is wrong');
  must(same(sale.amount_change, credit ? 0 : paid - total), 'amount_change is wrong');
  return { sale, lines };
}

/**
 * Links each computed amount to its field in the request, so that a refusal can name the field the
 * client sent.
 */
const PARTS: Record<keyof Amounts, keyof SaleRequest> = {
  subtotal: 'subtotal',
  discount: 'discount',
  service: 'total_service_tax',
  tax: 'total_tax',
  exoneration: 'exoneration_total',
};

/** The lines are in base currency; the amounts follow from them at the sale's rate. */
function checkAmounts(shop: Shop, sale: SaleRequest, lines: SaleLine[], exempt: boolean): void {
  const exact = amountsOf(lines, termsOf(sale, exempt));
  const rate = decimal(sale.currency_exchange);
  // All but the exoneration arrive in the sale's currency. That one arrives in base currency, so
  // it is multiplied by the rate to compare like with like. At a rate of 500, a subtotal of 10
  // from the lines must arrive as 5000, but an exoneration of 2 as 2.
  const given: Amounts = {
    subtotal: decimal(sale.subtotal),
    discount: decimal(sale.discount),
    service: decimal(sale.total_service_tax),
    tax: decimal(sale.total_tax),
    exoneration: decimal(sale.exoneration_total) * rate,
  };
  for (const [part, name] of Object.entries(PARTS) as [keyof Amounts, string][]) {
    // Each is rounded, and one of them makes up for the roundings of all.
    must(Math.abs(given[part] - exact[part] * rate) < 0.0351, `${name} does not follow from the lines`);
  }
  const total = cents(decimal(sale.total));
  // The total is tested twice: here against the parts as sent, with no tolerance after rounding,
  // and below against the lines themselves.
  must(total === cents(totalOf(shop.edition, given)), 'total is not the sum of its parts');
  const expected = cents(totalOf(shop.edition, exact) * rate);
  // A part of a split bill makes up for the rounding of the whole.
  const off = isSet(sale.separated) ? 0.011 : 0;
  must(Math.abs(total - expected) <= off, 'total does not follow from the lines');
}

export function checkPayment(shop: Shop, body: Body): { payment: SalePayment; sale: Sale } {
  const payment = checked<SalePayment>(body, PAYMENT);
  // The sale returned is the stored record and not a copy, so changes the caller makes to it reach
  // the shop.
  const sale = shop.sales.find(({ id }) => id === whole(payment.sale_id));
  must(sale !== undefined && sale.balance > 0 && !isVoided(sale), 'nothing is owed');
  // A payment has no company of its own, so the register is looked up under the company of the
  // sale.
  checkRegister(shop, sale.company_id, payment.cash_id);
  checkTenders(payment);
  const paid = cents(decimal(payment.payment));
  must(paid > 0 && paid <= sale.balance, 'the payment is not between 0 and what is owed');
  // With 50 owed and 20 paid, last_balance must be 50 and new_balance 30. If another payment has
  // lowered the balance in the meantime, the client's old figure no longer matches and the payment
  // is refused.
  must(same(payment.last_balance, sale.balance), 'last_balance is wrong');
  must(same(payment.new_balance, sale.balance - paid), 'new_balance is wrong');
  return { payment, sale };
}
