/*
 * Puts product lines on a repair order, changes them and takes them off, so that a repeated or
 * unanswered request doesn't leave the same product there twice. A new line goes through
 * `NewLine`, whose `Attempt` gets a way to look for lines already stored and a way to send or
 * correct one. A stored line goes through `changeLine`, which reads the order's present state and
 * merges into it before `updateLine` writes. Adding and updating both start `tellIfPaid` without
 * waiting for it, so the caller gets its result before any warning is known.
 */
import { asList, asRecord, decimal, refuseReport, UnexpectedAnswer, whole } from '../../api/answers';
import type { Value } from '../../api/pos';
import type { OrderLineTax, OrderProduct, RepairOrder } from '../../api/workshop/records';
import type { Page } from '../../api/workshop/request';
import {
  addOrderProduct,
  getOrderSearchProducts,
  getProductByOrder,
  removeOrderProduct,
  updateOrderProduct,
} from '../../api/workshop/work';
import { Attempt } from '../../core/Attempt';
import { RecordGone } from '../../core/failure';
import type { ProductOwner } from '../../core/inputsOfTrades';
import { isAlike, merged } from '../../core/merged';
import { tellIfPaid } from './paid';

/** What a product line is stored with. */
export interface Line extends Pick<OrderProduct, 'id' | 'name' | 'company_id' | 'apply_iva'> {
  /**
   * Identifies the line on the order, whereas `id` is the product's own and may be 0 for something
   * typed by hand.
   */
  order_product_id: number;
  price: Value;
  quantity: Value;
  responsible_mechanic_id: number | null;
  tax_list: OrderLineTax[] | null;
}

export const isLineStored = ({ order_product_id }: Pick<Line, 'order_product_id'>): boolean =>
  whole(order_product_id) > 0;

/** The lines that say the same. */
async function sameLines(order: RepairOrder, owner: ProductOwner, line: Line): Promise<unknown[]> {
  // A product with an id is matched by that id alone, among the lines of this owner, so a changed
  // price or quantity still finds it. Without an id, name, price and quantity together must agree,
  // and the whole order is searched.
  const { id, company_id, name, price, quantity } = line;
  if (whole(id) > 0) {
    const answer = await getOrderSearchProducts(company_id, order.id, owner.id, 0, name);
    const found = asList<OrderProduct>(asRecord<Page<OrderProduct>>(answer).result).filter((row) => row.id === id);
    return found.map(({ order_product_id }) => order_product_id).filter((known) => whole(known) > 0);
  }
  return asList<OrderProduct>(await getProductByOrder(order.id))
    .filter(
      (row) =>
        !(whole(row.id) > 0) && isAlike({ name, price, quantity }, { ...row, name: row.description ?? row.name }),
    )
    .map(({ order_product_id }) => order_product_id);
}

/** What of a line can be changed on the order. */
const changesOf = (line: OrderProduct) => ({
  price: decimal(line.price) || 0,
  quantity: decimal(line.quantity) || 0,
  apply_iva: line.apply_iva ?? 0,
  responsible_mechanic: line.responsible_mechanic ?? '',
  responsible_mechanic_id: whole(line.responsible_mechanic_id) || 0,
});

/**
 * Pairs that have to be merged as one, since half of each means something else: 1130 with the tax
 * flag on is 1000 net at 13 %, and with the flag off it is 1130 net.
 */
const TOGETHER = [
  ['price', 'apply_iva'],
  ['responsible_mechanic', 'responsible_mechanic_id'],
];

type Changes = Pick<Line, 'price' | 'quantity' | 'apply_iva' | 'responsible_mechanic_id'>;

/**
 * The request takes the quantity before the price. Both are a `Value`, so the compiler wouldn't
 * notice if they were swapped.
 */
const update = async (id: number, { price, quantity, apply_iva, responsible_mechanic_id }: Changes) =>
  refuseReport(await updateOrderProduct(id, quantity, price, apply_iva, whole(responsible_mechanic_id) || 0));

/** A line as the order has it now. */
export const readLine = async (order: RepairOrder, id: number): Promise<OrderProduct | undefined> =>
  asList<OrderProduct>(await getProductByOrder(order.id)).find(
    ({ order_product_id }) => whole(order_product_id) === id,
  );

export async function updateLine(order: RepairOrder, line: OrderProduct) {
  const done = await update(whole(line.order_product_id), changesOf(line));
  void tellIfPaid(order);
  return done;
}

/** Stores what was changed of a line since it was as `before`. Answers all that others may have changed too. */
export async function changeLine(order: RepairOrder, wanted: OrderProduct, before: OrderProduct) {
  // Read afresh, because `before` may be older than what the order holds. Nothing is written if
  // the line is gone.
  const stored = await readLine(order, whole(wanted.order_product_id));
  if (!stored) throw new RecordGone();
  const changes = merged(changesOf(before), changesOf(wanted), changesOf(stored), { together: TOGETHER });
  await updateLine(order, { ...wanted, ...changes });
  return changes;
}

export async function removeLine(order: RepairOrder, id: number): Promise<void> {
  // Any answer but 1 is checked against the order: a line that is no longer there counts as
  // removed, one still there makes this throw.
  if (whole(await removeOrderProduct(id)) === 1) return;
  // An earlier try, or somebody else, may have done it.
  if (await readLine(order, id)) throw new UnexpectedAnswer('not removed');
}

/** Puts a product on a job or on the order, once. */
export class NewLine {
  private attempt = new Attempt();
  /** As the last try has sent it. */
  private doubt?: Line;

  constructor(
    private readonly order: RepairOrder,
    private readonly owner: ProductOwner,
  ) {}

  /** The line's id. */
  add(line: Line): Promise<number> {
    const { order, owner } = this;
    return this.attempt.save(
      0,
      () => sameLines(order, owner, line),
      async (made) => {
        if (!made) return this.send(line);
        // An update is enough when only price, quantity, tax flag or mechanic differ. For another
        // name or other taxes the line is removed first and then added anew, so a removal that
        // throws leaves no second line. The new `Attempt` keeps the next round from finding the
        // removed one.
        if (!this.isReplaced(line)) {
          await update(made, line);
          return made;
        }
        await removeLine(order, made);
        this.attempt = new Attempt();
        return this.add(line);
      },
    );
  }

  /** An update carries neither its name nor its taxes. */
  private isReplaced({ name, tax_list }: Line): boolean {
    return JSON.stringify([name, tax_list]) !== JSON.stringify([this.doubt?.name, this.doubt?.tax_list]);
  }

  private async send(line: Line): Promise<number> {
    // Noted before the request goes out, so it is known even if no answer comes. The list is
    // copied so that taxes added to the caller's list later still show up as a difference.
    this.doubt = { ...line, tax_list: [...(line.tax_list ?? [])] };
    const answer = await addOrderProduct({
      order_id: this.order.id,
      price: line.price,
      id: line.id,
      order_service_item_id: whole(this.owner.order_item_id) || 0,
      quantity: line.quantity,
      company_id: line.company_id,
      name: line.name,
      apply_iva: line.apply_iva,
      responsible_mechanic_id: whole(line.responsible_mechanic_id) || 0,
      tax_list: this.doubt.tax_list ?? [],
    });
    const added = whole(answer);
    // Without a positive id the line could be neither updated nor removed later, so such an answer
    // counts as a failure.
    if (!(added > 0)) throw new UnexpectedAnswer('id expected');
    void tellIfPaid(this.order);
    return added;
  }
}
