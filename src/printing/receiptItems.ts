/*
 * Turns the products of a sale into a table of names and figures that fits the paper. The columns
 * are chosen first from the template flags and the receipt's totals; each product then becomes a
 * main row with rows for its add-ons, return and note. Widths are measured over all the rows
 * before one layout, figures beside or below the names, is picked for the whole table. Figures,
 * widths and columns are matched by position throughout.
 */
import { isSet } from '../api/answers';
import type { TicketLine } from '../api/print';
import type { TemplateFlag } from '../api/printer';
import { getQuantity, getTaxesListPercent, priceFormat } from '../core/money';
import { quantityText } from '../core/shown';
import type { PaperLine } from '../platform/printing/paper';
import { addsUp, money, numberOf } from './amounts';
import { amountRow, filled, marked, plain, ruled, toLeft, toRight, widthOf, wrap } from './columns';
import { type Shown, withChoices } from './lines';
import type { Receipt } from './template';

/** Add-ons are priced for one unit of their line. */
const addOnAmounts = (line: TicketLine): number[] =>
  (line.modifiers ?? []).map(({ price, quantity }) => numberOf(price) * numberOf(quantity) * numberOf(line.quantity));

/** What a line adds to the subtotal. */
export const lineAmount = (line: TicketLine): number =>
  addOnAmounts(line).reduce((total, amount) => total + amount, numberOf(line.total));

/** A name with its figures at the right; the notes below it have none. */
interface Row {
  text: string;
  /**
   * One text for each column, in the same order; left out for rows that are only words.
   */
  figures?: string[];
  choices?: TemplateFlag[];
}

/** A figure that each line has, under its own heading. */
interface Column {
  heading: string;
  /**
   * Without a flag the column is always printed, as the quantity and the total are.
   */
  choice?: TemplateFlag;
  of: (line: TicketLine) => string;
}

/** Less, and names would be torn into syllables. */
const NARROWEST_NAME = 14;
const GAP = 1;

/** Names with their figures beside them, or below where that takes less paper. */
export function itemLines(receipt: Receipt, shown: Shown, columns: number): PaperLine[] {
  const products = receipt.sale_product_list ?? [];
  if (products.length === 0) return [];
  const figures = figuresOf(receipt, shown);
  const heading: Row = { text: 'DESCRIPCION', figures: figures.map((column) => column.heading) };
  const rows = products.flatMap((line) => rowsOf(line, shown, figures));
  // The heading is measured too, so PRECIO keeps its column at six characters or more even when
  // the prices are shorter.
  const widths = figures.map((_, position) =>
    Math.max(...[heading, ...rows].map((row) => widthOf(row.figures?.[position] ?? ''))),
  );
  // On 32 columns, figures 3, 8 and 8 wide take 4 + 9 + 9 = 22 with their gaps and leave 10 for
  // names, too few; on 48 columns they leave 26.
  const room = columns - widths.reduce((sum, width) => sum + width + GAP, 0);
  const all = [heading, ...rows];
  const length = (layOut: (row: Row) => string[]) => all.reduce((lines, row) => lines + layOut(row).length, 0);
  const side = (row: Row) => beside(row, widths, room);
  const under = (row: Row) => below(row, widths, columns);
  // The width is tested first, so names are never wrapped into a room that is too small or
  // negative. On a tie the figures stay beside the names.
  const set = room >= NARROWEST_NAME && length(side) <= length(under) ? side : under;
  return [
    ...headingLines(set(heading), figures),
    ruled(columns),
    ...rows.flatMap((row) => withChoices(row.choices ?? [], set(row))),
  ];
}

/** Each chosen figure is known by its heading. */
function headingLines(texts: string[], figures: Column[]): PaperLine[] {
  const lines = marked(texts, { bold: true });
  // Both layouts put the figures after the name, so the headings to be marked are on the last
  // line.
  const last = lines[lines.length - 1];
  // Searched from the end because DES is also how DESCRIPCION begins; beside the names, a search
  // from the start would find position 0.
  const choices = figures.flatMap(({ heading, choice }) =>
    choice ? [{ name: choice, at: last.text.lastIndexOf(heading) }] : [],
  );
  return [...lines.slice(0, -1), { ...last, choices }];
}

const inColumns = (figures: string[], widths: number[]): string =>
  figures.map((figure, position) => ' '.repeat(GAP) + toRight(figure, widths[position])).join('');

function beside({ text, figures }: Row, widths: number[], room: number): string[] {
  const [first = '', ...others] = wrap(text, room);
  // Only the first line of a wrapped name carries figures. It is padded to the full room so that
  // they line up, and rows without figures lose that padding again.
  return [toLeft(first, room) + (figures ? inColumns(figures, widths) : ''), ...others].map((line) => line.trimEnd());
}

/** Under their headings, or close together when that is wider than the paper. */
function below({ text, figures = [] }: Row, widths: number[], columns: number): string[] {
  const name = wrap(text, columns);
  const aligned = inColumns(figures, widths);
  if (!aligned.trim()) return name;
  // Rows with figures have as many as there are columns, padded to shared widths, so they and the
  // heading all pass or all fail this test together.
  if (widthOf(aligned) <= columns) return [...name, toRight(aligned, columns)];
  // The last figure is handed over apart from the others, which is one reason why TOTAL has to
  // stay the last column.
  return [...name, ...amountRow(figures.slice(0, -1).join(' '), figures.at(-1) ?? '', columns)];
}

function figuresOf(receipt: Receipt, shown: Shown): Column[] {
  const discounted = givesDiscounts(receipt);
  // An exempt customer pays none, though the goods have theirs.
  const taxed = numberOf(receipt.sale_total_tax) > 0;
  // The order here is the order on paper. TOTAL must close the list, since add-ons put their
  // amount in the last column.
  const all: (Column | false)[] = [
    { heading: 'CAN', of: quantityOf },
    { heading: 'PRECIO', choice: 'show_product_unit_price', of: ({ price, quantity }) => priceFormat(price, quantity) },
    discounted && {
      heading: 'DES',
      choice: 'show_product_discount',
      of: ({ discount }) => `${getQuantity(numberOf(discount))}%`,
    },
    { heading: 'IMP', choice: 'show_product_tax', of: (line) => money(taxed ? taxOf(line, discounted) : 0) },
    { heading: 'TOTAL', of: ({ total }) => money(total) },
  ];
  return all.filter((column): column is Column => column && (!column.choice || shown.has(column.choice)));
}

/** Weights and lengths name their unit. */
function quantityOf({ quantity, unit_type }: TicketLine): string {
  const unit = plain(unit_type);
  // An empty unit, a bare number or "Unid" is left out; a unit such as "Kg" follows the quantity.
  return filled(quantityText(quantity), !/^(\d*|Unid)$/.test(unit) && unit).join(' ');
}

function taxOf(line: TicketLine, discounted: boolean): number {
  const given = discounted ? numberOf(line.discount) / 100 : 0;
  // Add-ons are taxed with their line. A line of 800 with 10% off is taxed on 720, or on 800 when
  // the lines' own discounts weren't given.
  return isSet(line.apply_iva) ? getTaxesListPercent(lineAmount(line) * (1 - given), line.selected_taxes ?? []) : 0;
}

function rowsOf(line: TicketLine, shown: Shown, figures: Column[]): Row[] {
  // The fragment's quantity counts only when the whole one is zero; with both zero the row says
  // "Devuelto" without a number.
  const returned = numberOf(line.quantity_refunded) || numberOf(line.quantity_fragment_refunded);
  const addOns = addOnAmounts(line);
  // One blank for each column but the last: with CAN, PRECIO and TOTAL, two blanks and then the
  // add-on's amount.
  const beforeTotal = figures.slice(1).map(() => '');
  const coded = shown.among('show_product_code');
  return [
    {
      text: filled(isSet(line.apply_iva) ? 'G-' : 'E-', coded.length > 0 && line.code, line.name).join(' '),
      figures: figures.map((column) => column.of(line)),
      choices: coded,
    },
    ...(line.modifiers ?? []).map(({ quantity, name }, position) => ({
      text: `+ ${quantityText(quantity)} ${plain(name)}`,
      figures: addOns[position] > 0 ? [...beforeTotal, money(addOns[position])] : undefined,
    })),
    ...filled(isSet(line.is_refunded) && `Devuelto${returned ? `: ${quantityText(returned)}` : ''}`).map((text) => ({
      text,
    })),
    ...filled(shown.has('show_product_observation') && line.observation).map((note) => ({
      text: `** ${note}`,
      choices: ['show_product_observation' as const],
    })),
  ];
}

/** A general discount takes the place of the lines' own, which then stay on the record without having been given. */
function givesDiscounts(receipt: Receipt): boolean {
  const lines = receipt.sale_product_list ?? [];
  // Lines of 800 at 10% and 600 at 0% give 80, which is then held against the receipt's discount
  // to tell whether the lines' percentages were really applied.
  const given = lines.reduce((sum, line) => sum + lineAmount(line) * (numberOf(line.discount) / 100), 0);
  return addsUp(given, receipt.sale_discount, lines.length);
}
