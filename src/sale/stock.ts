import { decimal, isSet, whole } from '../api/answers';
import type { CompanySetting, Flag, Product, Value } from '../api/pos';
import { currentUser } from '../core/session';
import { toast } from '../platform/dialogs';

interface Stocked {
  item_type: Flag;
  is_service: Flag;
}

/** Until the company's settings are known, stock limits everybody. */
type Setting = CompanySetting | null;

/** Sellers may be held to the stock that was assigned to them. */
export const isSeller = (setting: Setting): boolean =>
  isSet(setting?.billing_only_products_assigned) && currentUser()?.type_id === 'vendedor';

/** Services, combos and quick items have no stock to run out of. */
const isProduct = (item: Stocked): boolean => whole(item.item_type) === 1 && !isSet(item.is_service);

/** The most that may be sold; without a limit, Infinity. */
export function stockLimit(item: Stocked, stock: Value, setting: Setting): number {
  const limited = isProduct(item) && (isSeller(setting) || !isSet(setting?.allow_sale_negative_products));
  return limited ? decimal(stock) : Number.POSITIVE_INFINITY;
}

/** Even the first unit has to be in stock, where stock limits the item. */
export const canBegin = (item: Stocked & { quantity: Value }, setting: Setting): boolean =>
  stockLimit(item, item.quantity, setting) > 0;

/** What is on the shelf: units, and for an item that is also sold in fractions its open boxes. */
export type Stock = Pick<Product, 'quantity' | 'current_fragment_quantity'>;

/** Whole units that are left when so many fractions are sold beside them. */
export function unitsLeft(stock: Stock, perUnit: Value, fractions: number): number {
  const missing = Math.max(0, fractions - (decimal(stock.current_fragment_quantity) || 0));
  const opened = missing === 0 ? 0 : Math.ceil(missing / decimal(perUnit));
  return Math.max(0, decimal(stock.quantity) - opened);
}

/** Fractions that are left when so many units are sold whole. */
export const fractionsLeft = (stock: Stock, perUnit: Value, units: number): number =>
  Math.max(0, decimal(perUnit) * (decimal(stock.quantity) - units) + (decimal(stock.current_fragment_quantity) || 0));

export const warnOfStock = (): void => toast.warning('¡Advertencia!', '¡No puede agregrar más de este producto!');
