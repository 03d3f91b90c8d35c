import { isSet } from '../api/answers';
import type { PriceList } from '../api/pos';
import { getQuantity } from '../core/money';

/** What a price list does with the prices. */
export function priceListNote({ apply_value, remove_percent, percent }: PriceList): string {
  if (isSet(apply_value)) return 'Valor';
  return `Porcentaje (${isSet(remove_percent) ? 'Disminuye' : 'Aumenta'} ${getQuantity(percent ?? 0)}%)`;
}
