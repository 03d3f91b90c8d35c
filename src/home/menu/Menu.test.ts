/*
 * Drives a Menu against the test backend and checks what comes out: moves of the router, requests,
 * questions, toasts and the menu's own flags. Most actions of the menu wait for a person, so a
 * test starts one without awaiting it, answers through menu.companies or press, and only then
 * awaits the promise. Preferences, AppConfig and the mocked network are shared by the tests, which
 * set them for the case at hand.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { lineOf } from '../../../backend/lines';
import type { OpenDocument } from '../../../backend/records';
import { routes } from '../../../backend/routes';
import type { Trouble } from '../../../backend/server';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import type { OrderTotals } from '../../api/table';
import { AppConfig } from '../../core/config';
import { dialogs } from '../../platform/dialogs';
import { preferences } from '../../platform/preferences';
import { UnsentChanges } from '../../restaurant/orders/UnsentChanges';
import { Menu } from './Menu';

/**
 * Vitest lifts vi.mock above the imports, so the object its factory uses must be lifted too. Tests
 * switch the connection by setting online on this one object.
 */
const network = vi.hoisted(() => ({ online: true }));
vi.mock('../../platform/network', () => ({ network }));

const bench = testBackend();
const north = { id: 1, name: 'Norte' };
const south = { id: 2, name: 'Sur' };
let menu: Menu;

// Signing in makes requests of its own. They are cleared so that a test can compare the whole list
// with what the menu asked.
beforeEach(async () => {
  await bench.signIn();
  bench.requests.length = 0;
  network.online = true;
  // With two companies the menu has to ask which one; tests that want no question set a single
  // one.
  preferences.set({ companies: [north, south], permission: [{ slug: 'seecash' }, { slug: 'seeoffline' }] });
  menu = new Menu(() => undefined);
  menu.show();
});

describe('selling', () => {
  it('asks for the company, and goes nowhere when the person goes back', async () => {
    // Not awaited yet: the promise stays open until the company is chosen or the question
    // cancelled.
    const first = menu.sellOnline();
    menu.companies.cancel();
    await first;
    expect([bench.moves, menu.visible]).toEqual([[], true]);

    const second = menu.sellOnline();
    expect(menu.companies.asking).toBe(true);
    menu.companies.choose(south as never);
    await second;
    expect(bench.moves).toEqual([['open pos', { company: south }]]);
    expect(menu.visible).toBe(false);
  });

  it('does not ask people with one company', async () => {
    preferences.set({ companies: [north] });
    await menu.sellOnline();
    await menu.sellOffline();
    expect(bench.moves).toEqual([
      ['open pos', { company: north }],
      ['replace offline', { company: north }],
    ]);
  });

  it('offers its two ways only to those who may sell without a connection', () => {
    menu.sell();
    expect([menu.showsWaysToSell, menu.companies.asking]).toEqual([true, false]);
    menu.toggleSection('Ventas');
    expect(menu.showsWaysToSell).toBe(false);
    preferences.set({ permission: [] });
    // Without 'seeoffline' sell goes straight on to sellOnline, which asks for the company.
    menu.sell();
    expect([menu.showsWaysToSell, menu.companies.asking]).toEqual([false, true]);
  });
});

describe('the register', () => {
  const answers = (answer: unknown) => {
    routes.signedIn['cash/getCashStatus'] = () => answer;
  };

  // An empty answer means there is no register yet, state 1 a closed one and state 2 an open one.
  // Each move names the company in its own way: south is index 1 in the list, id 2, or the whole
  // object.
  it.each([
    ['creates one', {}, '¿Desea crear caja?', 'Crear Caja', ['open cash', { company_index: 1 }]],
    [
      'opens a closed one',
      { id: 5, state: 1 },
      '¿Desea abrir caja?',
      'Abrir Caja',
      ['open openCash', { cash: { id: 5, state: 1 }, company: south }],
    ],
    [
      'closes an open one',
      { id: 5, state: 2 },
      '¿Desea cerrar caja?',
      'Cerrar Caja',
      ['open closeCash', { company_id: 2 }],
    ],
  ])('%s', async (_name, answer, question, button, move) => {
    answers(answer);
    const done = menu.openRegister();
    menu.companies.choose(south as never);
    // The question comes only after the company is chosen and the status has arrived, so a press
    // before that would find no button.
    await vi.waitFor(() => expect(dialogs.question?.message).toBe(question));
    // The flag falls as soon as the request ends, while the question is still open.
    expect(menu.askingRegister).toBe(false);
    press(button);
    await done;
    expect([bench.moves, menu.visible]).toEqual([[move], false]);
    expect(bench.requests).toEqual([{ path: 'cash/getCashStatus', body: { company_id: 2 } }]);
  });

  it('tells of a failure and can be asked again', async () => {
    answers({ error: 'server_error' });
    preferences.set({ companies: [north] });
    // The first call raises askingRegister before it waits for anything, so the second returns at
    // once and one request is made.
    await Promise.all([menu.openRegister(), menu.openRegister()]);
    expect(bench.requests).toHaveLength(1);
    expect(lastToast()).toBe('¡Ha sucedido un error inesperado! / Intente nuevamente');
    expect([menu.askingRegister, menu.visible, bench.moves]).toEqual([false, true, []]);
  });

  // No request is made here whose end could lower the flag, so openRegister has to lower it itself
  // on this way out.
  it('stops waiting when no company is chosen', async () => {
    const done = menu.openRegister();
    menu.companies.cancel();
    await done;
    expect([menu.askingRegister, bench.requests]).toEqual([false, []]);
  });
});

it('does without a connection only what works without one', async () => {
  network.online = false;
  preferences.set({ companies: [north] });
  // Each of the three returns before its first question. With one company sellOnline would
  // otherwise move at once.
  await Promise.all([menu.sellOnline(), menu.openRegister(), menu.signOut()]);
  expect([bench.moves, bench.requests, dialogs.question]).toEqual([[], [], undefined]);
  await menu.sellOffline();
  menu.openProfile();
  expect(bench.moves).toEqual([
    ['replace offline', { company: north }],
    ['open profile', {}],
  ]);
});

it.each([
  [0, 'replace authtype'],
  [11, 'replace login'],
])('signs out of edition %i', async (edition, move) => {
  AppConfig.COMPANY_TYPE_ID = edition;
  const done = menu.signOut();
  press('Cerrar Sesión');
  await done;
  // AppConfig outlives the test, so the edition is put back for those that follow.
  AppConfig.COMPANY_TYPE_ID = 0;
  expect(bench.moves).toEqual([[move, {}]]);
  expect([preferences.get('is_login'), preferences.get('user')]).toEqual([false, expect.anything()]);
});

// The third case has no trouble to give the backend: there fetch itself is replaced by one that
// doesn't answer.
it.each<[string, Trouble | undefined]>([
  ['is slow', { path: 'table/', delay: 50 }],
  ['breaks once', { path: 'table/', answer: 'drop', times: 1 }],
  ['is dead', undefined],
])('signs out once the tables have got their dishes, or in ten seconds, when the line %s', async (_case, trouble) => {
  const { shop } = bench;
  const table_id = shop.nextId();
  // Starts without lines, so their number tells later whether the dish has arrived.
  const order: OpenDocument = { ...shop.documents[0], id: shop.nextId(), kind: 'tables', table_id, lines: [] };
  shop.documents.push(order);
  const changes = new UnsentChanges(1, () => undefined);
  changes.start();
  const totals = { rest_order_id: order.id } as OrderTotals;
  const line = vi.spyOn(globalThis, 'fetch');
  let breakOff = (): void => undefined;
  if (trouble) bench.trouble.push(trouble);
  else {
    // Only the dead line needs the clock in hand; the other two cases run in real time. Promises
    // are left alone.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    // The request hangs until breakOff rejects it, which happens after the person has signed out.
    line.mockReturnValue(new Promise((_answer, reject) => (breakOff = () => reject(new TypeError('given up')))));
  }
  changes
    .linkTo({ id: table_id, name: 'Mesa 1', rest_table_name: '', order_id: order.id })
    .add(lineOf(shop.products[0], 1, 5_000_001), totals, '');
  changes.leave();
  // A look at the other restaurant takes nothing of it.
  new UnsentChanges(2, () => undefined).start();
  const done = menu.signOut();
  press('Cerrar Sesión');
  // With faked timers the ten seconds pass only here; without this step signing out would wait for
  // ever. The async form lets promises run between the timers.
  if (!trouble) await vi.advanceTimersByTimeAsync(10_000);
  await done;
  // Who closes the page now loses nothing, and whoever stays hears nothing more of it.
  const kept = preferences.get<unknown[]>('unsent_changes') ?? [];
  // The late failure must not put another message over the toast read below.
  breakOff();
  await idle();
  // Signing in again below needs real timers and a fetch that answers.
  vi.useRealTimers();
  line.mockRestore();
  // When the line recovers, the dish is in the order and nothing is kept. When it is dead, the
  // order is empty, one change is kept and the toast names the table.
  expect([order.lines.length, kept.length, lastToast().split('!')[0]]).toEqual(
    trouble ? [1, 0, expect.anything()] : [0, 1, '¡Hay cambios sin enviar a Mesa 1'],
  );
  expect(bench.moves).toEqual([['replace authtype', {}]]);
  // As whoever signed out was told, it gets there once somebody sells.
  await bench.signIn();
  // Made anew for the same restaurant, so what it sends can only come from what was kept.
  const next = new UnsentChanges(1, () => undefined);
  next.start();
  // Looks at busy again after each wait, as one round may not finish the work.
  while (next.busy) await next.settled();
  // Kept any longer, it would come back once it is paid.
  expect([order.lines.length, preferences.get('unsent_changes') ?? []]).toEqual([1, []]);
});
