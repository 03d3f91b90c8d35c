import { choose } from '../platform/dialogs';
import type { CheckoutRequest } from './CheckoutRequest';

export async function offerReceipt(_request: CheckoutRequest, _id: number): Promise<void> {
  await choose('¡Factura realizada con éxito!', '', [{ label: 'Finalizar' }]);
}
