import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { CabysItem, Product } from '../../api/pos';
import { keepCabys } from '../../core/keepCabys';
import { PagedList } from '../../core/PagedList';
import { ask, toast } from '../../platform/dialogs';
import type { Offer } from './offers';

/** Chooses one item of a company's catalogue. One that lacks the CABYS code it needs can be given it here. */
export class ItemChoice {
  readonly items: PagedList<Product>;
  /** Waits for the code that is being looked for. */
  item: Product | null = null;
  /** Items whose new code the back end has not confirmed yet. */
  private readonly keeping = new Map<number, Promise<void>>();
  private picked = false;

  constructor(
    readonly offer: Offer,
    private readonly select: (item: Product) => void,
  ) {
    this.items = new PagedList<Product>({
      items: 50,
      load: offer.load,
      onLastPage: () => toast.note(offer.lastPage),
    });
    makeAutoObservable<this, 'select' | 'keeping' | 'picked'>(
      this,
      { items: false, item: observableRef, offer: false, select: false, keeping: false, picked: false },
      { autoBind: true },
    );
  }

  /** The caller closes the list then: a second tap meanwhile chooses nothing more. */
  async pick({ id }: Product): Promise<void> {
    if (this.picked || this.item) return;
    // A code that could not be kept is off the item again, and must not be taken with it.
    await this.keeping.get(id);
    const item = this.items.rows?.find((row) => row.id === id);
    if (!item || this.picked) return;
    if (item.cabys || !this.offer.needsCode()) {
      this.picked = true;
      this.select(item);
      return;
    }
    if (await ask(this.offer.noCode, '¿Desea agregar el código?', 'Agregar')) runInAction(() => (this.item = item));
  }

  /** The item is tapped again afterwards: now it can be chosen. */
  giveCode(cabys: CabysItem | null): void {
    const { item } = this;
    this.item = null;
    if (!item || !cabys) return;
    this.setCabys(item.id, cabys);
    const kept = keepCabys(item.id, cabys, () => this.setCabys(item.id, null)).finally(() =>
      this.keeping.delete(item.id),
    );
    this.keeping.set(item.id, kept);
  }

  private setCabys(id: number, cabys: CabysItem | null): void {
    const { items } = this;
    items.rows = items.rows?.map((row) => (row.id === id ? { ...row, cabys } : row)) ?? null;
  }
}
