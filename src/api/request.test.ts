/*
 * Checks when `send` gives up a request, on a faked clock, so that minutes pass at once. Each test
 * replaces the transport with one that stays silent or delivers in timed steps, moves the clock to
 * the edge of the allowed silence and looks at the error that comes out. The clock has to be faked
 * before `send` starts its timer.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { getDeviceRepairOrder } from './deviceRepair';
import { ConnectionError, LateAnswer, send } from './request';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// The size row: 5,000,000 bytes at 20 per millisecond add 250 seconds to the basic 30.
it.each([
  [{}, 30],
  [{ slow: true }, 60],
  [{ slow: 'report' }, 120],
  [{ slow: 'minutes' }, 300],
  [{ size: 5_000_000 }, 280],
] as const)('gives up a connection that died in silence (%o: after %i seconds)', async (options, seconds) => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', (_url: string, { signal }: { signal: AbortSignal }) => {
    // Settles only through the abort, so nothing but the timer in `send` can end the wait.
    return new Promise((_resolve, reject) => signal.addEventListener('abort', reject));
  });
  const ended = vi.fn();
  const answer = send('sales/addSale', undefined, options).catch(ended);
  await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  await answer;
  expect(ended).toHaveBeenCalledWith(expect.any(LateAnswer));
});

it('waits for a long answer as long as more of it arrives', async () => {
  vi.useFakeTimers();
  const piece = (text: string, seconds: number) =>
    new Promise<Uint8Array>((resolve) => setTimeout(resolve, seconds * 1000, new TextEncoder().encode(text)));
  const answering = (...pieces: [text: string, seconds: number][]) =>
    vi.stubGlobal('fetch', async (_url: string, { signal }: { signal: AbortSignal }) => {
      const left = [...pieces];
      // The stream pulls again only once the last pull is done, so the delays add up: 25, 50, 75
      // seconds.
      const pull = async (body: ReadableStreamDefaultController) => {
        const next = left.shift();
        if (next) body.enqueue(await piece(...next));
        else body.close();
      };
      const start = (body: ReadableStreamDefaultController) =>
        signal.addEventListener('abort', () => body.error(new Error('aborted')));
      return new Response(new ReadableStream({ start, pull }));
    });
  const arriving = vi.fn();
  const ask = () => send('offline/getOfflineProducts', {}, { arriving });

  answering(['["ma', 25], ['íz', 25], ['"]', 25]);
  const whole = ask();
  await vi.advanceTimersByTimeAsync(75_000);
  expect(await whole).toEqual(['maíz']);
  // Running totals in bytes, not characters: "í" takes two in UTF-8, so the second piece adds 3.
  expect(arriving.mock.calls).toEqual([[4], [7], [9]]);

  answering(['[', 25], [']', 25]);
  const orders = getDeviceRepairOrder(1);
  await vi.advanceTimersByTimeAsync(50_000);
  expect(await orders).toEqual([]);

  answering(['["ma', 25], ['íz"]', 31]);
  // The handler is attached before the clock moves, or the rejection would go unhandled. The first
  // piece restarts the 30 seconds at 25, so the abort at 55 comes before the second piece, due at
  // 56.
  const cut = expect(ask()).rejects.toThrow(ConnectionError);
  await vi.advanceTimersByTimeAsync(60_000);
  await cut;
});

it('waits for pictures as long as more of them leaves, and knows whether they can have arrived', async () => {
  vi.useFakeTimers();
  let left = (_share: number) => {};
  vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(function (this: XMLHttpRequest, body) {
    const total = String(body).length;
    const { onprogress } = this.upload as unknown as { onprogress: (event: object) => void };
    left = (share) => onprogress({ loaded: share * total, total });
  });
  const images = ['x'.repeat(3_000_000)];
  const ask = () => send('deviceRepair/addDeviceRepairOrder', { images }, { uploads: true });

  for (const [share, settling] of [
    [0.5, 0],
    [1, 45_000],
  ]) {
    const gone = vi.fn();
    const answer = ask().catch(gone);
    // Lets the pending promises run, so that `left` belongs to this request before progress is
    // reported.
    await vi.advanceTimersByTimeAsync(0);
    for (let part = 1; part <= 9; part++) {
      await vi.advanceTimersByTimeAsync(25_000);
      left((share * part) / 9);
    }
    await vi.advanceTimersByTimeAsync(29_999);
    expect(gone).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    await answer;
    expect(gone).toHaveBeenCalledWith(expect.any(LateAnswer));
    // With half sent, about 1,500,000 bytes are missing, far over the 100,000 allowed, hence 0.
    // With all sent it is 30,000 + 3,000,015 / 200, a fraction above 45,000, hence the rounding.
    expect(Math.round(gone.mock.calls[0][0].settling / 1000) * 1000).toBe(settling);
  }
  vi.restoreAllMocks();
});
