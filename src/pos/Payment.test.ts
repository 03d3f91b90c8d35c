import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { press, testBackend } from '../../backend/testing';
import { dialogs } from '../platform/dialogs';
import { Pos } from './Pos';

const bench = testBackend(7);
let pos: Pos;
beforeAll(() => bench.signIn());
beforeEach(async () => {
  pos = new Pos(bench.shop.companies[0]);
  await pos.open();
  pos.close();
  pos.sale.cart.add({ ...bench.shop.documents[0].lines[0], count: 1 });
});

it('one cart becomes one thing: what else could be made of it waits for the register', async () => {
  bench.trouble.push({ path: 'cash/getCashStatus', delay: 1500, times: 1 });
  const paid = pos.press('pay');
  pos.run('takeAway');
  await vi.waitFor(() => expect(dialogs.wait).toBe('Obteniendo caja'), 2000);
  await paid;
  expect([dialogs.wait, pos.payment.checkout?.pay_type]).toEqual([undefined, 1]);
  expect(bench.requests.map(({ path }) => path)).not.toContain('table/addTableOrder');
});

it('a take-away order stays at hand when the register could not be asked', async () => {
  bench.trouble.push({ path: 'cash/getCashStatus', answer: 'drop', times: 1 });
  bench.trouble.push({ path: 'cash/getCashStatus', answer: 'error', times: 1 });
  const billed = pos.payment.payTakeAway(77);
  await vi.waitFor(() => press('Reintentar'));
  await vi.waitFor(() => press('Reintentar'));
  await billed;
  expect(pos.payment.takeAway?.order_id).toBe(77);
});

it('what was added after a lost sale stays in the cart, for the same customer', async () => {
  const { cart } = pos.sale;
  cart.nameCustomer('Doña Flor');
  await pos.payment.pay();
  const { checkout } = pos.payment;
  if (checkout?.pay_type !== 1) throw new Error('no checkout');
  checkout.sellRest?.([{ ...checkout.product_list[0], quantity: 1 }]);
  expect([pos.payment.checkout, cart.customer?.name, cart.lines.length, cart.origin]).toEqual([
    null,
    'Doña Flor',
    1,
    null,
  ]);
});
