import { isNone, isSet } from './answers';
import type { Currency, Value } from './pos';
import { form, inOrder, keysOf, request, send } from './request';
import { RouteNames } from './routes';
import type { StaffUser } from './user';

/** The company's register; an empty record when it has none. */
export interface CashRegisterStatus {
  id?: number;
  /** 1 closed, anything else open. */
  state?: Value;
  closure_balance?: Value;
  last_cashier?: string;
  currency?: string;
}

type Register = 'none' | 'closed' | 'open' | 'unknown';

/** An error report is neither an open nor a closed register: nobody may sell on it. */
export function registerState(cash: unknown): Register {
  if (isNone(cash)) return 'none';
  const { id, state } = (cash ?? {}) as CashRegisterStatus;
  if (id === undefined && state === undefined) return 'unknown';
  return isSet(state) ? 'closed' : 'open';
}

export interface CashRegister {
  id: number;
  name: string;
  /** Who works at it; blank while nobody does. */
  user_name: string | null;
  /** 1 closed, anything else open. */
  state: Value;
  /** The state in words. */
  state_name: string;
  date: string;
}

export interface CashesAnswer {
  state?: unknown;
  cashes: CashRegister[];
  cashiers: StaffUser[];
}

export const getCashStatus = request<CashRegisterStatus, [company_id: number]>('cash/getCashStatus', ['company_id']);
export const getCashes = request<CashesAnswer, [company_id: number]>('cash/getCashes', ['company_id']);
export const addCash = request<CashesAnswer, [name: string, company_id: number]>('cash/addCash', [
  'name',
  'company_id',
]);
export const deleteCash = request<CashesAnswer, [cash_id: number, company_id: number]>('cash/deleteCash', [
  'cash_id',
  'company_id',
]);
export const addCashier = request<CashesAnswer, [cash_id: number, user_id: number, company_id: number]>(
  'cash/addCashier',
  ['cash_id', 'user_id', 'company_id'],
);

/** What a shift has brought, of one currency or of all in the base one. */
export interface ShiftTotals {
  total_cash: Value;
  total_card: Value;
  total_transaction: Value;
  total_check: Value;
  /** Credit sales, as they were sold. */
  total_credito: Value;
  notas_debito: Value;
  total_devoluciones: Value;
  global_ventas: Value;
  /** Payments on credit sales, and those by tender. */
  total_abono: Value;
  total_abono_cash: Value;
  total_abono_card: Value;
  total_abonos_check: Value;
  total_abonos_transaction: Value;
  /** What was paid at once on credit sales, and that by tender. */
  total_pago_inicial: Value;
  pago_inicial_efectivo: Value;
  pago_inicial_tarjeta: Value;
  pago_inicial_cheque: Value;
  pago_inicial_transaction: Value;
  /** Money put into the register, other than for sales. */
  entradas: Value;
  /** All that left it; `salidas` is the cash among it. */
  total_reportado_salida: Value;
  salidas: Value;
  notas_credito: Value;
}

/** The register that is being closed. */
export interface OpenRegister {
  id: number;
  name: string;
  open_date: string;
  currency: string;
  open_balance: Value;
  cash_number: Value;
}

/** Closing calls its agreement `agree_state`, opening `agree_status`. */
export interface CashClosing {
  company_id: number;
  last_balance: Value;
  next_balance: Value;
  missing_balance: Value;
  observation: string;
  responsable_to_notify: unknown;
  total_in_card: Value;
  total_out_card: Value;
  total_in_efective: Value;
  total_out_efective: Value;
  total: Value;
  total_in_cheque: Value;
  agree_state: unknown;
  cash_number: Value;
  credit_note_amount: Value;
  credit_payment_amount: Value;
  credit_sale_amount: Value;
  posted_cash: Value;
}

const CLOSING = keysOf<CashClosing>()([
  'company_id',
  'last_balance',
  'next_balance',
  'missing_balance',
  'observation',
  'responsable_to_notify',
  'total_in_card',
  'total_out_card',
  'total_in_efective',
  'total_out_efective',
  'total',
  'total_in_cheque',
  'agree_state',
  'cash_number',
  'credit_note_amount',
  'credit_payment_amount',
  'credit_sale_amount',
  'posted_cash',
]);

export const openCash = form<
  {
    company_id: number;
    open_balance: Value;
    closure_balance: Value;
    missing_balance: Value;
    observation: string;
    agree_status: unknown;
  },
  unknown
>('cash/openCash')(['company_id', 'open_balance', 'closure_balance', 'missing_balance', 'observation', 'agree_status']);
export const getCloseCash = request<
  { cash: OpenRegister; currencies: Currency[]; data: ShiftTotals },
  [company_id: number]
>('cash/getCloseCash', ['company_id'], { slow: true });
export const getCloseCashData = request<ShiftTotals, [company_id: number, cash_id: number, currency_id: number]>(
  'cash/getCloseCashData',
  ['company_id', 'cash_id', 'currency_id'],
  { slow: true },
);
/** 1 means closed. */
export const closePosCash = (closing: CashClosing) =>
  send<unknown>(RouteNames.CLOSE_CASH, inOrder(closing, CLOSING), { slow: true });
