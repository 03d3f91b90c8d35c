import { File, Paths } from 'expo-file-system';
import * as SecureStore from 'expo-secure-store';
import type { Stored } from './stored';

const TOKEN_KEY = 'session_token';
/** What the key store holds; null until that is known. It is slow, and most changes are of other things. */
let kept: string | undefined | null = null;
const file = () => new File(Paths.document, 'preferences.json');
const next = () => new File(Paths.document, 'preferences.next.json');

function parse(source: File): Stored | undefined {
  try {
    return source.exists ? JSON.parse(source.textSync()) : undefined;
  } catch {
    return undefined;
  }
}

/** Nothing when the key store can't read its own entry any more: then the person signs in again. */
function readToken(): string | undefined {
  try {
    kept = SecureStore.getItem(TOKEN_KEY) ?? undefined;
    return kept;
  } catch {
    return undefined;
  }
}

/** The sign-in token lives in the system's key store; callers see one record. */
export function readPreferences(): Stored {
  const stored = parse(file()) ?? parse(next()) ?? {};
  return stored.user ? { ...stored, user: { ...stored.user, token: readToken() } } : stored;
}

export function writePreferences(values: Stored, _changed?: readonly string[]): void {
  const { token, ...user } = (values.user ?? {}) as { token?: string };
  if (token !== kept) {
    if (token) SecureStore.setItem(TOKEN_KEY, token);
    else void SecureStore.deleteItemAsync(TOKEN_KEY).catch(() => undefined);
    kept = token;
  }
  // Written beside the old file first: a phone that dies in between keeps one whole copy.
  const copy = next();
  copy.write(JSON.stringify(values.user ? { ...values, user } : values));
  copy.moveSync(file(), { overwrite: true });
}

/** An app on a device has one window. */
export const watchPreferences = (_onChange: () => void): void => undefined;
