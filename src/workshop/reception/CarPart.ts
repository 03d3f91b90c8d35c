import { makeAutoObservable } from 'mobx';
import { asList, decimal, whole } from '../../api/answers';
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
}

const NONE: Mark = { status_id: 0, quantity: 0 };

const isSame = (one: Mark, other: Mark): boolean =>
  one.status_id === other.status_id && (decimal(one.quantity) || 0) === (decimal(other.quantity) || 0);

/** A part of the vehicle, and its mark on the order: that is stored by one request at a time. */
export class CarPart {
  readonly mark: Optimistic<Mark>;
  /** The latest change was not stored. */
  refused = false;
  private order_asset_id = 0;
  /** The last request has no good answer, and may have been done all the same. */
  private doubt = false;

  constructor(
    private readonly order_id: number,
    readonly part: VehiclePart,
    onOrder?: OrderPart,
  ) {
    this.mark = new Optimistic(this.read(onOrder), (wanted) => this.store(wanted));
    makeAutoObservable<this, 'order_id' | 'order_asset_id' | 'doubt'>(
      this,
      { mark: false, part: false, order_id: false, order_asset_id: false, doubt: false },
      { autoBind: true },
    );
  }

  /** The same condition once more takes the part off the order. */
  tap(status_id: number): void {
    const { value } = this.mark;
    void this.change(value.status_id === status_id ? NONE : { ...value, status_id });
  }

  /** A letter that no number has does not get into the field. */
  setQuantity(quantity: string): void {
    if (quantity === '' || isAmount(quantity)) void this.change({ ...this.mark.value, quantity });
  }

  /** Together with all others: what is on the order keeps its condition. True when the back end has it. */
  put(status_id: number): Promise<boolean> {
    const { value } = this.mark;
    if (!!status_id === !!value.status_id) return this.settled();
    return this.change(status_id ? { ...value, status_id } : NONE);
  }

  /** False when something that is still on its way fails. */
  settled(): Promise<boolean> {
    return this.mark.busy ? this.mark.set(this.mark.value) : Promise.resolve(true);
  }

  private async change(mark: Mark): Promise<boolean> {
    this.refused = false;
    const stored = await this.mark.set(mark);
    this.noteRefusal(!stored);
    return stored;
  }

  private noteRefusal(refused: boolean): void {
    this.refused = refused;
  }

  private read(onOrder?: OrderPart): Mark {
    this.order_asset_id = onOrder ? whole(onOrder.order_asset_id) : 0;
    return onOrder
      ? { status_id: whole(onOrder.status_id), quantity: sameAmount(decimal(onOrder.quantity) ? onOrder.quantity : 0) }
      : NONE;
  }

  private async ask(): Promise<Mark> {
    const onOrder = asList<OrderPart>(await getAssetsByOrder(this.order_id));
    return this.read(onOrder.find(({ id }) => whole(id) === whole(this.part.id)));
  }

  private async store(wanted: Mark): Promise<boolean> {
    if (this.doubt) {
      const stored = await this.ask();
      this.mark.learn(stored);
      if (isSame(stored, wanted)) return true;
    }
    this.doubt = true;
    const done = await this.send(wanted);
    this.doubt = !done;
    return done;
  }

  private async send(wanted: Mark): Promise<boolean> {
    const { order_id, part, order_asset_id } = this;
    if (!wanted.status_id) {
      if (order_asset_id && whole(await deleteAsset(order_id, order_asset_id)) !== 1) return false;
      this.order_asset_id = 0;
      return true;
    }
    if (!order_asset_id) {
      const id = whole(await addAsset(order_id, part.id, wanted.status_id));
      if (!(id > 0)) return false;
      this.order_asset_id = id;
      this.mark.learn({ ...wanted, quantity: 0 });
      if (!decimal(wanted.quantity)) return true;
    }
    const answer = await updateAsset({ ...part, ...wanted, order_asset_id: this.order_asset_id, selected: true });
    // Not every back end says 1 when it is done.
    return whole(answer) === 1 || isSame(await this.ask(), wanted);
  }
}
