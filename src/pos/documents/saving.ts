import { whole } from '../../api/answers';
import type { Customer } from '../../api/pos';
import type { Sale } from '../../sale/Sale';
import { totalsOf } from '../../sale/totals';

/**
 * What a cart is when it is saved as an order or a proforma: its lines and amounts in base currency, and the currency
 * that they are meant in at its present rate. That of a loaded document is the document's own, whatever is shown.
 */
export function savedCart({ cart, money, terms, priceList, company }: Sale) {
  const own = cart.origin?.currency;
  const currency = own ? (money.currencies.find(({ id }) => whole(id) === whole(own.id)) ?? own) : money.chosen;
  const lines = cart.baseLines;
  return {
    lines,
    totals: totalsOf(lines, terms),
    shared: {
      client_id: cart.customer?.id ?? null,
      company_id: company.id,
      discount_percent: terms.general_discount ?? 0,
      currency_id: currency?.id ?? 0,
      currency_exchange: currency?.exchange_rate ?? 1,
      price_list_id: priceList?.id ?? 0,
      cash_number: null,
    },
  };
}

/** Somebody who was typed and is not among the customers; nobody when all of it was rubbed out. */
export const typedCustomer = (name: string, email = ''): Customer | null =>
  name || email ? { id: 0, name, identification_type: 0, identification: '', phone: '', email, is_exempt: 0 } : null;
