import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, asRecord, whole } from '../api/answers';
import { type Combo, getCombos } from '../api/combo';
import type { CabysItem, Category, Product, SubCategory } from '../api/pos';
import { refreshProductPos } from '../api/pos';
import { getProductsByCategory, getProductsPos } from '../api/product';
import { AppConfig, Edition } from '../core/config';
import { reportFailure } from '../core/failure';
import { keepCabys } from '../core/keepCabys';
import { PagedList } from '../core/PagedList';
import { toast } from '../platform/dialogs';
import { completed, isSameItem, keyOfItem, type Numbered } from '../sale/item';
import type { Sale } from '../sale/Sale';
import type { Stock } from '../sale/stock';

const PAGE = 50;
const ALL = { id: -1, name: 'Todas', photo_url: '' };
const COMBOS = 0;

/** Combos come with flat tax rows; everything else reads full tax records. */
const productOf = (combo: Combo): Product => ({
  ...combo,
  selected_taxes: (combo.selected_taxes ?? []).map(({ tax_id, tax_rate_id, percent }) => ({
    tax: { id: tax_id, name: '', code: '', is_enable: 1 },
    tax_rate: { id: tax_rate_id, name: '', code: '', percent, is_enable: 1 },
  })),
});

/** What can be sold: the items of the chosen category, of an open sub-category or of a search. */
export class Catalogue {
  categories: Category[] = [ALL];
  categoryIndex = 0;
  subCategory: SubCategory | null = null;
  /** The whole catalogue is being asked for again. */
  refreshing = false;
  /** Rows that make way for quite other ones: tapped meanwhile, they would sell what takes their place. */
  private leaving: Product[] | null = null;
  readonly items: PagedList<Product>;
  /** Stock of every item seen so far, also of those that left the grid. */
  private readonly stocks = new Map<number, Stock>();
  /** Items whose latest code may be stored or not: the next one is sent whatever it is. */
  private readonly inDoubt = new Set<string>();

  constructor(private readonly sale: Sale) {
    this.items = new PagedList<Product>({
      items: PAGE,
      load: (search, page) => this.loadPage(search, page),
      // Items that somebody adds push others to the next page.
      keyOf: keyOfItem,
      onLastPage: () =>
        AppConfig.COMPANY_TYPE_ID !== Edition.RESTAURANT && toast.note('¡No hay mas productos para mostrar!'),
    });
    makeAutoObservable<this, 'sale' | 'stocks' | 'leaving' | 'inDoubt'>(
      this,
      {
        items: false,
        categories: observableRef,
        subCategory: observableRef,
        leaving: observableRef,
        sale: false,
        stocks: false,
        inDoubt: false,
      },
      { autoBind: true },
    );
  }

  get category(): Category {
    return this.categories[this.categoryIndex] ?? ALL;
  }

  /** A category is first shown by its sub-categories. */
  get showsSubCategories(): boolean {
    return whole(this.category.id) > 0 && this.subCategory === null;
  }

  get hasMore(): boolean {
    return this.items.more && this.categoryIndex === 0;
  }

  /** Whether there is nothing to tap until the next rows are here. */
  get waits(): boolean {
    return this.items.loading ? !this.items.rows : this.leaving !== null && this.items.rows === this.leaving;
  }

  /** Stock as last heard of; undefined for an item that was never on the grid. */
  stockOf(id: number): Stock | undefined {
    return this.stocks.get(whole(id));
  }

  start(categories: Category[], products: Product[] | null): void {
    this.setCategories(categories);
    this.showFirst(products);
  }

  private showFirst(products: Product[] | null): void {
    const items = (products ?? []).map(completed);
    this.items.show(items);
    this.remember(items);
  }

  private setCategories(categories: Category[] | null | undefined): void {
    this.categories = [ALL, ...(categories ?? [])];
  }

  remember(products: readonly Product[]): void {
    for (const item of products) if (whole(item.item_type) === 1) this.stocks.set(whole(item.id), item);
  }

  private async loadPage(search: string, page: number): Promise<Product[]> {
    const { company, setting } = this.sale;
    const { allow_sale_negative_products: negative, allow_bill_product_other_company: others } = setting ?? {};
    let products: Product[];
    if (this.subCategory) {
      products = asList(await getProductsByCategory(search, company.id, this.subCategory.id, negative ?? 0));
    } else if (whole(this.category.id) === COMBOS) {
      products = asList<Combo>(await getCombos(company.id, search, page)).map(productOf);
    } else {
      const answer = asRecord<{ categories: Category[]; products: unknown }>(
        await getProductsPos({
          company_type_id: AppConfig.COMPANY_TYPE_ID,
          search,
          company_id: company.id,
          page,
          items: 50,
          allow_negative_products: negative ?? 0,
          allow_bill_product_other_company: others ?? 0,
        }),
      );
      products = asList(answer.products ?? []);
      if (AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT)
        this.takeRestaurantAnswer(answer.categories, products, page);
    }
    products = products.map(completed);
    this.remember(products);
    return products;
  }

  /** In a restaurant the categories follow the search, as long as none of them was chosen meanwhile. */
  private takeRestaurantAnswer(categories: Category[] | null, products: Product[], page: number): void {
    if (this.categoryIndex !== 0) return;
    if (page === 0 && !categories?.length && products.length === 0) {
      toast.note('¡Advertencia!', '¡No hay mas productos para mostrar!');
    }
    runInAction(() => this.setCategories(categories));
  }

  selectCategory(index: number): void {
    // "Todas" are all of them, whatever was searched for before.
    if (index === 0) this.items.search = '';
    if (index === this.categoryIndex) {
      if (index === 0 && this.items.searched) void this.items.restart();
      return;
    }
    this.categoryIndex = index;
    this.subCategory = null;
    if (whole(this.category.id) <= 0) void this.items.restart();
  }

  openSubCategory(subCategory: SubCategory): void {
    this.subCategory = subCategory;
    void this.items.restart();
  }

  closeSubCategory(): void {
    this.subCategory = null;
  }

  /** All that the chosen category, or the whole catalogue, has. A text that nobody searched for is only rubbed out. */
  endSearch(): void {
    this.items.search = '';
    if (this.items.searched) void this.items.restart();
  }

  submitSearch(): void {
    this.categoryIndex = 0;
    this.subCategory = null;
    void this.items.restart();
  }

  /** The rows that are shown, as they are now. The answered function puts them there, unless others were asked for. */
  async again(): Promise<() => void> {
    const { rows, shown, page } = this.items;
    const count = rows?.length === 0 ? 0 : page + 1;
    const pages = Array.from({ length: count }, (_, number) => this.loadPage(shown, number));
    const now = (await Promise.all(pages)).flat();
    return () => {
      if (this.items.rows !== rows) return;
      if (rows) this.items.rows = now;
      else if (!this.items.loading) this.items.show(now);
    };
  }

  /** An item as the catalogue has it now; nothing when it isn't among those that are shown any more. */
  now(item: Product): Product | undefined {
    return this.items.rows?.find((row) => isSameItem(row, item));
  }

  /**
   * Categories, settings and the first page anew, after something was changed elsewhere or a sale was made. The next
   * customer is served from the same page meanwhile. False when nothing came, which has been told.
   */
  async refresh(): Promise<boolean> {
    const { rows, shown, page } = this.items;
    const ofAll = this.categoryIndex === 0 && rows !== null && shown === '' && !this.waits;
    this.refreshing = true;
    this.categoryIndex = 0;
    this.subCategory = null;
    this.items.search = '';
    const before = [...(rows ?? [])];
    this.items.show(before);
    this.leaving = ofAll && page === 0 ? null : before;
    try {
      const answer = asRecord<Awaited<ReturnType<typeof refreshProductPos>>>(
        await refreshProductPos(this.sale.company.id),
        'setting',
      );
      runInAction(() => {
        this.sale.setSetting(answer.setting);
        this.setCategories(answer.categories);
        // A search that was begun meanwhile is newer than this answer.
        if (this.items.rows === before) this.showFirst(answer.products);
      });
      return true;
    } catch (error) {
      reportFailure(error);
      runInAction(() => {
        if (this.items.rows !== before) return;
        if (ofAll) this.items.show(before.slice(0, PAGE));
        // What was searched for last would pass for all that there is.
        else this.items.rows = null;
      });
      return false;
    } finally {
      runInAction(() => {
        this.refreshing = false;
        this.leaving = null;
      });
    }
  }

  /** Whether the code that a line has may be missing at the back end. */
  doubtsCabys(item: Numbered): boolean {
    return this.inDoubt.has(keyOfItem(item));
  }

  /** Gives an item its code: on its tile, on its lines and at the back end. Without that the lines alone keep it. */
  setCabys(item: Numbered, cabys: CabysItem): void {
    for (const line of this.sale.cart.lines) if (isSameItem(line, item)) line.cabys_code = cabys.code;
    const before = this.items.rows?.find((row) => isSameItem(row, item))?.cabys ?? null;
    if (before?.code === cabys.code && !this.doubtsCabys(item)) return;
    const key = keyOfItem(item);
    this.inDoubt.delete(key);
    this.showCabys(item, cabys);
    void keepCabys(item.id, cabys, () => {
      this.inDoubt.add(key);
      this.showCabys(item, before);
    });
  }

  private showCabys(item: Numbered, cabys: CabysItem | null): void {
    const { rows } = this.items;
    this.items.rows = rows?.map((row) => (isSameItem(row, item) ? { ...row, cabys } : row)) ?? null;
  }
}
