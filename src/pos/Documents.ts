import { makeAutoObservable, observableStruct, runInAction } from 'mobx';
import { asRecord, whole } from '../api/answers';
import { type Badges, type DocumentRow, type PosUpdateData, updatePos } from '../api/pos';
import type { RestaurantTable, TakeAwayOrder } from '../api/table';
import { reportFailure } from '../core/failure';
import type { OpenOrders } from '../restaurant/tables/OpenOrders';
import type { Sale } from '../sale/Sale';
import type { KindName } from './documents/DocumentLoader';
import { KINDS } from './documents/kinds';
import { PRODUCTS, posTabs, TABLES, TAKE_AWAY } from './tabs';

const EVERY = 5000;

const NO_BADGES: Badges = {
  orders_badge: 0,
  tables_badge: 0,
  take_away_badge: 0,
  consultation_badge: 0,
  proforms_badge: 0,
  device_repair_badge: 0,
  repair_order_badge: 0,
};

/** The documents that wait to be billed: how many there are, and the list of the tab that is shown. */
export class Documents {
  tab = PRODUCTS;
  search = '';
  badges: Badges = NO_BADGES;
  /** Null until the tab's list has arrived. */
  rows: DocumentRow[] | null = null;
  /** The list was asked for in vain, and there is nothing to show. */
  failed = false;
  private timer: ReturnType<typeof setInterval> | undefined;
  private asking = false;
  /** Counts what the list was asked for and given: an answer from before the latest is out of date. */
  private version = 0;

  constructor(
    private readonly sale: Sale,
    /** The restaurant's own lists, which come in pages. */
    private readonly orders: OpenOrders,
  ) {
    makeAutoObservable<this, 'sale' | 'orders' | 'timer' | 'asking' | 'version'>(
      this,
      {
        // Most refreshes bring what is there already: nothing is drawn again then.
        badges: observableStruct,
        rows: observableStruct,
        sale: false,
        orders: false,
        timer: false,
        asking: false,
        version: false,
      },
      { autoBind: true },
    );
  }

  open(): void {
    this.timer = setInterval(() => void this.refresh(), EVERY);
  }

  close(): void {
    clearInterval(this.timer);
    this.timer = undefined;
  }

  show(tab: number): void {
    this.tab = tab;
    this.search = '';
    this.orders.selectFirst();
    this.reload();
  }

  reload(): void {
    this.rows = null;
    this.failed = false;
    if (this.tab === TABLES) this.orders.open(this.orders.tables, this.search);
    if (this.tab === TAKE_AWAY) this.orders.open(this.orders.takeAway, this.search);
    const { kind } = this;
    if (kind) void this.load(kind);
    else void this.refresh(true);
  }

  /** What the tab lists, unless it has lists of its own. */
  get kind(): KindName | undefined {
    const list = posTabs().find(({ id }) => id === this.tab)?.list;
    return list && list in KINDS ? (list as KindName) : undefined;
  }

  private async load(kind: KindName): Promise<void> {
    this.version += 1;
    const own = this.version;
    try {
      const rows = (await KINDS[kind].list(this.sale.company.id, this.search)) as DocumentRow[];
      if (own !== this.version) return;
      runInAction(() => (this.rows = rows));
      void this.count();
    } catch (error) {
      if (own === this.version) this.fail(error);
    }
  }

  /** Takes the list that the answer to a change brought; null when it brought none. */
  replace(rows: DocumentRow[] | null): void {
    this.version += 1;
    if (!rows) {
      this.reload();
      return;
    }
    this.rows = rows;
    void this.count();
  }

  /** What changed the list changed its number too. The products have no list that would come along once more. */
  private async count(): Promise<void> {
    await this.refresh(false, PRODUCTS);
  }

  /** Silent, unless somebody waits for the list: a failure changes nothing and the next tick tries again. */
  async refresh(now = false, tab = this.tab): Promise<void> {
    if (!this.sale.setting || (this.asking && !now)) return;
    this.asking = true;
    const { search, orders, version } = this;
    const own = tab === TABLES || tab === TAKE_AWAY;
    const choice = own ? orders.choice : { search, lounge: orders.lounge };
    try {
      const { company } = this.sale;
      const answer = asRecord<PosUpdateData>(await updatePos(tab, choice.search, company.id, choice.lounge), 'badges');
      if (!this.timer) return;
      runInAction(() => {
        this.badges = answer.badges;
        if (whole(answer.tab_selected) !== this.tab) return;
        if (own) {
          const { tables, take_away } = answer as unknown as Lists;
          orders.refresh(tab === TABLES ? tables : null, tab === TAKE_AWAY ? take_away : null, choice);
        } else if (search === this.search && version === this.version) this.take(answer);
      });
    } catch (error) {
      if (!now || own || !this.timer || tab !== this.tab || tab === PRODUCTS || this.rows) return;
      this.fail(error);
    } finally {
      this.asking = false;
    }
  }

  private take(answer: PosUpdateData): void {
    const list = posTabs().find(({ id }) => id === this.tab)?.list;
    if (list && answer[list] !== undefined) this.rows = answer[list] ?? [];
  }

  private fail(error: unknown): void {
    this.failed = true;
    reportFailure(error);
  }
}

interface Lists {
  tables: RestaurantTable[] | null;
  take_away: TakeAwayOrder[] | null;
}
