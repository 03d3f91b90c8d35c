/*
 * Brings packages and web build up to date, then loads tsx, without which the TypeScript bench
 * couldn't be imported.
 */
import { buildWeb, install } from './setup.mjs';

await install();
await buildWeb();
await import('tsx');
await import('../journeys/bench.ts');
