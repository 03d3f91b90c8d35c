/*
 * Shows a sale or proforma from the device's store in the scene for sale details. The head row is
 * read with its company and currency, then its lines, and both are reshaped into the fields of a
 * sale before the router opens the scene. A missing document ends in a warning, and anything
 * thrown on the way goes to reportFailure, so callers get no rejection from these steps.
 */
import { reportFailure } from '../../core/failure';
import { router } from '../../core/router';
import { toast } from '../../platform/dialogs';
import { store } from '../store/store';
import type { Row } from '../store/tables';
import { KINDS, type Kind } from './ticket';

/**
 * All three come from left joins, so they are null when the company or currency row is absent; the
 * document still opens, with empty texts.
 */
interface Known {
  company_name: string | null;
  company_email: string | null;
  symbol: string | null;
}

/** Opens a stored document in the scene that shows any sale. */
export async function showDocument(kind: Kind, id: number): Promise<void> {
  const { head, item } = KINDS[kind];
  try {
    const row = await store.first<(Row<'sales'> | Row<'proform'>) & Known>(
      `SELECT d.*, c.name AS company_name, c.email AS company_email, u.symbol FROM ${head} d
       LEFT JOIN company c ON c.id = d.company_id LEFT JOIN currency u ON u.id = d.currency_id WHERE d.id = ?`,
      [id],
    );
    if (!row) {
      toast.warning('¡El documento ya no está en el dispositivo!');
      return;
    }
    // The head table's name also forms the foreign key, as in sales_id or proform_id, so a new
    // kind must follow that naming.
    const lines = await store.all<Row<'sales_item'>>(`SELECT * FROM ${item} WHERE ${head}_id = ? ORDER BY id`, [id]);
    // Head amounts are copied as stored, while line prices are multiplied by the rate; a rate of
    // null or 0 counts as 1.
    const sale = {
      sale_id: id,
      company_image: '',
      company_name: row.company_name ?? '',
      company_email: row.company_email ?? '',
      sale_invoice_number: id,
      sale_date: ('date' in row ? row.date : row.creation_date) ?? '',
      client_name: row.client_name,
      currency: row.symbol ?? '',
      sale_exoneration_percent: 0,
      sale_apply_service_tax: 0,
      sale_subtotal: row.subtotal ?? 0,
      sale_discount: row.discount ?? 0,
      sale_total_tax: row.total_tax ?? 0,
      sale_exoneration_total: 0,
      sale_total: row.total ?? 0,
      // With their taxes, and in the document's currency as its totals are.
      sale_product_list: lines.map(({ quantity, name, price }) => ({
        quantity: quantity ?? 0,
        name: name ?? '',
        price: (price ?? 0) * (row.currency_exchange || 1),
        selected_taxes: [],
      })),
    };
    router.open('salesDetail', { sale, offline: true, proform: kind === 'proform' });
  } catch (error) {
    reportFailure(error);
  }
}
