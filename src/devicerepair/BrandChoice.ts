import { makeAutoObservable, observableRef } from 'mobx';
import { asList, whole } from '../api/answers';
import { type Brand, type BrandModel, getBrands } from '../api/brand';
import type { DeviceRepairOrder } from '../api/deviceRepair';
import type { Value } from '../api/pos';
import { Load } from '../core/Load';
import { waiting } from '../platform/dialogs';

const positionOf = (list: readonly BrandModel[], wanted: Value | null): number | null => {
  const position = list.findIndex(({ id }) => whole(id) === whole(wanted));
  return position < 0 ? null : position;
};

const brandsOf = (company_id: number) => new Load(async () => asList<Brand>(await getBrands(company_id, '')));

/** Make and model of a device. They are kept by their ids: a list that comes anew, or not at all, changes neither. */
export class BrandChoice {
  brands: Load<Brand[]>;
  private brand_id: Value | null;
  private model_id: Value | null;

  constructor(company_id: number, order: DeviceRepairOrder | null) {
    this.brands = brandsOf(company_id);
    this.brand_id = order?.device_brand_id ?? null;
    this.model_id = order?.device_model_id ?? null;
    makeAutoObservable(this, { brands: observableRef }, { autoBind: true });
  }

  start(): void {
    void this.brands.start();
  }

  async reload(): Promise<void> {
    await waiting('Obteniendo datos', this.brands.start);
  }

  /** Each company has makes and models of its own. */
  selectCompany(company_id: number): Promise<void> {
    this.brands = brandsOf(company_id);
    this.brand_id = null;
    this.model_id = null;
    return this.reload();
  }

  get list(): Brand[] {
    return this.brands.value ?? [];
  }

  get brand_index(): number | null {
    return positionOf(this.list, this.brand_id);
  }

  get models(): BrandModel[] {
    return this.brand_index === null ? [] : (this.list[this.brand_index].models ?? []);
  }

  get model_index(): number | null {
    return positionOf(this.models, this.model_id);
  }

  selectBrand(position: number): void {
    this.brand_id = this.list[position].id;
    this.model_id = null;
  }

  selectModel(position: number): void {
    this.model_id = this.models[position].id;
  }

  /** Without the list nobody knows better than the order itself. */
  get ids(): { device_brand_id: number | null; device_model_id: number | null } {
    const kept = (id: Value | null, position: number | null) =>
      this.brands.value && position === null ? null : whole(id) || null;
    return {
      device_brand_id: kept(this.brand_id, this.brand_index),
      device_model_id: kept(this.model_id, this.model_index),
    };
  }
}
