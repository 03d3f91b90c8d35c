import { sendOrderEmail } from '../api/workshop/orders';
import type { RepairOrder } from '../api/workshop/records';
import { change } from '../core/change';
import { ask } from '../platform/dialogs';

interface Offer {
  /** What the client will read in it. */
  message?: string;
  refuse?: string;
}

/** Offers to mail an order to its client. Whoever has no address isn't asked about; whatever comes of it, work goes on. */
export async function offerEmail(order: RepairOrder, { message, refuse = 'No enviar' }: Offer = {}): Promise<void> {
  const { email } = order.client;
  if (email === null || email === undefined) return;
  const text = [message, `Email: ${email}`].filter(Boolean).join('\n');
  if (await ask('Enviar email?', text, 'Enviar', refuse)) {
    await change({ wait: 'Enviando email', send: () => sendOrderEmail(order.id) });
  }
}

/** The same when the vehicle is ready. */
export const offerPickupEmail = (order: RepairOrder): Promise<void> =>
  offerEmail(order, {
    message: 'Desea enviar un email al cliente notificando que ya puede retirar el vehículo…',
    refuse: 'Cancelar',
  });
