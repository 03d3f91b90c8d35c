/*
 * Keeps a chosen brand and model as ids in the order form and turns them into positions in the
 * loaded list for the screen, and picked positions back into ids. The list comes through a Load,
 * which is replaced when the company changes. Positions, models and the ids to send are derived
 * from that list and the form, so a reload leaves nothing to bring in step.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { asList, whole } from '../api/answers';
import { type Brand, type BrandModel, getBrands } from '../api/brand';
import type { Value } from '../api/pos';
import type { Form } from '../core/Form';
import { Load } from '../core/Load';
import { positionOf } from '../core/positions';
import { waiting } from '../platform/dialogs';
import type { Values } from './orderValues';

const brandsOf = (company_id: number) => new Load(async () => asList<Brand>(await getBrands(company_id, '')));

/** Make and model of a device. They are kept by their ids: a list that comes anew, or not at all, changes neither. */
export class BrandChoice {
  brands: Load<Brand[]>;

  constructor(
    private readonly form: Form<Values>,
    company_id: number,
  ) {
    this.brands = brandsOf(company_id);
    // Only the replacement of the whole Load is tracked here, hence the reference. autoBind lets
    // methods such as selectBrand be handed over as bare callbacks.
    makeAutoObservable<this, 'form'>(this, { form: false, brands: observableRef }, { autoBind: true });
  }

  start(): void {
    void this.brands.start();
  }

  async reload(): Promise<void> {
    await waiting('Obteniendo datos', this.brands.start);
  }

  /** Each company has makes and models of its own. */
  selectCompany(company_id: number): Promise<void> {
    // Goes before the load: until the new list is there, `ids` lets the form's ids through, and
    // those would be of the former company.
    this.choose(null, null);
    return this.load(company_id);
  }

  load(company_id: number): Promise<void> {
    this.brands = brandsOf(company_id);
    return this.reload();
  }

  private choose(brand_id: Value | null, model_id: Value | null): void {
    this.form.set('device_brand_id', brand_id);
    this.form.set('device_model_id', model_id);
  }

  get list(): Brand[] {
    return this.brands.value ?? [];
  }

  get brand_index(): number | null {
    return positionOf(this.list, this.form.values.device_brand_id);
  }

  get models(): BrandModel[] {
    return this.brand_index === null ? [] : (this.list[this.brand_index].models ?? []);
  }

  get model_index(): number | null {
    return positionOf(this.models, this.form.values.device_model_id);
  }

  selectBrand(position: number): void {
    // Models belong to one brand, so the model goes with each choice of a brand, even of the same
    // one.
    this.choose(this.list[position].id, null);
  }

  selectModel(position: number): void {
    this.form.set('device_model_id', this.models[position].id);
  }

  /** Without the list nobody knows better than the order itself. */
  get ids(): { device_brand_id: number | null; device_model_id: number | null } {
    const { device_brand_id, device_model_id } = this.form.values;
    // With a list, an id that has no position in it becomes null; without one it stays. So 7 gives
    // null when the loaded list lacks it, but 7 while there is no list. A 0 becomes null too.
    const kept = (id: Value | null, position: number | null) =>
      this.brands.value && position === null ? null : whole(id) || null;
    return {
      device_brand_id: kept(device_brand_id, this.brand_index),
      device_model_id: kept(device_model_id, this.model_index),
    };
  }
}
