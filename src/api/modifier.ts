import type { Modifier } from './pos';
import { request } from './request';

export const getModifiers = request<Modifier[], [search: string, company_id: number]>('modifier/getModifiers', [
  'search',
  'company_id',
]);
/** The modifier's id; above 0 means saved. */
export const addModifier = request<
  unknown,
  [modifier_id: number, modifier_color: string, modifier_name: string, company_id: number, modifier_option: unknown[]]
>('modifier/addModifier', ['modifier_id', 'modifier_color', 'modifier_name', 'company_id', 'modifier_option']);
export const deleteModifier = request<unknown, [modifier_id: number]>('modifier/deleteModifier', ['modifier_id']);
