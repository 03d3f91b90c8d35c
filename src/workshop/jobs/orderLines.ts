import { asList, asRecord, decimal, refuseReport, UnexpectedAnswer, whole } from '../../api/answers';
import type { Value } from '../../api/pos';
import type { OrderLineTax, OrderProduct, RepairOrder } from '../../api/workshop/records';
import type { Page } from '../../api/workshop/request';
import {
  addOrderProduct,
  getOrderSearchProducts,
  getProductByOrder,
  updateOrderProduct,
} from '../../api/workshop/work';
import type { Attempt } from '../../core/Attempt';
import type { ProductOwner } from '../../core/inputsOfTrades';

/** What a product line is stored with. */
export interface Line extends Pick<OrderProduct, 'id' | 'name' | 'company_id' | 'apply_iva'> {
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
  const { id, company_id, name, price, quantity } = line;
  if (whole(id) > 0) {
    const answer = await getOrderSearchProducts(company_id, order.id, owner.id, 0, name);
    const found = asList<OrderProduct>(asRecord<Page<OrderProduct>>(answer).result).filter((row) => row.id === id);
    return found.map(({ order_product_id }) => order_product_id).filter((known) => whole(known) > 0);
  }
  return asList<OrderProduct>(await getProductByOrder(order.id))
    .filter(
      (row) =>
        !(whole(row.id) > 0) &&
        (row.description ?? row.name) === name &&
        decimal(row.price) === decimal(price) &&
        decimal(row.quantity) === decimal(quantity),
    )
    .map(({ order_product_id }) => order_product_id);
}

const isThere = async (order: RepairOrder, wanted: number): Promise<boolean> =>
  asList<OrderProduct>(await getProductByOrder(order.id)).some(
    ({ order_product_id }) => whole(order_product_id) === wanted,
  );

/** Puts a product on a job or on the order, or changes its line there. The line's id. */
export function saveLine(attempt: Attempt, order: RepairOrder, owner: ProductOwner, line: Line): Promise<number> {
  const { price, quantity, apply_iva, tax_list } = line;
  const responsible_mechanic_id = whole(line.responsible_mechanic_id) || 0;
  return attempt.save(
    whole(line.order_product_id) || 0,
    () => sameLines(order, owner, line),
    async (order_product_id) => {
      if (order_product_id) {
        const answer = await updateOrderProduct(order_product_id, quantity, price, apply_iva, responsible_mechanic_id);
        refuseReport(answer);
        // Nothing changed, or another device has taken it off: then it goes on the order again.
        if (whole(answer) !== 0 || (await isThere(order, order_product_id))) return order_product_id;
      }
      const answer = await addOrderProduct({
        order_id: order.id,
        price,
        id: line.id,
        order_service_item_id: whole(owner.order_item_id) || 0,
        quantity,
        company_id: line.company_id,
        name: line.name,
        apply_iva,
        responsible_mechanic_id,
        tax_list: tax_list ?? [],
      });
      const added = whole(answer);
      if (!(added > 0)) throw new UnexpectedAnswer('id expected');
      return added;
    },
  );
}
