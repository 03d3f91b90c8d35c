import type { Stored } from './preferences';

const KEY = 'preferences';

export function readPreferences(): Stored {
  try {
    return JSON.parse(localStorage.getItem(KEY) ?? '{}');
  } catch {
    return {};
  }
}

export function writePreferences(values: Stored): void {
  localStorage.setItem(KEY, JSON.stringify(values));
}
