/*
 * Runs the coupon form and the coupon list together against a test back end, from typing a coupon
 * to deleting it. Lost, garbled or dropped answers are queued in bench.trouble before the call
 * they are meant for, and the outcome is read from the requests, the moves, the last toast and a
 * freshly loaded list.
 */
import { beforeEach, expect, it } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import type { Coupon } from '../../api/coupon';
import { AddCoupon } from './AddCoupon';
import { Coupons } from './Coupons';

const bench = testBackend();

beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

/**
 * Waits for start(), so that a test begins with a form whose lists have been asked for.
 */
async function open(coupon: Coupon | null = null) {
  const screen = new AddCoupon(coupon);
  await screen.start();
  return screen;
}

it('can be saved after a refused try, once, and comes back as it was', async () => {
  const screen = await open();
  await screen.addCoupon();
  expect(Object.keys(screen.form.marks)).toEqual(['partner_index', 'name', 'value']);
  screen.form.set('partner_index', 1);
  screen.form.set('name', 'Navidad');
  screen.form.set('value', '12.5');
  screen.selectColor(9);
  bench.trouble.push({ path: 'coupon/addCoupon', answer: 'lost', times: 1 });
  await screen.addCoupon();
  // Two presses at once, then one more: of the five calls to addCoupon in this test only two may
  // reach the back end, the lost one and one repeat.
  await Promise.all([screen.addCoupon(), screen.addCoupon()]);
  await screen.addCoupon();
  expect(bench.requests.filter(({ path }) => path === 'coupon/addCoupon')).toHaveLength(2);
  const coupons = new Coupons();
  await coupons.list.start();
  expect(coupons.list.rows).toMatchObject([{ name: 'Navidad', value: '12.50', color: '#4CAF50' }]);
  const [coupon] = coupons.list.rows as Coupon[];
  const edit = await open(coupon);
  // The colour chosen by position comes back as that position, 9, and 12.5 as the text 12.50.
  expect(edit.form.values).toEqual({ name: 'Navidad', value: '12.50', partner_index: 1, color_index: 9 });
  // A partner's position means nothing in another company's list, so the choice has to be null
  // again.
  await edit.selectCompany(1);
  expect([edit.partners.value?.company_index, edit.form.values.partner_index]).toEqual([1, null]);

  const removal = coupons.deleteCoupon(coupon);
  // Pressed before the removal is awaited, since deleteCoupon waits for the answer to its
  // question.
  press('Eliminar');
  await removal;
  expect([coupons.list.rows, lastToast()]).toEqual([[], '¡Cupón eliminado correctamente!']);
});

it('opens the list on the company just saved to, and otherwise on the one it came from', async () => {
  const screen = new AddCoupon(null, 0);
  await screen.start();
  await screen.selectCompany(1);
  for (const [field, value] of Object.entries({ partner_index: 0, name: 'Verano', value: '5' })) {
    screen.form.set(field as 'name', value as string);
  }
  await screen.addCoupon();
  // Nothing was saved in this form, so it goes back to company 1, which it was given.
  new AddCoupon(null, 1).back();
  expect(bench.moves).toEqual([
    ['replace coupons', { company_index: 1 }],
    ['replace coupons', { company_index: 1 }],
  ]);
  const coupons = new Coupons(1);
  await coupons.list.start();
  expect(coupons.list.rows).toMatchObject([{ name: 'Verano' }]);
});

it('that moved to another company without an answer is found there', async () => {
  const screen = await open();
  for (const [field, value] of Object.entries({ partner_index: 0, name: 'Fiestas', value: '5' })) {
    screen.form.set(field as 'name', value as string);
  }
  await screen.addCoupon();
  const coupons = new Coupons();
  await coupons.list.start();
  const edit = await open(coupons.list.rows?.find(({ name }) => name === 'Fiestas'));
  await edit.selectCompany(1);
  edit.form.set('partner_index', 0);
  bench.trouble.push({ path: 'coupon/addCoupon', answer: 'garbled', times: 1 });
  await edit.addCoupon();
  // The name changes after the garbled answer, so the second try must find the coupon in company 1
  // by something else than the name now typed.
  edit.form.set('name', 'Fin de año');
  await edit.addCoupon();
  expect(lastToast()).toBe('¡Cupón guardado correctamente!');
  await coupons.list.choose({ company_index: 1 });
  expect(coupons.list.rows?.map(({ name }) => name)).toContain('Fin de año');
});

// The last value is refused for its form, although it is above zero; 12.5 and 5 pass in the tests
// above.
it.each(['', '0', '-5', 'diez', '10.000'])('refuses "%s" as a value', async (value) => {
  const screen = await open();
  screen.form.set('value', value);
  await screen.addCoupon();
  expect(screen.form.marks.value).toBe(true);
});

it('keeps company and partners together when others do not come', async () => {
  const screen = await open();
  screen.form.set('partner_index', 0);
  bench.trouble.push({ path: 'customer/getPartners', answer: 'drop', times: 1 });
  // The partners of company 1 never arrive, so the list and the choice made in it must both still
  // be those of company 0.
  void screen.selectCompany(1);
  await idle();
  expect([screen.partners.value?.company_index, screen.form.values.partner_index]).toEqual([0, 0]);
});
