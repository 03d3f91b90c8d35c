import { decimal, isSet } from '../api/answers';
import type { Product } from '../api/pos';
import type { DocumentLine } from '../api/table';
import { toast } from '../platform/dialogs';

/** An item as the back end or the device keeps it: what it leaves out is empty, so that everything can rely on it. */
export const completed = <Item extends Product | DocumentLine>(item: Item): Item => ({
  ...item,
  name: item.name ?? '',
  selected_taxes: item.selected_taxes ?? [],
  modifiers: (item.modifiers ?? []).map((group) => (group.options ? group : { ...group, options: [] })),
  ...('cabys' in item && { cabys: item.cabys?.code ? item.cabys : null }),
});

/** Without a price, or with a tax that has no percent, every total would come to nothing: whoever taps it is told. */
export function canBePriced(item: Product): boolean {
  const amounts = [
    item.price,
    ...(isSet(item.is_fragmented) ? [item.price_fragment] : []),
    ...(isSet(item.apply_iva) ? item.selected_taxes.map(({ tax_rate }) => tax_rate?.percent) : []),
  ];
  if (amounts.every((amount) => Number.isFinite(decimal(amount)))) return true;
  toast.warning('¡No se puede vender!', `Revise el precio y los impuestos de ${item.name.trim() || 'este ítem'}`);
  return false;
}
