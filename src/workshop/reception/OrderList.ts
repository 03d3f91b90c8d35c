import { makeAutoObservable } from 'mobx';
import { asList, asRecord, whole } from '../../api/answers';
import type { Company } from '../../api/session';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import { getRepairOrders } from '../../api/workshop/orders';
import type { RepairOrder, RepairOrderListItem } from '../../api/workshop/records';
import type { Page } from '../../api/workshop/request';
import { change } from '../../core/change';
import { PagedList } from '../../core/PagedList';
import { storedCompanies } from '../../core/session';
import { toast } from '../../platform/dialogs';
import { isUpdateStep, openOrder } from '../order';
import { VehicleIntake } from './VehicleIntake';

/** Workshop and car wash list their orders and take vehicles in alike; this is how they differ. */
export interface Trade {
  is_carwash: number;
  /** Opens the reception of a vehicle. */
  receive: (order: RepairOrder, company: Company) => void;
  /** Opens an order whose vehicle was received. */
  summarize: (order: RepairOrder) => void;
}

interface Filter {
  company_index: number;
  status_id: number;
}

/** Steps at which a vehicle is still being received; any other than these and the received ones opens nothing. */
const LAST_RECEPTION_STEP = Is.STEP_SELECT_CLIENT;

/** The orders of a company in one state, and the way into each. */
export class OrderList {
  readonly list: PagedList<RepairOrderListItem, Filter>;
  readonly intake: VehicleIntake;

  constructor(
    readonly trade: Trade,
    /** Vehicles are taken in on the list of orders in progress alone. */
    readonly status_id: number,
  ) {
    this.list = new PagedList({
      items: Is.ITEM_PER_PAGE,
      filter: { company_index: 0, status_id },
      load: async (search, page, filter) => {
        const company = storedCompanies()[filter.company_index];
        const answer = await getRepairOrders(search, company.id, page, filter.status_id, trade.is_carwash);
        return asList<RepairOrderListItem>(asRecord<Page<RepairOrderListItem>>(answer).result);
      },
      onLastPage: () => toast.note('¡No hay mas ordenes que mostrar!'),
    });
    this.intake = new VehicleIntake(
      trade.is_carwash,
      (id) => void this.openNew(id),
      () => void this.list.start(),
    );
    makeAutoObservable(this, { list: false, intake: false, trade: false }, { autoBind: true });
  }

  get company(): Company {
    return storedCompanies()[this.list.filter.company_index];
  }

  get showsCancelled(): boolean {
    return this.list.filter.status_id === Is.ORDER_STATUS_CANCELLED;
  }

  toggleCancelled(): void {
    const status_id = this.showsCancelled ? Is.ORDER_STATUS_FINISHED : Is.ORDER_STATUS_CANCELLED;
    void this.list.choose({ status_id });
  }

  addVehicle(): void {
    this.intake.open(this.company.id);
  }

  /** A tap on an order goes on where its vehicle stands. */
  open(id: number): Promise<boolean> {
    return this.fetch(id, (order, company) => {
      const step = whole(order.current_step);
      if (!isUpdateStep(step)) this.trade.summarize(order);
      else if (step >= 0 && step <= LAST_RECEPTION_STEP) this.trade.receive(order, company);
    });
  }

  /** The reception can be looked at and corrected later, too. */
  openReception(id: number): Promise<boolean> {
    return this.fetch(id, this.trade.receive);
  }

  /** Where the new order does not open, it must at least stand in the list, or the vehicle would be taken in again. */
  private async openNew(id: number): Promise<void> {
    if (!(await this.open(id))) await this.list.start();
  }

  /** False when it did not come, which has been told. */
  private async fetch(id: number, show: (order: RepairOrder, company: Company) => void): Promise<boolean> {
    const { company } = this;
    const order = await change({
      wait: 'Cargando Datos',
      note: 'Espere por favor...',
      send: () => openOrder(company.id, id),
    });
    if (!order) return false;
    this.intake.forget();
    if (whole(order.status_id) !== Is.ORDER_STATUS_FINISHED) {
      show(order, company);
      return true;
    }
    toast.warning('Orden finalizada!');
    // It was billed after the list had come.
    if (this.list.filter.status_id === Is.ORDER_STATUS_PENDING) void this.list.start();
    return true;
  }
}
