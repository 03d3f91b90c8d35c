import { makeAutoObservable, observableRef } from 'mobx';
import { asList, asRecord, isDone } from '../api/answers';
import { addCash, addCashier, type CashesAnswer, type CashRegister, deleteCash, getCashes } from '../api/cash';
import type { StaffUser } from '../api/user';
import { Attempt } from '../core/Attempt';
import { askAndChange, change, showChange } from '../core/change';
import { Form } from '../core/Form';
import { PagedList } from '../core/PagedList';
import { getPermission, storedCompanies } from '../core/session';
import { ask, toast } from '../platform/dialogs';

/** The registers of a company, and who works at them. */
export class Registers {
  readonly list: PagedList<CashRegister, { company_index: number }>;
  /** A new register needs no more than its name. */
  readonly form = new Form({ name: '' }, ({ name }) => ({ name: !name.trim() }));
  adding = false;
  /** The register for which somebody is being chosen. */
  chosen: CashRegister | null = null;
  /** Who may be chosen comes with each list of registers. */
  private readonly staff = new WeakMap<CashRegister[], StaffUser[]>();
  private attempt = new Attempt();
  /** The register that the attempt is for. */
  private wanted = '';

  constructor(company_index: number) {
    this.list = new PagedList({
      filter: { company_index },
      load: async (_search, _page, filter) => this.read(await getCashes(storedCompanies()[filter.company_index].id)),
    });
    makeAutoObservable<this, 'staff' | 'attempt' | 'wanted'>(
      this,
      { list: false, form: false, chosen: observableRef, staff: false, attempt: false, wanted: false },
      { autoBind: true },
    );
  }

  private get company_id(): number {
    return storedCompanies()[this.list.filter.company_index].id;
  }

  get cashiers(): StaffUser[] {
    return (this.list.rows && this.staff.get(this.list.rows)) ?? [];
  }

  private read(answer: CashesAnswer): CashRegister[] {
    const { cashes, cashiers } = asRecord<CashesAnswer>(answer);
    const rows = asList<CashRegister>(cashes);
    this.staff.set(rows, asList<StaffUser>(cashiers));
    return rows;
  }

  selectCompany(company_index: number): void {
    this.hideName();
    void this.list.choose({ company_index });
  }

  showName(): void {
    this.adding = true;
  }

  hideName(): void {
    this.adding = false;
    this.form.load({ name: '' });
  }

  async add(): Promise<void> {
    if (!this.form.passes()) return;
    const answer = await this.form.save({
      title: 'Guardando caja',
      send: this.send,
      saved: ({ state }) => isDone(state),
      refused: () => toast.danger('¡Error al guardar la caja!', 'Intente nuevamente'),
    });
    if (!answer) return;
    this.wanted = '';
    this.form.unlock();
    this.hideName();
    if (!Array.isArray(answer.cashes)) return void this.list.start();
    const rows = this.read(answer);
    this.list.replace(rows);
    if (!rows.length || !getPermission('asigncash')) return;
    const title = '¡Caja guardada correctamente!';
    if (await ask(title, '¿Desea asignar usuario a esta caja?', 'Asignar')) this.choose(rows[0]);
  }

  /** A register has no more than its name: one that a try without an answer has made is done. */
  private send(): Promise<CashesAnswer> {
    const { company_id } = this;
    const { name } = this.form.values;
    const wanted = `${company_id} ${name.trim()}`;
    if (wanted !== this.wanted) {
      this.wanted = wanted;
      this.attempt = new Attempt();
    }
    const alike = async () =>
      asList<CashRegister>((await getCashes(company_id)).cashes).flatMap((cash) =>
        cash.name.trim() === name.trim() ? cash.id : [],
      );
    return this.attempt.save(0, alike, async (made) =>
      made ? { ...(await getCashes(company_id)), state: 1 } : addCash(name, company_id),
    );
  }

  async remove({ id }: CashRegister): Promise<void> {
    const { company_id } = this;
    const answer = await askAndChange(
      { title: '¿Está seguro de eliminar esta caja?' },
      { wait: 'Eliminando caja', send: () => deleteCash(id, company_id) },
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

  private take(answer: CashesAnswer | undefined, done: string, refused: string): void {
    showChange(this.list, answer, Array.isArray(answer?.cashes) ? this.read(answer) : undefined, { done, refused });
  }
}
