import type { Page } from 'playwright-core';
import { button, labelled, nameIn } from './browser';
import { quantile, stopwatch } from './measure';

const VISITS = 7;
const TAPS = 40;
const TOTAL = '[data-testid="cart-total"]';

/** The sale screen without a connection, on a tablet where it is open with a full store: from the menu, and each tap. */
export async function benchOffline(page: Page, tell: (name: string, value: number, unit: string) => void) {
  const time = await stopwatch(page);
  // A product that is also sold in fractions would ask how many first.
  const tiles = page
    .getByRole('button')
    .filter({ hasText: /Unid.*₡/ })
    .filter({ hasNotText: 'Frac' });
  await tiles.first().waitFor();
  const name = nameIn(await tiles.first().getAttribute('aria-label'));
  const openings: number[] = [];
  while (openings.length < VISITS) {
    await button(page, 'Atras').click();
    await button(page, 'Salir').click();
    await button(page, 'Menu').click();
    await button(page, 'Facturar').click();
    const entry = button(page, 'Sin conexión');
    openings.push((await time(labelled(name), () => entry.click())).painted);
  }
  tell('open_offline_sale', quantile(openings, 0.5), 'ms');

  const taps: number[] = [];
  const labels = await tiles.evaluateAll((all) => all.map((tile) => tile.getAttribute('aria-label')));
  const names = labels.map(nameIn);
  for (let tap = 0; tap < TAPS; tap += 1) {
    // A new line each, and then one more of each.
    const tile = button(page, names[tap % Math.min(names.length, TAPS / 2)]).first();
    // In sight, and no longer under what takes the second tap of a double tap.
    await tile.click({ trial: true });
    const { x, y } = (await tile.boundingBox()) ?? { x: 0, y: 0 };
    await page.waitForTimeout(100);
    taps.push((await time(TOTAL, () => page.mouse.click(x + 20, y + 20, { delay: 50 }))).painted);
  }
  tell('offline_tap_median', quantile(taps, 0.5), 'ms');
  tell('offline_tap_p95', quantile(taps, 0.95), 'ms');
}
