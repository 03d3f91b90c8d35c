import { makeObservable, observable, observableShallow, runInAction } from 'mobx';
import { asList, asRecord, decimal, isNone, UnexpectedAnswer, whole } from '../../api/answers';
import type { SaleLine } from '../../api/pos';
import { ConnectionError } from '../../api/request';
import {
  addTableOrderItem,
  type DocumentLine,
  deleteTableOrderItem,
  getTableOrder,
  getTableOrders,
  getTakeAwayOrder,
  getTakeAwayOrders,
  type OrderTotals,
  type RestaurantOrder,
  type RestaurantTable,
  type TakeAwayOrder,
  updateTableOrder,
  updateTableOrderItem,
} from '../../api/table';
import { sleep } from '../../core/dates';
import { reportFailure } from '../../core/failure';
import { exact } from '../../core/money';
import { lineOfOrder } from '../../sale/documentLines';
import { withQuantity } from '../../sale/lines';

/** What is needed to find an order: a take-away order has no table. */
export interface OrderPlace {
  order_id: number;
  table_id: number;
  company_id: number;
}

/** The order as it is now; undefined when it was billed or voided, also when its table has a new one. */
export async function readOrder(place: OrderPlace): Promise<RestaurantOrder | undefined> {
  const { order_id, table_id, company_id } = place;
  const answer = await (table_id ? getTableOrder(table_id, company_id) : getTakeAwayOrder(order_id, company_id));
  if (!isNone(answer)) {
    const order = asRecord<RestaurantOrder>(answer, 'order_id', 'products');
    return whole(order.order_id) === order_id ? order : undefined;
  }
  // "None" empties carts: a back end in trouble may say so of an order that its own lists still have.
  if (await (table_id ? readTable(place) : readTakeAway(place))) throw new UnexpectedAnswer('order expected');
}

const readTakeAway = async ({ order_id, company_id }: OrderPlace): Promise<TakeAwayOrder | undefined> =>
  asList<TakeAwayOrder>(await getTakeAwayOrders(String(order_id), company_id, 0)).find(
    (row) => whole(row.order_id) === order_id,
  );

/** The table of an order, with the name that the order has now. A search finds it in a shorter answer. */
export async function readTable(
  { order_id, company_id }: OrderPlace,
  search = '',
): Promise<RestaurantTable | undefined> {
  const { tables } = asRecord<Awaited<ReturnType<typeof getTableOrders>>>(
    await getTableOrders(search, company_id, 0, 0, 1000),
  );
  return asList<RestaurantTable>(tables).find((row) => whole(row.order_id) === order_id);
}

type LineKey = Pick<SaleLine, 'id' | 'count'>;

export const isLine = (row: DocumentLine, { id, count }: LineKey): boolean =>
  whole(row.id) === whole(id) && whole(row.quick_product_id) === whole(count);

/** What a head says besides the amounts. */
export type Term = 'discount' | 'service' | 'client';

/** A change on its way, with everything as it was when it was made. */
export interface Change {
  kind: 'add' | 'update' | 'remove' | 'head';
  line?: SaleLine;
  /** Of an update or a removal: units that the cart had before it. */
  from?: number;
  /** Of a removal: how many such lines stay. */
  stay?: number;
  /** Of a head: its name was typed here. Otherwise the order keeps the one that it has. */
  renames?: boolean;
  /** Of a head: the whole bill is paid. With that the order may be gone already, and nobody waits for the answer. */
  last?: boolean;
  /** What was set here with it. The rest stays as the order has it. */
  terms?: readonly Term[];
  totals: OrderTotals;
  date: string;
}

export type Outcome = (kind: Change['kind'], done: boolean, line?: SaleLine) => void;

/** Milliseconds until a change that did not arrive is sent again. */
const RETRY = 3000;
/** A back end that answers everything else, but not this change, refuses it. */
const PATIENCE = 5;
/** A request that was given up can still arrive this much later. */
const LATE = 30_000;

const isSame = (change: Change, { id, count }: LineKey): boolean =>
  whole(change.line?.id) === whole(id) && whole(change.line?.count) === whole(count);

/** With the terms of the order: other waiters may have set them since. */
function withTerms(totals: OrderTotals, order: RestaurantOrder | undefined, own: readonly Term[] = []): OrderTotals {
  if (!order) return totals;
  const { discount_percent, apply_service_tax, client_id, client_name } = order;
  const is_general_discount = decimal(discount_percent) > 0 ? 1 : 0;
  return {
    ...totals,
    ...(!own.includes('discount') && { discount_percent: discount_percent ?? 0, is_general_discount }),
    ...(!own.includes('service') && { apply_service_tax }),
    ...(!own.includes('client') && { client_id: client_id || null, client_name: client_name || null }),
  };
}

/** A number, as a text or not. Anything else says nothing of what was asked. */
function verdict(answer: unknown): number {
  const number = typeof answer === 'object' ? Number.NaN : whole(answer as string);
  if (Number.isNaN(number)) throw new Error('no verdict');
  return number;
}

/**
 * The way from this device to one open order. Its changes go one after the other, each until it has arrived, whatever
 * the cart shows meanwhile. Other devices change the same order: what they did is never written over.
 */
export class OrderLink {
  changes: Change[] = [];
  /** A try failed, and since then something has been waiting; the next try follows by itself. */
  broken = false;
  /** Counts the changes made here: an answer from before the latest is out of date. */
  version = 0;
  private running = false;
  private reviewing = false;
  private latestChange?: Change = undefined;
  /** The first change was sent before: it may have arrived. */
  private again = false;
  private failures = 0;
  /** Units in the latest request for a line. */
  private written = 0;
  private wake: () => void = () => undefined;
  private listeners: ((arrived: boolean) => void)[] = [];
  /** Lines that were made here, with the units that they should have. */
  private readonly own = new Map<number, number>();
  /** Units of each line as the cart has them. */
  private readonly shown = new Map<number, number>();
  /** Lines with a request that had no answer, since when, and the units that it would write. */
  private readonly doubted = new Map<number, { since: number; units: Set<number> }>();
  /** Lines that stood there twice, when it is not sure how many of them were taken off. */
  private readonly trimmed = new Map<number, SaleLine>();
  /** What was brought to the order, and when it arrived. */
  private readonly brought = new Map<string, number>();

  constructor(
    readonly place: OrderPlace,
    public outcome: Outcome,
  ) {
    makeObservable(this, { changes: observableShallow, broken: observable });
  }

  /**
   * Two waiters may tap the same dish at the same moment: each lets only the line grow that he began. While an older
   * number of it may still arrive it stays as it is.
   */
  grows({ count }: LineKey): boolean {
    return this.own.has(whole(count)) && !this.doubtOf(whole(count));
  }

  private doubtOf(count: number): ReadonlySet<number> | undefined {
    const doubt = this.doubted.get(count);
    return doubt && Date.now() - doubt.since < LATE ? doubt.units : undefined;
  }

  private doubt(count: number, units: number): void {
    this.doubted.set(count, { since: Date.now(), units: new Set(this.doubtOf(count)).add(units) });
  }

  /** Dishes that arrived so late that a bill made meanwhile may lack them. */
  get latest(): string[] {
    return [...this.brought].filter(([, time]) => Date.now() - time < LATE).map(([name]) => name);
  }

  /** All that the order holds is on the bill that is being made here. */
  billed(): void {
    this.brought.clear();
  }

  /** Whether a line, or its latest change, is still on its way. */
  waits(line: LineKey): boolean {
    return this.changes.some((change) => isSame(change, line));
  }

  /** Lines as the order has them. */
  know(lines: readonly SaleLine[], own = false): void {
    for (const { count, quantity } of lines) {
      if (own || this.own.has(whole(count))) this.own.set(whole(count), decimal(quantity));
      this.shown.set(whole(count), decimal(quantity));
    }
  }

  add(line: SaleLine, totals: OrderTotals, date: string): void {
    this.know([line], true);
    this.push({ kind: 'add', line: { ...line }, totals, date });
  }

  update(line: SaleLine, totals: OrderTotals, date: string): void {
    const from = this.shown.get(whole(line.count));
    this.know([line]);
    const waiting = this.unsent.findLast((change) => isSame(change, line) && change.kind !== 'remove');
    if (!waiting) this.push({ kind: 'update', line: { ...line }, from, totals, date });
    else this.replace(waiting, [{ ...waiting, line: { ...line }, totals, date }]);
  }

  remove(line: SaleLine, totals: OrderTotals, date: string): void {
    if (this.own.has(whole(line.count))) this.own.set(whole(line.count), 0);
    const waiting = this.unsent.filter((change) => isSame(change, line));
    for (const change of waiting) this.replace(change, []);
    // The order never heard of a line that was still waiting here; its totals follow.
    if (waiting.some(({ kind }) => kind === 'add')) this.push({ kind: 'head', totals, date });
    else this.push({ kind: 'remove', line: { ...line }, from: this.shown.get(whole(line.count)), totals, date });
  }

  head(totals: OrderTotals, date: string, terms: readonly Term[], typedName = false): void {
    const older = this.unsent.filter(({ kind }) => kind === 'head');
    for (const change of older) this.replace(change, []);
    const set = [...terms, ...older.flatMap((change) => change.terms ?? [])];
    this.push({ kind: 'head', totals, date, terms: set, renames: typedName || older.some(({ renames }) => renames) });
  }

  /** The whole bill is paid. */
  end(totals: OrderTotals, date: string): void {
    this.push({ kind: 'head', totals, date, last: true });
  }

  /** What can still be changed: the first one is on its way, or may even have arrived. */
  private get unsent(): Change[] {
    return this.changes.slice(this.running ? 1 : 0);
  }

  private replace(change: Change, by: Change[]): void {
    runInAction(() => this.changes.splice(this.changes.indexOf(change), 1, ...by));
    this.version += 1;
  }

  /** What an earlier start of the app could not send; the first of it may have arrived. */
  resume(changes: readonly Change[]): void {
    this.again = true;
    const line = changes[0]?.line;
    if (line) this.doubt(whole(line.count), decimal(line.quantity));
    for (const change of changes) {
      const count = whole(change.line?.count);
      if (change.kind === 'add' && change.line) this.own.set(count, decimal(change.line.quantity));
      this.push(change);
    }
  }

  private push(change: Change): void {
    this.version += 1;
    this.latestChange = change;
    runInAction(() => this.changes.push(change));
    if (this.running) return;
    this.running = true;
    void this.run();
  }

  /** The order is gone: what was meant for it has nowhere to go. */
  forget(): void {
    runInAction(() => {
      this.changes = [];
      this.broken = false;
    });
    this.wake();
  }

  /** Tries at once; true when nothing waits any more, false when that try failed too. */
  flush(): Promise<boolean> {
    if (!this.running) return Promise.resolve(true);
    return new Promise((resolve) => {
      this.listeners.push(resolve);
      this.wake();
    });
  }

  private tell(arrived: boolean): void {
    const { listeners } = this;
    this.listeners = [];
    for (const listener of listeners) listener(arrived);
  }

  private async run(): Promise<void> {
    for (let [change] = this.changes; change; [change] = this.changes) {
      try {
        const done = await this.deliver(change);
        this.finish(change, done);
      } catch (error) {
        if (this.failures >= PATIENCE) this.finish(change, false);
        else await this.pause(change, error);
      }
    }
    this.running = false;
    this.tell(true);
    void this.review();
  }

  /** What was given up may arrive when nobody has the table open here any more: its guests would pay for it twice. */
  private async review(): Promise<void> {
    if (this.reviewing) return;
    this.reviewing = true;
    while ([...this.doubted.keys()].some((count) => this.doubtOf(count))) {
      await sleep(RETRY);
      const { version, latestChange } = this;
      if (this.running || !latestChange) continue;
      const order = await readOrder(this.place).catch(() => undefined);
      if (order && version === this.version) this.mend(order.products, latestChange.totals, latestChange.date);
    }
    this.reviewing = false;
  }

  private finish(change: Change, done: boolean): void {
    this.again = false;
    this.failures = 0;
    const position = this.changes.indexOf(change);
    runInAction(() => {
      if (position >= 0) this.changes.splice(position, 1);
      this.broken &&= this.changes.length > 0;
    });
    const { kind, line, last } = change;
    if (done && line && kind !== 'remove') this.brought.set(line.name, Date.now());
    if (position >= 0 && !last) this.outcome(kind, done, line);
  }

  private async pause(change: Change, error: unknown): Promise<void> {
    this.again = true;
    if (change.line) {
      this.doubt(whole(change.line.count), this.written);
    }
    if (change.line && change.stay) this.trimmed.set(whole(change.line.count), change.line);
    if (!this.broken) reportFailure(error);
    const next = new Promise<void>((resolve) => {
      const timer = setTimeout(resolve, RETRY);
      this.wake = () => {
        clearTimeout(timer);
        resolve();
      };
    });
    runInAction(() => {
      this.broken = true;
    });
    this.tell(false);
    await next;
    // Taken back meanwhile: the next one was never sent.
    if (this.changes[0] !== change) this.again = false;
  }

  /** True when the change is on the order, false when the back end refuses it. */
  private async deliver(change: Change): Promise<boolean> {
    const { kind, line, date } = change;
    if (!this.again) this.written = Number.NaN;
    if (change.last) return verdict(await updateTableOrder(change.totals)) === 1;
    const order = await readOrder(this.place);
    if (!order) return kind === 'remove';
    const totals = withTerms(change.totals, order, change.terms);
    try {
      if (!line) return verdict(await updateTableOrder(change.renames ? totals : await this.withName(totals))) === 1;
      const rows = order.products.filter((row) => isLine(row, line));
      if (kind === 'update') return await this.write({ ...change, totals }, line, rows);
      if (kind === 'remove') {
        if (rows.length > (change.stay ?? 0))
          await this.takeOff({ ...change, totals }, line, decimal(rows[0].quantity));
        return true;
      }
      this.written = decimal(line.quantity);
      return rows.length > 0 || verdict(await addTableOrderItem(bodyOf(totals, date, line))) > 0;
    } catch (error) {
      // The order could be read a moment ago: it is this change that fails.
      if (!(error instanceof ConnectionError)) this.failures += 1;
      throw error;
    }
  }

  /** What another waiter has brought of it since stays. */
  private async takeOff({ from, totals, date }: Change, line: SaleLine, present: number): Promise<void> {
    const left = from === undefined ? 0 : exact(present - from);
    if (!(left > 0)) await deleteTableOrderItem({ ...totals, product: JSON.stringify(line) });
    else if (present !== this.written) {
      this.written = left;
      await updateTableOrderItem(bodyOf(totals, date, withQuantity(line, left)));
    }
  }

  /** Another waiter may have given the table a name since it was opened here. */
  private async withName(totals: OrderTotals): Promise<OrderTotals> {
    const table = this.place.table_id ? await readTable(this.place) : undefined;
    return table ? { ...totals, rest_table_name: table.rest_table_name ?? '' } : totals;
  }

  /**
   * Others change the order too, and guests pay parts of it: only the difference made here is written. A line that is
   * gone by now comes back with that alone.
   */
  private async write({ from, totals, date }: Change, line: SaleLine, [row]: DocumentLine[]): Promise<boolean> {
    const count = whole(line.count);
    const present = decimal(row?.quantity ?? 0);
    const wanted = decimal(line.quantity);
    const arrived = this.again && (present === wanted || present === this.written);
    const quantity = arrived ? present : from === undefined ? wanted : present + wanted - from;
    if (!row && !(quantity > 0)) return false;
    const written = quantity > 0 && quantity !== wanted ? withQuantity(line, quantity) : line;
    this.written = decimal(written.quantity);
    const body = bodyOf(totals, date, written);
    const done = row ? verdict(await updateTableOrderItem(body)) === 1 : verdict(await addTableOrderItem(body)) > 0;
    // It may have been taken off here meanwhile.
    if (done && this.own.get(count)) this.own.set(count, this.written);
    return done;
  }

  /**
   * A request that was given up may arrive after all: a line made here stands on the order twice then, or with an older
   * quantity, or again after it was removed. All that is put right; the rows that stay are handed over.
   */
  mend(rows: readonly DocumentLine[], totals: OrderTotals, date: string): DocumentLine[] {
    const seen = new Set<number>();
    for (const [count, line] of this.trimmed) {
      const wanted = this.own.get(count) ?? 0;
      this.trimmed.delete(count);
      if (rows.some((row) => isLine(row, line)) || wanted === 0) continue;
      this.push({ kind: 'add', line: withQuantity(line, wanted), totals, date });
    }
    return rows.flatMap((row) => {
      const count = whole(row.quick_product_id);
      const wanted = this.own.get(count);
      const doubt = this.doubtOf(count);
      if (wanted === undefined || !doubt) return [row];
      const line = lineOfOrder(row, '');
      if (wanted === 0 || seen.has(count)) {
        this.push({ kind: 'remove', line, stay: wanted === 0 ? 0 : 1, totals, date });
        // Which of the two was taken off is up to the back end.
        if (wanted !== 0) this.push({ kind: 'update', line: withQuantity(line, wanted), totals, date });
        return [];
      }
      seen.add(count);
      // Fewer than any late request could have written: some are paid.
      if (wanted === decimal(row.quantity) || !doubt.has(decimal(row.quantity))) return [row];
      this.push({ kind: 'update', line: withQuantity(line, wanted), totals, date });
      return [{ ...row, quantity: wanted }];
    });
  }
}

const bodyOf = (totals: OrderTotals, date: string, line: SaleLine) => ({
  ...totals,
  date,
  product: JSON.stringify(line),
});
