import type { SaleRequest } from '../api/registerSale';
import { steadyTime } from '../core/clock';
import { preferences } from '../platform/preferences';
import type { Facts } from './facts';
import { type Goods, sameGoods, without } from './goods';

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
const UPLOADED = 'uploaded_sales';

/** No request is on its way for longer. */
export const LATE = 10 * 60 * 1000;
/** Whoever sells again without a connection does so within this time: an older try is another customer's. */
const SAME_CUSTOMER = 5 * 60 * 1000;
/** How many of its own sales the device knows. */
const KNOWN = 100;

/**
 * A sale that was sent, until it is known what became of it:
 *
 * | state          | for example                                                      | `billed` | `took` | `upload` |
 * | -------------- | ---------------------------------------------------------------- | -------- | ------ | -------- |
 * | open           | its answer got lost, and nobody has paid the same since          |          |        |          |
 * | billed again   | the next try became the sale 812                                 | 812      |        |          |
 * | sold offline   | its goods are in sale 7 of this device, which had no connection  | -7       |        |          |
 * | left to upload | they are all of that sale 7: its upload looks for this one first |          |        | 7        |
 * | answered       | it is the sale 812 itself, and the answer took 300 ms            | 812      | 300    |          |
 */
export interface LostSale extends Pick<SaleRequest, 'company_id' | 'client_id' | 'currency_id' | 'total'> {
  /** Milliseconds, different for each. */
  sent: number;
  /** When somebody last asked in vain what has become of it. */
  asked?: number;
  /** The first try of the same payment. */
  payment: number;
  upload?: number;
  /** With the time of day. */
  date: string;
  cashier: string;
  client_name: string;
  /** Kind and number of the document that was billed; empty for a cart built by hand. */
  origin: string;
  /** Only a part of its bill. */
  part: boolean;
  goods: Goods[];
  /** What else was sent, and the kind of its electronic document. */
  facts: Facts;
  document: number;
  /** The latest sale that there was before: this one can only be newer. */
  after: number;
  /** Newer sales that are known to be others. */
  others: number[];
  /** This one came up too late to be it, and so did all that are newer. */
  before?: number;
  billed?: number;
  /**
   * It was answered after so many milliseconds. A browser whose connection breaks sends a request again by itself, and
   * hands over the second answer alone.
   */
  took?: number;
}

/** A lost sale that turned out to be registered while somebody else paid. Its own customer may still come back. */
export interface Unclaimed {
  lost: LostSale;
  id: number;
  /** Somebody has said that it wasn't his, and paid his own. */
  denied?: boolean;
}

/** When the app, since its last start, first knew of each: a date would say nothing on a clock that is wrong. */
const met = new Map<string, number>();

/** Whether a try, or an unclaimed sale, has been known for longer than any request is on its way. */
function isOld(name: string): boolean {
  const since = met.get(name) ?? steadyTime();
  met.set(name, since);
  return steadyTime() - since > LATE;
}

/** What is not registered by now never will be. */
export const isSettled = ({ sent }: LostSale): boolean => isOld(`try ${sent}`);

const stored = (): LostSale[] => preferences.get<LostSale[]>(LOST) ?? [];

/** With `upload` those that this upload looks for, otherwise all others. */
export const lostSales = (company_id: number, upload?: number): LostSale[] =>
  stored().filter((sale) => sale.company_id === company_id && sale.upload === upload);

export const openSales = (company_id: number): LostSale[] =>
  lostSales(company_id).filter(({ billed }) => billed === undefined);

/** Should one of them still turn up, the same goods may stand there twice. */
export const billedSales = (company_id: number): LostSale[] =>
  lostSales(company_id).filter(({ billed }) => billed !== undefined);

/** What else is known of them may have changed since they were read. */
const isOneOf = (sales: readonly LostSale[], { company_id, sent, upload }: LostSale): boolean =>
  sales.some((sale) => sale.company_id === company_id && sale.sent === sent && sale.upload === upload);

export const replace = (sales: readonly LostSale[], by: readonly LostSale[]): void =>
  preferences.set({ [LOST]: [...stored().filter((sale) => !isOneOf(sales, sale)), ...by] });

export const writeDown = (sale: LostSale): void => replace([], [sale]);

export const drop = (sales: readonly LostSale[]): void => replace(sales, []);

const change = (sales: readonly LostSale[], to: (sale: LostSale) => LostSale): void =>
  preferences.set({ [LOST]: stored().map((sale) => (isOneOf(sales, sale) ? to(sale) : sale)) });

export const mark = (sales: readonly LostSale[], as: Partial<LostSale>): void =>
  change(sales, (sale) => ({ ...sale, ...as }));

/** The registered sale `id` is none of these. */
export const ruleOut = (sales: readonly LostSale[], id: number): void =>
  change(sales, (sale) => ({ ...sale, others: [...sale.others, id] }));

export const latest = (company_id: number): number =>
  preferences.get<Record<number, number>>(LATEST)?.[company_id] ?? 0;

export function remember(company_id: number, ids: readonly number[]): void {
  const newest = ids.reduce((largest, id) => Math.max(largest, id || 0), latest(company_id));
  preferences.set({ [LATEST]: { ...preferences.get<Record<number, number>>(LATEST), [company_id]: newest } });
}

const known = (key: string, company_id: number): number[] =>
  preferences.get<Record<number, number[]>>(key)?.[company_id] ?? [];

const withKnown = (key: string, company_id: number, id: number) => ({
  [key]: {
    ...preferences.get<Record<number, number[]>>(key),
    [company_id]: [...known(key, company_id), id].slice(-KNOWN),
  },
});

/** Sales that this device has made with a connection. */
export const claimedSales = (company_id: number): number[] => known(OWN, company_id);

/** All sales that this device has made. */
export const ownSales = (company_id: number): number[] => [...claimedSales(company_id), ...known(UPLOADED, company_id)];

/** It is none of the lost ones. A device that was restored from a backup has to find it once more: it isn't claimed. */
export function noteUploaded(company_id: number, id: number): void {
  remember(company_id, [id]);
  preferences.set(withKnown(UPLOADED, company_id, id));
  ruleOut(lostSales(company_id), id);
}

/** This device made the sale, and it is known for whom: it is none of the lost ones. */
export function claim(company_id: number, id: number): void {
  const isNewest = id === latest(company_id);
  const passOver = (sale: LostSale): LostSale => {
    if (sale.company_id !== company_id || id >= (sale.before ?? Number.POSITIVE_INFINITY)) return sale;
    return isNewest && isSettled(sale) ? { ...sale, before: id } : { ...sale, others: [...sale.others, id] };
  };
  preferences.set({
    ...withKnown(OWN, company_id, id),
    [UNCLAIMED]: unclaimed().filter((sale) => sale.id !== id),
    [LOST]: stored().map(passOver),
  });
}

const unclaimed = (): Unclaimed[] =>
  (preferences.get<Unclaimed[]>(UNCLAIMED) ?? []).filter(({ id }) => !isOld(`sale ${id}`));

export const unclaimedSales = (company_id: number): Unclaimed[] =>
  unclaimed().filter(({ lost }) => lost.company_id === company_id);

/** It stays to be claimed, for a while. */
export function leaveUnclaimed(lost: LostSale, id: number): void {
  if (!unclaimed().some((sale) => sale.id === id)) preferences.set({ [UNCLAIMED]: [...unclaimed(), { lost, id }] });
}

/** Somebody who was asked about these sales has paid another one. After the second nobody is asked again. */
export function deny(ids: ReadonlySet<number>): void {
  const left = unclaimed().filter(({ id, denied }) => !denied || !ids.has(id));
  preferences.set({ [UNCLAIMED]: left.map((sale) => (ids.has(sale.id) ? { ...sale, denied: true } : sale)) });
}

/**
 * What may have registered these goods for somebody who is still to pay: all tries of one payment, the latest with the
 * same goods, or else the latest that more was added to. Entering many goods again takes long: `began` is when that was
 * begun.
 */
export function triesOf(company_id: number, goods: readonly Goods[], began = Date.now()): LostSale[] {
  const tries = [...unclaimedSales(company_id).map(({ lost }) => lost), ...openSales(company_id)]
    .filter((lost) => without(lost.goods, goods).length === 0)
    .sort((one, other) => one.sent - other.sent);
  const recent = tries.filter(({ sent, asked = sent }) => began - asked < SAME_CUSTOMER);
  const last = recent.findLast((lost) => sameGoods(lost.goods, goods)) ?? recent.at(-1);
  return last ? tries.filter(({ payment }) => payment === last.payment) : [];
}

/** Somebody has tried in vain to pay these goods: the customer of an earlier try is still here. */
export function stillWaits(company_id: number, goods: readonly Goods[], own: ReadonlySet<number> = new Set()): void {
  const tries = new Set([...own, ...triesOf(company_id, goods).map(({ sent }) => sent)]);
  if (tries.size === 0) return;
  const renewed = (lost: LostSale) => (tries.has(lost.sent) ? { ...lost, asked: Date.now() } : lost);
  preferences.set({
    [LOST]: stored().map(renewed),
    [UNCLAIMED]: unclaimed().map((sale) => ({ ...sale, lost: renewed(sale.lost) })),
  });
}

/** They were sold again without a connection: no other customer is asked about them. */
export function leave(tries: readonly LostSale[], to: Pick<LostSale, 'upload' | 'billed'>): void {
  const [{ company_id, payment }] = tries;
  const before = lostSales(company_id).filter((lost) => lost.payment === payment);
  const left = tries.map((lost) => ({ ...lost, ...to }));
  replace(before, left);
  preferences.set({ [UNCLAIMED]: unclaimed().filter(({ lost }) => lost.payment !== payment) });
}
