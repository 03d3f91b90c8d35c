import { afterEach, expect, it, vi } from 'vitest';
import { ConnectionError, send } from './request';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it.each([
  [{}, 30],
  [{ slow: true }, 60],
])('gives up a connection that died in silence (%o: after %i seconds)', async (options, seconds) => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', (_url: string, { signal }: { signal: AbortSignal }) => {
    return new Promise((_resolve, reject) => signal.addEventListener('abort', reject));
  });
  const ended = vi.fn();
  const answer = send('sales/addSale', {}, options).catch(ended);
  await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  await answer;
  expect(ended).toHaveBeenCalledWith(expect.any(ConnectionError));
});
