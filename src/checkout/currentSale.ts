import { asList, asRecord, whole } from '../api/answers';
import type { Currency } from '../api/pos';
import { getSales, type SaleRow, type SalesPage } from '../api/salesHistory';

type Known = Pick<SaleRow, 'sale_id' | 'company_id' | 'sale_invoice_number' | 'sale_date'>;

/**
 * The sale as the back end has it now. What a list shows may be old: somebody else, or an answer that got lost, may
 * have changed it since. Nothing when it is not found.
 */
export const currentSale = async (sale: Known): Promise<SaleRow | undefined> => (await saleAndRates(sale)).sale;

/** The same with the currencies of its company, at the rates of now. */
export async function saleAndRates(sale: Known): Promise<{ sale?: SaleRow; currencies: readonly Currency[] }> {
  const day = /^\d{4}-\d{2}-\d{2}/.exec(sale.sale_date)?.[0];
  const answer = await getSales({
    company_id: sale.company_id,
    search: String(sale.sale_invoice_number),
    start_date: day ?? '2000-01-01',
    end_date: day ?? '2100-01-01',
    currency_id: 0,
    state: 'all',
    page: 0,
  });
  const { sales, currencies } = asRecord<SalesPage>(answer);
  const found = asList<SaleRow>(sales).find(({ sale_id }) => whole(sale_id) === whole(sale.sale_id));
  return { sale: found, currencies: currencies ?? [] };
}
