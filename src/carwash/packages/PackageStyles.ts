import { makeAutoObservable } from 'mobx';
import { isSet, refuseReport } from '../../api/answers';
import { addServiceStyle } from '../../api/workshop/packages';
import type { PackageStyle, ServicePackage } from '../../api/workshop/records';
import { ITEM_PER_PAGE } from '../../api/workshop/request';
import { everyPage } from '../../core/everyPage';
import { Form } from '../../core/Form';
import { RecordGone } from '../../core/failure';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { compareString, strip } from '../../core/text';
import { noMore, stylesOf } from './menu';

/** The vehicles that a package is for. */
export class PackageStyles {
  readonly form = new Form({});
  readonly list: PagedList<PackageStyle>;
  /** What was typed to find one among those loaded. */
  search = '';
  /** By id, those whose mark was changed. */
  private readonly marks = new Map<number, boolean>();
  /** Those that went out: without an answer they may be stored, and are only taken back by saying so. */
  private doubts: number[] = [];
  private readonly pages: (page: number) => Promise<PackageStyle[]>;

  constructor(service: ServicePackage, company_id: number) {
    this.pages = stylesOf(company_id, service.id);
    this.list = new PagedList({ items: ITEM_PER_PAGE, load: (_search, page) => this.pages(page), onLastPage: noMore });
    makeAutoObservable<this, 'doubts' | 'pages'>(
      this,
      { form: false, list: false, doubts: false, pages: false },
      { autoBind: true },
    );
  }

  get shown(): PackageStyle[] {
    return (this.list.rows ?? []).filter(({ name }) => compareString(name, strip(this.search)));
  }

  setSearch(text: string): void {
    this.search = text;
  }

  isChosen({ id, is_select }: PackageStyle): boolean {
    return this.marks.get(id) ?? isSet(is_select);
  }

  toggle(style: PackageStyle): void {
    const chosen = !this.isChosen(style);
    if (chosen === isSet(style.is_select) && !this.doubts.includes(style.id)) this.marks.delete(style.id);
    else this.marks.set(style.id, chosen);
  }

  async save(): Promise<void> {
    if (!this.list.rows) return;
    const send = () => this.send(new Set(this.list.rows?.map(({ id }) => id)));
    if (await this.form.save({ title: 'Guardando estilos', send })) router.back({ refresh: 1 });
  }

  /** Every style loaded goes out, chosen or not: those that were not touched here as they are now. */
  private async send(loaded: Set<number>): Promise<true> {
    const now = await everyPage(this.pages, ITEM_PER_PAGE);
    if (!now.length) throw new RecordGone();
    const items = now
      .filter(({ id }) => loaded.has(id))
      .map((row): PackageStyle => (this.marks.has(row.id) ? { ...row, is_select: this.isChosen(row) ? 1 : 0 } : row));
    this.doubts = [...this.marks.keys()];
    return refuseReport(await addServiceStyle(items));
  }

  async back(): Promise<void> {
    if (this.marks.size) return this.form.leave({ refresh: 1 });
    if (!this.form.locked) router.back({ refresh: 1 });
  }
}
