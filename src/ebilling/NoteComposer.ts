/*
 * Keeps the state of one credit or debit note while it is written, and sends it off. A line is
 * typed into a form of its own, which `addLine` checks and turns into an entry of `lines`; the
 * total is summed from those entries. `issue` wants at least one line unless the note annuls, asks
 * the user, and reports success through `onIssued`. `busy` is shared by `issue` and `mayClose`, so
 * neither starts while the other waits for an answer.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import type { InvoiceNote, IssuedDocument, NoteLine } from '../api/electronicInvoice';
import { Form } from '../core/Form';
import { exact } from '../core/money';
import { amountIn, isMoney, misread, moneyIn } from '../core/typed';
import { ask } from '../platform/dialogs';
import { issueNote } from './issueNote';

/** What a note does to its document, by the tax authority's codes. */
export const REFERENCES: { id: InvoiceNote['note_reference']; name: string }[] = [
  { id: 1, name: 'Anula documento de referencia' },
  { id: 2, name: 'Corrige texto de documento de referencia' },
  { id: 3, name: 'Corrige monto' },
];

const EMPTY = { quantity: '', description: '', price: '' };

/** A correction of the text alone costs nothing. */
const wrong = ({ quantity, description, price }: typeof EMPTY) => ({
  quantity: !(amountIn(quantity) > 0) && 'Escriba un número mayor que 0',
  description: !description.trim(),
  price: !isMoney(price) && (misread(price) ?? 'Escriba un monto'),
});

/** Writes a credit or debit note about one document. */
export class NoteComposer {
  /** Position in `REFERENCES`. */
  reference = 0;
  /**
   * Replaced as a whole at each change: it is observed by reference, so a push would redraw
   * nothing.
   */
  lines: NoteLine[] = [];
  lines_missing = false;
  observation = '';
  /** The line that is being written. */
  line: Form<typeof EMPTY> | null = null;
  /** From a tap until its question is answered, and the note issued or not. */
  busy = false;

  constructor(
    readonly document: IssuedDocument,
    private readonly company_id: number,
    public credit: boolean,
    private readonly onIssued: (annuls: boolean) => void,
  ) {
    // `autoBind` lets the view pass methods such as `setReference` as bare handlers.
    makeAutoObservable<this, 'company_id' | 'onIssued'>(
      this,
      { document: false, company_id: false, onIssued: false, lines: observableRef, line: observableRef },
      { autoBind: true },
    );
  }

  /** A note that annuls its document has no lines; those that were written stay for another reference. */
  get annuls(): boolean {
    return REFERENCES[this.reference].id === 1;
  }

  get total(): number {
    return exact(this.lines.reduce((sum, { total }) => sum + total, 0));
  }

  setCredit(credit: boolean): void {
    // Choosing the kind already shown must not throw the lines away.
    if (credit === this.credit) return;
    this.credit = credit;
    this.reference = 0;
    this.lines = [];
    this.lines_missing = false;
  }

  setReference(position: number): void {
    this.reference = position;
    this.lines_missing = false;
  }

  setObservation(text: string): void {
    this.observation = text;
  }

  openLine(): void {
    this.line = new Form({ ...EMPTY }, wrong);
  }

  closeLine(): void {
    this.line = null;
  }

  addLine(): void {
    const { line } = this;
    // If the check fails, the form stays open with what was typed.
    if (!line?.passes()) return;
    const [quantity, price] = [amountIn(line.values.quantity), moneyIn(line.values.price)];
    // One above the highest id in use: 1 and 3 give 4, an empty list gives 1. `deleteLine` and the
    // view's keys need ids that differ.
    const id = Math.max(0, ...this.lines.map((other) => other.id)) + 1;
    const { description } = line.values;
    this.lines = [...this.lines, { id, quantity, description, price, total: exact(quantity * price) }];
    this.lines_missing = false;
    this.closeLine();
  }

  deleteLine(id: number): void {
    this.lines = this.lines.filter((line) => line.id !== id);
  }

  async issue(): Promise<void> {
    if (this.busy) return;
    this.lines_missing = !this.annuls && this.lines.length === 0;
    if (this.lines_missing) return;
    this.setBusy(true);
    const issued = (await ask('¿Está seguro de crear una nota?', '', 'Crear nota')) && (await this.send());
    this.setBusy(false);
    if (issued) this.onIssued(this.annuls);
  }

  get written(): boolean {
    return this.lines.length > 0 || this.observation.trim() !== '';
  }

  /** What was written is not thrown away by one tap. */
  async mayClose(): Promise<boolean> {
    if (this.busy) return false;
    if (!this.written) return true;
    this.setBusy(true);
    const sure = await ask('¿Está seguro de regresar?', 'Perderá los cambios realizados', 'Regresar');
    this.setBusy(false);
    return sure;
  }

  /**
   * An action of its own, since code after an `await` no longer runs inside the action that began
   * it.
   */
  private setBusy(busy: boolean): void {
    this.busy = busy;
  }

  /**
   * An annulling note goes out with total 0 and an empty list even if lines were written before,
   * since `lines` keeps them when the reference changes.
   */
  private send(): Promise<boolean> {
    const { annuls, document, observation, company_id } = this;
    return issueNote('Creando nota', document, {
      note_type: this.credit ? 3 : 2,
      note_reference: REFERENCES[this.reference].id,
      observation,
      total: annuls ? 0 : this.total,
      item_list: JSON.stringify(annuls ? [] : this.lines),
      company_id,
    });
  }
}
