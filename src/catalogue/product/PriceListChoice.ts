/*
 * Keeps the state of two dialogs, the choice of a price list and the entry of its value, and
 * writes the outcome to `price_list` in the form. Choosing a list puts the product on it at once,
 * unless `apply_value` is set; then `price_item` opens the second dialog and `applyPriceValue`
 * finishes the job.
 */
import { makeAutoObservable } from 'mobx';
import { isSet } from '../../api/answers';
import type { ProductPriceList } from '../../api/product';
import { moneyMark } from '../../core/typed';
import { toast } from '../../platform/dialogs';
import type { OpenProduct } from './OpenProduct';

/** The dialog that puts a product on price lists, with the one for its value in a list of values. */
export class PriceListChoice {
  price_list_modal = false;
  /** The list whose value is being typed. */
  price_item: ProductPriceList | null = null;
  value = '';
  value_error: boolean | string = false;

  constructor(private readonly product: Pick<OpenProduct, 'form'>) {
    // `autoBind` lets the components pass methods such as `close` as bare callbacks. `product` is
    // excluded so that MobX leaves the reference alone.
    makeAutoObservable<this, 'product'>(this, { product: false }, { autoBind: true });
  }

  open(): void {
    this.price_list_modal = true;
  }

  close(): void {
    this.price_list_modal = false;
  }

  selectPriceList(entry: ProductPriceList): void {
    if (entry.is_selected) toast.warning('La lista de precio ya ha sido agregada!', '', 2000);
    else if (isSet(entry.apply_value)) {
      this.price_item = entry;
      this.value = '';
      this.value_error = false;
    } else {
      this.put(entry, { is_selected: 1 });
      this.close();
    }
  }

  setPriceValue(text: string): void {
    this.value = text;
    this.value_error = false;
  }

  /** Without a value the product stays off the list. */
  applyPriceValue(): void {
    const { price_item, value } = this;
    if (!price_item) return;
    // A truthy mark keeps the dialog open with the error showing; the next key press clears it in
    // `setPriceValue`.
    this.value_error = moneyMark(value);
    if (this.value_error) return;
    if (value.trim()) this.put(price_item, { is_selected: 1, value: value.trim() });
    this.price_item = null;
    this.close();
  }

  /**
   * Leaves `price_list_modal` on, so cancelling leads back to the choice of lists.
   */
  cancelValue(): void {
    this.price_item = null;
  }

  removePriceList(entry: ProductPriceList): void {
    this.put(entry, { is_selected: 0, value: 0 });
  }

  /**
   * Replaces the array and the matching entry instead of changing them in place; entries with
   * other ids are carried over as they are.
   */
  private put({ id }: ProductPriceList, change: Partial<ProductPriceList>): void {
    const { form } = this.product;
    form.set(
      'price_list',
      form.values.price_list.map((entry) => (entry.id === id ? { ...entry, ...change } : entry)),
    );
  }
}
