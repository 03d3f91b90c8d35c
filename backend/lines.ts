import { decimal, isSet, whole } from '../src/api/answers';
import type { Modifier, Product, SaleLine } from '../src/api/pos';
import type { DocumentLine } from '../src/api/table';
import { removeTaxesList } from '../src/core/money';

/** One line of a sale as the sale screen would send it; used for all that was sold or ordered before today. */
export function lineOf(product: Product, quantity: number, count: number): SaleLine {
  const price = decimal(removeTaxesList(product.price, product.selected_taxes));
  return {
    id: product.id,
    company_id: product.company_id,
    item_type: product.item_type,
    photo_url: product.photo_url,
    name: product.name,
    brand: product.brand,
    bar_code: product.bar_code,
    code: product.code,
    description: product.description,
    unit_type_id: product.unit_type_id,
    unit_type_name: product.unit_type_name,
    unit_type_abbreviation: product.unit_type_abbreviation,
    category_id: product.category_id,
    category: product.category,
    is_service: product.is_service,
    utility: product.utility,
    max_discount: product.max_discount,
    apply_iva: product.apply_iva,
    duration_time: product.duration_time,
    discount: product.discount,
    is_fragmented: product.is_fragmented,
    discount_fragment: product.discount_fragment,
    fragments_per_unit: product.fragments_per_unit,
    modifiers: product.modifiers,
    price_list: product.price_list,
    selected_taxes: product.selected_taxes,
    products: product.products,
    quantity,
    price,
    real_price: product.price,
    frag: 0,
    price_fragment: product.price_fragment,
    total: price * quantity,
    discount_percent: 0,
    count,
    currency: '₡',
    modifiers_price: 0,
    observation: '',
    print_quantity: quantity,
    cabys_code: product.cabys?.code ?? '',
  };
}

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
