/*
 * Checks how sale lines are built and what they cost: lines made from a catalogue item, typed
 * values or a stored document, and the add-ons that hang on them. The fixtures below are shared by
 * the cases, which can rely on them because the builders return new objects instead of changing
 * what they get. Prices are chosen so that the amounts without taxes come out round.
 */
import { expect, it } from 'vitest';
import type { Modifier, SaleLine, Value } from '../api/pos';
import type { DocumentLine } from '../api/table';
import { lineOfDocument } from './documentLines';
import { addOnLine, catalogueLine, fractionLine, nextCount, quickLine } from './lines';
import { modifiersPrice, updateModifiers } from './modifiers';
import { product, taxes } from './testing';

const place = { count: 4, currency: '₡' };
/**
 * Both taxes come off one after the other: 114.13 / (1.13 × 1.01) = 100, and a fraction gives
 * 11.413 / 1.1413 = 10.
 */
const boxed = product({ price: 114.13, selected_taxes: taxes(13, 1), price_fragment: 11.413 });
const extras: Modifier = { id: 3, color: '#F44336', name: 'Extras', options: [{ id: 1, name: 'Queso', price: 500 }] };
/**
 * Two portions at 500 make the 1000 expected as `modifiers_price`; the line's `total` leaves them
 * out and stays 3 × 100.
 */
const cheese = updateModifiers([extras], [{ modifier_option_id: 1, quantity: 2, price: 500 }]);
const quick = {
  name: 'Envío',
  quantity: 2,
  price: 1000,
  real_price: 1130,
  apply_iva: 1 as const,
  selected_taxes: taxes(13),
  observation: '',
  cabys_code: '0111',
};

it.each<[string, SaleLine, (keyof SaleLine)[], Value[]]>([
  // 114.13 without 1 % and 13 % is 100.
  [
    'a catalogue item',
    catalogueLine(boxed, place),
    ['quantity', 'price', 'real_price', 'total', 'count'],
    [1, 100, 114.13, 100, 4],
  ],
  [
    'one whose price has no taxes in it',
    catalogueLine({ ...boxed, apply_iva: 0 }, place),
    ['price', 'total'],
    [114.13, 114.13],
  ],
  [
    'fractions',
    fractionLine(boxed, place, '5', 'Sueltas'),
    ['name', 'quantity', 'price', 'price_fragment', 'real_price', 'total', 'frag'],
    ['Frac. Arroz', '5', 10, 10, 11.413, 50, 1],
  ],
  [
    'a dish with add-ons',
    addOnLine(boxed, place, '3', cheese, 'Sin sal'),
    ['quantity', 'total', 'modifiers_price', 'observation'],
    ['3', 300, 1000, 'Sin sal'],
  ],
  [
    'a quick item',
    quickLine(quick, 1, place),
    ['id', 'category', 'total', 'count', 'cabys_code'],
    [0, 'Ninguna', 2000, 4, '0111'],
  ],
])('makes the line of %s', (_case, line, keys, expected) => {
  const values = keys.map((key) => line[key] as Value);
  // Taking taxes off leaves floating-point noise, so numbers are compared to six decimals. Strings
  // pass unchanged, which also proves that a typed quantity such as '5' stays text on the line.
  expect(values.map((value) => (typeof value === 'number' ? Number(value.toFixed(6)) : value))).toEqual(expected);
});

it('gives every line the same keys in the same order, wherever it comes from', () => {
  const document = { ...catalogueLine(boxed, place), is_fragment: 0, selected_modifiers: [], quick_product_id: 1 };
  const keys = Object.keys(catalogueLine(boxed, place));
  // The 27 keys of `itemKeys` and the 13 that `catalogueLine` adds. Comparing key arrays checks
  // order too, so a key added to one builder must go in the same place in the others.
  expect(keys).toHaveLength(40);
  expect(Object.keys(quickLine(quick, 1, place))).toEqual(keys);
  expect(Object.keys(lineOfDocument(document as unknown as DocumentLine, 1, '₡'))).toEqual(keys);
});

it('never repeats the number of a line, whatever was removed', () => {
  expect(nextCount([])).toBe(1);
  // The text '7' counts as a number, and the gaps between 3 and 7 are not filled.
  expect(nextCount([{ count: 2 }, { count: '7' }, { count: 3 }] as unknown as SaleLine[])).toBe(8);
});

it('marks the add-ons that a document had chosen', () => {
  const groups = [
    {
      ...extras,
      options: [
        { id: 1, name: 'Queso', price: 500 },
        { id: 2, name: 'Hielo', price: '0' },
      ],
    },
  ];
  // The document's price of 1000 wins over the 500 that the item asks now. Hielo was not chosen,
  // so it keeps its own price and a quantity of 1.
  const [{ options }] = updateModifiers(groups, [{ modifier_option_id: 1, quantity: 2.5, price: '1000' }]);
  expect(options).toEqual([
    { id: 1, name: 'Queso', quantity: '2.50', price: 1000, apply: 1 },
    { id: 2, name: 'Hielo', quantity: 1, price: '0.00', apply: 0 },
  ]);
  // ₡350 in dollars: a rounded price would make another one of it when the document is saved again.
  const [inDollars] = updateModifiers(groups, [{ modifier_option_id: 1, quantity: 1, price: 0.68627 }]);
  expect(inDollars.options[0].price).toBe(0.68627);
});

it.each([
  ['an add-on', [{ ...extras, options: [] }]],
  ['all of them', []],
])('leaves on the line what was ordered before the office took %s off the dish', (_what, groups) => {
  // The id is text here and a number in the groups. With no option left to match, a substitute
  // priced 0 is added, then takes the document's values: 2 × 500 = 1000.
  const ordered = [{ modifier_option_id: '1', quantity: '2.00', price: '500.00' }];
  expect(modifiersPrice(updateModifiers(groups, ordered as unknown as DocumentLine['selected_modifiers']))).toBe(1000);
});
