/*
 * Answers the currency routes from rows that are built per shop and company on first use and then
 * changed in place. Reading and changing both go through `currenciesOf`, so a change shows in the
 * next answer, on the sale screen and in the traded currencies. `shop.currencies` is a second
 * list, shared by the shop's companies, in which `is_selected` marks the own currency instead of
 * one in use.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import type { CompanyCurrency } from '../src/api/currency';
import type { Currency } from '../src/api/pos';
import type { Shop } from './records';
import type { Body, Routes } from './route';
import { CURRENCIES, WORLD_CURRENCIES } from './seeds/settings';

/**
 * Held weakly by shop: another `Shop` object starts from the seeds again, and a discarded one
 * takes its rows with it.
 */
const kept = new WeakMap<Shop, Map<number, CompanyCurrency[]>>();

/** What a company sells in, each with its own rate; `is_selected` says here that it is in use. */
export function currenciesOf(shop: Shop, company_id: unknown): CompanyCurrency[] {
  const companies = kept.get(shop) ?? new Map<number, CompanyCurrency[]>();
  kept.set(shop, companies);
  const company = whole(company_id);
  // Copies of the seeds, so that one company's changes reach neither the seeds nor another
  // company. The inverse is rounded to four places and loses its trailing zeros: a rate of 0.002
  // gives "500".
  const rows =
    companies.get(company) ??
    CURRENCIES.map((currency) => ({
      ...currency,
      is_selected: 1,
      exchange_rate_inverse: String(Number((1 / decimal(currency.exchange_rate)).toFixed(4))),
    }));
  companies.set(company, rows);
  return rows;
}

/** Those in use, as the sale screen gets them: there `is_selected` marks the company's own currency. */
export const saleCurrencies = (shop: Shop, company_id: unknown): Currency[] =>
  currenciesOf(shop, company_id)
    .filter(({ is_selected }) => isSet(is_selected))
    .map(({ exchange_rate_inverse: _rate, ...currency }) => ({
      ...currency,
      is_selected: shop.currencies.find(({ id }) => id === currency.id)?.is_selected ?? 0,
    }));

/** What the company sells in or has sold in, each at its latest rate. */
export function tradedCurrencies(shop: Shop, company_id: unknown): Currency[] {
  const company = whole(company_id);
  const sold = new Set(shop.sales.flatMap((sale) => (sale.company_id === company ? whole(sale.currency_id) : [])));
  const rows = currenciesOf(shop, company_id);
  // Walks the shop's list, not the company's: a currency the company has given up but once sold in
  // still appears, then at the shop's rate.
  return shop.currencies.flatMap((currency) => {
    const own = rows.find(({ id }) => id === currency.id);
    if (!sold.has(currency.id) && !isSet(own?.is_selected)) return [];
    return { ...currency, exchange_rate: own?.exchange_rate ?? currency.exchange_rate };
  });
}

const REFUSED = -1;

/**
 * `work` must check everything before it changes a row, since a refusal undoes nothing. `row` is
 * undefined when the company does not have the currency.
 */
function change(body: Body, shop: Shop, work: (rows: CompanyCurrency[], row?: CompanyCurrency) => boolean) {
  const rows = currenciesOf(shop, body.company_id);
  const done = work(
    rows,
    rows.find(({ id }) => id === whole(body.currency_id)),
  );
  return done ? rows : REFUSED;
}

export const currencies: Routes = {
  signedIn: {
    'currency/getCurrencies': () => WORLD_CURRENCIES.map(({ rate: _rate, ...currency }) => currency),
    'currency/getCompanyCurrency': ({ company_id }, shop) => currenciesOf(shop, company_id),
    'currency/selectCurrency': (body, shop) =>
      change(body, shop, (rows, row) => {
        const others = rows.some((other) => other !== row && isSet(other.is_selected));
        // Without any currency nothing could be sold.
        if (!row || (!isSet(body.value) && !others)) return false;
        row.is_selected = whole(body.value);
        return true;
      }),
    'currency/updateCurrency': (body, shop) =>
      change(body, shop, (_rows, row) => {
        const rate = Number(body.exchange_rate);
        // Written as `!(rate > 0)` so that NaN, from text that is no number, is refused along with
        // zero and negatives.
        if (!row || !(rate > 0)) return false;
        row.exchange_rate_inverse = String(body.exchange_rate);
        // The body carries the inverse: 500 is stored as "500" there and as "0.002000000000" here.
        row.exchange_rate = (1 / rate).toFixed(12);
        return true;
      }),
    'currency/addCurrency': (body, shop) =>
      change(body, shop, (rows, row) => {
        const known = WORLD_CURRENCIES.find(({ id }) => id === whole(body.currency_id));
        if (row || !known) return false;
        const { rate, ...names } = known;
        const added = { ...names, exchange_rate: (1 / rate).toFixed(12), is_selected: 0 };
        // Added once, however many companies take the currency up. Deleting leaves it here, where
        // `tradedCurrencies` needs it for past sales.
        if (!shop.currencies.some(({ id }) => id === added.id)) shop.currencies.push(added);
        rows.push({ ...added, is_selected: 1, exchange_rate_inverse: String(rate) });
        return true;
      }),
    'currency/deleteCurrency'(body, shop) {
      const rows = currenciesOf(shop, body.company_id);
      const position = rows.findIndex(({ id }) => id === whole(body.currency_id));
      // Prices are kept in the company's own.
      const state = position >= 0 && !isSet(shop.currencies.find(({ id }) => id === rows[position].id)?.is_selected);
      if (state) rows.splice(position, 1);
      return { state, currencies: rows };
    },
  },
};
