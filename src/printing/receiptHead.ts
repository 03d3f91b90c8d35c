import { decimal, isSet } from '../api/answers';
import type { TicketPrintRecord } from '../api/print';
import { dateFormat, timeFormat } from '../core/dates';
import type { PaperLine } from '../platform/printing/paper';
import { centred, filled, marked, plain, wrap } from './columns';

export const isPayment = (record: TicketPrintRecord): boolean => decimal(record.sale_pay_type) === 2;
export const isCredit = (record: TicketPrintRecord): boolean => decimal(record.sale_payment_type_id) === 2;

/** "2026-12-22 15:40:05" as people write it; anything else as it came. */
export function showDate(value: unknown, withHour = true): string {
  const [, date, time] = /^(\d{4}-\d{2}-\d{2})(?:[ T](\d{2}:\d{2}))?/.exec(plain(value)) ?? [];
  if (!date) return plain(value);
  return withHour && time ? `${dateFormat(date)} ${timeFormat(time)}` : dateFormat(date);
}

/** Who sells. */
export function companyLines(record: TicketPrintRecord, columns: number): PaperLine[] {
  const identification = plain(record.company_ced_juridical);
  const phones = filled(record.company_main_phone, record.company_second_phone, record.company_cell_phone);
  const details = [
    record.setting_aditional_invoice_data_1,
    identification && filled(record.setting_lbl_ced_juridical, identification).join(': '),
    phones.length > 0 && `Tel: ${phones.join(' / ')}`,
    record.company_email,
    record.company_address,
  ];
  return [
    ...marked(centred(record.company_name, columns), { bold: true, tall: true }),
    ...marked(filled(...details).flatMap((text) => centred(text, columns))),
  ];
}

/** Which document, when and for whom. */
export function documentLines(record: TicketPrintRecord, columns: number): PaperLine[] {
  const order = isSet(record.sale_is_order) && decimal(record.sale_order_id) > 0;
  const title = filled(
    isPayment(record) && 'Abono a',
    plain(record.setting_lbl_invoice_number) || 'Factura',
    record.sale_invoice_number,
    !isPayment(record) && isSet(record.setting_show_invioce_type) && (isCredit(record) ? 'CRÉDITO' : 'CONTADO'),
  );
  return [
    ...marked(order ? wrap(`Orden ${record.sale_order_id}`, columns) : [], { bold: true, tall: true }),
    ...marked(wrap(title.join(' '), columns), { bold: true }),
    ...marked(
      fieldsOf(record)
        .filter(([, value]) => plain(value) !== '')
        .flatMap(([label, value]) => wrap(`${label}: ${plain(value)}`, columns)),
    ),
  ];
}

/** Fields that the company's settings hide are empty here. */
function fieldsOf(record: TicketPrintRecord): [label: string, value: unknown][] {
  const when = (setting: unknown, value: unknown) => (isSet(setting) ? value : '');
  const withHour = isSet(record.setting_show_invoice_hour);
  const kind = plain(record.client_identification_type);
  const address = filled(record.client_address, record.client_district, record.client_canton, record.client_province);
  const electronic = record.setting_print_electronic_billing_data_on_invoice;
  return [
    ['Fecha', showDate(withHour ? record.sale_date : record.sale_date_v2, withHour)],
    ['Cliente', record.client_name],
    [
      /^\d*$/.test(kind) ? 'Identificación' : kind,
      when(record.setting_show_client_identification, record.client_identification),
    ],
    ['Teléfono', when(record.setting_show_invoice_client_phone, record.client_phone)],
    ['Correo', record.client_email],
    ['Dirección', when(record.setting_show_client_address, address.join(', '))],
    ['Consecutivo', when(electronic, record.sale_invoice_number_hacienda)],
    ['Clave', when(electronic, record.sale_key_number_hacienda)],
  ];
}
