import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asRecord, isNone, whole } from '../api/answers';
import type { SaleLine } from '../api/pos';
import {
  addTableOrder,
  addTableOrderItem,
  deleteTableOrderItem,
  getTableOrder,
  type OrderItem,
  type OrderTotals,
  type RestaurantOrder,
  type RestaurantTable,
  updateTableOrder,
  updateTableOrderItem,
} from '../api/table';
import { getDate, getTime } from '../core/dates';
import { reportFailure } from '../core/failure';
import { ask, toast, waiting } from '../platform/dialogs';
import type { CartMirror } from '../sale/Cart';
import { loadOrder } from '../sale/documentLines';
import type { Sale } from '../sale/Sale';

/** The tables' own records as far as an order needs them. */
type OpenTable = Pick<RestaurantTable, 'id' | 'name' | 'rest_table_name' | 'order_id'>;

const RESTAURANT_ORDER = 3;
const now = () => `${getDate()} ${getTime()}`;

/** Everything that a new order takes from the cart. */
export const newOrder = (sale: Sale, table: Pick<OpenTable, 'id' | 'order_id'>) => {
  const { cart, discount, setting, serviceCharge, totals, company } = sale;
  return addTableOrder({
    rest_order_id: table.order_id,
    company_id: company.id,
    table_id: table.id,
    client_id: cart.customer?.id ?? null,
    client_name: cart.customer?.name ?? null,
    observation: '',
    subtotal: totals.subtotal,
    discount_percent: discount.percent ?? 0,
    is_general_discount: discount.applies ? 1 : 0,
    total: totals.total,
    total_tax: totals.taxes,
    total_discount: totals.discount,
    apply_service_tax: serviceCharge ? 1 : 0,
    percent_service_tax: setting?.percent_service_tax ?? 0,
    total_service_tax: totals.service_tax,
    total_dolar: 0,
    date: now(),
    product_list: JSON.stringify(cart.lines),
  });
};

/** The open table: its order at the back end is kept the same as the cart, change by change. */
export class TableOrder implements CartMirror {
  table: OpenTable | null = null;
  /** One change after the other, so that the order ends as the cart did. */
  private last: Promise<void> = Promise.resolve();
  /** The question for an order, while it is open. */
  private offer: Promise<void> | undefined;

  constructor(
    private readonly sale: Sale,
    /** Prints what the kitchen has not received; called when an order was made of the cart. */
    private readonly print: (order: number, table: OpenTable, lines: readonly SaleLine[]) => void,
  ) {
    makeAutoObservable<this, 'sale' | 'print' | 'last' | 'offer'>(
      this,
      { table: observableRef, sale: false, print: false, last: false, offer: false },
      { autoBind: true },
    );
    sale.cart.mirror = this;
    sale.termsChanged = () => sale.cart.lines.length > 0 && this.update();
    sale.cleared = this.close;
  }

  get name(): string | undefined {
    return this.table ? this.table.rest_table_name?.trim() || this.table.name : undefined;
  }

  /** The order that the cart holds; 0 while it is on its way: what the cart comes to is not the order's then. */
  private get order(): number {
    return this.table && !this.sale.cart.loading ? whole(this.table.order_id) : 0;
  }

  /** Puts the table's order into the cart. A table without an order begins with an empty one. */
  async open(table: OpenTable): Promise<void> {
    const { sale } = this;
    sale.clear();
    this.table = table;
    sale.cart.loading = true;
    try {
      await this.settled();
      const order = asRecord<RestaurantOrder>(await getTableOrder(table.id, sale.company.id));
      if (this.table !== table) return;
      if (isNone(order)) toast.warning('¡Advertencia!', '¡Esta mesa no posee pedidos!');
      else loadOrder(sale, order, { sale_from: RESTAURANT_ORDER, id: table.order_id });
      runInAction(() => {
        sale.cart.loading = false;
      });
    } catch (error) {
      reportFailure(error);
      // An empty cart must not pass for the table's order.
      if (this.table === table) sale.clear();
    }
  }

  /** The cart lets go of the table; the order stays open. */
  close(): void {
    this.table = null;
  }

  rename(name: string): void {
    if (this.table && !this.sale.cart.loading) this.table = { ...this.table, rest_table_name: name };
  }

  added(line: SaleLine): void {
    if (this.order > 0) this.send(line, 'agregar', addTableOrderItem);
    else if (this.table) {
      this.offer ??= this.offerOrder(this.table).finally(() => {
        this.offer = undefined;
      });
    }
  }

  changed(line: SaleLine): void {
    if (this.order > 0) this.send(line, 'actualizar', updateTableOrderItem);
  }

  removed(line: SaleLine): void {
    if (this.order === 0) return;
    const body = { ...this.totals(), product: JSON.stringify(line) };
    this.queue(async () => void (await deleteTableOrderItem(body)));
  }

  /** The discount, the service charge or the name changed. */
  update(): void {
    if (this.order === 0) return;
    const body = this.totals();
    this.queue(async () => {
      if (whole(await updateTableOrder(body)) === 1) toast.success('¡Mesa actualizada!');
    });
  }

  private send(line: SaleLine, verb: 'agregar' | 'actualizar', request: (item: OrderItem) => Promise<unknown>): void {
    const body = { ...this.totals(), date: now(), product: JSON.stringify(line) };
    this.queue(async () => {
      if (whole(await request(body)) > 0) {
        toast.success(`¡${line.name} ${verb === 'agregar' ? 'agregado' : 'actualizado'}!`);
        return;
      }
      toast.danger(`¡Error al ${verb} ${line.name}!`, 'Intente nuevamente');
      // The waiter opens the table again to see what the back end holds. By now he may have opened another.
      if (this.order === body.rest_order_id) this.sale.clear();
    });
  }

  private queue(work: () => Promise<void>): void {
    this.last = this.last.then(work).catch(reportFailure);
  }

  /** Resolves when every change so far has reached the back end. */
  settled(): Promise<void> {
    return this.last;
  }

  private totals(): OrderTotals {
    const { cart, discount, setting, serviceCharge, totals } = this.sale;
    return {
      rest_order_id: this.order,
      client_id: cart.customer?.id ?? null,
      client_name: cart.customer?.name ?? null,
      rest_table_name: this.table?.rest_table_name ?? '',
      subtotal: totals.subtotal,
      discount_percent: discount.percent ?? 0,
      total_discount: totals.discount,
      is_general_discount: (discount.percent ?? 0) > 0 ? 1 : 0,
      total_tax: totals.taxes,
      total: totals.total,
      apply_service_tax: serviceCharge ? 1 : 0,
      percent_service_tax: setting?.percent_service_tax ?? 0,
      total_service_tax: totals.service_tax,
      total_dolar: 0,
    };
  }

  private async offerOrder(table: OpenTable): Promise<void> {
    if (!(await ask('¡Esta mesa no posee orden!', '¿Desea crear una orden?', 'Crear orden'))) return;
    if (this.table !== table) return;
    try {
      const order = whole(await waiting('Creando orden', () => newOrder(this.sale, table)));
      if (!(order > 0)) {
        toast.danger('¡Error al asignar los productos!', 'Intente nuevamente');
        return;
      }
      const opened = { ...table, order_id: order };
      runInAction(() => {
        this.table = opened;
        this.sale.cart.origin = { sale_from: RESTAURANT_ORDER, id: order };
      });
      toast.success('¡Productos asignados correctamente!');
      this.print(order, opened, this.sale.cart.lines);
    } catch (error) {
      reportFailure(error);
    }
  }
}
