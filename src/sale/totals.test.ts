/*
 * Checks the valuation of a sale in three ways: tables of amounts worked out by hand, a second
 * table for restaurants, where the service charge enters the total, and random sales that must
 * keep general rules. Each case names only the terms in which it differs from the plain ones. The
 * edition is global state that the calculation reads, so it is reset after each test.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { dice } from '../../backend/dice';
import type { PriceList, SaleLine, SelectedTax } from '../api/pos';
import { AppConfig } from '../core/config';
import { cents } from '../core/money';
import { plainTerms } from './testing';
import { type Terms, totalsOf } from './totals';

const taxes = (...percents: number[]) => percents.map((percent) => ({ tax_rate: { percent } }) as SelectedTax);

const line = (values: Partial<SaleLine>): SaleLine =>
  ({
    quantity: 1,
    price: 100,
    frag: 0,
    price_fragment: 0,
    modifiers_price: 0,
    discount_percent: 0,
    apply_iva: 1,
    selected_taxes: taxes(13),
    price_list: [],
    ...values,
  }) as SaleLine;

/**
 * Comes to 200, less 20, with 23.4 of taxes on the remaining 180. Together with B, which is
 * untaxed, the subtotal is 250 and the total 253.4.
 */
const A = line({ quantity: 2, discount_percent: 10 });
const B = line({ price: 50, apply_iva: 0 });
const fixed = { id: 4, apply_value: 1 } as PriceList;
const lower = { id: 4, apply_value: 0, remove_percent: 1, percent: '10' } as PriceList;
const raise = { ...lower, remove_percent: 0 };
/**
 * 169.5 includes 13 %, so a fixed list makes it 150 without taxes. Lists that work by percent
 * ignore this value and change the price of 100.
 */
const listed = line({ price_list: [{ id: 4, value: 169.5 }] });

afterEach(() => {
  AppConfig.COMPANY_TYPE_ID = 0;
});

// In Costa Rica an exoneration of 4 takes 4 points off each rate: 4 % of 180 is 7.2. In another
// country it takes 4 % of the taxes themselves: 0.936 of 23.4. With compounded taxes the second
// rate is reckoned on 110 and stays so: 4 % of 100 and of 110 make 8.4. At 11 the rate of 10 is
// wholly exempt and no more than that, so 10 and 12.1 make 22.1.
describe('totals worked out by hand', () => {
  // A general discount of 5 % is taken from the full 250, and the taxed line then counts as 190
  // instead of 180. Outside a restaurant the service charge is worked out, here as 23, but left
  // out of the total.
  it.each<[string, SaleLine[], Partial<Terms>, number[]]>([
    // subtotal, discount, service charge, taxes, exoneration, total
    ['line discounts', [A, B], {}, [250, 20, 0, 23.4, 0, 253.4]],
    ['a general discount in their place', [A, B], { general_discount: 5 }, [250, 12.5, 0, 24.7, 0, 262.2]],
    ['the service charge outside a restaurant', [A, B], { service_charge: 10 }, [250, 20, 23, 23.4, 0, 253.4]],
    ['a partial exoneration', [A, B], { exoneration_percent: '4' }, [250, 20, 0, 23.4, 7.2, 246.2]],
    ['a full exoneration', [A, B], { exoneration_percent: 13 }, [250, 20, 0, 23.4, 23.4, 230]],
    [
      'an exoneration in another country',
      [A, B],
      { exoneration_percent: 4, country_id: 1 },
      [250, 20, 0, 23.4, 0.936, 252.464],
    ],
    [
      'an exempt customer, who has nothing to exonerate',
      [line({})],
      { exempt: true, exoneration_percent: 13 },
      [100, 0, 0, 0, 0, 100],
    ],
    [
      'compounded taxes',
      [line({ selected_taxes: taxes(10, 13) })],
      { exoneration_percent: 4 },
      [100, 0, 0, 24.3, 8.4, 115.9],
    ],
    [
      'compounded taxes, one wholly exempt',
      [line({ selected_taxes: taxes(10, 13) })],
      { exoneration_percent: 11 },
      [100, 0, 0, 24.3, 22.1, 102.2],
    ],
    [
      'several rates',
      [line({}), line({ selected_taxes: taxes(4) }), line({ selected_taxes: taxes(1) })],
      {},
      [300, 0, 0, 18, 0, 318],
    ],
    [
      'several rates, each exempt up to 4 %',
      [line({}), line({ selected_taxes: taxes(4) }), line({ selected_taxes: taxes(1) })],
      { exoneration_percent: 4 },
      [300, 0, 0, 18, 9, 309],
    ],
    [
      'a fixed price of a list, which has the taxes in it',
      [listed],
      { price_list: fixed },
      [150, 0, 0, 19.5, 0, 169.5],
    ],
    ['a list that lowers', [listed], { price_list: lower }, [90, 0, 0, 11.7, 0, 101.7]],
    ['a list that raises', [listed], { price_list: raise }, [110, 0, 0, 14.3, 0, 124.3]],
    ['a list without an entry for the item', [line({})], { price_list: lower }, [100, 0, 0, 13, 0, 113]],
    [
      'fractions, which no list touches',
      [line({ frag: 1, price: 5, price_fragment: '12.50', quantity: '4', price_list: [{ id: 4, value: 1 }] })],
      { price_list: lower },
      [50, 0, 0, 6.5, 0, 56.5],
    ],
    [
      'add-ons',
      [line({ modifiers_price: 1250, quantity: '3', discount_percent: '10' })],
      {},
      [4050, 405, 0, 473.85, 0, 4118.85],
    ],
    [
      'texts after an edit',
      [line({ quantity: '2.50', price: '100.40', discount_percent: '' })],
      {},
      [251, 0, 0, 32.63, 0, 283.63],
    ],
    ['no lines', [], { general_discount: 5 }, [0, 0, 0, 0, 0, 0]],
  ])('%s', (_case, lines, terms, expected) => {
    const totals = totalsOf(lines, { ...plainTerms, ...terms });
    // The comparison relies on the order in which the totals object is built, with the total last.
    // Six decimals remove the noise of floating point without hiding a wrong cent.
    expect(Object.values(totals).map((amount) => Number(amount.toFixed(6)))).toEqual(expected);
  });

  // 4 × (12.5 + 2.5) is 60, less 10 % is 54; to that come 5.4 for service and 7.02 of taxes, 66.42
  // in all.
  const fractions = line({ frag: 1, price_fragment: 12.5, modifiers_price: 2.5, quantity: 4, discount_percent: 10 });

  // The charge is taken after the discount, 10 % of 237.5 in the second case, and bears no taxes
  // itself. An exempt customer still pays it.
  it.each<[string, SaleLine[], Partial<Terms>, number[]]>([
    ['on untaxed dishes too', [A, B], {}, [250, 20, 23, 23.4, 0, 276.4]],
    ['after a general discount', [A, B], { general_discount: 5 }, [250, 12.5, 23.75, 24.7, 0, 285.95]],
    ['to an exempt customer', [A, B], { exempt: true }, [250, 20, 23, 0, 0, 253]],
    ['on fractions with their add-ons', [fractions], {}, [60, 6, 5.4, 7.02, 0, 66.42]],
    ['at no percent when the company has set none', [A, B], { service_charge: '' }, [250, 20, 0, 23.4, 0, 253.4]],
  ])('charges the service in a restaurant %s', (_case, lines, terms, expected) => {
    AppConfig.COMPANY_TYPE_ID = 7;
    // The terms of the case come last, so that one of them can replace the usual 10 %.
    const totals = totalsOf(lines, { ...plainTerms, service_charge: '10', ...terms });
    expect(Object.values(totals).map((amount) => Number(amount.toFixed(6)))).toEqual(expected);
  });
});

it('gives a total that is a number, not negative, and the same to the cent in any order', () => {
  const random = dice(7);
  for (let round = 0; round < 400; round += 1) {
    // One to twelve lines that mix numbers with texts, as amounts may come in both forms. Among
    // them are lines without taxes, with compounded ones, and with a discount of the whole price.
    const lines = Array.from({ length: 1 + random(12) }, () =>
      line({
        quantity: random(3) ? 1 + random(9) : ((1 + random(900)) / 100).toFixed(2),
        price: random(2) ? random(500000) / 100 : (random(500000) / 113).toFixed(2),
        discount_percent: random(2) ? 0 : random(101),
        apply_iva: random(5) ? 1 : 0,
        selected_taxes: taxes(...[[13], [4], [2], [1], [10, 13], []][random(6)]),
        modifiers_price: random(4) ? 0 : random(2000),
        price_list: random(2) ? [{ id: 4, value: random(100000) / 100 }] : [],
      }),
    );
    // The two countries lead through both ways of working out an exoneration.
    const terms: Terms = {
      ...plainTerms,
      price_list: [null, fixed, lower, raise][random(4)],
      general_discount: random(3) ? null : random(101),
      exempt: random(6) === 0,
      exoneration_percent: random(3) ? 0 : random(14),
      country_id: random(4) ? 47 : 1,
    };
    const { total } = totalsOf(lines, terms);
    const shuffled = lines
      .map((entry) => ({ entry, place: random(1000) }))
      .sort((a, b) => a.place - b.place)
      .map(({ entry }) => entry);
    // Allows for the tiny negative rest that floating point can leave when everything is taken
    // off. NaN fails here as well.
    expect(total).toBeGreaterThan(-1e-9);
    // Adding in another order can change the last bits of a sum and tip it over half a cent, which
    // sorting the amounts before adding prevents.
    expect(cents(totalsOf(shuffled, terms).total)).toBe(cents(total));
  }
});
