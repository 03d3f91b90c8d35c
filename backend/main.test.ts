/*
 * Runs the backend's entry point in a process of its own and passes when it prints a local address
 * and nothing on stderr. Port 0 lets the system pick a free one.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { expect, it } from 'vitest';

// Here nothing stands in for what only a phone or a browser has.
it('starts by itself, without the app around it', async () => {
  const main = join(import.meta.dirname, 'main.ts');
  const backend = spawn(process.execPath, ['--import', 'tsx', main], { env: { ...process.env, PORT: '0' } });
  let said = '';
  backend.stderr.on('data', (text) => {
    said += text;
  });
  // Listened for before the race, so an early exit isn't missed and the wait after the kill can
  // still end.
  const ended = once(backend, 'exit');
  const [first] = await Promise.race([once(backend.stdout, 'data'), ended]);
  backend.kill();
  await ended;
  expect(said).toBe('');
  expect(String(first)).toContain('http://localhost:');
});
