/*
 * Drives the price functions as a form would and compares the texts that they answer. Each case
 * starts from NO_PRICES with a few fields laid over it, and each change is merged into the whole
 * before the next call, so a later step sees what an earlier one made. The tax cases go through
 * applyIva in the same way. The last tests hold the results against the totals of the cart and
 * against a percent list, where a cent of difference fails.
 */
import { describe, expect, it } from 'vitest';
import type { Product, SelectedTax } from '../../api/pos';
import { catalogueLine, fractionLine } from '../../sale/lines';
import { inCents, totalsOf } from '../../sale/totals';
import * as chain from './pricing';
import { applyIva, getPriceListValue, NO_PRICES, type PriceChange, type Prices } from './pricing';

/**
 * The shape that the setters share: they get the prices as they are now and the new text of one
 * field, and answer just the fields to merge.
 */
type Setter = (prices: Prices, typed: string) => PriceChange;

/**
 * The percent may be a number or a text, since the price functions put it through decimal before
 * they reckon with it. The cast allows for a tax that has no more than the fields given here.
 */
const tax = (id: number, percent: number | string) =>
  ({ tax: { id, name: `T${id}` }, tax_rate: { id, name: `${percent} %`, percent } }) as SelectedTax;
const IVA = tax(1, '13.00');
const LOW = tax(2, 1);

/**
 * Sets the switch together with the list: while apply_iva is false the prices count as holding no
 * taxes, whatever is in selected_taxes.
 */
const taxed = (...selected_taxes: SelectedTax[]): Partial<Prices> => ({ apply_iva: true, selected_taxes });

/** Types letter by letter, as a field hands its whole text over each time. */
function type(prices: Prices, set: Setter, text: string): Prices {
  let now = prices;
  // An empty text starts at 0 and so makes one call with ''; any other starts at its first letter
  // and never passes through ''. "113" makes three calls, with "1", "11" and "113", and each works
  // on the prices that the one before left. A setter that spoils a field halfway is thus caught at
  // the end.
  for (let end = Math.min(1, text.length); end <= text.length; end++) now = { ...now, ...set(now, text.slice(0, end)) };
  return now;
}

interface Case {
  name: string;
  /**
   * Laid over NO_PRICES before anything is typed.
   */
  has?: Partial<Prices>;
  /**
   * Done in this order, which matters: a cost typed after a price makes the price anew, while a
   * price typed after a cost makes the utility anew.
   */
  typed: [Setter, string][];
  gives: Partial<Prices>;
}

/**
 * Short names, so that a step in the tables reads as the field that is typed in.
 */
const {
  setProductCost: cost,
  setProductPrice: price,
  setProductUtility: utility,
  setProductDiscount: discount,
  setFracctionPerUnit: count,
  setFragmentPrice: fractionPrice,
  setFragmentUtility: fractionUtility,
  setFragmentDiscount: fractionDiscount,
} = chain;

/**
 * A fraction costs 120 / 12 = 10 here, so a fraction price of 10 means a utility of 0, and a
 * utility of 20 with a discount of 10 means 10 + 2 = 12, less 1.20, which is 10.80.
 */
const BOX = { fragmented: true, product_cost: '120', box_fractions_per_unit: '12' };

describe('what is typed', () => {
  // The first case runs 100 + 25 % = 125, less 20 % = 100, plus 13 % = 113. The way back from a
  // price of 100 is 100 / 0.8 = 125, which is 25 % over the cost. A price typed as "1,500" reads
  // as 1.5, so it is left as "1.500" when a discount or a cost follows; a utility typed after it
  // replaces it where there is a cost, 1000 + 25 % = 1250.
  it.each<Case>([
    {
      name: 'goes from the cost to the price with its tax',
      has: { product_utility: '25', product_discount: '20', ...taxed(IVA) },
      typed: [[cost, '100']],
      gives: { product_sale_price: '113' },
    },
    {
      name: 'goes back from the price to the utility',
      has: { product_cost: '100', product_discount: '20' },
      typed: [[price, '100']],
      gives: { product_utility: '25' },
    },
    {
      name: 'takes the taxes off first',
      has: { product_cost: '100', product_discount: '20', ...taxed(IVA) },
      typed: [[price, '113']],
      gives: { product_utility: '25.00' },
    },
    {
      name: 'counts 100 % where the cost is not known yet, and keeps to it',
      typed: [
        [price, '150'],
        [cost, '50'],
      ],
      gives: { product_utility: '100', product_sale_price: '100' },
    },
    {
      name: 'has decimals, with a comma or a point, in every field',
      has: { product_cost: '100' },
      typed: [
        [utility, '12,5'],
        [discount, '0.5'],
      ],
      gives: { product_utility: '12.5', product_discount: '0.5', product_sale_price: '111.94' },
    },
    {
      name: 'has decimals in the fields of a fraction too',
      has: BOX,
      typed: [
        [fractionUtility, '5,5'],
        [fractionDiscount, '0,5'],
      ],
      gives: {
        fractions_utility: '5.5',
        fractions_provider_discount: '0.5',
        fractions_sale_price_per_fraction: '10.50',
      },
    },
    {
      name: 'changes no price without a cost',
      has: { product_sale_price: '12.5' },
      typed: [
        [utility, '30'],
        [discount, '10'],
      ],
      gives: { product_sale_price: '12.50', product_utility: '30', product_discount: '10' },
    },
    {
      name: 'empties what depends on an empty cost',
      has: { ...BOX, product_utility: '10', product_sale_price: '132', fractions_sale_price_per_fraction: '11' },
      typed: [[cost, '']],
      gives: { product_sale_price: '', fractions_sale_price_per_fraction: '', product_utility: '10' },
    },
    {
      name: 'is a loss of everything when the price is emptied',
      has: { product_cost: '100', product_sale_price: '125' },
      typed: [[price, '']],
      gives: { product_utility: '-100' },
    },
    {
      name: 'may be a loss',
      has: { product_cost: '100' },
      typed: [[utility, '-10']],
      gives: { product_utility: '-10', product_sale_price: '90' },
    },
    {
      name: 'divides the price of a box by its fractions',
      has: { ...BOX, product_sale_price: '150' },
      typed: [[count, '12']],
      gives: { fractions_sale_price_per_fraction: '12.50', fractions_utility: '' },
    },
    {
      name: 'prices a fraction by its own utility, also when the cost is typed again',
      has: { ...BOX, ...taxed(IVA) },
      typed: [
        [fractionUtility, '20'],
        [cost, '120'],
      ],
      gives: { fractions_sale_price_per_fraction: '13.56', product_sale_price: '135.60' },
    },
    {
      name: 'takes the discount of a fraction after its utility',
      has: { ...BOX, fractions_utility: '20' },
      typed: [[fractionDiscount, '10']],
      gives: { fractions_sale_price_per_fraction: '10.80' },
    },
    {
      name: 'finds the utility of a fraction, a 0 included',
      has: BOX,
      typed: [[fractionPrice, '10']],
      gives: { fractions_utility: '0' },
    },
    {
      name: 'stays, for the form to tell of it, where thousands were separated',
      has: { product_cost: '1000' },
      typed: [
        [price, '1,500'],
        [discount, '10'],
        [cost, '1200'],
      ],
      gives: { product_sale_price: '1.500' },
    },
    {
      name: 'stays so without a cost too, and gives a fraction no price',
      typed: [
        [price, '1,500'],
        [utility, '30'],
        [count, '12'],
      ],
      gives: { product_sale_price: '1.500', fractions_sale_price_per_fraction: '' },
    },
    {
      name: 'stays so as the price of a fraction',
      has: BOX,
      typed: [
        [fractionPrice, '1,600'],
        [fractionDiscount, '10'],
      ],
      gives: { fractions_sale_price_per_fraction: '1.600' },
    },
    {
      name: 'makes way for a utility that is typed after it',
      has: { product_cost: '1000' },
      typed: [
        [price, '1,500'],
        [utility, '25'],
      ],
      gives: { product_sale_price: '1250' },
    },
  ])('$name', ({ has, typed, gives }) => {
    // The spread makes a new object for each case, so NO_PRICES stays as it is for the next one.
    const prices = typed.reduce((now, [set, text]) => type(now, set, text), { ...NO_PRICES, ...has });
    // Compares just the fields that the case names; the others may have changed as well.
    expect(prices).toMatchObject(gives);
  });

  // Texts that would lead to a division by zero or to no number at all. A discount of 100 % makes
  // the way back from a price divide by 1 - 100 / 100 = 0, and a count of 0 divides the price of
  // the box by 0.
  it.each<[string, Partial<Prices>, Setter, string]>([
    ['a discount of all', { product_cost: '100', product_discount: '100' }, price, '50'],
    ['a discount of all on a fraction', { ...BOX, fractions_provider_discount: '100' }, fractionPrice, '50'],
    ['no fractions in a box', { ...BOX, product_sale_price: '150' }, count, '0'],
    ['a lone point as cost', { product_utility: '10' }, cost, '.'],
    ['a lone point as utility', { product_cost: '100', ...taxed(IVA) }, utility, '.'],
    ['a lone minus as discount', { product_cost: '100' }, discount, '-'],
    ['letters', { product_cost: '100' }, price, 'doce'],
  ])('never makes a price of %s', (_name, has, set, text) => {
    const prices = { ...NO_PRICES, ...has };
    // One call with the whole text, unlike the cases above, so what is looked at is the answer of
    // this call and not the merged prices.
    const change = set(prices, text);
    // Joined into one text, so that a NaN or an Infinity in any of the changed fields is found.
    expect(Object.values(change).join()).not.toMatch(/NaN|Infinity/);
    // What could not be reckoned has to show as an empty field, not merely as some other number.
    expect(Object.values(change)).toContain('');
  });
});

describe('taxes', () => {
  // Answers the whole prices and not just the change, so that a result can be handed in again, as
  // the test of taking taxes off does.
  const on = (prices: Partial<Prices>, taxes: SelectedTax[], apply = true): Prices => {
    const all = { ...NO_PRICES, ...prices };
    return { ...all, ...applyIva(all, apply, taxes) };
  };

  // Taxes are taken off before others go on: 113 with 13 % goes back to 100, then 13 % and 1 %
  // make 114.13. With a cost of 1234.5, a typed price of 1500 has a utility of 21.5067 %, shown as
  // 21.51. Reckoned from 21.51 the price would be 1500.04, or 1695.05 with the tax, so 1695 proves
  // that the typed price was used.
  it.each<[string, Partial<Prices>, SelectedTax[], boolean, Partial<Prices>]>([
    ['are added once', { product_sale_price: '100' }, [IVA], true, { product_sale_price: '113' }],
    [
      'come on top of each other',
      { product_sale_price: '113', ...taxed(IVA) },
      [IVA, LOW],
      true,
      { product_sale_price: '114.13' },
    ],
    [
      'are added to the price that was typed, also where its utility only looks whole',
      { product_cost: '58822', product_sale_price: '100000', product_utility: '70.00' },
      [IVA],
      true,
      { product_sale_price: '113000' },
    ],
    ['leave the price one by one', { product_sale_price: '114.13', ...taxed(IVA, LOW) }, [IVA], true, {}],
    [
      'make way for others',
      { product_sale_price: '113', ...taxed(IVA) },
      [LOW],
      true,
      { product_sale_price: '101.00' },
    ],
    [
      'leave the price together',
      { product_sale_price: '114.13', ...taxed(IVA, LOW) },
      [IVA, LOW],
      false,
      { apply_iva: false, selected_taxes: [] },
    ],
    [
      'rebuild the price where there is a cost',
      { product_cost: '1234.567', product_utility: '12.5', product_sale_price: '5' },
      [IVA],
      true,
      { product_cost: '1234.57', product_utility: '12.50', product_sale_price: '1569.44' },
    ],
    [
      'come on top of a typed price to the cent, which its rounded utility would miss',
      { product_cost: '1234.5', product_utility: '21.51', product_sale_price: '1500' },
      [IVA],
      true,
      { product_utility: '21.51', product_sale_price: '1695' },
    ],
    [
      'leave what was typed with its thousands separated',
      {
        fragmented: true,
        product_cost: '1.000',
        product_sale_price: '1.234.567',
        fractions_sale_price_per_fraction: '1.600',
      },
      [IVA],
      true,
      { product_cost: '1.000', product_sale_price: '1.234.567', fractions_sale_price_per_fraction: '1.600' },
    ],
    [
      'leave a cost and a price of 0',
      { product_cost: '0', product_sale_price: '0' },
      [IVA],
      true,
      { product_cost: '0', product_sale_price: '0' },
    ],
    [
      'are part of the price of a fraction',
      { ...BOX, product_utility: '10', fractions_sale_price_per_fraction: '12', fractions_utility: '20' },
      [IVA],
      true,
      { product_sale_price: '149.16', fractions_sale_price_per_fraction: '13.56', fractions_utility: '20' },
    ],
  ])('%s', (_name, has, taxes, apply, gives) => {
    expect(on(has, taxes, apply)).toMatchObject(gives);
  });

  it('taken off give back the price that they were put on, whatever it was', () => {
    // Runs from 0.01 to 399.98. A step of 37 shares no factor with 100, so the amounts go through
    // all hundred endings in cents.
    for (let cents = 1; cents < 40_000; cents += 37) {
      const net = (cents / 100).toFixed(2);
      // There is no cost here, so the price can't be rebuilt from cost and utility and has to come
      // back through its taxes alone.
      const gross = on({ product_sale_price: net }, [IVA, LOW]);
      // Two digits allow less than half a cent of difference. Rounding the gross price errs by
      // half a cent at most, which shrinks to about 0.44 cents once divided by 1.13 × 1.01, so the
      // net price still rounds to the cent it came from.
      expect(Number(on(gross, [], false).product_sale_price)).toBeCloseTo(Number(net), 2);
    }
  });
});

/** What the cart charges for one unit or one fraction. */
function charged(prices: Prices, line: typeof catalogueLine | typeof fractionLine): number {
  // Gives the cart the texts of the form as they are, already rounded to the cent, and the tax
  // switch as the 1 or 0 of a stored product.
  const item = {
    price: prices.product_sale_price,
    price_fragment: prices.fractions_sale_price_per_fraction,
    apply_iva: prices.apply_iva ? 1 : 0,
    selected_taxes: prices.selected_taxes,
  } as unknown as Product;
  // Nothing beside the taxes of the product may move the total, or it could not be compared with
  // the price in the form.
  const terms = { price_list: null, general_discount: null, service_charge: null, exempt: false };
  const sale = { ...terms, exoneration_percent: 0, country_id: 47 };
  // A single line with a count of 1, so that the total stands directly against the text of one
  // field.
  return inCents(totalsOf([line(item, { count: 1, currency: '₡' }, 1, '')], sale), 1).total;
}

// The percent goes into the name of the test and nowhere else. 24.3 is what 10 % and then 13 % on
// top come to: 1.10 × 1.13 = 1.243.
it.each<[number, SelectedTax[]]>([
  [0, []],
  [13, [IVA]],
  [1, [LOW]],
  [24.3, [tax(2, 10), IVA]],
])('the cart charges what the form shows, %d % of taxes included', (_percent, taxes) => {
  // BOX comes last and brings the switch of the fractions, without which setProductCost would
  // leave the fraction price empty. Its cost of 120 is replaced in each round.
  const start = { ...NO_PRICES, ...taxed(...taxes), product_utility: '33.3', fractions_utility: '41', ...BOX };
  for (let cents = 100; cents < 5_000_000; cents += 17_389) {
    // Each round sets out from the same start, so no rounding is carried from one cost to the
    // next. A cost of 1.00 without taxes makes 1.33 for the box and 1.41 / 12 = 0.1175, shown as
    // 0.12, for the fraction.
    const prices = { ...start, ...cost(start, (cents / 100).toFixed(2)) };
    expect([charged(prices, catalogueLine), charged(prices, fractionLine)]).toEqual([
      Number(prices.product_sale_price),
      Number(prices.fractions_sale_price_per_fraction),
    ]);
  }
});

it('a percent list follows the sale price and its taxes', () => {
  const prices = { ...NO_PRICES, product_sale_price: '113', ...taxed(IVA) };
  const of = (percent: string, remove_percent: number) => getPriceListValue(prices, { percent, remove_percent });
  // The percent counts on the price without its tax: 113 goes back to 100, less 10 % is 90, and
  // with 13 % again 101.70. Five percent added makes 105, and 118.65 with the tax.
  expect([of('10.00', 1), of('5', 0)]).toEqual(['101.70', '118.65']);
  // An empty sale price counts as 0, and a list still shows an amount for it rather than an empty
  // text.
  expect(getPriceListValue(NO_PRICES, { percent: 10, remove_percent: 1 })).toBe('0.00');
});
