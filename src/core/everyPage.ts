/** All rows of a list that comes in pages: one with fewer than `items` is the last. */
export async function everyPage<Row>(load: (page: number) => Promise<Row[]>, items: number): Promise<Row[]> {
  const all: Row[] = [];
  for (let page = 0; ; page++) {
    const rows = await load(page);
    all.push(...rows);
    if (rows.length < items) return all;
  }
}
