/*
 * Answers the requests that set up a restaurant's tables and lounges, working straight on the
 * shop's records in memory. A table points to its lounge by lounge_id, with 0 for none, and a
 * lounge's list of tables is put together anew at each reading. Saving answers the record's id, or
 * 0 when it is refused; deleting answers a state of 1 or 0 along with the list as it then stands.
 * Open orders block the deletion of their table and of its lounge. The kitchen's routes are merged
 * in last, so they would win over a path of the same name.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import type { LoungeRow, LoungeTable } from '../src/api/lounge';
import { openDocuments } from './documents';
import { kitchen } from './kitchen';
import { keepPicture } from './pictures';
import type { Shop } from './records';
import type { Body, Routes } from './route';
import { page } from './search';

type StoredTable = Shop['tables'][number] & { observation?: string };

/**
 * Null and undefined become '', and blanks are trimmed, so a name made of spaces counts as no name
 * in the checks below.
 */
const text = (value: unknown): string => String(value ?? '').trim();

/**
 * The array is new but the tables in it are the stored ones, so changing one changes the shop.
 */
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

/**
 * Being far enough apart in one direction is enough. Places at left 40 and 135 with the same top
 * are exactly 95 apart and pass.
 */
const isApart = (one: Place, other: Place): boolean =>
  Math.abs(decimal(one.left_position) - decimal(other.left_position)) >= 95 ||
  Math.abs(decimal(one.top_position) - decimal(other.top_position)) >= 85;

/** Until somebody draws the floor plan a table stands where it hides no other one of its room. */
function findPlace(shop: Shop, table: StoredTable): void {
  // The table's lounge_id must be set before this runs, since it decides which tables count as
  // neighbours.
  const others = shop.tables.filter((other) => other !== table && other.lounge_id === table.lounge_id);
  // Gives 56 places in order of preference: 7 columns 190 apart in 4 rows, then the same again
  // shifted by 95. The first ones are 40/60, 230/60 and 420/60.
  const places = [40, 135].flatMap((left) =>
    [60, 290, 175, 405].flatMap((top_position) =>
      Array.from({ length: 7 }, (_, column) => ({ left_position: left + column * 190, top_position })),
    ),
  );
  // The table itself is the first candidate, so one that already stands free isn't moved. With
  // 40/60 taken, a new table goes to 230/60. When no place is free it stays where it is.
  const free = [table, ...places].find((place) => others.every((other) => isApart(place, other)));
  if (free) Object.assign(table, { left_position: free.left_position, top_position: free.top_position });
}

function addTable(
  shop: Shop,
  fields: Pick<StoredTable, 'company_id' | 'name' | 'fields'> & Partial<StoredTable>,
): StoredTable {
  const place = { lounge_id: 0, type: 1, left_position: 40, top_position: 60, rotate: 0, photo_url: null };
  // The fields override the defaults, but the id comes last, so a new table gets a fresh one
  // whatever was passed.
  const table: StoredTable = { ...place, ...fields, id: shop.nextId() };
  shop.tables.push(table);
  return table;
}

/** The set-up of tables and lounges, and the kitchen's display. */
export const restaurant: Routes = {
  signedIn: {
    'table/getTables': ({ company_id, page: number }, shop) => page(tablesOf(shop, company_id), number, 50),
    'table/addTable'(body, shop) {
      const { id, name, fields, company_id, observation, photo_url, old_photo } = body;
      const known = shop.tables.find((table) => table.id === whole(id));
      // Id 0 asks for a new table. Any other id must belong to a stored one, or nothing is saved.
      if (!text(name) || (!known && whole(id) !== 0)) return 0;
      const values = {
        name: text(name),
        fields: text(fields),
        company_id: whole(company_id),
        observation: text(observation),
        photo_url: keepPicture(shop, 'mesa', photo_url, old_photo),
      };
      // An update overwrites just these values, so the table keeps its lounge and its position.
      return known ? Object.assign(known, values).id : addTable(shop, values).id;
    },
    'table/deleteTable'({ company_id, table_id }, shop) {
      const busy = openDocuments(shop, company_id, 'tables').some((order) => order.table_id === whole(table_id));
      const position = shop.tables.findIndex(({ id }) => id === whole(table_id));
      // The position must be checked before splice: findIndex gives -1 for an unknown table, and
      // splice(-1, 1) would remove the last one.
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
      // A known lounge is already in the list, and pushing it again would show it twice.
      if (!known) shop.lounges.push(lounge);
      // The rows carry tables to create as well as tables to assign. A row whose id matches no
      // table creates one even if apply is off, while for a stored table only the lounge and the
      // place can change here.
      for (const { apply, ...row } of tables as LoungeTable[]) {
        const table =
          shop.tables.find((candidate) => candidate.id === whole(row.id)) ??
          addTable(shop, {
            name: row.name,
            fields: row.fields,
            company_id: whole(company_id),
            observation: text(row.observation),
            photo_url: keepPicture(shop, 'mesa', row.photo_url),
          });
        if (isSet(apply)) {
          // The lounge is set first because findPlace compares the table with the others of that
          // lounge. Without apply, a table leaves this lounge only if it was in it, so those of
          // other lounges are untouched.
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
        // The tables outlive their lounge and go back to belonging to none.
        for (const table of tables) table.lounge_id = 0;
      }
      return { state, lounges: loungesOf(shop, company_id) };
    },
    ...kitchen,
  },
};
