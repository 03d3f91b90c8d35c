/*
 * Plays whole shifts through the API and the two cash screens, and checks the expected cash
 * against sums worked out by hand. `sell`, `refund` and `annul` change what the backend has
 * booked, while `open` and `close` go through the screens and their dialogs as a cashier would.
 * The steps within a test build on each other, since a shift's opening balance and everything
 * booked after it feed the next expectation. Two further aims are exact cents and the right drawer
 * when there are several.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { lineOf } from '../../backend/lines';
import { saleOf } from '../../backend/seeds/business';
import { lastToast, press, testBackend } from '../../backend/testing';
import { getCashStatus, type OpenRegister, type ShiftTotals } from '../api/cash';
import { addRefundAllItems, type RefundedProduct } from '../api/refund';
import { addSale, addSaleCredit, type SaleRequest } from '../api/registerSale';
import { deleteSale, getSales } from '../api/salesHistory';
import { getDate } from '../core/dates';
import { dialogs } from '../platform/dialogs';
import { CloseCash } from './CloseCash';
import { OpenCash } from './OpenCash';
import { difference, expectedCash, knownAmount, sectionsOf } from './shift';

const bench = testBackend();
const company = { id: 1 };

beforeEach(() => bench.signIn());

/** Sells so many of a product that costs 1,000 with its taxes. */
async function sell(quantity: number, changes: (total: number) => Partial<SaleRequest>): Promise<number> {
  const product = { ...bench.shop.products[0], price: '1000.00', selected_taxes: [], price_list: [] };
  const lines = [lineOf(product, quantity, 1)];
  // Built once just for its total, so that `changes` can derive payments from it, and then again
  // with those changes.
  const { total } = saleOf(bench.shop, 1, lines);
  const id = await addSale(saleOf(bench.shop, 1, lines, changes(Number(total))));
  expect(id).toBeGreaterThan(0);
  return Number(id);
}

/**
 * A sale counts as paid in cash unless told otherwise. `byCard` leaves that alone, so sales paid
 * both ways add it and override the cash amount, while pure card sales need `noCash` too.
 */
const noCash = { is_paid_with_cash: 0, paid_with_cash: 0 };
const byCard = (amount: number) => ({ is_paid_with_credit_card: 1, paid_with_credit_card: amount });

/**
 * The order matters: totals first, then the dialog, then the count. The screen is returned so that
 * its state after closing can be checked.
 */
async function close(counted: string, next = ''): Promise<CloseCash> {
  const closing = new CloseCash(1);
  await closing.first.start();
  await closing.startClosing();
  closing.count(counted);
  closing.form.set('next_balance', next);
  const done = closing.close();
  await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Caja cerrada con éxito!'));
  press('Aceptar');
  await done;
  return closing;
}

async function open(counted: string): Promise<void> {
  // Reads the status anew for each opening, so the count is compared with what the latest closing
  // left.
  const opening = new OpenCash(await getCashStatus(1), company);
  opening.count(counted);
  const done = opening.open();
  await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Caja abierta correctamente!'));
  press('Aceptar');
  await done;
}

const today = { company_id: 1, search: '', start_date: getDate(), end_date: getDate(), state: 'all', page: 0 };

async function refund(sale_id: number): Promise<void> {
  const { sales } = await getSales({ ...today, currency_id: 0 });
  // The refund needs the sale's products and total as the history lists them, so the sale is
  // looked up there first.
  const sale = sales.find((row) => row.sale_id === sale_id);
  const answer = await addRefundAllItems({
    sale_id,
    company_id: 1,
    reason_index: 0,
    refund_type_index: 0,
    total_refunded: sale?.sale_total ?? 0,
    description: '',
    products: (sale?.sale_product_list ?? []) as RefundedProduct[],
  });
  expect(answer).toBeGreaterThan(0);
}

const annul = async (sale_id: number) =>
  expect((await deleteSale({ ...today, sale_id, observations: '', currency_id: 29 })).last_id).toBe(sale_id);

it('expects in the drawer what a day with every kind of sale has left there', async () => {
  // At this rate 1,000 is 2 dollars, so the ten pieces sold below cost 20.
  const dollars = Object.assign(bench.shop.currencies[1], { exchange_rate: '0.002' });
  const customer = bench.shop.customers[0];
  // Stays unvoided until the next shift, where its 2,000 must leave the new drawer although the
  // money came in before.
  const yesterday = await sell(2, () => ({}));
  await close('20000', '');
  // Fifty are missing: the day begins with what was counted.
  await open('19950');

  // Of the 5,000 handed over 2,000 go back as change, so 3,000 stay.
  await sell(3, () => ({ paid_with_cash: '5000', payment: 5000, amount_change: 2000 }));
  await sell(2, (total) => ({ ...noCash, ...byCard(total) }));
  // Pays 15 by card and 10 in cash for 20 dollars. With 5 given back, 5 dollars stay in the
  // drawer, which is 5 / 0.002 = 2,500.
  await sell(10, (total) => ({
    currency_id: dollars.id,
    currency_exchange: dollars.exchange_rate,
    subtotal: total * 0.002,
    total: total * 0.002,
    ...byCard(15),
    paid_with_cash: '10',
    payment: 25,
    amount_change: 5,
  }));
  // Of the 8,000 on credit 1,500 are paid at once, 1,000 of it in cash, which leaves 6,500 owing.
  const credit = await sell(8, () => ({
    payment_type: 2,
    client_id: customer.id,
    client_name: customer.name,
    client_email: '',
    paid_with_cash: '1000',
    ...byCard(500),
    payment: 1500,
    initial_payment: 1500,
  }));
  // Brings the debt from 6,500 to 4,800. Just the 1,500 in cash reach the drawer, not the 200 by
  // card.
  const paid = await addSaleCredit({
    ...{ sale_id: credit, last_balance: 6500, new_balance: 4800, payment: 1700, payment_type: 1, cash_id: 1 },
    ...{ observations: '', date: getDate(), is_paid_with_cash: 1, paid_with_cash: '1500', ...byCard(200) },
    ...{ credit_card: '', payed_with_transaction: 0, paid_with_transaction: 0, transaction_reference: '' },
    ...{ payed_with_check: 0, paid_with_check: 0, check_reference: '', currency_id: 29, currency_exchange: 1 },
  });
  expect(paid).toBeGreaterThan(0);
  // Sold and voided within the same shift, so it leaves no trace in the expected cash.
  await annul(await sell(4, () => ({})));
  await annul(yesterday);
  await refund(await sell(1, () => ({})));

  const closing = new CloseCash(1);
  await closing.first.start();
  // Counted, cash sale, five dollars, first payment, later payment, sale and its refund, money back for yesterday's.
  expect(closing.expected).toBe(19950 + 3000 + 2500 + 1000 + 1500 + 1000 - 1000 - 2000);
  // The card total is 2,000 plus 15 / 0.002 = 7,500. The 500 and 200 by card on the credit sale
  // are not part of it.
  expect(closing.shown?.data).toMatchObject({
    total_card: '9500.00',
    total_credito: '8000.00',
    total_abono: '1700.00',
  });
  // Index 0 holds the totals of all currencies, so the second currency has index 2. Its amounts
  // come unconverted, in dollars.
  await closing.selectCurrency(2);
  expect(closing.shown?.data).toMatchObject({ total_cash: '5.00', total_card: '15.00' });

  const closed = await close('25900.5', '10000');
  // The closing must be the last request. It carries 25,900.50 - 25,950 = -49.50 as the
  // difference, and the count as it was typed.
  expect(bench.requests.at(-1)?.body).toMatchObject({
    total: 25950,
    posted_cash: '25900.5',
    missing_balance: -49.5,
    next_balance: '10000',
  });
  expect(closed.closing).toBe(false);
  await open('10000');
  const next = new CloseCash(1);
  await next.first.start();
  // The new shift starts from the 10,000 left for it and takes over no sales.
  expect([next.expected, next.shown?.data.global_ventas]).toEqual([10000, '0.00']);
});

it('closes a register that was counted right, whatever binary numbers make of the cents', async () => {
  const open_balance = '65536.10';
  // Mixes text, null and a plain number, as sums may come in each form. By hand: 65,536.10 +
  // 8,250.70 + 0.20 - 12.35 = 73,774.65.
  const data = { total_cash: '8250.70', pago_inicial_efectivo: null, total_abono_cash: 0, entradas: '0.20' };
  const totals = { ...data, total_reportado_salida: '12.35' } as unknown as ShiftTotals;
  const expected = expectedCash({ open_balance } as unknown as OpenRegister, totals, 1);
  expect([expected, difference('73774.65', expected), difference('73774.64', expected)]).toEqual([73774.65, 0, -0.01]);
  // The tiny remainder has to vanish entirely, without leaving a minus sign in front of the zero.
  expect(knownAmount(difference('73774.65', 73774.65000000001))).toBe('0.00');
  // Totals with no fields at all, and a NaN besides, must still give texts that can be shown.
  const shown = [...sectionsOf({} as ShiftTotals).flatMap(({ rows }) => rows), { amount: Number.NaN }];
  expect(shown.map(({ amount = 0 }) => knownAmount(amount)).join()).not.toMatch('NaN');
});

it('has the count looked at again when somebody sold while the drawer was counted', async () => {
  const closing = new CloseCash(1);
  await closing.first.start();
  await closing.startClosing();
  const { expected } = closing;
  closing.count(String(expected));
  // Booked while the dialog stands open, so the count matches a figure that no longer holds.
  // `close` must read the totals again, keep the dialog and show the 1,000 now missing.
  await sell(1, () => ({}));
  await closing.close();
  expect(lastToast()).toBe('¡El total en efectivo ha cambiado! / Revise el saldo contabilizado');
  expect([closing.closing, closing.expected, closing.unbalance]).toEqual([true, expected + 1000, -1000]);
  closing.count(String(expected + 1000));
  const done = closing.close();
  await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Caja cerrada con éxito!'));
  press('Aceptar');
  await done;
  expect(bench.requests.at(-1)?.body).toMatchObject({ total: expected + 1000, missing_balance: 0 });
});

it("gives a voided sale's money back out of the drawer of whoever voids it", async () => {
  const luis = Object.assign(bench.shop.registers[0], { state: 2 });
  // A second open drawer of another user, copied so that it differs in id and owner alone.
  const ana = { ...luis, id: bench.shop.nextId(), user_id: 1 };
  bench.shop.registers.push(ana);
  const expected = async () => {
    const drawers: number[] = [];
    // The order matters beyond the reading: the second user remains signed in afterwards, so the
    // voiding below is theirs.
    for (const email of ['caja@tarvelo.cr', 'admin@tarvelo.cr']) {
      await bench.signIn(email);
      const closing = new CloseCash(1);
      await closing.first.start();
      drawers.push(closing.expected);
    }
    return drawers;
  };
  const sale = await sell(1, () => ({ cash_id: luis.id }));
  const [first, second] = await expected();
  await annul(sale);
  // The sale was booked in the first drawer, yet the 1,000 leaves the second one and the first
  // keeps its amount.
  expect(await expected()).toEqual([first, second - 1000]);
});
