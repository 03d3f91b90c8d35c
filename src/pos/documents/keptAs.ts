import { addOrder } from '../../api/order';
import { addProform } from '../../api/proform';
import { getDate } from '../../core/dates';
import type { Marks } from '../../core/Form';
import { validateEmail } from '../../core/text';
import type { Sale } from '../../sale/Sale';
import { totalsOf } from '../../sale/totals';

export interface KeptValues {
  name: string;
  /** YYYY-MM-DD. */
  due_date: string;
  observation: string;
  /** Only of an order. */
  is_credit: 0 | 1;
  /** Only of a proforma. */
  email: string;
  send_by_email: boolean;
  consignment: boolean;
}

/** What tells an order for the register from a proforma: both are the cart, kept to be billed later. */
export interface KeptAs {
  /** The list that it is in from then on. */
  list: 'orders' | 'proforms';
  name: 'orden' | 'proforma';
  title: (isNew: boolean) => string;
  wait: string;
  saved: string;
  refused: string;
  check: (values: KeptValues) => Marks<KeptValues>;
  /** 0 makes a new one of the cart; any other number is one that is there already. */
  send: (id: number, sale: Sale, values: KeptValues) => Promise<unknown>;
}

/**
 * What a cart is when it is kept: its lines and amounts in base currency, and the currency that they are meant in at its
 * present rate. That of a loaded document is the document's own, whatever is shown.
 */
function keptCart({ cart, money, terms, priceList, company }: Sale) {
  const currency = cart.currency ?? money.chosen;
  const lines = cart.baseLines();
  const { subtotal, discount, taxes, service_tax, total } = totalsOf(lines, terms);
  return {
    lines,
    service_tax,
    shared: {
      client_id: cart.customer?.id ?? null,
      company_id: company.id,
      subtotal,
      discount,
      discount_percent: terms.general_discount ?? 0,
      total,
      total_tax: taxes,
      currency_id: currency?.id ?? 0,
      currency_exchange: currency?.exchange_rate ?? 1,
      price_list_id: priceList?.id ?? 0,
      cash_number: null,
    },
  };
}

const NO_DAY = 'Debe seleccionar le fecha de vencimiento de la';
const PAST = 'La fecha de vencimiento no puede ser menor a la fecha actual';

/** "Enviar a caja": somebody else bills it. */
export const ORDER: KeptAs = {
  list: 'orders',
  name: 'orden',
  title: () => 'Crear Orden',
  wait: 'Creando orden',
  saved: '¡La venta se ha enviado a caja correctamente!',
  refused: '¡Error al crear la factura!',
  check: ({ due_date }) => ({ due_date: (!due_date || due_date < getDate()) && `${NO_DAY} orden\n${PAST}` }),
  send(order_id, sale, { is_credit, due_date, observation }) {
    const { cart, discount } = sale;
    const { lines, shared } = keptCart(sale);
    return addOrder({
      ...shared,
      order_id,
      client_name: cart.customer?.name ?? null,
      client_email: cart.customer?.email ?? null,
      is_general_discount: discount.applies ? 1 : 0,
      seller_observation: observation,
      payment_type: is_credit ? 2 : 1,
      end_date: due_date,
      third_person_name: '',
      product_list: JSON.stringify(lines),
    });
  },
};

/** "Crear proforma": a quote, which can be e-mailed at once. */
export const PROFORMA: KeptAs = {
  list: 'proforms',
  name: 'proforma',
  title: (isNew) => (isNew ? 'Crear Proforma' : 'Actualizar Proforma'),
  wait: 'Guardando proforma',
  saved: '¡Proforma guardada correctamente!',
  refused: '¡Error al guardar la proforma!',
  check: ({ due_date, name, email, send_by_email }) => ({
    due_date: due_date ? due_date < getDate() && PAST : `${NO_DAY} proforma`,
    name: !name.trim() && 'Debe digitar el nombre del cliente',
    email: (email.trim() ? !validateEmail(email) : send_by_email) && 'Debe digitar un correo electrónico válido',
  }),
  send(id, sale, { name, email, send_by_email, due_date, observation, consignment }) {
    const { discount, serviceCharge, setting } = sale;
    const { lines, service_tax, shared } = keptCart(sale);
    return addProform({
      ...shared,
      id,
      client_name: name,
      client_email: email.trim(),
      apply_service_tax: serviceCharge ? 1 : 0,
      percent_service_tax: setting?.percent_service_tax ?? 0,
      service_tax,
      apply_general_discount: discount.applies ? 1 : 0,
      apply_email: send_by_email ? 1 : 0,
      due_date,
      observation,
      products: lines,
      consignment: consignment ? 1 : 0,
    });
  },
};
