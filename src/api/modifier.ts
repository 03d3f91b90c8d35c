import type { Value } from './pos';
import { request } from './request';
import { RouteNames } from './routes';

export interface ModifierOptionRow {
  id?: number;
  name: string;
  price: Value;
  /** 1: added in the form. */
  add?: 1;
}

/** A group of add-ons as those who maintain it know it; the sale screen has its options under another name. */
export interface ModifierRow {
  id: number;
  name: string;
  color: string;
  company_id: number;
  modifier_option: ModifierOptionRow[];
}

export const getModifiers = request<ModifierRow[], [search: string, company_id: number]>(RouteNames.GET_MODIFIERS, [
  'search',
  'company_id',
]);
/** The modifier's id; above 0 means saved. */
export const addModifier = request<
  unknown,
  [
    modifier_id: number,
    modifier_color: string,
    modifier_name: string,
    company_id: number,
    modifier_option: ModifierOptionRow[],
  ]
>(RouteNames.ADD_MODIFIER, ['modifier_id', 'modifier_color', 'modifier_name', 'company_id', 'modifier_option']);
export const deleteModifier = request<unknown, [modifier_id: number]>(RouteNames.DELETE_MODIFIER, ['modifier_id']);
