import { decimal, isSet, whole } from '../src/api/answers';
import type { KitchenItem, KitchenOrder } from '../src/api/kitchen';
import type { LoungeRow, LoungeTable } from '../src/api/lounge';
import type { SaleLine } from '../src/api/pos';
import { nameOfUser, openDocuments } from './documents';
import { keepPicture } from './pictures';
import type { OpenDocument, Shop } from './records';
import type { Body, Routes } from './route';
import { isVoided } from './saleRecord';
import { page } from './search';

type StoredTable = Shop['tables'][number] & { observation?: string };

const text = (value: unknown): string => String(value ?? '').trim();

const tablesOf = (shop: Shop, company_id: unknown): StoredTable[] =>
  shop.tables.filter((table) => table.company_id === whole(company_id));

const loungesOf = (shop: Shop, company_id: unknown): LoungeRow[] =>
  shop.lounges
    .filter((lounge) => lounge.company_id === whole(company_id))
    .map((lounge) => ({
      ...lounge,
      tables: tablesOf(shop, company_id).filter((table) => table.lounge_id === lounge.id),
    }));

type Place = Pick<StoredTable, 'left_position' | 'top_position'>;

const isApart = (one: Place, other: Place): boolean =>
  Math.abs(decimal(one.left_position) - decimal(other.left_position)) >= 95 ||
  Math.abs(decimal(one.top_position) - decimal(other.top_position)) >= 85;

/** Until somebody draws the floor plan a table stands where it hides no other one of its room. */
function findPlace(shop: Shop, table: StoredTable): void {
  const others = shop.tables.filter((other) => other !== table && other.lounge_id === table.lounge_id);
  const places = [40, 135].flatMap((left) =>
    [60, 290, 175, 405].flatMap((top_position) =>
      Array.from({ length: 7 }, (_, column) => ({ left_position: left + column * 190, top_position })),
    ),
  );
  const free = [table, ...places].find((place) => others.every((other) => isApart(place, other)));
  if (free) Object.assign(table, { left_position: free.left_position, top_position: free.top_position });
}

function addTable(
  shop: Shop,
  fields: Pick<StoredTable, 'company_id' | 'name' | 'fields'> & Partial<StoredTable>,
): StoredTable {
  const place = { lounge_id: 0, type: 1, left_position: 40, top_position: 60, rotate: 0, photo_url: null };
  const table: StoredTable = { ...place, ...fields, id: shop.nextId() };
  shop.tables.push(table);
  return table;
}

interface Kitchen {
  /** What has become of each line of an order, by its place in the cart, and how much of it was made before. */
  items: Map<string, { id: number; state_id: number; chronometer: string; quantity: number; made: number }>;
  categories: Map<number, number[]>;
}

const kitchens = new WeakMap<Shop, Kitchen>();

function kitchenOf(shop: Shop): Kitchen {
  const known = kitchens.get(shop);
  if (known) return known;
  const kitchen: Kitchen = { items: new Map(), categories: new Map() };
  kitchens.set(shop, kitchen);
  return kitchen;
}

const PENDING = 1;
/** Finished with its order: the display never sees it again. */
const FINISHED = 4;

const two = (value: number) => String(value).padStart(2, '0');

function now(): string {
  const date = new Date();
  const day = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join('-');
  return `${day} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':')}`;
}

function itemOf(shop: Shop, order: number, line: SaleLine): KitchenItem {
  const { items } = kitchenOf(shop);
  const key = `${order} ${String(line.count)} ${line.id}`;
  const quantity = decimal(line.quantity);
  const known = items.get(key);
  // One more of a dish that was made already has to be made too, and that one alone.
  const made = known && known.state_id !== PENDING ? known.quantity : (known?.made ?? 0);
  const fresh = { id: known?.id ?? shop.nextId(), state_id: PENDING, chronometer: now(), made };
  const state = { ...(known && quantity <= known.quantity ? known : fresh), quantity };
  items.set(key, state);
  const product = shop.products.find(({ id }) => id === whole(line.id));
  const category = shop.categories.find(({ sub_categories = [] }) =>
    sub_categories.some(({ id }) => id === product?.sub_category_id),
  );
  return {
    ...state,
    name: line.name,
    quantity: Math.max(quantity - state.made, 0),
    // Combos, and what a waiter typed himself, stand together.
    category_id: category?.id ?? 0,
    observation: line.observation,
    product_photo_url: product?.photo_url ?? null,
    modifiers: line.modifiers.flatMap((modifier) =>
      modifier.options
        .filter(({ apply }) => isSet(apply))
        .map(({ name, quantity = 1 }) => ({ name, quantity, modifier_color: modifier.color })),
    ),
  };
}

/** A restaurant's order, as its sales name it. */
const TABLE_ORDER = 3;

/** Lines of the same dish on an order and on its bills, put together again. */
function together(lines: readonly SaleLine[]): SaleLine[] {
  const found = new Map<string, SaleLine>();
  for (const line of lines) {
    const key = `${line.count} ${line.id}`;
    const units = decimal(found.get(key)?.quantity ?? 0) + decimal(line.quantity);
    found.set(key, { ...line, quantity: units });
  }
  return [...found.values()];
}

interface Ordered extends Pick<OpenDocument, 'id' | 'client_name' | 'user_id' | 'rest_table_name' | 'lines'> {
  table?: StoredTable;
  /** Not billed yet. */
  isOpen: boolean;
}

/** Everything that was ordered: what guests have paid before it was served still has to be made. */
function kitchenOrders(shop: Shop, company_id: unknown): KitchenOrder[] {
  const orders = new Map<number, Ordered>();
  for (const kind of ['tables', 'take_away'] as const) {
    for (const order of openDocuments(shop, company_id, kind)) {
      const table = shop.tables.find(({ id }) => id === order.table_id);
      orders.set(order.id, { ...order, table, isOpen: true });
    }
  }
  for (const sale of shop.sales) {
    if (sale.company_id !== whole(company_id) || whole(sale.sale_from_id) !== TABLE_ORDER || isVoided(sale)) continue;
    const id = whole(sale.sale_from_order_id);
    const table = shop.tables.find(({ name }) => name === sale.rest_table_name);
    const order = orders.get(id) ?? { ...sale, id, isOpen: false, table, lines: [] };
    orders.set(id, { ...order, lines: [...order.lines, ...sale.lines] });
  }
  return [...orders.values()]
    .map(({ id, isOpen, table, rest_table_name, client_name, user_id, lines }) => {
      const items = together(lines).map((line) => itemOf(shop, id, line));
      const pending = items.some(({ state_id }) => state_id === PENDING);
      const item_list = items.filter(({ state_id }) => state_id !== FINISHED && (isOpen || pending));
      return {
        order_id: id,
        res_table_id: table?.id ?? 0,
        res_table_name: rest_table_name || table?.name || 'Para llevar',
        table_photo_url: table?.photo_url ?? null,
        client_name,
        seller_name: nameOfUser(shop, user_id),
        chronometer: item_list[0]?.chronometer ?? now(),
        item_list,
      };
    })
    .filter(({ item_list }) => item_list.length > 0)
    .sort((one, other) => one.order_id - other.order_id);
}

const stateOf = (shop: Shop, wanted: unknown) =>
  [...kitchenOf(shop).items.values()].find(({ id }) => id === whole(wanted));

/** The set-up of tables and lounges, and the kitchen's display. */
export const restaurant: Routes = {
  signedIn: {
    'table/getTables': ({ company_id, page: number }, shop) => page(tablesOf(shop, company_id), number, 50),
    'table/addTable'(body, shop) {
      const { id, name, fields, company_id, observation, photo_url, old_photo } = body;
      const known = shop.tables.find((table) => table.id === whole(id));
      if (!text(name) || (!known && whole(id) !== 0)) return 0;
      const values = {
        name: text(name),
        fields: text(fields),
        company_id: whole(company_id),
        observation: text(observation),
        photo_url: keepPicture(shop, 'mesa', photo_url, old_photo),
      };
      return known ? Object.assign(known, values).id : addTable(shop, values).id;
    },
    'table/deleteTable'({ company_id, table_id }, shop) {
      const busy = openDocuments(shop, company_id, 'tables').some((order) => order.table_id === whole(table_id));
      const position = shop.tables.findIndex(({ id }) => id === whole(table_id));
      const state = position >= 0 && !busy ? 1 : 0;
      if (state) shop.tables.splice(position, 1);
      return { state, tables: page(tablesOf(shop, company_id), 0, 50) };
    },
    'lounge/getLounges': ({ company_id }, shop) => loungesOf(shop, company_id),
    'lounge/getTablesLounge': ({ company_id, lounge_id }, shop) =>
      tablesOf(shop, company_id).map((table) => ({
        ...table,
        apply: whole(lounge_id) > 0 && table.lounge_id === whole(lounge_id) ? 1 : 0,
      })),
    'lounge/addLounge'({ id, name, company_id, tables }: Body, shop) {
      const known = shop.lounges.find((lounge) => lounge.id === whole(id));
      if (!text(name) || (!known && whole(id) !== 0)) return 0;
      const lounge = known ?? { id: shop.nextId(), name: '', company_id: whole(company_id) };
      Object.assign(lounge, { name: text(name), company_id: whole(company_id) });
      if (!known) shop.lounges.push(lounge);
      for (const { apply, ...row } of tables as LoungeTable[]) {
        const table =
          shop.tables.find((candidate) => candidate.id === whole(row.id)) ??
          addTable(shop, {
            name: row.name,
            fields: row.fields,
            company_id: whole(company_id),
            photo_url: keepPicture(shop, 'mesa', row.photo_url),
          });
        if (isSet(apply)) {
          table.lounge_id = lounge.id;
          findPlace(shop, table);
        } else if (table.lounge_id === lounge.id) table.lounge_id = 0;
      }
      return lounge.id;
    },
    'lounge/deleteLounge'({ id, company_id }, shop) {
      const position = shop.lounges.findIndex((lounge) => lounge.id === whole(id));
      const tables = shop.tables.filter((table) => table.lounge_id === whole(id));
      // Nobody would find the orders of its tables on the floor plan.
      const busy = openDocuments(shop, company_id, 'tables').some((order) =>
        tables.some((table) => table.id === order.table_id),
      );
      const state = position >= 0 && !busy ? 1 : 0;
      if (state) {
        shop.lounges.splice(position, 1);
        for (const table of tables) table.lounge_id = 0;
      }
      return { state, lounges: loungesOf(shop, company_id) };
    },
    'kitchen/getOrders': ({ company_id }, shop) => ({
      categories: shop.categories
        .filter((category) => category.company_id === whole(company_id))
        .map(({ id, name }) => ({ id, name })),
      orders: kitchenOrders(shop, company_id),
      setting: (kitchenOf(shop).categories.get(whole(company_id)) ?? []).map((category_id) => ({ category_id })),
    }),
    'kitchen/changeStatusProduct'({ product_id }, shop) {
      const item = stateOf(shop, product_id);
      if (!item) return 0;
      item.state_id = Math.min(3, item.state_id + 1);
      return 1;
    },
    'kitchen/finishOrder'({ products }, shop) {
      const items = (JSON.parse(String(products)) as KitchenItem[]).map(({ id }) => stateOf(shop, id));
      for (const item of items) if (item) item.state_id = FINISHED;
      return items.length > 0 && items.every(Boolean) ? 1 : 0;
    },
    'kitchen/addSetting'({ company_id, setting }, shop) {
      const chosen = (setting as { id: number; selected: unknown }[]).filter(({ selected }) => isSet(selected));
      kitchenOf(shop).categories.set(
        whole(company_id),
        chosen.map(({ id }) => whole(id)),
      );
      return 1;
    },
  },
};
