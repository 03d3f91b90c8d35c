import { decimal, isSet, whole } from '../api/answers';
import type { KitchenPrinter, SaleLine } from '../api/pos';
import { getDate, getTime, sleep } from '../core/dates';
import { currentUser } from '../core/session';
import { deviceLanguage } from '../platform/device';
import { ask } from '../platform/dialogs';
import { type CommandItem, commandLines, type KitchenCommandTicket } from './commandTicket';
import { NETWORK, printLines } from './print';

/** Milliseconds that a kitchen printer gets for each item, and once more before the next printer's turn. */
const PACE = 500;

const CAPTIONS = {
  en: ['Command', 'Table', 'Waiter', 'Date', 'Quantity', 'Description'],
  zh: ['命令', '桌子', '沙龙', '日期', '数量', '说明'],
  es: ['Comanda', 'Mesa', 'Salonero', 'Fecha', 'Cantidad', 'Descripcion'],
};

export function captionsIn(language: string) {
  const known = language === 'en' || language === 'zh' ? language : 'es';
  const [command, table, waiter, date, quantity, description] = CAPTIONS[known];
  return { command, table, waiter, date, quantity, description };
}

/** In the device's language as it was when the app started. */
const CommandTicketLabels = captionsIn(deviceLanguage());

/** The table, or the take-away order, that the lines belong to. */
export interface CommandTable {
  rest_table_name?: string | null;
  name?: string | null;
}

/**
 * Sends what the kitchen has not received yet, one printer after the other, each with time to print. The lines are
 * read at once: the caller may clear or reload the cart while the tickets go out.
 */
export async function createCommand(
  order: number,
  table: CommandTable,
  lines: readonly SaleLine[],
  printers: readonly KitchenPrinter[],
): Promise<void> {
  const commands = printers.map((printer) => ({ printer, products: itemsFor(printer, lines) }));
  const name = table.rest_table_name?.trim() ? table.rest_table_name : (table.name ?? '');
  for (const { printer, products } of commands) {
    if (products.length > 0) void print(ticketOf(order, name, products), printer);
    await sleep(PACE * products.length + PACE);
  }
}

/** By the printer's categories in their order, and within one as in the cart. */
function itemsFor(printer: KitchenPrinter, lines: readonly SaleLine[]): CommandItem[] {
  if (!isSet(printer.is_active)) return [];
  return (printer.categories ?? []).flatMap(({ id }) =>
    lines
      .filter((line) => whole(line.category_id) === whole(id) && decimal(line.print_quantity) < decimal(line.quantity))
      .map(({ quantity, print_quantity, name, observation, modifiers }) => ({
        quantity: decimal(quantity) - decimal(print_quantity),
        name,
        observation,
        modifiers,
      })),
  );
}

export function ticketOf(order: number, table: string, products: CommandItem[]): KitchenCommandTicket {
  const { command, table: tableLabel, waiter, date, quantity, description } = CommandTicketLabels;
  return {
    command_label: command,
    order,
    table_label: tableLabel,
    table,
    waiter_label: waiter,
    waiter: currentUser()?.name ?? '',
    date_label: date,
    date: `${getDate()} ${getTime()}`,
    quantity_label: quantity,
    description_label: description,
    products,
  };
}

/** Only network printers stand in a kitchen. What does not come out there would never be cooked. */
async function print(ticket: KitchenCommandTicket, printer: KitchenPrinter): Promise<void> {
  if (whole(printer.printer_type_id) !== NETWORK) return;
  const { printed, message } = await printLines(printer, (columns) => commandLines(ticket, columns));
  if (printed) return;
  if (await ask(`¡La comanda ${ticket.order} no se imprimió!`, message, 'Reintentar')) await print(ticket, printer);
}
