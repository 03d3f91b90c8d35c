import type { Customer, Flag, Value } from './pos';
import type { Choice, IdentificationType } from './reference';
import { form, request, send } from './request';
import { RouteNames } from './routes';

export { getCantons as getCanton, getDistricts as getDistrict } from './location';

/** The tax authority's record; without a name it knows no such taxpayer. */
export interface Taxpayer {
  /** 404 when nobody has that identification. */
  code?: Value;
  nombre?: string;
  /** Matches the `code` of an identification type. */
  tipoIdentificacion?: string;
}

/** A customer as the list and the form know them. */
export interface Client extends Customer {
  identification_type_id?: Value | null;
  birth_day?: Value | null;
  birth_month?: Value | null;
  birth_year?: Value | null;
  /** 1 male, 2 female. */
  gender?: Value | null;
  /** 1 person, 2 company; saved under the name `is_person`. */
  type_id?: Value | null;
  is_partner?: Flag | null;
  civil_status_id?: Value | null;
  country_id?: Value | null;
  province_id?: Value | null;
  canton_id?: Value | null;
  district_id?: Value | null;
  address?: string | null;
  /** Ids of the companies that have this customer. */
  company_list?: Value[] | null;
}

/** What the customer form opens with. */
export interface CustomerInformation {
  identification_type: IdentificationType[];
  civil_status: Choice[];
  country: Choice | null;
  province: Choice | null;
  canton: Choice | null;
  district: Choice | null;
}

export const getCustomerHacienda = (service: string, identification: string) =>
  send<Taxpayer>(`fe/ae?identificacion=${encodeURIComponent(identification)}`, undefined, {
    address: service,
    method: 'GET',
  });
export const getCustomers = request<Client[], [search: string, company_id: number, page: number]>(
  'customer/getCustomers',
  ['search', 'company_id', 'page', 'items'],
  { fixed: { items: 50 } },
);
export const deleteCustomer = request<
  { state: unknown; customers: Client[] },
  [customer_id: number, photo_url: string | null, search: string, company_id: number, page: number]
>('customer/deleteCustomer', ['customer_id', 'photo_url', 'search', 'company_id', 'page', 'items'], {
  fixed: { items: 50 },
});
/** Both take the ready-made text of the customer form. */
export const getCustomerInformation = (form: string) =>
  send<CustomerInformation>('customer/getCustomerInformation', form);
export const addCustomer = (form: string) => send<unknown>('customer/addCustomer', form);
/** The saved customer; without an `id` above 0 it was not saved. */
export const addQuickCustomer = form<
  {
    customer_id: number;
    name: string;
    identification_type: Value | null;
    identification: string;
    phone: string;
    email: string;
    company_id: number;
  },
  Partial<Customer>
>('customer/addQuickCustomer')([
  'customer_id',
  'name',
  'identification_type',
  'identification',
  'phone',
  'email',
  'company_id',
]);
export const getCountry = request<Choice[]>(RouteNames.GET_COUNTRIES);
export const getProvince = request<Choice[], [country_id: number]>(RouteNames.GET_PROVINCE, ['country_id']);
export const getPartners = request<Choice[], [company_id: number]>('customer/getPartners', ['company_id']);
