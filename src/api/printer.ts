import type { Flag, KitchenPrinter, Printer } from './pos';
import type { Choice } from './reference';
import { form, inOrder, keysOf, request, send } from './request';
import { RouteNames } from './routes';

/** A receipt printer in the list; id 0 stands for A4 pages through the system dialog. */
export interface PrinterRow extends Printer {
  name: string;
  in_use: Flag;
  /** What the list says of it. */
  printer_type?: string | null;
  printer_size?: string | null;
}

export interface CommandPrinterRow extends KitchenPrinter {
  name: string;
  company_id: number;
  printer_type?: string | null;
  printer_size?: string | null;
}

/** A category of a kitchen printer's company; the printer prints the selected ones. */
export interface CommandCategory {
  id: number;
  name: string;
  is_selected: Flag;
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

/** What a template shows or hides. */
export type TemplateFlag =
  | 'show_company_logo'
  | 'show_invoice_label'
  | 'show_invoice_type'
  | 'show_company_name'
  | 'show_aditional_data'
  | 'show_ced_juridical'
  | 'show_company_phone'
  | 'show_company_email'
  | 'show_company_address'
  | 'show_invoice_date'
  | 'show_invoice_time'
  | 'show_invoice_prefix'
  | 'show_seller'
  | 'show_customer_name'
  | 'show_customer_identification'
  | 'show_customer_phone'
  | 'show_customer_email'
  | 'show_customer_address'
  | 'show_electronic_billing_data'
  | 'show_product_code'
  | 'show_product_unit_price'
  | 'show_product_discount'
  | 'show_product_tax'
  | 'show_product_observation'
  | 'show_invoice_discount'
  | 'show_invoice_tax'
  | 'show_invoice_balance'
  | 'show_currency_type'
  | 'show_currency_exchange'
  | 'show_letter_total'
  | 'show_total_dolar'
  | 'show_qr_code'
  | 'show_sale_observation'
  | 'show_sing'
  | 'show_terms_and_conditions'
  | 'show_restriction'
  | 'show_invoice_legend';

/** What a template says in the company's own words. */
export type TemplateText =
  | 'invoice_label'
  | 'company_name'
  | 'aditional_data'
  | 'ced_juridical_label'
  | 'company_ced_juridical'
  | 'company_main_phone'
  | 'company_second_phone'
  | 'company_cell_phone'
  | 'company_email'
  | 'company_address'
  | 'invoice_prefix'
  | 'terms_and_conditions'
  | 'restriction'
  | 'invoice_legend';

/**
 * How a company's invoices or proformas are printed. It goes back whole, with the fields that this app doesn't know;
 * those it knows may be missing, and a flag may be a text.
 */
export type PrintTemplate = Partial<Record<TemplateFlag, unknown>> &
  Partial<Record<TemplateText, string | null>> & {
    /** Patterns such as "%d-%m-%Y" and "%h:%i %p". */
    invoice_date_format?: string | null;
    invoice_time_format?: string | null;
    /** File name of the logo; only read. */
    company_photo_url?: string | null;
    [other: string]: unknown;
  };

export interface PrinterLists {
  printer_type: Choice[];
  printer_size: Choice[];
  printer_brand: Choice[];
}

export const indexPrinter = request<PrinterLists>('print/indexPrinter');
export const getPrinters = request<PrinterRow[], [company_id?: number]>(RouteNames.GET_PRINTERS, ['company_id']);
export const selectPrinter = request<PrintersAnswer<PrinterRow>, [printer_id: number]>(RouteNames.CHANGE_PRINTER, [
  'printer_id',
]);
export const deletePrinter = request<PrintersAnswer<PrinterRow>, [printer_id: number]>(RouteNames.DELETE_PRINTER, [
  'printer_id',
]);
export const addPrinter = (printer: PrinterForm) =>
  send<unknown>(RouteNames.ADD_PRINTER, inOrder(printer, PRINTER_FORM));

export const getPrintersCommand = request<CommandPrinterRow[], [company_id: number]>(RouteNames.GET_PRINTERS_COMMAND, [
  'company_id',
]);
export const selectPrinterCommand = request<
  PrintersAnswer<CommandPrinterRow>,
  [company_id: number, printer_id: number, is_active: boolean]
>('print/selectPrinterCommand', ['company_id', 'printer_id', 'is_active']);
export const deletePrinterCommand = request<
  PrintersAnswer<CommandPrinterRow>,
  [printer_id: number, company_id: number]
>(RouteNames.DELETE_PRINTER_COMMAND, ['printer_id', 'company_id']);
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
  categories: CommandCategory[];
}>(RouteNames.ADD_PRINTER_COMMAND)([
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
