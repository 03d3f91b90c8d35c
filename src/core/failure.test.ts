/*
 * Checks that a logged fault names the latest request and the place in the code, without the
 * error's message.
 */
import { expect, it, vi } from 'vitest';
import { testBackend } from '../../backend/testing';
import { getProducts } from '../api/product';
import { reportFailure } from './failure';

const bench = testBackend();

it('a fault leaves its place and the request in the log, and nothing of the answer', async () => {
  await bench.signIn();
  await getProducts('', 1, 0, 0);
  const log = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  // The message spans two lines: dropping only the stack's first line would leave "at home" in the
  // log.
  reportFailure(new SyntaxError('Unexpected "<", "token: s3cr3t\n at home" is not JSON'));
  const [[logged]] = log.mock.calls;
  expect(logged).toMatch(/^SyntaxError after product\/getProducts\nat .*failure\.test/s);
  expect(logged).not.toMatch(/s3cr3t|at home/);
  log.mockRestore();
});
