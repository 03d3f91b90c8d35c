import { makeAutoObservable, observable, runInAction } from 'mobx';
import { asRecord, decimal, whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { OrderMechanic, OrderProduct, RepairOrder } from '../../api/workshop/records';
import { namedList, type Page } from '../../api/workshop/request';
import { getOrderSearchProducts } from '../../api/workshop/work';
import { RecordGone, reportFailure } from '../../core/failure';
import type { ProductOwner } from '../../core/inputsOfTrades';
import { exact } from '../../core/money';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import type { SceneReturns } from '../../core/scenes';
import { storedCompanies } from '../../core/session';
import { toast } from '../../platform/dialogs';
import { changeLine, isLineStored, lineChanges, NewLine, removeLine } from './orderLines';

/** The catalogue, with what of it is on a job or on the order itself; each step is stored at once. */
export class OrderProducts {
  readonly list: PagedList<OrderProduct, { company_index: number }>;
  /** Lines whose request runs: they take no other step meanwhile. */
  readonly busy = observable.set<OrderProduct>([], { deep: false });
  /** Whose responsible mechanic is being chosen. */
  private asking?: OrderProduct = undefined;
  private readonly added = new WeakMap<OrderProduct, NewLine>();

  constructor(
    readonly order: RepairOrder,
    readonly owner: ProductOwner,
  ) {
    this.list = new PagedList({
      items: Is.ITEM_PER_PAGE,
      filter: { company_index: 0 },
      load: async (search, page, { company_index }) => {
        const company = storedCompanies()[company_index];
        const answer = await getOrderSearchProducts(company.id, order.id, owner.id, page, search);
        return namedList<OrderProduct>(asRecord<Page<OrderProduct>>(answer).result).map((line) => observable(line));
      },
      onLastPage: () => toast.note('¡No hay mas productos que mostrar!'),
    });
    makeAutoObservable<this, 'asking' | 'added'>(
      this,
      { list: false, busy: false, order: false, owner: false, asking: false, added: false },
      { autoBind: true },
    );
  }

  /** Each company has goods of its own: what was searched for is over. */
  selectCompany(company_index: number): void {
    this.list.search = '';
    void this.list.choose({ company_index });
  }

  /** One more, or one less: the last one leaves the order. */
  step(line: OrderProduct, by: 1 | -1): Promise<void> {
    const quantity = Math.max(0, exact((decimal(line.quantity) || 0) + by));
    if (quantity === 0) return isLineStored(line) ? this.remove(line) : Promise.resolve();
    return this.change(line, { quantity });
  }

  remove(line: OrderProduct): Promise<void> {
    return this.send(line, { quantity: 0 }, async () => {
      await removeLine(this.order, whole(line.order_product_id));
      return { order_product_id: 0 };
    });
  }

  private change(line: OrderProduct, change: Partial<OrderProduct>): Promise<void> {
    const changes = lineChanges(line);
    return this.send(line, change, () => (isLineStored(line) ? changeLine(this.order, line, changes) : this.put(line)));
  }

  private async put(line: OrderProduct): Promise<Partial<OrderProduct>> {
    const added = this.added.get(line) ?? new NewLine(this.order, this.owner);
    this.added.set(line, added);
    const order_product_id = await added.add({ ...line, price: line.price ?? 0, quantity: line.quantity ?? 0 });
    this.added.delete(line);
    return { order_product_id };
  }

  /** The line shows the change at once, and what is stored again when that fails. */
  private async send(
    line: OrderProduct,
    change: Partial<OrderProduct>,
    work: () => Promise<Partial<OrderProduct>>,
  ): Promise<void> {
    if (this.busy.has(line)) return;
    const before = { ...line };
    this.busy.add(line);
    Object.assign(line, change);
    try {
      const stored = await work();
      runInAction(() => Object.assign(line, stored));
    } catch (error) {
      const gone = error instanceof RecordGone && { order_product_id: 0, quantity: 0 };
      runInAction(() => Object.assign(line, before, gone));
      reportFailure(error);
    } finally {
      runInAction(() => this.busy.delete(line));
    }
  }

  open(product: OrderProduct): void {
    router.open('productOrder', { product: { ...product }, service_item: this.owner, order: this.order });
  }

  /** What the catalogue doesn't have goes on the order, never on a job. */
  add(): void {
    router.open('productOrder', { product: null, service_item: null, order: this.order });
  }

  chooseMechanic(line: OrderProduct): void {
    this.asking = line;
    router.open('mechanic', { action: Is.ACTION_MECHANIC, product: line, order: this.order });
  }

  returned({ action, mechanic }: SceneReturns['productsOrder']): void {
    if (action === Is.ACTION_MECHANIC && mechanic) this.setMechanic(mechanic);
    else void this.list.restart();
  }

  private setMechanic({ id, name }: OrderMechanic): void {
    if (this.asking) void this.change(this.asking, { responsible_mechanic: name, responsible_mechanic_id: id });
  }
}
