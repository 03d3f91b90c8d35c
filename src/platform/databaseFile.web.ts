import type { SQLiteExecuteAsyncResult as Result } from 'expo-sqlite';
import type { Bound, Engine } from './engine';

/** A window that is being closed or loaded again lets go of the file within this time. */
const PATIENCE = 3000;
const LETTING_GO = 300;

/**
 * A browser lets only one window at a time have the file, and a window that once failed to open it never can. So the
 * file is claimed first: while another window has it, the next try starts afresh.
 */
async function claim(name: string): Promise<void> {
  const start = performance.now();
  await new Promise<void>((resolve, reject) => {
    const keep = () => {
      resolve();
      // Until the window is closed.
      return new Promise(() => undefined);
    };
    navigator.locks.request(name, { signal: AbortSignal.timeout(PATIENCE) }, keep).catch(() => {
      reject(new Error('database in use by another window'));
    });
  });
  if (performance.now() - start > 100) await new Promise((resolve) => setTimeout(resolve, LETTING_GO));
}

let claimed: Promise<void> | undefined;

/** Whoever has less left could not even download a shop. */
const ROOM = 20_000_000;

/** A browser without room only says that a statement failed. */
async function explain(error: unknown): Promise<never> {
  const { usage = 0, quota = Number.POSITIVE_INFINITY } = await navigator.storage.estimate();
  throw quota - usage < ROOM ? new Error('disk is full', { cause: error }) : error;
}

/** Loaded with the first use: most people never sell without a connection. */
export async function openFile(name: string): Promise<Engine> {
  // A page that came over an unsafe connection has no storage at all.
  await Promise.resolve(navigator.storage?.getDirectory() ?? Promise.reject()).catch(() => {
    throw new Error('no files in a private window');
  });
  // A browser that runs out of room throws away what it was not asked to keep.
  navigator.storage?.persist?.().catch(() => undefined);
  claimed ??= claim(name);
  await claimed.catch((error: unknown) => {
    claimed = undefined;
    throw error;
  });
  const file = await (await import('expo-sqlite')).openDatabaseAsync(name);
  // Nobody else has it. A browser has no memory that windows share, without which there is no journal of saves.
  await file.execAsync('PRAGMA locking_mode = EXCLUSIVE');
  /** Every question to the file's own thread takes its time; nobody waits until a statement is cleared away. */
  const execute = async <Row, T>(sql: string, values: Bound[], read: (result: Result<Row>) => Promise<T>) => {
    const statement = await file.prepareAsync(sql);
    try {
      return await read(await statement.executeAsync<Row>(values));
    } finally {
      statement.finalizeAsync().catch(() => undefined);
    }
  };
  return {
    getAllAsync: <Row>(sql: string, values: Bound[]) =>
      execute(sql, values, (result: Result<Row>) => result.getAllAsync()).catch(explain),
    runAsync: (sql, values) => execute(sql, values, async (result) => result).catch(explain),
    closeAsync: () => file.closeAsync(),
  };
}

export const removeFile = async (name: string): Promise<void> =>
  (await import('expo-sqlite')).deleteDatabaseAsync(name);

/** Nobody restores the files of a browser. */
export const isRestored = (_name: string): boolean => false;

export const noteDevice = (_name: string): void => undefined;
