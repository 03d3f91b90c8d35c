import { preferences } from '../platform/preferences';

/** The server was not reached, or the connection broke before the answer was complete. */
export class ConnectionError extends Error {}

/** The bases of an installation; each ends in a slash. */
export type Base = 'api' | 'api_image' | 'api_ta';

interface Options {
  base?: Base;
  /** A full address of an outside service, in place of a base and a path. Such requests carry no token. */
  address?: string;
  token?: boolean;
  method?: 'POST' | 'GET';
}

const JSON_HEADERS = { Accept: 'application/json', 'Content-Type': 'application/json' };

function addressOf(path: string, { base = 'api', address, token = true }: Options): string {
  if (address !== undefined) return address + path;
  const url = (preferences.get<string>(base) ?? '') + path;
  return token ? `${url}?token=${encodeURIComponent(preferences.get<{ token?: string }>('user')?.token ?? '')}` : url;
}

/**
 * Sends one request and hands over the decoded answer. The status code says nothing: the back end tells
 * everything in its JSON, so only a missing answer or one that is not JSON fails.
 * A text body goes out unchanged; in a record, keys without a value are left out and null travels as null.
 */
export async function send<Answer>(path: string, body?: object | string, options: Options = {}): Promise<Answer> {
  const { method = 'POST' } = options;
  const form = body instanceof FormData;
  const url = addressOf(path, options);
  let text: string;
  try {
    const response = await fetch(url, {
      method,
      headers: form ? { Accept: 'application/json' } : JSON_HEADERS,
      body: form || typeof body === 'string' ? (body as BodyInit) : body && JSON.stringify(body),
    });
    text = await response.text();
  } catch (error) {
    // Phones and browsers each have their own words for it; the cause is the same.
    throw new ConnectionError(String(error));
  }
  return JSON.parse(text) as Answer;
}

/** Waits for an answer, but not for ever: a phone never tells of a connection that died in silence. */
export function inTime<Answer>(answer: Promise<Answer>, patience = 20_000): Promise<Answer> {
  let timer: ReturnType<typeof setTimeout>;
  const end = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new ConnectionError('no answer')), patience);
  });
  return Promise.race([answer, end]).finally(() => clearTimeout(timer));
}

/** Exactly these keys of a long body in the back end's order, whatever order the record was built in. */
export const inOrder = <Fields extends object>(record: Fields, keys: readonly (keyof Fields & string)[]): object =>
  Object.fromEntries(keys.map((key) => [key, record[key]]));

/** A request whose body is a flat record: the arguments take the keys in order. */
export function request<Answer, Arguments extends unknown[] = []>(
  path: string,
  keys: readonly string[] = [],
  options?: Options & { fixed?: Record<string, unknown> },
): (...values: Arguments) => Promise<Answer> {
  return (...values) => send<Answer>(path, keys.length ? bodyOf(keys, values, options?.fixed) : undefined, options);
}

function bodyOf(keys: readonly string[], values: readonly unknown[], fixed?: Record<string, unknown>) {
  let position = 0;
  return Object.fromEntries(keys.map((key) => [key, fixed && key in fixed ? fixed[key] : values[position++]]));
}
