import type { CompanySetting, Currency, EconomicActivity, Printer, Value } from './pos';
import { form, request } from './request';
import type { SaleRow } from './salesHistory';

export interface CollectionList {
  economic_activity: EconomicActivity[];
  /** The credit sales to collect on each day, by YYYY-MM-DD; a day without any has an empty list. */
  items: Record<string, SaleRow[]>;
  currencies: Currency[];
  setting: CompanySetting;
}

/** Begins the list of a day. */
const FIRST = /\[\{"sale_id":/g;
/** Begins another sale of the same day. */
const NEXT = ',{"sale_id":';
/** Letters that a slow device reads without anybody noticing. */
const PART = 400_000;

/** Takes all sales of a day but the last out of the text, to read them in parts. Each leaves its number in their place. */
async function readInParts(text: string): Promise<unknown> {
  const days = [...text.matchAll(FIRST)].map(({ index }) => index);
  const parts: SaleRow[][] = [];
  let rest = '';
  let from = 0;
  let rested = 0;
  for (const [position, first] of days.entries()) {
    const last = text.lastIndexOf(NEXT, days[position + 1]);
    if (last < first) continue;
    rest += `${text.slice(from, first)}[`;
    for (let at = first; at < last; ) {
      const next = text.indexOf(NEXT, at + PART);
      const end = next < 0 ? last : Math.min(next, last);
      rest += `${at === first ? '' : ','}${parts.length}`;
      parts.push(JSON.parse(`[${text.slice(at + 1, end)}]`));
      at = end;
      if (at - rested < PART) continue;
      rested = at;
      await new Promise((resolve) => setTimeout(resolve));
    }
    from = last;
  }
  const answer = JSON.parse(rest + text.slice(from));
  for (const [day, rows] of Object.entries<(SaleRow | number)[]>(answer.items ?? {})) {
    answer.items[day] = rows.flatMap((row) => (typeof row === 'number' ? parts[row] : row));
  }
  return answer;
}

/**
 * A month of open credits may be megabytes: it is waited for as long as more of it arrives, and read without stopping a
 * slow device for seconds.
 */
const LONG = {
  slow: 'report',
  arriving: () => undefined,
  parse: (text: string) => readInParts(text).catch(() => JSON.parse(text)),
} as const;

export const collectionListIndex = request<
  CollectionList & { printer: Printer | 0 },
  [company_id: number, date: string]
>('collection/index', ['company_id', 'date'], LONG);
export const getCollectionList = form<
  { company_id: number; search: string; option: Value; seller_id: number; currency_id: number; date: string },
  CollectionList
>(
  'collection/getCollectionList',
  LONG,
)(['company_id', 'search', 'option', 'seller_id', 'currency_id', 'date']);
