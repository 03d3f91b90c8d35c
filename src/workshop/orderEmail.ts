import { sendOrderEmail } from '../api/workshop/orders';
import type { RepairOrder } from '../api/workshop/records';
import { change } from '../core/change';
import { ask } from '../platform/dialogs';

/** Asks whether the client gets the order by e-mail, and sends it. Comes back whatever became of it. */
export async function offerOrderEmail(order: RepairOrder, message = '', cancel = 'No enviar'): Promise<void> {
  const lines = [message, `Email: ${order.client.email ?? ''}`].filter(Boolean);
  if (!(await ask('Enviar email?', lines.join('\n'), 'Enviar', cancel))) return;
  await change({ wait: 'Enviando email', send: () => sendOrderEmail(order.id) });
}
