/*
 * Prints a test ticket on one printer while a wait message shows, then reports the outcome: a
 * toast when it printed, a dialog with the result's message when it did not.
 */
import type { Printer } from '../api/pos';
import { change } from '../core/change';
import { tell, toast } from '../platform/dialogs';
import type { PaperLine } from '../platform/printing/paper';
import { printLines } from '../printing/print';
import { testLines } from '../printing/testPaper';

/** Shows on paper that a printer is reached, and whether its width is right. */
export async function testPrint(
  printer: Printer,
  name: string,
  sample: (columns: number) => PaperLine[],
): Promise<void> {
  const result = await change({
    wait: 'Imprimiendo prueba',
    send: () => printLines(printer, (columns) => testLines(name, columns, sample)),
  });
  // A missing result passes both branches, so nothing is reported here.
  if (result?.printed) toast.success('¡Prueba enviada a la impresora!');
  else if (result) await tell('¡La prueba no se imprimió!', result.message);
}
