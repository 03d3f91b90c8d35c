import { whole } from '../../api/answers';
import type { KitchenItem, KitchenOrder } from '../../api/kitchen';

/** How high things are with letters of the usual size, for the first time that they are laid into columns. */
export const HEIGHTS = { header: 96, item: 84, note: 26, modifier: 34, foot: 14 };

/** Letters of a note that fit a line then. */
const LETTERS = 34;

export type Block =
  | { kind: 'header'; order: KitchenOrder; height: number }
  | { kind: 'item'; order: KitchenOrder; item: KitchenItem; height: number }
  | { kind: 'foot'; order: KitchenOrder; height: number };

/** The same piece of the same order, however it is drawn. */
export const keyOf = (block: Block): string =>
  `${block.order.order_id} ${block.kind} ${block.kind === 'item' ? block.item.id : ''}`;

const noteLines = (text: string): number =>
  text.split('\n').reduce((lines, line) => lines + Math.max(1, Math.ceil(line.length / LETTERS)), 1);

const expected = ({ observation, modifiers = [] }: KitchenItem): number =>
  HEIGHTS.item +
  (observation ? noteLines(observation) * HEIGHTS.note : 0) +
  (modifiers.length ? HEIGHTS.note + modifiers.length * HEIGHTS.modifier : 0);

const isCleared = (item: KitchenItem) => whole(item.state_id) === 3;

/** An order stays in sight as long as anything in it belongs to this kitchen, cleared items included. */
export function blocksOf(orders: readonly KitchenOrder[], shows: (item: KitchenItem) => boolean): Block[] {
  return orders
    .filter(({ item_list }) => item_list.some(shows))
    .flatMap((order) => [
      { kind: 'header', order, height: HEIGHTS.header } as const,
      ...order.item_list
        .filter((item) => shows(item) && !isCleared(item))
        .map((item) => ({ kind: 'item', order, item, height: expected(item) }) as const),
      { kind: 'foot', order, height: HEIGHTS.foot } as const,
    ]);
}

/**
 * From top to bottom, then into the next column. A header never stands alone at the foot of one. `drawn` tells how high
 * pieces turned out to be: that depends on the letters that the device is set to.
 */
export function columnsOf(
  blocks: readonly Block[],
  height: number,
  drawn: Pick<ReadonlyMap<string, number>, 'get'> = new Map(),
): Block[][] {
  const heightOf = (block: Block) => drawn.get(keyOf(block)) ?? block.height;
  const columns: Block[][] = [];
  let left = 0;
  blocks.forEach((block, position) => {
    const next = blocks[position + 1];
    const needs = heightOf(block) + (block.kind === 'header' && next ? heightOf(next) : 0);
    if (needs > left && !(block.kind === 'foot' && columns.length)) {
      columns.push([]);
      left = height;
    }
    columns[columns.length - 1].push(block);
    left -= heightOf(block);
  });
  return columns;
}
