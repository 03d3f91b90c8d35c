import { asList } from '../api/answers';
import type { Printer } from '../api/pos';
import { Attempt } from '../core/Attempt';
import { Form, type Marks } from '../core/Form';
import { listed } from '../core/listed';
import { isAlike } from '../core/merged';
import { router } from '../core/router';
import { tell, toast } from '../platform/dialogs';
import type { PaperLine } from '../platform/printing/paper';
import { testPrint } from './testPrint';

/** What every printer is asked for. */
export interface Asked {
  name: string;
  /** Position in the sizes; null until one is chosen. */
  printer_size_index: number | null;
  /** Characters per line. */
  printer_length: string;
  ethernet_printer_ip: string;
}

/** What every printer is saved with. */
type Fields = Omit<Printer, 'id'> & { printer_id: number; name: string };

/** What one kind of printer has of its own. */
interface Kind<Values, Own> {
  /** The one that is corrected. */
  printer_id: number | undefined;
  values: Values;
  /** What the form says of a stored printer. */
  valuesOf: (stored: never) => Partial<Values>;
  check: (values: Values) => Marks<Values>;
  /** Told while something is missing. */
  incomplete: string;
  fields: () => Own;
  send: (fields: Own) => Promise<unknown>;
  /** The lists that may hold such a printer; where each company has one, that of the chosen company first. */
  lists: () => (() => Promise<unknown>)[];
  /** What comes out to try it. */
  sample: (columns: number) => PaperLine[];
}

/** A count of characters that a line can have: a whole number of 1 or more, and no telephone number. */
const isCount = (text: string): boolean => /^\d{1,3}$/.test(text.trim()) && Number(text) > 0;

/** The roll of 58 mm stands first in the list of sizes. */
export const usualCount = (size_index: number | null): string => (size_index === 0 ? '32' : '48');

/** A printer that is being written: tried on paper before it is saved, and made once. */
export class PrinterDraft<Values extends Asked, Own extends Fields> {
  readonly form: Form<Values>;
  private readonly record = new Attempt();

  constructor(private readonly kind: Kind<Values, Own>) {
    this.form = new Form(
      kind.values,
      (values) => ({
        name: !values.name.trim(),
        printer_length: !isCount(values.printer_length) && 'Escriba un número entero, como 32 o 48',
        ...kind.check(values),
      }),
      kind.printer_id
        ? {
            read: () => this.read(),
            together: [['printer_size_index', 'printer_length']],
            amounts: ['printer_length'],
          }
        : undefined,
    );
  }

  private get lists(): (() => Promise<Printer[]>)[] {
    return this.kind.lists().map((list) => async () => asList<Printer>(await list()));
  }

  private async read(): Promise<Partial<Values> | undefined> {
    const stored = await listed(this.kind.printer_id, this.lists);
    return stored && this.kind.valuesOf(stored as never);
  }

  /** Another paper brings its usual count, which can then be changed. */
  readonly selectPaperSize = (position: number): void => {
    const form = this.form as unknown as Form<Asked>;
    form.set('printer_size_index', position);
    form.set('printer_length', usualCount(position));
  };

  private passes(): boolean {
    const passes = this.form.passes();
    if (!passes) toast.warning('¡Advertencia!', this.kind.incomplete);
    return passes;
  }

  /** With what stands in the form, saved or not. */
  async test(): Promise<void> {
    if (!this.passes()) return;
    const { printer_id: id, name, ...fields } = this.kind.fields();
    await testPrint({ id, ...fields }, name, this.kind.sample);
  }

  async save(): Promise<void> {
    if (this.form.locked || !this.passes()) return;
    const saved = await this.form.save({
      title: 'Guardando impresora',
      send: () => {
        const fields = this.kind.fields();
        return this.record.save(fields.printer_id, this.find(), (printer_id) =>
          this.kind.send({ ...fields, printer_id }),
        );
      },
      refused: () => toast.danger('¡Error al guardar la impresora!', 'Intente nuevamente'),
    });
    if (saved === undefined) return;
    await tell('¡Impresora guardada con éxito!');
    router.back({ refresh: 1 });
  }

  /** Those that are what is being sent, to the company that it is sent for. */
  private find(): () => Promise<number[]> {
    const [list] = this.lists;
    const sent = { ...this.form.values };
    return async () =>
      (await list()).filter((stored) => isAlike(sent, this.kind.valuesOf(stored as never))).map(({ id }) => id);
  }
}
