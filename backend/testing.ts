import { afterAll, beforeAll, beforeEach } from 'vitest';
import { isSet } from '../src/api/answers';
import type { SignInAnswer } from '../src/api/session';
import { getTableOrders } from '../src/api/table';
import { storeAddress } from '../src/core/installation';
import { attachStack, type Params } from '../src/core/router';
import { storeSignIn } from '../src/core/session';
import { dialogs } from '../src/platform/dialogs';
import { type Backend, startBackend } from './server';
import { createShop } from './shop';

interface Bench extends Backend {
  /** What the screens asked of the router, as "open home" with its parameters. */
  moves: [move: string, params?: Params][];
  signIn: (email?: string) => Promise<void>;
  /** Begins with new records: nobody is signed in any more. */
  renew: () => void;
}

/** A back end for one test file, with the app pointed at it and a router that only writes down. */
export function testBackend(edition = 0, options: { numbersAsTexts?: boolean } = {}): Bench {
  const bench = { moves: [] as Bench['moves'] } as Bench;
  const move = (name: string) => (scene: string, params: Params) => void bench.moves.push([`${name} ${scene}`, params]);
  const aim = () => storeAddress(`${bench.url}/api/v3/`);
  beforeAll(async () => {
    const backend = await startBackend({ edition, ...options });
    Object.assign(bench, backend);
    bench.renew = () => {
      backend.shop = createShop(edition);
      bench.shop = backend.shop;
    };
    aim();
  });
  beforeEach(async () => {
    // What the test before still asked for would meet this one's trouble.
    await idle();
    aim();
    bench.trouble.length = 0;
    bench.requests.length = 0;
    bench.moves.length = 0;
    dialogs.questions = [];
    dialogs.toasts = [];
    attachStack({
      open: move('open'),
      replace: move('replace'),
      back: () => void bench.moves.push(['back']),
      refresh: (record) => void bench.moves.push(['refresh', record]),
    });
  });
  afterAll(() => bench.close());
  bench.signIn = async (email = 'admin@tarvelo.cr') => {
    const user = bench.shop.users.find((candidate) => candidate.email === email);
    const response = await fetch(`${bench.url}/api/v3/authenticate`, {
      method: 'POST',
      body: JSON.stringify({ email, password: user?.password }),
    });
    storeSignIn((await response.json()) as SignInAnswer, true);
  };
  return bench;
}

/** Requests of the app that have no answer yet. */
let pending = 0;
const ask = globalThis.fetch;
const turn = setImmediate;
const pause = () => new Promise((resolve) => turn(resolve));

globalThis.fetch = async (...request) => {
  pending += 1;
  try {
    const response = await ask(...request);
    const { status, headers } = response;
    return new Response(await response.arrayBuffer(), { status, headers });
  } finally {
    pending -= 1;
  }
};

/** Every answer is there, late ones too, and the app has done with it what it does. */
export async function idle(): Promise<void> {
  do await pause();
  while (pending > 0);
  for (let turns = 0; turns < 3; turns++) await pause();
}

/** The latest toast as one text, its two lines parted by " / ". */
export const lastToast = (): string => {
  const shown = dialogs.toasts.at(-1);
  return shown ? [shown.title, shown.text].filter(Boolean).join(' / ') : '';
};

/** Taps a button of the open question. */
export function press(label: string): void {
  const { question } = dialogs;
  const position = question?.choices.findIndex((choice) => choice.label === label) ?? -1;
  if (!question || position < 0) throw new Error(`no button "${label}" on "${question?.title ?? 'no question'}"`);
  question.answer(position);
}

/** Goes on from whatever is asked, if anything is. */
export function answer(): void {
  const { question } = dialogs;
  question?.answer(question.choices.findLastIndex(({ kind }) => kind !== 'cancel'));
}

/** The tables of the first restaurant: all, those with an order, and those without one. */
export const allTables = async () => (await getTableOrders('', 1, 0, 0, 1000)).tables;
export const takenTables = async () => (await allTables()).filter(({ has_order }) => isSet(has_order));
export const freeTables = async () => (await allTables()).filter(({ has_order }) => !isSet(has_order));
