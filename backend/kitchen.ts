import { decimal, isSet, whole } from '../src/api/answers';
import { SaleOrigin } from '../src/api/codes';
import type { KitchenItem, KitchenOrder } from '../src/api/kitchen';
import type { SaleLine } from '../src/api/pos';
import { nameOfUser, openDocuments } from './documents';
import type { OpenDocument, Shop } from './records';
import type { Routes } from './route';
import { isVoided, stamp } from './saleRecord';

interface Kitchen {
  /** What has become of each line of an order, by its place in the cart, and how much of it was made before. */
  items: Map<string, { id: number; state_id: number; chronometer: string; quantity: number; made: number }>;
  /** When each order was placed. */
  placed: Map<number, string>;
  categories: Map<number, number[]>;
}

const kitchens = new WeakMap<Shop, Kitchen>();

function kitchenOf(shop: Shop): Kitchen {
  const known = kitchens.get(shop);
  if (known) return known;
  const kitchen: Kitchen = { items: new Map(), placed: new Map(), categories: new Map() };
  kitchens.set(shop, kitchen);
  return kitchen;
}

const PENDING = 1;
/** Finished with its order: the display never sees it again. */
const FINISHED = 4;

/** `since` is when a line was ordered that the kitchen has not heard of. */
function itemOf(shop: Shop, order: number, line: SaleLine, since: string): KitchenItem {
  const { items } = kitchenOf(shop);
  const key = `${order} ${String(line.count)} ${line.id}`;
  const quantity = decimal(line.quantity);
  const known = items.get(key);
  const fresh = { state_id: PENDING, chronometer: since };
  // One more of a dish that was made already has to be made too, and that one alone.
  const more = known && known.state_id !== PENDING && quantity > known.quantity && { ...fresh, made: known.quantity };
  const state = { ...(known ?? { ...fresh, id: shop.nextId(), made: 0 }), ...more, quantity };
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

interface Ordered extends Pick<OpenDocument, 'id' | 'date' | 'client_name' | 'user_id' | 'rest_table_name' | 'lines'> {
  table?: Shop['tables'][number];
  /** Not billed yet. */
  isOpen: boolean;
}

/** Everything that was ordered: what guests have paid before it was served still has to be made. */
function kitchenOrders(shop: Shop, company_id: unknown): KitchenOrder[] {
  const { placed } = kitchenOf(shop);
  const orders = new Map<number, Ordered>();
  for (const kind of ['tables', 'take_away'] as const) {
    for (const order of openDocuments(shop, company_id, kind)) {
      const table = shop.tables.find(({ id }) => id === order.table_id);
      orders.set(order.id, { ...order, table, isOpen: true });
    }
  }
  for (const sale of shop.sales) {
    const isOrder = whole(sale.sale_from_id) === SaleOrigin.RESTAURANT_ORDER;
    if (sale.company_id !== whole(company_id) || !isOrder || isVoided(sale)) continue;
    const id = whole(sale.sale_from_order_id);
    const table = shop.tables.find(({ name }) => name === sale.rest_table_name);
    const order = orders.get(id) ?? { ...sale, id, isOpen: false, table, lines: [] };
    orders.set(id, { ...order, lines: [...order.lines, ...sale.lines] });
  }
  return [...orders.values()]
    .map(({ id, date, isOpen, table, rest_table_name, client_name, user_id, lines }) => {
      const chronometer = placed.get(id) ?? date;
      const since = placed.has(id) ? stamp(new Date()) : date;
      placed.set(id, chronometer);
      const items = together(lines).map((line) => itemOf(shop, id, line, since));
      const pending = items.some(({ state_id }) => state_id === PENDING);
      const item_list = items.filter(({ state_id }) => state_id !== FINISHED && (isOpen || pending));
      return {
        order_id: id,
        res_table_id: table?.id ?? 0,
        res_table_name: rest_table_name || table?.name || 'Para llevar',
        table_photo_url: table?.photo_url ?? null,
        client_name,
        seller_name: nameOfUser(shop, user_id),
        chronometer,
        item_list,
      };
    })
    .filter(({ item_list }) => item_list.length > 0)
    .sort((one, other) => one.order_id - other.order_id);
}

/** The clock of a dish starts when it is ordered, whether a display is on or not. */
export function tellKitchen(shop: Shop, order: OpenDocument, added: readonly SaleLine[] = []): void {
  for (const line of added) itemOf(shop, order.id, line, stamp(new Date()));
  kitchenOrders(shop, order.company_id);
}

const stateOf = (shop: Shop, wanted: unknown) =>
  [...kitchenOf(shop).items.values()].find(({ id }) => id === whole(wanted));

/** The kitchen's display. */
export const kitchen: Routes['signedIn'] = {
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
};
