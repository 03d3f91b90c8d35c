/*
 * Drives the quick-item dialog's state against a test back end and checks what reaches the sale's
 * cart. Before each test a new sale is made and a dialog opened on it with a valid name and code,
 * so a test sets just the fields it is about. The cases cover how the two prices follow each
 * other, what add() puts on the line, which fields it marks instead, and a failed load of the
 * taxes.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { lastToast, testBackend } from '../../backend/testing';
import { shown } from '../core/typed';
import { QuickItem } from './QuickItem';
import type { Sale } from './Sale';
import { amounts, resetPerson, saleWith } from './testing';

const bench = testBackend();
resetPerson();

let sale: Sale;
let quick: QuickItem;
const close = vi.fn();

/**
 * Waits for the tax lists, because add() returns at once while they are loading and chooseRate()
 * searches them.
 */
const open = async () => {
  quick = new QuickItem(sale, close);
  await vi.waitFor(() => expect(quick.loading).toBe(false));
  quick.setName('Transporte');
  quick.setCabys({ code: '6511', name: 'Transporte', tax: 13 });
};

beforeEach(async () => {
  await bench.signIn();
  close.mockClear();
  sale = saleWith();
  await open();
});

/**
 * Both indexes have to be set: with one of them missing no tax is applied at all.
 */
const chooseRate = (percent: number) => {
  quick.selectTax(0);
  quick.selectTaxRate(quick.taxRates.findIndex((rate) => Number(rate.percent) === percent));
};

it('adds a line that is told apart by its number alone, once for a double tap', () => {
  quick.setQuantity('2,5');
  quick.setPrice('12,50');
  quick.add();
  // The first call has set the done flag, so this one returns before it touches the cart or closes
  // again.
  quick.add();
  expect([sale.cart.lines.length, close.mock.calls.length]).toEqual([1, 1]);
  expect(sale.cart.lines[0]).toMatchObject({ id: 0, name: 'Transporte', apply_iva: 0, cabys_code: '6511', count: 1 });
  expect(amounts(sale.cart.lines[0])).toEqual([2.5, 12.5, 12.5, 31.25]);
});

describe('the two prices', () => {
  it.each<[string, () => void, string, string]>([
    ['1000 and 13 %', () => quick.setPrice('1000'), '1000', '1130'],
    ['50 and 13 %', () => quick.setPrice('50'), '50', '56.50'],
    ['1000 with 13 % in it', () => quick.setIvaPrice('1000'), '884.96', '1000'],
    ['nothing', () => quick.setPrice(''), '', '0'],
    ['15 or 15 thousand', () => quick.setPrice('15,000'), '15,000', ''],
    ['an emptied price with taxes', () => quick.setIvaPrice(''), '0', ''],
  ])('%s', (_case, type, price, ivaPrice) => {
    // The switch comes first, since turning it drops the tax and the rate. The typing comes last,
    // since a change of rate works out the price with taxes anew from the one without.
    quick.toggleIva();
    chooseRate(13);
    type();
    // 1000 × 1.13 is 1130, and 1000 / 1.13 is 884.9557…, shown as 884.96.
    expect([shown(quick.price), shown(quick.ivaPrice)]).toEqual([price, ivaPrice]);
  });

  it('forget the taxes whenever the switch turns', () => {
    quick.setPrice('1000');
    quick.toggleIva();
    expect(shown(quick.ivaPrice)).toBe('1000');
    chooseRate(13);
    expect(shown(quick.ivaPrice)).toBe('1130');
    quick.toggleIva();
    expect([shown(quick.ivaPrice), quick.taxIndex, quick.taxRateIndex]).toEqual(['1000', null, null]);
  });

  it('come to what was typed, not to what is shown of the other', () => {
    quick.toggleIva();
    chooseRate(13);
    quick.setIvaPrice('995');
    quick.setQuantity(100);
    quick.add();
    // 995 / 1.13 is 880.5309…. Had it been cut to 880.53, a hundred units would come to 99499.89.
    expect(sale.totals.total).toBeCloseTo(99500, 6);
  });

  it('come to the same cents in the dialog as in the cart', () => {
    quick.toggleIva();
    chooseRate(13);
    quick.setPrice('1250.50');
    // 1250.50 × 1.13 is 1413.065, right on half a cent, where two ways of rounding would part.
    const told = sale.money.showCart(quick.total);
    quick.add();
    expect(told).toBe(sale.toPay);
  });

  it('are both 0 once the one with taxes is emptied', () => {
    quick.toggleIva();
    chooseRate(13);
    // This leaves the number 0 as the price, which passes the check, while an emptied price
    // without taxes is marked as wrong.
    quick.setIvaPrice('');
    quick.add();
    expect(amounts(sale.cart.lines[0])).toEqual([1, 0, 0, 0]);
  });

  it('are typed in the currency shown', () => {
    sale.money.select(1);
    quick.setPrice('10');
    quick.add();
    // The 10 typed is divided by the cart's rate, here 0.002, so the line holds 5000.
    expect(amounts(sale.cart.lines[0])).toEqual([1, 5000, 5000, 5000]);
  });
});

it.each<[string, () => void, string[]]>([
  ['a blank name', () => quick.setName('  '), ['name']],
  ['no quantity', () => quick.setQuantity(''), ['quantity']],
  ['a negative quantity', () => quick.setQuantity('-1'), ['quantity']],
  ['no price', () => quick.setPrice(''), ['price']],
  ['a negative price', () => quick.setPrice('-5'), ['price']],
  ['a price that is no number', () => quick.setPrice('1.000.50'), ['price']],
  ['taxes without a tax and a rate', () => quick.toggleIva(), ['tax', 'taxRate']],
  ['no code', () => quick.setCabys(null), ['cabys']],
])('marks %s and adds nothing', (_case, spoil, errors) => {
  // A price of 0 is accepted, so whatever gets marked comes from the step that spoils a field.
  quick.setPrice('0');
  spoil();
  quick.add();
  expect([quick.errors, sale.cart.lines.length, close.mock.calls.length]).toEqual([errors, 0, 0]);
});

it('tells when the lists of taxes do not come', async () => {
  bench.trouble.push({ path: 'product/getQuickProductInfo', answer: 'drop' });
  // The lists are requested in the constructor, so the failure needs a new dialog.
  quick = new QuickItem(sale, close);
  await vi.waitFor(() => expect(lastToast()).toBe('¡Error de conexión! / Revisa tu conexión a internet'));
  expect(quick.loading).toBe(true);
});
