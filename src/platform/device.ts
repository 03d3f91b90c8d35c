import { nativeApplicationVersion } from 'expo-application';
import { getLocales } from 'expo-localization';
import { Platform } from 'react-native';

export const isIOS = Platform.OS === 'ios';
export const isAndroid = Platform.OS === 'android';

export const appVersion = nativeApplicationVersion ?? '';

/** Two-letter language of the device. */
export const deviceLanguage = (): string => getLocales()[0]?.languageCode ?? 'es';
