import { textOf } from '../core/shown';

interface Named {
  name?: string | null;
  rest_table_name?: string | null;
}

/** The name that waiters gave a table for its order goes before its own. */
export const tableName = ({ name, rest_table_name }: Named): string => rest_table_name?.trim() || textOf(name);
