/*
 * Builds the head of a receipt as paper lines: first the seller and the document's title, then its
 * date, number and customer. Both builders take the same receipt, the chosen template flags and
 * the paper's width in characters, and the order of their arrays is the order on paper. Dates are
 * first cut into day and hour by one shared expression, then written in the template's pattern or,
 * without one, by the general formatters.
 */
import { decimal, isSet } from '../api/answers';
import { dateFormat, timeFormat } from '../core/dates';
import type { PaperLine } from '../platform/printing/paper';
import { centred, filled, marked, plain, wrap } from './columns';
import { type Shown, withChoices } from './lines';
import { documentName, isCredit, isPayment, isProforma, type Receipt } from './template';

/** "2026-12-22 15:40:05" as people write it; anything else as it came. */
export function showDate(value: unknown, withHour = true): string {
  // With "2026-12-22 15:40:05" this leaves "2026-12-22" and "15:40"; the seconds are dropped.
  // Without a match both are undefined, and the text goes back unchanged.
  const [, date, time] = DATE.exec(plain(value)) ?? [];
  if (!date) return plain(value);
  return withHour && time ? `${dateFormat(date)} ${timeFormat(time)}` : dateFormat(date);
}

/**
 * Tied to the start only, so whatever follows the minutes is ignored. It checks the shape, not the
 * calendar, and the hour may be missing.
 */
const DATE = /^(\d{4}-\d{2}-\d{2})(?:[ T](\d{2}:\d{2}))?/;

/** A date or an hour in the company's pattern, such as "%d-%m-%Y" or "%h:%i %p". */
function inPattern(pattern: string, date: string, time = '00:00'): string {
  const [year, month, day] = date.split('-');
  const [hour, minutes] = time.split(':');
  // The first piece before the colon is the hour as timeFormat writes it, for %h; %H keeps the
  // record's own digits. Hour 15 gives PM, 11 gives AM.
  const [[clock], half] = [timeFormat(time).split(':'), decimal(hour) < 12 ? 'AM' : 'PM'];
  const parts: Record<string, string> = { Y: year, m: month, d: day, H: hour, h: clock, i: minutes, p: half };
  // "%d-%m-%Y" turns 2026-12-22 into "22-12-2026". Case matters, as %H and %h differ, and a sign
  // without an entry stays in the text as typed.
  return pattern.replace(/%([a-z])/gi, (sign, letter: string) => parts[letter] ?? sign);
}

/** Who sells, under the name of the document. */
export function companyLines(receipt: Receipt, shown: Shown, columns: number): PaperLine[] {
  const { template } = shown;
  const order = isSet(receipt.sale_is_order) && decimal(receipt.sale_order_id) > 0;
  const name = shown.has('show_invoice_label') ? plain(template.invoice_label) : documentName(receipt);
  const typed = shown.has('show_invoice_type') && !isProforma(receipt) && !isPayment(receipt);
  const title = filled(isPayment(receipt) && 'Abono a', name, typed && (isCredit(receipt) ? 'Crédito' : 'Contado'));
  // The type's flag is named only where the type is printed, so the title of a payment or a
  // proforma isn't tied to a choice that changes nothing on it.
  const titleChoices = shown.among('show_invoice_label', ...(typed ? (['show_invoice_type'] as const) : []));
  const phones = filled(template.company_main_phone, template.company_second_phone, template.company_cell_phone);
  return [
    ...marked(order ? centred(`Orden ${receipt.sale_order_id}`, columns) : [], { bold: true, tall: true }),
    ...withChoices(titleChoices, centred(title.join(' '), columns), { bold: true }),
    ...shown.lines('show_company_name', () => centred(template.company_name, columns), { bold: true, tall: true }),
    ...shown.lines('show_aditional_data', () => centred(template.aditional_data, columns)),
    ...shown.lines('show_ced_juridical', () =>
      wrap(`${plain(template.ced_juridical_label)}: ${plain(template.company_ced_juridical)}`, columns),
    ),
    ...shown.lines('show_company_phone', () => wrap(`Telefono(s): ${phones.join(' / ')}`, columns)),
    ...shown.lines('show_company_email', () => wrap(`Email: ${plain(template.company_email)}`, columns)),
    ...shown.lines('show_company_address', () => wrap(`Direccion: ${plain(template.company_address)}`, columns)),
  ];
}

/** Which document, when and for whom. Of a customer only what is known has a line. */
export function documentLines(receipt: Receipt, shown: Shown, columns: number): PaperLine[] {
  const { template } = shown;
  // An empty or all-digit kind is no label for people, so "Identificacion" replaces it below; any
  // other text becomes the label itself.
  const kind = plain(receipt.client_identification_type);
  // When no part is known the joined text is empty, and the filter below drops the whole line.
  const address = filled(
    receipt.client_address,
    receipt.client_district,
    receipt.client_canton,
    receipt.client_province,
  );
  const fields = [
    ['show_electronic_billing_data', 'Consecutivo', receipt.sale_invoice_number_hacienda],
    ['show_electronic_billing_data', 'Clave', receipt.sale_key_number_hacienda],
    ['show_seller', 'Vendedor', receipt.sale_seller],
    ['show_customer_name', 'Cliente', receipt.client_name],
    ['show_customer_identification', /^\d*$/.test(kind) ? 'Identificacion' : kind, receipt.client_identification],
    ['show_customer_phone', 'Telefono', receipt.client_phone],
    ['show_customer_email', 'Correo electrónico', receipt.client_email],
    ['show_customer_address', 'Direccion', address.join(', ')],
  ] as const;
  const prefix = shown.has('show_invoice_prefix') ? plain(template.invoice_prefix) : '';
  return [
    ...dateLines(receipt, shown, columns),
    ...withChoices(
      shown.among('show_invoice_prefix'),
      wrap(`No: ${prefix}${plain(receipt.sale_invoice_number)}`, columns),
      { bold: true },
    ),
    ...fields
      .filter(([, , value]) => plain(value) !== '')
      .flatMap(([flag, label, value]) => shown.lines(flag, () => wrap(`${label}: ${plain(value)}`, columns))),
  ];
}

function dateLines(receipt: Receipt, shown: Shown, columns: number): PaperLine[] {
  const choices = shown.among('show_invoice_date', 'show_invoice_time');
  // Past this point at least one flag is on, so without the date the hour must have been chosen.
  if (choices.length === 0) return [];
  const { invoice_date_format, invoice_time_format } = shown.template;
  const [, date, time] = DATE.exec(plain(receipt.sale_date)) ?? [];
  const withHour = shown.has('show_invoice_time');
  // Without its hour a date may come in a form of its own.
  const day =
    date && invoice_date_format
      ? inPattern(invoice_date_format, date)
      : showDate(withHour ? receipt.sale_date : receipt.sale_date_v2, false);
  const hour = time && (invoice_time_format ? inPattern(invoice_time_format, date, time) : timeFormat(time));
  // With the pattern "%H:%i", both flags give "Fecha: 22-12-2026 15:40" and the hour alone "Hora:
  // 15:40". A record without an hour just loses that part.
  const text = filled(shown.has('show_invoice_date') ? `Fecha: ${day}` : 'Hora:', withHour && hour);
  return withChoices(choices, wrap(text.join(' '), columns));
}
