import { makeAutoObservable, observableRef } from 'mobx';
import { whole } from '../api/answers';
import type { Customer } from '../api/pos';
import type { Company } from '../api/session';
import type { RepairOrder } from '../api/workshop/records';
import { Load } from '../core/Load';
import { attachClient } from '../workshop/client';
import { queueOfOrder } from '../workshop/order';
import type { Page } from '../workshop/reception/Reception';
import { packagesFor, WashPackage } from './WashPackage';

/** Whose car it is, and what is to be done on it. */
export class PackageChoice implements Page {
  packages?: Load<WashPackage[]>;
  show_customer = false;
  private style_id = 0;
  /** Those offered until the next ones are there; null before the first. */
  private before: WashPackage[] | null = null;
  /** Body of the car when it was opened: packages for it may be on the order already. */
  private readonly opened: number;

  constructor(
    private readonly order: RepairOrder,
    readonly company: Company,
    readonly next: () => void,
  ) {
    this.opened = this.body;
    makeAutoObservable<this, 'order' | 'style_id' | 'before' | 'opened'>(
      this,
      {
        packages: observableRef,
        order: false,
        company: false,
        next: false,
        style_id: false,
        before: false,
        opened: false,
      },
      { autoBind: true },
    );
  }

  private get body(): number {
    return whole(this.order.vehicle.style_id) || 0;
  }

  private get offered(): WashPackage[] | null {
    return this.packages?.value ?? this.before;
  }

  /**
   * Another body has other packages, and another device may have chosen some. What was chosen for the body before is
   * still on the order, and stays in sight.
   */
  shown(): void {
    const style_id = this.body;
    if (!this.packages?.value || style_id !== this.style_id) {
      this.before = this.offered;
      this.style_id = style_id;
      this.packages = new Load(() => this.load(style_id));
    }
    void this.packages.start();
  }

  private async load(style_id: number): Promise<WashPackage[]> {
    const { opened } = this;
    const before = this.offered ?? (opened && opened !== style_id ? await this.ask(opened) : []);
    await Promise.all(before.map((one) => one.settled()));
    const offers = await this.ask(style_id);
    const left = before.filter(({ offer, chosen }) => chosen.value && !offers.some((one) => one.offer.id === offer.id));
    return [...left, ...offers];
  }

  private async ask(style_id: number): Promise<WashPackage[]> {
    const offers = await queueOfOrder(this.order).read(() => packagesFor(this.order, style_id));
    return offers.map((offer) => new WashPackage(this.order, style_id, offer));
  }

  showCustomer(show: boolean): void {
    this.show_customer = show;
  }

  selectCustomer(customer: Customer): Promise<void> {
    this.show_customer = false;
    return attachClient(this.order, { ...customer, whatsapp_number: customer.phone });
  }

  async save(): Promise<boolean> {
    const settled = await Promise.all((this.offered ?? []).map((offered) => offered.settled()));
    return settled.every(Boolean);
  }
}
