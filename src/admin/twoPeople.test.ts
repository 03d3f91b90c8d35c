/*
 * Describes five edit screens for the shared `twoPeople` routine, which gets the same kind of
 * recipe for each. A recipe opens and saves the screen, makes one change as `mine` and another as
 * `theirs`, and reads the stored record. The two changes touch different fields, so `both` can
 * list the values that hold when neither overwrites the other. Company, coupon and user also say
 * how the record is deleted; profile and settings have no such step.
 */
import { answer, testBackend } from '../../backend/testing';
import { form, twoPeople } from '../../backend/twoPeople';
import { addCoupon } from '../api/coupon';
import { deleteUser, getUsers } from '../api/user';
import { AddCompany } from './company/AddCompany';
import { Settings } from './company/Settings';
import { AddCoupon } from './coupons/AddCoupon';
import { Coupons } from './coupons/Coupons';
import { AddUser } from './people/AddUser';
import { Profile } from './people/Profile';

const bench = testBackend();
const MANAGER = 'gerencia@tarvelo.cr';

/**
 * Finds the cashier by the word "caja", so whatever a test changes must leave that word in the
 * record.
 */
const cashier = async () => (await getUsers('caja', 1, 0))[0];

/**
 * A new Coupons each time, so the rows are loaded afresh and not taken from an earlier read.
 */
async function firstCoupon() {
  const coupons = new Coupons();
  await coupons.list.start();
  return coupons.list.rows?.[0];
}

twoPeople(
  bench,
  {
    company: form({
      async open() {
        // A copy, so that typing in the form can't change the shop's own record before it is
        // saved.
        const screen = new AddCompany({ ...bench.shop.companies[1] });
        await screen.types.start();
        return screen;
      },
      save: (screen) => screen.addCompany(),
      // It can't be found under its old words any more.
      mine({ form }) {
        form.set('name', 'Otra S.A.');
        form.set('ced_juridical', '3-101-000001');
      },
      theirs: ({ form }) => form.set('main_phone', '2222-3333'),
      stored: () => ({ ...bench.shop.companies[1] }),
      both: { name: 'Otra S.A.', ced_juridical: '3-101-000001', main_phone: '2222-3333' },
      remove: () => void bench.shop.companies.splice(1, 1),
    }),
    coupon: form({
      async open() {
        // Makes a coupon only when there is none, so a second opening gets the same record as the
        // first.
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
      // Typed as "7.5" but stored with two decimals, hence "7.50" in `both`.
      mine: ({ form }) => form.set('value', '7.5'),
      theirs: ({ form }) => form.set('name', 'Navidad'),
      stored: firstCoupon,
      both: { name: 'Navidad', value: '7.50' },
      async remove() {
        const coupon = await firstCoupon();
        const removal = new Coupons().deleteCoupon(coupon as NonNullable<typeof coupon>);
        // Answers the question that the deletion has just asked; awaiting `removal` first would
        // never end.
        answer();
        await removal;
      },
    }),
    profile: form({
      async open() {
        const screen = new Profile();
        await screen.user.start();
        return screen;
      },
      save: (screen) => screen.addProfile(),
      mine: ({ form }) => form.set('phone', '8888-0001'),
      theirs: ({ form }) => form.set('identification', '1-0001-0001'),
      // Found by the address, which neither change touches.
      stored: () => bench.shop.users.find(({ email }) => email === MANAGER),
      both: { phone: '8888-0001', identification: '1-0001-0001' },
    }),
    settings: form({
      async open() {
        const screen = new Settings(0, false);
        await screen.start();
        return screen;
      },
      save: (screen) => screen.addChanges(),
      mine(screen) {
        screen.switch('change_sale_date', false);
        screen.setPercentServiceTax('13');
      },
      theirs: (screen) => screen.setMaxGeneralDiscount('3'),
      // As a person does, who sees "10" for what is stored as "10.00".
      back(screen) {
        screen.switch('change_sale_date', true);
        screen.setPercentServiceTax('10');
      },
      stored() {
        const { change_sale_date, percent_service_tax, max_general_discount } = bench.shop.settings.get(1) ?? {};
        // Compared as numbers, so "13" and "13.00" count as the same percentage.
        return { change_sale_date, service: Number(percent_service_tax), discount: Number(max_general_discount) };
      },
      both: { change_sale_date: 0, service: 13, discount: 3 },
    }),
    user: form({
      async open() {
        const screen = new AddUser(await cashier());
        await screen.roles.start();
        return screen;
      },
      save: (screen) => screen.addUser(),
      // Both new texts still contain "caja", or `cashier` would no longer find the record.
      mine({ form }) {
        form.set('name', 'Quien lleva la caja');
        form.set('email', 'caja.dos@tarvelo.cr');
      },
      // Picks the last role of the loaded list, which is the one with id 4 in `both`.
      theirs: ({ form, roles }) => form.set('role_index', (roles.value?.length ?? 0) - 1),
      stored: cashier,
      both: { name: 'Quien lleva la caja', email: 'caja.dos@tarvelo.cr', role_id: 4 },
      // Deletes through the API directly, without a screen or a question.
      remove: async () => deleteUser((await cashier()).id, null),
    }),
  },
  MANAGER,
);
