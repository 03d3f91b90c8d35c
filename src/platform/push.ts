import { Paths } from 'expo-file-system';
import { getDevicePushTokenAsync } from 'expo-notifications';
import { isAndroid } from './device';

/** The name by which pushed messages reach this device; nothing on devices without the mobile services for them. */
export async function pushToken(): Promise<string | undefined> {
  if (!isAndroid) return;
  try {
    return String((await getDevicePushTokenAsync()).data);
  } catch {
    return;
  }
}

/** Fonts and drawings on their way into memory; without them a starting app shows no icons. */
const IN_USE = 'ExponentAsset-';

/** Frees what old pictures, receipts and shared files take on the device. */
export function clearCache(): void {
  if (!isAndroid) return;
  try {
    for (const entry of Paths.cache.list()) if (!entry.name.startsWith(IN_USE)) entry.delete();
  } catch {
    // What can't be removed now is removed at another start.
  }
}
