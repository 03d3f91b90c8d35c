import { makeAutoObservable } from 'mobx';
import { asList } from '../api/answers';
import type { InstallationOrderSummary } from '../api/installation';
import { getDate, getStartDate } from '../core/dates';
import { PagedList } from '../core/PagedList';
import { getPermission } from '../core/session';
import { toast } from '../platform/dialogs';
import { orderService, technician } from './orderService';

const ITEMS = 50;

/** What a technician has installed in a span of days; whoever may see all orders gets those of every technician. */
export class InstallationOrders {
  readonly list = new PagedList<InstallationOrderSummary, { start_date: string; end_date: string }>({
    items: ITEMS,
    filter: { start_date: getStartDate(), end_date: getDate() },
    load: async (search, page, { start_date, end_date }) => {
      const created_by = getPermission('seeinstalationorder') ? '' : technician();
      return asList(await orderService().getOrders(search, page, ITEMS, created_by, start_date, end_date));
    },
    onLastPage: () => toast.note('¡Advertencia!', '¡No hay mas órdenes que mostrar!'),
  });

  constructor() {
    makeAutoObservable(this, { list: false }, { autoBind: true });
  }

  setStartDate(start_date: string): void {
    void this.list.choose({ start_date });
  }

  setEndDate(end_date: string): void {
    void this.list.choose({ end_date });
  }
}
