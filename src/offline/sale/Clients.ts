import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { isSet, whole } from '../../api/answers';
import type { Customer } from '../../api/pos';
import { askAndChange, change } from '../../core/change';
import { getDate } from '../../core/dates';
import { Form } from '../../core/Form';
import { OfflineLookupTables } from '../../core/lookupTables';
import { PagedList } from '../../core/PagedList';
import { positionOf } from '../../core/positions';
import { anywhere } from '../../core/search';
import { currentUser, getPermission } from '../../core/session';
import { validateEmail } from '../../core/text';
import type { Statements } from '../../platform/database';
import { toast } from '../../platform/dialogs';
import type { Cart } from '../../sale/Cart';
import { clientsAreSent, identity, owes, removeClient, samePerson } from '../store/newClients';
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

/** What the form says of a client. */
const fieldsOf = ({ name, type, identification, phone, email }: Values) => ({
  name: name.trim(),
  identification: identification.trim(),
  identification_type: OfflineLookupTables.identification_type[type ?? 0].id,
  email: email.trim(),
  whatsapp_number: phone.trim(),
});

const valuesOf = (client: Client): Values => ({
  name: client.name,
  type: positionOf(OfflineLookupTables.identification_type, client.identification_type),
  identification: client.identification ?? '',
  phone: client.whatsapp_number ?? '',
  email: client.email ?? '',
});

async function insertClient(to: Statements, values: Values, company_id: number): Promise<number> {
  const user = currentUser()?.id ?? null;
  const made = { created_by: user, created_at: getDate(), updated_at: null };
  const client_id = await insert(to, 'client', {
    ...made,
    ...fieldsOf(values),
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

/** The same client with what was corrected. */
async function updateClient(id: number, values: Values): Promise<number> {
  const fields = Object.entries(fieldsOf(values));
  const places = fields.map(([column]) => `${column} = ?`).join(', ');
  await store.run(`UPDATE client SET ${places} WHERE id = ?`, [...fields.map(([, value]) => value), id]);
  return id;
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
  /** The one who is being corrected. */
  edited: Client | null = null;

  constructor(
    private readonly company_id: number,
    private readonly select: (customer: Customer) => void,
    /** Where a change of the list may concern the customer. Without it nothing of the list is changed here. */
    private readonly cart?: Pick<Cart, 'customer' | 'selectCustomer'>,
  ) {
    this.list = new PagedList({ items: PAGE, rest: 0, load: (search, page) => this.load(search, page) });
    makeAutoObservable<this, 'company_id' | 'select' | 'cart'>(
      this,
      { list: false, form: false, edited: observableRef, company_id: false, select: false, cart: false },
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

  /** Whoever leaves a correction begins with an empty form. */
  selectTab(index: number): void {
    if (this.edited) this.form.fill({ ...EMPTY });
    this.edited = null;
    this.tab = index;
  }

  choose(client: Client): void {
    this.select(customerOf(client));
  }

  /** One whom only this device has. The back end may have refused him for what was typed. */
  mayChange({ is_new }: Client): boolean {
    return this.cart !== undefined && this.adds && isSet(is_new);
  }

  edit(client: Client): void {
    if (isOnItsWay()) return;
    this.form.fill(valuesOf(client));
    this.edited = client;
    this.tab = 1;
  }

  async remove(client: Client): Promise<void> {
    if (isOnItsWay()) return;
    if (await owes(store, client.id)) {
      toast.warning('¡El cliente tiene facturas a crédito sin sincronizar!', 'Corrija sus datos o anule las facturas');
      return;
    }
    const removed = await askAndChange(
      { title: '¿Está seguro de eliminar el cliente?', message: 'Sus facturas y proformas conservan el nombre' },
      { wait: 'Eliminando cliente', send: () => removeClient(client.id).then(() => true) },
    );
    if (!removed) return;
    if (this.cart?.customer?.id === client.id) this.cart.selectCustomer(null);
    await this.list.start();
  }

  async add(): Promise<void> {
    const { form, edited } = this;
    if (form.locked || !form.passes()) return;
    form.locked = true;
    const client = await change({
      wait: 'Guardando cliente',
      send: async () =>
        clientOf(
          await (edited
            ? updateClient(edited.id, form.values)
            : store.transaction((to) => insertClient(to, form.values, this.company_id))),
        ),
    });
    runInAction(() => {
      form.locked = false;
    });
    if (!client) return;
    toast.success(edited ? '¡Cliente guardado correctamente!' : '¡Cliente agregado con éxito!');
    // Another customer may be in the cart while somebody corrects this one.
    if (!edited || this.cart?.customer?.id === client.id) this.choose(client);
    else {
      this.selectTab(0);
      await this.list.start();
    }
  }
}

/** Whoever was just sent may be there already as he was: corrected now, he would be there twice. */
function isOnItsWay(): boolean {
  if (clientsAreSent()) toast.warning('¡Los clientes nuevos están por confirmar!', 'Sincronice primero los clientes');
  return clientsAreSent();
}
