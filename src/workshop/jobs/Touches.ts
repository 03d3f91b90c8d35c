import { observable, runInAction } from 'mobx';
import type { RepairOrder } from '../../api/workshop/records';
import { reportFailure } from '../../core/failure';
import { isAlike } from '../../core/merged';
import { queueOfOrder } from '../order';
import { orStored } from '../orStored';

/**
 * Rows of an order's lists that change with one touch: that shows at once, and a row takes no other meanwhile. Whatever
 * shows such rows is read by way of the order's queue, after the touches. A failed request may have been done all the same:
 * then the row shows what the back end has, and is looked up before its next touch where that could not be told.
 */
export class Touches<Row extends object> {
  /** Those whose request runs. */
  private readonly busy = observable.set<unknown>();
  private readonly doubts = new Set<unknown>();

  constructor(
    private readonly order: RepairOrder,
    private readonly idOf: (row: Row) => unknown,
    /** What is shown of a row, as the back end has it now. */
    private readonly read: (row: Row) => Promise<Partial<Row> | undefined>,
  ) {}

  isBusy(row: Row): boolean {
    return this.busy.has(this.idOf(row));
  }

  /** `send` gets the row as it is to be and as it was, and answers what else is stored now. True when it is. */
  async change(
    row: Row,
    change: Partial<Row>,
    send: (wanted: Row, before: Row) => Promise<Partial<Row>>,
  ): Promise<boolean> {
    const id = this.idOf(row);
    if (this.busy.has(id)) return false;
    const before = { ...row };
    const names = Object.keys(change) as (keyof Row)[];
    let shown = Object.fromEntries(names.map((name) => [name, row[name]])) as Partial<Row>;
    const isStored = async () => {
      shown = { ...shown, ...(await this.read(row)) };
      Object.assign(before, shown);
      this.doubts.delete(id);
      return isAlike(change, shown);
    };
    runInAction(() => {
      this.busy.add(id);
      Object.assign(row, change);
    });
    try {
      await queueOfOrder(this.order).beside(async () => {
        if (this.doubts.has(id) && (await isStored())) return;
        this.doubts.add(id);
        const stored = await orStored(() => send({ ...before, ...change }, before), isStored);
        if (stored !== true) shown = { ...shown, ...change, ...stored };
        this.doubts.delete(id);
      });
      return true;
    } catch (error) {
      reportFailure(error);
      return false;
    } finally {
      runInAction(() => {
        Object.assign(row, shown);
        this.busy.delete(id);
      });
    }
  }
}
