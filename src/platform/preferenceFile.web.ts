import type { Stored } from './stored';

const KEY = 'preferences';
/** Who is signed in. Windows of one browser may belong to different people. */
const PERSON = ['user', 'companies', 'permission', 'is_login'];

interface User {
  id?: unknown;
  token?: unknown;
}

function parse(storage: 'localStorage' | 'sessionStorage'): Stored | undefined {
  try {
    return JSON.parse(globalThis[storage].getItem(KEY) ?? 'null') ?? undefined;
  } catch {
    return undefined;
  }
}

const userOf = (stored: Stored | undefined): User | undefined => stored?.user as User | undefined;
const pick = (stored: Stored, wanted: (key: string) => boolean): Stored =>
  Object.fromEntries(Object.entries(stored).filter(([key]) => wanted(key)));
const ofPerson = (key: string) => PERSON.includes(key);

/** A new window belongs to whoever signed in last; from then on it keeps its own person, also when it is loaded again. */
export function readPreferences(): Stored {
  const shared = parse('localStorage') ?? {};
  const own = parse('sessionStorage');
  const [theirs, mine] = [userOf(shared), userOf(own)];
  // Another window of the same person may have fetched a newer token.
  if (own && !(mine && theirs?.token && theirs.id === mine.id)) {
    return { ...pick(shared, (key) => !ofPerson(key)), ...own };
  }
  try {
    keepPerson(shared);
  } catch {
    // A browser without room for it: the window belongs to the latest sign-in.
  }
  return shared;
}

const keepPerson = (values: Stored) => sessionStorage.setItem(KEY, JSON.stringify(pick(values, ofPerson)));

/** Writes only what changed: what other windows have written meanwhile stays. */
export function writePreferences(values: Stored, changed: readonly string[]): void {
  const shared = parse('localStorage') ?? {};
  const signedIn = PERSON.every((key) => changed.includes(key));
  const samePerson = userOf(shared)?.id === userOf(parse('sessionStorage'))?.id;
  const written = (key: string) => changed.includes(key) && (signedIn || samePerson || !ofPerson(key));
  keepPerson(values);
  const kept = { ...pick(shared, (key) => !written(key)), ...pick(values, written) };
  localStorage.setItem(KEY, JSON.stringify(kept));
}

/** Tells when another window has written. */
export function watchPreferences(onChange: () => void): void {
  globalThis.addEventListener?.('storage', ({ key }) => key === KEY && onChange());
}
