import { compareStructural, makeAutoObservable, observableStruct, reaction, runInAction } from 'mobx';
import { asList, asRecord, isSet, whole } from '../../api/answers';
import type { Lounge } from '../../api/pos';
import { getTableOrders, getTakeAwayOrders, type RestaurantTable, type TakeAwayOrder } from '../../api/table';
import { PagedList } from '../../core/PagedList';
import type { Sale } from '../../sale/Sale';

/** Rows of one page of the lists; the floor plan comes whole. */
const ROWS = 15;
const WHOLE_PLAN = 1000;

/** The rows of a list are chosen by it; a refresh that was asked for otherwise is of no use to them. */
export interface Choice {
  search: string;
  lounge: number;
}

/** The tables with their orders, room by room, and the orders to take away. */
export class OpenOrders {
  /** The company's rooms, as far as they are known. */
  private rooms: Lounge[] | null = null;
  /** Id of the chosen one; 0 stands for all of them, which only the list can show. */
  private room = 0;
  /** Occupied tables are shown too. */
  showsUsed = true;
  readonly tables: PagedList<RestaurantTable>;
  readonly takeAway: PagedList<TakeAwayOrder>;
  /** How far the plan of the room is scrolled: a waiter comes back to his own tables all evening. */
  readonly view = { x: 0, y: 0 };
  /** The search that was submitted last. */
  private searched = '';

  constructor(private readonly sale: Sale) {
    this.tables = new PagedList<RestaurantTable>({
      items: ROWS,
      load: (search, page) => this.loadTables(search, page),
    });
    this.takeAway = new PagedList<TakeAwayOrder>({
      items: ROWS,
      load: async (search, page) => asList<TakeAwayOrder>(await getTakeAwayOrders(search, sale.company.id, page)),
    });
    makeAutoObservable<this, 'sale' | 'searched' | 'rooms'>(
      this,
      { rooms: observableStruct, tables: false, takeAway: false, view: false, searched: false, sale: false },
      { autoBind: true },
    );
    // The plan has the tables of one room, the list a first page of them.
    reaction(
      () => this.isPlan,
      () => (this.tables.rows || this.tables.loading) && this.tables.restart(),
    );
  }

  /** The tables stand where they stand in the room; otherwise they are listed. */
  get isPlan(): boolean {
    return isSet(this.sale.setting?.show_table_grid);
  }

  /** Rows that moved from one page to the next while it was asked for stand there once. */
  get tableRows(): RestaurantTable[] | null {
    return unique(this.tables.rows);
  }

  get takeAwayRows(): TakeAwayOrder[] | null {
    return unique(this.takeAway.rows);
  }

  /** What can be chosen: the rooms, and in the list all of them together. */
  get lounges(): Lounge[] | null {
    const { rooms, isPlan, sale } = this;
    return isPlan || !rooms?.length ? rooms : [{ id: 0, name: 'Todas', company_id: sale.company.id }, ...rooms];
  }

  get loungeIndex(): number {
    return Math.max(0, this.lounges?.findIndex(({ id }) => whole(id) === this.room) ?? 0);
  }

  get lounge(): number {
    return whole(this.lounges?.[this.loungeIndex]?.id ?? 0);
  }

  setLounges(lounges: readonly Lounge[] | null): void {
    this.rooms = [...(lounges ?? [])];
  }

  private async loadTables(search: string, page: number): Promise<RestaurantTable[]> {
    const { lounge, isPlan, sale } = this;
    const answer = asRecord<{ tables: unknown; lounges: Lounge[] | null }>(
      await getTableOrders(search, sale.company.id, lounge, page, isPlan ? WHOLE_PLAN : ROWS),
    );
    const tables = asList<RestaurantTable>(answer.tables);
    this.setLounges(answer.lounges);
    // Without a known room all of them would lie over each other.
    if (isPlan && lounge === 0 && this.lounge !== 0) return this.loadTables(search, page);
    return tables;
  }

  get choice(): Choice {
    return { search: this.searched, lounge: this.lounge };
  }

  /** The tab was opened, or a search submitted in it: its list begins anew. */
  open(list: OpenOrders['tables'] | OpenOrders['takeAway'], search = ''): void {
    this.searched = search;
    list.search = search;
    void list.restart();
  }

  selectFirst(): void {
    this.enter(0);
  }

  private enter(room: number): void {
    if (room === this.room) return;
    this.room = room;
    Object.assign(this.view, { x: 0, y: 0 });
  }

  selectLounge(index: number): void {
    if (index === this.loungeIndex) return;
    this.enter(whole(this.lounges?.[index]?.id ?? 0));
    void this.tables.restart();
  }

  toggleUsed(): void {
    this.showsUsed = !this.showsUsed;
  }

  /** What the five-second refresh brought: whole lists, of which as much is shown as was opened. */
  refresh(tables: RestaurantTable[] | null, takeAway: TakeAwayOrder[] | null, { search, lounge }: Choice): void {
    if (search !== this.searched) return;
    if (tables && lounge === this.lounge) renew(this.tables, tables, this.isPlan ? WHOLE_PLAN : ROWS);
    if (takeAway) renew(this.takeAway, takeAway, ROWS);
  }

  /** The order of a table has another name at once. */
  rename(id: number, rest_table_name: string): void {
    const { tables } = this;
    runInAction(() => {
      tables.rows = tables.rows?.map((table) => (table.id === id ? { ...table, rest_table_name } : table)) ?? null;
    });
  }
}

const unique = <Row extends { id: number }>(rows: Row[] | null): Row[] | null =>
  rows && [...new Map(rows.map((row) => [row.id, row])).values()];

/** Most refreshes change a few rows or none: only those are drawn again. */
function renew<Row extends { id: number }>(list: PagedList<Row>, rows: readonly Row[], items: number): void {
  const { rows: before } = list;
  // A list that did not load is there with the connection, without another tap.
  if (list.failed && !list.search) list.show(rows.slice(0, items));
  if (!before || list.loading) return;
  const old = new Map(before.map((row) => [row.id, row]));
  const next = rows.slice(0, items * (list.page + 1)).map((row) => {
    const known = old.get(row.id);
    return known && compareStructural(known, row) ? known : row;
  });
  const same = next.length === before.length && next.every((row, position) => row === before[position]);
  runInAction(() => {
    if (!same) list.rows = next;
    // What has come in since may fill another page.
    list.more ||= rows.length > next.length;
  });
}
