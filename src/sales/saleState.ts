import { decimal, isSet, whole } from '../api/answers';
import type { SaleRow } from '../api/salesHistory';
import { Ink, Palette } from '../ui/palette';

/** What a sale has become, read from its flags in this order: a voided one keeps its balance and everything else. */
type State = 'voided' | 'refunded' | 'paidOff' | 'pending' | 'paid';

/** Here a sale that says nothing of it counts as one on credit, unlike with `isOnCredit`. */
export const isCredit = (sale: Pick<SaleRow, 'sale_payment_type_id'>): boolean =>
  whole(sale.sale_payment_type_id) !== 1;

export const paymentType = (sale: Pick<SaleRow, 'sale_payment_type_id'>): string =>
  isCredit(sale) ? 'Crédito' : 'Contado';

export const balanceOf = (sale: Pick<SaleRow, 'sale_current_credit_balance'>): number =>
  decimal(sale.sale_current_credit_balance) || 0;

/** The collection agenda's rows may not say it. */
export const isActive = (sale: Pick<SaleRow, 'sale_is_active'>): boolean => isSet(sale.sale_is_active ?? 1);

export function stateOf(sale: SaleRow): State {
  if (!isActive(sale)) return 'voided';
  if (isSet(sale.sale_is_refund_applied)) return 'refunded';
  if (!isCredit(sale)) return 'paid';
  return balanceOf(sale) > 0 ? 'pending' : 'paidOff';
}

/** What is stamped over a sale's card. */
export const STAMPS: Partial<Record<State, { text: string; color: string }>> = {
  voided: { text: 'Anulada', color: Ink.stop },
  refunded: { text: 'Devuelto', color: '#b26a00' },
  paidOff: { text: 'Cancelado', color: Ink.go },
};

export const LEGEND = [
  { ground: Palette.alert_success, border: Palette.success, text: 'Facturas de contado' },
  { ground: Palette.alert_info, border: Palette.info, text: 'Facturas de crédito' },
  { ground: Palette.alert_warning, border: Palette.warning, text: 'Facturas de crédito pendientes' },
  { ground: Palette.alert_danger, border: Palette.danger, text: 'Facturas anuladas' },
] as const;

/** A refunded sale keeps the colour of its payment. */
export function colorsOf(sale: SaleRow): (typeof LEGEND)[number] {
  if (!isActive(sale)) return LEGEND[3];
  if (!isCredit(sale)) return LEGEND[0];
  return balanceOf(sale) > 0 ? LEGEND[2] : LEGEND[1];
}
