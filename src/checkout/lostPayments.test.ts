import { afterEach, beforeAll, expect, it, vi } from 'vitest';
import { dice } from '../../backend/dice';
import { testBackend } from '../../backend/testing';
import { decimal } from '../api/answers';
import { cents } from '../core/money';
import { dialogs } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import { badConnection, honestFetch } from './badConnection';
import { Checkout } from './Checkout';
import { creditRequest } from './testRequest';

const bench = testBackend();
vi.spyOn(console, 'log').mockImplementation(() => {});
vi.spyOn(console, 'warn').mockImplementation(() => {});
beforeAll(() => bench.signIn());
afterEach(() => {
  globalThis.fetch = honestFetch;
});

it('every payment on a credit sale is recorded once, however bad the connection', async () => {
  const { chance } = dice(Number(process.env.SEED ?? 11));
  const sale = bench.shop.sales.findLast(({ company_id, balance }) => company_id === 1 && balance > 100);
  if (!sale) throw new Error('nobody owes anything');
  sale.balance = 100_000;
  const arrive = badConnection('sales/addSaleCredit', chance, 0.6);
  const meant: number[] = [];
  for (let payment = 0; payment < Number(process.env.PAYMENTS ?? 40); payment++) {
    const amount = 100 + Math.floor(chance() * 3) * 50;
    meant.push(amount);
    // The list below may show the balance as it was some tries ago.
    let shown = sale.balance;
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
      void checkout.pay().then(() => {
        done = true;
      });
      while (!done) {
        const { question } = dialogs;
        if (question?.title.startsWith('¡El abono anterior') && chance() < 0.1) {
          dialogs.questions = [];
          preferences.reload();
          break;
        }
        // It is never given up before it is recorded, so a lost one that turns up is this one.
        question?.answer(question.title.startsWith('¡El abono anterior') ? 1 : 0);
        await new Promise((resolve) => setTimeout(resolve, 0));
      }
    }
  }
  await arrive();
  expect(sale.payments.map((payment) => decimal(payment.payment)).reverse()).toEqual(meant);
  expect(sale.balance).toBe(cents(100_000 - meant.reduce((sum, amount) => sum + amount, 0)));
}, 60_000);
