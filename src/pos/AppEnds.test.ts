/*
 * Plays a killed app with two `Pos` objects in one process, sharing stored preferences and a test
 * backend. The first adds a dish whose request is delayed and is never closed before the second
 * opens and settles. The table's count at the backend then shows what each request did.
 */
import { expect, it, vi } from 'vitest';
import { takenTables, testBackend } from '../../backend/testing';
import { getTableOrder, type RestaurantOrder } from '../api/table';
import { AppConfig } from '../core/config';
import { storedCompanies } from '../core/session';
import { preferences } from '../platform/preferences';
import { catalogueLine } from '../sale/lines';
import { Pos } from './Pos';

vi.mock('../platform/device', async (original) => ({ ...(await original<object>()), endsSilently: true }));

const bench = testBackend(7);

it('brings a dish to its table once when a phone ends the app before the answer, and the request arrives late', async () => {
  AppConfig.COMPANY_TYPE_ID = 7;
  await bench.signIn();
  const [company] = storedCompanies();
  const before = new Pos(company);
  await before.open();
  const [table] = await takenTables();
  await before.restaurant.order.open(table);
  const served = async () => ((await getTableOrder(table.id, company.id)) as RestaurantOrder).products.length;
  const dishes = await served();
  bench.trouble.push({ path: 'table/addTableOrderItem', delay: 2500, times: 1 });
  const [dish] = before.catalogue.items.rows ?? [];
  before.sale.cart.add(catalogueLine(dish, before.sale.cart.place('₡')));
  // The second `Pos` may open only once the change is stored, or it would find nothing to take
  // over.
  await vi.waitFor(() => expect(preferences.get('unsent_changes')).toHaveLength(1));

  const after = new Pos(company);
  await after.open();
  await after.restaurant.order.changes.settled();
  expect(await served()).toBe(dishes + 1);
  await before.restaurant.order.changes.settled();
  // The late request adds the dish again: a table with 3 lines goes to 4, then 5, and must fall
  // back to 4 while both are still open.
  expect(await served()).toBe(dishes + 2);
  await vi.waitFor(async () => expect(await served()).toBe(dishes + 1));
  for (const pos of [before, after]) pos.close();
});
