/*
 * Measures how long the sale screen, the product list and a product's form take from tap to paint,
 * while the processor is slowed. Each visit opens its own page and signs in again, while one back
 * end serves them all. A visit collects one time per screen, and the middle value of each goes to
 * `tell` in milliseconds at the end.
 */
import type { Browser } from 'playwright-core';
import { startBackend } from '../backend/server';
import { button, labelled, openApp, signIn, TABLET } from './browser';
import { quantile, slowDown, stopwatch } from './measure';

const VISITS = 5;

/** From the tap until the screen's content is painted, on a processor six times slower: what opens most often. */
export async function benchOpening(browser: Browser, tell: (name: string, value: number, unit: string) => void) {
  const backend = await startBackend({ app: 'dist' });
  const [first] = backend.shop.products;
  const times: Record<'sale' | 'products' | 'form', number[]> = { sale: [], products: [], form: [] };
  for (let visit = 0; visit < VISITS; visit++) {
    const page = await openApp(browser, backend.url, TABLET);
    await signIn(page);
    const time = await stopwatch(page);
    const open = async (shown: string, entry: string) => {
      // Only the measured tap runs slowed down. The way through the menu before it goes at full
      // speed, so that it adds nothing but waiting to the run.
      const fullSpeed = await slowDown(page, 6);
      const { painted } = await time(shown, () => button(page, entry).first().click());
      await fullSpeed();
      return painted;
    };
    const menu = async (section: string) => {
      await button(page, 'Menu').click();
      await button(page, section).click();
      // People look for the entry.
      await page.waitForTimeout(700);
    };
    await menu('Facturar');
    times.sale.push(await open(labelled(first.name), 'Con conexión'));
    await page.keyboard.press('Escape');
    await button(page, 'Salir').click();
    await menu('Productos / Servicios');
    times.products.push(await open(labelled(first.name), 'Productos'));
    // Needs the product list that the line before has opened: the tap lands on the product's entry
    // there, and the form counts as shown once a field holds its name.
    times.form.push(await open(`input[value="${first.name}"]`, first.name));
    await page.context().close();
  }
  tell('open_sale_slow', quantile(times.sale, 0.5), 'ms');
  tell('open_products_slow', quantile(times.products, 0.5), 'ms');
  tell('open_form_slow', quantile(times.form, 0.5), 'ms');
  await backend.close();
}
