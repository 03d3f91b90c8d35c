import type { Flag, PriceList } from './pos';
import { form, request } from './request';
import { RouteNames } from './routes';
import type { Company } from './session';

/** A price list as the screen that maintains it knows it. */
export interface PriceListRow extends PriceList {
  company_id: number;
  /** 0: nobody can bill with it. */
  is_enable: Flag;
  apply_percent: Flag;
}

export interface PriceListForm {
  /** 0 for a new one. */
  id: number;
  name: string;
  company_id: number;
  apply_value: 0 | 1;
  apply_percent: 0 | 1;
  /** As typed. */
  percent: string;
  remove_percent: 0 | 1;
}

export interface PriceListAnswer {
  /** 1: done, and `list` has the company's lists after it. */
  state: unknown;
  list: PriceListRow[];
}

/** The lists are those of the first of the companies. */
export const getPriceListIndex = request<{ companies: Company[]; list: PriceListRow[] }>(RouteNames.PRICE_LIST_INDEX);
export const getPriceList = request<PriceListRow[], [company_id: number]>(RouteNames.GET_PRICE_LIST, ['company_id']);
export const addPriceList = form<PriceListForm, PriceListAnswer>(RouteNames.ADD_PRICE_LIST)([
  'id',
  'name',
  'company_id',
  'apply_value',
  'apply_percent',
  'percent',
  'remove_percent',
]);
/** Turns an active list off and an inactive one on. */
export const activatePriceList = request<PriceListAnswer, [company_id: number, id: number]>(
  RouteNames.ACTIVATE_PRICE_LIST,
  ['company_id', 'id'],
);
export const deletePriceList = request<PriceListAnswer, [company_id: number, id: number]>(
  RouteNames.DELETE_PRICE_LIST,
  ['company_id', 'id'],
);
