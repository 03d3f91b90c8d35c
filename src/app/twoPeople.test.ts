import { describe, expect, it } from 'vitest';
import { answer, idle, lastToast, testBackend } from '../../backend/testing';
import { AddCoupon } from '../admin/coupons/AddCoupon';
import { Coupons } from '../admin/coupons/Coupons';
import { addCoupon } from '../api/coupon';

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

const bench = testBackend();

/** Keeps the types of a case's own screen. */
const form = <Screen>(given: Case<Screen>): Case<unknown> => given as Case<unknown>;

async function firstCoupon() {
  const coupons = new Coupons();
  await coupons.list.start();
  return coupons.list.rows?.[0];
}

/** Every form that posts a whole record. A new one is one more row. */
const FORMS: Record<string, Case<unknown>> = {
  coupon: form({
    async open() {
      if (!(await firstCoupon())) {
        const [partner] = bench.shop.customers.filter(({ is_partner }) => is_partner);
        await addCoupon({
          id: 0,
          company_id: bench.shop.companies[0].id,
          partner_id: partner.id,
          color: '#4CAF50',
          name: 'Verano',
          value: '5',
        });
      }
      const screen = new AddCoupon((await firstCoupon()) ?? null);
      await screen.start();
      return screen;
    },
    save: (screen) => screen.addCoupon(),
    mine: ({ form }) => form.set('value', '7.5'),
    theirs: ({ form }) => form.set('name', 'Navidad'),
    stored: firstCoupon,
    both: { name: 'Navidad', value: '7.50' },
    async remove() {
      const coupon = await firstCoupon();
      const removal = new Coupons().deleteCoupon(coupon as NonNullable<typeof coupon>);
      answer();
      await removal;
    },
  }),
};

describe.each(Object.entries(FORMS))(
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

    it('keep what the other has saved', async () => {
      await bench.signIn('gerencia@tarvelo.cr');
      const screens = [await open(), await open()];
      await idle();
      theirs(screens[0]);
      await saved(screens[0]);
      mine(screens[1]);
      await saved(screens[1]);
      expect(await stored()).toMatchObject(both as object);
    });

    it.runIf(remove)('are told that the other has deleted it, and nothing is made anew', async () => {
      await bench.signIn('gerencia@tarvelo.cr');
      const screen = await open();
      await idle();
      await remove?.();
      const left = await stored();
      mine(screen);
      await saved(screen);
      expect(lastToast()).toContain('¡Este registro ya no existe!');
      expect(await stored()).toEqual(left);
    });
  },
);
