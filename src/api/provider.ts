import type { Flag } from './pos';
import type { Choice } from './reference';
import { form, request } from './request';
import { RouteNames } from './routes';
import type { Company } from './session';

/** A person to talk to at a provider. */
export interface ProviderAgent {
  photo_url?: string | null;
  old_photo?: string | null;
  name: string;
  email: string | null;
  phone: string | null;
}

/** A provider as the screens that maintain them know it. */
export interface Provider {
  id: number;
  photo_url: string | null;
  company_name: string;
  ced_juridical: string | null;
  /** Saved under the name `social_reason`. */
  social_reazon: string | null;
  /** 1: sells on credit. Saved as `provider_type`. */
  is_credit: Flag;
  address: string | null;
  observation: string | null;
  phone_list: { number: string; ext: string | null }[];
  account_list: { banking_entity: string; account_number: string }[];
  email_list: { email: string }[];
  agent_list: ProviderAgent[];
}

export interface ProviderForm {
  provider_id: number;
  /** Only a new picture. */
  photo_url?: string;
  old_photo: string;
  company_name: string;
  ced_juridical: string | null;
  social_reason: string | null;
  provider_type: 0 | 1;
  address: string | null;
  observation: string | null;
  /** The lists travel as JSON texts. */
  companies: string;
  phones: string;
  accounts: string;
  emails: string;
  agents: string;
}

/** The companies to choose from, and the providers of the first one. */
export const getProviderCompanies = request<{ companies: Company[]; providers: Provider[] }>(RouteNames.PROVIDER_INDEX);
/** 50 a page. */
export const getProviderPage = request<Provider[], [search: string, company_id: number, page: number]>(
  RouteNames.GET_PROVIDERS,
  ['search', 'company_id', 'page'],
);
export const deleteProvider = request<unknown, [provider_id: number, photo_url: string]>(RouteNames.DELETE_PROVIDER, [
  'provider_id',
  'photo_url',
]);
/** The provider's id; above 0 means saved. */
export const addProvider = form<ProviderForm>(RouteNames.ADD_PROVIDER)([
  'provider_id',
  'photo_url',
  'old_photo',
  'company_name',
  'ced_juridical',
  'social_reason',
  'provider_type',
  'address',
  'observation',
  'companies',
  'phones',
  'accounts',
  'emails',
  'agents',
]);

/** A provider as somebody who enters a purchase chooses it. */
export interface PurchaseProvider {
  id: number;
  provider_name: string;
  phone_number: string | null;
}

/** The same paths answer a purchase in another form, told apart by the body. */
export const getProviderIndex = request<
  { identification_type: Choice[]; providers: PurchaseProvider[] },
  [company_id: number]
>(RouteNames.PROVIDER_INDEX, ['company_id', 'items'], { fixed: { items: 30 } });
export const getProviders = request<PurchaseProvider[], [search: string, company_id: number, page: number]>(
  RouteNames.GET_PROVIDERS,
  ['search', 'company_id', 'page', 'items'],
  { fixed: { items: 30 } },
);
