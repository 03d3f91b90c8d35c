/*
 * Lays out a kitchen order as paper lines for a given number of columns. The head comes first,
 * then the column titles between two rules, then the items, with an empty line between one item
 * and the next. Every text is wrapped to the width before it gets its marks.
 */
import { isSet } from '../api/answers';
import type { Modifier } from '../api/pos';
import { quantityText, textOf } from '../core/shown';
import type { PaperLine } from '../platform/printing/paper';
import { filled, marked, ruled, toLeft, widthOf, wrap } from './columns';
import { showDate } from './receiptHead';

/**
 * The quantity is what is still to be made: 3 ordered with 1 already printed arrives as 2.
 */
export interface CommandItem {
  quantity: number;
  name: string;
  observation: string;
  modifiers: Modifier[];
}

/** What one kitchen printer is told of an order. */
export interface KitchenCommandTicket {
  command_label: string;
  order: number;
  table_label: string;
  table: string;
  waiter_label: string;
  waiter: string;
  date_label: string;
  date: string;
  quantity_label: string;
  description_label: string;
  products: CommandItem[];
}

const LARGE = { bold: true, tall: true };

/** A kitchen command, to be read from where the cook stands. */
export function commandLines(ticket: KitchenCommandTicket, columns: number): PaperLine[] {
  return [
    ...marked(wrap(`${ticket.command_label} ${ticket.order}`, columns), LARGE),
    ...marked(wrap(`${ticket.table_label}: ${ticket.table}`, columns), LARGE),
    ...marked(wrap(`${ticket.waiter_label}: ${ticket.waiter}`, columns)),
    ...marked(wrap(`${ticket.date_label}: ${showDate(ticket.date)}`, columns)),
    ruled(columns),
    ...marked(wrap(`${ticket.quantity_label}  ${ticket.description_label}`, columns)),
    ruled(columns),
    ...ticket.products.flatMap((item, position) => [
      ...(position > 0 ? [{ text: '' }] : []),
      ...itemLines(item, columns),
    ]),
  ];
}

function itemLines({ quantity, name, observation, modifiers }: CommandItem, columns: number): PaperLine[] {
  const beside = (mark: string, text: string) => {
    // The mark and one blank set the indent: "2" takes 2 columns, which leaves 30 of 32 for the
    // text. Later rows get blanks instead of the mark, so they line up under the first.
    const indent = widthOf(mark) + 1;
    return wrap(text, columns - indent).map((line, row) => toLeft(row === 0 ? mark : '', indent) + line);
  };
  // Options that were offered but not chosen stay off the paper.
  const chosen = (modifiers ?? []).flatMap(({ options }) => options ?? []).filter(({ apply }) => isSet(apply));
  return [
    ...marked(beside(String(quantityText(quantity)), name), LARGE),
    ...marked(
      chosen.flatMap((option) => beside('  +', `${quantityText(option.quantity ?? 1)} ${textOf(option.name)}`)),
    ),
    ...marked(
      filled(observation).flatMap((note) => beside('  *', note)),
      { bold: true },
    ),
  ];
}
