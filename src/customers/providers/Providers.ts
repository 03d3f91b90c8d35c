/*
 * Loads the providers of one company page by page, and opens, makes or deletes one. The first load
 * also fetches the companies, on which the later ones depend: the filter holds only a position in
 * that list, and its id is looked up for each page. Editing hands the companies and the position
 * to the form, which can then return to the same list.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { asList, asRecord, whole } from '../../api/answers';
import { deleteProvider, getProviderCompanies, getProviderPage, type Provider } from '../../api/provider';
import type { Company } from '../../api/session';
import { askAndChange, deletion, showChange } from '../../core/change';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { toast } from '../../platform/dialogs';
import { currentProvider } from './findProviders';

/** The providers of one company, among those that the back end names. */
export class Providers {
  companies: Company[] = [];
  readonly list: PagedList<Provider, { company_index: number }>;

  constructor(company_index = 0) {
    this.list = new PagedList({
      items: 50,
      filter: { company_index },
      load: (search, page, filter) => this.load(search, page, filter.company_index),
      onLastPage: () => toast.note('¡No hay mas proveedores que mostrar!'),
      tellsFirstPage: true,
    });
    makeAutoObservable(this, { companies: observableRef, list: false }, { autoBind: true });
  }

  private async load(search: string, page: number, company_index: number): Promise<Provider[]> {
    // A failed request leaves `companies` empty, so the next load asks again. The answer brings
    // providers as well, but they are used only without a search and for index 0; otherwise the
    // page is requested separately.
    if (!this.companies.length) {
      const { companies, providers } = asRecord<Awaited<ReturnType<typeof getProviderCompanies>>>(
        await getProviderCompanies(),
      );
      this.setCompanies(asList(companies));
      if (!search && company_index === 0) return asList(providers);
    }
    return asList(await getProviderPage(search, this.companies[company_index].id, page));
  }

  /**
   * An action of its own, because code after an `await` no longer runs inside the action that
   * started it.
   */
  private setCompanies(companies: Company[]): void {
    this.companies = companies;
  }

  /** The form puts a new list in its place when it closes. */
  edit(provider: Provider | null): void {
    const { companies, list } = this;
    router.replace('addProvider', { provider, companies, company_index: list.filter.company_index });
  }

  async deleteProvider(provider: Provider): Promise<void> {
    const { id, photo_url } = provider;
    // Looks in all companies, not just the shown one, to tell whether the provider still exists.
    const has = async () => !!(await currentProvider(provider, this.companies));
    const answer = await askAndChange(
      { title: '¿Esta seguro de eliminar la empresa?' },
      {
        wait: 'Eliminado el proveedor',
        // Only an answer of 1 counts as deleted. A missing picture is passed as empty text.
        send: () =>
          deletion({ has }, provider, async () => ({
            state: whole(await deleteProvider(id, photo_url ?? '')) === 1,
          })),
      },
    );
    showChange(this.list, answer, undefined, {
      done: '¡Proveedor eliminado con exito!',
      refused: '¡Error al eliminar el proveedor!',
    });
  }
}
