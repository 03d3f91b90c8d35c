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

/** A sale that was sent, until it is known what became of it. */
export interface LostSale extends Pick<SaleRequest, 'company_id' | 'client_id' | 'currency_id' | 'total'> {
  /** Milliseconds, different for each. */
  sent: number;
  /** When somebody last asked in vain what has become of it. */
  asked?: number;
  /** The first try of the same payment. */
  payment?: number;
  /** It was sold again without a connection, under this number: only the upload of that looks for it. */
  upload?: number;
  /** With the time of day, unless an older app has sent it. */
  date: string;
  cashier: string;
  client_name: string;
  /** Kind and number of the document that was billed; empty for a cart built by hand. */
  origin?: string;
  /** Only a part of its bill. */
  part?: boolean;
  goods: Goods[];
  /** What else was sent, and the kind of its electronic document: not known of what an older app has sent. */
  facts?: Facts;
  document?: number;
  /** The latest sale that there was before: this one can only be newer. */
  after: number;
  /** Newer sales that are known to be others. */
  others: number[];
  /** This one came up too late to be it, and so did all that are newer. */
  before?: number;
  /**
   * What was billed since; below 0 the number of a sale without a connection. Should this one still turn up, the same
   * goods may stand there twice.
   */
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

/** With `upload` those that were sold again under that number, otherwise all others. */
export const lostSales = (company_id: number, upload?: number): LostSale[] =>
  (preferences.get<LostSale[]>(LOST) ?? []).filter((sale) => sale.company_id === company_id && sale.upload === upload);

/** Writes down what `change` makes of each of these lost sales; nothing takes it off the list. */
export function keep(
  company_id: number,
  change: (sale: LostSale) => LostSale | undefined,
  added: LostSale[] = [],
  upload?: number,
): void {
  const here = lostSales(company_id, upload);
  const elsewhere = (preferences.get<LostSale[]>(LOST) ?? []).filter((sale) => !here.includes(sale));
  preferences.set({ [LOST]: [...elsewhere, ...here.flatMap((sale) => change(sale) ?? []), ...added] });
}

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

/** It is not claimed: a device that was restored from a backup has to find it once more. */
export const noteUploaded = (company_id: number, id: number): void =>
  preferences.set(withKnown(UPLOADED, company_id, id));

/** This device made the sale, and it is known for whom: it is none of the lost ones. */
export function claim(company_id: number, id: number): void {
  const lost = preferences.get<LostSale[]>(LOST) ?? [];
  const isNewest = id === latest(company_id);
  const passOver = (sale: LostSale): LostSale => {
    if (sale.company_id !== company_id || id >= (sale.before ?? Number.POSITIVE_INFINITY)) return sale;
    return isNewest && isSettled(sale) ? { ...sale, before: id } : { ...sale, others: [...sale.others, id] };
  };
  preferences.set({
    ...withKnown(OWN, company_id, id),
    [UNCLAIMED]: unclaimed().filter((sale) => sale.id !== id),
    [LOST]: lost.map(passOver),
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
  const tries = [...unclaimedSales(company_id).map(({ lost }) => lost), ...lostSales(company_id)]
    .filter((lost) => lost.billed === undefined && without(lost.goods, goods).length === 0)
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
    [LOST]: (preferences.get<LostSale[]>(LOST) ?? []).map(renewed),
    [UNCLAIMED]: unclaimed().map((sale) => ({ ...sale, lost: renewed(sale.lost) })),
  });
}

/** They were sold again without a connection: no other customer is asked about them. */
export function leave(tries: readonly LostSale[], to: Pick<LostSale, 'upload' | 'billed'>): void {
  const [{ company_id, payment }] = tries;
  const isOther = (lost: LostSale) => lost.payment !== payment;
  const left = tries.map((lost) => ({ ...lost, ...to }));
  keep(company_id, (lost) => (isOther(lost) ? lost : undefined), left);
  preferences.set({ [UNCLAIMED]: unclaimed().filter(({ lost }) => isOther(lost)) });
}
