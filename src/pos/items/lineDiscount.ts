import { decimal } from '../../api/answers';
import type { Value } from '../../api/pos';
import { getQuantity } from '../../core/money';
import { percentText } from '../../core/typed';
import { toast } from '../../platform/dialogs';

/** A typed discount, cut to what the item allows and never above the whole price. */
export function limitDiscount(typed: string, maximum: Value): string {
  const text = percentText(typed);
  const most = getQuantity(Math.min(decimal(maximum) || 0, 100));
  if (decimal(text) > decimal(most)) {
    toast.warning('¡Advertencia!', `¡Descuento máximo para este producto es ${most}%!`);
    return String(most);
  }
  return text;
}
