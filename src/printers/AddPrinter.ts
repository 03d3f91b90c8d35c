import { makeAutoObservable, runInAction } from 'mobx';
import { isSet, whole } from '../api/answers';
import type { Printer } from '../api/pos';
import { addPrinter, type PrinterForm, type PrinterLists, type PrinterRow } from '../api/printer';
import { Form } from '../core/Form';
import { router } from '../core/router';
import { storedCompanies } from '../core/session';
import { tell, toast } from '../platform/dialogs';
import { searchPrinters } from '../platform/printing';
import type { FoundPrinter } from '../platform/printing/paper';
import { sampleSale } from '../printing/testPaper';
import { isCount, testPrint, usualCount } from './testPrint';

const positionOf = (list: readonly { id: number }[], id: unknown): number =>
  Math.max(
    0,
    list.findIndex((entry) => whole(entry.id) === whole(id)),
  );

/** Positions in their lists; the first type is Bluetooth, the second a network printer. */
function valuesOf(printer: PrinterRow | null, lists: PrinterLists) {
  const printer_size_index = positionOf(lists.printer_size, printer?.printer_size_id);
  const own = whole(printer?.printer_length) ? String(printer?.printer_length).trim() : '';
  return {
    name: printer?.name ?? '',
    printer_type_index: positionOf(lists.printer_type, printer?.printer_type_id),
    printer_size_index,
    printer_length: own || usualCount(printer_size_index),
    printer_brand_index: positionOf(lists.printer_brand, printer?.bluetooth_printer_brand),
    bluetooth_printer_name: (printer as Partial<PrinterForm> | null)?.bluetooth_printer_name ?? '',
    bluetooth_printer_address: printer?.bluetooth_printer_address ?? '',
    ethernet_printer_ip: printer?.ethernet_printer_ip ?? '',
  };
}

type Values = ReturnType<typeof valuesOf>;

function wrong(values: Values) {
  const bluetooth = values.printer_type_index === 0;
  return {
    name: !values.name.trim(),
    printer_length: !isCount(values.printer_length),
    bluetooth_printer_name: bluetooth && !values.bluetooth_printer_name.trim(),
    bluetooth_printer_address: bluetooth && !values.bluetooth_printer_address.trim(),
    ethernet_printer_ip: !bluetooth && !values.ethernet_printer_ip.trim(),
  };
}

/** A receipt printer, found by Bluetooth or named by its address. */
export class AddPrinter {
  readonly form: Form<Values>;
  searching = false;
  /** What the latest search has found; the list is open while there is something in it. */
  printers: FoundPrinter[] = [];

  constructor(
    readonly printer: PrinterRow | null,
    readonly lists: PrinterLists,
  ) {
    this.form = new Form(valuesOf(printer, lists), wrong);
    makeAutoObservable(this, { form: false, printer: false, lists: false }, { autoBind: true });
  }

  get bluetooth(): boolean {
    return this.form.values.printer_type_index === 0;
  }

  /** Another paper brings its usual count, which can then be changed. */
  selectPaperSize(position: number): void {
    this.form.set('printer_size_index', position);
    this.form.set('printer_length', usualCount(position));
  }

  async search(): Promise<void> {
    if (this.searching) return;
    this.searching = true;
    const { printers, message } = await searchPrinters();
    runInAction(() => {
      this.searching = false;
      this.printers = printers;
    });
    if (message) toast.danger('¡Advertencia!', message);
    else if (printers.length === 0) {
      toast.warning('¡No se encontraron impresoras!', 'Enciéndala, acérquela e intente nuevamente');
    }
  }

  selectPrinter({ name, address }: FoundPrinter): void {
    this.form.set('bluetooth_printer_name', name);
    this.form.set('bluetooth_printer_address', address);
    this.close();
  }

  close(): void {
    this.printers = [];
  }

  private passes(): boolean {
    const passes = this.form.passes();
    if (!passes) toast.warning('¡Advertencia!', '¡Debe llenar los campos solicitados!');
    return passes;
  }

  private get body(): PrinterForm {
    const { values } = this.form;
    const { printer_size, printer_type, printer_brand } = this.lists;
    return {
      printer_id: this.printer?.id ?? 0,
      name: values.name.trim(),
      printer_size_id: printer_size[values.printer_size_index].id,
      printer_type_id: printer_type[values.printer_type_index].id,
      bluetooth_printer_brand: printer_brand[values.printer_brand_index].id,
      bluetooth_printer_name: values.bluetooth_printer_name.trim(),
      bluetooth_printer_address: values.bluetooth_printer_address.trim(),
      bluetooth_printer_logo: isSet(this.printer?.bluetooth_printer_logo) ? 1 : 0,
      ethernet_printer_ip: values.ethernet_printer_ip.trim(),
      printer_length: values.printer_length.trim(),
    };
  }

  /** With what stands in the form, saved or not. */
  async test(): Promise<void> {
    if (!this.passes()) return;
    const { printer_id: id, name, ...fields } = this.body;
    const printer: Printer = { id, ...fields };
    await testPrint(printer, name, sampleSale(storedCompanies()[0]));
  }

  async addPrinter(): Promise<void> {
    if (this.form.locked || !this.passes()) return;
    const saved = await this.form.save({
      title: 'Guardando impresora',
      send: () => addPrinter(this.body),
      refused: () => toast.danger('¡Error al guardar la impresora!', 'Intente nuevamente'),
    });
    if (saved === undefined) return;
    await tell('¡Impresora guardada con éxito!');
    router.back({ refresh: 1 });
  }
}
