import { decimal, isSet, whole } from '../api/answers';
import type { KitchenPrinter, SaleLine } from '../api/pos';
import { getDate, getTime, sleep } from '../core/dates';
import { currentUser } from '../core/session';
import { deviceLanguage, endsSilently } from '../platform/device';
import { ask } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import { tableName } from '../sale/tableName';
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

/** What one printer is to print of an order. */
interface Command {
  order: number;
  table: string;
  products: CommandItem[];
  printer: KitchenPrinter;
}

/** Where the commands are kept that have not come out, in case the app ends before their printer's turn. */
const KEPT_COMMANDS = 'kitchen_commands';
/** Those of an earlier start of the app, until somebody is asked about them. */
let left = preferences.get<Command[]>(KEPT_COMMANDS) ?? [];
let waiting: Command[] = [];

/** A page hears of its end, and another window would take them for left. */
function keep(): void {
  if (endsSilently) preferences.set({ [KEPT_COMMANDS]: [...left, ...waiting] });
}

/**
 * Sends what the kitchen has not received yet, one printer after the other, each with time to print. The lines are
 * read at once: the caller may clear or reload the cart while the tickets go out.
 */
export async function createCommand(
  order: number,
  place: CommandTable,
  lines: readonly SaleLine[],
  printers: readonly KitchenPrinter[],
): Promise<void> {
  const table = tableName(place);
  await send(printers.map((printer) => ({ order, table, products: itemsFor(printer, lines), printer })));
}

async function send(commands: readonly Command[]): Promise<void> {
  waiting = [...waiting, ...commands.filter(({ products }) => products.length > 0)];
  keep();
  for (const command of commands) {
    const { order, table, products, printer } = command;
    if (products.length > 0) void print(ticketOf(order, table, products), printer).finally(() => forget(command));
    await sleep(PACE * products.length + PACE);
  }
}

function forget(command: Command): void {
  waiting = waiting.filter((other) => other !== command);
  keep();
}

/** Offers what the app ended with before it came out. */
export async function resumeCommands(): Promise<void> {
  if (left.length === 0) return;
  const commands = left;
  left = [];
  const tables = [...new Set(commands.map(({ table }) => table))].join(', ');
  const question = `¿Desea imprimir la comanda de ${tables}?`;
  if (await ask('¡Quedaron items sin enviar a la cocina!', question, 'Imprimir')) await send(commands);
  else keep();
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

/** Whether the kitchen gets a dish on paper. */
export const isPrinted = (line: SaleLine, printers: readonly KitchenPrinter[]): boolean =>
  printers.some((printer) => itemsFor(printer, [{ ...line, print_quantity: 0 }]).length > 0);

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
