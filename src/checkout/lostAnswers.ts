import { asList, asRecord, decimal, isSet, whole } from '../api/answers';
import type { Value } from '../api/pos';
import {
  addSale,
  addSaleCredit,
  getSale,
  getSales,
  type SalePayment,
  type SaleRequest,
  type SaleRow,
  type SalesPage,
} from '../api/sales';
import { getDate } from '../core/dates';
import { cents, currencyFormat } from '../core/money';
import { choose, waiting } from '../platform/dialogs';
import { preferences } from '../platform/preferences';

/**
 * A sale has no number of its own before the back end gives it one. When its answer is lost, nobody knows whether it
 * was registered, and sending it again could bill it twice. So the next payment first looks for it in the day's sales.
 */

/** Kept on the device: the app may be ended before the answer is here. */
const SALE = 'unanswered_sale';
const PAYMENT = 'unanswered_payment';

interface LostSale extends Pick<SaleRequest, 'company_id' | 'currency_id' | 'date_invoice_manually' | 'total'> {
  goods: string;
  /** The latest sale that this device had been told of: the lost one can only be newer. */
  latest: number;
}
type LostPayment = Pick<SalePayment, 'sale_id' | 'last_balance' | 'new_balance'>;

let latest = 0;

/** The id of the registered sale; anything not above 0 means that there is none. */
export async function registerSale(body: SaleRequest): Promise<number> {
  const { company_id, currency_id, date_invoice_manually, total } = body;
  const lost = preferences.get<LostSale>(SALE);
  const found = lost?.company_id === company_id && (await waiting('Revisando la venta anterior', () => findLost(lost)));
  if (found) {
    const id = remember(whole(found.sale_id));
    if (await isSameSale(found)) return id;
  }
  const sold = goods(JSON.parse(body.product_list));
  preferences.set({ [SALE]: { company_id, currency_id, date_invoice_manually, total, goods: sold, latest } });
  return remember(whole(await waiting('Facturando', () => addSale(body))));
}

function remember(id: number): number {
  preferences.remove(SALE);
  latest = Math.max(latest, id || 0);
  return id;
}

async function findLost(lost: LostSale): Promise<SaleRow | undefined> {
  const [from, until] = [lost.date_invoice_manually, getDate()].sort();
  const { sales } = asRecord<SalesPage>(
    await getSales({
      company_id: lost.company_id,
      search: '',
      start_date: from,
      end_date: until,
      currency_id: lost.currency_id,
      state: 'all',
      page: 0,
    }),
  );
  return asList<SaleRow>(sales).find(
    (sale) =>
      whole(sale.sale_id) > lost.latest &&
      isSet(sale.sale_is_active) &&
      cents(decimal(sale.sale_total)) === cents(decimal(lost.total)) &&
      goods(sale.sale_product_list ?? []) === lost.goods,
  );
}

/** What was sold, as a text that can be compared. */
const goods = (lines: { id: number; quantity: Value }[]): string =>
  lines
    .map(({ id, quantity }) => `${whole(id)}×${decimal(quantity)}`)
    .sort()
    .join();

const isSameSale = async (sale: SaleRow): Promise<boolean> =>
  (await choose(
    '¡La venta anterior sí quedó registrada!',
    `Factura No. ${sale.sale_invoice_number}, ${sale.sale_date}, por ${sale.currency} ${currencyFormat(sale.sale_total)}. ` +
      'Se perdió la conexión al facturarla. ¿Es esta misma venta?',
    [{ label: 'No, facturar otra', kind: 'cancel' }, { label: 'Sí, es la misma' }],
  )) === 1;

/** The payment's id. 'known' means that an earlier try had recorded it already. */
export async function registerPayment(body: SalePayment): Promise<number | 'known'> {
  const lost = preferences.get<LostPayment>(PAYMENT);
  // One that begins at another balance is the customer's next payment.
  const again = lost?.sale_id === body.sale_id && lost.last_balance === body.last_balance;
  if (again && (await waiting('Revisando el abono anterior', () => wasRecorded(lost)))) {
    preferences.remove(PAYMENT);
    return 'known';
  }
  const { sale_id, last_balance, new_balance } = body;
  preferences.set({ [PAYMENT]: { sale_id, last_balance, new_balance } });
  const id = whole(await waiting('Abonando', () => addSaleCredit(body)));
  preferences.remove(PAYMENT);
  return id;
}

async function wasRecorded({ sale_id, new_balance }: LostPayment): Promise<boolean> {
  const { sale } = await getSale(sale_id);
  // The customer may owe other sales too, so only this one's own payments tell.
  return sale.balance_list.some((payment) => cents(decimal(payment.new_balance)) === cents(decimal(new_balance)));
}
