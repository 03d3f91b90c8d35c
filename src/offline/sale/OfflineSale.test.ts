/*
 * Drives an OfflineSale against a test back end and a local SQL store, from the catalogue through
 * cart, boxes, payment, proformas and clients. Before each test a new sale is made and two of its
 * products are kept in first and second. The tests change rows by SQL, act through the methods
 * that the screens call, and then check the store, the cart and the last toast. What asks a
 * question is started without waiting, answered by the label of a button, and only then awaited.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { decimal, whole } from '../../api/answers';
import type { Product } from '../../api/pos';
import { cents } from '../../core/money';
import { dialogs } from '../../platform/dialogs';
import { preferences } from '../../platform/preferences';
import type { QuickItem } from '../../sale/QuickItem';
import { type Proform, Proforms } from '../proforms/Proforms';
import { refreshStore } from '../store/refresh';
import { store } from '../store/store';
import type { Row } from '../store/tables';
import { newClient } from '../testLines';
import { answer, testStore } from '../testStore';
import { Transfer } from '../transfer/Transfer';
import { Boxes } from './Boxes';
import { type Clients, clientOf, customerOf } from './Clients';
import type { NewProform } from './NewProform';
import type { OfflinePayment } from './OfflinePayment';
import { OfflineSale, PRODUCTS, PROFORMS } from './OfflineSale';

const bench = testBackend();
testStore(bench);

let offline: OfflineSale;
let first: Product;
let second: Product;

// The two products kept are sold whole, so a tap puts one straight into the cart; a fragmented one
// is sold by boxes and fractions.
beforeEach(async () => {
  offline = new OfflineSale(bench.shop.companies[0]);
  await offline.goods.start();
  [first, second] = offline.goods.rows?.filter(({ is_fragmented }) => !is_fragmented) ?? [];
});

const stock = async ({ id }: Product) =>
  (await store.first<{ quantity: number }>('SELECT quantity FROM product_company WHERE product_id = ?', [id]))
    ?.quantity;
const salesHere = () => store.all<Row<'sales'>>('SELECT * FROM sales');
const lastProform = async () => (await store.first<Proform>('SELECT * FROM proform ORDER BY id DESC')) as Proform;
const count = () => offline.sale.cart.count;

/** A ticket, which needs no customer. */
function payment(): OfflinePayment {
  // A payment opens on the invoice, index 0 in the list of types, which is refused without a
  // complete customer; index 1 spares the tests that.
  offline.pay();
  const opened = offline.payment as OfflinePayment;
  opened.details.selectType(1);
  return opened;
}

async function finish(paying: OfflinePayment): Promise<void> {
  // payInvoice() checks the payment and opens the last step, as the button does. pay() settles
  // only after its print question, so awaiting it before the answer would never end; Finalizar
  // leaves the print loop at once.
  paying.payInvoice();
  const done = paying.pay();
  await answer('Finalizar');
  await done;
}

describe('what can be sold', () => {
  const listed = async (search = '') => {
    offline.goods.setSearch(search);
    // The rows are read in the background, so they count only once the list shows this very text
    // and is no longer loading; before that they may belong to the previous search.
    await vi.waitFor(() => expect(offline.goods).toMatchObject({ shown: search, loading: false }));
    return offline.goods.rows?.map(({ id }) => id) ?? [];
  };

  it('is what there is in stock, unless the company sells what it lacks', async () => {
    await store.run('UPDATE product_company SET quantity = 0 WHERE product_id = ?', [first.id]);
    await store.run('UPDATE product_company SET is_active = 0 WHERE product_id = ?', [second.id]);
    // This setting decides whether products with quantity 0 are left out. A new sale is made after
    // each change, so that it starts from what the store now holds.
    await store.run('UPDATE setting SET allow_sale_negative_products = 0');
    offline = new OfflineSale(bench.shop.companies[0]);
    expect(await listed()).not.toContain(first.id);
    await store.run('UPDATE setting SET allow_sale_negative_products = 1');
    offline = new OfflineSale(bench.shop.companies[0]);
    expect(await listed()).toContain(first.id);
    expect(await listed()).not.toContain(second.id);
  });

  it('is found by name, brand or code, whatever the letters, and a quote is only a letter', async () => {
    await store.run("UPDATE product SET brand = 'D''Oro [ÑÁÑEZ] 5*' WHERE id = ?", [second.id]);
    // Capitals, accents and outer spaces don't count. [ and * have a meaning in GLOB but must be
    // matched as letters here, while % stands for a run of letters and _ for one, here the quote
    // in D'Oro.
    for (const typed of ['ñáñez', 'nanez ', '[ñá', '5*', 'oro%ñez', 'oro 5*', 'd_oro'])
      expect(await listed(typed)).toEqual([second.id]);
    expect(await listed(first.name.toUpperCase())).toEqual([first.id]);
    expect(await listed(first.code)).toEqual([first.id]);
    expect(await listed("d'o")).toEqual([second.id]);
    expect(await listed("' OR 1 --")).toEqual([]);
    // As a spreadsheet leaves the code that a scanner reads.
    await store.run("UPDATE product SET code = '12345678905' WHERE id = ?", [first.id]);
    // The stored code has lost its leading 0. The first query finds nothing, so readGoods() tries
    // a shorter form that the typed code ends with, 12345678905, and finds the product.
    expect(await listed('012345678905')).toEqual([first.id]);
  });
});

it('sells one more with each tap, as long as there is one', async () => {
  await store.run('UPDATE setting SET allow_sale_negative_products = 0');
  await store.run('UPDATE product_company SET quantity = 2 WHERE product_id = ?', [first.id]);
  offline = new OfflineSale(bench.shop.companies[0]);
  await offline.goods.start();
  // Taken from the new list, because first still has the quantity read before the update.
  const item = offline.goods.rows?.find(({ id }) => id === first.id) as Product;
  // Two are in stock: the first tap makes the line, the second raises it to 2 and the third is
  // refused with the toast below.
  for (let taps = 0; taps < 3; taps += 1) offline.pick(item);
  const [line] = offline.sale.cart.lines;
  expect([offline.sale.cart.lines.length, line.quantity]).toEqual([1, 2]);
  expect(line.total).toBe(2 * Number(line.price));
  expect(lastToast()).toBe('¡No puede agregrar más de este producto!');
});

it('sells one more for what the tile says, and leaves what is in the cart as it was', () => {
  offline.pick(first);
  const held = offline.sale.totals.total;
  const dearer = { ...first, price: Number(first.price) + 350 };
  for (let taps = 0; taps < 2; taps += 1) offline.pick(dearer);
  // The old line keeps its price and its quantity of 1. The first tap at the higher price starts a
  // line of its own, the second raises that one to 2.
  expect(offline.sale.cart.lines.map(({ quantity }) => quantity)).toEqual([1, 2]);
  expect(offline.sale.totals.total - held).toBeCloseTo(2 * dearer.price, 6);
});

it('sells nothing without a price, and says so', async () => {
  await store.run('UPDATE product_company SET price = NULL WHERE product_id = ?', [first.id]);
  await offline.goods.start();
  offline.pick(offline.goods.rows?.find(({ id }) => id === first.id) as Product);
  const told = `¡No se puede vender! / Revise el precio y los impuestos de ${first.name}`;
  expect([count(), lastToast()]).toEqual([0, told]);
});

describe('boxes and fractions', () => {
  // Ten boxes of 12 and 5 loose fractions make 125 fractions in stock, at 100 each. The limits
  // expected below follow from these numbers.
  const open = (negative = 0) => {
    offline.sale.setSetting({ ...offline.sale.setting, allow_sale_negative_products: negative } as never);
    const item = { ...first, quantity: 10, fragments_per_unit: 12, current_fragment_quantity: 5, price_fragment: 100 };
    return new Boxes(offline.sale, item, () => undefined);
  };
  const limit = (most: number) => `¡No puede agregrar más de ${most} de este producto!`;
  const NO_NUMBER = '¡Debe de digitar un valor numérico!';

  // Boxes come off first: 3 leave 7 × 12 + 5 = 89 fractions, so 89 passes and 90 is refused, while
  // 2 boxes leave 101 and 90 fits. Allowing negative stock lifts both limits. A decimal comma is
  // understood, a negative or empty entry is no number, and 0 is valid but adds no line. With a
  // problem in either field nothing is added.
  it.each<[boxes: string, fractions: string, problems: (string | undefined)[], lines: number[], negative?: number]>([
    ['3', '89', [undefined, undefined], [3, 89]],
    ['3', '90', [undefined, limit(89)], []],
    ['2', '90', [undefined, undefined], [2, 90]],
    ['11', '0', [limit(10), undefined], []],
    ['11', '999', [undefined, undefined], [11, 999], 1],
    ['0,5', '0', [undefined, undefined], [0.5]],
    ['-3', '0', [NO_NUMBER, undefined], []],
    ['1', '', [undefined, NO_NUMBER], []],
    ['0', '0', [undefined, undefined], []],
  ])('%s and %s', (boxes, fractions, problems, quantities, negative) => {
    const dialog = open(negative);
    dialog.type('boxes', boxes);
    dialog.type('fractions', fractions);
    // Added twice, as by a double tap: the quantities must be those of one.
    dialog.add();
    dialog.add();
    expect([dialog.problem('boxes'), dialog.problem('fractions')]).toEqual(problems);
    expect(offline.sale.cart.lines.map(({ quantity }) => quantity)).toEqual(quantities);
  });

  it('prices what can be sold, and a new count takes the place of the old', () => {
    const dialog = open();
    dialog.type('boxes', '2');
    dialog.type('fractions', '500');
    // 500 are typed, but with 2 of 10 boxes taken 8 × 12 + 5 = 101 are left, and only these are
    // priced, at 100 each.
    expect(dialog.worth('fractions')).toBe(101 * 100);
    dialog.type('fractions', '1');
    dialog.add();
    // A second dialog for the same product sets the boxes from 2 to 3 instead of adding to them;
    // its 0 fractions leave the line of 1 as it is.
    const again = open();
    again.type('boxes', '3');
    again.type('fractions', '0');
    again.add();
    const { cart } = offline.sale;
    expect(cart.lines.map(({ quantity }) => quantity)).toEqual([3, 1]);
    const full = again.worth('boxes');
    cart.change(cart.lines[0], { discount_percent: 10 });
    expect(again.worth('boxes')).toBeCloseTo(full * 0.9, 6);
  });

  it('tells an exempt customer with a general discount what the cart will ask', () => {
    const { cart, discount } = offline.sale;
    cart.selectCustomer({ id: 5, name: 'ONG', is_exempt: 1 });
    discount.percent = 10;
    const dialog = open();
    dialog.type('boxes', '2');
    dialog.type('fractions', '7');
    const told = dialog.total;
    dialog.add();
    // He is exempt, so no tax is in it: 2 boxes and 7 fractions at their prices, less the general
    // 10 %, rounded to cents.
    const net = 2 * decimal(cart.lines[0].price) + 7 * decimal(cart.lines[1].price_fragment);
    expect([told, offline.sale.charged.total]).toEqual([cents(net * 0.9), told]);
  });
});

describe('the payment', () => {
  beforeEach(() => {
    offline.pick(first);
    offline.pick(second);
  });

  const COMPLETE = '¡Debe de seleccionar un cliente con la información completa!';
  const EXISTING = '¡Para ventas a crédito es requerido seleccionar un cliente existente!';
  it.each<[string, (paying: OfflinePayment) => void, string]>([
    ['too little', ({ tenders }) => tenders.type('cash', '1'), '¡El monto a pagar no puede ser menor al total'],
    ['no amount', ({ tenders }) => tenders.type('cash', 'abc'), '¡Debe de colocar valores correctos!'],
    ['an invoice for nobody', (paying) => paying.details.selectType(0), COMPLETE],
    [
      'credit for a typed name',
      (paying) => {
        // A typed name makes a customer with id 0, whom the company doesn't know; a ticket takes
        // him, credit doesn't.
        paying.selectPaymentType(1);
        paying.typeName('Doña Rosa');
      },
      EXISTING,
    ],
    [
      'a first payment above the total',
      (paying) => {
        paying.buyer.select({ id: 1, name: 'Rosa' });
        paying.selectPaymentType(1);
        // Switching to credit empties the amounts, so the cash is typed after it.
        paying.tenders.type('cash', '999999');
      },
      '¡El pago inicial no puede ser mayor al total',
    ],
    [
      'contingency without a number',
      ({ details }) => details.contingency.toggle(),
      '¡Las facturas por contingencia deben de tener un número de comprobante!',
    ],
  ])('refuses %s', (_case, prepare, told) => {
    const paying = payment();
    prepare(paying);
    paying.payInvoice();
    expect([lastToast(), paying.confirming]).toEqual([told, null]);
  });

  it('stores the sale once for two taps, lowers the stock and starts afresh', async () => {
    const before = await stock(first);
    const paying = payment();
    paying.typeName('Doña Rosa');
    paying.payInvoice();
    // pay() sets busy before it first waits, so the second tap returns at once, and close() does
    // nothing. Without that the sale could be stored twice, or the payment shut while it is being
    // stored.
    void paying.pay();
    void paying.pay();
    paying.close();
    await answer('Finalizar');
    await idle();
    expect(await salesHere()).toMatchObject([{ client_id: null, client_name: 'Doña Rosa', is_paid: 1, is_sync: 0 }]);
    expect(await stock(first)).toBe(Number(before) - 1);
    expect([offline.payment, count(), offline.page]).toEqual([null, 0, 'catalogue']);
  });

  it('leaves nothing half stored, and everything as it was to try again', async () => {
    // Makes a line of the sale fail in the midst of storing it; neither a row in sales nor a
    // lowered stock may remain.
    await store.run(
      "CREATE TRIGGER broken BEFORE INSERT ON sales_item WHEN NEW.product_id > 0 BEGIN SELECT RAISE(ABORT, 'x'); END",
    );
    const before = await stock(first);
    const paying = payment();
    paying.payInvoice();
    await paying.pay();
    expect(lastToast()).toContain('¡Ha sucedido un error inesperado!');
    expect([await salesHere(), await stock(first), count()]).toEqual([[], before, 2]);
    await store.run('DROP TRIGGER broken');
    // The failure has closed the last step and cleared busy, so the same payment goes through from
    // payInvoice() on.
    await finish(paying);
    expect(await salesHere()).toHaveLength(1);
  });

  it('goes no further without the address that the e-mail was switched on for', async () => {
    const paying = payment();
    const { buyer } = paying;
    paying.payInvoice();
    expect(buyer.emails).toBe(false);
    buyer.switchEmail(true);
    // None of these is an address, so pay() stops at validateEmail() before it stores or asks
    // anything, and the last step stays open with the error. The empty text comes again at the
    // end, to see that deleting a wrong address doesn't switch the e-mail off.
    for (const typed of ['', 'rosa@', '']) {
      buyer.setEmail(typed);
      await paying.pay();
      expect([buyer.emails, buyer.emailError, paying.confirming]).toEqual([true, true, 'amount']);
    }
    buyer.setEmail('rosa@correo.cr');
    const done = paying.pay();
    await answer('Finalizar');
    await done;
    expect(await salesHere()).toMatchObject([{ send_email: 1, sended_email: 'rosa@correo.cr' }]);
  });

  it('takes an address typed in the last step for that sale alone', async () => {
    await store.run("UPDATE client SET email = NULL, identification = '1', identification_type = 1");
    const client = (await store.first<Row<'client'>>('SELECT * FROM client')) as Row<'client'>;
    const paying = payment();
    paying.buyer.select(customerOf(client));
    paying.payInvoice();
    paying.buyer.setEmail('otra@correo.cr');
    // Going back restores the customer as he was when the last step opened, without the typed
    // address; the invoice is then refused because he has none.
    paying.cancel();
    paying.details.selectType(0);
    paying.payInvoice();
    expect([lastToast(), paying.confirming, paying.buyer.email]).toEqual([COMPLETE, null, '']);
    expect(paying.buyer.nameError).toBe(true);
    // The payment watches the type of document and takes the mark off the name when it changes.
    paying.details.selectType(1);
    expect(paying.buyer.nameError).toBe(false);
  });

  it('is made in the principal activity unless another is chosen', async () => {
    await store.run('UPDATE company_economic_activity_code SET is_principal = (activity_id = 2)');
    await offline.sync('currencies');
    expect(payment().details.activity?.id).toBe(2);
  });

  it('charges the taxes of the customer who is chosen last', async () => {
    await store.run('UPDATE client SET is_exempt = 1');
    const client = (await store.first<Row<'client'>>('SELECT * FROM client')) as Row<'client'>;
    const paying = payment();
    const taxed = paying.due.total;
    paying.showCustomers();
    paying.clients?.choose(client);
    expect(paying.due.total).toBeLessThan(taxed);
    paying.selectPaymentType(1);
    // A first payment of 10 on credit is stored as initial_payment and the rest as the balance; a
    // balance above 0 makes is_paid 0.
    paying.tenders.type('cash', '10');
    const { total } = paying.due;
    await finish(paying);
    expect(await salesHere()).toMatchObject([
      {
        total,
        total_tax: 0,
        client_id: client.id,
        is_paid: 0,
        initial_payment: 10,
        current_credit_balance: total - 10,
      },
    ]);
  });
});

it('pays a sale that another screen has put together, and tells when there is nothing in it', async () => {
  offline.pick(first);
  const products_invoice = offline.sale.cart.lines.slice();
  const given = { products_invoice, client: { id: 0, name: 'Rosa' }, proform_id: null, discount_percent: 5 };
  const alone = new OfflineSale(offline.company);
  await alone.charge({ ...given, company: offline.company, currency_index: 0 });
  expect(alone.payment?.buyer.customer?.name).toBe('Rosa');
  alone.payment?.details.selectType(1);
  await finish(alone.payment as OfflinePayment);
  const [sale] = await salesHere();
  expect([alone.payment, sale.client_name, sale.discount_percent, Number(sale.discount) > 0]).toEqual([
    null,
    'Rosa',
    5,
    true,
  ]);
  await alone.charge({ ...given, products_invoice: [], company: offline.company, currency_index: 0 });
  expect([alone.payment, lastToast()]).toEqual([null, '¡No hay productos para facturar!']);
});

describe('a proforma', () => {
  const saved = async () => {
    offline.saveProform();
    // saveProform() has put the dialog into offline.window. save() goes on until its print
    // question is answered, so its promise is held while Finalizar is pressed.
    const done = (offline.window as { proform: NewProform }).proform.save();
    await answer('Finalizar');
    await done;
    return lastProform();
  };

  it('comes back as it was saved, quick items too, and is paid with its sale', async () => {
    offline.pick(first);
    offline.showQuickItem();
    await idle();
    const { item } = offline.window as { item: QuickItem };
    item.setName('Flete');
    item.setPrice('1500');
    item.add();
    offline.sale.discount.percent = 10;
    // Read now, because saving clears the sale; the amounts must be the same once the proforma is
    // loaded, its quick item and the 10 % included.
    const before = offline.sale.charged;
    const proform = await saved();
    expect([count(), offline.sale.discount.applies]).toEqual([0, false]);
    await offline.selectProform(proform);
    expect(offline.sale.charged).toEqual(before);
    expect([offline.page, offline.proform_id]).toEqual(['cart', proform.id]);
    await finish(payment());
    expect((await lastProform()).is_paid).toBe(1);
  });

  it('brings its own customer and takes nobody along to the next', async () => {
    const [one, other] = await store.all<Row<'client'>>('SELECT * FROM client ORDER BY id LIMIT 2');
    offline.pick(first);
    const anonymous = await saved();
    offline.pick(first);
    offline.sale.cart.selectCustomer(customerOf(one));
    const named = await saved();
    await offline.selectProform(named);
    expect(offline.sale.cart.customer?.id).toBe(one.id);
    await offline.selectProform(anonymous);
    expect(offline.sale.cart.customer).toBeNull();
    // Chosen by hand while this proforma is loaded, so tapping it again mustn't take him away.
    offline.sale.cart.selectCustomer(customerOf(other));
    await offline.selectProform(anonymous);
    expect(offline.sale.cart.customer?.id).toBe(other.id);
  });

  it('is only shown, as it stands in the cart, when it is tapped there', async () => {
    const [one, other] = await store.all<Row<'client'>>('SELECT * FROM client ORDER BY id LIMIT 2');
    const { cart, discount } = offline.sale;
    offline.pick(first);
    cart.selectCustomer(customerOf(one));
    const proform = await saved();
    await offline.selectProform(proform);
    // Customer and discount now differ from what was saved. Loading the proforma anew would bring
    // back the first customer and no discount.
    cart.selectCustomer(customerOf(other));
    discount.percent = 10;
    offline.showPage('catalogue');
    await offline.selectProform(proform);
    expect([offline.page, cart.customer?.id, discount.percent]).toEqual(['cart', other.id, 10]);
  });

  it('stays in the cart until another tab is opened, which keeps the lines alone, at what was agreed', async () => {
    const [client] = await store.all<Row<'client'>>('SELECT * FROM client LIMIT 1');
    offline.pick(first);
    offline.sale.cart.selectCustomer(customerOf(client));
    const proform = await saved();
    offline.turnTo(PROFORMS);
    await offline.selectProform(proform);
    const held = () => [offline.proform_id, offline.sale.cart.customer?.id, count()];
    // The tab that is already open changes nothing; turning to another one lets go of the proforma
    // and its customer, but keeps the line.
    offline.turnTo(PROFORMS);
    expect(held()).toEqual([proform.id, client.id, 1]);
    offline.turnTo(PRODUCTS);
    expect(held()).toEqual([null, undefined, 1]);
    const { cart } = offline.sale;
    // The catalogue may say 1 by now, but a product in the cart goes on at the price agreed for
    // its line.
    expect(cart.atAgreedPrices({ ...first, price: 1 }).price).toBe(cart.lines[0].real_price);
  });

  it('leaves the cart when it is voided there, and with it the customer that it brought', async () => {
    const made = await newClient('113330333');
    offline.pick(first);
    offline.sale.cart.selectCustomer(customerOf((await clientOf(made)) as Row<'client'>));
    const named = await saved();
    offline.pick(first);
    const anonymous = await saved();
    await offline.selectProform(named);
    // The clients are refreshed while the proforma is loaded. Its customer must still count as
    // brought by it, or he would stay when the anonymous one is loaded.
    await offline.sync('clients');
    expect(offline.sale.cart.customer?.identification).toBe('113330333');
    await offline.selectProform(anonymous);
    expect(offline.sale.cart.customer).toBeNull();
    const proforms = new Proforms(1, offline.proformVoided);
    // The named one is no longer in the cart, so voiding it leaves the line and the loaded number;
    // voiding the loaded one removes both.
    for (const [proform, left] of [
      [named, 1],
      [anonymous, 0],
    ] as const) {
      const voiding = proforms.void(proform);
      press('Anular');
      await voiding;
      expect([count(), offline.proform_id]).toEqual([left, left ? anonymous.id : null]);
    }
  });

  it('goes to its customer, as the open sale does, when his number has changed with an upload', async () => {
    const made = customerOf((await clientOf(await newClient('114440444'))) as Row<'client'>);
    offline.pick(first);
    offline.sale.cart.selectCustomer(made);
    // The row as a list would have read it, with the client number from before the upload.
    const listed = await saved();
    offline.sale.cart.selectCustomer(made);
    // In the meantime somebody else was given the number that he has here.
    const [known] = bench.shop.customers;
    bench.shop.customers.push({ ...known, id: whole(made.id), name: 'Otra', identification: '1' });
    await refreshStore('clients', new Transfer());
    offline.returned({ refresh: 1 });
    // His number on the device is taken in the back end, so he gets the next one there; the
    // identification shows that it is still he.
    const there = { identification: '114440444', id: whole(made.id) + 1 };
    await vi.waitFor(() => expect(offline.sale.cart.customer).toMatchObject(there));
    await offline.selectProform(listed);
    expect(offline.sale.cart.customer).toMatchObject(there);
  });

  it('asks before it takes the place of lines that are nowhere else', async () => {
    offline.pick(first);
    const proform = await saved();
    offline.pick(first);
    offline.pick(second);
    // The two new lines are stored nowhere. Cancelar keeps them; Borrar puts the one line of the
    // proforma in their place.
    for (const [way, left] of [
      ['Cancelar', 2],
      ['Borrar', 1],
    ] as const) {
      const selecting = offline.selectProform(proform);
      press(way);
      await selecting;
      expect(count()).toBe(left);
    }
    await offline.selectProform(proform);
    expect([dialogs.question, offline.proform_id]).toEqual([undefined, proform.id]);
  });

  it('is refused when it was voided or would end before today', async () => {
    await offline.selectProform({ id: 1, is_active: 0 } as Proform);
    expect(lastToast()).toContain('¡La proforma ha sido anulada!');
    offline.pick(first);
    offline.saveProform();
    const { proform } = offline.window as { proform: NewProform };
    proform.form.set('due_date', '2020-01-01');
    await proform.save();
    expect(proform.form.marks.due_date).toContain('La fecha de vencimiento no puede ser menor a la fecha actual');
  });
});

it('keeps a client made on the device for the open sale, also after the clients were brought up to date', async () => {
  offline.showClients();
  const { clients } = offline.window as { clients: Clients };
  await clients.add();
  expect(Object.keys(clients.form.marks)).toEqual(['name', 'type', 'identification', 'email']);
  preferences.set({ permission: [{ slug: 'addcustomer' }] });
  clients.form.load({ name: 'Rosa Mena', type: 0, identification: '112340567', email: 'rosa@correo.cr' });
  // Two taps, of which only one may make a client; the query below must find no second row.
  void clients.add();
  await clients.add();
  await idle();
  // The 0 in the form is a place in the list of types; what the customer gets is the number 1.
  expect(offline.sale.cart.customer).toMatchObject({ name: 'Rosa Mena', identification_type: 1 });
  await offline.sync('clients');
  const [known, ...more] = await store.all<Row<'client'>>("SELECT * FROM client WHERE name = 'Rosa Mena'");
  // The refresh may have given her another id, which the customer in the cart must follow.
  expect([more, offline.sale.cart.customer?.id]).toEqual([[], known.id]);
});

it('corrects or removes a client whom only this device has, also in the cart and in what he has bought', async () => {
  preferences.set({ permission: [{ slug: 'addcustomer' }] });
  const [wrong, other] = [await newClient('1-0777'), await newClient('1-0888')];
  const open = async () => {
    offline.showClients();
    const { clients } = offline.window as { clients: Clients };
    await clients.list.start();
    return clients;
  };
  let clients = await open();
  const row = async (id: number) => (await clientOf(id)) as NonNullable<Awaited<ReturnType<typeof clientOf>>>;
  const known = await store.first<{ id: number }>('SELECT id FROM client WHERE is_new = 0');
  // A client made on this device may be changed, one with is_new 0 may not.
  expect([clients.mayChange(await row(wrong)), clients.mayChange(await row(known?.id ?? 0))]).toEqual([true, false]);
  clients.choose(await row(other));

  clients = await open();
  await store.run('UPDATE client SET identification_type = NULL WHERE id = ?', [wrong]);
  clients.edit(await row(wrong));
  clients.form.set('identification', '107770777');
  clients.form.set('email', 'rosa@correo.cr');
  await clients.add();
  expect(clients.form.marks).toEqual({ type: 'Debe de seleccionar una opción' });
  clients.form.set('type', 1);
  await clients.add();
  expect([clients.tab, (await row(wrong)).identification, offline.sale.cart.customer?.id]).toEqual([
    0,
    '107770777',
    other,
  ]);

  // A proforma and a credit sale, payment_type_id 2, that hasn't been synchronized. The credit
  // sale holds the client back: removing him is refused without a question until the sale is
  // turned into one paid at once.
  await store.run('INSERT INTO proform (client_id, client_name) VALUES (?, ?)', [other, 'Rosa']);
  await store.run(
    'INSERT INTO sales (client_id, payment_type_id, is_active, is_sync, client_name) VALUES (?, 2, 1, 0, ?)',
    [other, 'Rosa'],
  );
  await clients.remove(await row(other));
  expect(lastToast()).toContain('facturas a crédito sin sincronizar');
  await store.run('UPDATE sales SET payment_type_id = 1');
  const removing = clients.remove(await row(other));
  await answer('Eliminar');
  await removing;
  expect([await clientOf(other), offline.sale.cart.customer]).toEqual([undefined, null]);
  // Both documents keep the name and lose the number, which would lead to nobody.
  for (const table of ['sales', 'proform']) {
    expect(await store.first(`SELECT client_id, client_name FROM ${table}`)).toEqual({
      client_id: null,
      client_name: 'Rosa',
    });
  }
});

it('asks before the cart is emptied, and before it is left', async () => {
  offline.sale.cart.nameCustomer('Doña Flor');
  offline.sale.discount.percent = 10;
  // With no lines there is nothing to ask about, but a customer and a discount left over are still
  // cleared.
  await offline.clear();
  const { cart, discount } = offline.sale;
  expect([lastToast(), cart.customer, discount.applies]).toEqual(['¡La factura esta vacía!', null, false]);
  offline.pick(first);
  const cleared = offline.clear();
  press('Cancelar');
  await cleared;
  expect(count()).toBe(1);
  void offline.leave();
  expect(dialogs.question?.title).toBe('¿Está seguro de salir de facturación?');
  press('Salir');
  await idle();
  expect(bench.moves.at(-1)?.[0]).toBe('replace home');
});

it('charges at the new rate as soon as the currencies are here', async () => {
  offline.pick(first);
  const dollars = offline.sale.money.currencies.findIndex(({ is_selected }) => !is_selected);
  // Changes the store alone, behind the open sale. Refreshing the printers must not touch its
  // rate; refreshing the currencies brings those of the back end, so the rate expected at the end
  // is theirs and not 3.
  await store.run('UPDATE company_currency SET exchange_rate = 3, is_selected = NOT is_selected');
  await offline.sync('printers');
  expect(offline.sale.money.rate).toBe(1);
  await offline.sync('currencies');
  offline.sale.money.select(dollars);
  expect(offline.sale.money.rate).toBe(Number(bench.shop.currencies[dollars].exchange_rate));
});
