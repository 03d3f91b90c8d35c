export type Numbered<Row> = Row & { id: number };

/** Rows that come without an id, and whose names two of them may share, are known by their places in the answer. */
export const numbered = <Row extends object>(rows: readonly Row[]): Numbered<Row>[] =>
  rows.map((row, id) => ({ ...row, id }));
