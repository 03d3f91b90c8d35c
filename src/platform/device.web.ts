export const isIOS = false;
export const isAndroid = false;
export const endsSilently = false;

/** The version of everything built from these files. */
export const appVersion = '1.0.0';

/** Two-letter language of the device. */
export const deviceLanguage = (): string => (globalThis.navigator?.language ?? 'es').slice(0, 2);
