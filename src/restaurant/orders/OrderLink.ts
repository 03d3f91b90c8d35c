import { makeObservable, observable, observableShallow, runInAction } from 'mobx';
import { decimal, refuseReport, UnexpectedAnswer, verdict, whole } from '../../api/answers';
import type { SaleLine } from '../../api/pos';
import { ConnectionError } from '../../api/request';
import {
  addTableOrderItem,
  type DocumentLine,
  deleteTableOrderItem,
  type OrderItem,
  type OrderTotals,
  type RestaurantOrder,
  updateTableOrder,
  updateTableOrderItem,
} from '../../api/table';
import { steadyTime } from '../../core/clock';
import { sleep } from '../../core/dates';
import { reportFailure } from '../../core/failure';
import { exact } from '../../core/money';
import { lineOfOrder } from '../../sale/documentLines';
import { withQuantity } from '../../sale/lines';
import { changedParts, type PartName, withOthers } from './lineParts';
import { type Correction, LATE, OwnLines } from './OwnLines';
import { isLine, type LineKey, type OrderPlace, readOrder, readTable } from './readOrder';

/** What a head says besides the amounts. */
export type Term = 'discount' | 'service' | 'client';

export interface LineChange extends Correction {
  /** Of an update or a removal: units that the cart had before it. */
  from?: number;
  /** Of an update: what was changed here besides the quantity. The rest stays as the order has it. */
  set?: readonly PartName[];
  totals: OrderTotals;
  date: string;
}

interface HeadChange {
  kind: 'head';
  /** Its name was typed here. Otherwise the order keeps the one that it has. */
  renames?: boolean;
  /** The whole bill is paid. With that the order may be gone already, and nobody waits for the answer. */
  last?: boolean;
  /** What was set here with it. The rest stays as the order has it. */
  terms?: readonly Term[];
  totals: OrderTotals;
  date: string;
}

/** A change on its way, with everything as it was when it was made. */
export type Change = LineChange | HeadChange;

/** What became of a change: an order that is gone was billed or voided by somebody else. */
type Result = 'done' | 'refused' | 'gone';

export type Outcome = (change: Change, result: Result) => void;

/** Milliseconds until a change that did not arrive is sent again. */
const RETRY = 3000;
/** After so many a bill is made that was begun before a dish arrived. Nobody begins and ends one in that time. */
const BILLED = 3000;
/** A back end that answers everything else, but not this change after so many tries, refuses it. */
const TRIES = 5;

const isSame = (change: Change, { id, count }: LineKey): change is LineChange =>
  change.kind !== 'head' && whole(change.line.id) === whole(id) && whole(change.line.count) === whole(count);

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

/** An answer that is no verdict says nothing of what was asked. */
function resultOf(answer: unknown, isDone: (number: number) => boolean): Result {
  const number = verdict(answer);
  if (Number.isNaN(number)) throw new UnexpectedAnswer();
  return isDone(number) ? 'done' : 'refused';
}

const isOne = (number: number) => number === 1;
const isPositive = (number: number) => number > 0;

/**
 * The way from this device to one open order. Its changes go one after the other, each until it has arrived, whatever
 * the cart shows meanwhile. Other devices change the same order: what they did is never written over.
 */
export class OrderLink {
  /** What people call its table. */
  name = '';
  changes: Change[] = [];
  /** A try failed, and since then something has been waiting; the next try follows by itself. */
  broken = false;
  /** The order was voided here without an answer, and nobody has looked at it since. */
  inDoubt = false;
  /** Counts the changes made here: an answer from before the latest is out of date. */
  version = 0;
  private running = false;
  private reviewing = false;
  private latestChange?: Change = undefined;
  private failures = 0;
  /** Units that the order had of the first change's line, and those that a request without an answer gave it. */
  private tried?: { from: number; to: number } = undefined;
  private wake: () => void = () => undefined;
  private listeners: ((arrived: boolean) => void)[] = [];
  private readonly own = new OwnLines();
  /** The lines as the cart has them. */
  private readonly shown = new Map<number, SaleLine>();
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
  grows(line: LineKey): boolean {
    return this.own.has(line) && !this.own.isDoubtful(line);
  }

  /** Dishes that arrived so late that a bill made meanwhile may lack them. */
  get latest(): string[] {
    return [...this.brought].filter(([, time]) => steadyTime() - time < LATE).map(([name]) => name);
  }

  /** Dishes that came to an order which others may be billing right now. */
  bring(lines: readonly SaleLine[]): void {
    for (const { name } of lines) this.brought.set(name, steadyTime());
  }

  /**
   * What a bill may lack that was made elsewhere while these dishes were on their way. Nothing as long as it could still
   * come, and once the order has been seen after that.
   */
  async missed(): Promise<string[]> {
    const { latest, brought } = this;
    const rests = steadyTime() - Math.max(...brought.values()) > BILLED;
    if (latest.length === 0 || this.changes.length > 0 || !rests) return [];
    const order = await readOrder(this.place);
    brought.clear();
    return order ? [] : latest;
  }

  /** A look that began before the order was voided tells nothing of that. */
  doubt(): void {
    this.inDoubt = true;
    this.version += 1;
  }

  /** All that the order holds is on the bill that is being made here. */
  billed(): void {
    this.brought.clear();
  }

  /** Whether a line, or its latest change, is still on its way. */
  waits(line: LineKey): boolean {
    return this.changes.some((change) => isSame(change, line));
  }

  /**
   * Units of a line that the order has, or will have, after this change came to nothing. What waits behind that still
   * arrives, unless the order is gone.
   */
  unitsThere(line: SaleLine, failed?: Change, result: Result = 'gone'): number {
    if (result === 'refused' && this.waits(line)) return decimal(line.quantity);
    const change = [failed, ...this.changes].find((candidate) => !!candidate && isSame(candidate, line));
    return change ? (change.from ?? 0) : decimal(line.quantity);
  }

  /** The lines as the cart has them now: its next change is measured from there. */
  know(lines: readonly SaleLine[]): void {
    for (const line of lines) {
      if (this.own.has(line)) this.own.want(line, decimal(line.quantity));
      this.shown.set(whole(line.count), { ...line });
    }
  }

  /** The same of lines that were made here. */
  knowOwn(lines: readonly SaleLine[]): void {
    for (const line of lines) this.own.want(line, decimal(line.quantity));
    this.know(lines);
  }

  /** An earlier order of these lines had no answer: arriving late, it brings them once more. */
  expect(lines: readonly SaleLine[], totals: OrderTotals, date: string): void {
    for (const line of lines) {
      if (!this.own.has(line)) this.own.want(line, 0);
      this.own.doubt(line);
    }
    this.latestChange ??= { kind: 'head', totals, date };
    void this.review();
  }

  add(line: SaleLine, totals: OrderTotals, date: string): void {
    this.knowOwn([line]);
    this.push({ kind: 'add', line: { ...line }, totals, date });
  }

  /** Tells what was changed of it besides its quantity. */
  update(line: SaleLine, totals: OrderTotals, date: string): readonly PartName[] {
    const before = this.shown.get(whole(line.count));
    const set = before && changedParts(before, line);
    const isEqual = set?.length === 0 && before?.cabys_code === line.cabys_code;
    // Written again as it was, it could undo what another waiter is changing right now.
    if (isEqual && unitsOf(before) === decimal(line.quantity)) return [];
    this.know([line]);
    const waiting = this.unsent.filter((change) => isSame(change, line)).findLast(({ kind }) => kind !== 'remove');
    if (!waiting) this.push({ kind: 'update', line: { ...line }, from: unitsOf(before), set, totals, date });
    else {
      const all = waiting.set && set && [...waiting.set, ...set];
      this.replace(waiting, [{ ...waiting, line: { ...line }, set: all, totals, date }]);
      // Whatever goes out last says what the order comes to.
      const last = this.changes[this.changes.length - 1];
      this.latestChange = { ...last, totals };
      this.replace(last, [this.latestChange]);
    }
    return set ?? [];
  }

  remove(line: SaleLine, totals: OrderTotals, date: string): void {
    if (this.own.has(line)) this.own.want(line, 0);
    const waiting = this.unsent.filter((change) => isSame(change, line));
    for (const change of waiting) this.replace(change, []);
    // The order never heard of a line that was still waiting here; its totals follow.
    if (waiting.some(({ kind }) => kind === 'add')) this.push({ kind: 'head', totals, date });
    else {
      // Nor did it of a number that was still waiting: it has what it had before that.
      const from = waiting.length > 0 ? waiting[0].from : unitsOf(this.shown.get(whole(line.count)));
      this.push({ kind: 'remove', line: { ...line }, from, totals, date });
    }
  }

  head(totals: OrderTotals, date: string, terms: readonly Term[], typedName = false): void {
    const older = this.unsent.filter((change) => change.kind === 'head');
    for (const change of older) this.replace(change, []);
    const set = [...terms, ...older.flatMap((change) => change.terms ?? [])];
    this.push({ kind: 'head', totals, date, terms: set, renames: typedName || older.some(({ renames }) => renames) });
  }

  /** The whole bill is paid. */
  end(totals: OrderTotals, date: string): void {
    this.billed();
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
    const [first] = changes;
    // Until they have arrived they stay written down.
    this.broken = true;
    if (first && first.kind !== 'head') {
      const to = first.kind === 'remove' ? 0 : decimal(first.line.quantity);
      this.tried = { from: first.from ?? 0, to };
      this.own.doubt(first.line, to);
    }
    for (const change of changes) {
      if (change.kind === 'add') this.own.want(change.line, decimal(change.line.quantity));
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
        this.finish(change, await this.deliver(change));
      } catch (error) {
        if (this.failures >= TRIES) this.finish(change, 'refused');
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
    while (this.own.anyDoubtful) {
      await sleep(RETRY);
      const { version, latestChange } = this;
      if (this.running || !latestChange) continue;
      const order = await readOrder(this.place).catch(() => undefined);
      if (order && version === this.version) this.mend(order.products, latestChange.totals, latestChange.date);
    }
    this.reviewing = false;
  }

  private finish(change: Change, result: Result): void {
    this.tried = undefined;
    this.failures = 0;
    const position = this.changes.indexOf(change);
    if (change.kind !== 'head') {
      const { kind, line, from = kind === 'add' ? 0 : undefined } = change;
      if (result !== 'done' && from !== undefined) this.countFrom(line, from);
      if (kind === 'remove' && result !== 'refused') this.brought.delete(line.name);
      else if (result === 'done') this.bring([line]);
    }
    runInAction(() => {
      if (position >= 0) this.changes.splice(position, 1);
      this.broken &&= this.changes.length > 0;
    });
    if (position >= 0 && !(change.kind === 'head' && change.last)) this.outcome(change, result);
  }

  private async pause(change: Change, error: unknown): Promise<void> {
    if (change.kind !== 'head' && this.tried) {
      this.own.doubt(change.line, this.tried.to);
      if (change.stay) this.own.doubtTrimmed(change.line);
    }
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
    if (this.changes[0] !== change) this.tried = undefined;
  }

  private async deliver(change: Change): Promise<Result> {
    if (change.kind === 'head' && change.last) return resultOf(await updateTableOrder(change.totals), isOne);
    const order = await readOrder(this.place);
    // What never was on it is on no bill.
    if (!order) return change.kind === 'remove' && change.from === 0 ? 'done' : 'gone';
    try {
      if (change.kind === 'head') {
        const totals = withTerms(change.totals, order, change.terms);
        return resultOf(await updateTableOrder(change.renames ? totals : await this.withName(totals)), isOne);
      }
      const { kind, line, date } = change;
      const totals = withTerms(change.totals, order);
      const rows = order.products.filter((row) => isLine(row, line));
      if (kind === 'update') return await this.write({ ...change, totals }, rows);
      if (kind === 'remove') {
        if (rows.length > (change.stay ?? 0)) await this.takeOff({ ...change, totals }, rows[0]);
        return 'done';
      }
      if (rows.length > 0) return 'done';
      this.tried = { from: 0, to: decimal(line.quantity) };
      return resultOf(await addTableOrderItem(bodyOf(totals, date, line)), isPositive);
    } catch (error) {
      // The order could be read a moment ago: it is this change that fails.
      if (!(error instanceof ConnectionError)) this.failures += 1;
      throw error;
    }
  }

  /**
   * Whether the latest try of a difference has arrived, though it had no answer. Guests may have paid some of the dish
   * since: whichever takes fewer of them is the likelier.
   */
  private hasArrived(present: number): boolean {
    if (!this.tried || this.tried.from === this.tried.to) return false;
    const { from, to } = this.tried;
    const lowers = to < from;
    return lowers ? present <= to : present > from;
  }

  /** What another waiter has brought of it since stays. */
  private async takeOff({ line, from, totals, date }: LineChange, row: DocumentLine): Promise<void> {
    const present = decimal(row.quantity);
    if (from !== undefined && this.hasArrived(present)) return;
    const left = from === undefined ? 0 : Math.max(0, exact(present - from));
    this.tried = { from: present, to: left };
    if (left === 0) refuseReport(await deleteTableOrderItem({ ...totals, product: JSON.stringify(line) }));
    else {
      const others = withOthers(line, lineOfOrder(row, line.currency), []);
      await updateTableOrderItem(bodyOf(totals, date, withQuantity(others, left)));
    }
  }

  /** Another waiter may have given the table a name since it was opened here. */
  private async withName(totals: OrderTotals): Promise<OrderTotals> {
    const table = this.place.table_id ? await readTable(this.place) : undefined;
    return table ? { ...totals, rest_table_name: table.rest_table_name ?? '' } : totals;
  }

  /**
   * Others change the order too, and guests pay parts of it: only the difference made here is written.
   *
   * | from | wanted | the order has                    | it gets       |
   * | ---- | ------ | -------------------------------- | ------------- |
   * | 2    | 3      | 2                                | 3             |
   * | 2    | 3      | 4: another waiter brought two    | 5             |
   * | 3    | 4      | 1: two are paid                  | 2             |
   * | 2    | 3      | no such line: both are paid      | a line with 1 |
   * | 3    | 1      | 1: more are paid than are wanted | no such line  |
   * | 2    | 3      | 3: the latest try has arrived    | nothing new   |
   * | 2    | 3      | 1: an older number arrived late  | 3             |
   * | none | 3      | any number: this is a correction | 3             |
   */
  private async write({ line, from, set, totals, date }: LineChange, [row]: DocumentLine[]): Promise<Result> {
    const present = decimal(row?.quantity ?? 0);
    // While a correction waited its way, the guests may have paid.
    const wanted = (from === undefined ? this.own.unitsOf(line) : undefined) ?? decimal(line.quantity);
    const arrived = from !== undefined && this.hasArrived(present);
    const before = arrived && this.tried ? this.tried.from : present;
    const paid = from === undefined || this.own.mayBeLate(line, before) ? 0 : exact(from - before);
    if (wanted < paid) this.countFrom(line, paid);
    const quantity = arrived ? present : Math.max(0, exact(wanted - paid));
    // A note has no dish to go with.
    if (!row && quantity === 0) return set?.length ? 'refused' : 'done';
    const others = row && set ? withOthers(line, lineOfOrder(row, line.currency), set) : line;
    const written = withQuantity(others, quantity);
    const stands =
      row && this.tried && quantity === present && changedParts(lineOfOrder(row, ''), written).length === 0;
    if (!stands) {
      this.tried = { from: present, to: quantity };
      const result = await this.put(written, row, bodyOf(totals, date, written));
      if (result !== 'done') return result;
    }
    this.own.written(line, quantity);
    return 'done';
  }

  private async put({ quantity }: SaleLine, row: DocumentLine | undefined, body: OrderItem): Promise<Result> {
    if (!row) return resultOf(await addTableOrderItem(body), isPositive);
    if (decimal(quantity) > 0) return resultOf(await updateTableOrderItem(body), isOne);
    refuseReport(await deleteTableOrderItem(body));
    return 'done';
  }

  /** Measures the next change of a line by so many units: more are paid than it had, or what it had was refused. */
  private countFrom(line: SaleLine, units: number): void {
    const next = this.changes.slice(1).find((change) => isSame(change, line));
    const shown = this.shown.get(whole(line.count));
    if (next) next.from = units;
    else if (shown) shown.quantity = units;
  }

  /** Puts right what late requests have done to the lines made here, and hands over the rows that stay. */
  mend(order: readonly DocumentLine[], totals: OrderTotals, date: string): DocumentLine[] {
    // It is still there.
    this.inDoubt = false;
    const { rows, corrections } = this.own.mend(order);
    for (const correction of corrections) this.push({ ...correction, set: [], totals, date });
    return rows;
  }
}

const unitsOf = (line: SaleLine | undefined): number | undefined => line && decimal(line.quantity);

const bodyOf = (totals: OrderTotals, date: string, line: SaleLine) => ({
  ...totals,
  date,
  product: JSON.stringify(line),
});
