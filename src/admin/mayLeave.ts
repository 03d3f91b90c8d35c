import type { Form } from '../core/Form';
import { ask } from '../platform/dialogs';

/** Whether a form may be left: never while it is being saved, and otherwise only after a question. */
export async function mayLeave(form: Pick<Form<object>, 'locked'>): Promise<boolean> {
  if (form.locked) return false;
  const sure = await ask('¿Está seguro de salir?', 'Si aun no ha guardado perderá los cambios realizados', 'Salir');
  return sure && !form.locked;
}
