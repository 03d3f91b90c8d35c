/*
 * Tests the phone's preference file on a file system and a key store made of two maps, and the
 * store above it on the browser's storage. Before each test the same signed-in person is written,
 * so the phone starts with one whole file and one secret.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { preferences } from './preferences';

const phone = vi.hoisted(() => ({
  files: new Map<string, string>(),
  secrets: new Map<string, string>(),
  locked: false,
}));

vi.mock('expo-file-system', () => ({
  Paths: {},
  File: class {
    constructor(
      _folder: unknown,
      readonly name: string,
    ) {}
    get exists() {
      return phone.files.has(this.name);
    }
    textSync = () => phone.files.get(this.name);
    write = (text: string) => void phone.files.set(this.name, text);
    moveSync(target: { name: string }) {
      phone.files.set(target.name, String(this.textSync()));
      phone.files.delete(this.name);
    }
  },
}));
vi.mock('expo-secure-store', () => ({
  getItem(key: string) {
    if (phone.locked) throw new Error('could not decrypt');
    return phone.secrets.get(key) ?? null;
  },
  setItem: (key: string, value: string) => void phone.secrets.set(key, value),
  deleteItemAsync: async (key: string) => void phone.secrets.delete(key),
}));

/** The phone's road, in place of the browser's that a plain import gives here. */
const kept: typeof import('./preferenceFile') = await import(new URL('./preferenceFile.ts', import.meta.url).href);

const signedIn = { user: { id: 1, name: 'Ana', token: 'abc' }, is_login: true };

beforeEach(() => {
  phone.locked = false;
  kept.writePreferences(signedIn, []);
});

it('keeps the token of a phone in its key store alone', () => {
  expect([...phone.files.values()].join()).not.toContain('abc');
  expect(kept.readPreferences()).toEqual(signedIn);
  // A record without a user has no token either, which differs from the one last kept, so the
  // entry is deleted.
  kept.writePreferences({ is_login: false }, []);
  expect(phone.secrets.size).toBe(0);
});

it('takes the copy that is whole when a phone died while writing', () => {
  const [[name, text]] = phone.files;
  phone.files.set('preferences.next.json', text);
  // Nine characters leave `{"user":{`, which can't be parsed, so reading goes on to the copy
  // beside it.
  phone.files.set(name, text.slice(0, 9));
  expect(kept.readPreferences()).toEqual(signedIn);
});

it('starts without a token when the key store fails', () => {
  phone.locked = true;
  expect(kept.readPreferences()).toMatchObject({ user: { id: 1, token: undefined } });
});

it('starts empty from a damaged store, and lives on without room for a new one', () => {
  localStorage.setItem('preferences', '{"is_login":tr');
  // What a window keeps for itself would otherwise be laid over the damaged record.
  sessionStorage.clear();
  preferences.reload();
  expect(preferences.get('is_login')).toBeUndefined();
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('quota');
  });
  // The value is set in memory before the write fails, so it can still be read afterwards.
  preferences.set({ is_login: true });
  expect(preferences.get('is_login')).toBe(true);
});
