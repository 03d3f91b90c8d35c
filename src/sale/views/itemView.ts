/*
 * Turns an item into what the views show of it: where to find its picture and a text about its
 * stock. Both functions only read the item.
 */
import { isSet } from '../../api/answers';
import { UploadPaths } from '../../api/paths';
import type { Product, SaleLine } from '../../api/pos';
import { quantityText } from '../../core/shown';
import type { IconName } from '../../ui/Icon';
import { isCombo } from '../item';

/** Where the picture of an item is, and what is drawn without one. */
export const pictureOf = ({ item_type, photo_url }: Pick<Product | SaleLine, 'item_type' | 'photo_url'>) => ({
  folder: isCombo({ item_type }) ? UploadPaths.COMBO_URL : UploadPaths.PRODUCT_URL,
  file: photo_url,
  fallback: 'package-variant-closed' as IconName,
});

/**
 * A service returns before any quantity is read. Otherwise unit and fractions are added only where
 * the item has them: 3 with the unit kg and 2 loose ones reads "3 kg - 2 Frac".
 */
export function stockText(item: Product): string {
  if (isSet(item.is_service)) return '(Servicio)';
  const unit = item.unit_type_abbreviation ? ` ${item.unit_type_abbreviation}` : '';
  const loose = isSet(item.is_fragmented) ? ` - ${quantityText(item.current_fragment_quantity)} Frac` : '';
  return `${quantityText(item.quantity)}${unit}${loose}`;
}
