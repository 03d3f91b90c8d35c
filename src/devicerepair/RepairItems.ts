import { makeAutoObservable, observableShallow } from 'mobx';
import { isSet } from '../api/answers';
import type { DeviceRepairItem } from '../api/deviceRepair';
import type { Product } from '../api/pos';
import { ask } from '../platform/dialogs';
import { totalOf, withService } from '../sale/services/booked';

/** What is done to a device and used for it. */
export class RepairItems {
  products: DeviceRepairItem[];
  show_products = false;

  constructor(stored: DeviceRepairItem[] | null = []) {
    this.products = stored ?? [];
    makeAutoObservable(this, { products: observableShallow }, { autoBind: true });
  }

  get total(): number {
    return totalOf(this.products);
  }

  get allDone(): boolean {
    return this.products.length > 0 && this.products.every(({ is_done }) => isSet(is_done));
  }

  showProducts(open: boolean): void {
    this.show_products = open;
  }

  /** Picked again, it counts one more and keeps its notes. */
  selectProduct(product: Product): void {
    const item = { ...product, observation: '', is_done: 0, cabys_code: product.cabys?.code ?? '' };
    this.products = withService(this.products, item);
    this.show_products = false;
  }

  checkItem(index: number): void {
    const item = this.products[index];
    this.products[index] = { ...item, is_done: isSet(item.is_done) ? 0 : 1 };
  }

  setObservation(observation: string, index: number): void {
    this.products[index] = { ...this.products[index], observation };
  }

  async remove(index: number): Promise<void> {
    const item = this.products[index];
    if (await ask('Esta seguro de eliminar este item', '', 'Eliminar')) this.drop(item);
  }

  private drop(item: DeviceRepairItem): void {
    this.products = this.products.filter((other) => other !== item);
  }

  clear(): void {
    this.products = [];
  }
}
