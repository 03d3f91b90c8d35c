import { Linking } from 'react-native';

/**
 * Opens an address in whatever the device opens it with; false when it can't. Nobody is asked beforehand:
 * phones answer that only for the kinds of address that an app has announced.
 */
export async function openAddress(url: string): Promise<boolean> {
  try {
    await Linking.openURL(url);
    return true;
  } catch {
    return false;
  }
}

/** This app's page in the phone's settings, where refused permissions are given back. */
export const openAppSettings = (): void => void Linking.openSettings();
