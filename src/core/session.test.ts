/*
 * Checks which scene a start opens from what is stored, and how the token's refusal, renewal and
 * sign-out affect each other. The first tests write preferences directly and need no sign-in; the
 * later ones sign in at the test back end and change the token it holds, so that the stored one no
 * longer matches.
 */
import { expect, it } from 'vitest';
import { testBackend } from '../../backend/testing';
import { getCashStatus } from '../api/cash';
import { tokenRefused } from '../api/refusedToken';
import { preferences } from '../platform/preferences';
import { AppConfig, Edition } from './config';
import { firstScene, renewToken, storeSignOut } from './session';

const bench = testBackend();

const user = { id: 1, token: 'abc' };

it.each([
  ['a remembered sign-in', { is_login: true, user }, 'home'],
  ['a sign-in that was not to be remembered', { is_login: false, user }, 'authtype'],
  ['a new device', {}, 'authtype'],
  ['a remembered sign-in without its user', { is_login: true }, 'authtype'],
  ['a remembered user without a token', { is_login: true, user: { id: 1 } }, 'authtype'],
])('starts after %s', (_name, stored, scene) => {
  for (const key of ['is_login', 'user']) preferences.remove(key);
  preferences.set({ ...stored, companies: [{ id: 1 }] });
  preferences.reload();
  expect(firstScene()).toBe(scene);
  // Any start that does not lead home removes the stored user, while the companies stay: they are
  // what tells a used device from a new one.
  expect(preferences.get('user')).toEqual(scene === 'home' ? user : undefined);
  expect(preferences.get('companies')).toHaveLength(1);
});

it('welcomes a workshop until somebody has signed in', () => {
  const edition = AppConfig.COMPANY_TYPE_ID;
  preferences.remove('is_login');
  preferences.remove('companies');
  expect(firstScene()).toBe('authtype');
  AppConfig.COMPANY_TYPE_ID = Edition.WORKSHOP;
  expect(firstScene()).toBe('splash');
  // An empty list is enough to end the welcome, because firstScene only asks whether `companies`
  // is undefined.
  preferences.set({ companies: [] });
  expect(firstScene()).toBe('authtype');
  AppConfig.COMPANY_TYPE_ID = edition;
});

it('knows a refused token until the person has another one, or has signed out', async () => {
  await bench.signIn();
  const [person] = bench.shop.users;
  const { token } = person;
  person.token = 'of another day';
  await getCashStatus(1);
  expect(tokenRefused()).toBe(true);
  // A failed renewal must not clear the refusal; only the successful one below, after the back end
  // has its old token again, does.
  await expect(renewToken()).rejects.toThrow();
  expect(tokenRefused()).toBe(true);
  person.token = token;
  await renewToken();
  expect(tokenRefused()).toBe(false);

  person.token = 'of another day';
  await getCashStatus(1);
  // Signing out blanks the stored token, so the request after it must not count as a refusal.
  storeSignOut();
  await getCashStatus(1);
  expect(tokenRefused()).toBe(false);
});

it('sends again what was on its way with a token that was replaced meanwhile', async () => {
  await bench.signIn();
  // Holds back the first status request only, so that the renewal overtakes it and its token is
  // outdated when it is handled.
  bench.trouble.push({ path: 'cash/getCashStatus', delay: 50, times: 1 });
  const status = getCashStatus(1);
  await renewToken();
  expect(await status).not.toHaveProperty('error');
  expect(tokenRefused()).toBe(false);
});
