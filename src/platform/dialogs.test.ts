/*
 * Shows two toasts, the first with a duration of 6000 ms, then clears and compares the titles
 * left.
 */
import { expect, test } from 'vitest';
import { dialogs, toast } from './dialogs';

test('a new attempt takes away what was told of the last one, and nothing that still matters', () => {
  toast.danger('¡La comanda 12 no se imprimió!', '', 6000);
  toast.danger('¡Error de conexión!');
  toast.clear();
  expect(dialogs.toasts.map(({ title }) => title)).toEqual(['¡La comanda 12 no se imprimió!']);
});
