import { vi } from 'vitest';

/** What a test waits for may take as long as the test itself. */
const { waitFor } = vi;
vi.waitFor = (callback, options = 25_000) => waitFor(callback, options);

/** Node has no browser storage; every test file starts with an empty one. */
function emptyStorage(): Storage {
  const kept = new Map<string, string>();
  return {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => void kept.set(key, value),
    removeItem: (key: string) => void kept.delete(key),
    clear: () => kept.clear(),
    key: (position: number) => [...kept.keys()][position] ?? null,
    get length() {
      return kept.size;
    },
  };
}

globalThis.localStorage = emptyStorage();
globalThis.sessionStorage = emptyStorage();
