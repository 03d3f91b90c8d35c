import { observable, runInAction } from 'mobx';
import { reportFailure } from '../../core/failure';
import { isAlike } from '../../core/merged';
import { orStored } from '../orStored';

/**
 * Rows of a list that change with one touch: that shows at once, and a row takes no other meanwhile. A failed request may
 * have been done all the same: then the row shows what the back end has, and is looked up before its next touch where
 * that could not be told.
 */
export class Touches<Row extends object> {
  /** Those whose request runs. The list may come anew meanwhile. */
  private readonly busy = observable.set<unknown>();
  private readonly doubts = new Set<unknown>();

  constructor(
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
      if (!this.doubts.has(id) || !(await isStored())) {
        this.doubts.add(id);
        const stored = await orStored(() => send({ ...before, ...change }, before), isStored);
        if (stored !== true) shown = { ...shown, ...change, ...stored };
        this.doubts.delete(id);
      }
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
