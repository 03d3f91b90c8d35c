import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, decimal, isSet, whole } from '../../api/answers';
import {
  addLounge,
  getLounges,
  getTablesLounge,
  type LoungeRow,
  type LoungeTable,
  type NewLoungeTable,
} from '../../api/lounge';
import { Attempt } from '../../core/Attempt';
import { getDate, getTime } from '../../core/dates';
import { Form } from '../../core/Form';
import { reportFailure } from '../../core/failure';
import { Photo } from '../../core/Photo';
import { router } from '../../core/router';
import { companyPosition, currentUser, storedCompanies } from '../../core/session';
import { numericValue } from '../../core/typed';
import { toast } from '../../platform/dialogs';
import { idsNamed } from './named';

const EMPTY = { name: '', fields: '', observation: '' };

/** A table typed in on the spot; it exists when the lounge is saved. */
class NewTable {
  readonly photo = new Photo();
  readonly form = new Form({ ...EMPTY }, ({ name, fields }) => ({
    name: !name,
    fields: !Number.isFinite(Number(fields || Number.NaN)) || whole(fields) <= 0,
  }));

  clear(): void {
    this.photo.load();
    this.form.load(EMPTY);
  }
}

/** Makes a lounge, or corrects one, and says which tables stand in it. */
export class AddLounge {
  readonly form;
  readonly newTable = new NewTable();
  tables: (LoungeTable | NewLoungeTable)[] = [];
  /** The first tables are on their way. */
  loading = true;
  /** Those of another company are. */
  table_loading = false;
  add_table_modal = false;
  private request = 0;
  /** A save whose answer was lost may have been done: the list shows it. */
  private sent = false;
  private readonly attempt = new Attempt();

  constructor(readonly lounge: LoungeRow | null) {
    this.form = new Form(
      { name: lounge?.name ?? '', company_index: companyPosition(lounge?.company_id) },
      ({ name, company_index }) => ({ name: !name, company_index: company_index === null }),
    );
    // Until the company's tables have come, these are what is known: all of them stand in the lounge.
    this.tables = (lounge?.tables ?? []).map((table) => ({ ...table, apply: 1 }));
    makeAutoObservable<this, 'request' | 'sent' | 'attempt'>(
      this,
      {
        form: false,
        newTable: false,
        lounge: false,
        tables: observableRef,
        request: false,
        sent: false,
        attempt: false,
      },
      { autoBind: true },
    );
  }

  start(): Promise<void> {
    return this.getTablesLounge(this.form.values.company_index);
  }

  /** The form's company changes when its tables are there. */
  async selectCompany(position: number): Promise<void> {
    this.table_loading = true;
    await this.getTablesLounge(position);
  }

  private async getTablesLounge(position: number | null): Promise<void> {
    this.request += 1;
    const own = this.request;
    const company_id = position === null ? 0 : storedCompanies()[position].id;
    try {
      const tables = asList<LoungeTable>(await getTablesLounge(company_id, this.lounge?.id ?? 0));
      if (own !== this.request) return;
      runInAction(() => {
        this.tables = tables;
        this.form.set('company_index', position);
      });
    } catch (error) {
      if (own === this.request) reportFailure(error);
    } finally {
      if (own === this.request) {
        runInAction(() => {
          this.loading = false;
          this.table_loading = false;
        });
      }
    }
  }

  applyTable(position: number, on: boolean): void {
    this.tables = this.tables.map((table, index) => (index === position ? { ...table, apply: on ? 1 : 0 } : table));
  }

  openTableModal(): void {
    this.add_table_modal = true;
  }

  closeTableModal(): void {
    this.newTable.clear();
    this.add_table_modal = false;
  }

  setSeats(text: string): void {
    this.newTable.form.set('fields', numericValue(text));
  }

  addTable(): void {
    if (!this.add_table_modal) return;
    const { form, photo } = this.newTable;
    const { company_index } = this.form.values;
    if (company_index === null) {
      // What was typed waits in the dialog.
      this.add_table_modal = false;
      this.form.marks.company_index = true;
      toast.warning('¡Debe de seleccionar la compañía a la que pertenece la mesa!');
      return;
    }
    if (!form.passes()) return;
    const { name, fields, observation } = form.values;
    this.tables = [
      ...this.tables,
      {
        id: 0,
        name,
        company_id: storedCompanies()[company_index].id,
        date: `${getDate()} ${getTime()}`,
        created_by: currentUser()?.id ?? 0,
        image: photo.picked?.uri ?? '',
        photo_url: photo.bare ?? '',
        observation,
        fields,
        ordain: 0,
        apply: 1,
      },
    ];
    this.closeTableModal();
  }

  leave(): void {
    void this.form.leave(this.sent ? { refresh: 1 } : undefined);
  }

  async save(): Promise<void> {
    const { form, lounge } = this;
    // Without the company's own tables the save could send those of another one, or none.
    if (this.loading || this.table_loading || form.locked || !form.passes()) return;
    const { name, company_index } = form.values;
    const company = storedCompanies()[company_index ?? 0];
    this.sent = true;
    const saved = await form.save({
      title: 'Guardando salón',
      send: () =>
        this.attempt.save(
          lounge?.id ?? 0,
          async () => idsNamed(asList(await getLounges(company.id)), name),
          (id) => addLounge(id, name, company.id, this.tables),
        ),
      saved: (id) => whole(id) > 0,
      refused: () => toast.danger('¡Error al guardar el salón!', 'Intente nuevamente'),
    });
    if (saved === undefined) return;
    toast.success('¡Salón guardado correctamente!');
    router.back({ refresh: 1 });
  }
}

export const isApplied = ({ apply }: { apply: unknown }): boolean => isSet(apply);
export const seatsOf = ({ fields }: { fields: unknown }): string => String(decimal(fields) || fields || 0);
