import { isNone, isSet } from './answers';
import type { Value } from './pos';
import { request } from './request';

/** The company's register; an empty record when it has none. */
export interface CashRegisterStatus {
  id?: number;
  /** 1 closed, anything else open. */
  state?: Value;
  closure_balance?: Value;
  last_cashier?: string;
  currency?: string;
}

export type Register = 'none' | 'closed' | 'open' | 'unknown';

/** An error report is neither an open nor a closed register: nobody may sell on it. */
export function registerState(cash: unknown): Register {
  if (isNone(cash)) return 'none';
  const { id, state } = (cash ?? {}) as CashRegisterStatus;
  if (id === undefined && state === undefined) return 'unknown';
  return isSet(state) ? 'closed' : 'open';
}

export interface CashesAnswer {
  state?: unknown;
  cashes: unknown[];
  cashiers: unknown[];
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
