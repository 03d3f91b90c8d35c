// biome-ignore lint/correctness/useReactNativePlatformComponents: only Android is asked for permissions
import { PermissionsAndroid, Platform } from 'react-native';
import Bluetooth, { type BluetoothDevice } from 'react-native-bluetooth-classic';
import { isAndroid } from '../device';
import { pause, within } from '../patience';
import type { FoundPrinter, SearchResult } from './paper';

const TURNED_OFF = 'El Bluetooth está apagado. Enciéndalo e intente nuevamente.';
const NOT_ALLOWED = 'La aplicación necesita el permiso de dispositivos cercanos para usar la impresora Bluetooth.';
const NO_LOCATION = 'Para encontrar impresoras nuevas, encienda la ubicación del teléfono e intente nuevamente.';
const ANDROID_12 = 31;
const isOlder = () => Number(Platform.Version) < ANDROID_12;

// Milliseconds.
const CONNECTING = 8000;
/** Time to find the printer's PIN and type it, the first time. */
const PAIRING = 60000;
/** An iPhone that has just started the app doesn't know yet whether its Bluetooth is on. */
const GETTING_READY = 3000;
const ASKING_AGAIN = 200;
/** Android looks around for twelve seconds. */
const LOOKING = 20000;
/** Bytes that are written at a time, and how long a printer may take for them: one with a full memory must print first. */
const PIECE = 1000;
const WRITING = 10000;

/**
 * A connection closed at once takes the last bytes with it. Printers read about ten in a millisecond, until their
 * memory is full of lines that wait for the paper.
 */
function closingTime(bytes: Uint8Array): number {
  const lines = bytes.filter((byte) => byte === 0x0a).length;
  return 500 + bytes.length / 10 + Math.max(0, lines - 100) * 60;
}

/** Empty when the printer took the bytes, else what to tell the person. */
export async function sendOverBluetooth(address: string, bytes: Uint8Array): Promise<string> {
  const trouble = await findTrouble(false);
  if (trouble) return trouble;
  const paired = await Bluetooth.getBondedDevices().catch(() => []);
  const patience = paired.some((device) => device.address === address) ? CONNECTING : PAIRING;
  const connection = Bluetooth.connectToDevice(address);
  const printer = await within(patience, connection);
  const taken = printer && (await write(printer, bytes));
  if (taken) await pause(closingTime(bytes));
  // Also a printer that answers too late is let go: it would stay taken by this phone.
  const closed = connection.then(() => Bluetooth.disconnectFromDevice(address)).catch(() => false);
  if (printer) await closed;
  return taken ? '' : 'La impresora Bluetooth no responde. Revise que esté encendida y cerca.';
}

async function write(printer: BluetoothDevice, bytes: Uint8Array): Promise<boolean> {
  for (let start = 0; start < bytes.length; start += PIECE) {
    const text = String.fromCharCode(...bytes.subarray(start, start + PIECE));
    if (!(await within(WRITING, printer.write(text, 'latin1')))) return false;
  }
  return true;
}

/** The devices paired with this one, and on Android also those around. */
export async function searchPrinters(): Promise<SearchResult> {
  try {
    const message = await findTrouble(true);
    if (message) return { printers: [], message };
    const paired = await Bluetooth.getBondedDevices();
    const around = isAndroid ? await within(LOOKING, Bluetooth.startDiscovery()) : [];
    const named = [...(around ?? []), ...paired].filter(({ name }) => name);
    const found = new Map<string, FoundPrinter>(named.map(({ name, address }) => [address, { name, address }]));
    // Older phones look around only while their location is on.
    return { printers: [...found.values()], message: !around && isOlder() ? NO_LOCATION : '' };
  } catch {
    return { printers: [], message: 'No se pudo buscar impresoras. Intente nuevamente.' };
  }
}

/** Why Bluetooth can't be used, after asking for what is missing; empty when it can. iOS asks by itself. */
async function findTrouble(searching: boolean): Promise<string> {
  if (isAndroid && !(await isAllowed(searching))) return NOT_ALLOWED;
  if (await isTurnedOn()) return '';
  const turnedOn = isAndroid && (await Bluetooth.requestBluetoothEnabled().catch(() => false));
  return turnedOn ? '' : TURNED_OFF;
}

async function isTurnedOn(): Promise<boolean> {
  for (let waited = 0; !isAndroid && waited < GETTING_READY; waited += ASKING_AGAIN) {
    if (await Bluetooth.isBluetoothEnabled()) return true;
    await pause(ASKING_AGAIN);
  }
  return Bluetooth.isBluetoothEnabled();
}

async function isAllowed(searching: boolean): Promise<boolean> {
  const { BLUETOOTH_CONNECT, BLUETOOTH_SCAN, ACCESS_FINE_LOCATION } = PermissionsAndroid.PERMISSIONS;
  const older = searching ? [ACCESS_FINE_LOCATION] : [];
  const needed = isOlder() ? older : [BLUETOOTH_CONNECT, BLUETOOTH_SCAN];
  const answers = Object.values(await PermissionsAndroid.requestMultiple(needed));
  return answers.every((answer) => answer === 'granted');
}
