/*
 * Keeps the paged list of products or services for one company at a time and carries out what is
 * done to a row. Rows and the chosen company live in `list`; the settings fetched with them decide
 * whether codes are needed. Choosing a code takes two steps: `selectCabys` remembers the row and
 * opens the catalogue, then `returned` puts the answer in the row at once and sends it.
 */
import { makeAutoObservable, observable } from 'mobx';
import { asList, asRecord, isSet, whole } from '../api/answers';
import type { CabysItem, CompanySetting } from '../api/pos';
import { deleteProduct, getProducts, type ProductRow } from '../api/product';
import { getSetting } from '../api/setting';
import { askAndChange, deletion, showChange } from '../core/change';
import { reportsToHacienda } from '../core/hacienda';
import { afterCabys, keepCabys } from '../core/keepCabys';
import { PagedList } from '../core/PagedList';
import { router } from '../core/router';
import type { SceneReturns } from '../core/scenes';
import { storedCompanies } from '../core/session';
import { toast } from '../platform/dialogs';

const PAGE = 50;

/** The products, or the services, of one of the person's companies. */
export class Products {
  readonly list: PagedList<ProductRow, { company_index: number }>;
  readonly service: 0 | 1;
  /**
   * Keyed by the position in `storedCompanies()`, not by the company's id. The settings are kept
   * as they came and replaced whole, so changing a field inside one would redraw nothing.
   */
  private readonly settings = observable.map<number, CompanySetting>(undefined, { deep: false });
  /** Whose code is being chosen. */
  private item: ProductRow | null = null;

  constructor(service: number) {
    this.service = isSet(service) ? 1 : 0;
    this.list = new PagedList({
      items: PAGE,
      filter: { company_index: 0 },
      load: (search, page, { company_index }) => this.load(search, page, company_index),
      onLastPage: () => toast.note(`¡No hay mas ${this.noun}s que mostrar!`),
    });
    // The four exceptions are fields that are never reassigned or, like `item`, never drawn;
    // `settings` is already observable by itself. Binding lets the screen pass `returned` and
    // `selectCompany` as bare functions.
    makeAutoObservable<this, 'settings' | 'item'>(
      this,
      { list: false, service: false, settings: false, item: false },
      { autoBind: true },
    );
  }

  get noun(): 'producto' | 'servicio' {
    return this.service ? 'servicio' : 'producto';
  }

  /** Everything that the company sells needs a code of the national catalogue. */
  get needsCabys(): boolean {
    const { company_index } = this.list.filter;
    return reportsToHacienda(storedCompanies()[company_index], this.settings.get(company_index));
  }

  private async load(search: string, page: number, company_index: number): Promise<ProductRow[]> {
    const { id } = storedCompanies()[company_index];
    const products = afterCabys(() => getProducts(search, id, page, this.service));
    // Further pages and searches within the shown company reuse its setting. On a change of
    // company the filter still names the old one, so the setting is fetched anew, even for a
    // company seen before.
    if (company_index === this.list.filter.company_index && this.settings.has(company_index))
      return asList(await products);
    // Both must arrive: if the setting fails, the load fails and no rows are shown without knowing
    // whether they need codes.
    const [rows, setting] = await Promise.all([products, getSetting(id)]);
    this.settings.set(company_index, asRecord<CompanySetting>(setting));
    return asList(rows);
  }

  selectCompany(company_index: number): void {
    // A search meant for one company is not carried to the next. The filter itself changes once
    // the new rows have arrived.
    this.list.search = '';
    void this.list.choose({ company_index });
  }

  open(product: ProductRow | null): void {
    router.open('addProduct', { company_index: this.list.filter.company_index, product, service: this.service });
  }

  selectCabys(product: ProductRow): void {
    this.item = product;
    router.open('cabys', { cabys: product.cabys, modal: false });
  }

  /** What the form and the catalogue of codes hand back when they close. */
  returned({ refresh_product, cabys }: SceneReturns['product']): void {
    if (isSet(refresh_product)) {
      this.list.search = '';
      void this.list.restart();
    }
    const { item } = this;
    // Cleared whatever came back, so that a later return, from the form for instance, does not
    // send the same choice again.
    this.item = null;
    if (!item || !cabys) return;
    this.setCabys(item, item.cabys, cabys);
    // The last argument undoes the choice when it could not be kept, by swapping the new code for
    // the old.
    void keepCabys(whole(item.id), cabys, () => this.setCabys(item, cabys, item.cabys));
  }

  /** Only where the old one still stands: meanwhile another may have been chosen. */
  private setCabys({ id }: ProductRow, old: CabysItem | null, cabys: CabysItem | null): void {
    this.list.rows =
      this.list.rows?.map((row) =>
        whole(row.id) === whole(id) && row.cabys?.code === old?.code ? { ...row, cabys } : row,
      ) ?? null;
  }

  async remove(product: ProductRow): Promise<void> {
    // Taken before the question is asked, so the deletion goes to the company that was shown at
    // that moment.
    const company = storedCompanies()[this.list.filter.company_index];
    const answer = await askAndChange(
      { title: `¿Esta seguro de eliminar el ${this.noun}?` },
      {
        wait: `Eliminado el ${this.noun}`,
        send: () =>
          deletion(this.list, product, () => deleteProduct(whole(product.id), '', company.id, 0, this.service)),
      },
    );
    showChange(this.list, answer, answer?.products, {
      done: `¡${this.service ? 'Servicio' : 'Producto'} eliminado correctamente!`,
      refused: `¡Error al eliminar el ${this.noun}!`,
    });
  }
}
