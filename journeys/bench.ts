import { startBackend } from '../backend/server';
import { benchDrawing } from './benchDrawing';
import { benchMeters } from './benchMeters';
import { benchOpening } from './benchOpening';
import { benchStore } from './benchStore';
import { benchTables } from './benchTables';
import { button, labelled, launch, openApp, signIn, TABLET } from './browser';
import { type Cost, droppedFrames, firstPaint, quantile, slowDown, stopwatch, sweepMemory } from './measure';

const PRODUCTS = 5000;
const PRODUCTS_OF_A_PAGE = 50;
const LINES = 100;
const VISITS = 9;
const TAPS = 50;
const TOTAL = '[data-testid="cart-total"]';
const SEARCH = 'input[placeholder^="Buscar"]';

const backend = await startBackend({ app: 'dist', products: PRODUCTS, priceListEntries: 2000 });
const products = backend.shop.products.slice(0, PRODUCTS);
// Every tap sells one unit: nothing runs out, and no product asks a question first.
for (const product of products) {
  Object.assign(product, { quantity: 10_000, is_fragmented: 0, cabys: products[0].cabys });
}
const browser = await launch();

const tell = (name: string, value: number, unit: string) => console.log(name, value.toFixed(1), unit);

const paintedOf = (costs: Cost[], share: number) =>
  quantile(
    costs.map(({ painted }) => painted),
    share,
  );

function tellCosts(name: string, costs: Cost[]): void {
  tell(`${name}_median`, paintedOf(costs, 0.5), 'ms');
  tell(`${name}_p95`, paintedOf(costs, 0.95), 'ms');
  tell(
    `${name}_script`,
    quantile(
      costs.map(({ script }) => script),
      0.5,
    ),
    'ms',
  );
}

/** From a browser that has never seen the app to the sale screen. */
async function visit() {
  const page = await openApp(browser, backend.url, TABLET);
  const paint = await firstPaint(page);
  await signIn(page);
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByText('Facturar', { exact: true }).click();
  const time = await stopwatch(page);
  const entry = page.getByText('Con conexión', { exact: true });
  const { painted } = await time(labelled(products[0].name), () => entry.click());
  return { page, time, paint, opening: painted };
}

const paints: number[] = [];
const openings: number[] = [];
while (paints.length < VISITS) {
  const { page, paint, opening } = await visit();
  paints.push(paint);
  openings.push(opening);
  await page.context().close();
}
tell('first_paint', quantile(paints, 0.5), 'ms');
tell('open_sale', quantile(openings, 0.5), 'ms');

const { page, time } = await visit();

// The slowest case: each tile and each line is priced by a list.
await page.getByRole('button', { name: 'Precios' }).click();
await page.getByText('Cambiar', { exact: true }).click();
await page.getByText('Mayorista').click();

const more = page.getByRole('button', { name: 'Ver más' });
for (let shown = PRODUCTS_OF_A_PAGE; shown < PRODUCTS; shown += PRODUCTS_OF_A_PAGE) await more.click();
await more.scrollIntoViewIfNeeded();

async function tap(name: string): Promise<Cost> {
  const tile = button(page, name).first();
  await tile.scrollIntoViewIfNeeded();
  const { x, y } = (await tile.boundingBox()) ?? { x: 0, y: 0 };
  // People look first, and a finger rests on the tile for a moment.
  await page.waitForTimeout(100);
  return time(TOTAL, () => page.mouse.click(x + 20, y + 20, { delay: 50 }));
}

// From the end of the list upwards, each product once: so many lines are in the cart then.
const taps: Cost[] = [];
const names = products.map(({ name }) => name).reverse();
for (const name of names.slice(0, LINES + TAPS / 2)) taps.push(await tap(name));
tellCosts('tap_new_line', taps.slice(LINES - TAPS / 2));

const again = names[LINES + TAPS / 2 - 1];
const units: Cost[] = [];
while (units.length < TAPS) units.push(await tap(again));
tellCosts('tap_one_more', units);

const fullSpeed = await slowDown(page, 6);
const slowTaps: Cost[] = [];
for (const name of names.slice(taps.length, taps.length + TAPS / 2)) slowTaps.push(await tap(name));
const slowUnits: Cost[] = [];
// The one tapped last is still in sight.
const shown = names[taps.length + slowTaps.length - 1];
while (slowUnits.length < TAPS / 2) slowUnits.push(await tap(shown));
await fullSpeed();
tell('tap_new_line_slow', paintedOf(slowTaps, 0.5), 'ms');
tell('tap_one_more_slow', paintedOf(slowUnits, 0.5), 'ms');

// Memory left over from the taps is swept first; then long enough for two refreshes.
await sweepMemory(page);
tell('refresh_dropped_frames', await droppedFrames(page, 10_500), 'frames');

await page.locator(SEARCH).click();
const keys: Cost[] = [];
for (const key of 'arroz blanco, queso tierno, frijoles negros')
  keys.push(await time(SEARCH, () => page.keyboard.press(key)));
tellCosts('search_key', keys);

const restaurant = await benchTables(browser);
tell('open_table_60_lines', restaurant.opening, 'ms');
tell('tables_refresh_dropped_frames', restaurant.dropped, 'frames');

tell('drawing_dropped_frames', await benchDrawing(browser), 'frames');

await benchOpening(browser, tell);
await benchMeters(tell);
await benchStore(browser, tell);

await browser.close();
await backend.close();
