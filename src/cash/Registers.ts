/*
 * Keeps the list of a company's registers and carries out adding, deleting and assigning a
 * cashier. Answers that bring registers go through read(), which pairs the rows with the staff
 * that came along, so both change together. Adding is guarded by an Attempt that outlives a try
 * without an answer, so that the next try can first find out what the earlier one made.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { asList, asRecord, isDone, whole } from '../api/answers';
import { addCash, addCashier, type CashesAnswer, type CashRegister, deleteCash, getCashes } from '../api/cash';
import type { StaffUser } from '../api/user';
import { Attempt } from '../core/Attempt';
import { askAndChange, change, deletion, showChange } from '../core/change';
import { Form } from '../core/Form';
import { PagedList } from '../core/PagedList';
import { getPermission, storedCompanies } from '../core/session';
import { textOf } from '../core/shown';
import { ask, toast } from '../platform/dialogs';

const wantsAnother = (made: string, name: string): Promise<boolean> =>
  ask(`¡La caja "${made.trim()}" ya está guardada!`, `¿Desea crear también "${name.trim()}"?`, 'Crear');

/** The registers of a company, and who works at them. */
export class Registers {
  /**
   * The filter holds a position in the stored companies, not a company's id; company_id translates
   * it.
   */
  readonly list: PagedList<CashRegister, { company_index: number }>;
  /** A new register needs no more than its name. */
  readonly form = new Form({ name: '' }, ({ name }) => ({ name: !name.trim() }));
  adding = false;
  /** The register for which somebody is being chosen. */
  chosen: CashRegister | null = null;
  /** Who may be chosen comes with each list of registers. */
  private readonly staff = new WeakMap<CashRegister[], StaffUser[]>();
  /**
   * Stands for one register to be made. It is replaced once that is settled or the company
   * changes, but kept after a try without an answer: a fresh one would know nothing of a register
   * already made.
   */
  private attempt = new Attempt();

  constructor(company_index: number) {
    this.list = new PagedList({
      filter: { company_index },
      // Search text and page are ignored: the request asks by company alone.
      load: async (_search, _page, filter) => this.read(await getCashes(storedCompanies()[filter.company_index].id)),
    });
    makeAutoObservable<this, 'staff' | 'attempt'>(
      this,
      { list: false, form: false, chosen: observableRef, staff: false, attempt: false },
      { autoBind: true },
    );
  }

  private get company_id(): number {
    return storedCompanies()[this.list.filter.company_index].id;
  }

  /**
   * Found by the identity of the rows array, so a copy of the rows would have no cashiers. The map
   * is not observed; this getter follows list.rows, which is why read() fills the map before the
   * rows reach the list.
   */
  get cashiers(): StaffUser[] {
    return (this.list.rows && this.staff.get(this.list.rows)) ?? [];
  }

  private read(answer: CashesAnswer): CashRegister[] {
    const { cashes, cashiers } = asRecord<CashesAnswer>(answer);
    const rows = asList<CashRegister>(cashes);
    this.staff.set(rows, asList<StaffUser>(cashiers));
    return rows;
  }

  /**
   * What was tried for the former company says nothing about this one, hence the new attempt.
   */
  selectCompany(company_index: number): void {
    this.hideName();
    this.attempt = new Attempt();
    void this.list.choose({ company_index });
  }

  /**
   * Stays hidden while the list is being changed.
   */
  showName(): void {
    this.adding = !this.list.changing;
  }

  hideName(): void {
    this.adding = false;
    // A try without an answer may have made a register.
    if (this.form.inDoubt) void this.list.start();
    // Only the name is emptied; the attempt stays, so send() can still ask about a register made
    // under the former name.
    this.form.fill({ name: '' });
  }

  async add(): Promise<void> {
    if (!this.form.passes()) return;
    const answer = await this.form.save({
      title: 'Guardando caja',
      send: this.send,
      saved: ({ state }) => isDone(state),
      refused: () => toast.danger('¡Error al guardar la caja!', 'Intente nuevamente'),
    });
    // Refused or unanswered: the name and the attempt stay for another try.
    if (!answer) return;
    // Without this, the next name would meet the register just made, and send() would ask about
    // it.
    this.attempt = new Attempt();
    this.form.unlock();
    this.hideName();
    // An answer without registers still counts as saved, but the list must be loaded anew and
    // there is no row to assign.
    if (!Array.isArray(answer.cashes)) return void this.list.start();
    const rows = this.read(answer);
    this.list.replace(rows);
    if (!rows.length || !getPermission('asigncash')) return;
    const title = '¡Caja guardada correctamente!';
    // The first row is taken for the new register, so this leans on the order of the answer.
    if (await ask(title, '¿Desea asignar usuario a esta caja?', 'Asignar')) this.choose(rows[0]);
  }

  /** A register keeps its name: where a try without an answer has made one that is called otherwise, the person decides. */
  private async send(): Promise<CashesAnswer> {
    const { company_id } = this;
    const { name } = this.form.values;
    const isCalledSo = (cash: CashRegister) => textOf(cash.name).trim() === name.trim();
    // Say "Norte" was sent without an answer and "Sur" is typed now. If "Norte" was made, the
    // person is asked whether "Sur" is wanted too: no returns the present list as a success, yes
    // goes on with a new attempt. The same name again counts as made, without a question. A
    // register no longer in the list also leads to a new attempt.
    const made = await this.attempt.made();
    if (made) {
      const answer = await getCashes(company_id);
      const known = asList<CashRegister>(answer.cashes).find(({ id }) => whole(id) === made);
      if (known && (isCalledSo(known) || !(await wantsAnother(known.name, name)))) return { ...answer, state: 1 };
      this.attempt = new Attempt();
    }
    const alike = async () =>
      asList<CashRegister>((await getCashes(company_id)).cashes)
        .filter(isCalledSo)
        .map(({ id }) => id);
    return this.attempt.save(0, alike, () => addCash(name, company_id));
  }

  async remove(register: CashRegister): Promise<void> {
    // Read before the question is asked, so the deletion goes to the company shown at that moment.
    const { company_id, list } = this;
    const answer = await askAndChange(
      { title: '¿Está seguro de eliminar esta caja?' },
      {
        wait: 'Eliminando caja',
        send: () => deletion(list, register, () => deleteCash(register.id, company_id)),
      },
    );
    this.take(answer, '¡Caja eliminada correctamente!', '¡Error al eliminar la caja!');
  }

  choose(register: CashRegister): void {
    this.chosen = register;
  }

  stopChoosing(): void {
    this.chosen = null;
  }

  async assign(register: CashRegister, user: StaffUser): Promise<void> {
    const { company_id } = this;
    const answer = await change({ wait: 'Asignando caja', send: () => addCashier(register.id, user.id, company_id) });
    this.take(answer, '¡Caja asignada correctamente!', '¡Error al asignar la caja!');
  }

  /**
   * Rows are passed on only when the answer brings a list; read() then renews the cashiers with
   * them.
   */
  private take(answer: CashesAnswer | undefined, done: string, refused: string): void {
    showChange(this.list, answer, Array.isArray(answer?.cashes) ? this.read(answer) : undefined, { done, refused });
  }
}
