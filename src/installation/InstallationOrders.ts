/*
 * Keeps the paged list of installation orders for a span of days and passes changes of its filter
 * on to it. `start` loads the list and then the plans, `returned` restarts it on request, and the
 * setters choose new days. One private flag lets the end of the span move along with the calendar.
 */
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
    // A home opened on the 5th asks up to the 6th when renewed a day later, unless another end was
    // chosen.
    renewed: (filter) => (this.endsToday ? { ...filter, end_date: getDate() } : filter),
    onLastPage: () => toast.note('¡Advertencia!', '¡No hay mas órdenes que mostrar!'),
  });

  /** Until somebody chooses another day: this home stays open for days. */
  private endsToday = true;

  constructor() {
    makeAutoObservable<this, 'endsToday'>(this, { list: false, endsToday: false }, { autoBind: true });
  }

  async start(): Promise<void> {
    // The plans wait for the list and are skipped if its start reports no success.
    if (await this.list.start()) await plans.start();
  }

  returned({ refresh }: SceneReturns['home']): void {
    if (isSet(refresh)) void this.list.restart();
  }

  setStartDate(start_date: string): void {
    void this.list.choose({ start_date });
  }

  setEndDate(end_date: string): void {
    // Set before `choose`, so that a renewal it sets off finds the new state; picking today again
    // lets the end move once more.
    this.endsToday = end_date === getDate();
    void this.list.choose({ end_date });
  }
}
