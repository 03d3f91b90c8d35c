interface Row {
  id: number;
  name: string;
}

/** The ids of all records of that name. */
export const idsNamed = (rows: readonly Row[], name: string): number[] =>
  rows.filter((row) => row.name?.trim() === name.trim()).map(({ id }) => id);
