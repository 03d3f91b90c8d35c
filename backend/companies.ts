/*
 * Manages companies, their settings and the coupons of their partners. A company is spread over
 * three places that share its number: shop.companies, shop.settings and the companies list of a
 * user, which decides what ownCompanies shows. Coupons are kept apart from the shop, in a map that
 * has the shop as its key. The handlers change stored objects in place and answer with a number or
 * with a list read again after the change.
 */
import { isSet, whole } from '../src/api/answers';
import type { Coupon } from '../src/api/coupon';
import type { Company } from '../src/api/session';
import { keepPicture } from './pictures';
import type { Setting, Shop, User } from './records';
import type { Body, Routes } from './route';
import { contains, page } from './search';
import { COUNTRIES } from './seeds/places';
import { settingOf } from './seeds/settings';

const text = (value: unknown): string => String(value ?? '').trim();

/**
 * The keys have gaps because they are the numbers stored as company_type_id. Object.entries turns
 * them into text, so the handler converts them back.
 */
const COMPANY_TYPES: Record<number, string> = {
  0: 'Comercio',
  1: 'Taller mecánico',
  3: 'Consultorio médico',
  5: 'Taller de reparación',
  7: 'Restaurante',
  10: 'Ferretería',
  11: 'Servicios profesionales',
  12: 'ASADA',
  16: 'Lavacar',
};

/**
 * Goes through the stored companies and not the user's numbers, so a number whose company was
 * deleted simply yields nothing.
 */
const ownCompanies = (shop: Shop, user: User): Company[] =>
  shop.companies.filter(({ id }) => user.companies.includes(id));

const companyPage = ({ search, page: number, items }: Body, shop: Shop, user: User): Company[] =>
  page(
    ownCompanies(shop, user).filter(({ name, ced_juridical }) => contains(search, name, ced_juridical)),
    number,
    whole(items),
  );

/** The form sends some fields under other names than the record has. */
const companyFields = (body: Body, shop: Shop): Omit<Company, 'id' | 'country_id' | 'currency'> => ({
  name: text(body.name),
  short_name: text(body.trade_name),
  ced_juridical: text(body.ced_juridical),
  company_type_id: whole(body.company_type_id),
  main_phone: text(body.main_phone),
  second_phone: text(body.second_phone),
  cell_phone: text(body.cell_phone),
  email: text(body.email),
  address: text(body.address),
  website: text(body.company_web),
  social_reazon: text(body.social_reason),
  trade_number: text(body.trade_number),
  invoice_prefix: text(body.invoice_prefix),
  invoice: text(body.invoice),
  invoice_legend: text(body.invoice_legend),
  photo_url: keepPicture(shop, 'logo', body.photo_url, body.old_photo),
});

/** What the control panel keeps beside what the sale screen reads. */
const PANEL = {
  is_same_consecutive_invoice: 0,
  consecutive_invoice: '4501',
  refund_days: '8',
  apply_aditional_tax: 0,
  lbl_aditional_tax: '',
  percent_aditional_tax: '0.00',
  product_external_utility: '0.00',
};

/**
 * Builds the settings for the control panel. The cast holds only if the company has settings,
 * which getSettingByCompany checks before the call.
 */
function panelSetting(shop: Shop, company_id: unknown) {
  const company = shop.companies.find(({ id }) => id === whole(company_id));
  // These two switches are taken out of what the panel gets; the handler sends the first one
  // separately as is_active.
  const {
    is_electronic_billing_enabled: _enabled,
    billing_only_products_assigned: _assigned,
    ...setting
  } = shop.settings.get(whole(company_id)) as Setting;
  // The stored setting is spread last, so a saved value wins over the default in PANEL and over
  // the company's country.
  return { ...PANEL, country_id: company?.country_id, ...setting };
}

/**
 * Weak keys let the coupons go together with their shop. The partner's name is not stored.
 */
const kept = new WeakMap<Shop, (Omit<Coupon, 'partner_name'> & { name: string })[]>();

function couponsOf(shop: Shop) {
  const coupons = kept.get(shop) ?? [];
  // The new list is registered at once. Callers push to the array they get, and without this the
  // first coupon of a shop would be lost.
  kept.set(shop, coupons);
  return coupons;
}

const partners = (shop: Shop, company_id: unknown) =>
  shop.customers
    .filter((client) => client.company_id === whole(company_id) && isSet(client.is_partner))
    .map(({ id, name }) => ({ id, name }));

/**
 * The name is looked up on reading, so a renamed partner shows correctly on older coupons.
 */
const couponRows = (shop: Shop, company_id: unknown): Coupon[] =>
  couponsOf(shop)
    .filter((coupon) => coupon.company_id === whole(company_id))
    .map((coupon) => ({
      ...coupon,
      partner_name: shop.customers.find(({ id }) => id === coupon.partner_id)?.name ?? '',
    }));

export const companies: Routes = {
  signedIn: {
    'data/getCompanyType': () => Object.entries(COMPANY_TYPES).map(([id, name]) => ({ id: Number(id), name })),
    'company/getCompanies': companyPage,
    'company/deleteCompany'(body, shop, user) {
      const position = shop.companies.findIndex(({ id }) => id === whole(body.company_id));
      // Without a company there is nothing left to work for.
      const state = position >= 0 && shop.companies.length > 1;
      // The last remaining company can't be deleted; state is then false and the list comes back
      // unchanged.
      if (state) shop.companies.splice(position, 1);
      return { state, companies: companyPage(body, shop, user) };
    },
    'company/addCompany'(body, shop, user) {
      const known = shop.companies.find(({ id }) => id === whole(body.company_id));
      const fields = companyFields(body, shop);
      // A name is required. The number 0 asks for a new company, while another number that matches
      // none is refused.
      const state = !!fields.name && (!!known || whole(body.company_id) === 0);
      if (state && known) Object.assign(known, fields);
      else if (state) {
        // One number serves all three places. Without the settings getSetting would answer
        // not_found, and without the entry in user.companies the new company would be missing from
        // the answer below.
        const id = shop.nextId();
        shop.companies.push({ ...fields, id, country_id: 47, currency: '₡' });
        shop.settings.set(id, { ...settingOf(shop.edition, id), ced_juridical: fields.ced_juridical });
        user.companies.push(id);
      }
      return { state, companies: ownCompanies(shop, user) };
    },
    'setting/getSetting': ({ company_id }, shop) => shop.settings.get(whole(company_id)) ?? { error: 'not_found' },
    'setting/getSettingByCompany': ({ company_id }, shop) =>
      shop.settings.has(whole(company_id))
        ? {
            setting: panelSetting(shop, company_id),
            electronic_billing_data: {
              is_active: shop.settings.get(whole(company_id))?.is_electronic_billing_enabled,
            },
            countries: COUNTRIES,
          }
        : { error: 'not_found' },
    'setting/updateSetting'({ company_id, setting }, shop) {
      const stored = shop.settings.get(whole(company_id));
      const company = shop.companies.find(({ id }) => id === whole(company_id));
      if (!stored || !company) return 0;
      // Merges instead of replacing, so fields that the panel never received, such as the two
      // switches, keep their values.
      Object.assign(stored, setting);
      // The country belongs to the company record as well, so it is written there too.
      company.country_id = whole((setting as Body).country_id);
      return 1;
    },
    'customer/getPartners': ({ company_id }, shop) => partners(shop, company_id),
    'coupon/getCoupons': ({ company_id }, shop) => couponRows(shop, company_id),
    'coupon/addCoupon'({ id, company_id, partner_id, color, name, value }, shop) {
      const coupons = couponsOf(shop);
      const known = coupons.find((coupon) => coupon.id === whole(id));
      // The partner must be a customer of this company who is marked as a partner. Writing the
      // test as !(… > 0) also refuses text that is no number, since NaN > 0 is false.
      if (!partners(shop, company_id).some((partner) => partner.id === whole(partner_id)) || !(Number(value) > 0))
        return 0;
      // The value is kept as text with two decimals: 12.5 becomes "12.50".
      const fields = {
        company_id: whole(company_id),
        partner_id: whole(partner_id),
        color: String(color),
        name: String(name),
        value: Number(value).toFixed(2),
        currency: '₡',
      };
      if (known) return Object.assign(known, fields).id;
      // Also reached with a number that matches no coupon; the new one then gets a fresh number,
      // which is the answer.
      coupons.push({ id: shop.nextId(), ...fields });
      return coupons[coupons.length - 1].id;
    },
    'coupon/deleteCoupon'({ coupon_id, company_id }, shop) {
      const coupons = couponsOf(shop);
      const position = coupons.findIndex(({ id }) => id === whole(coupon_id));
      if (position >= 0) coupons.splice(position, 1);
      return { state: position >= 0, coupons: couponRows(shop, company_id) };
    },
  },
};
