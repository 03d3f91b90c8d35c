import { whole } from '../../api/answers';

interface Row {
  id: number;
  name: string;
}

/** The id of the latest record, if it has this name: what a save without an answer has made. */
export function newestNamed(rows: readonly Row[], name: string): number | undefined {
  const newest = rows.reduce<Row | undefined>(
    (latest, row) => (latest && whole(latest.id) > whole(row.id) ? latest : row),
    undefined,
  );
  return newest?.name?.trim() === name.trim() ? whole(newest.id) : undefined;
}
