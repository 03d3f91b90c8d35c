/*
 * Drives real checkouts against a test back end whose answers get lost or whose requests arrive
 * twice, and checks that each payment on a credit sale lowers the debt just once. One test makes
 * many random payments, the others play through one fixed case each. They share the bench and its
 * sales, so a debt is set afresh before it is used.
 */
import { afterEach, beforeAll, expect, it, vi } from 'vitest';
import { dice } from '../../backend/dice';
import { press, testBackend } from '../../backend/testing';
import { decimal } from '../api/answers';
import { cents } from '../core/money';
import { dialogs } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import { Checkout } from './Checkout';
import { badConnection, honestFetch } from './testConnection';
import { creditRequest } from './testRequest';

const bench = testBackend();
vi.spyOn(console, 'log').mockImplementation(() => {});
vi.spyOn(console, 'warn').mockImplementation(() => {});
beforeAll(() => bench.signIn());
afterEach(() => {
  // A replaced fetch would otherwise stay in place for the next test.
  globalThis.fetch = honestFetch;
});

it('every payment on a credit sale is recorded once, however bad the connection', async () => {
  const { chance } = dice(Number(process.env.SEED ?? 11));
  const sale = bench.shop.sales.findLast(({ company_id, balance }) => company_id === 1 && balance > 100);
  if (!sale) throw new Error('nobody owes anything');
  // Forty payments of at most 200 take off 8000, so the debt can't run out on the way.
  sale.balance = 100_000;
  const arrive = badConnection('sales/addSaleCredit', chance, 0.6);
  const meant: number[] = [];
  for (let payment = 0; payment < Number(process.env.PAYMENTS ?? 40); payment++) {
    // Gives 100, 150 or 200: a draw of 0.5 makes 150. With so few amounts, equal payments in a row
    // are common and the amount alone can't tell them apart.
    const amount = 100 + Math.floor(chance() * 3) * 50;
    meant.push(amount);
    // The list below may show the balance as it was some tries ago.
    let shown = sale.balance;
    // Each turn is a new try at the same payment with a fresh Checkout, until closePayInvoice is
    // called.
    for (let finished = false; !finished; ) {
      if (chance() < 0.5) shown = sale.balance;
      const checkout = new Checkout(
        creditRequest(bench, {
          invoice: { sale_id: sale.id, sale_current_credit_balance: shown, sale_balance_payment: 0 },
          closePayInvoice: () => {
            finished = true;
          },
        }),
      );
      checkout.tenders.type('cash', String(amount));
      let done = false;
      // Not awaited, because pay() may itself be waiting for a question that the loop below has to
      // answer.
      void checkout.pay().then(() => {
        done = true;
      });
      while (!done) {
        const { question } = dialogs;
        // Now and then the app ends at this question: the open pay() is left behind and the next
        // try starts over.
        if (question?.title.startsWith('¡El abono anterior') && chance() < 0.1) {
          dialogs.questions = [];
          preferences.reload();
          break;
        }
        // It is never given up before it is recorded, so a lost one that turns up is this one.
        question?.answer(question.title.startsWith('¡El abono anterior') ? 1 : 0);
        // Lets pending work run; without this pause the loop would block pay() for ever.
        await new Promise((resolve) => setTimeout(resolve, 0));
      }
    }
  }
  await arrive();
  // The sale keeps its newest payment first, hence the reverse. A payment that is missing, doubled
  // or out of order fails here.
  expect(sale.payments.map((payment) => decimal(payment.payment)).reverse()).toEqual(meant);
  expect(sale.balance).toBe(cents(100_000 - meant.reduce((sum, amount) => sum + amount, 0)));
}, 60_000);

const RECORDED = '¡El abono anterior sí quedó registrado!';
const asked = (title: string) => vi.waitFor(() => expect(dialogs.question?.title).toBe(title));

/** Of a debt of 10,000. */
function paying(amount: string) {
  const sale = bench.shop.sales.findLast(({ company_id, balance }) => company_id === 1 && balance > 100);
  if (!sale) throw new Error('nobody owes anything');
  const pay = (typed = amount) => {
    // The balance is read at each call, so a second pay() sees what has changed since the first.
    const invoice = { sale_id: sale.id, sale_current_credit_balance: sale.balance };
    const checkout = new Checkout(creditRequest(bench, { invoice }));
    checkout.tenders.type('cash', typed);
    return checkout.pay();
  };
  Object.assign(sale, { balance: 10_000, payments: [] });
  return { sale, pay };
}

it('what a credit note has taken off a debt since a lost payment stays off', async () => {
  const { sale, pay } = paying('1000');
  bench.trouble.push({ path: 'sales/addSaleCredit', answer: 'lost', times: 1 });
  await pay();
  expect(sale.balance).toBe(9000);
  sale.balance = 5000;
  const next = pay('2000');
  await asked(RECORDED);
  // 5000 less the new 2000 leaves 3000; the lost 1000 had already been taken off before the credit
  // note.
  press('No, abonar ₡ 2,000.00 más');
  await asked('¡Factura realizada con éxito!');
  press('Finalizar');
  await next;
  expect(sale.balance).toBe(3000);
});

it('a payment that the browser has sent twice is asked about, not taken again', async () => {
  const { sale, pay } = paying('1000');
  globalThis.fetch = async (address, request) => {
    // The first answer is dropped, so the checkout only sees the one to the repeated request.
    if (String(address).includes('addSaleCredit')) await honestFetch(address, request);
    return honestFetch(address, request);
  };
  const paid = pay();
  await asked(RECORDED);
  press('Sí, es el mismo');
  await asked('¡Factura realizada con éxito!');
  press('Finalizar');
  await paid;
  expect(sale.balance).toBe(9000);
});
