/*
 * Drives ProductDetail the way its dialog does, through its setters and add, and checks the cart
 * lines and toasts that result. Most cases build a fresh sale and detail with open, change one
 * thing and compare amounts. The sample product costs 1130 with taxes and 1000 without, at 13%,
 * and has 3 in stock, which is where the expected numbers come from.
 */
import { describe, expect, it } from 'vitest';
import { lastToast } from '../../../backend/testing';
import type { CompanySetting, PriceList, Product } from '../../api/pos';
import { amounts, asSeller, product, resetPerson, saleWith } from '../../sale/testing';
import { ProductDetail } from './ProductDetail';

resetPerson();

const fixed = { id: 4, name: 'Mayorista', apply_value: 1 } as PriceList;
/**
 * Takes 10 percent off the price with taxes: 1130 becomes 1017, which is 900 without them.
 */
const lower = { id: 5, name: 'Socios', apply_value: 0, remove_percent: 1, percent: '10' } as PriceList;
const listed = {
  price_list: [
    { id: 4, value: '1000' },
    { id: 5, value: 0 },
  ],
};

/**
 * The sale's list has to be set before the detail is built, because the constructor reads it once
 * to decide whether the first price is shown without taxes. Null leaves the sale without a list.
 */
function open(item: Partial<Product> = {}, setting: Partial<CompanySetting> = {}, listOfSale: number | null = null) {
  const sale = saleWith(setting);
  sale.priceLists = [fixed, lower];
  sale.selectPriceList(listOfSale);
  const closed: string[] = [];
  const detail = new ProductDetail(
    sale,
    product(item),
    () => closed.push('closed'),
    () => undefined,
  );
  return { sale, detail, closed };
}

it('adds a line of its own, once for a double tap, in the category of the product', () => {
  const { sale, detail, closed } = open();
  detail.setQuantity('2');
  detail.setDiscount('5');
  detail.add();
  // The first call has set done, so this one returns before it reaches the cart or close.
  detail.add();
  expect(sale.cart.lines).toHaveLength(1);
  expect(sale.cart.lines[0]).toMatchObject({ discount_percent: 5, category_id: 4, cabys_code: '0111', is_external: 0 });
  // In order: quantity, unit price without taxes, unit price with taxes, and quantity times the
  // net price. The 2000 is 2 × 1000, so the 5% discount is not taken off here.
  expect(amounts(sale.cart.lines[0])).toEqual([2, 1000, 1130, 2000]);
  expect(closed).toHaveLength(1);
});

describe('the price', () => {
  // The last two columns are the price with taxes and the one without: 226.5 / 1.13 gives
  // 200.442478, while an untaxed item keeps 226 in both.
  it.each<[string, Partial<Product>, (detail: ProductDetail) => void, number, number]>([
    ['of the catalogue, to the last digit', { price: '114.136' }, () => undefined, 114.136, 101.00531],
    ['of the catalogue, also when it is free', { price: 0 }, () => undefined, 0, 0],
    ['as typed, with a comma', {}, (detail) => detail.setPrice('226,50'), 226.5, 200.442478],
    ['of an untaxed item', { apply_iva: 0 }, (detail) => detail.setPrice('226'), 226, 226],
    [
      'of a list with values, which have the taxes in them',
      listed,
      (detail) => detail.choosePrice(fixed),
      1000,
      884.955752,
    ],
    ['of a list with a percent', listed, (detail) => detail.choosePrice(lower), 1017, 900],
    [
      'another one',
      listed,
      (detail) => {
        // Both calls are needed, since otherPrice counts only while the choice is 'other'.
        detail.choosePrice('other');
        detail.setOtherPrice('226');
      },
      226,
      200,
    ],
  ])('%s', (_case, item, change, real_price, price) => {
    const { sale, detail } = open(item);
    change(detail);
    detail.add();
    expect(amounts(sale.cart.lines[0])).toEqual([1, price, real_price, price]);
  });

  // Each of these texts is read as NaN, and add then warns and leaves the cart alone instead of
  // selling at 0.
  it.each<[string, Partial<Product>, (detail: ProductDetail) => void]>([
    ['an emptied field', {}, (detail) => detail.setPrice('')],
    ['a negative one', {}, (detail) => detail.setPrice('-5')],
    ['an amount with points for thousands', {}, (detail) => detail.setPrice('1.000.50')],
    ['an untouched "Otro monto"', listed, (detail) => detail.choosePrice('other')],
  ])('is refused: %s', (_case, item, change) => {
    const { sale, detail } = open(item);
    change(detail);
    detail.add();
    expect([sale.cart.lines.length, lastToast()]).toEqual([0, '¡Advertencia! / ¡Debe de escribir un precio!']);
  });

  // For an item outside the list the typed 500 is net, so the line gets 500 × 1.13 = 565 with
  // taxes. An item the list names can't be given a typed price.
  it('is asked for without taxes while a list applies to the whole sale, and is that of the list for its items', () => {
    const free = open({}, {}, 0);
    expect([free.detail.price, free.detail.canTypePrice]).toEqual([expect.closeTo(1000, 6), true]);
    free.detail.setPrice('500');
    free.detail.add();
    expect(amounts(free.sale.cart.lines[0])).toEqual([1, 500, 565, 500]);
    const { detail } = open(listed, {}, 0);
    expect([detail.canTypePrice, detail.offersPrices, detail.total]).toEqual([false, false, expect.closeTo(1000, 6)]);
  });
});

describe('the quantity', () => {
  const tooMany = '¡No puede agregrar más de este producto!';
  const negative = { allow_sale_negative_products: 1, billing_only_products_assigned: 1 };
  // A number stands for the buttons and a text for the field. Past the stock of 3, the number 4
  // leaves the old quantity of 1, while the text '5' becomes 3.
  it.each<[string, Partial<Product>, Partial<CompanySetting>, number | string, number | string, string]>([
    ['stops the button at the stock', {}, {}, 4, 1, tooMany],
    ['cuts what is typed to the stock', {}, {}, '5', 3, tooMany],
    ['is free for a service', { is_service: 1 }, {}, '5', '5', ''],
    ['is free where stock may go below zero', {}, negative, '5', '5', ''],
  ])('%s', (_case, item, setting, typed, quantity, told) => {
    const { detail } = open(item, setting);
    detail.setQuantity(typed);
    expect([detail.quantity, lastToast()]).toEqual([quantity, told]);
  });

  it('is limited for a seller even then', () => {
    asSeller();
    const { detail } = open({}, negative);
    detail.setQuantity('5');
    expect(detail.quantity).toBe(3);
  });

  // setQuantity lets these through, as none is above the stock; add refuses them because it wants
  // at least 1, and NaN from 'dos' fails that test as well.
  it.each(['', '0', '0.5', '-1', 'dos'])('of "%s" is refused', (typed) => {
    const { sale, detail } = open();
    detail.setQuantity(typed);
    detail.add();
    expect([sale.cart.lines.length, detail.quantityError]).toEqual([0, true]);
  });

  // The quantity starts at 1 without passing through setQuantity, so add has to check the stock
  // again: 1 is above 0.
  it('of the first unit needs stock too', () => {
    const { sale, detail } = open({ quantity: 0 });
    detail.add();
    expect([sale.cart.lines.length, lastToast()]).toEqual([0, tooMany]);
  });
});

// The limit itself stops at 100, so a maximum of 200 still turns 150 into 100. An empty last
// column means that no warning is expected.
it.each([
  [10, '25', '10', '10'],
  [200, '150', '100', '100'],
  [200, '250', '100', '100'],
  [10, '-5', '', ''],
  [10, '7,5', '7.5', ''],
  [10, '10%', '10', ''],
])('of a largest discount of %s makes "%s" into "%s"', (max_discount, typed, discount, told) => {
  const { detail } = open({ max_discount });
  detail.setDiscount(typed);
  expect(detail.discount).toBe(discount);
  expect(lastToast()).toBe(told && `¡Advertencia! / ¡Descuento máximo para este producto es ${told}%!`);
});
