import { asRecord, whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { getRepairOrderById } from '../../api/workshop/orders';
import type { RepairOrder } from '../../api/workshop/records';
import { toast } from '../../platform/dialogs';

const NOTES: Record<number, [title: string, text: string]> = {
  [Is.ORDER_STATUS_FINISHED]: [
    '¡Esta orden ya se facturó!',
    'Lo que se agrega ahora no está en la factura: cóbrelo aparte',
  ],
  [Is.ORDER_STATUS_CANCELLED]: ['¡Esta orden fue cancelada!', 'Lo que se agrega ahora no se facturará'],
};

/**
 * What comes onto an order after its bill was paid, or after the register has cancelled it, is charged to nobody:
 * whoever put it there learns that.
 */
export async function tellIfPaid({ company_id, id, status_id }: RepairOrder): Promise<void> {
  try {
    const now = whole(asRecord<RepairOrder>(await getRepairOrderById(company_id, id)).status_id);
    // Who opens a cancelled order knows what it is.
    const isKnown = now === Is.ORDER_STATUS_CANCELLED && now === whole(status_id);
    if (NOTES[now] && !isKnown) toast.warning(...NOTES[now], 8000);
  } catch {
    // It is stored all the same.
  }
}
