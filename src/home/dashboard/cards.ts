/*
 * Builds the texts of the dashboard's cards from plain data: which counters an edition has,
 * whether it compares sales, and the lines and total of sales by tender. Nothing is kept between
 * calls, and the edition is read from AppConfig at each one. Amounts go through decimal first, and
 * whatever gives no number there counts as 0, so a missing tender still gets its line.
 */
import { decimal } from '../../api/answers';
import type { TenderTotals } from '../../api/home';
import { AppConfig, Edition } from '../../core/config';
import { currencyFormat } from '../../core/money';
import type { IconName } from '../../ui/Icon';

interface Counter {
  field: 'reservations' | 'active_clients' | 'orders' | 'credit_sales';
  title: string;
  text: string;
  icon: IconName;
}

const PEOPLE: Counter[] = [
  { field: 'reservations', title: 'Citas', text: 'Cantidad de citas agendadas', icon: 'calendar-month' },
  { field: 'active_clients', title: 'Clientes frecuentes', text: 'Cantidad de clientes', icon: 'account-group' },
];

/**
 * By edition number. An edition without an entry here, such as 5, takes SENT_ORDERS.
 */
const ORDERS: Record<number, Pick<Counter, 'text' | 'icon'>> = {
  1: { text: 'Ordenes finalizadas en el taller para facturar', icon: 'car-wrench' },
  7: { text: 'Ordenes actuales en mesas', icon: 'table-furniture' },
};
const SENT_ORDERS = { text: 'Ordenes enviadas a caja para facturar', icon: 'clipboard-text' } as const;

const CREDIT: Counter = {
  field: 'credit_sales',
  title: 'Ventas a crédito',
  text: 'Ventas a crédito pendientes de facturar',
  icon: 'receipt-text-clock',
};

/** The counters of this edition, in pairs. */
export function counters(): Counter[] {
  const edition = AppConfig.COMPANY_TYPE_ID;
  const orders: Counter = { field: 'orders', title: 'Ordenes', ...(ORDERS[edition] ?? SENT_ORDERS) };
  // A restaurant gets the last two counters, online invoicing the first two, and other editions
  // all four.
  return [
    ...(edition === Edition.RESTAURANT ? [] : PEOPLE),
    ...(edition === Edition.ONLINE_INVOICING ? [] : [orders, CREDIT]),
  ];
}

/** A restaurant has no services, sellers and categories to compare. */
export const comparesSales = (): boolean => AppConfig.COMPANY_TYPE_ID !== Edition.RESTAURANT;

export const money = (currency: string, amount: unknown): string =>
  `${currency} ${currencyFormat(decimal(amount) || 0)}`;

/**
 * The order is also a rule: tenders cuts this list by position, so 'pending' must stay last.
 */
const TENDERS = [
  ['cash', 'Efectivo: '],
  ['card', 'Tarjeta: '],
  ['check', 'Cheque: '],
  ['transaction', 'Transacción bancaria: '],
  ['pending', 'Saldo pendiente: '],
] as const;

export interface TenderLine {
  label: string;
  amount: string;
}

/** The lines by tender of cash or credit sales, and what they come to: a pending balance is sold too. */
export function tenders(currency: string, totals: TenderTotals & { pending?: number | string }, credit: boolean) {
  // Cash sales drop the fifth tender. With cash 100, card 50 and pending 30, credit sales come to
  // 180 and cash sales to 150.
  const shown = TENDERS.slice(0, credit ? 5 : 4).map(([tender, label]) => ({
    label,
    sold: decimal(totals[tender]) || 0,
  }));
  return {
    lines: shown.map(({ label, sold }): TenderLine => ({ label, amount: money(currency, sold) })),
    total: `Ha vendido: ${money(
      currency,
      shown.reduce((sum, { sold }) => sum + sold, 0),
    )}`,
  };
}
