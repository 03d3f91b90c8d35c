import { makeAutoObservable } from 'mobx';
import { asList, asRecord, isDone, isSet, whole } from '../api/answers';
import {
  type CommandPrinterRow,
  deletePrinter,
  deletePrinterCommand,
  getPrinters,
  getPrintersCommand,
  indexPrinter,
  type PrinterLists,
  type PrinterRow,
  type PrintersAnswer,
  selectPrinter,
  selectPrinterCommand,
} from '../api/printer';
import { Attempt } from '../core/Attempt';
import { change, deletion } from '../core/change';
import { AppConfig, Edition } from '../core/config';
import { Load } from '../core/Load';
import { PagedList } from '../core/PagedList';
import { router } from '../core/router';
import type { SceneReturns } from '../core/scenes';
import { storedCompanies } from '../core/session';
import { ask, toast, waiting } from '../platform/dialogs';
import { sampleCommand, sampleSale } from '../printing/testPaper';
import { testPrint } from './testPrint';

const TRY_AGAIN = 'Intente nuevamente';

type List<Row> = Pick<PagedList<Row>, 'rows' | 'replace' | 'start' | 'has'>;

/** An answer without its list leaves the rows alone. */
function take<Row>(list: List<Row>, { printers }: Partial<PrintersAnswer<Row>>): void {
  if (Array.isArray(printers)) list.replace(printers);
}

/** The receipt printers, of which one is in use, and the kitchen printers of each company. */
export class Printers {
  tab_index = 0;
  readonly lists = new Load(async () =>
    asRecord<PrinterLists>(await indexPrinter(), 'printer_type', 'printer_size', 'printer_brand'),
  );
  readonly printers = new PagedList<PrinterRow>({ load: async () => asList(await getPrinters()) });
  readonly printers_command: PagedList<CommandPrinterRow, { company_index: number }>;
  private readonly selection = new Attempt();

  constructor(
    private readonly from: unknown,
    private readonly company_index: number,
  ) {
    this.printers_command = new PagedList({
      filter: { company_index },
      load: async (_search, _page, { company_index: position }) =>
        asList(await getPrintersCommand(storedCompanies()[position].id)),
    });
    makeAutoObservable<this, 'from' | 'company_index' | 'selection'>(
      this,
      { lists: false, printers: false, printers_command: false, from: false, company_index: false, selection: false },
      { autoBind: true },
    );
  }

  /** Kitchen printers exist in restaurants only. */
  get has_kitchen(): boolean {
    return AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT;
  }

  start(): void {
    void this.lists.start();
    void this.printers.start();
  }

  /** Every change of tab loads its list again, the kitchen's for the company that the screen was opened with. */
  selectTab(index: number): void {
    this.tab_index = index;
    if (index === 0) void this.printers.restart();
    else void this.printers_command.choose({ company_index: this.company_index });
  }

  selectCompany(company_index: number): void {
    void this.printers_command.choose({ company_index });
  }

  back(): void {
    router.back(isSet(this.from) ? { refresh_printer: 1 } : undefined);
  }

  /** A form has saved a printer of the tab below it. */
  async returned({ refresh }: SceneReturns['printer']): Promise<void> {
    if (!isSet(refresh)) return;
    if (this.tab_index === 1) return void this.printers_command.restart();
    const known = this.printers.rows?.map(({ id }) => id) ?? [];
    if (await this.printers.restart()) await this.offerUse(known);
  }

  /** Whoever has no receipt printer in use most likely wants the one just added. */
  private async offerUse(known: number[]): Promise<void> {
    const { rows } = this.printers;
    const added = rows?.find(({ id }) => !known.includes(id));
    if (!added || rows?.some(({ id, in_use }) => whole(id) > 0 && isSet(in_use))) return;
    const wanted = await ask(`¿Desea imprimir los recibos en ${added.name}?`, '', 'Usar impresora', 'Ahora no');
    if (wanted) await this.selectPrinter(added.id, true);
  }

  /** The forms need the lists to choose from; when those did not come at the start they are asked for again. */
  private readLists(): Promise<PrinterLists | undefined> {
    return this.lists.value ? Promise.resolve(this.lists.value) : waiting('Obteniendo datos', this.lists.start);
  }

  async edit(printer: PrinterRow | null): Promise<void> {
    const lists = await this.readLists();
    if (lists) router.open('addPrinter', { printer, ...lists });
  }

  async editCommand(printer: CommandPrinterRow | null): Promise<void> {
    if (this.printers_command.changing) return;
    const lists = await this.readLists();
    const { company_index } = this.printers_command.filter;
    if (lists) router.open('addPrinterCommand', { printer, printer_size: lists.printer_size, company_index });
  }

  /** Switched off, a printer gives its place to the A4 pages of the system, the row with id 0. */
  async selectPrinter(id: number, on: boolean): Promise<void> {
    const used = on ? id : 0;
    const marked = (this.printers.rows ?? []).map((row) => ({ ...row, in_use: whole(row.id) === whole(used) ? 1 : 0 }));
    // The back end turns the switch over: one that it has turned already must not go back.
    const select = () =>
      this.selection.send(
        () => selectPrinter(id),
        async () => {
          const printers = asList<PrinterRow>(await getPrinters());
          const row = printers.find((printer) => printer.id === id);
          return row && isSet(row.in_use) === on ? { state: 1, printers } : undefined;
        },
      );
    const changed = await this.mark(this.printers, marked, select);
    if (changed) toast.success('Impresora seleccionada correctamente');
    else if (changed === false) toast.danger('¡Error al seleccionar la impresora!', TRY_AGAIN);
  }

  async selectPrinterCommand({ id }: CommandPrinterRow, on: boolean): Promise<void> {
    const list = this.printers_command;
    const marked = (list.rows ?? []).map((row) => (row.id === id ? { ...row, is_active: on ? 1 : 0 } : row));
    const changed = await this.mark(list, marked, () => selectPrinterCommand(this.companyId, id, on));
    if (changed) toast.success('¡Impresora cambiada con éxito!');
    else if (changed === false) toast.danger('¡Error al cambiar la impresora!', TRY_AGAIN);
  }

  /** Shows the change at once, and takes it back when it was refused or failed. Nothing after a failure, told already. */
  private async mark<Row>(list: List<Row>, marked: Row[], send: () => Promise<PrintersAnswer<Row>>) {
    const before = list.rows ?? [];
    list.replace(marked);
    const answer = await change({
      wait: 'Cambiando impresora',
      send: async () => asRecord<PrintersAnswer<Row>>(await send()),
    });
    const done = isDone(answer?.state);
    if (answer && done) take(list, answer);
    else list.replace(before);
    // Without an answer it may have been changed all the same.
    if (!answer) void list.start();
    return answer && done;
  }

  private get companyId(): number {
    return storedCompanies()[this.printers_command.filter.company_index].id;
  }

  deletePrinter(printer: PrinterRow): Promise<void> {
    return this.remove(this.printers, printer, () => deletePrinter(printer.id), '¡Impresora eliminada correctamente!');
  }

  deletePrinterCommand(printer: CommandPrinterRow): Promise<void> {
    const { companyId } = this;
    const send = () => deletePrinterCommand(printer.id, companyId);
    return this.remove(this.printers_command, printer, send, '¡Impresora eliminada con éxito!');
  }

  private async remove<Row extends PrinterRow | CommandPrinterRow>(
    list: List<Row>,
    printer: Row,
    send: () => Promise<PrintersAnswer<Row>>,
    done: string,
  ): Promise<void> {
    if (!(await ask('¿Esta seguro de eliminar esta impresora?', '', 'Eliminar'))) return;
    const answer = await change({
      wait: 'Eliminando impresora',
      send: () => deletion(list, printer, async () => asRecord<PrintersAnswer<Row>>(await send())),
    });
    if (answer && isDone(answer.state)) {
      take(list, answer);
      toast.success(done);
      return;
    }
    if (answer) toast.danger('¡Error al eliminar la impresora!', TRY_AGAIN);
    // It may be gone all the same.
    void list.start();
  }

  testPrinter(printer: PrinterRow): void {
    void testPrint(printer, printer.name, sampleSale(storedCompanies()[this.company_index]));
  }

  testPrinterCommand(printer: CommandPrinterRow): void {
    void testPrint(printer, printer.name, sampleCommand);
  }
}
