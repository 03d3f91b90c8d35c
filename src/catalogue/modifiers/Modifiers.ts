/*
 * Shows the add-on groups of the company chosen in the filter, opens one for editing and deletes
 * one after a question. The rows live in the paged list, which takes part in the deletion and is
 * then loaded again.
 */
import { makeAutoObservable } from 'mobx';
import { asList, isDone } from '../../api/answers';
import { deleteModifier, getModifiers, type ModifierRow } from '../../api/modifier';
import { askAndChange, deletion } from '../../core/change';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { storedCompanies } from '../../core/session';
import { toast } from '../../platform/dialogs';

/** The groups of add-ons of one of the person's companies. */
export class Modifiers {
  readonly list = new PagedList<ModifierRow, { company_index: number }>({
    filter: { company_index: 0 },
    // company_index is a position in storedCompanies, not an id. Search text and page go unused.
    load: async (_search, _page, { company_index }) =>
      asList<ModifierRow>(await getModifiers('', storedCompanies()[company_index].id)),
  });

  constructor() {
    makeAutoObservable(this, { list: false }, { autoBind: true });
  }

  open(modifier: ModifierRow | null): void {
    router.open('addModifier', { modifier });
  }

  async deleteModifier(modifier: ModifierRow): Promise<void> {
    const answer = await askAndChange(
      { title: '¿Esta seguro de eliminar el aditivo?' },
      {
        wait: 'Eliminado aditivo',
        send: () => deletion(this.list, modifier, async () => ({ state: isDone(await deleteModifier(modifier.id)) })),
      },
    );
    if (!answer) return;
    // Loads again after a refusal too, so that the rows are the stored ones by the time the error
    // is shown.
    await this.list.start();
    if (!isDone(answer.state)) toast.danger('¡Error al eliminar el aditivo!', 'Intente nuevamente');
  }
}
