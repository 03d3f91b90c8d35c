import { beforeEach, vi } from 'vitest';
import { press, type testBackend } from '../../backend/testing';
import { setEngine } from '../platform/database';
import { dialogs } from '../platform/dialogs';
import { openTestEngine } from '../platform/testEngine';
import { downloadStore } from './store/download';
import { openStore, store } from './store/store';
import { Transfer } from './transfer/Transfer';

/** An empty device before each test, signed in to both companies. */
export function testDevice(bench: ReturnType<typeof testBackend>): void {
  setEngine(async () => openTestEngine());
  beforeEach(async () => {
    await store.close();
    await bench.signIn('gerencia@tarvelo.cr');
  });
}

/** The same with a complete store. */
export function testStore(bench: ReturnType<typeof testBackend>): void {
  testDevice(bench);
  beforeEach(async () => {
    await downloadStore(new Transfer());
    await openStore();
    bench.requests.length = 0;
  });
}

/** Waits for a question and taps its button. */
export async function answer(label: string): Promise<string> {
  await vi.waitFor(() => {
    if (!dialogs.question) throw new Error(`no question for "${label}"`);
  });
  const { title = '', message = '' } = dialogs.question ?? {};
  press(label);
  return `${title} ${message}`;
}
