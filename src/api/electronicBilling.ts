import type { PickedFile } from '../platform/pickFile';
import { preferences } from '../platform/preferences';
import type { EconomicActivity, Flag, Value } from './pos';
import type { Choice } from './reference';
import { currentToken } from './refusedToken';
import { form, request, send } from './request';
import { RouteNames } from './routes';

/** A company's set-up with the tax authority as it is stored. Password and PIN arrive masked, and go back so. */
export interface StoredSetup {
  id: number;
  is_active: Flag;
  emisor_name: string | null;
  /** 0: none chosen. */
  emisor_identification_type: Value | null;
  emisor_identification: Value | null;
  email: string | null;
  phone: Value | null;
  fax: Value | null;
  emisor_address: string | null;
  user_name: string | null;
  password: Value | null;
  p12_password: Value | null;
  /** The first is the main activity. */
  economic_activities_selected: EconomicActivity[] | null;
}

export interface ElectronicBilling {
  data: StoredSetup;
  /** The stored key file's name, or empty. */
  file: string | null;
  identification_type: Choice[];
  province: Choice | null;
  canton: Choice | null;
  district: Choice | null;
}

/** The same set-up as it is saved, under other names. */
export interface ElectronicBillingForm {
  id: number;
  company_id: number;
  is_active: 0 | 1;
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
  economic_activities_selected: EconomicActivity[];
}

export const electronicBilling = request<ElectronicBilling, [company_id: number]>(
  RouteNames.SETTING_ELECTRONIC_BILLING,
  ['company_id'],
);
/** 1 means that the tax authority accepted them. */
export const electronicBillingTesting = request<unknown, [user_name: string, password: string]>(
  RouteNames.TESTING_TOKEN,
  ['user_name', 'password'],
);
/** Above 0 means saved. */
export const addElectronicBillingSetting = form<ElectronicBillingForm>(RouteNames.SETTING_SAVE_ELECTRONIC_BILLING)([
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
/** 1 saved, 2 the key file was not saved. */
export function addCryptedKey(company_id: number, file: PickedFile): Promise<unknown> {
  const body = new FormData();
  body.append('company_id', String(company_id));
  body.append('cripted_key', file as File);
  return send(RouteNames.ADD_CRYPTED_KEY, body);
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

/** Address of the report page that the back end lays out itself. */
export const prorrataAddress = (
  company_id: number,
  activity_id: number,
  start_date: string,
  end_date: string,
): string =>
  `${preferences.get<string>('api_image') ?? ''}ElectronicBilling/downloadProrrataD104Tarvelo?company_id=${company_id}` +
  `&activity_id=${activity_id}&start_date=${start_date}&end_date=${end_date}&download=0&token=${currentToken()}`;
