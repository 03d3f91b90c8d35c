/*
 * Builds the whole data set of a business in memory. The fixed parts come first, then a loop fills
 * in settings, customers, goods and history company by company, and at the end comes what some
 * editions add for the shop as a whole. The seeds write into one shop object that has a single
 * counter for ids, so a change in their order can change the numbers of records.
 */
import type { Shop } from './records';
import { addAppointments } from './seeds/appointments';
import { addHistory, addRooms, addWaiting } from './seeds/business';
import { addCatalogue, addCombos, cabysCatalogue } from './seeds/catalogue';
import { addGarage } from './seeds/garage';
import { addInstallations } from './seeds/installations';
import { companiesOf, customersOf, usersOf } from './seeds/people';
import { addRegister } from './seeds/registers';
import { addRepairs } from './seeds/repairs';
import { addCounter, CURRENCIES, settingOf } from './seeds/settings';
import { addWater } from './seeds/water';
import { emptyGarage } from './workshop/garage';

export interface Size {
  /** How many products the first company has, as far as its tables reach. */
  products?: number;
  /** How many entries in price lists they have together. */
  priceListEntries?: number;
  /** How many houses a water utility serves. */
  subscribers?: number;
  /** How many appointments the first company has in a week. */
  appointments?: number;
}

/**
 * Entries in price lists follow the number of products unless they are named: 50 products alone
 * give 50 entries too.
 */
export function createShop(
  edition: number,
  { products = 2000, priceListEntries = products, subscribers = 360, appointments }: Size = {},
): Shop {
  let last = 10_000;
  const shop: Shop = {
    edition,
    companies: companiesOf(edition),
    users: usersOf(edition),
    settings: new Map(),
    currencies: CURRENCIES.map((currency) => ({ ...currency })),
    price_lists: [],
    modifiers: [],
    cabys: cabysCatalogue(),
    categories: [],
    products: [],
    combos: [],
    customers: [],
    registers: [],
    lounges: [],
    tables: [],
    printers: [],
    kitchen_printers: [],
    documents: [],
    sales: [],
    appointments: [],
    garage: emptyGarage(),
    repairs: [],
    water: { zones: [], subscribers: [], readings: [], failures: [], disconnections: [], reconnections: [], done: [] },
    installations: [],
    address: '',
    pictures: new Map(),
    // Adds before it returns, so the first id is 10001 and none comes twice within a shop.
    nextId: () => ++last,
  };
  for (const { id } of shop.companies) {
    shop.settings.set(id, settingOf(edition, id));
    shop.customers.push(...customersOf(id));
    // The sizes asked for reach company 1 alone; others get a fixed 300 of both.
    addCatalogue(shop, id, id === 1 ? { products, priceListEntries } : { products: 300, priceListEntries: 300 });
    if (edition === 7) {
      addCombos(shop, id);
      addRooms(shop, id);
    }
    addCounter(shop, id);
    addHistory(shop, id);
    addRegister(shop, id);
    addWaiting(shop, id);
    // Companies other than the first pass undefined, so a number of appointments asked for doesn't
    // reach them.
    if (edition !== 7) addAppointments(shop, id, id === 1 ? appointments : undefined);
    if (edition === 1 || edition === 16) addGarage(shop, id);
    if (edition === 5) addRepairs(shop, id);
  }
  if (edition === 12) addWater(shop, subscribers);
  if (edition === 0) addInstallations(shop);
  return shop;
}
