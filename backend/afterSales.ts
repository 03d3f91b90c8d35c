/*
 * Handles what happens to a sale after it was registered: voiding it, mailing it, and refunding
 * its goods or its service charge. A refund is worked out anew from the registered lines and
 * compared with the amounts sent; only when every check has passed is it recorded and the stock
 * changed. What was returned, refunded or voided is kept in the sale's follow-up record, which
 * later requests consult, so nothing comes back twice. A void or refund that is refused answers 0.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import type { SaleProduct } from '../src/api/salesHistory';
import { cents } from '../src/core/money';
import { validateEmails } from '../src/core/text';
import { amountsOf, termsOf, totalOf } from './amounts';
import { registerOf } from './cash';
import type { Sale, Shop, User } from './records';
import type { Body, Routes } from './route';
import { followUpOf, isVoided, keptOfLine, type Refund, stamp } from './saleRecord';
import { history } from './sales';
import { notePlace, noteVoiding } from './shifts';
import { takeFromStock } from './stock';

/** Positions in the list of refund types: the app names them by these. */
const CASH = 0;
/**
 * A position, not an id: `named` counts ids from 1, so the credit note has id 3 but index 2.
 */
const CREDIT_NOTE = 2;

const REASONS = ['Producto dañado', 'Producto equivocado', 'El cliente cambió de opinión', 'Error al facturar'];
const REFUND_TYPES = ['Efectivo', 'Cambio de producto', 'Nota de crédito'];
const named = (names: readonly string[]) => names.map((name, position) => ({ id: position + 1, name }));

/**
 * Both the sale and its company must match; the id of another company's sale finds nothing.
 */
const saleOf = ({ sale_id, company_id }: Body, shop: Shop): Sale | undefined =>
  shop.sales.find((sale) => sale.id === whole(sale_id) && sale.company_id === whole(company_id));

/** Puts so much of a line back on the shelf. */
function giveBack(shop: Shop, sale: Sale, position: number, quantity: number): void {
  // Returned units add up over several refunds: 1 earlier and 2 now make 3. The negative quantity
  // makes `takeFromStock` put goods back.
  const { returned } = followUpOf(sale);
  returned[position] = (returned[position] ?? 0) + quantity;
  takeFromStock(shop, { ...sale.lines[position], quantity: -quantity });
}

function voidSale(body: Body, shop: Shop, user: User): number {
  const sale = saleOf(body, shop);
  if (!sale || isVoided(sale)) return 0;
  // Only what the customer still has goes back, since earlier refunds have already returned the
  // rest to stock.
  for (const position of sale.lines.keys())
    takeFromStock(shop, { ...sale.lines[position], quantity: -keptOfLine(sale, position) });
  followUpOf(sale).voided = stamp(new Date());
  // Noted at the register of the person who voids, which need not be the one that made the sale.
  noteVoiding(shop, sale, registerOf(shop, sale.company_id, user)?.id);
  return sale.id;
}

/**
 * What one unit was sold for, worked out anew from the line as it was registered; an item's service charge comes with
 * it, unless that has come back before.
 */
function worthOf(shop: Shop, sale: Sale) {
  // A sale registered without any tax counts as exempt, so that lines marked as taxed don't gain a
  // tax they were never charged.
  const terms = termsOf(sale, !(decimal(sale.total_tax) > 0));
  const rate = decimal(sale.currency_exchange);
  const units = sale.lines.map((line) => {
    // Worth is taken for one unit, so that a partial refund can multiply it. At price 1000 with 10
    // % discount, 10 % service, no tax and rate 1, edition 7 gives 900 + 90 = 990.
    const amounts = amountsOf([{ ...line, quantity: 1 }], terms);
    const total = totalOf(shop.edition, amounts) * rate;
    // The difference between the totals with and without service: 90 in that example, and 0 in
    // editions where `totalOf` leaves the charge out. Once it was refunded, a unit is worth 900.
    const service = total - totalOf(shop.edition, { ...amounts, service: 0 }) * rate;
    return { unit: followUpOf(sale).serviceRefunded ? total - service : total, service };
  });
  const sum = (value: 'unit' | 'service') =>
    units.reduce((total, unit, position) => total + keptOfLine(sale, position) * unit[value], 0);
  return { units, all: sum('unit'), service: sum('service') };
}

type Returned = SaleProduct & { is_selected: unknown; refund_quantity: unknown; refund_type_index: unknown };

/**
 * Checks nothing itself: callers must have compared the amounts before. With 3000 owed, a credit
 * of 5000 brings the balance to 0, while a refund in cash leaves it as it is.
 */
function record(shop: Shop, user: User, sale: Sale, body: Body, amounts: Pick<Refund, 'cash' | 'credit'>): number {
  const refund: Refund = {
    id: shop.nextId(),
    date: stamp(new Date()),
    user_id: user.id,
    cash: cents(amounts.cash),
    credit: cents(amounts.credit),
    description: String(body.description),
  };
  followUpOf(sale).refunds.push(refund);
  notePlace(refund, registerOf(shop, sale.company_id, user)?.id);
  // A credit note first pays what is still owed.
  sale.balance = cents(Math.max(0, sale.balance - refund.credit));
  return refund.id;
}

/** The history tells prices to the cent, so that each unit may be off by half of one. */
const slack = (units: number) => 0.011 + units * 0.005;

/**
 * For two units the difference must stay below 0.011 + 2 × 0.005 = 0.021.
 */
const near = (given: unknown, worth: number, units: number) => Math.abs(decimal(given) - worth) < slack(units);

/**
 * An exchange of goods (index 1) yields 0 for both, so such a part expects no money to be paid or
 * credited.
 */
const byType = (type: unknown, amount: number) => ({
  cash: whole(type) === CASH ? amount : 0,
  credit: whole(type) === CREDIT_NOTE ? amount : 0,
});

/** Money that the customer still owes was never in the drawer. */
const handsOutTooMuch = (sale: Sale, left: number, cash: number, units: number): boolean =>
  cash > Math.max(0, left - sale.balance) + slack(units);

/** A refund of goods that can't be as it was sent is answered 0 and changes nothing. */
function refundItems(body: Body, shop: Shop, user: User, all: boolean): number {
  const sale = saleOf(body, shop);
  const products = body.products as Returned[];
  // Products are matched to lines by position alone, so the list must have one entry for each
  // line, selected or not.
  if (!sale || isVoided(sale) || !Array.isArray(products) || products.length !== sale.lines.length) return 0;
  const worth = worthOf(shop, sale);
  const parts = products.flatMap((product, position) => {
    // A refund of everything takes what is left of each line and ignores the quantities sent.
    // Parts of quantity 0 drop out below; a negative one stays and is refused by `possible`.
    const quantity = all ? keptOfLine(sale, position) : product.is_selected ? decimal(product.refund_quantity) : 0;
    const type = all ? body.refund_type_index : product.refund_type_index;
    return quantity === 0 ? [] : [{ position, quantity, ...byType(type, quantity * worth.units[position].unit) }];
  });
  const possible = parts.every(({ position, quantity }) => quantity > 0 && quantity <= keptOfLine(sale, position));
  const sum = (key: 'quantity' | 'cash' | 'credit') => parts.reduce((total, part) => total + part[key], 0);
  // A full refund has one type for all lines and sends one total; a partial one can mix cash and
  // credit and sends a total for each.
  const given = all
    ? byType(body.refund_type_index, decimal(body.total_refunded))
    : { cash: decimal(body.total_refunded), credit: decimal(body.total_credit) };
  const right = (['cash', 'credit'] as const).every((key) => near(given[key], sum(key), sum('quantity')));
  // If 10000 is left of the sale and 4000 still owed, at most 6000 may be paid in cash, give or
  // take the slack.
  if (!possible || !right || parts.length === 0 || handsOutTooMuch(sale, worth.all, given.cash, sum('quantity')))
    return 0;
  const id = record(shop, user, sale, body, given);
  for (const { position, quantity } of parts) giveBack(shop, sale, position, quantity);
  return id;
}

/**
 * In `sales/deleteSale` the voiding stands before the history, as properties are evaluated in
 * order; the list sent back then already reflects it.
 */
export const afterSales: Routes = {
  signedIn: {
    'sales/deleteSale': (body, shop, user) => ({
      last_id: voidSale(body, shop, user),
      sales: history(body, shop).sales,
    }),
    'sales/sendSaleEmail': (body, shop) =>
      shop.sales.some(({ id }) => id === whole(body.sale_id)) && validateEmails(String(body.email)) ? 1 : 0,
    'data/getRefundSale': () => ({ reason_list: named(REASONS), refund_type: named(REFUND_TYPES) }),
    'sales/addRefundServiceTax'(body, shop, user) {
      const sale = saleOf(body, shop);
      if (!sale || isVoided(sale) || !isSet(sale.apply_service_tax) || followUpOf(sale).serviceRefunded) return 0;
      const { all, service } = worthOf(shop, sale);
      const amounts = byType(body.refund_type_service_tax_index, decimal(body.total_refunded));
      // Units still kept, because the rounding slack grows with each of them.
      const units = sale.lines.reduce((sum, _line, position) => sum + keptOfLine(sale, position), 0);
      if (!near(body.total_refunded, service, units) || handsOutTooMuch(sale, all, amounts.cash, units)) return 0;
      const id = record(shop, user, sale, body, amounts);
      // From now on `worthOf` values goods without their service charge, and a second request of
      // this kind is refused.
      followUpOf(sale).serviceRefunded = true;
      return id;
    },
    'sales/addRefundAllItems': (body, shop, user) => refundItems(body, shop, user, true),
    'sales/addRefundItems': (body, shop, user) => refundItems(body, shop, user, false),
  },
};
