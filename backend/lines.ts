import { isSet, whole } from '../src/api/answers';
import type { Modifier, Product, SaleLine } from '../src/api/pos';
import type { DocumentLine } from '../src/api/table';
import { catalogueLine, withQuantity } from '../src/sale/lines';

/** One line of a sale as the sale screen would send it; used for all that was sold or ordered before today. */
export const lineOf = (product: Product, quantity: number, count: number): SaleLine => ({
  ...withQuantity(catalogueLine(product, { count, currency: '₡' }), quantity),
  print_quantity: quantity,
});

export const chosenOptions = (modifiers: Modifier[]): Modifier['options'] =>
  modifiers.flatMap(({ options }) => options.filter(({ apply }) => apply === true || isSet(apply)));

/** The line as a document hands it back: its price with taxes, and the chosen add-ons apart from the offered ones. */
export function documentLine(line: SaleLine): DocumentLine {
  const { frag, real_price, count, currency: _currency, modifiers_price: _price, ...kept } = line;
  return {
    ...kept,
    price: real_price,
    is_fragment: frag,
    quick_product_id: whole(count),
    modifiers: line.modifiers.map(({ options, ...group }) => ({
      ...group,
      options: options.map(({ id, name, price }) => ({ id, name, price })),
    })),
    selected_modifiers: chosenOptions(line.modifiers).map(({ id, quantity = 1, price }) => ({
      modifier_option_id: id,
      quantity,
      price,
    })),
  };
}
