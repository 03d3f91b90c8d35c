/*
 * Runs the printer search on a pretended Android phone and checks which printers it answers and
 * with what message. Each case puts its version and its discovery into one shared object, which
 * the mocks read when they are called.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { searchPrinters } from './printing/bluetooth';

const phone = vi.hoisted(() => ({ version: 30, discover: async (): Promise<unknown> => [] }));

vi.mock('./device', () => ({ isAndroid: true }));
vi.mock('react-native', () => ({
  PermissionsAndroid: { PERMISSIONS: {}, requestMultiple: async () => ({ any: 'granted' }) },
  Platform: {
    // Read anew at each access; a plain value would stay at 30 for the case that needs 31.
    get Version() {
      return phone.version;
    },
  },
}));
vi.mock('react-native-bluetooth-classic', () => ({
  default: {
    isBluetoothEnabled: async () => true,
    getBondedDevices: async () => [{ name: 'Caja', address: '00:11' }],
    startDiscovery: () => phone.discover(),
  },
}));

afterEach(() => vi.useRealTimers());

const PAIRED = { name: 'Caja', address: '00:11' };
const NEW = { name: 'Cocina', address: '00:22' };
const refused = () => Promise.reject(new Error('not started'));
const silent = () => new Promise(() => undefined);

it.each([
  ['finds new printers', 30, async () => [NEW], [NEW, PAIRED], ''],
  ['is refused by an older Android', 30, refused, [PAIRED], 'ubicación'],
  ['never ends', 30, silent, [PAIRED], 'ubicación'],
  ['is refused by a newer Android, which needs no location', 31, refused, [PAIRED], ''],
])('shows the paired printers when the search %s', async (_, version, discover, printers, message) => {
  Object.assign(phone, { version, discover });
  // Before the search starts, so that waiting for a silent discovery takes no real time.
  vi.useFakeTimers();
  const searching = searchPrinters();
  await vi.runAllTimersAsync();
  // An empty message is compared as it is, because `stringContaining('')` would accept every text.
  expect(await searching).toEqual({ printers, message: message && expect.stringContaining(message) });
});
