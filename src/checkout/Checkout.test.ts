/*
 * Drives Checkout as a cashier would, against a test back end, and checks what it tells him, what
 * it sends and what ends up registered. Sales come first: refusals, amounts, currency, dates and
 * the buyer, then the cases where an answer is lost, late or wrong and the next try must not bill
 * twice. Payments on credit sales follow with the same concerns. A payment stays pending until its
 * dialogs are answered, so tests start pay(), press the buttons and only then await it. The shop's
 * records outlast a single checkout, so sales are counted as differences and changed records are
 * mostly put back.
 */
import { autorun } from 'mobx';
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { currenciesOf } from '../../backend/currencies';
import { stamp } from '../../backend/saleRecord';
import { idle, lastToast, press, testBackend } from '../../backend/testing';
import type { Customer } from '../api/pos';
import { dialogs } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import type { SaleCheckout } from '../sale/CheckoutRequest';
import { Checkout } from './Checkout';
import { creditRequest, saleRequest, taxedLine } from './testRequest';

const bench = testBackend();
vi.spyOn(console, 'log').mockImplementation(() => {});

/**
 * Replaces the whole list of permissions: allow() without arguments leaves the cashier none.
 */
const allow = (...slugs: string[]) => preferences.set({ permission: slugs.map((slug) => ({ slug })) });
const sent = () => bench.requests.map(({ path }) => path);
const WARNING = '¡Advertencia! / ';
/**
 * Told whenever the answer doesn't settle whether the sale exists. A clear refusal has its own
 * text.
 */
const IN_DOUBT = 'No se sabe si la venta quedó registrada. Toque "Facturar" de nuevo para revisarla';

beforeAll(() => bench.signIn());
beforeEach(() => allow('addcustomer'));

const sale = (changes?: Partial<SaleCheckout>) => new Checkout(saleRequest(bench, changes));
/**
 * An id of 0 makes the buyer a typed name, not a stored customer.
 */
const nobody: Customer = { id: 0, name: 'Doña Flor' };

describe('a sale that can not be paid is refused with its reason', () => {
  const missing = '¡Para ventas a crédito es requerido seleccionar un cliente existente!';
  // Each case acts on a fresh checkout and names the reason expected. The usual cart is 2900 plus
  // 377 of taxes, 3277 in all, so 3276.99 is one cent short.
  it.each<[string, (checkout: Checkout) => void, told: string, Partial<SaleCheckout>?]>([
    [
      'no economic activity',
      () => undefined,
      '¡Debe de seleccionar la actividad económica en la configuración de factura electrónica!',
      { economic_activity: [] },
    ],
    ['too little', ({ tenders }) => tenders.type('cash', '3276.99'), '¡El monto a pagar no puede ser menor al total'],
    ['nothing ticked', ({ tenders }) => tenders.toggle('cash'), '¡El monto a pagar no puede ser menor al total'],
    ['no number', ({ tenders }) => tenders.type('cash', '4000a'), '¡Debe de colocar valores correctos!'],
    [
      'a negative amount beside a large one',
      ({ tenders }) => {
        // Together -50 and 9000 make 8950, more than the total, so a check of the sum alone would
        // let this pass.
        tenders.type('cash', '-50');
        tenders.toggle('card');
        tenders.type('card', '9000');
      },
      '¡Debe de colocar valores correctos!',
    ],
    [
      'a contingency invoice without its number',
      ({ details }) => details.contingency.toggle(),
      '¡Las facturas por contingencia deben de tener un número de comprobante!',
    ],
    ['credit for nobody', ({ selectPaymentType }) => selectPaymentType(1), missing],
    ['credit for a typed name', ({ selectPaymentType }) => selectPaymentType(1), missing, { customer: nobody }],
    [
      'credit for the empty customer of a document',
      ({ selectPaymentType }) => selectPaymentType(1),
      missing,
      { customer: { id: null, name: null } as unknown as Customer },
    ],
    [
      'a first payment above the total',
      ({ selectPaymentType, tenders }) => {
        selectPaymentType(1);
        // One cent above the 3277 owed. A first payment has the total as its upper limit, where a
        // cash sale has it as its lower one.
        tenders.type('cash', '3277.01');
      },
      '¡El pago inicial no puede ser mayor al total',
      { customer: { id: 1002, name: 'Hotel' } },
    ],
    [
      'an instalment that is no number',
      ({ selectPaymentType, plan }) => {
        selectPaymentType(1);
        plan.setInstalment('12,5,3');
      },
      '¡Debe de colocar valores correctos!',
      { customer: { id: 1002, name: 'Hotel' } },
    ],
  ])('%s', (_case, act, told, changes) => {
    const checkout = sale(changes);
    act(checkout);
    checkout.payInvoice();
    // `confirming` still null shows that the refusal came before the confirmation was opened.
    expect([lastToast(), checkout.confirming]).toEqual([WARNING + told, null]);
  });
});

it('asks for what an electronic invoice must know of its customer', () => {
  // The address is a single blank, which Buyer trims to nothing, so the customer isn't complete
  // although each field is filled.
  const checkout = sale({
    customer: { id: 5, name: 'Hotel', identification_type: 2, identification: '3101', email: ' ' },
  });
  checkout.details.selectType(0);
  checkout.payInvoice();
  expect([checkout.picker, checkout.confirming]).toEqual(['form', null]);
  checkout.hideCustomers();
  // Without the permission the form can't be offered, so the same gap now ends in a message and
  // the picker stays closed.
  allow();
  checkout.payInvoice();
  expect([checkout.picker, lastToast()]).toEqual([
    null,
    `${WARNING}¡No tienes permisos para agregar o editar un cliente!`,
  ]);
  checkout.selectCustomer({ ...(checkout.buyer.customer as Customer), email: 'pagos@hotel.cr' });
  checkout.payInvoice();
  expect(checkout.confirming).toBe('amount');
});

it('offers what is due to the cent, whatever the cart', () => {
  // Runs from 7.77 up to 2656.46, in steps that give many different cents.
  const prices = Array.from({ length: 200 }, (_, position) => 7.77 + position * 13.31);
  const refused = prices.filter((price, position) => {
    const discount_percent = position % 2 ? 10 : 0;
    // Dividing by 1.13 and by the count leaves unit prices with long fractions, whose lines come
    // to about `price` with taxes before the discount. Such carts show whether the offered amount
    // and the total are rounded alike.
    const lines = [1, 2, 3].map((count) =>
      taxedLine(bench.shop, count, count, { price: price / 1.13 / count, discount_percent }),
    );
    const checkout = sale({ product_list: lines });
    checkout.payInvoice();
    // Nothing was typed, so a refusal here would mean that the checkout's own offer falls short of
    // its own total.
    return checkout.confirming === null;
  });
  expect(refused).toEqual([]);
});

it('shows amounts alone in a currency without a symbol', () => {
  const [colon] = bench.shop.currencies;
  const { due } = sale({ currencies: [{ ...colon, symbol: null as unknown as string }] });
  // trim drops whatever blank is left where the symbol would stand.
  expect(due.show(1150).trim()).toBe('1,150.00');
});

it('another currency and back: the same total and the same amounts as typed, to the cent', () => {
  // 100.034 and its taxes of 13.00442: on the receipt 100.03 and 13.01.
  const { due, tenders, plan, setCurrency } = sale({
    product_list: [taxedLine(bench.shop, 1, 1, { price: 100.034 })],
  });
  const before = due.show(due.total);
  tenders.type('cash', '5000');
  plan.setInstalment('250');
  setCurrency(1);
  expect([tenders.amount('cash'), plan.instalment]).toEqual(['9.80', '0.49']);
  // 5000 and 250 read 9.80 and 0.49 in the other currency. On the way back the typed text has to
  // return as it was, '5000' and not a newly formatted amount.
  setCurrency(0);
  expect([before, due.show(due.total)]).toEqual(['₡ 113.04', '₡ 113.04']);
  expect([tenders.amount('cash'), plan.instalment]).toEqual(['5000', '250']);
});

it('is dated by the moment of the payment, where the company is, unless somebody has chosen a day', () => {
  // Two minutes before midnight at the company. Only Date is faked, so real timers go on working.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-31T23:58:00-06:00') });
  const zone = process.env.TZ;
  // In Tokyo it is already 14:58 on 1 January, so a date taken from the device's own zone would be
  // a day ahead.
  process.env.TZ = 'Asia/Tokyo';
  try {
    const { details } = sale();
    const seen: string[] = [];
    // Keeps the date observed while the clock moves. Time passing isn't a change that MobX sees,
    // so `seen` gets a single entry, while the moment asked for afterwards must still come from
    // the clock.
    const end = autorun(() => seen.push(details.date));
    details.contingency.toggle();
    vi.setSystemTime(new Date('2027-01-01T00:01:00-06:00'));
    expect([seen, details.moment, details.contingency.date]).toEqual([
      ['2026-12-31'],
      '2027-01-01 00:01:00',
      '2027-01-01',
    ]);
    // A chosen day replaces the date alone; the time of day still comes from the clock.
    details.setDate('2026-12-30');
    expect(details.moment).toBe('2026-12-30 00:01:00');
    end();
  } finally {
    process.env.TZ = zone;
    vi.useRealTimers();
  }
});

it('what nobody sees any more counts no more', () => {
  const checkout = sale();
  checkout.selectPaymentType(1);
  checkout.plan.setInstalment('12,5,3');
  // Leaving credit clears the instalment. Otherwise the text that is no number would stay behind
  // in a field that is no longer shown.
  checkout.selectPaymentType(0);
  expect(checkout.plan.instalment).toBe('');
});

it('a name rubbed out to be corrected leaves its customer and his exemption; a typed one is nobody without it', () => {
  const told = vi.fn();
  const customer = { id: 1002, name: 'Hotel', is_exempt: 1 };
  const { buyer, due } = sale({ customer, selectCustomer: told });
  // The name is empty for a moment, but the id and the exemption have to survive it. The total of
  // 2900 is the 3277 without its 377 of taxes.
  buyer.setName('');
  buyer.setName('Hotel Río');
  expect([buyer.customer, due.total]).toEqual([{ ...customer, name: 'Hotel Río' }, 2900]);
  expect(told.mock.calls[0]).toEqual([{ ...customer, name: '' }]);
  const typed = sale({ customer: nobody }).buyer;
  // With an id of 0 the name was all there was, so rubbing it out leaves no customer.
  typed.setName('');
  expect(typed.customer).toBeNull();
});

it('a wrong address stops the sale, an empty one does not', async () => {
  // A blank is a non-empty string, so it is validated and fails. The empty string set below skips
  // validation: `emails` is false for a blank, so setEmail doesn't start to insist on an address.
  const checkout = sale({ customer: { ...nobody, email: ' ' } });
  await checkout.pay();
  expect([checkout.buyer.emailError, sent()]).toEqual([true, []]);
  checkout.buyer.setEmail('');
  const paid = checkout.pay();
  // waitFor repeats the press until the button is there. The payment can't be awaited before that,
  // since it ends only with this dialog.
  await vi.waitFor(() => press('Finalizar'));
  await paid;
});

describe('one sale is one sale', () => {
  const registered = () => bench.shop.sales.length;
  const finished = vi.fn();
  const closed = vi.fn();
  const open = () => sale({ closePayInvoice: finished, close: closed });
  // The two mocks are shared by all tests of this block, so their calls are cleared before each
  // one.
  beforeEach(() => {
    finished.mockClear();
    closed.mockClear();
  });

  it('however often and wherever it is tapped, until it is finished', async () => {
    const before = registered();
    // The delay keeps the request unanswered while the taps below arrive.
    bench.trouble.push({ path: 'sales/addSale', delay: 60 });
    const checkout = open();
    const taps = [checkout.pay(), checkout.pay()];
    checkout.payInvoice();
    checkout.cancel();
    checkout.close();
    await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Factura realizada con éxito!'));
    // The sale is registered by now but its dialog is still open, and neither another payment nor
    // closing may get through.
    checkout.payInvoice();
    checkout.close();
    await checkout.pay();
    press('Finalizar');
    await Promise.all(taps);
    await checkout.pay();
    expect([registered() - before, finished.mock.calls, closed.mock.calls]).toEqual([1, [[false]], []]);
  });

  it.each([
    ['the back end fails', { answer: 'error' as const }, `¡Ha sucedido un error inesperado! / ${IN_DOUBT}`],
    ['there is no connection', { answer: 'drop' as const }, `¡Error de conexión! / ${IN_DOUBT}`],
    ['a page comes back', { answer: 'html' as const }, `¡Ha sucedido un error inesperado! / ${IN_DOUBT}`],
  ])('kept with all its values when %s, and sent by the next try', async (_case, trouble, told) => {
    const before = registered();
    // `times: 1` spoils only the first request, so the second try reaches the back end
    // undisturbed.
    bench.trouble.push({ path: 'sales/addSale', times: 1, ...trouble });
    const checkout = open();
    checkout.tenders.type('cash', '5000');
    await checkout.pay();
    expect([lastToast(), checkout.busy, checkout.tenders.amount('cash')]).toEqual([told, false, '5000']);
    const paid = checkout.pay();
    await vi.waitFor(() => press('Finalizar'));
    await paid;
    expect([registered() - before, finished.mock.calls.length]).toEqual([1, 1]);
  });

  // false, null and '' all turn into 0 when converted to a number, so a loose comparison would
  // take them for a refusal. Only 0 and '0' may count, because a refusal tells the cashier that
  // nothing was registered.
  it.each([
    [0, true],
    ['0', true],
    [false, false],
    [null, false],
    ['', false],
    [-1, false],
    [{ message: 'Too Many Attempts.' }, false],
  ])('refused by a plain 0 alone: after %j the app knows, %s', async (value, knows) => {
    const ask = globalThis.fetch;
    // Only the answer to addSale is made up, and the request never reaches the back end; every
    // other call goes through.
    globalThis.fetch = async (url, options) =>
      String(url).includes('sales/addSale') ? new Response(JSON.stringify(value)) : ask(url, options);
    await open()
      .pay()
      .finally(() => {
        globalThis.fetch = ask;
      });
    expect(lastToast()).toBe(
      knows ? `${WARNING}¡Error al facturar!\nIntente nuevamente` : `¡Ha sucedido un error inesperado! / ${IN_DOUBT}`,
    );
    // After the others it has looked for the sale.
    expect(sent().at(-1)).toBe(knows ? 'cash/getCashStatus' : 'sales/getSales');
  });

  it('found at once when it was registered, and only its answer was an error', async () => {
    const before = registered();
    const ask = globalThis.fetch;
    globalThis.fetch = async (url, options) => {
      // The real request runs first, so the sale does get registered, and only then is its answer
      // swapped for an error page.
      const answer = await ask(url, options);
      return String(url).includes('sales/addSale') ? new Response('<html>504</html>') : answer;
    };
    const paid = open().pay();
    // The question comes within the same pay(): the checkout has looked for the sale by itself,
    // without a second tap.
    await vi.waitFor(() => press('Sí, es la misma'));
    globalThis.fetch = ask;
    await vi.waitFor(() => press('Finalizar'));
    await paid;
    expect(registered() - before).toBe(1);
  });

  it.each([
    ['', 1, 'ábrala para continuar'],
    [', and another one is open', 2, 'cobre de nuevo: hay otra abierta'],
  ])('refused with the reason when somebody has closed the register meanwhile%s', async (_case, other, next) => {
    const { registers } = bench.shop;
    const [register] = registers;
    // A changed copy takes the place of the register, so the original can be put back untouched.
    // State 1 is closed; the added register is closed too in the first case and open, with 2, in
    // the second.
    registers[0] = { ...register, state: 1 };
    registers.push({ ...register, id: 77, state: other });
    const checkout = open();
    await checkout.pay();
    // Undone before the expectations, so that a failure there doesn't leave the register closed
    // for later tests.
    registers.pop();
    registers[0] = register;
    const told = `¡La caja se cerró mientras cobraba! / Regrese con "Atras" y ${next}`;
    expect([lastToast(), checkout.busy]).toEqual([told, false]);
  });

  it.each([
    ['even after the app was ended', 0, 0],
    ['80 hours later', 80, 0],
    ['on a clock that is days ahead', 0, 120],
  ])('found again when only its answer was lost, %s', async (_case, later, ahead) => {
    const before = registered();
    // Its own sale has taken the document off the list: that is no reason to say that somebody else has billed it.
    const isCurrent = vi.fn(async () => registered() === before);
    const openDocument = () => sale({ closePayInvoice: finished, close: closed, isCurrent });
    bench.trouble.push({ path: 'sales/addSale', answer: 'lost', times: 1 });
    const first = openDocument();
    await first.pay();
    first.close();
    // The second checkout shares no object with the first, so what it knows of the lost try has to
    // come from the stored preferences.
    preferences.reload();
    const hour = 60 * 60 * 1000;
    // A clock 120 hours ahead is imitated from the other side: the registered sale is dated five
    // days back. In the other cases `ahead` is 0 and the date is that of now.
    Object.assign(bench.shop.sales.at(-1) ?? {}, { date: stamp(new Date(Date.now() - ahead * hour)) });
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + later * hour });
    const paid = openDocument().pay();
    await vi.waitFor(() => press('Sí, es la misma'));
    await vi.waitFor(() => press('Finalizar'));
    await paid.finally(() => vi.useRealTimers());
    // Nobody waits for the electronic document.
    await idle();
    // One call to isCurrent in two payments: the second try recognises its own sale without asking
    // whether the document is still open.
    expect([registered() - before, isCurrent.mock.calls.length]).toEqual([1, 1]);
    expect(sent()).toContain('pos/sendSaleElectronicBilling');

    // The same goods for the next customer are another sale, and nothing is asked.
    const next = open().pay();
    await vi.waitFor(() => press('Finalizar'));
    await next;
    expect(registered() - before).toBe(2);
  });

  it.each([
    ['refused', 'error' as const, 'quedó sin documento electrónico! / Envíelo desde "Re-envio de facturas"'],
    ['not answered', 'lost' as const, 'pudo quedar sin documento electrónico! / Revísela en "Re-envio de facturas"'],
  ])('kept when its electronic document is %s, and the cashier hears where that is sent again', async (...given) => {
    const [, answer, told] = given;
    const before = registered();
    bench.trouble.push({ path: 'pos/sendSaleElectronicBilling', answer });
    const checkout = open();
    // Noted before the payment, because the message has to quote the amount of this sale.
    const total = checkout.due.show(checkout.due.total);
    const paid = checkout.pay();
    await vi.waitFor(() => press('Finalizar'));
    await paid;
    await idle();
    expect([registered() - before, finished.mock.calls.length, lastToast()]).toEqual([
      1,
      1,
      `¡La factura de ${total} ${told}`,
    ]);
  });

  it('not waited for without end, and found when it was registered after that', async () => {
    const before = registered();
    const checkout = open();
    // Only the timers are faked, so a minute can pass at once while the dates stay real.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    try {
      bench.trouble.push({ path: 'sales/addSale', delay: 90_000, times: 1 });
      const paid = checkout.pay();
      // The request has to be out before the clock is moved, or its time limit would not be
      // running yet.
      await vi.waitUntil(() => sent().includes('sales/addSale'));
      // 65 seconds are past the checkout's patience but short of the 90 that the answer takes.
      vi.advanceTimersByTime(65_000);
      await paid;
      expect([lastToast(), checkout.busy]).toEqual([
        `¡La respuesta está tardando más de lo normal! / ${IN_DOUBT}`,
        false,
      ]);
      // Neither is the look for it.
      bench.trouble.push({ path: 'sales/getSales', delay: 90_000, times: 1 });
      const looked = checkout.pay();
      await vi.waitUntil(() => sent().includes('sales/getSales'));
      vi.advanceTimersByTime(65_000);
      await looked;
      // By now 130 seconds have passed in all, so the first request, delayed by 90, has been
      // registered after the checkout gave up on it.
      expect([checkout.busy, registered() - before]).toEqual([false, 1]);
    } finally {
      vi.useRealTimers();
    }
    const again = checkout.pay();
    await vi.waitFor(() => press('Sí, es la misma'));
    await vi.waitFor(() => press('Finalizar'));
    await again;
    expect(registered() - before).toBe(1);
  });

  const hotel = { id: 1002, name: 'Hotel', identification_type: 2, identification: '3101', email: 'a@hotel.cr' };
  // The last column lists the lines that the question must show, each with what was registered
  // and, in brackets, what is entered now.
  it.each<[string, Partial<SaleCheckout>, (checkout: Checkout) => void, corrections: string[]]>([
    ['nothing', {}, () => undefined, []],
    [
      'the payment and the customer',
      { customer: hotel },
      ({ tenders }) => tenders.toggle('card'),
      ['Cliente: ninguno (ahora Hotel)', 'Pago: Efectivo (ahora Tarjeta)'],
    ],
    [
      'a part of the payment and a name',
      { customer: nobody },
      ({ tenders }) => {
        tenders.toggle('card');
        tenders.type('card', '1000');
        // Ticking the card takes off cash that nobody typed, as the case above shows, so cash is
        // ticked again here. Of the 5000 typed only 2277 counts as payment, which is 3277 less the
        // 1000 by card.
        tenders.toggle('cash');
        tenders.type('cash', '5000');
      },
      [
        'Cliente: ninguno (ahora Doña Flor, solo el nombre)',
        'Pago: Efectivo (ahora Efectivo ₡ 2,277.00 y Tarjeta ₡ 1,000.00)',
      ],
    ],
    [
      'cash for credit, and its document',
      { customer: hotel },
      ({ selectPaymentType, plan, details }) => {
        selectPaymentType(1);
        plan.setPayDate(1);
        details.selectType(0);
      },
      [
        'Cliente: ninguno (ahora Hotel)',
        'Pago: Efectivo (ahora Crédito)',
        'Documento: Tiquete Electrónico (ahora Factura Electrónica)',
      ],
    ],
    ['the currency', {}, ({ setCurrency }) => setCurrency(1), ['Total: ₡ 3,277.00 (ahora $ 6.43)']],
  ])('and who has corrected %s since knows before he answers what is registered', async (...given) => {
    const [, changes, correct, corrections] = given;
    const before = registered();
    bench.trouble.push({ path: 'sales/addSale', answer: 'lost', times: 1 });
    // This registers the sale that the others are compared with: no customer, cash, a ticket, ₡
    // 3,277.00. Only its answer is lost.
    await open().pay();
    const again = sale({ closePayInvoice: finished, ...changes });
    correct(again);
    const paid = again.pay();
    await vi.waitFor(() => expect(dialogs.question?.message).toContain(', sin cliente, de contado, por ₡ 3,277.00: '));
    const [, told = ''] = dialogs.question?.message.split('Se envió con otros datos:\n') ?? [];
    // The last line is the question itself and is cut off. Without corrections the heading is
    // missing, `told` is '' and the list comes out empty.
    expect(told.split('\n').slice(0, -1)).toEqual(corrections);
    press(corrections.length > 0 ? 'Sí, queda como se registró' : 'Sí, es la misma');
    await vi.waitFor(() => press('Finalizar'));
    await paid;
    expect(registered() - before).toBe(1);
    await idle();
    // The document is that of the registered sale too.
    const body = bench.requests.findLast(({ path }) => path === 'pos/sendSaleElectronicBilling')?.body;
    // The ticket goes out even where an invoice was chosen on the second try, because the document
    // has to match the registered sale.
    expect(body).toMatchObject({ doc_type: 4 });
  });

  it('and the cashier may say that it is another one, once for all tries of that', async () => {
    const before = registered();
    const ofThree = () => sale({ product_list: [taxedLine(bench.shop, 3, 3)] });
    bench.trouble.push({ path: 'sales/addSale', answer: 'lost', times: 1 });
    await ofThree().pay();
    // Unlike 'lost', 'drop' leaves nothing registered: this try fails before there is a second
    // sale.
    bench.trouble.push({ path: 'sales/addSale', answer: 'drop', times: 1 });
    const other = ofThree();
    const failed = other.pay();
    await vi.waitFor(() => press('No, facturar otra'));
    await failed;
    // The answer given above still holds for this checkout, so the payment goes straight to its
    // final dialog. With the lost sale that makes two.
    const paid = other.pay();
    await vi.waitFor(() => press('Finalizar'));
    await paid;
    expect(registered() - before).toBe(2);

    // Whose sale it is comes back, and is not billed again.
    const back = ofThree().pay();
    await vi.waitFor(() => press('Sí, es la misma'));
    await vi.waitFor(() => press('Finalizar'));
    await back;
    expect(registered() - before).toBe(2);
  });

  it('and is sent again at once when he says so after a page of errors', async () => {
    const before = registered();
    bench.trouble.push({ path: 'sales/addSale', answer: 'garbled', times: 1 });
    const paid = sale({ product_list: [taxedLine(bench.shop, 4, 4)] }).pay();
    // After this answer the same pay() sends the sale once more. Two are registered, the garbled
    // one and this one, and no error is shown.
    await vi.waitFor(() => press('No, facturar otra'));
    await vi.waitFor(() => press('Finalizar'));
    await paid;
    expect([registered() - before, lastToast()]).toEqual([2, '']);
  });
});

describe('a customer whom the office changes while he pays', () => {
  const choose = () => {
    // The checkout gets a copy, while `stored` is the shop's own record. Changing that one is what
    // the office does behind the cashier's back.
    const customer = { ...bench.shop.customers[2], is_exempt: 0 };
    return { checkout: sale({ customer }), stored: bench.shop.customers[2] };
  };
  const payAgain = async (checkout: Checkout) => {
    const paid = checkout.pay();
    await vi.waitFor(() => press('Finalizar'));
    await paid;
  };

  it('pays no taxes once he is exempt', async () => {
    const { checkout, stored } = choose();
    stored.is_exempt = 1;
    // Stops without registering anything: the total fell from 3277 to 2900, and the cashier has to
    // see it before he taps again.
    await checkout.pay();
    expect([lastToast(), checkout.due.total]).toEqual([
      '¡Los impuestos del cliente han cambiado! / Revise el total y toque "Facturar" de nuevo',
      2900,
    ]);
    await payAgain(checkout);
    stored.is_exempt = 0;
    expect(bench.shop.sales.at(-1)).toMatchObject({ client_id: stored.id, total: 2900 });
  });

  it('is only a name once he is deleted, or saved anew for an invoice', async () => {
    const { checkout, stored } = choose();
    // The third customer is taken out here and put back at the same index below, since `choose`
    // finds him by position.
    bench.shop.customers.splice(2, 1);
    checkout.details.selectType(0);
    await checkout.pay();
    expect([lastToast(), checkout.picker]).toEqual([expect.stringContaining('¡El cliente ya no existe!'), 'form']);
    checkout.hideCustomers();
    // A ticket needs no complete customer, so the sale may go on with id 0 and the name alone.
    checkout.details.selectType(1);
    await payAgain(checkout);
    bench.shop.customers.splice(2, 0, stored);
    expect(bench.shop.sales.at(-1)).toMatchObject({ client_id: 0, client_name: stored.name });
  });
});

describe('a payment on a credit sale', () => {
  // The invoice owes 1114.61, so 1114.62 is the smallest amount above it. Text that is no number
  // is refused without a message.
  it.each([
    ['nothing', '0', `${WARNING}¡El monto a abonar no puede ser menor a ₡0`],
    ['a cent too much', '1114.62', `${WARNING}¡No puede realizar un abono mayor al saldo!`],
    ['no number', 'x', ''],
  ])('refuses %s', (_case, amount, told) => {
    const checkout = new Checkout(creditRequest(bench));
    checkout.tenders.type('cash', amount);
    checkout.payInvoice();
    expect([lastToast(), checkout.confirming]).toEqual([told, null]);
  });

  it('begins with the agreed amount, and two tenders may pay all of it', () => {
    const invoice = { sale_id: 1, sale_current_credit_balance: '1114.61', sale_balance_payment: '500.00' };
    const agreed = new Checkout(creditRequest(bench, { invoice }));
    expect([agreed.tenders.amount('cash'), agreed.due.total, agreed.tenders.balance]).toEqual(['500', 1114.61, 614.61]);
    // The agreed 500 is more than the 114.61 still owed, so the offer stops at the balance.
    const last = new Checkout(creditRequest(bench, { invoice: { ...invoice, sale_current_credit_balance: '114.61' } }));
    expect([last.tenders.amount('cash'), last.tenders.balance]).toEqual(['114.61', 0]);
    const checkout = new Checkout(creditRequest(bench));
    expect([checkout.tenders.isTicked('cash'), checkout.tenders.amount('cash')]).toEqual([true, '']);
    checkout.tenders.type('cash', '1097.69');
    // A newly ticked tender is offered what is left: 1114.61 less 1097.69 is 16.92.
    checkout.tenders.toggle('card');
    expect(checkout.tenders.amount('card')).toBe('16.92');
    checkout.payInvoice();
    expect([checkout.confirming, checkout.tenders.balance]).toEqual(['amount', 0]);
  });

  it('goes out whole, and is not recorded twice when its answer was lost', async () => {
    const customer = bench.shop.customers[1];
    const credit = sale({ customer });
    credit.selectPaymentType(1);
    const sold = credit.pay();
    await vi.waitFor(() => press('Finalizar'));
    await sold;
    const owed = bench.shop.sales.at(-1);
    const finished = vi.fn();
    // Opens a new checkout for the same invoice each time. Without an amount, ticking the card
    // moves the agreed 1000 there; with one, it is paid in cash.
    const pay = async (sale_current_credit_balance = '3277.00', amount = '') => {
      const invoice = { sale_id: owed?.id ?? 0, sale_current_credit_balance, sale_balance_payment: '1000.00' };
      const checkout = new Checkout(creditRequest(bench, { invoice, closePayInvoice: finished }));
      if (amount) checkout.tenders.type('cash', amount);
      else checkout.tenders.toggle('card');
      checkout.tenders.setReference('card', '4821');
      await checkout.pay();
      return checkout;
    };
    bench.trouble.push({ path: 'sales/addSaleCredit', answer: 'lost', times: 1 });
    const lost = await pay();
    expect(bench.requests.at(-1)?.body).toEqual({
      sale_id: owed?.id,
      last_balance: 3277,
      new_balance: 2277,
      payment: 1000,
      payment_type: 1,
      cash_id: 1,
      observations: '',
      date: credit.details.date,
      is_paid_with_cash: 0,
      paid_with_cash: 0,
      is_paid_with_credit_card: 1,
      paid_with_credit_card: '1000',
      credit_card: '4821',
      payed_with_transaction: 0,
      paid_with_transaction: 0,
      transaction_reference: '',
      payed_with_check: 0,
      paid_with_check: 0,
      check_reference: '',
      currency_id: 29,
      currency_exchange: '1.00',
    });
    expect(finished).not.toHaveBeenCalled();
    // The list below shows what is owed by now.
    lost.close();
    expect(finished).toHaveBeenCalledOnce();
    finished.mockClear();
    const again = pay();
    await vi.waitFor(() => press('Sí, es el mismo'));
    // Its receipt is still wanted.
    await vi.waitFor(() => press('Compartir'));
    await vi.waitFor(() => press('Finalizar'));
    await again;
    // The receipt is that of the payment already recorded. The newest payment stands first in the
    // list.
    expect(bench.requests.at(-1)?.body).toMatchObject({ sale_id: owed?.payments[0].id, pay_type: 2 });
    expect([owed?.payments.length, finished.mock.calls]).toEqual([1, [[false]]]);

    // Lost again. What is typed next is another payment, and begins at the balance that the lost one left.
    bench.trouble.push({ path: 'sales/addSaleCredit', answer: 'lost', times: 1 });
    await pay('2277.00');
    // The balance passed in is out of date: the lost payment has brought 2277 down to 1277. Taking
    // 300 from that leaves the 977 expected below.
    const next = pay('2277.00', '300');
    await vi.waitFor(() => expect(dialogs.question?.message).toContain('con Tarjeta (ahora Efectivo)'));
    press('No, abonar ₡ 300.00 más');
    await vi.waitFor(() => press('Finalizar'));
    await next;
    expect(owed?.payments.map(({ new_balance }) => Number(new_balance))).toEqual([977, 1277, 2277]);
  });

  it('goes out at the rate of the day, however old the list is that it began from', async () => {
    const owed = bench.shop.sales.findLast(({ company_id, balance }) => company_id === 1 && balance > 100);
    const invoice = { sale_id: owed?.id, sale_current_credit_balance: owed?.balance };
    const checkout = new Checkout(creditRequest(bench, { invoice, currency_index: 1 }));
    const [, dollar] = currenciesOf(bench.shop, 1);
    // Changed after the checkout was made, so the rate it began with is already old when the
    // payment goes out.
    dollar.exchange_rate = '0.0018';
    checkout.tenders.type('cash', '100');
    const paid = checkout.pay();
    await vi.waitFor(() => press('Finalizar'));
    await paid;
    const body = bench.requests.find(({ path }) => path === 'sales/addSaleCredit')?.body;
    expect(body).toMatchObject({ currency_id: dollar.id, currency_exchange: '0.0018' });
  });

  it('goes on from what another register has taken meanwhile, and ends where nothing is owed any more', async () => {
    const owed = bench.shop.sales.findLast(({ company_id, balance }) => company_id === 1 && balance > 0);
    if (!owed) throw new Error('nobody owes anything');
    owed.balance = 5000;
    const finished = vi.fn();
    const checkout = new Checkout(
      creditRequest(bench, {
        invoice: { sale_id: owed.id, sale_current_credit_balance: '5000.00', sale_balance_payment: '2000.00' },
        closePayInvoice: finished,
      }),
    );
    // Counts the payments sent and nothing else, hiding the outer helper of the same name.
    const sent = () => bench.requests.filter(({ path }) => path === 'sales/addSaleCredit').length;
    // Less than the 2000 agreed on. The payment is held back and the amount lowered to 1500, so
    // that the cashier decides anew.
    owed.balance = 1500;
    await checkout.pay();
    expect([sent(), checkout.due.total, checkout.tenders.amount('cash')]).toEqual([0, 1500, '1500']);
    expect(lastToast()).toContain('¡El saldo cambió mientras cobraba! / Ahora se deben ₡ 1,500.00');
    checkout.tenders.type('cash', '600');
    const paid = checkout.pay();
    await vi.waitFor(() => press('Finalizar'));
    await paid;
    expect(owed.payments[0]).toMatchObject({ last_balance: 1500, new_balance: 900 });

    const late = new Checkout(creditRequest(bench, { invoice: { sale_id: owed.id }, closePayInvoice: finished }));
    // Nothing is left to pay, so no request follows: the count of payments sent stays at 1, and
    // the checkout finishes by itself.
    owed.balance = 0;
    await late.pay();
    expect([sent(), lastToast(), finished.mock.calls.length]).toEqual([
      1,
      '¡Esta factura ya no tiene saldo pendiente!',
      2,
    ]);
  });
});
