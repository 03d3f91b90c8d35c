import type { CompanySetting, Flag } from './pos';
import type { Choice } from './reference';
import { request } from './request';

/** The control panel knows more settings than the sale screen reads; all travel back with a change. */
export type FullSetting = CompanySetting & Record<string, unknown>;

export const getSetting = request<FullSetting, [company_id: number]>('setting/getSetting', ['company_id']);
export const getSettingByCompany = request<
  { setting: FullSetting; electronic_billing_data: { is_active: Flag }; countries: Choice[] },
  [company_id: number]
>('setting/getSettingByCompany', ['company_id']);
export const updateSetting = request<unknown, [company_id: number, setting: FullSetting]>('setting/updateSetting', [
  'company_id',
  'setting',
]);
