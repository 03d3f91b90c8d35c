import type { Browser } from 'playwright-core';
import { startBackend } from '../backend/server';
import { button, openApp, openSale, signIn, TABLET } from './browser';
import { droppedFrames, quantile, stopwatch, sweepMemory } from './measure';

const TABLES = 200;
const LINES = 60;
const OPENINGS = 9;
/** A line of the cart is there: its total comes a moment before. */
const LINE = '[aria-label^="Quitar "]:not([aria-label="Quitar cliente"])';

/** A large restaurant: what a full table takes to open, and whether its tables can be followed without a stumble. */
export async function benchTables(browser: Browser) {
  const backend = await startBackend({ edition: 7, app: 'dist' });
  const { shop } = backend;
  for (const setting of shop.settings.values()) setting.show_table_grid = 0;
  const [table] = shop.tables;
  shop.tables = Array.from({ length: TABLES }, (_, position) => ({
    ...table,
    id: table.id + position,
    name: `Mesa ${position + 1}`,
  }));
  const orders = shop.documents.filter(({ kind }) => kind === 'tables');
  for (const [position, order] of orders.entries()) order.table_id = table.id + position;
  const [{ lines }] = orders;
  orders[0].lines = Array.from({ length: LINES }, (_, position) => ({
    ...lines[position % lines.length],
    count: position + 1,
  }));

  const page = await openApp(browser, backend.url, TABLET);
  await signIn(page);
  await openSale(page);
  await page.getByRole('tab', { name: 'Mesas' }).click();
  const time = await stopwatch(page);
  const openings: number[] = [];
  while (openings.length < OPENINGS) {
    await button(page, 'Seleccionar Mesa 1').hover();
    openings.push((await time(LINE, () => page.mouse.click(330, 290, { delay: 50 }))).painted);
    await button(page, 'Borrar Factura').click();
  }

  const more = button(page, 'Ver más');
  for (let shown = 15; shown < TABLES; shown += 15) await more.click();
  // The list draws its end only when somebody comes near it.
  const last = button(page, `Seleccionar Mesa ${TABLES}`);
  while (!(await last.isVisible())) {
    await page.mouse.wheel(0, 1000);
    await page.waitForTimeout(50);
  }
  await last.scrollIntoViewIfNeeded();
  await sweepMemory(page);
  // Other waiters go on serving: every refresh finds something new.
  const served = setInterval(() => {
    for (const order of orders) order.lines[0].quantity = Number(order.lines[0].quantity) + 1;
  }, 1000);
  const dropped = await droppedFrames(page, 10_500);
  clearInterval(served);
  await page.context().close();
  await backend.close();
  return { opening: quantile(openings, 0.5), dropped };
}
