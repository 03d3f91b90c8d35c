import type { Flag, KitchenPrinter, Printer } from './pos';
import type { Choice } from './reference';
import { form, inOrder, keysOf, request, send } from './request';

/** A receipt printer in the list; id 0 stands for A4 pages through the system dialog. */
export interface PrinterRow extends Printer {
  name: string;
  in_use: Flag;
}

export interface CommandPrinterRow extends KitchenPrinter {
  name: string;
}

export interface PrinterForm {
  printer_id: number;
  name: string;
  printer_size_id: number;
  printer_type_id: number;
  bluetooth_printer_brand: number;
  bluetooth_printer_name: string;
  bluetooth_printer_address: string;
  bluetooth_printer_logo: Flag;
  ethernet_printer_ip: string;
  printer_length: string;
}

const PRINTER_FORM = keysOf<PrinterForm>()([
  'printer_id',
  'name',
  'printer_size_id',
  'printer_type_id',
  'bluetooth_printer_brand',
  'bluetooth_printer_name',
  'bluetooth_printer_address',
  'bluetooth_printer_logo',
  'ethernet_printer_ip',
  'printer_length',
]);

export interface PrintersAnswer<Row> {
  state: unknown;
  printers: Row[];
}

/** A print template; the template screen names its other fields. */
export type PrintTemplate = Record<string, unknown> & { invoice_date_format: string; invoice_time_format: string };

export const indexPrinter = request<{ printer_type: Choice[]; printer_size: Choice[]; printer_brand: Choice[] }>(
  'print/indexPrinter',
);
export const getPrinters = request<PrinterRow[], [company_id?: number]>('print/getPrinters', ['company_id']);
export const selectPrinter = request<PrintersAnswer<PrinterRow>, [printer_id: number]>('print/selectPrinter', [
  'printer_id',
]);
export const deletePrinter = request<PrintersAnswer<PrinterRow>, [printer_id: number]>('print/deletePrinter', [
  'printer_id',
]);
export const addPrinter = (printer: PrinterForm) => send<unknown>('print/addPrinter', inOrder(printer, PRINTER_FORM));

export const getPrintersCommand = request<CommandPrinterRow[], [company_id: number]>('print/getPrintersCommand', [
  'company_id',
]);
export const selectPrinterCommand = request<
  PrintersAnswer<CommandPrinterRow>,
  [company_id: number, printer_id: number, is_active: boolean]
>('print/selectPrinterCommand', ['company_id', 'printer_id', 'is_active']);
export const deletePrinterCommand = request<
  PrintersAnswer<CommandPrinterRow>,
  [printer_id: number, company_id: number]
>('print/deletePrinterCommand', ['printer_id', 'company_id']);
/** Kitchen printers are always network printers. */
export const addPrinterCommand = form<{
  printer_id: number;
  name: string;
  printer_size_id: number;
  printer_type_id: 2;
  bluetooth_printer_name: '';
  bluetooth_printer_address: '';
  ethernet_printer_ip: string;
  printer_length: string;
  company_id: number;
  categories: { id: number; name: string; is_selected: Flag }[];
}>('print/addPrinterCommand')([
  'printer_id',
  'name',
  'printer_size_id',
  'printer_type_id',
  'bluetooth_printer_name',
  'bluetooth_printer_address',
  'ethernet_printer_ip',
  'printer_length',
  'company_id',
  'categories',
]);

export const getPrintersPos = request<
  { printer: Printer | null; printers_command: KitchenPrinter[] },
  [company_id: number]
>('print/getPrintersPos', ['company_id']);
/** Type 1 is the invoice's template, 2 the proforma's. */
export const getPrinterSetting = request<PrintTemplate, [company_id: number, invoice_type: 1 | 2]>(
  'print/getPrinterSetting',
  ['company_id', 'invoice_type'],
);
export const addPrinterSetting = request<unknown, [setting: PrintTemplate]>('print/addPrinterSetting', ['setting']);
