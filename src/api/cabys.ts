import type { CabysItem, Flag } from './pos';
import { request } from './request';

/** An entry of the catalogue, with the branches of the tree that hold it. */
export interface CabysEntry extends CabysItem {
  id: number;
  cabys_category: { id: number; level: Flag; code: string; name: string }[];
}

/** The national catalogue of goods and services, 30 codes a page. */
export const getCabysCode = request<CabysEntry[], [search: string, page: number]>(
  'cabys/getCabysCode',
  ['search', 'page', 'items'],
  { fixed: { items: 30 } },
);
/** Keeps the code chosen for a product; nobody reads the answer. */
export const addCabysCode = request<unknown, [product_id: number, cabys_code: string]>('cabys/addCabysCode', [
  'product_id',
  'cabys_code',
]);
