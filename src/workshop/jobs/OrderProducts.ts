/*
 * Shows the products of a company with the quantity that the owner or the order has of them, and
 * stores changes line by line. Steps, removals and a chosen mechanic go through Touches, with a
 * request that adds, changes or removes the line and returns its order_product_id when that
 * changes. Loading goes through the order's queue. Opening a product waits for its pending touch,
 * and returning from another scene either sets a mechanic or restarts the list.
 */
import { makeAutoObservable, observable, when } from 'mobx';
import { asRecord, decimal, whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { OrderMechanic, OrderProduct, RepairOrder } from '../../api/workshop/records';
import { namedList, type Page } from '../../api/workshop/request';
import { getOrderSearchProducts } from '../../api/workshop/work';
import type { ProductOwner } from '../../core/inputsOfTrades';
import { exact } from '../../core/money';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import type { SceneReturns } from '../../core/scenes';
import { storedCompanies } from '../../core/session';
import { toast, waiting } from '../../platform/dialogs';
import { PATIENCE, within } from '../../platform/patience';
import { queueOfOrder } from '../order';
import { changeLine, isLineStored, NewLine, removeLine } from './orderLines';
import { Touches } from './Touches';

/** The catalogue, with what of it is on a job or on the order itself; each step is stored at once. */
export class OrderProducts {
  readonly list: PagedList<OrderProduct, { company_index: number }>;
  readonly touches: Touches<OrderProduct>;
  /** Whose responsible mechanic is being chosen. */
  private asking?: OrderProduct = undefined;

  constructor(
    readonly order: RepairOrder,
    readonly owner: ProductOwner,
  ) {
    this.touches = new Touches(
      order,
      ({ id }) => id,
      (line) => this.read(line),
    );
    this.list = new PagedList({
      items: Is.ITEM_PER_PAGE,
      filter: { company_index: 0 },
      // The filter holds a position in the stored companies, not an id, and it is looked up at
      // each load. Lines are made observable one by one, so that a change to one can redraw its
      // row.
      load: async (search, page, { company_index }) => {
        const company = storedCompanies()[company_index];
        const lines = await queueOfOrder(order).read(() => this.fetch(company.id, page, search));
        return lines.map((line) => observable(line));
      },
      onLastPage: () => toast.note('¡No hay mas productos que mostrar!'),
    });
    makeAutoObservable<this, 'asking'>(
      this,
      { list: false, touches: false, order: false, owner: false, asking: false },
      { autoBind: true },
    );
  }

  private async fetch(company_id: number, page: number, search: string): Promise<OrderProduct[]> {
    const answer = await getOrderSearchProducts(company_id, this.order.id, this.owner.id, page, search);
    return namedList(asRecord<Page<OrderProduct>>(answer).result);
  }

  /**
   * Asks in the line's own company and not in the one now selected, so a line is still found after
   * the company was switched. Undefined when page 0 of the search by name doesn't hold it.
   */
  private async read({ id, company_id, name }: OrderProduct): Promise<OrderProduct | undefined> {
    return (await this.fetch(company_id, 0, name)).find((line) => line.id === id);
  }

  /** Each company has goods of its own: what was searched for is over. */
  selectCompany(company_index: number): void {
    // Cleared before choose, so that the load for the new company doesn't carry the old text.
    this.list.search = '';
    void this.list.choose({ company_index });
  }

  /** One more, or one less: the last one leaves the order. */
  step(line: OrderProduct, by: 1 | -1): Promise<void> {
    // Clamped at zero: 1 less one gives 0, and so does 0.5 less one, which removes the line. A
    // missing quantity counts as 0, so one more makes it 1. One less on a line that isn't stored
    // does nothing.
    const quantity = Math.max(0, exact((decimal(line.quantity) || 0) + by));
    if (quantity === 0) return isLineStored(line) ? this.remove(line) : Promise.resolve();
    return this.change(line, { quantity });
  }

  async remove(line: OrderProduct): Promise<void> {
    // The 0 returned replaces the id of the removed line; keeping the old one would point later
    // changes at a line that is gone.
    await this.touches.change(line, { quantity: 0 }, async ({ order_product_id }) => {
      await removeLine(this.order, whole(order_product_id));
      return { order_product_id: 0 };
    });
  }

  private async change(line: OrderProduct, change: Partial<OrderProduct>): Promise<void> {
    const { order, owner } = this;
    await this.touches.change(line, change, async (wanted, before) => {
      // Judged by the line before the change. A stored line is changed in place; another is added
      // first, and the id it gets is returned so that the next step changes that line.
      if (isLineStored(before)) return changeLine(order, wanted, before);
      const { price, quantity } = wanted;
      const order_product_id = await new NewLine(order, owner).add({
        ...wanted,
        price: price ?? 0,
        quantity: quantity ?? 0,
      });
      return { order_product_id };
    });
  }

  /** A touch that is on its way may be putting it on the order: that line opens then, not a second one. */
  async open(product: OrderProduct): Promise<void> {
    // True once no touch of this product is under way. It is asked again after the wait, because
    // the wait may end with the touch still pending; then a warning is shown and nothing opens.
    const isStill = () => !this.touches.isBusy(product);
    if (!isStill()) await waiting('Guardando', () => within(PATIENCE, when(isStill)), 'Espere por favor...');
    if (!isStill()) {
      toast.warning('¡El producto aún se está guardando!', 'Intente nuevamente');
      return;
    }
    // A shallow copy, so setting a field on it in the next scene doesn't alter the row in this
    // list.
    router.open('productOrder', { product: { ...product }, service_item: this.owner, order: this.order });
  }

  /** What the catalogue doesn't have goes on the order, never on a job. */
  add(): void {
    router.open('productOrder', { product: null, service_item: null, order: this.order });
  }

  /**
   * The line is remembered before leaving, since the mechanic scene returns a mechanic without
   * saying whose it is.
   */
  chooseMechanic(line: OrderProduct): void {
    this.asking = line;
    router.open('mechanic', { action: Is.ACTION_MECHANIC, product: line, order: this.order });
  }

  /**
   * A chosen mechanic changes just the remembered line and leaves the list where it was; another
   * return may have changed more, so the list starts over.
   */
  returned({ action, mechanic }: SceneReturns['productsOrder']): void {
    if (action === Is.ACTION_MECHANIC && mechanic) this.setMechanic(mechanic);
    else void this.list.restart();
  }

  private setMechanic({ id, name }: OrderMechanic): void {
    if (this.asking) void this.change(this.asking, { responsible_mechanic: name, responsible_mechanic_id: id });
  }
}
