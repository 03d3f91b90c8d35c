import { beforeEach, describe, expect, it } from 'vitest';
import { lastToast, press, testBackend } from '../../backend/testing';
import type { Product } from '../api/pos';
import { storedCompanies } from '../core/session';
import { dialogs } from '../platform/dialogs';
import { Pos } from './Pos';

const bench = testBackend();
let pos: Pos;

beforeEach(async () => {
  await bench.signIn();
  pos = new Pos(storedCompanies()[0]);
  await pos.open();
  pos.close();
  return () => pos.close();
});

const item = (find: (product: Product) => boolean): Product => {
  const found = pos.catalogue.items.rows?.find(find);
  if (!found) throw new Error('no such product among the first');
  return found;
};

describe('tapping an item', () => {
  it('sells one unit, and one more on the same line', async () => {
    const coffee = item(
      (product) => !!product.cabys && Number(product.quantity) > 5 && Number(product.item_type) === 1,
    );
    await pos.entry.pick(coffee);
    await pos.entry.pick(coffee);
    expect(pos.sale.cart.lines).toHaveLength(1);
    expect(pos.sale.cart.lines[0]).toMatchObject({ id: coffee.id, quantity: 2, count: 1 });
    expect(pos.sale.totals.total).toBeCloseTo(2 * Number(coffee.price), 6);
  });
});

it('asks for a code first where electronic documents want one', async () => {
  const bare = item((product) => !product.cabys);
  const picked = pos.entry.pick(bare);
  press('Agregar');
  await picked;
  expect(bench.moves.at(-1)).toEqual(['open cabys', { cabys: null, modal: false }]);
  expect(pos.sale.cart.lines).toHaveLength(0);
});

it('warns of an empty cart instead of opening the checkout', async () => {
  await pos.press('pay');
  expect([lastToast(), pos.payment.checkout, dialogs.question]).toEqual([
    '¡Advertencia! / ¡No hay ítems agregados para facturar!',
    null,
    undefined,
  ]);
});
