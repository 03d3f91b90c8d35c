import type { Stored } from './stored';

const KEY = 'preferences';
/** Who is signed in. Windows of one browser may belong to different people. */
const PERSON = ['user', 'companies', 'permission', 'is_login'];

interface User {
  id?: unknown;
  token?: unknown;
}

function parse(storage: 'localStorage' | 'sessionStorage', key = KEY): Stored | undefined {
  try {
    return JSON.parse(globalThis[storage].getItem(key) ?? 'null') ?? undefined;
  } catch {
    return undefined;
  }
}

const userOf = (stored: Stored | undefined): User | undefined => stored?.user as User | undefined;
const pick = (stored: Stored, wanted: (key: string) => boolean): Stored =>
  Object.fromEntries(Object.entries(stored).filter(([key]) => wanted(key)));
const ofPerson = (key: string) => PERSON.includes(key);

/** How often each person has signed out in any window, and had done so when this window began to belong to him. */
const SIGN_OUTS = 'sign_outs';

const signOutsOf = (user: User | undefined): number =>
  Number(parse('localStorage', SIGN_OUTS)?.[String(user?.id)] ?? 0);

function noteSignOut(user: User | undefined): void {
  const all = { ...parse('localStorage', SIGN_OUTS), [String(user?.id)]: signOutsOf(user) + 1 };
  localStorage.setItem(SIGN_OUTS, JSON.stringify(all));
}

const noteSignIn = (user: User | undefined) => sessionStorage.setItem(SIGN_OUTS, String(signOutsOf(user)));

/** Computers are shared: who signs out in one window is signed out in all of his. */
function readOwn(): Stored | undefined {
  const own = parse('sessionStorage');
  const user = userOf(own);
  if (!user?.token || signOutsOf(user) <= Number(parse('sessionStorage', SIGN_OUTS) ?? 0)) return own;
  return { ...own, is_login: false, user: { ...user, token: undefined } };
}

/** A new window belongs to whoever signed in last; from then on it keeps its own person, also when it is loaded again. */
export function readPreferences(): Stored {
  const shared = parse('localStorage') ?? {};
  const own = readOwn();
  const [theirs, mine] = [userOf(shared), userOf(own)];
  // Another window of the same person may have fetched a newer token.
  if (own && !(mine && theirs?.token && theirs.id === mine.id)) {
    return { ...pick(shared, (key) => !ofPerson(key)), ...own };
  }
  try {
    keepPerson(shared);
    noteSignIn(theirs);
  } catch {
    // A browser without room for it: the window belongs to the latest sign-in.
  }
  return shared;
}

const keepPerson = (values: Stored) => sessionStorage.setItem(KEY, JSON.stringify(pick(values, ofPerson)));

/** Writes only what changed: what other windows have written meanwhile stays. */
export function writePreferences(values: Stored, changed: readonly string[]): void {
  const shared = parse('localStorage') ?? {};
  const before = userOf(readOwn());
  const signedIn = PERSON.every((key) => changed.includes(key));
  const samePerson = userOf(shared)?.id === before?.id;
  const written = (key: string) => changed.includes(key) && (signedIn || samePerson || !ofPerson(key));
  keepPerson(values);
  if (signedIn) noteSignIn(userOf(values));
  const kept = { ...pick(shared, (key) => !written(key)), ...pick(values, written) };
  localStorage.setItem(KEY, JSON.stringify(kept));
  // A start that remembers nobody ends nothing: it removes him in its own window alone. Noted last, so that no window
  // takes him back from what stood there before.
  if (before?.token && values.user && !userOf(values)?.token) noteSignOut(before);
}

/** Tells when another window has written. */
export function watchPreferences(onChange: () => void): void {
  globalThis.addEventListener?.('storage', ({ key }) => (key === KEY || key === SIGN_OUTS) && onChange());
}
