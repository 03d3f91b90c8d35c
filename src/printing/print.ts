import { isSet, whole } from '../api/answers';
import { UploadPaths } from '../api/paths';
import type { Printer } from '../api/pos';
import { preferences } from '../platform/preferences';
import { printPaper } from '../platform/printing';
import type { PaperLine, PrintResult } from '../platform/printing/paper';
import { receiptLines } from './receipt';
import type { Receipt } from './template';

const BLUETOOTH = 1;
export const NETWORK = 2;

export const isNarrow = (printer: Pick<Printer, 'printer_size_id'>): boolean => isSet(printer.printer_size_id);

/** The printer's own count, or what its paper holds. */
export const charactersPerLine = (printer: Pick<Printer, 'printer_size_id' | 'printer_length'>): number =>
  Math.max(0, whole(printer.printer_length)) || (isNarrow(printer) ? 32 : 48);

/** Whether it is a printer for receipts; any other prints pages or nothing. */
export const isReceiptPrinter = ({ printer_type_id }: Printer): boolean =>
  [BLUETOOTH, NETWORK].includes(whole(printer_type_id));

/** Lays lines out for a printer and prints them. Always answers. */
export function printLines(
  printer: Printer,
  layOut: (columns: number) => PaperLine[],
  logo?: string,
): Promise<PrintResult> {
  const columns = charactersPerLine(printer);
  const paper = { columns, narrow: isNarrow(printer), lines: layOut(columns), logo };
  return whole(printer.printer_type_id) === NETWORK
    ? printPaper(paper, { kind: 'network', address: (printer.ethernet_printer_ip ?? '').trim() })
    : printPaper(paper, { kind: 'bluetooth', address: (printer.bluetooth_printer_address ?? '').trim() });
}

/** Prints the receipt of a sale, a proforma or a payment from its record. */
export function printReceipt(record: Receipt, printer: Printer): Promise<PrintResult> {
  // A company that has chosen what its papers show has chosen this too.
  const wanted = record.template ? record.template.show_company_logo : printer.bluetooth_printer_logo;
  const picture = isSet(wanted) && record.company_image;
  const logo = picture ? preferences.get<string>('api_image') + UploadPaths.COMPANY_URL + picture : undefined;
  return printLines(printer, (columns) => receiptLines(record, columns), logo);
}
