/*
 * Sends a proforma by email or passes its PDF on to be shared. Mailing reports its own outcome in
 * toasts; sharing runs inside `change`, which gets the waiting text and the work.
 */
import { whole } from '../../api/answers';
import { getProformPdf, type ProformRow, sendProformByEmail } from '../../api/proform';
import { change } from '../../core/change';
import { reportFailure } from '../../core/failure';
import { toast } from '../../platform/dialogs';
import { sharePdf } from '../../platform/sharing';

export async function sendProform({ id }: ProformRow, email: string): Promise<void> {
  toast.success('¡Enviando proforma!', '', 1000);
  try {
    // An answer other than 1 gets the failure toast, while a thrown error goes to `reportFailure`
    // instead.
    if (whole(await sendProformByEmail(id, email)) === 1) toast.success('¡Proforma enviada con éxito!', '', 2000);
    else toast.danger('¡Error al enviar la proforma!', 'Intentelo nuevamente', 2000);
  } catch (error) {
    reportFailure(error);
  }
}

export async function shareProform({ id, proform_number, client_email }: ProformRow): Promise<void> {
  await change({
    wait: 'Obteniendo proforma',
    async send() {
      const pdf = await getProformPdf(id);
      // Throwing stops here, before `sharePdf` is given something that is not text.
      if (typeof pdf !== 'string') throw new Error('no PDF');
      await sharePdf(pdf, `Proforma #${proform_number}`, client_email);
    },
  });
}
