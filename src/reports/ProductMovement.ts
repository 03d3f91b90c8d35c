/*
 * Holds the product movement report and the change of a product's CABYS code. Rows come through
 * ask together with the company's setting, which showsCabys needs. A change runs in two steps:
 * validateCabys remembers the product and opens the catalogue, and returned applies the choice to
 * the remembered one.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { asList, whole } from '../api/answers';
import { getProductMovementReport, type ProductMovementRow } from '../api/report';
import { type FullSetting, getSetting } from '../api/setting';
import { reportsToHacienda } from '../core/hacienda';
import { afterCabys, keepCabys } from '../core/keepCabys';
import { usualPeriod } from '../core/period';
import { router } from '../core/router';
import { type Question, SearchedList } from '../core/SearchedList';
import type { SceneReturns } from '../core/scenes';
import { storedCompanies } from '../core/session';
import { toast } from '../platform/dialogs';

/**
 * One number for the list and the request, so both count pages alike.
 */
const ITEMS = 30;

interface Movement {
  rows: ProductMovementRow[];
  setting: FullSetting | undefined;
}

/** What is in stock, and what was sold of it. */
export class ProductMovement {
  readonly report = new SearchedList<ProductMovementRow, Question, Movement>({
    filter: { company_index: 0, search: '', ...usualPeriod(30) },
    items: ITEMS,
    ask: (filter, page) => this.ask(filter, page),
    rowsOf: ({ rows }) => rows,
    onLastPage: () => toast.note('¡No hay mas productos que mostrar!'),
  });
  /** Whose CABYS code is being chosen. */
  private item: ProductMovementRow | null = null;

  constructor() {
    // item is private, so its name has to be given as a type argument.
    makeAutoObservable<this, 'item'>(this, { report: false, item: observableRef }, { autoBind: true });
  }

  /**
   * The setting is fetched with page 0 and taken over from the last answer for later pages, so
   * scrolling doesn't ask for it again. If either request fails, the whole page fails.
   */
  private async ask({ company_index, ...dates }: Question, page: number): Promise<Movement> {
    const company_id = storedCompanies()[company_index].id;
    const [setting, rows] = await Promise.all([
      page === 0 ? getSetting(company_id) : this.report.answer?.setting,
      afterCabys(() => getProductMovementReport({ ...dates, company_id, page, items: ITEMS, state: 'all' })),
    ]);
    return { setting, rows: asList<ProductMovementRow>(rows) };
  }

  /** Only where electronic documents go to the tax authority that knows these codes. */
  get showsCabys(): boolean {
    const { answer, list } = this.report;
    return reportsToHacienda(storedCompanies()[list.filter.company_index], answer?.setting);
  }

  validateCabys(item: ProductMovementRow): void {
    this.item = item;
    // A code of nothing but blanks trims to an empty text and opens the catalogue with null, like
    // a missing one.
    const code = item.cabys_code?.trim();
    router.open('cabys', { cabys: code ? { code } : null });
  }

  /** The catalogue of codes has closed, with a choice or without. */
  returned({ cabys }: SceneReturns['productMovementReport']): void {
    const { item } = this;
    // Closing without a choice changes nothing; item then stays until the next validateCabys
    // replaces it.
    if (!item || !cabys) return;
    this.item = null;
    const code = String(cabys.code);
    // The new code is shown before it is kept. item still has the old one, as showCode copies the
    // row instead of changing it, and the callback below can put that back.
    this.showCode(item.id, code);
    void keepCabys(item.id, { code }, () => this.showCode(item.id, item.cabys_code));
  }

  private showCode(id: number, cabys_code: string | null): void {
    const { list } = this.report;
    // The changed row is a new object, which is what makes its memoised card redraw. Rows that are
    // null stay null.
    list.rows = list.rows?.map((row) => (whole(row.id) === whole(id) ? { ...row, cabys_code } : row)) ?? null;
  }
}
