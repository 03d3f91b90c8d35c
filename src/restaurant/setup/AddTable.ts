import { makeAutoObservable } from 'mobx';
import { asList, whole } from '../../api/answers';
import { addTable, getTables, type TableRow } from '../../api/table';
import { Attempt } from '../../core/Attempt';
import { everyPage } from '../../core/everyPage';
import { Form } from '../../core/Form';
import { Photo } from '../../core/Photo';
import { router } from '../../core/router';
import { companyPosition, storedCompanies } from '../../core/session';
import { toast } from '../../platform/dialogs';
import { idsNamed } from './named';
import { PAGE } from './Tables';

const allTables = (company_id: number): Promise<TableRow[]> =>
  everyPage(async (page) => asList<TableRow>(await getTables(company_id, page)), PAGE);

/** Makes a table of the restaurant, or corrects one. Its place on the floor plan stays as it is. */
export class AddTable {
  readonly photo: Photo;
  readonly form;
  /** A save whose answer was lost may have been done: the list shows it. */
  private sent = false;
  private readonly attempt = new Attempt();

  constructor(readonly table: TableRow | null) {
    this.photo = new Photo(table?.photo_url);
    this.form = new Form(
      {
        name: table?.name ?? '',
        fields: String(table?.fields ?? ''),
        observation: table?.observation ?? '',
        company_index: companyPosition(table?.company_id),
      },
      ({ name, fields, company_index }) => ({
        name: !name,
        fields: fields === '' || whole(fields) === 0,
        company_index: company_index === null,
      }),
    );
    makeAutoObservable<this, 'sent' | 'attempt'>(
      this,
      { photo: false, form: false, table: false, sent: false, attempt: false },
      { autoBind: true },
    );
  }

  leave(): void {
    void this.form.leave(this.sent ? { refresh: 1 } : undefined);
  }

  async save(): Promise<void> {
    const { form, photo, table } = this;
    if (form.locked) return;
    if (!form.passes()) {
      toast.warning('¡Debe de completar la información requerida!');
      return;
    }
    const { company_index, ...values } = form.values;
    const company = storedCompanies()[company_index ?? 0];
    this.sent = true;
    const saved = await form.save({
      title: 'Guardando mesa',
      send: () =>
        this.attempt.save(
          table?.id ?? 0,
          async () => idsNamed(await allTables(company.id), values.name),
          (id) =>
            addTable({ ...values, id, photo_url: photo.quoted, company_id: company.id, old_photo: photo.old_photo }),
        ),
      saved: (id) => whole(id) > 0,
      refused: () => toast.danger('¡Error al guardar la mesa!', 'Intente nuevamente'),
    });
    if (saved === undefined) return;
    toast.success('¡Mesa guardada correctamente!');
    router.back({ refresh: 1 });
  }
}
