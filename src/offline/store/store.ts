import { sleep } from '../../core/dates';
import { store } from '../../core/deviceStore';
import type { Statements } from '../../platform/database';
import type { Bound } from '../../platform/engine';
import { columnsOf, DOCUMENT_TABLES, definitionOf, type Fields, MASTER_TABLES, type TableName, tables } from './tables';

export { store };

interface OwnTable {
  columns: string;
  /** Finds the first rows in a store that has no such table yet, as one of an earlier version. */
  rows?: string;
}

/** What only this device knows, neither downloaded nor uploaded. Later ones may be filled from the ones before. */
const OWN_TABLES: Record<string, OwnTable> = {
  /** What was changed of the products, until the back end has it; `was` is what that held when it was sent. */
  edited_field: {
    columns: `product_id INTEGER, company_id INTEGER, field VARCHAR(10), was VARCHAR(1000),
      PRIMARY KEY (product_id, company_id, field)`,
    // Who only noted the product may have changed any of them.
    rows: `SELECT DISTINCT p.id, pc.company_id, f.value, NULL FROM product p JOIN product_company pc ON pc.product_id = p.id
      JOIN json_each('["name","quantity","price"]') f WHERE p.state = 1`,
  },
  /**
   * A sale that was sent to the back end, with the id that it has there once that is known. Without a time nobody knows
   * whether it was sent.
   */
  sales_upload: {
    columns: `sales_id INTEGER PRIMARY KEY, sent_at INTEGER, latest_id INTEGER, registered_id INTEGER,
      is_followed INTEGER`,
  },
  /** The companies of which everything is here. */
  company_download: {
    columns: 'company_id INTEGER PRIMARY KEY',
    rows: 'SELECT DISTINCT company_id FROM setting WHERE company_id IN (SELECT company_id FROM product_company)',
  },
  /** For which companies each printer was downloaded: it belongs to one of them. */
  printer_company: {
    columns: 'printer_id INTEGER, company_id INTEGER, PRIMARY KEY (printer_id, company_id)',
    rows: 'SELECT p.id, c.id FROM printer p, company c',
  },
};

/** Holds a row once the first download has ended. */
const ENDED = 'store_download';

/** All that a new start of the offline sale begins afresh. */
export const OFFLINE_TABLES: ReadonlySet<string> = new Set([
  ...MASTER_TABLES,
  ...DOCUMENT_TABLES,
  ...Object.keys(OWN_TABLES),
  ENDED,
]);

interface Content {
  names: Set<string>;
  /** Names of the tables that have an index. */
  indexed: Set<string>;
}

async function contentOf(from: Statements): Promise<Content> {
  const found = await from.all<{ type: string; name: string; tbl_name: string }>(
    'SELECT type, name, tbl_name FROM sqlite_master',
  );
  const indexes = found.filter(({ type }) => type === 'index');
  return { names: new Set(found.map(({ name }) => name)), indexed: new Set(indexes.map(({ tbl_name }) => tbl_name)) };
}

/** The statement that makes a table's index. The table that this one replaces may hold the usual name until it is gone. */
const indexOf = (name: TableName, table: string, taken: ReadonlySet<string>): string =>
  `CREATE INDEX ${taken.has(`${name}_index`) ? `${name}_other_index` : `${name}_index`} ON ${table} (${tables[name].index})`;

/** Adds what is missing of the device's own tables and of the indexes. */
async function complete(to: Statements, { names, indexed }: Content): Promise<void> {
  for (const [name, { columns, rows }] of Object.entries(OWN_TABLES)) {
    if (names.has(name)) continue;
    await to.run(`CREATE TABLE ${name} (${columns})`);
    if (rows) await to.run(`INSERT INTO ${name} ${rows}`);
  }
  for (const name of [...MASTER_TABLES, ...DOCUMENT_TABLES]) {
    if (tables[name].index && !indexed.has(name)) await to.run(indexOf(name, name, names));
  }
}

/** False when there is no complete store to sell from yet. Any other trouble with the file is an error. */
export async function openStore(): Promise<boolean> {
  const content = await contentOf(store);
  const { names } = content;
  if (![...MASTER_TABLES, ...DOCUMENT_TABLES].every((name) => names.has(name))) return false;
  // Earlier versions kept no record of the end.
  if (names.has(ENDED) && !(await store.first(`SELECT 1 FROM ${ENDED}`))) return false;
  await store.transaction((to) => complete(to, content));
  await store.whenRestored(doubtWaiting);
  return true;
}

/** Whatever seems to wait may have been uploaded since the backup was made. */
export const doubtWaiting = (): Promise<unknown> =>
  store.run(
    `INSERT INTO sales_upload (sales_id, sent_at, latest_id, is_followed)
     SELECT id, NULL, coalesce((SELECT max(max(u.latest_id, coalesce(u.registered_id, 0))) FROM sales_upload u
       JOIN sales o ON o.id = u.sales_id WHERE o.company_id = s.company_id), 0), 1
     FROM sales s WHERE is_active = 1 AND is_sync = 0 AND id NOT IN (SELECT sales_id FROM sales_upload)`,
  );

const bound = (value: unknown): Bound => {
  if (typeof value === 'boolean') return Number(value);
  return typeof value === 'string' || typeof value === 'number' ? value : null;
};

type Answered = Record<string, unknown>;

/** Tells the rows that keep the rules of a table from those with an id that is none or was there, or without a name. */
function rulesOf(name: TableName): (row: Answered) => boolean {
  const columns = Object.entries(tables[name].columns);
  const demanded = columns.filter(([, type]) => type.endsWith('NOT NULL')).map(([column]) => column);
  const ids = new Set<number>();
  return (row) => {
    const id = Number(row?.id ?? Number.NaN);
    if (!Number.isSafeInteger(id) || ids.has(id) || demanded.some((column) => row[column] == null)) return false;
    ids.add(id);
    return true;
  };
}

const PORTION = 5000;

/** The offset skips nothing. It has SQLite write down each row's text once, and not again for each of its columns. */
const ROWS = 'SELECT value AS cells FROM json_each(CAST(? AS TEXT)) LIMIT -1 OFFSET 0';

const encoder = new TextEncoder();

/**
 * Many rows travel as one text, because a statement or a bound value for each takes several times as long. What they all
 * have in common is sent once.
 */
function insertOf(name: TableName, into: string, rows: readonly Answered[]): [sql: string, values: Bound[]] {
  const { fixed = {} } = tables[name];
  const columns = columnsOf(name);
  const cells = rows.map((row) => columns.map((column) => bound(fixed[column] ?? row[column])));
  const places = columns.map((_column, place) => place);
  const same = places.filter((place) => cells.every((row) => row[place] === cells[0][place]));
  const other = places.filter((place) => !same.includes(place));
  const names = [...other, ...same].map((place) => columns[place]);
  const values = [...other.map((_place, position) => `json_extract(cells, '$[${position}]')`), ...same.map(() => '?')];
  // As bytes it reaches SQLite in a fifth of the time.
  const text = JSON.stringify(cells.map((row) => other.map((place) => row[place])));
  return [
    `INSERT INTO ${into} (${names.join(', ')}) SELECT ${values.join(', ')} FROM (${ROWS})`,
    [...same.map((place) => cells[0][place]), encoder.encode(text)],
  ];
}

type Statement = [sql: string, values: Bound[], written: number];

/** Fills a new table. A row that breaks a rule is left out; any other trouble, as a full disk, fails. */
function* filling(
  name: TableName,
  into: string,
  answered: readonly Answered[],
  taken: ReadonlySet<string>,
): Generator<Statement> {
  const isUsable = rulesOf(name);
  for (let from = 0; from < answered.length; from += PORTION) {
    const rows = answered.slice(from, from + PORTION).filter(isUsable);
    if (rows.length) yield [...insertOf(name, into, rows), from / answered.length];
  }
  if (tables[name].index) yield [indexOf(name, into, taken), [], 1];
}

/** SQLite runs beside the app, but a statement gets there only when the app is idle for a moment after asking for it. */
const started = (work: Promise<unknown>): Promise<unknown> => Promise.race([work, sleep(2)]);

/** Adds old rows to a new table. Only the ids that other tables name are kept: the others may be taken by now. */
async function carryOver(to: Statements, name: TableName, into: string, condition: string): Promise<void> {
  const isNamed = !('company_id' in tables[name].columns);
  const columns = (isNamed ? columnsOf(name) : Object.keys(tables[name].columns)).join(', ');
  await to.run(`INSERT OR IGNORE INTO ${into} (${columns}) SELECT ${columns} FROM ${name} WHERE ${condition}`);
}

/**
 * Puts the back end's rows in the place of what some tables hold. New tables take the place of the old ones, all at
 * the end: where rows are written over others that the same transaction deleted, SQLite keeps a copy of each page, and
 * needs many times as long. `staying` is the condition, by table, of the old rows that nothing takes the place of.
 */
export async function refill(
  to: Statements,
  answers: ReadonlyMap<TableName, readonly Answered[]>,
  tell: (share: number) => void = () => undefined,
  staying: Partial<Record<TableName, string>> = {},
): Promise<void> {
  const answered = [...answers.keys()];
  const { names } = await contentOf(to);
  const fresh = (name: TableName) => (names.has(name) ? `fresh_${name}` : name);
  for (const name of answered) await to.run(definitionOf(name).replace(name, fresh(name)));
  let running: Promise<unknown> = Promise.resolve();
  for (const [position, name] of answered.entries()) {
    // Each is made ready while the one before it is being written.
    for (const [sql, values, written] of filling(name, fresh(name), answers.get(name) ?? [], names)) {
      await running;
      tell((position + written) / answered.length);
      running = to.run(sql, values);
      await started(running);
    }
  }
  await running;
  const replaced = answered.filter((name) => names.has(name));
  for (const name of replaced) {
    const condition = staying[name];
    if (condition) await carryOver(to, name, fresh(name), condition);
  }
  for (const name of replaced) {
    await to.run(`DROP TABLE ${name}`);
    await to.run(`ALTER TABLE ${fresh(name)} RENAME TO ${name}`);
  }
}

/**
 * All of the store at once: a download that is broken off leaves what was there. The documents' tables are only ever
 * added, because what they hold exists nowhere else. One commit for everything: each waits until the device has
 * written it down, which takes a slow one longer than the rows do.
 */
export const makeStore = (
  answers: ReadonlyMap<TableName, readonly Answered[]>,
  tell?: (share: number) => void,
): Promise<void> =>
  store.transaction(async (to) => {
    await refill(to, answers, tell);
    for (const name of DOCUMENT_TABLES) await to.run(definitionOf(name).replace('TABLE', 'TABLE IF NOT EXISTS'));
    await to.run(`CREATE TABLE IF NOT EXISTS ${ENDED} (ended_at INTEGER)`);
    await to.run(`INSERT INTO ${ENDED} (ended_at) VALUES (?)`, [Date.now()]);
    // What was noted of the former rows goes with them.
    for (const [name, { rows }] of Object.entries(OWN_TABLES)) {
      if (rows) await to.run(`DROP TABLE IF EXISTS ${name}`);
    }
    await complete(to, await contentOf(to));
    await to.run('INSERT OR IGNORE INTO company_download SELECT id FROM company');
  }, 'large');

/** Adds one row that the device made; the id that it was given. */
export async function insert<Name extends TableName>(to: Statements, name: Name, row: Fields<Name>): Promise<number> {
  const columns = Object.keys(tables[name].columns);
  const values = columns.map((column) => bound((row as Record<string, unknown>)[column]));
  const places = columns.map(() => '?').join(', ');
  return (await to.run(`INSERT INTO ${name} (${columns.join(', ')}) VALUES (${places})`, values)).id;
}
