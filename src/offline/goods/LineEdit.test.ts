/*
 * Opens the dialog on a fixed line, types into its form and saves. The helper edit returns what
 * was handed over together with the marks on the form, so a test can tell an accepted change from
 * a refused one. The tables cover both outcomes, and the last two tests cover the general discount
 * and the currency of the cart.
 */
import { expect, it } from 'vitest';
import type { SaleLine } from '../../api/pos';
import { NO_THOUSANDS } from '../../core/typed';
import { preferences } from '../../platform/preferences';
import { LineEdit } from './LineEdit';

const rate = (percent: number) => ({ tax: {}, tax_rate: { percent } });
/**
 * The two taxes build on each other: 1000 × 1.13 × 1.01 = 1141.3, the real_price. The total of 1
 * is out of step with the rest, so a total that isn't worked out anew shows up.
 */
const LINE = {
  name: 'Arroz',
  quantity: 3,
  price: 1000,
  real_price: 1141.3,
  price_fragment: 90,
  discount_percent: 0,
  max_discount: 12.5,
  apply_iva: 1,
  selected_taxes: [rate(13), rate(1)],
  observation: '',
  frag: 0,
  total: 1,
} as SaleLine;

type Typed = Partial<LineEdit['form']['values']>;

const terms = (applies = false, cartRate = 1) => ({ money: { cartSymbol: '$', cartRate }, discount: { applies } });

function edit(typed: Typed, line: Partial<SaleLine> = {}, { applies = false, rate = 1 } = {}) {
  preferences.set({ permission: [{ slug: 'changeproductsaleprice' }] });
  // Stays undefined when save() refuses, since the callback is then not called.
  let saved: Partial<SaleLine> | undefined;
  const dialog = new LineEdit({ ...LINE, ...line }, terms(applies, rate), (values) => {
    saved = values;
  });
  const { discount, ...others } = typed;
  Object.assign(dialog.form.values, others);
  // Goes through setDiscount, which sets the messages as one types; an empty text counts as typed
  // too.
  if (discount !== undefined) dialog.setDiscount(discount);
  dialog.save();
  return { saved, marks: dialog.form.marks };
}

// A typed price includes taxes: 2282.6 / 1.1413 = 2000 net. On a line of fractions 228.26 gives
// 200, and three of them make 600. With apply_iva at 0 nothing is taken off. Division leaves tiny
// remainders, hence the comparison to six decimals.
it.each<[Typed, Partial<SaleLine>, Partial<SaleLine>]>([
  [{ quantity: '5' }, {}, { quantity: 5, price: 1000, total: 5000 }],
  [{ price: '2282.6' }, {}, { real_price: 2282.6, price: 2000, price_fragment: 90 }],
  [{ price: '228.26' }, { frag: 1 }, { price: 200, price_fragment: 200, total: 600 }],
  [{ price: '500' }, { apply_iva: 0 }, { real_price: 500, price: 500 }],
  [{ discount: '1.5' }, {}, { discount_percent: 1.5 }],
  [{ discount: '' }, { discount_percent: 5 }, { discount_percent: 0 }],
])('%j on %j gives %j', (typed, line, expected) => {
  const { saved } = edit(typed, line);
  for (const [key, value] of Object.entries(expected))
    expect(saved?.[key as keyof SaleLine], key).toBeCloseTo(Number(value), 6);
});

// Marks are compared as a whole, so a mark on another field fails the test too. A discount of 0 is
// refused, while an empty one is the way to have none.
it.each<[Typed, Record<string, unknown>]>([
  [{ name: ' ' }, { name: true }],
  [{ quantity: '0' }, { quantity: true }],
  [{ quantity: '-5' }, { quantity: true }],
  [{ price: '-5' }, { price: true }],
  [{ price: 'abc' }, { price: true }],
  [{ price: '10.000' }, { price: NO_THOUSANDS }],
  [{ discount: '0' }, { discount: true }],
  [{ discount: '13' }, { discount: '¡Descuento máximo para este producto es 12.50%!' }],
  [{ discount: '-5' }, { discount: '¡Descuento no puede ser negativo!' }],
  [{ discount: 'x' }, { discount: '¡Debes ingresar un valor numérico!' }],
])('refuses %j', (typed, marks) => {
  expect(edit(typed)).toEqual({ saved: undefined, marks });
});

it('keeps the discount of the line while a general one applies, and does not show it', () => {
  expect(new LineEdit({ ...LINE, discount_percent: 5 }, terms(true), () => undefined).form.values.discount).toBe('');
  expect(edit({ quantity: '1' }, { discount_percent: 5 }, { applies: true }).saved?.discount_percent).toBe(5);
});

it('takes a price in the currency of the cart, and leaves an untouched one as exact as it was', () => {
  const line = { real_price: 5099.999999285999, apply_iva: 0 as const };
  expect(new LineEdit({ ...LINE, ...line }, terms(), () => undefined).form.values.price).toBe('5100');
  expect(new LineEdit({ ...LINE, ...line }, terms(false, 0.002), () => undefined).form.values.price).toBe('10.20');
  // The field shows 10.20, which would come back as 5100; as it wasn't touched, the line's own
  // price is kept. A typed 4 becomes 4 / 0.002 = 2000.
  expect(edit({ quantity: '2' }, line, { rate: 0.002 }).saved?.real_price).toBe(5099.999999285999);
  expect(edit({ price: '4' }, line, { rate: 0.002 }).saved).toMatchObject({ real_price: 2000, price: 2000 });
});
