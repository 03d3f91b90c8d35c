import { compareStructural, makeAutoObservable, reaction } from 'mobx';
import { decimal, isSet, whole } from '../../api/answers';
import type { KitchenPrinter, SaleLine } from '../../api/pos';
import { quantityText, textOf } from '../../core/shown';
import { ask, choose, tell } from '../../platform/dialogs';
import { preferences } from '../../platform/preferences';
import { type CommandTable, createCommand, isPrinted, resumeCommands } from '../../printing/KitchenCommands';
import { hasUnprinted } from '../../sale/lines';
import type { Sale } from '../../sale/Sale';
import { tableName } from '../../sale/tableName';
import type { OpenTable } from './newOrder';

/** Dishes that the kitchen has not heard of, and where they belong. */
interface Unheard {
  company_id: number;
  order: number;
  table: CommandTable;
  lines: SaleLine[];
}

/** Where they are kept, in case the app ends before their table is left. */
const KEPT_DISHES = 'kitchen_news';
const keptDishes = (): Unheard[] => [preferences.get<Unheard | Unheard[]>(KEPT_DISHES) ?? []].flat();

/** Milliseconds until they are written down: a tap does not wait for it. */
const PAUSE = 1000;

/** The kitchen commands of the open table: what the kitchen has not heard of yet, and how it hears of that. */
export class Commands {
  printers: KitchenPrinter[] = [];
  private stopKeeping = (): void => undefined;

  constructor(
    private readonly sale: Sale,
    private readonly order: { readonly table: OpenTable | null },
  ) {
    makeAutoObservable<this, 'sale' | 'order' | 'stopKeeping'>(
      this,
      { sale: false, order: false, stopKeeping: false },
      { autoBind: true },
    );
  }

  /** The sale screen opens. */
  start(printers: KitchenPrinter[]): void {
    this.printers = printers;
    const left = keptDishes().find(this.isOwn);
    this.stopKeeping();
    this.stopKeeping = reaction(() => this.unheard, this.keep, { equals: compareStructural, delay: PAUSE });
    void resumeCommands();
    if (left && this.arePrinted) void this.offerLeft(left);
  }

  /** It closes, and whoever left it was asked. */
  leave(): void {
    this.stopKeeping();
    this.keep();
  }

  private isOwn({ company_id }: Unheard): boolean {
    return company_id === this.sale.company.id;
  }

  /** Each restaurant has its own. */
  private keep(dishes?: Unheard): void {
    const others = keptDishes().filter((kept) => !this.isOwn(kept));
    const all = dishes ? [...others, dishes] : others;
    if (all.length > 0) preferences.set({ [KEPT_DISHES]: all });
    else preferences.remove(KEPT_DISHES);
  }

  private get arePrinted(): boolean {
    return isSet(this.sale.setting?.print_command) && this.printers.length > 0;
  }

  /** The kitchen lacks a dish of the open order. */
  get isDue(): boolean {
    return this.arePrinted && whole(this.order.table?.order_id) > 0 && this.sale.cart.hasUnprinted;
  }

  private get unheard(): Unheard | undefined {
    const { table } = this.order;
    if (!this.isDue || !table) return undefined;
    const { name, rest_table_name, order_id } = table;
    const lines = this.sale.cart.lines.filter(hasUnprinted).map((line) => ({ ...line }));
    return { company_id: this.sale.company.id, order: order_id, table: { name, rest_table_name }, lines };
  }

  /** Sends the kitchen what it has not received of the cart, which counts as received from now on. */
  print(order: number, table: CommandTable): void {
    if (!this.arePrinted) return;
    const { lines } = this.sale.cart;
    void createCommand(order, table, lines.slice(), this.printers);
    for (const line of lines) line.print_quantity = line.quantity;
    this.keep(this.unheard);
  }

  /** What a dish is to be made with or without comes with its command: the kitchen doesn't hear of a later change. */
  tellMissing(line: SaleLine): void {
    if (!this.arePrinted || !(decimal(line.print_quantity) > 0) || !isPrinted(line, this.printers)) return;
    void tell('¡La comanda ya se imprimió!', `Avise a la cocina del cambio en ${textOf(line.name)}`);
  }

  /** Asks for the command of what is new, before the cart turns to something else. Nothing when the kitchen has all. */
  offer(before: string, cancel: string): Promise<void> | undefined {
    return this.isDue ? this.ask(before, cancel) : undefined;
  }

  private async ask(before: string, cancel: string): Promise<void> {
    const { table } = this.order;
    const question = `¿Desea imprimir la comanda antes de ${before}?`;
    const answer = await choose('¡Tiene items nuevos en la orden!', question, [
      { label: cancel, kind: 'cancel' },
      { label: 'Imprimir' },
    ]);
    if (answer === 1 && table && table === this.order.table) this.print(table.order_id, table);
  }

  /** Guests paid for them at another register, as a part of their bill: the cart and its order hold them no more. */
  async offerGone(lines: SaleLine[]): Promise<void> {
    const { table } = this.order;
    if (!this.arePrinted || !table) return;
    const dishes = lines.map(({ quantity, name }) => `${quantityText(quantity)} ${textOf(name)}`).join(', ');
    const gone = { company_id: this.sale.company.id, order: table.order_id, table, lines };
    await this.offerLeft(gone, `Otra persona cobró o quitó: ${dishes}. `);
  }

  /** The app ended with them: when their table is opened again they pass for known. */
  private async offerLeft({ order, table, lines }: Unheard, why = ''): Promise<void> {
    const question = `${why}¿Desea imprimir la comanda de ${tableName(table)}?`;
    const wanted = await ask('¡Quedaron items sin enviar a la cocina!', question, 'Imprimir');
    if (!this.isDue) this.keep();
    if (wanted) await createCommand(order, table, lines, this.printers);
  }
}
