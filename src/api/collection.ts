import type { CompanySetting, Currency, EconomicActivity, Printer, Value } from './pos';
import { form, request } from './request';
import type { SaleRow } from './salesHistory';

export interface CollectionList {
  economic_activity: EconomicActivity[];
  /** The credit sales to collect on each day, by YYYY-MM-DD; a day without any has an empty list. */
  items: Record<string, SaleRow[]>;
  currencies: Currency[];
  setting: CompanySetting;
}

/** A month of open credits may be megabytes: it is waited for as long as more of it arrives. */
const LONG = { slow: 'report', arriving: () => undefined } as const;

export const collectionListIndex = request<
  CollectionList & { printer: Printer | 0 },
  [company_id: number, date: string]
>('collection/index', ['company_id', 'date'], LONG);
export const getCollectionList = form<
  { company_id: number; search: string; option: Value; seller_id: number; currency_id: number; date: string },
  CollectionList
>(
  'collection/getCollectionList',
  LONG,
)(['company_id', 'search', 'option', 'seller_id', 'currency_id', 'date']);
