import Bluetooth from 'react-native-bluetooth-classic';

const TURNED_OFF = 'El Bluetooth está apagado. Enciéndalo e intente nuevamente.';

/** Why Bluetooth can't be used; empty when it can. iOS asks for the permission by itself. */
export const bluetoothTrouble = async (_searching: boolean): Promise<string> =>
  (await Bluetooth.isBluetoothEnabled()) ? '' : TURNED_OFF;
