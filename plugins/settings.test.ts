/*
 * Takes one temporary folder through the release check: nothing set, the same settings, one
 * missing, and none at all. The order matters, as later steps rely on the file that keepSettings
 * wrote.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, it, vi } from 'vitest';
import { checkRelease, keepSettings } from './settings';

// Also undoes what checkRelease itself put into the environment, since both names were stubbed.
afterEach(() => vi.unstubAllEnvs());

it('refuses a release with other settings than its native project, or without a back end', () => {
  const folder = mkdtempSync(join(tmpdir(), 'settings-'));
  expect(() => checkRelease(folder)).toThrow('EXPO_PUBLIC_API_URL');
  vi.stubEnv('EXPO_PUBLIC_API_URL', 'https://example.com/api/v3/');
  vi.stubEnv('EXPO_PUBLIC_COMPANY_TYPE_ID', '7');
  keepSettings(folder);
  expect(() => checkRelease(folder)).not.toThrow();
  // The address stays set, so the kept settings aren't filled in.
  vi.stubEnv('EXPO_PUBLIC_COMPANY_TYPE_ID', undefined);
  expect(() => checkRelease(folder)).toThrow('EXPO_PUBLIC_COMPANY_TYPE_ID: missing instead of 7');
  // As in Xcode.
  vi.stubEnv('EXPO_PUBLIC_API_URL', undefined);
  expect(() => checkRelease(folder)).not.toThrow();
  expect(process.env).toMatchObject({
    EXPO_PUBLIC_API_URL: 'https://example.com/api/v3/',
    EXPO_PUBLIC_COMPANY_TYPE_ID: '7',
  });
});
