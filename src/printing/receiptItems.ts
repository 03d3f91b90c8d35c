import { isSet } from '../api/answers';
import type { TicketLine, TicketPrintRecord } from '../api/print';
import { getQuantity } from '../core/money';
import type { PaperLine } from '../platform/printing/paper';
import { addsUp, money, numberOf } from './amounts';
import { amountRow, filled, marked, plain, ruled, toLeft, widthOf, wrap } from './columns';

/** Add-ons are priced for one unit of their line. */
const addOnAmounts = (line: TicketLine): number[] =>
  (line.modifiers ?? []).map(({ price, quantity }) => numberOf(price) * numberOf(quantity) * numberOf(line.quantity));

/** What a line adds to the subtotal. */
export const lineAmount = (line: TicketLine): number =>
  addOnAmounts(line).reduce((total, amount) => total + amount, numberOf(line.total));

/** A text beside the quantities, with or without an amount at the right edge. */
interface Row {
  quantity?: string;
  text: string;
  amount?: string;
}

/** Quantity, description and amount in three columns, each as narrow as this receipt allows. */
export function itemLines(record: TicketPrintRecord, columns: number): PaperLine[] {
  const products = record.sale_product_list ?? [];
  if (products.length === 0) return [];
  const heading: Row = { quantity: 'CAN', text: 'DESCRIPCIÓN', amount: 'TOTAL' };
  const rows = products.flatMap((line) => rowsOf(line, record));
  const indent = Math.max(...[heading, ...rows].map(({ quantity = '' }) => quantity.length)) + 1;
  const set = (row: Row) => setRow(row, indent, columns);
  return [...marked(set(heading), { bold: true }), ruled(columns), ...marked(rows.flatMap(set))];
}

function setRow({ quantity = '', text, amount = '' }: Row, indent: number, columns: number): string[] {
  return besideAmount(text, amount, columns - indent).map(
    (line, position) => toLeft(position === 0 ? quantity : '', indent) + line,
  );
}

/** Between a text and its amount: a name that ends in a number must not run into it. */
const GAP = 2;

/** The text makes room for the amount on its first line only, or on its last when it begins with a very long word. */
function besideAmount(text: string, amount: string, width: number): string[] {
  if (amount === '') return wrap(text, width);
  const room = width - amount.length - GAP;
  if (widthOf(plain(text).split(/\s/)[0]) > room) return amountRow(text, amount, width);
  const [first = ''] = wrap(text, room);
  return [toLeft(first, room + GAP) + amount, ...wrap(plain(text).slice(first.length), width)];
}

function rowsOf(line: TicketLine, record: TicketPrintRecord): Row[] {
  const unit = plain(line.unit_type);
  const returned = numberOf(line.quantity_refunded) || numberOf(line.quantity_fragment_refunded);
  const addOns = addOnAmounts(line);
  const notes = [
    numberOf(line.quantity) !== 1 && `${money(line.price)} ${/^(\d*|Unid)$/.test(unit) ? 'c/u' : `/ ${unit}`}`,
    showsDiscounts(record) && numberOf(line.discount) > 0 && `Descuento ${getQuantity(line.discount)}%`,
    isSet(record.setting_allow_print_service_description) && line.observation,
    isSet(line.is_refunded) && `Devuelto${returned ? `: ${getQuantity(returned)}` : ''}`,
  ];
  return [
    {
      quantity: String(getQuantity(numberOf(line.quantity))),
      text: filled(
        isSet(record.setting_show_invoice_product_code) && line.code,
        line.name,
        !isSet(line.apply_iva) && '(E)',
      ).join(' '),
      amount: money(line.total),
    },
    ...(line.modifiers ?? []).map(({ quantity, name }, position) => ({
      text: `+ ${getQuantity(quantity)} ${plain(name)}`,
      amount: addOns[position] > 0 ? money(addOns[position]) : '',
    })),
    ...filled(...notes).map((text) => ({ text })),
  ];
}

/** A general discount takes the place of the lines' own, which then stay on the record without having been given. */
function showsDiscounts(record: TicketPrintRecord): boolean {
  const lines = record.sale_product_list ?? [];
  const given = lines.reduce((sum, line) => sum + lineAmount(line) * (numberOf(line.discount) / 100), 0);
  return isSet(record.setting_print_discount_invoice) && addsUp(given, record.sale_discount, lines.length);
}
