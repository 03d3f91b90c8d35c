/*
 * Builds the HTML page that shows what one company sold with and without taxes in a period, for
 * one activity, and the taxed part's share of the whole. The token and the company are checked
 * first. The matching sales are then each reduced to three sums by shares, and these are added up
 * and formatted as rows.
 */
import { decimal, whole } from '../src/api/answers';
import { dateFormat } from '../src/core/dates';
import { currencyFormat, getQuantity } from '../src/core/money';
import { html } from '../src/printing/markup';
import { amountsOf, termsOf } from './amounts';
import type { Sale, Shop } from './records';
import { isVoided, keptOfLine } from './saleRecord';
import { within } from './search';
import { CATALOGUE } from './seeds/ebilling';
import { personOf } from './session';

/** What was sold with and without taxes, and the taxes, in the company's own currency. What came back counts nowhere. */
function shares(sale: Sale) {
  // What is left of a line after returns is looked up by its position, so the lines must still be
  // in the sale's own order here.
  const kept = sale.lines.map((line, position) => ({ ...line, quantity: keptOfLine(sale, position) }));
  // An exempt customer pays no taxes on anything.
  const terms = termsOf(sale, decimal(sale.total_tax) === 0);
  const base = decimal(sale.currency_exchange) / sale.rate;
  const sums = { taxed: 0, exempt: 0, tax: 0 };
  for (const line of kept) {
    // Amounts are taken line by line, because one sale can have both taxed and exempt lines.
    const { subtotal, discount, tax, exoneration } = amountsOf([line], terms);
    sums[tax > 0 ? 'taxed' : 'exempt'] += (subtotal - discount) * base;
    // Exonerated tax is left out of the tax, but the line still counts as taxed, since its side is
    // chosen by the tax before exoneration.
    sums.tax += (tax - exoneration) * base;
  }
  return sums;
}

/** The report page that the app shows in a frame. */
export function prorrataPage(shop: Shop, query: URLSearchParams): string {
  const user = personOf(shop, query.get('token') ?? '');
  const company = shop.companies.find(({ id }) => id === whole(query.get('company_id')));
  // An unknown token, an unknown company and one that isn't the user's all get the same page,
  // which doesn't say which it was.
  if (!user || !company || !user.companies.includes(company.id)) {
    return '<!doctype html><title>Prorrata</title><p>Acceso denegado</p>';
  }
  // An unknown activity stays undefined and no sale matches it, so the sums are 0.
  const activity = CATALOGUE.find(({ id }) => id === whole(query.get('activity_id')));
  const period = { start_date: query.get('start_date') ?? '', end_date: query.get('end_date') ?? '' };
  const sold = shop.sales
    .filter(
      (sale) =>
        sale.company_id === company.id &&
        whole(sale.economic_activity_id) === activity?.id &&
        !isVoided(sale) &&
        within(period, sale.date),
    )
    .map(shares);
  const sum = (part: keyof ReturnType<typeof shares>) => sold.reduce((total, sale) => total + sale[part], 0);
  const [taxed, exempt] = [sum('taxed'), sum('exempt')];
  // 300 taxed and 100 exempt give 75. Without any sales the share is set to 100, which avoids
  // dividing 0 by 0.
  const share = taxed + exempt > 0 ? (taxed / (taxed + exempt)) * 100 : 100;
  const rows = [
    ['Ventas sujetas al impuesto', currencyFormat(taxed)],
    ['Impuesto generado', currencyFormat(sum('tax'))],
    ['Ventas exentas', currencyFormat(exempt)],
    ['Porcentaje de prorrata', `${getQuantity(share.toFixed(2))} %`],
  ].map(([label, value]) => html`<tr><td>${label}</td><td align="right">${value}</td></tr>`);
  return html`<!doctype html><html lang="es"><meta name="viewport" content="width=device-width"><title>Prorrata</title>
<style>body{font:16px sans-serif;margin:16px}table{width:100%;border-collapse:collapse}td{padding:10px;border-bottom:1px solid #ccc}</style>
<h2>${company.name}</h2><p>${activity?.name}</p><p>${dateFormat(period.start_date)} a ${dateFormat(period.end_date)}</p><table>${rows}</table></html>`
    .text;
}
