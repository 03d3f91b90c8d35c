import type { Company } from '../api/session';
import { WorkshopConstants as Is } from '../api/workshop/constants';
import type { RepairOrder } from '../api/workshop/records';
import { toast } from '../platform/dialogs';
import { Reception } from '../workshop/reception/Reception';
import { signatureOf } from '../workshop/reception/receptionPages';
import { StyleChoice } from '../workshop/reception/StyleChoice';
import { PackageChoice } from './PackageChoice';

/** A car is taken in for a wash. It always begins with the body, which decides the packages. */
export function carwashReception(order: RepairOrder, company: Company, onReceived: (order: RepairOrder) => void) {
  const goTo = (position: number): void => reception.select(position);
  const pages = {
    Estilo: { step: Is.STEP_CHOOSE_STYLE, page: new StyleChoice(order, () => goTo(1)) },
    Paquetes: { step: null, page: new PackageChoice(order, company, () => goTo(2)) },
    Firma: { step: Is.STEP_CLIENT_SIGNATURE, page: signatureOf(order) },
  };
  const reception = new Reception(order, pages, onReceived, 'Estilo');
  return reception;
}

/** Another body for a car that was received already. What is on its order was priced for the one before. */
export const laterStyle = (order: RepairOrder) =>
  new StyleChoice(order, (isOther) => {
    if (isOther) toast.warning('¡Advertencia!', 'Los servicios que ya tiene la orden mantienen su precio');
  });
