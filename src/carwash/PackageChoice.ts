import { makeAutoObservable, observableRef } from 'mobx';
import { whole } from '../api/answers';
import type { Customer } from '../api/pos';
import type { Company } from '../api/session';
import type { RepairOrder } from '../api/workshop/records';
import { Load } from '../core/Load';
import { attachClient } from '../workshop/client';
import type { Page } from '../workshop/reception/Reception';
import { packagesFor, WashPackage } from './WashPackage';

/** Whose car it is, and what is to be done on it. */
export class PackageChoice implements Page {
  packages?: Load<WashPackage[]>;
  show_customer = false;
  private style_id = 0;
  /** Those offered until the next ones are there. */
  private before: WashPackage[] = [];

  constructor(
    private readonly order: RepairOrder,
    readonly company: Company,
    readonly next: () => void,
  ) {
    makeAutoObservable<this, 'order' | 'style_id' | 'before'>(
      this,
      { packages: observableRef, order: false, company: false, next: false, style_id: false, before: false },
      { autoBind: true },
    );
  }

  private get offered(): WashPackage[] {
    return this.packages?.value ?? this.before;
  }

  /** Another body has other packages. What was chosen for the one before is still on the order, and stays in sight. */
  shown(): void {
    const style_id = whole(this.order.vehicle.style_id) || 0;
    if (this.packages?.value && style_id === this.style_id) return;
    const before = this.offered;
    this.before = before;
    this.style_id = style_id;
    this.packages = new Load(() => this.load(style_id, before));
    void this.packages.start();
  }

  private async load(style_id: number, before: WashPackage[]): Promise<WashPackage[]> {
    // What is still on its way would not be marked.
    await Promise.all(before.map((offered) => offered.settled()));
    const offers = await packagesFor(this.order, style_id);
    const left = before.filter(({ offer, chosen }) => chosen.value && !offers.some(({ id }) => id === offer.id));
    return [...left, ...offers.map((offer) => new WashPackage(this.order, style_id, offer))];
  }

  showCustomer(show: boolean): void {
    this.show_customer = show;
  }

  selectCustomer(customer: Customer): Promise<void> {
    this.show_customer = false;
    return attachClient(this.order, { ...customer, whatsapp_number: customer.phone });
  }

  async save(): Promise<boolean> {
    const settled = await Promise.all(this.offered.map((offered) => offered.settled()));
    return settled.every(Boolean);
  }
}
