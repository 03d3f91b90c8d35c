import { asRecord, whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { getRepairOrderById } from '../../api/workshop/orders';
import type { RepairOrder } from '../../api/workshop/records';
import { toast } from '../../platform/dialogs';

/** What comes onto an order after its bill was paid is charged to nobody: whoever put it there learns that. */
export async function tellIfPaid({ company_id, id }: RepairOrder): Promise<void> {
  try {
    const { status_id } = asRecord<RepairOrder>(await getRepairOrderById(company_id, id));
    if (whole(status_id) !== Is.ORDER_STATUS_FINISHED) return;
    toast.warning('¡Esta orden ya se facturó!', 'Lo que se agrega ahora no está en la factura: cóbrelo aparte', 8000);
  } catch {
    // It is stored all the same.
  }
}
