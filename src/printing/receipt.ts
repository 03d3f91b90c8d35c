/*
 * Lays out a whole receipt as lines of a given width, ready for paper or screen. The sections are
 * the head, the items, the taxable sums, the parts of the total, the total itself and what follows
 * it, with a ruled line between those that have content. One Shown object, made from the receipt's
 * template, goes through most of them and decides what appears; the lines it governs carry the
 * names of their choices. A payment skips the sections that explain a sale.
 */
import { decimal } from '../api/answers';
import type { TemplateFlag } from '../api/printer';
import { AppConfig, Edition } from '../core/config';
import { getQuantity } from '../core/money';
import type { PaperLine } from '../platform/printing/paper';
import { addsUp, money, numberOf } from './amounts';
import { amountRow, centred, filled, marked, plain, ruled, wrap } from './columns';
import { Shown, withChoices } from './lines';
import { companyLines, documentLines } from './receiptHead';
import { itemLines, lineAmount } from './receiptItems';
import { isCredit, isPayment, isProforma, type Receipt, templateOf } from './template';

/** The whole receipt of a sale, a proforma or a payment on a credit sale: on paper, on the screen and as a preview. */
export function receiptLines(receipt: Receipt, columns: number): PaperLine[] {
  const shown = new Shown(templateOf(receipt));
  // The order here is the order on paper. For a payment the taxable sums and the parts are left
  // out, because its total is the amount paid and they would not lead up to it.
  const sections = [
    [...companyLines(receipt, shown, columns), ...documentLines(receipt, shown, columns)],
    itemLines(receipt, shown, columns),
    ...(isPayment(receipt) ? [] : [taxableLines(receipt, columns), partLines(receipt, shown, columns)]),
    totalLines(receipt, columns),
    [...moreAboutTotal(receipt, shown, columns), ...closingLines(receipt, shown, columns)],
  ];
  // Empty sections go first, so that position 0 is the first one with content and no two rules
  // meet where a section is missing.
  return sections
    .filter((section) => section.length > 0)
    .flatMap((section, position) => (position === 0 ? section : [ruled(columns), ...section]));
}

/**
 * The choice is optional: rows that no template flag governs come out without one.
 */
const rowsOf = (amounts: [label: string, amount: unknown, choice?: TemplateFlag][], columns: number): PaperLine[] =>
  amounts.flatMap(([label, amount, choice]) =>
    withChoices(choice ? [choice] : [], amountRow(`${label}:`, money(amount), columns)),
  );

function taxableLines(receipt: Receipt, columns: number): PaperLine[] {
  const lines = receipt.sale_product_list ?? [];
  // A line counts as taxed when its flag reads as 1, whether it came as a number or as text. What
  // fails that test is exempt, so the two sums together cover each line once.
  const sum = (taxed: boolean) =>
    lines
      .filter((line) => (decimal(line.apply_iva) === 1) === taxed)
      .reduce((total, line) => total + lineAmount(line), 0);
  const [taxed, exempt] = [sum(true), sum(false)];
  // An offline record may lack a line, or hold its lines in another currency than its totals.
  if (!addsUp(taxed + exempt, receipt.sale_subtotal, lines.length)) return [];
  return rowsOf(
    [
      ['Total Gravado', taxed],
      ['Total Exento', exempt],
    ],
    columns,
  );
}

/** The amounts that make the total. */
function partLines(receipt: Receipt, shown: Shown, columns: number): PaperLine[] {
  // Zero outside restaurants, which hides the row below even when the record has an amount for
  // service.
  const service = AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT ? decimal(receipt.sale_total_service_tax) : 0;
  const exonerated = decimal(receipt.sale_exoneration_total);
  // SubTotal has no choice and is always there. Discount and tax follow their flags and show even
  // at zero, while exoneration and service need an amount above zero.
  return [
    ...rowsOf([['SubTotal', receipt.sale_subtotal]], columns),
    ...rowsOf(
      shown.has('show_invoice_discount') ? [['Descuento', receipt.sale_discount, 'show_invoice_discount']] : [],
      columns,
    ),
    ...rowsOf(shown.has('show_invoice_tax') ? [['IVA', receipt.sale_total_tax, 'show_invoice_tax']] : [], columns),
    ...rowsOf(
      exonerated > 0 ? [[`Exoneración ${getQuantity(receipt.sale_exoneration_percent)}%`, exonerated]] : [],
      columns,
    ),
    ...rowsOf(service > 0 ? [[`Servicio ${getQuantity(receipt.sale_percent_service_tax)}%`, service]] : [], columns),
  ];
}

function totalLines(receipt: Receipt, columns: number): PaperLine[] {
  const code = plain(receipt.sale_currency_code);
  // The symbol stands directly before the amount, as in ¢1,275,462.00; a code used in its place
  // gets a space, as in USD 1,275,462.00. Without either the amount stands alone.
  const symbol = plain(receipt.sale_currency) ? receipt.sale_currency.trim() : code && `${code} `;
  const label = isPayment(receipt) ? 'Total abonado:' : 'Total:';
  // The symbol goes through plain together with the amount, so a sign that printers lack is
  // spelled out before the width of the row is measured.
  return marked(amountRow(label, plain(symbol + money(receipt.sale_total)), columns), { bold: true, tall: true });
}

function moreAboutTotal(receipt: Receipt, shown: Shown, columns: number): PaperLine[] {
  const initial = numberOf(receipt.sale_initial_payment);
  const credit = isCredit(receipt) && !isPayment(receipt);
  // Amounts that don't apply are set to 0 and the filter below drops them, so a cash sale, a
  // payment and a credit that is fully paid need no branches of their own. With 1,275,462 less
  // 275,462 the balance is 1,000,000.
  const balances: [string, unknown, TemplateFlag?][] = [
    ['Abono inicial', credit ? initial : 0],
    ['Saldo', credit ? decimal(receipt.sale_total) - initial : 0],
    [
      'Crédito pendiente',
      shown.has('show_invoice_balance') ? receipt.sale_total_current_credit_balance : 0,
      'show_invoice_balance',
    ],
  ];
  // These need both their flag and a value; an empty one gives no line, not even its label.
  const facts = [
    ['show_currency_type', 'Tipo de moneda', receipt.sale_currency_code],
    ['show_currency_exchange', 'Tipo de cambio', receipt.sale_currency_exchange],
    ['show_letter_total', 'Monto en letras', receipt.sale_letter_total],
    ['show_total_dolar', 'Monto en dolares', receipt.sale_total_dolar],
  ] as const;
  return [
    ...rowsOf(
      balances.filter(([, amount]) => decimal(amount) > 0),
      columns,
    ),
    ...facts
      .filter(([, , value]) => plain(value) !== '')
      .flatMap(([flag, label, value]) => shown.lines(flag, () => wrap(`${label}: ${plain(value)}`, columns))),
  ];
}

/** Long texts of the company stand apart from what is above them. */
function closingLines(receipt: Receipt, shown: Shown, columns: number): PaperLine[] {
  const { template } = shown;
  // The blank line comes with the text and goes with it, so a choice that is off leaves no gap.
  // One that is on with an empty text still gets its line from withChoices.
  const apart = (flag: TemplateFlag, texts: string[]) =>
    shown.has(flag) ? [{ text: '' }, ...withChoices([flag], texts)] : [];
  // An empty key gives no square code, whatever the template says.
  const key = plain(receipt.sale_key_number_hacienda);
  const signer = isProforma(receipt) ? 'encargado' : 'cliente';
  // From top to bottom: square code, note, signature, conditions, legend. The three empty lines
  // leave room to sign above the rule, which is as wide as the paper. A proforma is signed by the
  // person in charge and shows its restriction where a sale shows its terms.
  return [
    ...(key && shown.has('show_qr_code') ? [{ text: '', qr: key, choices: [{ name: 'show_qr_code' }] }] : []),
    ...filled(receipt.sale_observation).flatMap((note) =>
      shown.lines('show_sale_observation', () => wrap(note, columns)),
    ),
    ...(shown.has('show_sing')
      ? [
          ...marked(['', '', '']),
          ...withChoices(['show_sing'], ['_'.repeat(columns), ...centred(`Firma del ${signer}`, columns)]),
        ]
      : []),
    ...(isProforma(receipt)
      ? apart('show_restriction', wrap(template.restriction, columns))
      : apart('show_terms_and_conditions', wrap(template.terms_and_conditions, columns))),
    ...apart('show_invoice_legend', centred(template.invoice_legend, columns)),
  ];
}
