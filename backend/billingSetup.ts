/*
 * Keeps the electronic billing setup of each company in memory and lets the app read it, save it,
 * add a key file and search the economic activities. All access goes through `setupOf`, which
 * makes a company's setup when it is first asked for and afterwards hands out the same object, so
 * that changes to it last. Secrets are masked on the way out and put back on saving, so a form
 * returned untouched keeps them.
 */
import { isSet, whole } from '../src/api/answers';
import type { ElectronicBilling, ElectronicBillingForm, StoredSetup } from '../src/api/electronicBilling';
import type { EconomicActivity, Value } from '../src/api/pos';
import type { Choice } from '../src/api/reference';
import type { Shop } from './records';
import type { FormFile, Routes } from './route';
import { contains, page } from './search';
import { activitiesOfEdition, CATALOGUE } from './seeds/ebilling';
import { IDENTIFICATION_TYPES } from './seeds/people';
import { cantonsOf, districtsOf, PROVINCES } from './seeds/places';

/**
 * The places are stored as whole entries, not ids, because the answer sends them beside the form's
 * data.
 */
interface Setup extends StoredSetup {
  province: Choice | null;
  canton: Choice | null;
  district: Choice | null;
  /** Name of the key file. */
  key: string;
}

/**
 * Keyed by the shop object itself: another shop starts with fresh setups, and these can be
 * collected together with their shop.
 */
const memory = new WeakMap<Shop, Map<number, Setup>>();

const emptySetup = (company_id: number): Setup => ({
  id: company_id,
  is_active: 0,
  emisor_name: '',
  emisor_identification_type: 0,
  emisor_identification: '',
  email: '',
  phone: '',
  fax: '',
  emisor_address: '',
  user_name: '',
  password: '',
  p12_password: '',
  economic_activities_selected: [],
  province: null,
  canton: null,
  district: null,
  key: '',
});

/**
 * The empty setup is spread first so that the fields below replace its own; `fax` stays empty.
 * Taking out all but digits turns "3-101-210345" into "3101210345".
 */
const fullSetup = ({ edition }: Shop, company: Shop['companies'][number]): Setup => ({
  ...emptySetup(company.id),
  is_active: 1,
  emisor_name: company.social_reazon ?? company.name,
  emisor_identification_type: 2,
  emisor_identification: company.ced_juridical.replace(/\D/g, ''),
  email: company.email ?? '',
  phone: company.main_phone ?? '',
  emisor_address: company.address ?? '',
  user_name: `cpj-${company.ced_juridical}@prod.comprobantes.cr`,
  password: 'Xy7(seed)',
  p12_password: '4821',
  economic_activities_selected: activitiesOfEdition(edition),
  province: PROVINCES[0],
  canton: cantonsOf(1)[0],
  district: districtsOf(101)[7],
  key: 'llave-criptografica.p12',
});

/** A company that was added later has none yet. */
export function setupOf(shop: Shop, company_id: unknown): Setup | undefined {
  const setups = memory.get(shop) ?? new Map<number, Setup>();
  memory.set(shop, setups);
  const id = whole(company_id);
  const company = shop.companies.find((candidate) => candidate.id === id);
  // Made once only: a later change of the company's setting doesn't rebuild the setup. An unknown
  // company stores nothing and gets undefined.
  if (company && !setups.has(id)) {
    const on = isSet(shop.settings.get(id)?.is_electronic_billing_enabled);
    setups.set(id, on ? fullSetup(shop, company) : emptySetup(id));
  }
  return setups.get(id);
}

/** What the company does, as it has told the tax authority. */
export const activitiesOf = (shop: Shop, company_id: unknown): EconomicActivity[] =>
  setupOf(shop, company_id)?.economic_activities_selected ?? [];

/** The company's own activity of that code. */
export const activityName = (shop: Shop, company_id: unknown, code: unknown): string | undefined =>
  activitiesOf(shop, company_id).find((activity) => activity.code === code)?.name;

/** Secrets leave the back end only as so many stars; what comes back as stars has not been changed. */
const masked = (secret: Value | null) => '*'.repeat(String(secret ?? '').length);
/**
 * Any text of stars alone keeps the stored secret, whatever its length. An empty text is taken as
 * sent and clears it; anything else replaces it.
 */
const unmasked = (sent: string, stored: Value | null) => (sent && /^\*+$/.test(sent) ? (stored ?? '') : sent);

function setupAnswer(shop: Shop, company_id: unknown): ElectronicBilling | { error: string } {
  const setup = setupOf(shop, company_id);
  if (!setup) return { error: 'not_found' };
  // Takes the places and the key's name out of `data`, as the answer has fields of its own for
  // them.
  const { province, canton, district, key, ...data } = setup;
  return {
    identification_type: IDENTIFICATION_TYPES,
    province,
    canton,
    district,
    file: key,
    data: { ...data, password: masked(data.password), p12_password: masked(data.p12_password) },
  };
}

/**
 * An id that isn't in the list gives null, which is stored as no choice.
 */
const byId = (list: Choice[], id: unknown): Choice | null => list.find((entry) => entry.id === whole(id)) ?? null;

function saveSetup(form: ElectronicBillingForm, shop: Shop): number {
  const setup = setupOf(shop, form.company_id);
  const setting = shop.settings.get(whole(form.company_id));
  // A setup's id is that of its company, so the form must name the same company twice. All checks
  // come before the first change: a refused form answers 0 and leaves everything as it was.
  if (!setup || !setting || whole(form.id) !== setup.id || !Array.isArray(form.economic_activities_selected)) return 0;
  // Changes the stored object in place and translates the form's names, such as `rfc` to
  // `emisor_identification`. A canton is sought only within the province sent, and a district
  // within the canton, so one from elsewhere becomes null.
  Object.assign(setup, {
    is_active: form.is_active,
    emisor_name: form.name,
    emisor_identification_type: form.rfc_id,
    emisor_identification: form.rfc,
    email: form.email,
    phone: form.phone,
    fax: form.fax,
    emisor_address: form.address,
    user_name: form.username,
    password: unmasked(form.password, setup.password),
    p12_password: unmasked(form.certified_password, setup.p12_password),
    economic_activities_selected: form.economic_activities_selected,
    province: byId(PROVINCES, form.province_id),
    canton: byId(cantonsOf(whole(form.province_id)), form.canton_id),
    district: byId(districtsOf(whole(form.canton_id)), form.district_id),
  });
  // The company's general settings hold the same switch and must follow, or the two would
  // disagree.
  setting.is_electronic_billing_enabled = form.is_active;
  return setup.id;
}

/**
 * `setting/testingToken` asks no outside service: a user name and a password of at least six
 * characters pass.
 */
export const billingSetup: Routes = {
  signedIn: {
    'setting/electronicBillingSetting': ({ company_id }, shop) => setupAnswer(shop, company_id),
    'setting/testingToken': ({ user_name, password }) => (user_name && String(password).length >= 6 ? 1 : 0),
    'setting/saveElectronicBilling': (body, shop) => saveSetup(body as unknown as ElectronicBillingForm, shop),
    'setting/addCryptedKey'({ company_id, cripted_key }, shop) {
      // Answers 1 when the key was taken and 2 when it was refused: for an unknown company, a file
      // that is missing or empty, or a name that doesn't end in ".p12" in either case of letters.
      const setup = setupOf(shop, company_id);
      const { name, content } = (cripted_key ?? {}) as FormFile;
      if (!setup || !content?.length || !/\.p12$/i.test(name)) return 2;
      // Only the name is kept; the content was just checked for being there.
      setup.key = name;
      return 1;
    },
    'setting/getEconomicActivities': ({ search, page: number, items }) =>
      page(
        CATALOGUE.filter(({ code, name }) => contains(search, code, name)),
        number,
        whole(items),
      ),
    'setting/getEconomicActivityCompany': ({ company_id }, shop) => activitiesOf(shop, company_id),
  },
};
