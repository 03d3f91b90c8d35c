/*
 * Holds what is entered about one table and saves it, for a new table as well as for an existing
 * one. The form keeps the text values and the photo is kept beside it; save() joins both into one
 * request. An Attempt that lives as long as the screen stands between form and request, so that
 * repeated tries end in one table. After success the router goes back and tells the list to
 * refresh.
 */
import { makeAutoObservable } from 'mobx';
import { asList, whole } from '../../api/answers';
import { getTablesLounge } from '../../api/lounge';
import { addTable, type TableRow } from '../../api/table';
import { Attempt } from '../../core/Attempt';
import { Form } from '../../core/Form';
import { Photo } from '../../core/Photo';
import { router } from '../../core/router';
import { companyPosition, storedCompanies } from '../../core/session';
import { toast } from '../../platform/dialogs';
import { alike, findStored } from './records';
import { allTables } from './Tables';

/**
 * The form works with text and with a position among the stored companies, not with the row's own
 * types: 6 seats become "6", and a missing table gives empty strings.
 */
const valuesOf = (table: TableRow | null) => ({
  name: table?.name ?? '',
  fields: String(table?.fields ?? ''),
  observation: table?.observation ?? '',
  company_index: companyPosition(table?.company_id),
});

/** Makes a table of the restaurant, or corrects one. Its place on the floor plan stays as it is. */
export class AddTable {
  readonly photo: Photo;
  readonly form;
  private readonly attempt = new Attempt();

  /**
   * A mark of true means that the field is refused. Seats such as "0.5" count as missing, because
   * their whole part is 0. Only an existing table gets a read function, as a new one has nothing
   * stored to compare with.
   */
  constructor(readonly table: TableRow | null) {
    this.photo = new Photo(table?.photo_url);
    this.form = new Form(
      valuesOf(table),
      ({ name, fields, company_index }) => ({
        name: !name,
        fields: fields === '' || whole(fields) === 0,
        company_index: company_index === null,
      }),
      table ? { read: () => this.read(table), amounts: ['fields'] } : undefined,
    );
    // The methods are bound because the screen passes leave without its object. The private field
    // has to be named in the type argument before it can be excluded.
    makeAutoObservable<this, 'attempt'>(
      this,
      { photo: false, form: false, table: false, attempt: false },
      { autoBind: true },
    );
  }

  /**
   * The photo isn't among the form's values, so it is brought up to date here. A table found in no
   * company gives undefined.
   */
  private async read(table: TableRow) {
    const stored = await findStored(table, allTables);
    if (stored) this.photo.follow(stored.photo_url);
    return stored && valuesOf(stored);
  }

  leave(): void {
    void this.form.leave();
  }

  async save(): Promise<void> {
    const { form, photo, table } = this;
    // A second tap during a save, or after a successful one, ends here.
    if (form.locked) return;
    if (!form.passes()) {
      toast.warning('¡Debe de completar la información requerida!');
      return;
    }
    const saved = await form.save({
      title: 'Guardando mesa',
      send: () => {
        // The back end wants the company's id, so the position is taken out of the values and
        // looked up when sending. Position null was refused by the form's check before.
        const { company_index, ...values } = form.values;
        const company_id = storedCompanies()[company_index ?? 0].id;
        return this.attempt.save(
          table?.id ?? 0,
          // Those that a new lounge could take: all of them, in one answer.
          async () => alike(asList(await getTablesLounge(company_id, 0)), values),
          (id) => addTable({ ...values, id, photo_url: photo.quoted, company_id, old_photo: photo.old_photo }),
        );
      },
      // Only an id above zero counts as a stored table.
      saved: (id) => whole(id) > 0,
      refused: () => toast.danger('¡Error al guardar la mesa!', 'Intente nuevamente'),
    });
    // Without a result the screen stays open and keeps what was entered.
    if (saved === undefined) return;
    toast.success('¡Mesa guardada correctamente!');
    router.back({ refresh: 1 });
  }
}
