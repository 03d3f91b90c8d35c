import { observable, runInAction } from 'mobx';
import { readPreferences, watchPreferences, writePreferences } from './preferenceFile';
import type { Stored } from './stored';

const usable = (value: unknown): Stored =>
  value && typeof value === 'object' && !Array.isArray(value) ? (value as Stored) : {};

const values = observable.map<string, unknown>(usable(readPreferences()), { deep: false });

function change(keys: readonly string[], action: () => void): void {
  runInAction(action);
  try {
    writePreferences(Object.fromEntries(values), keys);
  } catch {
    // A device without room for them: they serve until the app ends.
    console.warn('preferences not kept');
  }
}

/** Small values kept across starts. What `get` returns belongs to the store: copy it before changing it. */
export const preferences = {
  get<T>(key: string): T | undefined {
    return values.get(key) as T | undefined;
  },

  /** Stores a JSON copy of every key given, all in one write. */
  set(changed: Stored): void {
    const copy = JSON.parse(JSON.stringify(changed)) as Stored;
    change(Object.keys(copy), () => {
      for (const [key, value] of Object.entries(copy)) values.set(key, value);
    });
  },

  remove(key: string): void {
    if (values.has(key)) change([key], () => values.delete(key));
  },

  /** Reads the stored text again, as a new start of the app does. */
  reload(): void {
    runInAction(() => values.replace(usable(readPreferences())));
  },
};

watchPreferences(preferences.reload);
