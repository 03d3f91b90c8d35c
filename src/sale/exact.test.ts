/*
 * Checks the floating-point totals of a sale against the same sums done in exact fractions. Each
 * of 400 rounds per edition makes up goods and terms, works out the expected total with bigints
 * and rounds it once at the end. The same goods then become cart lines, whose totals have to agree
 * with that figure and with the back end's amounts. Rounds that disagree are collected with their
 * input and shown together.
 */
import { afterEach, expect, it } from 'vitest';
import { amountsOf, totalOf } from '../../backend/amounts';
import { dice } from '../../backend/dice';
import type { Product } from '../api/pos';
import { AppConfig } from '../core/config';
import { addOnLine } from './lines';
import { product, taxes } from './testing';
import { grandTotal, inCents, type Terms, totalsOf } from './totals';

/** Numerator and denominator: nothing is ever rounded. */
type Fraction = [bigint, bigint];

/**
 * Reads the decimal digits as they are written: '12.50' becomes 1250/100, and 0.00196 becomes
 * 196/100000. A number that prints with an exponent would not parse.
 */
const of = (decimals: number | string): Fraction => {
  const [units, rest = ''] = String(decimals).split('.');
  return [BigInt(units + rest), 10n ** BigInt(rest.length)];
};
const times = ([a, b]: Fraction, [c, d]: Fraction): Fraction => [a * c, b * d];
const over = (left: Fraction, [c, d]: Fraction): Fraction => times(left, [d, c]);
/**
 * Fractions are not reduced, so the bigints grow with each step, which changes no value.
 */
const plus = ([a, b]: Fraction, [c, d]: Fraction): Fraction => [a * d + c * b, b * d];
const less = (left: Fraction, [c, d]: Fraction): Fraction => plus(left, [-c, d]);
const percent = (value: number | string): Fraction => over(of(value), of(100));
const ONE = of(1);
/** Half a cent counts as one. */
const inWholeCents = ([a, b]: Fraction): number => Number((a * 200n + b) / (b * 2n)) / 100;

const random = dice(20261223);

/**
 * One made-up item. Its own discount counts just when the round has no general one.
 */
interface Sold {
  price: string;
  rates: number[];
  taxed: boolean;
  quantity: string;
  addOn: number;
  discount: number;
}

const sold = (): Sold => ({
  price: random(3) ? String(5 * (1 + random(20_000))) : (random(900_000) / 100).toFixed(2),
  rates: random.pick([[13], [13], [4], [2], [1], [10, 13], []]),
  taxed: random(6) > 0,
  quantity: random.pick(['1', '1', '2', '7', '0.375', '12.5']),
  addOn: random(4) ? 0 : 50 * random(40),
  discount: random(2) ? 0 : random.pick([5, 10, 12.5, 33, 100]),
});

it.each([0, 7])('asks for the exact total, rounded once, and its parts add up: edition %s', (edition) => {
  AppConfig.COMPANY_TYPE_ID = edition;
  const wrong: unknown[] = [];
  for (let round = 0; round < 400; round += 1) {
    const goods = Array.from({ length: 1 + random(6) }, sold);
    const general = random(4) ? null : random.pick([0, 5, 7.5, 10]);
    // The charge is tried in edition 7 alone, and not in each round there.
    const service = edition === 7 && random(3) ? 10 : null;
    const exempt = random(8) === 0;
    const exonerated = random(4) ? 0 : random.pick([1, 4, 13]);
    const rate = random.pick(['1', '1', '0.00196', '1.1']);

    let total: Fraction = of(0);
    for (const { price, rates, taxed, quantity, addOn, discount } of goods) {
      // Taxes compound: 10 and 13 % give 1.1 × 1.13 = 1.243, by which the listed price is divided.
      // The add-on is put on top of that, free of taxes.
      const withTaxes = rates.reduce((factor, tax) => times(factor, plus(ONE, percent(tax))), ONE);
      const unit = plus(taxed ? over(of(price), withTaxes) : of(price), of(addOn));
      // A general discount of 0 still replaces the line's own; null alone lets that one through.
      const net = times(times(of(quantity), unit), less(ONE, percent(general ?? discount)));
      // The service is charged on the net amount and is not taxed itself.
      total = plus(total, plus(net, times(net, percent(service ?? 0))));
      // Stops after the net amount: an exempt customer still gets the price with its taxes taken
      // out.
      if (exempt || !taxed) continue;
      let running = net;
      for (const tax of rates) {
        // Exoneration takes its points off each tax, down to 0, while the next tax builds on the
        // full one before. With a net of 100, rates of 10 and 13 and 4 exonerated, this adds 6 %
        // of 100 and 9 % of 110: 6 + 9.9.
        total = plus(total, times(running, less(percent(tax), percent(Math.min(tax, exonerated)))));
        running = times(running, plus(ONE, percent(tax)));
      }
    }
    // Converted first and rounded after; rounding before a rate such as 0.00196 could give another
    // total.
    const expected = inWholeCents(times(total, of(rate)));

    const lines = goods.map(({ price, rates, taxed, quantity, addOn, discount }, position) => {
      const options = [{ id: 1, name: 'Queso', price: addOn, quantity: 1, apply: 1 }];
      const item: Product = product({ price, selected_taxes: taxes(...rates), apply_iva: taxed ? 1 : 0 });
      const place = { count: position + 1, currency: '₡' };
      const line = addOnLine(item, place, quantity, [{ id: 1, color: '', name: '', options }], '');
      return { ...line, discount_percent: discount };
    });
    const terms: Terms = {
      price_list: null,
      general_discount: general,
      service_charge: service,
      exempt,
      exoneration_percent: exonerated,
      country_id: 47,
    };
    const exact = totalsOf(lines, terms);
    const charged = inCents(exact, Number(rate));
    const atBackend = amountsOf(lines, {
      general_discount: general,
      service_percent: service ?? 0,
      exempt,
      exoneration_percent: exonerated,
    });
    const parts = Object.keys(exact) as (keyof typeof exact)[];
    // The total must match to the cent, and 1e-6 just absorbs floating-point noise. Single parts
    // may lie about two and a half cents from their exact value, as rounded parts still have to
    // add up to the rounded total.
    const right =
      charged.total === expected &&
      Math.abs(grandTotal(charged) - expected) < 1e-6 &&
      charged.exoneration_total <= charged.taxes &&
      charged.discount <= charged.subtotal &&
      Math.abs(totalOf(edition, atBackend) - exact.total) < 1e-6 &&
      parts.every((part) => charged[part] >= 0 && Math.abs(charged[part] - exact[part] * Number(rate)) < 0.0251);
    if (!right) wrong.push({ goods, terms, rate, charged, expected });
  }
  // Comparing with an empty list prints the goods and terms of the failed rounds.
  expect(wrong).toEqual([]);
});

// The edition is shared state, so it is put back to 0 for whatever runs next.
afterEach(() => {
  AppConfig.COMPANY_TYPE_ID = 0;
});
