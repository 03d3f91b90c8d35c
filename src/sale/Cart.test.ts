/*
 * Drives a cart through loading, adding, changing and removing, and compares its lines or the
 * total to pay. The later tests carry prices between base currency and dollars, multiplying by the
 * rate one way and dividing by it the other.
 */
import { expect, it, vi } from 'vitest';
import type { PriceList, Product } from '../api/pos';
import { catalogueLine, inBaseCurrency } from './lines';
import { product, resetPerson, saleWith } from './testing';

resetPerson();

const dollars = { sale_from: 2, id: 9, currency: { id: 1, symbol: '$', exchange_rate: 0.002 } };

it('changes and removes the line that was tapped, whatever other has its number', () => {
  const { cart } = saleWith();
  const line = (name: string) => catalogueLine(product({ name }), { count: 3, currency: '₡' });
  cart.load([line('Arroz'), line('Casado')], { sale_from: 3, id: 9 }, null);
  const mirror = { added: vi.fn(), changed: vi.fn(), removed: vi.fn() };
  cart.mirror = mirror;
  // Taken from the cart, since `load` copies each line, and `change` and `remove` ignore an object
  // that the cart doesn't hold.
  const [rice, casado] = cart.lines;
  cart.change(casado, { quantity: 2 });
  expect(cart.lines.map(({ quantity }) => quantity)).toEqual([1, 2]);
  cart.remove(casado);
  // The second call finds no such line and returns before it tells the mirror, so one removal is
  // expected.
  cart.remove(casado);
  expect(cart.lines.map(({ name }) => name)).toEqual(['Arroz']);
  expect([mirror.changed, mirror.removed].map(({ mock }) => mock.calls)).toEqual([[[casado]], [[casado]]]);
  expect(rice.name).toBe('Arroz');
});

it('sells at the same prices in the currency of a document as in its own', () => {
  const fixed = { id: 4, name: 'Mayorista', apply_value: 1 } as PriceList;
  const options = [{ id: 1, name: 'Queso', price: 500 }];
  const item: Product = product({
    price_list: [{ id: 4, value: '904.00' }],
    price_fragment: '113',
    modifiers: [{ id: 3, color: '', name: 'Extras', options }],
  });
  const sale = saleWith();
  sale.priceLists = [fixed];
  sale.cart.load([], dollars, null);
  const priced = sale.cart.priced(item);
  sale.cart.add(catalogueLine(priced, sale.cart.place('₡')));
  expect(sale.toPay).toBe('$ 2.26');
  sale.selectPriceList(0);
  // The list's 904 × 0.002 is 1.808, shown as 1.81.
  expect(sale.toPay).toBe('$ 1.81');
  expect([priced.modifiers[0].options[0].price, priced.price_fragment]).toEqual([1, 0.226]);

  const [line] = sale.cart.lines;
  // 1.808 / 0.002 gives 904 again; a price rounded to 1.81 would come back as 905.
  sale.cart.load([inBaseCurrency(line, 0.002)], { sale_from: 0, id: 0 }, null);
  expect(sale.toPay).toBe('₡ 904.00');
});

it('what a document has agreed in dollars costs that at the rate of today, also line by line', () => {
  const { cart } = saleWith();
  const line = {
    ...catalogueLine(product({ price: 3.333, apply_iva: 0 }), cart.place('₡')),
    quantity: 3,
    total: '10.00',
  };
  cart.load([line], { ...dollars, currency: { ...dollars.currency, exchange_rate: 1 / 510 } }, null);
  cart.toBaseCurrency();
  // Today's 0.002 for the same currency id wins over the document's 1/510: 3.333 / 0.002 = 1666.5,
  // and three of them make 4999.5, not the 5000 that the total of 10.00 would give.
  expect(cart.lines[0]).toMatchObject({ price: 1666.5, total: 4999.5 });
});
