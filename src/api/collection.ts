import type { Currency, EconomicActivity, Printer, Value } from './pos';
import { form, request } from './request';

/** One credit sale whose collection is due. */
export type DueCredit = Record<string, unknown> & { id: number };

export interface CollectionList {
  economic_activity: EconomicActivity[];
  items: DueCredit[];
  currencies: Currency[];
  setting: Record<string, unknown>;
}

export const collectionListIndex = request<
  CollectionList & { printer: Printer | 0 },
  [company_id: number, date: string]
>('collection/index', ['company_id', 'date']);
export const getCollectionList = form<
  { company_id: number; search: string; option: Value; seller_id: number; currency_id: number; date: string },
  CollectionList
>('collection/getCollectionList')(['company_id', 'search', 'option', 'seller_id', 'currency_id', 'date']);
