import { whole } from '../api/answers';

/** Where the record with that id stands in a list of choices; null when nothing is chosen. */
export function positionOf(list: readonly { id: unknown }[], id: unknown): number | null {
  const position = list.findIndex((entry) => whole(entry.id) === whole(id));
  return position < 0 ? null : position;
}
