/*
 * Works on the products of an order, which stay in the form; only the flag for the open product
 * picker is kept here. Each change builds a new array and sets it through setProducts, so the form
 * is told of it. The total and allDone are derived from that array, and allDone decides whether a
 * save offers to finish the order.
 */
import { makeAutoObservable } from 'mobx';
import { isSet } from '../api/answers';
import type { DeviceRepairItem } from '../api/deviceRepair';
import type { Product } from '../api/pos';
import type { Form } from '../core/Form';
import { ask } from '../platform/dialogs';
import { totalOf, withService } from '../sale/services/booked';
import type { Values } from './orderValues';

/** What is done to a device and used for it. */
export class RepairItems {
  show_products = false;

  constructor(private readonly form: Form<Values>) {
    makeAutoObservable<this, 'form'>(this, { form: false }, { autoBind: true });
  }

  get products(): readonly DeviceRepairItem[] {
    return this.form.values.products;
  }

  private setProducts(products: readonly DeviceRepairItem[]): void {
    this.form.set('products', products);
  }

  get total(): number {
    return totalOf(this.products);
  }

  get allDone(): boolean {
    // `every` is true for an empty array, so without the length check an order without items would
    // count as done.
    return this.products.length > 0 && this.products.every(({ is_done }) => isSet(is_done));
  }

  showProducts(open: boolean): void {
    this.show_products = open;
  }

  /** Picked again, it counts one more and keeps its notes. */
  selectProduct(product: Product): void {
    // The added fields follow the spread, so they win over fields of the same name in the product.
    const item = { ...product, observation: '', is_done: 0, cabys_code: product.cabys?.code ?? '' };
    this.setProducts(withService(this.products, item));
    this.show_products = false;
  }

  private change(index: number, change: Partial<DeviceRepairItem>): void {
    // Only the item at that position is copied; the others stay the same objects.
    this.setProducts(this.products.map((item, place) => (place === index ? { ...item, ...change } : item)));
  }

  checkItem(index: number): void {
    this.change(index, { is_done: isSet(this.products[index].is_done) ? 0 : 1 });
  }

  setObservation(observation: string, index: number): void {
    this.change(index, { observation });
  }

  async remove(index: number): Promise<void> {
    // Held before the question, because positions may shift while it is open. The filter then
    // looks for this very object and not for whatever stands at the index by then.
    const item = this.products[index];
    if (!(await ask('Esta seguro de eliminar este item', '', 'Eliminar'))) return;
    this.setProducts(this.products.filter((other) => other !== item));
  }

  clear(): void {
    this.setProducts([]);
  }
}
