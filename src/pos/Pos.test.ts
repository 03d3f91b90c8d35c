/*
 * Drives the sale screen as a cashier would, through taps, scans, tabs and scenes that hand
 * something back, and checks how the parts of Pos work together. Each test starts with a freshly
 * loaded Pos and an empty cart; sell puts one line in it and item finds a product among the loaded
 * rows. Answers are delayed or spoiled through bench.trouble, and what follows is read from the
 * cart, the payment, the dialogs and the bench's requests.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../backend/testing';
import { isSet } from '../api/answers';
import type { CompanySetting, Product } from '../api/pos';
import { Checkout } from '../checkout/Checkout';
import { AppConfig } from '../core/config';
import type { Params } from '../core/router';
import { storedCompanies } from '../core/session';
import { dialogs } from '../platform/dialogs';
import { catalogueLine } from '../sale/lines';
import type { KeepCart } from './documents/KeepCart';
import { Pos } from './Pos';
import { CONSULTATIONS, PRODUCTS, TABLES } from './tabs';

const bench = testBackend();
let pos: Pos;

beforeEach(async () => {
  await bench.signIn();
  pos = new Pos(storedCompanies()[0]);
  await pos.open();
  pos.close();
  // Vitest calls a returned function after the test. It closes whatever the test has set going
  // again, such as a search.
  return () => pos.close();
});

const item = (find: (product: Product) => boolean): Product => {
  const found = pos.catalogue.items.rows?.find(find);
  if (!found) throw new Error('no such product among the first');
  return found;
};

it('asks for a code first where electronic documents want one', async () => {
  const bare = item((product) => !product.cabys);
  const picked = pos.entry.pick(bare);
  press('Agregar');
  await picked;
  expect(bench.moves.at(-1)).toEqual(['open cabys', { cabys: null, modal: false }]);
  expect(pos.sale.cart.lines).toHaveLength(0);
});

/**
 * Takes a product with a code, because one without leads to a question at the large button. Called
 * twice it sells the same product, as item finds the first match.
 */
const sell = () => {
  const sold = item((product) => !!product.cabys);
  pos.sale.cart.add(catalogueLine(sold, pos.sale.cart.place('₡')));
};

describe('changing the tab', () => {
  // selectTab makes way for every list except the products, and for the tables only when it comes
  // from the consultations. So PRODUCTS to TABLES keeps the line, while CONSULTATIONS to TABLES
  // drops it. The starting tab is set directly, so that only the change under test can touch the
  // cart.
  it.each<[from: number, to: number, kept: boolean]>([
    [PRODUCTS, TABLES, true],
    [TABLES, PRODUCTS, true],
    [CONSULTATIONS, TABLES, false],
    ...[2, 4, 5, 6, 7, 8].map((to): [number, number, boolean] => [PRODUCTS, to, false]),
  ])('from %s to %s keeps the cart: %s', (from, to, kept) => {
    pos.documents.tab = from;
    sell();
    pos.selectTab(to);
    expect(pos.sale.cart.lines).toHaveLength(kept ? 1 : 0);
  });
});

describe('a tap on a tab', () => {
  it('asks before it takes away lines that are in no document, and reloads the list that is shown', async () => {
    sell();
    // Two taps in a row, but one press of the button: it has to settle both, or Promise.all would
    // never resolve.
    const stays = [pos.leaving.turnTo(2), pos.leaving.turnTo(2)];
    press('Cancelar');
    await Promise.all(stays);
    expect([pos.tab, pos.sale.cart.lines.length]).toEqual([PRODUCTS, 1]);
    const goes = pos.leaving.turnTo(2);
    press('Borrar');
    await goes;
    expect([pos.tab, pos.sale.cart.lines.length]).toEqual([2, 0]);
    sell();
    await pos.leaving.turnTo(2);
    expect([pos.documents.rows, pos.sale.cart.lines.length]).toEqual([null, 1]);
  });
});

it('shows the next customer what can be sold, and no exoneration, once the cart was sent to the register', async () => {
  sell();
  pos.showPage('cart');
  // false means that the cashier opened the detail. nextCustomer sets that back to undefined, so
  // that it doesn't hide the next customer's lines; a chosen true would stay.
  pos.foldTotals(false);
  pos.sale.exoneration.toggle();
  pos.keeping.sendToCash();
  await (pos.keeping.dialog as KeepCart).save();
  expect([pos.keeping.dialog, pos.page, pos.foldsTotals, pos.sale.exoneration.applies]).toEqual([
    null,
    'catalogue',
    undefined,
    false,
  ]);
});

describe('coming back', () => {
  const catalogue = 'pos/refreshProductPos';
  const printers = 'print/getPrintersPos';

  it.each<[string, (setting: CompanySetting) => Params, string[]]>([
    ['from the categories', () => ({ refresh_category: 1 }), [catalogue]],
    ['from the product form', () => ({ refresh_product: '1' }), [catalogue]],
    ['from the printers', () => ({ refresh_printer: 1 }), [printers]],
    ['from the settings', (setting) => ({ refresh_setting: 1, setting }), []],
    [
      'with another rule for the stock',
      (setting) => ({
        refresh_setting: 1,
        setting: { ...setting, allow_sale_negative_products: isSet(setting.allow_sale_negative_products) ? 0 : 1 },
      }),
      [catalogue],
    ],
    ['with nothing new', () => ({}), []],
  ])('%s asks for what changed', async (_case, record, expected) => {
    // Drops what signing in and loading have sent, so that the comparison below sees only what the
    // returned record sets off. Flags may come as number or text, and an unchanged setting asks
    // for nothing.
    bench.requests.length = 0;
    const { setting } = pos.sale;
    if (!setting) throw new Error('no setting');
    pos.returned(record(setting));
    await vi.waitFor(() => expect([pos.catalogue.refreshing, dialogs.wait]).toEqual([false, undefined]));
    expect(bench.requests.map(({ path }) => path)).toEqual(expected);
  });

  it('knows under which activity to bill as soon as electronic documents are switched on', async () => {
    const { setting } = pos.sale;
    if (!setting) throw new Error('no setting');
    // The reaction in Pos needs both: no activities, and needsCabys turning from false to true,
    // which is why electronic documents are switched off first. It then expires the data, and
    // press brings it up to date before the payment opens.
    pos.payment.activities = [];
    pos.sale.setSetting({ ...setting, is_electronic_billing_enabled: 0 });
    pos.returned({ refresh_setting: 1, setting: { ...setting, is_electronic_billing_enabled: 1 } });
    sell();
    await pos.press('pay');
    expect(pos.payment.checkout?.economic_activity).not.toEqual([]);
  });
});

it('gives the item the code that was chosen for it, without selling it', async () => {
  const bare = item((product) => !product.cabys);
  const picked = pos.entry.pick(bare);
  press('Agregar');
  await picked;
  const cabys = bench.shop.cabys[0];
  const codeOf = () => item(({ id }) => id === bare.id).cabys;
  // Only the first attempt is dropped. The code shows at once, before any answer, and goes back to
  // null with a toast when the request fails; the second attempt keeps it. codeOf searches the
  // rows anew each time, so it sees what the catalogue holds now.
  bench.trouble.push({ path: 'cabys/addCabysCode', answer: 'drop', times: 1 });
  pos.returned({ cabys });
  expect(codeOf()).toEqual(cabys);
  await vi.waitFor(() => expect([codeOf(), lastToast()]).toEqual([null, expect.stringContaining('conexión')]));
  pos.catalogue.setCabys(bare, cabys);
  await idle();
  expect(codeOf()).toEqual(cabys);
  expect(pos.sale.cart.lines).toHaveLength(0);
  await vi.waitFor(() => expect(bench.requests.map(({ path }) => path)).toContain('cabys/addCabysCode'));
});

it('does not bill a line that is being edited since the register is looked for', async () => {
  sell();
  const paid = pos.press('pay');
  // The dialog opens while the register is still being asked. mayPay runs after that answer, finds
  // the screen covered and returns false, so no checkout is made.
  pos.entry.showLine(pos.sale.cart.lines[0]);
  await paid;
  expect(pos.payment.checkout).toBe(null);
  pos.entry.close();
});

it('sells the item whose code a scanner types into the search box, and looks for any other number', async () => {
  const { bar_code } = item((product) => !!product.cabys);
  pos.search.set(bar_code);
  pos.search.submit();
  await vi.waitFor(() => expect([pos.sale.cart.count, pos.search.text]).toEqual([1, '']));
  pos.search.set('99999999');
  pos.search.submit();
  await vi.waitFor(() => expect(pos.catalogue.items.rows).toEqual([]));
  expect([pos.sale.cart.count, pos.search.text]).toEqual([1, '99999999']);
});

describe('an item that was scanned on a slow connection', () => {
  // The scanned product is the one that sell adds, so both end up on one line: 1 sold and 1
  // scanned make a quantity of 2. The fault is queued before the scan, which is returned unawaited
  // so that a test can act while it is out.
  const scan = (answer?: 'error', delay = 80) => {
    const { bar_code } = item((product) => !!product.cabys);
    bench.trouble.push({ path: 'product/getProductByBarcodePos', delay, times: 1, answer });
    return pos.entry.scan(bar_code);
  };

  it.each([
    ['is billed with the rest, however soon', undefined, 2],
    ['is not forgotten when it could not be found', 'error' as const, undefined],
  ])('%s', async (_case, answer, billed) => {
    sell();
    const scanned = scan(answer);
    await pos.press('pay');
    const { checkout } = pos.payment;
    expect(checkout?.pay_type === 1 ? checkout.product_list[0].quantity : undefined).toBe(billed);
    await scanned;
  });

  it('is not left off the bill without a word when it is sold out', async () => {
    sell();
    const { id } = item((product) => !!product.cabys);
    const stored = bench.shop.products.find((product) => product.id === id) as Product;
    const { quantity } = stored;
    // Changes the stock in the shop only after sell has put one in the cart: the refusal has to
    // come from the scan. It is put back once press has waited for that.
    stored.quantity = 0;
    const scanned = scan();
    await pos.press('pay');
    stored.quantity = quantity;
    expect([pos.payment.checkout, lastToast()]).toEqual([
      null,
      '¡Advertencia! / ¡No puede agregrar más de este producto!',
    ]);
    await scanned;
  });

  it('is billed also when it was scanned while the register was looked for', async () => {
    sell();
    const paid = pos.press('pay');
    // Comes after press has looked for open scans, so it is the second look, in mayPay, that has
    // to wait for it.
    const scanned = scan();
    await paid;
    expect(pos.sale.cart.count).toBe(2);
    await scanned;
  });

  it.each<[string, () => Promise<unknown>, tab: number, answer?: 'error']>([
    ['the cart is billed', () => pos.press('pay'), PRODUCTS],
    ['another list is tapped', () => pos.leaving.turnTo(2), 2, 'error'],
  ])('is told as missing when it hangs and %s, and never comes after that', async (_case, act, tab, answer) => {
    // Only setTimeout is faked, so promises go on as usual. The answer would take 15 seconds;
    // after 10 the scan must have been given up and told as missing. Another 15 let the late
    // answer arrive and the toast run out, and neither a line nor a new message may follow. That
    // happens in finally, so that real timers return even when an expectation fails.
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    const scanned = scan(answer, 15_000);
    void act();
    try {
      await vi.advanceTimersByTimeAsync(10_000);
      expect([pos.tab, pos.payment.checkout, dialogs.wait, lastToast()]).toEqual([
        tab,
        null,
        undefined,
        '¡No se agregó lo que escaneó! / No llegó la respuesta. Escanee de nuevo lo que falta',
      ]);
    } finally {
      await vi.advanceTimersByTimeAsync(15_000);
      vi.useRealTimers();
    }
    await scanned;
    expect([pos.sale.cart.lines.length, lastToast()]).toEqual([0, '']);
  });

  it('does not fall into the cart of the next customer', async () => {
    sell();
    const scanned = scan();
    // Erasing has to forget the scan that is still out, not just empty the cart, or its answer
    // would add a line afterwards.
    await pos.leaving.erase();
    await scanned;
    expect(pos.sale.cart.lines).toHaveLength(0);
  });
});

describe('after a sale', () => {
  afterEach(() => {
    AppConfig.COMPANY_TYPE_ID = 0;
  });

  // startAfresh leaves some editions on their tab, here 3 and 7, and takes the others to the
  // products, as 0 from tab 6. The catalogue is refreshed only where the products are shown, so
  // refreshing is expected to be true just for PRODUCTS.
  it.each([
    [0, 6, PRODUCTS],
    [3, CONSULTATIONS, CONSULTATIONS],
    [3, PRODUCTS, PRODUCTS],
    [7, TABLES, TABLES],
  ])(
    'edition %s goes from tab %s to %s, with an empty cart, no exoneration and the stock of now',
    async (edition, from, to) => {
      AppConfig.COMPANY_TYPE_ID = edition;
      pos.documents.tab = from;
      sell();
      pos.sale.exoneration.toggle();
      pos.sale.exoneration.set({ institution_name: 'Zona Franca', number: '1', percent: '4' });
      pos.sale.exoneration.apply();
      await pos.press('pay');
      pos.payment.checkout?.closePayInvoice(false);
      expect([pos.tab, pos.payment.checkout, pos.sale.cart.count, pos.sale.exoneration.applies]).toEqual([
        to,
        null,
        0,
        false,
      ]);
      expect(pos.catalogue.refreshing).toBe(to === PRODUCTS);
    },
  );
});

it('rests the scanner while a sale is paid and has it ready for the next customer', async () => {
  sell();
  pos.showScanner();
  await pos.press('pay');
  expect([!!pos.payment.checkout, pos.showsScanner]).toEqual([true, false]);
  pos.payment.checkout?.closePayInvoice(false);
  // The payment only hid the scanner, since showsScanner also asks whether one is open. Leaving
  // the products really switches it off.
  expect(pos.showsScanner).toBe(true);
  pos.selectTab(TABLES);
  expect(pos.showsScanner).toBe(false);
});

it('asks for the same cents in the cart and in the checkout', async () => {
  const { sale, payment, catalogue } = pos;
  sale.discount.percent = 10;
  for (const product of catalogue.items.rows?.slice(0, 30) ?? []) {
    sale.cart.add(catalogueLine(product, sale.cart.place('₡')));
    // Calls the payment directly, so that products without a code raise no question. The cart
    // grows by one product each round, and with the 10 percent discount every total on the way has
    // to agree, not only the last.
    await payment.pay();
    if (!payment.checkout) throw new Error('no checkout');
    const { due } = new Checkout(payment.checkout);
    expect(due.show(due.total)).toBe(sale.toPay);
  }
});

it('warns of an empty cart instead of opening the checkout', async () => {
  await pos.press('pay');
  // The empty cart is noticed only after the register has answered. No question is open, because
  // without lines none can lack a code.
  expect([lastToast(), pos.payment.checkout, dialogs.question]).toEqual([
    '¡Advertencia! / ¡No hay ítems agregados para facturar!',
    null,
    undefined,
  ]);
});

it('opens as soon as the connection is back, and tells of its loss once', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  try {
    bench.trouble.push({ path: 'pos/index', answer: 'drop', times: 2 });
    const late = new Pos(storedCompanies()[0]);
    await late.open();
    expect([late.upkeep.loading, lastToast()]).toEqual([true, '¡Error de conexión! / Revisa tu conexión a internet']);
    dialogs.toasts = [];
    // Each try moves the faked clock on by a second until the load succeeds. The toasts were
    // emptied after the first drop, so the second one would show up here if it were told again.
    await vi.waitFor(() => {
      vi.advanceTimersByTime(1000);
      expect(late.upkeep.loading).toBe(false);
    });
    expect(dialogs.toasts).toEqual([]);
    late.close();
  } finally {
    vi.useRealTimers();
  }
});

it('says that it could not load, and does at the next tap', async () => {
  bench.trouble.push({ path: 'pos/indexPos', answer: 'empty', times: 1 });
  const next = new Pos(storedCompanies()[0]);
  await next.open();
  // After an unusable answer loading stays true and failed tells the difference; retry then loads
  // the first 50 products.
  expect([next.upkeep.loading, next.upkeep.failed]).toEqual([true, true]);
  await next.upkeep.retry();
  expect([next.upkeep.loading, next.catalogue.items.rows?.length]).toEqual([false, 50]);
  next.close();
});
