/*
 * Describes the kinds of stored documents that the sale screen can list, load into the cart and
 * remove, all in one shape so that the same code can work with any of them. A kind's list fetches
 * rows, worth reads an amount from a row, and read turns a row into a SaleDocument, mostly with a
 * second request for the lines. removal.send deletes by id and hands back the state with the rows
 * to show next. Nothing is kept here between calls, so a row has to carry whatever worth and read
 * take from it.
 */
import { asList, asRecord, decimal, isDone, isSet, whole } from '../../api/answers';
import { SaleOrigin } from '../../api/codes';
import { type DeviceRepairRow, deleteDeviceRepairOrderPos, getDeviceRepairOrderPos } from '../../api/deviceRepair';
import { type ConsultationRow, getMedicalConsultationPos } from '../../api/medical';
import {
  type DocumentCurrency,
  deleteOrder,
  getOrder,
  getOrders,
  type OrderRow,
  type RegisterOrder,
} from '../../api/order';
import { type PosUpdateData, type SaleLine, updatePos } from '../../api/pos';
import { deleteProform, getProform, getProforms, type Proform, type ProformRow } from '../../api/proform';
import { deleteRepairOrder, getRepairOrder, getRepairOrders, type RepairOrderRow } from '../../api/repairOrder';
import { deleteReservation, getReservation } from '../../api/reservation';
import type { DocumentLine } from '../../api/table';
import { getDate } from '../../core/dates';
import type { Origin } from '../../sale/Cart';
import { withRecord } from '../../sale/customerRecord';
import { customerOfOrder, lineOfDocument, type SaleDocument } from '../../sale/documentLines';
import { exchanged } from '../../sale/lines';
import { REPAIRS } from '../tabs';

/**
 * The texts of a removal and its request. send passes the state on as it was answered, so a
 * promise that resolves does not yet mean that the document is gone.
 */
interface Removal<Row> {
  question: string;
  action: 'Anular' | 'Eliminar';
  wait: string;
  done: string;
  refused: string;
  /** Anybody may, when it names no right. */
  needs?: string;
  /**
   * The rows replace the list on the screen, so they must fit the search given; null stands for
   * having no such list.
   */
  send: (id: number, company_id: number, search: string) => Promise<{ state?: unknown; rows: Row[] | null }>;
}

/** What tells one kind of document of the sale screen from another. */
export interface DocumentKind<Row extends { id: number }> {
  /** A `SaleOrigin`. */
  sale_from: number;
  empty: string;
  list: (company_id: number, search: string) => Promise<Row[]>;
  /** What a row says that its document comes to: another figure later tells that somebody has changed it. */
  worth: (row: Row) => number;
  /** What a row puts into the cart. */
  read: (row: Row, symbol: string) => Promise<SaleDocument>;
  /** A document that could not be read leaves the cart as it was, not empty. */
  keepsCart?: boolean;
  removal: Removal<Row>;
}

/** Such documents come without what was chosen of their add-ons. */
const bare = (line: DocumentLine, count: number, symbol: string): SaleLine => ({
  ...lineOfDocument({ ...line, selected_modifiers: [] }, count, symbol),
  modifiers: line.modifiers ?? [],
});

/**
 * A rate that is missing, zero or not a number becomes 1, which leaves amounts as they are:
 * "512.5" gives 512.5, while "0" or an empty text gives 1.
 */
const currencyOf = ({ currency_id, currency, currency_exchange }: DocumentCurrency): Origin['currency'] => ({
  id: whole(currency_id),
  symbol: currency,
  exchange_rate: Number(currency_exchange) || 1,
});

/** The lines are in the document's currency, but the price lists are the catalogue's own. */
const withLists = (lines: SaleLine[], { exchange_rate } = { exchange_rate: 1 }): SaleLine[] =>
  lines.map((line) => ({ ...line, price_list: exchanged(line, 1, exchange_rate).price_list }));

/**
 * An order needs both sources: the row supplies the id and the currency, the fetched order its
 * products, customer, discount and price list.
 */
const orders: DocumentKind<OrderRow> = {
  sale_from: SaleOrigin.ORDER,
  empty: 'No hay órdenes para mostrar',
  list: async (company_id, search) => asList(await getOrders(company_id, search)),
  worth: ({ total }) => decimal(total),
  // The percentage counts only if the order is marked as having a general discount: 10 with the
  // mark unset loads as 0.
  async read(row, symbol) {
    const order = asRecord<RegisterOrder>(await getOrder(row.id), 'products');
    // One currency serves twice, as the origin's and as the rate for withLists. Both must come
    // from the same row, or the price lists would be on another rate than the document.
    const currency = currencyOf(row);
    return {
      origin: { sale_from: SaleOrigin.ORDER, id: row.id, currency },
      lines: withLists(
        order.products.map((line, position) => bare(line, position, symbol)),
        currency,
      ),
      customer: customerOfOrder(order),
      discount_percent: isSet(order.is_general_discount) ? order.discount_percent : 0,
      price_list_id: order.price_list_id ?? 0,
    };
  },
  removal: {
    question: '¿Está seguro de anular la orden?',
    action: 'Anular',
    wait: 'Anulando orden',
    done: '¡Orden eliminada correctamente!',
    refused: '¡Error al eliminar la orden!',
    // The search goes along with the deletion, so the list in the answer can be handed on without
    // filtering it here.
    async send(id, company_id, search) {
      const { state, orders: rows } = asRecord<Awaited<ReturnType<typeof deleteOrder>>>(
        await deleteOrder(id, company_id, search),
      );
      return { state, rows };
    },
  },
};

/**
 * Unlike orders, the lines skip bare and so keep their chosen add-ons.
 */
const proforms: DocumentKind<ProformRow> = {
  sale_from: SaleOrigin.PROFORMA,
  empty: 'No hay proformas para mostrar',
  // The rows sit one level down, under proforms, so the answer is unpacked twice.
  list: async (company_id, search) =>
    asList(asRecord<{ proforms: unknown }>(await getProforms(company_id, search, getDate())).proforms),
  worth: ({ total }) => decimal(total),
  async read(row, symbol) {
    const proform = asRecord<Proform>(await getProform(row.id), 'products');
    const currency = currencyOf(row);
    const { due_date, is_consignment, discount_percent, apply_service_tax, price_list_id } = proform;
    // The due date and the consignment mark travel with the origin, as they belong to the document
    // and not to its lines; PROFORMA.send takes both again when a proforma is saved.
    return {
      origin: { sale_from: SaleOrigin.PROFORMA, id: row.id, currency, due_date, consignment: isSet(is_consignment) },
      lines: withLists(
        proform.products.map((line, position) => lineOfDocument(line, position, symbol)),
        currency,
      ),
      customer: customerOfOrder(proform),
      discount_percent,
      apply_service_tax,
      price_list_id: price_list_id ?? 0,
    };
  },
  removal: {
    question: '¿Está seguro de eliminar la proforma?',
    action: 'Eliminar',
    wait: 'Eliminando proforma',
    done: '¡Proforma eliminada correctamente!',
    refused: '¡Error al eliminar la proforma!',
    needs: 'deleteproform',
    async send(id, company_id, search) {
      const { state, proforms: rows } = asRecord<Awaited<ReturnType<typeof deleteProform>>>(
        await deleteProform(id, company_id, search, getDate()),
      );
      return { state, rows };
    },
  },
};

const repairOrders: DocumentKind<RepairOrderRow> = {
  sale_from: SaleOrigin.REPAIR_ORDER,
  empty: 'No hay órdenes para mostrar',
  list: async (company_id, search) => asList(await getRepairOrders(company_id, search, getDate())),
  // Each part falls back to 0 by itself, so that an unreadable one does not spoil the sum: a
  // service of 15000 with no usable product total is worth 15000.
  worth: ({ total_service, total_product }) => (decimal(total_service) || 0) + (decimal(total_product) || 0),
  // The second request brings lines only, so customer and discount are taken from the row. No
  // currency is set, hence no withLists either.
  async read(row, symbol) {
    const lines = asList<DocumentLine>(await getRepairOrder(row.id));
    return {
      origin: { sale_from: SaleOrigin.REPAIR_ORDER, id: row.id },
      lines: lines.map((line, position) => lineOfDocument(line, position, symbol)),
      customer: customerOfOrder(row),
      discount_percent: row.discount_percent,
    };
  },
  removal: {
    question: '¿Esta seguro de eliminar la orden?',
    action: 'Eliminar',
    wait: 'Eliminando orden',
    done: '¡Orden eliminada correctamente!',
    refused: '¡Error al eliminar la orden!',
    async send(id, company_id, search) {
      const { state, repair_orders: rows } = asRecord<Awaited<ReturnType<typeof deleteRepairOrder>>>(
        await deleteRepairOrder(id, company_id, search, getDate()),
      );
      return { state, rows };
    },
  },
};

/**
 * The row's id is that of a reservation: reading and deleting both go through the reservation
 * requests.
 */
const consultations: DocumentKind<ConsultationRow> = {
  sale_from: SaleOrigin.CONSULTATION,
  empty: 'No hay consultas para mostrar',
  list: async (company_id, search) => asList(await getMedicalConsultationPos(company_id, search)),
  worth: ({ total }) => decimal(total),
  // The lines are the reservation's services. print_quantity is written after the spread, so the
  // service's own value wins over whatever bare gives.
  async read({ id }, symbol) {
    const reservation = asRecord<Awaited<ReturnType<typeof getReservation>>>(await getReservation(id), 'services');
    return {
      origin: { sale_from: SaleOrigin.CONSULTATION, id },
      lines: reservation.services.map((line, position) => ({
        ...bare(line, position, symbol),
        print_quantity: line.print_quantity,
      })),
      customer: customerOfOrder(reservation),
    };
  },
  keepsCart: true,
  removal: {
    question: '¿Está seguro de eliminar esta consulta?',
    action: 'Eliminar',
    wait: 'Eliminando consulta',
    done: '¡Consulta eliminada correctamente!',
    refused: '¡Error al eliminar la consulta!',
    needs: 'deletereservation',
    // With a search typed in, even a successful deletion gives null rows; with an empty search it
    // gives the items.
    async send(id, company_id, search) {
      const { state, items } = asRecord<Awaited<ReturnType<typeof deleteReservation>>>(
        await deleteReservation(id, 1, getDate(), company_id),
      );
      // The list of a refusal is not theirs to show, nor is the whole one while something is searched for.
      return { state, rows: isDone(state) && !search ? (items as ConsultationRow[]) : null };
    },
  },
};

/** Their own request knows no search, but the refresh of their tab does. */
async function findRepairs(company_id: number, search: string): Promise<unknown> {
  // The tab's refresh answers with more than this list, so only the repairs are picked out, and a
  // missing list counts as no matches.
  const answer = await updatePos(REPAIRS, search, company_id, 0);
  return asRecord<PosUpdateData>(answer, 'badges').device_repair_orders ?? [];
}

/**
 * The row already holds products and customer, so read makes no request and is async only to fit
 * the interface.
 */
const deviceRepairs: DocumentKind<DeviceRepairRow> = {
  sale_from: SaleOrigin.DEVICE_REPAIR,
  empty: 'No hay órdenes para mostrar',
  // An empty search takes the plain request; any other text goes through the tab's refresh.
  list: async (company_id, search) =>
    asList(await (search ? findRepairs(company_id, search) : getDeviceRepairOrderPos(company_id))),
  // Worked out from the products: 2 at 1500 and 1 at 500 make 3500, and a row without products is
  // worth 0. Changes that leave the sum the same do not show.
  worth: ({ products }) =>
    (products ?? []).reduce((sum, { quantity, price }) => sum + decimal(quantity) * decimal(price), 0),
  // A repair without customer data still yields a customer, with id 0 and an empty name.
  async read(row, symbol) {
    return {
      origin: { sale_from: SaleOrigin.DEVICE_REPAIR, id: row.id },
      lines: (row.products ?? []).map((line, position) => ({
        ...bare(line, position, symbol),
        // The order's price has the catalogue's discount taken off already.
        discount_percent: 0,
      })),
      customer: withRecord({
        id: row.customer_id ?? 0,
        name: row.customer_name ?? '',
        identification_type: row.customer_identification_type,
        identification: row.customer_identification,
        phone: row.customer_phone,
        email: row.customer_email,
        is_exempt: row.client_is_exempt,
      }),
    };
  },
  removal: {
    question: '¿Está seguro de anular la orden?',
    action: 'Anular',
    wait: 'Anulando orden',
    done: '¡Orden eliminada correctamente!',
    refused: '¡Error al eliminar la orden!',
    needs: 'deletedevicerepair',
    async send(id, company_id, search) {
      const { state, device_repair_orders: rows } = asRecord<Awaited<ReturnType<typeof deleteDeviceRepairOrderPos>>>(
        await deleteDeviceRepairOrderPos(id, company_id),
      );
      // The deletion is not told of the search, so its list would show rows that do not match;
      // null is given instead while searching.
      return { state, rows: search ? null : rows };
    },
  },
};

/** By the name of their list. The restaurant's tables and take-away orders have a road of their own. */
export const KINDS = {
  orders,
  proforms,
  repair_orders: repairOrders,
  consultations,
  device_repair_orders: deviceRepairs,
} as const;
