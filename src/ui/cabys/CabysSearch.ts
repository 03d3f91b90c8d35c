import { makeAutoObservable, observableRef } from 'mobx';
import { asList } from '../../api/answers';
import { type CabysEntry, getCabysCode } from '../../api/cabys';
import type { CabysItem } from '../../api/pos';
import { PagedList } from '../../core/PagedList';
import { toast } from '../../platform/dialogs';

/** Entries on a full page. */
const ITEMS = 30;

/** Finds a code in the national catalogue of goods and services. */
export class CabysSearch {
  readonly codes = new PagedList<CabysEntry>({
    items: ITEMS,
    load: async (search, page) => asList(await getCabysCode(search, page)),
    onLastPage: () => toast.note('¡Advertencia!', '¡No hay mas códigos que mostrar!'),
  });
  /** The entry whose categories are shown. */
  item: CabysEntry | null = null;

  constructor() {
    makeAutoObservable(this, { codes: false, item: observableRef }, { autoBind: true });
  }

  showCategories(item: CabysEntry): void {
    this.item = item;
  }

  hideCategories(): void {
    this.item = null;
  }
}

export type CabysAnswer = (cabys: CabysItem | null) => void;

/** A scene answers and closes once, also for a double tap. */
export function once(answer: CabysAnswer): CabysAnswer {
  let open = true;
  return (cabys) => {
    if (open) answer(cabys);
    open = false;
  };
}
