/** For tests: the connection as it was before a test made it bad. */
export const honestFetch = globalThis.fetch;

const answerOf = (value: unknown) => new Response(JSON.stringify(value));

/**
 * A connection on which requests get lost, answers get lost, requests arrive late, and errors look like answers: most
 * often on one path. The answered function lets everything that is late arrive.
 */
export function badConnection(path: string, chance: () => number, bad: number) {
  const late: (() => Promise<unknown>)[] = [];
  const arrive = async () => {
    for (const request of late.splice(0)) await request();
  };
  globalThis.fetch = async (url, options) => {
    if (late.length && chance() < 0.4) await arrive();
    const counts = String(url).includes(path);
    if (chance() > (counts ? bad : bad / 3)) return honestFetch(url, options);
    const kind = Math.floor(chance() * 7);
    const send = () => honestFetch(url, { ...options, signal: undefined });
    if (kind === 0) throw new TypeError('dropped');
    if (kind === 1 && counts) {
      late.push(send);
      throw new TypeError('late');
    }
    if (kind === 2) return answerOf({ error: 'server_error' });
    if (kind === 3) return answerOf(false);
    await send();
    if (kind === 4) return answerOf({ message: 'Too Many Attempts.' });
    if (kind === 5) return answerOf(null);
    throw new TypeError('lost');
  };
  return arrive;
}
