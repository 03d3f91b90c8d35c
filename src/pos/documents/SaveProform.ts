/*
 * Turns the open cart into a proforma and sends it with addProform. The form holds what is typed,
 * while the customer also lives in the cart and is written there whenever name or e-mail change.
 * save() checks the form, sends, and after an answer clears the sale, closes and reports. A new
 * proforma goes through SavedOnce, which looks for an earlier copy after a lost answer; a loaded
 * one is sent directly under its own id. The cart must be loaded before this is constructed,
 * because the id and the starting values are read from it just then.
 */
import { makeAutoObservable, runInAction } from 'mobx';
import { whole } from '../../api/answers';
import type { Customer } from '../../api/pos';
import { addProform, type NewProform, type ProformRow } from '../../api/proform';
import { getDate, getEndDate } from '../../core/dates';
import { Form } from '../../core/Form';
import { validateEmail } from '../../core/text';
import { toast } from '../../platform/dialogs';
import type { Sale } from '../../sale/Sale';
import { KINDS } from './kinds';
import { SavedOnce } from './SavedOnce';
import { savedCart, typedCustomer } from './saving';

interface Values {
  due_date: string;
  name: string;
  email: string;
  send_by_email: boolean;
  consignment: boolean;
  observation: string;
}

/**
 * The sale_from value of a cart that was loaded from a proforma; a cart of another origin is saved
 * as a new one.
 */
export const PROFORM = 4;

/**
 * Gives a message per field, or false where nothing is wrong. Dates are compared as text, so
 * due_date and getDate() must share a format whose text order is the order of days; today itself
 * passes.
 */
function check({ due_date, name, email, send_by_email }: Values) {
  // An empty address is refused only when the proforma is to be e-mailed, but one that was written
  // must be valid either way.
  const written = email.trim() !== '';
  return {
    due_date: !due_date
      ? 'Debe seleccionar le fecha de vencimiento de la proforma'
      : due_date < getDate() && 'La fecha de vencimiento no puede ser menor a la fecha actual',
    name: !name.trim() && 'Debe digitar el nombre del cliente',
    email: (written ? !validateEmail(email) : send_by_email) && 'Debe digitar un correo electrónico válido',
  };
}

/** "Crear proforma": the cart becomes a quote, or the quote that it was loaded from is brought up to date. */
export class SaveProform {
  readonly form: Form<Values>;
  showsCustomers = false;
  /** The loaded proforma; 0 for a new one. */
  readonly id: number;
  /**
   * Lives as long as the dialog, so a second press of save still knows that the answer to the
   * first was lost.
   */
  private readonly once: SavedOnce<ProformRow>;

  constructor(
    readonly sale: Sale,
    readonly close: () => void,
    /** It is saved, and a consignment has taken its goods off the shelf. */
    private readonly saved: () => void,
  ) {
    const { origin, customer } = sale.cart;
    // A cart from a table has sale_from 3, for example: loaded is null, the id becomes 0 and the
    // due date starts at getEndDate().
    const loaded = origin?.sale_from === PROFORM ? origin : null;
    this.id = whole(loaded?.id ?? 0);
    this.form = new Form<Values>(
      {
        due_date: loaded?.due_date || getEndDate(),
        name: customer?.name ?? '',
        email: customer?.email ?? '',
        send_by_email: false,
        consignment: loaded?.consignment ?? false,
        observation: '',
      },
      check,
    );
    this.once = new SavedOnce(
      () => KINDS.proforms.list(sale.company.id, ''),
      ({ cashier_name }) => cashier_name,
    );
    // autoBind lets the dialog pass methods such as setName and save on as bare functions without
    // losing `this`.
    makeAutoObservable<this, 'saved' | 'once'>(
      this,
      { form: false, sale: false, close: false, saved: false, id: false, once: false },
      { autoBind: true },
    );
  }

  /** Whoever is typed is somebody new; the address that was typed stays. */
  setName(name: string): void {
    this.form.set('name', name);
    this.sale.cart.selectCustomer(typedCustomer(name));
  }

  setEmail(email: string): void {
    const { cart } = this.sale;
    this.form.set('email', email);
    // A copy with the new address replaces the customer, so one who was picked keeps his other
    // fields; without a customer, one is made from the name typed so far.
    cart.selectCustomer(cart.customer ? { ...cart.customer, email } : typedCustomer(this.form.values.name, email));
  }

  showCustomers(): void {
    this.showsCustomers = true;
  }

  hideCustomers(): void {
    this.showsCustomers = false;
  }

  selectCustomer(customer: Customer): void {
    this.sale.cart.selectCustomer(customer);
    this.form.set('name', customer.name);
    // Emptied when the customer has no address, or the one typed for somebody else would go out
    // with his proforma.
    this.form.set('email', customer.email ?? '');
    this.showsCustomers = false;
  }

  /** The cart and what was typed here stay until it is saved. */
  async save(): Promise<void> {
    if (!this.form.passes()) return;
    const id = await this.form.save({
      title: 'Guardando proforma',
      send: () => this.saveOnce(),
      refused: () => toast.danger('¡Error al guardar la proforma!', 'Intente nuevamente'),
    });
    if (id === undefined) return;
    toast.success('¡Proforma guardada correctamente!');
    // After an await MobX no longer counts this as part of the action, so the changes are wrapped
    // again and observers see them together.
    runInAction(() => {
      this.sale.clear();
      this.close();
      this.saved();
    });
  }

  /** A proforma that is there already is only brought up to date. */
  private saveOnce(): Promise<unknown> {
    // Read once, so the name that SavedOnce looks for and the request that is sent come from the
    // same moment.
    const { proform } = this;
    if (proform.id) return addProform(proform);
    return this.once.save(this.sale, proform.client_name, () => addProform(proform));
  }

  private get proform(): NewProform {
    const { discount, serviceCharge, setting } = this.sale;
    const { due_date, name, email, send_by_email, consignment, observation } = this.form.values;
    const { lines, totals, shared } = savedCart(this.sale);
    return {
      ...shared,
      id: this.id,
      client_name: name,
      client_email: email.trim(),
      subtotal: totals.subtotal,
      discount: totals.discount,
      apply_service_tax: serviceCharge ? 1 : 0,
      percent_service_tax: setting?.percent_service_tax ?? 0,
      service_tax: totals.service_tax,
      total_tax: totals.taxes,
      apply_general_discount: discount.applies ? 1 : 0,
      total: totals.total,
      apply_email: send_by_email ? 1 : 0,
      due_date,
      observation,
      products: lines,
      consignment: consignment ? 1 : 0,
    };
  }
}
