/*
 * Reads a company's proformas page by page from the local store and carries out what a row's menu
 * offers. Voiding asks first, then reports success to the owner and reloads the list, whereas
 * viewing and printing leave the list as it is.
 */
import { makeAutoObservable } from 'mobx';
import { askAndChange } from '../../core/change';
import { PagedList } from '../../core/PagedList';
import { toast } from '../../platform/dialogs';
import { voidProform } from '../store/documents';
import { store } from '../store/store';
import type { Row } from '../store/tables';
import { showDocument } from '../ticket/detail';
import { PROFORM, printDocument } from '../ticket/print';

export type Proform = Row<'proform'>;

const PAGE = 50;
const INITIAL = { show_payed: false, show_deleted: false };

/** The proformas that were made on this device for a company, the latest first. */
export class Proforms {
  readonly list: PagedList<Proform, typeof INITIAL>;

  constructor(
    company_id: number,
    private readonly voided: (id: number) => void = () => undefined,
  ) {
    this.list = new PagedList({
      items: PAGE,
      filter: INITIAL,
      // The flags only add or drop fixed conditions; values are bound as parameters. Pages count
      // from 0, so page 2 skips 2 * 50 = 100 rows.
      load: (_search, page, { show_payed, show_deleted }) =>
        store.all(
          `SELECT * FROM proform WHERE company_id = ? ${show_deleted ? '' : 'AND is_active = 1'}
           ${show_payed ? '' : 'AND is_paid = 0'} ORDER BY id DESC LIMIT ? OFFSET ?`,
          [company_id, PAGE, page * PAGE],
        ),
    });
    makeAutoObservable<this, 'voided'>(this, { list: false, voided: false }, { autoBind: true });
  }

  view({ id }: Proform): void {
    void showDocument('proform', id);
  }

  print({ id }: Proform): void {
    void printDocument('proform', id, PROFORM);
  }

  async void({ id }: Proform): Promise<void> {
    const changed = await askAndChange(
      {
        title: '¿Esta seguro de anular la proforma?',
        message: 'Si la proforma es eliminada no podrá ser facturada',
        action: 'Anular',
      },
      { wait: 'Anulando proforma', send: () => voidProform(id) },
    );
    // With undefined nothing is reported or reloaded. False means it could no longer be voided:
    // that warns, and still reloads, because the row shown may be out of date.
    if (changed === undefined) return;
    if (changed) this.voided(id);
    else toast.warning('¡La proforma ya no se puede anular!');
    await this.list.start();
  }
}
