import { makeAutoObservable } from 'mobx';
import { asList, whole } from '../api/answers';
import { getCategories } from '../api/category';
import type { Category, Printer } from '../api/pos';
import { addPrinterCommand, type CommandCategory, type CommandPrinterRow } from '../api/printer';
import type { Choice } from '../api/reference';
import { Form } from '../core/Form';
import { PagedList } from '../core/PagedList';
import { router } from '../core/router';
import { storedCompanies } from '../core/session';
import { tell, toast } from '../platform/dialogs';
import { sampleCommand } from '../printing/testPaper';
import { isCount, testPrint, usualCount } from './testPrint';

/** Kitchen printers are always reached over the network. */
const NETWORK = 2;

/** A printer of one company's kitchen, with the categories that it prints. */
export class AddPrinterCommand {
  readonly form;
  /** The categories of the company that the printer belongs to. */
  readonly categories: PagedList<Category, { company_index: number }>;

  constructor(
    readonly printer: CommandPrinterRow | null,
    readonly printer_size: Choice[],
    company_index: number,
  ) {
    const size = printer_size.findIndex(({ id }) => whole(id) === whole(printer?.printer_size_id));
    const own = storedCompanies().findIndex(({ id }) => whole(id) === whole(printer?.company_id));
    this.categories = new PagedList({
      filter: { company_index: own < 0 ? company_index : own },
      load: async (_search, _page, { company_index: position }) =>
        asList(await getCategories(storedCompanies()[position].id, '')),
    });
    this.form = new Form(
      {
        name: String(printer?.name ?? ''),
        /** Null until one is chosen. */
        printer_size_index: size < 0 ? null : size,
        printer_length: whole(printer?.printer_length) ? String(printer?.printer_length) : usualCount(size),
        ethernet_printer_ip: printer?.ethernet_printer_ip ?? '',
        /** Ids of the chosen ones. */
        categories: (printer?.categories ?? []).map(({ id }) => whole(id)),
      },
      (values) => ({
        name: !values.name.trim(),
        printer_size_index: values.printer_size_index === null,
        printer_length: !isCount(values.printer_length),
        ethernet_printer_ip: !values.ethernet_printer_ip.trim(),
        categories: !this.choices.some(({ is_selected }) => is_selected),
      }),
    );
    makeAutoObservable(
      this,
      { form: false, categories: false, printer: false, printer_size: false },
      { autoBind: true },
    );
  }

  /** Every category of the company, chosen or not; none while another company's are on their way. */
  get choices(): CommandCategory[] {
    const chosen = this.form.values.categories;
    const rows = this.categories.changing ? [] : (this.categories.rows ?? []);
    return rows.map(({ id, name }) => ({ id, name, is_selected: chosen.includes(whole(id)) ? 1 : 0 }));
  }

  get select_all(): boolean {
    return this.choices.length > 0 && this.choices.every(({ is_selected }) => is_selected);
  }

  /** The printer moves to another company once the categories of that one are there. */
  async selectCompany(company_index: number): Promise<void> {
    if (await this.categories.choose({ company_index })) this.form.set('categories', []);
  }

  selectPrinterSize(position: number): void {
    this.form.set('printer_size_index', position);
    this.form.set('printer_length', usualCount(position));
  }

  selectCategory(id: number): void {
    const chosen = this.form.values.categories;
    const own = whole(id);
    this.form.set('categories', chosen.includes(own) ? chosen.filter((other) => other !== own) : [...chosen, own]);
  }

  selectAllCategory(): void {
    this.form.set('categories', this.select_all ? [] : this.choices.map(({ id }) => whole(id)));
  }

  private passes(): boolean {
    const passes = this.form.passes();
    if (!passes) toast.warning('¡Advertencia!', '¡Debe de completar todos los campos!');
    return passes;
  }

  private get fields() {
    const { name, printer_size_index, printer_length, ethernet_printer_ip } = this.form.values;
    return {
      printer_id: this.printer?.id ?? 0,
      name,
      printer_size_id: this.printer_size[printer_size_index ?? 0].id,
      printer_type_id: NETWORK,
      bluetooth_printer_name: '',
      bluetooth_printer_address: '',
      ethernet_printer_ip,
      printer_length,
    } as const;
  }

  async test(): Promise<void> {
    if (!this.passes()) return;
    const { printer_id: id, name, ...fields } = this.fields;
    const printer: Printer = { id, ...fields };
    await testPrint(printer, name, sampleCommand);
  }

  async addPrinter(): Promise<void> {
    if (this.form.locked || !this.passes()) return;
    const company_id = storedCompanies()[this.categories.filter.company_index].id;
    const saved = await this.form.save({
      title: 'Guardando impresora',
      send: () => addPrinterCommand({ ...this.fields, company_id, categories: this.choices }),
      refused: () => toast.danger('¡Error al guardar la impresora!', 'Intente nuevamente'),
    });
    if (saved === undefined) return;
    await tell('¡Impresora guardada con éxito!');
    router.back({ refresh: 1 });
  }
}
