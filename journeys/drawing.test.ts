/*
 * Draws damage marks and a signature during a vehicle's reception, and checks that the pictures
 * stored on the order contain them. `openReception` prepares an order in the back end and hands
 * back that same object, so the journey can watch its fields change. `inkOf` then turns a stored
 * picture into a number that can be compared before and after.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { Backend } from '../backend/server';
import { WorkshopConstants as Is } from '../src/api/workshop/constants';
import { button, drawOn, PHONE, signIn } from './browser';
import { journey } from './journey';

/** From home into the newest order, on the page where its reception stopped. */
async function openReception(page: Page, { shop }: Backend, step: number) {
  const orders = shop.garage.orders.filter(({ company_id, status_id }) => company_id === 1 && status_id === 1);
  const order = orders[orders.length - 1];
  // Changed in place and before signing in, so the app already loads the order at the wanted step.
  Object.assign(order, { current_step: step, client: { ...order.client, email: null } });
  await signIn(page);
  await button(page, 'Menu').click();
  await button(page, 'Ingreso de Vehículo').click();
  await button(page, 'Recepción de Vehículo').click();
  await page
    .getByRole('button', { name: `No. ${order.order_number}` })
    .first()
    .click();
  return order;
}

const goTo = (page: Page, step: string) => page.getByRole('tab', { name: step }).click();

const draw = (page: Page, label: string) => drawOn(page.getByLabel(label));

/** How many points of a picture are as dark as a pen's. */
const inkOf = (page: Page, address: string | null | undefined): Promise<number> =>
  page.evaluate(async (url) => {
    // This runs inside the page, where the browser's own decoder and canvas are at hand; only the
    // count comes back.
    const picture = await createImageBitmap(await (await fetch(url)).blob());
    const canvas = new OffscreenCanvas(picture.width, picture.height);
    const pen = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
    pen.drawImage(picture, 0, 0);
    const { data } = pen.getImageData(0, 0, picture.width, picture.height);
    let ink = 0;
    // Each point takes four bytes, of which red and alpha are tested. Opaque black (0, 0, 0, 255)
    // counts; white fails on red, and an untouched transparent point (0, 0, 0, 0) fails on alpha.
    for (let at = 0; at < data.length; at += 4) if (data[at + 3] > 200 && data[at] < 40) ink += 1;
    return ink;
  }, address ?? '');

journey(
  'what is drawn at the gate reaches the order as it was seen, through a turned phone and a cut line',
  async (page, backend) => {
    const order = await openReception(page, backend, Is.STEP_PART_CAR_PAINT);
    const damages = () => order.straightening_painting_url ?? '';

    await draw(page, 'Marque las partes dañadas');
    await goTo(page, 'Fotos');
    await expect.poll(damages).not.toBe('');
    // The ink of the first line alone is the measure for the final picture.
    const first = await inkOf(page, damages());
    await goTo(page, 'Daños');
    await page.setViewportSize({ width: PHONE.height, height: PHONE.width });
    await draw(page, 'Marque las partes dañadas');
    await page.setViewportSize(PHONE);
    // One upload of the drawing is cut off as the tab changes. The second line must reach the
    // order all the same.
    backend.trouble.push({ path: 'straightening_painting', answer: 'drop', times: 1 });
    await goTo(page, 'Firma');
    await draw(page, 'Firme aquí');
    await button(page, 'Autorizar recepción').click();
    await expect.poll(() => order.current_step).toBe(Is.STEP_AUTHORIZED);

    // Both lines, the second one drawn sideways.
    expect(await inkOf(page, damages())).toBeGreaterThan(1.5 * first);
    expect(await inkOf(page, order.client_signature_photo)).toBeGreaterThan(1000);
  },
  { edition: 1 },
);
