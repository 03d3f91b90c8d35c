import { asRecord, whole } from '../api/answers';
import type { Flag, Printer } from '../api/pos';
import type { TicketPrintRecord } from '../api/print';
import { getInvoicePdf, getSale, getSalePrint, type SaleDocument, type SalePdf } from '../api/saleDocument';
import { toast } from '../platform/dialogs';
import { printPage } from '../platform/printing';
import { sharePdf } from '../platform/sharing';
import { get_A4_sale_invoice } from './invoicePage';
import { isReceiptPrinter, printReceipt } from './print';

/** A registered sale, or a payment on a credit sale. */
export interface Registered {
  /** Of the sale, or of the payment. */
  id: number;
  /** 1 a sale, 2 a payment. */
  pay_type: Flag;
  is_order?: Flag;
  /** The credit sale that the payment was made on. */
  sale_id?: number;
}

export interface Printout {
  /**
   * `receipt`: it came out. `page`: the system's print dialog was open and is closed again. `failed`: nothing came
   * out. `none`: there is no printer to print on, and the person has been told.
   */
  state: 'receipt' | 'page' | 'failed' | 'none';
  /** Why it failed; else empty. */
  message: string;
}

/** Prints on the company's printer, whatever kind it is. Throws when the back end doesn't hand the document over. */
export async function printSale(registered: Registered, printer: Printer | null | 0): Promise<Printout> {
  if (printer && whole(printer.id) === 0) return printInvoicePage(registered);
  if (!printer || !isReceiptPrinter(printer)) {
    toast.warning('¡No posee impresoras vinculadas!', 'Diríjase a configuración de impresoras');
    return { state: 'none', message: '' };
  }
  const { id, pay_type, is_order } = registered;
  const record = asRecord<TicketPrintRecord>(await getSalePrint(id, pay_type, is_order), 'sale_total');
  const { printed, message } = await printReceipt(record, printer);
  return { state: printed ? 'receipt' : 'failed', message };
}

async function printInvoicePage({ id, pay_type, sale_id = id }: Registered): Promise<Printout> {
  const isSale = whole(pay_type) === 1;
  const document = asRecord<SaleDocument>(await getSale(isSale ? id : sale_id), 'sale');
  const { printed, message } = await printPage(
    get_A4_sale_invoice(isSale ? document : withFirst(id, document), pay_type),
  );
  return { state: printed ? 'page' : 'failed', message };
}

/** The page shows the first payment of its sale, and another register may have taken a later one. */
function withFirst(payment_id: number, document: SaleDocument): SaleDocument {
  const payments = document.sale.balance_list ?? [];
  const own = payments.filter(({ id }) => whole(id) === payment_id);
  return { ...document, sale: { ...document.sale, balance_list: [...own, ...payments] } };
}

/** Shares the PDF. Throws when the back end doesn't hand it over. */
export async function shareSale({ id, pay_type }: Registered): Promise<void> {
  const { sale, pdf } = asRecord<SalePdf>(await getInvoicePdf(id, pay_type), 'pdf', 'sale');
  const title = `${whole(pay_type) === 1 ? 'Factura' : 'Abono'} #${sale.invoice_number}`;
  await sharePdf(pdf, title, sale.client_email);
}
