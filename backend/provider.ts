/*
 * Keeps the providers of each shop and answers the requests that list, save and delete them. The
 * list is made from the seed when first needed and then held outside the shop record, always
 * reached through providersOf. Listing narrows it by company and search text, and gives full
 * records to the providers' screens but shorter rows to whoever enters a purchase.
 */
import { whole } from '../src/api/answers';
import type { Provider, ProviderForm } from '../src/api/provider';
import { keepPicture } from './pictures';
import type { Shop } from './records';
import type { Body, Routes } from './route';
import { contains, page } from './search';
import { IDENTIFICATION_TYPES } from './seeds/people';
import { PROVIDERS } from './seeds/providers';

type Stored = Provider & { companies: number[] };

const shops = new WeakMap<Shop, Stored[]>();

function providersOf(shop: Shop): Stored[] {
  // The same array is returned each time, so adding and removing in place is all it takes for a
  // change to last.
  const known = shops.get(shop);
  if (known) return known;
  // Each shop gets its own copies with new ids, and every company it has at that moment sees all
  // of them.
  const providers = PROVIDERS.map((provider) => ({
    ...provider,
    id: shop.nextId(),
    companies: shop.companies.map(({ id }) => id),
  }));
  shops.set(shop, providers);
  return providers;
}

/**
 * A provider shows only for the companies in its own list; the search looks at its name and its
 * juridical number.
 */
const found = (shop: Shop, company_id: unknown, search: unknown = '') =>
  providersOf(shop)
    .filter(({ companies }) => companies.includes(whole(company_id)))
    .filter(({ company_name, ced_juridical }) => contains(search, company_name, ced_juridical));

/** Whoever enters a purchase asks the same paths for shorter rows, by the page. */
const forPurchase = ({ company_id, search, page: number, items }: Body, shop: Shop) =>
  page(found(shop, company_id, search), number, whole(items)).map(({ id, company_name, phone_list }) => ({
    id,
    provider_name: company_name,
    phone_number: phone_list[0]?.number ?? null,
  }));

interface AgentRow {
  photo_url?: string;
  old_photo: string;
  name: string;
  email: string;
  phone: string;
}

function save(form: ProviderForm, shop: Shop): number {
  const providers = providersOf(shop);
  const known = providers.find(({ id }) => id === whole(form.provider_id));
  // A name is required. An id of 0 asks for a new provider, and any other unknown id is refused.
  if (!form.company_name || (!known && whole(form.provider_id) !== 0)) return 0;
  // The nested lists arrive as JSON text inside the form. Text that can't be parsed throws before
  // the stored provider is changed.
  const companies = JSON.parse(form.companies) as { id: number; selected: number }[];
  const phones = JSON.parse(form.phones) as { phone_number: string; extension: string }[];
  const emails = JSON.parse(form.emails) as { email_address: string }[];
  const agents = JSON.parse(form.agents) as AgentRow[];
  // Several names differ between form and record: provider_type becomes is_credit, and
  // social_reason becomes social_reazon. A provider with no company selected is still stored, but
  // no company's list shows it.
  const fields = {
    photo_url: keepPicture(shop, 'proveedor', form.photo_url, form.old_photo),
    company_name: form.company_name,
    ced_juridical: form.ced_juridical,
    social_reazon: form.social_reason,
    is_credit: form.provider_type,
    address: form.address,
    observation: form.observation,
    phone_list: phones.map(({ phone_number, extension }) => ({ number: phone_number, ext: extension })),
    account_list: JSON.parse(form.accounts) as Provider['account_list'],
    email_list: emails.map(({ email_address }) => ({ email: email_address })),
    agent_list: agents.map((agent) => ({
      photo_url: keepPicture(shop, 'agente', agent.photo_url, agent.old_photo),
      name: agent.name,
      email: agent.email,
      phone: agent.phone,
    })),
    companies: companies.filter(({ selected }) => selected).map(({ id }) => whole(id)),
  };
  // The fields hold no id, so a known provider keeps its own, and its lists are replaced as a
  // whole.
  if (known) return Object.assign(known, fields).id;
  const added = { id: shop.nextId(), ...fields };
  providers.unshift(added);
  return added.id;
}

export const provider: Routes = {
  signedIn: {
    'provider/index'(body, shop, user) {
      // A company_id in the request marks it as coming from a purchase; without one, the list is
      // that of the user's first company.
      if (body.company_id !== undefined) {
        return { identification_type: IDENTIFICATION_TYPES, providers: forPurchase(body, shop) };
      }
      const companies = shop.companies.filter(({ id }) => user.companies.includes(id));
      return { companies, providers: page(found(shop, companies[0]?.id), 0, 50) };
    },
    'provider/getProviders': (body, shop) =>
      body.items === undefined
        ? page(found(shop, body.company_id, body.search), body.page, 50)
        : forPurchase(body, shop),
    'provider/deleteProvider'({ provider_id }, shop) {
      const providers = providersOf(shop);
      // Deleting takes the provider away from all companies at once, since they share one record.
      const position = providers.findIndex(({ id }) => id === whole(provider_id));
      if (position >= 0) providers.splice(position, 1);
      return position >= 0 ? 1 : 0;
    },
    'provider/addProvider': (body, shop) => save(body as unknown as ProviderForm, shop),
  },
};
