import { asList, asRecord, decimal, isSet, UnexpectedAnswer, verdict, whole } from '../api/answers';
import { addSaleCredit, type SalePayment } from '../api/registerSale';
import { getSale, type SaleDocument } from '../api/saleDocument';
import type { SaleBalance, SaleRow } from '../api/salesHistory';
import { cents, currencyFormat, getQuantity } from '../core/money';
import { choose, waiting } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import type { CreditCheckout } from '../sale/CheckoutRequest';
import { currentSale, saleAndRates } from './currentSale';
import { paidWith, waysOf } from './facts';

/** Payments on credit sales that were sent and not answered. A lost one is known by the balance that it left. */
const LOST = 'unanswered_payments';

interface LostPayment extends Pick<SalePayment, 'sale_id' | 'new_balance' | 'payment' | 'date'> {
  /** The cashier said that it is another one than what is paid now. */
  other?: boolean;
}
type Balance = SaleDocument['sale']['balance_list'][number];

const lostPayments = (): LostPayment[] => preferences.get<LostPayment[]>(LOST) ?? [];

const same = (one: unknown, other: unknown): boolean => cents(decimal(one)) === cents(decimal(other));

/** What became of a payment. Without an id it was refused, or its id is not to be had. */
interface Outcome {
  id: number;
  /** An earlier try had recorded this very payment. */
  known?: true;
  /** An earlier one left less to pay than what is paid now. */
  tooMuch?: true;
  /** Nothing was sent: this much is owed by now, because somebody else has changed it. */
  owed?: number;
}

export async function registerPayment(
  body: SalePayment,
  { invoice }: Pick<CreditCheckout, 'invoice'>,
  symbol: string,
  /** From here on a failure leaves open whether the payment is recorded. */
  inDoubt: () => void,
): Promise<Outcome> {
  const { sale_id } = body;
  const earlier = lostPayments().filter((payment) => payment.sale_id === sale_id);
  if (earlier.length) inDoubt();
  const recorded = earlier.length ? await waiting('Revisando el abono anterior', () => balancesOf(sale_id)) : [];
  const found = earlier.filter((lost) => recorded.some((balance) => isRecordOf(lost, balance)));
  for (const lost of found.filter(({ other }) => !other)) {
    const record = await waiting('Revisando el abono anterior', () => recordOf(lost, invoice));
    if (await isSamePayment(lost, record, body, symbol)) {
      forget(sale_id);
      // Its receipt is printed by this. Without the record there is none.
      return { id: whole(record?.id) || 0, known: true };
    }
    keep(lostPayments().map((payment) => (isRecordOf(payment, lost) ? { ...payment, other: true } : payment)));
  }
  const now = await waiting('Abonando', () => saleAndRates(invoice));
  // The balance goes out with the payment, and would undo what was paid or credited at another register meanwhile.
  const owed = owedOf(now.sale);
  if (!found.length && owed !== undefined && !same(owed, body.last_balance)) return { id: 0, owed };
  const left = owed ?? Math.min(...recorded.map((balance) => decimal(balance.new_balance)));
  const next = found.length ? onBalance(body, left) : body;
  if (decimal(next.new_balance) < 0) return { id: 0, tooMuch: true };
  // The list that the payment was begun from, or the payment itself, may have been open since yesterday.
  const currency = now.currencies.find(({ id }) => whole(id) === whole(body.currency_id));
  const sent = { ...next, currency_exchange: currency?.exchange_rate ?? next.currency_exchange };
  inDoubt();
  const { new_balance, payment, date } = next;
  const before = lostPayments();
  keep([...before, { sale_id, new_balance, payment, date }]);
  const id = verdict(await waiting('Abonando', () => addSaleCredit(sent)));
  if (id > 0) forget(sale_id);
  else if (id === 0) {
    // Browsers send a request again by themselves, and hand over the refusal of the second one alone.
    const isRecorded = (await balancesOf(sale_id)).some((balance) => isRecordOf(next, balance));
    if (isRecorded) return registerPayment(body, { invoice }, symbol, inDoubt);
    keep(before);
  } else throw new UnexpectedAnswer('nothing said of the payment');
  return { id };
}

const keep = (payments: readonly LostPayment[]): void => preferences.set({ [LOST]: payments });

const forget = (sale_id: number): void => keep(lostPayments().filter((payment) => payment.sale_id !== sale_id));

/** The customer may owe other sales too, so only this one's own payments tell. */
async function balancesOf(sale_id: number): Promise<Balance[]> {
  const { sale } = asRecord<SaleDocument>(await getSale(sale_id), 'sale');
  return asList<Balance>(sale.balance_list);
}

/** Nothing when the sale was not found. */
const owedOf = (sale: SaleRow | undefined): number | undefined =>
  sale && (isSet(sale.sale_is_active) ? decimal(sale.sale_current_credit_balance) || 0 : 0);

/** As the history has it; nothing when that doesn't come. */
async function recordOf(lost: LostPayment, invoice: CreditCheckout['invoice']): Promise<SaleBalance | undefined> {
  const sale = await currentSale(invoice).catch(() => undefined);
  return sale?.sale_balance_list?.find((balance) => isRecordOf(lost, balance));
}

const isRecordOf = (lost: LostPayment, balance: Pick<Balance, 'new_balance' | 'payment'>): boolean =>
  same(balance.new_balance, lost.new_balance) && same(balance.payment, lost.payment);

async function isSamePayment(
  lost: LostPayment,
  record: SaleBalance | undefined,
  body: SalePayment,
  symbol: string,
): Promise<boolean> {
  const { cash_amount: cash, card_amount: card, amount_transaction: bank, amount_check: check } = record ?? {};
  const [before, now] = [waysOf({ cash, card, bank, check }, symbol), paidWith(body, symbol)];
  const ways = before && `, con ${before}${before === now ? '' : ` (ahora ${now})`}`;
  const answer = await choose(
    '¡El abono anterior sí quedó registrado!',
    `Abono de ${symbol} ${currencyFormat(lost.payment)} del ${lost.date}${ways}; quedó un saldo de ` +
      `${symbol} ${currencyFormat(lost.new_balance)}. Se perdió la conexión al registrarlo. ¿Es este mismo abono?`,
    [
      { label: `No, abonar ${symbol} ${currencyFormat(body.payment)} más`, kind: 'cancel' },
      { label: 'Sí, es el mismo' },
    ],
  );
  return answer === 1;
}

/** The same payment on what is really left: the screen may still show the balance before the lost one. */
const onBalance = (body: SalePayment, balance: number): SalePayment => ({
  ...body,
  last_balance: cents(balance),
  new_balance: getQuantity(cents(balance - decimal(body.payment))),
});
