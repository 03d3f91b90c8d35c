import type { CompanySetting, EconomicActivity, Flag } from './pos';
import type { Choice } from './reference';
import { inOrder, keysOf, request, send } from './request';

/** The control panel knows more settings than the sale screen reads; all travel back with a change. */
export type FullSetting = CompanySetting & Record<string, unknown>;

/** The issuer's data and the access to the tax authority's service. */
export interface ElectronicBillingForm {
  id: number;
  company_id: number;
  is_active: Flag;
  name: string;
  rfc_id: number;
  rfc: string;
  email: string;
  phone: string;
  fax: string;
  province_id: number;
  canton_id: number;
  district_id: number;
  address: string;
  username: string;
  password: string;
  certified_password: string;
  /** The first is the main activity. */
  economic_activities_selected: EconomicActivity[];
}

const BILLING_FORM = keysOf<ElectronicBillingForm>()([
  'id',
  'company_id',
  'is_active',
  'name',
  'rfc_id',
  'rfc',
  'email',
  'phone',
  'fax',
  'province_id',
  'canton_id',
  'district_id',
  'address',
  'username',
  'password',
  'certified_password',
  'economic_activities_selected',
]);

/** A picked file as a form takes it: the browser's own, or one that a phone's file system reads when it is sent. */
export type FilePart = Blob | { name: string; type: string; bytes: () => Promise<Uint8Array> };

export const getSetting = request<FullSetting, [company_id: number]>('setting/getSetting', ['company_id']);
export const getSettingByCompany = request<
  { setting: FullSetting; electronic_billing_data: { is_active: Flag }; countries: Choice[] },
  [company_id: number]
>('setting/getSettingByCompany', ['company_id']);
export const updateSetting = request<unknown, [company_id: number, setting: FullSetting]>('setting/updateSetting', [
  'company_id',
  'setting',
]);

export const electronicBilling = request<
  {
    data: ElectronicBillingForm;
    /** The stored key file's name, or empty. */
    file: string;
    identification_type: Choice[] | null;
    province: Choice[] | null;
    canton: Choice[] | null;
    district: Choice[] | null;
  },
  [company_id: number]
>('setting/electronicBillingSetting', ['company_id']);
/** 1 means that the tax authority accepted them. */
export const electronicBillingTesting = request<unknown, [user_name: string, password: string]>(
  'setting/testingToken',
  ['user_name', 'password'],
);
export const addElectronicBillingSetting = (form: ElectronicBillingForm) =>
  send<unknown>('setting/saveElectronicBilling', inOrder(form, BILLING_FORM));
/** 1 saved, 2 the key file was not saved. */
export function addCryptedKey(company_id: number, file: FilePart): Promise<unknown> {
  const form = new FormData();
  form.append('company_id', String(company_id));
  form.append('cripted_key', file as Blob);
  return send('setting/addCryptedKey', form);
}

/** The tax authority's catalogue, 30 a page. */
export const getEconomicActivities = request<EconomicActivity[], [search: string, page: number]>(
  'setting/getEconomicActivities',
  ['search', 'page', 'items'],
  { fixed: { items: 30 } },
);
export const getEconomicActivityCompany = request<EconomicActivity[], [company_id: number]>(
  'setting/getEconomicActivityCompany',
  ['company_id'],
);
