/*
 * Checks that selling an item in boxes and fractions keeps within the stock, and that the total
 * told in the dialog is what the cart then charges. The item is four boxes of ten and three loose
 * ones, 43 fractions in all, unless a case changes it. Cases open dialogs on a real sale, type
 * into them and add, then compare the cart's lines, the totals and the last toast. Several open a
 * second dialog on the same sale, since a new count has to replace the old line and not join it.
 */
import { describe, expect, it } from 'vitest';
import { lastToast } from '../../../backend/testing';
import type { CompanySetting, PriceList, Product, SaleLine } from '../../api/pos';
import type { Sale } from '../../sale/Sale';
import { amounts, asSeller, product, resetPerson, saleWith, taxes } from '../../sale/testing';
import { type BillPart, SplitBill } from '../documents/SplitBill';
import { Fragments } from './Fragments';
import { ProductDetail } from './ProductDetail';

resetPerson();

/** 4 boxes of 10, and 3 loose ones. */
const pills = (values: Partial<Product> = {}) =>
  product({
    name: 'Pastillas',
    is_fragmented: 1,
    quantity: '4',
    fragments_per_unit: '10',
    current_fragment_quantity: 3,
    price: 5650,
    price_fragment: 565,
    ...values,
  });

type Step = ['boxes' | 'fractions', string];

/**
 * Each `sell` opens a new dialog on the same sale: the cart's lines carry over from one call to
 * the next, the typed counts don't. Steps run in the order given, which matters because every
 * setter fits both counts again.
 */
function dialog(setting: Partial<CompanySetting> = {}, item = pills()) {
  const sale = saleWith(setting);
  const closed: string[] = [];
  const open = () => new Fragments(sale, item, () => closed.push('closed'));
  const sell = (...steps: Step[]) => {
    const fragments = open();
    for (const [field, text] of steps) fragments[field === 'boxes' ? 'setBoxes' : 'setFractions'](text);
    return fragments;
  };
  return { sale, sell, closed };
}

// Boxes go first when both can't fit. Two boxes leave 43 - 20 = 23 fractions; with 40 fractions
// typed, 3 boxes still stand and the fractions drop to 43 - 30 = 13.
describe('what may be typed', () => {
  it.each<[string, Step[], string[], string]>([
    [
      'as many fractions as two boxes leave',
      [
        ['boxes', '2'],
        ['fractions', '23'],
      ],
      ['2', '23'],
      '',
    ],
    [
      'more than that',
      [
        ['boxes', '2'],
        ['fractions', '30'],
      ],
      ['2', '23'],
      '23',
    ],
    ['more boxes than there are', [['boxes', '5']], ['4', ''], '4'],
    [
      'boxes after the fractions that need them',
      [
        ['fractions', '40'],
        ['boxes', '3'],
      ],
      ['3', '13'],
      '13',
    ],
    ['a decimal comma', [['boxes', '1,5']], ['1,5', ''], ''],
  ])('%s', (_case, steps, counts, told) => {
    const { boxes, fractions } = dialog().sell(...steps);
    expect([boxes, fractions]).toEqual(counts);
    // An empty `told` stays an empty string here, so those cases expect that no toast was shown.
    expect(lastToast()).toBe(told && `¡Advertencia! / ¡No puede agregrar más ${told} de este producto!`);
  });

  // Both dialogs have the same settings; `asSeller` alone brings the limit of 4 back.
  it('more than the stock where the company allows it, but never for a seller', () => {
    const free = { allow_sale_negative_products: 1, billing_only_products_assigned: 1 };
    expect(dialog(free).sell(['boxes', '5']).boxes).toBe('5');
    asSeller();
    expect(dialog(free).sell(['boxes', '5']).boxes).toBe('4');
  });

  // The count that isn't typed comes from the cart. Three boxes there leave 13 fractions; 14
  // fractions there leave 29, which is just two whole boxes.
  it('counts what the cart sells already', () => {
    const boxesFirst = dialog();
    boxesFirst.sell(['boxes', '3']).add();
    expect(boxesFirst.sell(['fractions', '40']).fractions).toBe('13');
    const fractionsFirst = dialog();
    fractionsFirst.sell(['fractions', '14']).add();
    expect(fractionsFirst.sell(['boxes', '4']).boxes).toBe('2');
  });
});

// The prices hold 13% of tax: 5650 is 5000 and 565 is 500 before it. The second `add` returns at
// once, hence a single closing.
it('makes a line of boxes and one of fractions, once for a double tap', () => {
  const { sale, sell, closed } = dialog();
  const fragments = sell(['boxes', '1'], ['fractions', '4']);
  fragments.setObservation('Con receta');
  expect([fragments.boxTotal, fragments.fractionTotal, fragments.total]).toEqual([5650, 2260, 7910]);
  fragments.add();
  fragments.add();
  expect(sale.cart.lines.map(({ name, frag, observation }) => [name, frag, observation])).toEqual([
    ['Pastillas', 0, 'Con receta'],
    ['Frac. Pastillas', 1, 'Con receta'],
  ]);
  expect(sale.cart.lines.map(amounts)).toEqual([
    [1, 5000, 5650, 5000],
    [4, 500, 565, 2000],
  ]);
  expect(sale.totals.total).toBeCloseTo(7910, 6);
  expect(closed).toHaveLength(1);
});

// The second dialog has no fractions typed, so `add` doesn't touch their line and its 5 remain.
it('replaces the old counts, and leaves alone what is not typed', () => {
  const { sale, sell } = dialog();
  sell(['boxes', '3'], ['fractions', '5']).add();
  sell(['boxes', '2']).add();
  expect(sale.cart.lines.map(amounts)).toEqual([
    [2, 5000, 5650, 10000],
    [5, 500, 565, 2500],
  ]);
});

// Six at the edited 400 make 2400; at the item's own 500 they would make 3000.
it('keeps an edited fraction price when the fractions change', () => {
  const { sale, sell } = dialog();
  sell(['fractions', '5']).add();
  sale.cart.change(sale.cart.lines[0] as SaleLine, { price_fragment: 400 });
  sell(['fractions', '6']).add();
  expect(sale.cart.lines[0]).toMatchObject({ quantity: 6, total: 2400 });
});

// The second dialog gets an item whose prices have gone up. Without an origin the new ones count,
// 4200 + 13000 = 17200; with one the old ones stay, 3390 + 11300 = 14690. Two lines at the end
// show that the counts were replaced.
it.each([
  ['at the price and the taxes of now', null, 6 * 700 + 2 * 6500],
  ['at what a document has agreed', { sale_from: 4, id: 9 }, 6 * 565 + 2 * 5650],
])('sells a new count %s, as the dialog says', (_case, origin, total) => {
  const { sale, sell } = dialog({ allow_sale_negative_products: 1 });
  sell(['boxes', '1'], ['fractions', '5']).add();
  sale.cart.load(sale.cart.lines.slice(), origin, null);
  const fragments = new Fragments(
    sale,
    pills({ price: 6500, price_fragment: 700, selected_taxes: taxes(1) }),
    () => undefined,
  );
  fragments.setBoxes('2');
  fragments.setFractions('6');
  const told = fragments.total;
  fragments.add();
  expect([told, sale.charged.total, sale.cart.lines.length]).toEqual([total, total, 2]);
});

/**
 * Takes 10% off a box, 5650 to 5085, and leaves fractions at 565.
 */
const wholesale: PriceList = { id: 5, name: 'Mayorista', apply_value: 0, remove_percent: 1, percent: 10 };

/** Somebody pays one unit of the bill by himself. */
function payOne(sale: Sale): void {
  // `pay` calls `paid` at once, so the charge goes through without any payment screen.
  const around = { pay: ({ paid }: BillPart) => paid(), follow: async () => undefined, settled: () => undefined };
  const bill = new SplitBill(sale, around, () => undefined);
  bill.take(bill.remaining[0].share);
  bill.charge();
}

// The detail dialog sells at 5650, while the later counts see an item at 6500. A chosen or typed
// price outlives that rise; a discount is kept as a percentage and applied to the new price, 6500
// - 650 = 5850.
it.each<[string, (detail: ProductDetail) => void, number]>([
  ['the price of a list that was chosen for them', (detail) => detail.choosePrice(wholesale), 3 * 5085],
  [
    'a price that was typed for them',
    (detail) => {
      detail.choosePrice('other');
      detail.setOtherPrice('5000');
    },
    3 * 5000,
  ],
  ['the price of now where none was chosen', () => undefined, 3 * 6500],
  ['the discount that was given on them', (detail) => detail.setDiscount('10'), 3 * 5850],
])('counts boxes again at %s, also when some of them are paid', (_case, choose, total) => {
  const item = pills({ price_list: [{ id: 5, value: 0 }] });
  const { sale, sell } = dialog({}, { ...item, price: 6500 });
  sale.priceLists = [wholesale];
  const detail = new ProductDetail(
    sale,
    item,
    () => undefined,
    () => undefined,
  );
  choose(detail);
  detail.setQuantity(2);
  detail.add();
  // Both rounds use the same sale. In the second, one unit is paid before 3 boxes are counted
  // again, and the total must not move.
  for (const pay of [() => undefined, payOne]) {
    pay(sale);
    const fragments = sell(['boxes', '3']);
    const told = fragments.total;
    fragments.add();
    expect([told, sale.charged.total]).toEqual([total, total]);
  }
});

// Half a box is cut to 0 before the sum. As plain numbers -2 and 5 would make 3 and pass, so that
// case holds only while a negative text is read as no amount.
it.each<[string, Step[]]>([
  ['nothing', []],
  ['half a box', [['boxes', '0.5']]],
  [
    'a negative count beside a good one',
    [
      ['boxes', '-2'],
      ['fractions', '5'],
    ],
  ],
  ['a text', [['boxes', 'dos']]],
])('refuses %s', (_case, steps) => {
  const { sale, sell, closed } = dialog();
  sell(...steps).add();
  expect(lastToast()).toBe('¡Advertencia! / ¡Debe de agregar al menos un producto!');
  expect([sale.cart.lines.length, closed.length]).toEqual([0, 0]);
});

// The list lowers boxes alone, the general discount both forms. An exempt customer pays no tax; an
// exoneration of 8 leaves 5 of the 13%, so 5000 becomes 5250 and 500 becomes 525.
it.each<[string, (sale: Sale) => void, boxes: number, fractions: number]>([
  ['under a price list', (sale) => sale.selectPriceList(0), 5085, 565],
  ['under a general discount', ({ discount }) => Object.assign(discount, { percent: 10 }), 5085, 508.5],
  ['of an exempt customer', ({ cart }) => cart.selectCustomer({ id: 5, name: 'ONG', is_exempt: 1 }), 5000, 500],
  [
    'under an exoneration',
    ({ exoneration }) => {
      exoneration.toggle();
      exoneration.set({ percent: '8' });
    },
    5250,
    525,
  ],
])('tells what the cart will ask %s', (_case, agree, box, fraction) => {
  const { sale, sell } = dialog({}, pills({ price_list: [{ id: 5, value: 0 }] }));
  sale.priceLists = [wholesale];
  agree(sale);
  const fragments = sell(['boxes', '2'], ['fractions', '3']);
  const { boxTotal, fractionTotal, total } = fragments;
  fragments.add();
  expect([boxTotal, fractionTotal, total]).toEqual([2 * box, 3 * fraction, sale.charged.total]);
});
