import { describe, expect, it } from 'vitest';
import { answer, idle, lastToast, type testBackend } from './testing';

interface Case<Screen> {
  /** Opens the record as a person does, from the list that stands on the screen. */
  open: () => Promise<Screen>;
  save: (screen: Screen) => Promise<unknown>;
  /** What one person changes, and what the other. */
  mine: (screen: Screen) => void;
  theirs: (screen: Screen) => void;
  /** The stored record, in which both changes must be. */
  stored: () => unknown;
  both: unknown;
  /** Deletes the record for both. Left out where nobody can. */
  remove?: () => unknown;
}

/** Keeps the types of a case's own screen. */
export const form = <Screen>(given: Case<Screen>): Case<unknown> => given as Case<unknown>;

/** The record itself goes out with the longest request. */
const sizeOf = ({ body }: { body: unknown }): number => JSON.stringify(body ?? '').length;

/** Two people open the same record in each of these forms. */
export function twoPeople(
  bench: ReturnType<typeof testBackend>,
  forms: Record<string, Case<unknown>>,
  email?: string,
): void {
  describe.each(Object.entries(forms))(
    'two people at one %s',
    (_, { open, save, mine, theirs, stored, both, remove }) => {
      async function saved(screen: unknown) {
        const saving = save(screen);
        for (let turns = 0; turns < 5; turns++) {
          await idle();
          answer();
        }
        await saving;
      }

      it('keep what the other has saved, also after a lost answer', async () => {
        await bench.signIn(email);
        const screens = [await open(), await open()];
        await idle();
        bench.requests.length = 0;
        theirs(screens[0]);
        await saved(screens[0]);
        const [{ path }] = bench.requests.toSorted((one, other) => sizeOf(other) - sizeOf(one));
        mine(screens[1]);
        // A second try goes out over what the first has stored.
        bench.trouble.push({ path, answer: 'lost', times: 1 });
        await saved(screens[1]);
        expect(bench.trouble[0].times).toBe(0);
        await saved(screens[1]);
        expect(await stored()).toMatchObject(both as object);
      });

      if (!remove) return;
      it('are told that the other has deleted it, and nothing is made anew', async () => {
        await bench.signIn(email);
        const screen = await open();
        await idle();
        await remove();
        const left = await stored();
        mine(screen);
        await saved(screen);
        expect(lastToast()).toContain('¡Este registro ya no existe!');
        expect(await stored()).toEqual(left);
      });
    },
  );
}
