import { asList, asRecord, decimal, isSet, UnexpectedAnswer, verdict, whole } from '../api/answers';
import type { SaleLine } from '../api/pos';
import { addSale, type SaleRequest } from '../api/registerSale';
import { ConnectionError } from '../api/request';
import { getSales, type SaleRow, type SalesPage } from '../api/salesHistory';
import { dateText } from '../core/dates';
import { cents } from '../core/money';
import { currentUser } from '../core/session';
import { strip } from '../core/text';
import { waiting } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import { type Goods, goodsOf, sameGoods, shareGoods, without } from './goods';
import { askForVoid, isSameSale } from './lostSaleQuestions';

/**
 * A sale has no number of its own before the back end gives it one. When its answer is lost, nobody knows whether it
 * was registered, and sending it again could bill it twice. So every sale is written down before it is sent, and
 * stays written down until it is known what became of it. The next payment first looks for it in the history.
 */

/** Kept on the device: the app may be ended before the answer is here. */
const LOST = 'unanswered_sales';
const UNCLAIMED = 'unclaimed_sales';
const LATEST = 'latest_sales';
const OWN = 'own_sales';

const DAY = 24 * 60 * 60 * 1000;
/** Nobody comes back for a cart after so long. */
const FORGOTTEN = 3 * DAY;
/** No request is on its way for longer. */
const LATE = 10 * 60 * 1000;
/** The back end's times are whole seconds. */
const SECONDS = 2000;
/** Sales on one page of the history. */
const ROWS = 50;
/** Pages that are searched for a lost sale, and for one that turns up late, which is among the newest. */
const PAGES = 20;
const LATE_PAGES = 3;

/** A sale that was sent, until it is known what became of it. */
interface LostSale extends Pick<SaleRequest, 'company_id' | 'client_id' | 'currency_id' | 'total'> {
  /** Milliseconds, different for each. */
  sent: number;
  date: string;
  cashier: string;
  client_name: string;
  /** Kind and number of the document that was billed; empty for a cart built by hand. */
  origin?: string;
  /** Only a part of its bill. */
  part?: boolean;
  goods: Goods[];
  /** The latest sale that there was before: this one can only be newer. */
  after: number;
  /** Newer sales that are known to be others. */
  others: number[];
  /** What was billed since. Should this one still turn up, the same goods may stand there twice. */
  billed?: number;
  /**
   * It was answered after so many milliseconds. A browser whose connection breaks sends a request again by itself, and
   * hands over the second answer alone.
   */
  took?: number;
}

/** A lost sale that turned out to be registered while somebody else paid. Its own customer may still come back. */
interface Unclaimed {
  lost: LostSale;
  id: number;
  since: number;
}

/** What one payment knows of its own tries: it asks about no sale twice. */
export interface Tries {
  sent: Set<number>;
  /** Sales that are not this one. */
  others: Set<number>;
}

/** What became of a payment. Without an id the sale was refused. */
interface Outcome {
  id: number;
  /** An earlier try had registered it, and this much of the cart is in it: the rest was added later. */
  sold?: readonly Goods[];
}

const lostSales = (company_id: number): LostSale[] =>
  (preferences.get<LostSale[]>(LOST) ?? []).filter(
    (sale) => sale.company_id === company_id && Date.now() - sale.sent < FORGOTTEN,
  );

/** Writes down what `change` makes of each lost sale of the company; nothing takes it off the list. */
function keep(company_id: number, change: (sale: LostSale) => LostSale | undefined, added: LostSale[] = []): void {
  const elsewhere = (preferences.get<LostSale[]>(LOST) ?? []).filter((sale) => sale.company_id !== company_id);
  const here = lostSales(company_id).flatMap((sale) => change(sale) ?? []);
  preferences.set({ [LOST]: [...elsewhere, ...here, ...added] });
}

const latest = (company_id: number): number => preferences.get<Record<number, number>>(LATEST)?.[company_id] ?? 0;

function remember(company_id: number, ids: readonly number[]): void {
  const newest = ids.reduce((largest, id) => Math.max(largest, id || 0), latest(company_id));
  preferences.set({ [LATEST]: { ...preferences.get<Record<number, number>>(LATEST), [company_id]: newest } });
}

/** Sales that this device has made. */
const ownSales = (company_id: number): number[] => preferences.get<Record<number, number[]>>(OWN)?.[company_id] ?? [];

/** This device made the sale, and it is known for whom. */
function claim(company_id: number, id: number): void {
  const own = [...ownSales(company_id), id].slice(-2 * ROWS);
  preferences.set({
    [OWN]: { ...preferences.get<Record<number, number[]>>(OWN), [company_id]: own },
    [UNCLAIMED]: (preferences.get<Unclaimed[]>(UNCLAIMED) ?? []).filter((sale) => sale.id !== id),
  });
}

const unclaimedSales = (company_id: number): Unclaimed[] =>
  (preferences.get<Unclaimed[]>(UNCLAIMED) ?? []).filter(
    ({ lost, since }) => lost.company_id === company_id && Date.now() - since < LATE,
  );

const originOf = ({ sale_from_id, sale_from_order_id }: SaleRequest): string =>
  whole(sale_from_order_id) > 0 ? `${sale_from_id}/${sale_from_order_id}` : '';

/** Another document is another sale. And what was paid of a split bill is no longer on it when all of it is billed. */
function mayBe({ origin, part }: LostSale, body: SaleRequest): boolean {
  const present = originOf(body);
  if (!origin || !present) return true;
  return origin === present && (!part || isSet(body.separated));
}

/** Counts the looks ahead. What one finds while the sale is paid already would be asked about twice. */
let looks = 0;

/** Sends the sale, unless an earlier try turns out to have registered it. */
export async function registerSale(body: SaleRequest, tries: Tries): Promise<Outcome> {
  const { company_id } = body;
  const goods = goodsOf(JSON.parse(body.product_list) as SaleLine[]);
  looks += 1;
  const known = await findAgain(body, goods, tries);
  if (known) return known;
  const sent = Math.max(Date.now(), ...lostSales(company_id).map((sale) => sale.sent + 1));
  tries.sent.add(sent);
  keep(company_id, (sale) => sale, [
    {
      company_id,
      sent,
      client_id: body.client_id,
      client_name: body.client_name ?? '',
      currency_id: body.currency_id,
      total: body.total,
      date: body.date_invoice_manually,
      cashier: currentUser()?.name ?? '',
      goods,
      origin: originOf(body),
      part: isSet(body.separated),
      after: latest(company_id),
      others: [],
    },
  ]);
  const began = Date.now();
  const id = verdict(await waiting('Facturando', () => addSale(body).catch(refuseSilence)));
  if (id > 0) {
    settle(body, goods, sent, id, Date.now() - began);
    return { id };
  }
  if (id === 0) {
    keep(company_id, (sale) => (sale.sent === sent ? undefined : sale));
    return { id };
  }
  // The error may have come after the sale was registered.
  const found = await findAgain(body, goods, tries);
  if (found) return found;
  throw new UnexpectedAnswer('nothing said of the sale');
}

/** Without a connection there is nothing to look at either; an error page is an answer. */
function refuseSilence(error: unknown): void {
  if (error instanceof ConnectionError) throw error;
}

/**
 * One of the tries is registered. The others for this cart stay watched: they may be on their way still. What another
 * customer takes is looked for when he pays.
 */
function settle(body: SaleRequest, cart: readonly Goods[], sent: number, id: number, took?: number): void {
  const { company_id } = body;
  remember(company_id, [id]);
  claim(company_id, id);
  keep(company_id, (sale) => {
    const others = [...sale.others, id];
    if (sale.sent === sent) return took === undefined ? undefined : { ...sale, others, billed: id, took };
    return mayBe(sale, body) && shareGoods(sale.goods, cart) ? { billed: id, ...sale, others } : { ...sale, others };
  });
}

/** What an earlier try has registered, when the cashier says that it is this very sale. */
async function findAgain(body: SaleRequest, cart: readonly Goods[], tries: Tries): Promise<Outcome | undefined> {
  const { company_id } = body;
  const open = () => lostSales(company_id).filter(({ billed }) => billed === undefined);
  const unclaimed = () =>
    unclaimedSales(company_id).filter(
      ({ lost, id }) => !tries.others.has(id) && mayBe(lost, body) && without(lost.goods, cart).length === 0,
    );
  const sought = [...open(), ...unclaimed().map(({ lost }) => lost)];
  if (!sought.some((lost) => mayBe(lost, body))) return undefined;
  const history = await waiting('Revisando la venta anterior', () => salesSince(company_id, sought));
  const rowsOf = ({ lost, id }: Unclaimed): [LostSale, SaleRow][] =>
    history.filter((row) => whole(row.sale_id) === id && isSet(row.sale_is_active)).map((row) => [lost, row]);
  for (;;) {
    const [found] = [...unclaimed().flatMap(rowsOf), ...pairs(open(), history)];
    if (!found) break;
    const [lost, sale] = found;
    const id = whole(sale.sale_id);
    const isOther = (other: LostSale) => ({ ...other, others: [...other.others, id] });
    if (!mayBe(lost, body)) {
      keep(company_id, (other) => (other.sent === lost.sent ? undefined : isOther(other)));
      continue;
    }
    const changed = !sameGoods(lost.goods, cart);
    if (await isSameSale(sale, changed, without(cart, lost.goods).length > 0)) {
      settle(body, cart, lost.sent, id);
      for (const [, twin] of unclaimed().flatMap(rowsOf)) {
        if (await askForVoid(twin, sale, true)) claim(company_id, whole(twin.sale_id));
      }
      await tellOfTwins(company_id, history);
      return changed ? { id, sold: lost.goods } : { id };
    }
    tries.others.add(id);
    // A try of this very payment was not that sale; any other can have been, for a customer before.
    if (!tries.sent.has(lost.sent)) leaveUnclaimed(lost, id);
    keep(company_id, (other) => (other.billed === undefined ? isOther(other) : other));
  }
  keep(company_id, (sale) => (sale.billed === undefined && Date.now() - sale.sent > LATE ? undefined : sale));
  return undefined;
}

function leaveUnclaimed(lost: LostSale, id: number): void {
  const known = (preferences.get<Unclaimed[]>(UNCLAIMED) ?? []).filter(({ since }) => Date.now() - since < LATE);
  if (known.some((sale) => sale.id === id)) return;
  preferences.set({ [UNCLAIMED]: [...known, { lost, id, since: Date.now() }] });
}

/**
 * To be called when a payment begins, while the cashier still types: it learns which sales there were before, and
 * tells of one that is registered twice.
 */
export async function lookAhead(company_id: number): Promise<void> {
  const billed = lostSales(company_id).filter((sale) => sale.billed !== undefined);
  looks += 1;
  const own = looks;
  const mayBeLate = billed.some(({ took }) => took === undefined);
  const history = await salesSince(company_id, billed, mayBeLate ? LATE_PAGES : 1);
  if (own === looks) await tellOfTwins(company_id, history);
}

/** The sales of the days in question, the newest pages first, as far back as the lost ones can be. */
async function salesSince(company_id: number, lost: readonly LostSale[], pages = PAGES): Promise<SaleRow[]> {
  const oldest = lost.reduce((least, { after }) => Math.min(least, after), Number.POSITIVE_INFINITY);
  const dates = [dateText(new Date()), ...lost.map(({ date }) => date)].sort();
  // The back end's clock may be on another day than this device's.
  const day = (text: string, days: number) => dateText(new Date(Date.parse(`${text}T12:00:00`) + days * DAY));
  const found: SaleRow[] = [];
  for (let page = 0; page < pages; page++) {
    const answer = await getSales({
      company_id,
      search: '',
      start_date: day(dates[0], -1),
      end_date: day(dates.at(-1) as string, 1),
      currency_id: 0,
      state: 'all',
      page,
    });
    const sales = asList<SaleRow>(asRecord<SalesPage>(answer).sales);
    found.push(...sales);
    if (sales.length < ROWS || sales.every(({ sale_id }) => whole(sale_id) <= oldest)) break;
  }
  remember(
    company_id,
    found.map(({ sale_id }) => whole(sale_id)),
  );
  return found;
}

/** The lost sales that are in the history, each with its row. No row stands for two of them. */
function pairs(lost: readonly LostSale[], history: readonly SaleRow[]): [LostSale, SaleRow][] {
  const free = new Set([...history].sort((a, b) => whole(a.sale_id) - whole(b.sale_id)));
  return lost.flatMap((sale) => {
    // Where the history writes cashiers in another way than the sign-in, their names tell nothing.
    const named = history.some((row) => isSameName(row.sale_cashier_name, sale.cashier));
    const row = [...free].find(
      (candidate) => isRowOf(sale, candidate) && (!named || isSameName(candidate.sale_cashier_name, sale.cashier)),
    );
    if (!row) return [];
    free.delete(row);
    return [[sale, row]];
  });
}

function isRowOf(lost: LostSale, row: SaleRow): boolean {
  const id = whole(row.sale_id);
  return id > lost.after && !lost.others.includes(id) && isAlike(lost, row);
}

function isAlike(lost: LostSale, row: SaleRow): boolean {
  return (
    isSet(row.sale_is_active) &&
    whole(row.currency_id) === whole(lost.currency_id) &&
    cents(decimal(row.sale_total)) === cents(decimal(lost.total)) &&
    isCustomerOf(lost, row) &&
    sameGoods(lost.goods, goodsOf(row.sale_product_list ?? []))
  );
}

const isCustomerOf = ({ client_id, client_name }: LostSale, row: SaleRow): boolean =>
  whole(client_id) > 0 ? whole(row.client_id) === whole(client_id) : isSameName(row.client_name, client_name);

/** However it is written. */
const isSameName = (one: string | null | undefined, other: string): boolean =>
  strip(one ?? '').trim() === strip(other).trim();

/** NaN without an hour. */
const timeOf = (row?: SaleRow): number =>
  /\d:\d/.test(String(row?.sale_date)) ? Date.parse(String(row?.sale_date).replace(' ', 'T')) : Number.NaN;

/**
 * A try that was billed again and is registered after all, or a sale that the browser sent twice: the cashier learns
 * which of the two to void. Somebody else may have sold the same under the same name, so a try stays watched until its
 * own sale has been told of.
 */
async function tellOfTwins(company_id: number, history: readonly SaleRow[]): Promise<void> {
  const rowOf = (id: number | undefined) => history.find(({ sale_id }) => whole(sale_id) === id);
  const mayBeTwin = (lost: LostSale, twin: SaleRow): boolean => {
    const apart = timeOf(twin) - timeOf(rowOf(lost.billed));
    // Long after the other one was billed, the same goods are simply the next customer's.
    if (lost.took === undefined) return !(apart > LATE);
    // Where another register sells the same under this name, two at one moment say nothing.
    const own = ownSales(company_id);
    const sellsElsewhere = history.some(
      (row) =>
        row !== twin &&
        !own.includes(whole(row.sale_id)) &&
        isAlike(lost, row) &&
        isSameName(row.sale_cashier_name, lost.cashier),
    );
    return Math.abs(apart) <= lost.took + SECONDS && !sellsElsewhere;
  };
  for (;;) {
    // What may belong to a sale that is still to be paid is asked about then.
    const lostOnes = lostSales(company_id);
    const open = lostOnes.filter(({ billed }) => billed === undefined);
    const watched = lostOnes.filter(({ billed }) => billed !== undefined);
    const [found] = pairs(watched, history).filter(
      ([lost, twin]) => !open.some((sale) => isRowOf(sale, twin)) && mayBeTwin(lost, twin),
    );
    if (!found) break;
    const [lost, twin] = found;
    const isTwin = await askForVoid(twin, rowOf(lost.billed), lost.took === undefined);
    const id = whole(twin.sale_id);
    if (isTwin) claim(company_id, id);
    keep(company_id, (sale) => {
      if (isTwin && sale.sent === lost.sent) return undefined;
      // What is voided is nobody's sale any more.
      return isTwin || sale.billed !== undefined ? { ...sale, others: [...sale.others, id] } : sale;
    });
  }
  const isOver = ({ billed, took, sent }: LostSale): boolean =>
    billed !== undefined && ((took !== undefined && rowOf(billed) !== undefined) || Date.now() - sent > LATE);
  keep(company_id, (sale) => (isOver(sale) ? undefined : sale));
}
