import { makeAutoObservable, observableRef, observableStruct, runInAction } from 'mobx';
import { asRecord, isSet, whole } from '../api/answers';
import {
  type Badges,
  type DocumentLists,
  type DocumentRow,
  type Lounge,
  type PosIndexData,
  type PosUpdateData,
  updatePos,
} from '../api/pos';
import { AppConfig, Edition } from '../core/config';
import type { Sale } from '../sale/Sale';
import { PRODUCTS, posTabs } from './tabs';

const EVERY = 5000;
/** Rows of one page of tables or take-away orders. */
const ROWS = 15;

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
  lounges: Lounge[] | null = null;
  loungeIndex = 0;
  /** Pages that were opened; a refresh keeps them. */
  pages = 1;
  private timer: ReturnType<typeof setInterval> | undefined;
  private asking = false;

  constructor(private readonly sale: Sale) {
    makeAutoObservable<this, 'sale' | 'timer' | 'asking'>(
      this,
      {
        // Most refreshes bring what is there already: nothing is drawn again then.
        badges: observableStruct,
        rows: observableStruct,
        lounges: observableRef,
        sale: false,
        timer: false,
        asking: false,
      },
      { autoBind: true },
    );
  }

  start({ setting, lounges }: PosIndexData): void {
    const all = { id: 0, name: 'Todas', company_id: this.sale.company.id };
    this.lounges = isSet(setting.show_table_grid) || !lounges?.length ? lounges : [all, ...lounges];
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
    this.loungeIndex = 0;
    this.reload();
  }

  /** 0 stands for all of them. */
  private get lounge(): number {
    return AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT ? (this.lounges?.[this.loungeIndex]?.id ?? 0) : 0;
  }

  selectLounge(index: number): void {
    if (index === this.loungeIndex) return;
    this.loungeIndex = index;
    this.reload();
  }

  /** "Ver más". */
  showMore(): void {
    this.pages += 1;
    void this.refresh(true);
  }

  reload(): void {
    this.rows = null;
    this.pages = 1;
    void this.refresh(true);
  }

  /** Silent: a failure changes nothing and the next tick tries again. */
  async refresh(now = false): Promise<void> {
    if (!this.sale.setting || (this.asking && !now)) return;
    this.asking = true;
    const { tab, search, lounge } = this;
    try {
      const answer = asRecord<PosUpdateData>(await updatePos(tab, search, this.sale.company.id, lounge));
      const current = search === this.search && lounge === this.lounge;
      if (this.timer) runInAction(() => this.take(answer, current));
    } catch {
      // Nobody asked for this refresh, so nobody is told.
    } finally {
      this.asking = false;
    }
  }

  private take(answer: PosUpdateData, current: boolean): void {
    this.badges = answer.badges;
    const list = posTabs().find(({ id }) => id === this.tab)?.list;
    if (!list || !current || whole(answer.tab_selected) !== this.tab) return;
    this.rows = this.opened(list, answer[list]) ?? [];
  }

  /** Long lists come whole and are shown as far as the cashier has opened them. */
  private opened(list: keyof DocumentLists, rows: DocumentRow[] | null): DocumentRow[] | null {
    const paged = list === 'take_away' || (list === 'tables' && !isSet(this.sale.setting?.show_table_grid));
    return paged && rows ? rows.slice(0, ROWS * this.pages) : rows;
  }
}
