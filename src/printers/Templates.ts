import { makeAutoObservable, observable } from 'mobx';
import { asRecord, isDone, isNone, isSet, UnexpectedAnswer } from '../api/answers';
import type { Printer } from '../api/pos';
import {
  addPrinterSetting,
  getPrinterSetting,
  getPrintersPos,
  type PrintTemplate,
  type TemplateFlag,
  type TemplateText,
} from '../api/printer';
import { Form } from '../core/Form';
import { OwnChanges } from '../core/OwnChanges';
import { PagedList } from '../core/PagedList';
import { router } from '../core/router';
import { storedCompanies } from '../core/session';
import { tell, toast } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import type { Paper } from '../platform/printing/paper';
import { charactersPerLine, isNarrow, isReceiptPrinter } from '../printing/print';
import { receiptLines } from '../printing/receipt';
import { sampleReceipt } from '../printing/sample';
import { type InvoiceType, PATTERNS, templateOptions } from './templateOptions';

interface Loaded {
  setting: PrintTemplate;
  changes: OwnChanges<PrintTemplate>;
  /** The company's receipt printer: its paper is the one that the preview shows. */
  printer: Printer | null;
}

const WIDE_PAPER: Printer = { id: 0, printer_type_id: 1, printer_size_id: 2 };

/** Texts of the company itself: whoever changes them here changes them for everything. */
const OF_COMPANY = {
  company_name: 'name',
  company_main_phone: 'main_phone',
  company_second_phone: 'second_phone',
  company_cell_phone: 'cell_phone',
  company_email: 'email',
  company_address: 'address',
} as const;

/** The forms and choosers of companies start from what is stored here: old texts would be saved again. */
function storeCompany(company_id: number, setting: PrintTemplate): void {
  const texts = Object.entries(OF_COMPANY)
    .filter(([key]) => typeof setting[key] === 'string')
    .map(([key, own]) => [own, setting[key]]);
  preferences.set({
    companies: storedCompanies().map((stored) =>
      stored.id === company_id ? { ...stored, ...Object.fromEntries(texts) } : stored,
    ),
  });
}

/** One without anything in it would take the company's own texts with it when it is saved. */
async function templateOf(company_id: number, invoice_type: InvoiceType): Promise<PrintTemplate> {
  const template = await getPrinterSetting(company_id, invoice_type);
  if (isNone(template)) throw new UnexpectedAnswer('no template');
  return asRecord(template);
}

async function printerOf(company_id: number): Promise<Printer | null> {
  try {
    return asRecord<{ printer: Printer | null }>(await getPrintersPos(company_id)).printer;
  } catch {
    // The template can be changed without knowing the paper's width.
    return null;
  }
}

/** What a company's invoices or proformas show, with the paper that comes of it. */
export class Templates {
  tab_index = 0;
  readonly invoice_type: InvoiceType;
  /** One record, which belongs to a company as a list does: it changes hands only when the new one has arrived. */
  readonly records: PagedList<Loaded, { company_index: number }>;
  /** Sends once at a time. */
  readonly form = new Form({});
  /** The option that was changed last: the preview shows its place. */
  latest = '';
  /** Something was changed that is not saved. */
  touched = false;

  constructor(invoice_type: unknown) {
    this.invoice_type = isSet(invoice_type) ? 1 : 2;
    this.records = new PagedList({
      filter: { company_index: 0 },
      load: async (_search, _page, { company_index }) => {
        const { id } = storedCompanies()[company_index];
        const [stored, printer] = await Promise.all([templateOf(id, this.invoice_type), printerOf(id)]);
        return [{ setting: observable({ ...stored }), changes: new OwnChanges<PrintTemplate>(stored), printer }];
      },
    });
    makeAutoObservable(this, { invoice_type: false, records: false, form: false, touched: false }, { autoBind: true });
  }

  get setting(): PrintTemplate | undefined {
    return this.records.rows?.[0].setting;
  }

  get title(): string {
    return this.invoice_type === 1 ? 'Configurar facturas' : 'Configurar proformas';
  }

  get options() {
    return templateOptions[this.invoice_type];
  }

  /** The number by which an option is found on the paper. */
  numberOf(flag: string): number | undefined {
    return this.options.findIndex((option) => option.flag === flag) + 1 || undefined;
  }

  /** Laid out by the same rules as every receipt, with a sale of today that has everything. */
  get paper(): Paper | undefined {
    const [record] = this.records.rows ?? [];
    if (!record) return undefined;
    const { setting, printer } = record;
    const paper = printer && isReceiptPrinter(printer) ? printer : WIDE_PAPER;
    const columns = charactersPerLine(paper);
    const kind = this.invoice_type === 1 ? 'Factura' : 'Proforma';
    return { columns, narrow: isNarrow(paper), lines: receiptLines(sampleReceipt(kind, setting), columns) };
  }

  selectTab(index: number): void {
    this.tab_index = index;
  }

  change(flag: TemplateFlag, on: boolean): void {
    this.keep(flag, flag, on ? 1 : 0);
  }

  setText(flag: TemplateFlag, field: TemplateText, text: string): void {
    this.keep(flag, field, text);
  }

  /** Position of the stored pattern; null of one that nobody here knows. */
  patternIndex(field: keyof typeof PATTERNS): number | null {
    const position = PATTERNS[field].findIndex(({ id }) => id === this.setting?.[field]);
    return position < 0 ? null : position;
  }

  selectPattern(flag: TemplateFlag, field: keyof typeof PATTERNS, position: number): void {
    this.keep(flag, field, PATTERNS[field][position].id);
  }

  private keep(flag: TemplateFlag, field: string, value: unknown): void {
    if (!this.setting) return;
    this.setting[field] = value;
    this.latest = flag;
    this.touched = true;
  }

  async selectCompany(company_index: number): Promise<void> {
    if (this.touched && !(await this.form.mayLeave('¿Está seguro de cambiar de compañía?', 'Cambiar'))) return;
    if (await this.records.choose({ company_index })) this.touched = false;
  }

  async back(): Promise<void> {
    if (await this.form.mayLeave('¿Está seguro de salir?', 'Salir')) router.back();
  }

  /** Only a record that belongs to the company shown can be saved. */
  get can_save(): boolean {
    return this.setting !== undefined && !this.records.changing;
  }

  async addPrinterSetting(): Promise<void> {
    if (!this.can_save) return;
    // The company itself would lose its name.
    if (typeof this.setting?.company_name === 'string' && !this.setting.company_name.trim()) {
      this.latest = 'show_company_name';
      toast.warning('¡Advertencia!', 'Debe de escribir el nombre de la compañía');
      return;
    }
    if (!(await this.form.sure('¿Está seguro de guardar esta configuración?', '', 'Guardar'))) return;
    const [record] = this.records.rows ?? [];
    if (!record) return;
    let { setting } = record;
    const { id } = storedCompanies()[this.records.filter.company_index];
    const saved = await this.form.save({
      title: 'Guardando configuración',
      // What others have changed of the template or of the company meanwhile stays.
      send: async () => {
        setting = record.changes.over(await templateOf(id, this.invoice_type), { ...record.setting });
        return addPrinterSetting(setting);
      },
      saved: isDone,
      refused: () => toast.danger('¡Error al guardar la configuración!', 'Revisa tu conexión a internet'),
    });
    if (saved === undefined) return;
    this.touched = false;
    storeCompany(id, setting);
    await tell('¡Configuración guardada con éxito!');
    router.back();
  }
}
