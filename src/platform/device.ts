import { nativeApplicationVersion } from 'expo-application';
import { getLocales } from 'expo-localization';
import { Platform } from 'react-native';

export const isIOS = Platform.OS === 'ios';
export const isAndroid = Platform.OS === 'android';

/** The system ends an app without a word. A page hears of it, and another window may be open beside it. */
export const endsSilently = true;

export const appVersion = nativeApplicationVersion ?? '';

/** Two-letter language of the device. */
export const deviceLanguage = (): string => getLocales()[0]?.languageCode ?? 'es';
