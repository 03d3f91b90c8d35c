import { isSet } from '../api/answers';
import { currentCustomer } from '../customers/findCustomers';
import { toast, waiting } from '../platform/dialogs';
import type { Buyer } from './Buyer';

/**
 * The office may have deleted the customer since he was chosen, or changed whether he pays taxes: as he stands here he
 * would be refused for ever. What was changed is told, and the sale goes on from there.
 */
export async function changedBuyer(buyer: Buyer, company_id: number): Promise<'deleted' | 'taxes' | undefined> {
  const { customer } = buyer;
  if (!customer || !buyer.isStored) return undefined;
  const search = () => currentCustomer(customer, company_id);
  const now = await waiting('Revisando el cliente', search).catch(() => customer);
  if (!now) {
    buyer.select({ ...customer, id: 0 });
    toast.warning(
      '¡El cliente ya no existe!',
      'Otra persona lo eliminó. Guárdelo de nuevo o facture solo con su nombre',
      5000,
    );
    return 'deleted';
  }
  if (isSet(now.is_exempt) === buyer.isExempt) return undefined;
  buyer.select({ ...customer, is_exempt: now.is_exempt });
  toast.warning('¡Los impuestos del cliente han cambiado!', 'Revise el total y toque "Facturar" de nuevo', 8000);
  return 'taxes';
}
