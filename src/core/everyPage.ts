/** All rows of a list that comes in pages: one with fewer than `items` is the last, and one that comes again is none. */
export async function everyPage<Row>(load: (page: number) => Promise<Row[]>, items: number): Promise<Row[]> {
  const all: Row[] = [];
  let latest = '';
  for (let page = 0; ; page++) {
    const rows = await load(page);
    const text = JSON.stringify(rows);
    if (text === latest) return all;
    latest = text;
    all.push(...rows);
    if (rows.length < items) return all;
  }
}
