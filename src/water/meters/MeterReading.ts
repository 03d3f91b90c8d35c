import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { sleep } from '../../core/dates';
import { namesIn } from '../../core/text';
import { isPrivate } from '../../platform/database';
import { tell, toast } from '../../platform/dialogs';
import { network } from '../../platform/network';
import { Download } from './Download';
import { Houses } from './Houses';
import { ReadingForm } from './ReadingForm';
import {
  createTable,
  deleteMeasureData,
  getCustomerRows,
  getReading,
  getReadingRows,
  getZoneRows,
  type ReadingRow,
  Sync,
  type ZoneRow,
} from './store';
import { fresh, tellStoreTrouble } from './trouble';
import { upload, waits } from './Upload';

/** Milliseconds that the lists wait after a save. */
const REST = 150;

/** From house to house: the zone, its form, who was read and who is still to be read. */
export class MeterReading {
  loading = true;
  /** The device's store can't be read. */
  failed = false;
  /** No window of this kind keeps anything. */
  isPrivate = false;
  /** 0 readings done, 1 pending subscribers. */
  tab_index = 0;
  zones: ZoneRow[] = [];
  zone_index = 0;
  register_measurement: ReadingRow[] = [];
  /** Who is still to be read. */
  readonly customers = new Houses();
  readonly form = new ReadingForm(
    () => this.zone,
    this.customers,
    () => void this.followSave(),
  );
  readonly download = new Download(() => this.onChangeZone(0));
  private asked = 0;

  constructor() {
    makeAutoObservable<this, 'asked'>(
      this,
      {
        zones: observableRef,
        register_measurement: observableRef,
        customers: false,
        form: false,
        download: false,
        asked: false,
      },
      { autoBind: true },
    );
  }

  get zone(): ZoneRow | undefined {
    return this.zones[this.zone_index];
  }

  /** Some reading of the zone is still to be sent. */
  get getSync(): boolean {
    return this.register_measurement.some(waits);
  }

  /** Opens the lists; until the answered function is called they follow what an upload brings. */
  start(): () => void {
    void this.open();
    const stops = [
      reaction(
        () => upload.written,
        () => this.reload(),
        { delay: 300 },
      ),
      reaction(
        () => fresh.starts,
        () => this.onChangeZone(0),
      ),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }

  async open(): Promise<void> {
    this.failed = false;
    this.loading = true;
    try {
      await createTable();
      await this.showRegister();
    } catch (error) {
      runInAction(() => {
        this.failed = true;
        this.isPrivate = isPrivate(error);
      });
      if (!this.isPrivate && (await tellStoreTrouble(error))) return this.open();
    }
    runInAction(() => (this.loading = false));
  }

  /** Brings all lists up to date, the pending one from its first page, with what was searched for. */
  async showRegister(): Promise<void> {
    this.asked += 1;
    const own = this.asked;
    const zones = await getZoneRows();
    const zone = zones[this.zone_index];
    const readings = zone ? await getReadingRows(zone.zone_id) : [];
    // Only a download changes them.
    const customers = this.customers.all ?? (zone ? await getCustomerRows(zone.zone_id) : []);
    if (own !== this.asked) return;
    runInAction(() => {
      this.zones = zones;
      this.register_measurement = readings;
      this.customers.show(customers, readings);
    });
  }

  selectTab(index: number): void {
    this.tab_index = index;
  }

  onChangeZone(position: number): void {
    this.form.deleteCustomer();
    this.zone_index = position;
    this.customers.forget();
    this.reload();
  }

  /** Whoever types the next house goes first. */
  private async followSave(): Promise<void> {
    this.customers.search = '';
    await sleep(REST);
    this.reload();
  }

  private reload(): void {
    this.showRegister().catch(tellStoreTrouble);
  }

  /** "Editar" */
  edit(reading: ReadingRow): void {
    if (!isOpen(reading)) return;
    this.form.setCustomer(reading);
  }

  async deleteMeasure({ id }: ReadingRow): Promise<void> {
    try {
      // The list hears a moment later what was sent.
      const stored = await getReading(id);
      if (stored && !isOpen(stored)) return;
      await deleteMeasureData(id);
      await this.showRegister();
    } catch (error) {
      await tellStoreTrouble(error);
    }
  }

  async upload(company_id: number): Promise<void> {
    if (!this.zone || !this.getSync) {
      const left = this.zones.filter(({ waiting }) => waiting > 0).map(({ name, waiting }) => `${name} (${waiting})`);
      return tell(
        '¡No tiene mediciones para actualizar!',
        left.length > 0
          ? `Quedan lecturas sin enviar en otras zonas: ${namesIn(left, 10)}`
          : 'Debe de tener al menos una medición sin registar para poder actualizar datos',
      );
    }
    if (!network.online) {
      return tell('¡No tiene conexión a internet!', 'Debe de tener conexión a internet para actualizar la información');
    }
    await upload.run(this.zone.zone_id, company_id).catch(tellStoreTrouble);
  }
}

/** False for a reading that the back end has, or that is on its way there, which is told. */
function isOpen({ is_sync }: Pick<ReadingRow, 'is_sync'>): boolean {
  if (is_sync === Sync.SAVED || is_sync === Sync.EXISTS) {
    toast.warning('¡Advertencia!', '¡Lectura ya ha sido sincronizada!');
    return false;
  }
  return !upload.refuses();
}
