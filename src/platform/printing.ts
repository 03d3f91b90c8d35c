import { printAsync } from 'expo-print';
import { sendOverBluetooth } from './printing/bluetooth';
import { encodePaper } from './printing/bytes';
import { fetchLogo } from './printing/logo';
import { sendOverNetwork } from './printing/network';
import type { Paper, PrinterPort, PrintResult } from './printing/paper';

export { searchPrinters } from './printing/bluetooth';

const resultOf = (message: string): PrintResult => ({ printed: message === '', message });

const queues = new Map<string, Promise<unknown>>();

/** A printer serves one connection at a time. */
function inTurn<T>(address: string, work: () => Promise<T>): Promise<T> {
  const turn = (queues.get(address) ?? Promise.resolve()).then(work, work);
  queues.set(address, turn);
  return turn;
}

/** Prints on a receipt printer. Always answers: within seconds, or a minute where a printer is paired first. */
export async function printPaper(paper: Paper, { kind, address }: PrinterPort): Promise<PrintResult> {
  if (address === '') return resultOf('La impresora no tiene dirección. Complétela en la configuración de impresoras.');
  try {
    const bytes = encodePaper(paper, paper.logo ? await fetchLogo(paper.logo) : undefined);
    const send = kind === 'network' ? sendOverNetwork : sendOverBluetooth;
    return resultOf(await inTurn(address, () => send(address, bytes)));
  } catch {
    return resultOf('No se pudo imprimir. Revise la impresora e intente nuevamente.');
  }
}

/** A4, in points. */
const PAGE = { width: 595, height: 842 };

/** Opens the system's print dialog. Closing it without printing is the person's choice, not a failure. */
export async function printPage(html: string): Promise<PrintResult> {
  try {
    await printAsync({ html, ...PAGE });
  } catch (error) {
    if ((error as { code?: string }).code !== 'ERR_PRINT_INCOMPLETE') {
      return resultOf('No se pudo abrir la impresión del dispositivo.');
    }
  }
  return resultOf('');
}
