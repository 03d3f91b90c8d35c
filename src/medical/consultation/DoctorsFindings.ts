/*
 * Edits the findings and procedures of one diagnosis, writing straight into the object it is
 * given. A finding is drafted apart: edit() opens a form on a copy of its texts, store() checks it
 * and puts a new list in place, cancel() drops it. Removals ask first and then write a filtered
 * list.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import type { Diagnosis, Procedure } from '../../api/medical';
import type { Product, Value } from '../../api/pos';
import { Form } from '../../core/Form';
import { amountIn } from '../../core/typed';
import { ask } from '../../platform/dialogs';
import { withService } from '../../sale/services/booked';
import { type Finding, type FindingKind, nameOf } from './findings';

/**
 * A field that is right yields false, a wrong one its message. The negated comparison also refuses
 * a quantity that is no number.
 */
const check = (missing: string) => (values: { name: string; quantity: Value }) => ({
  name: !values.name.trim() && missing,
  quantity: !(amountIn(values.quantity) > 0) && '¡Debe de escribir una cantidad correcta!',
});

/** Writes one diagnosis, study or medicine; the one in the list stays as it is until "Agregar". */
export class FindingForm {
  readonly form: Form<{ name: string; quantity: Value; observation: string }>;

  constructor(
    readonly kind: FindingKind,
    /** Null for a new one. */
    readonly position: number | null,
    finding?: Finding,
  ) {
    this.form = new Form(
      {
        name: finding ? nameOf(finding) : '',
        quantity: finding && 'quantity' in finding ? finding.quantity : 1,
        observation: finding?.observation ?? '',
      },
      check(kind.missing),
    );
  }

  /** Exactly the fields that such an entry has. */
  get finding(): Finding {
    const name = this.form.values.name.trim();
    const observation = this.form.values.observation.trim();
    // Only prescriptions carry a quantity and a name; other kinds keep the same text as title.
    return this.kind.key === 'prescriptions'
      ? { name, quantity: String(this.form.values.quantity).trim(), observation }
      : { title: name, observation };
  }
}

/** What the doctor found, ordered, did and prescribed. */
export class DoctorsFindings {
  editing: FindingForm | null = null;
  /** A procedure is being chosen. */
  choosing = false;

  constructor(readonly diagnosis: Diagnosis) {
    makeAutoObservable(this, { diagnosis: false, editing: observableRef }, { autoBind: true });
  }

  listOf({ key }: FindingKind): Finding[] {
    return this.diagnosis[key] ?? [];
  }

  /**
   * An action of its own, because what follows an await in remove() no longer runs inside the
   * action that began it.
   */
  private setList({ key }: FindingKind, list: Finding[]): void {
    Object.assign(this.diagnosis, { [key]: list });
  }

  edit(kind: FindingKind, position: number | null = null): void {
    const finding = position === null ? undefined : this.listOf(kind)[position];
    this.editing = new FindingForm(kind, position, finding);
  }

  cancel(): void {
    this.editing = null;
  }

  /** A second tap finds the form closed. */
  store(): void {
    if (!this.editing?.form.passes()) return;
    const { kind, position, finding } = this.editing;
    const list = this.listOf(kind);
    // With position 1, [a, b, c] becomes [a, finding, c]. For a new one no index equals null, so
    // the finding is appended instead.
    const corrected = list.map((known, index) => (index === position ? finding : known));
    this.setList(kind, position === null ? [...list, finding] : corrected);
    this.editing = null;
  }

  /**
   * Compares by identity, so it needs the very object from the list; an equal copy would remove
   * nothing.
   */
  async remove(kind: FindingKind, finding: Finding): Promise<void> {
    if (!(await ask(kind.removal, '', 'Borrar'))) return;
    this.setList(
      kind,
      this.listOf(kind).filter((other) => other !== finding),
    );
  }

  choose(choosing: boolean): void {
    this.choosing = choosing;
  }

  selectProcedure(service: Product): void {
    this.diagnosis.procedures = withService(this.diagnosis.procedures ?? [], service);
    this.choosing = false;
  }

  /**
   * Goes by position, so of two equal services just the chosen one disappears.
   */
  async removeProcedure(position: number): Promise<void> {
    if (!(await ask('¿Esta seguro de borrar este servicio?', '', 'Borrar'))) return;
    this.setProcedures(this.diagnosis.procedures.filter((_, other) => other !== position));
  }

  private setProcedures(procedures: Procedure[]): void {
    this.diagnosis.procedures = procedures;
  }
}
