/**
 * Both variants of openFile return this shape, so statements run alike on phones and in browsers.
 */
export type Bound = string | number | Uint8Array | null;

/** What really runs the statements. */
export interface Engine {
  getAllAsync: <Row>(sql: string, values: Bound[]) => Promise<Row[]>;
  runAsync: (sql: string, values: Bound[]) => Promise<{ lastInsertRowId: number; changes: number }>;
  closeAsync: () => Promise<void>;
}
