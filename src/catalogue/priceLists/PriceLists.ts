/*
 * Shows the price lists of one company, and lets a person add, edit, switch on or off and delete
 * them. The filter holds a position in companies, which the first load fills, so that load has to
 * come before an editor is opened or a request names a company. Editing happens in a
 * PriceListEditor that reports back through saved. A switch or a deletion asks first and then
 * takes the new rows from the answer. When an answer stays away, the lists are loaded again,
 * because the change may have been made.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { asList, asRecord, isSet, whole } from '../../api/answers';
import {
  activatePriceList,
  deletePriceList,
  getPriceList,
  getPriceListIndex,
  type PriceListRow,
} from '../../api/priceList';
import type { Company } from '../../api/session';
import { askAndChange, deletion, showChange } from '../../core/change';
import { reportFailure } from '../../core/failure';
import { PagedList } from '../../core/PagedList';
import { getPermission } from '../../core/session';
import { toast } from '../../platform/dialogs';
import { PriceListEditor } from './PriceListEditor';

/** The price lists of one company, among those that the back end names. */
export class PriceLists {
  /**
   * Filled by the first load and kept from then on. Positions in the filter and in the editor
   * point into this array, so its order matters.
   */
  companies: Company[] = [];
  readonly list: PagedList<PriceListRow, { company_index: number }>;
  /** The one being written, in the panel over the list. */
  editor: PriceListEditor | null = null;

  constructor() {
    this.list = new PagedList({
      filter: { company_index: 0 },
      load: (_search, _page, { company_index }) => this.load(company_index),
    });
    // The companies and the editor are watched by reference, as they are replaced whole. autoBind
    // lets saved be handed to the editor as a plain function.
    makeAutoObservable(this, { companies: observableRef, list: false, editor: observableRef }, { autoBind: true });
  }

  private async load(company_index: number): Promise<PriceListRow[]> {
    // The index request brings companies and lists in one answer. Once the companies are known,
    // the lists of the chosen one are asked for alone.
    if (this.companies.length) return asList(await getPriceList(this.companies[company_index].id));
    const { companies, list } = asRecord<Awaited<ReturnType<typeof getPriceListIndex>>>(await getPriceListIndex());
    this.setCompanies(asList(companies));
    return asList(list);
  }

  /**
   * A method of its own because load gets here after an await, where MobX no longer counts the
   * code as part of an action.
   */
  private setCompanies(companies: Company[]): void {
    this.companies = companies;
  }

  private get company(): Company {
    return this.companies[this.list.filter.company_index];
  }

  add(): void {
    this.open(null);
  }

  edit(list: PriceListRow): void {
    if (getPermission('editproductpricelist')) this.open(list);
    else toast.warning('¡No tiene permisos para editar la lista de precios!', '', 2000);
  }

  private open(list: PriceListRow | null): void {
    this.editor = new PriceListEditor(this.companies, list, this.saved);
  }

  /** A save without an answer may have changed the lists. */
  close(): void {
    // Kept aside because inDoubt is read after the editor is gone. While the form is locked,
    // closing does nothing.
    const form = this.editor?.form;
    if (form?.locked) return;
    this.editor = null;
    if (form?.inDoubt) void this.list.start();
  }

  /** The lists are those of the company that the saved one belongs to, whichever was shown before. */
  private saved(company_index: number, list: PriceListRow[] | undefined): void {
    this.editor = null;
    if (!Array.isArray(list)) return void this.list.choose({ company_index });
    // The filter moves before the rows do, since activate and remove take their company from it.
    // With the rows at hand no further request is needed.
    this.list.filter = { company_index };
    this.list.replace(list);
  }

  async activate({ id, is_enable }: PriceListRow): Promise<void> {
    // The state of the row that was tapped. What is wanted is its opposite, and that stays the aim
    // however often the change is tried.
    const active = isSet(is_enable);
    const answer = await askAndChange(
      {
        title: `¿Esta seguro de ${active ? 'desactivar' : 'activar'} la lista de precios?`,
        message: active ? 'Si la desactiva ya no podrá ser utilizada para facturar' : '',
        action: active ? 'Desactivar' : 'Activar',
      },
      {
        wait: `${active ? 'Desactivando' : 'Activando'} lista de precios`,
        send: () => this.turn(id, !active),
        // Without an answer it may have turned all the same.
        failed: (error) => {
          reportFailure(error);
          void this.list.start();
        },
      },
    );
    showChange(this.list, answer, answer?.list, {
      done: '¡Cambio realizado correctamente!',
      refused: '¡Error al realizar el cambio!',
      duration: 2000,
    });
  }

  /** The request turns a list over, whatever it is: one that an earlier try has changed must not go back. */
  private async turn(id: number, on: boolean): ReturnType<typeof activatePriceList> {
    const list = asList<PriceListRow>(await getPriceList(this.company.id));
    const row = list.find((other) => whole(other.id) === whole(id));
    // Say a list was switched off but the answer got lost: the next try wants it off, reads 0 and
    // reports success with the rows just read. A row that is not found goes to the request, which
    // leaves the answer to the back end.
    return row && isSet(row.is_enable) === on ? { state: 1, list } : activatePriceList(this.company.id, id);
  }

  async remove(list: PriceListRow): Promise<void> {
    // Checked before the question, so that nobody confirms a deletion that is then denied.
    if (!getPermission('deleteproductpricelist')) {
      toast.warning('¡No tiene permisos para eliminar la lista de precios!', '', 2000);
      return;
    }
    const answer = await askAndChange(
      {
        title: '¿Esta seguro de eliminar la lista de precios?',
        message: 'Si la elimina ya no podrá ser utilizada para facturar',
      },
      {
        wait: 'Eliminando lista',
        send: () => deletion(this.list, list, () => deletePriceList(this.company.id, list.id)),
      },
    );
    showChange(this.list, answer, answer?.list, {
      done: '¡Lista eliminada con éxito!',
      refused: '¡Error eliminar la lista!',
      duration: 2000,
    });
  }
}
