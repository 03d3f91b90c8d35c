import type { Printer } from '../../api/pos';
import { change } from '../../core/change';
import { toast } from '../../platform/dialogs';
import { isReceiptPrinter, printReceipt } from '../../printing/print';
import { store } from '../store/store';
import { type Kind, ticketOf } from './ticket';

/** What stands before the number on the ticket that follows a sale, and on a proforma. */
export const PROVISIONAL = 'Factura provicional ';
export const PROFORM = 'Proforma ';

/** Prints a stored document on the printer in use, or says why it can't. Needs no connection. */
export async function printDocument(kind: Kind, id: number, label?: string): Promise<void> {
  await change({
    wait: 'Imprimiendo',
    send: async () => {
      const printer = await store.first<Printer>('SELECT * FROM printer WHERE in_use = 1 ORDER BY id');
      if (!printer || printer.id === 0 || !isReceiptPrinter(printer)) {
        toast.warning('¡No hay impresora en uso!', 'Elija una en "Impresoras"');
        return;
      }
      const record = await ticketOf(kind, id, label);
      if (!record) {
        toast.warning('¡No se pudo imprimir!', 'El documento ya no está en el dispositivo');
        return;
      }
      const { printed, message } = await printReceipt(record, printer);
      if (!printed) toast.warning('¡No se pudo imprimir!', message);
    },
  });
}
