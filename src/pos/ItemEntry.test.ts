/*
 * Checks how items reach the cart through ItemEntry, by a tap or by a scanned code, and what the
 * cashier is told when one does not. Each test builds a new sale with its own entry, acts on them,
 * and compares the cart's lines, the open dialog and the last toast. Many leave a pick or a scan
 * unawaited on purpose, so that something else can happen while it is pending. The scans go to a
 * simulated backend that can be made slow or failing.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { idle, lastToast, testBackend } from '../../backend/testing';
import type { CompanySetting, Product, SaleLine } from '../api/pos';
import type { Cart, Origin } from '../sale/Cart';
import { completed } from '../sale/item';
import { catalogueLine } from '../sale/lines';
import { asSeller, product, resetPerson, saleWith, taxes } from '../sale/testing';
import { Catalogue } from './Catalogue';
import { ItemEntry } from './ItemEntry';
import type { EditLine } from './items/EditLine';

/**
 * One backend serves all the tests: shop holds its products, requests what it was asked, and an
 * entry pushed to trouble makes a path fail or answer late.
 */
const bench = testBackend();
resetPerson();

/**
 * The last argument lets any line grow, so whether a unit joins a line or starts another is
 * settled by the sale and the cart alone.
 */
const entryWith = (setting?: Partial<CompanySetting>) => {
  const sale = saleWith(setting);
  return { sale, entry: new ItemEntry(sale, new Catalogue(sale), () => true) };
};

/**
 * lastToast joins title and text with a slash and is empty when nothing was said; the text is
 * compared whole, letter by letter.
 */
const WARNING = '¡Advertencia! / ¡No puede agregrar más de este producto!';

describe('tapping an item sells', () => {
  // Fewer units than taps means that the last tap was refused, which must leave the warning. With
  // a stock of 3, the fourth tap finds 3 units taken and adds none.
  it.each<[string, Partial<Product>, Partial<CompanySetting>, taps: number, units: number]>([
    ['a product up to its stock', { quantity: '3' }, {}, 4, 3],
    ['not even one of a product that ran out', { quantity: 0 }, {}, 1, 0],
    ['more than there is, where that is allowed', { quantity: 0 }, { allow_sale_negative_products: 1 }, 2, 2],
    ['any number of a service', { is_service: 1, quantity: 0 }, {}, 2, 2],
    ['any number of a combo', { item_type: 3, quantity: 0 }, {}, 2, 2],
  ])('%s', async (_case, values, setting, taps, units) => {
    const { sale, entry } = entryWith(setting);
    // One tap after the other, since each is judged by the units that the earlier ones left in the
    // cart.
    for (let tap = 0; tap < taps; tap += 1) await entry.pick(product(values));
    expect([sale.cart.count, lastToast()]).toEqual([units, units < taps ? WARNING : '']);
  });

  // Selling below zero is allowed in the setting here, yet a seller who bills only assigned
  // products still stops at his quantity: of two taps on 1 assigned unit, the second is refused.
  it.each<[string, Partial<Product>, units: number]>([
    ['what was assigned to him', { quantity: 1 }, 1],
    ['nothing that he was not assigned', { quantity: 0 }, 0],
    ['services like everybody', { is_service: 1, quantity: 0 }, 2],
  ])('to a seller %s', async (_case, values, units) => {
    asSeller();
    const { sale, entry } = entryWith({ allow_sale_negative_products: 1, billing_only_products_assigned: 1 });
    await entry.pick(product(values));
    await entry.pick(product(values));
    expect([sale.cart.count, lastToast()]).toEqual([units, units < 2 ? WARNING : '']);
  });
});

it('grows one line by one unit, that with the name and the price of the tile, and never one of fractions', async () => {
  // The first three lines differ from the tile in one respect each: a fraction, another price,
  // another name. The fourth has its numbers as strings and must still count as the same, so 2
  // becomes 3 and the total is 3 × 1000.
  const { sale, entry } = entryWith({ allow_sale_negative_products: 1 });
  const line = (values: Partial<SaleLine>) => ({ ...catalogueLine(product(), sale.cart.place('₡')), ...values });
  sale.cart.add(line({ frag: 1 }));
  sale.cart.add(line({ real_price: 904, price: 800 }));
  sale.cart.add(line({ name: 'Arroz de Ana' }));
  sale.cart.add(line({ quantity: '2', price: '1000.00' }));
  await entry.pick(product());
  expect(sale.cart.lines.map(({ quantity }) => quantity)).toEqual([1, 1, 1, 3]);
  expect(sale.cart.lines[3].total).toBe(3000);
});

/**
 * The id is that of the price list that the test below selects; without the match the value would
 * not apply.
 */
const fixed = (value: number) => ({ price_list: [{ id: 5, value }] });

it.each<[string, before: Partial<Product>, now: Partial<Product>, total: number, origin?: Origin]>([
  ['the price was raised', { price: 1150 }, { price: 1500 }, 1500],
  ['the price list was changed', fixed(900), fixed(990), 990],
  ['only its tax is another', {}, { selected_taxes: taxes(1) }, 1130],
  ['a proforma had agreed on less', { price: 1000 }, { price: 1500 }, 1500, { sale_from: 4, id: 9 }],
])('sells one more unit for what the tile says when %s, and leaves the others as they were', async (...given) => {
  const [, before, now, total, origin = null] = given;
  const { sale, entry } = entryWith();
  sale.priceLists = [{ id: 5, name: 'Mayorista', apply_value: 1, remove_percent: 0, percent: 0 }];
  sale.selectPriceList(0);
  sale.cart.load([catalogueLine(product(before), sale.cart.place('₡'))], origin, null);
  // What the loaded line costs is taken off below, so the difference is the price of the new units
  // alone.
  const held = sale.charged.total;
  // The first tap opens a second line and the next one grows it: for a price raised to 1500 the
  // difference is 1500, then 3000, with two lines both times.
  for (const units of [1, 2]) {
    await entry.pick(product(now));
    expect([sale.cart.lines.length, sale.charged.total - held]).toEqual([2, units * total]);
  }
  // Stock is counted over the lines together: one unit held and two new ones make 3, so this tap
  // is refused although neither line has 3 by itself.
  await entry.pick(product(now));
  expect([sale.cart.count, lastToast()]).toEqual([3, WARNING]);
});

it('sells a combo as itself, though a product in the cart has its number', async () => {
  const { sale, entry } = entryWith({ allow_sale_negative_products: 1 });
  await entry.pick(product());
  await entry.pick(product({ item_type: 3, name: 'Combo familiar', price: 5650 }));
  expect(sale.cart.lines.map(({ name, quantity }) => [name, quantity])).toEqual([
    ['Arroz', 1],
    ['Combo familiar', 1],
  ]);
});

// The currency comes with the origin of the loaded order. At a rate of 0.002 a unit of 1130 is
// 2.26, and two make 4.52.
it('adds to an order in dollars what the item costs in dollars', async () => {
  const { sale, entry } = entryWith();
  const currency = { id: 1, symbol: '$', exchange_rate: 0.002 };
  sale.cart.load([], { sale_from: 2, id: 9, currency }, null);
  await entry.pick(product());
  await entry.pick(product());
  expect([sale.cart.count, sale.toPay]).toEqual([2, '$ 4.52']);
});

it.each([
  ['come', 3],
  ['never come', 0],
])('what is tapped while the lines of an order are on their way follows them when they %s', async (_case, units) => {
  const { sale, entry } = entryWith();
  sale.cart.wait();
  // Awaiting these here would never end, as they wait for the load or the clear below. Each has
  // already shown its note when pick returns its promise, so the checks can follow at once.
  const taps = [entry.pick(product()), entry.pick(product())];
  entry.showQuickItem();
  expect([sale.cart.lines.length, entry.dialog]).toEqual([0, null]);
  expect(lastToast()).toContain('Se agrega en cuanto');
  if (units) sale.cart.load([catalogueLine(product({ id: 8 }), sale.cart.place('₡'))], { sale_from: 3, id: 9 }, null);
  else sale.clear();
  // After a clear, the first tap to wake names both items in one toast and empties the waiting
  // list; the second no longer finds itself there and stays silent. That is why the name appears
  // twice in one message.
  await Promise.all(taps);
  expect([sale.cart.count, sale.cart.lines[0]?.id]).toEqual([units, units ? 8 : undefined]);
  if (!units) expect(lastToast()).toContain('¡No se agregó Arroz, Arroz!');
});

it('opens one window after the other for items that were tapped while other lines were on their way', async () => {
  const { sale, entry } = entryWith();
  sale.cart.wait();
  // The position in the array serves as the id, which makes them two different items. Being
  // fragmented, each opens a dialog instead of going straight to the cart.
  const boxes = ['Arroz', 'Azúcar'].map((name, id) => product({ id, name, is_fragmented: 1, price_fragment: 100 }));
  for (const item of boxes) void entry.pick(item);
  sale.cart.load([], null, null);
  for (const { name } of boxes) {
    // The dialog opens some steps after the load, so it is polled for. The second item waits until
    // nothing is open: without the close below it would never get its turn.
    await vi.waitFor(() => expect(entry.dialog).toMatchObject({ item: { name } }));
    entry.close();
  }
});

it.each<[string, object, sold: boolean]>([
  ['a name', { name: null }, true],
  ['a code in its CABYS record', { cabys: { name: 'Arroz' } }, true],
  ['a list of taxes', { selected_taxes: undefined }, true],
  ['add-ons in a group', { modifiers: [{ id: 1, name: 'Salsas' }] }, true],
  ['a price', { price: null }, false],
  ['a percent in its tax', { selected_taxes: [{ tax: { id: 1 } }] }, false],
  ['a price for its fractions', { is_fragmented: 1, price_fragment: '' }, false],
])('sells an item without %s, or says that it has no price', async (_case, values, sold) => {
  const { sale, entry } = entryWith({ is_electronic_billing_enabled: 0 });
  const item = completed(product(values));
  await entry.pick(item);
  // The detail is tried just for items without a usable price, where it must stay shut as well.
  // For the others it would open, and the expected null would fail.
  if (!sold) entry.showDetail(item);
  expect([sale.cart.count, sale.totals.total > 0, entry.dialog]).toEqual([sold ? 1 : 0, sold, null]);
  expect(lastToast()).toBe(sold ? '' : '¡No se puede vender! / Revise el precio y los impuestos de Arroz');
});

describe('a scanned code', () => {
  beforeEach(() => bench.signIn());

  it('sells its item, and tells when there is none or the answer is no item', async () => {
    const { sale, entry } = entryWith({ is_electronic_billing_enabled: 0 });
    // With more than one in stock, a count that stays at 1 after the failed request below is due
    // to the failure and not to the stock.
    const item = bench.shop.products.find(({ bar_code, quantity }) => bar_code && Number(quantity) > 1);
    await entry.scan(String(item?.bar_code));
    expect(sale.cart.lines.map(({ id }) => id)).toEqual([item?.id]);
    await entry.scan('0000');
    expect(lastToast()).toBe('¡Advertencia! / No se han econtrado productos con ese código');
    bench.trouble.push({ path: 'product/getProductByBarcodePos', answer: 'error' });
    await entry.scan(String(item?.bar_code));
    expect([lastToast(), sale.cart.count]).toEqual([
      '¡Ha sucedido un error inesperado! / El producto no se agregó. Escanéelo de nuevo',
      1,
    ]);
  });

  // The scanner reads the same 12 digits each time, while the shop has the code as it is, with a
  // zero more or with one less. The last two are found when the exact code brings nothing and its
  // other forms are asked for.
  it.each(['012345678905', '0012345678905', '12345678905'])('finds %s also as a list has it', async (bar_code) => {
    const { sale, entry } = entryWith({ is_electronic_billing_enabled: 0 });
    const item = bench.shop.products.find(({ quantity }) => Number(quantity) > 1);
    Object.assign(item ?? {}, { bar_code });
    await entry.scan('012345678905');
    expect(sale.cart.lines.map(({ id }) => id)).toEqual([item?.id]);
  });

  it('comes after the lines of an order that were on their way', async () => {
    const { sale, entry } = entryWith({ is_electronic_billing_enabled: 0 });
    const item = bench.shop.products.find(({ bar_code, quantity }) => bar_code && Number(quantity) > 1);
    sale.cart.wait();
    const scanned = entry.scan(String(item?.bar_code));
    // Gives the backend time to answer, so the item is held back by the loading cart and not by a
    // slow request.
    await idle();
    expect(sale.cart.lines).toHaveLength(0);
    sale.cart.load([], null, null);
    await scanned;
    expect(sale.cart.lines).toHaveLength(1);
  });

  const edit = (entry: ItemEntry, line: SaleLine, change: (dialog: EditLine) => void) => {
    entry.showLine(line);
    const dialog = entry.dialog as EditLine;
    change(dialog);
    dialog.save();
  };

  // Each case acts while the second scan of an item is still on its way. Removing its line or
  // setting its quantity settles the number, so the late answer adds nothing: 0 and 3, not 1 and
  // 4. Whatever leaves the number alone lets it add its unit, which gives 2.
  it.each<[string, (entry: ItemEntry, line: SaleLine, cart: Cart) => unknown, units: number]>([
    ['is one more', () => undefined, 2],
    ['is gone with its line', (entry, line) => entry.remove(line), 0],
    ['counts in the quantity that its line is given', (entry, line) => edit(entry, line, (it) => it.setQuantity(3)), 3],
    [
      'is one more where only a note is written',
      (entry, line) => edit(entry, line, (it) => it.setObservation('Frío')),
      2,
    ],
    [
      'is one more when it comes while its line is open',
      async (entry, line) => {
        entry.showLine(line);
        // Leaves time for the answer to come while the dialog is open; the scan then holds the
        // item until that closes.
        await idle();
        (entry.dialog as EditLine).save();
      },
      2,
    ],
    [
      'is one more when another line of it goes, which has its own price',
      (entry, line, cart) => {
        // This line sells the same item at a price of 1, which is not the listed one. Removing it
        // is noted too, but does not match what the scan found, so that unit still goes onto the
        // first line.
        cart.add({ ...line, price: 1, real_price: 1 });
        entry.remove(cart.lines[1]);
      },
      2,
    ],
  ])('of an item that is scanned again %s', async (_case, act, units) => {
    // More than 3 in stock leaves room for a fourth unit, so one added by mistake after the
    // quantity was set to 3 would show in the count.
    const { sale, entry } = entryWith({ is_electronic_billing_enabled: 0 });
    const code = String(
      bench.shop.products.find(({ bar_code, quantity }) => bar_code && Number(quantity) > 3)?.bar_code,
    );
    await entry.scan(code);
    // Pushed after the first scan and for one request, so the second scan alone is slow. It is on
    // record as soon as scan is called, before act runs.
    bench.trouble.push({ path: 'product/getProductByBarcodePos', delay: 60, times: 1 });
    const scanned = entry.scan(code);
    await act(entry, sale.cart.lines[0], sale.cart);
    await scanned;
    expect(sale.cart.count).toBe(units);
  });

  // A scan by camera is dropped while a dialog is open, without even a request. One by hand waits
  // instead, and asks the backend once the dialog is closed.
  it('waits until the dialog of the last one is closed, and is forgotten when the camera read it', async () => {
    const { entry } = entryWith();
    await entry.pick(product({ is_fragmented: 1, price_fragment: 100 }));
    const { dialog } = entry;
    await entry.scan('7441001600012');
    expect(entry.dialog).toBe(dialog);
    expect(bench.requests.map(({ path }) => path)).not.toContain('product/getProductByBarcodePos');
    const scanned = entry.scanByHand('7441001600012');
    entry.close();
    await scanned;
    expect(bench.requests.map(({ path }) => path)).toContain('product/getProductByBarcodePos');
  });
});
