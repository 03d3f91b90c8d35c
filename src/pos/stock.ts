import { decimal, isSet, whole } from '../api/answers';
import type { CompanySetting, Flag, Value } from '../api/pos';
import { currentUser } from '../core/session';
import { toast } from '../platform/dialogs';

interface Stocked {
  item_type: Flag;
  is_service: Flag;
}

/** Sellers may be held to the stock that was assigned to them. */
export const isSeller = (setting: CompanySetting): boolean =>
  isSet(setting.billing_only_products_assigned) && currentUser()?.type_id === 'vendedor';

/** Services, combos and quick items have no stock to run out of. */
const isProduct = (item: Stocked): boolean => whole(item.item_type) === 1 && !isSet(item.is_service);

/** The most that may be sold; without a limit, Infinity. */
export function stockLimit(item: Stocked, stock: Value, setting: CompanySetting): number {
  const limited = isProduct(item) && (isSeller(setting) || !isSet(setting.allow_sale_negative_products));
  return limited ? decimal(stock) : Number.POSITIVE_INFINITY;
}

/** A seller can't begin a line of a product without stock; whether others see such a product is the back end's rule. */
export const canBegin = (item: Stocked & { quantity: Value }, setting: CompanySetting): boolean =>
  !isSeller(setting) || !isProduct(item) || decimal(item.quantity) > 0;

export const warnOfStock = (): void => toast.warning('¡Advertencia!', '¡No puede agregrar más de este producto!');
