/*
 * Runs a walk as a Vitest test against a back end started for it alone, while the browser is
 * launched once and shared. The back end has to start first, because the page opens at its
 * address.
 */
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Backend, startBackend } from '../backend/server';
import { launch, openApp, PHONE } from './browser';

const ROOT = join(import.meta.dirname, '..');
const PICTURES = join(ROOT, 'journeys', 'failed');

interface Options {
  edition?: number;
  viewport?: typeof PHONE;
}

let browser: Browser;

beforeAll(async () => {
  browser = await launch();
});

afterAll(() => browser.close());

/** A walk through the app with a back end and a page of its own. When it fails, the last view is kept as a picture. */
export function journey(
  name: string,
  walk: (page: Page, backend: Backend) => Promise<void>,
  { edition, viewport = PHONE }: Options = {},
): void {
  test(name, async () => {
    const backend = await startBackend({ edition, app: join(ROOT, 'dist') });
    const page = await openApp(browser, backend.url, viewport);
    const errors: string[] = [];
    // Errors thrown in the page don't fail a walk by themselves. They are gathered here and
    // checked after it, inside the `try`, so they get a picture too.
    page.on('pageerror', (error) => errors.push(error.stack ?? error.message));
    try {
      await walk(page, backend);
      expect(errors, 'errors that the app left uncaught').toEqual([]);
    } catch (error) {
      mkdirSync(PICTURES, { recursive: true });
      // Runs of other characters become one hyphen: "a form is lost" gives `a-form-is-lost.png`.
      const path = join(PICTURES, `${name.replaceAll(/\W+/g, '-')}.png`);
      // Must come before `finally`, which closes the page.
      await page.screenshot({ path });
      console.error(`The page when "${name}" failed: ${path}`);
      // Without this the test would pass.
      throw error;
    } finally {
      await page.context().close();
      await backend.close();
    }
  });
}
