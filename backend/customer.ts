import { whole } from '../src/api/answers';
import { contains, page } from './search';
import { IDENTIFICATION_TYPES, TAXPAYERS } from './seeds/people';
import type { Routes } from './server';
import type { StoredCustomer } from './shop';

const text = (value: unknown): string => String(value ?? '').trim();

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
    'customer/getCustomers': ({ search, company_id, page: number, items }, shop) =>
      page(
        shop.customers
          .filter((client) => client.company_id === whole(company_id))
          .filter(({ name, identification, email }) => contains(search, name, identification, email)),
        number,
        whole(items),
      ),
    'customer/addQuickCustomer'(body, shop) {
      const fields = {
        name: text(body.name),
        identification_type: whole(body.identification_type),
        identification: text(body.identification),
        phone: text(body.phone),
        email: text(body.email),
      };
      if (!fields.name) return { id: 0 };
      const known = shop.customers.find(({ id }) => id === whole(body.customer_id));
      if (known) return Object.assign(known, fields);
      const added: StoredCustomer = {
        ...fields,
        id: shop.nextId(),
        company_id: whole(body.company_id),
        photo_url: null,
        is_exempt: 0,
        address: '',
      };
      shop.customers.unshift(added);
      return added;
    },
  },
};
