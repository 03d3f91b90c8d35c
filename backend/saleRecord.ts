import type { SaleLine } from '../src/api/pos';
import type { SaleRequest } from '../src/api/sales';
import { dateText } from '../src/core/dates';
import { cents } from '../src/core/money';
import type { Sale, Shop } from './shop';

/** Local date and time, YYYY-MM-DD HH:MM:SS. */
export const stamp = (date: Date): string => `${dateText(date)} ${date.toTimeString().slice(0, 8)}`;

/** The request with its number, date and balance. */
export function saleFrom(shop: Shop, request: SaleRequest, lines: SaleLine[], date: string, user_id: number): Sale {
  const earlier = shop.sales.findLast((sale) => sale.company_id === request.company_id);
  return {
    ...request,
    id: shop.nextId(),
    invoice_number: (earlier?.invoice_number ?? 4500) + 1,
    date,
    user_id,
    lines,
    rest_table_name: '',
    balance: Number(request.payment_type) === 2 ? cents(Number(request.total) - Number(request.payment)) : 0,
    payments: [],
    number_hacienda: '',
    key_hacienda: '',
  };
}
