/*
 * Holds the state of the form for a receipt printer. `valuesOf` turns a stored row into form
 * values, in which each choice is a position in its list, and the `fields` getter turns the
 * positions back into ids for sending. Checking, testing and saving are left to `PrinterDraft`,
 * which calls back into this class for what is particular to this kind. A Bluetooth search fills
 * `printers` alone; its result reaches the form through `selectPrinter`.
 */
import { makeAutoObservable, runInAction } from 'mobx';
import { isSet, whole } from '../api/answers';
import { addPrinter, getPrinters, type PrinterForm, type PrinterLists, type PrinterRow } from '../api/printer';
import { positionOf } from '../core/positions';
import { storedCompanies } from '../core/session';
import { toast } from '../platform/dialogs';
import { searchPrinters } from '../platform/printing';
import type { FoundPrinter } from '../platform/printing/paper';
import { sampleSale } from '../printing/testPaper';
import { PrinterDraft, usualCount } from './PrinterDraft';

/** Positions in their lists; the first type is Bluetooth, the second a network printer. */
function valuesOf(printer: PrinterRow | null, lists: PrinterLists) {
  // A size that is missing or not in the list falls back to position 0. The usual count follows
  // from that: with no length of its own, such a printer starts at '32', and one at any other
  // position at '48'.
  const printer_size_index = positionOf(lists.printer_size, printer?.printer_size_id) ?? 0;
  const own = whole(printer?.printer_length) ? String(printer?.printer_length).trim() : '';
  return {
    name: printer?.name ?? '',
    printer_type_index: positionOf(lists.printer_type, printer?.printer_type_id) ?? 0,
    printer_size_index,
    printer_length: own || usualCount(printer_size_index),
    printer_brand_index: positionOf(lists.printer_brand, printer?.bluetooth_printer_brand) ?? 0,
    bluetooth_printer_name: (printer as Partial<PrinterForm> | null)?.bluetooth_printer_name ?? '',
    bluetooth_printer_address: printer?.bluetooth_printer_address ?? '',
    ethernet_printer_ip: printer?.ethernet_printer_ip ?? '',
  };
}

type Values = ReturnType<typeof valuesOf>;

/** Only the chosen way to the printer must be known. */
function wrong({ printer_type_index, ...values }: Values) {
  const bluetooth = printer_type_index === 0;
  return {
    bluetooth_printer_name: bluetooth && !values.bluetooth_printer_name.trim(),
    bluetooth_printer_address: bluetooth && !values.bluetooth_printer_address.trim(),
    ethernet_printer_ip: !bluetooth && !values.ethernet_printer_ip.trim(),
  };
}

/** A receipt printer, found by Bluetooth or named by its address. */
export class AddPrinter {
  readonly draft: PrinterDraft<Values, PrinterForm>;
  searching = false;
  /** What the latest search has found; the list is open while there is something in it. */
  printers: FoundPrinter[] = [];

  constructor(
    readonly printer: PrinterRow | null,
    readonly lists: PrinterLists,
  ) {
    this.draft = new PrinterDraft({
      printer_id: printer?.id,
      values: valuesOf(printer, lists),
      // Stored rows go through the same lists as the form, so the draft can compare the two
      // position by position when it looks for a printer that was already saved.
      valuesOf: (stored: PrinterRow) => valuesOf(stored, lists),
      check: wrong,
      incomplete: '¡Debe llenar los campos solicitados!',
      // Must stay a function: the getter reads `this.draft`, which is not assigned yet at this
      // point, and each test or save needs the values of that moment.
      fields: () => this.fields,
      send: addPrinter,
      lists: () => [() => getPrinters()],
      sample: sampleSale(storedCompanies()[0]),
    });
    // `autoBind` lets methods be passed on as bare handlers, as the screen does with `close`.
    makeAutoObservable(this, { draft: false, printer: false, lists: false }, { autoBind: true });
  }

  get form() {
    return this.draft.form;
  }

  get bluetooth(): boolean {
    return this.form.values.printer_type_index === 0;
  }

  async search(): Promise<void> {
    if (this.searching) return;
    this.searching = true;
    const { printers, message } = await searchPrinters();
    // After the await the code no longer runs inside the action, so the changes need one of their
    // own.
    runInAction(() => {
      this.searching = false;
      this.printers = printers;
    });
    // A message from the search takes precedence over the warning that nothing was found.
    if (message) toast.danger('¡Advertencia!', message);
    else if (printers.length === 0) {
      toast.warning('¡No se encontraron impresoras!', 'Enciéndala, acérquela e intente nuevamente');
    }
  }

  selectPrinter({ name, address }: FoundPrinter): void {
    this.form.set('bluetooth_printer_name', name);
    this.form.set('bluetooth_printer_address', address);
    // Emptying the list is what closes the dialog; there is no separate flag for it.
    this.close();
  }

  close(): void {
    this.printers = [];
  }

  /**
   * Values of both connections are sent, whichever is chosen. The logo has no field in the form
   * and is carried over from the stored printer as 1 or 0. Each list needs at least one row, since
   * position 0 is the fallback.
   */
  private get fields(): PrinterForm {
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
}
