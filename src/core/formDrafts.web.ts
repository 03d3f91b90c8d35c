import { writer } from './drafts';

/**
 * In a browser each window keeps its own, as long as it is open: two of them may be filling the same form, and the file
 * of the sales without a connection is for one window alone.
 */
const nameOf = (kind: string, id: string) => `draft ${writer()} ${kind}: ${id}`;

const namesOf = (beginning: string): string[] =>
  Array.from({ length: sessionStorage.length }, (_, position) => sessionStorage.key(position) ?? '').filter((name) =>
    name.startsWith(beginning),
  );

export function draftPlace(kind: string, id: string) {
  const name = nameOf(kind, id);
  return async (content: object | undefined): Promise<void> =>
    content ? sessionStorage.setItem(name, JSON.stringify(content)) : sessionStorage.removeItem(name);
}

export async function dropDrafts(kind: string, beginning: string): Promise<void> {
  for (const name of namesOf(nameOf(kind, beginning))) sessionStorage.removeItem(name);
}

export async function keptDrafts<Content>(kind: string): Promise<{ id: string; content: Content }[]> {
  const all = nameOf(kind, '');
  return namesOf(all).map((name) => ({
    id: name.slice(all.length),
    content: JSON.parse(sessionStorage.getItem(name) ?? 'null') as Content,
  }));
}
