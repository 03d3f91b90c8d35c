/*
 * Asks for a last day and a remark, stores the open cart with them as a proforma and then offers
 * to print it. The form holds what is typed, while lines, customer and amounts are read from the
 * shared sale at the moment of storing. Once the proforma has its id, the sale is cleared, the
 * owner told through saved() and the print question asked, in that order; without an id the cart
 * stays as it was.
 */
import { makeAutoObservable } from 'mobx';
import { isSet, whole } from '../../api/answers';
import { getDate, getEndDate } from '../../core/dates';
import { Form } from '../../core/Form';
import { currentUser } from '../../core/session';
import { choose, toast } from '../../platform/dialogs';
import type { Sale } from '../../sale/Sale';
import { storeProform } from '../store/documents';
import type { Fields } from '../store/tables';
import { PROFORM, printDocument } from '../ticket/print';

const LATE =
  'Debe seleccionar le fecha de vencimiento de la proforma\nLa fecha de vencimiento no puede ser menor a la fecha actual';

/** Keeps the cart on the device as a quotation. */
export class NewProform {
  /** The last day is 30 days ahead. */
  readonly form = new Form({ due_date: getEndDate(), observation: '' }, ({ due_date }) => ({
    due_date: due_date < getDate() && LATE,
  }));

  constructor(
    private readonly sale: Sale,
    readonly close: () => void,
    private readonly saved: () => void,
  ) {
    // autoBind lets the view take save out of the object and call it alone.
    makeAutoObservable<this, 'sale' | 'saved'>(
      this,
      { form: false, sale: false, close: false, saved: false },
      { autoBind: true },
    );
  }

  async save(): Promise<void> {
    if (this.form.locked || !this.form.passes()) return;
    const id = await this.form.save({
      title: 'Guardando proforma',
      send: () => storeProform(this.proform, this.sale.cart.lines),
      failed: () => toast.danger('¡Error al crear la proforma!', 'Intente nuevamente', 2000),
    });
    // The dialog closes after a failed save too; the undefined id then ends the method before the
    // cart is cleared.
    this.close();
    if (id === undefined) return;
    this.sale.clear();
    this.saved();
    await offerPrint(id);
  }

  /** Its amounts are those that the customer was shown; the lines stay in base currency. */
  private get proform(): Fields<'proform'> {
    // A customer with id 0 is stored with a null client_id but keeps his name. Without a chosen
    // currency currency_id is null, whereas the base currency falls back to 0.
    const { company, cart, money, discount, charged } = this.sale;
    const { customer } = cart;
    const user = currentUser();
    return {
      company_id: company.id,
      is_general_discount: discount.applies ? 1 : 0,
      discount_percent: discount.percent ?? 0,
      subtotal: charged.subtotal,
      discount: charged.discount,
      total_tax: charged.taxes,
      total: charged.total,
      observation: this.form.values.observation,
      creation_date: getDate(),
      due_date: this.form.values.due_date,
      currency_id: money.chosen?.id ?? null,
      currency_exchange: money.rate,
      currency_symbol: money.symbol,
      curency_base_id: money.currencies.findLast(({ is_selected }) => isSet(is_selected))?.id ?? 0,
      is_active: 1,
      is_paid: 0,
      user_id: user?.id ?? null,
      user_name: user?.name ?? null,
      client_id: whole(customer?.id) || null,
      client_name: customer?.name ?? null,
      client_email: customer?.email ?? null,
      client_ced: customer?.identification ?? null,
      client_phone: customer?.phone ?? null,
    };
  }
}

async function offerPrint(id: number): Promise<void> {
  const choices = [{ label: 'Finalizar', kind: 'cancel' as const }, { label: 'Imprimir' }];
  // 1 is the index of Imprimir; after each print the question returns, and another answer ends it.
  while ((await choose('¡Proforma realizada con éxito!', '¿Desea imprimir la proforma?', choices)) === 1) {
    await printDocument('proform', id, PROFORM);
  }
}
