import type { Choice } from './reference';
import { request } from './request';

export type Provider = Record<string, unknown> & { id: number };

export const getProviderIndex = request<{ identification_type: Choice[]; providers: Provider[] }, [company_id: number]>(
  'provider/index',
  ['company_id', 'items'],
  { fixed: { items: 30 } },
);
export const getProviders = request<Provider[], [search: string, company_id: number, page: number]>(
  'provider/getProviders',
  ['search', 'company_id', 'page', 'items'],
  { fixed: { items: 30 } },
);
