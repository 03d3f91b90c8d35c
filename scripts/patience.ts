import { vi } from 'vitest';

/** What a test waits for may take long on a busy machine. */
const { waitFor } = vi;
vi.waitFor = (callback, options = 25_000) => waitFor(callback, options);
