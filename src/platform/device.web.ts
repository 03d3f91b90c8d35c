export const isIOS = false;
export const isAndroid = false;

export const appVersion: string = process.env.EXPO_PUBLIC_APP_VERSION ?? '1.0.0';

/** Two-letter language of the device. */
export const deviceLanguage = (): string => (globalThis.navigator?.language ?? 'es').slice(0, 2);
