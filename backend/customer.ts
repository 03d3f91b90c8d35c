/*
 * Keeps the shop's customers and answers the lookups that their form needs: identification types,
 * places and taxpayers. One list serves all companies, and `belongs` decides which customers a
 * company gets to see. Saving either changes the stored object in place or puts a new one at the
 * front. A refused save is answered with an id of 0 and not with an exception.
 */
import { whole } from '../src/api/answers';
import { keepPicture } from './pictures';
import type { Shop, StoredCustomer } from './records';
import type { Body, Routes } from './route';
import { contains, page } from './search';
import { IDENTIFICATION_TYPES, TAXPAYERS } from './seeds/people';
import { COUNTRIES, cantonsOf, districtsOf, PROVINCES } from './seeds/places';

/**
 * Null and undefined become an empty string, and a value of mere spaces does too, so a plain truth
 * test finds missing fields.
 */
const text = (value: unknown): string => String(value ?? '').trim();

/**
 * The ids follow from the position, 1 for the first to 5 for the last. Reordering the names would
 * change what stored customers mean by theirs.
 */
export const CIVIL_STATUS = ['Soltero(a)', 'Casado(a)', 'Divorciado(a)', 'Viudo(a)', 'Unión libre'].map(
  (name, position) => ({
    id: position + 1,
    name,
  }),
);

const byId = <Item extends { id: number }>(list: Item[], wanted: unknown): Item | null =>
  list.find(({ id }) => id === whole(wanted)) ?? null;

/**
 * Filters before it pages, so the page number counts matches only. `deleteCustomer` passes its own
 * body here, and so answers with the same search and page.
 */
const listPage = ({ search, company_id, page: number, items }: Body, shop: Shop) =>
  page(
    shop.customers
      .filter((client) => belongs(client, whole(company_id)))
      .filter(({ name, identification, email }) => contains(search, name, identification, email)),
    number,
    whole(items),
  );

/**
 * A company list, where there is one, has the last word: `??` steps in only for a missing list,
 * not for `false`. With a list of [2] and a `company_id` of 1, the customer does not belong to
 * company 1.
 */
const belongs = ({ company_id, company_list }: StoredCustomer, company: number): boolean =>
  company_list?.some((id) => whole(id) === company) ?? company_id === company;

export const customer: Routes = {
  open: {
    /** The tax authority's taxpayer lookup. */
    'fe/ae'({ identificacion }) {
      const taxpayer = TAXPAYERS.find(({ identification }) => identification === identificacion);
      if (!taxpayer) return { code: 404, status: 'No encontrado' };
      const type = IDENTIFICATION_TYPES.find(({ id }) => id === taxpayer.identification_type);
      return { nombre: taxpayer.name.toUpperCase(), tipoIdentificacion: type?.code };
    },
  },
  signedIn: {
    'data/getIdentificationType': () => IDENTIFICATION_TYPES,
    'customer/getCustomers': listPage,
    'customer/deleteCustomer'(body, shop) {
      const position = shop.customers.findIndex(({ id }) => id === whole(body.customer_id));
      // Without the check, a position of -1 would make `splice` remove the last customer.
      if (position >= 0) shop.customers.splice(position, 1);
      return { state: position >= 0, customers: listPage(body, shop) };
    },
    'customer/getCustomerInformation': ({ country_id, province_id, canton_id, district_id }) => ({
      identification_type: IDENTIFICATION_TYPES,
      civil_status: CIVIL_STATUS,
      country: byId(COUNTRIES, country_id),
      province: byId(PROVINCES, province_id),
      canton: byId(cantonsOf(whole(province_id)), canton_id),
      district: byId(districtsOf(whole(canton_id)), district_id),
    }),
    'customer/getCountries': () => COUNTRIES,
    'customer/getProvinces': ({ country_id }) => (whole(country_id) === 47 ? PROVINCES : []),
    'customer/getCantons': ({ province_id }) => cantonsOf(whole(province_id)),
    'customer/getDistricts': ({ canton_id }) => districtsOf(whole(canton_id)),
    'customer/addCustomer'(body, shop) {
      // The fields named here are stored under another name or worked out below; the rest goes
      // into the record as it came.
      const { photo_url, old_photo, customer_id, identification_id, is_person, civil_status, companies, ...same } =
        body;
      const offered = companies as { id: number; is_selected: unknown }[];
      const chosen = offered.filter(({ is_selected }) => is_selected);
      if (!text(body.name) || !text(body.identification) || chosen.length === 0) return 0;
      const known = shop.customers.find(({ id }) => id === whole(customer_id));
      // Only an id of 0 asks for a new customer. Any other that is not found is refused, so a
      // customer deleted meanwhile does not come back.
      if (!known && whole(customer_id) !== 0) return 0;
      // Companies that the person does not work for are none of their business.
      const others = (known?.company_list ?? []).filter((own) => !offered.some(({ id }) => id === whole(own)));
      // Say a customer has companies [1, 3], and the form offers 1 and 2 with only 2 chosen: the
      // list becomes [2, 3]. `company_id` stays while it is among the chosen and otherwise moves
      // to the first of them, here from 1 to 2.
      const fields = {
        ...same,
        photo_url: keepPicture(shop, 'cliente', photo_url, old_photo),
        identification_type: identification_id,
        identification_type_id: identification_id,
        type_id: is_person,
        civil_status_id: civil_status,
        company_list: [...chosen.map(({ id }) => id), ...others],
        company_id: known && chosen.some(({ id }) => id === known.company_id) ? known.company_id : chosen[0].id,
      };
      if (known) return Object.assign(known, fields).id;
      const added = { id: shop.nextId(), ...fields } as unknown as StoredCustomer;
      shop.customers.unshift(added);
      return added.id;
    },
    'customer/addQuickCustomer'(body, shop) {
      const fields = {
        name: text(body.name),
        identification_type: whole(body.identification_type),
        identification_type_id: whole(body.identification_type),
        identification: text(body.identification),
        phone: text(body.phone),
        email: text(body.email),
      };
      if (!fields.name) return { id: 0 };
      const known = shop.customers.find(({ id }) => id === whole(body.customer_id));
      // Overwrites these six fields only, so companies, picture and address survive a quick edit.
      // The whole customer is returned, not just the id.
      if (known) return Object.assign(known, fields);
      const added: StoredCustomer = {
        ...fields,
        id: shop.nextId(),
        company_id: whole(body.company_id),
        company_list: [whole(body.company_id)],
        photo_url: null,
        is_exempt: 0,
        address: '',
      };
      shop.customers.unshift(added);
      return added;
    },
  },
};
