import { isSet, refuseReport, whole } from '../../api/answers';
import { addOfflineSale } from '../../api/offline';
import { sendSaleElectronicBilling, sendSaleInvoiceEmail } from '../../api/pos';
import { refusesToken, TokenRefused } from '../../api/refusedToken';
import type { SaleRow } from '../../api/salesHistory';
import { changesSince, factsOf } from '../../checkout/facts';
import { isRowOf, pairs, salesAfter, sellsTheSame, timeOf } from '../../checkout/historyRows';
import { STAYS_AS_SENT } from '../../checkout/lostSaleQuestions';
import { billedSales, claimedSales, lostSales, mark, noteUploaded, replace } from '../../checkout/sentSales';
import { tellUndelivered } from '../../checkout/undelivered';
import { currencyFormat } from '../../core/money';
import { isFull } from '../../platform/database';
import { choose, tell } from '../../platform/dialogs';
import { linesOfSale, writeDownSent } from '../store/documents';
import { store } from '../store/store';
import type { Row } from '../store/tables';
import { mayArrive } from '../transfer/Transfer';

/**
 * A sale has no number that the back end could know it by again. When its answer is lost, nobody knows whether it was
 * registered, and sending it again could bill it twice. So what is sent is written down first, and a sale without an
 * answer is looked for in the history before anything else happens to it.
 */

type Sale = Row<'sales'>;

const HOUR = 60 * 60_000;

/** What is written down of a sale that was sent. */
interface Sent {
  /** Null after the device was restored from a backup: it may have been sent since that was made. */
  sent_at: number | null;
  /** The latest sale that the back end had before: this one can only be newer. */
  latest_id: number;
}

/** `open`: nobody knows yet; it can be asked for again in a while. */
export type Outcome = 'registered' | 'refused' | 'open';

/** The newest sale there is. Asking also shows whether there is a connection, before a sale is sent. */
export const latestSale = async (company_id: number): Promise<number> =>
  Math.max(0, ...(await salesAfter(company_id, Number.POSITIVE_INFINITY, 1)).map(({ sale_id }) => whole(sale_id)));

/** The registered sales that may be this one. */
async function alike(sale: Sale, { latest_id, sent_at }: Sent, history: readonly SaleRow[]): Promise<SaleRow[]> {
  const known = await store.all<{ registered_id: number }>('SELECT registered_id FROM sales_upload');
  const company_id = whole(sale.company_id);
  const taken = [...known.map(({ registered_id }) => registered_id), ...claimedSales(company_id)];
  const tries = lostSales(company_id, sale.id).map((lost) => ({ ...lost, others: [...lost.others, ...taken] }));
  if (tries.length > 0) return pairs(tries, history).map(([, row]) => row);
  const lines = await linesOfSale(store, sale.id);
  const goods = lines.map(({ product_id, name, quantity, is_fragment }) => ({
    id: whole(product_id),
    name: name ?? '',
    quantity: quantity ?? 0,
    is_fragment: is_fragment ?? 0,
  }));
  const sent = { currency_id: whole(sale.currency_id), total: sale.total ?? 0, goods };
  const isFree = (id: number) => id > latest_id && !taken.includes(id);
  // The back end keeps the date that this device has given the sale.
  const latest = Math.max(sent_at ?? Number.POSITIVE_INFINITY, timeOf(sale.date)) + HOUR;
  const isLater = (row: SaleRow) => timeOf(row.sale_date) > latest;
  return history.filter((row) => isFree(whole(row.sale_id)) && !isLater(row) && sellsTheSame(sent, row));
}

async function candidates(sale: Sale, sent: Sent): Promise<SaleRow[]> {
  const found = await alike(sale, sent, await salesAfter(whole(sale.company_id), sent.latest_id));
  // The one that needs no question goes first, then that of the same minute.
  const near = (row: SaleRow) => {
    if (agrees(sale, row)) return 0;
    return String(row.sale_date).slice(0, 16) === String(sale.date).slice(0, 16) ? 1 : 2;
  };
  return found.sort((a, b) => near(a) - near(b));
}

const buyerOf = ({ client_name }: { client_name?: unknown }): string =>
  String(client_name ?? '').trim() || 'Cliente no definido';

/** Nobody sells the same to the same customer twice within a second. */
const agrees = (sale: Sale, row: SaleRow): boolean =>
  String(row.sale_date).slice(0, 19) === sale.date && buyerOf(row) === buyerOf(sale);

/** What was sold on paper alone goes out as a ticket. */
const documentOf = ({ electronic_billing_document_type: type }: Sale): number => type ?? 4;

/** The sale as a payment with a connection would have sent it. */
const factsOfStored = async (sale: Sale) => {
  const currency = await store.first<Row<'currency'>>('SELECT * FROM currency WHERE id = ?', [sale.currency_id]);
  return factsOf(
    {
      ...sale,
      payment_type: sale.payment_type_id,
      paid_with_cash: sale.amount_cash,
      paid_with_credit_card: sale.amount_card,
      paid_with_transaction: sale.amount_transaction,
      paid_with_check: sale.amount_check,
      electronic_document_type: documentOf(sale),
    },
    currency?.symbol ?? '',
  );
};

async function isSameSale(sale: Sale, row: SaleRow): Promise<boolean> {
  if (agrees(sale, row)) return true;
  const tries = lostSales(whole(sale.company_id), sale.id).filter((lost) => isRowOf(lost, row));
  const times = tries.map(({ date }) => date.replace(String(sale.date).slice(0, 11), '')).join(' y ');
  const changes = changesSince(
    tries.map(({ facts }) => facts),
    await factsOfStored(sale),
  );
  const answer = await choose(
    `¿La factura ${sale.id} ya está registrada?`,
    `Se perdió la conexión al registrarla.\n\nEn este dispositivo:\n${sale.date}\n` +
      `${times && `Se intentó facturar: ${times}\n`}${buyerOf(sale)}\n\n` +
      `En el sistema, con los mismos productos:\nNo. ${row.sale_invoice_number}, ${row.sale_date}\n` +
      `${buyerOf(row)}\nTotal: ${row.currency}\u00a0${currencyFormat(row.sale_total)}\n\n` +
      `${changes.length > 0 ? `Se envió con otros datos:\n${changes.join('\n')}\n\n` : ''}¿Es la misma venta?`,
    [{ label: 'No, es otra', kind: 'cancel' }, { label: 'Sí, es la misma' }],
  );
  const [title, text] = STAYS_AS_SENT;
  if (answer === 1 && changes.length > 0) await tell(title, `No. ${row.sale_invoice_number}: ${text.toLowerCase()}`);
  return answer === 1;
}

/** The id under which a sale without an answer is registered, 0 when it is not, nothing when that can't be said yet. */
async function lookFor(sale: Sale, sent: Sent): Promise<number | undefined> {
  for (const row of await candidates(sale, sent)) {
    if (await isSameSale(sale, row)) return whole(row.sale_id);
  }
  return mayArrive(`sale ${sale.id}`, sent.sent_at ?? 0) ? undefined : 0;
}

/** Until it holds, or the person gives up: then the sale is looked for next time. */
async function markRegistered(sale: Sale, registered_id: number): Promise<boolean> {
  for (;;) {
    try {
      await store.transaction(async (to) => {
        await to.run('UPDATE sales SET is_sync = 1 WHERE id = ?', [sale.id]);
        await to.run('UPDATE sales_upload SET registered_id = ? WHERE sales_id = ?', [registered_id, sale.id]);
      });
      return true;
    } catch (error) {
      const reason = isFull(error) ? 'No hay espacio en el dispositivo. Libere espacio y continúe.' : '';
      const again = await choose(
        `¡La factura ${sale.id} no se pudo marcar como sincronizada!`,
        `${reason} Ya está registrada en el sistema.`.trim(),
        [{ label: 'Cancelar', kind: 'cancel' }, { label: 'Continuar' }],
      );
      if (again !== 1) return false;
    }
  }
}

/** The electronic document, or else the e-mail. Nothing when none is wanted. */
async function askForDocument(sale: Sale, registered_id: number, electronic: boolean): Promise<unknown> {
  if (electronic) return sendSaleElectronicBilling(registered_id, documentOf(sale), whole(sale.company_id));
  return isSet(sale.send_email) ? sendSaleInvoiceEmail(registered_id, sale.sended_email ?? '') : undefined;
}

/** Only once the sale can't be sent a second time. */
async function follow(sale: Sale, registered_id: number, electronic: boolean): Promise<void> {
  try {
    refuseReport(await askForDocument(sale, registered_id, electronic));
  } catch (error) {
    warnOfDocument(sale.id, electronic, error);
  }
  await store.run('UPDATE sales_upload SET is_followed = 1 WHERE sales_id = ?', [sale.id]).catch(() => undefined);
}

const warnOfDocument = (id: number, electronic: boolean, error?: unknown): void =>
  tellUndelivered(`La factura ${id}`, electronic ? 'document' : 'email', error);

/** Sales that were registered just before the app ended: nobody knows whether their document was asked for. */
export async function warnOfUnfollowed(company_id: number, electronic: boolean): Promise<void> {
  const left = await store.all<{ id: number; send_email: number }>(
    `SELECT s.id, s.send_email FROM sales_upload u JOIN sales s ON s.id = u.sales_id
     WHERE u.registered_id > 0 AND u.is_followed = 0 AND s.company_id = ?`,
    [company_id],
  );
  for (const { id, send_email } of left) {
    if (electronic || isSet(send_email)) warnOfDocument(id, electronic);
    await store.run('UPDATE sales_upload SET is_followed = 1 WHERE sales_id = ?', [id]);
  }
}

/** All rows of the sale as they are stored. */
async function payloadOf(sale: Sale) {
  return {
    sale,
    sales_item: await linesOfSale(store, sale.id),
    sales_item_tax_detail: await store.all<object>(
      `SELECT d.* FROM sales_item_tax_detail d JOIN sales_item i ON i.id = d.sales_item_id
       WHERE i.sales_id = ? ORDER BY i.id, d.id`,
      [sale.id],
    ),
  };
}

/** Tries whose goods were sold again as this sale, and that its upload doesn't look for. */
const billedAs = (sale: Sale) => billedSales(whole(sale.company_id)).filter(({ billed }) => billed === -sale.id);

async function finish(sale: Sale, registered_id: number, electronic: boolean): Promise<Outcome> {
  if (!(await markRegistered(sale, registered_id))) return 'open';
  noteUploaded(whole(sale.company_id), registered_id);
  mark(billedAs(sale), { billed: registered_id });
  await follow(sale, registered_id, electronic);
  return 'registered';
}

const forget = (sale: Sale) => store.run('DELETE FROM sales_upload WHERE sales_id = ?', [sale.id]);

/** Of a sale that never was uploaded only these keep it from being voided: whoever pays next online hears of them. */
export async function releaseTries(sale: Sale): Promise<void> {
  mark(billedAs(sale), { billed: undefined });
  const tries = lostSales(whole(sale.company_id), sale.id);
  if (tries.length === 0) return;
  const released = tries.map((lost) => ({ ...lost, upload: undefined }));
  replace(tries, released);
  await forget(sale);
}

/** All of a company at once, after a backup: what was registered since has its document too. */
async function settleRestored(company_id: number): Promise<void> {
  const sales = await store.all<Sale & Sent>(
    `SELECT s.*, u.latest_id FROM sales s JOIN sales_upload u ON u.sales_id = s.id
     WHERE u.sent_at IS NULL AND u.registered_id IS NULL AND s.company_id = ? ORDER BY s.id`,
    [company_id],
  );
  const history = await salesAfter(company_id, Math.min(...sales.map(({ latest_id }) => latest_id)));
  for (const sale of sales) {
    const row = (await alike(sale, sale, history)).find((one) => agrees(sale, one));
    if (row) await markRegistered(sale, whole(row.sale_id));
    else await forget(sale);
  }
}

const sentOf = (sale: Sale) =>
  store.first<Sent & { registered_id: number | null }>('SELECT * FROM sales_upload WHERE sales_id = ?', [sale.id]);

/** Finds out what became of a sale that was sent before. `refused` means that the back end doesn't have it. */
export async function settleSale(sale: Sale, electronic: boolean): Promise<Outcome> {
  let sent = await sentOf(sale);
  if (sent?.sent_at === null) {
    if (!sent.registered_id) await settleRestored(whole(sale.company_id));
    sent = await sentOf(sale);
    if (sent) return sent.registered_id ? 'registered' : 'open';
  }
  const registered = sent ? await lookFor(sale, sent) : 0;
  if (registered === undefined) return 'open';
  if (sent) {
    const tries = lostSales(whole(sale.company_id), sale.id);
    // One that is not registered may still arrive after this sale is billed.
    const watched = registered ? [] : tries.map((lost) => ({ ...lost, upload: undefined, billed: -sale.id }));
    replace(tries, watched);
  }
  if (registered) return finish(sale, registered, electronic);
  await forget(sale);
  return 'refused';
}

/** The answer; nothing when it makes no sense, as the error page of a server. */
async function send(payload: Awaited<ReturnType<typeof payloadOf>>): Promise<unknown> {
  try {
    return await addOfflineSale(payload);
  } catch (error) {
    if (error instanceof SyntaxError) return undefined;
    throw error;
  }
}

/** Uploads one sale. Throws when the connection is lost: then the sale stays written down as sent. */
export async function uploadSale(sale: Sale, latest_id: number, electronic: boolean): Promise<Outcome> {
  const before = await settleSale(sale, electronic);
  if (before !== 'refused') return before;
  const payload = await payloadOf(sale);
  await writeDownSent(store, sale.id, latest_id);
  const told = await send(payload);
  if (refusesToken(told)) {
    await forget(sale);
    throw new TokenRefused();
  }
  const answer = whole(told);
  if (answer > 0) return finish(sale, answer, electronic);
  // Only a plain refusal says that there is no sale: an error may have come after it was registered.
  if (Number.isNaN(answer)) return 'open';
  await forget(sale);
  return 'refused';
}
