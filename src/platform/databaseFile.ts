import { File, Paths } from 'expo-file-system';
import type { Engine } from './engine';

/** Loaded with the first use: most people never sell without a connection. */
export const openFile = async (name: string): Promise<Engine> => (await import('expo-sqlite')).openDatabaseAsync(name);

export const removeFile = async (name: string): Promise<void> =>
  (await import('expo-sqlite')).deleteDatabaseAsync(name);

/** No backup holds what lies here: where the note is missing, the file may have come back with one. `clearCache` knows it. */
const note = (name: string) => new File(Paths.cache, `${name}.here`);

export const isRestored = (name: string): boolean => !note(name).exists;

export const noteDevice = (name: string): void => note(name).write('');
