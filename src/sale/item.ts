import { decimal, isSet, whole } from '../api/answers';
import type { Flag, Product, SaleLine } from '../api/pos';
import type { DocumentLine } from '../api/table';
import { textOf } from '../core/shown';
import { toast } from '../platform/dialogs';

/** An item as the back end or the device keeps it: what it leaves out is empty, so that everything can rely on it. */
export const completed = <Item extends Product | DocumentLine>(item: Item): Item => ({
  ...item,
  name: item.name ?? '',
  selected_taxes: item.selected_taxes ?? [],
  modifiers: (item.modifiers ?? []).map((group) => (group.options ? group : { ...group, options: [] })),
  ...('cabys' in item && { cabys: item.cabys?.code ? item.cabys : null }),
});

export interface Numbered {
  id: number;
  item_type: Flag;
}

export const isCombo = ({ item_type }: Pick<Numbered, 'item_type'>): boolean => whole(item_type) === 3;

/** Combos have numbers of their own: one may have that of a product. */
export const keyOfItem = (item: Numbered): string => `${isCombo(item) ? 'combo' : 'item'} ${whole(item.id)}`;

export const isSameItem = (one: Numbered, other: Numbered): boolean => keyOfItem(one) === keyOfItem(other);

/** Without a price, or with a tax that has no percent, every total would come to nothing: whoever taps it is told. */
export function canBePriced(item: Product): boolean {
  const amounts = [
    item.price,
    ...(isSet(item.is_fragmented) ? [item.price_fragment] : []),
    ...(isSet(item.apply_iva) ? item.selected_taxes.map(({ tax_rate }) => tax_rate?.percent) : []),
  ];
  if (amounts.every((amount) => Number.isFinite(decimal(amount)))) return true;
  toast.warning(
    '¡No se puede vender!',
    `Revise el precio y los impuestos de ${textOf(item.name).trim() || 'este ítem'}`,
  );
  return false;
}

/** A document may hold a line of nothing, which would have the whole bill refused: it is named. */
export function canBeBilled(lines: readonly SaleLine[]): boolean {
  const none = lines.find(({ quantity }) => !(decimal(quantity) > 0));
  if (none)
    toast.warning('¡No se puede facturar!', `Corrija la cantidad de ${none.name} o quítelo de la factura`, 6000);
  return !none;
}
