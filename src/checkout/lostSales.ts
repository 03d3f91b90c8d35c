import { isSet, UnexpectedAnswer, verdict, whole } from '../api/answers';
import type { SaleLine } from '../api/pos';
import { addSale, type SaleRequest } from '../api/registerSale';
import { ConnectionError } from '../api/request';
import type { SaleRow } from '../api/salesHistory';
import { steadyTime } from '../core/clock';
import { getTime } from '../core/dates';
import { currentUser } from '../core/session';
import { waiting } from '../platform/dialogs';
import { type Facts, factsOf } from './facts';
import { type Goods, goodsOf, sameGoods, shareGoods, without } from './goods';
import { isRowOf, lookedThrough, pairs, salesSince, sellsElsewhere } from './historyRows';
import { askForVoid, isSameSale } from './lostSaleQuestions';
import {
  claim,
  deny,
  drop,
  isSettled,
  type LostSale,
  latest,
  leaveUnclaimed,
  lostSales,
  mark,
  openSales,
  remember,
  ruleOut,
  stillWaits,
  type Unclaimed,
  unclaimedSales,
  writeDown,
} from './sentSales';
import { stopLooking, tellOfTwins } from './twins';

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
  /** The earlier try, as it was sent. */
  sent?: LostSale;
}

/** What is being paid now. */
interface Present {
  body: SaleRequest;
  goods: Goods[];
  facts: Facts;
}

const originOf = ({ sale_from_id, sale_from_order_id }: SaleRequest): string =>
  whole(sale_from_order_id) > 0 ? `${sale_from_id}/${sale_from_order_id}` : '';

/** Another document is another sale. And what was paid of a split bill is no longer on it when all of it is billed. */
function mayBe({ origin, part }: LostSale, body: SaleRequest): boolean {
  const present = originOf(body);
  if (!origin || !present) return true;
  return origin === present && (!part || isSet(body.separated));
}

/**
 * Sends the sale, unless an earlier try turns out to have registered it. `mayGoOn` is asked in between: what the try
 * itself did to the document that is paid, nobody else has done. Nothing is sent, and nothing answered, when it says no.
 */
export async function registerSale(
  body: SaleRequest,
  symbol: string,
  tries: Tries,
  mayGoOn: () => Promise<boolean>,
): Promise<Outcome | undefined> {
  const { company_id } = body;
  const goods = goodsOf(JSON.parse(body.product_list) as SaleLine[]);
  const present = { body, goods, facts: factsOf(body, symbol) };
  stopLooking();
  const known = await findAgain(present, tries).catch((error) => {
    stillWaits(company_id, goods, tries.sent);
    throw error;
  });
  if (known) return known;
  if (!(await mayGoOn())) return undefined;
  const sent = Math.max(Date.now(), ...lostSales(company_id).map((sale) => sale.sent + 1));
  tries.sent.add(sent);
  const sale: LostSale = {
    company_id,
    sent,
    payment: Math.min(...tries.sent),
    client_id: body.client_id,
    client_name: body.client_name ?? '',
    currency_id: body.currency_id,
    total: body.total,
    date: `${body.date_invoice_manually} ${getTime()}`,
    cashier: currentUser()?.name ?? '',
    goods,
    facts: present.facts,
    document: whole(body.electronic_document_type),
    origin: originOf(body),
    part: isSet(body.separated),
    after: latest(company_id),
    others: [],
  };
  writeDown(sale);
  const began = steadyTime();
  const id = verdict(await waiting('Facturando', () => addSale(body).catch(refuseSilence)));
  const took = steadyTime() - began;
  if (id > 0) {
    settle(body, goods, id);
    mark([sale], { billed: id, took });
    deny(tries.others);
    return { id };
  }
  if (id === 0) {
    drop([sale]);
    return { id };
  }
  // The error may have come after the sale was registered.
  const before = tries.others.size;
  const found = await findAgain(present, tries);
  if (found) return found;
  // Whoever was asked has said that this one is still to be billed.
  if (tries.others.size > before) return registerSale(body, symbol, tries, mayGoOn);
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
function settle(body: SaleRequest, cart: readonly Goods[], id: number): void {
  const { company_id } = body;
  remember(company_id, [id]);
  claim(company_id, id);
  const alike = openSales(company_id).filter((sale) => mayBe(sale, body) && shareGoods(sale.goods, cart));
  mark(alike, { billed: id });
}

/** What an earlier try has registered, when the cashier says that it is this very sale. */
async function findAgain(present: Present, tries: Tries): Promise<Outcome | undefined> {
  const { body, goods: cart } = present;
  const { company_id } = body;
  const unclaimed = () =>
    unclaimedSales(company_id).filter(
      ({ lost, id }) => !tries.others.has(id) && mayBe(lost, body) && without(lost.goods, cart).length === 0,
    );
  const sought = [...openSales(company_id), ...unclaimed().map(({ lost }) => lost)];
  if (!sought.some((lost) => mayBe(lost, body))) return undefined;
  const history = await waiting('Revisando la venta anterior', () => salesSince(company_id, sought));
  const rowsOf = ({ lost, id }: Unclaimed): [LostSale, SaleRow][] =>
    history.filter((row) => whole(row.sale_id) === id && isSet(row.sale_is_active)).map((row) => [lost, row]);
  for (;;) {
    const [found] = [...unclaimed().flatMap(rowsOf), ...pairs(openSales(company_id), history)];
    if (!found) break;
    const [lost, sale] = found;
    const id = whole(sale.sale_id);
    if (!mayBe(lost, body)) {
      drop([lost]);
      ruleOut(lostSales(company_id), id);
      continue;
    }
    const alike = openSales(company_id).filter((other) => other.sent !== lost.sent && isRowOf(other, sale));
    if (await isSameSale(sale, [lost, ...alike], present, sellsElsewhere(lost, sale, history))) {
      settle(body, cart, id);
      drop([lost]);
      for (const [, twin] of unclaimed().flatMap(rowsOf)) {
        if (await askForVoid(twin, sale.sale_invoice_number, true)) claim(company_id, whole(twin.sale_id));
      }
      await tellOfTwins(company_id, history);
      return { id, sent: lost, sold: sameGoods(lost.goods, cart) ? undefined : lost.goods };
    }
    tries.others.add(id);
    // A try of this very payment was not that sale; any other can have been, for a customer before.
    if (!tries.sent.has(lost.sent)) leaveUnclaimed(lost, id);
    ruleOut(openSales(company_id), id);
  }
  drop(openSales(company_id).filter(isSettled));
  const after = lookedThrough(history);
  const behind = openSales(company_id).filter((sale) => sale.after < after);
  mark(behind, { after });
  return undefined;
}
