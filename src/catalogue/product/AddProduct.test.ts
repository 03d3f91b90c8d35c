/*
 * Tests the product form against a test back end, by filling, saving and leaving the screen model
 * and then looking at the rows of the shop. Much of it is about saves whose outcome is unknown: a
 * retry must correct the product it made, leave alone one that somebody else made, and bring no
 * second copy. Other tests follow stock that changes while the form is open, the change to another
 * company, and drafts that outlive the app. The tests work on one bench, so some of them put back
 * or take out what they changed in the shop.
 */
import { autorun } from 'mobx';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { whole } from '../../api/answers';
import type { ProductForm, ProductRow } from '../../api/product';
import { getProducts } from '../../api/product';
import { keptDrafts } from '../../core/formDrafts';
import { dialogs } from '../../platform/dialogs';
import { AddProduct } from './AddProduct';
import { withPhoto } from './photos';
import { setProductCost, setProductUtility } from './pricing';
import type { ProductValues } from './record';

/** The camera never comes back: the system has ended the app behind it. */
vi.mock('../../platform/photos', () => ({
  // This promise does not settle, so selectPhoto waits for good. The photo taken meanwhile is
  // handed to the next run by pendingPhoto.
  pickPhoto: () => new Promise(() => undefined),
  pendingPhoto: async () => ({ uri: 'file:pendiente', base64: 'iVBORpendiente' }),
}));
const bench = testBackend();
/**
 * The bodies sent to one path, by default those of the product saves.
 */
const sent = (path = 'product/addProduct') =>
  bench.requests.filter((request) => request.path === path).map(({ body }) => body as ProductForm);
const cabys = () => bench.shop.cabys[0];

beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

async function open(product: ProductRow | null = null, service = 0) {
  const screen = new AddProduct({ company_index: 0, product, service });
  await screen.lists.start();
  // Emptied after the screen has loaded, so that the requests counted later are those made by the
  // steps of the test.
  bench.requests.length = 0;
  return screen;
}

/** What nobody can do without. */
function fill(screen: AddProduct): void {
  screen.change({ product_name: ' Café de la casa ', stock_min: '2', product_quantity: '10,5'.replace(',', '.') });
  // A cost of 1000 with a utility of 25 percent gives the sale price of 1250 that later
  // expectations rest on.
  screen.price(setProductCost, '1000');
  screen.price(setProductUtility, '25');
  screen.returned({ cabys: cabys() });
}

/** "Guardar", as far as the answer that tells of it. */
async function save(screen: AddProduct): Promise<void> {
  // Held and not awaited, because addProduct goes on only after its question is answered. Awaiting
  // it here would leave nobody to press the button.
  const saving = screen.addProduct();
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  press('Aceptar');
  await saving;
}

describe('a new product', () => {
  it('is saved once, however often "Guardar" is tapped, and loses nothing when it could not be sent', async () => {
    const screen = await open();
    fill(screen);
    screen.applyIva(true);
    screen.taxes.openTax();
    screen.taxes.selectTax(0);
    screen.taxes.selectTaxRate(0);
    screen.taxes.applySelectedTaxes();
    // With 'lost' the back end stores the product and the answer goes astray. With 'drop' nothing
    // is stored. The screen sees a failed connection in both cases.
    bench.trouble.push({ path: 'product/addProduct', answer: 'lost', times: 1 });
    await screen.addProduct();
    // The price shows that the tax went in: 1250 with 13 percent on top is 1412.50.
    expect([lastToast(), screen.form.values.product_sale_price]).toEqual([
      '¡Error de conexión! / Revisa tu conexión a internet',
      '1412.50',
    ]);

    // What was made without an answer is corrected, however it was called then.
    screen.change({ product_name: 'Café de altura' });
    // Two taps overlap and a third follows after the save. Together with the lost try they must
    // come to one product, and to one step back with one refresh.
    const taps = [save(screen), screen.addProduct()];
    await Promise.all(taps);
    await screen.addProduct();
    const made = bench.shop.products.filter(({ name }) => /^Café de (la casa|altura)$/.test(name));
    expect(made).toMatchObject([
      {
        name: 'Café de altura',
        price: '1412.50',
        quantity: 10.5,
        apply_iva: 1,
        cabys: { code: cabys().code },
        company_id: 1,
      },
    ]);
    expect(bench.moves).toEqual([['back'], ['refresh', { refresh_product: 1 }]]);
  });

  it('leaves alone what somebody else has made meanwhile under the same name and price', async () => {
    // Both forms are open before either is saved, as with two people at work at the same time.
    const [mine, theirs] = [await open(), await open()];
    for (const screen of [mine, theirs]) {
      fill(screen);
      screen.change({ product_name: 'Té de manzanilla' });
    }
    theirs.change({ product_brand: 'Otra' });
    bench.trouble.push({ path: 'product/addProduct', answer: 'drop', times: 1 });
    await mine.addProduct();
    // Theirs is stored first, with the name and price that mine had sent in vain. Mine must then
    // be made as a second product and not overwrite the one it finds.
    for (const screen of [theirs, mine]) await save(screen);
    // New products stand at the front, so mine comes first. Taking both out leaves the shop as the
    // next test expects it.
    const made = bench.shop.products.splice(0, 2);
    expect(made.map(({ name, brand }) => [name, brand])).toEqual([
      ['Té de manzanilla', ''],
      ['Té de manzanilla', 'Otra'],
    ]);
  });

  it.each(['lost', 'drop'] as const)(
    'with a short name takes one look in a large shop, and after a "%s" answer stands there once, beside its twin',
    async (answer) => {
      const write = async () => {
        const screen = await open();
        fill(screen);
        screen.change({ product_name: 'Té' });
        return screen;
      };
      // This first 'Té' is the twin: the same name and price as the one saved below, but not the
      // same product.
      await save(await write());
      const { products } = bench.shop;
      // Sixty products whose names begin with 'Té' crowd the front of the shop, so that a search
      // for so short a name finds far more than the twin.
      products.unshift(
        ...Array.from({ length: 60 }, (_, id) => ({ ...products[0], id: 90_000 + id, name: `Té ${id}` })),
      );
      const screen = await write();
      bench.trouble.push({ path: 'product/addProduct', answer, times: 1 });
      await screen.addProduct();
      // One search and one save, in that order: the look is taken before the first request goes
      // out and is not spread over many pages.
      expect(bench.requests.map(({ path }) => path)).toEqual(['product/getProducts', 'product/addProduct']);
      screen.change({ product_brand: 'Otra' });
      await save(screen);
      // Both cases end alike, with the corrected product and the untouched twin, whether or not
      // the first request was stored.
      expect(products.filter(({ name }) => name === 'Té').map(({ brand }) => brand)).toEqual(['Otra', '']);
      bench.renew();
    },
  );

  it('is told of, and shows in the list below, when it was made without an answer before the company was changed', async () => {
    const screen = await open();
    fill(screen);
    bench.trouble.push({ path: 'product/addProduct', answer: 'lost', times: 1 });
    await screen.addProduct();
    // Not awaited yet, as the change of company asks first and goes on when 'Cambiar' is pressed.
    const changed = screen.onSelectCompany(1);
    press('Cambiar');
    await changed;
    expect(lastToast()).toContain(`¡El producto ya está guardado en ${bench.shop.companies[0].name}!`);
    const left = screen.leave();
    press('Regresar');
    await left;
    // The refresh is what matters here: the product was stored by the lost save, so the list below
    // has to load although this screen ends without a save of its own.
    expect(bench.moves).toEqual([['back'], ['refresh', { refresh_product: 1 }]]);
    // Takes out the product that the lost save had put at the front.
    bench.shop.products.shift();
  });

  it('marks what is missing, in the tab where it is', async () => {
    const screen = await open();
    // '1.500' could be fifteen hundred or one and a half, so it gets a mark that speaks of
    // thousands. 'diez' is no number at all.
    screen.change({ product_sale_price: '1.500', max_discount: 'diez' });
    await screen.addProduct();
    expect(screen.form.marks).toEqual({
      product_name: true,
      stock_min: true,
      product_quantity: true,
      product_cost: true,
      product_sale_price: expect.stringContaining('miles'),
      max_discount: true,
      cabys: expect.any(String),
    });
    // Two points cannot be one decimal number either, and get the same kind of mark.
    screen.change({ product_sale_price: '1.234.50' });
    await screen.addProduct();
    expect(screen.form.marks.product_sale_price).toContain('miles');
    fill(screen);
    screen.change({ max_discount: '10' });
    // Everything else is filled in by now, so the photo alone stops the save: the form moves to
    // tab 1 and sends nothing.
    screen.form.set('photos', [
      { image: { uri: 'a' }, name: '', photo_url: '""', old_photo: '', is_active: 1, new: 1, main: 0 },
    ]);
    await screen.addProduct();
    expect([screen.tab_index, sent().length, lastToast()]).toEqual([
      1,
      0,
      '¡Advertencia! / Debe de llenar los campos requeridos',
    ]);
  });

  it('needs a code only where the company bills electronically in Costa Rica', async () => {
    // The settings object of the shop itself. It is changed below and set back at the end, because
    // other tests use the same company.
    const setting = bench.shop.settings.get(1);
    const screen = await open(null, 1);
    screen.change({ product_name: 'Entrega', product_sale_price: '2000' });
    await screen.addProduct();
    expect([lastToast(), sent().length]).toEqual([
      '¡Advertencia! / Debe de seleccionar el código cabys del producto',
      0,
    ]);
    if (setting) setting.is_electronic_billing_enabled = 0;
    // A second screen, opened after the setting was changed. A service also goes through without
    // stock or cost, and the cost is sent as 0.
    const free = await open(null, 1);
    free.change({ product_name: 'Entrega', product_sale_price: '2000' });
    await save(free);
    expect(sent()).toMatchObject([{ service: 1, cabys_code: '', product_cost: 0, product_sale_price: '2000' }]);
    if (setting) setting.is_electronic_billing_enabled = 1;
  });
});

describe('a product that is there', () => {
  it('is the same after it was saved untouched, to the last decimal', async () => {
    const [stored] = bench.shop.products.filter(({ is_fragmented }) => is_fragmented);
    // Three decimals in the quantity, the utility and the value of the list, so that rounding
    // anywhere on the way would show.
    Object.assign(stored, { quantity: 2.375, price: '113.50', utility: 12.125 });
    stored.price_list = [{ id: bench.shop.price_lists[1].id, value: '85.125' }];
    // The clone cuts the row loose from the objects of the back end. Otherwise a later save could
    // change the earlier copy too, and the comparison would hold by itself.
    const row = async () =>
      structuredClone((await getProducts(stored.name, 1, 0, 0)).find(({ id }) => id === stored.id) as ProductRow);
    const before = await row();
    await save(await open(before));
    expect(await row()).toEqual(before);
    expect(sent()[0]).toMatchObject({ product_quantity: 2.375, product_sale_price: '113.50' });
    // The number of fields is fixed, so that one added to the request or dropped from it does not
    // go unnoticed.
    expect(Object.keys(sent()[0])).toHaveLength(33);
  });

  it('keeps what was sold meanwhile out of stock, unless somebody counted it anew', async () => {
    const row = (await getProducts('', 1, 0, 0)).find(({ is_fragmented }) => is_fragmented) as ProductRow;
    const stored = bench.shop.products.find(({ id }) => id === row.id);
    if (!stored) throw new Error('no product in fractions');
    Object.assign(stored, { quantity: 30, current_fragment_quantity: 4 });
    const screen = await open(row);
    expect(screen.form.values).toMatchObject({ product_quantity: '30', fractions_quantity: '4' });
    // Two units and three loose pieces are sold while the form is open. As the brand is all that
    // was edited, the stock must stay at 28 and 1 and not return to the 30 and 4 first shown.
    Object.assign(stored, { quantity: 28, current_fragment_quantity: 1 });
    screen.change({ product_brand: 'Otra' });
    await save(screen);
    expect(stored).toMatchObject({ quantity: 28, current_fragment_quantity: 1, brand: 'Otra' });

    const count = await open(row);
    // A quantity typed by hand counts as a new count: 25 replaces the 27 in stock. The loose
    // pieces were not touched and stay at the stored 0.
    count.change({ product_quantity: '25' });
    Object.assign(stored, { quantity: 27, current_fragment_quantity: 0 });
    await save(count);
    expect(stored).toMatchObject({ quantity: 25, current_fragment_quantity: 0 });
  });

  it('keeps its loose pieces when their price is changed, for which it is switched off and on', async () => {
    const row = (await getProducts('', 1, 0, 0)).find(({ is_fragmented }) => is_fragmented) as ProductRow;
    const stored = bench.shop.products.find(({ id }) => id === row.id);
    Object.assign(stored ?? {}, { current_fragment_quantity: 4 });
    const screen = await open(row);
    // Switching the fractions off empties the number of pieces in the form, and switching them on
    // again must not turn that into a count. The stored 3 stays, neither the 4 from the start nor
    // nothing.
    screen.applyFragment(false);
    expect(screen.form.values.fractions_quantity).toBe('');
    screen.applyFragment(true);
    screen.change({ fractions_sale_price_per_fraction: '90' });
    Object.assign(stored ?? {}, { current_fragment_quantity: 3 });
    await save(screen);
    expect(stored).toMatchObject({ price_fragment: '90.00', current_fragment_quantity: 3 });
  });

  it('has its stored taxes again when it was left without saving', async () => {
    const [product] = await getProducts('', 1, 0, 0);
    // A clone to compare with, since the row itself would change along if the form worked on its
    // array.
    const taxes = structuredClone(product.selected_taxes);
    const screen = await open(product);
    screen.removeTaxesList(0);
    expect(screen.form.values.selected_taxes).toHaveLength((taxes?.length ?? 0) - 1);
    expect(product.selected_taxes).toEqual(taxes);
  });

  it('shows how long a service lasts, and keeps it', async () => {
    const stored = bench.shop.products.find(({ is_service, cabys }) => is_service && cabys);
    if (!stored) throw new Error('no service with a code');
    // 60 hours and 5 minutes are 2 days, 12 hours and 5 minutes. Position 1 stands for 2 days,
    // because the days begin at 1, while hours and minutes equal their positions.
    stored.duration_time = '60:5';
    const screen = await open((await getProducts(stored.name, 1, 0, 1))[0], 1);
    const { day_index, hour_index, minute_index } = screen.form.values;
    expect([day_index, hour_index, minute_index]).toEqual([1, 12, 5]);
    await save(screen);
    expect(sent()).toMatchObject([{ day: 2, hour: 12, minute: 5 }]);
  });

  it('keeps its company with all its choices when the other one does not answer', async () => {
    const product = (await getProducts('', 1, 0, 0)).find(({ price_list }) => price_list?.length);
    const screen = await open(product);
    const { setting } = screen;
    const before = { ...screen.form.values };
    // Two requests are tried in turn as the one that fails. After each the form must still hold
    // the values and the setting of the first company, with nothing half changed.
    for (const path of ['setting/getSetting', 'product/getProduct']) {
      bench.trouble.push({ path, answer: 'drop', times: 1 });
      await screen.onSelectCompany(1);
      expect([screen.form.values, screen.setting]).toEqual([before, setting]);
    }
    await screen.onSelectCompany(1);
    expect(screen.form.values.company_index).toBe(1);
    expect(screen.lists.value?.price_list[0].company_id).toBe(2);
  });

  it('asks before another company’s record takes the place of what was typed', async () => {
    const screen = await open();
    fill(screen);
    // Cancelling keeps the typed name, its spaces included. Agreeing afterwards brings the empty
    // record of the other company.
    for (const [choice, name] of [
      ['Cancelar', ' Café de la casa '],
      ['Cambiar', ''],
    ]) {
      const chosen = screen.onSelectCompany(1);
      press(choice);
      await chosen;
      expect(screen.form.values.product_name).toBe(name);
    }
  });

  it('is another record for another company, and leaves the first one alone', async () => {
    const [product] = await getProducts('', 1, 0, 0);
    // Sorted, so that it does not matter where in the shop a new product is put.
    const ofCompanies = () =>
      bench.shop.products
        .filter(({ name }) => name === product.name)
        .map(({ company_id, price }) => [company_id, price])
        .sort();
    const screen = await open(product);
    await screen.onSelectCompany(1);
    // The second company gets a row of its own at 77.00, while the price in the first stays as it
    // was.
    screen.change({ product_sale_price: '77', cabys: cabys() });
    await save(screen);
    expect(ofCompanies()).toEqual([
      [1, product.price],
      [2, '77.00'],
    ]);
  });

  it('can be edited when it is sold out, in the category that it has', async () => {
    const stored = bench.shop.products.find(({ sub_category_id }) => whole(sub_category_id) > 0);
    if (!stored) throw new Error('no product in a sub-category');
    // A stock of 0 is a value and has to go out as '0', not be marked as an empty field.
    stored.quantity = 0;
    const { category_id, sub_category_id } = stored;
    const screen = await open((await getProducts(stored.name, 1, 0, 0))[0]);
    const category = bench.shop.categories.findIndex(({ id }) => id === category_id);
    // The category moves to the end of the list, so its old position now belongs to another one.
    // The form has to find it again by id after the refresh.
    const [moved] = bench.shop.categories.splice(category, 1);
    bench.shop.categories.push(moved);
    screen.returned({ refresh_category: 1 });
    await idle();
    await save(screen);
    expect(sent()).toMatchObject([{ product_quantity: '0', category_id, sub_category_id }]);
  });
});

/**
 * Each field has a number of its own, so that two mixed-up fields would show. Four of them have
 * three decimals, to show rounding.
 */
const AMOUNTS = {
  stock_min: '7.125',
  product_quantity: '31.375',
  product_cost: '811.5',
  product_sale_price: '1500.5',
  product_utility: '12.125',
  product_discount: '2.5',
  max_discount: '7.5',
  box_fractions_per_unit: '24',
  fractions_sale_price_per_fraction: '99.9',
  fractions_utility: '3.335',
  fractions_provider_discount: '1.1',
  fractions_quantity: '5',
};
/**
 * All the amounts as empty text. The case below puts '0' into the four that the form does not
 * accept empty.
 */
const emptied = Object.fromEntries(Object.keys(AMOUNTS).map((name) => [name, '']));

it.each<[string, Partial<ProductValues>]>([
  ['amounts', AMOUNTS],
  [
    'amounts that were emptied',
    { ...emptied, stock_min: '0', product_quantity: '0', product_cost: '0', product_sale_price: '0' },
  ],
  [
    'texts',
    { product_name: 'Otro ', product_brand: 'Otra', bar_code: '', product_code: 'x-1', product_description: ' Y ' },
  ],
  ['a price list', { price_list: [] }],
])('after a lost answer %s are stored as they stand, also typed back', async (_, changes) => {
  bench.renew();
  await bench.signIn('gerencia@tarvelo.cr');
  const [stored] = bench.shop.products.filter(({ is_fragmented }) => is_fragmented);
  const [, list] = bench.shop.price_lists;
  // Gives the stored product values that differ from those typed in the cases, so that emptying or
  // replacing them is a real change.
  Object.assign(stored, {
    utility: 25,
    discount: 5,
    max_discount: 15,
    discount_fragment: 2,
    bar_code: '744',
    description: 'Dulce',
  });
  stored.price_list = [{ id: list.id, value: '85.10' }];
  const row = async () => structuredClone((await getProducts('', 1, 0, 0)).find(({ id }) => id === stored.id));
  // One untouched save first, so that the row compared with later is one the back end has written
  // itself.
  await save(await open(await row()));
  const before = await row();
  const screen = await open(before);
  // A copy of the values as opened, from which the changed fields are typed back below.
  const opened = { ...screen.form.values };
  const lost = async (answer: 'lost' | 'garbled') => {
    // With 'garbled' the product is stored too, but the answer cannot be read, so the screen stays
    // in doubt as it does after 'lost'.
    bench.trouble.push({ path: 'product/addProduct', answer, times: 1 });
    await screen.addProduct();
  };
  screen.change(changes);
  await lost('lost');
  const first = await row();
  // Makes sure that the change did something. Otherwise the comparisons that follow would pass
  // without showing anything.
  expect(first).not.toEqual(before);
  // Sending the same values again, without knowing that they were stored, must leave the row as it
  // is.
  await lost('garbled');
  expect(await row()).toEqual(first);
  // Going back to the opened values has to be sent as a change, although the form then looks
  // untouched, because the back end holds the other values by now.
  screen.change(Object.fromEntries(Object.keys(changes).map((name) => [name, opened[name as keyof ProductValues]])));
  await lost('garbled');
  expect(await row()).toEqual(before);
  screen.change(changes);
  await save(screen);
  expect(await row()).toEqual(first);
});

it('acts on what a closing screen hands back, and on nothing older', async () => {
  const screen = await open();
  screen.returned({ refresh_category: 1 });
  await idle();
  screen.selectCategory(1);
  screen.returned({ cabys: cabys() });
  await idle();
  // A screen closed without a choice hands back null, which must not clear the code chosen before.
  screen.returned({ cabys: null });
  expect([screen.category_index, screen.form.values.cabys]).toEqual([1, cabys()]);
  // The categories are asked for once. The later returns must not act on the first refresh again,
  // which could also undo the category selected since.
  expect(sent('product/getProductInfo')).toHaveLength(1);
});

it('opens the fractions only with a price, and closes them only with one of their own', async () => {
  const screen = await open();
  // Without a price there is nothing to divide, so the switch stays off and a warning tells why.
  screen.applyFragment(true);
  expect([screen.form.values.fragmented, lastToast()]).toEqual([
    false,
    '¡Advertencia! / Debes de digitar el costo para poder fraccionar el producto',
  ]);
  screen.change({ product_sale_price: '150' });
  screen.applyFragment(true);
  // No pieces in a unit and no price for a piece: both are marked and the dialog stays open.
  screen.change({ box_fractions_per_unit: '0', fractions_sale_price_per_fraction: '' });
  screen.applyFragmented();
  expect([screen.fragmented_modal, screen.form.marks]).toEqual([
    true,
    {
      box_fractions_per_unit: true,
      fractions_sale_price_per_fraction: 'Debe de digitar el precio de la fracción!',
    },
  ]);
});

it('brings back what was filled in when the app ended behind the camera, and makes no product twice', async () => {
  // Drafts are filed by company, so a form for another one would not find these.
  const kept = () => keptDrafts('producto of 1');
  // resume is what brings the drafts back, and open does not call it, so every run here does both.
  const reopen = async () => {
    const screen = await open();
    await screen.resume();
    return screen;
  };
  const first = await reopen();
  fill(first);
  first.change({ product_name: 'Queque de zanahoria' });
  // Not awaited, since the camera does not return in this file.
  void first.selectPhoto();
  // The drafts are written in the background. The next run may begin once the last field filled in
  // is among them.
  await vi.waitFor(async () => expect((await kept()).map(({ id }) => id)).toContain('0 cabys'));
  // The first screen is neither left nor saved, just as when the app ends. The second finds its
  // values and the waiting photo, which becomes the main one.
  const second = await reopen();
  expect(lastToast()).toBe('Se recuperó lo que no se había guardado');
  expect(second.form.values).toMatchObject({
    product_name: 'Queque de zanahoria',
    product_sale_price: '1250',
    photos: [{ photo_url: '"iVBORpendiente"', main: 1 }],
  });

  const before = bench.shop.products.length;
  // The first name is stored with its answer lost, the second does not arrive. After that the shop
  // holds 'Queque de zanahoria' while the form says 'Queque de limón'.
  for (const [name, answer] of [
    ['Queque de zanahoria', 'lost'],
    ['Queque de limón', 'drop'],
  ] as const) {
    second.change({ product_name: name });
    bench.trouble.push({ path: 'product/addProduct', answer, times: 1 });
    await second.addProduct();
  }
  // Waits until the draft holds the newer name, as the next run starts from what has been written
  // by then.
  await vi.waitFor(async () =>
    expect((await kept()).find(({ id }) => id === '0 product_name')).toMatchObject({
      content: { mine: 'Queque de limón' },
    }),
  );
  const third = await reopen();
  expect(third.form.values).toMatchObject({ product_name: 'Queque de limón', product_quantity: '10.5' });
  await save(third);
  // The third run still knows of the product that the second had made, so the save renames it and
  // the shop grows by one.
  expect(bench.shop.products.length).toBe(before + 1);
  expect(bench.shop.products[0]).toMatchObject({ name: 'Queque de limón' });
  // A confirmed save clears the drafts, also in the background. If they stayed, the next new
  // product would begin with these values.
  await vi.waitFor(async () => expect(await kept()).toEqual([]));
});

it('takes no tap while it finds out whether the photo of an earlier run has arrived', async () => {
  const [product] = await getProducts('', 1, 0, 0);
  const first = await open(product);
  await first.resume();
  first.change({ photos: withPhoto(first.form.values.photos, { uri: 'file:1', base64: 'iVBORuno' }) });
  // The photo is stored but the screen does not learn of it, so the draft goes on holding it as a
  // new one.
  bench.trouble.push({ path: 'product/addProduct', answer: 'lost', times: 1 });
  await first.addProduct();
  await vi.waitFor(async () => expect((await keptDrafts('producto of 1')).length).toBeGreaterThan(1));
  const waits: (string | undefined)[] = [];
  // autorun runs at once, which records the first undefined, and then again whenever the waiting
  // text changes.
  const stop = autorun(() => waits.push(dialogs.wait));
  const second = await open(product);
  await second.resume();
  stop();
  // The waiting text covers the form while the stored photos are looked up, and is gone again
  // before resume ends.
  expect(waits).toEqual([undefined, 'Revisando las fotos', undefined]);
  // The photo in the draft and the one already stored are the same, so it must be shown once.
  expect(second.form.values.photos).toHaveLength(first.form.values.photos.length);
});
