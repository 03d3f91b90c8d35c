import { makeAutoObservable, runInAction } from 'mobx';
import { whole } from '../../api/answers';
import type { Customer } from '../../api/pos';
import { change } from '../../core/change';
import { getDate } from '../../core/dates';
import { Form } from '../../core/Form';
import { OfflineLookupTables } from '../../core/lookupTables';
import { PagedList } from '../../core/PagedList';
import { anywhere } from '../../core/search';
import { currentUser, getPermission } from '../../core/session';
import { validateEmail } from '../../core/text';
import type { Statements } from '../../platform/database';
import { toast } from '../../platform/dialogs';
import { identity, samePerson } from '../store/newClients';
import { insert, store } from '../store/store';
import type { Row } from '../store/tables';

export type Client = Row<'client'>;

const PAGE = 50;

/** One that was made on this device has another id as soon as the back end knows him. */
export type LocalCustomer = Customer & { is_new?: number | null };

/** A stored client as every sale names its customer. */
export const customerOf = (client: Client): LocalCustomer => ({
  id: client.id,
  name: client.name,
  identification: client.identification,
  identification_type: client.identification_type,
  email: client.email,
  phone: client.whatsapp_number,
  is_exempt: client.is_exempt ?? 0,
  is_new: client.is_new,
});

export const clientOf = (id: number | null): Promise<Client | undefined> =>
  store.first<Client>('SELECT * FROM client WHERE id = ?', [id]);

/** The same customer after the clients may have been replaced; who is gone leaves the name. */
export async function currentCustomer(customer: LocalCustomer, company_id: number): Promise<Customer> {
  const here = await clientOf(whole(customer.id));
  const isKnown = here && !here.is_new && !customer.is_new;
  if (here && (isKnown || identity(here) === identity(customer))) return customerOf(here);
  const known = await samePerson(store, company_id, customer);
  return known ? customerOf(known) : { id: 0, name: customer.name };
}

interface Values {
  name: string;
  /** Position in the list of types. */
  type: number | null;
  identification: string;
  phone: string;
  email: string;
}

const EMPTY: Values = { name: '', type: null, identification: '', phone: '', email: '' };

async function insertClient(to: Statements, values: Values, company_id: number): Promise<number> {
  const user = currentUser()?.id ?? null;
  const made = { created_by: user, created_at: getDate(), updated_at: null };
  const client_id = await insert(to, 'client', {
    ...made,
    name: values.name.trim(),
    identification: values.identification.trim(),
    identification_type: OfflineLookupTables.identification_type[values.type ?? 0].id,
    email: values.email.trim(),
    whatsapp_number: values.phone.trim(),
    agent_id: user,
    is_active: 1,
    type_id: 1,
    is_new: 1,
    address: null,
    photo_url: null,
    credit_limit: null,
    is_exempt: null,
    birth_day: null,
    birth_month: null,
    birth_year: null,
    tradename: null,
    fax: null,
    country_id: null,
    province_id: null,
    canton_id: null,
    district_id: null,
    gender: null,
  });
  await insert(to, 'client_company', { ...made, client_id, company_id });
  return client_id;
}

/** Chooses one of the company's clients on this device, or makes a new one here. */
export class Clients {
  readonly list: PagedList<Client>;
  readonly form = new Form<Values>({ ...EMPTY }, (values) => ({
    name: !values.name.trim() && 'Debe de escribir un nombre',
    type: values.type === null && 'Debe de seleccionar una opción',
    identification: !values.identification.trim() && 'Debe de escribir la identificación del cliente',
    email: !validateEmail(values.email) && 'Debe de escribir un correo electrónico válido',
  }));
  /** The list, or the form for a new one. */
  tab = 0;

  constructor(
    private readonly company_id: number,
    private readonly select: (customer: Customer) => void,
  ) {
    this.list = new PagedList({ items: PAGE, rest: 0, load: (search, page) => this.load(search, page) });
    makeAutoObservable<this, 'company_id' | 'select'>(
      this,
      { list: false, form: false, company_id: false, select: false },
      { autoBind: true },
    );
  }

  private load(search: string, page: number): Promise<Client[]> {
    const found = search ? 'AND (c.name GLOB ? OR c.identification GLOB ? OR c.email GLOB ?)' : '';
    return store.all<Client>(
      `SELECT DISTINCT c.* FROM client c JOIN client_company cc ON cc.client_id = c.id
       WHERE cc.company_id = ? ${found} ORDER BY c.name, c.id LIMIT ? OFFSET ?`,
      [this.company_id, ...(search ? Array(3).fill(anywhere(search)) : []), PAGE, PAGE * page],
    );
  }

  get adds(): boolean {
    return getPermission('addcustomer');
  }

  selectTab(index: number): void {
    this.tab = index;
  }

  choose(client: Client): void {
    this.select(customerOf(client));
  }

  async add(): Promise<void> {
    const { form } = this;
    if (form.locked || !form.passes()) return;
    form.locked = true;
    const client = await change({
      wait: 'Guardando cliente',
      send: async () => {
        const id = await store.transaction((to) => insertClient(to, form.values, this.company_id));
        return clientOf(id);
      },
    });
    runInAction(() => {
      form.locked = false;
    });
    if (!client) return;
    toast.success('¡Cliente agregado con éxito!');
    this.choose(client);
  }
}
