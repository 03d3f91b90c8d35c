/*
 * Loads the lounges of the chosen company and starts what can be done with them. Adding and
 * editing open the same screen, with null or with the row; removing asks first, then updates the
 * list from the answer.
 */
import { makeAutoObservable } from 'mobx';
import { asList } from '../../api/answers';
import { deleteLounge, getLounges, type LoungeRow } from '../../api/lounge';
import { askAndChange, deletion, showChange } from '../../core/change';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { storedCompanies } from '../../core/session';

/** The rooms of one company's restaurant. */
export class Lounges {
  readonly list = new PagedList<LoungeRow, { company_index: number }>({
    filter: { company_index: 0 },
    // Search text and page are ignored, as one answer brings the company's lounges.
    load: async (_search, _page, { company_index }) =>
      asList<LoungeRow>(await getLounges(storedCompanies()[company_index].id)),
  });

  constructor() {
    // The methods are bound because the screen hands add over without its object.
    makeAutoObservable(this, { list: false }, { autoBind: true });
  }

  add(): void {
    router.open('addLounge', { lounge: null });
  }

  edit(lounge: LoungeRow): void {
    router.open('addLounge', { lounge });
  }

  async remove(lounge: LoungeRow): Promise<void> {
    // Taken before the question, so that it stays the company whose list the row was tapped in.
    const company = storedCompanies()[this.list.filter.company_index];
    const answer = await askAndChange(
      { title: '¿Esta seguro de eliminar el salón?' },
      { wait: 'Eliminado salón', send: () => deletion(this.list, lounge, () => deleteLounge(lounge.id, company.id)) },
    );
    // There may be no answer, so its lounges are read with care for undefined.
    showChange(this.list, answer, answer?.lounges, {
      done: '¡Salón eliminado con éxito!',
      refused: '¡Error al eliminar el salón!',
    });
  }
}
