import { openDatabase, type Statements } from '../platform/database';
import { choose } from '../platform/dialogs';
import { isSafePage } from '../platform/page';
import { AppConfig } from './config';

/**
 * One file for all that the device keeps. Each part of the app makes, fills and drops tables of its own in it, and
 * leaves those of the others alone.
 */
export const store = openDatabase(AppConfig.database_name);

/** Said where another try can't help. */
export const ORDINARY_WINDOW = isSafePage
  ? 'Esta ventana es privada y no guarda datos. Abra la aplicación en una ventana normal'
  : 'Esta página no puede guardar datos. Abra la aplicación con una dirección segura, que empieza con https';

/** Rows that exist nowhere else until they are sent, by table. Not every device has each of them. */
const UNSENT = [
  { table: 'sales', condition: 'is_active = 1 AND is_sync = 0', one: 'factura', many: 'facturas' },
  { table: 'register_measurement', condition: 'is_sync NOT IN (1, 2)', one: 'lectura', many: 'lecturas' },
  { table: 'field_report', condition: 'waits = 1', one: 'trabajo', many: 'trabajos' },
];

const quoted = (name: string): string => `"${name.replaceAll('"', '""')}"`;

interface Kept {
  /** Statements that make the table and its indexes again. */
  sql: string[];
  name: string;
  rows: Record<string, string | number | null>[];
}

/** All tables but these, with their rows. Fails when one of them can't be read whole. */
async function readOthers(own: ReadonlySet<string>): Promise<Kept[]> {
  const found = await store.all<{ name: string; tbl_name: string; sql: string }>(
    "SELECT name, tbl_name, sql FROM sqlite_master WHERE sql IS NOT NULL AND name NOT LIKE 'sqlite_%' ORDER BY rowid",
  );
  const kept: Kept[] = [];
  for (const { name } of found.filter((entry) => entry.name === entry.tbl_name && !own.has(entry.name))) {
    const sql = found.filter(({ tbl_name }) => tbl_name === name).map((entry) => entry.sql);
    kept.push({ name, sql, rows: await store.all(`SELECT * FROM ${quoted(name)}`) });
  }
  return kept;
}

async function writeAgain(to: Statements, { name, sql, rows }: Kept): Promise<void> {
  for (const statement of sql) await to.run(statement);
  for (const row of rows) {
    const columns = Object.keys(row);
    await to.run(
      `INSERT INTO ${quoted(name)} (${columns.map(quoted).join(', ')}) VALUES (${columns.map(() => '?').join(', ')})`,
      Object.values(row),
    );
  }
}

/** What a new start would cost, in words. */
async function lossOf(tables: (table: string) => boolean): Promise<string> {
  const lost: string[] = [];
  let readable = true;
  for (const { table, condition, one, many } of UNSENT.filter((entry) => tables(entry.table))) {
    try {
      const row = await store.first<{ n: number }>(`SELECT count(*) AS n FROM ${table} WHERE ${condition}`);
      if (row?.n) lost.push(`${row.n} ${row.n === 1 ? one : many}`);
    } catch (error) {
      readable &&= /no such table/.test(String(error));
    }
  }
  if (!readable) return 'Se perderá lo que no se ha sincronizado, y ya no se puede leer cuánto es.';
  if (lost.length === 0) return 'No hay nada sin sincronizar.';
  return `Se perderán sin sincronizar: ${lost.join(' y ')}. Cancele si quiere intentar sincronizar antes.`;
}

/**
 * Offers to begin a new file in the place of a broken one. The caller's own tables are gone then; those of the others
 * come along, all or none. False when the person wants to keep the file as it is.
 */
export async function offerNewStore(own: ReadonlySet<string>): Promise<boolean> {
  const others = await readOthers(own).catch(() => undefined);
  const loss = await lossOf((table) => !others || own.has(table));
  const message = `${loss}\n\nPara continuar hay que empezar de nuevo y descargar los datos otra vez.`;
  const choices = [
    { label: 'Cancelar', kind: 'cancel' as const },
    { label: 'Empezar de nuevo', kind: 'danger' as const },
  ];
  if ((await choose('¡Los datos guardados en el dispositivo están dañados!', message, choices)) !== 1) return false;
  await store.remove();
  await store.transaction(async (to) => {
    for (const table of others ?? []) await writeAgain(to, table);
  });
  return true;
}
