import { Paths } from 'expo-file-system';
import {
  AndroidImportance,
  getDevicePushTokenAsync,
  requestPermissionsAsync,
  setNotificationChannelAsync,
} from 'expo-notifications';
import { isAndroid } from './device';

/** The name by which pushed messages reach this device; nothing on devices without the mobile services for them. */
export async function pushToken(): Promise<string | undefined> {
  if (!isAndroid) return;
  try {
    const token = String((await getDevicePushTokenAsync()).data);
    // Messages also reach the device of somebody who doesn't want them shown, or is still thinking about it.
    askToShow().catch(() => undefined);
    return token;
  } catch {
    return;
  }
}

/** Android asks the person once, and only when there is a kind of messages to be shown. */
async function askToShow(): Promise<void> {
  await setNotificationChannelAsync('default', { name: 'Avisos', importance: AndroidImportance.HIGH });
  await requestPermissionsAsync();
}

/**
 * Fonts and drawings on their way into memory, without which a starting app shows no icons; and the note beside the
 * database that this device was not restored from a backup.
 */
const IN_USE = /^ExponentAsset-|\.here$/;

/** Frees what old pictures, receipts and shared files take on the device. */
export function clearCache(): void {
  if (!isAndroid) return;
  try {
    for (const entry of Paths.cache.list()) if (!IN_USE.test(entry.name)) entry.delete();
  } catch {
    // What can't be removed now is removed at another start.
  }
}
