import { makeAutoObservable, observableRef } from 'mobx';
import { asList, whole } from '../../api/answers';
import type { Choice } from '../../api/reference';
import {
  getBrand,
  getFuel,
  getInsuranceContact,
  getInsurancePolicy,
  getModelByBrand,
  getTransmission,
} from '../../api/workshop/orders';
import type { RepairOrder, Vehicle } from '../../api/workshop/records';
import { ITEM_PER_PAGE } from '../../api/workshop/request';
import { Load } from '../../core/Load';
import { PagedList } from '../../core/PagedList';
import { moneyMark } from '../../core/typed';
import { toast } from '../../platform/dialogs';
import { saveVehicle } from '../order';
import { mayRename } from './knownVehicle';
import type { Page } from './Reception';

const OLDEST = 1962;

/** From next year's models down. */
const yearsOf = (now: Date): Choice[] =>
  Array.from({ length: now.getFullYear() + 2 - OLDEST }, (_, back) => {
    const year = now.getFullYear() + 1 - back;
    return { id: year, name: String(year) };
  });

const listOf = (ask: () => Promise<unknown>) => new Load(async () => asList<Choice>(await ask()));

/** A catalogue too long for one answer, open over the page. */
export interface Picker {
  title: string;
  empty: string;
  list: PagedList<Choice>;
  /** The id of what is chosen already. */
  chosen: unknown;
  select: (choice: Choice) => void;
}

const isSame = (one: unknown, other: unknown) => whole(one) === whole(other);

/** What is known of a vehicle, what its gauges show, and who insures it. */
export class VehicleDetails implements Page {
  readonly years = yearsOf(new Date());
  readonly transmissions = listOf(getTransmission);
  readonly fuels = listOf(getFuel);
  readonly insurers = listOf(getInsurancePolicy);
  /** Those of the insurer chosen now. */
  contacts: Load<Choice[]>;
  picker: Picker | null = null;
  /** A plate that is not the vehicle's yet: it may be another client's car that would get it. */
  private typed: string | null = null;
  /** Amounts that can't be read, as they were typed: the order has none then. */
  readonly unread = { deductible: '', demerito: '' };

  constructor(
    private readonly order: RepairOrder,
    /** Only plate, year, brand and model. */
    readonly brief = false,
  ) {
    this.contacts = this.contactsOf(order.vehicle.insurance_policy_id);
    makeAutoObservable<this, 'order'>(
      this,
      {
        order: false,
        years: false,
        transmissions: false,
        fuels: false,
        insurers: false,
        contacts: observableRef,
        picker: observableRef,
      },
      { autoBind: true },
    );
  }

  private contactsOf(insurer: unknown) {
    return listOf(() => getInsuranceContact(whole(insurer) || 0));
  }

  shown(): void {
    if (this.brief) return;
    for (const list of [this.transmissions, this.fuels, this.insurers, this.contacts]) {
      if (!list.value) void list.start();
    }
  }

  get plaque(): string {
    return this.typed ?? this.order.vehicle.plaque ?? '';
  }

  typePlaque(plaque: string): void {
    this.typed = plaque;
  }

  /** The order holds what is typed at once; it is sent when the page is left. */
  set(change: Partial<Vehicle>): void {
    Object.assign(this.order.vehicle, change);
  }

  typePaid(name: 'deductible' | 'demerito', text: string): void {
    const wrong = !!moneyMark(text);
    this.unread[name] = wrong ? text : '';
    this.set({ [name]: wrong ? '' : text });
  }

  setOrder(change: Partial<RepairOrder>): void {
    Object.assign(this.order, change);
  }

  setKilometers(text: string): void {
    const digits = text.replace(/\D/g, '');
    this.order.kilometers = digits ? Number(digits) : null;
  }

  selectTransmission({ id }: Choice): void {
    this.set({ vehicle_transmission: { ...this.order.vehicle.vehicle_transmission, id } });
  }

  selectFuel({ id }: Choice): void {
    this.set({ vehicle_fuel: { ...this.order.vehicle.vehicle_fuel, id } });
  }

  /** A contact stays only where the new insurer has the same one. */
  async selectInsurancePolicy({ id }: Choice): Promise<void> {
    const { vehicle } = this.order;
    if (isSame(vehicle.insurance_policy_id, id)) return;
    const before = vehicle.insurance_contact_id;
    this.set({ insurance_policy_id: id, insurance_contact_id: 0 });
    this.contacts = this.contactsOf(id);
    const contacts = await this.contacts.start();
    const kept = contacts?.some((contact) => isSame(contact.id, before)) && isSame(vehicle.insurance_policy_id, id);
    if (kept && !vehicle.insurance_contact_id) this.set({ insurance_contact_id: before });
  }

  pickBrand(): void {
    this.pick({
      title: 'Seleccione marca',
      empty: 'No hay marcas registrados',
      list: new PagedList({
        items: ITEM_PER_PAGE,
        load: async (search, page) => asList<Choice>(await getBrand(search, page)),
        onLastPage: () => toast.note('¡No hay mas marcas que mostrar!'),
      }),
      chosen: this.order.vehicle.brand_id,
      select: ({ id, name }) => this.set({ brand_id: id, brand_name: name, model_id: 0, model_name: '' }),
    });
  }

  pickModel(): void {
    const brand_id = whole(this.order.vehicle.brand_id) || 0;
    this.pick({
      title: 'Seleccione modelo',
      empty: 'No hay modelos registrados',
      list: new PagedList({
        items: ITEM_PER_PAGE,
        load: async (search, page) => asList<Choice>(await getModelByBrand(brand_id, search, page)),
        onLastPage: () => toast.note('¡No hay mas modelos que mostrar!'),
      }),
      chosen: this.order.vehicle.model_id,
      select: ({ id, name }) => this.set({ model_id: id, model_name: name }),
    });
  }

  private pick(picker: Picker): void {
    this.picker = picker;
    void picker.list.start();
  }

  select(choice: Choice): void {
    this.picker?.select(choice);
    this.closePicker();
  }

  closePicker(): void {
    this.picker = null;
  }

  async save(): Promise<boolean> {
    const { typed, order } = this;
    const renamed = typed !== null && (await mayRename(order, typed));
    const stored = await saveVehicle(order, renamed ? { plaque: typed } : {});
    if (stored) this.settle(typed);
    return stored;
  }

  /** Another one may have been typed meanwhile. */
  private settle(typed: string | null): void {
    if (this.typed === typed) this.typed = null;
  }
}
