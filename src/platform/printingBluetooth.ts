import Bluetooth from 'react-native-bluetooth-classic';
import { isAndroid } from './device';
import { bluetoothTrouble } from './printingAccess';
import type { FoundPrinter, SearchResult } from './printingPaper';

const CONNECTING = 8000;
const WRITING = 10000;
/** A connection closed at once takes the last bytes with it: printers read about ten in a millisecond. */
const closingTime = (bytes: Uint8Array): number => 500 + bytes.length / 10;

const pause = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

/** What the work gives, or nothing when it fails or takes too long. */
const within = <T>(limit: number, work: Promise<T>) => Promise.race([work.catch(() => undefined), pause(limit)]);

/** Empty when the printer took the bytes, else what to tell the person. */
export async function sendOverBluetooth(address: string, bytes: Uint8Array): Promise<string> {
  const trouble = await bluetoothTrouble(false);
  if (trouble) return trouble;
  const connection = Bluetooth.connectToDevice(address);
  const text = Array.from(bytes, (byte) => String.fromCharCode(byte)).join('');
  const connected = await within(CONNECTING, connection);
  const written = connected && (await within(WRITING, connected.write(text, 'latin1')));
  if (written) await pause(closingTime(bytes));
  // Also a printer that answers too late is let go: it would stay taken by this phone.
  const closed = connection.then(() => Bluetooth.disconnectFromDevice(address)).catch(() => false);
  if (connected) await closed;
  return written ? '' : 'La impresora Bluetooth no responde. Revise que esté encendida y cerca.';
}

/** The devices paired with this one, and on Android also those around. */
export async function searchPrinters(): Promise<SearchResult> {
  try {
    const message = await bluetoothTrouble(true);
    if (message) return { printers: [], message };
    const paired = await Bluetooth.getBondedDevices();
    const around = isAndroid ? await Bluetooth.startDiscovery().catch(() => []) : [];
    const named = [...around, ...paired].filter(({ name }) => name);
    const found = new Map<string, FoundPrinter>(named.map(({ name, address }) => [address, { name, address }]));
    return { printers: [...found.values()], message: '' };
  } catch {
    return { printers: [], message: 'No se pudo buscar impresoras. Intente nuevamente.' };
  }
}
