import { UnexpectedAnswer } from '../api/answers';
import { toast } from '../platform/dialogs';

const REFUSED = {
  document: ['quedó sin documento electrónico', 'Envíelo desde "Re-envio de facturas"'],
  email: ['no se envió por correo', 'Envíela desde el histórico de ventas'],
};
const UNKNOWN = {
  document: ['pudo quedar sin documento electrónico', 'Revísela en "Re-envio de facturas"'],
  email: ['pudo quedar sin enviar por correo', 'Puede enviarla de nuevo desde el histórico de ventas'],
};

/** The sale is registered all the same. Where no answer says so, nobody knows that its document or e-mail is missing. */
export function tellUndelivered(sale: string, part: 'document' | 'email', error?: unknown): void {
  const [what, where] = (error instanceof UnexpectedAnswer ? REFUSED : UNKNOWN)[part];
  toast.warning(`¡${sale} ${what}!`, where, 8000);
}
