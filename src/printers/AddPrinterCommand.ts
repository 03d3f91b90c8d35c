import { makeAutoObservable } from 'mobx';
import { asList, whole } from '../api/answers';
import { getCategories } from '../api/category';
import type { Category } from '../api/pos';
import { addPrinterCommand, type CommandCategory, type CommandPrinterRow, getPrintersCommand } from '../api/printer';
import type { Choice } from '../api/reference';
import { PagedList } from '../core/PagedList';
import { positionOf } from '../core/positions';
import { storedCompanies } from '../core/session';
import { sampleCommand } from '../printing/testPaper';
import { type Asked, PrinterDraft, usualCount } from './PrinterDraft';

/** Kitchen printers are always reached over the network. */
const NETWORK = 2;

type Fields = Parameters<typeof addPrinterCommand>[0];

interface Values extends Asked {
  /** Ids of the chosen ones, the lowest first. */
  categories: number[];
}

const inOrder = (ids: number[]): number[] => ids.sort((one, other) => one - other);

function valuesOf(printer: CommandPrinterRow | null, sizes: readonly Choice[]): Values {
  const printer_size_index = positionOf(sizes, printer?.printer_size_id);
  return {
    name: String(printer?.name ?? ''),
    printer_size_index,
    printer_length: whole(printer?.printer_length) ? String(printer?.printer_length) : usualCount(printer_size_index),
    ethernet_printer_ip: printer?.ethernet_printer_ip ?? '',
    categories: inOrder((printer?.categories ?? []).map(({ id }) => whole(id))),
  };
}

/** A printer of one company's kitchen, with the categories that it prints. */
export class AddPrinterCommand {
  readonly draft: PrinterDraft<Values, Fields>;
  /** The categories of the company that the printer belongs to. */
  readonly categories: PagedList<Category, { company_index: number }>;

  constructor(
    readonly printer: CommandPrinterRow | null,
    readonly printer_size: Choice[],
    company_index: number,
  ) {
    this.categories = new PagedList({
      filter: { company_index: positionOf(storedCompanies(), printer?.company_id) ?? company_index },
      load: async (_search, _page, { company_index: position }) =>
        asList(await getCategories(storedCompanies()[position].id, '')),
    });
    this.draft = new PrinterDraft({
      printer_id: printer?.id,
      values: valuesOf(printer, printer_size),
      valuesOf: (stored: CommandPrinterRow) => this.valuesOf(stored),
      check: (values) => ({
        printer_size_index: values.printer_size_index === null,
        ethernet_printer_ip: !values.ethernet_printer_ip.trim(),
        categories: !this.choices.some(({ is_selected }) => is_selected),
      }),
      incomplete: '¡Debe de completar todos los campos!',
      fields: () => this.fields,
      send: addPrinterCommand,
      lists: () => {
        const { company_id } = this;
        const others = storedCompanies().filter(({ id }) => id !== company_id);
        return [company_id, ...others.map(({ id }) => id)].map((id) => () => getPrintersCommand(id));
      },
      sample: sampleCommand,
    });
    makeAutoObservable(
      this,
      { draft: false, categories: false, printer: false, printer_size: false },
      { autoBind: true },
    );
  }

  /** The company to which the printer belongs, or moves. */
  private get company_id(): number {
    return storedCompanies()[this.categories.filter.company_index].id;
  }

  /** The categories of the company that it leaves say nothing about those that it gets. */
  private valuesOf(stored: CommandPrinterRow): Partial<Values> {
    const { categories, ...values } = valuesOf(stored, this.printer_size);
    return whole(stored.company_id) === whole(this.company_id) ? { ...values, categories } : values;
  }

  get form() {
    return this.draft.form;
  }

  /** Every category of the company, chosen or not; none while another company's are on their way. */
  get choices(): CommandCategory[] {
    const chosen = this.form.values.categories;
    const rows = this.categories.changing ? [] : (this.categories.rows ?? []);
    return rows.map(({ id, name }) => ({ id, name, is_selected: chosen.includes(whole(id)) ? 1 : 0 }));
  }

  /** Chosen ones that are in no list, as that of combos and typed items: saving must not take them from the printer. */
  private get unlisted(): CommandCategory[] {
    const listed = this.choices.map(({ id }) => whole(id));
    const others = this.form.values.categories.filter((id) => !listed.includes(id));
    return others.map((id) => ({ id, name: '', is_selected: 1 }));
  }

  get select_all(): boolean {
    return this.choices.length > 0 && this.choices.every(({ is_selected }) => is_selected);
  }

  /** The printer moves to another company once the categories of that one are there, and still prints what has none. */
  async selectCompany(company_index: number): Promise<void> {
    if (!(await this.categories.choose({ company_index }))) return;
    this.form.set(
      'categories',
      this.form.values.categories.filter((id) => !id),
    );
  }

  selectCategory(id: number): void {
    const chosen = this.form.values.categories;
    const own = whole(id);
    const others = chosen.filter((other) => other !== own);
    this.form.set('categories', others.length < chosen.length ? others : inOrder([...others, own]));
  }

  selectAllCategory(): void {
    const listed = this.select_all ? [] : this.choices;
    this.form.set('categories', inOrder([...listed, ...this.unlisted].map(({ id }) => whole(id))));
  }

  private get fields(): Fields {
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
      company_id: this.company_id,
      categories: [...this.choices, ...this.unlisted],
    };
  }
}
