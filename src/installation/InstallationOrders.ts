import { makeAutoObservable } from 'mobx';
import { asList, isSet } from '../api/answers';
import type { InstallationOrderSummary } from '../api/installation';
import { getDate, getStartDate } from '../core/dates';
import { PagedList } from '../core/PagedList';
import type { SceneReturns } from '../core/scenes';
import { getPermission } from '../core/session';
import { toast } from '../platform/dialogs';
import { orderService, PAGE, plans, technician } from './orderService';

/** What a technician has installed in a span of days; whoever may see all orders gets those of every technician. */
export class InstallationOrders {
  readonly list = new PagedList<InstallationOrderSummary, { start_date: string; end_date: string }>({
    items: PAGE,
    filter: { start_date: getStartDate(), end_date: getDate() },
    load: async (search, page, { start_date, end_date }) => {
      const created_by = getPermission('seeinstalationorder') ? '' : technician();
      return asList(await orderService().getOrders(search, page, PAGE, created_by, start_date, end_date));
    },
    onLastPage: () => toast.note('¡Advertencia!', '¡No hay mas órdenes que mostrar!'),
  });

  private today = getDate();

  constructor() {
    makeAutoObservable<this, 'today'>(this, { list: false, today: false }, { autoBind: true });
  }

  async start(): Promise<void> {
    if (await this.list.start()) await plans.start();
  }

  /** What was just saved is of today, and this home may have been opened yesterday. */
  returned({ refresh }: SceneReturns['home']): void {
    if (!isSet(refresh)) return;
    const { list, today } = this;
    this.today = getDate();
    if (list.filter.end_date === today) list.filter = { ...list.filter, end_date: this.today };
    void list.restart();
  }

  setStartDate(start_date: string): void {
    void this.list.choose({ start_date });
  }

  setEndDate(end_date: string): void {
    void this.list.choose({ end_date });
  }
}
