import { Linking } from 'react-native';

/** Opens an address in whatever the device opens it with; false when it can't. */
export async function openAddress(url: string): Promise<boolean> {
  try {
    if (!(await Linking.canOpenURL(url))) return false;
    await Linking.openURL(url);
    return true;
  } catch {
    return false;
  }
}

/** This app's page in the phone's settings, where refused permissions are given back. */
export const openAppSettings = (): void => void Linking.openSettings();
