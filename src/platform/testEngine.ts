import { Database } from 'node-sqlite3-wasm';
import type { Bound, Engine } from './engine';

/** SQLite where there is no device: the same statements on a file, or in memory. */
export function openTestEngine(file = ':memory:'): Engine {
  const database = new Database(file);
  return {
    getAllAsync: async <Row>(sql: string, values: Bound[]) => database.all(sql, values) as Row[],
    runAsync: async (sql, values) => {
      const { changes, lastInsertRowid } = database.run(sql, values);
      return { changes, lastInsertRowId: Number(lastInsertRowid) };
    },
    closeAsync: async () => database.close(),
  };
}
