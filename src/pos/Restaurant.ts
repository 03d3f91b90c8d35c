import { makeAutoObservable } from 'mobx';
import { isSet, whole } from '../api/answers';
import type { KitchenPrinter, SaleLine } from '../api/pos';
import { AppConfig, Edition } from '../core/config';
import { reportFailure } from '../core/failure';
import { getPermission } from '../core/session';
import { ask, choose, toast, waiting } from '../platform/dialogs';
import { type CommandTable, createCommand } from '../printing/KitchenCommands';
import type { Sale } from '../sale/Sale';
import { newOrder, TableOrder } from './TableOrder';

/** What a restaurant does with a cart besides billing it: it belongs to a table, or becomes an order to take away. */
export class Restaurant {
  readonly order: TableOrder;
  kitchenPrinters: KitchenPrinter[] = [];

  constructor(private readonly sale: Sale) {
    this.order = new TableOrder(sale, this.command);
    makeAutoObservable<this, 'sale'>(this, { order: false, sale: false }, { autoBind: true });
  }

  private get printsCommands(): boolean {
    return isSet(this.sale.setting?.print_command) && this.kitchenPrinters.length > 0;
  }

  /** Sends the kitchen what it has not received; the lines are read now, whatever happens to the cart next. */
  private command = (order: number, table: CommandTable, lines: readonly SaleLine[]): void => {
    if (this.printsCommands) void createCommand(order, table, lines, this.kitchenPrinters);
  };

  /** The cart lets go of its table. The order stays open at the back end. */
  async closeTable(): Promise<void> {
    const { cart } = this.sale;
    const { table } = this.order;
    if (!table) return;
    if (AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT && this.printsCommands && cart.hasUnprinted) {
      const answer = await choose(
        '¡Tiene items nuevos en la orden!',
        '¿Desea imprimir la comanda antes de cerrar la mesa?',
        [{ label: 'Cerrar Mesa', kind: 'cancel' }, { label: 'Imprimir' }],
      );
      if (answer === 1) this.command(table.order_id, table, cart.lines);
    } else if (!(await ask('¿Esta seguro de cerrar la mesa?', '', 'Cerrar'))) return;
    this.sale.clear();
  }

  /** Makes an order to take away of the cart. Hands over its id when it is to be billed at once, by who may charge. */
  async createTakeAway(): Promise<number | undefined> {
    const { cart } = this.sale;
    if (cart.lines.length === 0) {
      toast.warning('¡Advertencia!', '¡No hay ítems agregados para facturar!');
      return;
    }
    try {
      const order = whole(await waiting('Creando orden', () => newOrder(this.sale, { id: 0, order_id: 0 })));
      if (!(order > 0)) {
        toast.danger('¡Error al crear la orden!', 'Intente nuevamente');
        return;
      }
      this.command(order, { rest_table_name: 'Para llevar' }, cart.lines);
      this.sale.clear();
      const done = '¡Orden realizada con éxito!';
      if (!getPermission('possalepayment')) toast.success(done);
      else if (await ask(done, '¿Desea facturar la orden?', 'Facturar')) return order;
    } catch (error) {
      reportFailure(error);
    }
  }
}
