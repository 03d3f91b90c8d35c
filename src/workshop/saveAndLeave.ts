import { ask, waiting } from '../platform/dialogs';

let leaving = false;

/**
 * Saves what a screen still has before it closes, once for two taps. What can't be saved is lost only when the person
 * says so.
 */
export async function saveAndLeave(save: () => Promise<boolean>, title = 'Guardando orden'): Promise<boolean> {
  if (leaving) return false;
  leaving = true;
  try {
    if (await waiting(title, save)) return true;
    return await ask(
      '¡No se pudo guardar todo!',
      'Si sale ahora, puede perder los últimos cambios',
      'Salir',
      'Quedarse',
    );
  } finally {
    leaving = false;
  }
}
