import { asList, asRecord, decimal, isSet, whole } from '../api/answers';
import { getSales, type SaleRow, type SalesPage } from '../api/salesHistory';
import { dateText } from '../core/dates';
import { cents } from '../core/money';
import { strip } from '../core/text';
import { goodsOf, sameGoods } from './goods';
import { DAY, type LostSale, remember } from './sentSales';

/** Sales on one page of the history. */
const ROWS = 50;
/** Pages that are searched for a lost sale. */
const PAGES = 20;

/** The sales of the days in question, the newest pages first, as far back as the lost ones can be. */
export async function salesSince(company_id: number, lost: readonly LostSale[], pages = PAGES): Promise<SaleRow[]> {
  const oldest = lost.reduce((least, { after }) => Math.min(least, after), Number.POSITIVE_INFINITY);
  const dates = [dateText(new Date()), ...lost.map(({ date }) => date)].sort();
  // The back end's clock may be on another day than this device's.
  const day = (text: string, days: number) => dateText(new Date(Date.parse(`${text}T12:00:00`) + days * DAY));
  const found: SaleRow[] = [];
  for (let page = 0; page < pages; page++) {
    const answer = await getSales({
      company_id,
      search: '',
      start_date: day(dates[0], -1),
      end_date: day(dates.at(-1) as string, 1),
      currency_id: 0,
      state: 'all',
      page,
    });
    const sales = asList<SaleRow>(asRecord<SalesPage>(answer).sales);
    found.push(...sales);
    if (sales.length < ROWS || sales.every(({ sale_id }) => whole(sale_id) <= oldest)) break;
  }
  remember(
    company_id,
    found.map(({ sale_id }) => whole(sale_id)),
  );
  return found;
}

/** The lost sales that are in the history, each with its row. No row stands for two of them. */
export function pairs(lost: readonly LostSale[], history: readonly SaleRow[]): [LostSale, SaleRow][] {
  const free = new Set([...history].sort((a, b) => whole(a.sale_id) - whole(b.sale_id)));
  return lost.flatMap((sale) => {
    // Where the history writes cashiers in another way than the sign-in, their names tell nothing.
    const named = history.some((row) => isSameName(row.sale_cashier_name, sale.cashier));
    const row = [...free].find(
      (candidate) => isRowOf(sale, candidate) && (!named || isSameName(candidate.sale_cashier_name, sale.cashier)),
    );
    if (!row) return [];
    free.delete(row);
    return [[sale, row]];
  });
}

export function isRowOf(lost: LostSale, row: SaleRow): boolean {
  const id = whole(row.sale_id);
  return id > lost.after && !lost.others.includes(id) && isAlike(lost, row);
}

export function isAlike(lost: LostSale, row: SaleRow): boolean {
  return (
    isSet(row.sale_is_active) &&
    whole(row.currency_id) === whole(lost.currency_id) &&
    cents(decimal(row.sale_total)) === cents(decimal(lost.total)) &&
    isCustomerOf(lost, row) &&
    sameGoods(lost.goods, goodsOf(row.sale_product_list ?? []))
  );
}

const isCustomerOf = ({ client_id, client_name }: LostSale, row: SaleRow): boolean =>
  whole(client_id) > 0 ? whole(row.client_id) === whole(client_id) : isSameName(row.client_name, client_name);

/** However it is written. */
export const isSameName = (one: string | null | undefined, other: string): boolean =>
  strip(one ?? '').trim() === strip(other).trim();
