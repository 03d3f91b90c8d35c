import { answer, testBackend } from '../../backend/testing';
import { form, twoPeople } from '../../backend/twoPeople';
import { addCoupon } from '../api/coupon';
import { AddCoupon } from './coupons/AddCoupon';
import { Coupons } from './coupons/Coupons';

const bench = testBackend();

async function firstCoupon() {
  const coupons = new Coupons();
  await coupons.list.start();
  return coupons.list.rows?.[0];
}

twoPeople(
  bench,
  {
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
  },
  'gerencia@tarvelo.cr',
);
