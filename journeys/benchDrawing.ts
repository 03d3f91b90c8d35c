/*
 * Counts the frames dropped while the mouse draws one long line over a vehicle, with the processor
 * slowed down. It starts its own back end, puts an order at the drawing step, counts for as long
 * as it draws, and closes the page and the back end before it returns the count.
 */
import type { Browser } from 'playwright-core';
import { startBackend } from '../backend/server';
import { WorkshopConstants as Is } from '../src/api/workshop/constants';
import { button, openApp, signIn, TABLET } from './browser';
import { droppedFrames, slowDown, sweepMemory } from './measure';

/** Pictures lost while a finger draws for this long on the outline of a vehicle, on a cheap tablet. */
const DURATION = 5000;

export async function benchDrawing(browser: Browser): Promise<number> {
  const backend = await startBackend({ edition: 1, app: 'dist' });
  const open = backend.shop.garage.orders.filter(({ status_id, company_id }) => status_id === 1 && company_id === 1);
  const order = open[open.length - 1];
  // Set before the page loads, so that the order opens at the canvas awaited below.
  order.current_step = Is.STEP_PART_CAR_PAINT;

  const page = await openApp(browser, backend.url, TABLET);
  await signIn(page);
  await button(page, 'Menu').click();
  await button(page, 'Ingreso de Vehículo').click();
  await button(page, 'Recepción de Vehículo').click();
  await page
    .getByRole('button', { name: `No. ${order.order_number}` })
    .first()
    .click();
  const canvas = page.getByLabel('Marque las partes dañadas');
  await canvas.waitFor();
  const { x, y, width, height } = (await canvas.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };

  await sweepMemory(page);
  const fullSpeed = await slowDown(page, 6);
  // Not awaited yet: the count has to run while the line is drawn, for the same 5 seconds.
  const lost = droppedFrames(page, DURATION);
  const end = Date.now() + DURATION;
  await page.mouse.move(x + width / 2, y + height / 2);
  await page.mouse.down();
  // Round and round, wider and narrower, without lifting the finger: the line grows long.
  for (let turn = 0; Date.now() < end; turn += 0.15) {
    // The reach swings between 0.2 and 0.4, so the points stay between 0.1 and 0.9 of the canvas's
    // width and height.
    const reach = 0.3 + 0.1 * Math.sin(turn / 7);
    await page.mouse.move(x + width * (0.5 + reach * Math.cos(turn)), y + height * (0.5 + reach * Math.sin(turn)));
  }
  await page.mouse.up();
  const dropped = await lost;
  await fullSpeed();
  await page.context().close();
  await backend.close();
  return dropped;
}
