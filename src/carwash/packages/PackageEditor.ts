/*
 * Edits one package: its name in a form, and beside it the styles that it is offered for and a
 * paged list of its sub-services. Much hangs on the package's id: while that is 0 both lists come
 * back empty without a request, and adding a sub-service or choosing styles stores the package
 * first. A save runs through the form into an attempt, and the id that comes out of it is kept for
 * what follows. The screen calls `load()` at the start and again when a screen above returns with
 * a change.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { isSet, refuseReport, UnexpectedAnswer, whole } from '../../api/answers';
import { addService, deleteServiceItem, updateService } from '../../api/workshop/packages';
import type { PackageStyle, ServicePackage, SubService } from '../../api/workshop/records';
import { ITEM_PER_PAGE } from '../../api/workshop/request';
import { Attempt } from '../../core/Attempt';
import { change } from '../../core/change';
import { everyPage } from '../../core/everyPage';
import { Form } from '../../core/Form';
import { Load } from '../../core/Load';
import { isAlike } from '../../core/merged';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { noMore, packagesOf, searchedPage, stylesOf, subServicesOf } from './menu';
import { showRemoved } from './Packages';

/** A package: its name, the vehicles that it is for, and what is done in it. Only a stored one can have the latter. */
export class PackageEditor {
  readonly form: Form<{ name: string }>;
  readonly items: PagedList<SubService>;
  /** Those that it is offered for. */
  styles: Load<PackageStyle[]>;
  private readonly attempt = new Attempt();

  constructor(
    private service: ServicePackage,
    private readonly company_id: number,
    private readonly service_type: number,
  ) {
    this.form = new Form({ name: service.name ?? '' }, undefined, { read: () => this.read() });
    this.items = new PagedList({
      items: ITEM_PER_PAGE,
      // The id is read at each load, not once here: as soon as a new package is stored, this same
      // list begins to fetch its sub-services.
      load: async (search, page) => (this.id ? searchedPage(subServicesOf(company_id, this.id), search, page) : []),
      onLastPage: noMore,
    });
    this.styles = this.newStyles();
    // `service` and `styles` are observed by reference: putting another object there is noticed, a
    // change inside the object is not.
    makeAutoObservable<this, 'service' | 'company_id' | 'service_type' | 'attempt'>(
      this,
      {
        form: false,
        items: false,
        styles: observableRef,
        service: observableRef,
        company_id: false,
        service_type: false,
        attempt: false,
      },
      { autoBind: true },
    );
  }

  /**
   * 0 stands for a package that isn't stored yet. It follows `service`, so it changes once
   * `keep()` has put the stored package there.
   */
  private get id(): number {
    return whole(this.service.id) || 0;
  }

  /** Of a package, only its name is changed here. */
  private async read(): Promise<{ name?: string } | undefined> {
    // An empty object says that there is nothing stored to compare with; undefined is left for a
    // stored package that its pages no longer hold.
    if (!this.id) return {};
    const all = await everyPage(packagesOf(this.company_id, this.service_type), ITEM_PER_PAGE);
    const stored = all.find(({ id }) => whole(id) === this.id);
    if (stored) this.keep(stored);
    return stored && { name: stored.name };
  }

  private newStyles(): Load<PackageStyle[]> {
    return new Load(async () => {
      // The mark is looked at after loading, so every page is needed: a chosen style may stand on
      // the last one.
      const all = this.id ? await everyPage(stylesOf(this.company_id, this.id), ITEM_PER_PAGE) : [];
      return all.filter(({ is_select }) => isSet(is_select));
    });
  }

  /** Also after a screen above has changed something: what was there before is no longer true. */
  load(): void {
    this.styles = this.newStyles();
    void this.styles.start();
    void this.items.restart();
  }

  async addItem(): Promise<void> {
    if (!(await this.create())) return;
    // Read after `create()`: for a new package the id was still 0 before, and the sub-service
    // would belong to nothing.
    const { id: service_id, service_type: service_type_id } = this;
    this.openItem({ id: 0, service_id, name: '', apply_iva: 0, service_type_id, prices: [] });
  }

  openItem(serviceItem: SubService): void {
    router.open('serviceItemForm', { serviceItem, company_id: this.company_id });
  }

  async chooseStyles(): Promise<void> {
    if (!(await this.create())) return;
    // A stored package isn't saved on the way, so the name goes along as typed, for the title of
    // the next screen.
    const service = { ...this.service, name: this.form.values.name };
    router.open('serviceStyle', { service, company_id: this.company_id });
  }

  async removeItem({ id }: SubService): Promise<void> {
    const send = async () => refuseReport(await deleteServiceItem(id));
    await showRemoved(this.items, id, await change({ wait: 'Eliminando servicio', send }));
  }

  async save(): Promise<void> {
    if (await this.store()) router.back({ refresh: 1 });
  }

  async back(): Promise<void> {
    // `?? ''` as in the constructor: a package without a name starts as '' and doesn't count as
    // changed.
    if (this.form.values.name !== (this.service.name ?? '')) return this.form.leave({ refresh: 1 });
    if (!this.form.locked) router.back({ refresh: 1 });
  }

  /** A new package is stored before anything can belong to it. */
  private async create(): Promise<boolean> {
    if (this.id) return !this.form.locked;
    const created = await this.store();
    // `save()` leaves the screen after storing, but here the form is needed again.
    if (created) this.form.unlock();
    return created;
  }

  private async store(): Promise<boolean> {
    return !!(await this.form.save({ title: 'Guardando paquete', send: () => this.send() }));
  }

  private async send(): Promise<number> {
    const wanted: ServicePackage = {
      ...this.service,
      name: this.form.values.name,
      company_items: [{ id: this.company_id, is_select: 1 }],
      service_titles: [],
    };
    const id = await this.attempt.save(
      this.id,
      () => this.find(wanted.name),
      async (known) => {
        if (known) refuseReport(await updateService({ ...wanted, id: known }));
        // With a known id, say 12, the package is updated and `12 || …` stops before `addService`;
        // with 0 it is added and the answer has to be its id.
        const added = known || whole(await addService({ ...wanted, service_type: this.service_type }));
        if (!(added > 0)) throw new UnexpectedAnswer('id expected');
        return added;
      },
    );
    // From here on the id is set, so a second save updates this package instead of adding another.
    this.keep({ ...wanted, id });
    return id;
  }

  /**
   * An action of its own, since both callers get here after an await, where MobX no longer counts
   * them as inside one.
   */
  private keep(service: ServicePackage): void {
    this.service = service;
  }

  /** All packages of that name. */
  private async find(name: string): Promise<number[]> {
    const all = await everyPage(packagesOf(this.company_id, this.service_type), ITEM_PER_PAGE);
    return all.filter((service) => isAlike(name, service.name)).map(({ id }) => id);
  }
}
