import type { Product } from '../../api/pos';
import { otherForms } from '../../core/barcodes';
import { OfflineLookupTables } from '../../core/lookupTables';
import { anywhere } from '../../core/search';
import { quantityText } from '../../core/shown';
import { type OfflineTaxRow, selectedTax } from '../store/documents';
import { store } from '../store/store';

export const PAGE = 50;

/** A listed product with what it costs and how much there is of it; an amount that is missing counts as 0, but not its price. */
type Listed = Pick<
  Product,
  | 'id'
  | 'name'
  | 'code'
  | 'brand'
  | 'description'
  | 'category_id'
  | 'unit_type_id'
  | 'apply_iva'
  | 'is_fragmented'
  | 'price'
> &
  Record<(typeof AMOUNTS)[number], number>;

const AMOUNTS = [
  'quantity',
  'utility',
  'discount',
  'max_discount',
  'discount_fragment',
  'price_fragment',
  'current_fragment_quantity',
  'fragments_per_unit',
  'is_service',
] as const;

const COLUMNS = `p.id, p.name, p.code, p.brand, p.description, p.category_id, p.product_unit_type_id AS unit_type_id,
  pc.apply_iva, pc.is_fragmented, pc.price, ${AMOUNTS.map((name) => `coalesce(pc.${name}, 0) AS ${name}`).join(', ')}`;

interface Question {
  company_id: number;
  /** Typed text; "%" and "_" stand for any letters. */
  search: string;
  page: number;
  /** Also what there is nothing of. */
  withoutStock: boolean;
}

/**
 * A page of what the company sells, by name. The order of the join is forced: walking down the names, the first page
 * ends after 50 products, however many there are.
 */
export async function readGoods({ company_id, search, page, withoutStock }: Question): Promise<Product[]> {
  const found = search ? 'AND (p.name GLOB ? OR p.brand GLOB ? OR p.code GLOB ?)' : '';
  const rows = await store.all<Listed>(
    `SELECT ${COLUMNS} FROM product p CROSS JOIN product_company pc ON pc.product_id = p.id AND pc.company_id = ?
     WHERE p.id <> 0 AND pc.is_active = 1 ${withoutStock ? '' : 'AND pc.quantity > 0'} ${found}
     ORDER BY p.name, p.id LIMIT ? OFFSET ?`,
    [company_id, ...(search ? Array(3).fill(anywhere(search)) : []), PAGE, PAGE * page],
  );
  // A search finds the longer forms of a code anyway.
  const shorter = otherForms(search).find((form) => search.endsWith(form));
  if (!rows.length && !page && shorter) return readGoods({ company_id, search: shorter, page, withoutStock });
  const taxes = await taxesOf(
    company_id,
    rows.map(({ id }) => id),
  );
  return rows.map((row) =>
    productOf(
      row,
      company_id,
      taxes.filter(({ product_id }) => product_id === row.id),
    ),
  );
}

/** In the order in which they compound. */
const taxesOf = (company_id: number, ids: number[]) =>
  store.all<OfflineTaxRow & { product_id: number }>(
    `SELECT pt.product_id, t.id AS tax_id, t.code AS tax_code, t.name AS tax_name, t.is_enable AS tax_is_enable,
       r.id AS tax_rate_id, r.name AS tax_rate_name, r.code AS tax_rate_code, coalesce(r.percent, 0) AS tax_rate_percent,
       r.is_enable AS tax_rate_is_enable
     FROM product_company_tax pt JOIN tax t ON t.id = pt.tax_id JOIN tax_rate r ON r.id = pt.tax_rate_id
     WHERE pt.company_id = ? AND pt.product_id IN (${ids.map(() => '?').join()}) ORDER BY pt.id`,
    [company_id, ...ids],
  );

const unitOf = (id: number) => OfflineLookupTables.unit_type.find((unit) => unit.id === id);

/** The same record as the back end's catalogue gives, without what the device doesn't keep. */
const productOf = (row: Listed, company_id: number, taxes: OfflineTaxRow[]): Product => ({
  ...row,
  company_id,
  item_type: 1,
  bar_code: '',
  unit_type_name: unitOf(row.unit_type_id)?.name ?? '',
  unit_type_abbreviation: unitOf(row.unit_type_id)?.abbreviation ?? '',
  category: '',
  duration_time: '00:00:00',
  selected_taxes: taxes.map(selectedTax),
  modifiers: [],
  price_list: [],
  products: [],
  cabys: null,
});

/** Services are counted here too. */
export const stockOf = (item: Product): string => {
  const loose = item.is_fragmented ? ` - ${quantityText(item.current_fragment_quantity)} Frac` : '';
  return `${quantityText(item.quantity)} ${item.unit_type_abbreviation}${loose}`;
};
