/*
 * Checks when announceUpdate speaks up, by exchanging the backend's version route for one with a
 * chosen answer. The route table and AppConfig are shared between tests, so both are put back
 * after each.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { routes } from '../../backend/routes';
import { press, testBackend } from '../../backend/testing';
import { AppConfig } from '../core/config';
import { dialogs } from '../platform/dialogs';
import { announceUpdate } from './announceUpdate';

const VERSION = 'Nubrilo_app/public/api/v2/version/get_version';
const bench = testBackend();
const original = routes.open[VERSION];

afterEach(() => {
  AppConfig.COMPANY_TYPE_ID = 0;
  routes.open[VERSION] = original;
});

it('tells once of a version that is too old, and lets the person go on', async () => {
  routes.open[VERSION] = () => ({ is_active: '0' });
  // Not awaited yet: the promise waits for the question to be answered, and press() comes further
  // down.
  const told = announceUpdate();
  await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Se requiere una actualizacion!'));
  press('Actualizar');
  await told;
  expect(dialogs.question).toBeUndefined();
});

it.each([{ is_active: 1 }, {}, null])('says nothing after %j', async (answer) => {
  routes.open[VERSION] = () => answer;
  await announceUpdate();
  // The one request shows that the version was asked for and the silence comes from the answer.
  expect([bench.requests.length, dialogs.question]).toEqual([1, undefined]);
});

it('does not ask in online invoicing', async () => {
  AppConfig.COMPANY_TYPE_ID = 11;
  await announceUpdate();
  expect(bench.requests).toEqual([]);
});
