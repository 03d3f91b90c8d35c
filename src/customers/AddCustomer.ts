/*
 * Holds the form with which a customer is made or corrected, from the lists it needs to the
 * request that stores it. `loadLists` fetches the lists and the customer's places and fills the
 * form; choices are kept as positions in those lists, which `body` turns back into ids. A stored
 * customer is read again through `read`, so that the form can join changes made elsewhere to its
 * own. `saveCustomer` needs the lists and does nothing before they have come.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { asList, asRecord, isSet, whole } from '../api/answers';
import { addCustomer, type Client, type CustomerInformation, getCustomerInformation } from '../api/customer';
import type { Value } from '../api/pos';
import type { Choice, IdentificationType } from '../api/reference';
import { Attempt } from '../core/Attempt';
import { AppConfig, COSTA_RICA } from '../core/config';
import { getYear } from '../core/dates';
import { Form } from '../core/Form';
import { Load } from '../core/Load';
import { isAlike } from '../core/merged';
import { Photo } from '../core/Photo';
import { positionOf } from '../core/positions';
import { router } from '../core/router';
import { storedCompanies } from '../core/session';
import { validateEmail } from '../core/text';
import { toast } from '../platform/dialogs';
import { currentCustomer, findCustomers } from './findCustomers';
import type { Level } from './LocationPicker';
import { Person, person } from './person';
import { TaxpayerLookup } from './TaxpayerLookup';

interface Lists {
  identification_type: IdentificationType[];
  civil_status: Choice[];
  /** Where the customer lived when the form was opened. */
  places: ReturnType<typeof placesOf>;
}

export interface CustomerCompany {
  id: number;
  name: string;
  is_selected: 0 | 1;
}

/** None of these means anything beside somebody else's others. */
const TOGETHER = [
  ['identification', 'identification_type_index'],
  ['day_index', 'month_index', 'year_index'],
  ['country', 'province', 'canton', 'district'],
];

const HOME: Choice = { id: COSTA_RICA, name: 'Costa Rica' };

/**
 * Each form starts from a shallow copy, so `companies` is the same array for all of them until it
 * is replaced. It must never be changed in place.
 */
const initial = {
  identification: '',
  /** Positions in their lists, null when nothing is chosen. */
  identification_type_index: null as number | null,
  day_index: null as number | null,
  month_index: null as number | null,
  year_index: null as number | null,
  civil_status_index: null as number | null,
  name: '',
  email: '',
  phone: '',
  address: '',
  gender: 1 as Value | null | undefined,
  is_person: 1 as Value | null | undefined,
  is_exempt: 0 as unknown,
  is_partner: 0 as unknown,
  country: HOME,
  province: null as Choice | null,
  canton: null as Choice | null,
  district: null as Choice | null,
  companies: [] as CustomerCompany[],
};

export type CustomerValues = typeof initial;

const filled = (text: string | null | undefined) => !!text?.trim();

function wrong(values: CustomerValues) {
  return {
    identification: !filled(values.identification),
    identification_type_index: values.identification_type_index === null,
    name: !filled(values.name) && `¡Debe escribir el nombre del ${person()}!`,
    email: !validateEmail(values.email) && '¡Debe escribir un correo electrónico válido!',
    companies: !values.companies.some(({ is_selected }) => is_selected) && '¡Debe de seleccionar al menos una empresa!',
  };
}

/** Also of the very old, and of those for whom somebody has written 1900. */
const YEARS = getYear(150);

/** The places where the customer lives come with the lists. */
function question(customer: Client | null): string {
  if (!customer) return JSON.stringify({ country_id: COSTA_RICA, customer_id: 0 });
  if (whole(customer.country_id) !== COSTA_RICA) return JSON.stringify({ country_id: customer.country_id });
  const { province_id, canton_id, district_id } = customer;
  // `whole` makes numbers of the ids, and those that come out as 0 are dropped: province 1 with
  // canton null and district '' leaves `province_id` alone.
  const places = Object.entries({ province_id, canton_id, district_id })
    .map(([key, id]) => [key, whole(id)] as const)
    .filter(([, id]) => id);
  // `read` compares two of these texts to see whether somebody has moved the customer, so equal
  // places have to give equal text: the keys keep their order and the ids are numbers.
  return JSON.stringify({
    country_id: COSTA_RICA,
    ...Object.fromEntries(places),
    customer_id: whole(customer.id),
  });
}

const information = async (customer: Client | null) =>
  asRecord<CustomerInformation>(await getCustomerInformation(question(customer)));

/**
 * Missing texts become empty ones for the fields. The last four stay as received, so whoever
 * touches nothing sends them back as they were.
 */
const textsOf = (customer: Client) => ({
  identification: customer.identification ?? '',
  name: customer.name ?? '',
  email: customer.email ?? '',
  phone: customer.phone ?? '',
  address: customer.address ?? '',
  gender: customer.gender,
  is_person: customer.type_id,
  is_partner: customer.is_partner,
  is_exempt: customer.is_exempt,
});

/**
 * From ids to positions; `idAt` in `body` goes the other way over the same lists. Another list or
 * order in one of the two would store a wrong choice.
 */
const choicesOf = (customer: Client, lists: Lists) => ({
  identification_type_index: positionOf(lists.identification_type, customer.identification_type_id),
  civil_status_index: positionOf(lists.civil_status, customer.civil_status_id),
  day_index: positionOf(AppConfig.days, customer.birth_day),
  month_index: positionOf(AppConfig.months, customer.birth_month),
  year_index: positionOf(YEARS, customer.birth_year),
});

const storedIn = (customer: Client, lists: Lists) => ({
  companies: companiesOf(customer),
  ...textsOf(customer),
  ...choicesOf(customer, lists),
});

const placesOf = ({ country, province, canton, district }: CustomerInformation) => ({
  country: country ?? HOME,
  province: province ?? null,
  canton: canton ?? null,
  district: district ?? null,
});

/** The same by their ids, as far as the list tells them. */
const placeIdsOf = ({ country_id, province_id, canton_id, district_id }: Client) => {
  // An id of null or 0 counts as no place: country '47' with no canton gives { id: 47 } and null.
  const [country, province, canton, district] = [country_id, province_id, canton_id, district_id].map((id) =>
    whole(id) ? { id: whole(id) } : null,
  );
  return { country, province, canton, district };
};

/** With a single company there is nothing to choose, whatever the record says. */
function companiesOf(customer: Client | null): CustomerCompany[] {
  const companies = storedCompanies();
  const belongs = (id: number) =>
    companies.length === 1 || !!customer?.company_list?.some((own) => whole(own) === whole(id));
  return companies.map(({ id, name }) => ({ id, name, is_selected: belongs(id) ? 1 : 0 }));
}

/** Makes a customer, or corrects one. */
export class AddCustomer {
  readonly form: Form<CustomerValues>;
  readonly photo: Photo;
  readonly lists: Load<Lists>;
  readonly years = YEARS;
  readonly lookup = new TaxpayerLookup();
  /**
   * Lives as long as the form, so a repeated save goes through the same attempt and can find the
   * customer that an earlier one made.
   */
  private readonly record = new Attempt();
  /** Which part of the address is being chosen. */
  picking: Level | null = null;

  constructor(readonly customer: Client | null) {
    this.form = new Form(
      { ...initial },
      wrong,
      customer ? { read: (sent) => this.read(customer, sent), together: TOGETHER } : undefined,
    );
    this.photo = new Photo(customer?.photo_url);
    this.lists = new Load(() => this.loadLists());
    // Comes after the fields are set, since MobX only sees those that exist by then. `autoBind`
    // lets the screen hand over `selectPlace` or `selectCompany` without their object.
    makeAutoObservable<this, 'record'>(
      this,
      {
        record: false,
        form: false,
        photo: false,
        lists: false,
        years: false,
        customer: false,
        picking: observableRef,
        lookup: false,
      },
      { autoBind: true },
    );
  }

  /** Only in Costa Rica the tax authority can be asked by a button, and only for somebody new. */
  get country_search(): boolean {
    return !this.customer && storedCompanies().some(({ country_id }) => whole(country_id) === COSTA_RICA);
  }

  private async loadLists(): Promise<Lists> {
    const { customer } = this;
    const answer = await information(customer);
    const lists = {
      identification_type: asList<IdentificationType>(answer.identification_type),
      civil_status: asList<Choice>(answer.civil_status),
      places: placesOf(answer),
    };
    // Somebody new gets only the companies, as spreading null adds nothing. The form is filled
    // before the lists are returned, so whoever can save finds the stored values in it.
    this.form.load({
      companies: companiesOf(customer),
      ...(customer && { ...storedIn(customer, lists), ...lists.places }),
    });
    return lists;
  }

  /** The customer as the list has it now. Only a place that somebody has changed is asked for. */
  private async read(opened: Client, sent: Partial<CustomerValues>): Promise<Partial<CustomerValues> | undefined> {
    const customer = await currentCustomer(opened, undefined, sent);
    if (!customer) return undefined;
    this.photo.follow(customer.photo_url);
    const lists = this.lists.value as Lists;
    // A customer opened in province 1 and moved to 2 since gives another question, and the new
    // places are fetched. Otherwise those from opening serve again, without a request.
    const moved = question(customer) !== question(opened);
    return { ...storedIn(customer, lists), ...(moved ? placesOf(await information(customer)) : lists.places) };
  }

  pick(level: Level | null): void {
    // Let go before `picking` changes, as it names the level still held. A level that is held
    // keeps its address while the form is renewed.
    if (this.picking) this.form.release(this.picking);
    if (level) this.form.touch(level);
    this.picking = level;
  }

  /** A place takes everything below it away, because it lay in another one. */
  selectPlace(level: Level, place: Choice): void {
    const below = {
      country: ['province', 'canton', 'district'],
      province: ['canton', 'district'],
      canton: ['district'],
    };
    this.form.set(level, place);
    // Choosing a canton empties the district, choosing a country all three. The cast only
    // satisfies the type: each of these levels may be null.
    for (const lower of level === 'district' ? [] : below[level]) this.form.set(lower as 'province', null);
  }

  selectCompany(position: number): void {
    // `position` counts in this array and is no company id. The array is replaced, not changed in
    // place.
    this.form.set(
      'companies',
      this.form.values.companies.map((company, index) =>
        index === position ? { ...company, is_selected: company.is_selected ? 0 : 1 } : company,
      ),
    );
  }

  /** Takes name and type from the tax authority. */
  async getCustomerHacienda(): Promise<void> {
    const { form } = this;
    if (!form.values.identification.trim()) {
      form.marks.identification = true;
      toast.warning('¡Debe de digitar el número de identificación!', '', 2000);
      return;
    }
    const types = this.lists.value?.identification_type ?? [];
    // A type is kept here as its position, so the position found is stored as it is. Only `false`
    // means that nobody was found; other results pass in silence.
    const found = await this.lookup.fill(form, types, 'identification_type_index', (position) => position);
    if (found === false) toast.warning('¡Información del cliente no encontrada!', '', 2000);
  }

  async saveCustomer(): Promise<void> {
    const { form } = this;
    // Without the lists `body` couldn't turn positions into ids. A locked form takes no second
    // save, so two quick taps send one.
    if (!this.lists.value || form.locked) return;
    if (!form.passes()) {
      if (form.marks.companies) toast.warning('¡Debe de seleccionar las empresas a las que pertenece!', '', 2000);
      return;
    }
    const saved = await form.save({
      title: `Guardando ${person()}`,
      send: () => {
        // A copy of what is sent now: `isSent` may run later and must compare with this, whatever
        // the form holds by then.
        const { values, lists } = { values: { ...form.values }, lists: this.lists.value as Lists };
        // `wrong` lets no form through without a ticked company, so one is found. The first of
        // them is the one whose customers are searched.
        const company = values.companies.find(({ is_selected }) => is_selected) as CustomerCompany;
        // The whole form is compared and not just name and number, so a colleague's customer with
        // another phone isn't taken for this one.
        const isSent = (client: Client) => isAlike(values, { ...storedIn(client, lists), ...placeIdsOf(client) });
        return this.record.save(
          this.customer?.id ?? 0,
          findCustomers(values.identification, company.id, isSent),
          (id) => addCustomer(JSON.stringify(this.body(id))),
        );
      },
      // An answer that isn't a positive number counts as refused, even if the request itself went
      // through.
      saved: (answer) => whole(answer) > 0,
      refused: () => toast.danger(`¡Error al guardar el ${person()}!`, 'Intente nuevamente', 2000),
    });
    if (saved === undefined) return;
    toast.success(`¡${Person()} guardado correctamente!`, '', 2000);
    router.back({ refresh: 1 });
  }

  private body(customer_id: number): object {
    const { values } = this.form;
    const { identification_type, civil_status } = this.lists.value as Lists;
    // Position 0 is a real choice, hence the comparison with null: index 1 gives the id of the
    // second entry, null stays null.
    const idAt = (list: readonly { id: number }[], index: number | null) => (index === null ? null : list[index].id);
    return {
      // Without a new picture the key is left out.
      photo_url: this.photo.quoted,
      old_photo: this.photo.old_photo,
      customer_id,
      name: values.name,
      identification_id: idAt(identification_type, values.identification_type_index),
      identification: values.identification,
      birth_day: idAt(AppConfig.days, values.day_index),
      birth_month: idAt(AppConfig.months, values.month_index),
      birth_year: idAt(YEARS, values.year_index),
      email: values.email,
      phone: values.phone,
      gender: values.gender,
      is_person: values.is_person,
      is_partner: values.is_partner,
      civil_status: idAt(civil_status, values.civil_status_index),
      is_exempt: values.is_exempt,
      country_id: values.country.id,
      province_id: values.province?.id ?? null,
      canton_id: values.canton?.id ?? null,
      district_id: values.district?.id ?? null,
      address: values.address,
      companies: values.companies,
    };
  }

  /** "Exento" and "Partner" as check boxes: a tap turns what was received into 0 or 1. */
  toggle(flag: 'is_exempt' | 'is_partner'): void {
    this.form.set(flag, isSet(this.form.values[flag]) ? 0 : 1);
  }
}
