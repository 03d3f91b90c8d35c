/*
 * Runs the Login model against the test backend and compares what it leaves behind: router moves,
 * requests, the last toast and the stored preferences. Before each test there is a fresh Login
 * with both fields filled in and no stored user, so a failure case has to spoil just one thing.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { lastToast, testBackend } from '../../backend/testing';
import { firstScene } from '../core/session';
import { preferences } from '../platform/preferences';
import { Login } from './Login';

const bench = testBackend();
let login: Login;

beforeEach(() => {
  preferences.remove('user');
  login = new Login();
  login.setEmail('admin@tarvelo.cr');
  login.setPassword('admin123');
});

describe('signing in', () => {
  it('keeps who signed in and opens home, once for a double tap', async () => {
    // The second call begins while the first awaits its answer. `signingIn` was set before that
    // await, so the second returns at once and a single request goes out.
    await Promise.all([login.signIn(), login.signIn()]);
    expect(bench.moves).toEqual([['replace home', {}]]);
    expect(bench.requests).toHaveLength(1);
    expect(preferences.get('user')).toMatchObject({
      name: 'Ana Mora Jiménez',
      token: expect.stringMatching(/^admin-token/),
    });
    expect(firstScene()).toBe('home');
  });

  it('is forgotten at the next start when the switch is off', async () => {
    login.toggleRemember();
    await login.signIn();
    preferences.reload();
    expect(firstScene()).toBe('authtype');
    expect(preferences.get('user')).toBeUndefined();
    expect(preferences.get('companies')).toHaveLength(1);
  });

  it('is given up by going back', async () => {
    // signIn has run as far as its request when leave() is called; the answer then finds `left`
    // set and is neither stored nor followed by a move.
    const late = login.signIn();
    login.leave();
    await late;
    expect([bench.moves, preferences.get('user')]).toEqual([[], undefined]);
  });

  it.each([
    ['a blank e-mail', () => login.setEmail('  '), '¡Advertencia! / ¡Debe de registrar el correo y contraseña!'],
    ['a wrong password', () => login.setPassword('no'), '¡Error de autentificación! / Intente nuevamente'],
    [
      'no connection',
      () => bench.trouble.push({ path: 'authenticate', answer: 'drop' }),
      '¡Error de conexión! / Revisa tu conexión a internet',
    ],
    [
      'a page in place of an answer',
      () => bench.trouble.push({ path: 'authenticate', answer: 'html' }),
      '¡Ha sucedido un error inesperado! / Intente nuevamente',
    ],
  ])('tells of %s and keeps the fields', async (_case, spoil, told) => {
    spoil();
    await login.signIn();
    expect(lastToast()).toBe(told);
    // The flag must be down again for another try to be possible. With a blank e-mail it was never
    // raised.
    expect([login.signingIn, login.password !== '', bench.moves.length]).toEqual([false, true, 0]);
    expect(preferences.get('user')).toBeUndefined();
  });
});

it.each([
  [' admin@tarvelo.cr ', '¡Correo confirmado! / ¡Por favor revise su bandeja de entrada!'],
  ['nadie@tarvelo.cr', '¡El correo nadie@tarvelo.cr no existe! / Intente nuevamente'],
])('asks for a new password for "%s"', async (email, told) => {
  // recover() sends nothing while the dialog is closed, so it is opened first.
  login.showRecovery();
  login.setRecoveryEmail(email);
  await login.recover();
  expect([login.recovering, lastToast()]).toEqual([false, told]);
});
