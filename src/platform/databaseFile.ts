import type { Engine } from './engine';

/** Loaded with the first use: most people never sell without a connection. */
export const openFile = async (name: string): Promise<Engine> => (await import('expo-sqlite')).openDatabaseAsync(name);

export const removeFile = async (name: string): Promise<void> =>
  (await import('expo-sqlite')).deleteDatabaseAsync(name);
