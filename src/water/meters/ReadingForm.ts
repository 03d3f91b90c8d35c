import { makeAutoObservable, observableRef } from 'mobx';
import { quantityText } from '../../core/shown';
import { amountIn } from '../../core/typed';
import { ask, dialogs, toast } from '../../platform/dialogs';
import type { Houses } from './Houses';
import {
  type CustomerRow,
  getReading,
  insertMeasure,
  type ReadingRow,
  Sync,
  updateMeasure,
  validateMeasure,
  type ZoneRow,
} from './store';
import { tellStoreTrouble } from './trouble';
import { upload } from './Upload';

const NOBODY: CustomerRow = {
  id: 0,
  meter_number: '',
  name: '',
  identification: '',
  address: '',
  last_measurement_date: '',
  last_mether_cubic: null,
  nise: '',
};

/** Cubic metres in a month that hardly any house uses: more of them are a slip of the finger, or a leak. */
const MUCH = 100;

/** One house: whose meter it is, and what it shows. */
export class ReadingForm {
  client = NOBODY;
  meter_number = '';
  meter_error = false;
  measure = '';
  measure_error = false;
  observation = '';
  /** What was saved last. */
  saved?: { meter_number: string; measure: number } = undefined;
  private busy = false;
  /** What is typed while a reading is being stored. */
  private next_meter = '';
  /** The latest warning in sight: what comes out well takes it back. */
  private warning = 0;
  /** The stored reading that is being corrected. */
  edited?: number = undefined;

  constructor(
    private readonly zone: () => ZoneRow | undefined,
    private readonly customers: Houses,
    private readonly onSaved: () => void,
  ) {
    makeAutoObservable<this, 'zone' | 'customers' | 'onSaved' | 'busy' | 'next_meter' | 'warning'>(
      this,
      {
        client: observableRef,
        saved: observableRef,
        zone: false,
        customers: false,
        onSaved: false,
        busy: false,
        next_meter: false,
        warning: false,
      },
      { autoBind: true },
    );
  }

  private warn(text: string): void {
    toast.warning('¡Advertencia!', text);
    this.warning = dialogs.toasts[0].id;
  }

  get chosen(): boolean {
    return !!this.client.meter_number;
  }

  /** Since the last reading; nothing while one of the two is missing. */
  get consumption(): number | undefined {
    const used = amountIn(this.measure) - (this.client.last_mether_cubic ?? Number.NaN);
    return Number.isNaN(used) ? undefined : used;
  }

  /** The cursor goes on a moment after Enter: what is typed until then belongs to the next field. */
  setMeter(text: string): void {
    if (this.chosen) this.setMeasure(this.measure + text.slice(this.meter_number.length));
    else {
      this.meter_number = text;
      this.meter_error = false;
    }
  }

  setMeasure(text: string): void {
    if (!this.chosen) this.setMeter(this.meter_number + text);
    else if (this.busy) this.next_meter += text.slice(this.measure.length);
    else {
      this.measure = text;
      this.measure_error = false;
    }
  }

  setObservation(text: string): void {
    this.observation = text;
  }

  searchCustomer(): void {
    if (this.chosen) return;
    const wanted = this.meter_number.trim();
    const found = this.customers.byMeter(wanted);
    if (found) this.selectCustomer(found);
    else if (!this.zone()) this.warn('¡No tiene datos registrados!');
    else {
      this.meter_error = true;
      if (wanted) this.warn('¡No hay abonados con ese numero de medidor!');
    }
  }

  selectCustomer(client: CustomerRow): void {
    this.show(this.customers.known(client));
  }

  private show(client: CustomerRow): void {
    // What was typed belongs to the meter that it was read from.
    if (client.id !== this.client.id || this.edited) this.deleteCustomer();
    this.client = client;
    this.meter_number = client.meter_number ?? '';
    dialogs.hide(this.warning);
  }

  /** A stored reading, to be corrected. */
  setCustomer(reading: ReadingRow): void {
    const { customer_id, customer_name, customer_identification, customer_address, ...same } = reading;
    const client = {
      ...same,
      id: customer_id,
      name: customer_name,
      identification: customer_identification,
      address: customer_address,
    };
    this.show(this.customers.known(client, reading.date));
    this.edited = reading.id;
    this.measure = String(reading.measure);
    this.measure_error = false;
    this.observation = reading.observation ?? '';
  }

  deleteCustomer(): void {
    this.edited = undefined;
    this.client = NOBODY;
    this.meter_number = '';
    this.meter_error = false;
    this.measure = '';
    this.measure_error = false;
    this.observation = '';
  }

  async addRegister(): Promise<void> {
    const measure = amountIn(this.measure);
    const zone = this.zone();
    if (this.busy) return;
    if (!zone || Number.isNaN(measure)) {
      this.measure_error = true;
      return;
    }
    if ((this.consumption ?? 0) < 0) {
      this.measure_error = true;
      return this.warn('¡La lectura alctual no puede ser menor a la lectura anterior!');
    }
    this.busy = true;
    this.next_meter = '';
    const { client } = this;
    try {
      if ((await this.isMeant()) && (await this.addMeasure(zone.zone_id, measure))) this.finish(client, measure);
    } catch (error) {
      await tellStoreTrouble(error);
    } finally {
      this.busy = false;
    }
  }

  private async isMeant(): Promise<boolean> {
    const { consumption = 0 } = this;
    if (consumption <= MUCH) return true;
    const used = `Son ${quantityText(consumption)} m³ más que en la última medición`;
    return ask('¿Es correcta la lectura?', used, 'Guardar', 'Corregir');
  }

  /** True when the reading is stored. */
  private async addMeasure(zone_id: number, measure: number): Promise<boolean> {
    const { client, observation, edited } = this;
    let known = edited && (await getReading(edited));
    if (!known) {
      if (await insertMeasure(zone_id, client, measure, observation)) return true;
      known = await validateMeasure(zone_id, client.meter_number ?? '');
    }
    if (!known) return false;
    if (known.is_sync === Sync.SAVED || known.is_sync === Sync.EXISTS) {
      this.warn('¡El registro ya fue sincronizado y no puede ser editado!');
      this.deleteCustomer();
      return false;
    }
    if (upload.refuses()) return false;
    if (!(await ask('¡Este medidor ya fue registrado!', '¿Desea actualizar la información?', 'Actualizar')))
      return false;
    // Whoever came by the number of the meter hasn't seen the note that is there.
    await updateMeasure(known.id, measure, edited || observation.trim() ? observation : null);
    return true;
  }

  private finish(client: CustomerRow, measure: number): void {
    dialogs.hide(this.warning);
    this.saved = { meter_number: client.meter_number ?? '', measure };
    // Somebody in a hurry may be at another house by now.
    if (this.client === client) {
      this.deleteCustomer();
      this.meter_number = this.next_meter;
    }
    this.onSaved();
  }
}
