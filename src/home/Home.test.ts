/*
 * Runs Home against a test backend to check what happens when the app opens: the version check,
 * the daily renewal of the token, the menu and the errors told. Each test changes a route, the
 * stored user or the connection, starts a Home, and then looks at its state, the stored
 * preferences and the requests sent. Routes, preferences and AppConfig are shared between tests,
 * so whatever a test replaces has to be put back.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { routes } from '../../backend/routes';
import { press, testBackend } from '../../backend/testing';
import { AppConfig, Edition } from '../core/config';
import { getDate } from '../core/dates';
import { dialogs } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import { Home } from './Home';

const VERSION = 'Nubrilo_app/public/api/v2/version/get_version';
const NO_CONNECTION = ['¡Error de conexión!', 'Revisa tu conexión a internet'];
const UNEXPECTED = ['¡Ha sucedido un error inesperado!', 'Intente nuevamente'];

const SESSION_OVER = ['¡Su sesión ha vencido!', 'Intente nuevamente o vuelva a iniciar sesión'];

const bench = testBackend();
/**
 * Taken before any test replaces these two routes; beforeEach puts them back.
 */
const original = { version: routes.open[VERSION], token: routes.signedIn.refreshToken };
/**
 * The paths in the order in which they were requested, so that a test can prove a call was made
 * once or not at all.
 */
const sent = () => bench.requests.map(({ path }) => path);
/**
 * Changes only the date in the stored user, which decides whether the token is renewed.
 */
const signedInOn = (date: string | undefined) =>
  preferences.set({ user: { ...preferences.get<object>('user'), date } });

beforeEach(async () => {
  routes.open[VERSION] = original.version;
  routes.signedIn.refreshToken = original.token;
  await bench.signIn();
  // Signing in makes requests of its own; without this they would show up in sent().
  bench.requests.length = 0;
});

describe('the daily renewal of the token', () => {
  it('happens once, at the first opening of a day, and keeps what was saved meanwhile', async () => {
    signedInOn('2020-02-29');
    // Not awaited yet: the name changes while the opening is under way, and would be lost if the
    // renewal wrote back a user it had read earlier.
    const opening = new Home().start();
    preferences.set({ user: { ...preferences.get<object>('user'), name: 'Ana Mora' } });
    await opening;
    const user = preferences.get<{ token: string }>('user');
    expect(user).toMatchObject({ date: getDate(), name: 'Ana Mora', email: 'admin@tarvelo.cr' });
    expect(user?.token).toMatch(/^admin-token\.\d+/);
    // The stored date is today's by now, so this second opening asks for the version only.
    await new Home().start();
    expect(sent()).toEqual([VERSION, 'refreshToken', VERSION]);
  });

  it('happens at the menu too, on a device that is never restarted', async () => {
    const home = new Home();
    await home.start();
    // Set back after the start, so that only showMenu can bring the date up to today.
    signedInOn('2020-02-29');
    home.showMenu();
    await vi.waitFor(() => expect(preferences.get('user')).toMatchObject({ date: getDate() }));
    expect(sent()).toEqual([VERSION, 'refreshToken']);
  });

  it('happens after a day on which the clock was years ahead', async () => {
    // A date in the future has to count as another day too; with a plain "older than today" the
    // token would not be renewed until 2999.
    signedInOn('2999-01-01');
    await new Home().start();
    expect(preferences.get('user')).toMatchObject({ date: getDate() });
  });

  it.each(['today', 'ayer', undefined])('does not happen for the date %s', async (date) => {
    signedInOn(date === 'today' ? getDate() : date);
    await new Home().start();
    expect(sent()).toEqual([VERSION]);
  });

  it.each([
    ['a refusal', 0, NO_CONNECTION],
    ['a refusal as text', '0', NO_CONNECTION],
    ['an error report', { error: 'server_error' }, UNEXPECTED],
    ['a token that is too old', { error: 'token_expired' }, SESSION_OVER],
    ['nothing', null, UNEXPECTED],
    ['an empty text', ' ', UNEXPECTED],
    ['a number', 1, UNEXPECTED],
  ])('leaves the user alone after %s', async (_name, answer, told) => {
    signedInOn('2020-02-29');
    const before = preferences.get('user');
    // The request succeeds and only its content is unusable, so the old token must stay and the
    // failure must be told.
    routes.signedIn.refreshToken = () => answer;
    const home = new Home();
    await home.start();
    expect([home.loading, home.failure]).toEqual([false, told]);
    expect(preferences.get('user')).toEqual(before);
  });

  // A lone 0 is a refusal, so a check that looked at the first digit only would turn this token
  // down.
  it('takes a token that begins with 0', async () => {
    signedInOn('2020-02-29');
    routes.signedIn.refreshToken = () => '0f3a';
    await new Home().start();
    expect(preferences.get('user')).toMatchObject({ token: '0f3a' });
  });
});

describe('the version check', () => {
  it.each([{ is_active: 0 }, { is_active: '2' }])('holds up a version that answers %j', async (answer) => {
    routes.open[VERSION] = () => answer;
    const home = new Home();
    // Not awaited because it does not end: check asks for the update again and again, and so
    // loading stays true.
    void home.start();
    await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Se requiere una actualizacion!'));
    press('Actualizar');
    await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Se requiere una actualizacion!'));
    home.showMenu();
    expect([home.loading, home.menu.visible]).toEqual([true, false]);
  });

  // An answer without is_active is no proof of an old version, so it is told as an error and
  // nobody is sent to the store.
  it('demands nothing after an answer that does not tell', async () => {
    routes.open[VERSION] = () => ({ message: 'Too Many Attempts.' });
    const home = new Home();
    await home.start();
    expect([home.trouble, dialogs.question]).toEqual([UNEXPECTED, undefined]);
  });

  it.each([
    ['drop', NO_CONNECTION],
    ['html', UNEXPECTED],
    ['error', UNEXPECTED],
  ] as const)('that ends in "%s" is told, and works when tried again', async (answer, told) => {
    // Only the first request fails, so the check called again below gets its answer.
    bench.trouble.push({ path: VERSION, answer, times: 1 });
    const home = new Home();
    await home.start();
    expect(home.trouble).toEqual(told);
    await home.check();
    expect([home.loading, home.trouble]).toEqual([false, undefined]);
  });
});

it.each(['with', 'without'])('opens the menu that was asked for too early, %s a connection', async (connection) => {
  if (connection === 'without') bench.trouble.push({ path: VERSION, answer: 'drop', times: 1 });
  const home = new Home();
  const opening = home.start();
  // Home is still loading, so the wish is only remembered; finish opens the menu, also when the
  // check has failed.
  home.showMenu();
  expect(home.menu.visible).toBe(false);
  await opening;
  expect(home.menu.visible).toBe(true);
});

it.each(['drop', 'html'] as const)('lets readers of meters work when the check ends in "%s"', async (answer) => {
  // AppConfig outlives the test, which is why the last line sets the edition back.
  AppConfig.COMPANY_TYPE_ID = Edition.WATER_UTILITY;
  preferences.set({ permission: [{ slug: 'seemeasure' }] });
  bench.trouble.push({ path: VERSION, answer, times: 1 });
  const home = new Home();
  const opening = home.start();
  // Looked at before the opening has ended: readers of meters do not wait for the answer.
  expect(home.loading).toBe(false);
  await opening;
  expect([home.loading, home.trouble]).toEqual([false, undefined]);
  AppConfig.COMPANY_TYPE_ID = Edition.SHOP;
});

it('gives a person without a company a way out', async () => {
  preferences.set({ companies: [] });
  const home = new Home();
  await home.start();
  // Nothing failed here; the trouble comes from the missing company alone.
  expect([home.loading, home.trouble?.[0]]).toEqual([false, '¡No tiene compañías asignadas!']);
  await home.signOut();
  expect(bench.moves).toEqual([['replace authtype', {}]]);
  expect(preferences.get('is_login')).toBe(false);
});
