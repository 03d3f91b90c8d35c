import { asList, asRecord, decimal, isSet, whole } from '../api/answers';
import { getSales, type SaleRow, type SalesPage } from '../api/salesHistory';
import { cents } from '../core/money';
import { strip } from '../core/text';
import { goodsOf, sameGoods } from './goods';
import { type LostSale, ownSales, remember } from './sentSales';

/** Sales on one page of the history. */
const ROWS = 50;
/** Pages that are searched where no earlier sale is known. */
const PAGES = 20;
/** The device's clock may be days off, so that only the numbers of sales tell which are newer. */
const EVER = { start_date: '2000-01-01', end_date: '2100-01-01' };

/** The newest sales, back to the one given, whenever they were made. */
export async function salesAfter(
  company_id: number,
  after: number,
  pages = after > 0 ? Number.POSITIVE_INFINITY : PAGES,
): Promise<SaleRow[]> {
  const found = new Map<number, SaleRow>();
  for (let page = 0; page < pages; page++) {
    const answer = await getSales({ company_id, search: '', ...EVER, currency_id: 0, state: 'all', page });
    const sales = asList<SaleRow>(asRecord<SalesPage>(answer).sales);
    const before = found.size;
    for (const sale of sales) found.set(whole(sale.sale_id), sale);
    const isLast = sales.length < ROWS || found.size === before;
    if (isLast || sales.every(({ sale_id }) => whole(sale_id) <= after)) break;
  }
  return [...found.values()];
}

/** The same, as far back as the lost ones can be. */
export async function salesSince(company_id: number, lost: readonly LostSale[], pages?: number): Promise<SaleRow[]> {
  const oldest = lost.reduce((least, { after }) => Math.min(least, after), Number.POSITIVE_INFINITY);
  const found = await salesAfter(company_id, oldest, pages);
  remember(
    company_id,
    found.map(({ sale_id }) => whole(sale_id)),
  );
  return found;
}

/**
 * The newest sale that was there for certain before this look: one that comes up from now on is newer. Some that were
 * being registered at the same time may have come up in another order.
 */
export const lookedThrough = (history: readonly SaleRow[]): number =>
  history
    .map(({ sale_id }) => whole(sale_id))
    .sort((one, other) => other - one)
    .at(ROWS) ?? 0;

/** Where the history writes cashiers in another way than the sign-in, their names tell nothing. */
function mayHaveSold({ cashier }: LostSale, history: readonly SaleRow[]): (row: SaleRow) => boolean {
  const isNamed = (row: SaleRow) => isSameName(row.sale_cashier_name, cashier);
  return history.some(isNamed) ? isNamed : () => true;
}

/** Whether another till sells under this name too: what it registers looks like what was lost here. */
export function sellsElsewhere(lost: LostSale, found: SaleRow, history: readonly SaleRow[]): boolean {
  const own = ownSales(lost.company_id);
  const isPossible = mayHaveSold(lost, history);
  const isOther = ({ sale_id }: SaleRow) => whole(sale_id) > own[0] && !own.includes(whole(sale_id));
  return history.some((row) => row !== found && isOther(row) && isPossible(row));
}

/** The lost sales that are in the history, each with its row. No row stands for two of them. */
export function pairs(
  lost: readonly LostSale[],
  history: readonly SaleRow[],
  mayBe: (sale: LostSale, row: SaleRow) => boolean = () => true,
): [LostSale, SaleRow][] {
  const free = new Set([...history].sort((a, b) => whole(a.sale_id) - whole(b.sale_id)));
  return lost.flatMap((sale) => {
    const isPossible = mayHaveSold(sale, history);
    const row = [...free].find(
      (candidate) => isRowOf(sale, candidate) && isPossible(candidate) && mayBe(sale, candidate),
    );
    if (!row) return [];
    free.delete(row);
    return [[sale, row]];
  });
}

export function isRowOf(lost: LostSale, row: SaleRow): boolean {
  const id = whole(row.sale_id);
  const isInTime = id > lost.after && id < (lost.before ?? Number.POSITIVE_INFINITY);
  return isInTime && !lost.others.includes(id) && isAlike(lost, row);
}

export const isAlike = (lost: LostSale, row: SaleRow): boolean =>
  isSet(row.sale_is_active) && isCustomerOf(lost, row) && sellsTheSame(lost, row);

/** Whether a sale that was sent without an answer can be the registered one: the same goods for the same money. */
export const sellsTheSame = (sent: Pick<LostSale, 'currency_id' | 'total' | 'goods'>, row: SaleRow): boolean =>
  whole(row.currency_id) === whole(sent.currency_id) &&
  cents(decimal(row.sale_total)) === cents(decimal(sent.total)) &&
  sameGoods(sent.goods, goodsOf(row.sale_product_list ?? []));

const isCustomerOf = ({ client_id, client_name }: LostSale, row: SaleRow): boolean =>
  whole(client_id) > 0 ? whole(row.client_id) === whole(client_id) : isSameName(row.client_name, client_name);

/** Milliseconds; NaN without an hour. */
export const timeOf = (date: unknown): number =>
  /\d:\d/.test(String(date)) ? Date.parse(String(date).replace(' ', 'T')) : Number.NaN;

/** However it is written. */
export const isSameName = (one: string | null | undefined, other: string): boolean =>
  strip(one ?? '').trim() === strip(other).trim();
