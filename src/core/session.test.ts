import { expect, it } from 'vitest';
import { preferences } from '../platform/preferences';
import { firstScene } from './session';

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
  expect(preferences.get('user')).toEqual(scene === 'home' ? user : undefined);
  expect(preferences.get('companies')).toHaveLength(1);
});
