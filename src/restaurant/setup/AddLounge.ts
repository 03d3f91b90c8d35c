import { makeAutoObservable, runInAction } from 'mobx';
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
import { RecordGone, reportFailure } from '../../core/failure';
import { isAlike } from '../../core/merged';
import { Photo } from '../../core/Photo';
import { router } from '../../core/router';
import { companyPosition, currentUser, storedCompanies } from '../../core/session';
import { textOf } from '../../core/shown';
import { numericValue } from '../../core/typed';
import { toast } from '../../platform/dialogs';
import { alike, findStored } from './records';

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

type Row = LoungeTable | NewLoungeTable;

interface Values {
  name: string;
  company_index: number | null;
  tables: Row[];
}

/** What tells a lounge apart: its new tables had no ids when it was sent. */
const termsOf = ({ id, name, tables }: Pick<LoungeRow, 'id' | 'name' | 'tables'>) => ({
  id,
  name,
  tables: (tables ?? []).map((table) => textOf(table.name).trim()).sort(),
});

const tablesOf = async (company_index: number | null, lounge_id = 0): Promise<LoungeTable[]> =>
  asList(await getTablesLounge(company_index === null ? 0 : storedCompanies()[company_index].id, lounge_id));

/** Makes a lounge, or corrects one, and says which tables stand in it. */
export class AddLounge {
  readonly form: Form<Values>;
  readonly newTable = new NewTable();
  /** The first tables are on their way. */
  loading = true;
  /** Those of another company are. */
  table_loading = false;
  add_table_modal = false;
  private request = 0;
  private readonly attempt = new Attempt();
  /** The ids of the company's tables as they are now, and before the first try to save. */
  private there = new Set<number>();
  private before?: Set<number> = undefined;

  constructor(readonly lounge: LoungeRow | null) {
    this.form = new Form(
      {
        name: lounge?.name ?? '',
        company_index: companyPosition(lounge?.company_id),
        // Until the company's tables have come, these are what is known: all of them stand in the lounge.
        tables: (lounge?.tables ?? []).map((table) => ({ ...table, apply: 1 })),
      },
      ({ name, company_index }) => ({ name: !name, company_index: company_index === null }),
      { fresh: true, read: () => this.read() },
    );
    makeAutoObservable<this, 'request' | 'attempt' | 'there' | 'before'>(
      this,
      {
        form: false,
        newTable: false,
        lounge: false,
        request: false,
        attempt: false,
        there: false,
        before: false,
      },
      { autoBind: true },
    );
  }

  get tables(): Row[] {
    return this.form.values.tables;
  }

  start(): Promise<void> {
    return this.fill(() => this.read());
  }

  /** The form's company changes when its tables are there. */
  async selectCompany(position: number): Promise<void> {
    this.table_loading = true;
    this.before = undefined;
    await this.fill(async () => ({ tables: await tablesOf(position, this.lounge?.id) }), position);
  }

  /** The lounge as it is now, and the tables of its company. Of a new one there are only these. */
  private async read(): Promise<Partial<Values> | undefined> {
    const { lounge, form } = this;
    const stored = lounge && (await findStored(lounge, async (company_id) => asList(await getLounges(company_id))));
    if (lounge && !stored) return undefined;
    const { company_index: chosen } = form.values;
    const company_index = stored ? companyPosition(stored.company_id) : chosen;
    // A lounge that moves gets tables of its new company, also when it comes back from where a lost try has moved it.
    const tables = await tablesOf(form.changeOf('company_index') ? chosen : company_index, lounge?.id);
    this.there = new Set(tables.map(({ id }) => whole(id)));
    this.settle(tables);
    return { ...(stored && { name: stored.name }), company_index, tables };
  }

  private async fill(read: () => Promise<Partial<Values> | undefined>, company_index?: number): Promise<void> {
    this.request += 1;
    const own = this.request;
    try {
      const values = await read();
      if (own !== this.request) return;
      if (!values) throw new RecordGone();
      runInAction(() => {
        this.form.load(values);
        if (company_index !== undefined) this.form.set('company_index', company_index);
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
    const apply = on ? 1 : 0;
    this.form.set(
      'tables',
      this.tables.map((table, index) => (index === position ? { ...table, apply } : table)),
    );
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
    this.form.set('tables', [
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
    ]);
    this.closeTableModal();
  }

  /** New tables that a try without an answer has made are stored ones from now on. */
  private settle(stored: LoungeTable[]): void {
    const { tables, before } = this;
    if (!before) return;
    const known = new Set([...before, ...tables.map(({ id }) => whole(id))]);
    const made = stored.filter(({ id }) => !known.has(whole(id)));
    const settled = tables.map((row) => {
      const { id, name, fields, observation, apply } = row;
      const place = id ? -1 : made.findIndex((table) => isAlike({ name, fields, observation }, table));
      return place < 0 ? row : { ...made.splice(place, 1)[0], apply };
    });
    this.form.set('tables', settled);
  }

  leave(): void {
    void this.form.leave();
  }

  async save(): Promise<void> {
    const { form, lounge } = this;
    // Without the company's own tables the save could send those of another one, or none.
    if (this.loading || this.table_loading || form.locked || !form.passes()) return;
    const saved = await form.save({
      title: 'Guardando salón',
      send: () => {
        const { name, company_index } = form.values;
        const company = storedCompanies()[company_index ?? 0];
        // One that somebody has deleted stays so.
        const tables = this.tables.filter(({ id }) => !id || this.there.has(whole(id)));
        this.before ??= this.there;
        const sent = termsOf({ id: 0, name, tables: tables.filter(isApplied) });
        return this.attempt.save(
          lounge?.id ?? 0,
          async () => alike(asList<LoungeRow>(await getLounges(company.id)).map(termsOf), sent),
          (id) => addLounge(id, name, company.id, tables),
        );
      },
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
