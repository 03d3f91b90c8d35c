import { decimal, whole } from '../api/answers';
import { isOnCredit } from '../api/codes';
import type { SaleRequest, Tenders } from '../api/registerSale';
import { currencyFormat } from '../core/money';
import { BIWEEKLY, MONTHLY, WEEK_DAYS, WEEKLY } from './CreditPlan';
import { DOCUMENTS } from './InvoiceDetails';

/** What may be corrected between two tries of one sale, besides its goods: each under its name, in words to compare. */
export type Facts = Record<string, string>;

const amountIn = (symbol: string, amount: unknown): string => `${symbol} ${currencyFormat(amount)}`;

/** How something was paid. One way alone needs no amount. */
export function waysOf(amounts: Record<'cash' | 'card' | 'bank' | 'check', unknown>, symbol: string): string {
  const { cash, card, bank, check } = amounts;
  const ways: [name: string, amount: unknown][] = [
    ['Efectivo', cash],
    ['Tarjeta', card],
    ['Transferencia bancaria', bank],
    ['Cheque', check],
  ];
  const used = ways.filter(([, amount]) => decimal(amount) > 0);
  return used.map(([name, amount]) => (used.length > 1 ? `${name} ${amountIn(symbol, amount)}` : name)).join(' y ');
}

/** The same of what is sent; the customer's change is not a part of it. */
export const paidWith = (
  tenders: Partial<Record<keyof Tenders, unknown>>,
  symbol: string,
  change: unknown = 0,
): string =>
  waysOf(
    {
      cash: decimal(tenders.paid_with_cash) - decimal(change),
      card: tenders.paid_with_credit_card,
      bank: tenders.paid_with_transaction,
      check: tenders.paid_with_check,
    },
    symbol,
  );

/** A sale as it is sent, or as the device has stored it. */
type Sold = Partial<Record<keyof SaleRequest, unknown>> & Pick<SaleRequest, 'client_name'>;

function planOf(sale: Sold, symbol: string): string {
  const type = whole(sale.credit_date_type);
  const weekDay = WEEK_DAYS.find(({ id }) => id === whole(sale.weekly_day_id))?.name.toLowerCase();
  const parts = [
    decimal(sale.balance_payment) > 0 && `cuotas de ${amountIn(symbol, sale.balance_payment)}`,
    type === WEEKLY && `cada ${weekDay}`,
    type === BIWEEKLY && `los días ${sale.biweekly_day_1} y ${sale.biweekly_day_2}`,
    type === MONTHLY && `cada día ${sale.monthly_day}`,
    sale.end_date_payment_credit && `vence el ${sale.end_date_payment_credit}`,
  ];
  return parts.filter(Boolean).join(', ') || 'sin plan';
}

export function factsOf(sale: Sold, symbol: string): Facts {
  const name = sale.client_name?.trim() || 'ninguno';
  const isStored = whole(sale.client_id) > 0;
  const ways = paidWith(sale, symbol, sale.amount_change);
  const first = ways && `, abono inicial de ${amountIn(symbol, sale.payment)}: ${ways}`;
  return {
    Cliente: isStored || name === 'ninguno' ? name : `${name}, solo el nombre`,
    ...(isOnCredit(sale.payment_type) ? { Pago: `Crédito${first}`, Cobros: planOf(sale, symbol) } : { Pago: ways }),
    Documento: DOCUMENTS.find(({ id }) => id === whole(sale.electronic_document_type))?.name ?? '',
    Total: amountIn(symbol, sale.total),
  };
}

/** What the registered try had said otherwise. Of several that may be the one, the history doesn't tell which it was. */
export const changesSince = (tries: readonly Facts[], now: Facts): string[] =>
  Object.entries(now).flatMap(([name, value]) => {
    const sent = [...new Set(tries.flatMap((facts) => facts[name] ?? []))].join(' o ');
    return sent === '' || sent === value ? [] : `${name}: ${sent} (ahora ${value})`;
  });
