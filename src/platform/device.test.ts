/*
 * Checks that the web variant takes its version from package.json.
 */
import { expect, it, vi } from 'vitest';
import { appVersion } from './device.web';

vi.mock('../../package.json', () => ({ version: '1.2.3' }));

it('has the version that was raised for the store', () => expect(appVersion).toBe('1.2.3'));
