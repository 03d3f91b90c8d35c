import { makeAutoObservable } from 'mobx';
import { asList, whole } from '../../api/answers';
import { deleteCompany, getCompanies } from '../../api/company';
import type { Company as CompanyRecord } from '../../api/session';
import { askAndChange, deletion, showChange } from '../../core/change';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { storedCompanies } from '../../core/session';
import { textOf } from '../../core/shown';
import { preferences } from '../../platform/preferences';
import { Company, company } from './words';

const ITEMS = 50;

/** The companies that the person works for, as the back end has them. */
export class Companies {
  readonly list = new PagedList<CompanyRecord>({
    items: ITEMS,
    load: async (search, page) => asList<CompanyRecord>(await getCompanies(search, page)),
  });

  constructor() {
    makeAutoObservable(this, { list: false }, { autoBind: true });
  }

  /** The keyboard's search key. */
  searchCompanies(): void {
    void this.list.restart();
  }

  add(): void {
    router.replace('addCompany', { company: null });
  }

  edit(chosen: CompanyRecord): void {
    router.replace('addCompany', { company: chosen });
  }

  async remove(chosen: CompanyRecord): Promise<void> {
    const { id, name } = chosen;
    const answer = await askAndChange(
      { title: `¿Está seguro de eliminar ${textOf(name).trim() || `la ${company()}`}?` },
      { wait: `Eliminado ${company()}`, send: () => deletion(this.list, chosen, () => deleteCompany(id, '', 0)) },
    );
    const rows = answer?.companies;
    const deleted = showChange(this.list, answer, rows, {
      done: `¡${Company()} eliminada con éxito!`,
      refused: `¡Error al eliminar la ${company()}!`,
    });
    if (!deleted) return;
    // A full page may not be all: the others must stay in every chooser.
    const left = storedCompanies().filter((stored) => whole(stored.id) !== whole(id));
    preferences.set({ companies: Array.isArray(rows) && rows.length < ITEMS ? rows : left });
  }
}
