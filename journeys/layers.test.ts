/*
 * Covers what happens when one layer of the app lies over another: where the keys go, what shines
 * through, and what survives a crash, a new build or an ended session. Open windows are recognised
 * by `aria-modal`, in the page's own document where locators don't suffice. Several journeys start
 * from `fillCart`, which signs in and leaves one product in the sale.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { button, openSale, signIn, TABLET } from './browser';
import { journey } from './journey';

const RICE = 'Arroz grano entero La Carreta 900 g';

async function fillCart(page: Page): Promise<void> {
  await signIn(page);
  await openSale(page);
  await button(page, RICE).click();
}

journey(
  'no key reaches what lies behind a window, and Escape goes back',
  async (page) => {
    await fillCart(page);
    await button(page, 'Más').click();
    const isInside = () => page.evaluate(() => !!document.activeElement?.closest('[aria-modal="true"]'));
    // Polled, because the focus may move a moment after the window has opened.
    await expect.poll(isInside).toBe(true);
    await page.keyboard.press('Escape');
    await expect.poll(() => page.getByRole('navigation').count()).toBe(0);
    await button(page, 'Facturar').click();
    const payment = page.getByRole('dialog', { name: 'Facturación' });
    await payment.waitFor();
    // A set folds the 40 answers together: `[true]` remains only if no Tab led behind the window.
    const places = new Set<boolean>();
    for (let key = 0; key < 40; key += 1) {
      await page.keyboard.press('Tab');
      places.add(
        await page.evaluate(() => {
          const { activeElement } = document;
          // The body is the active element while nothing in the page has the focus, as can happen
          // when Tab runs past the last field. That is no way into the sale behind.
          return activeElement === document.body || !!activeElement?.closest('[aria-modal="true"]');
        }),
      );
    }
    expect([...places]).toEqual([true]);

    await page.getByLabel('Monto Efectivo').press('Escape');
    await payment.waitFor({ state: 'detached' });
    // Keys go on where they were before.
    await page.keyboard.press('Enter');
    // Enter opens the payment again only if the focus went back to the button that had opened it.
    await payment.waitFor();
  },
  { viewport: TABLET },
);

/** How much light the windows over the payment let through at the brightest moment, until the sale is registered. */
const brightestMoment = (page: Page) =>
  page.evaluate(async () => {
    const layers = () => [...document.querySelectorAll<HTMLElement>('[aria-modal="true"]')];
    // The payment's own layer is left out, so that only what covers it is counted.
    const above = () => layers().filter((layer) => !layer.querySelector('[aria-label="Facturación"]'));
    // An opaque layer halves the light, a layer at opacity 0 takes none. Two opaque ones leave
    // 0.25, no layer at all leaves 1. A layer without an opacity of its own counts as opaque.
    const light = () => above().reduce((rest, { style }) => rest * (1 - Number(style.opacity || 1) / 2), 1);
    let brightest = 0;
    // Clicked from inside the page, so that the watch begins at once; a click from the test would
    // return later and miss the first frames.
    document.querySelector<HTMLElement>('[aria-label="Facturar"][role="dialog"] [aria-label="Facturar"]')?.click();
    // Looks once per frame and keeps the highest value, so a gap of a single frame is enough to
    // raise the result to 1.
    while (!document.querySelector('[aria-label="¡Factura realizada con éxito!"]')) {
      await new Promise(requestAnimationFrame);
      brightest = Math.max(brightest, light());
    }
    return brightest;
  });

journey('the payment doesn’t flash up between its last step and the answer', async (page, { trouble }) => {
  await fillCart(page);
  await page.getByRole('tab', { name: 'Facturar' }).click();
  await button(page, 'Facturar').click();
  await page.getByRole('dialog', { name: 'Facturación' }).getByRole('button', { name: 'Facturar' }).click();
  // `hover` waits until the dialog has stopped moving; otherwise its opening could be measured as
  // well.
  await page.getByRole('dialog', { name: 'Facturar' }).hover();
  // Stretches the time before the answer, so there are frames to look at.
  trouble.push({ path: 'sales/addSale', delay: 250 });
  expect(await brightestMoment(page)).toBeLessThan(1);
});

journey('a window that fails leaves the sale below as it was', async (page, { shop }) => {
  // An object where a text belongs makes the customer window fail when it opens.
  Object.assign(shop.customers[0], { name: { first: 'Ana' } });
  await fillCart(page);
  await page.getByRole('tab', { name: 'Facturar' }).click();
  await button(page, 'Seleccionar cliente').click();
  const failed = page.getByRole('alertdialog');
  await failed.getByText('¡Ha sucedido un error inesperado!').waitFor();
  await failed.getByRole('button', { name: 'Cerrar' }).click();
  await failed.waitFor({ state: 'detached' });
  // The sale must still be there, and not the error in its place.
  await button(page, 'Facturar').waitFor();
});

journey(
  'a screen whose code was replaced loads the page anew, but never over a cart',
  async (page) => {
    await fillCart(page);
    // Fetched before the routes are set, so this is the page as the back end serves it.
    const html = await (await page.request.get(page.url())).text();
    let replaced = true;
    await page.route(page.url(), async (route) => {
      // Loading the page itself ends the pretence: from then on the real files are served. Other
      // requests for the address get a page that names a different script, as after a new build.
      if (route.request().resourceType() === 'document') replaced = false;
      await (replaced
        ? route.fulfill({ contentType: 'text/html', body: html.replace(/index-\w+/, 'index-0') })
        : route.continue());
    });
    // The screen's own code is missing for as long as the old page runs.
    await page.route(/PrinterScreen/, (route) => (replaced ? route.fulfill({ status: 404 }) : route.continue()));

    await button(page, 'Impresoras').click();
    // With a product in the cart there is just a notice. Once the product is removed, the same
    // button loads the page anew, which ends at home.
    await page.getByText('¡Hay una versión nueva!').waitFor();
    await page.keyboard.press('Escape');
    await button(page, `Quitar ${RICE}`).click();
    await button(page, 'Impresoras').click();
    await button(page, 'Menu').waitFor();
    expect(replaced).toBe(false);
  },
  { viewport: TABLET },
);

journey('a switch answers wherever its row is touched, each time once', async (page) => {
  await button(page, 'Usar correo electrónico').click();
  const remember = page.getByRole('switch', { name: 'Recordar Contraseña' });
  const before = await remember.isChecked();
  await page.getByText('Recordar Contraseña').click();
  // If both the row and the switch handled the same tap, the second change would undo the first
  // and the value would equal `before`.
  expect(await remember.isChecked()).toBe(!before);
  await remember.click();
  expect(await remember.isChecked()).toBe(before);
  await remember.press('Space');
  expect(await remember.isChecked()).toBe(!before);
});

journey(
  'a form is lost neither with the page during a slow save, nor with a session that is over',
  async (page, backend) => {
    const asked: string[] = [];
    // With a listener in place, Playwright no longer closes dialogs itself. Dismissing this one
    // means staying on the page.
    page.on('dialog', (dialog) => {
      asked.push(dialog.type());
      void dialog.dismiss();
    });
    await signIn(page);
    await button(page, 'Menu').click();
    await button(page, 'Contactos').click();
    await button(page, 'Clientes').click();
    await page
      .getByRole('button', { name: /^Opciones de / })
      .first()
      .click();
    await page.getByText('Editar', { exact: false }).first().click();
    const phone = page.getByLabel('Teléfono');
    // As it is copied from a phone's contacts.
    await phone.fill('\u202a8888-7777\u202c');

    // The save hangs for three seconds, long enough to try closing the page meanwhile, and then
    // fails. The next one isn't held up.
    backend.trouble.push({ path: 'customer/addCustomer', delay: 3000, answer: 'drop', times: 1 });
    await button(page, 'Guardar').click();
    // With this option the page may ask before it goes, and stays open when the question is
    // dismissed.
    await page.close({ runBeforeUnload: true });
    await expect.poll(() => asked).toEqual(['beforeunload']);
    await page.getByText('¡Error de conexión!').waitFor();

    // No token the app holds is valid any longer, so the next save meets a session that is over.
    for (const user of backend.shop.users) user.token = `${user.token} no more`;
    await button(page, 'Guardar').click();
    await button(page, 'Cerrar Sesión').click();
    const question = page.getByRole('alertdialog', { name: '¿Está seguro de cerrar la sesión?' });
    await question.getByRole('button', { name: 'Cancelar' }).click();
    // Cancelling leads back to the form with its entry. The invisible direction marks pasted
    // around the number are gone.
    expect(await phone.inputValue()).toBe('8888-7777');
    // The question must be gone before the same button is clicked again.
    await question.waitFor({ state: 'detached' });
    await button(page, 'Cerrar Sesión').click();
    await question.getByRole('button', { name: 'Cerrar Sesión' }).click();
    await page.getByText('Iniciar Sesión').first().waitFor();
  },
);
