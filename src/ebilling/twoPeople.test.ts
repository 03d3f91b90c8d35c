/*
 * Describes the billing set-up to the twoPeople harness as a form: how to open, save and read it
 * back, and which edits each person makes.
 */
import { vi } from 'vitest';
import { testBackend } from '../../backend/testing';
import { form, twoPeople } from '../../backend/twoPeople';
import { electronicBilling } from '../api/electronicBilling';
import { BillingSetup } from './BillingSetup';

vi.mock('../platform/pickFile', () => ({ pickFile: vi.fn() }));

twoPeople(
  testBackend(),
  {
    'billing set-up': form({
      async open() {
        const screen = new BillingSetup();
        await screen.start();
        return screen;
      },
      save: (screen) => screen.save(),
      mine: (screen) => screen.set('phone', '22220002'),
      // These fields differ from the phone in mine, so both edits can survive together.
      theirs(screen) {
        screen.set('user_name', 'cpj-nuevo');
        screen.setSecret('password', 'clave-nueva');
      },
      // The password reads back as one asterisk for each of its 11 letters.
      stored: async () => (await electronicBilling(1)).data,
      both: { phone: '22220002', user_name: 'cpj-nuevo', password: '*'.repeat('clave-nueva'.length) },
    }),
  },
  'gerencia@tarvelo.cr',
);
