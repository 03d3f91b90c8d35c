/*
 * Settles permissions first and the Bluetooth switch second, stopping at the first refusal with a
 * sentence to show; an empty string means both are in order.
 */
import { PermissionsAndroid, Platform } from 'react-native';
import Bluetooth from 'react-native-bluetooth-classic';

const TURNED_OFF = 'El Bluetooth está apagado. Enciéndalo e intente nuevamente.';
const NOT_ALLOWED = 'La aplicación necesita el permiso de dispositivos cercanos para usar la impresora Bluetooth.';
const ANDROID_12 = 31;

/** Asks for what is missing, the permissions and Bluetooth itself; the reason when a person refuses. */
export async function bluetoothTrouble(searching: boolean): Promise<string> {
  const { BLUETOOTH_CONNECT, BLUETOOTH_SCAN, ACCESS_FINE_LOCATION } = PermissionsAndroid.PERMISSIONS;
  const older = searching ? [ACCESS_FINE_LOCATION] : [];
  // Version 30 with `searching` false gives an empty list, so no answer can count as a refusal
  // below.
  const needed = Number(Platform.Version) < ANDROID_12 ? older : [BLUETOOTH_CONNECT, BLUETOOTH_SCAN];
  const answers = Object.values(await PermissionsAndroid.requestMultiple(needed));
  if (answers.some((answer) => answer !== 'granted')) return NOT_ALLOWED;
  // The person is asked only when Bluetooth is off, and a rejected request counts as a no. From
  // Android 12 that request itself needs BLUETOOTH_CONNECT, hence the permissions before it.
  const enabled =
    (await Bluetooth.isBluetoothEnabled()) || (await Bluetooth.requestBluetoothEnabled().catch(() => false));
  return enabled ? '' : TURNED_OFF;
}
