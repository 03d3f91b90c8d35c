import { decimal, whole } from '../src/api/answers';
import type { ShiftTotals } from '../src/api/cash';
import { isOnCredit } from '../src/api/codes';
import type { Tenders } from '../src/api/registerSale';
import type { SaleBalance } from '../src/api/salesHistory';
import { cents } from '../src/core/money';
import type { Register, Sale, Shop } from './records';
import { followUpOf, type Refund } from './saleRecord';

/** The number that a voiding would have as a record: dates don't tell what came first within a second. */
interface Voiding {
  id: number;
}

type Movement = Sale | SaleBalance | Refund | Voiding;

/** At which register a payment was taken, or money given back, when it was not where the sale was made. */
const places = new WeakMap<Movement, number>();

export const notePlace = (movement: Movement, cash_id: unknown) => void places.set(movement, whole(cash_id));

/** A dollar that pays an old debt is worth what it is on that day. */
const rates = new WeakMap<SaleBalance, number>();

export const noteRate = (payment: SaleBalance, rate: unknown) => void rates.set(payment, decimal(rate));

const voidings = new WeakMap<Sale, Voiding>();

export function noteVoiding(shop: Shop, sale: Sale, cash_id: unknown): void {
  const voiding = { id: shop.nextId() };
  voidings.set(sale, voiding);
  notePlace(voiding, cash_id);
}

type Sums = Record<'cash' | 'card' | 'check' | 'transaction', number>;

const NOTHING: Sums = { cash: 0, card: 0, check: 0, transaction: 0 };

const added = (parts: Sums[]): Sums =>
  parts.reduce(
    (sum, part) => ({
      cash: sum.cash + part.cash,
      card: sum.card + part.card,
      check: sum.check + part.check,
      transaction: sum.transaction + part.transaction,
    }),
    NOTHING,
  );

/** What stayed of a sale's tenders: the change went back out of the drawer. */
const paidAtOnce = (sale: Tenders & Pick<Sale, 'amount_change'>): Sums => ({
  cash: decimal(sale.paid_with_cash) - decimal(sale.amount_change),
  card: decimal(sale.paid_with_credit_card),
  check: decimal(sale.paid_with_check),
  transaction: decimal(sale.paid_with_transaction),
});

const paidLater = (payment: SaleBalance): Sums => ({
  cash: decimal(payment.cash_amount),
  card: decimal(payment.card_amount),
  check: decimal(payment.amount_check),
  transaction: decimal(payment.amount_transaction),
});

const totalOf = ({ cash, card, check, transaction }: Sums): number => cash + card + check + transaction;

const through = (sums: Sums, rate: number): Sums => ({
  cash: sums.cash / rate,
  card: sums.card / rate,
  check: sums.check / rate,
  transaction: sums.transaction / rate,
});

/**
 * What the register's shift has brought so far: of one currency in its own amounts, or of all (0) in the base one.
 * What a sale that is voided here had brought to this shift never came; the cash that it had brought before, or at
 * another register, leaves the drawer.
 */
export function shiftTotals(shop: Shop, register: Register, currency_id: number): ShiftTotals {
  const [atOnce, initial, later]: Sums[][] = [[], [], []];
  let [credit, cashBack, credited] = [0, 0, 0];
  for (const sale of shop.sales) {
    if (sale.company_id !== register.company_id || (currency_id && whole(sale.currency_id) !== currency_id)) continue;
    const rate = currency_id ? 1 : sale.rate;
    const here = (movement: Movement) =>
      movement.id > register.since && (places.get(movement) ?? sale.cash_id) === register.id;
    const elsewhere = (movement: Movement) => !here(movement);
    const { refunds } = followUpOf(sale);
    const voiding = voidings.get(sale);
    if (voiding && here(voiding)) {
      const before = sale.payments.filter(elsewhere).map(paidLater);
      const paid = added(here(sale) ? before : [paidAtOnce(sale), ...before]).cash;
      cashBack += refunds.filter(elsewhere).reduce((left, { cash }) => left - cash, paid) / rate;
      continue;
    }
    if (here(sale)) {
      const onCredit = isOnCredit(sale.payment_type);
      (onCredit ? initial : atOnce).push(through(paidAtOnce(sale), rate));
      if (onCredit) credit += decimal(sale.total) / rate;
    }
    for (const payment of sale.payments.filter(here))
      later.push(through(paidLater(payment), currency_id ? 1 : (rates.get(payment) ?? rate)));
    for (const refund of refunds.filter(here)) {
      cashBack += refund.cash / rate;
      credited += refund.credit / rate;
    }
  }
  return written(added(atOnce), added(initial), added(later), credit, cashBack, credited);
}

function written(sold: Sums, initial: Sums, later: Sums, credit: number, cashBack: number, credited: number) {
  const returned = cashBack + credited;
  const totals: Record<keyof ShiftTotals, number> = {
    total_cash: sold.cash,
    total_card: sold.card,
    total_transaction: sold.transaction,
    total_check: sold.check,
    total_credito: credit,
    notas_debito: 0,
    total_devoluciones: returned,
    global_ventas: totalOf(sold) + credit - returned,
    total_abono: totalOf(later),
    total_abono_cash: later.cash,
    total_abono_card: later.card,
    total_abonos_check: later.check,
    total_abonos_transaction: later.transaction,
    total_pago_inicial: totalOf(initial),
    pago_inicial_efectivo: initial.cash,
    pago_inicial_tarjeta: initial.card,
    pago_inicial_cheque: initial.check,
    pago_inicial_transaction: initial.transaction,
    entradas: 0,
    total_reportado_salida: cashBack,
    salidas: cashBack,
    notas_credito: credited,
  };
  return Object.fromEntries(
    Object.entries(totals).map(([key, amount]) => [key, cents(amount).toFixed(2)]),
  ) as unknown as ShiftTotals;
}
