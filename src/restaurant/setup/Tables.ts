/*
 * Loads the tables of the chosen company page by page and opens or removes one of them. The list
 * and allTables share pageOf and PAGE, so both count pages alike. Removing asks the user first and
 * then shows the tables from the answer.
 */
import { makeAutoObservable } from 'mobx';
import { asList, whole } from '../../api/answers';
import { deleteTable, getTables, type TableRow } from '../../api/table';
import { askAndChange, deletion, showChange } from '../../core/change';
import { everyPage } from '../../core/everyPage';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { storedCompanies } from '../../core/session';

/** Rows that the back end sends at once. */
const PAGE = 50;

const pageOf = async (company_id: number, page: number): Promise<TableRow[]> =>
  asList<TableRow>(await getTables(company_id, page));

/**
 * Collects all pages where a single one isn't enough, as when a table is looked up by its id.
 */
export const allTables = (company_id: number): Promise<TableRow[]> =>
  everyPage((page) => pageOf(company_id, page), PAGE);

/** The tables of one company, as they are set up. */
export class Tables {
  readonly list = new PagedList<TableRow, { company_index: number }>({
    items: PAGE,
    filter: { company_index: 0 },
    // The filter holds a position among the stored companies, so the id is looked up at each load.
    load: (_search, page, { company_index }) => pageOf(storedCompanies()[company_index].id, page),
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

  async remove(table: TableRow): Promise<void> {
    // Fixed before the question is asked: the check and the deletion below must concern the same
    // company.
    const company = storedCompanies()[this.list.filter.company_index];
    // The list can't be searched, and may be longer than its first page.
    const has = async () => (await allTables(company.id)).some(({ id }) => whole(id) === whole(table.id));
    const answer = await askAndChange(
      { title: '¿Esta seguro de eliminar la mesa?' },
      {
        wait: 'Eliminando Mesa',
        // The check takes the place of the list here. Ids are compared as whole numbers, so "12"
        // and 12 are the same table.
        send: () => deletion({ has }, table, () => deleteTable(company.id, table.id, table.photo_url ?? '')),
      },
    );
    showChange(this.list, answer, answer?.tables, {
      done: '¡Mesa eliminada correctamente!',
      refused: '¡Error al eliminar la mesa!',
    });
  }
}
