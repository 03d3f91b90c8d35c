/*
 * Checks that deleting a row which is already gone ends quietly. Each entry of `LISTS` builds a
 * fresh list with its way of removing a row, over the one shared backend. The test opens two of
 * them, loads both, and sends the same row through the first removal and then the second. The
 * second list is out of date by then, yet it must show no error and must lose the row.
 */
import { beforeEach, expect, it } from 'vitest';
import { Companies } from '../src/admin/company/Companies';
import { Currencies } from '../src/admin/company/Currencies';
import { Coupons } from '../src/admin/coupons/Coupons';
import { Users } from '../src/admin/people/Users';
import { addCoupon } from '../src/api/coupon';
import { addLounge } from '../src/api/lounge';
import type { DocumentRow } from '../src/api/pos';
import { Registers } from '../src/cash/Registers';
import { brands } from '../src/catalogue/brands';
import { categories } from '../src/catalogue/categories';
import { Groups } from '../src/catalogue/groups/Groups';
import { Modifiers } from '../src/catalogue/modifiers/Modifiers';
import { Products } from '../src/catalogue/Products';
import { PriceLists } from '../src/catalogue/priceLists/PriceLists';
import type { Named, PagedList } from '../src/core/PagedList';
import { Customers } from '../src/customers/Customers';
import { Providers } from '../src/customers/providers/Providers';
import { DocumentLoader } from '../src/pos/documents/DocumentLoader';
import { KINDS } from '../src/pos/documents/kinds';
import { Printers } from '../src/printers/Printers';
import { Restaurant } from '../src/restaurant/Restaurant';
import { Lounges } from '../src/restaurant/setup/Lounges';
import { Tables } from '../src/restaurant/setup/Tables';
import { Sale } from '../src/sale/Sale';
import { newRegister } from './cash';
import { answer, idle, lastToast, testBackend } from './testing';

const bench = testBackend(7);
beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

type Opened<Row> = [list: PagedList<Row, never>, remove: (row: Row) => Promise<unknown>];
/**
 * The cast drops the row and filter types so that unlike lists fit one record. The compiler
 * therefore no longer checks that a list and its `remove` belong together once they are in it.
 */
const opened = <Row, Filter>(list: PagedList<Row, Filter>, remove: (row: Row) => Promise<unknown>) =>
  [list, remove] as unknown as Opened<Named>;

/** Each list of the office and of the sale screen, as it opens. */
const LISTS: Record<string, () => Opened<Named> | Promise<Opened<Named>>> = {
  brands() {
    // `remove` of the groups wants a kind before the row, hence the wrapper.
    const groups = new Groups(brands, 0, false);
    return opened(groups.list, (row) => groups.remove('group', row));
  },
  categories() {
    const groups = new Groups(categories, 0, false);
    return opened(groups.list, (row) => groups.remove('group', row));
  },
  companies() {
    // Taken off its object and later called without it, so `remove` has to work without a `this`
    // from the caller.
    const { list, remove } = new Companies();
    return opened(list, remove);
  },
  async coupons() {
    // The coupon is made for a partner of the same company. As the test opens each list twice, two
    // coupons are made, both before either list is loaded.
    const partner = bench.shop.customers.find((customer) => customer.company_id === 1 && customer.is_partner);
    await addCoupon({
      id: 0,
      company_id: 1,
      partner_id: partner?.id ?? 0,
      color: '#4CAF50',
      name: 'Verano',
      value: '5',
    });
    const { list, deleteCoupon } = new Coupons();
    return opened(list, deleteCoupon);
  },
  currencies() {
    const { list, deleteCurrency } = new Currencies();
    return opened(list, deleteCurrency);
  },
  customers() {
    const { list, remove } = new Customers();
    return opened(list, remove);
  },
  async lounges() {
    // Guests sit in the others.
    await addLounge(0, 'Patio', 1, []);
    const { list, remove } = new Lounges();
    return opened(list, remove);
  },
  modifiers() {
    const { list, deleteModifier } = new Modifiers();
    return opened(list, deleteModifier);
  },
  priceLists() {
    const { list, remove } = new PriceLists();
    return opened(list, remove);
  },
  proforms() {
    // A small list with what the test and the loader use. `replace` assigns to this very object,
    // so the test sees the new rows in the `list` it already holds.
    const list = {
      search: '',
      rows: null as DocumentRow[] | null,
      start: async () => list.replace((await KINDS.proforms.list(1, '')) as unknown as DocumentRow[]),
      replace: (rows: DocumentRow[] | null) => void Object.assign(list, { rows }),
    };
    const entry = { lookingUp: false, scansEnd: async () => true };
    const loader = new DocumentLoader(new Sale(bench.shop.companies[0]), list, () => undefined, entry);
    return [list, (row: DocumentRow) => loader.remove('proforms', row)] as unknown as Opened<Named>;
  },
  ordersToTakeAway() {
    // Nothing here looks at where the screen goes next, so the callbacks do nothing.
    const nothing = () => undefined;
    const { lists, remove } = new Restaurant(new Sale(bench.shop.companies[0]), {
      toProducts: nothing,
      toTables: nothing,
      fromCart: nothing,
      catchUp: nothing,
    });
    // This `remove` takes the question and the order's number instead of a row.
    return opened(lists.takeAway, ({ order_id }) => remove('¿Está seguro de eliminar la orden?', order_id));
  },
  printers() {
    const { printers, deletePrinter } = new Printers(0, 0);
    return opened(printers, deletePrinter);
  },
  kitchenPrinters() {
    const { printers_command, deletePrinterCommand } = new Printers(0, 0);
    return opened(printers_command, deletePrinterCommand);
  },
  products() {
    const { list, remove } = new Products(0);
    return opened(list, remove);
  },
  providers() {
    const { list, deleteProvider } = new Providers();
    return opened(list, deleteProvider);
  },
  registers() {
    // Only closed ones can be deleted.
    bench.shop.registers.unshift(newRegister(bench.shop, 1, 'Terraza'));
    const { list, remove } = new Registers(0);
    return opened(list, remove);
  },
  tables() {
    const { list, remove } = new Tables();
    return opened(list, remove);
  },
  users() {
    const { list, remove } = new Users();
    // Not the one who deletes.
    list.search = 'Luis';
    // The test calls `start` only after this, when the search is already set.
    return opened(list, remove);
  },
};

it.each(Object.entries(LISTS))(
  '%s: a row that somebody else has deleted leaves the list like any other',
  async (_, open) => {
    // Both are opened before either starts, because opening may add a row that both lists have to
    // load.
    const [first, remove] = await open();
    const [second, removeToo] = await open();
    await first.start();
    await second.start();
    const row = first.rows?.at(-1) as Named;
    for (const send of [remove, removeToo]) {
      // Not awaited yet: the removal waits for its question, which `answer` settles below.
      // Awaiting it here would block the test.
      const removal = send(row);
      await idle();
      answer();
      await removal;
      // Lets what the removal set going settle before the toast is read.
      await idle();
      expect(lastToast()).not.toMatch(/error/i);
    }
    // If the rows had never loaded, this would be undefined and not `false`, so an empty-handed
    // list fails the test too.
    expect(second.rows?.some(({ id }) => id === row.id)).toBe(false);
  },
);
