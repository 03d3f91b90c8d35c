import type { Currency, Flag, Value } from './pos';
import { request } from './request';

export interface CompanyCurrency extends Currency {
  /** The rate that people read and type: how much of the base currency one unit costs. */
  exchange_rate_inverse: Value;
}

/** The refreshed list, or a negative number for an error. */
export type CurrencyChange = CompanyCurrency[] | number;

export const getCurrencies = request<Pick<Currency, 'id' | 'name' | 'symbol' | 'code_iso'>[]>('currency/getCurrencies');
export const getCompanyCurrency = request<CompanyCurrency[], [company_id: number]>('currency/getCompanyCurrency', [
  'company_id',
]);
export const selectCurrency = request<CurrencyChange, [company_id: number, currency_id: number, value: Flag]>(
  'currency/selectCurrency',
  ['company_id', 'currency_id', 'value'],
);
export const updateCurrency = request<CurrencyChange, [company_id: number, currency_id: number, exchange_rate: Value]>(
  'currency/updateCurrency',
  ['company_id', 'currency_id', 'exchange_rate'],
);
export const addCurrency = request<CurrencyChange, [company_id: number, currency_id: number, code_iso: string]>(
  'currency/addCurrency',
  ['company_id', 'currency_id', 'code_iso'],
);
export const deleteCurrency = request<
  { state: unknown; currencies: CompanyCurrency[] },
  [company_id: number, currency_id: number]
>('currency/deleteCurrency', ['company_id', 'currency_id']);
