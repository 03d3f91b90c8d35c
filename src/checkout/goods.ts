import { decimal, isSet, whole } from '../api/answers';
import type { Flag, Value } from '../api/pos';
import { exact } from '../core/money';
import { textOf } from '../core/shown';

/** What a line sells, whoever wrote it down. */
export interface Goods {
  id: number;
  name: string;
  quantity: Value;
  /** 1: fractions of a unit. The history calls it otherwise. */
  frag?: Flag;
  is_fragment?: Flag;
}

const inFractions = ({ frag, is_fragment }: Goods): boolean => isSet(frag ?? is_fragment);

export const goodsOf = (lines: readonly Goods[]): Goods[] =>
  lines.map((line) => ({ id: line.id, name: line.name, quantity: line.quantity, frag: inFractions(line) ? 1 : 0 }));

/** An item made up at the counter gets its number only when it is sold: its name tells. */
const isSameItem = (one: Goods, other: Goods): boolean =>
  inFractions(one) === inFractions(other) &&
  ((whole(one.id) > 0 && whole(one.id) === whole(other.id)) || textOf(one.name).trim() === textOf(other.name).trim());

/** The lines with what is left of each after the sold units are taken off. */
export function without<Line extends Goods>(lines: readonly Line[], sold: readonly Goods[]): Line[] {
  const taken = sold.map((goods) => ({ ...goods, quantity: decimal(goods.quantity) }));
  return lines.flatMap((line) => {
    let left = decimal(line.quantity);
    for (const goods of taken.filter((item) => isSameItem(item, line))) {
      const part = Math.min(left, goods.quantity);
      goods.quantity -= part;
      left = exact(left - part);
    }
    return left > 0 ? [{ ...line, quantity: left }] : [];
  });
}

export const sameGoods = (one: readonly Goods[], other: readonly Goods[]): boolean =>
  without(one, other).length === 0 && without(other, one).length === 0;

/** Whether anything is in both. */
export const shareGoods = (one: readonly Goods[], other: readonly Goods[]): boolean =>
  one.some((goods) => other.some((item) => isSameItem(goods, item)));
