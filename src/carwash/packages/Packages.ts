/*
 * Lists a company's packages of one service type, opens them for editing and deletes them. The
 * company is held in the list's filter as an index into the stored companies, and both loading and
 * opening look its id up there. `showRemoved` is shared with the package editor, which deletes
 * sub-services in the same way.
 */
import { makeAutoObservable } from 'mobx';
import { refuseReport } from '../../api/answers';
import { deleteService } from '../../api/workshop/packages';
import type { ServicePackage } from '../../api/workshop/records';
import { ITEM_PER_PAGE } from '../../api/workshop/request';
import { change } from '../../core/change';
import { reportFailure } from '../../core/failure';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { storedCompanies } from '../../core/session';
import { noMore, packagesOf, searchedPage } from './menu';

/** What a company offers for the vehicles that come to it. */
export class Packages {
  readonly list: PagedList<ServicePackage, { company_index: number }>;

  constructor(private readonly service_type: number) {
    this.list = new PagedList({
      items: ITEM_PER_PAGE,
      filter: { company_index: 0 },
      // The company is looked up at each load, so another `company_index` takes effect without a
      // new list.
      load: (search, page, { company_index }) =>
        searchedPage(packagesOf(storedCompanies()[company_index].id, service_type), search, page),
      onLastPage: noMore,
    });
    makeAutoObservable<this, 'service_type'>(this, { list: false, service_type: false }, { autoBind: true });
  }

  add(): void {
    // Id 0 is what the editor takes for a package that has yet to be stored.
    this.open({ id: 0, name: '', service_type_id: this.service_type, company_items: [], value: '' });
  }

  open(service: ServicePackage): void {
    const { id: company_id } = storedCompanies()[this.list.filter.company_index];
    router.open('serviceItemSetting', { service, company_id, service_type: this.service_type });
  }

  async remove({ id }: ServicePackage): Promise<void> {
    const sent = await change({ wait: 'Eliminando paquete', send: async () => refuseReport(await deleteService(id)) });
    await showRemoved(this.list, id, sent);
  }
}

/** After a deletion, whose answer says nothing: the pages have moved up, and the list itself tells whether it is gone. */
export async function showRemoved<Row extends { id: number }>(
  list: Pick<PagedList<Row>, 'start' | 'rows'>,
  id: number,
  sent: true | undefined,
): Promise<void> {
  // The list has to load first: the old rows still hold the id, and a deletion that worked would
  // be reported as failed.
  if (sent && (await list.start()) && list.rows?.some((row) => row.id === id)) reportFailure(undefined);
}
