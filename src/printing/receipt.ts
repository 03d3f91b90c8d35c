import { decimal, isSet } from '../api/answers';
import type { TicketPrintRecord } from '../api/print';
import { AppConfig, Edition } from '../core/config';
import { getQuantity } from '../core/money';
import type { PaperLine } from '../platform/printing/paper';
import { addsUp, money, numberOf } from './amounts';
import { amountRow, centred, filled, marked, plain, ruled, wrap } from './columns';
import { companyLines, documentLines, isCredit, isPayment } from './receiptHead';
import { itemLines, lineAmount } from './receiptItems';

type Amount = [label: string, amount: unknown];

/** The whole receipt of a sale, a proforma or a payment on a credit sale. */
export function receiptLines(record: TicketPrintRecord, columns: number): PaperLine[] {
  const code = plain(record.sale_currency_code);
  const symbol = plain(record.sale_currency) || (code && `${code} `);
  const rows = (amounts: Amount[]) =>
    marked(amounts.flatMap(([label, amount]) => amountRow(label, money(amount), columns)));
  const total = amountRow(isPayment(record) ? 'TOTAL ABONADO' : 'TOTAL', symbol + money(record.sale_total), columns);
  const sections = [
    companyLines(record, columns),
    documentLines(record, columns),
    itemLines(record, columns),
    [
      ...rows(isPayment(record) ? [] : partsOf(record)),
      ...marked(total, { bold: true, tall: true }),
      ...rows(balancesOf(record)),
      ...closingLines(record, columns),
    ],
  ];
  return sections
    .filter((section) => section.length > 0)
    .flatMap((section, position) => (position === 0 ? section : [ruled(columns), ...section]));
}

/** The amounts that make the total. */
function partsOf(record: TicketPrintRecord): Amount[] {
  const lines = record.sale_product_list ?? [];
  const sum = (taxed: boolean) =>
    lines.filter((line) => isSet(line.apply_iva) === taxed).reduce((total, line) => total + lineAmount(line), 0);
  const [taxed, exempt] = [sum(true), sum(false)];
  // An offline record may lack a line, or hold its lines in another currency than its totals.
  const complete = addsUp(taxed + exempt, record.sale_subtotal, lines.length);
  const parts: [...Amount, always?: boolean][] = [
    ['Total gravado', complete ? taxed : 0],
    ['Total exento', complete ? exempt : 0],
    ['SubTotal', record.sale_subtotal, true],
    ['Descuento', record.sale_discount],
    ['IVA', record.sale_total_tax, true],
    [`Exoneración ${getQuantity(record.sale_exoneration_percent)}%`, record.sale_exoneration_total],
    [
      `Servicio ${getQuantity(record.sale_percent_service_tax)}%`,
      AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT ? record.sale_total_service_tax : 0,
    ],
  ];
  return parts.filter(([, amount, always]) => always || decimal(amount) > 0).map(([label, amount]) => [label, amount]);
}

function balancesOf(record: TicketPrintRecord): Amount[] {
  const initial = numberOf(record.sale_initial_payment);
  const credit = isCredit(record) && !isPayment(record);
  const owed = isSet(record.setting_show_current_balance) ? record.sale_total_current_credit_balance : 0;
  const amounts: Amount[] = [
    ['Abono inicial', credit ? initial : 0],
    ['Saldo', credit ? decimal(record.sale_total) - initial : 0],
    ['Crédito pendiente', owed],
  ];
  return amounts.filter(([, amount]) => decimal(amount) > 0);
}

function closingLines(record: TicketPrintRecord, columns: number): PaperLine[] {
  const words = isSet(record.setting_is_letter_total) ? plain(record.sale_letter_total) : '';
  const signature = ['', '', '', '_'.repeat(columns), ...centred('Firma y número de cédula del cliente', columns)];
  return marked([
    ...(words ? wrap(`Monto en letras: ${words}`, columns) : []),
    ...(isCredit(record) && !isPayment(record) ? signature : []),
    ...filled(record.company_invoice_legend).flatMap((legend) => ['', ...centred(legend, columns)]),
  ]);
}
