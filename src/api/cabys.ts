import type { CabysItem } from './pos';
import { request } from './request';

/** The national catalogue of goods and services, 30 codes a page. */
export const getCabysCode = request<CabysItem[], [search: string, page: number]>(
  'cabys/getCabysCode',
  ['search', 'page', 'items'],
  { fixed: { items: 30 } },
);
/** Keeps the code chosen for a product; nobody reads the answer. */
export const addCabysCode = request<unknown, [product_id: number, cabys_code: string]>('cabys/addCabysCode', [
  'product_id',
  'cabys_code',
]);
