import { request, send } from './request';
import { RouteNames } from './routes';
import type { Company } from './session';

export interface CompaniesAnswer {
  state: unknown;
  companies: Company[];
}

/** The tenant's own name and logo; company 0 is the tenant itself. */
export const getCompany = request<{ name?: string; photo_url?: string | null }, [company_id: number]>(
  RouteNames.GET_COMPANY,
  ['company_id'],
  { token: false },
);
export const getCompanies = request<Company[], [search: string, page: number]>(
  RouteNames.GET_COMPANIES,
  ['search', 'page', 'items'],
  { fixed: { items: 50 } },
);
export const deleteCompany = request<CompaniesAnswer, [company_id: number, search: string, page: number]>(
  RouteNames.DELETE_COMPANY,
  ['company_id', 'search', 'page', 'items'],
  { fixed: { items: 50 } },
);
/** Takes the ready-made text of the company form. */
export const addCompany = (company: string) => send<CompaniesAnswer>(RouteNames.ADD_COMPANY, company);
