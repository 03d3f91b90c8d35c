import { isSet, whole } from '../../api/answers';
import type { Customer, SaleLine } from '../../api/pos';
import { quickLine, withoutTaxes } from '../../sale/lines';
import type { Proform } from '../proforms/Proforms';
import { selectedTax } from '../store/documents';
import { store } from '../store/store';
import type { Row } from '../store/tables';
import { taxesOf } from '../ticket/ticket';
import { type Client, customerOf } from './Clients';

/** What the catalogue still says of the product of a line; nothing of a quick one. */
type Item = Row<'proform_item'> & {
  category_id: number | null;
  shelf_fragmented: number | null;
  shelf_price_fragment: number | null;
  shelf_max_discount: number | null;
  shelf_fragments: number | null;
};

/** The lines of a proforma as the cart held them: in base currency, at the prices of then. */
export async function linesOfProform({ id, company_id, currency_symbol }: Proform): Promise<SaleLine[]> {
  const taxes = await taxesOf('proform', id);
  const items = await store.all<Item>(
    `SELECT i.*, p.category_id, pc.is_fragmented AS shelf_fragmented, pc.price_fragment AS shelf_price_fragment,
       pc.max_discount AS shelf_max_discount, pc.fragments_per_unit AS shelf_fragments
     FROM proform_item i LEFT JOIN product p ON p.id = i.product_id
     LEFT JOIN product_company pc ON pc.product_id = i.product_id AND pc.company_id = i.company_id
     WHERE i.proform_id = ? GROUP BY i.id ORDER BY i.id`,
    [id],
  );
  return items.map((item, position) => {
    const apply_iva = isSet(item.apply_iva) ? 1 : 0;
    const selected_taxes = taxes.filter(({ item_id }) => item_id === item.id).map(selectedTax);
    const real_price = item.price ?? 0;
    const price = withoutTaxes(real_price, { apply_iva, selected_taxes });
    const values = {
      name: item.name ?? '',
      quantity: item.quantity ?? 0,
      price,
      real_price,
      apply_iva,
      selected_taxes,
      observation: item.observation ?? '',
      cabys_code: '',
    } as const;
    return {
      ...quickLine(values, whole(company_id), { count: position + 1, currency: currency_symbol ?? '' }),
      id: item.product_id ?? 0,
      category_id: item.category_id ?? 0,
      frag: item.is_fragment ?? 0,
      price_fragment: isSet(item.is_fragment) ? price : (item.shelf_price_fragment ?? 0),
      is_fragmented: item.shelf_fragmented ?? 0,
      fragments_per_unit: item.shelf_fragments ?? 0,
      max_discount: item.shelf_max_discount ?? 0,
      discount_percent: item.discount_percent ?? 0,
    };
  });
}

/** For whom it was made; a client who is gone leaves the name. Since it was listed his number may have changed. */
export async function customerOfProform({ id, client_name }: Proform): Promise<Customer | null> {
  const client = await store.first<Client>(
    'SELECT c.* FROM proform p JOIN client c ON c.id = p.client_id WHERE p.id = ?',
    [id],
  );
  if (client) return customerOf(client);
  return client_name?.trim() ? { id: 0, name: client_name } : null;
}
