/*
 * Sends the open cart to the register as an order with addOrder. The form holds the way of paying,
 * the due date and a note; the customer is kept in the cart alone and read from there when the
 * request is built. send() checks the form, sends, and after an answer clears the sale, closes and
 * reports. A cart loaded from an order updates that order, and others go through SavedOnce, so a
 * retry after a lost answer looks for the order first.
 */
import { makeAutoObservable, runInAction } from 'mobx';
import { whole } from '../../api/answers';
import { addOrder, type OrderRow } from '../../api/order';
import type { Customer } from '../../api/pos';
import { getDate, getEndDate } from '../../core/dates';
import { Form } from '../../core/Form';
import { toast } from '../../platform/dialogs';
import type { Sale } from '../../sale/Sale';
import { KINDS } from './kinds';
import { SavedOnce } from './SavedOnce';
import { savedCart, typedCustomer } from './saving';

interface Values {
  is_credit: 0 | 1;
  due_date: string;
  observation: string;
}

const DUE_DATE =
  'Debe seleccionar le fecha de vencimiento de la orden\nLa fecha de vencimiento no puede ser menor a la fecha actual';

/** "Enviar a caja": the cart becomes an order that somebody else bills. */
export class SendToCash {
  /**
   * The due date is checked for cash orders as well, since is_credit is not looked at; today is
   * still accepted.
   */
  readonly form = new Form<Values>({ is_credit: 0, due_date: getEndDate(), observation: '' }, ({ due_date }) => ({
    due_date: !due_date || due_date < getDate() ? DUE_DATE : false,
  }));
  showsCustomers = false;
  private readonly once: SavedOnce<OrderRow>;

  constructor(
    readonly sale: Sale,
    readonly close: () => void,
    /** The register has it. */
    private readonly sent: () => void = () => undefined,
  ) {
    this.once = new SavedOnce(
      () => KINDS.orders.list(sale.company.id, ''),
      ({ seller_name }) => seller_name,
    );
    makeAutoObservable<this, 'once' | 'sent'>(
      this,
      { form: false, sale: false, close: false, once: false, sent: false },
      { autoBind: true },
    );
  }

  /**
   * Typing over a picked customer replaces him with one made from the name alone.
   */
  nameCustomer(name: string): void {
    this.sale.cart.selectCustomer(typedCustomer(name));
  }

  showCustomers(): void {
    this.showsCustomers = true;
  }

  hideCustomers(): void {
    this.showsCustomers = false;
  }

  selectCustomer(customer: Customer): void {
    this.sale.cart.selectCustomer(customer);
    this.showsCustomers = false;
  }

  /** The cart and what was typed here stay until the register has them. */
  async send(): Promise<void> {
    if (!this.form.passes()) return;
    const id = await this.form.save({
      title: 'Creando orden',
      send: () => this.sendOnce(),
      refused: () => toast.danger('¡Error al crear la factura!', 'Intente nuevamente'),
    });
    if (id === undefined) return;
    toast.success('¡La venta se ha enviado a caja correctamente!');
    // Wrapped again because MobX ends the action at the await; the cleared cart and the closed
    // dialog then show in one step.
    runInAction(() => {
      this.sale.clear();
      this.close();
      this.sent();
    });
  }

  /** An order that is there already is only brought up to date. */
  private sendOnce(): Promise<unknown> {
    const { order } = this;
    if (order.order_id) return addOrder(order);
    // An order without a customer has a null name. As '' it still matches, because SavedOnce reads
    // a null name in the list as '' too.
    return this.once.save(this.sale, order.client_name ?? '', () => addOrder(order));
  }

  /**
   * Only a cart with sale_from 2 keeps its number; one from a proforma gets order_id 0 and becomes
   * a new order. is_credit 0 goes out as payment_type 1, and 1 as 2.
   */
  private get order(): Parameters<typeof addOrder>[0] {
    const { cart, discount } = this.sale;
    const { is_credit, due_date, observation } = this.form.values;
    const { lines, totals, shared } = savedCart(this.sale);
    return {
      ...shared,
      order_id: cart.origin?.sale_from === 2 ? whole(cart.origin.id) : 0,
      client_name: cart.customer?.name ?? null,
      client_email: cart.customer?.email ?? null,
      subtotal: totals.subtotal,
      discount: totals.discount,
      is_general_discount: discount.applies ? 1 : 0,
      total: totals.total,
      total_tax: totals.taxes,
      seller_observation: observation,
      payment_type: is_credit ? 2 : 1,
      end_date: due_date,
      third_person_name: '',
      product_list: JSON.stringify(lines),
    };
  }
}
