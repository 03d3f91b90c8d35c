import { type FormBody, formBody } from '../platform/formBody';
import { preferences } from '../platform/preferences';
import { upload } from '../platform/upload';
import { currentPerson, currentToken, hasOtherToken, noteRefusal, refusesToken } from './refusedToken';
import { RouteNames } from './routes';

/** The server was not reached, or the connection broke before the answer was complete. */
export class ConnectionError extends Error {
  constructor(
    text = '',
    /** Milliseconds in which the back end may still be doing what was asked; 0 when it can't have heard all of it. */
    readonly settling = 0,
  ) {
    super(text);
  }
}

/** Nothing came in time: the line may be dead, or the back end still at work. */
export class LateAnswer extends ConnectionError {}

/** The bases of an installation; each ends in a slash. */
export type Base = 'api' | 'api_image' | 'api_ta';

interface Options {
  base?: Base;
  /** A full address of an outside service, in place of a base and a path. Such requests carry no token. */
  address?: string;
  token?: boolean;
  method?: 'POST' | 'GET';
  /**
   * The answer takes the back end long, or must not be given up early; a report longer still, and "minutes" where the
   * person was told so.
   */
  slow?: boolean | 'report' | 'minutes';
  /** Bytes of the files in a form. */
  size?: number;
  /** Brings pictures: it is waited for as long as more of it leaves, and given up soon after nothing does. */
  uploads?: boolean;
  /** Told how many bytes there are of a long answer; that is waited for as long as more of it arrives. */
  arriving?: (bytes: number) => void;
  /** Reads the text of an answer that is too long for one piece of work. */
  parse?: (text: string) => Promise<unknown>;
}

/** A phone never tells of a connection that died in silence: after so many milliseconds nobody waits any more. */
const PATIENCE = 30_000;
/** Bytes that a poor connection still takes in a millisecond: a picture or a long document needs its time. */
const PACE = 20;
/** Bytes of pictures that a back end surely puts away in a millisecond. */
const STORING = 200;
/** Bytes on their way that nobody tells of: what is short of the end by more has not arrived whole. */
const ON_ITS_WAY = 100_000;

let answered = '';

/** What was answered last, for the log: without its parameters, which somebody may have typed. */
export const latestPath = (): string => answered;

function addressOf(path: string, { base = 'api', address, token = true }: Options): string {
  if (address !== undefined) return address + path;
  const url = (preferences.get<string>(base) ?? '') + path;
  return token ? `${url}?token=${encodeURIComponent(currentToken())}` : url;
}

async function textOf(response: Response, arriving: (bytes: number) => void): Promise<string> {
  const reader = response.body?.getReader();
  if (!reader) return response.text();
  const decoder = new TextDecoder();
  let text = '';
  let bytes = 0;
  for (;;) {
    const { done, value } = await reader.read();
    if (done) return text + decoder.decode();
    text += decoder.decode(value, { stream: true });
    bytes += value.length;
    arriving(bytes);
  }
}

/**
 * Sends one request and hands over the decoded answer. The status code says nothing: the back end tells
 * everything in its JSON, so only a missing answer or one that is not JSON fails.
 * A text body goes out unchanged; in a record, keys without a value are left out and null travels as null.
 */
export async function send<Answer>(path: string, body?: object | string, options: Options = {}): Promise<Answer> {
  const sender = currentPerson();
  const answer = await deliver<Answer>(path, body, options);
  // Whoever renews the token tells of it himself, and other services know of none.
  if (path === RouteNames.REFRESH_TOKEN || options.address !== undefined || !refusesToken(answer)) return answer;
  // Nothing was done with a token that was replaced while the request was on its way.
  if (await hasOtherToken(sender)) return send(path, body, options);
  noteRefusal(sender.token ?? '');
  return answer;
}

async function deliver<Answer>(path: string, body: object | string | undefined, options: Options): Promise<Answer> {
  const { method = 'POST', slow = false, uploads = false, arriving, parse = JSON.parse } = options;
  const content: FormBody =
    body instanceof FormData
      ? await formBody(body)
      : { body: typeof body === 'string' ? body : JSON.stringify(body), type: 'application/json' };
  const { size = typeof content.body === 'string' ? content.body.length : 0 } = options;
  const longer = slow === 'minutes' ? 10 : slow === 'report' ? 4 : slow ? 2 : 1;
  const patience = PATIENCE * longer + (uploads ? 0 : size / PACE);
  let unsent = uploads ? size : 0;
  const url = addressOf(path, options);
  const end = new AbortController();
  const wait = () => setTimeout(() => end.abort(), patience);
  let timer = wait();
  const goOn = (bytes: number) => {
    clearTimeout(timer);
    timer = wait();
    arriving?.(bytes);
  };
  const request: RequestInit & { headers: Record<string, string> } = {
    method,
    // Cookies are for the back end alone.
    ...(options.address !== undefined && { credentials: 'omit' }),
    signal: end.signal,
    headers: { Accept: 'application/json', ...(content.type && { 'Content-Type': content.type }) },
    body: content.body,
  };
  let text: string;
  try {
    const left = (bytes: number, all: number) => {
      unsent = all - bytes;
      goOn(0);
    };
    const response = await (uploads ? upload(url, request, left) : fetch(url, request));
    text = await (arriving ? textOf(response, goOn) : response.text());
  } catch (error) {
    // Phones and browsers each have their own words for it; the cause is the same.
    const settling = unsent > ON_ITS_WAY ? 0 : PATIENCE + size / STORING;
    throw new (end.signal.aborted ? LateAnswer : ConnectionError)(String(error), settling);
  } finally {
    clearTimeout(timer);
  }
  answered = path.replace(/\?.*/s, '');
  return (await parse(text)) as Answer;
}

/** Exactly these keys of a long body in the back end's order, whatever order the record was built in. */
export const inOrder = <Fields extends object>(record: Fields, keys: readonly (keyof Fields & string)[]): object =>
  Object.fromEntries(keys.map((key) => [key, record[key]]));

type Complete<Fields, Keys extends readonly unknown[]> =
  Exclude<keyof Fields, Keys[number]> extends never ? unknown : { missing: Exclude<keyof Fields, Keys[number]> };

/** The keys of a long body in the back end's order. One that the record has and the list lacks does not compile. */
export const keysOf =
  <Fields extends object>() =>
  <const Keys extends readonly (keyof Fields & string)[]>(
    keys: Keys & Complete<Fields, Keys>,
  ): readonly (keyof Fields & string)[] =>
    keys;

/** A request whose body is a record of many fields. */
export const form =
  <Fields extends object, Answer = unknown>(path: string, options?: Options) =>
  <const Keys extends readonly (keyof Fields & string)[]>(keys: Keys & Complete<Fields, Keys>) =>
  (fields: Fields): Promise<Answer> =>
    send<Answer>(path, inOrder(fields, keys), options);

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
