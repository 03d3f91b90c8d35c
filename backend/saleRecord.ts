import { decimal, whole } from '../src/api/answers';
import { isOnCredit } from '../src/api/codes';
import type { SaleLine } from '../src/api/pos';
import type { SaleRequest } from '../src/api/registerSale';
import { dateText } from '../src/core/dates';
import { cents, exact } from '../src/core/money';
import { currenciesOf } from './currencies';
import type { Sale, Shop } from './records';

/** Local date and time, YYYY-MM-DD HH:MM:SS. */
export const stamp = (date: Date): string => `${dateText(date)} ${date.toTimeString().slice(0, 8)}`;

/** A bill from an order or a proforma says 1 whatever its currency: then the company's own rate of that day counts. */
function rateOf(shop: Shop, { company_id, currency_id, currency_exchange }: SaleRequest): number {
  const own = currenciesOf(shop, company_id).find(({ id }) => id === whole(currency_id));
  return decimal(currency_exchange) === 1 ? decimal(own?.exchange_rate) || 1 : decimal(currency_exchange);
}

/** The request with its number, date and balance. */
export function saleFrom(shop: Shop, request: SaleRequest, lines: SaleLine[], date: string, user_id: number): Sale {
  const earlier = shop.sales.findLast((sale) => sale.company_id === request.company_id);
  const company = shop.companies.find(({ id }) => id === request.company_id);
  return {
    ...request,
    id: shop.nextId(),
    invoice_number: earlier ? earlier.invoice_number + 1 : whole(company?.invoice) || 1,
    date,
    user_id,
    lines,
    rate: rateOf(shop, request),
    rest_table_name: '',
    balance: isOnCredit(request.payment_type) ? cents(Number(request.total) - Number(request.payment)) : 0,
    payments: [],
    number_hacienda: '',
    key_hacienda: '',
  };
}

/** Money and goods that went back to the customer after the sale. */
export interface Refund {
  id: number;
  date: string;
  user_id: number;
  /** In the sale's currency: taken out of the drawer, and credited. */
  cash: number;
  credit: number;
  description: string;
}

/** What became of a sale since it was registered. */
interface FollowUp {
  /** When it was voided. */
  voided: string | null;
  refunds: Refund[];
  /** Units, or fractions, given back of each line, by its position. */
  returned: number[];
  serviceRefunded: boolean;
}

const followUps = new WeakMap<Sale, FollowUp>();

export function followUpOf(sale: Sale): FollowUp {
  const known = followUps.get(sale) ?? { voided: null, refunds: [], returned: [], serviceRefunded: false };
  followUps.set(sale, known);
  return known;
}

/** How much of a line the customer kept. */
export const keptOfLine = (sale: Sale, position: number): number =>
  exact(decimal(sale.lines[position].quantity) - (followUps.get(sale)?.returned[position] ?? 0));

/** A voided sale keeps its values, and counts nowhere any more. */
export const isVoided = (sale: Sale): boolean => followUps.get(sale)?.voided != null;
