// A new version is raised there.
import { version } from '../../package.json';

export const isIOS = false;
export const isAndroid = false;
export const endsSilently = false;

/** Of everything that is built from these files. */
export const appVersion: string = version;

/** Two-letter language of the device. */
export const deviceLanguage = (): string => (globalThis.navigator?.language ?? 'es').slice(0, 2);
