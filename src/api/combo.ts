import type { Product, Value } from './pos';
import { request } from './request';

/** Combos carry flat tax rows in place of the products' full tax records. */
export interface Combo extends Omit<Product, 'selected_taxes'> {
  selected_taxes: { tax_id: number; tax_rate_id: number; percent: Value }[];
}

export const getCombos = request<Combo[], [company_id: number, search: string, page: number]>(
  'combo/getCombos',
  ['company_id', 'search', 'page', 'items'],
  { fixed: { items: 50 } },
);
