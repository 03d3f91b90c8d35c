const plain = (text: unknown) =>
  String(text ?? '')
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase();

/** Whether every word that was typed stands somewhere in the texts, whatever its accents. */
export function contains(search: unknown, ...texts: unknown[]): boolean {
  const text = plain(texts.join(' '));
  return plain(search)
    .split(/\s+/)
    .every((word) => text.includes(word));
}

export const page = <Item>(items: Item[], number: unknown, size: number): Item[] =>
  items.slice((Number(number) || 0) * size, ((Number(number) || 0) + 1) * size);

/** Whether a moment lies in the days that were asked for. */
export const within = ({ start_date, end_date }: Record<string, unknown>, date: string): boolean =>
  date.slice(0, 10) >= String(start_date) && date.slice(0, 10) <= String(end_date);
