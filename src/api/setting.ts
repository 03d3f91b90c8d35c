import type { CompanySetting, Flag } from './pos';
import type { Choice } from './reference';
import { request } from './request';
import { RouteNames } from './routes';

/** The control panel knows more settings than the sale screen reads; all travel back with a change. */
export type FullSetting = CompanySetting & Record<string, unknown>;

export const getSetting = request<FullSetting, [company_id: number]>('setting/getSetting', ['company_id']);
export const getSettingByCompany = request<
  { setting: FullSetting; electronic_billing_data: { is_active: Flag }; countries: Choice[] },
  [company_id: number]
>(RouteNames.GET_SETTING_COMPANY, ['company_id']);
export const updateSetting = request<unknown, [company_id: number, setting: FullSetting]>(RouteNames.UPDATE_SETTING, [
  'company_id',
  'setting',
]);
