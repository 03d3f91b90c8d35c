import { AppConfig } from '../../core/config';
import { type Bound, openDatabase, type Statements } from '../../platform/database';
import { columnsOf, DOCUMENT_TABLES, definitionOf, type Fields, MASTER_TABLES, type TableName, tables } from './tables';

/** All that the device needs to sell without a connection, and all that it sold so. */
export const store = openDatabase(AppConfig.database_name);

/** What only this device knows, neither downloaded nor uploaded, and the ways to find rows quickly. */
const OWN: Record<string, string> = {
  /** In which company a product was changed, until the change is uploaded. */
  product_edit: 'TABLE product_edit (product_id INTEGER, company_id INTEGER, PRIMARY KEY (product_id, company_id))',
  /** A sale that was sent to the back end, with the id that it has there once that is known. */
  sales_upload: `TABLE sales_upload (sales_id INTEGER PRIMARY KEY, sent_at INTEGER, latest_id INTEGER,
    registered_id INTEGER, is_followed INTEGER)`,
  product_name: 'INDEX product_name ON product (name)',
  product_company_product: 'INDEX product_company_product ON product_company (company_id, product_id)',
  product_company_tax_product: 'INDEX product_company_tax_product ON product_company_tax (company_id, product_id)',
  sales_item_sale: 'INDEX sales_item_sale ON sales_item (sales_id)',
  sales_item_tax_detail_item: 'INDEX sales_item_tax_detail_item ON sales_item_tax_detail (sales_item_id)',
  proform_item_proform: 'INDEX proform_item_proform ON proform_item (proform_id)',
  proform_item_tax_detail_item: 'INDEX proform_item_tax_detail_item ON proform_item_tax_detail (proform_item_id)',
};

/** Holds a row once the first download has ended. */
const ENDED = 'store_download';

const namesIn = async (from: Statements): Promise<Set<string>> =>
  new Set((await from.all<{ name: string }>('SELECT name FROM sqlite_master')).map(({ name }) => name));

/** Adds what is missing of the device's own tables and indexes. */
export async function complete(to: Statements): Promise<void> {
  const names = await namesIn(to);
  for (const [name, definition] of Object.entries(OWN)) if (!names.has(name)) await to.run(`CREATE ${definition}`);
}

/** False when there is no complete store to sell from yet. Any other trouble with the file is an error. */
export async function openStore(): Promise<boolean> {
  const names = await namesIn(store);
  if (![...MASTER_TABLES, ...DOCUMENT_TABLES].every((name) => names.has(name))) return false;
  // Earlier versions kept no record of the end.
  if (names.has(ENDED) && !(await store.first(`SELECT 1 FROM ${ENDED}`))) return false;
  await complete(store);
  return true;
}

const bound = (value: unknown): Bound => {
  if (typeof value === 'boolean') return Number(value);
  return typeof value === 'string' || typeof value === 'number' ? value : null;
};

type Answered = Record<string, unknown>;

/** Without the rows that break a rule of the table: an id that is none or is there already, a name that is missing. */
function usable(name: TableName, rows: readonly Answered[]): Answered[] {
  const demanded = Object.entries(tables[name].columns).flatMap(([column, type]) =>
    type.endsWith('NOT NULL') ? column : [],
  );
  const ids = new Set<number>();
  return rows.filter((row) => {
    const id = Number(row?.id ?? Number.NaN);
    if (!Number.isSafeInteger(id) || ids.has(id) || demanded.some((column) => row[column] == null)) return false;
    ids.add(id);
    return true;
  });
}

const PORTION = 5000;

/** The offset skips nothing. It has SQLite write down each row's text once, and not again for each of its columns. */
const ROWS = 'SELECT value AS cells FROM json_each(?) LIMIT -1 OFFSET 0';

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
  const values = [...other.map((_place, position) => `cells ->> ${position}`), ...same.map(() => '?')];
  return [
    `INSERT INTO ${into} (${names.join(', ')}) SELECT ${values.join(', ')} FROM (${ROWS})`,
    [...same.map((place) => cells[0][place]), JSON.stringify(cells.map((row) => other.map((place) => row[place])))],
  ];
}

type Statement = [sql: string, values: Bound[], written: number];

/** Makes a table and fills it. A row that breaks a rule is left out; any other trouble, as a full disk, fails. */
function* filling(name: TableName, into: string, answered: readonly Answered[]): Generator<Statement> {
  yield [definitionOf(name).replace(name, into), [], 0];
  const rows = usable(name, answered);
  for (let from = 0; from < rows.length; from += PORTION) {
    yield [...insertOf(name, into, rows.slice(from, from + PORTION)), from / rows.length];
  }
}

/**
 * Puts the back end's rows in the place of all that some tables hold. New tables take the place of the old ones, all at
 * the end: where rows are written over others that the same transaction deleted, SQLite keeps a copy of each page, and
 * needs many times as long. The indexes are gone with the old tables; `complete` makes them again.
 */
export async function refill(
  to: Statements,
  answers: ReadonlyMap<TableName, readonly Answered[]>,
  tell: (share: number) => void = () => undefined,
): Promise<void> {
  const names = [...answers.keys()];
  const old = await namesIn(to);
  const fresh = (name: TableName) => (old.has(name) ? `fresh_${name}` : name);
  let running: Promise<unknown> = Promise.resolve();
  for (const [position, name] of names.entries()) {
    // Each is made ready while the one before it is being written.
    for (const [sql, values, written] of filling(name, fresh(name), answers.get(name) ?? [])) {
      await running;
      tell((position + written) / names.length);
      running = to.run(sql, values);
    }
  }
  await running;
  for (const name of names.filter((each) => old.has(each))) {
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
    await complete(to);
  });

/** Adds one row that the device made; the id that it was given. */
export async function insert<Name extends TableName>(to: Statements, name: Name, row: Fields<Name>): Promise<number> {
  const columns = Object.keys(tables[name].columns);
  const values = columns.map((column) => bound((row as Record<string, unknown>)[column]));
  const places = columns.map(() => '?').join(', ');
  return (await to.run(`INSERT INTO ${name} (${columns.join(', ')}) VALUES (${places})`, values)).id;
}
