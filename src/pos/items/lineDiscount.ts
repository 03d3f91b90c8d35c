import { decimal } from '../../api/answers';
import type { Value } from '../../api/pos';
import { getQuantity, numericValue } from '../../core/money';
import { toast } from '../../platform/dialogs';

/** A typed discount, cut to what the item allows and never above the whole price. */
export function limitDiscount(typed: string, maximum: Value): string {
  const text = numericValue(typed);
  const percent = decimal(text);
  const most = getQuantity(Math.min(decimal(maximum) || 0, 100));
  if (percent > decimal(most)) {
    toast.warning('¡Advertencia!', `¡Descuento máximo para este producto es ${most}%!`);
    return String(most);
  }
  return percent < 0 ? '' : text;
}
