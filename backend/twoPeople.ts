import { beforeAll, describe, expect, it } from 'vitest';
import type { Form } from '../src/core/Form';
import type { Trouble } from './server';
import { answer, idle, lastToast, type testBackend } from './testing';

interface Case<Screen> {
  /** Opens the record as a person does, from the list that stands on the screen. */
  open: () => Promise<Screen>;
  save: (screen: Screen) => Promise<unknown>;
  /** What one person changes, and what the other. */
  mine: (screen: Screen) => void;
  theirs: (screen: Screen) => void;
  /** Takes `mine` back by hand. Left out where the screen's `form` holds all of it. */
  back?: (screen: Screen) => void;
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

const copyOf = (value: unknown): unknown => JSON.parse(JSON.stringify(value ?? null));

/** Changes something, and can type back what stood there before. */
function changed<Screen>(screen: Screen, { mine, back }: Case<Screen>): () => void {
  const fields = (screen as { form?: Form<Record<string, unknown>> }).form;
  const before = { ...fields?.values };
  mine(screen);
  return () => {
    if (back) return back(screen);
    for (const [name, value] of Object.entries(before)) {
      if (fields?.values[name] !== value) fields?.set(name, value);
    }
  };
}

/** Two people open the same record in each of these forms, and one person saves it again after a lost answer. */
export function twoPeople(
  bench: ReturnType<typeof testBackend>,
  forms: Record<string, Case<unknown>>,
  email?: string,
): void {
  describe.each(Object.entries(forms))('two people at one %s', (_, given) => {
    const { open, save, mine, theirs, stored, both, remove } = given;
    let path = '';

    async function saved(screen: unknown, trouble?: Trouble['answer']) {
      bench.trouble.length = 0;
      if (trouble) bench.trouble.push({ path, answer: trouble, times: 1 });
      const saving = save(screen);
      for (let turns = 0; turns < 5; turns++) {
        await idle();
        answer();
      }
      await saving;
    }

    /** The first try to store something always goes out. */
    async function lost(screen: unknown) {
      await saved(screen, 'lost');
      expect(bench.trouble[0].times).toBe(0);
    }

    it('keep what the other has saved, also after a lost answer', async () => {
      await bench.signIn(email);
      const screens = [await open(), await open()];
      await idle();
      bench.requests.length = 0;
      theirs(screens[0]);
      await saved(screens[0]);
      [{ path }] = bench.requests.toSorted((one, other) => sizeOf(other) - sizeOf(one));
      mine(screens[1]);
      // A second try goes out over what the first has stored.
      await lost(screens[1]);
      await saved(screens[1]);
      expect(await stored()).toMatchObject(both as object);
    });

    if (remove) {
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
    }

    describe('a second try stores what stands there, once', () => {
      async function begin() {
        await bench.signIn(email);
        // The first save of a record may write it in another way.
        await saved(await open());
        const screen = await open();
        await idle();
        return { screen, before: copyOf(await stored()) };
      }

      beforeAll(() => bench.renew());

      it('when all was typed back, and typed again, after answers that nobody could read', async () => {
        const { screen, before } = await begin();
        const back = changed(screen, given);
        await lost(screen);
        expect(copyOf(await stored())).not.toEqual(before);
        back();
        await saved(screen, 'garbled');
        expect(copyOf(await stored())).toEqual(before);
        mine(screen);
        await lost(screen);
        back();
        await saved(screen);
        expect(copyOf(await stored())).toEqual(before);
      });

      it('when it is sent as it was, and when more is changed', async () => {
        const { screen } = await begin();
        mine(screen);
        await saved(screen, 'garbled');
        const first = copyOf(await stored());
        await saved(screen, 'lost');
        expect(copyOf(await stored())).toEqual(first);
        theirs(screen);
        await saved(screen);
        expect(await stored()).toMatchObject(both as object);
      });
    });
  });
}
