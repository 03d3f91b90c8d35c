import { buildWeb } from '../scripts/setup.mjs';
import { findBrowser } from './browser';

/** Once, before the roads start side by side: the app is built and the browser unpacked. */
export default async function prepare(): Promise<void> {
  await buildWeb();
  findBrowser();
}
