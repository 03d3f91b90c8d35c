/*
 * Plays several browser windows within one test. Each has a session storage of its own, put in
 * place only while that window reads or writes, and all share one local storage. That storage is
 * not emptied between the tests, so the second starts with the person whom the first left signed
 * in.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { readPreferences, writePreferences } from './preferenceFile.web';
import type { Stored } from './stored';

afterEach(() => vi.unstubAllGlobals());

/** A browser window: its own short memory, and the storage that it shares with the others. */
function openWindow() {
  const own = new Map<string, string>();
  const inside = <T>(action: () => T): T => {
    vi.stubGlobal('sessionStorage', { getItem: (key: string) => own.get(key) ?? null, setItem: own.set.bind(own) });
    return action();
  };
  let values = inside(readPreferences);
  return {
    /** Loaded again, or told that another window has written. */
    read(): Stored {
      values = inside(readPreferences);
      return values;
    },
    write(changed: Stored): void {
      values = { ...values, ...changed };
      // Only the names of the changed keys tell the store what to share; the other values may be
      // out of date.
      inside(() => writePreferences(values, Object.keys(changed)));
    },
  };
}

/**
 * All four keys of a person at once are what the store takes for a sign-in.
 */
const signIn = (id: number) => ({
  user: { id, token: `t${id}` },
  companies: [{ id }],
  permission: [{ slug: `p${id}` }],
  is_login: true,
});

it("keeps windows of different people apart, and one person's windows together", () => {
  const first = openWindow();
  first.write({ ...signIn(1), api: 'a' });
  const second = openWindow();
  second.write({ user: { id: 1, token: 'newer' } });
  expect(first.read()).toMatchObject({ user: { token: 'newer' } });

  second.write(signIn(2));
  // The shared record belongs to person 2 by now, so the token stays in this window while the
  // printer reaches both.
  first.write({ user: { id: 1, token: 'newest' }, printer: 5 });
  second.write({ lounge: 3 });
  expect(first.read()).toEqual({ ...signIn(1), user: { id: 1, token: 'newest' }, api: 'a', printer: 5, lounge: 3 });
  expect(second.read()).toEqual({ ...signIn(2), api: 'a', printer: 5, lounge: 3 });
  expect(openWindow().read()).toMatchObject(signIn(2));

  first.write({ is_login: false });
  expect([first.read().is_login, second.read().is_login]).toEqual([false, true]);
});

it('ends all windows of somebody who signs out in one, and no other', () => {
  const tokenOf = (open: ReturnType<typeof openWindow>) => (open.read().user as { token?: string } | undefined)?.token;
  const first = openWindow();
  first.write({ ...signIn(1), is_login: false });
  const second = openWindow();
  // It is not to remember him: its start takes him out of this window.
  const starting = openWindow();
  starting.write({ user: undefined });
  expect([first, second].map(tokenOf)).toEqual(['t1', 't1']);
  const other = openWindow();
  other.write(signIn(2));

  second.write({ is_login: false, user: { id: 1 } });
  expect([first, second, other].map(tokenOf)).toEqual([undefined, undefined, 't2']);
  // Signing in notes the count of sign-outs anew, 1 by now, so the earlier one no longer ends this
  // window.
  first.write(signIn(1));
  expect([first, other].map(tokenOf)).toEqual(['t1', 't2']);
});
