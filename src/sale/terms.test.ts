/*
 * Checks the terms that apply to a whole sale: general discount, exoneration, currency, price list
 * and service charge. Each test gets a new sale with two lines, changes its terms through the same
 * calls as the dialogs, and reads the outcome from the state or from the totals. The dialogs
 * follow one course: toggle or edit opens them, typing fills them, and then apply or back closes
 * them, though a refused value keeps them open.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { CompanySetting, Currency, SaleLine, SelectedTax } from '../api/pos';
import type { Company } from '../api/session';
import { AppConfig } from '../core/config';
import { currencyFormat } from '../core/money';
import { loadDocument, makeRoom } from './documentLines';
import { Sale } from './Sale';

const COLONES = { id: 1, symbol: '₡', exchange_rate: 1, is_selected: 1 } as Currency;
/**
 * One colón is 0.002 dollars: amounts in the base currency are multiplied by the rate to be shown.
 */
const DOLLARS = { id: 2, symbol: '$', exchange_rate: '0.002', is_selected: 0 } as Currency;
let sale: Sale;

const line = (values: Partial<SaleLine>) =>
  ({
    quantity: 1,
    frag: 0,
    modifiers_price: 0,
    discount_percent: 0,
    apply_iva: 1,
    selected_taxes: [{ tax_rate: { percent: 13 } } as SelectedTax],
    price_list: [],
    ...values,
  }) as SaleLine;

beforeEach(() => {
  sale = new Sale({ id: 1, country_id: 47 } as Company);
  sale.setSetting({ max_general_discount: '10.00' } as CompanySetting);
  sale.money.load([COLONES, DOLLARS]);
  // 2 × 100 less 10 % is 180, with 23.4 of taxes; the untaxed 50 below brings the total to 253.4.
  sale.cart.add(line({ count: 1, price: 100, quantity: 2, discount_percent: 10 }));
  sale.cart.add(line({ count: 2, price: 50, apply_iva: 0 }));
});

describe('the general discount', () => {
  // A comma may stand for the decimal point and a percent sign is ignored. Zero is a valid
  // percent, but a text without a figure is not, nor is anything above the maximum of 10.
  it.each([
    ['10', 10],
    ['2,5', 2.5],
    ['10%', 10],
    ['0', 0],
    ['10.01', null],
    ['', null],
    ['.', null],
  ])('takes %s percent as %s', (typed, percent) => {
    sale.discount.toggle();
    sale.discount.type(typed);
    sale.discount.apply();
    expect([sale.discount.percent, sale.discount.error]).toEqual([percent, percent === null]);
  });

  it('makes a percent of an amount of the total, typed in the currency shown', () => {
    sale.money.select(1);
    sale.discount.toggle();
    sale.discount.chooseMode(false);
    // 25.34 is 10 % of 253.4, the total with the lines' own discounts. It is typed in dollars, as
    // 0.05068, and has to be turned back into colones.
    sale.discount.type(String(25.34 * 0.002));
    sale.discount.apply();
    expect(sale.discount.percent).toBeCloseTo(10, 9);
    // The general discount replaces that of the line: 250 less 25, plus 13 % of 180, is 248.4. The
    // total therefore falls by 5, not by the 25.34 typed.
    expect(sale.totals.total).toBeCloseTo(248.4, 6);
  });

  // 10 % of 99.99 is 9.999, which is shown as 10.00. Typing what is shown must be accepted, and
  // must give exactly 10 % and not a little more. Figures with separators that can be read in two
  // ways are refused rather than taken for a smaller amount.
  it.each([
    ['the largest amount as it is shown', '10', 10],
    ['a cent more', '10.01', null],
    ['a negative amount', '--5', null],
    ['half of what was typed', '1.000,50', null],
    ['ten thousand as 10', '10,000', null],
  ])('takes %s as %s', (_case, typed, percent) => {
    sale.cart.clear();
    sale.cart.add(line({ count: 1, price: 99.99, apply_iva: 0 }));
    sale.discount.toggle();
    sale.discount.chooseMode(false);
    expect(currencyFormat(sale.discount.maximumAmount)).toBe('10.00');
    sale.discount.type(typed);
    sale.discount.apply();
    expect(sale.discount.percent).toBe(percent);
  });

  // On a cart of 200, 5 % is 10 colones and 5 colones are 2.5 %, so the same figure means two
  // different discounts.
  it.each([
    ['5 % becomes 5 colones', true, 2.5],
    ['5 colones become 5 %', false, 5],
  ])('takes the same figure of the other kind as another discount: %s', (_case, byPercent, percent) => {
    const { cart, discount } = sale;
    cart.clear();
    cart.add(line({ count: 1, price: 200, apply_iva: 0 }));
    discount.toggle();
    discount.chooseMode(byPercent);
    discount.type('5');
    discount.apply();
    discount.edit();
    expect(discount.typed).toBe('5');
    discount.chooseMode(!byPercent);
    discount.apply();
    // A figure typed for one kind is not carried over to the other; it has to be typed again.
    expect(discount.error).toBe(true);
    discount.type('5');
    discount.apply();
    expect(discount.percent).toBe(percent);
  });

  // An empty cart has a total of 0, and no percent can be worked out of 0 in 0.
  it('refuses an amount of nothing', () => {
    sale.cart.clear();
    sale.discount.toggle();
    sale.discount.chooseMode(false);
    sale.discount.type('0');
    sale.discount.apply();
    expect([sale.discount.percent, sale.discount.error]).toEqual([null, true]);
  });

  it('stays exactly as it was when the dialog is left untouched, and leaves with its check box', () => {
    sale.discount.toggle();
    sale.discount.type('3.3333');
    sale.discount.apply();
    sale.discount.edit();
    // The field shows two decimals, but leaving the dialog must not write the rounded figure back.
    expect(sale.discount.typed).toBe('3.33');
    sale.discount.back();
    expect(sale.discount.percent).toBe(3.3333);
    sale.discount.edit();
    sale.discount.type('99');
    sale.discount.back();
    expect([sale.discount.open, sale.discount.percent]).toEqual([false, 3.3333]);
    sale.discount.toggle();
    // Without the general discount the line's own 10 % of 200 counts again.
    expect(sale.totals.discount).toBe(20);
  });
});

describe('the exoneration', () => {
  const fill = (percent: string) =>
    sale.exoneration.set({ institution_name: 'Cruz Roja', number: 'AL-00012345-26', percent });

  // Accepted are single numbers above zero and up to 13; the dialog closes for these and stays
  // open for the rest.
  it.each([
    ['13', true],
    ['4,5', true],
    ['13.5', false],
    ['4.5.5', false],
    ['0', false],
    ['', false],
  ])('of %s percent is accepted: %s', (percent, accepted) => {
    sale.exoneration.toggle();
    fill(percent);
    sale.exoneration.apply();
    expect(sale.exoneration.open).toBe(!accepted);
  });

  it('goes back to what it was when an edit is left, and never makes taxes negative', () => {
    sale.exoneration.toggle();
    fill('4');
    sale.exoneration.apply();
    sale.exoneration.edit();
    sale.exoneration.set({ percent: '150' });
    // 230 is 250 less the discount of 20, the sale without any taxes. An exoneration can take off
    // the taxes and nothing beyond them.
    expect(sale.totals.total).toBeGreaterThanOrEqual(230);
    sale.exoneration.back();
    expect([sale.exoneration.percent, sale.exoneration.applies]).toEqual([4, true]);
  });

  // There was no applied exoneration to go back to, so leaving the dialog switches it off
  // altogether.
  it('is gone when a new one is left with "Atras"', () => {
    sale.exoneration.toggle();
    fill('4');
    sale.exoneration.back();
    expect([sale.exoneration.applies, sale.exoneration.percent]).toEqual([false, 0]);
  });
});

it('clears the cart with its customer, discount and exoneration, but not the list and the currency', () => {
  sale.money.select(1);
  sale.selectPriceList(0);
  sale.exoneration.toggle();
  sale.discount.toggle();
  sale.discount.type('5');
  sale.discount.apply();
  sale.clear();
  expect([sale.cart.count, sale.discount.applies, sale.exoneration.applies]).toEqual([0, false, false]);
  expect([sale.money.index, sale.priceListIndex]).toEqual([1, 0]);
});

it.each<[string, chosen: number[], next: number]>([
  ['what it was before', [], 0],
  ['the same, though it was changed and changed back', [0, 1], 0],
  ['what the cashier has chosen since', [0, 1, 2], 2],
])('a document with its own currency and price list leaves the next customer %s', (_case, chosen, next) => {
  sale.selectPriceList(0);
  // Two documents are opened one after the other. The second must not take the first one's choice,
  // 2, for the cashier's own, which is 0.
  for (const own of [2, 1]) {
    sale.money.selectForCart(own);
    sale.selectPriceListForCart(own);
  }
  // Ending on 1, which is what the document has itself, counts as no change, so clearing goes back
  // to 0. Ending on 2 is a choice of the cashier and stays.
  for (const place of chosen) {
    sale.money.select(place);
    sale.selectPriceList(place);
  }
  sale.clear();
  expect([sale.money.index, sale.priceListIndex]).toEqual([next, next]);
});

it('charges for service as the company does, until the waiter changes it', () => {
  AppConfig.COMPANY_TYPE_ID = 7;
  const charging = { apply_service_tax: 1, percent_service_tax: '10' } as CompanySetting;
  sale.setSetting(charging);
  // 10 % of 230, the amount after discounts and before taxes.
  expect(sale.totals.service_tax).toBeCloseTo(23, 6);
  sale.toggleServiceCharge();
  // The same settings arriving again as a new object must not undo what the waiter switched off.
  // Clearing the sale does, because the next one starts as the company charges.
  sale.setSetting({ ...charging });
  expect(sale.totals.service_tax).toBe(0);
  sale.clear();
  expect(sale.serviceCharge).toBe(true);
  sale.setSetting({ ...charging, apply_service_tax: 0 });
  expect([sale.serviceCharge, sale.showsServiceCharge]).toEqual([false, false]);
  // An order that was open when the company gave it up.
  makeRoom(sale);
  // The order brings its own service charge, so the switch is shown although the company's
  // settings no longer have one.
  loadDocument(sale, { origin: { sale_from: 3, id: 9 }, lines: [], customer: null, apply_service_tax: 1 });
  expect(sale.showsServiceCharge).toBe(true);
  // A mistaken tap can be taken back.
  sale.toggleServiceCharge();
  expect(sale.showsServiceCharge).toBe(true);
  // The edition is shared by all tests of the file, so it is put back for those that follow.
  AppConfig.COMPANY_TYPE_ID = 0;
});

it('sells in the base currency at its price, though another rate was stored for it', () => {
  sale.money.load([{ ...COLONES, id: 29, exchange_rate: '0.00196' }]);
  // By the stored rate 900 would be shown as 1.76; the base currency has to count one to one.
  expect(sale.money.show(900)).toBe('₡ 900.00');
});
