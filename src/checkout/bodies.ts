/*
 * Turns what the cashier has entered, together with the request that opened the checkout, into the
 * plain object for registering a sale or for recording a payment on a credit sale. Nothing is sent
 * from here. A sale also needs its lines, each priced by the chosen list and then packed as JSON
 * text into one field, while a payment carries only balances and tenders. Both builders turn ticks
 * into 0 or 1, but each has its own rule for the amounts of the payment methods.
 */
import { decimal, isSet } from '../api/answers';
import type { PriceList, SaleLine, Value } from '../api/pos';
import type { SalePayment, SaleRequest } from '../api/registerSale';
import { getQuantity } from '../core/money';
import type { CreditCheckout, SaleCheckout } from '../sale/CheckoutRequest';
import { getGrossPrice, getPrice, hasPriceList } from '../sale/totals';
import type { Buyer } from './Buyer';
import { CreditPlan, MONTH_DAYS, WEEK_DAYS } from './CreditPlan';
import type { Due } from './Due';
import type { InvoiceDetails } from './InvoiceDetails';
import type { Method, Tenders } from './Tenders';

const flag = (value: boolean): 0 | 1 => (value ? 1 : 0);

/** The line at the price that the chosen list gives it. Always a copy: another try must start from the same price. */
function underPriceList(line: SaleLine, list: PriceList | null): SaleLine {
  // A line with frag set, or one that hasPriceList turns down, keeps its price and total and comes
  // back as the same object. Only a repriced line is a new one.
  if (isSet(line.frag) || !hasPriceList(line, list)) return line;
  const price = getPrice(line, list);
  // Starts from the line's own real_price, not from the price just worked out.
  const real_price = getGrossPrice({ price: line.real_price, price_list: line.price_list }, list);
  // The spread comes first so that the new values replace the old ones. A quantity of 3 at a list
  // price of 1500 gives a total of 4500, whatever total the line had before.
  return { ...line, price, real_price, total: decimal(line.quantity) * price };
}

/** What the cashier has entered. */
interface Entered {
  buyer: Buyer;
  due: Due;
  tenders: Tenders;
  plan: CreditPlan;
  details: InvoiceDetails;
  /**
   * Picks payment_type 2 or 1 in saleBody and decides whether the plan counts there. paymentBody
   * doesn't read it.
   */
  onCredit: boolean;
}

/** The body that registers the sale. Typed amounts go out as typed, worked out ones as numbers. */
export function saleBody(checkout: Entered, request: SaleCheckout, receptor_sign: string): SaleRequest {
  const { buyer, due, tenders, details, onCredit } = checkout;
  // A sale that is paid at once takes no plan along, though the form keeps it.
  const plan = onCredit ? checkout.plan : new CreditPlan();
  // When contingency doesn't apply, its number goes out as 0 and its date and reason as null, even
  // if they were filled in.
  const { contingency } = details;
  // In terms, null means that there is no discount or service charge. A general_discount of 0
  // still sets is_general_discount to 1.
  const { setting, terms } = request;
  // Without a customer, id, name and email are all null. One with id 0, as changedBuyer leaves a
  // deleted one, still sends 0 with the buyer's name and email.
  const { customer } = buyer;
  // ' 1500 ' goes out as the text '1500' and a blank as the number 0. The tick is not looked at
  // here.
  const amount = (method: Method): Value => tenders.amount(method).trim() || 0;
  // With 3000 paid on credit, initial_payment is 3000 and amount_change 0; paid at once,
  // initial_payment is 0 and the change is sent. Fields of request.exoneration replace those of
  // the same name above the spread, not those below it.
  return {
    electronic_document_type: details.type,
    observations: details.observations.trim(),
    company_id: request.company.id,
    economic_activity_id: details.activity?.id ?? null,
    cash_id: request.cash.id ?? 0,
    client_id: customer ? customer.id : null,
    client_name: customer ? buyer.name : null,
    client_email: customer ? buyer.email : null,
    payment_type: onCredit ? 2 : 1,
    end_date_payment_credit: plan.dueDate || null,
    is_paid_with_cash: flag(tenders.isTicked('cash')),
    paid_with_cash: amount('cash'),
    is_paid_with_credit_card: flag(tenders.isTicked('card')),
    paid_with_credit_card: amount('card'),
    card_reference: tenders.reference('card').trim(),
    payed_with_transaction: flag(tenders.isTicked('bank')),
    paid_with_transaction: amount('bank'),
    transaction_reference: tenders.reference('bank').trim(),
    payed_with_check: flag(tenders.isTicked('check')),
    paid_with_check: amount('check'),
    check_reference: tenders.reference('check').trim(),
    subtotal: due.parts.subtotal,
    discount: due.parts.discount,
    total_tax: due.parts.taxes,
    total: due.total,
    payment: tenders.paid,
    initial_payment: onCredit ? tenders.paid : 0,
    amount_change: onCredit ? 0 : getQuantity(tenders.change),
    is_general_discount: flag(terms.general_discount !== null),
    discount_percent: terms.general_discount ?? 0,
    change_sale_date: setting.change_sale_date,
    date_invoice_manually: details.date,
    sale_from_id: request.sale_from_id,
    separated: flag(request.separated),
    sale_from_order_id: request.sale_from_order_id,
    apply_service_tax: flag(terms.service_charge !== null),
    percent_service_tax: setting.percent_service_tax,
    total_service_tax: due.parts.service_tax,
    is_contingency_invoice: flag(contingency.applies),
    contingency_invoice_number: contingency.applies ? contingency.number : 0,
    contingency_invoice_date: contingency.applies ? contingency.date : null,
    contingency_invoice_reason: contingency.applies ? contingency.reason : null,
    currency_id: due.currency.id,
    product_list: JSON.stringify(due.lines.map((line) => underPriceList(line, terms.price_list))),
    price_list_id: terms.price_list?.id ?? 0,
    credit_date_type: plan.dateType,
    weekly_day_id: WEEK_DAYS[plan.weekDay].id,
    biweekly_day_1: MONTH_DAYS[plan.biweeklyDay1].id,
    biweekly_day_2: MONTH_DAYS[plan.biweeklyDay2].id,
    monthly_day: MONTH_DAYS[plan.monthDay].id,
    balance_payment: plan.instalment.trim() || 0,
    currency_exchange: due.currency.exchange_rate,
    ...request.exoneration,
    exoneration_total: due.exonerated,
    third_client_name: buyer.receivedBy,
    receptor_sign,
  };
}

/** The body that records a payment on a credit sale. */
export function paymentBody(checkout: Entered, { invoice, cash }: CreditCheckout): SalePayment {
  const { due, tenders, details } = checkout;
  // Unlike in saleBody, the tick decides: an amount left behind in an unticked method counts as 0.
  const amount = (method: Method): Value => (tenders.isTicked(method) ? tenders.amount(method) : 0);
  return {
    sale_id: invoice.sale_id,
    last_balance: due.total,
    new_balance: getQuantity(tenders.balance),
    payment: tenders.paid,
    payment_type: 1,
    cash_id: cash.id ?? 0,
    observations: details.observations,
    date: details.date,
    is_paid_with_cash: flag(tenders.isTicked('cash')),
    paid_with_cash: amount('cash'),
    is_paid_with_credit_card: flag(tenders.isTicked('card')),
    paid_with_credit_card: amount('card'),
    credit_card: tenders.reference('card'),
    payed_with_transaction: flag(tenders.isTicked('bank')),
    paid_with_transaction: amount('bank'),
    transaction_reference: tenders.reference('bank'),
    payed_with_check: flag(tenders.isTicked('check')),
    paid_with_check: amount('check'),
    check_reference: tenders.reference('check'),
    currency_id: due.currency.id,
    currency_exchange: due.currency.exchange_rate,
  };
}
