/*
 * Checks the draft that edits one cart line: what it accepts, what it limits and what it writes
 * back. `open` loads a document with the line into a sale, beside a catalogue that supplies the
 * stock, and gives the draft to edit. Most cases set fields, call `save` and compare the line;
 * those on the CABYS code also look at the requests that reached the test back end.
 */
import { describe, expect, it, vi } from 'vitest';
import { idle, lastToast, testBackend } from '../../../backend/testing';
import type { CompanySetting, PriceList, Product, SaleLine } from '../../api/pos';
import type { Origin } from '../../sale/Cart';
import { catalogueLine, fractionLine } from '../../sale/lines';
import { amounts, asSeller, product, resetPerson, saleWith } from '../../sale/testing';
import { Catalogue } from '../Catalogue';
import { EditLine } from './EditLine';

const bench = testBackend();
resetPerson();

const place = { count: 1, currency: '₡' };
const origin: Origin = { sale_from: 4, id: 9 };
/**
 * With a currency of its own, a document keeps its amounts in it; the plain `origin` leaves them
 * in base currency.
 */
const dollars = { ...origin, currency: { id: 1, symbol: '$', exchange_rate: 0.002 } };

interface Scene {
  line?: Partial<SaleLine>;
  /** What the catalogue has shown; nothing for an item that it never did. */
  shown?: Product[];
  setting?: Partial<CompanySetting>;
  origin?: Origin;
  others?: SaleLine[];
}

/**
 * The line under test goes first, because the draft is made from `lines[0]`; `others` follow it
 * and compete for the same stock.
 */
function open({ line = {}, shown = [product()], setting, others = [], ...scene }: Scene = {}) {
  const sale = saleWith(setting);
  const catalogue = new Catalogue(sale);
  catalogue.start([], shown);
  const opened = { ...catalogueLine(product(), place), ...line };
  sale.cart.load([opened, ...others], scene.origin ?? origin, null);
  const closed: string[] = [];
  // Reads the cart at the time of the call, so `again()` after a save starts from the line as it
  // was saved.
  const dialog = () => new EditLine(sale, catalogue, sale.cart.lines[0], () => closed.push('closed'));
  return { sale, catalogue, edit: dialog(), again: dialog, closed };
}

it('writes the line once, and only when it is saved', () => {
  const { sale, edit, closed } = open();
  const changed = vi.fn();
  sale.cart.mirror = { added: vi.fn(), removed: vi.fn(), changed };
  edit.setQuantity('2,5');
  edit.setPrice('226');
  edit.setDiscount('10');
  // The edits are still in the draft alone: quantity, net price, price with tax and net total are
  // those of the loaded line.
  expect(amounts(sale.cart.lines[0])).toEqual([1, 1000, 1130, 1000]);
  // 226 with 13% tax is 200 net; less 10% it is 180, times 2.5 is 450, and with tax 508.5.
  expect(edit.total).toBeCloseTo(508.5, 6);
  edit.save();
  edit.save();
  expect(amounts(sale.cart.lines[0])).toEqual([2.5, 200, 226, 500]);
  expect(sale.cart.lines[0]).toMatchObject({ discount_percent: 10, discount: expect.closeTo(20, 6) });
  expect(sale.totals.total).toBeCloseTo(508.5, 6);
  // The second save must neither tell the mirror of another change nor close the dialog again.
  expect([changed.mock.calls.length, closed.length]).toEqual([1, 1]);
});

describe('the price', () => {
  it('stays exact when something else is edited', () => {
    // Neither 995 / 1.13 nor 0.125 survives rounding to two decimals, so the exact comparison
    // fails if an untouched price or quantity is written back from rounded text.
    const { sale, edit } = open({ line: { price: 995 / 1.13, real_price: 995, quantity: 0.125 } });
    edit.setObservation('Sin bolsa');
    edit.save();
    expect(sale.cart.lines[0]).toMatchObject({ price: 995 / 1.13, quantity: 0.125, observation: 'Sin bolsa' });
  });

  it('is typed in the currency shown, and shown so again', () => {
    const { sale, edit, again } = open();
    sale.money.select(1);
    edit.setPrice('10');
    edit.save();
    // 10 at a rate of 0.002 to the base currency is 10 / 0.002 = 5000, and a new draft turns that
    // back into 10.
    expect(sale.cart.lines[0].real_price).toBe(5000);
    expect(again().price).toBe(10);
  });

  it('may be 0 where add-ons are paid', () => {
    const options = [{ id: 1, name: 'Queso', price: 500, quantity: 1, apply: 1 }];
    // The ticked option of 500 is what makes the zero price acceptable; without such an add-on, 0
    // is refused, as a case further down shows.
    const { sale, edit } = open({ line: { price: 0, modifiers: [{ id: 1, name: 'Extras', color: '', options }] } });
    edit.setObservation('Para llevar');
    edit.save();
    expect(sale.cart.lines[0].observation).toBe('Para llevar');
  });

  it('is never converted on a document with its own currency', () => {
    const { sale, edit } = open({ origin: dollars });
    // Choosing another currency to look at must not matter here: 12 is already in the document's
    // own.
    sale.money.select(1);
    edit.setPrice('12');
    edit.save();
    expect(sale.cart.lines[0].real_price).toBe(12);
  });

  it('cannot be typed where a price list fixes it', () => {
    const { sale, edit } = open({ line: { price_list: [{ id: 4, value: '1000' }] } });
    expect(edit.canChangePrice).toBe(true);
    sale.priceLists = [{ id: 4, name: 'Mayorista', apply_value: 1 } as PriceList];
    // The argument is the position in `priceLists`, not the id. The line has a value for list 4,
    // so its price is locked once that list is selected.
    sale.selectPriceList(0);
    expect(edit.canChangePrice).toBe(false);
  });

  it('of a fraction changes without touching that of its box', () => {
    const item = product({ price_fragment: 113 });
    const { sale, edit } = open({ line: fractionLine(item, place, 2, '') });
    edit.setPrice('226');
    edit.save();
    expect(sale.cart.lines[0]).toMatchObject({ price: expect.closeTo(100, 6), real_price: 226 });
    // 226 less 13% tax is 200, which belongs in `price_fragment`; two fractions then make 400.
    // `price` must stay at 100.
    expect(sale.cart.lines[0].price_fragment).toBeCloseTo(200, 6);
    expect(sale.cart.lines[0].total).toBeCloseTo(400, 6);
  });
});

describe('the quantity', () => {
  // Four boxes of 10 and 3 loose ones are 43 fractions. Two boxes in the cart take 20 and leave 23
  // fractions; 14 fractions in the cart leave 29, which is 2 whole boxes.
  const pills = product({ quantity: 4, fragments_per_unit: 10, current_fragment_quantity: 3, price_fragment: 113 });
  const boxes = { ...catalogueLine(pills, { count: 2, currency: '₡' }), quantity: 2 };
  const fractions = fractionLine(pills, place, 5, '');
  const free = { allow_sale_negative_products: 1, billing_only_products_assigned: 1 };

  it.each<[string, Scene, number | string, boolean]>([
    ['is cut to the stock', {}, 3, true],
    ['of a service has no limit', { line: { is_service: 1 } }, '99', false],
    ['of a quick item has no limit', { line: { id: 0 } }, '99', false],
    ['has no limit where stock may go below zero', { setting: free }, '99', false],
    ['of an item that the catalogue never showed has no limit', { shown: [] }, '99', false],
    [
      'of a consignment may be the stock and what it held',
      { origin: { ...origin, consignment: true }, line: { quantity: 3 } },
      6,
      true,
    ],
    ['of fractions is cut to what the boxes leave', { line: fractions, shown: [pills], others: [boxes] }, 23, true],
    [
      'of boxes is cut to what the fractions leave',
      { line: boxes, shown: [pills], others: [{ ...fractions, quantity: 14, count: 3 }] },
      2,
      true,
    ],
  ])('%s', (_case, scene, quantity, error) => {
    // Each scene asks for 99, far above any stock here, so the result is the limit itself. In the
    // consignment the 3 in stock and the 3 that the line held make 6.
    const { edit } = open(scene);
    edit.setQuantity('99');
    expect([edit.quantity, edit.quantityError]).toEqual([quantity, error]);
  });

  // The limit belongs to setting a quantity. Applying it on save as well would cut these 5 to
  // nothing when just the observation was changed.
  it('stays while anything else is edited, though the stock has run out', () => {
    const { edit, sale } = open({ line: { quantity: 5 }, shown: [product({ quantity: 0 })] });
    edit.setObservation('Bien cocido');
    edit.save();
    expect(sale.cart.lines[0]).toMatchObject({ quantity: 5, observation: 'Bien cocido' });
  });

  it.each([
    ['the stock', [product()], 3],
    ['what the line held, while the stock is not known', [], 2],
  ])('of a seller never goes above %s', (_case, shown, most) => {
    // The same `free` setting lifts the limit in the table above; for a seller it does not.
    asSeller();
    const { edit } = open({ line: { quantity: 2 }, setting: free, shown });
    edit.setQuantity('99');
    expect(edit.quantity).toBe(most);
  });
});

// The last row leaves out both the name and the code and expects the message about the code, so
// that check has to come before the one on the name.
it.each<[string, (edit: EditLine) => void, string, Partial<SaleLine>?]>([
  ['no name', (edit) => edit.setName('  '), '¡Debe de escribir un nombre!'],
  ['no quantity', (edit) => edit.setQuantity(''), '¡Debe de escribir una cantidad!'],
  ['a negative quantity', (edit) => edit.setQuantity('-2'), '¡Debe de escribir una cantidad!'],
  ['a price of 0', (edit) => edit.setPrice('0'), '¡Debe de escribir un precio!'],
  ['a negative price', (edit) => edit.setPrice('-5'), '¡Debe de escribir un precio!'],
  ['no code', (edit) => edit.setName(''), '¡Debe de seleccionar un código cabys!', { cabys_code: ' ' }],
])('refuses %s and can be saved afterwards', (_case, spoil, told, line) => {
  const { sale, edit } = open({ line });
  // A copy, since comparing the line with itself would pass even if the refused save had changed
  // it.
  const before = { ...sale.cart.lines[0] };
  spoil(edit);
  edit.save();
  expect(lastToast()).toBe(`¡Advertencia! / ${told}`);
  expect(sale.cart.lines[0]).toEqual(before);
  // The same draft is put right and saved, which proves that a refusal does not use up its single
  // save. 1130 with tax is 1000 net, and two make 2000.
  edit.setName('Arroz');
  edit.setQuantity(2);
  edit.setPrice('1130');
  edit.setCabys({ code: '0222', name: '', tax: 13 });
  edit.save();
  expect(amounts(sale.cart.lines[0])).toEqual([2, 1000, 1130, 2000]);
});

describe('the CABYS code', () => {
  // Keeps just the requests that carry the new code, so that signing in and other traffic do not
  // count.
  const sent = () =>
    bench.requests.map(({ body }) => body as { cabys_code?: string }).filter(({ cabys_code }) => cabys_code === '0333');

  it('goes to the product too when it was changed', async () => {
    await bench.signIn();
    const { sale, catalogue, edit } = open();
    edit.setCabys({ code: '0333', name: 'Frijoles', tax: 13 });
    edit.save();
    // The save does not wait for the product's request, so the test has to.
    await vi.waitFor(() => expect(sent()).toEqual([{ product_id: 7, cabys_code: '0333' }]));
    expect([sale.cart.lines[0].cabys_code, catalogue.items.rows?.[0].cabys?.code]).toEqual(['0333', '0333']);
  });

  it.each([
    ['the same code', '0333', ['0333', '0333']],
    ['the one before', '0111', ['0333', '0111']],
  ])('goes out again after a lost answer: %s', async (_case, code, stored) => {
    await bench.signIn();
    const { edit, again } = open();
    // The request is recorded although its answer is lost, so the product may or may not have the
    // new code by then.
    bench.trouble.push({ path: 'cabys/addCabysCode', answer: 'lost', times: 1 });
    edit.setCabys({ code: '0333', name: 'Frijoles', tax: 13 });
    edit.save();
    await vi.waitFor(() => expect(lastToast()).toContain('conexión'));
    // Two more saves, but one more request: the first settles the doubt, and the second finds
    // nothing left to send. Going back to 0111 must be sent too, as 0333 may have been stored.
    for (let saves = 0; saves < 2; saves += 1) {
      const next = again();
      next.setCabys({ code, name: '', tax: 13 });
      next.save();
      await idle();
    }
    const codes = bench.requests.filter(({ path }) => path === 'cabys/addCabysCode').map(({ body }) => body);
    expect(codes).toEqual(stored.map((cabys_code) => ({ product_id: 7, cabys_code })));
  });

  // In all three the dialog still closes, once, but no product is sent the new code. The line with
  // id 0 stands for no catalogue item that could take it.
  it.each<[string, (edit: EditLine) => void, Partial<SaleLine>, Partial<CompanySetting>?]>([
    ['nothing was chosen', (edit) => edit.setCabys(null), {}],
    ['the line has none and needs none', () => undefined, { cabys_code: '' }, { is_electronic_billing_enabled: 0 }],
    ['the item is not in the catalogue', (edit) => edit.setCabys({ code: '0333', name: '', tax: 13 }), { id: 0 }],
  ])('stays with the line when %s', async (_case, change, line, setting) => {
    const { edit, closed } = open({ line, setting });
    change(edit);
    edit.save();
    await idle();
    expect([closed.length, sent()]).toEqual([1, []]);
  });
});

it('keeps the line discount while a general one applies', () => {
  const { sale, edit } = open({ line: { discount_percent: '5.00', max_discount: 10 } });
  expect(edit.canDiscount).toBe(true);
  sale.discount.percent = 3;
  expect(edit.canDiscount).toBe(false);
  // The general 3% only locks the field: the save must write back the line's own 5, as a number,
  // and neither 3 nor nothing.
  edit.save();
  expect(sale.cart.lines[0].discount_percent).toBe(5);
});

it('leaves the add-ons of the line as they were until it is saved', () => {
  const option = { id: 1, name: 'Queso', price: 500, quantity: 1, apply: 0 };
  const { sale, edit } = open({
    line: { modifiers: [{ id: 3, color: '#F44336', name: 'Extras', options: [option] }] },
  });
  edit.addOns.toggle(3, 1);
  edit.addOns.step(3, 1, 1);
  // Compared with the original option, so changing it in place fails here. After the save, the
  // ticked option at quantity 2 charges 2 × 500 = 1000.
  expect([sale.cart.lines[0].modifiers_price, sale.cart.lines[0].modifiers[0].options[0]]).toEqual([0, option]);
  edit.save();
  expect(sale.cart.lines[0].modifiers_price).toBe(1000);
});
