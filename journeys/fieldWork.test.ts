/*
 * Finishes a water disconnection without a connection and sends it after the page was loaded anew.
 * The note and photo are entered online, the connection is cut just before finishing, and it is
 * back before the reload. At the end the back end must hold the work once and the app must count
 * nothing as unsent.
 */
import { expect, vi } from 'vitest';
import { button, signIn } from './browser';
import { journey } from './journey';

/** A single white point. */
const PHOTO = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8/5+hHgAHggJ/PchI7wAAAABJRU5ErkJggg==';

journey(
  'a service is cut off where there is no signal; note and photo arrive after a new start, with one tap',
  async (page, { shop }) => {
    // Used again after the reload, which works without a second sign-in because the session
    // outlives the page.
    const orders = async () => {
      await page.getByRole('tab', { name: /Desconexión/ }).click();
      await page.getByText('Estado: Pendiente').first().waitFor();
    };
    const dialog = page.getByRole('dialog');
    const [order] = shop.water.disconnections;
    await signIn(page);
    await orders();
    await button(page, order.client ?? '').click();
    await button(page, 'Finalizar').click();
    await page.getByPlaceholder('Observaciones').fill('Llave cerrada con sello');
    await button(page, 'Agregar').click();
    const chooser = page.waitForEvent('filechooser');
    await button(page, 'Galería').click();
    await (await chooser).setFiles({ name: 'sello.png', mimeType: 'image/png', buffer: Buffer.from(PHOTO, 'base64') });
    await dialog.getByRole('img').waitFor();

    await page.context().setOffline(true);
    await dialog.getByRole('button', { name: 'Finalizar' }).click();
    await page.getByText('No tiene conexión a internet').waitFor();
    await button(page, 'Aceptar').click();
    await dialog.getByRole('button', { name: 'Atras' }).click();
    await dialog.waitFor({ state: 'detached' });
    await button(page, 'Atras').click();
    await page.getByText('1 trabajo sin enviar').waitFor();
    await page.waitForTimeout(500);
    await page.context().setOffline(false);
    // A reload drops what the page held in memory, so the note and photo sent below must come from
    // what was kept on the device.
    await page.reload();
    await orders();
    await button(page, 'Enviar').click();
    await page.getByText('¡Desconexión finalizada correctamente!').waitFor();
    // Arrays are matched with their length: a second entry or a second image, as from sending
    // twice, would fail here.
    expect(shop.water.done).toMatchObject([{ id: order.id, observation: 'Llave cerrada con sello', images: [{}] }]);
    await vi.waitFor(async () => expect(await page.getByText('sin enviar').count()).toBe(0));
  },
  { edition: 12 },
);
