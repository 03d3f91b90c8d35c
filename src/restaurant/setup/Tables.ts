import { makeAutoObservable } from 'mobx';
import { asList } from '../../api/answers';
import { deleteTable, getTables, type TableRow } from '../../api/table';
import { askAndChange, showChange } from '../../core/change';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { storedCompanies } from '../../core/session';

/** Rows that the back end sends at once. */
export const PAGE = 50;

/** The tables of one company, as they are set up. */
export class Tables {
  readonly list = new PagedList<TableRow, { company_index: number }>({
    items: PAGE,
    filter: { company_index: 0 },
    load: async (_search, page, { company_index }) =>
      asList<TableRow>(await getTables(storedCompanies()[company_index].id, page)),
  });

  constructor() {
    makeAutoObservable(this, { list: false }, { autoBind: true });
  }

  add(): void {
    router.open('addTable', { table: null });
  }

  edit(table: TableRow): void {
    router.open('addTable', { table });
  }

  async remove({ id, photo_url }: TableRow): Promise<void> {
    const company = storedCompanies()[this.list.filter.company_index];
    const answer = await askAndChange(
      { title: '¿Esta seguro de eliminar la mesa?' },
      { wait: 'Eliminando Mesa', send: () => deleteTable(company.id, id, photo_url ?? '') },
    );
    showChange(this.list, answer, answer?.tables, {
      done: '¡Mesa eliminada correctamente!',
      refused: '¡Error al eliminar la mesa!',
    });
  }
}
