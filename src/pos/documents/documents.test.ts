import { when } from 'mobx';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { dropDocument } from '../../../backend/order';
import type { OpenDocument } from '../../../backend/records';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { decimal, isSet } from '../../api/answers';
import type { CompanySetting, DocumentRow, Product, SaleLine } from '../../api/pos';
import { Checkout } from '../../checkout/Checkout';
import { addDays } from '../../core/calendar';
import { getDate } from '../../core/dates';
import { currencyFormat } from '../../core/money';
import { dialogs } from '../../platform/dialogs';
import { catalogueLine, exchanged, withQuantity } from '../../sale/lines';
import { product } from '../../sale/testing';
import { hasPriceList } from '../../sale/totals';
import { Pos } from '../Pos';
import { PRODUCTS } from '../tabs';
import { DocumentLoader, type KindName } from './DocumentLoader';
import { KeepCart } from './KeepCart';
import { type KeptAs, ORDER, PROFORMA } from './keptAs';
import { KINDS } from './kinds';
import { toCatalogue } from './toCatalogue';

const bench = testBackend();
const list = {
  search: '',
  rows: null as DocumentRow[] | null,
  replace(rows: DocumentRow[] | null) {
    this.rows = rows;
  },
};
let pos: Pos;
let loader: DocumentLoader;
const nothing = () => undefined;
const keep = (as: KeptAs) => new KeepCart(pos.sale, as, nothing, nothing, async () => true);

beforeEach(async () => {
  await bench.signIn();
  pos = new Pos(bench.shop.companies[0]);
  await pos.open();
  pos.close();
  loader = new DocumentLoader(pos.sale, list, nothing, pos.entry);
  Object.assign(list, { search: '', rows: null });
});

const rowsOf = (name: KindName): Promise<DocumentRow[]> => KINDS[name].list(1, '') as Promise<DocumentRow[]>;

const worthOf = (name: KindName, row: DocumentRow) => (KINDS[name].worth as (row: DocumentRow) => number)(row);

/** The first company's documents of every trade, whatever its edition: each kind gets one of its own. */
function ofEveryTrade(): void {
  const [order] = bench.shop.documents.filter(
    ({ company_id, kind, currency_id }) => company_id === 1 && kind === 'orders' && currency_id === 29,
  );
  for (const kind of ['repair_orders', 'device_repair_orders', 'consultations'] as const) {
    bench.shop.documents.push({ ...order, id: bench.shop.nextId(), kind });
  }
}

async function bill(): Promise<Checkout> {
  await pos.payment.pay();
  if (!pos.payment.checkout) throw new Error('no checkout');
  const checkout = new Checkout(pos.payment.checkout);
  const paid = checkout.pay();
  await vi.waitFor(() => press('Finalizar'));
  await paid;
  return checkout;
}

const stockOf = (id: unknown) => decimal(bench.shop.products.find((product) => product.id === id)?.quantity);

it.each<KindName>(['orders', 'proforms', 'repair_orders', 'consultations', 'device_repair_orders'])(
  'bills each of the %s for what its list says, once, and it is gone',
  async (name) => {
    ofEveryTrade();
    for (const row of await rowsOf(name)) {
      await loader.open(name, row);
      const { cart } = pos.sale;
      expect([loader.isChosen(name, row), cart.lines.length > 0]).toEqual([true, true]);
      const total = worthOf(name, row);
      expect(pos.sale.toPay).toBe(`${row.currency_symbol} ${currencyFormat(total)}`);
      const goods = cart.lines.filter(({ is_service }) => !isSet(is_service)).map(({ id }) => id);
      const sold = (item: unknown) =>
        cart.lines.filter(({ id }) => id === item).reduce((sum, { quantity }) => sum + decimal(quantity), 0);
      const left = goods.map((id) => stockOf(id) - sold(id));
      const { due } = await bill();
      expect([due.total, bench.shop.sales.at(-1)?.total]).toEqual([total, total]);
      expect(goods.map(stockOf)).toEqual(left);
    }
    expect(await rowsOf(name)).toEqual([]);
  },
);

it.each<KindName>(['repair_orders', 'consultations', 'device_repair_orders'])(
  'asks before it bills one of the %s to which work was added meanwhile, also once the line is dead',
  async (name) => {
    refill('orders', 29);
    ofEveryTrade();
    const [row] = await rowsOf(name);
    await loader.open(name, row);
    const mayBill = loader.watch()?.isCurrent;
    const document = bench.shop.documents.find(({ id }) => id === row.id) as OpenDocument;
    document.lines = [...document.lines, { ...document.lines[0], count: 9 }];
    for (const trouble of [[], [{ path: '', answer: 'drop' as const }]]) {
      bench.trouble.push(...trouble);
      const answer = mayBill?.();
      await Promise.race([answer, vi.waitFor(() => press('Cancelar'))]);
      expect(await answer).toBe(false);
    }
  },
);

const first = async (name: KindName, currency = 29) =>
  (await rowsOf(name)).find(({ currency_id }) => currency_id === currency) as DocumentRow;

/** More of what the tests bill. */
function refill(kind: 'orders' | 'proforms', currency_id: number): void {
  const { lines } = bench.shop.documents.find((document) => document.lines.length > 0) ?? { lines: [] };
  const rate = decimal(bench.shop.currencies.find(({ id }) => id === currency_id)?.exchange_rate);
  bench.shop.documents.push({
    ...bench.shop.documents[0],
    id: bench.shop.nextId(),
    company_id: 1,
    kind,
    currency_id,
    client_name: 'Doña Flor',
    lines: lines.map((line) => exchanged(line, 1, rate)),
  });
}

describe('a document on its way', () => {
  beforeEach(() => {
    refill('orders', 29);
    refill('orders', 29);
  });

  it('gives way to the one that was tapped after it, and to a cleared cart', async () => {
    const [slow, fast] = (await rowsOf('orders')).slice(-2);
    bench.trouble.push({ path: 'order/getOrder', delay: 60, times: 1 });
    const late = loader.open('orders', slow);
    expect([loader.isChosen('orders', slow), pos.sale.cart.origin]).toEqual([true, null]);
    await loader.open('orders', fast);
    await late;
    expect([pos.sale.cart.origin?.id, loader.isChosen('orders', fast)]).toEqual([fast.id, true]);
    const cleared = loader.open('orders', slow);
    pos.sale.clear();
    await cleared;
    expect([pos.sale.cart.origin, pos.sale.cart.lines.length]).toEqual([null, 0]);
  });

  const goods = () => pos.catalogue.items.rows?.filter(({ cabys }) => cabys) ?? [];

  it.each([
    ['is here', 0],
    ['is slow', 60],
  ])('is what the products are added to, and not the one before, when it %s', async (_case, delay) => {
    const [before, tapped] = (await rowsOf('orders')).slice(-2);
    await pos.leaving.turnTo(2);
    await pos.loader.open('orders', before);
    bench.trouble.push({ path: 'order/getOrder', delay, times: 1 });
    const opened = pos.loader.open('orders', tapped);
    if (!delay) await opened;
    await pos.leaving.turnTo(PRODUCTS);
    await pos.entry.pick(goods()[0]);
    const { cart } = pos.sale;
    const document = bench.shop.documents.find(({ id }) => id === tapped.id);
    expect([pos.tab, cart.origin?.id, cart.lines.length]).toEqual([
      PRODUCTS,
      tapped.id,
      Number(document?.lines.length) + 1,
    ]);
  });

  it('holds nobody up when it does not come', async () => {
    const row = (await rowsOf('orders')).at(-1) as DocumentRow;
    await pos.leaving.turnTo(2);
    vi.spyOn(KINDS.orders, 'read').mockReturnValueOnce(new Promise(() => undefined));
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    void pos.loader.open('orders', row);
    const left = pos.leaving.turnTo(PRODUCTS);
    await vi.advanceTimersByTimeAsync(5000);
    vi.useRealTimers();
    await left;
    expect([pos.tab, dialogs.wait, lastToast()]).toEqual([2, undefined, expect.stringContaining('aún no llega')]);
    await pos.leaving.erase();
    await pos.leaving.turnTo(PRODUCTS);
    expect([pos.tab, pos.sale.cart.loading]).toEqual([PRODUCTS, false]);
  });

  it('is for whom, and on what terms, was chosen since it was tapped, and not before', async () => {
    const row = (await rowsOf('orders')).at(-1) as DocumentRow;
    const { sale } = pos;
    const { cart, discount } = sale;
    const choose = (name: string, percent: string, list: number) => {
      cart.nameCustomer(name);
      discount.toggle();
      discount.type(percent);
      discount.apply();
      sale.selectPriceList(list);
    };
    const state = () => [cart.origin?.id, cart.customer?.name, discount.percent, sale.priceListIndex];
    sale.setSetting({ ...(sale.setting as CompanySetting), max_general_discount: 50 });
    choose('Don Beto', '10', 1);
    await loader.open('orders', row);
    expect(state()).toEqual([row.id, 'Doña Flor', null, null]);
    sale.clear();
    const opened = loader.open('orders', row);
    choose('Doña Ana', '20', 2);
    // Nothing seems to happen: it is tapped again.
    await Promise.all([opened, loader.open('orders', row)]);
    expect(state()).toEqual([row.id, 'Doña Ana', 20, 2]);
  });

  it('has what was scanned for it since it was tapped, though it is tapped again', async () => {
    const row = (await rowsOf('orders')).at(-1) as DocumentRow;
    const document = bench.shop.documents.find(({ id }) => id === row.id);
    bench.trouble.push({ path: 'order/getOrder', delay: 60, times: 1 });
    void pos.loader.open('orders', row);
    void pos.entry.scan(goods()[0].bar_code);
    void pos.loader.open('orders', row);
    await idle();
    expect([dialogs.question, pos.sale.cart.lines.length]).toEqual([undefined, Number(document?.lines.length) + 1]);
  });

  it.each<KindName>(['orders', 'proforms', 'repair_orders', 'consultations', 'device_repair_orders'])(
    'is shown as it stands in the cart when it is tapped there, and read anew once its card says more: one of the %s',
    async (name) => {
      refill('proforms', 29);
      ofEveryTrade();
      const { sale } = pos;
      const { cart, discount, exoneration } = sale;
      const latest = async () => (await rowsOf(name)).at(-1) as DocumentRow;
      for (const document of bench.shop.documents) document.discount_percent = 5;
      const row = await latest();
      await pos.loader.open(name, row);
      cart.nameCustomer('Doña Ana');
      cart.change(cart.lines[0], { quantity: 7 });
      discount.percent = null;
      sale.selectPriceListForCart(1);
      exoneration.toggle();
      exoneration.set({ percent: '4' });
      pos.showPage('catalogue');
      const state = () => [cart.customer?.name, discount.percent, sale.priceListIndex, exoneration.percent];
      const chosen = ['Doña Ana', null, 1, 4];
      void pos.loader.open(name, row);
      await idle();
      expect([dialogs.question, pos.page, cart.lines[0].quantity, ...state()]).toEqual([
        undefined,
        'cart',
        7,
        ...chosen,
      ]);
      const document = bench.shop.documents.find(({ id }) => id === row.id) as OpenDocument;
      const before = document.lines.length;
      document.lines = [...document.lines, { ...document.lines[0], count: 9 }];
      const changed = await latest();
      // A device repair order comes with its row.
      for (const isDead of name === 'device_repair_orders' ? [false] : [true, false]) {
        if (isDead) bench.trouble.push({ path: '', answer: 'drop', times: 1 });
        const opened = pos.loader.open(name, changed);
        press('Borrar');
        await opened;
        expect([cart.lines.length, ...state()]).toEqual([isDead ? before : before + 1, ...chosen]);
      }
      document.lines = [...document.lines, { ...document.lines[0], count: 10 }];
      await pos.loader.open(name, await latest());
      expect([cart.lines.length, ...state()]).toEqual([before + 2, ...chosen]);
    },
  );

  it.each([
    ['an item, which stays', 'Cancelar', 1],
    ['an item, which is given up', 'Borrar', undefined],
    ['an unknown code', undefined, undefined],
  ])('gets nothing that was scanned for the cart before: %s', async (_case, answer, added) => {
    const [before, tapped] = (await rowsOf('orders')).slice(-2);
    await loader.open('orders', before);
    const { cart } = pos.sale;
    const held = cart.lines.length;
    bench.trouble.push({ path: 'product/getProductByBarcodePos', delay: 60, times: 1 });
    const scanned = pos.entry.scan(answer ? goods()[0].bar_code : '0000');
    const opened = pos.loader.open('orders', tapped);
    if (answer) await vi.waitFor(() => press(answer));
    await Promise.all([scanned, opened]);
    expect([cart.origin?.id, cart.lines.length]).toEqual(added ? [before.id, held + added] : [tapped.id, held]);
  });

  it('is not taken in with a line that has no price', async () => {
    ofEveryTrade();
    const [row] = await rowsOf('repair_orders');
    const document = bench.shop.documents.find(({ id }) => id === row.id) as OpenDocument;
    document.lines = [{ ...document.lines[0], price: '', real_price: '' }];
    await loader.open('repair_orders', row);
    expect([lastToast(), pos.sale.cart.lines.length]).toEqual([
      `¡Ha sucedido un error inesperado! / Revise el precio y la cantidad de ${document.lines[0].name} en el documento`,
      0,
    ]);
  });

  it('is not billed with a line of nothing, which is named', async () => {
    ofEveryTrade();
    const row = (await rowsOf('repair_orders')).at(-1) as DocumentRow;
    const document = bench.shop.documents.find(({ id }) => id === row.id) as OpenDocument;
    document.lines = [document.lines[0], { ...document.lines[0], name: 'Aceite 20W50', quantity: '0.00' }];
    await loader.open('repair_orders', row);
    await pos.payment.pay();
    expect([lastToast(), pos.payment.checkout]).toEqual([
      '¡No se puede facturar! / Corrija la cantidad de Aceite 20W50 o quítelo de la factura',
      null,
    ]);
    pos.sale.cart.remove(pos.sale.cart.lines[1]);
    await pos.payment.pay();
    expect(pos.payment.checkout).not.toBeNull();
  });

  it.each<[KindName, string, number]>([
    ['orders', 'order/getOrder', 0],
    ['consultations', 'reservation/getReservation', 1],
  ])('that never comes empties the cart, but for a consultation: %s', async (name, path, kept) => {
    ofEveryTrade();
    const { cart, exoneration } = pos.sale;
    cart.add({ ...bench.shop.documents[0].lines[0], count: 1 });
    cart.nameCustomer('Don Beto');
    exoneration.toggle();
    exoneration.set({ percent: '4' });
    const [row] = await rowsOf(name);
    bench.trouble.push({ path, delay: 200, answer: 'drop', times: 2 });
    const opened = loader.open(name, row);
    press('Borrar');
    await when(() => cart.loading);
    await Promise.all([opened, loader.open(name, row)]);
    expect([lastToast(), cart.lines.length, cart.loading, cart.isUnsaved]).toEqual([
      '¡Error de conexión! / Revisa tu conexión a internet',
      kept,
      false,
      kept > 0,
    ]);
    expect([cart.customer?.name, exoneration.percent]).toEqual(kept ? ['Don Beto', 4] : [undefined, 0]);
  });
});

it('asks before another one takes what was added to a document, or what is in none', async () => {
  refill('orders', 29);
  refill('orders', 29);
  const [one, other] = (await rowsOf('orders')).slice(-2);
  const { cart } = pos.sale;
  const add = () => cart.add({ ...bench.shop.documents[0].lines[0], count: 99 });
  for (const [before, answer, after] of [
    [undefined, 'Borrar', one],
    [one, 'Cancelar', one],
    [one, 'Borrar', other],
  ] as const) {
    if (before) await loader.open('orders', before);
    add();
    const opened = loader.open('orders', before ? other : one);
    press(answer);
    await opened;
    expect(cart.origin?.id).toBe(after.id);
    cart.load([], null, null);
  }
});

it('takes its price list along when it leaves the cart, and leaves the one that the cashier chose', async () => {
  refill('orders', 29);
  const order = bench.shop.documents.at(-1) as OpenDocument;
  order.price_list_id = bench.shop.price_lists[1].id;
  const { sale } = pos;
  for (const chosen of [null, 2]) {
    sale.selectPriceList(chosen);
    await loader.open('orders', (await rowsOf('orders')).at(-1) as DocumentRow);
    expect(sale.priceListIndex).toBe(1);
    sale.clear();
    expect(sale.priceListIndex).toBe(chosen);
  }
});

it.each([
  ['nothing of a proforma under a price list', 0],
  ['what it was and what it is when the office has changed that', 20],
  ['the same when the office has deleted it', Number.NaN],
])('tells %s', async (_case, more) => {
  const { sale } = pos;
  const list = sale.priceLists.findIndex(({ apply_value }) => !isSet(apply_value));
  const item = pos.catalogue.items.rows?.find((row) => hasPriceList(row, sale.priceLists[list])) as Product;
  sale.selectPriceList(list);
  sale.cart.add(catalogueLine(item, sale.cart.place('₡')));
  sale.cart.nameCustomer('Doña Flor');
  const before = sale.toPay;
  await keep(PROFORMA).save();
  dialogs.toasts = [];
  const changed = { ...sale.priceLists[list], percent: decimal(sale.priceLists[list].percent) + more };
  sale.setPriceLists(more >= 0 ? sale.priceLists.with(list, changed) : []);
  await loader.open('proforms', (await rowsOf('proforms')).at(-1) as DocumentRow);
  expect([sale.toPay === before, lastToast()]).toEqual(
    more !== 0 ? [false, `¡El total ha cambiado! / Era ${before} y ahora es ${sale.toPay}`] : [true, ''],
  );
});

describe('taking a document off its list', () => {
  const remove = async () => {
    const row = await first('orders');
    await loader.open('orders', row);
    const removed = loader.remove('orders', row);
    await vi.waitFor(() => press('Anular'));
    await removed;
    return row;
  };

  it('shows the new list and leaves its lines in the cart, which can be sent as a new one', async () => {
    refill('orders', 29);
    const { id, total, currency } = await remove();
    expect(lastToast()).toBe('¡Orden eliminada correctamente!');
    expect(list.rows?.some((row) => row.id === id)).toBe(false);
    expect([pos.sale.toPay, pos.sale.cart.origin?.id]).toEqual([`${currency} ${currencyFormat(total)}`, 0]);
    pos.sale.cart.add({ ...(bench.shop.products[0] as unknown as SaleLine), quantity: 1, count: 1 });
    await keep(ORDER).save();
    expect(lastToast()).toBe('¡La venta se ha enviado a caja correctamente!');
  });

  it('does not pass for done when somebody else has billed it: its lines are still that document', async () => {
    refill('orders', 29);
    const row = (await rowsOf('orders')).at(-1) as DocumentRow;
    await loader.open('orders', row);
    dropDocument(bench.shop, 'orders', row.id);
    const removed = loader.remove('orders', row);
    await vi.waitFor(() => press('Anular'));
    await removed;
    expect([lastToast(), pos.sale.cart.origin?.id, list.rows?.some(({ id }) => id === row.id)]).toEqual([
      expect.stringContaining('¡Esta cuenta ya no está abierta!'),
      row.id,
      false,
    ]);
  });

  it.each(['consultations', 'device_repair_orders'] as const)('keeps to the search of the %s', async (name) => {
    ofEveryTrade();
    ofEveryTrade();
    const { list: find, removal } = KINDS[name];
    const [row] = await rowsOf(name);
    const found = (await find(1, String(row.id))) as DocumentRow[];
    expect(found.map(({ id }) => id)).toEqual([row.id]);
    Object.assign(list, { search: String(row.id), rows: found });
    const removed = loader.remove(name, row);
    await vi.waitFor(() => press(removal.action));
    await removed;
    // It is asked for anew.
    expect([lastToast(), list.rows]).toEqual([removal.done, null]);
  });

  it('leaves everything as it is without a connection', async () => {
    refill('orders', 29);
    bench.trouble.push({ path: 'order/deleteOrder', answer: 'drop', times: 1 });
    const { id } = await remove();
    expect([list.rows, pos.sale.cart.origin?.id]).toEqual([null, id]);
  });
});

/** The office has changed what a dollar is worth: it was 510. */
const moveRate = (colones: number): void => {
  const { money } = pos.sale;
  const exchange_rate = String(1 / colones);
  money.load(money.currencies.map((currency) => (currency.id === 2 ? { ...currency, exchange_rate } : currency)));
};

describe('a cart that is saved', () => {
  const product = () => bench.shop.products.find(({ cabys, is_service }) => cabys && !isSet(is_service)) as Product;
  const sell = (quantity: number) =>
    pos.sale.cart.add(withQuantity(catalogueLine(product(), pos.sale.cart.place('₡')), quantity));

  it('is worth the same to the cent in the list and when it comes back, in the currency that it was made in', async () => {
    pos.sale.money.select(1);
    sell(3);
    const { toPay } = pos.sale;
    pos.sale.cart.nameCustomer('Doña Flor');
    const order = keep(ORDER);
    order.form.set('due_date', addDays(getDate(), -1));
    await order.save();
    expect([!!order.form.marks.due_date, pos.sale.cart.lines.length]).toEqual([true, 1]);
    order.form.set('due_date', '2099-01-01');
    await Promise.all([order.save(), order.save()]);
    expect([lastToast(), pos.sale.cart.lines.length]).toEqual(['¡La venta se ha enviado a caja correctamente!', 0]);
    const row = (await rowsOf('orders')).at(-1) as DocumentRow;
    expect(`${row.currency} ${currencyFormat(row.total)}`).toBe(toPay);
    pos.sale.money.select(0);
    await loader.open('orders', row);
    expect([pos.sale.toPay, pos.sale.cart.customer?.name]).toEqual([toPay, 'Doña Flor']);
  });

  it('keeps the number and the last day of the proforma that it was, and its dollars stay dollars', async () => {
    pos.sale.money.select(1);
    sell(2);
    const fresh = keep(PROFORMA);
    fresh.setEmail('flor@');
    await fresh.save();
    expect(Object.keys(fresh.form.marks)).toEqual(['name', 'email']);
    fresh.setName('Doña Flor');
    fresh.setEmail('');
    fresh.form.set('due_date', '2099-03-05');
    await fresh.save();
    const row = (await rowsOf('proforms')).at(-1) as DocumentRow;
    // Shown in colones all the time.
    pos.sale.money.select(0);
    moveRate(500);
    await loader.open('proforms', row);
    const { toPay } = pos.sale;
    const again = keep(PROFORMA);
    expect([again.id, again.form.values.due_date, again.form.values.name]).toEqual([row.id, '2099-03-05', 'Doña Flor']);
    await again.save();
    const rows = await rowsOf('proforms');
    expect(rows.filter(({ id }) => id === row.id)).toHaveLength(1);
    expect(`$ ${currencyFormat(rows.at(-1)?.total)}`).toBe(toPay);
  });

  it('takes the goods of a consignment off the shelf once, until it is sold or given up', async () => {
    const { id } = product();
    const before = stockOf(id);
    const save = async (quantity: number) => {
      sell(quantity);
      const dialog = keep(PROFORMA);
      dialog.setName('Doña Flor');
      dialog.form.set('consignment', true);
      await dialog.save();
      return (await rowsOf('proforms')).at(-1) as DocumentRow;
    };
    const sold = await save(2);
    expect(stockOf(id)).toBe(before - 2);
    await loader.open('proforms', sold);
    expect(pos.sale.cart.origin?.consignment).toBe(true);
    await bill();
    expect(stockOf(id)).toBe(before - 2);
    const removed = loader.remove('proforms', await save(1));
    await vi.waitFor(() => press('Eliminar'));
    await removed;
    expect(stockOf(id)).toBe(before - 2);
  });

  const lose = async () => {
    sell(1);
    pos.sale.cart.nameCustomer('Don Beto');
    const order = keep(ORDER);
    bench.trouble.push({ path: 'order/addOrder', answer: 'lost', times: 1 });
    await order.save();
    expect(lastToast()).toBe(
      '¡Error de conexión! / No se sabe si la orden quedó guardada. Toque "Agregar" de nuevo para revisarla',
    );
    return order;
  };

  const replace = (position: number) => {
    const { cart } = pos.sale;
    const goods = bench.shop.products.filter(({ cabys, is_service }) => cabys && !isSet(is_service)) as Product[];
    cart.remove(cart.lines[0]);
    cart.add(catalogueLine(goods[position], cart.place('₡')));
  };

  describe.each([
    ['orders', ORDER],
    ['proforms', PROFORMA],
  ] as const)('is one of the %s only once, though no answer could be read', (kind, keptAs) => {
    it.each<[string, () => void]>([
      ['sent again', () => undefined],
      ['with more in it', () => sell(2)],
      ['with something else in it', () => replace(1)],
      ['changed and changed back', () => [1, 0].forEach(replace)],
      ['for somebody else', () => pos.sale.cart.nameCustomer('Doña Flor')],
    ])('%s', async (_case, change) => {
      const { cart } = pos.sale;
      const before = (await rowsOf(kind)).length;
      sell(1);
      cart.nameCustomer('Don Beto');
      for (const answer of ['lost', 'garbled', undefined] as const) {
        if (answer) bench.trouble.push({ path: `${kind.slice(0, -1)}/add`, answer, times: 1 });
        const wanted = {
          client_name: cart.customer?.name,
          lines: cart.lines.map(({ id, quantity }) => ({ id, quantity })),
        };
        await keep(keptAs).save();
        expect(bench.shop.documents.at(-1)).toMatchObject({ kind, ...wanted });
        if (answer) change();
      }
      expect([cart.lines.length, (await rowsOf(kind)).length, lastToast()]).toEqual([0, before + 1, keptAs.saved]);
    });
  });

  it('is one new order, though the first answer was lost, when it came from a proforma', async () => {
    refill('proforms', 29);
    await loader.open('proforms', (await rowsOf('proforms')).at(-1) as DocumentRow);
    const before = (await rowsOf('orders')).length;
    bench.trouble.push({ path: 'order/addOrder', answer: 'lost', times: 1 });
    for (let tries = 0; tries < 2; tries++) await keep(ORDER).save();
    expect([pos.sale.cart.lines.length, (await rowsOf('orders')).length]).toEqual([0, before + 1]);
  });

  it("takes what it has stored without an answer for nobody else's change", async () => {
    refill('orders', 29);
    const order = bench.shop.documents.at(-1) as OpenDocument;
    await pos.loader.open('orders', (await rowsOf('orders')).at(-1) as DocumentRow);
    bench.trouble.push({ path: 'order/addOrder', answer: 'lost', times: 2 });
    for (let tries = 0; tries < 3; tries++) {
      sell(1);
      pos.keeping.sendToCash();
      await (pos.keeping.dialog as KeepCart).save();
    }
    expect([dialogs.questions, pos.sale.cart.lines.length, order.lines.at(-1)?.id]).toEqual([[], 0, product().id]);
  });

  it.each<[string, () => void]>([
    ['at once', () => pos.sale.clear()],
    [
      'line by line, with a look at another list',
      () => {
        pos.sale.cart.remove(pos.sale.cart.lines[0]);
        pos.selectTab(6);
      },
    ],
  ])('is told to be somewhere already, and stays there, when it is given up in doubt %s', async (_way, giveUp) => {
    const before = (await rowsOf('orders')).length;
    await lose();
    giveUp();
    expect(lastToast()).toBe('¡La orden pudo quedar guardada! / Revise la lista antes de hacerla de nuevo');
    sell(1);
    await keep(ORDER).save();
    expect(await rowsOf('orders')).toHaveLength(before + 2);
  });

  it('is told to be a second one, perhaps, when the register was quick to bill the first', async () => {
    const order = await lose();
    dropDocument(bench.shop, 'orders', bench.shop.documents.at(-1)?.id);
    await order.save();
    expect([lastToast(), bench.shop.documents.at(-1)?.client_name]).toEqual([
      expect.stringMatching(/^¡La venta se ha enviado .* Si la orden anterior ya se facturó, elimine esta/),
      'Don Beto',
    ]);
  });

  it('is billed as the order that it became without an answer, or it would be charged again', async () => {
    const before = (await rowsOf('orders')).length;
    await lose();
    await pos.press('pay');
    expect(pos.payment.checkout).toMatchObject({ sale_from_id: 2, document_currency: null });
    await bill();
    expect(await rowsOf('orders')).toHaveLength(before);
  });

  it('can be kept anew when somebody else has billed the order that it was', async () => {
    refill('orders', 29);
    const row = (await rowsOf('orders')).at(-1) as DocumentRow;
    await loader.open('orders', row);
    dropDocument(bench.shop, 'orders', row.id);
    const saved = keep(ORDER).save();
    await vi.waitFor(() => press('Guardar'));
    await saved;
    expect((await rowsOf('orders')).at(-1)).toMatchObject({ total: row.total });
  });

  it.each<[string, (order: OpenDocument) => void]>([
    ['billed', ({ id }) => dropDocument(bench.shop, 'orders', id)],
    ['changed', (order) => Object.assign(order, { totals: { total: 9 } })],
  ])('is not billed unasked when somebody else has %s it meanwhile', async (_done, change) => {
    sell(1);
    await keep(ORDER).save();
    const row = (await rowsOf('orders')).at(-1) as DocumentRow;
    await pos.loader.open('orders', row);
    await pos.payment.pay();
    if (!pos.payment.checkout) throw new Error('no checkout');
    const checkout = new Checkout(pos.payment.checkout);
    change(bench.shop.documents.find(({ id }) => id === row.id) as OpenDocument);
    const sold = bench.shop.sales.length;
    const refused = checkout.pay();
    await vi.waitFor(() => press('Cancelar'));
    await refused;
    expect([bench.shop.sales.length, checkout.busy, pos.sale.cart.origin?.id]).toEqual([sold, false, row.id]);
    const paid = checkout.pay();
    await vi.waitFor(() => press('Facturar'));
    await vi.waitFor(() => press('Finalizar'));
    await paid;
    expect(bench.shop.sales).toHaveLength(sold + 1);
  });

  it.each([
    ['Cancelar', 2],
    ['Guardar', 1],
  ])('does not write unasked over what somebody else has added: %s', async (answer, lines) => {
    refill('orders', 29);
    const order = bench.shop.documents.at(-1) as OpenDocument;
    order.lines = [order.lines[0]];
    await pos.loader.open('orders', (await rowsOf('orders')).at(-1) as DocumentRow);
    order.lines = [order.lines[0], { ...order.lines[0], count: 9 }];
    pos.keeping.sendToCash();
    const saved = (pos.keeping.dialog as KeepCart).save();
    await vi.waitFor(() => press(answer));
    await saved;
    expect([order.lines.length, pos.keeping.dialog === null]).toEqual([lines, answer === 'Guardar']);
  });

  it('stays, with what was typed, when the register did not get it', async () => {
    sell(1);
    const order = keep(ORDER);
    order.form.set('observation', 'Para las tres');
    bench.trouble.push({ path: 'order/addOrder', answer: 'drop', times: 1 });
    await order.save();
    expect([pos.sale.cart.lines.length, order.form.values.observation, order.form.locked]).toEqual([
      1,
      'Para las tres',
      false,
    ]);
  });
});

describe('from a document in dollars to the catalogue', () => {
  beforeEach(() => refill('proforms', 2));

  it.each<[string, string | undefined, boolean, number | undefined, colones: number]>([
    ['Agregar Productos', '$', true, 4, 510],
    ['Continuar Facturando', '₡', true, undefined, 500],
    ['Cancelar', '$', false, 4, 1],
  ])('%s shows %s, also when the rate has moved', async (answer, symbol, goes, sale_from, colones) => {
    moveRate(500);
    const row = (await rowsOf('proforms')).at(-1) as DocumentRow;
    await loader.open('proforms', row);
    const total = pos.sale.totals.total;
    const moved = toCatalogue(pos.sale);
    await vi.waitFor(() => press(answer));
    expect(await moved).toBe(goes);
    const { cart, money, totals } = pos.sale;
    expect([money.cartSymbol, cart.origin?.sale_from]).toEqual([symbol, sale_from]);
    expect(totals.total).toBeCloseTo(total * colones, 4);
    // One more of it costs what was agreed, whatever its tile says.
    const [{ id, real_price }] = cart.lines;
    expect(cart.atAgreedPrices(product({ id, price: 1 })).price).toBe(real_price);
    pos.sale.clear();
    expect(money.symbol).toBe('₡');
  });

  it('is billed though the company has given dollars up', async () => {
    const row = (await rowsOf('proforms')).at(-1) as DocumentRow;
    const { money } = pos.sale;
    money.load(money.currencies.filter(({ id }) => id !== 2));
    await loader.open('proforms', row);
    const { due } = await bill();
    expect([due.show(due.total), bench.shop.sales.at(-1)?.total]).toEqual([`$ ${row.total}`, row.total]);
  });

  it('an order goes on in base currency without a question, and still is that order', async () => {
    refill('orders', 2);
    const row = (await rowsOf('orders')).at(-1) as DocumentRow;
    await loader.open('orders', row);
    expect(await toCatalogue(pos.sale)).toBe(true);
    expect([pos.sale.money.cartSymbol, pos.sale.cart.origin]).toEqual(['₡', { sale_from: 2, id: row.id }]);
  });
});
