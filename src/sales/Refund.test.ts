/*
 * Registers sales on a simulated back end and checks what Refund gives back for them, in amounts,
 * stock, requests and dialogs. refundOf builds a sale through the real checkout code, stores it in
 * the shared variable sale and opens a refund page on it; again opens a further page on that same
 * record. applied then takes a page through begin, confirm and the closing dialog, after which
 * followUpOf(sale) shows what was recorded. A test must therefore call refundOf before again,
 * stock or any look at sale. Amounts are checked against fixed figures and, for random sales,
 * against a separate calculation in soldFor.
 */
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { type Dice, dice } from '../../backend/dice';
import { saleRow } from '../../backend/receipts';
import type { Sale } from '../../backend/records';
import { followUpOf, saleFrom, stamp } from '../../backend/saleRecord';
import { idle, lastToast, press, testBackend } from '../../backend/testing';
import { decimal, isSet } from '../api/answers';
import type { SaleLine, SelectedTax } from '../api/pos';
import { saleBody } from '../checkout/bodies';
import { Checkout } from '../checkout/Checkout';
import { saleRequest, taxedLine } from '../checkout/testRequest';
import { AppConfig } from '../core/config';
import { cents } from '../core/money';
import { storedCompanies } from '../core/session';
import { moneyText } from '../core/shown';
import { dialogs } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import type { SaleCheckout } from '../sale/CheckoutRequest';
import { plainTerms } from '../sale/testing';
import type { Terms } from '../sale/totals';
import { BY_CASH, BY_CREDIT_NOTE, Refund } from './Refund';
import { remaining } from './refundedLines';

const bench = testBackend(7);
vi.spyOn(console, 'warn').mockImplementation(() => {});
beforeAll(() => {
  // Set to the same number the bench was made with, before signing in. Returning the promise makes
  // Vitest wait for the sign-in before the first test.
  AppConfig.COMPANY_TYPE_ID = 7;
  return bench.signIn();
});

/**
 * The record held in shop.sales, not a copy: a test that changes its balance or its follow-up
 * changes what open pages find when they look the sale up again. The next refundOf replaces it.
 */
let sale: Sale;
const WITH_SERVICE = { terms: { ...plainTerms, service_charge: '10.00' } };
/** Three and two units of ₡1000, with 13 % of taxes on each, just as the checkout registers them. */
const refundOf = async (changes: Partial<SaleCheckout> = {}, act = (_checkout: Checkout) => {}): Promise<Refund> => {
  const { shop } = bench;
  // A unit comes to 1000 + 130 = 1130, so the lines are worth 3390 and 2260 and the sale 5650.
  // Many figures below rest on these.
  const product_list = [taxedLine(shop, 1, 3), taxedLine(shop, 2, 2)];
  const request = saleRequest(bench, { product_list, terms: plainTerms, ...changes });
  const checkout = new Checkout(request);
  // Has to run before saleBody, which turns the state of the checkout into the request; a payment
  // chosen later would not be in the sale.
  act(checkout);
  const body = saleBody(checkout, request, '');
  sale = saleFrom(shop, body, JSON.parse(body.product_list), stamp(new Date()), 1);
  shop.sales.push(sale);
  return again();
};
/** On credit, with this much paid at once. */
const onCredit = (cash: string) => (checkout: Checkout) => {
  // The type has to be credit for an unpaid rest to become the balance: with 1000 paid of 5650,
  // 4650 stays owed. An empty text pays nothing.
  checkout.selectPaymentType(1);
  checkout.tenders.type('cash', cash);
};

const again = async (): Promise<Refund> => {
  // Takes a new row from the record, so the page starts with the refunds applied so far. Without
  // the loaded lists, apply and begin would return at once.
  const refund = new Refund(saleRow(bench.shop, sale), 0);
  await refund.lists.start();
  return refund;
};

/**
 * Follows the order of the sale's lines, so two readings can be compared position by position.
 */
const stock = () =>
  sale.lines.map(({ id }) => decimal(bench.shop.products.find((product) => product.id === id)?.quantity));
/**
 * confirm ends only after its closing dialog is answered, so it must not be awaited before the
 * press. waitFor repeats the press until the dialog is there. Methods can be passed in bare, as
 * refund.apply, because Refund binds them to itself.
 */
const applied = async (refund: Refund, begin: () => Promise<void>): Promise<void> => {
  await begin();
  const done = refund.confirm();
  await vi.waitFor(() => press('Aceptar'));
  await done;
};

it('values a unit with its taxes, and with its service until that has come back', async () => {
  const refund = await refundOf(WITH_SERVICE);
  // The service charge is 10 % of 5000 without taxes, so 500, and everything is 5650 + 500 = 6150.
  // serviceTotal is the difference between the rounded totals with and without it.
  expect([refund.serviceTotal, refund.allTotal].map(cents)).toEqual([500, 6150]);
  await applied(refund, () => refund.begin('service'));
  const later = await again();
  // Once the charge is marked as refunded, unitValue leaves it out and only the 5650 for the items
  // remains.
  expect(later.allTotal).toBeCloseTo(5650);
  await applied(later, () => later.begin('all'));
  const last = new Refund(saleRow(bench.shop, sale), 0);
  expect([last.allTotal, last.sale.sale_is_refund_applied]).toEqual([0, 1]);
});

/**
 * The prefix matches both addRefundItems and addRefundAllItems, so a count of 0 means that neither
 * was sent.
 */
const answers = () => bench.requests.filter(({ path }) => path.startsWith('sales/addRefund')).length;
/**
 * Only the first item is discounted: 3 × 565 + 2 × 1130 = 3955.
 */
const half = () => [taxedLine(bench.shop, 1, 3, { discount_percent: 50 }), taxedLine(bench.shop, 2, 2)];
/**
 * The exoneration takes 8 of the 13 points off the first item, which leaves 1050 a unit. The
 * second has no tax to exonerate and stays at 1000: 3 × 1050 + 2 × 1000 = 5150.
 */
const exonerated = (): Partial<SaleCheckout> => ({
  product_list: [taxedLine(bench.shop, 1, 3), taxedLine(bench.shop, 2, 2, { apply_iva: 0, selected_taxes: [] })],
  terms: { ...plainTerms, exoneration_percent: 8 },
  exoneration: { ...saleRequest(bench).exoneration, apply_exoneration: 1, exoneration_percent: 8 },
});

// The last three numbers are everything the sale gives back, the service charge in it, and one
// unit of the first item without service. With service and 10 % off: 900 net, 1017 with taxes and
// 90 of service, so 5 × 1107 = 5535, of which 450 is service.
it.each<[string, () => Partial<SaleCheckout>, total: number, service: number, unit: number]>([
  ['with 10 % off', () => ({ terms: { ...plainTerms, general_discount: 10 } }), 5085, 0, 1017],
  ['with half off this item alone', () => ({ product_list: half() }), 3955, 0, 565],
  ['by an exempt customer', () => ({ customer: { id: 5, name: 'ONG', is_exempt: 1 } }), 5000, 0, 1000],
  ['with 8 of 13 % exonerated beside an item without taxes', exonerated, 5150, 0, 1050],
  ['with service and 10 % off', () => ({ terms: { ...WITH_SERVICE.terms, general_discount: 10 } }), 5535, 450, 1017],
  ['in dollars', () => ({ currency_index: 1 }), 11.08, 0, 2.2159],
])('gives back what was paid %s, piece by piece and to the cent', async (_, changes, total, service, unit) => {
  let refund = await refundOf(changes());
  expect([refund.allTotal, refund.serviceTotal].map(cents)).toEqual([total, service]);
  // The charge goes back first, because the unit figure used below is without it and unitValue
  // would otherwise add it.
  if (service) {
    await applied(refund, () => refund.begin('service'));
    refund = await again();
  }
  refund.toggle(refund.lines[0]);
  refund.setQuantity(refund.lines[0], '0.4');
  expect(refund.cashTotal).toBe(cents(0.4 * unit));
  await applied(refund, refund.apply);
  refund = await again();
  refund.toggle(refund.lines[0]);
  // Ticking a line fills in what is left of it, here 3 − 0.4, and not the quantity that was sold.
  expect(refund.lines[0].refund_quantity).toBe(2.6);
  await applied(refund, refund.apply);
  refund = await again();
  await applied(refund, () => refund.begin('all'));
  // With 10 % off the pieces are 406.80, 2644.20 and 2034, together 5085. Where there was service,
  // its refund is in the sum too.
  expect(cents(followUpOf(sale).refunds.reduce((sum, { cash }) => sum + cash, 0))).toBe(total);
});

it('gives back what was paid for one item, however the history rounds the units of another', async () => {
  // Takes the 13 % out again, so that the number given is what one unit costs with its taxes.
  const price = (withTaxes: number) => ({ price: withTaxes / 1.13 });
  const product_list = [taxedLine(bench.shop, 1, 6, price(640)), taxedLine(bench.shop, 2, 1, price(4900))];
  const refund = await refundOf({ product_list, currency_index: 1 });
  refund.toggle(refund.lines[1]);
  // The refund is the whole worth less the rest, both rounded once: 17.14 − 7.53 = 9.61. If the
  // six units of the other item were rounded one by one, their error would be multiplied by six
  // and shift this amount.
  expect([refund.cashTotal, refund.allTotal]).toEqual([9.61, 17.14]);
});

it('gives back what was paid for a taxed item where an exoneration is a part of all taxes', async () => {
  const companies = storedCompanies();
  // Refund takes the country from the stored company and passes it to paidShare, so the terms of
  // the sale and the stored company have to name the same one.
  preferences.set({ companies: companies.map((company) => ({ ...company, country_id: 188 })) });
  const terms = { ...plainTerms, exoneration_percent: 8, country_id: 188 };
  const refund = await refundOf({ ...exonerated(), terms });
  for (const line of refund.lines) refund.toggle(line);
  // Here the 8 % are taken of the tax itself: 130 × 0.08 = 10.40, so a unit costs 1119.60 and
  // three cost 3358.80. Taken as points, as in the table above, it would be 3150.
  expect(refund.lines.map(({ total_refunded }) => total_refunded)).toEqual([3358.8, 2000]);
  // Refund reads its company from these preferences, so the old list goes back for the tests that
  // follow.
  preferences.set({ companies });
});

const taxOf = (percent: number) => ({ tax: {}, tax_rate: { percent } }) as unknown as SelectedTax;
const randomLine = (random: Dice, count: number): SaleLine => {
  const price = random.pick([1, 100, 5000]) * (0.01 + random.chance() * 9);
  // Quantities are whole numbers or thousandths, so that small fractions meet the rounding too.
  return taxedLine(bench.shop, count, random(4) ? 1 + random(12) : (1 + random(3000)) / 1000, {
    ...{ price, frag: random(6) ? 0 : 1, price_fragment: price / 3 },
    modifiers_price: random(4) ? 0 : random(90_000) / 113,
    discount_percent: random(3) ? 0 : random(101),
    apply_iva: random(5) ? 1 : 0,
    selected_taxes: random.pick([[], [13], [1], [10, 13]]).map(taxOf),
  });
};

/** What a unit was sold for, in the base currency: the item with its taxes, and its service charge. */
function soldFor(line: SaleLine, { general_discount, service_charge, exempt, exoneration_percent }: Terms): number[] {
  // Worked out apart from paidShare, so that a mistake there is not repeated in the expected
  // amounts.
  const full = decimal(isSet(line.frag) ? line.price_fragment : line.price) + decimal(line.modifiers_price);
  // A general discount replaces the line's own and does not add to it; only null or undefined
  // falls back to the line.
  const net = full * (1 - decimal(general_discount ?? line.discount_percent) / 100);
  let [taxed, freed] = [net, 0];
  for (const { tax_rate } of isSet(line.apply_iva) && !exempt ? line.selected_taxes : []) {
    // Reckoned before this tax is added, and never for more points than the tax has. Taxes build
    // on each other: 100 with 10 % and 13 % becomes 110 and then 124.30; with 8 % exonerated, 8 +
    // 8.80 is freed and 107.50 remains.
    freed += (taxed * Math.min(decimal(tax_rate.percent), decimal(exoneration_percent))) / 100;
    taxed *= 1 + decimal(tax_rate.percent) / 100;
  }
  // The service charge is taken from the discounted price without taxes, so neither taxes nor
  // exoneration change it.
  return [taxed - freed, (net * decimal(service_charge ?? 0)) / 100];
}

it.each([5, 77, 901, 4242])('all refunds of a sale (%i) are what was paid, whatever comes back first', async (seed) => {
  // The sale and the order of its refunds both come from this one sequence, so a failing seed can
  // be run again. An added or removed draw changes everything after it.
  const random = dice(seed);
  // randomLine prices a fragment at a third of the unit, so products without a number of fragments
  // get three. Those that have one keep it.
  for (const product of bench.shop.products) product.fragments_per_unit ||= 3;
  const product_list = Array.from({ length: 1 + random(5) }, (_, count) => randomLine(random, count));
  const terms: Terms = {
    ...plainTerms,
    general_discount: random(4) ? null : 1 + random(60),
    service_charge: random(2) ? 10 : null,
    exempt: !random(6),
    exoneration_percent: random(4) ? 0 : 1 + random(13),
  };
  const currency_index = random(2);
  let refund = await refundOf({
    ...{ product_list, currency_index, terms },
    customer: terms.exempt ? { id: 5, name: 'ONG', is_exempt: 1 } : null,
    exoneration: {
      ...saleRequest(bench).exoneration,
      apply_exoneration: 1,
      exoneration_percent: terms.exoneration_percent,
    },
  });
  const rate = decimal(bench.shop.currencies[currency_index].exchange_rate);
  const units = product_list.map((line) => soldFor(line, terms).map((part) => part * rate));
  // Rounded once, at the very end: this is the amount that all the pieces must add up to.
  const total = cents(
    units.reduce((sum, [item, service], at) => sum + remaining(refund.lines[at]) * (item + service), 0),
  );
  expect(refund.allTotal).toBe(total);

  const given: number[] = [];
  while (!isSet(refund.sale.sale_is_refund_applied)) {
    const served = isSet(refund.sale.sale_service_tax_refunded);
    // The service charge can go back alone only if there is one and it has not come back yet.
    // Naming 'items' twice makes piecemeal refunds likelier than one for everything.
    const kind =
      terms.service_charge && !served && !random(4) ? 'service' : random.pick(['items', 'items', 'all'] as const);
    let worth = 0;
    for (const [position, line] of refund.lines.entries()) {
      const left = remaining(line);
      const some = random(3) ? left : Math.ceil(left * random.chance() * 1000) / 1000;
      // For the service or the whole sale, all that is left counts. Otherwise the minimum keeps a
      // quantity that was rounded up from passing what is left, which marksWrong would refuse.
      const quantity = kind !== 'items' ? left : random(3) ? Math.min(some, left) : 0;
      const [item, service] = units[position];
      // The service charge comes along with its units until it has been refunded. For units of
      // 1017 with 90 of service, a unit is worth 90 in a service refund, 1107 otherwise, and 1017
      // afterwards.
      worth += quantity * ((kind === 'service' ? 0 : item) + (served ? 0 : service));
      if (kind !== 'items' || !quantity) continue;
      refund.toggle(line);
      refund.setQuantity(line, String(quantity));
      refund.setType(line, random.pick([BY_CASH, BY_CREDIT_NOTE]));
    }
    // With no line ticked, apply would only show a dialog and wait for an answer, so the loop
    // draws again.
    if (kind === 'items' && !refund.lines.some(({ is_selected }) => is_selected)) continue;
    const { serviceTotal, allTotal, cashTotal, creditTotal } = refund;
    const shown = { service: serviceTotal, all: allTotal, items: cents(cashTotal + creditTotal) }[kind];
    // A refund is the difference of two rounded amounts, each up to half a cent off, so it may
    // miss the exact worth by a cent. The check leaves a little room beyond that.
    expect(Math.abs(shown - worth)).toBeLessThan(0.0151);
    given.push(shown);
    await applied(refund, kind === 'items' ? refund.apply : () => refund.begin(kind));
    expect(followUpOf(sale).refunds.map(({ cash, credit }) => cents(cash + credit))).toEqual(given);
    refund = await again();
  }
  // Single refunds may be a cent off, but the sum may not: each starts from the rounded rest where
  // the one before ended, so the differences cancel out.
  expect(cents(given.reduce((sum, amount) => sum + amount, 0))).toBe(total);
});

it('gives back no cent more where what is left comes to half a cent', async () => {
  let refund = await refundOf({ product_list: [taxedLine(bench.shop, 1, 2, { price: 19055 / 1.13 })] });
  // A unit costs 19055, so 0.333 of it is 6345.315. The refunds are 6345.31, 6345.32, 6345.31,
  // 19055 and 19.06, together 38110. Rounding each piece by itself would give 38110.02.
  for (const quantity of ['0.333', '0.333', '0.333', '1', '0.001']) {
    refund.toggle(refund.lines[0]);
    refund.setQuantity(refund.lines[0], quantity);
    await applied(refund, refund.apply);
    refund = await again();
  }
  expect(cents(followUpOf(sale).refunds.reduce((sum, { cash }) => sum + cash, 0))).toBe(38110);
});

it('hands out nothing that a customer still owes', async () => {
  const refund = await refundOf({}, onCredit('1000'));
  const [first, second] = refund.lines;
  refund.toggle(first);
  // Of 5650 he has paid 1000 and owes 4650. While a balance is open, a ticked line starts as a
  // credit note.
  expect([refund.creditTotal, refund.cashTotal, refund.type]).toEqual([3390, 0, BY_CREDIT_NOTE]);
  refund.setType(first, BY_CASH);
  await refund.apply();
  expect([refund.confirming, lastToast()]).toEqual([null, expect.stringContaining('₡ 1,000.00')]);
  // begin does not look at how the money goes back, since that is chosen in the dialog it opens.
  // confirm checks it, and on refusal leaves the dialog open and sends nothing.
  await refund.begin('all');
  refund.chooseType(BY_CASH);
  await refund.confirm();
  expect([refund.confirming, answers()]).toEqual(['all', 0]);
  // A credit note for all of it would keep what he has paid: both ways give the same advice.
  const advice = lastToast().replace(' / ', '. ');
  refund.chooseType(BY_CREDIT_NOTE);
  // The toast and the advice are built from the same two texts and differ only in how they are
  // joined.
  expect(refund.adviceOn('all')).toBe(`${advice}.`);
  refund.cancel();
  refund.setType(first, BY_CREDIT_NOTE);
  refund.toggle(second);
  refund.setQuantity(second, '0.5');
  refund.setType(second, BY_CASH);
  await applied(refund, refund.apply);
  // 565 in cash is within the 1000 he has paid, and the credit note takes 3390 off the debt: 4650
  // − 3390 = 1260.
  expect([sale.balance, followUpOf(sale).refunds[0]]).toMatchObject([1260, { cash: 565, credit: 3390 }]);
});

// A credit note needs advice only if it is for more than is owed. With 5000 paid, 650 is owed, and
// 3390 can be had in cash. With 3000 paid, 2650 is owed, and 3390 is more than either, so the sale
// has to be voided; as that is less than the whole 5650, a new sale for the rest is advised too.
it.each<[string, paid: string, lines: number[], advice: string | undefined]>([
  ['all of a partly paid sale', '1000', [0, 1], 'Para devolverle ese dinero, anule la factura.'],
  ['less than is owed', '1000', [0], undefined],
  ['an item that the customer has paid for', '5000', [0], 'Aplique la devolución en efectivo.'],
  [
    'an item that is worth more than he has paid',
    '3000',
    [0],
    'Para devolverle ese dinero, anule la factura y haga otra con lo que conserva.',
  ],
  ['all of an unpaid sale', '', [0, 1], undefined],
])('tells how to give back what a credit note for %s would keep', async (_, paid, places, advice) => {
  const refund = await refundOf({}, onCredit(paid));
  for (const place of places) refund.toggle(refund.lines[place]);
  const received = `El cliente ha pagado ${moneyText('₡', paid)}. `;
  expect(refund.adviceOn('items')).toBe(advice && received + advice);
  if (places.length > 1) expect(refund.adviceOn('all')).toBe(refund.adviceOn('items'));
});

it('takes off a debt just what the credit note says, half a cent or not', async () => {
  const product_list = [taxedLine(bench.shop, 1, 3, { price: 1000.1 }), taxedLine(bench.shop, 2, 2)];
  const refund = await refundOf({ product_list }, onCredit(''));
  refund.toggle(refund.lines[0]);
  refund.setQuantity(refund.lines[0], '0.5');
  await applied(refund, refund.apply);
  const [{ credit }] = followUpOf(sale).refunds;
  // A unit costs 1130.113, so the sale is 5650.339, shown as 5650.34. After half a unit 5085.2825
  // is left, rounded to 5085.28, and the credit note is for the difference of 565.06. Balance and
  // credit note must add up to the first total again.
  expect([credit, cents(sale.balance + credit)]).toEqual([565.06, 5650.34]);
});

describe('single items', () => {
  let refund: Refund;
  beforeEach(async () => {
    refund = await refundOf();
  });

  // Three units were sold, so 3.01 is too many. marksWrong asks for a quantity above zero and not
  // above the rest, and anything that is not a number fails that as well.
  it.each(['', '0', '-1', '3.01', 'x', '1e0'])('refuses a quantity of "%s" with its mark', async (text) => {
    const [line] = refund.lines;
    refund.toggle(line);
    refund.setQuantity(line, text);
    await refund.apply();
    expect([line.refund_quantity_error, refund.confirming]).toEqual([true, null]);
    expect(lastToast()).toMatch('¡Error al aplicar la devolución!');
    // Typing takes the mark away at once; the new quantity is judged at the next apply.
    refund.setQuantity(line, '1');
    expect(line.refund_quantity_error).toBe(false);
  });

  it('come back by cash, by credit note or otherwise, and go to the shelf', async () => {
    const before = stock();
    const [first, second] = refund.lines;
    refund.toggle(first);
    refund.setQuantity(first, '1,5');
    refund.toggle(second);
    refund.setType(second, 2);
    expect([refund.cashTotal, refund.creditTotal]).toEqual([1695, 2260]);
    // Type 1 is neither cash nor credit note, so its 2260 is in neither total, though the goods
    // still go back to stock below.
    refund.setType(second, 1);
    expect([refund.cashTotal, refund.creditTotal]).toEqual([1695, 0]);
    await applied(refund, refund.apply);
    expect(stock().map((quantity, item) => quantity - before[item])).toEqual([1.5, 2]);
    expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
    const body = bench.requests.find(({ path }) => path === 'sales/addRefundItems')?.body as { products: unknown[] };
    expect(body.products).toHaveLength(2);
  });

  it('go out as they were checked: from "Aplicar" on the page takes no tap', async () => {
    const [line] = refund.lines;
    refund.toggle(line);
    // The slow answer keeps begin waiting long enough for a change to slip in between the check
    // and the dialog.
    bench.trouble.push({ path: 'cash/getCashStatus', delay: 30, times: 1 });
    const begun = refund.apply();
    while (!refund.confirming) {
      // Stands for a tap that gets through whenever no waiting message covers the page. Were there
      // such a gap, 99 would replace the checked quantity and the total would not be 3390.
      if (!dialogs.wait) refund.setQuantity(line, '99');
      await new Promise((resolve) => setTimeout(resolve));
    }
    await begun;
    expect([refund.cashTotal, dialogs.wait]).toEqual([3390, undefined]);
  });

  it('want a code on every line where documents are electronic', async () => {
    // A blank counts as no code, and the line is not ticked: apply looks at all lines, because all
    // of them are sent.
    refund.lines[1].cabys_code = ' ';
    refund.toggle(refund.lines[0]);
    const told = refund.apply();
    // apply reaches this dialog before it waits for anything, so it can be answered straight away.
    press('Aceptar');
    await told;
    expect(refund.confirming).toBeNull();
    refund.selectCabys(refund.lines[1]);
    // Closing the catalogue without a choice hands back an empty code, which must not replace what
    // the line had.
    refund.returned({ cabys: { code: '' } });
    expect(refund.lines[1].cabys_code).toBe(' ');
    const choose = () => {
      refund.selectCabys(refund.lines[1]);
      refund.returned({ cabys: { code: '2399900000000' } });
    };
    // The chosen code is shown before it is saved; when saving fails, the line gets its former one
    // back.
    bench.trouble.push({ path: 'cabys/addCabysCode', answer: 'error', times: 1 });
    choose();
    await idle();
    expect([refund.lines[1].cabys_code, lastToast()]).toEqual([' ', expect.stringContaining('error inesperado')]);
    choose();
    await refund.apply();
    expect(refund.confirming).toBe('items');
  });
});

describe('nothing is given back twice', () => {
  it('by a double tap', async () => {
    const refund = await refundOf();
    await refund.begin('all');
    // confirm locks the page before its first await, so the second call returns without sending.
    const taps = [refund.confirm(), refund.confirm()];
    await vi.waitFor(() => press('Aceptar'));
    await Promise.all(taps);
    expect(bench.requests.filter(({ path }) => path === 'sales/addRefundAllItems')).toHaveLength(1);
  });

  // The number says which look at the sale gets through. At 1, confirm itself finds the refund
  // applied. At 2, the first look is dropped, and the sale tells of it at a later one.
  it.each([
    [1, 'lost'],
    [2, 'lost'],
    [2, 'garbled'],
  ] as const)('after an answer that was lost, with the connection back at look %i (%s)', async (back, answer) => {
    const refund = await refundOf();
    refund.toggle(refund.lines[0]);
    refund.setQuantity(refund.lines[0], '1');
    await refund.apply();
    bench.trouble.push({ path: 'sales/addRefundItems', answer, times: 1 });
    bench.trouble.push({ path: 'sales/getSales', answer: 'drop', times: back - 1 });
    const done = refund.confirm().then(() => {
      if (back === 1) return;
      // The page now says 2260, but the message must still say 1130: the amount was fixed when the
      // refund went out.
      refund.setQuantity(refund.lines[0], '2');
      return refund.apply();
    });
    const title = back === 1 ? 'Devolución aplicada correctamente' : '¡La devolución ya estaba aplicada!';
    // What was corrected since isn't what came back.
    await vi.waitFor(() => expect(dialogs.question).toMatchObject({ title, message: 'Total devolución: ₡ 1,130.00' }));
    press('Aceptar');
    await done;
    expect([refund.confirming, bench.moves.at(-1)]).toEqual([null, ['refresh', { refresh: 1 }]]);
    // Although the first answer was unusable, the refund must not have been sent a second time.
    expect(bench.requests.filter(({ path }) => path === 'sales/addRefundItems')).toHaveLength(1);
  });

  it('nor called an error when somebody else, or the browser with a second try, made the back end refuse it', async () => {
    const refund = await refundOf();
    // Kept before the spy is set, as the replacement would otherwise call itself without end.
    const send = globalThis.fetch;
    const browser = vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, request) => {
      // The first request is applied and the second refused, and the page sees only the refusal.
      // It then looks at the sale, finds it changed and shows what is left instead of an error.
      if (String(address).includes('addRefundAllItems')) await send(address, request);
      return send(address, request);
    });
    await refund.begin('all');
    const done = refund.confirm();
    await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Esta venta ya tiene otra devolución!'));
    browser.mockRestore();
    press('Aceptar');
    await done;
    expect([refund.allTotal, followUpOf(sale).refunds.length, lastToast()]).toEqual([0, 1, '']);
  });

  it('after a request that may still be on its way, without a question', async () => {
    const refund = await refundOf();
    // The request never arrives, but the page can't tell that from a lost answer. It remembers the
    // doubt, and as the sale shows no refund, begin asks before trying again.
    bench.trouble.push({ path: 'sales/addRefundAllItems', answer: 'drop', times: 1 });
    await refund.begin('all');
    await refund.confirm();
    const again = refund.begin('all');
    await vi.waitFor(() => press('Cancelar'));
    await again;
    expect(refund.confirming).toBeNull();
  });

  it("nor is somebody else's refund taken for one that never arrived", async () => {
    const [refund, other] = [await refundOf(), await again()];
    refund.toggle(refund.lines[0]);
    await refund.apply();
    other.toggle(other.lines[1]);
    // The sale now has 3 and 0 units left, while the refund in doubt would have left 0 and 2. This
    // mismatch shows that the change was somebody else's.
    await applied(other, other.apply);
    bench.trouble.push({ path: 'sales/addRefundItems', answer: 'drop', times: 1 });
    await refund.confirm();
    expect(lastToast()).toContain('No se sabe si la devolución quedó aplicada');
    const begun = refund.apply();
    await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Esta venta ya tiene otra devolución!'));
    press('Aceptar');
    await begun;
    expect([refund.confirming, refund.allTotal]).toEqual([null, 3390]);
  });

  it('from a list that does not know of another refund', async () => {
    const [first, second] = [await refundOf(), await again()];
    first.toggle(first.lines[0]);
    await applied(first, first.apply);
    const begun = second.begin('all');
    await vi.waitFor(() => press('Aceptar'));
    await begun;
    // begin reads the sale again before it opens its dialog: 5650 − 3390 leaves 2260, which the
    // page now shows for a new decision.
    expect([second.confirming, second.allTotal]).toEqual([null, 2260]);
  });
});

describe('begins at what the sale is now', () => {
  // The row is taken before the test changes the sale, as a list loaded earlier would still show
  // it.
  const old = async (changes?: Partial<SaleCheckout>, act?: (checkout: Checkout) => void) => {
    await refundOf(changes, act);
    return saleRow(bench.shop, sale);
  };

  it('voided at another register, before the page opens or after', async () => {
    const listed = await old();
    const open = await again();
    followUpOf(sale).voided = sale.date;
    for (const ask of [new Refund(listed, 0).lists.start, () => open.begin('all')]) {
      // Emptied in place so that both ways, loading the page and beginning a refund, are checked
      // for their own moves.
      bench.moves.length = 0;
      const asked = ask();
      await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Esta factura ya está anulada!'));
      press('Aceptar');
      await asked;
      // Loading does not wait for the message about the void, so the way back may come after the
      // load has ended.
      await vi.waitFor(() => expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]));
    }
    expect(open.confirming).toBeNull();
  });

  it('paid off meanwhile: the money comes back, not a credit note', async () => {
    const listed = await old({}, onCredit(''));
    const open = await again();
    open.toggle(open.lines[0]);
    // Has to come after the tick, so that the line still stands as a credit note when the balance
    // turns out to be gone.
    sale.balance = 0;
    const late = new Refund(listed, 0);
    await late.lists.start();
    const begun = open.apply();
    await vi.waitFor(() => press('Aceptar'));
    await begun;
    // The late page takes the new balance while loading. The open one learns of it in begin: the
    // line stays ticked, and its usual type changes from credit note to cash, so 3390 moves from
    // one total to the other.
    expect([late.type, open.type, open.cashTotal, open.creditTotal]).toEqual([BY_CASH, BY_CASH, 3390, 0]);
  });
});
