import { makeAutoObservable } from 'mobx';
import { asList, decimal, UnexpectedAnswer, whole } from '../../api/answers';
import type { Value } from '../../api/pos';
import { addAsset, deleteAsset, getAssetsByOrder, updateAsset } from '../../api/workshop/orders';
import type { OrderPart, VehiclePart } from '../../api/workshop/records';
import { Optimistic } from '../../core/Optimistic';
import { isAmount, sameAmount } from '../../core/typed';

/** How a part was found when the vehicle came in. */
interface Mark {
  /** One of the `REVIEW_SERVICE_ITEM_` values; 0 while the part is not on the order. */
  status_id: number;
  quantity: Value;
  /** Made for all parts in one go: it is for those that the order doesn't have. */
  missing?: true;
}

const NONE: Mark = { status_id: 0, quantity: 0 };

const sameQuantity = (one: Mark, other: Mark): boolean =>
  (decimal(one.quantity) || 0) === (decimal(other.quantity) || 0);
const isSame = (one: Mark, other: Mark): boolean => one.status_id === other.status_id && sameQuantity(one, other);

/** What another device has changed stays, unless it was changed here too. */
const joined = (wanted: Mark, seen: Mark, there: Mark): Mark => ({
  status_id: wanted.missing || wanted.status_id === seen.status_id ? there.status_id : wanted.status_id,
  quantity: sameQuantity(wanted, seen) && !sameQuantity(there, seen) ? there.quantity : wanted.quantity,
});

/** What an order has, by part. */
export type Marks = ReadonlyMap<number, OrderPart>;

export const marksOf = async (order_id: number): Promise<Marks> =>
  new Map(asList<OrderPart>(await getAssetsByOrder(order_id)).map((part) => [whole(part.id), part]));

/**
 * A part of the vehicle, and its mark on the order: that is stored by one request at a time. Other devices mark parts of
 * the same order, so each change begins with a look at what is there.
 */
export class CarPart {
  readonly mark = new Optimistic<Mark>(NONE, (wanted, seen) => this.store(wanted, seen));
  /** The latest change, when it was not stored. */
  refused: Mark | null = null;
  private order_asset_id = 0;
  private onOrder = NONE;

  constructor(
    private readonly order_id: number,
    readonly part: VehiclePart,
    private readonly ask: () => Promise<Marks>,
  ) {
    makeAutoObservable<this, 'order_id' | 'order_asset_id' | 'onOrder' | 'ask'>(
      this,
      { mark: false, part: false, order_id: false, order_asset_id: false, onOrder: false, ask: false },
      { autoBind: true },
    );
  }

  /** The same condition once more takes the part off the order. */
  tap(status_id: number): void {
    const { value } = this.mark;
    void this.change(value.status_id === status_id ? NONE : { status_id, quantity: value.quantity });
  }

  /** A letter that no number has does not get into the field. */
  setQuantity(quantity: string): void {
    if (quantity === '' || isAmount(quantity)) void this.change({ status_id: this.mark.value.status_id, quantity });
  }

  /** Together with all others: what is on the order keeps its condition. True when the back end has it. */
  put(status_id: number): Promise<boolean> {
    const { refused, mark } = this;
    const isSo = (one: Mark) => !!one.status_id === !!status_id;
    if (!isSo(mark.value)) {
      return this.change(status_id ? { status_id, quantity: mark.value.quantity, missing: true } : NONE);
    }
    // What was refused before, and is not wanted any more, may have been done all the same.
    return refused && !isSo(refused) ? this.change(mark.value) : this.settled();
  }

  /** Waits for what is on its way, and tries once more what was refused. False when the back end still hasn't it. */
  async settled(): Promise<boolean> {
    if (this.mark.busy) await this.mark.set(this.mark.value);
    return this.refused ? this.change(this.refused) : true;
  }

  /** Takes over what the order has; a change that is on its way looks by itself. */
  load(marks: Marks): void {
    if (!this.mark.busy) this.mark.load(this.read(marks));
  }

  private async change(mark: Mark): Promise<boolean> {
    this.refused = null;
    const stored = await this.mark.set(mark);
    if (stored) this.mark.load(this.onOrder);
    else this.noteRefusal(mark);
    return stored;
  }

  private noteRefusal(mark: Mark): void {
    this.refused = mark;
  }

  private read(marks: Marks): Mark {
    const there = marks.get(whole(this.part.id));
    this.order_asset_id = there ? whole(there.order_asset_id) : 0;
    this.onOrder = there
      ? { status_id: whole(there.status_id), quantity: sameAmount(decimal(there.quantity) ? there.quantity : 0) }
      : NONE;
    return this.onOrder;
  }

  private async look(): Promise<Mark> {
    const there = this.read(await this.ask());
    this.mark.learn(there);
    return there;
  }

  private async store(wanted: Mark, seen: Mark): Promise<boolean> {
    const there = await this.look();
    const next = there.status_id && wanted.status_id ? joined(wanted, seen, there) : wanted;
    if (!isSame(next, there)) {
      try {
        await this.send(next);
      } catch (error) {
        // Its answer may be all that was lost, and not every back end says 1 when it is done.
        if (!isSame(next, await this.look())) throw error;
      }
    }
    this.onOrder = { status_id: next.status_id, quantity: next.quantity };
    return true;
  }

  private async send({ status_id, quantity }: Mark): Promise<void> {
    const { order_id, part, order_asset_id } = this;
    if (!status_id) return expectDone(await deleteAsset(order_id, order_asset_id));
    if (!order_asset_id) {
      const id = await addAsset(order_id, part.id, status_id);
      expectDone(id);
      this.order_asset_id = whole(id);
      if (!decimal(quantity)) return;
    }
    const answer = await updateAsset({
      ...part,
      status_id,
      quantity,
      order_asset_id: this.order_asset_id,
      selected: true,
    });
    expectDone(answer);
  }
}

function expectDone(answer: unknown): void {
  if (!(whole(answer) > 0)) throw new UnexpectedAnswer('not stored');
}
