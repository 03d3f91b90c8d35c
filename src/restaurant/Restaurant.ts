import { makeAutoObservable, observableRef } from 'mobx';
import { asList, asRecord, isSet, whole } from '../api/answers';
import type { KitchenPrinter } from '../api/pos';
import { deleteTableOrder, type RestaurantTable, type TakeAwayOrder } from '../api/table';
import { askAndChange } from '../core/change';
import { reportFailure } from '../core/failure';
import { getPermission } from '../core/session';
import { textOf } from '../core/shown';
import { ask, toast } from '../platform/dialogs';
import { giveUp, mayLoseLines, tellClosed } from '../sale/documentLines';
import type { Sale } from '../sale/Sale';
import { tableName } from '../sale/tableName';
import { type OpenTable, sentFor, tellWhere } from './orders/newOrder';
import { isListed } from './orders/readOrder';
import { TableOrder } from './orders/TableOrder';
import { OpenOrders } from './tables/OpenOrders';

/** The ways of the sale screen that a table needs. */
interface Ways {
  /** The products, with the cart and its table as they are. */
  toProducts: () => void;
  toTables: () => void;
  /** What lies beside the cart: a phone shows one of the two. */
  fromCart: () => void;
  /** Until what was tapped or scanned for a table is in the cart, however slow its other lines. Nothing when it is. */
  catchUp: () => Promise<void> | undefined;
}

const NOTHING_TO_ASSIGN = ['¡Advertencia!', '¡No hay ítems agregados para asignar a mesa!'] as const;

const TO_GO: OpenTable = { id: 0, name: '', rest_table_name: '', order_id: 0 };

const asTable = ({ order_id }: TakeAwayOrder): OpenTable => ({
  id: 0,
  name: String(order_id),
  rest_table_name: '',
  order_id: whole(order_id),
});

/** What a restaurant does with a cart besides billing it: it belongs to a table, or becomes an order to take away. */
export class Restaurant {
  readonly order: TableOrder;
  readonly lists: OpenOrders;
  /** The table that the cart is offered to. */
  private target: RestaurantTable | null = null;
  /** The table whose order gets a passing name. */
  renamed: RestaurantTable | null = null;
  typedName = '';
  nameError = false;

  constructor(
    private readonly sale: Sale,
    private readonly ways: Ways,
  ) {
    this.order = new TableOrder(sale);
    this.lists = new OpenOrders(sale);
    makeAutoObservable<this, 'sale' | 'ways' | 'target'>(
      this,
      {
        order: false,
        lists: false,
        renamed: observableRef,
        target: observableRef,
        sale: false,
        ways: false,
      },
      { autoBind: true },
    );
  }

  /** The sale screen opens. */
  start(printers: KitchenPrinter[]): void {
    this.order.changes.start();
    this.order.commands.start(printers);
  }

  /** It closes. */
  leave(): void {
    this.order.changes.leave();
    this.order.commands.leave();
  }

  /** What was tapped or chosen for a table that is left before its lines came still gets there. */
  private catchUp(): Promise<void> | undefined {
    const { order, ways } = this;
    if (!order.table) return undefined;
    const late = [ways.catchUp(), order.catchUp()];
    return late.some(Boolean) ? Promise.all(late).then(() => order.offer) : undefined;
  }

  /** Whatever ends the cart's hold on its order asks this first: the kitchen would never hear of what is new. */
  async beforeEnding(before: string, goOn: string): Promise<void> {
    const late = this.catchUp();
    if (late) await late;
    this.order.keepTerms();
    await this.order.commands.offer(before, goOn);
  }

  /** The cart lets go of its table. The order stays open at the back end. */
  async closeTable(): Promise<void> {
    const late = this.catchUp();
    if (late) await late;
    if (!this.order.table) return;
    const offer = this.order.commands.offer('cerrar la mesa', 'Cerrar Mesa');
    if (offer) await offer;
    else if (!(await ask('¿Esta seguro de cerrar la mesa?', this.lostWithTable, 'Cerrar'))) return;
    this.order.keepTerms();
    this.sale.clear();
    this.ways.fromCart();
  }

  /** What was added to a table without an order is nowhere else. */
  private get lostWithTable(): string {
    return this.order.lacksOrder ? 'Los ítems agregados se borran al cerrarla' : '';
  }

  /** The lines of the cart belong to no order yet: the table that is tapped next gets them. */
  get assigning(): boolean {
    const { cart } = this.sale;
    return !cart.loading && cart.lines.length > 0 && !(whole(this.order.table?.order_id) > 0);
  }

  /** "Asignar mesa". */
  chooseTable(): void {
    if (this.sale.cart.lines.length === 0) toast.warning(...NOTHING_TO_ASSIGN);
    else this.ways.toTables();
  }

  /** "Asignar productos": what is added to the cart now belongs to the open table. */
  addToTable(): void {
    if (this.sale.cart.lines.length === 0) toast.warning(...NOTHING_TO_ASSIGN);
    else this.ways.toProducts();
  }

  /** A tap on a table. What was scanned just before for no table is offered to this one. */
  async selectTable(table: RestaurantTable): Promise<void> {
    await this.select(table, () => this.assign(table));
  }

  /** A tap on an order to take away: it gets nothing of what was scanned for none, which would be gone. */
  async selectTakeAway(row: TakeAwayOrder): Promise<void> {
    const order = asTable(row);
    await this.select(order, async () => {
      if (await mayLoseLines('abrir la orden')) await this.turnTo(order);
    });
  }

  /** Opens what was tapped. `settle` decides first on lines that belong to no order yet. */
  private async select(table: OpenTable, settle: () => Promise<void>): Promise<void> {
    const { order } = this;
    const late = order.table ? this.catchUp() : this.ways.catchUp();
    if (late) await late;
    // The dishes in the cart are for this table if theirs was voided.
    if (order.inDoubt) await order.ready();
    if (order.inDoubt) return;
    await (this.assigning ? settle() : this.turnTo(table));
  }

  private async turnTo(table: OpenTable): Promise<boolean> {
    await this.beforeEnding('cambiar de mesa', 'Cancelar');
    return this.order.open(table);
  }

  private async assign(table: RestaurantTable): Promise<void> {
    const { order, sale } = this;
    this.target = table;
    const lost = [order.withoutList, this.lostAt(table)].filter(Boolean).join('. ');
    const agreed = await ask('¿Está seguro de agregar los productos a esta mesa?', lost, 'Agregar');
    if (agreed && this.assigning && (await order.create(table))) {
      sale.clear();
      void this.lists.tables.start();
    }
    this.endAssigning();
  }

  /** What was chosen for the waiting dishes: an order that is there already has its own, and none keeps an exoneration. */
  private lostAt({ client_name, order_id }: RestaurantTable): string {
    const { cart, discount, exoneration, serviceCharge, startsWithServiceCharge } = this.sale;
    const own = [
      cart.customer?.name && cart.customer.name !== client_name && `el cliente ${textOf(cart.customer.name)}`,
      discount.applies && 'el descuento',
      serviceCharge !== startsWithServiceCharge && 'el impuesto de servicio',
    ];
    const lost = [...(whole(order_id) > 0 ? own : []), exoneration.applies && 'la exoneración'].filter(Boolean);
    return lost.length > 0 ? `No queda en la orden de la mesa: ${lost.join(', ')}` : '';
  }

  private endAssigning(): void {
    this.target = null;
  }

  /** The order of this table is in the cart, or the table is about to get the cart. */
  isHandled({ id }: RestaurantTable): boolean {
    return (this.target ?? this.order.table)?.id === id;
  }

  /**
   * Makes an order to take away of the cart. When it is to be billed at once, by who may charge, it hands over what the
   * order doesn't hold: the cart is the next customer's.
   */
  async createTakeAway() {
    const { cart, exoneration } = this.sale;
    if (cart.lines.length === 0) {
      toast.warning('¡Advertencia!', '¡No hay ítems agregados para facturar!');
      return;
    }
    const { order } = this;
    const { table } = order;
    if (whole(table?.order_id) > 0) {
      // They would be cooked and charged twice.
      const name = table?.id ? `de ${order.name}` : `No. ${table?.order_id}`;
      toast.warning('¡Advertencia!', `¡Estos productos ya son de la orden ${name}!`);
      return;
    }
    const { withoutList } = order;
    const mayCharge = getPermission('possalepayment');
    if (withoutList) {
      const note = `${withoutList}${mayCharge ? ', si no se facturan de una vez' : ''}`;
      if (!(await ask('¿Desea crear la orden para llevar?', note, 'Crear orden'))) return;
    }
    try {
      const made = await order.place(TO_GO);
      if (!made) {
        toast.danger('¡Error al crear la orden!', 'Intente nuevamente');
        return;
      }
      order.commands.print(made.order_id, made.id ? made : { rest_table_name: 'Para llevar' });
      // What was corrected since an earlier try is on its way.
      if (order.isBusy && !(await order.ready())) return;
      const bill = { order_id: made.order_id, terms: this.sale.terms, exoneration: exoneration.document };
      this.sale.clear();
      if (made.id) {
        tellWhere(made);
        return;
      }
      const done = '¡Orden realizada con éxito!';
      if (!mayCharge) toast.success(done);
      else if (await ask(done, '¿Desea facturar la orden?', 'Facturar')) return bill;
    } catch (error) {
      reportFailure(error);
    }
  }

  /**
   * Where an order was sent that these dishes may stand on already, as its answer got lost. Billed by themselves they
   * would be charged again with it.
   */
  get promised(): OpenTable | undefined {
    return sentFor(this.sale.cart);
  }

  /** Voids the order of a table, or one to take away. */
  async remove(title: string, order_id: number): Promise<void> {
    const { order, lists } = this;
    const { tables, takeAway, lounge } = lists;
    const place = { order_id: whole(order_id), table_id: 0, company_id: this.sale.company.id };
    const answer = await askAndChange(
      { title },
      {
        wait: 'Eliminando orden',
        send: async () => {
          const { table } = order;
          // A dish on its way would find the order gone, and take the others out of the cart.
          if (!(await order.changes.haveReached(place.order_id)) || table !== order.table) return undefined;
          const rows = asRecord<Awaited<ReturnType<typeof deleteTableOrder>>>(
            await deleteTableOrder(order_id, lists.choice.search, place.company_id, lounge),
          );
          return { ...rows, isOpen: !isSet(rows.state) && (await isListed(place)) };
        },
        failed: (error) => {
          order.changes.linkOf(place.order_id)?.doubt();
          reportFailure(error);
        },
      },
    );
    if (!answer) return;
    if (Array.isArray(answer.tables)) tables.show(answer.tables);
    if (Array.isArray(answer.take_away)) takeAway.show(asList(answer.take_away));
    if (answer.isOpen) toast.danger('¡Error al eliminar la orden!', 'Intente nuevamente');
    else if (!isSet(answer.state)) tellClosed();
    else {
      order.forget(place.order_id);
      toast.success('¡Orden eliminada correctamente!');
    }
  }

  /** The order comes into the cart first: its new name is saved with what it comes to. */
  async rename(table: RestaurantTable): Promise<void> {
    const late = this.catchUp();
    if (late) await late;
    if (this.assigning) return;
    this.renamed = table;
    this.typedName = tableName(table);
    this.nameError = false;
    const isOpen = whole(this.order.table?.order_id) === whole(table.order_id) && !this.sale.cart.loading;
    const { choice, isNobodys } = this.sale;
    if (!isOpen && !(await this.turnTo(table)) && this.renamed === table) this.stopRenaming();
    // It is nobody's again once that is done.
    else if (isNobodys) this.sale.early = choice;
  }

  /** Whether the cart is the order that gets the name. */
  get canRename(): boolean {
    return !!this.renamed && !this.sale.cart.loading && this.order.table?.id === this.renamed.id;
  }

  typeName(text: string): void {
    this.typedName = text;
    this.nameError = false;
  }

  saveName(): void {
    const { renamed } = this;
    const name = this.typedName.trim();
    this.nameError = name === '';
    if (!renamed || this.nameError || !this.canRename) return;
    this.order.rename(name);
    this.order.update();
    this.lists.rename(renamed.id, name);
    this.cancelName();
  }

  cancelName(): void {
    this.stopRenaming();
    this.order.keepTerms();
    // What is new for the kitchen would be forgotten with the cart.
    if (!this.order.commands.isDue) giveUp(this.sale);
  }

  private stopRenaming(): void {
    this.renamed = null;
  }
}
