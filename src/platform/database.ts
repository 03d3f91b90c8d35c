import { isRestored, noteDevice, openFile, removeFile } from './databaseFile';
import type { Bound, Engine } from './engine';

/** Statements with bound values; nothing else ever becomes a part of the SQL. */
export interface Statements {
  all: <Row>(sql: string, values?: readonly Bound[]) => Promise<Row[]>;
  /** The first row, when there is one. */
  first: <Row>(sql: string, values?: readonly Bound[]) => Promise<Row | undefined>;
  /** The id of the row that was inserted last, and how many rows the statement changed. */
  run: (sql: string, values?: readonly Bound[]) => Promise<{ id: number; changes: number }>;
}

export interface Database extends Statements {
  /**
   * All of the work or nothing: when it fails, or the app ends within it, every row is as it was. Statements from
   * elsewhere wait until it is over, so within the work only the statements handed to it may be used. `large` is for
   * work that fills whole tables.
   */
  transaction: <T>(work: (statements: Statements) => Promise<T>, large?: 'large') => Promise<T>;
  close: () => Promise<void>;
  /** Whether a statement has found the file broken. */
  readonly broken: boolean;
  /** Deletes the file with all that it holds; the next statement begins an empty one. */
  remove: () => Promise<void>;
  /**
   * Once after the file may have come back with a backup of the device: then it doesn't know what has happened since.
   * The next start asks again as long as the work fails.
   */
  whenRestored: (work: () => Promise<unknown>) => Promise<void>;
}

/** Nothing more can be stored until the person makes room. */
export const isFull = (error: unknown): boolean => /disk is full|SQLITE_FULL/i.test(String(error));

/** Another window of the browser has the file open. */
export const isInUse = (error: unknown): boolean => /another window/.test(String(error));

/** A private window, in which some browsers keep no files. */
export const isPrivate = (error: unknown): boolean => /private window/.test(String(error));

/** What the file holds can't be read, or not all of it. */
export const isBroken = (error: unknown): boolean =>
  /malformed|not a database|SQLITE_(CORRUPT|NOTADB)/i.test(String(error));

type OpenEngine = (name: string) => Promise<Engine>;
type RemoveFile = (name: string) => Promise<void>;

let openEngine: OpenEngine = openFile;
let remove: RemoveFile = removeFile;

/** Puts another engine behind the door, where there is no device. */
export const setEngine = (open: OpenEngine, removing: RemoveFile = async () => undefined): void => {
  openEngine = open;
  remove = removing;
};

/** A save is then one piece at the end of a journal, instead of two files written in turns. */
const JOURNAL = 'PRAGMA journal_mode = WAL';

/** What is new goes straight into the file, instead of into the journal first: large tables take a third of the time. */
const NO_DETOUR = 'PRAGMA journal_mode = DELETE';

const SETTINGS = [
  JOURNAL,
  // Stored documents outlive the catalogue rows that they name.
  'PRAGMA foreign_keys = OFF',
  // What was told to be stored must survive a flat battery.
  'PRAGMA synchronous = FULL',
  // 64 MB: a search through a large catalogue reads from memory.
  'PRAGMA cache_size = -64000',
];

async function start(name: string): Promise<Engine> {
  const engine = await openEngine(name);
  try {
    for (const setting of SETTINGS) await engine.getAllAsync(setting, []);
    return engine;
  } catch (error) {
    // A file that is still open can't be deleted.
    await engine.closeAsync().catch(() => undefined);
    throw error;
  }
}

const statementsOf = (engine: () => Promise<Engine>): Statements => {
  const all = async <Row>(sql: string, values: readonly Bound[] = []) =>
    (await engine()).getAllAsync<Row>(sql, [...values]);
  return {
    all,
    first: async <Row>(sql: string, values?: readonly Bound[]) => (await all<Row>(sql, values))[0],
    run: async (sql, values = []) => {
      const { lastInsertRowId, changes } = await (await engine()).runAsync(sql, [...values]);
      return { id: lastInsertRowId, changes };
    },
  };
};

/** The file is opened by the first statement, and again by the next one when that failed. */
export function openDatabase(name: string): Database {
  let engine: Promise<Engine> | undefined;
  let last: Promise<unknown> = Promise.resolve();
  let broken = false;

  const opened = (): Promise<Engine> => {
    engine ??= start(name).catch((error: unknown) => {
      engine = undefined;
      throw error;
    });
    return engine;
  };

  /** One after another, in the order in which they were asked for. */
  const inTurn = <T>(work: () => Promise<T>): Promise<T> => {
    const turn = last.then(work, work);
    last = turn.catch((error: unknown) => {
      broken ||= isBroken(error);
    });
    return turn;
  };

  /** Ends whatever was begun; the next statement opens the file again. */
  const close = async (): Promise<void> => {
    const open = engine;
    engine = undefined;
    await (await open)?.closeAsync();
  };

  const inner = statementsOf(opened);

  const allOrNothing = async <T>(work: (statements: Statements) => Promise<T>): Promise<T> => {
    await inner.run('BEGIN IMMEDIATE');
    try {
      const result = await work(inner);
      await inner.run('COMMIT');
      return result;
    } catch (error) {
      await inner
        .run('ROLLBACK')
        .catch(close)
        .catch(() => undefined);
      throw error;
    }
  };

  return {
    all: (sql, values) => inTurn(() => inner.all(sql, values)),
    first: (sql, values) => inTurn(() => inner.first(sql, values)),
    run: (sql, values) => inTurn(() => inner.run(sql, values)),
    transaction: (work, large) =>
      inTurn(async () => {
        if (!large) return allOrNothing(work);
        // Only faster: what is wrong with the file shows in the work itself.
        await inner.all(NO_DETOUR).catch(() => undefined);
        try {
          return await allOrNothing(work);
        } finally {
          await inner.all(JOURNAL).catch(() => undefined);
        }
      }),
    close: () => inTurn(close),
    get broken() {
      return broken;
    },
    remove: () =>
      inTurn(async () => {
        await close().catch(() => undefined);
        await remove(name);
        broken = false;
      }),
    async whenRestored(work) {
      if (!isRestored(name)) return;
      await work();
      noteDevice(name);
    },
  };
}
